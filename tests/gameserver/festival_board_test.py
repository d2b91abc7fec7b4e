"""The festival's board game."""
import unittest

from fixtures import Days
from game_tables import table
import kit
from rules import festival_board, role


class FestivalBoardTest(Days):
    THROW, BUY = 1, 3

    def test_bought_dice_that_are_left_are_paid_back_at_the_end(self):
        price = table("ChessConsTemplateVO")[1].dicepRice
        for bought, thrown, back in (5, 0, 5), (5, 40, 0), (0, 0, 0):
            with self.subTest(bought=bought, thrown=thrown):
                self.start("reveller")
                spent = dict(self.player.state.get("spent", {}))
                if bought:
                    self.assertTrue(self.granted("CG_ChessPlay_Operate", type=self.BUY, value=bought))
                self.assertEqual(spent, self.player.state.get("spent", {}), "which would count for contests of spending")
                before = role.gems_spent(kit.Turn(self.player, None))
                for _ in range(thrown):
                    self.ask("CG_ChessPlay_Operate", type=self.THROW, value=1)
                self.assertEqual((bought - back) * price, role.gems_spent(kit.Turn(self.player, None)) - before)
                for _ in range(2):
                    self.pass_time(6 * kit.DAY)
                    self.ask("CG_Sys_GetTime")
                gems = [each["rewardCount"] for mail in self.player.answers["GC_Get_Email_List"]["getEmailList"]
                        if mail["title"] == "function_festival_board" and mail["content"] == "Event_MailLeftText" for each in mail["rewardDataList"]]
                self.assertEqual([back * price] if back else [], gems)

    def test_destiny_changes_levels_only_where_there_are_some(self):
        cells = [row.id for row in table("ChessLatticeTemplateVO").rows]
        for level, change, spared in (1, festival_board.RISE, festival_board.FALL), (3, festival_board.FALL, festival_board.RISE):
            state = {"levels": {str(id): level for id in cells}}
            drawn = {festival_board.draw(state) for _ in range(200)}
            self.assertEqual((True, False), (change in drawn, spared in drawn), level)


if __name__ == "__main__":
    unittest.main()
