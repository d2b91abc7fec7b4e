"""What the heroes of other players wear, and what those have learned: all of it fits the heroes' levels. An outfit answers
the same questions as the player's own belongings, so that the same rules say what it gives."""
import collections
import functools
import random

from kit import *
from rules import equipment_refining, heroes, heroes_wardrobe, soul_gear_stones
from rules.heroes_wardrobe import Artifacts

SECOND_GRADE, HIGHEST = 58, 6  # a hero's level for better equipment, and the best grade
PIECE_EVERY, CRESTS_FROM, CREST_EVERY = 10, 50, 25  # levels of a hero for each piece of the equipment for everybody and for his class
ORNAMENTS_FROM, ORNAMENT_GRADES = 45, 4
STRENGTHENED_EVERY = 6  # levels of a player
FIRST_KEY = 200_000_000  # of heroes in the line-ups of other players, whose own keys are a tenth of theirs
STONES_FROM, POSITIONS = 75, range(1, 7)  # a hero's level, and the places for his stones
SETS = range(1, 7)
LEARNING_FROM, LEARNED_IN = 33, 10  # a player's level, and further ones for each level of his talents
WITHOUT = 2  # as many wear no costume as would wear two of them
EQUIPMENT, ORNAMENT, ARTIFACT = 1, 2, 3  # types of a HeroEquipInfo
HERO_LEVELS = 3, 2  # as many levels have somebody's heroes while he has these


class Outfit:
    """Of one hero."""

    def __init__(self, **answers):
        self.answers = answers

    def fields(self, answer):
        return self.answers[answer]

    def talents(self):
        return self.fields("GC_Show_Equip_Talent")["equipTalentList"]

    def stones(self):
        return soul_gear_stones.owned(self)


def grade(hero):
    return min(HIGHEST, 1 + hero["lv"] ** 2 // SECOND_GRADE ** 2)


@functools.cache
def talents(level):
    learned = max(level - LEARNING_FROM, 0) // LEARNED_IN
    return [{"group": row.group, "talentId": row.id * 100 + min(learned, row.limit), "talentType": row.id,
             "talentLv": min(learned, row.limit)} for row in table("talentTypeTemplateVO").rows]


def stones(hero):
    """Four of one set and two of another."""
    if hero["lv"] < STONES_FROM:
        return []
    chance = random.Random(hero["key"])
    first, second = chance.sample(SETS, 2)
    stars, worn = min(3 + (hero["lv"] - STONES_FROM) // 25, 5), []
    for position in POSITIONS:
        row = table("SecStoneConfigureTemplateVO").where(
            starLv=stars, position=position, typeID=second if position in (2, 5) else first)[0]
        stone = {"yuhunKey": hero["key"] * 10 + position, "yuhunCode": row.id, "yuhunLv": (hero["lv"] - STONES_FROM) // 4,
                 "heroKey": hero["key"]}
        main = chance.choice(soul_gear_stones.pool(stone))
        worn.append(soul_gear_stones.grown(stone | {"mainAddAtt": [{"attid": main.pro, "atttype": main.type}], "assistantAddAtt": []}))
    return worn


def artifact(hero, form):
    for row in table("ArtifactTemplateVO").where(ownHero=form.baseheroID):
        level = min(hero["lv"] // 25, 5)
        piece = {"artifactKey": hero["key"], "artifactId": row.artifactID, "heroKey": hero["key"],
                 "artifactGrade": min(row.basicgrade + level // 2, row.maxgrade),
                 "succinctPropList": [], "StrengPropList": [{"propKind": kind, "propLevel": level} for kind in (1, 3, 101, 2, 22, 23)]}
        if Artifacts(None).fits(piece, form):
            yield piece


def of(hero):
    return made(hero["key"], hero["heroId"], hero["lv"])


@functools.cache
def made(key, id, hero_level):
    hero, form = {"key": key, "lv": hero_level}, table("HeroTemplateVO")[id]
    level = hero_level * HERO_LEVELS[1] // HERO_LEVELS[0]
    own = {"heroKey": key, "key": key}
    equipment = [own | {"equipId": row.equipID, "lv": level // STRENGTHENED_EVERY, "count": 1}
                 for row in table("EquipTemplateVO").where(grade=grade(hero), stack=0)[:hero_level // PIECE_EVERY]]
    crests = table("EquipmentTemplateVO").where(career=form.heroType, grade=grade(hero))
    pieces = [{"equipKey": row.equipType, "equipId": row.equipID, "heroKey": key, "strengLv": 0}
              for row in crests[:max(hero_level - CRESTS_FROM, 0) // CREST_EVERY]]
    ornaments = [] if hero_level < ORNAMENTS_FROM else [
        own | {"itemId": row.ornamentsID, "lv": level // 20, "refinelv": 0} for slot in heroes_wardrobe.ORNAMENT_SLOTS
        for row in table("OrnamentsTemplateVO").where(grade=min(1 + hero_level // 30, ORNAMENT_GRADES), equipType=slot, robot=0)[:1]]
    return Outfit(GC_Show_EquipBagInfo_List={"showEquipBagList": equipment}, GC_Show_Equip_Info={"equipInfoList": pieces},
                  GC_Get_OrnamentsInfo_List={"updateOrnamentsList": ornaments},
                  GC_Show_Artifact_List={"showArtifactList": list(artifact(hero, form))},
                  GC_Show_YuhunDetail={"yuhunInfoBean": stones(hero)}, GC_Show_Equip_Talent={"equipTalentList": talents(level)},
                  GC_Equip_SuccinctInfo={"equipFinishSuccinctList": [], "equipCurSuccinctList": []})


def equipped(hero, statues=None):
    """A made-up hero in his outfit, to whom the parts of his player's statues add so much."""
    worn = of(hero)
    heroes.computed(hero, heroes_wardrobe.bonus(worn, heroes.bare(hero)) + collections.Counter(statues))
    return hero | {"fightPower": heroes.power(hero, soul_gear_stones.bonus(worn.stones()))}


def costume(hero):
    """Some wear one, for the look alone."""
    line, chance = table("HeroTemplateVO")[hero["heroId"]].baseheroID, random.Random(f"costume {hero['key']}")
    return chance.choice([0] * WITHOUT + [row.skinID for row in table("skinTemplateVO").where(heroID=line)])


def is_equipped(hero):
    """Opponents whom a mode makes up for itself have smaller keys, like the player's heroes, and no outfit."""
    return hero["key"] >= FIRST_KEY


def held(game, hero):
    """The artifact in a hero's hands, by the names of a duel's records."""
    artifacts = Artifacts(of(hero) if is_equipped(hero) else game).worn(hero)
    return {name: artifacts[0][name] for name in ("artifactId", "artifactGrade")} if artifacts else {}


def duellists(game, team):
    """Heroes as fights take them. They may be so already."""
    return [hero if "stoneSets" in hero else held(game, hero) | heroes.duellist(
        hero, of(hero).stones() if is_equipped(hero) else soul_gear_stones.worn(game, hero)) for hero in team]


def wardrobe(game, hero):
    """Of which the rules for gear say what this hero wears, who is the player's or not."""
    return game if any(each["key"] == hero["key"] for each in heroes.owned(game)) else of(hero)


def worn(game, hero):
    """As records of HeroEquipInfo."""
    game = wardrobe(game, hero)
    bag, ornaments, artifacts = (kind(game).worn(hero) for kind in (
        heroes_wardrobe.BagEquipment, heroes_wardrobe.Ornaments, heroes_wardrobe.Artifacts))
    pieces = [(EQUIPMENT, piece["equipId"], piece.get("lv", 0), equipment_refining.kept(game, piece["key"])["grade"]) for piece in bag]
    pieces += [(ORNAMENT, piece["itemId"], piece["lv"], piece["refinelv"]) for piece in ornaments]
    pieces += [(ARTIFACT, piece["artifactId"], 0, piece["artifactGrade"]) for piece in artifacts]
    return [dict(zip(("type", "templateId", "lv", "traitLv"), piece)) for piece in pieces]
