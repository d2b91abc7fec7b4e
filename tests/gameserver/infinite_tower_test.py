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

    def test_the_week_of_the_first_climb_is_rewarded_though_one_leaves_right_after_it(self):
        self.player.state["infinite_tower"].clear()
        self.ask("CG_Get_ClimbInfo")
        self.player.state["infinite_tower"]["mastered"] = [1]
        self.assertTrue(self.granted("CG_Sweep_Steps"))
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual(1, self.letters("Tower_Title"))

    def test_the_last_floor_is_won_once_a_climb(self):
        last = table("EndlessDekaronTemplateVO").rows[-1].ID // 100
        self.player.state["infinite_tower"].update(floor=last, stars=[], mastered=[1, last])
        self.assertTrue(self.granted("CG_Sweep_Steps"))
        self.assertFalse(self.granted("CG_Sweep_Steps"))
        self.assertTrue(self.granted("CG_Reset_Climb"))
        self.assertTrue(self.granted("CG_Sweep_Steps"))

    def test_the_first_fresh_start_of_each_day_is_free_and_the_second_needs_vip_5(self):
        gems = lambda: self.player.answers["GC_Loading_Role"]["roleResBean"]["diamond"]
        for vip, starts in (4, 1), (5, 2):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = vip
            self.pass_time(kit.DAY)
            self.ask("CG_Get_ClimbInfo")
            self.player.state["infinite_tower"]["over"] = True
            prices, before = [], gems()
            while self.granted("CG_Reset_Climb"):
                prices.append(before - gems())
                self.player.state["infinite_tower"]["over"] = True  # it can only begin anew
            self.assertEqual((starts, 0), (len(prices), prices[0]))
            self.assertTrue(all(prices[1:]))


if __name__ == "__main__":
    unittest.main()
