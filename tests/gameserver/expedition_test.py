"""The expedition."""
import unittest

from fixtures import Days
from rules.expedition import BEATEN, BOX

class ExpeditionTest(Days):
    def test_the_expedition_has_no_last_layer(self):
        self.ask("CG_Elisitcopy_Info")
        state = self.player.state["expedition"]
        for layer in range(2, 12):
            for card in state["cards"]:
                card["isKill"] = BEATEN
            self.ask("CG_Elisitcopy_nextIn")
            self.assertEqual(layer, state["layer"])
        boxes = [card["boxId"] for card in state["cards"] if card["status"] == BOX]
        self.assertTrue(self.granted("CG_Elisitcopy_open", boxIndexList=boxes[:1]))
        state["fragments"] = 100
        self.assertTrue(self.granted("CG_Elisitcopy_openBox"))


if __name__ == "__main__":
    unittest.main()
