"""The world boss."""
import unittest

from fixtures import Days
import kit
from game import Login
from rules import role, world_boss


class WorldBossTest(Days):
    def standing(self):
        return dict(self.ask("CG_WorldBoss_Operate", opearteType=1))["GC_WorldBoss_Update"]

    def test_what_the_others_take_fells_a_boss_too(self):
        self.ask("CG_Loading_Role")
        boss, state = self.standing()["WorldBosssInfo"], self.player.state["world_boss"]
        state["lost"] = boss["bossHp"] - boss["maxHp"] // 50  # less than the others take in ten minutes
        self.assertGreater(self.standing()["WorldBosssInfo"]["bossHp"], 0)
        self.pass_time(10 * kit.MINUTE)
        turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        told = self.standing()
        following = world_boss.table("worldBossTemplateVO")[boss["bpssId"]].nextBossId
        self.assertEqual((following, world_boss.ASLEEP if told["worldBossRefreshTime"] else world_boss.AWAKE),
                         (told["WorldBosssInfo"]["bpssId"], told["type"]))
        self.assertEqual(told["WorldBosssInfo"]["maxHp"], world_boss.health(turn, world_boss.current(turn), 0)[0])

    def test_the_damage_of_all_adds_up_to_what_the_bosses_have_lost(self):
        keys = [hero["key"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][:6]]
        felled, before = 0, self.standing()["WorldBosssInfo"]
        for _ in range(8):
            self.ask("CG_WorldBoss_Fight", heroKeys=keys)
            self.pass_time(10 * kit.MINUTE)
            told = self.standing()
            boss = told["WorldBosssInfo"]
            felled += before["maxHp"] if boss["bpssId"] != before["bpssId"] else 0
            self.assertEqual(felled + boss["maxHp"] - boss["bossHp"], sum(each["hurt"] for each in told["WorldBosssRankInfoList"]))
            before = boss

    def test_a_blessing_that_no_fight_has_used_is_paid_back(self):
        blades, eyes = 100, 300  # for gold and for gems
        for bought, then_bought, spent, back in (
                ([], [blades, eyes, eyes + 1], 0, [(kit.Kind.Silver, 8000), (kit.Kind.Diamond, 60)]),
                ([blades, eyes], [eyes + 1], 20, [(kit.Kind.Diamond, 40)]),
                ([blades, eyes, eyes + 1], [], 60, None)):
            self.start("veteran")
            keys = [hero["key"] for hero in self.login("GC_HeroDetailedList_Show")["showHeroDetailedList"][:6]]
            before = role.gems_spent(kit.Turn(self.player, None))
            for blessing in bought:
                self.assertTrue(self.granted("CG_WorldBoss_Buy_Buff", buyBuffId=blessing))
            if bought:
                self.assertTrue(self.granted("CG_WorldBoss_Fight", heroKeys=keys))
            for blessing in then_bought:
                self.assertTrue(self.granted("CG_WorldBoss_Buy_Buff", buyBuffId=blessing))
            self.pass_time(180 * kit.MINUTE)
            for _ in range(2):
                self.stay()
                letters = [[(each["rewardKind"], each["rewardCount"]) for each in mail["rewardDataList"]]
                           for mail in self.player.answers["GC_Get_Email_List"]["getEmailList"]
                           if mail["content"] == "SideModes_MailUnused"]
                self.assertEqual([back] if back else [], letters)
            self.assertEqual(spent, role.gems_spent(kit.Turn(self.player, None)) - before)


if __name__ == "__main__":
    unittest.main()
