"""The world arena."""
import unittest

from fixtures import Days
import clock
import kit
from game import Login
from rules import cross_arena, heroes
from rules.cross_arena import ATTACK, DEFENCE, DEFENDED, DOT, FIRST_POINTS, LOSS, OF_DANS, PREPARATION, READY, move, setting


class CrossArenaTest(Days):
    def test_the_world_arena_pays_its_season_once_and_lowers_the_points(self):
        self.ask("CG_Loading_Role")
        keys = [hero["key"] for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]]
        for types in ATTACK, DEFENCE:  # a team for each of the three grounds
            self.ask("CG_CrossArena_Battle", crossArenaBattleList=[
                {"battleType": type, "heroKeys": [keys[at]]} for at, type in enumerate(types)])
        for _ in range(5):
            fights = [name for name, _ in self.ask("CG_Matching_Fight")]
            self.assertIn(fights.count("GC_PVP_Battle"), (2, 3), "two won grounds of three decide")
        for report in dict(self.ask("CG_Get_Report", reportType=0))["GC_Get_Report"]["rankPeportBeanList"]:
            self.assertNotEqual(report["myServerName"], report["enemyServerName"])
        points = dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))["GC_Show_CrossArena"]["point"]
        clock.ahead += 7 * 24  # the season is over
        news = dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))
        after = news["GC_Show_CrossArena"]["point"] - news["GC_Show_CrossArena"]["changePoint"]
        self.assertEqual(news["GC_New_Season_Info"], {"beforePoint": points, "afterPoing": after})
        self.assertNotIn("GC_New_Season_Info", dict(self.ask("CG_Show_CrossArena", rankType=0, type=0)))

    def test_a_seasons_prize_calls_into_the_next_one_and_then_comes_by_mail(self):
        for visit in "looks", "passes by", "is away":
            clock.ahead = 0
            self.start("veteran")
            self.ask("CG_Show_CrossArena", rankType=0, type=0)
            self.player.state["cross_arena"].update(fought=1)
            self.pass_time(7 * kit.DAY)
            if visit != "is away":
                lit = [(dot["type"], dot["param1"]) for dot in dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"] if dot["isLight"]]
                self.assertIn((DOT, 3), lit)
            if visit == "looks":
                self.assertIn("GC_Sys_Reward", dict(self.ask("CG_Show_CrossArena", rankType=0, type=0)))
            self.pass_time(7 * kit.DAY)
            self.stay()
            letters = [each["content"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]]
            self.assertEqual(visit != "looks", "CrossArena_LastSeasonText" in letters, visit)

    def test_neither_this_season_nor_the_next_outlasts_the_activity_that_lets_players_in(self):
        self.login("GC_Show_Activity")
        self.player.state["activities"]["471"]["endTime"] = clock.now() + kit.HOUR
        listed = self.login("GC_Show_Activity")["activityList"]
        season = next(each for each in listed if each["type"] == cross_arena.ACTIVITY)
        self.assertLessEqual(int(season["param"]) + 2 * sum(cross_arena.season.lengths), season["endTime"])

    def test_the_higher_one_stands_the_stronger_rivals_are_whomever_one_sends(self):
        for sample, fitting in ("leader", 300), ("veteran", 800):
            self.start(sample)
            self.ask("CG_Loading_Role")
            turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
            state, own = cross_arena.known(turn), sorted(heroes.owned(turn), key=lambda hero: -hero["fightPower"])

            def won(points, team):
                state["points"] = points
                keys = cross_arena.opponents(turn, cross_arena.others(turn)) * 5
                matches = [cross_arena.fight_grounds(turn, "", [team[ground::3] for ground in range(3)], key, points=points) for key in keys]
                return sum(sum(ground["won"] for ground in match) >= 2 for match in matches) / len(matches)
            self.assertGreater(won(FIRST_POINTS, own[:9]), 0.8, sample)
            self.assertLess(won(2 * fitting, own[:24]), 0.2, sample)
            self.assertLess(won(fitting, own[-3:]), 0.2, sample)

    def test_a_dan_that_was_reached_is_rewarded_after_lost_matches(self):
        self.ask("CG_Show_CrossArena", rankType=0, type=0)
        state = self.player.state["cross_arena"]
        state.update(points=210, top=0, taken=[], fought=1)

        def rewards():
            return [each["status"] for each in dict(self.ask("CG_Reward_Info", rewardType=OF_DANS))["GC_Reward_Info"]["rewardStatusBeanList"]]
        reached = rewards()
        self.assertIn(READY, reached)
        move(state, LOSS)
        self.assertEqual((210 + LOSS, reached), (state["points"], rewards()))

    def test_no_season_rewards_the_dan_in_which_it_begins(self):
        for _ in range(2):
            self.player.state["cross_arena"] = {"points": 500}
            shown = dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))["GC_Show_CrossArena"]
            won = dict(self.ask("CG_Reward_Info", rewardType=OF_DANS))["GC_Reward_Info"]["rewardStatusBeanList"]
            self.assertNotIn(READY, [each["status"] for each in won])
            self.pass_time(shown["seasonCountdown"] + setting(PREPARATION) + kit.MINUTE)

    def test_who_was_found_has_a_place_but_nobody_was_before_the_world_arena_opened(self):
        for opened, found in (0, True), (clock.now() - kit.HOUR, False), (clock.now() - 4 * kit.HOUR, True):
            self.start("veteran")
            self.player.state["levels"] = {"45": opened}
            reports = dict(self.ask("CG_Get_Report", reportType=0))["GC_Get_Report"]["rankPeportBeanList"]
            self.assertEqual(found, bool(reports), opened)
            shown = dict(self.ask("CG_Show_CrossArena", rankType=1, type=0))["GC_Show_CrossArena"]
            self.assertEqual(found, shown["myArenaRank"]["roleKey"] in [each["roleKey"] for each in shown["arenaRankList"]], opened)
            self.pass_time(7 * kit.DAY)
            self.assertNotIn("GC_Sys_Reward", dict(self.ask("CG_Show_CrossArena", rankType=1, type=0)), "it is paid to those who fight")
            clock.ahead = 0

    def test_points_that_others_have_moved_are_told_once(self):
        told = [dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))["GC_Show_CrossArena"]["changePoint"] for _ in range(2)]
        self.assertEqual([DEFENDED, 0], [abs(change) for change in told])

    def test_whoever_loses_his_points_at_the_end_begins_the_next_season_with_half_of_his_best(self):
        for best in 0, 600:
            clock.ahead = 0
            self.start("veteran")
            self.ask("CG_Show_CrossArena", rankType=0, type=0)
            state = self.player.state["cross_arena"]
            state.update(points=best, top=0, fought=4, defended=0)
            while state["points"]:
                move(state, max(LOSS, -state["points"]))
            self.pass_time(7 * kit.DAY)
            news = dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))
            self.assertEqual((best + FIRST_POINTS) // 2, news["GC_New_Season_Info"]["afterPoing"])
            self.assertTrue(news["GC_Sys_Reward"]["rewardList"])

    def test_in_a_lower_dan_fewer_heroes_fight(self):
        self.ask("CG_Loading_Role")
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        for points, size in (2200, 8), (100, 3):
            cross_arena.known(turn)["points"] = points
            self.assertEqual([size] * 3, [len(team) for team in cross_arena.own_teams(turn, DEFENCE)])

    def test_nothing_calls_into_the_world_arena_between_two_seasons(self):
        self.ask("CG_Show_CrossArena", rankType=0, type=0)
        end = clock.now() + dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))["GC_Show_CrossArena"]["seasonCountdown"]

        def is_lit():
            return any(dot["isLight"] for dot in dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"] if dot["type"] == DOT)
        for moment, lit in (end - kit.MINUTE, True), (end + kit.MINUTE, False), (end + setting(PREPARATION) + kit.MINUTE, True):
            self.pass_time(moment - clock.now())
            self.ask("CG_Show_CrossArena", rankType=0, type=0)
            self.player.state["cross_arena"].update(points=1000, taken=[])  # dans that are rewarded
            self.assertEqual(lit, is_lit(), moment - end)

    def test_the_hall_of_fame_has_the_best_of_the_last_season_first(self):
        self.ask("CG_Show_CrossArena", rankType=0, type=0)
        self.player.state["cross_arena"].update(points=9000, fought=1)
        clock.ahead += 7 * 24
        best = dict(self.ask("CG_Honor_Info"))["GC_Honor_Info"]["roleHonorBeanList"][0]
        self.assertEqual((best["sort"], best["rank"], best["point"]), (1, 1, 9000))


if __name__ == "__main__":
    unittest.main()
