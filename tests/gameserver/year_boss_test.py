"""The year boss."""
import unittest

from fixtures import Days
from fights import RIGHT
from game_tables import table
import kit


class YearBossTest(Days):
    def test_it_casts_the_skill_that_its_screen_tells(self):
        self.start("reveller")
        shown = dict(self.ask("CG_Show_Year_World_Boss_Data"))["GC_Show_Year_World_Boss_Data"]
        self.player.state["year_boss"]["hours"] = 0, 24
        cast = set()
        for _ in range(kit.constants().anniversaryBossBattleCount):
            fought = dict(self.ask("CG_Fight_Year_World_Boss"))["GC_PVP_Battle"]
            cast |= {each.get("skillId") for duel in fought["battleInfoList"] for each in duel["roundInfoList"]
                     if each["attackType"] & RIGHT}
        self.assertEqual({None, table("anniversaryBossTemplateVO")[shown["bossId"]].skill1}, cast)

    def test_it_grows_with_the_days_of_its_event(self):
        for days, stages in (4, [1, 2, 3, 4]), (7, [1, 1, 2, 2, 3, 3, 4]):
            self.start("reveller")
            today = kit.this_day()
            self.player.state["activities"]["387"].update(startTime=kit.day_begins(today), endTime=kit.day_begins(today + days))
            seen = []
            for _ in stages:
                shown = dict(self.ask("CG_Show_Year_World_Boss_Data"))["GC_Show_Year_World_Boss_Data"]
                seen.append(table("anniversaryBossTemplateVO")[shown["bossId"]].stage)
                self.pass_time(kit.DAY)
            self.assertEqual(stages, seen)


if __name__ == "__main__":
    unittest.main()
