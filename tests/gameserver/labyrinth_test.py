"""The labyrinth."""
import collections
import unittest

from fixtures import Days
import clock
import kit
from game_tables import table
from rules import labyrinth
from rules.formation import EMPTY_SLOT

BOSS = {"layer": 0, "col": 6, "row": 0}


class LabyrinthTest(Days):
    def test_monsters_follow_what_heroes_strike_with_and_no_soul_stones(self):
        def told():
            cell = dict(self.ask("CG_Show_Lattice_Info", posInfo=BOSS))["GC_Show_Lattice_Info"]
            return cell["lampTypeInfo"]["battleBean"]["historyKX"]

        def power():
            return max(hero["fightPower"] for hero in heroes)
        self.ask("CG_Show_Lamp_Info")
        heroes = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"]
        strike, before = told(), power()
        self.assertGreater(strike, 500)
        worn = collections.defaultdict(list)
        for stone in self.login("GC_Show_YuhunDetail")["yuhunInfoBean"]:
            worn[stone["heroKey"]].append(stone["yuhunKey"])
        for hero in filter(None, list(worn)):
            self.assertTrue(self.granted("CG_Unsnatch_Yuhun", heroKey=hero, yuhunKey=worn[hero]))
        self.assertLess(power(), before)
        self.assertEqual(strike, told())

    def test_a_fight_that_lasts_into_the_next_week_ends_before_the_run(self):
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

    def test_whoever_stops_at_the_last_way_out_has_the_final_reward_sent(self):
        for is_done in 0, 1:
            self.ask("CG_Show_Lamp_Info")
            state = self.player.state["labyrinth"]
            last = len(state["layers"][-1]) - 1
            state["at"] = [len(state["layers"]) - 1, last, 0]
            state["layers"][-1][last][0]["status"] = is_done
            self.pass_time(7 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(is_done, self.letters("function_labyrinth"))

    def test_a_strangers_gift_comes_by_mail_if_the_week_ends_before_the_thanks(self):
        self.ask("CG_Show_Lamp_Info")
        run, gift = self.player.state["labyrinth"], kit.reward(kit.Kind.Silver, 0, 5000)
        labyrinth.cell_at(run, run["at"]).update(progress=labyrinth.TO_TAKE, gift=[gift])
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        letters = self.player.answers["GC_Get_Email_List"]["getEmailList"]
        brought = [reward["rewardCount"] for each in letters if each["title"] == "function_labyrinth" for reward in each["rewardDataList"]]
        self.assertEqual([gift["rewardCount"]], brought)

    def test_a_handicap_counts_once(self):
        self.ask("CG_Show_Lamp_Info")
        self.player.state["labyrinth"]["at"] = list(BOSS.values())
        self.ask("CG_Show_Lattice_Info", posInfo=BOSS)
        battle = table("BattleEliteCopyTemplateVO")[self.player.state["labyrinth"]["layers"][0][6][0]["battle"]]
        for chosen, granted in ((battle.debuffBox[:1] * 2, False), (battle.debuffBox, True)):
            self.assertEqual(granted, self.granted("CG_Lamp_War_Start", waveId=battle.waveID, debuffId=chosen))

    def test_hired_heroes_stand_in_its_team_until_the_run_ends(self):
        self.ask("CG_Show_Lamp_Info")
        hired = self.player.state["labyrinth"]["heroes"][0]["key"]
        own = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]
        self.assertFalse(self.granted("CG_Change_Battle_Array", battleType=2, heroKeys=[own, hired]))
        self.assertTrue(self.granted("CG_Change_Battle_Array", battleType=13, heroKeys=[own, hired]))

        def team():
            return next(fields["heroKeys"] for name, fields in self.ask("CG_Loading_Role") if name == "GC_Init_Battle_Array" and fields["battleType"] == 13)
        self.assertEqual([own, hired], team())
        self.pass_time(7 * kit.DAY)
        self.assertEqual([own, EMPTY_SLOT], team())


if __name__ == "__main__":
    unittest.main()
