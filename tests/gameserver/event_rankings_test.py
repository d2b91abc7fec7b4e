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


if __name__ == "__main__":
    unittest.main()
