"""The club's bosses and what they leave."""
import unittest
from unittest import mock

from fixtures import ShippedPlayer
import clock
from duel_record import RIGHT
from kit import DAY, now
from rules import club, club_boss


class ClubBossTest(ShippedPlayer):
    def setUp(self):
        self.enterContext(mock.patch.object(clock, "ahead", 0))
        self.start("leader")
        self.heroes = [hero["key"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][:5]]
        self.ask("CG_Get_Club_BossInfo")

    def beat(self, floor):
        """Which the others have almost done."""
        self.player.state["club_boss"].update(floor=floor - 1, wakes=now() - 9 * DAY, lost=1_000_000)
        self.player.state.pop("club_boss_today", None)
        self.ask("CG_ClubBoss_battle", key=floor, heroKeys=self.heroes)
        self.assertEqual(floor, self.player.state["club_boss"]["floor"])

    def bags(self):
        told = dict(self.ask("CG_ClubBoss_Lv_Reward_List"))["GC_ClubBoss_Lv_Reward_List"]
        return told["fist"], {each["lv"]: each["num"] for each in told["boxInfos"]}

    def test_who_has_helped_to_beat_a_boss_has_its_bag_once(self):
        self.beat(15)
        self.beat(16)  # which has none
        waiting, counts = self.bags()
        self.assertEqual(([15], [5, 10, 15]), (waiting, list(counts)))
        self.assertFalse(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=10, isfirst=1))
        self.assertFalse(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=15, isfirst=2))
        self.assertTrue(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=15, isfirst=1))
        self.assertEqual(([], counts[15] + 1), (self.bags()[0], self.bags()[1][15]))
        self.beat(15)  # in another club
        self.assertFalse(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=15, isfirst=1))
        purses = self.player_bags()[club_boss.PURSE]
        self.assertTrue(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=15, isfirst=2))
        self.assertEqual((1, 1), (self.player_bags()[club_boss.PURSE] - purses, self.player_bags()[club_boss.HOARD]))
        self.beat(20)
        self.assertTrue(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=0, isfirst=0))
        self.assertFalse(self.granted("CG_Get_ClubBoss_Lv_Reward", lv=0, isfirst=0))
        self.assertEqual(2, self.player_bags()[club_boss.HOARD])

    def player_bags(self):
        bag = self.player.answers["GC_Show_ItemBagInfo_List"]["showItemBagList"]
        return {each["itemId"]: each["count"] for each in bag if each["itemId"] in (club_boss.PURSE, club_boss.HOARD)}

    def test_a_leader_hands_out_a_piece_a_week_whoever_looks(self):
        ends = []
        for days in 1, 35:
            clock.ahead = 0
            self.start("member")
            self.ask("CG_Get_Club_BossInfo")
            state = self.player.state["club_boss"]
            lies = lambda: sum(each["count"] for each in state["warehouse"]) - state["floor"]
            before = lies()
            for _ in range(0, 35, days):
                clock.ahead += 24 * days
                self.ask("CG_Get_Club_BossInfo")
            letters = [each["rewardDataList"] for each in self.player.answers["GC_Get_Email_List"]["getEmailList"] if each["title"] == "ClubBoss_MailGiven"]
            given = [each["parameterList"][1:] for each in self.player.state["club"]["log"] if each["modelId"] == club.GIVEN]
            self.assertEqual((5, 5), (len(given), before - lies()))
            self.assertIn(len(letters), (1, 2))
            ends.append((letters, given))
        self.assertEqual(*ends)

    def test_a_boss_needs_the_club(self):
        hurt = lambda: {each["rolekey"]: each["hurt"] for each in dict(self.ask("CG_Get_Club_BossRanking"))["GC_Get_Club_BossRanking"]["roleList"]}
        boss = lambda: next(each for each in dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]["clubBossBeanList"] if each["hp"])
        before, others = boss(), sum(hurt().values())
        self.assertAlmostEqual(before["maxHp"], before["hp"] + others, delta=before["maxHp"] // 1000)
        self.ask("CG_ClubBoss_battle", key=before["barrierId"], heroKeys=self.heroes)
        done = sum(hurt().values()) - others
        self.assertIn(done, range(before["maxHp"] // 100, before["maxHp"] // 10), "a day's fights take a tenth")

    def test_a_boss_that_the_player_leaves_standing_falls_in_the_end(self):
        state = self.player.state["club_boss"]
        first, letters = state["floor"], self.player.answers["GC_Get_Email_List"]["getEmailList"]
        for days, hurt, fallen, told in (9, 500, 0, 0), (2, 0, 1, 1), (30, 0, 4, 1):  # who hasn't hurt it gets nothing
            state["damage"]["own"] = state["damage"].get("own", 0) + hurt
            clock.ahead += 24 * days
            self.ask("CG_Get_Club_BossInfo")
            self.assertEqual((first + fallen, [[str(first + 1)]] * told), (
                state["floor"], [each["contentParamList"] for each in letters if each["content"] == "ClubBoss_MailFallen"]), days)

    def test_the_boss_uses_the_skills_that_he_shows(self):
        shown = dict(self.ask("CG_Get_Club_BossInfo"))["GC_Get_Club_BossInfo"]
        self.player.state["club_boss"]["wakes"] = now() - DAY
        fought = dict(self.ask("CG_ClubBoss_battle", key=shown["nowBarrierId"], heroKeys=self.heroes))["GC_PVP_Battle"]
        used = {blow.get("skillId", 0) for duel in fought["battleInfoList"] for blow in duel["roundInfoList"] if blow["attackType"] & RIGHT}
        self.assertEqual(set(shown["skillList"]), used - {0})

    def test_whatever_was_earned_follows_whoever_leaves_the_club(self):
        self.start("member")
        self.assertEqual([5], self.bags()[0])
        self.assertTrue(self.granted("CG_Quit_Club"))
        letters = [(each["title"], each["content"]) for each in self.player.answers["GC_Get_Email_List"]["getEmailList"]]
        self.assertEqual(2, letters.count(("club_function_boss", "Club_MailLeft")), "the week's reward and the bags")
        self.assertEqual(1, letters.count(("Club_PostRewards", "Club_MailLeft")))


if __name__ == "__main__":
    unittest.main()
