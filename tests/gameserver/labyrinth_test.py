"""The labyrinth."""
import unittest

from fixtures import Days
import clock
import kit
from game_tables import table


class LabyrinthTest(Days):
    def test_a_fight_that_lasts_into_the_next_week_ends_before_the_run(self):
        BOSS = {"layer": 0, "col": 6, "row": 0}
        self.ask("CG_Show_Lamp_Info")
        self.player.state["labyrinth"]["at"] = list(BOSS.values())
        self.ask("CG_Show_Lattice_Info", posInfo=BOSS)
        cell = self.player.state["labyrinth"]["layers"][0][6][0]
        wave = table("BattleEliteCopyTemplateVO")[cell["battle"]].waveID
        self.pass_time(clock.until_day((kit.this_week() + 1) * 7 + 1) - 60_000)
        self.assertTrue(self.granted("CG_Lamp_War_Start", waveId=wave, debuffId=[]))
        self.pass_time(120_000)
        self.ask("CG_Sys_GetTime")
        self.assertTrue(dict(self.ask("CG_Lamp_War_Report", warReportInfo={"waveId": wave}, ep=10))["GC_War_End"]["win"])
        self.ask("CG_Show_Lamp_Info")
        self.assertEqual([0, 0, 0], self.player.state["labyrinth"]["at"])


if __name__ == "__main__":
    unittest.main()
