"""The master levels: bonuses for strengthening everything that a hero wears."""
import collections

from kit import *
from rules import equipment_refining, heroes_wardrobe


def own(field):
    return lambda game, piece: piece.get(field, 0)


# By the field of a hero's record: the type of the master levels, what is worn, on how many places, and the level of a piece.
LEVELS = {"equipStrengId": (1, heroes_wardrobe.BagEquipment, 4, own("lv")),
          "equipSuccinctId": (2, heroes_wardrobe.BagEquipment, 4, equipment_refining.grade),
          "ornamentsStrengId": (3, heroes_wardrobe.Ornaments, 2, own("lv")),
          "ornamentsRefineId": (4, heroes_wardrobe.Ornaments, 2, own("refinelv"))}


def reached(game, hero):
    """The ids that the hero's record names, by field; 0 where a piece is missing or too weak."""
    ids = {}
    for field, (type, kind, places, level) in LEVELS.items():
        worn = kind(game).worn(hero)
        weakest = min(level(game, piece) for piece in worn) if len(worn) == places else -1
        ids[field] = max((row.ID for row in table("EquipMasterTemplateVO").where(equipMasterType=type)
                          if row.parameter <= weakest), default=0)
    return ids


def bonus(hero):
    total = collections.Counter()
    for id in filter(None, (hero[field] for field in LEVELS)):
        for kind, _, value in table("EquipMasterTemplateVO")[id].attributes:
            total[heroes_wardrobe.HERO_ATTRIBUTES[kind]] += value
    return total
