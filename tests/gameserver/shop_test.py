"""The shops' goods."""
import unittest

from fixtures import Days
import kit
from game_tables import table
from rules import shop
from worth import worth


class ShopTest(Days):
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

    def test_offers_of_other_modes_are_no_dearer_than_the_market(self):
        MARKET, GEMS = 3, 2
        market = {good.itemID: good.price / good.theNumber for good in table("PvPshopTemplateVO").where(shopType=MARKET, sellType=GEMS)}
        for offer in table("TreasureTemplateVO").rows:
            self.assertEqual(market[offer.itmeID] * offer.itmeNum, offer.price, offer.ID)
            self.assertLess(offer.agioPrice, offer.price)
        loot = [good for good in table("TumblingShopTemplateVO").where(buyModel=GEMS) if good.itmeID in market]
        self.assertGreater(len(loot), 8)
        self.assertEqual([], [good.ID for good in loot if good.price > market[good.itmeID] * good.theNumber])

    def test_what_a_newcomer_has_no_use_for_waits_for_his_level(self):
        TEA, TEA_LEVEL = 6, 26
        self.start("newcomer")
        self.ask("CG_Loading_Role")
        self.player.answers["GC_Loading_Role"]["roleResBean"].update(diamond=1000)
        for level, sold in (TEA_LEVEL - 1, False), (TEA_LEVEL, True):
            self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = level
            self.assertEqual(sold, self.granted("CG_Buy_Mall", shopId=TEA, count=1), level)

    def test_events_and_chests_are_worth_their_gems(self):
        """What they take, and what a chest is said to be worth."""
        thing = lambda each: (each["rewardKind"], each.get("rewardId", 0), each["rewardCount"])
        offers = [(id, price["rewardCount"], map(thing, entry["itemRewardList"]))
                  for id, activity in self.player.state["activities"].items()
                  for entry in activity.get("detail", {}).get("exchangeActivityItemList", [])
                  for price in entry["afterConsumeList"] if price["rewardKind"] == kit.Kind.Diamond]
        offers += [(row.ID, max(row.price, row.originalPrice), [(row.itemType, row.itemID, row.theNumber)])
                   for row in table("PvPshopTemplateVO").where(shopType=shop.GIFT_SHOP)]
        offers += [(row.saleID, row.chargeAward, row.rewards) for row in table("SaleList").rows]
        self.assertGreater(len(offers), 16)
        self.assertEqual([], [id for id, price, things in offers if sum(worth(*each) for each in things) < price])

    def test_artifacts_are_sold_whole(self):
        signs = {row.itemObtainID for row in table("ArtifactTemplateVO").rows}  # of which nobody can make anything
        goods = table("PvPshopTemplateVO").rows
        self.assertEqual([], [row.ID for row in goods if row.itemType == kit.Kind.NormalItem and row.itemID in signs])
        self.assertTrue([row for row in goods if row.itemType == kit.Kind.Artifact])


if __name__ == "__main__":
    unittest.main()
