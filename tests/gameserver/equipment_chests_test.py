"""Crest gear, from the chests in which players find it to the heroes who wear it."""
import unittest

from fixtures import ShippedPlayer, kit
from game_tables import table
from kit import Kind
from rules import equipment_chests, heroes_gear, heroes_wardrobe

PAGES, BARONS = 2111, 2114  # chests
EMBER = 105


class CrestChestTest(ShippedPlayer):
    def turn(self):
        return kit.Turn(self.player, None)

    def open(self, chest, count):
        self.turn().give(Kind.NormalItem, chest, count)
        stack = next(each for each in self.player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"] if each["itemId"] == chest)
        return dict(self.ask("CG_UseItem_BagInfo", itemKey=stack["key"], count=count))["GC_Sys_Reward"]["rewardList"]

    def pieces(self):
        return heroes_wardrobe.Pieces(self.turn())

    def test_each_chest_thinks_of_a_place_that_is_still_empty(self):
        for sample in "newcomer", "keeper", "veteran":
            with self.subTest(sample):
                self.start(sample)
                self.ask("CG_Loading_Role")
                if sample == "newcomer":
                    self.ask("CG_Hero_Recruit", recruitId=2, isFree=1, isDiamond=0, showStatus=0)
                line_up = equipment_chests.company(self.turn())
                before = len(self.pieces().all())
                places = sum(not grade for grade, _ in equipment_chests.places(self.turn(), 1))
                self.assertEqual(places, len(self.open(PAGES, places)))
                self.assertEqual(before + places, len(self.pieces().all()))
                for hero in line_up:
                    self.ask("CG_QuickDress_Equip", heroKey=hero["key"])
                self.assertEqual({4}, {len(self.pieces().worn(hero)) for hero in line_up})

    def test_a_fine_piece_is_of_its_heros_camp_and_can_be_renewed(self):
        self.start("keeper")
        self.ask("CG_Loading_Role")
        shown, = self.open(BARONS, 1)
        piece = self.pieces().all()[-1]
        self.assertEqual((piece["equipId"], piece["equipCamp"]), (shown["rewardId"], shown["rewardKind"] - Kind.EquipmentType1))
        forms = map(heroes_gear.form_of, equipment_chests.company(self.turn()))
        self.assertIn((self.pieces().row(piece).career, piece["equipCamp"]), {(form.heroType, form.campType) for form in forms})
        self.turn().give(Kind.NormalItem, EMBER, 1)
        self.assertTrue(self.granted("CG_Recast_Equip", equipKey=piece["equipKey"]))

    def test_every_chest_can_be_got(self):
        sold = {row.itemID for row in table("PvPshopTemplateVO").rows if row.itemType == Kind.NormalItem}
        gifts = {int(each.split(",")[1]) for row in table("BattleChapterTemplateVO").rows for _, gift in row.starGifts for each in gift.split("|")}
        self.assertEqual(set(), equipment_chests.CHESTS.keys() - sold - gifts)
        self.assertEqual({row.grade for row in table("EquipmentTemplateVO").rows}, set(equipment_chests.CHESTS.values()))


if __name__ == "__main__":
    unittest.main()
