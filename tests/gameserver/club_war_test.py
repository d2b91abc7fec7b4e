"""The war between clubs."""
import unittest
from unittest import mock

from fixtures import Days
import clock
from game import Login
from kit import Kind, Turn
from rules import club, club_war
from rules.people import who
from rules.role import role


class ClubWarTest(Days):
    def setUp(self):
        super().setUp()
        self.start("member")  # whose club fights its first round

    def turn(self):
        return Turn(self.player, Login(self.game.centre, self.player.uid, self.player))

    def enemies(self):
        shown = dict(self.ask("CG_Show_Club_Fight_Info"))["GC_Show_Club_Fight_Info"]["groupClubInfo"]
        return dict(self.ask("CG_Club_Fight_Member_Info", clubId=shown[1]["clubId"]))["GC_Club_Fight_Member_Info"]["ClubMemberInfo"]

    def state(self):
        return self.player.state["club_war"]

    def test_beaten_heroes_stay_out_of_the_next_attack_which_wins_what_is_left(self):
        target = min(self.enemies(), key=lambda each: each["Battle"])
        self.state()["rounds"][0]["due"] = []
        self.state()["attacks"] = [{"id": 1, "round": 1, "club": 0, "left": 1, "right": target["Uid"], "won": True, "star": 2, "kills": 0, "time": 0}]
        shown = dict(self.ask("CG_Club_Fight_City_Info", uid=target["Uid"]))["GC_Club_Fight_City_Info"]["heroInfo"]
        standing = [hero["heroId"] for hero in shown if not hero["status"]]
        fought = dict(self.ask("CG_Club_Fight_battle", uuid=target["Uid"]))["GC_PVP_Battle"]
        self.assertEqual(standing, [hero["heroId"] for hero in fought["enemyHeroList"]])
        self.assertEqual((True, 1), (bool(fought["iswin"]), self.state()["attacks"][-1]["star"]))

    def test_another_club_has_no_more_attacks_for_whoever_comes_during_a_battle(self):
        shown = lambda: dict(self.ask("CG_Show_Club_Fight_Info"))["GC_Show_Club_Fight_Info"]
        used = [shown()["battleNum"]]
        self.assertTrue(self.granted("CG_Quit_Club"))
        clubs = dict(self.ask("CG_Get_Club_List"))["GC_Club_List_Info"]["clubList"]
        self.ask("CG_Join_Club", id=next(each["id"] for each in clubs if each["clubName"] == "The Night Bakers"))
        used.append(shown()["battleNum"])
        self.assertFalse(self.granted("CG_Club_Fight_battle", uuid=self.enemies()[0]["Uid"]))
        while self.state()["joined"] > shown()["round"] or shown()["roundStatus"] != club_war.FIGHTING:
            self.pass_time(clock.HOUR / 2)
        used.append(shown()["battleNum"])
        self.assertEqual([0, 3, 0], used)

    def test_nobody_attacks_before_the_login_has_prepared_the_heroes(self):
        self.ask("CG_Sys_GetTime")
        self.assertNotIn("club_war", self.player.state)
        self.stay()
        self.assertTrue(self.state()["attacks"])

    def test_members_attack_in_their_time_whom_they_can_match(self):
        self.enemies()
        before = len(self.state()["attacks"])
        self.pass_time(clock.HOUR)
        self.enemies()
        came = self.state()["attacks"][before:]
        self.assertTrue(came)
        self.assertEqual(came, sorted(came, key=lambda each: each["time"]))
        taken = {}
        for each in self.state()["attacks"]:
            taken[each["right"]] = taken.get(each["right"], 0) + each["star"]
        self.assertLessEqual(max(taken.values()), club_war.STARS)

    def test_all_clubs_fight_and_their_stars_say_who_wins(self):
        self.enemies()
        self.pass_time(4 * clock.HOUR)
        self.enemies()
        clubs, seen = self.state()["rounds"][0], self.player.state["friends"]["seen"]
        self.assertEqual(4, len(clubs["winners"]))
        for pair in clubs["pairs"]:
            match = dict(self.ask("CG_Club_Fight_Match_Info"))["GC_Club_Fight_Match_Info"]["matchInfos"][clubs["pairs"].index(pair)]
            stars = {match["clubId1"]: match["star1"], match["clubId2"]: match["star2"]}
            self.assertEqual(max(stars.values()), stars[match["winClubId"]])
            self.assertGreater(max(stars.values()), 0)
        for each in self.state()["attacks"]:
            self.assertLess(club.away(self.turn(), each["left"]), clock.DAY)
            self.assertGreaterEqual(seen[str(each["left"])], each["time"])

    def test_whose_club_leads_without_the_player_dares_to_attack_stronger_cities(self):
        def next_target(own_stars, own_key):
            self.start("member")
            self.enemies()
            state, (own, other) = self.state(), club_war.own_pair(self.state(), 1)
            state["attacks"] = [{"id": 1, "round": 1, "club": own, "left": own_key or 1, "right": 2, "won": True, "star": own_stars, "kills": 0, "time": 0},
                                {"id": 2, "round": 1, "club": other, "left": 3, "right": 4, "won": True, "star": 2, "kills": 0, "time": 0}]
            state["rounds"][0]["due"] = [[0, own, next(key for key in club_war.members(self.turn(), own) if key != role(self.turn())["roleKey"])]]
            self.enemies()
            return who(self.turn(), state["attacks"][2]["right"]).power

        player = role(self.turn())["roleKey"]
        self.assertGreater(next_target(3, None), next_target(0, None))
        self.assertEqual(next_target(3, player), next_target(0, None), "his stars are his club's gain")

    def test_a_won_round_brings_gems_to_whoever_took_part_in_it(self):
        for did, gems in ({}, 0), ({"used": {"1": 1}}, club_war.PRIZES[0]), ({"ready": 1}, club_war.PRIZES[0]):
            self.start("member")
            self.enemies()
            self.state().update(did)
            with mock.patch.object(club_war, "taken_by", lambda *args: 1):
                self.pass_time(5 * clock.HOUR)
                self.stay()
            letter = next(each for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "club_war_mailWon")
            self.assertEqual(gems, sum(each["rewardCount"] for each in letter["rewardDataList"] if each["rewardKind"] == Kind.Diamond), did)
            self.assertEqual("club_war_mailWonDrawText", letter["content"])

    def test_each_war_begins_against_another_club_and_tells_how_a_round_ended(self):
        met = set()
        for _ in range(8):
            self.enemies()
            met.add(self.state()["rounds"][0]["pairs"][0][1])
            self.pass_time(sum(club_war.war.lengths))
        self.assertGreater(len(met), 2)
        letters = {each["title"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]}
        self.assertIn("club_war_mailLost", letters)

    def test_nobody_hears_of_a_war_that_is_locked_for_his_club(self):
        for level, hears in (2, False), (3, True):
            self.start("member")
            club.own(self.turn())["lv"] = level
            self.stay()
            self.pass_time(3 * clock.DAY)
            self.stay()
            self.assertEqual(hears, self.letters("club_war_mailLost") > 0, level)

    def test_attacks_belong_to_their_battle_however_late_the_player_looks(self):
        self.enemies()
        begin, end = club_war.battle(self.state(), 1)
        self.pass_time(6 * clock.HOUR)  # into the next one
        self.enemies()
        fights = self.player.state["matches"]["fights"]
        times = [(each["time"], fights[str(each["id"])]["fought"]) for each in self.state()["attacks"] if each["round"] == 1]
        self.assertGreater(len({time for time, _ in times}), 9)
        self.assertTrue(all(begin <= time == fought < end for time, fought in times), (begin, end, times))

    def test_whoever_looks_once_a_day_hears_of_each_war(self):
        told = []
        for hours in 6, 24:
            self.start("member")
            for _ in range(72 // hours):
                self.stay()
                self.pass_time(hours * clock.HOUR)
            self.stay()
            told.append(self.letters("club_war_mailLost"))  # with which each war ends for the club, after the same or another round
        self.assertEqual(told[0], told[1])


if __name__ == "__main__":
    unittest.main()
