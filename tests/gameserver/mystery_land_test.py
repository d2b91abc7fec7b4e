"""The mystery land."""
import unittest

from fixtures import Days
import kit
from rules import heroes, mystery_land

SMELTER_HEROES, ONE_STAR = 1, 10000


class MysteryLandTest(Days):
    def test_a_journey_is_over_when_its_hero_is_gone(self):
        self.ask("CG_Loading_Role")

        def set_out():
            turn = kit.Turn(self.player, None)
            turn.give(kit.Kind.Hero, next(row.heroID for row in kit.table("HeroTemplateVO").rows if row.star == ONE_STAR), 1)
            key = heroes.owned(turn)[-1]["key"]
            return self.granted("CG_Select_Hero", heroKey=key), key

        def land():
            return dict(self.ask("CG_Show_Treasure_Data"))["GC_Show_Treasure_Data"]

        def lose(key):
            self.assertTrue(self.granted("CG_Smelter_Decompose", smelter=SMELTER_HEROES, smelterList=[{"key": key}]))

        for again in (lambda: self.granted("CG_Reset_Treasure"), lambda: self.pass_time(kit.DAY), None):
            is_on_the_way, key = set_out()
            self.assertTrue(is_on_the_way)
            self.ask("CG_Play_Dice")
            oil = land()["treasure"]
            lose(key)
            self.assertEqual((35, 0, oil), tuple(land()[name] for name in ("point", "dice", "treasure")))
            self.assertFalse(set_out()[0], "for nothing")
            self.assertFalse(self.granted("CG_Play_Dice"))
            if again:
                again()
                self.assertEqual((1, 0), (land()["point"], land()["heroKey"]))

    def test_bought_oil_that_is_left_burns_on_the_next_journey(self):
        key = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]

        def set_out():
            return dict(self.ask("CG_Select_Hero", heroKey=key))["GC_Select_Hero"]["treasure"]

        full = set_out()
        purse, state = self.player.answers["GC_Loading_Role"]["roleResBean"], self.player.state["mystery_land"]
        purse["treasure"] = 0
        self.assertTrue(self.granted("CG_Buy_Treasure", buyNum=1))
        bought = purse["treasure"]
        self.assertTrue(self.granted("CG_Play_Dice"))
        for _ in range(2):  # it is there until it burns
            state.update(point=mystery_land.LAST, dice=0)
            self.assertTrue(self.granted("CG_Reset_Treasure"))
            self.assertEqual(full + bought - 1, set_out())

    def test_a_journey_rests_while_there_is_no_event(self):
        self.start("reveller")
        key = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]
        self.assertTrue(self.granted("CG_Select_Hero", heroKey=key))
        self.pass_time(7 * kit.DAY)
        for request in "CG_Show_Treasure_Data", "CG_Play_Dice":
            self.assertFalse(self.granted(request), request)
        self.player.state["activities"]["34"]["endTime"] = kit.now() + kit.DAY
        self.assertEqual(key, dict(self.ask("CG_Show_Treasure_Data"))["GC_Show_Treasure_Data"]["heroKey"])


if __name__ == "__main__":
    unittest.main()
