#!/usr/bin/env python3
"""Checks the local server: its samples, filled answers, rules, and the players' files."""
import contextlib
import io
import json
import os
import pathlib
import subprocess
import sys
import tempfile
import time
import unittest
from unittest import mock

sys.dont_write_bytecode = True
SERVER = pathlib.Path(__file__).resolve().parents[1] / "tools/gameserver"
sys.path.insert(0, str(SERVER))
import clock  # noqa: E402
import fights  # noqa: E402
import kit  # noqa: E402
from fields import Codec  # noqa: E402
from game import Game, Login  # noqa: E402
from game_tables import Record, table  # noqa: E402
from kit import Kind  # noqa: E402
from player import HELD, Accounts  # noqa: E402
from samples import Samples  # noqa: E402

CODEC = Codec()
kit.load_rules(CODEC.lists)  # before a test hides any of them
from rules import competition, cross_arena, heroes_wardrobe  # noqa: E402
from rules.shared import replays, rivals  # noqa: E402


class ShippedSamplesTest(unittest.TestCase):
    def test_every_player_and_every_answer_can_be_sent(self):
        samples = Samples(CODEC)
        for name in samples.players():
            login = samples.player(name)["login"]
            self.assertEqual((login[0], login[-1]), ("GC_Loading_Role", "GC_Enter_Game"))
        for name in {*CODEC.lists.answers, *samples.answers}:
            samples.answer(name)

    def test_no_two_things_of_a_list_share_a_key(self):
        def keys_twice(value):
            if isinstance(value, dict):
                return [twice for each in value.values() for twice in keys_twice(each)]
            if not isinstance(value, list):
                return []
            keys = [each["key"] for each in value if isinstance(each, dict) and "key" in each]
            return [key for key in set(keys) if keys.count(key) > 1] + [twice for each in value for twice in keys_twice(each)]

        samples = Samples(CODEC)
        self.assertEqual([], [twice for name in samples.players() for twice in keys_twice(samples.player(name)["answers"])])

    def test_the_server_ends_with_its_parent(self):
        for waits in ("print(server.stdout.readline().decode())", "pass"):  # also one that is killed at once
            parent = ("import os, subprocess, sys; server = subprocess.Popen([sys.executable, *sys.argv[1:], "
                      f"'--parent', str(os.getpid())], stdout=subprocess.PIPE); {waits}; os._exit(0)")
            # The server inherits the error stream, which is read to its end.
            subprocess.run([sys.executable, "-c", parent, SERVER, "--port", "0"],
                           stderr=subprocess.PIPE, timeout=60, check=True)


class ShippedPlayer(unittest.TestCase):
    def start(self, sample, folder=None):
        self.game = Game(CODEC, Accounts(Samples(CODEC), sample, folder), None)
        self.player = self.game.accounts.player(1001)

    def ask(self, name, **fields):
        return self.game.decide(Login(self.game.centre, self.player.uid, self.player), CODEC.lists.requests[name], Record(fields), "usual")

    def granted(self, name, **fields):
        return all(values.get("feedback", 1000) == 1000 for _, values in self.ask(name, **fields) if values)

    def letters(self, title):
        return [each["title"] for each in self.player.answers.get("GC_Get_Email_List", {}).get("getEmailList", [])].count(title)


class OlderSaveTest(ShippedPlayer):
    def test_an_update_lets_its_player_in_and_opens_what_is_new(self):
        self.start("veteran")
        login, kept = self.ask("CG_Loading_Role"), {}
        for answer, held, id, _ in HELD:
            fields = self.player.answers[answer]
            kept[answer] = fields | {held: [*fields[held], fields[held][0] | {id: 7_777_777}]}
        functions = dict(login)["GC_Load_OpenFunction"]
        withheld = {"then": [each["openFunctionId"] for each in functions["openFunctionList"]]}
        with contextlib.redirect_stderr(io.StringIO()) as said:
            self.player.take({"sample": "veteran", "answers": kept, "state": {"withheldFunctions": withheld}})
        self.assertEqual(said.getvalue().count("left out"), len(HELD))
        again = self.ask("CG_Loading_Role")
        self.assertEqual([name for name, _ in again], [name for name, _ in login])
        self.assertEqual(dict(again)["GC_Load_OpenFunction"], functions)
        for answer, held, *_ in HELD:
            self.assertEqual(self.player.answers[answer][held], kept[answer][held][:-1], answer)

    def test_a_won_stage_can_be_fought_below_its_level(self):
        self.start("keeper")
        won, next = 10201, 10204  # both ask for more than level 1
        self.player.answers["GC_Loading_Role"]["roleWarBean"]["maxWave"] = next
        self.player.state["campaign"]["stars"] = {str(won): 1}
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = 1
        self.assertEqual([True, False], [self.granted("CG_War_Start", waveId=id, isFast=0, num=1) for id in (won, next)])

    def test_what_a_request_brings_is_kept(self):
        request = CODEC.lists.requests["CG_WarHighest_Hero_In"]
        body = CODEC.write(request, {"levelId": 1, "heroXYInfoList": [{"key": 7, "coordId": 2}]})
        posts = []
        with tempfile.TemporaryDirectory() as folder:
            for _ in range(2):
                self.start("veteran", pathlib.Path(folder))
                posts.append(dict(self.ask("CG_WarHighest_Wave", levelId=1))["GC_WarHighest_Wave"]["heroXYInfoList"])
                self.ask(request.name, **CODEC.read(request, body))
                self.player.save()
        self.assertEqual([[], [(7, 2)]], [[(post["key"], post["coordId"]) for post in each] for each in posts])

    def test_what_events_remember_is_taken_back(self):
        self.start("reveller")
        self.ask("CG_HappyGo_Dice")
        self.ask("CG_Show_ActivityDetail", activityId=31)
        kept = self.player.state["activities"]
        self.assertLessEqual({"throws", "exchangeDay"}, {name for each in kept.values() for name in each})
        self.player.take({"sample": "reveller", "state": {"activities": kept}})


class ShippedRoleTest(ShippedPlayer):
    def login(self, answer):
        return dict(self.ask("CG_Loading_Role"))[answer]

    def gold(self):
        return self.login("GC_Loading_Role")["roleResBean"]["gold"]

    def test_gifts_open_while_they_last(self):
        self.start("keeper")
        pouches = next(stack for stack in self.login("GC_Show_ItemBagInfo_List")["showItemBagList"]
                       if stack["itemId"] == 401)
        before = self.gold()
        for count in 4, -1, 3, 1:
            self.ask("CG_UseItem_BagInfo", itemKey=pouches["key"], count=count)
        self.assertEqual(self.gold() - before, 3 * table("giftTemplateVO")[401].number1)

    def test_a_mail_is_collected_once_and_can_then_be_deleted(self):
        self.start("veteran")
        before = self.gold()
        self.ask("CG_Receive_Annex", key=40003)
        self.ask("CG_Receive_All_Annex")
        self.assertEqual(self.gold() - before, 50000)
        self.ask("CG_Delete_Email")
        self.assertEqual(dict(self.ask("CG_Get_EmailList"))["GC_Get_Email_List"]["getEmailList"], [])

    def test_patrons_are_thanked_for_the_days_on_which_they_buy(self):
        def days():
            detail = dict(self.ask("CG_Show_ActivityDetail", activityId=2))["GC_Show_ActivityDetail"]
            return detail["curDay"], [day["rewardState"] for day in detail["activityItemBeanList"]]

        self.start("newcomer")
        with mock.patch.object(clock, "ahead", 0):
            self.assertEqual((1, [0, 0, 0, 0, 0]), days())
            clock.ahead = 24
            self.ask("CG_Charge_Direct", chargeId=table("ChargeTemplateVO").rows[0].ID)
            self.assertEqual((2, [0, 1, 0, 0, 0]), days())

    def test_what_is_sold_for_money_is_no_reward(self):
        self.start("newcomer")
        self.ask("CG_CustomizedGiftSelect", activityId=461, activityItemId=2, giftBagBoxId=[1, 6])
        offers = dict(self.ask("CG_Show_ActivityDetail", activityId=461))["GC_CustomizedGiftDetail"]["giftItemList"]
        boxes = dict(self.ask("CG_Show_ActivityDetail", activityId=470))["GC_Show_ActivityDetail"]["activityItemBeanList"]
        self.assertEqual([1, 1], [offers[1]["rewardState"], boxes[0]["rewardState"]])  # they can be bought
        for activity, entry in (461, 2), (470, 1):
            with self.subTest(activity):
                self.assertFalse(self.granted("CG_Get_ActivityReward", activityId=activity, conditionId=entry, count=0))
                self.assertFalse(self.granted("CG_Activity_GetReward", activityType=activity, activityItemId=entry))

    def test_a_fight_in_the_tower_is_a_battle_of_the_day(self):
        self.start("keeper")
        layer = dict(self.ask("CG_Tower_Info"))["GC_Tower_Info"]["towerId"]
        hero = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        self.assertIn("GC_DailyTask_Info", dict(self.ask("CG_Tower_Fight", towerId=layer, heroKeys=[hero])))

    def test_every_swept_stage_counts(self):
        self.start("veteran")
        told = {fields["taskId"]: fields["count"] for name, fields in self.ask("CG_War_Sweeps", waveId=10101, num=5)
                if name == "GC_DailyTask_Info"}
        self.assertEqual(5, told[next(row.id for row in table("dailytaskTemplateVO").where(descId="task_sweep_often"))])

    def test_a_stage_counts_after_another_modes_fight_on_it_was_left(self):
        self.start("veteran")
        self.ask("CG_WarHighest_Start", levelId=1, waveId=10103)
        self.ask("CG_War_Start", waveId=10103, isFast=0, num=1)
        answers = dict(self.ask("CG_War_Report", warReportInfo={"waveId": 10103}, ep=1000))
        self.assertTrue(answers["GC_War_End"]["star"])
        self.assertIn("GC_War_Update_Level", answers)

    def test_all_achievements_are_collected_at_once(self):
        self.start("keeper")
        left = dict(self.ask("CG_OneKeyGetTaskAward", oneKeyType=3))["GC_Task_AllTaskList"]["taskInfos_DatasList"]
        self.assertTrue(all(task["count"] < task["maxCount"] for task in left), left)

    def test_the_tasks_of_every_level_fill_the_days_last_chest(self):
        last, daily = table("dailychestTemplateVO").rows[-1], table("dailytaskTemplateVO").where(missionType=1)
        functions = table("NewFunctionTemplateVO")
        self.assertGreaterEqual(sum(row.points for row in daily if row.openlv <= functions[4].openLv), last.code)
        for row in table("dailytaskTemplateVO").rows:
            if row.travelID:
                self.assertGreaterEqual(row.openlv, functions[row.travelID].openLv, row.descId)

    def test_collecting_all_opens_the_chests_too(self):
        self.start("keeper")
        self.ask("CG_War_Start", waveId=10101, isFast=0, num=1)
        self.ask("CG_War_Report", warReportInfo={"waveId": 10101}, ep=10)
        day = dict(self.ask("CG_OneKeyGetTaskAward", oneKeyType=1))["GC_DailyTask_List"]
        self.assertEqual("1,2", day["boxids"])
        self.assertFalse(self.granted("CG_TaskDaily_IntegrationReward", rewardId=1))

    def test_experience_raises_the_level_and_opens_functions(self):
        self.start("newcomer")
        with mock.patch.dict(kit.RULES, CG_Update_Role=lambda game, request: game.give(Kind.PlayerExp, 0, 2000) and ()):
            answers = dict(self.ask("CG_Update_Role"))
        self.assertGreater(self.login("GC_Loading_Role")["roleInfoBean"]["lv"], 10)
        self.assertTrue(answers["GC_Update_OpenFunction"]["openFunctionList"])

    def test_room_for_heroes_costs_what_the_client_shows(self):
        self.start("keeper")
        for _ in range(2):
            self.ask("CG_Hero_Bag_Dilatation")
        role = self.login("GC_Loading_Role")
        self.assertEqual((role["roleInfoBean"]["heroBagDilatationCount"], role["roleResBean"]["diamond"]), (10, 300))


class ShippedChampionshipsTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))

    def stage(self, id=-1):
        return self.ask("CG_Cross_AllStar_Request_stage_info", stageId=id)[-1][1]

    def winners(self, games):
        self.assertTrue(all(len(game["battleinfoStr"].split("=")) == 4 for game in games))
        return {game["winuid"] for game in games}

    def players(self, games):
        return {role["roleKey"] for game in games for role in game["allStarRoleList"]}

    def test_the_one_between_servers_runs_through_all_its_stages(self):
        self.start("star1")
        self.ask("CG_Loading_Role")
        seen, bets = [], {}
        while 10 not in seen:
            stage = self.stage()
            now = stage["crossAllStarStageBean"]["nowStageId"]
            seen += [now] * (now not in seen)
            if now == 6 and not bets:
                for game in stage["teamGameList"][:6]:
                    key = game["allStarRoleList"][0]["roleKey"]
                    self.ask("CG_Cross_AllStar_Bet", period=0, groupId=game["group"], betType=0, betResult=1, betNum=1, roleKey=key)
                    bets[game["group"]] = key
            clock.ahead += 0.25 / 60
        self.assertEqual(seen, list(range(1, 11)))
        groups = self.stage(7)["teamGameList"]
        final = self.stage(9)["championGameList"]
        for before, after in (groups[:16], groups[16:24]), (groups[16:24], groups[24:]), (groups[24:], final[:2]), (final[:2], final[2:3]):
            self.assertEqual(self.winners(before), self.players(after))
        settled = dict(self.ask("CG_Cross_AllStar_BetInfo"))["GC_Cross_AllStar_BetInfo"]["betInfoList"]
        right = {game["group"] for game in groups if bets.get(game["group"]) == game["winuid"]}
        self.assertEqual({bet["groupId"] for bet in settled if bet["resultStatus"] == 1}, right)
        self.assertEqual(len(settled), len(bets))

    def test_a_bet_shows_the_teams_that_fight(self):
        self.start("star6")
        self.ask("CG_Loading_Role")
        own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]
        teams = {role["roleKey"]: role["heroInfoList"] for game in self.stage(6)["teamGameList"] for role in game["allStarRoleList"]}
        self.assertEqual(6, len(teams[own]))

    def test_a_player_without_heroes_sees_each_stage_too(self):
        self.start("patron")
        self.ask("CG_Loading_Role")
        for _ in range(5):
            clock.ahead += 0.3
            for id in range(1, 11):
                self.assertEqual(id, self.stage(id)["crossAllStarStageBean"]["stageId"])

    def test_the_servers_own_ends_with_a_champion_who_won_each_round(self):
        self.start("star2")
        self.ask("CG_Loading_Role")
        while True:
            state = dict(self.ask("CG_AllStar_ChampionGame"))["GC_AllStar_ChampionGame"]
            if state["stage"] == 26:
                break
            clock.ahead += 0.5 / 60
        games = {game["group"]: game for game in state["championGameList"]}
        self.assertEqual(sorted(games), list(range(1, 16)))
        self.assertLessEqual({len(player["heroInfoList"]) for game in games.values() for player in game["allStarRoleList"]}, set(range(1, 7)))
        best = dict(self.ask("CG_AllStar_EightStrong"))["GC_AllStar_EightStrong"]["rankList"]
        self.assertEqual(games[15]["winuid"], best[0]["roleKey"])
        self.assertEqual(sum(game["winuid"] == best[0]["roleKey"] for game in games.values()), 4)


class ShippedHeroesTest(ShippedPlayer):
    def heroes(self):
        return dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]

    def teams(self):
        return {values["battleType"]: values["heroKeys"]
                for name, values in self.ask("CG_Loading_Role") if name == "GC_Init_Battle_Array"}

    def test_heroes_come_with_their_values_and_teams_name_owned_heroes(self):
        for sample in ("keeper", "veteran"):
            self.start(sample)
            self.assertTrue(all(hero["fightPower"] > 0 and hero["hp"] > 0 for hero in self.heroes()))
            self.assertLessEqual(set(sum(self.teams().values(), [])), {hero["key"] for hero in self.heroes()})

    def test_a_costume_for_a_time_is_taken_back(self):
        nefra, costume = 5004, 8603
        owned = lambda: [skin["skinKey"] for skin in dict(self.ask("CG_Show_Skin_Info"))["GC_Update_Skin_Info"]["skinDataList"]]
        worn = lambda: next(hero["skinId"] for hero in self.heroes() if hero["key"] == nefra)
        self.start("veteran")
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.assertTrue(self.granted("CG_Dress_Skin", skinKey=costume, heroKey=nefra))
        self.assertEqual((costume in owned(), worn()), (True, 66004))
        clock.ahead = 5 * 24 + 1
        self.ask("CG_Update_Skin", skinKey=costume, heroKey=nefra)
        self.assertEqual((costume in owned(), worn()), (False, 0))

    def test_worn_pieces_count_together(self):
        self.start("keeper")
        pieces = [{"key": 9000 + id, "equipId": id, "lv": 10, "count": 1} for id in (1003, 2003, 3003, 4003)]
        self.player.answers["GC_Show_EquipBagInfo_List"]["showEquipBagList"] = pieces
        key, bare = self.heroes()[0]["key"], self.heroes()[0]["hp"]
        for piece in pieces:
            self.ask("CG_Dress_Equip", equipKey=piece["key"], heroKey=key)
        stock = heroes_wardrobe.BagEquipment(kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player)))
        suit, master = 280, 80
        self.assertEqual(self.heroes()[0]["hp"], bare + sum(stock.values(piece)["hp"] for piece in pieces) + suit + master)
        self.player.answers["GC_Equip_SuccinctInfo"] = {
            "equipFinishSuccinctList": [{"key": piece["key"], "grade": 1} for piece in pieces]}
        self.assertEqual([self.heroes()[0][name] for name in ("equipStrengId", "equipSuccinctId")], [101, 201])

    def test_what_blesses_all_heroes_is_in_their_values(self):
        self.start("veteran")
        before = [hero["hp"] for hero in self.heroes()]
        self.assertTrue(self.granted("CG_Part_Uplv_Info", statueId=1, partSite=1, partCode=101))
        self.assertTrue(all(hero["hp"] > hp for hero, hp in zip(self.heroes(), before)))

    def test_a_soul_of_the_great_beast_strengthens_all_heroes(self):
        self.start("veteran")
        before = [hero["hp"] for hero in self.heroes()]
        pushed = dict(self.ask("CG_Install_Flag", flag1id=102, position=3))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        self.assertTrue(all(hero["hp"] > hp for hero, hp in zip(pushed, before)))
        self.assertEqual([hero["hp"] for hero in self.heroes()], [hero["hp"] for hero in pushed])

    def test_a_bond_strengthens_its_heroes_once_all_are_there(self):
        clover, cato, dusty, understudies = 10111, 10221, 10231, 105
        self.start("keeper")
        before = {hero["heroId"]: hero["attack"] for hero in self.heroes()}
        self.player.answers["GC_HeroFragment_ShowList"]["showHeroFragmentList"] = [{"key": 7, "heroFragmentId": dusty * 100, "count": 99}]
        met = dict(self.ask("CG_Compose_HeroInfo", key=7, num=1))["GC_Update_HeroFate_Info"]["updateHeroFateList"]
        self.assertEqual([fate["fateId"] for fate in met], [understudies])
        after = {hero["heroId"]: hero["attack"] for hero in self.heroes()}
        self.assertTrue(all(after[id] > before[id] for id in (clover, cato)))

    def test_heroes_of_a_camp_make_a_halo(self):
        camps = {camp: [row.heroID for row in table("HeroTemplateVO").rows if row.campType == camp and row.baseheroID == row.heroID]
                 for camp in range(1, 6)}
        for counts, share in {(2, 2, 2): 0, (3, 1, 1): 800, (2, 3): 1200, (3, 0, 0, 1): 1500, (3, 0, 0, 0, 2): 1200, (0, 0, 0, 0, 3): 0}.items():
            team = [{"heroId": id} for camp, count in enumerate(counts, 1) for id in camps[camp][:count]]
            self.assertEqual((len(team), fights.halo(team)), (sum(counts), (share, share)))

    def test_statues_keep_their_word_when_a_duel_begins(self):
        self.start("veteran")
        team = self.heroes()[:3]
        for statue, given in (fights.HUNTRESS, "enemyDamagehp"), (fights.SAGE, "mymp"), (fights.DAWNBRINGER, None):
            fought = fights.fight(team, team, 5, ([{"statueId": statue, "statueLv": 1}], []))
            first = fought["battleInfoList"][0]["roundInfoList"]
            shown = next(each for each in first if table("SkillTemplateVO").get(each.get("skillId"), None)
                         and table("SkillTemplateVO")[each["skillId"]].statue == statue)
            self.assertTrue(shown[given] if given else any(each["buffId"] == 5203 for each in first[0]["buffList"]))

    def test_a_pet_helps_in_duels_but_does_not_decide_them(self):
        self.start("veteran")
        team = self.heroes()[:6]
        wins = [sum(fights.fight(team, team, seed, pets=pets)["iswin"] for seed in range(200)) for pets in ((0, 18), (0, 0), (18, 0))]
        self.assertEqual(wins, sorted(wins))
        self.assertTrue(10 < wins[0] < wins[1] - 20 and wins[1] + 20 < wins[2] < 190, wins)

    def test_grown_statues_keep_their_further_promises(self):
        self.start("veteran")
        team = [hero | {"heroSkillList": []} for hero in self.heroes()[:5]]

        def rounds(statue, level):
            for seed in range(60):
                fought = fights.fight(team, team, seed, ([{"statueId": statue, "statueLv": level}], []))
                yield from (each["roundInfoList"] for each in fought["battleInfoList"])

        def blocked(duel):
            return any(each["attackType"] & fights.BLOCK and not each["attackType"] & fights.RIGHT for each in duel)

        def rises(duel):
            return any(each["myCurehp"] and not each["myhp"] for each in duel)

        def critical_volley(duel):
            return any(each["attackType"] == fights.SKILL | fights.CRIT and not each["round"] for each in duel)

        def mends(duel):
            return any(each["attackType"] == fights.BUFF and each["myCurehp"] and each["myhp"] for each in duel)

        for statue, level, share in ((fights.LAMPLIGHTER, 3, blocked), (fights.DAWNBRINGER, 6, rises),
                                     (fights.HUNTRESS, 6, critical_volley), (fights.DAWNBRINGER, 3, mends)):
            before, after = (sum(map(share, rounds(statue, each))) for each in (level - 1, level))
            if share is blocked:
                self.assertTrue(before and not after)
            else:
                self.assertGreater(after, before)

    def test_a_saved_team_comes_back_and_a_strange_hero_is_refused(self):
        self.start("keeper")
        team = [self.heroes()[3]["key"], -10_000_000_000, self.heroes()[0]["key"]]
        self.assertIn(("GC_Change_Battle_Array", {"optionalData": b"f"}),
                      self.ask("CG_Change_Battle_Array", battleType=102, heroKeys=team))
        self.assertEqual(self.ask("CG_Change_Battle_Array", battleType=102, heroKeys=[7])[0][1],
                         {"feedback": kit.NOT_POSSIBLE})
        self.assertEqual(self.teams()[102], team)

    def test_fragments_become_a_hero_while_they_last(self):
        self.start("keeper")
        before = len(self.heroes())
        for _ in range(2):
            self.ask("CG_Compose_HeroInfo", key=6001, num=1)
        self.assertEqual([hero["heroId"] for hero in self.heroes()[before:]], [10023])


class ShippedSoulStonesTest(ShippedPlayer):
    HERO, WORN, LOCKED, LOOSE, OTHER = 5001, 8703, 8707, 8710, 8711

    def setUp(self):
        self.start("veteran")

    def stones(self):
        return {stone["yuhunKey"]: stone for stone in dict(self.ask("CG_Loading_Role"))["GC_Show_YuhunDetail"]["yuhunInfoBean"]}

    def test_what_is_worn_locked_or_named_twice_is_neither_sold_nor_used_up(self):
        before = self.stones()
        for keys in [self.WORN], [self.LOCKED], [self.LOOSE, self.LOOSE], [self.LOOSE, 1], []:
            self.ask("CG_Sell_Yuhun", yuHunIdList=keys)
            self.ask("CG_Strengthen_Yuhun", yuhunKey=self.OTHER, consumeYuhunKeyList=keys)
        self.assertEqual(self.stones(), before)
        self.ask("CG_Sell_Yuhun", yuHunIdList=[self.LOOSE])
        self.assertEqual(before.keys() - self.stones().keys(), {self.LOOSE})

    def power(self):
        heroes = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        return next(hero["fightPower"] for hero in heroes if hero["key"] == self.HERO)

    def test_a_worn_stone_counts_for_the_power_at_once(self):
        before = self.power()
        answers = dict(self.ask("CG_Unsnatch_Yuhun", heroKey=self.HERO, yuhunKey=[self.WORN]))
        pushed = answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        self.assertEqual([hero["fightPower"] for hero in pushed], [self.power()])
        self.assertLess(self.power(), before)
        self.ask("CG_Dress_Yuhun", heroKey=self.HERO, yuhunKey=[self.WORN])
        self.assertEqual(self.power(), before)

    def test_a_talent_improves_the_gear_that_is_worn(self):
        padded_lining, coat, short_candle = 2100, 31008, 1
        self.ask("CG_Dress_Equip", heroKey=self.HERO, equipKey=coat)
        before = self.power()
        self.ask("CG_Study_Talent", talentId=padded_lining, type=0)
        answers = dict(self.ask("CG_Speed_Study_Talent", talentId=padded_lining, useId=short_candle, useCount=1))
        self.assertIn("GC_HeroDetailedList_Show", answers)
        self.assertGreater(self.power(), before)

    def test_a_hero_who_leaves_gives_back_what_he_wears(self):
        from rules import heroes
        self.assertEqual(self.stones()[self.WORN]["heroKey"], self.HERO)
        leave = lambda game, request: heroes.remove(game, [heroes.find(game, self.HERO)]) or ()  # noqa: E731
        with mock.patch.dict(kit.RULES, CG_Update_Role=leave):
            self.ask("CG_Update_Role")
        self.assertNotIn(self.HERO, [stone["heroKey"] for stone in self.stones().values()])

    def test_who_retires_a_hero_sees_that_its_gear_stays(self):
        worn = sum(stone["heroKey"] == self.HERO for stone in self.stones().values())
        preview = dict(self.ask("CG_Smelter_Show_Decompose", smelter=1, smelterList=[{"key": self.HERO}]))
        kinds = [reward["rewardKind"] for reward in preview["GC_Smelter_Show_Decompose"]["rewardList"]]
        self.assertEqual(kinds.count(Kind.Yuhun), worn)
        self.assertIn(Kind.Artifact, kinds)

    def test_the_crystal_tells_that_soul_gear_came_off(self):
        put_in, take_out, guest = 1, 2, 5006
        for stones, told in ([], 0), ([self.WORN], 1):
            self.start("veteran")
            self.ask("CG_Dress_Yuhun", heroKey=guest, yuhunKey=stones)
            for operation in put_in, take_out:
                answers = dict(self.ask("CG_Crystal_Hero_Operate", operateType=operation, crystalPos=1, heroKey=guest,
                                        autoDownEquipStatus=1))
            self.assertEqual(answers["GC_Crystal_Hero_Operate"]["mitamaType"], told)


class ShippedAllianceWarTest(ShippedPlayer):
    def test_a_fort_is_lost_with_the_last_hero_who_holds_it(self):
        self.start("leader")
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["key"]
        used_up = 7
        fort = {"land": 2, "since": 0, "fetched": 0, "watched": clock.now(), "morale": 100}
        self.ask("CG_Show_CrossMine_Info")
        self.player.state["cross_alliance"]["own"] = [fort | {"fort": 201, "garrison": 117, "team": [hero, used_up]},
                                                      fort | {"fort": 202, "garrison": 118, "team": [used_up]}]
        held = dict(self.ask("CG_Show_CrossMine_Info"))["GC_Show_CrossMine_Info"]["crossMineFortList"]
        self.assertEqual([each["fortId"] for each in held], [201])


class ShippedClubTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))

    def join(self, name):
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        return dict(self.ask("CG_Join_Club", id=next(club["id"] for club in clubs if club["clubName"] == name)))

    def test_a_club_that_has_thought_about_it_shows_all_it_has(self):
        self.start("veteran")
        self.assertEqual(2, self.join("The Long Table")["GC_Join_Club"]["state"])
        clock.ahead += 1 / 30
        self.assertGreater(len(dict(self.ask("CG_Sys_GetTime"))["GC_Load_Club_Log_Info"]["logInfoList"]), 1)
        self.assertTrue(dict(self.ask("CG_Enter_Club"))["GC_Load_Club_Gift_Info"]["clubGiftInfoList"])

    def test_another_clubs_packets_hold_nothing_that_was_picked_today(self):
        self.start("member")
        for club in None, "The Night Bakers":
            if club:
                self.ask("CG_Quit_Club")
                self.join(club)
            packets = dict(self.ask("CG_Enter_Club"))["GC_Load_Club_Gift_Info"]
            picked = [self.granted("CG_GetClubGift", giftKey=each["giftKey"]) for each in packets["clubGiftInfoList"]]
            self.assertEqual(not club, any(picked), club)

    def test_another_club_asks_for_fragments_of_its_own(self):
        self.start("member")
        asking = []
        for club in None, "The Night Bakers":
            if club:
                self.ask("CG_Quit_Club")
                self.join(club)
            board = dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]
            asking.append({each["requestUid"] for each in board["requestList"]})
            self.assertTrue(self.granted("CG_Answer_Donate", requesterUid=max(asking[-1])))
        self.assertTrue(asking[0].isdisjoint(asking[1]), asking)
        self.assertEqual(1, dict(self.ask("CG_Show_DonateData"))["GC_Show_DonateData"]["donateNum"])

    def test_another_club_pays_nothing_for_the_rounds_before(self):
        self.start("member")
        clock.ahead += 9  # into the third round
        self.ask("CG_Show_Club_Fight_Info")
        paid = self.letters("club_war_mail")
        for hours in 0, 18, 18, 18, 18:  # the same war and later ones
            self.ask("CG_Quit_Club")
            clock.ahead += hours
            self.join("The Night Bakers")
            self.ask("CG_Show_Club_Fight_Info")
            self.assertEqual(paid, self.letters("club_war_mail"), hours)


    def test_a_club_takes_in_the_player_and_nobody_else_at_once(self):
        self.start("veteran")
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        listed = next(club["memberNum"] for club in clubs if club["clubName"] == "The Night Bakers")
        self.join("The Night Bakers")
        members = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
        self.assertEqual(listed + 1, len(members))

    def test_every_mode_knows_the_same_members(self):
        self.start("leader")
        self.ask("CG_Show_CrossMine_Info")
        clock.ahead += 40  # well into the alliance war
        for expelled in None, "Fern Moth":
            shown = dict(self.ask("CG_Get_Club_Member_Info"))["GC_Get_Club_Member_Info"]["clubMemberList"]
            if expelled:
                self.assertTrue(self.granted("CG_Evict_Club", uid=next(each["uid"] for each in shown if each["roleName"] == expelled)))
            members = {each["roleName"] for each in shown} - {expelled, "Saffron"}  # the player needs a score first
            own = dict(self.ask("CG_Show_Club_Fight_Info"))["GC_Show_Club_Fight_Info"]["groupClubInfo"]
            war = dict(self.ask("CG_Show_CrossMine_Rank", rankType=1))["GC_Show_CrossMine_Rank"]["crossMineRankList"]
            boss = dict(self.ask("CG_Get_Club_BossRanking"))["GC_Get_Club_BossRanking"]["roleList"]
            self.assertEqual(members, {each["roleName"] for each in war} - {"Saffron"}, expelled)
            self.assertLessEqual({each["nickname"] for each in boss}, members, expelled)
            self.assertIn(len(members) + 1, [each["memberNum"] for each in own], expelled)

    def test_the_short_name_is_the_one_that_the_club_has_chosen(self):
        self.start("leader")
        self.assertTrue(self.granted("CG_Modify_Club_Abbreviation", Aabbreviation="ZZZ"))
        ranked = dict(self.ask("CG_Show_CrossMine_Rank", rankType=4))["GC_Show_CrossMine_Rank"]
        self.assertEqual("ZZZ", ranked["myClubAbbreviation"])
        self.assertIn("ZZZ", [each["clubAbbreviation"] for each in ranked["crossMineRankList"]])

    def test_whoever_has_hurt_a_fallen_boss_most_is_paid_for_it(self):
        self.start("leader")
        heroes = [hero["key"] for hero in dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:5]]
        floor = dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]["nowBarrierId"]
        gems = []
        for hurt in 0, 1_000_000:
            self.player.state["club_boss"].update(floor=floor - 1, wakes=0, lost=1_000_000, damage={"own": hurt})
            result = dict(self.ask("CG_ClubBoss_battle", key=floor, heroKeys=heroes))["GC_Grab_Result"]
            gems.append(sum(each["rewardCount"] for each in result["rewardsList"][0]["rewardDataList"] if each["rewardKind"] == 2))
        self.assertLess(*gems)

    def test_looking_into_a_castles_battle_costs_no_fight(self):
        self.start("leader")
        clock.ahead += (36 - time.localtime().tm_hour) % 24
        castles = dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"]
        hero = dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][0]["heroId"]
        self.assertTrue(self.granted("CG_Club_Help_Hero", heroId=hero, castleId=castles[0]["castleId"]))
        clock.ahead += 7
        for _ in range(2):
            self.assertTrue(self.granted("CG_Club_Battle_Challenge", castleId=castles[0]["castleId"], clubWaveType=1))
        self.assertEqual(castles[0]["challenge"], dict(self.ask("CG_Club_Enter_Battle"))["GC_Club_Enter_Battle"]["clubCastleInfoList"][0]["challenge"])

    def test_a_week_of_dice_pays_the_clubs_place_once(self):
        self.start("member")
        with mock.patch("rules.club_dice.thrown", lambda count: count):
            self.ask("CG_Club_Start_Dice")
        self.assertTrue(self.granted("CG_Club_Accounts_Dice"))
        for days, letters in (0, 0), (7, 1), (7, 1):
            clock.ahead += 24 * days
            self.ask("CG_Sys_GetTime")
            self.assertEqual(letters, self.letters("club_function_dice"), days)

    def test_a_weeks_reward_that_nobody_took_comes_by_mail(self):
        self.start("member")
        self.ask("CG_Red_Point")
        self.assertTrue(self.granted("CG_Receive_Week_Reward"))
        for letters in 1, 3:  # only that of the post; then both
            clock.ahead += 24 * 7
            self.ask("CG_Red_Point")
            self.assertEqual(letters, self.letters("ClubBoss_Week"))

    def test_nobody_leaves_during_the_alliance_war(self):
        self.start("veteran")
        self.join("The Night Bakers")
        self.assertFalse(self.granted("CG_Quit_Club"))
        clock.ahead += 24 * 4.5
        self.assertTrue(self.granted("CG_Quit_Club"))

    def test_a_club_climbs_no_higher_than_its_level_and_the_last_boss(self):
        self.start("leader")
        self.ask("CG_Get_Club_BossInfo")
        heroes = [hero["key"] for hero in dict(self.ask("CG_Loading_Role"))["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:5]]
        for level, floor, now, may in (4, 39, 40, True), (4, 40, 41, False), (5, 50, 50, False):
            self.player.answers["GC_Load_Club_Info"]["clubInfo"]["lv"] = level
            self.player.state["club_boss"].update(floor=floor, wakes=0)
            shown = dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]
            self.assertEqual(now, shown["nowBarrierId"])
            self.assertEqual(may, self.granted("CG_ClubBoss_battle", key=floor + 1, heroKeys=heroes), floor)


class RivalsTest(ShippedPlayer):
    NEIGHBOUR, STRANGER = 20_030_001, 77_010_001
    WON = 64

    def setUp(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")  # gives the heroes their values
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        self.own = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"]

    def test_every_record_can_name_whoever_it_is_about(self):
        named = [record for record in CODEC.lists.records if {"key", "name"} <= set(rivals.told(self.turn, record).values())]
        self.assertGreater(len(named), 30)
        for record in named:
            for key in self.own, self.NEIGHBOUR, self.STRANGER:
                values = rivals.shown(self.turn, key, record)
                self.assertIn(key, values.values())
                CODEC.write(record, values)

    def test_nobody_made_up_shares_a_name(self):
        names = {rivals.rival(self.turn, key)["name"] for key in rivals.strangers(rivals.MANY)}
        self.assertEqual(rivals.MANY, len(names))

    def test_a_ranking_holds_the_player_who_moves_with_the_score(self):
        others = rivals.scores(self.turn, "tower", 100, 20)
        for score, rank in (0, None), (1, 21), (52, 11), (101, 1):
            entries = rivals.ranking(self.turn, "ArenanewRankInfo", others | {self.own: score}, "point")
            self.assertEqual([*range(1, len(entries) + 1)], [each["rank"] for each in entries])
            self.assertEqual(rank, next((each["rank"] for each in entries if each["roleKey"] == self.own), None))

    def test_the_ladder_offers_others_as_long_as_there_are_some(self):
        offered, beaten = dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]["rivalInfo"], set()
        for _ in range(9):
            self.assertEqual(sorted(each["fightPower"] for each in offered), [each["fightPower"] for each in offered])
            self.assertFalse(beaten & {each["roleKey"] for each in offered})
            if dict(self.ask("CG_Ladder_Challenge", uid=offered[0]["roleKey"], serverID=1))["GC_Ladder_Challenge"]["result"]:
                beaten.add(offered[0]["roleKey"])
            offered = dict(self.ask("CG_Refresh_Rival"))["GC_Refresh_Rival"]["rivalInfo"]

    def watch(self, id, kind=0):
        answers = dict(self.ask("CG_PVP_Battle_Report", pvpType=kind, pvpBattleId=id))
        return answers["GC_Grab_Result"]["status"], answers["GC_PVP_Battle"]

    def test_a_fight_is_watched_again_as_it_was(self):
        for attacker in None, self.STRANGER:
            report = replays.challenge(self.turn, self.NEIGHBOUR, self.WON, by=attacker, place=3)
            (_, result), (_, fought) = replays.outcome(self.turn, report)
            self.assertEqual(self.WON + (not fought["iswin"]), result["status"])
            for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]:
                hero["attack"] = 1
            self.player.answers["GC_Show_Pet_Info"]["id"] += 1
            self.assertEqual((result["status"], fought), self.watch(report["id"], self.WON))
            self.assertEqual(report, replays.reports(self.turn, self.WON)[0])

    def test_the_team_that_is_shown_is_the_team_that_fights(self):
        role = self.player.answers["GC_Loading_Role"]["roleInfoBean"]
        for level, places in (1, 3), (12, 5), (60, 6):
            role["lv"] = level
            teams = (competition.fighters(self.turn, self.own, {}), rivals.line_up(self.turn, self.own),
                     replays.challenge(self.turn, self.NEIGHBOUR, self.WON)["teams"]["left"])
            self.assertEqual([places] * 3, [len(team) for team in teams])

    def test_the_own_pet_stands_in_a_fight_in_its_costume(self):
        pet = self.player.answers["GC_Show_Pet_Info"]
        for costume, shown in (0, pet["id"]), (101, 101):
            pet.update(fashionDress=[101], onFashionDressId=costume)
            for attacker, side in (None, "my"), (self.STRANGER, "enemy"):
                fought = replays.replayed(self.turn, replays.challenge(self.turn, self.own if attacker else self.NEIGHBOUR, self.WON, by=attacker))
                self.assertEqual(shown, fought[side + "GodBeast"]["petId"])

    def test_a_match_is_listed_with_all_its_grounds(self):
        team, fought = rivals.team(self.turn, self.STRANGER, 4, 40), {}
        for _ in range(20):
            for ground in cross_arena.fight_grounds(self.turn, cross_arena.REPORT, [team] * 3, self.NEIGHBOUR):
                ground["change"] = 0
        for each in dict(self.ask("CG_Get_Report", reportType=0))["GC_Get_Report"]["rankPeportBeanList"]:
            fought.setdefault(each["groupId"], []).append(each["isWin"])
        self.assertGreater(len(fought), 8)
        self.assertEqual([], [wins for wins in fought.values() if 2 not in (wins.count(0), wins.count(1))])

    def test_any_number_is_a_report_of_the_kind_that_is_asked_for(self):
        for id in 1, 2, 3, self.NEIGHBOUR, self.STRANGER:
            for kind, won in (0, 35), (72, 72):
                status, fought = self.watch(id, kind)
                self.assertEqual(won + (not fought["iswin"]), status)


class DaysTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.addCleanup(time.tzset)
        self.enterContext(mock.patch.dict(os.environ))
        self.start("veteran")

    def pass_time(self, milliseconds):
        clock.ahead += milliseconds / 3_600_000

    def test_a_login_ends_with_all_dots_and_tells_of_none_before(self):
        MAIL = 5
        self.ask("CG_Receive_All_Annex")
        self.pass_time(kit.DAY)
        sent = [fields["redPointsList"] for name, fields in self.ask("CG_Loading_Role") if name == "GC_Red_Point"]
        self.assertEqual([[1]], [[dot["isLight"] for dot in dots if dot["type"] == MAIL] for dots in sent])

    def test_the_count_downs_end_with_the_day_and_the_week(self):
        """Also in the nights in which the clocks change."""
        for zone in "UTC0", "JST-9", "NST3:30", "CET-1CEST,M3.5.0,M10.5.0/3":
            os.environ["TZ"] = zone
            time.tzset()
            for date in (2027, 3, 27, 12), (2027, 3, 28, 3), (2027, 10, 30, 23), (2027, 11, 1, 4), (2027, 11, 1, 6):
                clock.ahead = (time.mktime((*date, 0, 0, 0, 0, -1)) - time.time()) / 3600
                for field, period in ("countDownTime", kit.this_day), ("weekCountDownTime", kit.this_week):
                    with self.subTest(zone=zone, date=date, field=field), mock.patch.object(clock, "ahead", clock.ahead):
                        left, before = dict(self.ask("CG_Sys_GetTime"))["GC_System_Time"][field], period()
                        self.pass_time(left - 60_000)  # so much may a busy machine take
                        self.assertEqual(before, period())
                        self.pass_time(120_000)
                        self.assertEqual(before + 1, period())
                        self.assertEqual(5, time.localtime(kit.now() / 1000).tm_hour)

    def test_what_is_used_up_is_there_again_the_next_day_and_once(self):
        friend = self.player.state["friends"]["friends"][0]
        uses = {
            "a task": ("CG_TaskDaily_Reward", {"taskId": 1}),
            "a shop's limit": ("CG_Buy_Mall", {"shopId": 5, "count": 2}),
            "a stage's refill": ("CG_Reset_WaveInfo", {"waveId": 10110}),
            "the tower's restarts": ("CG_Reset_Climb", {}),
            "a friend's gift": ("CG_Friend_Operate", {"operateStateId": 6, "roleId": friend}),
            "the free draw": ("CG_Hero_Recruit", {"recruitId": 2, "showStatus": 1, "isFree": 1, "isDiamond": 0, "systemType": 0}),
            "the free meal": ("CG_Free_Add_Physical", {}),
        }

        def often(name, fields):
            """How often the request is granted."""
            return next(count for count in range(40)
                        if any(values.get("feedback", 1000) != 1000 for _, values in self.ask(name, **fields) if values))

        self.player.answers["GC_Loading_Role"]["roleResBean"]["diamond"] = 10 ** 6
        first = {what: often(*use) for what, use in uses.items()}
        self.assertNotIn(0, first.values(), first)
        self.assertEqual(dict.fromkeys(uses, 0), {what: often(*use) for what, use in uses.items()})
        self.pass_time(kit.DAY)
        self.assertEqual(first, {what: often(*use) for what, use in uses.items()})

    def test_medals_bring_something_each_day(self):
        for _ in range(3):  # two of which lie in one week
            self.ask("CG_Show_Ladder_Match_Info")
            self.player.state["ladder_today"]["medals"] = 1
            self.assertEqual([1], dict(self.ask("CG_Ladder_Match_Get_Reward", id=[1]))["GC_Ladder_Match_Get_Reward"].get("id"))
            self.assertNotIn("id", dict(self.ask("CG_Ladder_Match_Get_Reward", id=[1]))["GC_Ladder_Match_Get_Reward"])
            self.pass_time(kit.DAY)

    def test_the_ladder_pays_what_it_shows(self):
        self.ask("CG_Show_Ladder_Match_Info")
        self.player.state["ladder_today"]["medals"] = 1
        self.player.state["ladder"]["fought"] = 1
        self.pass_time(kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual((1, 0), (self.letters("Ladder_MailDay"), self.letters("Ladder_MailWeek")))
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual((1, 1), (self.letters("Ladder_MailDay"), self.letters("Ladder_MailWeek")))

    def test_a_place_in_the_tower_is_rewarded_each_week(self):
        self.ask("CG_Get_ClimbRanking")
        self.player.state["infinite_tower"]["best"] = 60
        self.ask("CG_Sys_GetTime")
        for weeks in 1, 2:
            self.pass_time(7 * kit.DAY)
            self.ask("CG_Sys_GetTime")
            self.assertEqual(weeks, self.letters("Tower_Title"))

    def test_each_day_of_an_arena_season_is_rewarded(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"]["fought"] = True
        for days in range(1, 10):
            self.pass_time(kit.DAY)
            self.ask("CG_Show_Arenanew")
            self.assertEqual((min(days, 7), int(days >= 7)),
                             (self.letters("ArenaNew_Mail_Daily"), self.letters("ArenaNew_Mail_Season")), days)

    def test_whoever_is_helped_in_a_mine_stays_with_the_player(self):
        mine = dict(self.ask("CG_Tab_Data", tab=1, areaId=1))["GC_Tab_Data"]["mineList"][0]
        self.assertIn("GC_Mine_Help", dict(self.ask("CG_Mine_Help", mineId=mine["mineId"])))
        self.pass_time(8 * 3_600_000)
        self.assertEqual(mine["uid"], dict(self.ask("CG_Mine_Data", mineId=mine["mineId"]))["GC_Mine_Data"].get("uid"))

    def test_an_event_that_has_ended_is_listed_no_more(self):
        def listed():
            return dict(self.ask("CG_Loading_Role"))["GC_Show_Activity"]["activityList"]

        self.assertTrue(listed())
        self.pass_time(7 * kit.DAY)
        renewed = [id for id, each in self.player.state["activities"].items() if each.get("renews")]
        self.assertEqual(sorted(renewed), sorted(str(each["activityId"]) for each in listed()))

    def test_the_next_alliance_war_begins_for_those_who_were_in_the_last_one(self):
        self.start("member")
        for _ in range(3):
            self.assertIn("GC_Show_CrossMine_Info", dict(self.ask("CG_Show_CrossMine_Info")))
            self.assertIn("GC_Show_CrossMine_Rank", dict(self.ask("CG_Show_CrossMine_Rank", rankType=1)))
            self.pass_time(7 * kit.DAY)

    def test_a_part_of_what_was_bought_comes_back_on_the_days_after(self):
        self.start("reveller")

        def paid():
            self.ask("CG_Sys_GetTime")
            letters = self.player.answers.get("GC_Get_Email_List", {}).get("getEmailList", [])
            return [each["rewardDataList"][0]["rewardCount"] for each in letters if each["title"] == "function_red_envelopes"]

        self.ask("CG_Loading_Role")
        self.assertEqual([], paid())
        self.pass_time(kit.DAY)
        self.assertEqual([300], paid())
        self.assertEqual([300], paid())
        self.ask("CG_Charge_Direct", chargeId=3)
        self.pass_time(7 * kit.DAY)
        self.assertEqual(2, len(paid()), "also once the event has ended")

    def test_what_a_side_mode_owes_comes_by_mail_once_its_time_is_up(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")

        def win_labyrinth(run):
            run.update(scores=[500] * 3, over=1)

        def win_board(state):
            state["board"]["state"] = 1

        def find_treasure(state):
            state["map"] = {"rewardList": [kit.reward(Kind.Diamond, 0, 50)]}

        modes = (("CG_Show_Lamp_Info", "labyrinth", "function_labyrinth", win_labyrinth),
                 ("CG_Elitenew_Info", "ruri_chess", "function_paper_chess", win_board),
                 ("CG_Show_Treasure", "treasure_search", "function_treasure_search", find_treasure))
        for request, topic, _, win in modes:
            self.ask(request)
            win(self.player.state[topic])
        for expected, time_passed in ((0, 0), (1, 7 * kit.DAY), (1, 0)):
            self.pass_time(time_passed)
            self.ask("CG_Sys_GetTime")
            self.assertEqual([expected] * 3, [self.letters(title) for *_, title, _ in modes])

    def test_the_expedition_has_no_last_layer(self):
        self.ask("CG_Elisitcopy_Info")
        state = self.player.state["expedition"]
        for layer in range(2, 12):
            for card in state["cards"]:
                card["isKill"] = 1
            self.ask("CG_Elisitcopy_nextIn")
            self.assertEqual(layer, state["layer"])
        boxes = [card["boxId"] for card in state["cards"] if card["status"] == 1]
        self.assertTrue(self.granted("CG_Elisitcopy_open", boxIndexList=boxes[:1]))
        state["fragments"] = 100
        self.assertTrue(self.granted("CG_Elisitcopy_openBox"))

    def test_loot_for_money_is_listed_as_sold_at_once(self):
        LOOT, PRODUCT = 407, 4631
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Tumbling_Choose_Team_ILR")
        hunt = self.player.state["thief_hunt"]
        hunt["dealt"][str(hunt["team"])] = 10 ** 7
        product = next(row.ID for row in table("ChargeTemplateVO").rows if row.statusID == PRODUCT)
        sold = dict(self.ask("CG_Charge_Direct", chargeId=product))["GC_Tumbling_Shop_Show_ILR"]["tumblingShopList"]
        self.assertIn({"shopId": LOOT, "buyCount": 1}, sold)

    def test_what_an_event_still_owes_comes_by_mail_once(self):
        self.start("reveller")
        bargain = table("SaleList")[dict(self.ask("CG_Loading_Role"))["GC_Get_SeckillCharge"]["seckillid"]]
        self.ask("CG_Charge_Direct", chargeId=3)  # completes it
        for _ in range(2):
            self.pass_time(40 * kit.DAY)
            self.ask("CG_Loading_Role")
            self.assertEqual(1, self.letters("event_levels_01"))  # a goal that was reached
            sent = [[(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in mail["rewardDataList"]]
                    for mail in self.player.answers["GC_Get_Email_List"]["getEmailList"]]
            self.assertEqual(1, sent.count([tuple(each) for each in bargain.rewards if each[0]]))

    def test_a_bet_is_won_or_lost(self):
        self.start("reveller")

        def gems():
            return dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleResBean"]["diamond"]

        for play, drawn in (1, 18), (2, 240):
            before = gems()
            with mock.patch("random.randint", return_value=drawn):
                self.ask("CG_Mammon_Betting")
            self.assertEqual(before - table("mammonTemplateVO")[play].useUp + drawn, gems())

    def test_a_battle_pass_begins_anew_with_its_season(self):
        HERO_PASS, ALL = 448, 200
        self.start("reveller")

        def season():
            tiers = dict(self.ask("CG_Show_ActivityDetail", activityId=HERO_PASS))["GC_Show_ActivityDetail"]["activityItemBeanList"]
            role = dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleInfoBean"]
            return role["battlepassPoint"], role["isBattlePassVip"], {tier["rewardState"] for tier in tiers}

        product = next(iter(table("ChargeTemplateVO").where(statusID=kit.constants()["battlePass_statusID"])))
        self.assertEqual((90, 0, {0, 1}), season())
        self.ask("CG_Charge_Direct", chargeId=product.ID)
        self.ask("CG_Activity_GetReward", activityType=HERO_PASS, activityItemId=ALL)
        self.assertEqual((90, 1, {0, 2}), season())
        self.pass_time(28 * kit.DAY)
        self.assertEqual((0, 0, {0}), season())

    def test_the_heroes_events_begin_anew(self):
        def state():
            gathering = dict(self.ask("CG_Show_ActivityDetail", activityId=489))["GC_Show_Hero_Exchange_Activity_Detail"]
            return (dict(self.ask("CG_Hero_Trial_Info"))["GC_Hero_Trial_Info"]["trialState"],
                    dict(self.ask("CG_Show_Hero_Gift_Data"))["GC_Show_Hero_Gift_Data"]["buyNUm"],
                    {entry.get("rewardState", 0) for entry in gathering["activityItemBeanList"]})

        self.ask("CG_Loading_Role")
        for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:]:
            self.ask("CG_Fetch_Hero_Trial", targetHeroKey=hero["key"])
        self.assertEqual((1, 2, {0, 2}), state())
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Loading_Role")
        self.assertEqual((0, 0, {0}), state())

    def test_the_camp_shows_that_it_has_earned_something(self):
        CAMP = 27

        def is_lit():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if dot["type"] == CAMP)

        for pause, lit in (0, 0), (1, 0), (2, 1), (48, 1):
            self.ask("CG_Get_On_Hook_Reward", rewardType=0)
            self.pass_time(pause * 3_600_000)
            self.assertEqual(lit, is_lit(), pause)

    def test_events_light_the_way_to_what_waits(self):
        def lit(kind, part=0):
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if (dot["type"], dot["param1"]) == (kind, part))

        WHEEL, AIRSHIP, TALENTS = 86, 91, 4
        self.start("reveller")
        self.assertTrue(lit(WHEEL))
        self.ask("CG_Transfer_Plate", type=2)
        self.assertFalse(lit(WHEEL))
        free = dict(self.ask("CG_CrossPlane_Host"))["GC_CrossPlane_Host"]["talentNum"]
        self.assertEqual(bool(free), bool(lit(AIRSHIP, TALENTS)))
        self.ask("CG_CrossPlane_UpTalent", crossPlaneTalentList=[{"type": 1, "num": free}])
        self.assertFalse(lit(AIRSHIP, TALENTS))

    def test_an_open_screen_hears_of_stamina_that_has_come_back(self):
        self.player.answers["GC_Show_Physical"]["physicalInfo"].update(physical=0, physicalChangeTime=kit.now())
        told = [dict(self.ask("CG_Sys_GetTime")).get("GC_Update_Physical")]
        self.pass_time(3_600_000)
        told.append(dict(self.ask("CG_Sys_GetTime")).get("GC_Update_Physical"))
        self.assertEqual([False, True], [bool(each) for each in told])

    def test_a_clock_that_is_put_back_takes_nothing(self):
        self.pass_time(3 * kit.DAY)
        before = dict(self.ask("CG_Show_Physical"))["GC_Show_Physical"]["physicalInfo"]["physical"]
        self.ask("CG_Get_On_Hook_Reward", rewardType=0)
        self.pass_time(-2 * kit.DAY)
        self.assertLessEqual(before, dict(self.ask("CG_Show_Physical"))["GC_Show_Physical"]["physicalInfo"]["physical"])
        self.pass_time(3_600_000)
        self.assertIn("GC_Get_On_Hook_Reward", dict(self.ask("CG_Get_On_Hook_Reward", rewardType=0)))


class SeasonsTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.start("veteran")
        self.ask("CG_Loading_Role")

    def test_a_tournament_is_played_to_its_end_and_begins_anew(self):
        self.ask("CG_ContestSignup", teamNum=0)
        phases = []
        for _ in range(27 * 4):  # quarters of a minute
            status = dict(self.ask("CG_Get_ContestStatus"))["GC_Get_ContestStatus"]
            if phases[-1:] != [(status["status"], status["round"])]:
                phases.append((status["status"], status["round"]))
            clock.ahead += 1 / 240
        auditions = [(status, round) for round in range(1, 9) for status in (3, 5 if round == 8 else 4)]
        finals = [(status, round) for round in range(1, 4) for status in (8, 10 if round == 3 else 9)]
        self.assertEqual([(1, 0), (2, 0), *auditions, (7, 0), *finals, (11, 0), (1, 0)], phases)
        self.assertIn("Competition_Mail_Place", str(self.ask("CG_Get_EmailList")))
        fought = dict(self.ask("CG_Get_SelfContest"))["GC_Get_SelfContest"]
        self.assertGreaterEqual(len(fought["histroyEliminateInfoList"]), 4)

    def test_the_world_arena_pays_its_season_once_and_lowers_the_points(self):
        keys = [hero["key"] for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]]
        for types in ((114, 115, 116), (111, 112, 113)):
            self.ask("CG_CrossArena_Battle", crossArenaBattleList=[
                {"battleType": type, "heroKeys": [keys[at]]} for at, type in enumerate(types)])
        for _ in range(5):
            fights = [name for name, _ in self.ask("CG_Matching_Fight")]
            self.assertIn(fights.count("GC_PVP_Battle"), (2, 3))
        points = dict(self.ask("CG_Show_CrossArena", rankType=0, type=1))["GC_Show_CrossArena"]["point"]
        clock.ahead += 7 * 24
        news = dict(self.ask("CG_Show_CrossArena", rankType=0, type=0))
        self.assertEqual(points, news["GC_New_Season_Info"]["beforePoint"])
        self.assertNotIn("GC_New_Season_Info", dict(self.ask("CG_Show_CrossArena", rankType=0, type=0)))


class FirstWeekTest(ShippedPlayer):
    """A newcomer who comes three times a day, spends his stamina on the campaign and wins."""
    VISITS = 8, 13, 20

    def play(self, wave):
        if wave in self.won:
            return self.granted("CG_War_Sweeps", waveId=wave, num=1)
        if self.granted("CG_War_Start", waveId=wave, isFast=0, num=1):
            self.won.add(wave)
            return self.granted("CG_War_Report", warReportInfo={"waveId": wave}, ep=10)
        return False

    def visit(self):
        self.ask("CG_Free_Add_Physical")
        self.ask("CG_Get_On_Hook_Reward", rewardType=0)
        stages = [wave.waveID for wave in table("BattleNormalSetVO").rows if wave.powerCast]
        while any(self.play(wave) for wave in sorted(stages, key=lambda wave: (wave in self.won, -wave))):
            pass
        self.ask("CG_Change_On_Hook_WaveId", waveId=max(wave for wave in self.won if wave % 100 <= 10))
        for kind in 1, 2, 3:
            self.ask("CG_OneKeyGetTaskAward", oneKeyType=kind)

    def test_every_day_opens_something(self):
        self.start("newcomer")
        self.won, opened = set(), []
        morning = (self.VISITS[0] - time.localtime().tm_hour) % 24
        for day in range(7):
            for hour in self.VISITS:
                with mock.patch.object(clock, "ahead", morning + 24 * day + hour - self.VISITS[0]):
                    self.visit()
            opened.append(len(dict(self.ask("CG_Loading_Role"))["GC_Load_OpenFunction"]["openFunctionList"]))
        self.assertEqual(sorted(set(opened)), opened)


class SmallWorld(unittest.TestCase):
    FILES = {
        "players/common/z.json": {"order": 0, "login": ["GC_Loading_Role"]},
        "players/common/mail.json": {"login": ["GC_Get_Email_List"]},
        "players/ann/role.json": {"answers": {"GC_Loading_Role": {"roleResBean": {"diamond": 50}}}},
        "players/ann/shop.json": {"answers": {"GC_Loading_Role": {"roleResBean": {"gold": 7}},
                                              "GC_Show_ItemBagInfo_List": {}}},
        "answers/shop.json": {"GC_Show_MysteryShop": {"freecdTime": "now+1h-30m"},
                              "GC_Show_ActivityDetail": {"endTime": "now+1h-30m"},
                              "GC_MysteryShop_List": {"MysteryShopInfoList": 5}},
    }

    def setUp(self):
        self.enterContext(mock.patch.dict(kit.DOTS, clear=True))  # they read the shipped players' topics
        self.folder = pathlib.Path(self.enterContext(tempfile.TemporaryDirectory()))
        for name, content in self.FILES.items():
            self.write(name, json.dumps(content))
        self.start()

    def write(self, name, text):
        (self.folder / name).parent.mkdir(parents=True, exist_ok=True)
        (self.folder / name).write_text(text, encoding="utf-8")

    def start(self, uid=1001):
        self.samples = Samples(CODEC, self.folder)
        self.game = Game(CODEC, Accounts(self.samples, "ann", self.folder / "data"), None)
        self.player = self.game.accounts.player(uid)

    def ask(self, name, manner="usual", **fields):
        return dict(self.game.decide(Login(self.game.centre, self.player.uid, self.player), CODEC.lists.requests[name], Record(fields), manner))

    def buy(self, rule):
        with mock.patch.dict(kit.RULES, CG_Buy_MysteryShop=rule):
            return self.ask("CG_Buy_MysteryShop", shopId=3)

    def purse(self):
        amounts = self.player.answers["GC_Loading_Role"]["roleResBean"]
        return amounts["diamond"], amounts["gold"]


class StagesTest(SmallWorld):
    def test_stages_follow_the_clock_and_each_begins_once(self):
        self.write("players/ann/cup.json", json.dumps({"state": {"schedules": {"cup": {"start": "now-10m"}}}}))
        self.start(1002)
        turn, began, cup = kit.Turn(self.player, None), [], kit.Stages("cup", groups=30, final=10, rest=20)

        @cup.begins
        def groups(game, stage):
            began.append(stage.cycle)

        @cup.begins
        def final(game, stage):
            began.append("final")

        cases = (0, "groups", [1]), (19, "groups", []), (2, "final", ["final"]), (20, "rest", []), \
                (29, "groups", [2]), (15 + 60 * 24, "final", ["final", 26, "final"])
        with mock.patch.object(clock, "ahead", 0):
            for minutes, name, begins in cases:
                clock.ahead += minutes / 60
                stage = cup.now(turn)
                self.assertEqual((name, begins), (stage.name, began))
                self.assertTrue(stage.start <= kit.now() < stage.end)
                began.clear()


class ActivitiesTest(SmallWorld):
    PACK = [{"rewardKind": 1, "rewardId": 0, "rewardCount": 5}]  # gold

    def setUp(self):
        super().setUp()
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.write("players/ann/events.json", json.dumps({"login": ["GC_Show_Activity"], "state": {"activities": {
            "24": {"renews": True, "endTime": "now+1d", "kind": "GC_Show_ActivityDetail", "detail": {
                "globalRewardState": 1, "globalRewardList": self.PACK, "activityItemBeanList": [
                    {"activityItemId": id, "rewardState": state, "itemRewardList": self.PACK}
                    for id, state in enumerate((0, 1, 1, 2), 1)]}},
            "31": {"activityId": 7, "kind": "GC_Show_ExchangeDetail", "detail": {"exchangeActivityItemList": [
                {"itemId": 1, "canExchangeTimes": 4, "itemRewardList": self.PACK,
                 "afterConsumeList": [{"rewardKind": 2, "rewardId": 0, "rewardCount": 10}]}]}}}}}))
        self.start(1002)

    def gold_after(self, request, **fields):
        answers = self.ask(request, **fields)
        return self.purse()[1] if "GC_Sys_Reward" in answers else None

    def test_what_is_ready_is_claimed_once(self):
        def claim(id):
            return self.gold_after("CG_Get_ActivityReward", activityId=24, conditionId=id, count=0)

        self.assertEqual([None, 12, None, None, None], [claim(id) for id in (1, 2, 2, 4, 9)])
        for entry, gold in (200, 17), (200, None), (100, 22), (100, None):
            self.assertEqual(gold, self.gold_after("CG_Activity_GetReward", activityType=24, activityItemId=entry))

    def test_an_exchange_is_paid_for_and_has_its_limit(self):
        for count, purse in (3, (20, 22)), (2, (20, 22)), (-1, (20, 22)), (1, (10, 27)), (1, (10, 27)):
            self.ask("CG_Get_ActivityReward", activityId=7, conditionId=1, count=count)
            self.assertEqual(purse, self.purse())

    def test_each_is_shown_by_its_own_detail(self):
        for id, kind in (24, "GC_Show_ActivityDetail"), (7, "GC_Show_ExchangeDetail"), (8, "GC_Show_ActivityDetail"):
            answers = self.ask("CG_Show_ActivityDetail", activityId=id)
            self.assertEqual([kind], [name for name in answers if "Detail" in name])

    def test_one_that_renews_begins_anew_and_the_others_end(self):
        def states():
            detail = self.ask("CG_Show_ActivityDetail", activityId=24)["GC_Show_ActivityDetail"]
            self.assertGreater(detail["endTime"], kit.now())
            return [each["rewardState"] for each in detail["activityItemBeanList"]]

        self.ask("CG_Activity_GetReward", activityType=24, activityItemId=200)
        self.assertEqual([0, 2, 2, 2], states())
        clock.ahead = 24 * 6.5
        self.assertEqual([0, 1, 1, 2], states())
        listed = self.ask("CG_Loading_Role")["GC_Show_Activity"]["activityList"]
        self.assertEqual([24], [each["activityId"] for each in listed])


class AnswersTest(SmallWorld):
    def test_topics_make_one_player_whose_login_is_not_made_up(self):
        self.assertEqual(self.purse(), (50, 7))
        login = self.ask("CG_Loading_Role")
        self.assertEqual(list(login), ["GC_Loading_Role", "GC_Get_Email_List"])
        self.assertEqual(login["GC_Get_Email_List"], {})

    def test_a_login_opens_the_functions_of_the_level_that_are_not_withheld(self):
        rows = sorted(table("NewFunctionTemplateVO").rows, key=lambda row: row.openLv)
        first, withheld, last = rows[0], rows[1], rows[-1]
        self.write("players/ann/functions.json", json.dumps({
            "login": ["GC_Load_OpenFunction"], "state": {"withheldFunctions": {"some": [withheld.ID]}},
            "answers": {"GC_Loading_Role": {"roleInfoBean": {"lv": last.openLv - 1}}}}))
        self.start(1002)
        entries = self.ask("CG_Loading_Role")["GC_Load_OpenFunction"]["openFunctionList"]
        opened = [entry["openFunctionId"] for entry in entries]
        self.assertEqual([opened.count(row.ID) for row in (first, withheld, last)], [1, 0, 0])

    def test_answers_without_a_sample_are_filled_and_all_are_sent(self):
        with mock.patch.dict(kit.RULES, clear=True):
            answers = self.ask("CG_Get_BossRanking")
            self.assertEqual(list(answers), ["GC_Get_BossRoleRanking", "GC_Get_BossClubRanking"])
            roles = next(value for value in answers["GC_Get_BossRoleRanking"].values() if isinstance(value, list))
            self.assertEqual([role["ranking"] for role in roles[:3]], [1, 2, 3])
            self.assertGreater(roles[0]["hurt"], roles[1]["hurt"])
            self.assertNotEqual(roles[0]["nickname"], roles[1]["nickname"])
            self.assertEqual(self.ask("CG_Buy_MysteryShop", shopId=77), {"GC_Buy_MysteryShop": {"shopid": 77}})
            self.assertIn([], self.ask("CG_Get_BossRanking", "empty")["GC_Get_BossRoleRanking"].values())
            self.assertEqual(self.ask("CG_Get_BossRanking", "refuse"),
                             {"GC_Get_BossRoleRanking": {"feedback": kit.NOT_POSSIBLE}})

    def test_samples_have_times_and_lengths(self):
        self.assertEqual(self.samples.answer("GC_Show_MysteryShop")["freecdTime"], 1_800_000)  # what is left
        self.assertAlmostEqual(self.samples.answer("GC_Show_ActivityDetail")["endTime"] / 1000, time.time() + 1800,
                               delta=60)
        self.assertEqual(len(self.samples.answer("GC_MysteryShop_List")["MysteryShopInfoList"]), 5)

    def test_an_answer_has_one_sample(self):
        self.write("answers/twin.json", '{"GC_MysteryShop_List": {}}')
        with self.assertRaisesRegex(ValueError, "twin.json: GC_MysteryShop_List is in shop.json"):
            Samples(CODEC, self.folder).answer("GC_Rename")

    def test_a_table_is_read_from_all_its_topics(self):
        self.write("tables/a/AccumulativePackTemplateVO.csv", "id,itemType1,number1\n1,2,30\n,,\n")
        self.write("tables/b/AccumulativePackTemplateVO.csv", "number2,id,itemType2,itemID2\n4,2,8,9\n")
        packs = table("AccumulativePackTemplateVO", self.folder / "tables")
        self.assertEqual([(row.id, row.rewards) for row in packs.rows], [(1, [(2, 0, 30)]), (2, [(8, 9, 4)])])


class RulesTest(SmallWorld):
    def test_a_purchase_is_kept_for_its_account_only(self):
        def rule(game, request):
            game.pay(Kind.Diamond, 0, 20)
            game.give(Kind.NormalItem, 1001, request.shopId)
        answers = self.buy(rule)
        self.assertEqual(list(answers), ["GC_Update_RoleRes", "GC_UpDate_ItemBagInfo_List", "GC_Buy_MysteryShop"])
        self.assertEqual(answers["GC_UpDate_ItemBagInfo_List"]["updateItemBagList"][0]["count"], 3)
        self.start(1002)
        self.assertEqual((self.player.uid, self.purse()), (1002, (50, 7)))
        self.start(1001)
        self.assertEqual((self.player.uid, self.purse()), (1001, (30, 7)))

    def test_who_cannot_pay_all_pays_nothing(self):
        for price, feedback in (((Kind.Silver, 0, 8), kit.NOT_ENOUGH), ((Kind.NormalItem, 9, 1), kit.NOT_ENOUGH),
                                ((Kind.Silver, 0, -1), kit.NOT_POSSIBLE)):
            def rule(game, request):
                game.pay(Kind.Diamond, 0, 20)
                game.pay(*price)
            with self.subTest(price):
                self.assertEqual(self.buy(rule), {"GC_Buy_MysteryShop": {"feedback": feedback}})
                self.assertEqual(self.purse(), (50, 7))


class PlayerFileTest(SmallWorld):
    def change(self, text):
        self.write("data/1001.json", text)
        self.player.read_at = None  # the clock of files is coarse
        said = io.StringIO()
        with contextlib.redirect_stdout(said):
            self.player.refresh()
        return said.getvalue()

    def test_mistakes_are_named_and_change_nothing(self):
        for text, mistake in (('{"state": {},}', "line 1"),
                              ("[]", "one object"),
                              ('{"answers": 5}', "answers takes a dict, not 5"),
                              ('{"answers": {"GC_Off": {}}}', "there is no answer GC_Off"),
                              ('{"answers": {"GC_Rename": 5}}', "GC_Rename takes its fields by name"),
                              ('{"answers": {"GC_Rename": {"nick": "a"}}}', "GC_Rename has no nick"),
                              ('{"answers": {"GC_Rename": {"name": 5}}}', "GC_Rename.name takes string, not 5"),
                              ('{"answers": {"GC_Loading_Role": {"roleInfoBean": {"lv": 5000000000}}}}',
                               "RoleInfoBean.lv takes int32")):
            with self.subTest(text):
                self.assertRegex(self.change(text), f"1001.json: .*{mistake}.*; going on")
                self.player.state["changed"] = text
                self.player.save()
                self.assertEqual(self.player.path.read_text(encoding="utf-8"), text)
                self.assertEqual(self.purse(), (50, 7))

    def test_a_damaged_file_neither_ends_the_game_nor_costs_the_player_anything(self):
        pay = lambda game, request: game.pay(Kind.Diamond, 0, 10)  # noqa: E731
        sign_in = lambda: self.game.centre.guest_login({"IDFA": "a lamp"}).split("&")[1]  # noqa: E731
        own = sign_in()
        self.game.centre.register({"userName": "bo", "passWord": "moth"})
        self.buy(pay)
        self.buy(pay)
        for damaged, purse in (("\0" * 99, (40, 7)), ("", (40, 7)),
                               ('{"answers": {"GC_Off": {}, "GC_Rename": {"name": "Bo"}}}', (50, 7))):
            with self.subTest(damaged), contextlib.redirect_stderr(io.StringIO()) as said:
                self.write("data/1001.json", damaged)
                self.write("data/accounts.json", "{")
                self.start()
                self.assertEqual(self.purse(), purse)
                self.assertEqual(sign_in(), own)
                self.assertIn("1001.json", said.getvalue())
                self.assertIn(damaged, [path.read_text() for path in (self.folder / "data").glob("1001.damaged*")])
        self.assertEqual(self.player.answers["GC_Rename"], {"name": "Bo"})

    def test_two_games_on_one_folder_lose_nothing(self):
        first, own = self.game, self.player
        self.start()
        accounts = [game.centre.register({"userName": name, "passWord": "moth"}).split("&")[1]
                    for game, name in ((first, "ann"), (self.game, "bo"))]
        self.assertEqual(len({*accounts}), 2)
        self.assertEqual({*first.centre.accounts}, {"ann", "bo"})
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 10))
        own.refresh()
        self.assertEqual(own.answers["GC_Loading_Role"]["roleResBean"]["diamond"], 40)

    def test_a_file_is_written_only_when_the_game_changes_it(self):
        text = '{"answers": {"GC_Rename": {"name": "\u706f"}}}'
        self.assertEqual(self.change(text), "")
        self.ask("CG_Loading_Role")
        self.assertEqual(self.player.path.read_text(encoding="utf-8"), text)
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 1))
        self.assertIn("\u706f", self.player.path.read_text(encoding="utf-8"))
        self.assertIn('"diamond": 49', self.player.path.read_text(encoding="utf-8"))

    def test_what_cannot_be_kept_has_not_happened(self):
        in_the_way = self.player.path.with_suffix(".new")
        in_the_way.mkdir()
        pay = lambda game, request: game.pay(Kind.Diamond, 0, 1)  # noqa: E731
        with self.assertRaises(OSError):
            self.buy(pay)
        in_the_way.rmdir()
        self.buy(pay)  # the client asks again
        self.assertEqual(self.purse(), (49, 7))
        self.start()
        self.assertEqual(self.purse(), (49, 7))

    def test_a_deleted_file_begins_anew(self):
        self.buy(lambda game, request: game.pay(Kind.Diamond, 0, 1))
        self.player.path.unlink()
        self.player.refresh()
        self.assertEqual(self.purse(), (50, 7))


unittest.main()
