"""Races for places."""
import unittest

from fixtures import Days


class RacesTest(Days):
    def test_a_player_has_the_same_points_at_home_and_among_all_towns(self):
        def points(ranking):
            entries = dict(self.ask(f"CG_{ranking}", transactionId=1))[f"GC_{ranking}"]["recruitRankList"]
            return {entry["roleKey"]: entry["score"] for entry in entries}

        self.start("reveller")
        home, towns = points("Show_CrossRecruit_Info"), points("Show_CrossRecruit_ServerRankInfo")
        both = home.keys() & towns.keys()
        self.assertTrue(both)
        self.assertEqual({key: home[key] for key in both}, {key: towns[key] for key in both})
        self.assertGreater(max(towns.values()), max(home.values()))

    def test_gems_of_the_day_count_before_the_golden_list_was_opened(self):
        self.start("reveller")
        self.ask("CG_Sys_GetTime")
        self.ask("CG_Charge_Direct", chargeId=3)
        of_day, of_event = (dict(self.ask("CG_Show_Caton_Data", type=type))["GC_Show_Caton_Data"] for type in (1, 5))
        self.assertGreater(of_day["value"], 0)
        self.assertLessEqual(of_day["lastTime"], 86_400_000)
        self.assertGreater(of_event["lastTime"], of_day["lastTime"])


if __name__ == "__main__":
    unittest.main()
