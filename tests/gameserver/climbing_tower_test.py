"""The climbing tower."""
import unittest

from fixtures import Days
from kit import table
from rules import climbing_tower


class ClimbingTowerTest(Days):
    def test_the_sign_of_a_layer_shows_one_of_its_guards(self):
        for layer in table("EndlessTowerTemplateVO").rows:
            faces = [table("HeroTemplateVO")[hero["heroId"]].piture for hero in climbing_tower.guards(layer.ID)]
            self.assertIn(layer.modelShow, faces, f"layer {layer.ID}")


if __name__ == "__main__":
    unittest.main()
