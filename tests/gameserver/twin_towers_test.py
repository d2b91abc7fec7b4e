"""The twin towers."""
import unittest
from unittest import mock

from fixtures import Days
import kit
from game import Login
from kit import table
from rules import twin_towers
from rules.people import Robot, line_ups, replays


class TwinTowersTest(Days):
    RANKING, HOUR = 43, 3_600_000

    def test_the_first_to_pass_a_level_is_the_same_everywhere_and_always(self):
        self.ask("CG_Loading_Role")
        target = table("RankTaskRewardsTemplateVO").where(type=self.RANKING)[0]
        told = set()
        for hours in 0, 5:
            self.pass_time(hours * self.HOUR)
            reached = dict(self.ask("CG_Self_Rank", rankType=self.RANKING))["GC_Rank_Task_Show"]["rankTaskInfo"]
            first = next(each for each in reached if each["taskId"] == target.ID)
            passer = dict(self.ask("CG_Show_TeamClimb_Player", passId=target.minScore))["GC_Show_TeamClimb_Player"]["firstTeamClimbPlayer"]
            told |= {(first["name"], first["finishTime"]), (passer["name"], passer["fightPower"])}  # the time is there
        self.assertEqual(1, len(told), told)

    def test_a_boss_is_about_as_hard_to_beat_as_the_team_of_the_level_before(self):
        FIGHTS = 40
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))

        def won(id, strength):
            level = table("DoubleTowerTemplateVO")[id]
            return sum(replays.recorded(turn, key, Robot(turn, 0, team=line_ups.made_up(key, 6, strength)),
                                        twin_towers.guard(turn, level, 2))["iswin"] for key in range(FIGHTS))
        for boss, strength in (15, 60), (30, 90):
            self.assertAlmostEqual(won(boss - 1, strength), won(boss, strength), delta=FIGHTS / 4)

    def test_no_hero_climbs_in_both_teams_of_a_player(self):
        for level in table("DoubleTowerTemplateVO").rows[:8]:
            shown = dict(self.ask("CG_Show_TeamClimb_Player", passId=level.ID))["GC_Show_TeamClimb_Player"]
            for passer in shown.values():
                heroes = [hero["heroModelId"] for fight in passer["teamClimbFightList"] for hero in fight["otherHeroList"]]
                self.assertEqual(len(set(heroes)), len(heroes), heroes)
            turn = kit.Turn(self.player, None)
            weakest = min(sum(map(line_ups.power, twin_towers.passers_teams(turn, level, key))) for key in twin_towers.passers(turn, level.ID))
            self.assertEqual(weakest, shown["lowestTeamClimbPlayer"]["fightPower"])
            self.player.state["twin_towers"] = {"level": level.ID}
            told = dict(self.ask("CG_Show_TeamClimb_Info"))["GC_Show_TeamClimb_Info"]
            self.assertEqual([passer["name"] for passer in shown.values()], [told["playerName"], told["lowestPlayerName"]])

    def test_bought_keys_are_paid_back_once_no_door_is_left(self):
        settings = twin_towers.settings()
        for cut, back in (settings.powerLimit, 3), (0, 2):  # the last level takes one of those that were cut, or a bought one
            self.start("veteran")
            self.player.state["twin_towers"] = {"level": settings.maxImum, "keys": cut}
            self.assertTrue(self.granted("CG_Buy_TeamClimb_Physical", buyPhysicalNum=3))
            with mock.patch.object(replays, "recorded", lambda *_: {"iswin": 1}):
                self.assertTrue(self.granted("CG_TeamClimb_Fight", teamClimbBattleList=[
                    {"battleType": team, "heroKeys": [key]} for team, key in zip(twin_towers.TEAMS, (5001, 5002))]))
            letter = self.player.answers["GC_Get_Email_List"]["getEmailList"][0]
            self.assertEqual([kit.reward(kit.Kind.Diamond, 0, back * settings.diamondNum)], letter["rewardDataList"])

    def test_whoever_has_kept_his_watch_comes_home_with_what_he_has_found(self):
        heroes = [hero["key"] for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:2]]
        self.ask("CG_Start_Onhook", roomId=1, heroIdList=heroes)
        self.pass_time(table("DoubleTowerRoomTemplateVO")[1].mainTime)
        self.assertFalse(self.granted("CG_Cancel_Onhook", roomId=1))
        self.assertTrue(self.granted("CG_Fetch_Onhook_Reward", roomId=1))


if __name__ == "__main__":
    unittest.main()
