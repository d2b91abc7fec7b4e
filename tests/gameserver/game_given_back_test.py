"""What was put into a thing comes back with it, all of that and no more."""
import random
import unittest
from unittest import mock

from fixtures import ShippedPlayer, changes, kit
import clock
from game_tables import table
from kit import Kind
from rules import (activities, all_star, all_star_world, campaign, daily_trials, equipment, hero_events, heroes, heroes_wardrobe, mail, role,
                   soul_gear)

HERO, GEAR, ORNAMENT = 1, 2, 3  # as the smelter's requests name them
BARNABY, HELM, CHARM, SPARE_RING, BLADE = 5036, 31016, 8312, 8310, 8105  # keys
TALENT, OTHER_TALENT = 1102, 2100  # ids
STAR_GAINER, REBORN, AWAKENED, FILLER = 10015, 10046, 10285, 10324  # forms of heroes
PEARL, RING_ID, CHARM_ID, REFINING_FOIL = 14900, 14202, 14301, 107
PUT_IN, FREE_SLOT = 1, 1  # of the crystal
GEMS = 3  # a way of refining
GOODS = 305  # of the mall, never cheaper


def turn(test):
    return kit.Turn(test.player, None)


def new_hero(test, id, **fields):
    turn(test).give(Kind.Hero, id, 1)
    hero = heroes.owned(turn(test))[-1]
    hero.update(fields)
    return hero["key"]


def train(test, key):
    """Also by the levels that the crystal lends, for which nobody has paid."""
    for _ in range(21):
        if not test.granted("CG_LevelUp_HeroInfo", key=key):
            test.do("CG_UpStep_HeroInfo", key=key)
    test.do("CG_Crystal_Hero_Operate", operateType=PUT_IN, crystalPos=FREE_SLOT, heroKey=key, autoDownEquipStatus=0)


def forge(test, key):
    for _ in range(3):
        test.do("CG_QuickStreng_Equip", equipKey=key)
    for way in 1, 2, 3:
        test.do("CG_Succinct_Equip", equipKey=key, type=way, times=10)
        test.do("CG_SuccinctConfirm_Equip", equipKey=key)


def polish(test, key):
    pearls = [each["key"] for each in heroes_wardrobe.Ornaments(turn(test)).all() if each["itemId"] == PEARL]
    test.do("CG_Streng_Ornaments", ornamentsKey=key, materialList=pearls)
    for _ in range(5):
        test.do("CG_Refine_Ornaments", ornamentsKey=key)


def polish_little(test, key):
    test.do("CG_Streng_Ornaments", ornamentsKey=key, materialList=[SPARE_RING])


def gild(test, key):
    for _ in range(3):
        test.do("CG_Streng_Artifact", artifactKey=key, strengCount=10)
    for slots in [2, 3, 4], [2]:  # the others are locked, for gems
        test.do("CG_Succinct_Artifact", artifactKey=key, succinctPropList=slots)


def study(test, id):
    test.do("CG_Study_Talent", type=0, talentId=id)


def queue_up(test, id):
    """Behind another one."""
    study(test, OTHER_TALENT)
    study(test, id)


def smelt(request, kind):
    return lambda test, key: test.granted(request, smelter=kind, smelterList=[{"key": key}])


def take_apart(test, key):
    return test.granted("CG_Equip_Resolve", equipResolveList=[{"equipKey": key, "num": 1}])


def reset(test, key):
    return test.granted("CG_Hero_reset", resetHeroKey=key)


def give_star(test, key):
    gainer, copy = new_hero(test, STAR_GAINER), new_hero(test, STAR_GAINER)
    test.do("CG_Hero_Up_Star", heroUpStarBeanList=[{"id": STAR_GAINER, "material1Keys": [gainer], "material2Keys": [copy],
                                                   "material3Keys": [key, new_hero(test, FILLER)], "material4Keys": []}])


def awaken(test, key):
    new_hero(test, AWAKENED, stepLv=9)
    form = heroes.find(turn(test), key)["heroId"]
    test.do("CG_Awaken_Hero", Id=AWAKENED, type=1, awakenConsumeBase=[
        {"Id": id, "ConsumptionType": 1} for id in (10023, 10093, 10283, 10283, form)])


def rebirth(test, key):
    form = table("HeroTemplateVO")[heroes.find(turn(test), key)["heroId"]]
    row, = table("HeroRetrieveTemplateVO").where(factionType=form.campType, heroLevel=form.star)
    test.do("CG_Hero_Retrieve", heroKey=key, heroRetrieveID=row.id)


def stop_study(test, id):
    return test.granted("CG_Study_Talent", type=1, talentId=id)


def stop_both(test, id):
    return stop_study(test, id) and stop_study(test, OTHER_TALENT)


def split_artifact(test, key):
    return test.granted("CG_Resolve_Artifact", artifactKey=key)


def hand_in(test, key):
    """To an event."""
    if key == BLADE:
        return hero_events.hand_in_artifact(turn(test), key, {"rewardId": 35001})
    return hero_events.hand_in_hero(turn(test), key, {"rewardKind": hero_events.ANY_HERO, "rewardId": 0, "quality": 40000})


class GivenBackTest(ShippedPlayer):
    # Each line: the key of what it is done with, or the form of a new hero, how it grows, how that is given back, the price in gems,
    # and what the tables keep.
    LINES = {
        "a hero who is reset": (BARNABY, train, reset, 20, {}),
        "a hero who is renewed": (BARNABY, train, smelt("CG_Smelter_Recover", HERO), 40, {}),
        "a hero who retires": (BARNABY, train, smelt("CG_Smelter_Decompose", HERO), 0, {}),
        "a hero who gives up his place for a star": (BARNABY, train, give_star, 0, {}),
        "a hero who gives it up for an awakening": (BARNABY, train, awaken, 0, {}),
        "a hero who is handed in": (BARNABY, train, hand_in, 0, {}),
        "a hero who is reborn": (REBORN, train, rebirth, 0, {}),
        "gear that is renewed": (HELM, forge, smelt("CG_Smelter_Recover", GEAR), 25, {}),
        "gear that is split": (HELM, forge, smelt("CG_Smelter_Decompose", GEAR), 0, {}),
        "gear that is taken apart": (HELM, forge, take_apart, 0, {}),
        "an ornament": (CHARM, polish, smelt("CG_Smelter_Recover", ORNAMENT), 15, {}),
        "an ornament that has learnt less than a pearl": (
            CHARM, polish_little, smelt("CG_Smelter_Recover", ORNAMENT), 0, {RING_ID: 1, "gold": 100}),  # it keeps that
        "an artifact": (BLADE, gild, split_artifact, 100, {REFINING_FOIL: 4, "diamond": 10}),  # a fifth of its refining
        "an artifact that is handed in": (BLADE, gild, hand_in, 0, {REFINING_FOIL: 4, "diamond": 10}),
        "a talent": (TALENT, study, stop_study, 0, {}),
        "a talent that waits for another": (TALENT, queue_up, stop_both, 0, {}),
    }
    AGAIN = "gear that is renewed", "an ornament", "an artifact", "a talent"  # do it three times, each time for its own costs

    def do(self, name, **fields):
        self.assertTrue(self.granted(name, **fields), (name, fields))

    def left(self, key, grow, give_back, rounds=1):
        """What the player has in the end, and how many gems count as spent."""
        self.start("veteran")
        self.ask("CG_Loading_Role")
        game = turn(self)
        game.give_all([(Kind.Silver, 0, 10**8), (Kind.Diamond, 0, 10**6), (Kind.ornaments, CHARM_ID, 1),
                       *((Kind.NormalItem, id, 10**6) for id in (103, 104, 411, 1001, 1002, 1410, REFINING_FOIL, 15000))])
        if key in table("HeroTemplateVO"):
            key = new_hero(self, key)
        for _ in range(rounds):
            if grow:
                before = self.belongings()
                grow(self, key)
                self.assertTrue(changes(before, self.belongings()))
            random.seed(1)  # what comes by chance is the same
            give_back(self, key)
        return self.belongings(), self.player.state["spent"].get("kept", 0)

    def test_what_a_thing_has_cost_comes_back_and_no_more(self):
        self.enterContext(mock.patch.object(equipment, "CRITICAL_ODDS", 0.5))
        for name, (key, grow, give_back, price, kept) in self.LINES.items():
            with self.subTest(name):
                rounds = 3 if name in self.AGAIN else 1
                (plain, spent), (grown, spent_on_grown) = self.left(key, None, give_back), self.left(key, grow, give_back, rounds)
                lost = {thing: -count * rounds for thing, count in kept.items()}
                lost["diamond"] = lost.get("diamond", 0) - price * rounds
                self.assertEqual({thing: count for thing, count in lost.items() if count}, changes(plain, grown))
                self.assertEqual(-lost["diamond"], spent_on_grown - spent)

    def test_a_soul_stone_gives_no_more_than_it_has_taken(self):
        """As material, of which it keeps a fifth, or for gold when it is sold."""
        for star in 3, 4, 5:
            levels = sorted(table("SecStoneLvlTemplateVO").where(wareHouseId=1, starLv=star), key=lambda row: row.lv)
            sold = {row.strengthenLv: row.saleNum for row in table("SecStoneSaleTemplateVO").where(starLv=star)}
            learnt, code = 0, next(row.id for row in table("SecStoneConfigureTemplateVO").where(wareHouseId=1, starLv=star))
            for eaten in levels:
                almost = max(eaten.currentLvlUpExp - 1, 0)  # on its way to the next level
                for way in 0, almost:
                    self.assertEqual((learnt + way) * 4 // 5, soul_gear.experience_from(
                        {"yuhunCode": code, "yuhunLv": eaten.lv, "yuhunExp": way}) - levels[0].provideExp, (star, eaten.lv))
                learnt += eaten.currentLvlUpExp
                for stone in levels:
                    level, left = stone.lv, eaten.provideExp + almost * 4 // 5
                    while levels[level].currentLvlUpExp and left >= levels[level].currentLvlUpExp:
                        left -= levels[level].currentLvlUpExp
                        level += 1
                    self.assertLess(sold[level] - sold[stone.lv], eaten.goldCoinsNum + sold[eaten.lv], (star, stone.lv, eaten.lv))

    def test_gems_that_have_come_back_earn_once_what_spending_earns(self):
        """A piece is refined for 50 gems and renewed for 25, again and again."""
        self.start("veteran")
        self.ask("CG_Loading_Role")
        turn(self).give(Kind.NormalItem, 104, 1000)
        event, counted = next(iter(self.player.state["activities"].values())), []
        before = activities.since_it_began(turn(self), event, "gems spent")
        for _ in range(3):
            self.do("CG_Succinct_Equip", equipKey=HELM, type=GEMS, times=10)
            self.do("CG_Smelter_Recover", smelter=GEAR, smelterList=[{"key": HELM}])
            counted.append(activities.since_it_began(turn(self), event, "gems spent") - before)
        self.assertEqual([50 + 25, 50 + 2 * 25, 50 + 3 * 25], counted)
        self.do("CG_Buy_Mall", shopId=GOODS, count=1)  # which nobody gives back
        price = table("PvPshopTemplateVO")[GOODS].price
        self.assertEqual(counted[-1] + price, activities.since_it_began(turn(self), event, "gems spent") - before)

    def test_what_was_bought_and_not_used_in_time_is_paid_back(self):
        """Only what was used counts as spent."""
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        next_above = lambda state: state["order"][state["order"].index(all_star.own_key(turn(self))) - 1]
        edition, world_edition = all_star.begins[-1] / kit.HOUR, sum(all_star_world.season.lengths) / kit.HOUR
        for sample, period, buy, bought, topic, no_free_left, use, used in (
                ("star1", edition, "CG_AllStar_BuyBattle", {}, "all_star_ladder", {"left": 2}, "CG_Challenge_AllStar", {"rank": 1}),
                ("star2", world_edition, "CG_Cross_AllStar_Request_buy", {"buyId": 1, "count": 6}, "world_all_star", {"left": 12},
                 "CG_Cross_Challenge_AllStar", {"roleId": next_above}),
                ("star2", world_edition, "CG_Cross_AllStar_Request_buy", {"buyId": 2, "count": 6}, "world_all_star", {"cheers": 12},
                 "CG_Cross_AllStar_Inspire", {"roleId": 1, "inspireNum": 7}),
                ("veteran", 24, "CG_WorldBoss_Operate", {"opearteType": 2}, "world_boss_today", {"fights": 3},
                 "CG_WorldBoss_Fight", {"heroKeys": [5001]}),
                ("member", 24, "CG_ClubBoss_Buy_BattleCount", {}, "club_boss_today", {"fights": 2},
                 "CG_ClubBoss_battle", {"heroKeys": [5001], "key": lambda state: self.player.state["club_boss"]["floor"] + 1}),
                ("reveller", 24, "CG_Buy_Fight_Boss", {}, "year_boss", {"fights": 3}, "CG_Fight_Year_World_Boss", {}),
                ("veteran", 24, "CG_WarDaily_Buy", {"warDailyId": 1, "challengeTimes": 1}, "daily_trials",
                 {"1": {"fights": 2, "bought": 2}}, "CG_WarDaily_Sweeps", {"warDailyId": 101})):
            with self.subTest(buy, **bought):
                clock.ahead = 0
                self.start(sample)
                self.player.state["daily_trials_won"] = {"101": 50}  # or the trial couldn't be swept
                self.ask("CG_Loading_Role")
                self.ask("CG_Sys_GetTime")
                role.role(turn(self))["vipLv"] = 2
                before = self.belongings()["diamond"]
                self.do(buy, **bought)
                self.do(buy, **bought)
                price, state = before - self.belongings()["diamond"], self.player.state[topic]
                state.update(no_free_left)
                self.assertEqual(0, role.gems_spent(turn(self)))
                self.do(use, **{name: value(state) if callable(value) else value for name, value in used.items()})
                clock.ahead += period
                self.ask("CG_Sys_GetTime")
                letter = next(each for each in mail.mails(turn(self)) if each["content"] == "SideModes_MailUnused")
                paid_back, spent = letter["rewardDataList"][0]["rewardCount"], role.gems_spent(turn(self))
                self.assertEqual(price, paid_back + spent)
                self.assertTrue(0 < spent <= paid_back)

    def test_so_is_what_was_bought_for_a_time_and_never_touched(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        world_edition = sum(all_star_world.season.lengths) / kit.HOUR
        for sample, period, buy, fields in (
                ("veteran", 24, "CG_WarDaily_Buy", {"warDailyId": 1, "challengeTimes": 1}), ("veteran", 24, "CG_Buy_HardWaveTimes", {}),
                ("veteran", 24, "CG_Elitenew_buyTili", {}),
                ("star2", world_edition, "CG_Cross_AllStar_Request_buy", {"buyId": 3, "count": 100})):
            with self.subTest(buy):
                self.start(sample)
                self.ask("CG_Loading_Role")
                before = self.belongings()["diamond"]
                self.do(buy, **fields)
                price = before - self.belongings()["diamond"]
                clock.ahead += period
                self.ask("CG_Loading_Role")
                self.ask("CG_Sys_GetTime")
                self.assertEqual([price], [each["rewardDataList"][0]["rewardCount"] for each in mail.mails(turn(self))
                                           if each["content"] == "SideModes_MailUnused"])
                self.assertEqual(0, role.gems_spent(turn(self)))

    def test_a_fight_that_lasts_into_the_next_day_has_used_what_was_bought_for_it(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        trial, stage, nightmare = 101, 10104, 10161
        start = lambda wave: ("CG_War_Start", {"isFast": 0, "waveId": wave, "num": 1})
        report = lambda wave: ("CG_War_Report", {"ep": 10**6, "warReportInfo": {"waveId": wave}})
        for purchases, begin, end in (
                ([("CG_WarDaily_Buy", {"warDailyId": 1, "challengeTimes": 1})] * 2, ("CG_WarDaily_Challenge", {"warDailyId": trial}),
                 ("CG_WarDaily_End", {"warDailyEnd": {"warDailyId": trial, "warDailyValue": 100}})),
                ([("CG_Buy_HardWaveTimes", {})] * 2, start(nightmare), report(nightmare)),
                ([("CG_Reset_WaveInfo", {"waveId": wave}) for wave in (stage, stage + 1)], start(stage), report(stage))):
            with self.subTest(begin=begin):
                clock.ahead = 0
                self.start("veteran")
                self.ask("CG_Loading_Role")
                clock.ahead = (clock.until_day(kit.this_day() + 1) - kit.MINUTE) / kit.HOUR
                campaign.today(turn(self))["fights"] = {str(stage): 10, str(stage + 1): 10}
                campaign.war(turn(self))["hardWaveUseTimes"] = kit.constants().hardBattle
                daily_trials.tries(turn(self), 1).use(2)
                before, spent = self.belongings()["diamond"], role.gems_spent(turn(self))
                for name, fields in purchases:
                    self.do(name, **fields)
                price = before - self.belongings()["diamond"]
                self.do(begin[0], **begin[1])
                self.do("CG_Start_Fight")
                clock.ahead += 2 / 60
                self.do(end[0], **end[1])
                letter, = (each for each in mail.mails(turn(self)) if each["content"] == "SideModes_MailUnused")
                self.assertEqual(price, 2 * letter["rewardDataList"][0]["rewardCount"])
                self.assertEqual(price, 2 * (role.gems_spent(turn(self)) - spent))

    def test_one_that_was_left_has_used_nothing(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        for steps in (), ("CG_Start_Fight", "CG_Leave_Fight_Scene"):
            with self.subTest(steps=steps):
                clock.ahead = 0
                self.start("veteran")
                self.ask("CG_Loading_Role")
                clock.ahead = (clock.until_day(kit.this_day() + 1) - kit.MINUTE) / kit.HOUR
                campaign.today(turn(self))["fights"]["10104"] = 10
                for request in "CG_Reset_WaveInfo", "CG_War_Start", *steps:
                    self.do(request, waveId=10104, isFast=0)
                clock.ahead += 2 / 60
                self.ask("CG_Loading_Role")
                self.assertIn("SideModes_MailUnused", [each["content"] for each in mail.mails(turn(self))])

    def test_a_reborn_hero_brings_no_more_copies_than_he_has_cost(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")
        forms, reborn = table("HeroTemplateVO"), 0

        def copies(form):
            formula = next(iter(table("formulaTemplateVO").where(heroID=form.heroID)), None)
            if form.heroID == form.baseheroID:
                return 1
            return copies(forms[formula.heroID1]) + sum(count for id, _, _, count in formula.ingredients[1:] if id == form.baseheroID)

        for row in table("HeroRetrieveTemplateVO").rows:
            for form in forms.where(campType=row.factionType, star=row.heroLevel):
                self.player.state["rebirth"] = {}
                key, before = new_hero(self, form.heroID), self.belongings()
                if self.granted("CG_Hero_Retrieve", heroKey=key, heroRetrieveID=row.id):
                    self.assertLessEqual(changes(before, self.belongings())[form.baseheroID], copies(form), form.heroID)
                    reborn += 1
                else:
                    self.assertTrue(form.heroID == form.baseheroID or form.heroQuality != heroes_wardrobe.LEGENDARY, form.heroID)
        self.assertEqual(13, reborn)


if __name__ == "__main__":
    unittest.main()
