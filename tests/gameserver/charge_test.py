"""Purchases that a store charges for before the game server hears of them."""
import collections
import re
import types
import unittest
from unittest import mock

from fixtures import Days, Login, changes
import clock
import kit
from game_tables import table
from rules import activities_packs, event_rankings_gold, hero_events, thief_hunt
from rules.charge import gems_for
from services import ORDERED, PLACES, REFUSED
from worth import worth

# How an offer's `param` praises it, and how many gems it says to be worth, by the number in it and the price.
PRAISE = {
    r"(\d+)%": lambda off, price: gems_for(price) * 100 / (100 - off),
    r"\+(\d+)%": lambda more, price: gems_for(price) * (100 + more) / 100,
    r"\d+\|[A-Z]\w+\|(\d+)\|\d+\|\d+": lambda times, price: gems_for(price) * times / kit.WHOLE,
    r"\d+\|0\|0\|([\d.]+)": lambda usual, price: gems_for(usual)}
POT = kit.constants().moneyTreeStatusId  # a product that is sold while its event runs


def worst(boxes):
    """Of those whose rewards come by chance."""
    return min(boxes, key=lambda box: sum(worth(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in box["rewardList"]))


class Orders(Days):
    def setUp(self):
        super().setUp()
        self.sign_in("reveller")

    def sign_in(self, sample):
        self.start(sample)
        self.game.logins[self.player.uid] = Login(self.game.centre, self.player.uid, self.player)
        self.ask("CG_Loading_Role")

    def order(self, product):
        return PLACES["chargeOrderServlet.py"](self.game, {"passportId": self.player.uid, "productId": product}).split("&")

    def deliver(self, number):
        return dict(self.ask("CG_Check_Charge_Status", chargeNoInfoList=[{"chargeNo": int(number)}]))


class OrdersTest(Orders):
    def test_an_order_changes_nothing_until_it_is_paid(self):
        code, number = self.order(POT)
        self.assertEqual(ORDERED, code)
        self.assertEqual(0, dict(self.ask("CG_Show_GoldTree"))["GC_Show_GoldTree"]["isTreasureBowl"])
        self.deliver(number)
        self.assertEqual(1, dict(self.ask("CG_Show_GoldTree"))["GC_Show_GoldTree"]["isTreasureBowl"])

    def test_whoever_asks_for_an_order_that_his_file_has_lost_can_still_buy(self):
        self.deliver(1)
        self.assertEqual(ORDERED, self.order(POT)[0])

    def test_a_chosen_pack_brings_the_club_a_gift_which_its_buyer_opens_like_all_others(self):
        self.sign_in("member")
        gifts = lambda: dict(self.ask("CG_Show_ResetGiftInfo"))["GC_Show_ResetGiftInfo"]["clubGiftRewardList"]
        before = list(gifts())
        self.deliver(self.order(2173)[1])
        brought = [each for each in gifts() if each not in before]
        self.assertEqual([self.player.answers["GC_Loading_Role"]["roleInfoBean"]["name"]], [each["name"] for each in brought])
        self.assertTrue(self.granted("CG_Get_ResetGiftAward", id=brought[0]["keyId"]))

    def test_the_houses_gift_has_its_name_in_a_changed_language_at_once(self):
        changed = dict(self.ask("CG_Client_SwitchLanguage", languageType=40))
        self.assertEqual("剧院的心意", changed["GC_Show_Activity_Gift"]["giftName"])

    def test_a_gift_for_what_was_paid_holds_what_it_says(self):
        for gift in self.player.state["activities"]["365"]["detail"]["activityItemBeanList"]:
            dollars = int(gift["progress"].split("#")[1])
            held = sum(worth(each["rewardKind"], each["rewardId"], each["rewardCount"]) for each in gift["itemRewardList"])
            self.assertGreaterEqual(held, gems_for(dollars), gift)

    def test_what_is_over_is_refused_before_it_is_paid(self):
        self.pass_time(7 * kit.DAY)
        self.assertEqual([REFUSED], self.order(POT))
        self.assertEqual([REFUSED], self.order(0))

    def test_gems_stand_in_for_what_was_paid_just_before_its_end(self):
        _, number = self.order(POT)
        self.pass_time(7 * kit.DAY)
        letter = self.deliver(number)["GC_UpDate_Email_List"]["updateEmailList"][0]
        self.assertEqual((kit.Kind.Diamond, 340), (letter["rewardDataList"][0]["rewardKind"], letter["rewardDataList"][0]["rewardCount"]))
        self.assertNotIn("GC_UpDate_Email_List", self.deliver(number))  # once

    def test_a_purchase_that_is_paid_a_little_later_brings_the_same(self):
        """All events have ended since, of which only the ranking of buyers is closed for him, and he has reached the next level."""
        PACK, LEVEL = 103, 22
        brought = []
        for late in False, True:
            clock.ahead = 0
            self.sign_in("reveller")
            role, end = self.player.answers["GC_Loading_Role"]["roleInfoBean"], kit.now() + kit.MINUTE
            role.update(lv=LEVEL, curExp=0)
            for activity in self.player.state["activities"].values():
                if activity["type"] != event_rankings_gold.EVENT:
                    activity.update(endTime=end, renews=False)
            self.ask("CG_Open_Charge")
            self.player.state["bargain"]["end"] = end
            before, number = self.belongings(), self.order(PACK)[1]
            if not late:
                self.deliver(number)
            self.pass_time(2 * kit.MINUTE)
            kit.Turn(self.player, None).give(kit.Kind.PlayerExp, 0, table("PlayerExpTemplateVO")[LEVEL].exp)
            self.ask("CG_Sys_GetTime")
            if late:
                self.deliver(number)
            self.ask("CG_Open_Charge")
            self.ask("CG_Receive_All_Annex")
            brought.append(changes(before, self.belongings()))
        self.assertEqual(*brought)


class PacksTest(unittest.TestCase):
    def test_a_larger_pack_of_gems_brings_more_for_each_dollar(self):
        packs = [row for row in table("ChargeTemplateVO").rows if row.notFirstGive]
        self.assertEqual(6, len(packs))
        rates = [(row.awardNum + row.notFirstGive) / row.chargeRmb for row in sorted(packs, key=lambda row: row.chargeRmb)]
        self.assertEqual(sorted(set(rates)), rates)

    def test_the_client_knows_the_status_of_each_product(self):
        self.assertEqual(set(), {row.statusID for row in table("ChargeTemplateVO").rows} - set(table("ChargeStatusTemplateVO")))

    def test_what_is_paid_too_late_brings_what_a_pack_of_its_price_does(self):
        prices = {0.99: 66, 1.99: 132, 2.99: 198, 9.99: 750, 14.99: 1125, 24.99: 1925, 29.99: 2310}
        self.assertEqual(prices, {price: gems_for(price) for price in prices})


class EachProductTest(Orders):
    """Three orders for the same are under way before the first one is delivered. The last one is paid after all is over."""
    GEMS, DAYS = 41, 5  # a product; how long it takes until all boxes of the event are open
    # Products that pay day by day, or as one plays: cards, passes, funds and the pot.
    PAY_LATER = {1, 2, 4471, 6, 7, 8, 12, 13, 14, 15, POT}
    FOR_TESTERS = {41, 42, 43}

    def make_ready(self):
        """For what is sold only after a choice, or when a level or another milestone has just been reached."""
        self.player.state.setdefault("levels", {}).update({str(row.openCondition): kit.now() for row in activities_packs.gifts(activities_packs.LEVEL)})
        self.player.state["milestones"] = {str(type): {str(row.openCondition): kit.now() for row in activities_packs.gifts(type)}
                                           for type in activities_packs.UNLOCKED}
        self.ask("CG_Tumbling_Choose_Team_ILR")
        for bag, choices in (2, [1, 6]), (3, [1, 6, 6]):
            self.ask("CG_CustomizedGiftSelect", activityId=461, activityItemId=bag, giftBagBoxId=choices)
        for tier in self.player.answers.get("GC_RoyalTreasure_Show_ILR", {}).get("royalTreasureDataList", []):
            self.ask("CG_RoyalTreasure_GetReward_ILR", activityItemId=tier["activityItemId"], Ids=range(1, tier["rewardCount"] + 1))

    def had(self, number):
        """What an order brings, with its counts: things, days of a card, or a letter."""
        things, change = collections.Counter(), kit.Turn.change

        def noted(turn, kind, id, count):
            if count:
                things[kind, id] += count
            change(turn, kind, id, count)

        def card_ends():
            return [card["endTime"] for card in self.player.answers["GC_Show_MonthCard_Info"]["monthCardList"]]

        before = card_ends()
        with mock.patch.object(kit.Turn, "change", noted):
            letters = "GC_UpDate_Email_List" in self.deliver(number)
        return things + collections.Counter({"days": card_ends() != before, "letter": letters})

    def both(self, product):
        """What the first two orders bring; None if this isn't sold now."""
        first, second, last = (self.order(product)[1:] for _ in range(3))
        if not first:
            return None
        self.unpaid[product] = last[0]
        return self.had(*first), self.had(*second)

    def said_worth(self, product):
        """In gems: as many as a pack of its price has, or what praises it."""
        told = [gems_for(product.chargeRmb), gems_for(product.chargeRmb) * product.discount / kit.WHOLE]
        for activity in self.player.state["activities"].values():
            for entry in activity.get("detail", {}).get("activityItemBeanList", []):
                param = entry.get("param", "")
                if str(product.statusID) in (entry.get("jumpTo"), param.split("|")[0]):
                    told += [worth_by(float(found[1]), product.chargeRmb) for form, worth_by in PRAISE.items() if (found := re.fullmatch(form, param))]
        return max(told)

    def test_it_is_worth_what_it_says_and_is_had_twice_or_paid_back(self):
        self.enterContext(mock.patch.object(thief_hunt, "is_caught", return_value=True))
        self.enterContext(mock.patch.object(hero_events, "random", types.SimpleNamespace(choice=worst)))
        left = {row.statusID: row for row in table("ChargeTemplateVO").rows}
        for sample in "reveller", "newcomer":
            self.sign_in(sample)
            self.unpaid = {}
            anyway = self.both(self.GEMS)[1].keys() - {(kit.Kind.Diamond, 0)} | {(kit.Kind.vipnumber, 0)}  # with all that is bought
            for day in range(self.DAYS):
                self.make_ready()
                for product in list(left):
                    if both := self.both(product):
                        row, (first, second) = left.pop(product), both
                        self.assertTrue(second.keys() - anyway, product)
                        value = sum(worth(*thing, count) for thing, count in first.items() if isinstance(thing, tuple))
                        if product not in self.PAY_LATER | self.FOR_TESTERS:
                            self.assertGreaterEqual(value, self.said_worth(row), product)
                self.pass_time(kit.DAY)
            self.pass_time(2 * kit.DAY)  # the passes still run then, and are owned
            self.ask("CG_Sys_GetTime")  # brings the letters of what has ended
            for product, number in self.unpaid.items():
                self.assertTrue(self.had(number).keys() - anyway, product)
        self.assertEqual({}, left)


class FirstPurchaseTest(Days):
    def loses(self):
        """Whether the offer is to open after that."""
        STAGE = 10101
        self.assertTrue(self.granted("CG_War_Start", waveId=STAGE, isFast=0, num=1))
        return "GC_Send_Dialog" in dict(self.ask("CG_War_Report", warReportInfo={"waveId": STAGE}, ep=0))

    def test_it_is_offered_once_after_a_defeat(self):
        self.start("newcomer")
        offered = [self.loses()]
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = table("NewFunctionTemplateVO")[6].openLv
        self.assertEqual([False, True, False], offered + [self.loses(), self.loses()])


if __name__ == "__main__":
    unittest.main()
