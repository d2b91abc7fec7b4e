"""The Summit War at the end of its week."""
import unittest

from fixtures import Days
from kit import HOUR, MINUTE


class WarHighestTest(Days):
    def total(self):
        return dict(self.ask("CG_WarHighest_Enter"))["GC_WarHighest_Enter"]["totleScore"]

    def test_a_fight_counts_for_the_week_in_which_it_began(self):
        self.go_to_monday(5 * HOUR - 10 * MINUTE)  # the game's day begins at five
        self.assertEqual(0, self.total())
        self.assertTrue(self.granted("CG_WarHighest_Start", levelId=1, waveId=2020101))
        self.pass_time(20 * MINUTE)
        self.ask("CG_Sys_GetTime")
        self.assertEqual(0, self.letters("function_summit_war"))
        self.assertTrue(self.granted("CG_War_Report", warReportInfo={"waveId": 2020101}, ep=10))
        self.ask("CG_Sys_GetTime")
        self.assertEqual(1, self.letters("function_summit_war"))
        self.assertEqual(0, self.total())

    def test_a_wave_is_led_by_somebody_who_has_won_as_much(self):
        self.go_to_monday(5 * HOUR + MINUTE)
        led = {}
        for _ in range(7 * 4):
            points = {each["roleName"]: each["score"] for each in dict(self.ask("CG_WarHighest_Rank"))["GC_WarHighest_Rank"]["warhighestRank"]}
            for level in range(1, 8):
                for wave in dict(self.ask("CG_WarHighest_Wave", levelId=level))["GC_WarHighest_Wave"]["warhighestWaveList"]:
                    if name := wave["bestRoleName"]:
                        self.assertLessEqual(wave["bestScore"], points.get(name, 0))
                        self.assertEqual(name, led.setdefault(wave["waveId"], name), "all week long")
            self.pass_time(6 * HOUR)
        self.assertGreater(len(led), 18)

    def test_nobody_waits_long_for_a_fight_that_was_left(self):
        self.go_to_monday(3 * HOUR)
        self.ask("CG_WarHighest_Start", levelId=1, waveId=2020101)
        self.ask("CG_War_Report", warReportInfo={"waveId": 2020101}, ep=10)
        self.ask("CG_WarHighest_Start", levelId=1, waveId=2020101)
        self.pass_time(3 * HOUR)
        self.ask("CG_Sys_GetTime")
        self.assertEqual(1, self.letters("function_summit_war"))


if __name__ == "__main__":
    unittest.main()
