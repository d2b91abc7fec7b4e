"""The infinite tower."""
import unittest

from fixtures import Days
import kit


class InfiniteTowerTest(Days):
    def test_a_place_in_the_tower_is_rewarded_each_week(self):
        self.ask("CG_Get_ClimbRanking")
        self.player.state["infinite_tower"]["best"] = 60
        self.ask("CG_Sys_GetTime")
        for weeks in 1, 2:
            self.pass_time(7 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(weeks, self.letters("Tower_Title"))


if __name__ == "__main__":
    unittest.main()
