"""The war between clubs."""
import unittest

from fixtures import Days
import clock
from rules import club_war


class ClubWarTest(Days):
    def setUp(self):
        super().setUp()
        self.start("member")  # whose club fights its first round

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

    def test_each_war_begins_against_another_club_and_tells_how_a_round_ended(self):
        met, told = set(), 0
        for _ in range(8):
            self.enemies()
            met.add(self.state()["rounds"][0]["pairs"][0][1])
            self.pass_time(sum(club_war.war.lengths))
        self.assertGreater(len(met), 2)
        letters = {each["title"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]}
        self.assertIn("club_war_mailLost", letters)


if __name__ == "__main__":
    unittest.main()
