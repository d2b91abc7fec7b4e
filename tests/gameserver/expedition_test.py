"""The expedition."""
import unittest

from fixtures import Days
from kit import Kind
from rules.expedition import BEATEN, BOX, CHANGES, CHEST_DOT, LORD, PICNIC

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

    def test_a_key_lights_the_door_until_the_chest_is_open(self):
        self.ask("CG_Elisitcopy_Info")
        self.player.state["expedition"]["fragments"] = 3
        for lit in 1, 0:
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            self.assertIn({"type": CHEST_DOT, "param1": 0, "isLight": lit}, dots)
            self.ask("CG_Elisitcopy_openBox")

    def test_once_the_lord_is_beaten_picnics_still_feed_and_nobody_steals(self):
        self.ask("CG_Elisitcopy_Info")
        state = self.player.state["expedition"]
        lord = next(card for card in state["cards"] if card["status"] == LORD)
        lord["isOpen"] = 1
        before = state["provisions"]
        won = dict(self.ask("CG_Lamp_War_Report", ep=10, warReportInfo={"waveId": lord["monsterId"]}))["GC_War_End"]
        shown = next(each for each in won["RewardsList"][0]["rewardDataList"] if each["rewardKind"] == Kind.EliteStrength)
        self.assertEqual(before + shown["rewardCount"], state["provisions"])
        before = state["provisions"]
        hidden = [card["boxId"] for card in state["cards"] if not card["isOpen"]]
        self.assertTrue(self.granted("CG_Elisitcopy_open", boxIndexList=hidden))
        picnics = sum(card["status"] == PICNIC for card in state["cards"])
        self.assertEqual(before + picnics * CHANGES[PICNIC], state["provisions"])


if __name__ == "__main__":
    unittest.main()
