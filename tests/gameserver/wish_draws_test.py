"""The horoscope: what the player draws for."""
from fixtures import Days, kit, unittest

HERO, ARTIFACT = 1, 2


class WishDrawsTest(Days):
    def board(self):
        shown = dict(self.ask("CG_Show_VowDetail"))["GC_Show_VowDetail"]["vowIndexInfoList"]
        return {place["index"]: place["reward"]["rewardId"] for place in shown}

    def test_what_the_player_has_chosen_stays_while_the_other_prizes_change(self):
        for chosen in 1, 2:
            for place in HERO, ARTIFACT:
                self.assertTrue(self.granted("CG_Vow_Switch_AwardData", index=place, awardIndex=chosen))
            board, others = self.board(), set()
            for _ in range(5):
                self.pass_time(kit.DAY)
                now = self.board()
                self.assertEqual([board[HERO], board[ARTIFACT]], [now[HERO], now[ARTIFACT]])
                others.add(tuple(now.values()))
            self.assertGreater(len(others), 1)


if __name__ == "__main__":
    unittest.main()
