"""The pet's honey, which keeps for a day."""
from fixtures import Days, Login, kit, unittest


class PetsTest(Days):
    HONEY = 108

    def test_spoilt_honey_is_refused_until_fresh_honey_comes(self):
        self.assertTrue(self.granted("CG_Pet_Up"))
        self.pass_time(kit.DAY)
        self.assertFalse(self.granted("CG_Pet_Up"))
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        turn.give(kit.Kind.NormalItem, self.HONEY, 1)
        self.assertTrue(self.granted("CG_Pet_Up"))


if __name__ == "__main__":
    unittest.main()
