"""The ladder."""
import unittest
from unittest import mock

from fixtures import Days
import kit
from rules import ladder


class LadderTest(Days):
    def setUp(self):
        self.from_noon_on()  # it rests on Monday mornings
        super().setUp()

    def test_the_ladder_offers_others_as_long_as_there_are_some(self):
        offered, beaten = dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]["rivalInfo"], set()
        for _ in range(9):
            self.assertEqual(sorted(each["fightPower"] for each in offered), [each["fightPower"] for each in offered])
            self.assertFalse(beaten & {each["roleKey"] for each in offered})
            if dict(self.ask("CG_Ladder_Challenge", uid=offered[0]["roleKey"], serverID=1))["GC_Ladder_Challenge"]["result"]:
                beaten.add(offered[0]["roleKey"])
            offered = dict(self.ask("CG_Refresh_Rival"))["GC_Refresh_Rival"]["rivalInfo"]

    def test_a_stronger_rival_brings_more_of_all_that_stands_beside_him(self):
        brought = []
        with mock.patch.object(ladder.replays, "challenge", return_value={"won": True}), mock.patch.object(ladder.replays, "outcome", return_value=()):
            for rival in dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]["rivalInfo"]:
                before, points = self.belongings(), self.player.state["ladder"]["points"]
                self.ask("CG_Ladder_Challenge", uid=rival["roleKey"], serverID=1)
                brought.append([self.belongings()[name] - before[name] for name in ("ladderscore", "medalTotal", "gold")])
                self.assertEqual([each["rewardCount"] for each in rival["rewardList"]], brought[-1])
                self.assertEqual(brought[-1][0], self.player.state["ladder"]["points"] - points)
        for weaker, stronger in zip(brought, brought[1:]):
            self.assertTrue(all(2 * less <= more for less, more in zip(weaker, stronger)), brought)

    def test_a_lost_match_leaves_the_player_in_his_dan(self):
        lost = mock.patch.object(ladder.replays, "challenge", return_value={"won": False})
        with lost, mock.patch.object(ladder.replays, "outcome", return_value=()):
            for before, after in (870, 850), (855, 850), (10, 0):
                rival = dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]["rivalInfo"][0]
                self.player.state["ladder"]["points"] = before
                self.ask("CG_Ladder_Challenge", uid=rival["roleKey"], serverID=1)
                self.assertEqual(after, self.player.state["ladder"]["points"])

    def test_medals_bring_something_each_day(self):
        for _ in range(3):  # two of which lie in one week
            self.ask("CG_Show_Ladder_Match_Info")
            self.player.state["ladder_today"]["medals"] = 1
            self.assertEqual([1], dict(self.ask("CG_Ladder_Match_Get_Reward", id=[1]))["GC_Ladder_Match_Get_Reward"].get("id"))
            self.assertNotIn("id", dict(self.ask("CG_Ladder_Match_Get_Reward", id=[1]))["GC_Ladder_Match_Get_Reward"])
            self.pass_time(kit.DAY)

    def test_the_ladder_pays_what_it_shows(self):
        self.go_to_monday(12 * kit.HOUR)
        self.ask("CG_Show_Ladder_Match_Info")
        self.player.state["ladder_today"]["medals"] = 1
        self.player.state["ladder"]["fought"] = 1
        self.pass_time(kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual((1, 0), (self.letters("Ladder_MailDay"), self.letters("Ladder_MailWeek")))
        self.pass_time(7 * kit.DAY)
        self.ask("CG_Sys_GetTime")
        self.assertEqual((1, 1), (self.letters("Ladder_MailDay"), self.letters("Ladder_MailWeek")))

    def test_a_look_at_a_rival_shows_the_team_that_fights(self):
        rival = dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]["rivalInfo"][0]
        seen = dict(self.ask("CG_Show_Ladder_HeroInfo", uid=rival["roleKey"]))["GC_Show_Ladder_HeroInfo"]["info"]
        self.assertEqual((rival["name"], rival["fightPower"]), (seen["name"], sum(hero["fightPower"] for hero in seen["heroList"])))
        self.assertTrue(all(hero["baseHp"] and hero["baseAttack"] for hero in seen["heroList"]))

    def test_the_best_show_their_heroes_in_costume_and_with_their_bonds(self):
        ranked = dict(self.ask("CG_Show_Ladder_Match_Rank"))["GC_Show_Ladder_Match_Rank"]["ladderMatchRankList"]
        heroes = [hero for each in ranked
                  for hero in dict(self.ask("CG_Show_Ladder_HeroInfo", uid=each["rolekey"]))["GC_Show_Ladder_HeroInfo"]["info"]["heroList"]]
        for field in "skinList", "finishFateIds":
            self.assertTrue(any(hero.get(field) for hero in heroes), field)

    def test_the_same_players_wear_the_medals_before_and_after_the_first_look(self):
        self.go_to_monday(13 * kit.HOUR)
        for weeks in 0, 1, 3:
            self.pass_time(weeks * 7 * kit.DAY)
            before = self.login("GC_LastWeek_Rank_Data")["uid"]
            if weeks == 1:
                self.assertEqual(ranked[:3], before)
            ranked = [each["rolekey"] for each in dict(self.ask("CG_Show_Ladder_Match_Rank"))["GC_Show_Ladder_Match_Rank"]["ladderMatchRankList"]]
            self.assertEqual((3, before), (len(set(before)), self.login("GC_LastWeek_Rank_Data")["uid"]))

    def test_one_bows_to_those_on_the_ladder_and_once(self):
        first = dict(self.ask("CG_Show_Ladder_Match_Rank"))["GC_Show_Ladder_Match_Rank"]["ladderMatchRankList"][0]["rolekey"]
        self.assertEqual([True, False, False], [self.granted("CG_Kneel", uid=uid) for uid in (first, first, 0)])

    def test_others_gain_points_until_the_week_is_over(self):
        self.go_to_monday(12 * kit.HOUR)
        self.ask("CG_Show_Ladder_Match_Info")
        state, points = self.player.state["ladder"], []
        for days in 0, 2, 4.5, 3:  # the week ends after seven and a half
            self.pass_time(days * kit.DAY)
            points.append([*ladder.scores(state).values()])
        for before, now, first, last in zip(points, points[1:], (800, 1800, 0), (27, 60, 0)):
            self.assertAlmostEqual(first, now[0] - before[0], delta=1)
            self.assertAlmostEqual(last, now[-1] - before[-1], delta=1)

    def test_the_fights_end_when_the_clock_says_so(self):
        for hours, left, granted in (-1, 1, True), (1, 0, False), (11, 157, False), (13, 155, True):
            self.go_to_monday(hours * kit.HOUR)
            shown = dict(self.ask("CG_Show_Ladder_Match_Info"))["GC_Show_Ladder_Match_Info"]
            self.assertAlmostEqual(left, shown["surplusTime"] / kit.HOUR, 2, hours)
            self.assertEqual(granted, self.granted("CG_Ladder_Challenge", uid=shown["rivalInfo"][0]["roleKey"], serverID=1), hours)

    def test_no_dot_leads_to_the_ladder_while_it_rests(self):
        LADDER = 24
        for hours, climbed, lit in (9, 900, 0), (13, 0, 0), (13, 900, 1), (33, 900, 1):  # it rests until Monday noon
            self.go_to_monday(hours * kit.HOUR)
            self.ask("CG_Show_Ladder_Match_Info")
            self.player.state["ladder"]["points"] = ladder.first_points({}) + climbed
            dots = dict(self.ask("CG_Red_Point"))["GC_Red_Point"]["redPointsList"]
            self.assertEqual([lit], [dot["isLight"] for dot in dots if dot["type"] == LADDER], hours)


if __name__ == "__main__":
    unittest.main()
