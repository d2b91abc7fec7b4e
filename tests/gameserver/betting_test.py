"""The slot machine."""
import unittest
from unittest import mock

from fixtures import Days
from game_tables import table


class BettingTest(Days):
    def test_a_bet_is_won_or_lost(self):
        self.start("reveller")

        def gems():
            return dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleResBean"]["diamond"]

        for play, drawn in (1, 18), (2, 240):  # gems that the machine gives back: fewer than the bet, and more
            before = gems()
            with mock.patch("random.randint", return_value=drawn):
                self.ask("CG_Mammon_Betting")
            self.assertEqual(before - table("mammonTemplateVO")[play].useUp + drawn, gems())


if __name__ == "__main__":
    unittest.main()
