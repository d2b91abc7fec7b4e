"""The money tree."""
import unittest

from fixtures import Days
import kit
from rules import money_tree


class MoneyTreeTest(Days):
    def setUp(self):
        super().setUp()
        self.start("reveller")
        pot = next(iter(kit.table("ChargeTemplateVO").where(statusID=kit.constants().moneyTreeStatusId)))
        self.pot = money_tree.gems_for(pot.chargeRmb)
        self.ask("CG_Charge_Direct", chargeId=pot.ID)

    def gems(self):
        return self.belongings()["diamond"]

    def returned(self):
        letters = self.player.answers["GC_Get_Email_List"]["getEmailList"]
        return [each["rewardDataList"][0]["rewardCount"] for each in letters if each["title"] == "event_money_tree_01"]

    def test_a_round_that_was_cut_off_is_paid_back(self):
        gems, paid = self.gems(), []
        for is_double in (False, True, False):
            self.assertTrue(self.granted("CG_Challenge_GoldTree", treeLv=1, isDouble=is_double))
            paid.append(gems - self.gems())
        self.assertEqual([20, 40, 20], paid)
        self.ask("CG_Show_GoldTree")
        self.assertEqual((gems, 0), (self.gems(), self.player.state["spent"]["kept"]), "before the next one is paid for")
        self.ask("CG_Challenge_GoldTree", treeLv=1, isDouble=True)
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual([self.pot + 40], self.returned(), "no tree was shaken")

    def test_a_round_may_last_beyond_the_event(self):
        self.player.state["activities"][str(money_tree.EVENT)]["endTime"] = kit.now() + kit.MINUTE
        self.ask("CG_Challenge_GoldTree", treeLv=1, isDouble=False)
        self.pass_time(2 * kit.MINUTE)
        self.ask("CG_Sys_GetTime")
        gems = self.gems()
        self.assertTrue(self.granted("CG_Award_GoldTree", treeLv=1, isDouble=False, awardCount=30))
        self.assertEqual((gems + 30, [self.pot * 4 // 5]), (self.gems(), self.returned()), "four trees are left")

    def test_one_that_is_cut_off_at_its_end_is_paid_back_with_the_pot(self):
        self.player.state["activities"][str(money_tree.EVENT)].update(endTime=kit.now() + kit.MINUTE, renews=False)
        self.ask("CG_Challenge_GoldTree", treeLv=1, isDouble=False)
        for minutes in 2, 10, 10:
            self.pass_time(minutes * kit.MINUTE)
            self.ask("CG_Sys_GetTime")
        self.assertEqual(self.pot + 20, sum(self.returned()))


if __name__ == "__main__":
    unittest.main()
