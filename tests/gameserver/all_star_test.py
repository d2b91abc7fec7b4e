"""The championships: that of the player's server, and the one between servers."""
import functools
import itertools
import types
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import clock
import kit
from rules import all_star, all_star_stakes, all_star_steps, all_star_world, arena, mail
from rules.all_star_world import (FINAL, GROUPS, GROUPS_SHOWN, MATCHES, OVER, PREHEAT, QUALIFYING, RIGHT, SCHEDULE, SCORES,
                                  championship, favourites, own_key, season)
from rules.people import matches, population


def trial(first, second, wins):
    """The fights that tell the odds, of which the first player wins so many."""
    return [[1 + number, first if number < wins else second] for number in range(all_star_stakes.TRIALS)]


class AllStarTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))

    def stage(self, id=-1):
        return self.ask("CG_Cross_AllStar_Request_stage_info", stageId=id)[-1][1]

    def turn(self):
        return kit.Turn(self.player, None)

    def winners(self, games):
        self.assertTrue(all(game["battleinfoStr"].count("=") == matches.FIGHTS for game in games))
        return {game["winuid"] for game in games}

    def players(self, games):
        return {role["roleKey"] for game in games for role in game["allStarRoleList"]}

    def test_a_first_championship_waits_until_the_heroes_have_their_values(self):
        self.start("star4")
        self.ask("CG_Sys_GetTime")
        self.ask("CG_Loading_Role")
        own = [hero for fight in self.player.state["matches"]["fights"].values() for hero in fight["own"]]
        self.assertTrue(own and all(hero["hp"] for hero in own))

    def test_whoever_comes_late_has_not_fought(self):
        for opened in 0, clock.now() - kit.MINUTE:
            self.start("star4")
            self.player.state["levels"] = {"40": opened}
            self.player.state["all_star"]["place"] = all_star.FIELD
            self.ask("CG_AllStar_GetStep")
            self.player.state["arena"].update(points=9999, fought=True)  # the best
            self.assertEqual(not opened, own_key(self.turn()) in all_star.field(self.turn(), all_star.season.now(self.turn())))

    def test_ladder_and_league_pay_whoever_has_fought_and_are_remembered_as_they_ended(self):
        for fights, looks in (0, True), (1, False), (1, True):
            with self.subTest(fights=fights, looks=looks):
                clock.ahead = 0
                self.start("veteran")
                self.player.state["schedules"]["all_star"]["start"] = clock.now() - 61 * kit.MINUTE  # the warm-up
                self.ask("CG_Loading_Role")
                shown = dict(self.ask("CG_Show_AllStar"))["GC_Show_AllStar"]
                for _ in range(fights):
                    self.assertTrue(self.granted("CG_Challenge_AllStar", rank=shown["rank"] - 1))
                ladder = [key for key in self.player.state["all_star_ladder"]["order"] if fights or key != own_key(self.turn())][:10]
                clock.ahead += 11 / 60  # the league has been fought
                league = looks and dict(self.ask("CG_AllStar_War_Info"))["GC_AllStar_War_Info"]["allStarWarInfoList"]
                self.assertEqual(looks and bool(fights), own_key(self.turn()) in [player["roleKey"] for player in league or []])
                clock.ahead += 27 / 60
                self.ask("CG_Sys_GetTime")
                self.assertEqual([fights] * 2, [self.letters(f"AllStar_Mail_{part}") for part in ("Ladder", "League")])
                edition = dict(self.ask("CG_AllStar_Rank_List"))["GC_AllStar_Rank_List"]["allStarList"][-1]["allStarLevelList"]
                ended = [[player["roleKey"] for player in level["rankList"]] for level in edition]
                self.assertEqual(ladder, ended[0])
                self.assertEqual([player["roleKey"] for player in league or []][:10], ended[1] if looks else [])

    def test_others_are_shown_on_each_place_of_both_ladders_and_can_be_challenged(self):
        for sample, topic, others, challenge in (
                ("star1", "all_star_ladder", "CG_Update_AllStarList", "CG_Challenge_AllStar"),
                ("star2", "world_all_star", "CG_Cross_AllStar_Arena_Update", "CG_Cross_Challenge_AllStar")):
            self.start(sample)
            self.ask("CG_Loading_Role")
            self.ask(others)
            ladder, own = self.player.state[topic], own_key(self.turn())
            for place in 1, 5, 12, len(ladder["order"]):
                ladder["order"].remove(own)
                ladder["order"].insert(place - 1, own)
                first, second = ({each["rank"] for each in next(iter(self.ask(others)[-1][1].values()))} - {place} for _ in range(2))
                self.assertLess(len(first & second), len(first) / 2, (sample, place))
                if place == 1:
                    rank = max(first | second)
                    self.assertTrue(self.granted(challenge, rank=rank, roleId=ladder["order"][rank - 1]), sample)

    def test_the_league_is_fought_a_round_a_minute(self):
        self.start("star1")
        self.player.state["schedules"]["all_star"]["start"] = clock.now() - 61 * kit.MINUTE  # the warm-up
        self.ask("CG_Loading_Role")
        self.ask("CG_Challenge_AllStar", rank=dict(self.ask("CG_Show_AllStar"))["GC_Show_AllStar"]["rank"] - 1)
        clock.ahead += 5 / 60  # its begin
        met = None
        for fights in range(all_star_steps.LEAGUE_ROUNDS):
            for seconds, period, opponent in (5, 1, False), (15, 2, True), (20, 3, True):
                clock.ahead += seconds / 3600
                shown = self.ask("CG_AllStar_SelfWar")[-1][1]
                self.assertEqual((period, opponent, fights), (shown["period"], "uid" in shown, len(shown["warLogList"])))
                self.assertGreater(30_001, shown["countdown"])
            self.assertNotEqual(met, met := shown["uid"])
            clock.ahead += 20 / 3600
            fought = self.ask("CG_AllStar_SelfWar")[-1][1]["warLogList"][-1]
            self.assertEqual(met, fought["targetRoleKey"])
            self.assertEqual(1, (fought["targetScore"] - shown["targetScore"] == 30) + fought["result"])  # one of them has won it
        self.assertNotIn("period", self.ask("CG_AllStar_SelfWar")[-1][1])

    def test_whoever_has_fought_is_one_of_the_32_of_the_league_from_its_beginning_on(self):
        for place, fights, plays in (40, 1, True), (33, 1, True), (20, 1, True), (20, 0, False):
            with self.subTest(place=place, fights=fights):
                clock.ahead = 0
                self.start("star1")
                self.player.state["schedules"]["all_star"]["start"] = clock.now() - 61 * kit.MINUTE  # the warm-up
                self.ask("CG_Loading_Role")
                self.ask("CG_Show_AllStar")
                ladder, own = self.player.state["all_star_ladder"], own_key(self.turn())
                ladder["left"] -= fights
                ladder["order"].remove(own)
                ladder["order"].insert(place - 1, own)
                clock.ahead += 5 / 60  # the league's beginning
                for _ in range(all_star_steps.LEAGUE_ROUNDS + 1):
                    players = [player["roleKey"] for player in self.ask("CG_AllStar_War_Info")[-1][1]["allStarWarInfoList"]]
                    self.assertEqual((32, int(plays)), (len(set(players)), players.count(own)))
                    clock.ahead += 1 / 60

    def test_all_contenders_meet_each_other_and_their_fights_can_be_watched(self):
        self.start("star4")
        self.stage()
        clock.ahead = 9 / 60
        scores = {each["roleId"]: each["score"] for each in self.stage(SCORES)["crossArenaRankBean"]}
        for key in list(scores)[::9]:
            fights = self.ask("CG_Cross_AllStar_Request_Score_other", humanId=key)[-1][1]["warLogList"]
            sides = [("", "target")[fight["targetRoleKey"] == key] for fight in fights]
            self.assertEqual([1, 2, 3, 4, 5], [fight["round"] for fight in fights])
            self.assertEqual(scores[key], fights[-1]["targetScore" if sides[-1] else "score"])
            self.assertEqual(5, len({fight["roleKey" if side else "targetRoleKey"] for fight, side in zip(fights, sides)}))
            for fight in fights:
                shown = dict(self.ask("CG_PVP_Battle_Report", pvpType=66, pvpBattleId=fight["logId"]))["GC_PVP_Battle"]
                self.assertEqual(fight["result"], shown["iswin"])

    def test_a_team_stays_as_it_is_while_its_round_is_fought(self):
        self.start("star4")
        self.ask("CG_Loading_Role")
        self.stage()
        for step, open in (2, True), (3, True), (4, False), (8, False), (9, True), (20, False), (25, False), (26, True):
            with mock.patch.object(all_star, "championship", return_value=({}, step, None)):
                self.assertEqual(open, self.granted("CG_Change_Battle_Array", battleType=103, heroKeys=[]), step)
        for name, open in ("scoring_2", True), ("team_1", True), ("fight_1_1", False), ("pause_1_2", False), ("team_2", True), ("fight_5_3", False):
            with mock.patch.object(all_star_world, "championship", return_value=({}, types.SimpleNamespace(name=name))):
                self.assertEqual(open, self.granted("CG_Change_Battle_Array", battleType=104, heroKeys=[]), name)

    def test_the_sample_champion_wins_his_edition(self):
        self.start("star10")
        self.ask("CG_Loading_Role")
        self.assertEqual(1, championship(self.turn())[0]["place"], "he wins most editions: let his file name another one")

    def test_a_place_is_paid_to_whoever_has_done_something_for_it(self):
        for fought, drawn, prizes in (False, 0, 0), (True, 0, 1), (False, 7, 1):
            self.start("star4")
            self.ask("CG_Loading_Role")
            turn, before = self.turn(), self.letters("AllStar_Mail_Prize")
            turn.state("arena")["fought"], turn.state("all_star")["drawn"] = fought, drawn
            with mock.patch.object(all_star, "keep_places", return_value=[own_key(turn)]):
                all_star.crown(turn, all_star.season.now(turn))
            self.assertEqual(prizes, self.letters("AllStar_Mail_Prize") - before, (fought, drawn))

    def test_whoever_only_looks_on_is_paid_for_the_first_one_of_a_day(self):
        self.start("star4")
        self.ask("CG_Loading_Role")
        turn, before, noon = self.turn(), self.letters("AllStar_Mail_Prize"), kit.day_begins(kit.this_day()) + 7 * kit.HOUR
        turn.state("arena")["fought"], turn.state("all_star")["drawn"] = True, 0
        for hours, prizes in (0, 1), (2, 1), (24, 2):
            with mock.patch.object(all_star, "keep_places", return_value=[own_key(turn)]):
                all_star.crown(turn, all_star.season.now(turn)._replace(start=noon + hours * kit.HOUR))
            self.assertEqual(prizes, self.letters("AllStar_Mail_Prize") - before, hours)

    def test_it_is_paid_too_when_the_arenas_season_has_ended_since(self):
        """Also if the next one rests by now."""
        for stages in 0, 1, 2, 3:
            clock.ahead = 0
            self.start("star4")
            self.ask("CG_Loading_Role")
            self.ask("CG_Sys_GetTime")
            self.player.state["arena"]["fought"] = True
            since, lengths = clock.now() - arena.season.now(self.turn()).start, arena.season.lengths
            clock.ahead += (sum((2 * lengths)[:stages]) - since + 45 * kit.MINUTE) / kit.HOUR if stages else 1
            self.ask("CG_Sys_GetTime")
            self.assertEqual(1, self.letters("AllStar_Mail_Prize"), stages)

    def go_to_step(self, step):
        """Of the next championship of the player's server in which it comes."""
        self.ask("CG_Sys_GetTime")
        _, now, stage = all_star.championship(self.turn())
        wait = all_star.begins[step - 1] - all_star.begins[now - 1] - (clock.now() - stage.start)
        clock.ahead += (wait if wait > 0 else wait + all_star.begins[-1]) / kit.HOUR
        self.ask("CG_Sys_GetTime")

    def test_whoever_sets_his_team_plays_for_prizes_each_time_even_if_he_draws_no_seat(self):
        """He comes to the second championship of a day: never, before the round in which he is beaten, and before the final. An empty
        team leaves it to his line-up."""
        def winner(wins, match):
            own, (first, second) = own_key(self.turn()), match["players"]
            return first if (first == own) == wins or own not in match["players"] else second

        self.from_noon_on()
        for round, wins, heroes in (0, True, 0), (1, False, 1), (4, True, 1), (4, True, 0):
            with self.subTest(round=round, heroes=heroes):
                clock.ahead = 0
                self.start("star4")
                self.ask("CG_Loading_Role")
                self.player.state["arena"].update(points=99999, fought=True)
                self.go_to_step(all_star.CROWNED)
                before = self.letters("AllStar_Mail_Prize")
                with mock.patch.object(matches, "winner", functools.partial(winner, wins)):
                    if round:
                        self.go_to_step(all_star.ROUNDS[round][0])
                        team = [hero["key"] for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:heroes]]
                        self.assertTrue(self.granted("CG_Change_Battle_Array", battleType=int(all_star.TEAM), heroKeys=team))
                    self.go_to_step(all_star.CROWNED)
                self.assertEqual(bool(round), self.letters("AllStar_Mail_Prize") > before)

    def test_heroes_are_free_once_their_player_is_out_of_the_championship(self):
        self.start("star4")
        self.ask("CG_Loading_Role")
        turn, others = self.turn(), population.strangers(all_star.FIELD)
        first_round = functools.partial(all_star.pair, 1)
        for players, begin, are_free in ((others, first_round, True), ([own_key(turn), *others[1:]], first_round, False), (others, all_star.crown, True)):
            turn.state("formations")[all_star.TEAM] = [5001]
            with mock.patch.object(all_star, "field", return_value=players), mock.patch.object(all_star, "keep_places", return_value=players):
                begin(turn, all_star.season.now(turn))
            self.assertEqual([] if are_free else [5001], turn.state("formations").get(all_star.TEAM, []))

    def test_the_honour_roll_remembers_the_editions_that_it_shows_and_no_others(self):
        self.start("star4")
        self.ask("CG_Loading_Role")
        before = {}
        for _ in range(all_star.SHOWN_EDITIONS + 2):
            clock.ahead += all_star.SETTINGS.cyclePeriod / 60
            shown = dict(self.ask("CG_AllStar_Rank_List"))["GC_AllStar_Rank_List"]["allStarList"]
            kept = self.player.state["all_star"]["editions"]
            self.assertEqual({str(edition["sortId"]) for edition in shown}, set(kept))
            self.assertEqual(kept, kept | {each: before[each] for each in before.keys() & kept.keys()})
            before = kept
        self.assertEqual(all_star.SHOWN_EDITIONS, len(kept))

    def test_the_parts_take_as_long_as_their_cards_say(self):
        for part, status in zip(kit.table("csbTSTemplateVO").rows, (QUALIFYING, SCORES, GROUPS, FINAL), strict=True):
            length = sum(length for name, length in zip(season.names, season.lengths) if SCHEDULE[name][0] == status)
            hours, minutes, seconds = map(int, part.time.split(":"))
            self.assertEqual(length, ((hours * 60 + minutes) * 60 + seconds) * 1000)

    def test_the_one_between_servers_runs_through_all_its_stages(self):
        self.start("star1")
        self.ask("CG_Loading_Role")
        seen, bets = [], {}
        while OVER not in seen:
            stage = self.stage()
            now = stage["crossAllStarStageBean"]["nowStageId"]
            seen += [now] * (now not in seen)
            if now == GROUPS_SHOWN and not bets:
                for game in stage["teamGameList"][:6]:
                    key = game["allStarRoleList"][0]["roleKey"]
                    self.ask("CG_Cross_AllStar_Bet", period=0, groupId=game["group"], betType=0, betResult=1, betNum=1, roleKey=key)
                    bets[game["group"]] = key
            clock.ahead += 0.25 / 60  # a quarter of a minute
        self.assertEqual(seen, list(range(PREHEAT, OVER + 1)))
        groups = self.stage(GROUPS)["teamGameList"]
        final = self.stage(FINAL)["championGameList"]
        # Whoever wins the matches of one round plays those of the next.
        for before, after in (groups[:16], groups[16:24]), (groups[16:24], groups[24:]), (groups[24:], final[:2]), (final[:2], final[2:3]):
            self.assertEqual(self.winners(before), self.players(after))
        settled = dict(self.ask("CG_Cross_AllStar_BetInfo"))["GC_Cross_AllStar_BetInfo"]["betInfoList"]
        right = {game["group"] for game in groups if bets.get(game["group"]) == game["winuid"]}
        self.assertEqual({bet["groupId"] for bet in settled if bet["resultStatus"] == RIGHT}, right)
        self.assertEqual(len(settled), len(bets))

    def prizes_of_next(self, fights):
        """Of the next championship between servers, from its qualifying on, while the player looks elsewhere."""
        before = self.letters("WorldStar_Mail_Prize")
        clock.ahead += (sum(season.lengths) - self.since_begin() + all_star_world.offset("qualifying")) / kit.HOUR + 1 / 60
        for _ in range(fights):
            offered = self.stage(QUALIFYING)["crossArenaRankBean"]
            self.assertTrue(self.granted("CG_Cross_Challenge_AllStar", roleId=next(
                player["roleId"] for player in offered if player["roleId"] != own_key(self.turn()))))
            clock.ahead += 0.2 / 60
        self.chest_is_gone = self.stage(QUALIFYING)["isReceieve"]
        clock.ahead += (all_star_world.offset("team_2") - self.since_begin()) / kit.HOUR
        self.ask("CG_Sys_GetTime")
        return self.letters("WorldStar_Mail_Prize") - before

    def since_begin(self):
        stage = championship(self.turn())[1]
        return clock.now() - stage.start + all_star_world.offset(stage.name)

    def test_the_first_one_of_a_day_in_which_the_player_fights_pays(self):
        self.from_noon_on()
        self.start("star1")
        self.ask("CG_Loading_Role")
        for fights, day, pays in (0, 0, False), (1, 0, True), (1, 0, False), (1, 1, True):
            clock.ahead += 24 * day
            begins_at = championship(self.turn())[0].get("ladderPlace")
            with self.subTest(fights=fights, day=day):
                self.assertEqual(pays, self.prizes_of_next(fights) > 0)
                own, state = own_key(self.turn()), championship(self.turn())[0]
                self.assertEqual(fights > 0, own in state["order"][:all_star_world.SETTINGS.preliminaryOutletNum])
                self.assertLessEqual(state["ladderPlace"], begins_at)
                self.assertEqual(not pays and fights > 0, bool(self.chest_is_gone))

    def test_others_fight_with_the_blessings_that_their_pages_show(self):
        self.start("star6")
        self.ask("CG_Loading_Role")
        shown = {player["roleKey"]: player["buff"] for match in self.stage(GROUPS_SHOWN)["teamGameList"] for player in match["allStarRoleList"]}
        crowd, better = favourites(self.turn(), shown), all_star_world.advantages(self.turn(), shown)
        other = next(key for key in shown if key not in crowd and key != own_key(self.turn()))
        self.assertEqual(sum(kit.table("csaBuffTemplateVO")[int(id)].value1 for id in shown[other].split("_")), 2 * better[other])
        self.assertEqual(crowd.get(own_key(self.turn()), 0), better[own_key(self.turn())], "whose team has them already")

    def test_a_bet_shows_the_teams_that_fight(self):
        self.start("star6")
        self.ask("CG_Loading_Role")
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        teams = {role["roleKey"]: role["heroInfoList"] for game in self.stage(GROUPS_SHOWN)["teamGameList"] for role in game["allStarRoleList"]}
        self.assertEqual(6, len(teams[own]))

    def test_a_player_without_heroes_sees_each_stage_too(self):
        self.start("patron")
        self.ask("CG_Loading_Role")
        for _ in range(5):
            clock.ahead += 0.3
            for id in range(PREHEAT, OVER + 1):
                self.assertEqual(id, self.stage(id)["crossAllStarStageBean"]["stageId"])

    def test_whoever_leads_the_ladder_can_still_fight(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        state = championship(self.turn())[0]
        own = own_key(self.turn())
        state["order"].remove(own)
        state["order"].insert(0, own)
        offered = self.stage(QUALIFYING)["crossArenaRankBean"]
        self.assertEqual((1, 5), (offered[0]["rank"], len(offered)))
        self.ask("CG_Cross_Challenge_AllStar", roleId=offered[1]["roleId"])
        self.assertEqual(own, state["order"][0])
        self.assertEqual(1, state["fought"])

    def test_the_crowds_favourites_fight_better(self):
        self.start("star9")
        self.ask("CG_Loading_Role")
        first, second = [key for key in championship(self.turn())[0]["order"] if key != own_key(self.turn())][:2]

        def health(favourites):
            id, _ = matches.meet(self.turn(), first, second, favourites=favourites)
            return matches.watched(self.turn(), id)["myHeroList"][0]["baseHp"]

        # A little less, since what a pet adds stays the same.
        self.assertAlmostEqual(1.145, health(favourites(self.turn(), [first])) / health({}), delta=0.01)

    def test_only_those_who_still_play_are_ranked_as_favourites(self):
        self.start("star9")
        playing = self.players(game for game in self.stage()["championGameList"] if game["group"] in MATCHES[4])
        ranked = dict(self.ask("CG_Cross_AllStar_Rank", rankType=3))["GC_Cross_AllStar_Rank"]["rankList"]
        self.assertEqual(playing, {player["roleKey"] for player in ranked})

    def test_a_bet_follows_its_player_when_a_seat_is_drawn(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        games = dict(self.ask("CG_AllStar_ChampionGame"))["GC_AllStar_ChampionGame"]["championGameList"]
        for game in games:
            for player in game["allStarRoleList"][:1]:
                self.ask("CG_AllStar_Bet", groupId=game["group"], homeUid=player["roleKey"], betType=0, betResult=0)
        with mock.patch.object(all_star.random, "randint", return_value=1):
            self.ask("CG_AllStar_Draw")
        played = all_star.championship(self.turn())[0]["matches"]
        for bet in all_star.bets(self.turn()):
            self.assertIn(bet["on"], played[str(bet["group"])]["players"])
            self.assertEqual(bet["players"], played[str(bet["group"])]["players"])

    def test_of_two_bets_that_a_draw_brings_together_one_is_paid_back(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        self.ask("CG_AllStar_ChampionGame")
        own = own_key(self.turn())
        played = all_star.championship(self.turn())[0]["matches"]
        group, home = next((group, match["players"]) for group, match in played.items() if own not in match["players"])
        seat = next(number for number in range(1, all_star.FIELD + 1) if all_star.seat(number) == (group, 0))
        for match, player in (played[group]["group"], home[1]), (next(match["group"] for match in played.values() if own in match["players"]), own):
            self.assertTrue(self.granted("CG_AllStar_Bet", groupId=match, homeUid=player, betType=0, betResult=0))
        with mock.patch.object(all_star.random, "randint", return_value=seat):
            self.ask("CG_AllStar_Draw")
        self.assertEqual([home[1]], [bet["on"] for bet in all_star.bets(self.turn())])
        letter = mail.mails(self.turn())[0]
        self.assertEqual(("AllStar_Mail_BetBack", all_star.price(1, 0).bettingNum), (letter["title"], letter["rewardDataList"][0]["rewardCount"]))

    def match_of_others(self):
        games = dict(self.ask("CG_AllStar_ChampionGame"))["GC_AllStar_ChampionGame"]["championGameList"]
        return next((game["group"], [player["roleKey"] for player in game["allStarRoleList"]]) for game in games
                    if own_key(self.turn()) not in [player["roleKey"] for player in game["allStarRoleList"]])

    def gems(self):
        return self.login("GC_Loading_Role")["roleResBean"]["diamond"]

    def test_a_stake_is_paid_with_chits_first_and_comes_back_times_its_odds(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        self.turn().give(kit.Kind.NormalItem, all_star.SETTINGS.voucherID, 12)
        group, (first, second) = self.match_of_others()
        before, spent = self.gems(), self.player.state.get("spent", {}).get("gems", 0)

        def stake(kind, result, count):
            return self.granted("CG_AllStar_Bet", groupId=group, homeUid=first, guestUid=second, betType=kind, betResult=result, betNum=count)

        def expect(wins):  # of the first player, in the trial fights
            match = all_star.championship(self.turn())[0]["matches"][str(group)]
            match["trial"] = [[first, second], trial(first, second, wins)]

        expect(all_star_stakes.TRIALS)
        self.assertFalse(stake(0, 1, 30), "nothing can be won with it")
        self.assertFalse(stake(0, 2, 30), "it can't come")
        expect(all_star_stakes.TRIALS // 2)
        self.assertFalse(stake(0, 1, 1), "one gem would bring back one")
        most, most_at_once = all_star.SETTINGS.maxNoteOnce, all_star.SETTINGS.maxNote
        self.assertFalse(stake(0, 1, most_at_once + 1))
        self.assertFalse(stake(0, 3, 1), "nobody else plays")
        for kind, results in (0, (1, 2)), (1, (1, 2, 3, 4)):
            for result in results:
                self.assertTrue(stake(kind, result, 30))
        self.assertTrue(stake(0, 1, most_at_once))
        self.assertFalse(stake(0, 1, most - 30 - most_at_once + 1), "too much on one result")
        staked = 6 * 30 + most_at_once
        self.assertEqual(before - staked + 12, self.gems())
        self.assertEqual(spent, self.player.state["spent"].get("gems", 0), "what may come back isn't spent")
        info = dict(self.ask("CG_AllStar_BetInfo", period=1, groupId=group, homeUid=second, guestUid=first))["GC_AllStar_BetInfo"]
        self.assertEqual(0, info["betInfoList"][0]["betNum"], "no plain bet")
        self.assertIn((0, 2, 30 + most_at_once), [(bet["betType"], bet["betResult"], bet["betNum"]) for bet in info["betInfoList"][1:]],
                      "whoever stands on the right here")
        clock.ahead += (all_star.begins[all_star.ROUNDS[2][0] - 1] - all_star.begins[all_star.ROUNDS[1][0] - 1]) / kit.HOUR
        match = all_star.championship(self.turn())[0]["matches"][str(group)]
        right = [bet for bet in all_star.bets(self.turn()) if bet["result"] == RIGHT]
        self.assertEqual(2, len(right), "the winner and the score")
        for bet in right:
            self.assertEqual(matches.winner(match), bet["on"])
        paid = [each["rewardCount"] for letter in mail.mails(self.turn()) if letter["title"] == "AllStar_Mail_Bet" for each in letter["rewardDataList"]]
        self.assertCountEqual([bet["count"] * bet["odds"] // kit.WHOLE for bet in right], paid)
        self.assertEqual(1, self.letters("AllStar_Mail_BetLost"), "one for all that were wrong")
        log = dict(self.ask("CG_AllStar_BetLog"))["GC_AllStar_BetLog"]["betLogList"]
        self.assertEqual({matches.winner(match)}, {bet[("homeRoleKey", "guestRoleKey")[bet["result"] - 1]] for bet in log}, "also where the score was wrong")

    def test_stakes_are_taken_on_others_and_come_back_if_the_draw_changes_their_match(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        group, (first, second) = self.match_of_others()
        own = next(match["group"] for match in all_star.championship(self.turn())[0]["matches"].values() if own_key(self.turn()) in match["players"])
        self.assertFalse(self.granted("CG_AllStar_Bet", groupId=own, homeUid=own_key(self.turn()), betType=0, betResult=1, betNum=10))
        self.assertNotIn("winOdds", dict(self.ask("CG_AllStar_BetInfo", period=1, groupId=own, homeUid=first))["GC_AllStar_BetInfo"])
        all_star.championship(self.turn())[0]["matches"][str(group)]["trial"] = [[first, second], trial(first, second, 10)]
        self.assertTrue(self.granted("CG_AllStar_Bet", groupId=group, homeUid=first, betType=0, betResult=2, betNum=10))
        self.assertTrue(self.granted("CG_AllStar_Bet", groupId=group, homeUid=first, betType=0, betResult=0), "a plain one beside it")
        seat = next(number for number in range(1, all_star.FIELD + 1) if all_star.seat(number) == (str(group), 0))
        with mock.patch.object(all_star.random, "randint", return_value=seat):
            self.ask("CG_AllStar_Draw")
        self.assertEqual([first], [bet["on"] for bet in all_star.bets(self.turn())], "the plain one follows its player")
        letter = mail.mails(self.turn())[0]
        self.assertEqual(("AllStar_Mail_BetBack", 10), (letter["title"], letter["rewardDataList"][0]["rewardCount"]))

    def test_no_odds_pay_more_than_the_chances_of_the_trial(self):
        """The match's fights are drawn from it."""
        self.start("star2")
        self.ask("CG_Loading_Role")
        for won in range(all_star_stakes.TRIALS + 1):
            match = {"players": [1, 2], "trial": [[1, 2], trial(1, 2, won)]}
            draws = [sum(winner == 1 for _, winner in fights) for fights in itertools.combinations(match["trial"][1], matches.FIGHTS)]
            scores = {(all_star_stakes.SCORE, row.ID): {row.scoreLeft} for row in kit.table("AllStarScoreTemplateVO").rows}
            results = scores | {(all_star_stakes.WINNER, 1): {2, 3}, (all_star_stakes.WINNER, 2): {0, 1}}
            odds = all_star_stakes.odds(self.turn(), match, 1)
            self.assertEqual(results.keys(), odds.keys())
            for result, wins in results.items():
                chance = sum(each in wins for each in draws) / len(draws)
                self.assertEqual(not chance, not odds[result], (won, result))
                if odds[result] > kit.WHOLE:
                    self.assertLess(chance * odds[result] / kit.WHOLE, 1, (won, result))

    def test_a_match_takes_its_fights_from_the_trial_that_told_its_odds(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        group, (first, _) = self.match_of_others()
        match = all_star.championship(self.turn())[0]["matches"][str(group)]
        all_star_stakes.odds(self.turn(), match, first)
        for _ in range(matches.FIGHTS):
            matches.go_on(self.turn(), match)
        self.assertEqual(matches.FIGHTS, len({id for id, _ in match["fights"]}))
        for fought in match["fights"]:
            self.assertIn(fought, match["trial"][1])

    def test_a_kept_match_keeps_the_odds_that_were_told_before(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        group, (first, second) = self.match_of_others()
        match = all_star.championship(self.turn())[0]["matches"][str(group)]
        match["trial"] = [[first, second], 15]  # only the number of wins
        odds = all_star_stakes.odds(self.turn(), match, first)
        self.assertEqual([11000, 50000], [odds[all_star_stakes.WINNER, result] for result in (1, 2)])
        matches.go_on(self.turn(), match)

    def test_the_servers_own_ends_with_a_champion_who_won_each_round(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        while True:
            state = dict(self.ask("CG_AllStar_ChampionGame"))["GC_AllStar_ChampionGame"]
            if state["stage"] == all_star.CROWNED:
                break
            clock.ahead += 0.5 / 60
        games = {game["group"]: game for game in state["championGameList"]}
        self.assertEqual(sorted(games), list(range(1, 16)))
        self.assertLessEqual({len(player["heroInfoList"]) for game in games.values() for player in game["allStarRoleList"]}, set(range(1, 7)))
        FINAL_MATCH, ROUNDS = 15, len(all_star.ROUNDS)
        best = dict(self.ask("CG_AllStar_EightStrong"))["GC_AllStar_EightStrong"]["rankList"]
        self.assertEqual(games[FINAL_MATCH]["winuid"], best[0]["roleKey"])
        self.assertEqual(sum(game["winuid"] == best[0]["roleKey"] for game in games.values()), ROUNDS)

    def test_the_last_one_has_a_bracket_even_if_nobody_saw_it(self):
        self.start("star9")
        self.ask("CG_Loading_Role")
        best = dict(self.ask("CG_AllStar_EightStrong"))["GC_AllStar_EightStrong"]["rankList"]
        shown = dict(self.ask("CG_AllStar_ChampionGame"))["GC_AllStar_ChampionGame"]["championGameList"]
        final = next(game for game in shown if game["group"] == 15)
        self.assertEqual(len(shown), 15)
        self.assertEqual(final["winuid"], best[0]["roleKey"])
        self.assertEqual({player["roleKey"] for player in final["allStarRoleList"]}, {player["roleKey"] for player in best[:2]})


if __name__ == "__main__":
    unittest.main()
