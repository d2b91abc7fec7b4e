"""What a new hero needs in the tables. Each missing row would show on some screen only."""
import unittest

import fixtures  # noqa: F401 (finds the server's modules)
from game_tables import Record, table

# For each of a hero's values the columns in which some row has to have it, unless it is 0.
NEEDED = {
    "baseheroID": ["heroCollectTemplateVO.heroID", "HeroRecommendTemplateVO.baseheroID", "SkillPveTipsTemplateVO.heroID"],
    "heroID": ["HeroSkillTemplateVO.heroID", "obtainTemplateVO.itmeID"],
    "nextStar": ["HeroTemplateVO.heroID", "formulaTemplateVO.heroID"],
    "fragmentID": ["HeroFragmentTemplateVO.heroID"], "bubbleGroupID": ["BubbleTemplateVO.BubbleGroupID"],
    "piture": ["HeadIconImageData.imageID", "PlayerHeadPortraitTemplateVO.imageID"], "original": ["TextureData.textureID"]}
SKILLS = "skill1", "skill2", "skill3", "skillPVP1", "skillPVP2"
IN_BATTLE = SKILLS[:3]  # each level of these has rows of its own


def held(column):
    name, field = column.split(".")
    return {row[field] for row in table(name).rows}


def levels(skill):
    """The skill and what it becomes."""
    while skill:
        yield skill
        skill = table("SkillTemplateVO").get(skill, {}).get("nextLevelSkillId")


def missing(heroes):
    for value, columns in NEEDED.items():
        wanted = {hero[value] for hero in heroes} - {0}
        for column in columns:
            yield from (f"{column} {id}" for id in sorted(wanted - held(column)))
    for hero in heroes:
        skills = table("HeroSkillTemplateVO").get(hero.heroID, {})
        yield from (f"HeroSkillTemplateVO {hero.heroID} has no {name}" for name in SKILLS if skills and not skills[name])
    for skill in sorted({table("HeroSkillTemplateVO")[hero.heroID][name] for hero in heroes if hero.heroID in table("HeroSkillTemplateVO")
                         for name in IN_BATTLE}):
        for name, ids in ("SkillTemplateVO", levels(skill)), ("SkillControlTemplateVO", levels(skill)), ("SkillUpTemplateVO", [skill]):
            yield from (f"{name} {id}" for id in ids if id not in table(name))


class HeroRowsTest(unittest.TestCase):
    def test_every_hero_has_all_rows(self):
        self.assertEqual([], list(missing([row for row in table("HeroTemplateVO").rows if row.baseheroID])))

    def test_a_new_heros_rows_are_named(self):
        newcomer = Record(table("HeroTemplateVO")[10015] | {"heroID": 10995, "baseheroID": 10995})
        self.assertEqual({"heroCollectTemplateVO.heroID 10995", "HeroRecommendTemplateVO.baseheroID 10995",
                          "SkillPveTipsTemplateVO.heroID 10995", "HeroSkillTemplateVO.heroID 10995",
                          "obtainTemplateVO.itmeID 10995"}, set(missing([newcomer])))


if __name__ == "__main__":
    unittest.main()
