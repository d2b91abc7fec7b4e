"""The alliance war."""
import random
import unittest
from unittest import mock

from fixtures import Days, Login
import clock
import kit
from rules import club, cross_alliance, cross_alliance_forts, cross_alliance_rankings, cross_alliance_tasks
from rules.people import line_ups, population, who


class CrossAllianceTest(Days):
    def test_a_fort_is_lost_with_the_last_hero_who_holds_it(self):
        self.start("leader")
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        used_up = 7  # the key of a hero whom the player no longer has
        fort = {"land": 2, "since": clock.now(), "fetched": clock.now(), "watched": clock.now(), "morale": 100}
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["cross_alliance"]["own"] = [fort | {"fort": 201, "garrison": 117, "team": [hero, used_up]},
                                                      fort | {"fort": 202, "garrison": 118, "team": [used_up]}]
        held = dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]["crossMineFortList"]
        self.assertEqual([each["fortId"] for each in held], [201])

    def test_whoever_loses_his_club_is_in_the_rankings_until_the_end_and_gets_in(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.pass_time(kit.DAY)  # into the fights
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["cross_alliance"].update(wins=99, fights=99, supplies=99_000)
        club.leave(kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)))
        self.assertFalse(self.granted("CG_Open_CrossMine_Stick"))
        for _ in range(8):  # half days, into the next war
            self.pass_time(kit.DAY // 2)
            self.assertTrue(self.granted("CG_Loading_Role") and self.granted("CG_Sys_GetTime"))
        honours = dict(self.ask("CG_CrossMine_Honor"))["GC_CrossMine_Honor"]["honorRankList"]
        best = honours[0]["crossMineRankList"][0]
        self.assertEqual(("", population.own_server(kit.Turn(self.player, None))), (best["clubName"], best["serverId"]))

    def test_a_fort_is_taken_only_by_members_who_have_the_wars_level(self):
        taken = []
        for level, has_club in (45, True), (44, True), (45, False):
            self.start("leader")
            self.ask("CG_Show_CrossMine_Info")
            self.pass_time(2 * kit.DAY)
            manor = dict(self.ask("CG_Show_CrossMine_Manor", manorId=2, operType=0, fortIdList=[]))["GC_Show_CrossMine_Manor"]
            fort = next(each for each in manor["crossMineFortList"] if not each.get("uniqueHumanId"))
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
            if not has_club:
                club.leave(kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)))
            taken.append(self.granted("CG_CrossMine_Occupy_Fort", manorId=2, fortId=fort["fortId"], count=1, uniqueHumanId=0))
        self.assertEqual([True, False, False], taken)

    def test_the_shield_can_be_raised_again_once_it_has_cooled_unless_that_is_too_late(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["schedules"]["cross_alliance"]["start"] = clock.now()  # the fights begin
        hero = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]
        fort = {"land": 2, "fort": 201, "since": clock.now(), "fetched": clock.now(), "watched": clock.now(), "morale": 100, "garrison": 117, "team": [hero]}
        raised = []
        for wait in 0, 5, 24, 5, 24:  # hours
            self.pass_time(wait * kit.HOUR)
            self.ask("CG_Show_CrossMine_Info")
            self.player.state["cross_alliance"]["own"] = [fort | {"watched": clock.now()}]
            raised.append(self.granted("CG_Open_CrossMine_Stick"))
        self.assertEqual([True, False, True, False, False], raised)

    def test_a_land_yields_more_to_the_club_that_rules_it(self):
        self.start("leader")
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.ask("CG_Show_CrossMine_Info")
        state, land = self.player.state["cross_alliance"], kit.table("crossAllianceCompetPTemplateVO")[2]
        taken = clock.now() - kit.DAY
        state["own"] = [{"land": 2, "fort": 201, "since": taken, "fetched": taken, "watched": clock.now(), "morale": 100, "garrison": 117,
                         "team": [hero]}]
        yields = {}
        for held in 0, 4, 8:  # of the land's twelve forts, by the club
            others = [fort for fort in cross_alliance.forts(land) if fort != 201]
            state["holders"] = {f"2/{fort}": 10010010 if at < held else 0 for at, fort in enumerate(others)}
            state["own"][0]["holds"] = []
            yields[held] = self.supplies()
        self.assertEqual({0: 1267, 4: 1382, 8: 1440}, yields)
        state["holders"] = {}
        self.assertEqual(1440, self.supplies(), "what was brought before the club lost the land stays")

    def supplies(self):
        return dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]["crossMineFortList"][0]["pebbleNum"]

    def test_heroes_who_are_called_back_bring_along_what_lies_in_their_fort(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.pass_time(2 * kit.DAY)  # into the fights
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.player.state["cross_alliance"]["own"] = [{"land": 2, "fort": 201, "since": 0, "fetched": clock.now() - kit.HOUR,
                                                       "watched": clock.now(), "morale": 100, "garrison": 117, "team": [hero]}]
        held = dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]["crossMineFortList"][0]["pebbleNum"]
        brought = dict(self.ask("CG_CrossMine_Recall_Fort", manorId=2, fortId=201))["GC_Sys_Reward"]["rewardList"]
        self.assertEqual(held, next(each["rewardCount"] for each in brought if each["rewardKind"] == kit.Kind.CrossAllianceRes))
        self.assertEqual(held, self.player.state["cross_alliance"]["supplies"])

    def test_collecting_often_brings_as_much_as_collecting_once(self):
        brought, hours = {}, 19
        for minutes in 19, 60, hours * 60:
            clock.ahead = 0
            self.start("leader")
            self.ask("CG_Show_CrossMine_Info")
            self.pass_time(kit.DAY)  # into the fights
            hero = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"]
            state = self.player.state["cross_alliance"]
            state.update(own=[{"land": 1, "fort": 201, "since": clock.now(), "fetched": clock.now(), "watched": clock.now() + kit.DAY,
                                       "morale": 100, "garrison": 117, "team": [hero]}])
            lots = lambda state, land, fort, *draw: random.Random(draw[-1] if draw else 0)  # the same each time
            with mock.patch.object(cross_alliance, "dice", lots):
                for _ in range(hours * 60 // minutes):
                    self.pass_time(minutes * kit.MINUTE)
                    self.assertTrue(self.granted("CG_CrossMine_Fetch_Reward", crossMineFetchList=[{"manorId": 1, "fortId": 201}]))
            brought[minutes] = state["supplies"], state["boxes"]
        self.assertEqual(1, len(set(brought.values())), brought)
        self.assertTrue(all(min(each) > 0 for each in brought.values()), brought)

    def test_whoever_takes_a_fort_from_the_player_has_fresh_morale(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.pass_time(2 * kit.DAY)  # into the fights
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        state = self.player.state["cross_alliance"]
        state["morale"] = {"2/201": 0}  # as the player has left it
        # Attacks are due for all the time since `watched`, and with so little morale one of them takes the fort.
        state["own"] = [{"land": 2, "fort": 201, "since": 0, "fetched": clock.now(), "watched": 0, "morale": 1, "garrison": 117,
                         "team": [hero]}]
        self.enterContext(mock.patch.object(cross_alliance, "ATTACKS_AN_HOUR", 0))  # on that fort, once the others have it
        lost = dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]
        self.assertEqual(lost["crossMineFortList"], [])
        letter = self.player.answers["GC_Get_Email_List"]["getEmailList"][0]
        self.assertEqual(("Alliance_MailLost", True), (letter["content"], letter["createtime"] < clock.now()), "on the day of the attack")
        manor = dict(self.ask("CG_Show_CrossMine_Manor", manorId=2, operType=0, fortIdList=[201]))["GC_Show_CrossMine_Manor"]
        self.assertEqual(manor["crossMineFortList"][0]["morale"], 100)

    def test_attacks_that_a_fallen_fort_spares_cost_nothing(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.pass_time(2 * kit.DAY)
        state = self.player.state["cross_alliance"]
        manor = dict(self.ask("CG_Show_CrossMine_Manor", manorId=2, operType=0, fortIdList=[]))["GC_Show_CrossMine_Manor"]
        fort = next(each for each in manor["crossMineFortList"] if each.get("uniqueHumanId") and not each["isMyClub"])
        state["morale"] = {f"2/{fort['fortId']}": 1}
        before = state["strength"]
        self.ask("CG_CrossMine_Occupy_Fort", manorId=2, fortId=fort["fortId"], count=5, uniqueHumanId=fort["uniqueHumanId"])
        self.assertEqual((1, cross_alliance.settings().occupiedStrength), (state["fights"], before - state["strength"]))

    def test_what_was_in_a_taken_forts_boxes_is_shown_once(self):
        for count, shown_by in (5, 0), (1, 1):  # one fight is watched first
            self.start("leader")
            self.ask("CG_Show_CrossMine_Info")
            self.pass_time(2 * kit.DAY)
            manor = dict(self.ask("CG_Show_CrossMine_Manor", manorId=2, operType=0, fortIdList=[]))["GC_Show_CrossMine_Manor"]
            fort = next(each for each in manor["crossMineFortList"] if each.get("uniqueHumanId") and not each["isMyClub"])
            self.player.state["cross_alliance"]["morale"] = {f"2/{fort['fortId']}": 1}
            with mock.patch.object(cross_alliance_forts, "loot", return_value=(85, 1)):
                answers = [self.ask("CG_CrossMine_Occupy_Fort", manorId=2, fortId=fort["fortId"], count=count,
                                    uniqueHumanId=fort["uniqueHumanId"])]
            answers += [self.ask("CG_Show_CrossMine_Info") for _ in range(2)]
            told = [[name for name, _ in answer].count("GC_Sys_Reward") for answer in answers]
            self.assertEqual([int(turn == shown_by) for turn in range(3)], told)
            tasks = dict(self.ask("CG_Show_CrossMine_Task"))["GC_Show_CrossMine_Task"]["crossMineTaskList"]
            self.assertIn(85, [task["taskProgress"] for task in tasks])  # what was won counts as collected

    def test_attacks_come_with_the_clock_whether_or_not_the_player_looks(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        began = clock.now()
        self.player.state["cross_alliance"]["own"] = [{"land": 2, "fort": 201, "since": began, "fetched": began, "watched": began, "morale": 100,
                                                       "garrison": 117, "team": [hero]}]
        self.pass_time(25 * kit.HOUR)
        self.ask("CG_Sys_GetTime")
        reports = dict(self.ask("CG_Show_CrossMine_Reports"))["GC_Show_CrossMine_Reports"]["crossMineReportList"]
        self.assertEqual([each["battleTime"] - began for each in reports], [24 * kit.HOUR, 12 * kit.HOUR])
        strengths = [round((each["fought"] - began) / kit.HOUR, 3) for each in self.player.state["reports"]["kept"][-2:]]
        self.assertEqual([12, 24], strengths, "the enemies are as strong as they were then")
        seen = [name for name, _ in self.ask("CG_CrossMine_PlayReport", combatBackKey=reports[1]["combatBackKey"])]
        self.assertEqual(seen, ["GC_CrossMine_PlayReport", "GC_Grab_Result", "GC_PVP_Battle"])
        self.assertNotIn("GC_PVP_Battle", dict(self.ask("CG_CrossMine_PlayReport", combatBackKey="0")))

    def test_forts_that_fall_at_once_have_a_report_each(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        heroes, began = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"], clock.now()
        self.player.state["cross_alliance"]["own"] = [
            {"land": 2, "fort": 201 + at, "since": began, "fetched": began, "watched": began, "morale": 1, "garrison": 117 + at,
             "team": [heroes[at]["key"]]} for at in range(3)]
        self.pass_time(13 * kit.HOUR)
        self.ask("CG_Sys_GetTime")
        reports = dict(self.ask("CG_Show_CrossMine_Reports"))["GC_Show_CrossMine_Reports"]["crossMineReportList"]
        self.assertEqual((3, 3), (len(reports), len({each["combatBackKey"] for each in reports})))

    def test_the_forts_that_are_held_count_each_day_until_the_war_sends_their_teams_home(self):
        self.start("leader")
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["formations"]["117"] = [hero]
        self.player.state["cross_alliance"]["own"] = [{"land": 2, "fort": 201, "since": 0, "fetched": clock.now(), "watched": clock.now() + kit.DAY * 9,
                                                       "morale": 100, "garrison": 117, "team": [hero]}]
        for _ in range(2):
            self.assertEqual(1, dict(self.ask("CG_Show_CrossMine_Task"))["GC_Show_CrossMine_Task"]["crossMineTaskList"][0]["taskProgress"])
            self.pass_time(kit.DAY)
        self.assertEqual([hero], self.player.state["formations"]["117"])
        self.pass_time(2 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual([], self.player.state["formations"]["117"])

    def test_a_day_counts_the_forts_that_were_lost_after_it(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        hero, began = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"], clock.now()
        self.player.state["cross_alliance"]["own"] = [
            {"land": 2, "fort": 201, "since": began, "fetched": began, "watched": began + kit.DAY, "morale": 1, "garrison": 117, "team": [hero]}]
        self.ask("CG_Show_CrossMine_Task")
        self.pass_time(2 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        told = [each["content"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "function_alliance_war"]
        self.assertEqual(["Alliance_MailLost", "SideModes_MailLeft"], told)

    def test_forts_of_a_war_that_is_over_count_for_no_later_day(self):
        for days, is_paid in (2, True), (4, False):
            self.start("leader")
            self.ask("CG_Show_CrossMine_Info")
            hero, began = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["key"], clock.now()
            self.player.state["schedules"]["cross_alliance"].update(stage=1, start=began - kit.DAY)  # it ends in two days
            self.player.state["cross_alliance"]["own"] = [
                {"land": 2, "fort": 201, "since": began, "fetched": began, "watched": began + 9 * kit.DAY, "morale": 100, "garrison": 117, "team": [hero]}]
            self.pass_time(days * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(int(is_paid), dict(self.ask("CG_Show_CrossMine_Task"))["GC_Show_CrossMine_Task"]["crossMineTaskList"][0]["taskProgress"], days)

    def test_nobody_attacks_his_own_club_or_has_more_forts_than_he_can_hold(self):
        self.start("leader")
        self.ask("CG_Loading_Role")
        self.ask("CG_Show_CrossMine_Info")
        held = [holder for holder in self.player.state["cross_alliance"]["holders"].values() if holder]
        self.assertLessEqual(max(map(held.count, held)), 2)
        state, turn = self.player.state["cross_alliance"], kit.Turn(self.player, None)
        clubs = {cross_alliance.club_of(turn, key) for key in state["rivals"]}
        self.assertEqual(clubs - {"The Long Table"}, {cross_alliance.club_of(turn, key) for key in cross_alliance.attackers(turn, state, {key: cross_alliance.club_of(turn, key) for key in state["rivals"]})})
        self.assertIn("The Long Table", clubs)

    def test_the_others_take_forts_from_each_other_whoever_looks(self):
        ends = []
        for looks in 1, 36:  # in the fights' first day and a half
            self.start("leader")
            self.player.state["schedules"] = {"cross_alliance": {"start": clock.now() - kit.DAY, "stage": 0, "cycle": 1}}
            before = dict(self.war()["holders"])
            for _ in range(looks):
                self.pass_time(36 * kit.HOUR / looks)
                state = self.war()
            ends.append((state["holders"], state["morale"]))
        self.assertEqual(*ends)
        taken = {fort for fort, key in ends[0][0].items() if key != before[fort]}
        self.assertTrue(5 < len(taken) < 30, taken)
        self.assertTrue(all(before[fort] for fort in taken))
        held = [*ends[0][0].values()]
        self.assertLessEqual(max(held.count(key) for key in held if key), cross_alliance.MOST)

    def test_the_others_fight_before_the_player_looks_but_not_for_a_land_that_is_still_closed(self):
        CENTRE = "1/"
        self.start("leader")
        self.player.state["schedules"] = {"cross_alliance": {"start": clock.now() - kit.DAY, "stage": 0, "cycle": 1}}
        self.player.state.pop("cross_alliance", None)
        self.ask("CG_Sys_GetTime")
        holders = [dict(self.player.state["cross_alliance"]["holders"])]
        for hours in 23, 40:
            self.pass_time(hours * kit.HOUR)
            self.ask("CG_Sys_GetTime")
            holders.append(dict(self.player.state["cross_alliance"]["holders"]))
        changed = [{fort[:2] for fort in after if after[fort] != before[fort]} for before, after in zip(holders, holders[1:])]
        self.assertTrue(changed[0])
        self.assertEqual([False, True], [CENTRE in lands for lands in changed])

    def test_whoever_joins_a_club_fights_beside_its_members(self):
        for day, joined in (2, ["Quiet Thunder"]), (0, ["Quiet Thunder", "Moth and Flame"]):  # of the war, which is prepared on the first
            with self.subTest(joined):
                self.start("veteran")
                self.player.state["schedules"] = {"cross_alliance": {"start": clock.now() - day * kit.DAY, "stage": 0, "cycle": 1}}
                for name in joined:
                    if self.player.answers["GC_Loading_Role"]["roleInfoBean"].get("clubId"):
                        self.assertTrue(self.granted("CG_Quit_Club"))
                    clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
                    self.assertTrue(self.granted("CG_Join_Club", id=next(each["id"] for each in clubs if each["clubName"] == name)))
                    self.ask("CG_Sys_GetTime")
                members = {each["uid"] for each in self.player.state["club"]["members"]}
                self.assertTrue(members & {*self.player.state["cross_alliance"]["holders"].values()})

    def war(self):
        self.ask("CG_Show_CrossMine_Info")
        return self.player.state["cross_alliance"]

    def test_defenders_fight_as_their_forts_sheet_says(self):
        self.start("leader")
        self.war()
        self.pass_time(kit.DAY + kit.HOUR)
        self.war()
        turn, state = kit.Turn(self.player, None), self.player.state["cross_alliance"]
        forts = [(land.id, fort) for land in cross_alliance.lands() for fort in cross_alliance.forts(land)]
        holders = {post: cross_alliance.holder(turn, state, *post) for post in forts}
        raised = {post for post, key in holders.items() if key and cross_alliance.has_shield(turn, state, key)}
        self.assertTrue(0 < len(raised) < len(forts) / 2, raised)
        for shielded, morale, share in (True, 100, 1.2), (True, 10, .7), (False, 100, 1), (False, 10, .5):
            post = next(each for each in forts if holders[each] and (each in raised) == shielded)
            state["morale"]["{}/{}".format(*post)] = morale
            self.assertEqual(int(shielded), cross_alliance.shown_fort(turn, state, *post)["stickState"])
            team = who(turn, holders[post]).team
            fought = line_ups.power(cross_alliance.in_spirits(turn, state, *post, team))
            self.assertAlmostEqual(share, fought / line_ups.power(team), 2)

    def test_a_fort_that_nobody_has_searched_hides_its_power_in_the_fight(self):
        self.start("leader")
        self.war()
        self.pass_time(2 * kit.DAY)
        for searches in False, True:
            manor = dict(self.ask("CG_Show_CrossMine_Manor", manorId=2, operType=0, fortIdList=[]))["GC_Show_CrossMine_Manor"]
            fort = next(each for each in manor["crossMineFortList"] if each.get("uniqueHumanId") and not each["isMyClub"] and each["morale"] > 50)
            place = {"manorId": 2, "fortId": fort["fortId"], "uniqueHumanId": fort["uniqueHumanId"]}
            if searches:
                self.ask("CG_CrossMine_Search", **place)
            fought = dict(self.ask("CG_CrossMine_Occupy_Fort", count=1, **place))["GC_PVP_Battle"]
            self.assertEqual(not searches, bool(fought["isHiddenPower"]))

    def test_a_leader_calls_his_members_to_a_land_each_day(self):
        self.start("member")
        self.ask("CG_Loading_Role")
        self.player.state["schedules"]["cross_alliance"] = {"start": clock.now() - 2 * kit.HOUR, "stage": 1, "cycle": 1}
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 45
        calls, begin = [], clock.now() - 2 * kit.HOUR
        for _ in range(4):  # the last one is after the fights
            self.ask("CG_Sys_GetTime")
            self.ask("CG_Sys_GetTime")
            calls.append(dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]["rallyId"])
            self.pass_time(kit.DAY)
        self.assertEqual([True] * 3 + [False], [*map(bool, calls)])
        said = [(line["creatTime"] - begin, line["content"]) for line in self.player.state["chat"]["lines"] if "rallies" in line["content"]]
        self.assertEqual([day * kit.DAY for day in range(3)], [moment for moment, _ in said])
        self.assertIn(kit.texts("English")[kit.table("crossAllianceCompetPTemplateVO")[calls[0]].cityName], said[0][1])
        self.assertFalse(self.granted("CG_Set_CrossMine_Rally", rallyId=2))

    def test_a_war_is_remembered_as_it_ended(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["cross_alliance"].update(supplies=90_000, wins=999, fights=999)
        for hours in 66, 12, 60, 24:  # counting, resting, preparing and fighting again
            self.pass_time(hours * kit.HOUR)
            self.ask("CG_Sys_GetTime")
            honours = dict(self.ask("CG_CrossMine_Honor"))["GC_CrossMine_Honor"]["honorRankList"]
            victories, _, clubs, _ = (each["crossMineRankList"] for each in honours)
            self.assertEqual((victories[0]["winNum"], victories[0]["odds"]), (999, kit.WHOLE))
            self.assertEqual(clubs[0]["clubName"], victories[0]["clubName"])
        self.assertEqual(self.letters("Alliance_MailPlace"), 1)

    def test_the_rankings_of_a_war_agree_with_each_other(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["cross_alliance"]["supplies"] = 500
        own, victories, players, clubs = (
            dict(self.ask("CG_Show_CrossMine_Rank", rankType=kind))["GC_Show_CrossMine_Rank"]["crossMineRankList"]
            for kind in (cross_alliance_rankings.OWN_CLUB, cross_alliance_rankings.VICTORIES, cross_alliance_rankings.SUPPLIES, cross_alliance_rankings.CLUBS))
        for each in clubs:
            self.assertEqual(each["pebbleNum"], sum(player["pebbleNum"] for player in players if player["clubName"] == each["clubName"]))
        holders = {*self.player.state["cross_alliance"]["holders"].values()} - {0}
        self.assertLessEqual(holders, {player["humanId"] for player in players})
        self.assertIn(sum(each["pebbleNum"] for each in own), [each["pebbleNum"] for each in clubs if each["clubName"] == "The Long Table"])
        for each in victories:  # a share that some number of fights gives
            self.assertIn(each["odds"], [round(kit.WHOLE * each["winNum"] / fights) for fights in range(each["winNum"], 200)])

    def test_nothing_calls_to_the_map_after_the_last_fight(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")

        def lit():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return {dot["type"] for dot in dots if dot["isLight"]} & {cross_alliance_tasks.LOST_FORT_DOT, cross_alliance_tasks.TASK_DOT}
        for days, fought in (2, True), (2.2, False), (1, False):
            self.pass_time(days * kit.DAY)
            self.player.state["cross_alliance"]["unread"] = 1  # a fort was lost
            self.assertEqual(fought, bool(lit()), days)

    def test_the_next_alliance_war_begins_for_those_who_were_in_the_last_one(self):
        self.start("member")
        for _ in range(3):
            self.assertIn("GC_Show_CrossMine_Info", dict(self.ask("CG_Show_CrossMine_Info")))
            self.assertIn("GC_Show_CrossMine_Rank", dict(self.ask("CG_Show_CrossMine_Rank", rankType=1)))
            self.pass_time(7 * kit.DAY)


if __name__ == "__main__":
    unittest.main()
