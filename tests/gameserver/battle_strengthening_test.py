"""Whatever strengthens heroes for a time or a mode wins fights, or does more damage."""
import os
import unittest

from fixtures import ShippedPlayer
import fights
import kit
from game import Login
from game_tables import table
from rules import all_star_world, climbing_tower, club_boss, club_dungeon, competition, formation, heroes, infinite_tower, world_boss
from rules.people import Monsters, outfits, replays

LONG = "TEST_LONG" in os.environ
FIGHTS = 4000 if LONG else 300
WHOLE_HEALTH = 10**9, 10**9  # of a boss, more than anybody takes


class StrengtheningTest(ShippedPlayer):
    def setUp(self):
        self.start("veteran")
        self.ask("CG_Loading_Role")  # gives the heroes their values
        self.turn = kit.Turn(self.player, Login(self.game.centre, self.player.uid, self.player))
        self.team = outfits.duellists(self.turn, formation.team(self.turn))
        self.even = self.won(formation.team(self.turn))

    def won(self, team, bonuses=None):
        """How many of 100 fights the strengthened team wins against the player's own."""
        teams = outfits.duellists(self.turn, team), self.team
        return 100 * sum(fights.fight(*teams, seed, bonuses=(dict(bonuses or {}), {}))["iswin"] for seed in range(FIGHTS)) / FIGHTS

    def more_wins(self, *strengthened):
        return self.won(*strengthened) - self.even

    def hurt(self, fight):
        return sum(fight()[1] for _ in range(FIGHTS)) / FIGHTS

    def more_damage(self, without, strengthened):
        """In per cent."""
        return 100 * (self.hurt(strengthened) / self.hurt(without) - 1)

    def against_the_siege(self, bought):
        world_boss.current(self.turn)
        boss = table("worldBossTemplateVO")[1]
        giant = heroes.computed({"key": 1, "heroId": boss.HeroId, "lv": boss.bossLv})

        def fight():
            world_boss.siege(self.turn)["buffs"] = [bought if id // 100 == bought // 100 else id for id in (100, 200, 300, 400)]
            boss = Monsters(self.turn, 0, team=[giant])
            return replays.against_giant(self.turn, self.team, boss, WHOLE_HEALTH, bonuses=(world_boss.bonuses(self.turn), {}))
        return fight

    def in_the_dungeon(self, cheers):
        boss = table("ClubBattleTemplateVO").rows[0].PVPBossID
        return lambda: club_boss.fight_giant(self.turn, club_dungeon.cheered({"inspired": cheers}, self.team), boss, WHOLE_HEALTH, 0, 1)

    def strengthenings(self):
        """The best of each kind: its name, and how much more damage or how many more wins of 100 it brings. The small ones are
        measured with many fights only."""
        for kind in world_boss.BLADES, world_boss.ARMOUR, world_boss.EYES, world_boss.DRUM:
            best = max(row.id for row in table("worldBossBuyBuffTemplateVO").where(typeID=kind))
            yield f"the siege's {best}", self.more_damage(self.against_the_siege(kind * 100), self.against_the_siege(best))
        cheers = max(row.id for row in table("ClubInspirePVPTemplateVO").rows)
        yield "cheers in the dungeon", self.more_damage(self.in_the_dungeon(0), self.in_the_dungeon(cheers))
        for blessings in (105, 200), (100, 205):
            self.turn.state("world_all_star")["blessings"] = blessings
            yield f"blessings {blessings}", self.more_wins(all_star_world.team(self.turn))
        own = competition.own_key(self.turn)
        boon = max(table("CompetitionBuffTemplateVO").where(libraryId=1), key=lambda row: row.buffId)
        yield "a boon of the tournament", self.more_wins(competition.fighters(self.turn, own, {str(own): boon.ID}))
        if not LONG:
            return
        for row in table("EndlessTowerBuffTemplateVO").rows:
            climbing_tower.tower(self.turn)["buff"] = row.ID
            yield f"a throw in the Guards' Tower, {row.ID}", self.more_wins(climbing_tower.lucky(self.turn, formation.team(self.turn)))
        for row in table("AttributeBonusTemplateVO").rows:
            if not any(row.attributeType == other.attributeType and row.attribute < other.attribute for other in table("AttributeBonusTemplateVO").rows):
                infinite_tower.tower(self.turn)["gained"] = [row.ID]
                yield f"a bonus of the Endless Tower, {row.ID}", self.more_wins(formation.team(self.turn), infinite_tower.bonuses(self.turn))

    def test_each_is_felt(self):
        idle = {name: round(gain, 1) for name, gain in self.strengthenings() if gain < (2 if LONG else 8)}
        self.assertEqual({}, idle)


if __name__ == "__main__":
    unittest.main()
