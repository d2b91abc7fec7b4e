"""Purchases that a store charges for before the game server hears of them."""
import unittest

from fixtures import Days, Login
import kit
from services import ORDERED, PLACES, REFUSED

POT = kit.constants().moneyTreeStatusId  # a product that is sold while its event runs


class OrdersTest(Days):
    def setUp(self):
        super().setUp()
        self.start("reveller")
        self.game.logins[self.player.uid] = Login(self.game.centre, self.player.uid, self.player)
        self.ask("CG_Loading_Role")

    def order(self, product):
        return PLACES["chargeOrderServlet.py"](self.game, {"passportId": self.player.uid, "productId": product}).split("&")

    def deliver(self, number):
        return dict(self.ask("CG_Check_Charge_Status", chargeNoInfoList=[{"chargeNo": int(number)}]))

    def test_an_order_changes_nothing_until_it_is_paid(self):
        code, number = self.order(POT)
        self.assertEqual(ORDERED, code)
        self.assertEqual(0, dict(self.ask("CG_Show_GoldTree"))["GC_Show_GoldTree"]["isTreasureBowl"])
        self.deliver(number)
        self.assertEqual(1, dict(self.ask("CG_Show_GoldTree"))["GC_Show_GoldTree"]["isTreasureBowl"])

    def test_what_is_over_is_refused_before_it_is_paid(self):
        self.pass_time(7 * kit.DAY)
        self.assertEqual([REFUSED], self.order(POT))
        self.assertEqual([REFUSED], self.order(0))

    def test_gems_stand_in_for_what_was_paid_just_before_its_end(self):
        _, number = self.order(POT)
        self.pass_time(7 * kit.DAY)
        letter = self.deliver(number)["GC_UpDate_Email_List"]["updateEmailList"][0]
        self.assertEqual((kit.Kind.Diamond, 300), (letter["rewardDataList"][0]["rewardKind"], letter["rewardDataList"][0]["rewardCount"]))
        self.assertNotIn("GC_UpDate_Email_List", self.deliver(number))  # once


if __name__ == "__main__":
    unittest.main()
