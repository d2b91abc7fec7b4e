"""Mine raids."""
import unittest

from fixtures import Days


class MineRaidsTest(Days):
    def test_whoever_is_helped_in_a_mine_stays_with_the_player(self):
        mine = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.assertIn("GC_Mine_Help", dict(self.ask("CG_Mine_Help", mineId=mine["mineId"])))
        self.pass_time(8 * 3_600_000)
        self.assertEqual(mine["uid"], dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"].get("uid"))


if __name__ == "__main__":
    unittest.main()
