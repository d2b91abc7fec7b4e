"""The thief hunt."""
import unittest

from fixtures import Days
from game_tables import table


class ThiefHuntTest(Days):
    def test_loot_for_money_is_listed_as_sold_at_once(self):
        LOOT, PRODUCT = 407, 4631
        self.start("reveller")
        self.ask("CG_Loading_Role")
        self.ask("CG_Tumbling_Choose_Team_ILR")
        hunt = self.player.state["thief_hunt"]
        hunt["dealt"][str(hunt["team"])] = 10 ** 7  # damage enough for all loot
        product = next(row.ID for row in table("ChargeTemplateVO").rows if row.statusID == PRODUCT)
        sold = dict(self.ask("CG_Charge_Direct", chargeId=product))["GC_Tumbling_Shop_Show_ILR"]["tumblingShopList"]
        self.assertIn({"shopId": LOOT, "buyCount": 1}, sold)


if __name__ == "__main__":
    unittest.main()
