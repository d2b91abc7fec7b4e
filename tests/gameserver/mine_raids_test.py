"""Mines, and the raids on them."""
import unittest

from fixtures import Days, kit

ROB = 3


class MineRaidsTest(Days):
    def test_whoever_is_helped_in_a_mine_stays_with_the_player(self):
        mine = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.assertIn("GC_Mine_Help", dict(self.ask("CG_Mine_Help", mineId=mine["mineId"])))
        self.pass_time(8 * 3_600_000)
        self.assertEqual(mine["uid"], dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"].get("uid"))

    def power_met(self, name, **fields):
        return sum(hero["fightCap"] for hero in dict(self.ask(name, **fields))["GC_PVP_Battle"]["enemyHeroList"])

    def test_whoever_has_held_a_mine_for_long_fights_as_weakly_as_it_says(self):
        mines = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"]
        longest = max(mines, key=lambda mine: mine["time"])
        tired = kit.table("produceTemplateVO")[longest["time"] // 3600 + 1].fatigue
        self.assertGreater(tired, 0)
        self.assertEqual(longest["fightPower"] * (10_000 - tired) // 10_000, self.power_met("CG_Mine_Loot", mineId=longest["mineId"]))

        page = dict(self.ask("CG_Mineral_Operate", operateStatus=0, mineralMapId=1))["GC_MineralMap_Init"]["MineralMapBeanList"]["MineralList"]
        held = max(page, key=lambda mine: mine["lootGold"])
        self.assertEqual(held["mainMineralMaster"]["fight"], self.power_met(
            "CG_Mineral_Operate", operateStatus=ROB, mineralMapId=1, mineralId=held["ID"], heroKeys=[]))


if __name__ == "__main__":
    unittest.main()
