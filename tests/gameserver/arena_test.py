"""The season arena, and what is paid for each day like its places."""
import unittest
from unittest import mock

from fixtures import Days, Login
import clock
import kit
from rules import arena, plane_war
from rules.people import population, replays, strangers, who


class ArenaTest(Days):
    def test_each_day_of_an_arena_season_is_rewarded(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"]["fought"] = True
        for days in range(1, 10):
            self.pass_time(kit.DAY)
            self.ask("CG_Show_Arenanew")
            self.assertEqual((min(days, 7), int(days >= 7)),
                             (self.letters("ArenaNew_Mail_Daily"), self.letters("ArenaNew_Mail_Season")), days)

    def test_a_place_takes_a_fight_in_its_season(self):
        def places():
            ranked = dict(self.ask("CG_Show_Rank", rankType=arena.RANKING))["GC_ArenanewShow_Rank"]["arenanewRankInfoList"]
            listed = [each["rank"] for each in ranked if each["roleKey"] == self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]]
            return listed, dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"]["rank"]
        self.assertEqual(([], 0), places())
        self.player.state["arena"].update(fought=True, points=5000)
        self.assertEqual(([1], 1), places())
        self.pass_time(7 * kit.DAY - 30 * kit.MINUTE)
        self.assertEqual(([1], 1), places(), "it stays while the arena rests")
        self.pass_time(kit.HOUR)
        self.assertEqual(([], 0), places())

    def test_nobody_challenges_a_place_that_has_been_paid(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"].update(fought=True, points=1234)
        self.pass_time(7 * kit.DAY - 30 * kit.MINUTE)  # to the rest, without a visit before
        self.assertEqual(1234, dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"]["point"])

    def test_only_crews_that_have_flown_have_a_place(self):
        for fought in False, True:
            self.ask("CG_Show_CrossPlane_Info", showType=0)
            self.player.state["plane_war"]["fought"] = kit.now() * fought
            shown = dict(self.ask("CG_Show_CrossPlane_Rank"))["GC_Show_CrossPlane_Rank"]
            self.assertEqual(fought, shown["myCrossPlaneRank"]["rank"] > 0)

    def test_airships_are_attacked_alike_whether_the_player_looks_each_day_or_not(self):
        scores = set()
        for days in (1, 6):
            clock.ahead = 0
            self.start("veteran")
            self.ask("CG_Show_CrossPlane_Info", showType=0)
            self.player.state["activities"][str(plane_war.WAR)]["endTime"] = kit.now() + 20 * kit.DAY
            self.player.state["plane_war"].update(fought=kit.now(), day=kit.this_day())
            for _ in range(12 // days):
                self.pass_time(days * kit.DAY)
                self.ask("CG_Sys_GetTime")
            scores.add(self.player.state["plane_war"]["score"])
        self.assertEqual(1, len(scores), scores)

    def test_a_challenge_is_watched_again_and_not_another_modes_of_the_same_hour(self):
        turn = kit.Turn(self.player, None)
        first, second = population.strangers(2)
        for status, by in ((plane_war.WON, first), (arena.WON, second)):
            replays.challenge(turn, self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"], status, by=by, moment=kit.now())
        watched = dict(self.ask("CG_PVP_Battle_Report", pvpType=arena.WON, pvpBattleId=kit.now()))["GC_PVP_Battle"]
        self.assertEqual(who(turn, second).name, watched["myName"])

    def test_the_best_place_is_one_that_was_held_and_gets_no_worse(self):
        def places():
            shown = dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"]
            return shown["historyMaxRank"], shown["rank"]
        self.assertEqual(*places())
        self.pass_time(2 * kit.DAY)
        best = places()[0]
        for points in 1100, 0, 1000:
            self.player.state["arena"]["points"] = points
            told, own = places()
            self.assertEqual(min(best, own), told)
            best = told
            self.pass_time(kit.DAY)

    def test_days_away_are_paid_like_the_others(self):
        self.ask("CG_Show_Arenanew")
        self.ask("CG_Show_CrossPlane_Info", showType=0)
        self.ask("CG_Get_ClimbInfo")
        for topic in "arena", "ranked_arena", "plane_war":
            self.player.state[topic]["fought"] = True
        self.player.state["infinite_tower"]["best"] = 60
        self.ask("CG_Sys_GetTime")
        self.pass_time(3 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual([3, 3, 3], [self.letters(title) for title in ("ArenaNew_Mail_Daily", "ArenaRanked_Mail", "Airship_MailDaily")])
        weeks = self.letters("Tower_Title")
        self.pass_time(14 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual([7, 17, weeks + 2], [self.letters(title) for title in ("ArenaNew_Mail_Daily", "ArenaRanked_Mail", "Tower_Title")])

    def test_a_reward_that_was_reached_outlives_lost_fights(self):
        def ready():
            tasks = dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"]["arenanewTaskBeanList"]
            return [task["taskId"] for task in tasks if task["receieveState"] == arena.READY]
        self.ask("CG_Show_Arenanew")
        state = self.player.state["arena"]
        state.update(points=1055, top=0, taken=[])

        def lose(game, request):
            arena.settle(game, int(next(iter(state["rivals"]))), False, 10)
            return ()
        with mock.patch.dict(kit.RULES, CG_Update_Role=lose):
            self.ask("CG_Update_Role")
        self.assertEqual((1045, [1, 2]), (state["points"], ready()))
        self.assertTrue(self.granted("CG_PointReward_Arenanew", index=2))
        self.assertEqual([1], ready())
        self.pass_time(8 * kit.DAY)
        self.ask("CG_Show_Arenanew")
        self.assertEqual([], ready(), "a new season begins anew, and its rewards take fights")

    def test_what_nobody_has_collected_is_sent_to_those_who_have_fought(self):
        for fought in False, True:
            self.start("veteran")
            self.ask("CG_Show_Arenanew")
            self.player.state["arena"].update(points=1055, fought=fought)
            self.pass_time(8 * kit.DAY)
            self.ask("CG_Show_Arenanew")
            self.assertEqual(fought, self.letters("function_arena"))

    def test_revenge_waits_a_while(self):
        self.ask("CG_Show_Arenanew")
        rival = int(next(iter(self.player.state["arena"]["rivals"])))
        weak = [self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][-1]["key"]]
        self.ask("CG_Challenge_Arenanew", enemyId=rival, type=0, heroKeys=weak)
        last = max(dict(self.ask("CG_ReportAll_Arenanew"))["GC_ReportAll_Arenanew"]["arenanewReportInfoList"], key=lambda each: each["createTime"])
        self.assertEqual(0, last["status"])
        for moment, granted in (last["revengeCD"] - 1, False), (last["revengeCD"], True), (last["revengeCD"], False):
            self.pass_time(moment - kit.now())
            self.assertEqual(granted, self.granted("CG_Challenge_Arenanew", enemyId=last["videoId"], type=1, heroKeys=weak))

    def test_a_stronger_rival_brings_more_and_takes_less(self):
        def look(game, request):
            best, *_, last = sorted(arena.scores(game), key=lambda key: -arena.scores(game)[key])
            stakes.extend(arena.at_stake(game, key, won) for won in (True, False) for key in (best, last))
            return ()
        stakes = []
        self.ask("CG_Show_Arenanew")
        self.pass_time(3 * kit.DAY)  # all begin with the same points
        with mock.patch.dict(kit.RULES, CG_Update_Role=look):
            self.ask("CG_Update_Role")
        self.assertGreater(stakes[0], stakes[1])
        self.assertLess(stakes[2], stakes[3])

    def test_whoever_has_outgrown_the_season_meets_others_who_are_a_match(self):
        self.ask("CG_Show_Arenanew")
        turn = kit.Turn(self.player, None)
        weakest = sorted((key for key in population.strangers(360) if population.is_at_home(turn, key)), key=strangers.level)[:30]
        state = self.player.state["arena"]
        state["rivals"] = {str(key): 1700 - 30 * place for place, key in enumerate(weakest)}
        place, own = (dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"][name] for name in ("rank", "fightPower"))
        for _ in range(3):
            offered = [each for group in dict(self.ask("CG_Update_Arenanew"))["GC_Update_Arenanew"].values() for each in group]
            self.assertEqual(3, len(offered))
            self.assertGreaterEqual(min(each["fightPower"] for each in offered), 0.7 * own)
        self.assertLess(set(map(str, weakest)), set(state["rivals"]), "they stay")
        self.assertEqual(place, dict(self.ask("CG_Show_Arenanew"))["GC_Show_Arenanew"]["rank"])

    def test_among_equals_a_rival_has_the_place_that_the_ranking_shows(self):
        self.ask("CG_Show_Arenanew")  # all begin with the same points
        ranked = dict(self.ask("CG_Show_Rank", rankType=34))["GC_ArenanewShow_Rank"]["arenanewRankInfoList"]
        places = {each["roleKey"]: each["rank"] for each in ranked}
        for _ in range(3):
            for each in (each for group in dict(self.ask("CG_Update_Arenanew"))["GC_Update_Arenanew"].values() for each in group):
                self.assertEqual(places.get(each["roleKey"]), each["rank"] if each["rank"] <= len(places) else None)

    def test_each_of_the_old_arenas_has_other_and_stronger_players_who_are_a_match(self):
        own, before = self.login("GC_Loading_Role")["roleInfoBean"]["fightpower"], {}
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        for level in 12, 13, 14:
            self.ask("CG_Show_Arenanew")
            state = self.player.state["ranked_arena"]
            powers = {key: who(turn, key).power for key in state["order"][:-1]}
            with self.subTest(level):
                self.assertEqual((level, 60), (state["level"], len({strangers.name(key) for key in powers})))
                self.assertFalse(before.keys() & powers)
                self.assertGreaterEqual(min(powers.values()), 0.4 * own)
                for stronger, weaker in zip(sorted(powers.values()), sorted(before.values())):
                    self.assertGreater(stronger, weaker)
            before, state["application"] = powers, 2
            if level < 14:
                self.ask("CG_Arena_Apply")

    def test_those_below_challenge_the_player_each_day(self):
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        for beaten in False, True:
            with self.subTest(beaten=beaten), mock.patch.object(replays, "challenge", lambda *args, **more: {"won": beaten, "id": 1}):
                self.player.state.pop("ranked_arena", None)
                self.ask("CG_Show_Arenanew")
                state = self.player.state["ranked_arena"]
                state["order"].insert(0, state["order"].pop())
                state["fought"], others = True, state["order"][1:]
                self.pass_time(6 * kit.DAY)
                self.ask("CG_Sys_GetTime")
                self.assertEqual(beaten, state["order"].index(own) in range(6, 13))
                changed = [key for key in state["order"] if key != own]
                self.assertNotEqual(others, changed)
                self.assertEqual(sorted(others), sorted(changed))
                letters = [each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "ArenaRanked_Mail"][:6]
                self.assertEqual(6, len({each["contentParamList"][0] for each in letters}) if beaten else len(letters))
                self.assertEqual({1 + beaten}, {len(each["contentParamList"]) for each in letters}, "they name who has won")

    def test_rankings_are_those_of_the_players_arena_and_take_nobody_there(self):
        for sample in "newcomer", "keeper", "veteran":
            self.start(sample)
            self.assertEqual(1, self.login("GC_Loading_Role")["roleWarBean"]["rankLv"])
            self.assertEqual(60, len(dict(self.ask("CG_Show_Rank", rankType=12))["GC_Show_Rank"]["rankInfoList"]))
            self.assertNotIn("order", self.player.state.get("ranked_arena", {}))
        self.ask("CG_Show_Arenanew")
        self.player.state["ranked_arena"]["application"] = 2
        self.assertEqual(2, dict(self.ask("CG_Arena_Apply"))["GC_Update_RoleWar"]["roleWarBean"]["rankLv"])
        self.assertEqual(2, self.login("GC_Loading_Role")["roleWarBean"]["rankLv"])

    def test_the_event_pays_the_place_that_was_held_when_its_clock_ran_out(self):
        self.from_noon_on()
        self.start("reveller")

        def stand(place):
            order = self.player.state["ranked_arena"]["order"]
            own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
            order.remove(own)
            order.insert(place - 1, own)

        def goals():
            event = dict(self.ask("CG_Show_ActivityDetail", activityId=315))["GC_Show_ActivityDetail"]
            return {goal["progress"].split("#")[1]: goal["rewardState"] for goal in event["activityItemBeanList"]}

        self.pass_time(5 * kit.DAY + 8 * kit.HOUR)
        self.ask("CG_Show_Arenanew")
        stand(15)
        self.assertEqual({0}, set(goals().values()))
        self.pass_time(2 * kit.HOUR)
        self.ask("CG_Show_Arenanew")  # from where he fights on
        stand(1)
        self.assertEqual({"40": 1, "20": 1, "10": 3, "3": 3}, goals(), "whoever climbs later is too late, though he hasn't looked before")

    def test_nobody_was_challenged_before_the_arena_opened(self):
        def reports_after(experience):
            def look(game, request):
                game.give(kit.Kind.PlayerExp, 0, experience)
                arena.season.now(game)
                found.append(len(replays.reports(game, arena.WON)))
                return ()
            found = []
            with mock.patch.dict(kit.RULES, CG_Update_Role=look):
                self.ask("CG_Update_Role")
            return found[0]

        for sample, reports in ("keeper", 0), ("veteran", 2):
            self.start(sample)
            self.assertEqual(reports, reports_after(2000), sample)

    def test_nothing_is_handed_out_before_its_function_opens(self):
        for name, fields in ("CG_PointReward_Arenanew", {"index": 1}), ("CG_Tower_RewardReceive", {}):
            for sample in "newcomer", "veteran":
                with self.subTest(name, sample=sample):
                    self.start(sample)
                    self.ask("CG_Show_Arenanew")
                    self.player.state["arena"]["points"] = 1025
                    self.assertEqual(sample == "veteran", self.granted(name, **fields))

    def test_practice_in_the_old_arena_brings_honour_and_cards_for_some_fights_a_day_and_ends_with_a_defeat(self):
        def practise(lost_at):
            """Honour after five fights at once, of which this one is lost, and how many cards they have brought."""
            fights = iter(range(1, 6))
            with mock.patch.object(replays, "challenge", lambda *args: {"won": next(fights) != lost_at}):
                result = dict(self.ask("CG_Challenge_Arena_Sweep", roleKey=weaker))["GC_Grab_Result"]
            return purse("exploit"), sum("cardId" in each for each in result["rewardsList"])
        purse = lambda name: self.login("GC_Loading_Role")["roleResBean"][name]
        self.ask("CG_Show_Arenanew")
        order = self.player.state["ranked_arena"]["order"]
        weaker = order[-1] = order[0]
        order[0] = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        honour, high = purse("exploit"), purse("honour_M")
        self.assertEqual([(honour + 50, 5), (honour + 100, 5), (honour + 100, 0)], [practise(None) for _ in range(3)])
        self.pass_time(kit.DAY)
        self.ask("CG_Show_Arenanew")
        self.assertEqual((honour + 120, 2), practise(3))
        self.assertFalse(self.granted("CG_Challenge_Arena_Sweep", roleKey=weaker), "the heroes rest")
        self.player.state["ranked_arena"].update(level=13, rested=0)
        self.assertEqual((honour + 170, 5), practise(None))
        self.assertEqual(high + 50, purse("honour_M"), "a higher arena brings the honour of both")


if __name__ == "__main__":
    unittest.main()
