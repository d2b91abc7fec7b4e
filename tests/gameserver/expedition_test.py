"""The expedition."""
import unittest

from fixtures import Days
import kit
from kit import Kind
from rules.expedition import BEATEN, BOX, CHANGES, CHEST_DOT, CLOSED, DOT, LORD, OMEN, PAST, PICNIC, WAYS_DOWN

class ExpeditionTest(Days):
    def test_the_expedition_has_no_last_layer_but_a_day_has_four_ways_down(self):
        self.ask("CG_Elisitcopy_Info")
        for day in range(3):
            for way in range(1, WAYS_DOWN + 1):
                for card in self.player.state["expedition"]["cards"]:
                    card.update(isKill=BEATEN, isOpen=1)
                self.assertTrue(self.is_lit())
                self.assertTrue(self.granted("CG_Elisitcopy_nextIn"))
                self.assertEqual(1 + day * WAYS_DOWN + way, self.player.state["expedition"]["layer"])
            for card in self.player.state["expedition"]["cards"]:
                card.update(isKill=BEATEN, isOpen=1)
            self.assertEqual([("GC_Elisitcopy_nextIn", CLOSED)], [(name, values["feedback"]) for name, values in self.ask("CG_Elisitcopy_nextIn")])
            self.assertFalse(self.is_lit(), "nothing is left but provisions")
            self.pass_time(kit.DAY)
        state = self.player.state["expedition"]
        box = next(card for card in state["cards"] if card["status"] == BOX)
        box["isOpen"] = 0
        self.assertTrue(self.granted("CG_Elisitcopy_open", boxIndexList=[box["boxId"]]))
        self.player.state["expedition"]["fragments"] = 100
        self.assertTrue(self.granted("CG_Elisitcopy_openBox"))

    def is_lit(self):
        dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
        return next(each["isLight"] for each in dots if each["type"] == DOT)

    def test_a_key_lights_the_door_until_the_chest_is_open(self):
        self.ask("CG_Elisitcopy_Info")
        self.player.state["expedition"]["fragments"] = 3
        for lit in 1, 0:
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            self.assertIn({"type": CHEST_DOT, "param1": 0, "isLight": lit}, dots)
            self.ask("CG_Elisitcopy_openBox")

    def test_the_piece_that_completes_a_key_shows_it(self):
        self.ask("CG_Elisitcopy_Info")
        state = self.player.state["expedition"]
        box = next(card for card in state["cards"] if card["status"] == BOX)
        state["fragments"] = 2
        while state["fragments"] == 2:
            box["isOpen"] = 0
            state["provisions"] = 1
            opened = dict(self.ask("CG_Elisitcopy_open", boxIndexList=[box["boxId"]]))["GC_Elisitcopy_open"]
            self.assertEqual(state["fragments"] // 3 * 3, opened["count"])

    def test_once_the_lord_is_beaten_picnics_still_feed_and_nobody_steals(self):
        self.ask("CG_Elisitcopy_Info")
        state = self.player.state["expedition"]
        lord = next(card for card in state["cards"] if card["status"] == LORD)
        lord["isOpen"] = 1
        next(card for card in state["cards"] if card["status"] == OMEN)["isOpen"] = 1
        before = state["provisions"]
        won = dict(self.ask("CG_Lamp_War_Report", ep=10, warReportInfo={"waveId": lord["monsterId"]}))["GC_War_End"]
        shown = next(each for each in won["RewardsList"][0]["rewardDataList"] if each["rewardKind"] == Kind.EliteStrength)
        self.assertEqual(before + shown["rewardCount"], state["provisions"])
        before = state["provisions"]
        hidden = [card["boxId"] for card in state["cards"] if not card["isOpen"]]
        self.assertTrue(self.granted("CG_Elisitcopy_open", boxIndexList=hidden))
        picnics = sum(card["status"] == PICNIC for card in state["cards"])
        self.assertEqual(before + picnics * CHANGES[PICNIC], state["provisions"])
        self.assertEqual({PAST}, {card["isKill"] for card in state["cards"] if card["status"] == OMEN})


if __name__ == "__main__":
    unittest.main()
