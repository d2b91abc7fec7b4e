"""Ornaments: how far strengthening leads, and the raids for their pieces."""
from fixtures import Days, kit, mock, unittest
from clock import until_day
from rules import ornaments_raids
from rules.ornaments_raids import FIRST_ROBOT, FIVE_FIGHTS, MOST_RAIDS, TRUCES
from rules.people import opponents, who


class OrnamentsTest(Days):
    CHARM, SPARE_CHARM, PEARLS = 8305, 8309, [8306, 8307]

    def strengthen(self, role_level, *materials):
        """Returns whether it was granted, and the level that the charm has then."""
        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["lv"] = role_level
        granted = self.granted("CG_Streng_Ornaments", ornamentsKey=self.CHARM, materialList=list(materials))
        ornaments = self.player.answers["GC_Get_OrnamentsInfo_List"]["updateOrnamentsList"]
        return granted, next(each["lv"] for each in ornaments if each["key"] == self.CHARM)

    def test_an_ornament_waits_for_the_roles_level_with_what_it_was_fed(self):
        self.start("veteran")
        self.assertEqual((True, 2), self.strengthen(26, *self.PEARLS))
        self.assertEqual((False, 2), self.strengthen(26, self.SPARE_CHARM))
        self.assertEqual((True, 7), self.strengthen(36, self.SPARE_CHARM))

    def test_a_renewed_ornament_gives_back_what_its_levels_have_cost(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")
        before = self.gold()
        self.strengthen(36, *self.PEARLS)
        charm = next(each for each in self.player.answers["GC_Get_OrnamentsInfo_List"]["updateOrnamentsList"] if each["key"] == self.CHARM)
        self.assertLess(self.gold(), before)
        self.ask("CG_Smelter_Recover", smelter=3, smelterList=[{"key": self.CHARM}])
        self.assertEqual(before - charm["exp"], self.gold(), "what it has towards the next level stays with it")

    def test_a_melted_ornament_passes_on_all_that_it_has_learnt(self):
        NECKLACE = 8304  # which has learnt nothing
        self.start("veteran")
        self.assertEqual((True, 1), self.strengthen(36, self.SPARE_CHARM))  # with 25 points towards the next level
        self.assertTrue(self.granted("CG_Streng_Ornaments", ornamentsKey=NECKLACE, materialList=[self.CHARM]))
        ornaments = self.player.answers["GC_Get_OrnamentsInfo_List"]["updateOrnamentsList"]
        learnt = next((each["lv"], each["exp"]) for each in ornaments if each["key"] == NECKLACE)
        self.assertEqual((1, 25), learnt)  # 75 points for the level: both charms' 100 are there

    def loose_pieces(self):
        return sum(stack["count"] for stack in self.player.answers["GC_Get_OrnamentsChipInfo_List"]["updateOrnamentsChipList"])

    def test_neighbours_raid_whoever_has_no_truce(self):
        truce = max(TRUCES, key=TRUCES.get)
        for has_truce in False, True:
            self.start("veteran")
            self.ask("CG_Sys_GetTime")
            self.pass_time(until_day(kit.this_day() + 1))
            losses = []
            for _ in range(20):
                before = self.loose_pieces()
                if has_truce:
                    kit.Turn(self.player, None).give(kit.Kind.NormalItem, truce, 24 // TRUCES[truce])
                    bag = self.player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"]
                    key = next(each["key"] for each in bag if each["itemId"] == truce)
                    self.assertTrue(self.granted("CG_UseItem_BagInfo", itemKey=key, count=24 // TRUCES[truce]))
                self.pass_time(kit.DAY)
                self.ask("CG_Sys_GetTime")
                losses.append(before - self.loose_pieces())
            self.assertEqual({0} if has_truce else {0, 1}, set(losses))
            self.assertEqual(sum(losses), self.letters("function_ornament_raids"))
            turn = kit.Turn(self.player, None)
            able = {who(turn, key).name for key in opponents.who_match(turn, opponents.within_reach(turn, at_home=True), 50)}
            for letter in self.player.answers["GC_Get_Email_List"]["getEmailList"]:
                if letter["content"] == "Ornament_PieceTaken":
                    raider, ornament = letter["contentParamList"]
                    self.assertIn(raider, able, "whoever takes something could win")
                    self.assertIn(ornament[1:], [row.nameID for row in kit.table("OrnamentsTemplateVO").rows if row.stack])
        before = self.loose_pieces()
        self.pass_time(100 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertLessEqual(before - self.loose_pieces(), MOST_RAIDS, "however long he was away")

    def test_a_card_with_the_wanted_piece_ends_the_raids_for_it(self):
        PIECE = 1440201
        for card, fights in (1426, 1), (1401, 5):
            self.start("veteran")
            row = kit.table("CardTemplateVO")[card]
            with mock.patch.object(ornaments_raids, "draw_card", return_value=row), mock.patch.object(ornaments_raids, "luck", return_value=False):
                answers = dict(self.ask("CG_Grab_OrnamentsChip", rolekey=FIRST_ROBOT, ornamentsChipCode=PIECE, type=FIVE_FIGHTS))
            self.assertEqual(fights, len(answers["GC_Grab_Result"]["rewardsList"]))


if __name__ == "__main__":
    unittest.main()
