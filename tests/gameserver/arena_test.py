"""The season arena."""
import unittest

from fixtures import Days
import kit


class ArenaTest(Days):
    def test_each_day_of_an_arena_season_is_rewarded(self):
        self.ask("CG_Show_Arenanew")
        self.player.state["arena"]["fought"] = True
        for days in range(1, 10):
            self.pass_time(kit.DAY)
            self.ask("CG_Show_Arenanew")
            self.assertEqual((min(days, 7), int(days >= 7)),
                             (self.letters("ArenaNew_Mail_Daily"), self.letters("ArenaNew_Mail_Season")), days)


if __name__ == "__main__":
    unittest.main()
