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


if __name__ == "__main__":
    unittest.main()
