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

    def test_the_last_layer_is_won_too(self):
        last = table("EndlessTowerTemplateVO").rows[-1].ID
        self.player.state["climbing_tower"] = {"layer": last}
        self.ask("CG_Loading_Role")
        heroes = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]
        strongest = sorted(heroes, key=lambda hero: -hero["fightPower"])[:6]
        self.assertTrue(self.granted("CG_Tower_Fight", towerId=last, heroKeys=[hero["key"] for hero in strongest]))
        self.assertEqual(last + 1, dict(self.ask("CG_Tower_Info"))["GC_Tower_Info"]["towerId"])


if __name__ == "__main__":
    unittest.main()
