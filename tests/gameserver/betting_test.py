"""The slot machine."""
import random
import unittest
from unittest import mock

from fixtures import Days
from game_tables import table
from rules import betting


class BettingTest(Days):
    def test_a_bet_is_won_or_lost(self):
        self.start("reveller")

        def gems():
            return dict(self.ask("CG_Loading_Role"))["GC_Loading_Role"]["roleResBean"]["diamond"]

        self.player.answers["GC_Loading_Role"]["roleInfoBean"]["vipLv"] = 15  # with a bet for each row
        lost = most = 0
        for play, change in enumerate((-30, 25, -20, -20, 90, -60), 1):
            before, bet = gems(), table("mammonTemplateVO")[play].useUp
            with mock.patch("random.randint", return_value=bet + change):
                self.ask("CG_Mammon_Betting")
            self.assertEqual(before + change, gems())
            lost -= change
            most = max(most, lost)
            self.assertEqual(most, self.player.state["spent"]["gems"])  # events reward what the day has cost
        self.assertEqual(45, most)

    def test_no_play_pays_back_more_than_it_takes_on_average(self):
        PLAYS = 5_000
        for row in table("mammonTemplateVO").rows:
            chance = random.Random(row.ID)
            with self.subTest(row.ID):
                self.assertLess(sum(betting.win(chance, row) for _ in range(PLAYS)), PLAYS * row.useUp)

    def test_a_higher_vip_level_has_more_plays_at_once(self):
        self.start("reveller")
        left = dict(self.ask("CG_Loading_Role"))["GC_Get_MammonInfo"]["surpluscount"]
        best = max(table("ChargeTemplateVO").rows, key=lambda product: product.getVIPExp)
        for _ in range(2):
            told = dict(self.ask("CG_Charge_Direct", chargeId=best.ID))["GC_Get_MammonInfo"]["surpluscount"]
        self.assertGreater(told, left)

    def test_the_gem_mirror_follows_and_the_lucky_bet_comes_again(self):
        self.start("reveller")
        for told, bet, won in (("GC_Get_MammonInfo", "CG_Mammon_Betting", "GC_Mammon_Betting"),
                               ("GC_Get_DiamondClonInfo", "CG_DiamondClon_Betting", "GC_DiamondClon_Betting")) * 2:
            login = dict(self.ask("CG_Loading_Role"))
            self.assertEqual([told], [name for name in login if name in ("GC_Get_MammonInfo", "GC_Get_DiamondClonInfo")])
            answers = dict(self.ask(bet))
            self.assertEqual(answers[won]["diamond"], answers[told]["totaldiamond"])
            self.pass_time(6 * 24 * 3_600_000)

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
