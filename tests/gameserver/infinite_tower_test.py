"""The infinite tower."""
import unittest

from fixtures import Days
import kit
from game_tables import table


class InfiniteTowerTest(Days):
    def test_a_place_in_the_tower_is_rewarded_each_week(self):
        self.ask("CG_Get_ClimbRanking")
        self.player.state["infinite_tower"]["best"] = 60
        self.ask("CG_Sys_GetTime")
        for weeks in 1, 2:
            self.pass_time(7 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(weeks, self.letters("Tower_Title"))

    def test_the_last_floor_is_won_once_a_climb(self):
        last = table("EndlessDekaronTemplateVO").rows[-1].ID // 100
        self.player.state["infinite_tower"].update(floor=last, stars=[], mastered=[1, last])
        self.assertTrue(self.granted("CG_Sweep_Steps"))
        self.assertFalse(self.granted("CG_Sweep_Steps"))
        self.assertTrue(self.granted("CG_Reset_Climb"))
        self.assertTrue(self.granted("CG_Sweep_Steps"))


if __name__ == "__main__":
    unittest.main()
