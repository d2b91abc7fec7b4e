"""Stages that follow each other by the clock."""
import json
import unittest
from unittest import mock

from fixtures import SmallWorld
import clock
import kit


class StagesTest(SmallWorld):
    def test_stages_follow_the_clock_and_each_begins_once(self):
        self.write("players/ann/cup.json", json.dumps({"state": {"schedules": {"cup": {"start": "now-10m"}}}}))
        self.start(1002)
        turn, began, cup = kit.Turn(self.player, None), [], kit.Stages("cup", groups=30, final=10, rest=20)

        @cup.begins
        def groups(game, stage):
            began.append(stage.cycle)

        @cup.begins
        def final(game, stage):
            began.append("final")

        cases = (0, "groups", [1]), (19, "groups", []), (2, "final", ["final"]), (20, "rest", []), \
                (29, "groups", [2]), (15 + 60 * 24, "final", ["final", 26, "final"])
        with mock.patch.object(clock, "ahead", 0):
            for minutes, name, begins in cases:
                clock.ahead += minutes / 60
                stage = cup.now(turn)
                self.assertEqual((name, begins), (stage.name, began))
                self.assertTrue(stage.start <= kit.now() < stage.end)
                began.clear()


if __name__ == "__main__":
    unittest.main()
