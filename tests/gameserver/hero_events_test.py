"""Events in which heroes are handed in, lent or bought."""
import unittest
from unittest import mock

from fixtures import Days, Login
import kit
from kit import Turn
from rules import hero_events, hero_events_guest_stars, pantheon, recruit_newbie_up
from rules.activities import ALL
from rules.hero_events import GATHERING, TAKEN
from rules.heroes import GUEST, PARTNER
from rules.people import contests, population
from rules.recruit import BATCHES, GRAND, GRAND_ONCE

COMMON_HERO = 10182


class HeroEventsTest(Days):
    def test_the_heroes_events_begin_anew(self):
        def state():
            """Whether a hero is lent out, how many gifts were bought, and the states of the gathering's entries."""
            gathering = dict(self.ask("CG_Show_ActivityDetail", activityId=GATHERING))["GC_Show_Hero_Exchange_Activity_Detail"]
            return (dict(self.ask("CG_Hero_Trial_Info"))["GC_Hero_Trial_Info"]["trialState"],
                    dict(self.ask("CG_Show_Hero_Gift_Data"))["GC_Show_Hero_Gift_Data"]["buyNUm"],
                    {entry.get("rewardState", 0) for entry in gathering["activityItemBeanList"]})

        self.ask("CG_Loading_Role")
        for hero in self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:]:
            self.ask("CG_Fetch_Hero_Trial", targetHeroKey=hero["key"])
        self.assertEqual((1, 2, {0, TAKEN}), state())
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Loading_Role")
        self.assertEqual((0, 0, {0}), state())

    def test_a_costume_is_handed_in_unless_a_hero_wears_it(self):
        COSTUME_ENTRY, COSTUME, WIZARD, COMMONERS = 6, 8601, 5001, [5007, 5008, 5009]
        self.start("host")
        self.ask("CG_Loading_Role")

        def hand_in(*costumes):
            return self.granted("CG_Hero_Exchange_Reward", activityItemId=COSTUME_ENTRY, consumeItemOne=COMMONERS, consumeItemTwo=list(costumes),
                                consumeItemThree=[], consumeItemFour=[])
        self.ask("CG_Dress_Skin", heroKey=WIZARD, skinKey=COSTUME)
        self.assertFalse(hand_in(COSTUME))
        self.ask("CG_Dress_Skin", heroKey=WIZARD, skinKey=0)
        self.assertFalse(hand_in())
        self.assertTrue(hand_in(COSTUME))
        self.assertEqual([], self.login("GC_Update_Skin_Info")["skinDataList"])
        self.assertEqual([66001], dict(self.ask("CG_Show_Skin_Handbook"))["GC_Show_Skin_Handbook"]["receiveSkinList"])

    def test_the_player_stands_before_his_equals_among_the_fans_of_the_guest_stars(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        turn = Turn(self.player, None)
        scores = {key: 100 for key in population.strangers(3)}
        with mock.patch.object(hero_events_guest_stars, "score", lambda game: 100), mock.patch.object(contests, "have_done", lambda *_: scores):
            self.assertEqual(1, hero_events_guest_stars.standings(turn)[1]["rank"])

    def test_a_place_among_the_fans_brings_less_than_its_draws_cost(self):
        GUESTS_ONCE, GEMS = 7, 2
        self.start("reveller")
        self.ask("CG_Loading_Role")
        turn, price = Turn(self.player, Login(self.game.centre, self.player.uid, self.player)), kit.table("PubFreeTemplateVO")[GUESTS_ONCE].useDiamond
        self.pass_time(7 * kit.DAY)
        for first, last, things in hero_events_guest_stars.PLACES:
            gems = sum(count for kind, _, count in things if kind == GEMS)
            needed = next(draws for draws in range(1, 999) if self.fan_place(turn, draws) <= last)
            self.assertLess(gems, needed * price, (first, last))

    def fan_place(self, turn, draws):
        with mock.patch.object(hero_events_guest_stars, "score", lambda game: draws * hero_events_guest_stars.POINTS):
            return hero_events_guest_stars.standings(turn)[1]["rank"]

    def test_a_guest_stays_until_the_event_ends(self):
        self.ask("CG_Loading_Role")
        info = dict(self.ask("CG_Hero_Trial_Info"))["GC_Hero_Trial_Info"]
        self.assertAlmostEqual(info["endTime"] - kit.now(), info["trialTime"], delta=kit.MINUTE)

    def test_a_guest_and_the_partner_are_free_again_after_the_contract(self):
        self.start("host")
        heroes = lambda: self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"]
        partner = next(hero["key"] for hero in heroes() if self.granted("CG_Compare_Hero_Trial", targetHeroKey=hero["key"]))
        told = dict(self.ask("CG_Compare_Hero_Trial", targetHeroKey=partner))["GC_Compare_Hero_Trial"]["heroAttributeBean"]
        known = dict(self.ask("CG_Fetch_Hero_Trial", targetHeroKey=partner))["GC_Show_Obtain_HeroIds"]["heroIds"]
        guest = next(hero for hero in heroes() if hero["isTrial"] == GUEST)
        self.assertIn(guest["heroId"], known)
        self.assertEqual((told["fightPower"], told["hp"], told["attack"]), (guest["fightPower"], guest["hp"], guest["attack"]))
        self.assertEqual([hero["key"] for hero in heroes() if hero["isTrial"] == PARTNER], [partner])
        self.assertFalse(self.granted("CG_LevelUp_HeroInfo", key=guest["key"]))
        line_up = lambda: [place["heroKey"] for place in self.login("GC_Arena_Embattle_Hero")["arenaEmbattleList"]]
        self.assertTrue(self.granted("CG_Change_Hero", index=1, key=guest["key"]))
        team = line_up()
        self.pass_time(7 * kit.DAY)
        left = dict(self.ask("CG_Red_Point"))["GC_Sys_Reward"]["rewardList"]
        self.assertEqual([hero_events.PARTING_GIFT], [(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in left])
        self.assertNotIn(guest["key"], [hero["key"] for hero in heroes()])
        self.assertEqual({hero["isTrial"] for hero in heroes()}, {0})
        self.assertEqual((len(team), team[1:]), (len(line_up()), line_up()[1:]))

    def test_the_partner_is_shown_in_the_costume_that_he_wears_now(self):
        PARTNER, COSTUME = 5001, 66001
        self.ask("CG_Fetch_Hero_Trial", targetHeroKey=PARTNER)
        self.ask("CG_Wear_Skin", key=PARTNER, skinId=COSTUME)
        self.assertEqual(COSTUME, dict(self.ask("CG_Hero_Trial_Info"))["GC_Hero_Trial_Info"]["targetSkinId"])

    def test_statues_on_show_are_drawn_twice_as_often(self):
        SAGE, DAWNBRINGER = 5, 6  # their qualities
        for sample, times in ("reveller", 2), ("veteran", 1):
            self.start(sample)
            self.ask("CG_Loading_Role")
            chances = pantheon.odds(Turn(self.player, None))
            self.assertEqual([pantheon.ODDS[each] * times for each in (SAGE, DAWNBRINGER)], [chances[SAGE], chances[DAWNBRINGER]])
            self.assertEqual(sum(pantheon.ODDS.values()), sum(chances.values()))

    def test_a_legend_in_town_brings_a_gift(self):
        self.start("reveller")
        self.ask("CG_Loading_Role")
        shown = self.ask("CG_Show_NewLimitRecruitDetail")[0][1]
        legend = shown["nsewLimitRecruitHeroList"][0]
        for planned, gifts in ((legend["heroId"], 1), (COMMON_HERO, 0)):
            self.player.state.setdefault("recruit", {})["planned"] = [planned]
            answers = self.ask("CG_Hero_Recruit", recruitId=GRAND_ONCE, isFree=0, isDiamond=1, showStatus=0)
            given = [thing["rewardId"] for name, fields in answers if name == "GC_Sys_Reward" for thing in fields["rewardList"]]
            self.assertEqual(gifts, given.count(legend["heroGiftReward"]["rewardId"]))

    def test_a_newcomers_luck_counts_each_draw_and_keeps_its_promises(self):
        self.start("patron")
        self.ask("CG_Loading_Role")
        group = next(row for row in kit.table("nbOnTrackHeroGroupTemplateVO").rows if row.groupType > 0)
        self.player.state["newbie_up"] = {}
        self.ask("CG_NewbieRecruit_Up_Select", upId=group.id)
        ten = next(row for row in kit.table("PubFreeTemplateVO").rows if row.ID in BATCHES and row.systemType == GRAND)
        heroes = []
        for _ in range(4):
            answers = dict(self.ask("CG_Hero_Recruit", recruitId=ten.ID, isFree=0, isDiamond=1, showStatus=0))
            heroes += [each.get("heroId") or each["heroGiftList"][0]["rewardId"]  # who came out of an egg
                       for each in answers["GC_Hero_Recruit"]["recruitHeroList"]]
        for draw, star in (10, 40000), (40, 50000):
            self.assertGreaterEqual(kit.table("HeroTemplateVO")[heroes[draw - 1]].star, star)
        self.assertEqual(40, dict(self.ask("CG_Show_NewbieRecruit_Up_Info"))["GC_Show_NewbieRecruit_Up_Info"]["recruitCount"])

    def test_a_newcomers_luck_brings_the_heroes_of_all_groups_once_its_draws_are_made(self):
        groups = kit.table("nbOnTrackHeroGroupTemplateVO").rows
        self.start("patron")
        for draws, lucky in (59, {groups[0].heroID1}), (60, {row.heroID1 for row in groups}):
            self.player.state["newbie_up"] = {"group": groups[0].id, "draws": draws, "liked": []}
            come = {recruit_newbie_up.favoured(Turn(self.player, None), 50000) for _ in range(100)}
            self.assertEqual(lucky | {None}, come)

    def test_a_recruit_whom_the_house_awaits_earns_the_welcome_gift(self):
        WELCOME, MORGAN, GEMS, TICKET, GRAND_TICKET = 444, 10045, 0, 201, 202
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.player.state.setdefault("recruit", {})["planned"] = [MORGAN]
        for earned in False, True:
            shown = dict(self.ask("CG_Show_ActivityDetail", activityId=WELCOME))["GC_Show_ActivityDetail"]["activityItemBeanList"]
            self.assertEqual([int(earned)], [each["rewardState"] for each in shown if each["progress"] == str(MORGAN)])
            self.ask("CG_Hero_Recruit", recruitId=GRAND_ONCE, isFree=0, isDiamond=1, showStatus=0)
        # The sample player has collected the third one already.
        given = dict(self.ask("CG_Activity_GetReward", activityType=WELCOME, activityItemId=ALL))["GC_Sys_Reward"]["rewardList"]
        self.assertEqual({GEMS: 80 + 120 + 200, TICKET: 1 + 2, GRAND_TICKET: 1}, {each["rewardId"]: each["rewardCount"] for each in given})


if __name__ == "__main__":
    unittest.main()
