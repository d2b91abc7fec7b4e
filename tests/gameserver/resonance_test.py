"""The resonance crystal: the levels that it lends, and those that stay the heroes' own."""
from fixtures import Days, unittest

PUT_IN = 1


class CrystalTest(Days):
    GUEST, RISING = 5038, 5041  # of the first level

    def setUp(self):
        super().setUp()
        self.login("GC_Show_Crystal_Info")
        self.ask("CG_Crystal_Hero_Operate", operateType=PUT_IN, crystalPos=1, heroKey=self.GUEST, autoDownEquipStatus=0)

    def heroes(self):
        return self.player.answers["GC_HeroDetailedList_Show"]["showHeroDetailedList"]

    def level(self):
        return next(hero["lv"] for hero in self.heroes() if hero["key"] == self.GUEST)

    def test_a_lent_level_is_not_paid_back(self):
        self.assertGreater(self.level(), 1)
        self.assertTrue(self.granted("CG_Hero_Recruit", recruitId=2, systemType=2, isFree=1, isDiamond=0, showStatus=0))
        answers = dict(self.ask("CG_Hero_Up_Star", heroUpStarBeanList=[
            {"id": 1010231, "material1Keys": [self.RISING], "material2Keys": [self.GUEST], "material3Keys": [], "material4Keys": []}]))
        self.assertIn("GC_Hero_Up_Star", answers)
        self.assertFalse("GC_Sys_Reward" in answers)

    def test_the_crystal_knows_who_has_come_and_gone(self):
        def best():
            return dict(self.ask("CG_Show_Crystal_Info"))["GC_Show_Crystal_Info"]["heroKeys"]

        gone, *others = best()
        self.heroes().remove(next(hero for hero in self.heroes() if hero["key"] == gone))
        self.assertEqual(others, best()[:-1])
        self.assertEqual(len(others) + 1, len(best()))

    def test_a_crystal_that_lacks_its_heroes_lends_nothing(self):
        others = [hero for hero in self.heroes() if hero["key"] != self.GUEST]
        for hero in others[4:]:
            self.heroes().remove(hero)
        self.login("GC_Show_Crystal_Info")
        self.assertEqual(self.level(), 1)

    def test_an_artifact_is_lent_the_whole_level_of_the_crystal(self):
        weak = 8104
        artifacts = {each["artifactKey"]: each for each in self.player.answers["GC_Show_Artifact_List"]["showArtifactList"]}
        for artifact in artifacts.values():
            for grown, level in zip(artifact["StrengPropList"], (4, 4, 4, 4, 4, 3) if artifact["artifactKey"] != weak else (4, 1, 1, 1, 1, 1)):
                grown["propLevel"] = level
        self.login("GC_Show_Artifact_Info")
        self.assertTrue(self.granted("CG_Artifact_Hero_Operate", operateType=PUT_IN, crystalPos=1, heroKey=weak, autoDownEquipStatus=0))
        self.assertEqual([3, 4, 4, 4, 4, 4], sorted(each["propLevel"] for each in artifacts[weak]["StrengPropList"]))

    def test_what_an_artifact_is_lent_reaches_its_wearer_at_once(self):
        wearer, worn, kind = 5002, 8102, "CG_Artifact_Hero_Operate"
        artifacts = self.player.answers["GC_Show_Artifact_List"]["showArtifactList"]
        for artifact in artifacts:
            for grown in artifact["StrengPropList"] if artifact["artifactKey"] != worn else ():
                grown["propLevel"] = 40
        self.login("GC_Show_Artifact_Info")
        told = [values for name, values in self.ask(kind, operateType=PUT_IN, crystalPos=1, heroKey=worn, autoDownEquipStatus=0)
                if name == "GC_HeroDetailedList_Show"]
        self.assertEqual([wearer], [hero["key"] for values in told for hero in values["showHeroDetailedList"]])


if __name__ == "__main__":
    unittest.main()
