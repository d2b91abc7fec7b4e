"""The battle hymn."""
import unittest

from fixtures import Days
import kit
from rules.battle_hymn import FIGHT, REPORTS, WON


class BattleHymnTest(Days):
    def records(self, verse):
        told = dict(self.ask("CG_Request_Elegy", stateId=REPORTS, passId=verse))["GC_Elegy_Report"]
        return told["fastVideo"], told["lowFightVideo"]

    def watched(self, video):
        return dict(self.ask("CG_PVP_Battle_Report", pvpBattleId=video["videoId"], pvpType=WON))["GC_PVP_Battle"]

    def test_the_player_takes_the_record_that_he_has_bettered(self):
        self.ask("CG_Loading_Role")
        verse = self.player.state["battle_hymn"]["verse"]
        own, before = self.player.answers["GC_Loading_Role"]["roleInfoBean"]["roleKey"], self.records(verse)
        self.pass_time(kit.DAY)
        self.assertEqual(before, self.records(verse))
        for video in before:
            self.assertEqual((1, video["fight"]), (self.watched(video)["iswin"], sum(hero["fightCap"] for hero in self.watched(video)["myHeroList"])))

        kept = self.player.state["battle_hymn"]["records"][str(verse)]
        kept["blows"]["blows"], kept["power"]["power"] = 1, 10 ** 9
        team = self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"][:5]
        fought = dict(self.ask("CG_Request_Elegy", stateId=FIGHT, passId=verse, heroKeys=[hero["key"] for hero in team]))["GC_PVP_Battle"]
        fast, weak = self.records(verse)
        self.assertEqual((1, before[0]["roleId"], own), (fought["iswin"], fast["roleId"], weak["roleId"]))
        self.assertEqual(fought["battleInfoList"], self.watched(weak)["battleInfoList"])


if __name__ == "__main__":
    unittest.main()
