"""Paper chess."""
import unittest

from fixtures import Days
import kit
from game_tables import FOLDER, table
from rules import ruri_chess


def texts():
    lines = [line for path in (FOLDER.parent / "texts/English").glob("*.txt") for line in path.read_text(encoding="utf-8").splitlines()]
    return dict(line.split(" = ", 1) for line in lines if " = " in line)


class PaperChessTest(Days):
    def test_each_card_adds_to_the_chest_what_its_text_says(self):
        named, things = texts(), set()
        cards = [(row.buffDes, {"hero": [], "fightRes": [row.buffID]}) for row in table("CBNBuffTemplateVO").rows]
        for about, bag in [*cards, ("chess_hero_card", {"hero": [10014], "fightRes": []})]:
            kind, id, count = ruri_chess.chest(bag)[-1]
            self.assertEqual(kit.Kind.NormalItem, kind)
            self.assertIn(f"{named[table('ItemTemplateVO')[id].nameID]} ×{count}", named[about])
            things.add(id)
        self.assertEqual(len(cards) + 1, len(things))

    def test_a_chest_that_is_left_closed_comes_by_mail(self):
        ruri_chess.board(kit.Turn(self.player, None))["state"] = ruri_chess.WON
        self.pass_time(kit.DAY)
        for _ in range(2):  # once
            self.ask("CG_Sys_GetTime")
            self.assertEqual(1, self.letters("function_paper_chess"))


if __name__ == "__main__":
    unittest.main()
