"""Events in which heroes are handed in, lent or bought."""
import unittest

from fixtures import Days
import kit
from rules.hero_events import GATHERING, TAKEN


class HeroEventsTest(Days):
    def test_the_heroes_events_begin_anew(self):
        def state():
            """Whether a hero is lent out, how many gifts were bought, and the states of the gathering's entries."""
            gathering = dict(self.ask("CG_Show_ActivityDetail", activityId=GATHERING))["GC_Show_Hero_Exchange_Activity_Detail"]
            return (dict(self.ask("CG_Hero_Trial_Info"))["GC_Hero_Trial_Info"]["trialState"],
                    dict(self.ask("CG_Show_Hero_Gift_Data"))["GC_Show_Hero_Gift_Data"]["buyNUm"],
                    {entry.get("rewardState", 0) for entry in gathering["activityItemBeanList"]})

        self.ask("CG_Loading_Role")
        for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:]:
            self.ask("CG_Fetch_Hero_Trial", targetHeroKey=hero["key"])
        self.assertEqual((1, 2, {0, TAKEN}), state())
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Loading_Role")
        self.assertEqual((0, 0, {0}), state())


if __name__ == "__main__":
    unittest.main()
