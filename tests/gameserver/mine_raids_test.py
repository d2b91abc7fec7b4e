"""The mine raids, and the mining war, which is another mode."""
import unittest

from fixtures import Days
import clock
import kit
from rules import mine_raids
from rules.mines import ACCEPT, ROB, SEIZE


class MineRaidsTest(Days):
    def test_whoever_the_player_helps_keeps_the_mine(self):
        mine = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.assertIn("GC_Mine_Help", dict(self.ask("CG_Mine_Help", mineId=mine["mineId"])))
        self.pass_time(8 * kit.HOUR)  # all others have changed places by then
        self.assertEqual(mine["uid"], dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"].get("uid"))

    def test_only_a_mine_that_the_player_holds_is_wanted(self):
        def news():
            self.ask("CG_Tab_Data", tab=1, areaId=1)
            return [each["status"] for each in dict(self.ask("CG_Mine_LogData", type=1))["GC_Mine_MyLog"]["logList"]]

        self.player.state["mine_raids"]["own"] = {}
        self.assertEqual([], news())
        page = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"]
        free = next(row.ID for row in mine_raids.mines() if row.ID not in [mine["mineId"] for mine in page])
        self.assertTrue(self.granted("CG_Mine_Occupy", mineId=free))
        for hours, attacks in (5, 0), (2, 1), (12, 1):
            self.pass_time(hours * kit.HOUR)
            self.assertEqual(attacks, news().count(mine_raids.ATTACKED), hours)

    def power_met(self, name, **fields):
        return sum(hero["fightCap"] for hero in dict(self.ask(name, **fields))["GC_PVP_Battle"]["enemyHeroList"])

    def test_whoever_has_held_a_mine_for_long_fights_as_weakly_as_it_says(self):
        mines = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"]
        longest = max(mines, key=lambda mine: mine["time"])
        tired = kit.table("produceTemplateVO")[longest["time"] // 3600 + 1].fatigue
        self.assertGreater(tired, 0)
        self.assertEqual(longest["fightPower"] * (10_000 - tired) // 10_000, self.power_met("CG_Mine_Loot", mineId=longest["mineId"]))

    def test_whoever_holds_a_mine_in_the_mining_war_fights_as_weakly_as_the_map_says(self):
        page = dict(self.ask("CG_Mineral_Operate", operateStatus=0, mineralMapId=1))["GC_MineralMap_Init"]["MineralMapBeanList"]["MineralList"]
        held = max(page, key=lambda mine: mine["lootGold"])  # what can be robbed grows with the time that he is there
        answers = dict(self.ask("CG_Mineral_Operate", operateStatus=ROB, mineralMapId=1, mineralId=held["ID"], heroKeys=[]))
        self.assertEqual(held["mainMineralMaster"]["fight"], sum(hero["fightCap"] for hero in answers["GC_PVP_Battle"]["enemyHeroList"]))
        self.assertIn("GC_DailyTask_Info", answers)  # the day's battles

    def test_a_helper_in_the_mining_war_brings_what_the_mine_promises(self):
        def operate(status=0, mine=0, param=""):
            return dict(self.ask("CG_Mineral_Operate", operateStatus=status, mineralMapId=1, mineralId=mine, param=param))["GC_MineralMap_Init"]

        def work(*helpers):
            clock.ahead = 0  # the free mines change with the hours, and bring different ore
            self.start("veteran")
            free = next(mine for mine in operate()["MineralMapBeanList"]["MineralList"] if not mine["getOutTime"])
            applicants = operate(SEIZE, free["ID"])["MyMineralBean"]["MineralApplyBean"]
            for place in helpers:
                operate(ACCEPT, param=str(applicants[place]["roleId"]))
            self.pass_time(5 * kit.HOUR)
            return operate()["MyMineralBean"]["mainMineralMaster"]["receieveGold"]

        self.assertEqual(work() * 11 // 10, work(0))


if __name__ == "__main__":
    unittest.main()
