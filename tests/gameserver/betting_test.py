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
        bets = sum(table("mammonTemplateVO")[play].useUp for play in (1, 2))
        self.assertEqual(bets, self.player.state["spent"]["gems"])  # events reward what is spent

    def test_a_higher_vip_level_has_more_plays_at_once(self):
        self.start("reveller")
        left = dict(self.ask("CG_Loading_Role"))["GC_Get_MammonInfo"]["surpluscount"]
        best = max(table("ChargeTemplateVO").rows, key=lambda product: product.getVIPExp)
        for _ in range(2):
            told = dict(self.ask("CG_Charge_Direct", chargeId=best.ID))["GC_Get_MammonInfo"]["surpluscount"]
        self.assertGreater(told, left)

    def test_a_winner_keeps_his_time(self):
        self.start("reveller")

        def winners():
            return dict(self.ask("CG_Mammon_Broad"))["GC_Mammon_Broad"]["mammonList"]

        before = winners()
        self.pass_time(15 * 60_000)
        after = winners()
        self.assertIn(after[0], before)
        self.assertGreater(after[-1]["time"], before[-1]["time"])


if __name__ == "__main__":
    unittest.main()
