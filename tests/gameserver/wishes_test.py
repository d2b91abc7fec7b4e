"""Wishes of the player and of all others."""
import unittest

from fixtures import Days
import kit
from rules import wishes

LAST = 206  # the chest for the wishes of everybody


class WishesTest(Days):
    def setUp(self):
        super().setUp()
        self.start("reveller")

    def chests(self):
        shown = dict(self.ask("CG_Show_TreviInfo_List", type=wishes.COMMON))["GC_Show_TreviInfo_List"]
        return {each["treviRewardId"]: each["status"] for each in shown["treviRewardBean"]}

    def test_all_players_together_open_every_chest_before_the_event_ends(self):
        self.ask("CG_Loading_Role")
        event = self.player.state["activities"][str(wishes.WELL.activity)]
        self.assertEqual(wishes.NOT_YET, self.chests()[LAST])
        self.pass_time(event["endTime"] - kit.now() - 12 * kit.HOUR)
        self.assertTrue(self.granted("CG_Trevi_GetReward", type=wishes.COMMON, rewardId=LAST))
        self.assertNotIn(wishes.NOT_YET, self.chests().values())

    def test_chests_that_were_open_stay_so(self):
        self.ask("CG_Loading_Role")
        event = self.player.state["activities"][str(wishes.WELL.activity)]
        event["startTime"] = kit.now()
        TEN_THOUSAND = 203
        for state, expected in ({"made": 1, "edition": event["startTime"]}, wishes.READY), ({"made": 1, "edition": 5}, wishes.NOT_YET):
            self.player.state["wishes465"] = state
            self.assertEqual(expected, self.chests()[TEN_THOUSAND])


if __name__ == "__main__":
    unittest.main()
