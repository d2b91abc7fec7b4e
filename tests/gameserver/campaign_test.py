"""The campaign, and how far a newcomer comes with it."""
import collections
import copy
import pathlib
import re
import unittest
from unittest import mock

from fixtures import Days, ShippedPlayer
import clock
import kit
from game import Login
from game_tables import table
from rules import activities, campaign, campaign_garrisons, campaign_guards

TEXTS = pathlib.Path(__file__).parents[2] / "content/texts"


class CampaignTest(Days):
    def test_a_stage_counts_after_another_modes_fight_on_it_was_left(self):
        self.start("veteran")
        self.ask("CG_WarHighest_Start", levelId=1, waveId=10103)
        self.ask("CG_War_Start", waveId=10103, isFast=0, num=1)
        answers = dict(self.ask("CG_War_Report", warReportInfo={"waveId": 10103}, ep=1000))
        self.assertTrue(answers["GC_War_End"]["star"])
        self.assertIn("GC_War_Update_Level", answers)

    def test_elite_stages_are_open_behind_the_chapters_that_are_won(self):
        for player, elite in ("keeper", 0), ("trainer", 10151), ("host", 10251), ("veteran", 10251):
            self.start(player)
            war = dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleWarBean"]
            self.assertEqual(elite, war["maxWaveEssence"], player)

    def test_the_camp_shows_that_it_has_earned_something(self):
        CAMP = 27

        def is_lit():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if dot["type"] == CAMP)

        for pause, lit in (0, 0), (1, 0), (2, 1), (48, 1):
            self.ask("CG_Get_On_Hook_Reward", rewardType=0)
            self.pass_time(pause * kit.HOUR)
            self.assertEqual(lit, is_lit(), pause)

    def test_chests_of_any_difficulty_light_the_dot_until_they_are_opened(self):
        STARS = 15

        def is_lit():
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            return next(dot["isLight"] for dot in dots if dot["type"] == STARS)

        def open_all(answer, gifts, request):
            """Returns how many there were."""
            waiting = [(chapter["chapterId"], gift["giftId"]) for chapter in self.login(answer)[gifts] for gift in chapter["giftInfoList"] if gift["state"] == 1]
            return sum(self.granted(request, chapterId=chapter, rewardId=id) for chapter, id in waiting)

        kinds = ("GC_War_Xtreme_Info", "eliteWaveGiftList", "CG_EliteWar_getReward"), ("GC_War_HardWave_Info", "hardWaveGiftList", "CG_HardWave_getReward")
        self.player.state["campaign"]["stars"] = {str(wave.waveID): 3 for wave in campaign.waves().rows if wave.isXtreme in campaign.CHAPTER_ROW}
        for kind in kinds:
            self.assertTrue(is_lit(), kind)
            self.assertGreater(open_all(*kind), 0)
        self.assertFalse(is_lit())

    def test_the_first_on_a_nightmare_stage_stays_so(self):
        """Others win the last one, too, unless the player comes before them."""
        LAST, YEAR = 10361, 365 * kit.DAY

        def first():
            return {each["waveId"]: each["roleName"] for each in self.login("GC_War_HardWave_Info")["warFirstKillInfoList"]}

        for moments, is_player in ((0, YEAR), True), ((YEAR, 0), False):
            self.start("veteran")
            self.player.state["campaign"].update(guards=[LAST])
            known, own = first(), self.login("GC_Loading_Role")["roleInfoBean"]["name"]
            self.assertNotIn(LAST, known)
            self.assertNotIn(own, known.values())
            self.pass_time(moments[0])
            self.ask("CG_War_Start", waveId=LAST, isFast=0, num=1)
            told = dict(self.ask("CG_War_Report", warReportInfo={"waveId": LAST}, ep=10))
            self.assertEqual(3, told["GC_War_End"]["star"])
            self.assertEqual(is_player, "GC_UpdateFirstKill_Info" in told)
            self.pass_time(moments[1])
            self.assertEqual(is_player, first()[LAST] == own)
            self.assertEqual(known, {id: name for id, name in first().items() if id != LAST})

    def test_a_hero_on_guard_stays_as_he_is_until_his_income_is_collected(self):
        def guarded(key):
            return next(hero["stationedWaveId"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"] if hero["key"] == key)

        def uses(key):
            """Those that are granted. Each is undone."""
            for request, fields in (("CG_Hero_reset", {"resetHeroKey": key}), ("CG_Smelter_Recover", {"smelter": 1, "smelterList": [{"key": key}]}),
                                    ("CG_Smelter_Decompose", {"smelter": 1, "smelterList": [{"key": key}]})):
                before = copy.deepcopy((self.player.answers, self.player.state))
                if self.granted(request, **fields):
                    yield request
                self.player.answers, self.player.state = before

        hero = next(hero["key"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"] if len(list(uses(hero["key"]))) == 3)
        for ending in "CG_Cancel_StationedInfo", "CG_Income_StationedInfo":
            told = dict(self.ask("CG_StationedInfo", waveId=10161, heroKey=hero))
            self.assertEqual([10161], [each["stationedWaveId"] for each in told["GC_HeroDetailedList_Show"]["showHeroDetailedList"]])
            self.assertEqual((10161, []), (guarded(hero), list(uses(hero))))
            self.pass_time(campaign_garrisons.WATCH * (ending == "CG_Income_StationedInfo"))
            self.assertEqual(10161, guarded(hero))
            told = dict(self.ask(ending, waveId=10161))
            self.assertEqual([0], [each["stationedWaveId"] for each in told["GC_HeroDetailedList_Show"]["showHeroDetailedList"]])
            self.assertEqual((0, 3), (guarded(hero), len(list(uses(hero)))))

    def test_a_guards_bonus_adds_up_from_watch_to_watch(self):
        WAVE, STARDUST, WATCHES = 10161, 103, 10
        guard = min(self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"], key=lambda hero: hero["stationedIncome"])
        before = self.belongings().get(STARDUST, 0)
        for _ in range(WATCHES):
            self.ask("CG_StationedInfo", waveId=WAVE, heroKey=guard["key"])
            self.pass_time(campaign_garrisons.WATCH)
            self.ask("CG_Income_StationedInfo", waveId=WAVE)
        self.assertTrue(0 < guard["stationedIncome"] < 10, "one watch alone gains nothing")
        self.assertEqual(WATCHES * 10 + guard["stationedIncome"], self.belongings()[STARDUST] - before)

    def test_the_texts_tell_the_power_of_those_who_bar_a_stage(self):
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        for row in table("BattlePvPCheckTemplateVO").rows:
            power = f"{round(campaign_guards.guards(turn, row.ID).power, -2):,}"
            for texts in TEXTS.glob("*/campaign.txt"):
                text, = re.findall(rf"^{row.descPvPCheck} = (.*)", texts.read_text(encoding="utf-8"), re.MULTILINE)
                self.assertIn(power, text, texts)

    def test_every_stage_has_its_place_on_the_map(self):
        maps = (TEXTS.parent / "panels/maps").glob("*/FbLevel *.json")
        places = {int(path.stem.split()[1]): path.read_text(encoding="utf-8").count('"FbLevelItemMark"') for path in maps}
        stages = collections.Counter(wave.levelID for wave in table("BattleNormalSetVO").rows if campaign.is_normal(wave))
        self.assertEqual(places, stages, "the `FbLevelItemMark`s of each level in content/panels/maps, and its stages")

    def test_a_stage_that_is_named_as_a_things_source_brings_it(self):
        named, bag = 0, {kit.Kind.HeroAdvanceItem: kit.Kind.NormalItem}  # by what prices call the same thing
        for row in table("obtainTemplateVO").rows:
            for way in range(1, 7):
                screen, _, wave = getattr(row, f"goTo{way}").partition(",")
                if getattr(row, f"obtainType{way}") == "Source_Stage":
                    spoils = [table("BattleSpoilsTemplateVO")[int(id)].rewards for id in table("BattleNormalSetVO")[int(wave)].spoils.split(",")]
                    self.assertIn((bag.get(row.itmeType, row.itmeType), row.itmeID), [(kind, id) for each in spoils for kind, id, _ in each], wave)
                    named += 1
        self.assertGreater(named, 10)

    def test_the_reward_that_is_shown_beside_a_boss_comes_with_the_first_win_alone(self):
        for wave in (wave for wave in table("BattleNormalSetVO").rows if wave.waveShow):
            shown = table("waveShowTemplateVO")[wave.waveShow]
            self.assertLess(shown.waveID, wave.waveID)  # it is seen before the boss is beaten
            if shown.GiftType != kit.Kind.Hero:
                (kind, id, count), *_ = table("BattleSpoilsTemplateVO")[int(wave.spoils)].rewards
                self.assertEqual((shown.GiftType, shown.GiftID, shown.GiftNum), (kind, id, count), wave.waveID)

    def win(self, wave):
        """Returns what it brings."""
        self.assertTrue(self.granted("CG_War_Start", waveId=wave, isFast=0, num=1))
        end = dict(self.ask("CG_War_Report", warReportInfo={"waveId": wave}, ep=1000))["GC_War_End"]
        return [(each["rewardKind"], each["rewardId"]) for each in end["RewardsList"][0]["rewardDataList"]]

    def test_a_hero_joins_whoever_beats_his_boss_for_the_first_time(self):
        BOSS, FENN = 10210, (kit.Kind.Hero, 10144)
        self.player.state["campaign"]["stars"] = {"10209": 3}
        self.assertEqual([1, 0], [self.win(BOSS).count(FENN) for _ in range(2)])

    def test_the_first_win_of_the_last_stage_brings_a_letter(self):
        self.player.answers["GC_Loading_Role"]["roleWarBean"]["maxTongguanWave"] = 10309
        for _ in range(2):
            self.win(10310)
            self.assertEqual(1, self.letters("Campaign_Mail_Over"))

    def test_friends_lend_heroes_who_are_no_stronger_than_the_players_best(self):
        def lent():
            answers = {stage: dict(self.ask("CG_War_Start", waveId=stage, isFast=0, num=1))["GC_War_Start"]["heroHelpInfoList"]
                       for stage in (10210, *range(10301, 10311))}
            return {stage: (each["rolekey"], each["heroDetailed"]["fightPower"]) for stage, heroes in answers.items() for each in heroes}

        self.login("GC_HeroDetailedList_Show")
        heroes = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        heroes[:] = sorted(heroes, key=lambda hero: hero["fightPower"])[:len(heroes) // 2]
        best = heroes[-1]["fightPower"]
        first = lent()
        self.assertTrue(0 < len(first) < 10)
        self.assertNotIn(10210, first)
        self.assertLessEqual({key for key, _ in first.values()}, set(self.player.state["friends"]["friends"]))
        self.assertLessEqual(max(power for _, power in first.values()), best)
        lender = next(iter(first.values()))[0]
        self.player.state["friends"]["friends"].remove(lender)
        self.assertLess(max(power for _, power in lent().values()), min(power for _, power in first.values()), "the best one came")
        self.player.state["friends"]["friends"].append(lender)
        self.assertEqual(first, lent())
        self.pass_time(kit.DAY)
        self.assertNotEqual(first, lent())

    def test_an_event_doubles_what_a_stage_brings_until_it_ends(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        event = next(each for each in self.player.state["activities"].values() if each["type"] == activities.DOUBLE_REWARDS)

        def sweep():
            fight, = dict(self.ask("CG_War_Sweeps", waveId=10101, num=1))["GC_War_End"]["RewardsList"]
            return [(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in fight["rewardDataList"]]

        doubled = sweep()
        event["endTime"] = kit.now()
        self.assertEqual(doubled, [(kind, id, count * 2) for kind, id, count in sweep()])

    def test_what_spoils_is_won_only_once_there_is_a_use_for_it(self):
        HONEY = 108
        for player, stages, wins in ("keeper", (10107, 10108), False), ("veteran", (10108,), True):
            self.start(player)
            for stage in stages:
                self.assertTrue(self.granted("CG_War_Start", waveId=stage, isFast=0, num=1))
                won = dict(self.ask("CG_War_Report", warReportInfo={"waveId": stage}, ep=1000))["GC_War_End"]["RewardsList"][0]["rewardDataList"]
            self.assertEqual(wins, HONEY in [reward["rewardId"] for reward in won], player)


    def test_a_challenge_that_gems_have_paid_lasts_until_a_trial_is_won(self):
        FIRST = 101011

        def gems_and_challenges(heart):
            self.assertTrue(self.granted("CG_Relation_War_Start", warType=1, waveId=FIRST))
            answers = dict(self.ask("CG_Relation_War_Report", warType=1, warReportInfo={"waveId": FIRST}, ep=heart))
            return self.login("GC_Loading_Role")["roleResBean"]["diamond"], answers["GC_WaveNightmare_Challenge_info"]["challengeNum"]

        self.player.state["trials"] = {"left": 0, "since": kit.now()}
        gems = self.login("GC_Loading_Role")["roleResBean"]["diamond"]
        self.assertEqual([(gems - 50, 1), (gems - 50, 0)], [gems_and_challenges(heart) for heart in (0, 10)])


class CampTest(ShippedPlayer):
    def test_a_team_that_moves_is_paid_for_the_whole_time(self):
        self.start("keeper")
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        stage = dict(self.ask("CG_On_Hook_Info"))["GC_On_Hook_Info"]["waveId"]

        def earned(moves):
            self.ask("CG_Get_On_Hook_Reward", rewardType=0)
            for _ in range(4):
                clock.ahead += 45 / 3600
                if moves:
                    self.ask("CG_Change_On_Hook_WaveId", waveId=stage)
            return dict(self.ask("CG_Get_On_Hook_Reward", rewardType=0))["GC_Get_On_Hook_Reward"]["rewardDataList"][2]

        self.assertEqual(earned(moves=True), earned(moves=False))

    def test_what_the_camp_has_found_comes_along_however_often_one_looks(self):
        NAILS = 111
        self.enterContext(mock.patch.object(clock, "ahead", 0))

        def found(visits, moves):
            """In six hours."""
            clock.ahead = 0
            self.start("keeper")
            stage = dict(self.ask("CG_On_Hook_Info"))["GC_On_Hook_Info"]["waveId"]
            self.ask("CG_Get_On_Hook_Reward", rewardType=0)
            total = collections.Counter()
            for _ in range(visits):
                clock.ahead += 6 / visits
                if moves:
                    self.ask("CG_Change_On_Hook_WaveId", waveId=stage - 1)
                    self.ask("CG_Change_On_Hook_WaveId", waveId=stage)
                for thing in dict(self.ask("CG_Get_On_Hook_Reward", rewardType=0))["GC_Get_On_Hook_Reward"]["rewardDataList"]:
                    total[thing["rewardKind"], thing["rewardId"]] += thing["rewardCount"]
            return total

        for visits, moves in (1, False), (45, False), (45, True):
            things = found(visits, moves)
            self.assertEqual(18, things[kit.Kind.NormalItem, NAILS], (visits, moves))  # each second find of ten minutes


    def test_the_bonus_of_a_privilege_is_the_same_however_often_one_collects(self):
        NOTES = 1001
        self.enterContext(mock.patch.object(clock, "ahead", 0))

        def notes(visits, moves=False):
            """Those of an hour."""
            clock.ahead = 0
            self.start("veteran")
            self.ask("CG_Get_On_Hook_Reward", rewardType=0)
            stage = dict(self.ask("CG_On_Hook_Info"))["GC_On_Hook_Info"]["waveId"]
            total = 0
            for _ in range(visits):
                clock.ahead += 1 / visits
                if moves:
                    self.ask("CG_Change_On_Hook_WaveId", waveId=stage)
                things = dict(self.ask("CG_Get_On_Hook_Reward", rewardType=0))["GC_Get_On_Hook_Reward"]["rewardDataList"]
                total += sum(thing["rewardCount"] for thing in things if thing["rewardId"] == NOTES)
                self.assertEqual(len(things), len({(thing["rewardKind"], thing["rewardId"]) for thing in things}))
            return total

        for visits in 32, 60:  # between two yields, and with each
            self.assertAlmostEqual(notes(1), notes(visits), delta=1)
            self.assertAlmostEqual(notes(1), notes(visits, moves=True), delta=1)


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
        self.ask("CG_Change_On_Hook_WaveId", waveId=max(wave for wave in self.won if campaign.is_normal(table("BattleNormalSetVO")[wave])))
        for kind in 1, 2, 3:
            self.ask("CG_OneKeyGetTaskAward", oneKeyType=kind)

    def test_every_day_opens_something(self):
        self.start("newcomer")
        self.won, opened = set(), []
        morning = (self.VISITS[0] - clock.hour_of(clock.now())) % 24
        for day in range(7):
            for hour in self.VISITS:
                with mock.patch.object(clock, "ahead", morning + 24 * day + hour - self.VISITS[0]):
                    self.visit()
            opened.append(len(dict(self.ask("CG_Loading_Role"))["GC_Load_OpenFunction"]["openFunctionList"]))
        self.assertEqual(sorted(set(opened)), opened)


if __name__ == "__main__":
    unittest.main()
