"""The tournament."""
import unittest
from unittest import mock

from fixtures import Days, Login
import clock
import kit
from rules import all_star_world, arena, competition
from rules.competition import (ALL_FOUGHT, AUDITIONS, BETS, CLOSED, DECIDED, FIGHTING, FINALS, FINALS_FIGHTING, FINALS_OVER, GOLD, REST,
                               ROUND_OVER, SIGN_UP)
from rules.people import opponents, replays


class CompetitionTest(Days):
    def test_a_tournament_is_played_to_its_end_and_begins_anew(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        phases = []
        for _ in range(27 * 4):  # quarters of a minute
            status = dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]
            if phases[-1:] != [(status["status"], status["round"])]:
                phases.append((status["status"], status["round"]))
            clock.ahead += 1 / 240

        def rounds(count, fighting, over, all_over):
            return [(status, round) for round in range(1, count + 1) for status in (fighting, all_over if round == count else over)]

        self.assertEqual([(SIGN_UP, 0), (CLOSED, 0), *rounds(AUDITIONS, FIGHTING, ROUND_OVER, ALL_FOUGHT),
                          (BETS, 0), *rounds(len(FINALS), FINALS_FIGHTING, FINALS_OVER, DECIDED), (REST, 0), (SIGN_UP, 0)], phases)
        self.assertIn("Competition_Mail_Place", str(self.ask("CG_Get_EmailList")))
        self.assertEqual(1, self.letters("function_tournament"), "what the matches brought and nobody took")
        fought = dict(self.ask("CG_Get_SelfContest"))["GC_Get_SelfContest"]
        self.assertGreaterEqual(len(fought["histroyEliminateInfoList"]), 4)
        self.assertEqual(0, competition.own_score(kit.Turn(self.player, None)), "each has points of its own")

    def test_whoever_has_retired_his_team_loses_by_default(self):
        self.ask("CG_Loading_Role")
        self.assertTrue(self.granted("CG_ContestSignup", teamNum=0))
        self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"].clear()
        self.pass_time(sum(competition.tournament.lengths[:-1]))  # to the rest
        self.assertTrue(self.granted("CG_Loading_Role"))
        fought = dict(self.ask("CG_Get_SelfScheduleInfo"))["GC_Get_SelfScheduleInfo"]
        self.assertEqual((0, competition.LOST_ENOUGH, 1), (fought["wincount"], fought["failcount"], fought["isout"]))
        self.assertEqual({0}, {match["battleinfoid"] for match in fought["battleInfoList"]}, "there is nothing to watch")
        self.pass_time(competition.tournament.lengths[-1])
        self.ask("CG_Sys_GetTime")
        self.assertEqual(0, self.letters("function_tournament"), "nor anything to be paid for")

    def test_the_ranking_has_those_who_play_and_the_place_that_is_paid(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        self.pass_time(sum(competition.tournament.lengths[:-1]))  # to the rest
        self.ask("CG_Sys_GetTime")
        letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "Competition_Mail_Place")
        final = dict(self.ask("CG_Get_MainContestInfo"))["GC_Get_Eliminate"]["histroyEliminateInfoList"]
        ranked = [player["roleKey"] for player in dict(self.ask("CG_Show_Rank", rankType=competition.RANKING))["GC_Show_Rank"]["rankInfoList"]]
        self.assertEqual({player["roleKey"] for match in final for player in match["contestRoleList"]}, {*ranked[:8]})
        best = dict(self.ask("CG_Get_MainContestInfo"))["GC_Get_HistroyHigh"]["roleInfo"]
        self.assertEqual(ranked[:3], [player["roleKey"] for player in best])
        place = dict(self.ask("CG_Self_Rank", rankType=competition.RANKING))["GC_Self_Rank"]["rank"]
        self.assertEqual([str(place)], letter["contentParamList"])

    def test_a_day_pays_a_place_once_also_if_its_end_is_seen_on_the_next_one(self):
        self.start("keeper")
        self.ask("CG_Loading_Role")
        self.ask("CG_Get_ContestStatus")
        for letters, (fought, prizes) in enumerate(((0, 1), (0, 1), (1, 2), (1, 2)), 1):
            turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
            state = competition.known(turn)
            state.update(own=[{}], finals=state["last"]["finals"])
            with mock.patch.object(competition.rankings, "place", return_value=1):
                stage = competition.tournament.now(turn)
                competition.resting(turn, stage._replace(start=stage.start + (fought - 1) * kit.DAY))
            state["own"] = []
            brought = [bool(each["rewardDataList"]) for each in turn.fields("GC_Get_Email_List")["getEmailList"] if each["title"] == "Competition_Mail_Place"]
            self.assertEqual((letters, prizes), (len(brought), sum(brought)))

    def test_the_same_players_come_for_three_days_however_strong_the_player_becomes(self):
        self.from_noon_on()
        self.start("veteran")
        self.ask("CG_Loading_Role")
        fields = []
        for _ in range(4):
            self.ask("CG_Get_ContestStatus")
            fields.append(self.player.state["competition"]["field"])
            for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]:
                hero["fightPower"] *= 2
            self.pass_time(kit.DAY)
        self.assertEqual([True, True, False], [before == after for before, after in zip(fields, fields[1:])])

    def test_what_was_left_is_dated_by_the_end_of_its_tournament(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_ContestSignup", teamNum=0)
        ended = competition.tournament.now(kit.Turn(self.player, None)).start + sum(competition.tournament.lengths)
        self.pass_time(kit.DAY)
        self.ask("CG_Sys_GetTime")
        left = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "function_tournament")
        self.assertEqual(ended, left["createtime"])

    def test_whoever_comes_back_late_has_met_his_rivals_as_they_were(self):
        met = []
        for days in 0, 60:
            clock.ahead = 0
            self.start("veteran")
            self.ask("CG_Loading_Role")
            self.ask("CG_ContestSignup", teamNum=0)
            self.pass_time(sum(competition.tournament.lengths[:-1]) + days * kit.DAY)
            self.ask("CG_Sys_GetTime")
            turn = kit.Turn(self.player, None)
            fought = [report for report in replays.reports(turn, competition.REPORT) if report["left"] == competition.own_key(turn)]
            met.append([[hero["lv"] for hero in report["teams"]["right"]] for report in fought[-competition.LOST_ENOUGH:]])
        self.assertEqual(*met)

    def test_whoever_missed_some_seasons_meets_rivals_chosen_by_what_they_have_become(self):
        turn, state = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)), self.player.state
        modes = [(competition.tournament, lambda: state["competition"]["field"], lambda: competition.field(turn)),
                 (arena.season, lambda: map(int, state["arena"]["rivals"]), lambda: opponents.near(turn, arena.RIVALS, at_home=True)),
                 (all_star_world.season, lambda: {*state["world_all_star"]["order"]} - {competition.own_key(turn)},
                  lambda: opponents.near(turn, len(state["world_all_star"]["order"]) - 1))]
        for season, *_ in modes:
            season.now(turn)
        self.pass_time(90 * clock.DAY)
        for season, met, chosen in modes:
            stage = season.now(turn)
            with self.subTest(season.topic), turn.at(stage.start):
                self.assertEqual({*chosen()}, {*met()})

    def test_whoever_has_bet_on_others_is_told_who_has_won_even_if_it_is_he(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_Get_ContestStatus")
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        state, own = competition.known(turn), competition.own_key(turn)
        other, backed = state["field"][:2]
        for champion, content, names in (own, "Competition_Mail_BetLostToYou", 0), (other, "Competition_Mail_BetLostText", 1):
            finals = [dict(match, players=list(match["players"])) for match in state["last"]["finals"]]
            state.update(finals=finals, bets={f"{backed} {GOLD}": 1}, own=[])
            finals[-1]["winner"] = champion
            competition.resting(turn, competition.tournament.now(turn))
            letter = turn.fields("GC_Get_Email_List")["getEmailList"][0]
            self.assertEqual((content, names), (letter["content"], len(letter["contentParamList"])))

    def test_whoever_only_bets_hears_of_it_at_the_end(self):
        self.ask("CG_Loading_Role")
        self.ask("CG_Get_ContestStatus")
        self.player.state["competition"].update(team=0, bets={f"1 {GOLD}": 1})
        self.pass_time(sum(competition.tournament.lengths))
        self.stay()
        self.assertEqual(1, self.letters("Competition_Mail_BetLost"))

    def test_who_was_away_hears_of_the_new_champion_at_once(self):
        self.assertNotIn("GC_TopOne_Info", dict(self.ask("CG_Loading_Role")), "a new player has seen none yet")
        self.ask("CG_Get_MainContestInfo")
        for _ in range(3):
            self.pass_time(sum(competition.tournament.lengths))
            told = self.login("GC_TopOne_Info")["topOne"]
            self.assertEqual(dict(self.ask("CG_Get_MainContestInfo"))["GC_Get_HistroyHigh"]["roleInfo"][0]["roleName"], told)

    def test_whoever_has_won_stands_on_the_stage_at_once(self):
        self.ask("CG_Loading_Role")
        status, answers = None, self.ask("CG_Get_MainContestInfo")
        before, told = dict(answers)["GC_Get_HistroyHigh"]["roleInfo"], answers[:]
        while status != REST:
            answers = self.ask("CG_Get_ContestStatus")
            status = dict(answers)["GC_Get_ContestStatus"]["status"]
            told += answers
            clock.ahead += 1 / 120
        best = dict(self.ask("CG_Get_MainContestInfo"))
        final = best["GC_Get_Eliminate"]["histroyEliminateInfoList"][-1]
        self.assertEqual(final["winuid"], best["GC_Get_HistroyHigh"]["roleInfo"][0]["roleKey"])
        champion = [fields["topOne"] for name, fields in told if name == "GC_TopOne_Info"][-1]
        self.assertEqual(best["GC_Get_HistroyHigh"]["roleInfo"][0]["roleName"], champion, "which the city shows")
        self.assertNotEqual(*([each["clickWonderfulCount"] for each in three] for three in (before, best["GC_Get_HistroyHigh"]["roleInfo"])),
                            "who is applauded anew")
        self.assertEqual(final["winuid"], dict(self.ask("CG_Get_LastContest"))["GC_Get_LastContest"]["histroyEliminateInfoList"][-1]["winuid"])

    def test_others_back_the_strong_and_every_bet_is_answered(self):
        self.ask("CG_Loading_Role")
        while dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]["status"] != BETS:
            clock.ahead += 1 / 120
        best = dict(self.ask("CG_Get_SignupRoleList"))["GC_Get_SignupRoleList"]["signupRoleInfo"]
        self.assertTrue(all(player["buffId"] for player in best), "each has drawn a boon or a bane")
        best.sort(key=lambda player: player["battlevalue"])
        self.assertEqual(best, sorted(best, key=lambda player: player["bettingCount"]))
        self.assertGreater(best[0]["bettingCount"], 0)
        for player in best[:4]:
            self.ask("CG_Contest_Betting", uid=player["roleKey"], bettingtype=GOLD)
        while dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]["status"] != REST:
            clock.ahead += 1 / 120
        champion = dict(self.ask("CG_Get_MainContestInfo"))["GC_Get_HistroyHigh"]["roleInfo"][0]["roleKey"]
        is_right = champion in [player["roleKey"] for player in best[:4]]
        self.assertEqual((is_right, not is_right), (self.letters("Competition_Mail_Bet"), self.letters("Competition_Mail_BetLost")))


if __name__ == "__main__":
    unittest.main()
