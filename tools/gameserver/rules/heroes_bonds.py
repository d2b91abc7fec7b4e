"""Bonds: heroes who belong together, or to a piece of equipment, are stronger while the player has them all."""
import collections

from kit import *
from rules import heroes_wardrobe

MEMBERS = range(1, 6)  # columns of a bond


def ids(text):
    return [int(id) for id in text.split("|") if id]


def is_kept(game, hero, row):
    """The hero counts as he would be, also before he is there or has grown."""
    others = (each for each in game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"] if each["key"] != hero["key"])
    here = {hero["heroId"], *(each["heroId"] for each in others)}
    pieces = {row[f"equipID{n}"] for n in MEMBERS} - {0}
    return (all(here.intersection(forms) for forms in (ids(row[f"heroID{n}"]) for n in MEMBERS) if forms)
            and (not pieces or pieces <= {piece["equipId"] for piece in heroes_wardrobe.BagEquipment(game).worn(hero)}))


def kept(game, hero):
    """The bonds that make the hero stronger now."""
    stories = (table("StoryTemplateVO")[id] for id in ids(table("HeroTemplateVO")[hero["heroId"]].storyID))
    return [row for row in stories if is_kept(game, hero, row)]


def bonus(game, bare):
    total = collections.Counter()
    for row in kept(game, bare):
        total.update(heroes_wardrobe.by_percentage(bare, heroes_wardrobe.general(row.attribute1), row.attributeNum1))
    return total


def listed(game, hero):
    """The same as messages write them."""
    return ",".join(str(row.ID) for row in kept(game, hero))
