"""The shops' goods."""
import unittest

from fixtures import Days
import kit
from game_tables import table
from rules import shop
from worth import SHOPS, offers, worth


def total(things):
    return sum(worth(*each) for each in things)


class ShopTest(Days):
    maxDiff = None

    def test_a_better_price_is_as_much_lower_as_it_says(self):
        better = []
        for _ in range(10):  # each of the goods has its day
            goods = dict(self.ask("CG_Request_Mall_List"))["GC_Show_Mall_List"]["mallInfoList"]
            better += [each for each in goods if each["isDiscount"]]
            self.pass_time(kit.DAY)
        prices = {each["shopId"]: table("PvPshopTemplateVO")[each["shopId"]].originalPrice * each["discount"] for each in better}
        self.assertEqual({}, {id: price for id, price in prices.items() if price % kit.WHOLE})
        self.assertGreater(len(prices), 50)

    def test_tokens_of_an_event_are_sold_while_it_runs(self):
        WHEEL_TOKEN, EGG_HAMMER = 10001, 3017
        self.start("keeper")
        self.ask("CG_Loading_Role")
        self.player.answers["GC_Loading_Role"]["roleResBean"].update(diamond=1000, goldPetScore=1000)
        for days, sold in (0, [False, False]), (31, [True, False]), (7, [False, True]), (7, [False, False]):
            self.pass_time(days * kit.DAY)
            self.assertEqual(sold, [self.granted("CG_Buy_Mall", shopId=id, count=1) for id in (WHEEL_TOKEN, EGG_HAMMER)], days)

    def test_what_a_newcomer_has_no_use_for_waits_for_his_level(self):
        TEA, TEA_LEVEL = 6, 26
        self.start("newcomer")
        self.ask("CG_Loading_Role")
        self.player.answers["GC_Loading_Role"]["roleResBean"].update(diamond=1000)
        for level, sold in (TEA_LEVEL - 1, False), (TEA_LEVEL, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
            self.assertEqual(sold, self.granted("CG_Buy_Mall", shopId=TEA, count=1), level)

    def test_offers_bring_nothing_that_the_market_still_locks(self):
        MARKET, CHOICES, CLUB = 3, 8, 2
        for level in 1, 12, 20, 40:
            self.start("newcomer")
            self.ask("CG_Loading_Role")
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
            locked = {row.itemID for row in table("PvPshopTemplateVO").where(shopType=MARKET) if row.levelLimit > level}
            for _ in range(10):
                for request, answer, goods, kept in (
                        ("CG_Show_SpecialPriceShop", "GC_Show_SpecialPriceShop", "OnSaleShopTemplateVO", "specialPriceShopInfoList"),
                        ("CG_Show_MysteryShop", "GC_MysteryShop_List", "MysticalShopTemplateVO", "MysteryShopInfoList")):
                    offered = [table(goods)[each["shopId"]].itemID for each in dict(self.ask(request, shopType=1))[answer][kept]]
                    self.assertEqual((CHOICES, set()), (len(offered), locked & set(offered)), (request, level))
                clubs = dict(self.ask("CG_Show_SpecialPriceShop", shopType=CLUB))["GC_Show_SpecialPriceShop"]["specialPriceShopInfoList"]
                self.assertEqual(CHOICES, len(clubs), level)
                self.pass_time(kit.DAY)

    def test_neighbours_buy_from_the_special_offers_until_some_are_sold_out(self):
        self.from_noon_on()
        left = []
        for _ in range(20):
            offers = lambda: dict(self.ask("CG_Show_SpecialPriceShop", shopType=1))["GC_Show_SpecialPriceShop"]["specialPriceShopInfoList"]
            noon = [each["count"] for each in offers()]
            self.pass_time(11 * kit.HOUR)
            left += [(before, each["count"]) for before, each in zip(noon, offers())]
            self.pass_time(13 * kit.HOUR)
        self.assertTrue(all(before >= after for before, after in left))
        self.assertIn(0, [after for _, after in left])

    def test_the_black_market_stays_with_high_vip_levels(self):
        self.pass_time(2 * kit.HOUR)  # it is in town at first
        for vip, stays in (9, False), (10, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = vip
            self.assertEqual(stays, self.granted("CG_Show_BlackMarketeer"), vip)

    def exchanges(self):
        """(place, things, price, usual price) of the events' trades. What isn't paid in gems counts by its worth."""
        things = lambda rewards: [(each["rewardKind"], each.get("rewardId", 0), each["rewardCount"]) for each in rewards]
        for id, activity in self.player.state["activities"].items():
            for entry in activity.get("detail", {}).get("exchangeActivityItemList", []):
                if before := entry.get("beforeConsumeList"):
                    yield (id, entry["itemId"]), things(entry["itemRewardList"]), total(things(entry["afterConsumeList"])), total(things(before))
        for row in table("ActivityExchangeTemplateVO").rows:
            yield ("ActivityExchangeTemplateVO", row.exchangeId), [(row.rewardType, row.rewardId, row.rewardNum)], *[total(row.costs)] * 2

    def longer_watches(self):
        """The same for what they bring, but for what no shop sells, such as stage notes."""
        for row in table("BattleHardTemplateVO").rows:
            for option, thing in zip(table("BattleHardAddTemplateVO").rows, row.extraRewards):
                if worth(*thing):
                    yield ("BattleHardTemplateVO", row.battleID), [thing], option.addCost, option.addCost

    def test_whatever_gems_buy_is_worth_its_price_and_what_it_is_said_to_cost_elsewhere(self):
        sold = [*offers(), *self.exchanges(), *self.longer_watches()]
        self.assertEqual(SHOPS.keys() | {"31", "ActivityExchangeTemplateVO", "BattleHardTemplateVO"}, {place for (place, _), *_ in sold})
        dear = [each for each in sold if not each[2] <= each[3] <= total(each[1])]
        # Things are worth the lowest price that the market takes for them: a cheap new offer makes all others too dear.
        things = {tuple(thing[:2]) for _, pack, *_ in dear for thing in pack}
        cheap = [f"{place} {row}" for (place, row), pack, _, usual in offers()
                 if place == "PvPshopTemplateVO" and tuple(pack[0][:2]) in things and usual == total(pack)]
        self.assertEqual("", "\n".join(
            f"{place} {row}: {pack} for {price}, usually {usual}, worth {float(total(pack)):g}" for (place, row), pack, price, usual in dear),
            f"too dear, or too cheap in the market: {', '.join(cheap)}")
        self.assertEqual([], [row.saleID for row in table("SaleList").rows if row.chargeAward > total(row.rewards)])

    def test_whatever_gold_buys_is_worth_it(self):
        goods = [(place, total(things), worth(kit.Kind.Silver, 0, price)) for place, things, price, _ in offers(kit.Kind.Silver)]
        self.assertGreater(len(goods), 10)
        self.assertEqual([], [each for each in goods if 0 < each[1] < each[2]])

    def test_no_trade_makes_gems_of_gold(self):
        self.assertNotIn(kit.Kind.Diamond, [row.rewardType for row in table("ActivityExchangeTemplateVO").rows])

    def test_artifacts_are_sold_whole(self):
        signs = {row.itemObtainID for row in table("ArtifactTemplateVO").rows}  # of which nobody can make anything
        goods = table("PvPshopTemplateVO").rows
        self.assertEqual([], [row.ID for row in goods if row.itemType == kit.Kind.NormalItem and row.itemID in signs])
        self.assertTrue([row for row in goods if row.itemType == kit.Kind.Artifact])


if __name__ == "__main__":
    unittest.main()
