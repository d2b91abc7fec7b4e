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


if __name__ == "__main__":
    unittest.main()
