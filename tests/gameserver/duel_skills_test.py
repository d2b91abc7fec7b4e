"""What heroes' skills, sets of soul stones and statues do in duels, and what the texts of all skills say."""
import pathlib
import re
import unittest
from unittest import mock

import fixtures  # noqa: F401 (finds the server's modules)
import duel_skills
import duel_statues
import fights
from duel_record import *
from game_tables import table
from rules import heroes

TEXTS = pathlib.Path(__file__).resolve().parents[2] / "content/texts"
LANGUAGES = "English", "ChineseSimplified", "Arabic"
BJARNI, GERWIN = 10025, 10095  # a fighter and a guardian of five stars
OPENING_ROUND = 1
SHIELD, EXTRA_MANA, MANA = 23, 24, 10000  # a kind of buffs, one of effects, and its unit


def texts(language):
    lines = (line.split(" = ", 1) for path in (TEXTS / language).glob("*.txt") for line in path.read_text("utf-8").splitlines())
    return {line[0]: line[1] for line in lines if len(line) == 2}


def numbers(text):
    return sorted(map(int, re.findall(r"\d+", text)))


def of_rows(skill):
    """The numbers in which a skill's rows differ from a plain blow."""
    found = [duel_skills.chance(skill.triggerId1) // 100] if skill.triggerId1 else []
    for at in duel_skills.STAGES:
        effect = table("SkillEffectTemplateVO").get(skill[f"effectId{at}"], {})
        buff = table("SkillBuffTemplateVO").get(skill[f"buffId{at}"], {})
        found += [effect.get("percentValue", 0) // 100, effect.get("amount", 0), abs(buff.get("percentValue", 0)) // 100,
                  buff.get("startTime", 0), duel_skills.chance(skill[f"triggerId{at}"]) // 100 if at > 1 and skill[f"triggerId{at}"] else 0]
    return sorted(filter(None, found))


def of_campaign_rows(skill):
    """The numbers in the rows of a skill that is cast beside the road, as players read them."""
    trigger = table("SkillTriggerTemplateVO").get(skill.triggerId1, {})
    found = {skill.cooldown / 1000, trigger.get("parameter", 0) / 100}
    buffs = [skill[f"buffId{at}"] for at in duel_skills.STAGES]
    for at in duel_skills.STAGES:
        effect = table("SkillEffectTemplateVO").get(skill[f"effectId{at}"], {})
        found |= {effect.get("percentValue", 0) / 100, effect.get("duration", 0) / 1000,
                  effect.get("numberValue3", 0) / (MANA if effect.get("type") == EXTRA_MANA else 1)}
        found.add(table("SkillTargetTemplateVO").get(skill[f"targetId{at}"], {}).get("targetNum", 0))
    for buff in filter(None, map(table("SkillBuffTemplateVO").get, buffs)):
        buffs.append(int(buff.auraBuff or 0))
        found |= {abs(buff.percentValue) / 100, buff.numberValue / 100, buff.interval / 1000, buff.amount}
        if buff.type == SHIELD:
            found = found - {buff.amount} | {buff.amount - 1}  # its start uses up one
    return found


def hero(id, **values):
    return heroes.computed({"key": id, "heroId": id, "lv": 60}) | values


def casting(skill):
    """A hero who knows only this skill."""
    return hero(BJARNI, heroSkillList=[{"key": CAMPAIGN_SKILLS + 1, "skillId": skill, "lv": 1}])


def duel(left, right):
    """Two heroes who have met, and have not struck yet."""
    fight = fights.Fight([left], [right], 1, ((), ()), (0, 0), ({}, {}))
    met = fights.Duel(fight, fight.first(0), fight.first(1))
    met.open()
    met.number = OPENING_ROUND
    return met


class DuelSkillsTest(unittest.TestCase):
    def test_texts_tell_the_numbers_of_the_rows(self):
        skills = [row for row in table("SkillTemplateVO").rows if row.statue or row.skillId in self.of_heroes()]
        self.assertGreater(len(skills), 50)
        for language in LANGUAGES:
            known = texts(language)
            for row in skills:
                self.assertEqual(numbers(known[row.descId]), of_rows(row), f"{language} {row.descId}")
            for row in table("SecStoneTypeTemplateVO").rows[:fights.MOON]:
                given = row.value if row.pro == 24 else row.value // 100
                self.assertEqual(numbers(known[row.twoDescribe]), [given], f"{language} {row.twoDescribe}")
                kept = fights.SET_GIFTS.get(row.ID, 0) // 100
                self.assertEqual(numbers(known[row.fourDescribe]), [kept] if kept else [], f"{language} {row.fourDescribe}")

    def test_texts_of_the_campaign_tell_numbers_of_the_rows(self):
        skills = [row for row in table("SkillTemplateVO").rows if re.match("skill_[19]", row.descId)]
        self.assertGreater(len(skills), 150)
        for language in LANGUAGES:
            known = texts(language)
            for row in skills:
                told = set(map(float, re.findall(r"\d+(?:\.\d+)?", known[row.descId])))
                self.assertLessEqual(told, of_campaign_rows(row), f"{language} {row.descId}")

    def of_heroes(self):
        """All levels of the duel skills that heroes have."""
        found, waiting = set(), {row[name] for row in table("HeroSkillTemplateVO").rows for name in ("skillPVP1", "skillPVP2")} - {0}
        while waiting:
            found |= waiting
            waiting = {table("SkillTemplateVO")[id].nextLevelSkillId for id in waiting} - found - {0}
        return found

    def test_each_hero_has_a_great_and_a_small_skill(self):
        for row in table("HeroTemplateVO").rows:
            if row.baseheroID:
                grown = heroes.computed({"key": 1, "heroId": row.heroID, "lv": 60})
                self.assertEqual(set(duel_skills.known(grown)), {GREAT_SKILL, SMALL_SKILL}, row.nameType)

    def test_skills_do_what_their_rows_say(self):
        """Each with what it leaves behind, once it is cast by a hero with half of his health."""
        def burns(met, caster, target):
            before = target.hp
            duel_skills.end_round(met)
            return target.hp < before

        def loses_a_turn(met, caster, target):
            met.act(target)
            return target.hp and not any(met.rounds[-1][name] for name in ("enemyDamagehp", "skillId") if name in met.rounds[-1])

        def fails_once(met, caster, target):
            return [duel_skills.use(met, target, table("SkillTemplateVO")[200111]) or met.rounds[-1]["attackType"] & FAIL
                    for _ in range(2)] == [FAIL, 0]

        kinds = {
            200121: lambda met, caster, target: caster.hp > caster.most // 2, 200131: burns, 200141: loses_a_turn, 200151: burns,
            200161: lambda met, caster, target: caster.shield == caster.most // 5,
            200171: lambda met, caster, target: caster.hp == caster.most // 2 + caster.most * 35 // 100 and caster.values["taken"] == -2000,
            200181: lambda met, caster, target: met.rounds[-1]["attackType"] & CRIT, 200221: burns,
            200231: lambda met, caster, target: target.values["attack"] == target.own["attack"] - target.own["attack"] // 5,
            200241: loses_a_turn, 200251: lambda met, caster, target: caster.values["taken"] < 0,
            200261: lambda met, caster, target: caster.values["dodge"] == caster.own["dodge"] + 2000,
            200271: lambda met, caster, target: caster.hp == caster.most // 2 + caster.most // 10,
            200281: lambda met, caster, target: caster.values["attack"] > caster.own["attack"], 200291: fails_once}
        for id, does in kinds.items():
            with self.subTest(id):
                met = duel(casting(id), hero(GERWIN, hp=10**6))
                caster, target = met.fighters
                caster.hp, caster.values = caster.most // 2, caster.own
                self.assertFalse(id == 200181 and does(met, caster, target))
                with mock.patch.object(met.random, "random", return_value=0.3):  # a chance of 40% comes, one of 15% doesn't
                    duel_skills.use(met, caster, table("SkillTemplateVO")[id])
                    self.assertTrue(does(met, caster, target))

    def test_buffs_last_as_many_rounds_as_they_say(self):
        met = duel(casting(200281), hero(GERWIN, hp=10**6))
        caster, seen = met.fighters[0], []
        before = caster.values["attack"]
        duel_skills.use(met, caster, table("SkillTemplateVO")[200281])
        for _ in range(10):
            seen.append(caster.values["attack"] > before)
            duel_skills.end_round(met)
        self.assertEqual(seen, [True] * 8 + [False] * 2)

    def test_marks_and_bites_pile_up_until_the_next_duel(self):
        for id, value, steps in ((200211, lambda hero: hero.values["taken"], [800, 1600, 2400, 2400]),
                                 (200121, lambda hero: 10**4 - hero.most * 10**4 // hero.whole, [800, 1600, 2400, 2400])):
            met, seen = duel(casting(id), hero(GERWIN, hp=10**6)), []
            caster, target = met.fighters
            for _ in steps:
                duel_skills.use(met, caster, table("SkillTemplateVO")[id])
                met.end_blow()
                seen.append(value(target))
            self.assertEqual(steps, seen, id)
            self.assertGreaterEqual(target.most, target.hp)
            met.open()
            self.assertEqual((0, target.whole), (value(target), target.most))

    def test_nobody_falls_in_his_last_stand(self):
        met = duel(casting(200111), hero(GERWIN, hp=10**6))
        caster = met.fighters[0]
        duel_skills.use(met, caster, table("SkillTemplateVO")[200111])
        caster.lose(10**9)
        self.assertEqual((False, 1), (met.end_blow(), caster.hp))
        self.assertEqual([(TRIGGER, 5202)], [(each["type"], each["buffId"]) for each in met.rounds[-1]["buffList"][-1:]])
        for _ in range(2):
            duel_skills.end_round(met)
        caster.lose(10**9)
        self.assertTrue(met.end_blow())

    def test_healers_end_their_own_wounds(self):
        for id in 200171, 200271:
            met = duel(casting(id), hero(GERWIN, hp=10**6))
            caster = met.fighters[0]
            for buff in 5211, 5215, 5224:
                duel_skills.leave(met, caster, buff)
            duel_skills.use(met, caster, table("SkillTemplateVO")[id])
            self.assertEqual([5211, 5215], [each["buffId"] for each in met.rounds[-1]["buffList"] if each["type"] == DISPEL])
            self.assertNotIn(duel_skills.WOUND, caster.kinds)
            self.assertIn(5224, caster.buffs)

    def test_a_pet_shields_the_first_hero_of_its_side(self):
        team = [hero(BJARNI), hero(GERWIN)]
        fight = fights.Fight(team, team, 1, ((), ()), (1, 0), ({}, {}))
        fights.Duel(fight, *(fight.first(side) for side in (0, 1))).open()
        shielded = [[round(fighter.shield / fighter.most, 2) for fighter in fighters] for fighters in fight.teams]
        self.assertEqual([[0.2, 0], [0, 0]], shielded)
        second = fight.teams[0][1]
        fights.Duel(fight, second, fight.first(1)).open()
        self.assertEqual(0, second.shield)

    def test_sets_and_statues_win_duels(self):
        """Each alone, in the same duels of one team against itself."""
        ids = [row.heroID for row in table("HeroTemplateVO").rows if row.baseheroID and row.star == 50000][::4]
        team = [hero(id, crit=2500, suckBlood=600) for id in ids[:6]]

        def wins(own=team, statues=()):
            return sum(fights.fight(own, team[::-1], seed, (statues, ()))["iswin"] for seed in range(450))

        even = wins()
        for stones in range(fights.EMBER, fights.MOON + 1):
            self.assertGreater(wins([each | {"stoneSets": [stones]} for each in team]), even, f"set {stones}")
        for statue in range(duel_statues.WARDEN, duel_statues.DAWNBRINGER + 1):
            self.assertGreater(wins(statues=[{"statueId": statue, "statueLv": 8}]), even, f"statue {statue}")


if __name__ == "__main__":
    unittest.main()
