"""The world boss."""
import unittest

from fixtures import Days
import kit
from game import Login
from rules import world_boss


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


if __name__ == "__main__":
    unittest.main()
