"""Ornaments: how far strengthening leads."""
from fixtures import ShippedPlayer, unittest


class OrnamentsTest(ShippedPlayer):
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


if __name__ == "__main__":
    unittest.main()
