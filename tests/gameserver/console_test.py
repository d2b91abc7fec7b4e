"""The commands of the tester's console."""
import unittest

from fixtures import ShippedPlayer, changes, kit
from rules import functions


class ConsoleTest(ShippedPlayer):
    def setUp(self):
        self.start("keeper")
        self.game.log_in(self.player.uid, 1)
        self.player = self.game.logins[self.player.uid].player
        self.login("GC_Loading_Role")

    def command(self, line):
        return self.game.command(1001, line)

    def role(self):
        return self.login("GC_Loading_Role")["roleInfoBean"]

    def test_things_come_with_the_next_reply(self):
        for line, gained in (("!addGold 500", {"gold": 500}), ("addDiamond 20", {"diamond": 20}), ("!giveItem 1014 3", {1014: 3}),
                             ("!addHero 10023", {10023: 1}), ("!addHeroFragment 1002300 4", {1002300: 4}),
                             ("!addMaterialHero 31 2", {31: 2}),
                             ("!addEquip 1001 2 5", {1001: 2}), ("!addHeroExp 10023 7", {1001: 7})):
            with self.subTest(line):
                before = self.belongings()
                self.assertTrue(self.command(line))
                self.assertEqual(gained, changes(before, self.belongings()))
        self.assertTrue(self.game.logins[1001].pushed)

    def test_levels_are_reached_with_what_they_open(self):
        self.assertTrue(self.command("!addRoleLevel 40") and self.command("!changeVip 3") and self.command("!openAllWave 10205"))
        self.assertEqual((40, 3), (self.role()["lv"], self.role()["vipLv"]))
        self.assertGreaterEqual(self.login("GC_Loading_Role")["roleWarBean"]["maxTongguanWave"], 10205)
        hero = self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["heroId"]
        self.assertTrue(self.command(f"!addHeroLevel {hero} 12"))
        self.assertEqual(12, self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][0]["lv"])
        self.assertTrue(self.command("!changeVip 1"))
        self.assertEqual(1, self.role()["vipLv"])

    def test_what_a_day_allows_begins_anew(self):
        for line in "!resetClimb", "!resetMammon", "!reSetWarDaily", "!openAllFunction":
            with self.subTest(line):
                self.assertTrue(self.command(line))
        self.login("GC_Loading_Role")

    def test_opened_functions_are_open_to_the_rules_too_and_stay_so(self):
        platform, tower = 127, 192  # one that leads nowhere here, and one for higher levels

        def opened():
            return {each["openFunctionId"] for each in self.login("GC_Load_OpenFunction")["openFunctionList"]}

        self.assertNotIn(tower, opened())
        self.assertTrue(self.command("!openAllFunction"))
        self.assertIn(tower, opened())
        self.assertNotIn(platform, opened())
        self.assertTrue(functions.is_open(kit.Turn(self.player, None), tower))

    def test_mistakes_change_nothing(self):
        before = self.belongings()
        for line in "", "!addGold", "!addGold -5", "!addGold 1 2", "!giveItem 0 1", "!addHero 7", "!addHeroLevel 7 7", "!addHeroLevel 10015 5", "!obey 1", \
                "!changeVip 999", "!addRoleLevel 1", "!addDiamond 3000000000", "!giveItem 1014 3000000000", "!addGold " + "9" * 20:
            with self.subTest(line):
                self.assertFalse(self.command(line))
        self.assertFalse(self.game.command(1, "!addGold 5"), "nobody has signed in")
        self.assertEqual({}, changes(before, self.belongings()))


if __name__ == "__main__":
    unittest.main()
