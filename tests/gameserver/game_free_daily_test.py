"""What is free once a day is so on each day, whenever the player comes."""
from fixtures import Days, kit, unittest
from rules.pantheon import settings

GRAND, CELLAR = 2, 2  # a pool of heroes, and a place of the treasure hunt


class FreeDailyTest(Days):
    # Each line: the request with its fields, and what pays for it otherwise.
    LINES = {"recruiting": ("CG_Hero_Recruit", {"recruitId": GRAND, "isFree": 1, "isDiamond": 0, "showStatus": 0}, 202),
             "parts of statues": ("CG_Draw_Part", {"num": 1}, settings().statueSacrificeCons[1]),
             "the treasure hunt's cellar": ("CG_Lottery", {"id": CELLAR, "times": 1}, 212)}

    def test_it_is_free_once_on_each_day(self):
        self.from_noon_on()
        self.ask("CG_Loading_Role")
        self.pass_time(kit.DAY)
        kit.Turn(self.player, None).give_all([(kit.Kind.NormalItem, thing, 1000) for _, _, thing in self.LINES.values()])

        def is_free(request, fields, thing):
            before = self.belongings()
            return self.granted(request, **fields) and self.belongings()[thing] >= before[thing]

        for hours in 8, 20, 22, 20:  # each time earlier than the day before
            self.pass_time(hours * kit.HOUR)
            for name, line in self.LINES.items():
                with self.subTest(name, hours=hours):
                    self.assertEqual([True, False], [is_free(*line), is_free(*line)])


if __name__ == "__main__":
    unittest.main()
