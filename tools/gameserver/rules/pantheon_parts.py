"""What the parts of statues give to all heroes of whoever has put them in place."""
import collections

from kit import *
from rules import heroes_wardrobe

PER_PART = 100  # the id of a row for a level or star is the part's id times this, and the level or star
FIRST_CLASS = 30  # an extraVocation is this and a class


def star_row(part):
    return table("statuePartsStarTemplateVO")[part["partCode"] * PER_PART + part["partStar"]]


def steps(row, progress):
    """How many stages on the way to the next star are reached."""
    return sum(progress >= stage for stage, value, chance in row.stages)


def given(part):
    """Attributes and values of a part's level, raised by its stars."""
    star, reached = star_row(part), steps(star_row(part), part.get("starPlan", 0))
    share = constants().chance + star.baseValue + (star.stages[reached - 1][1] if reached else 0)
    for kind, _, value in table("statuePartsLvTemplateVO")[part["partCode"] * PER_PART + part["partLv"]].attributes:
        yield kind, value * share // constants().chance


def given_from_level(part, hero_class):
    """What a part gives besides from some levels on, in some cases to one class alone."""
    row = table("statuePartsTemplateVO")[part["partCode"]]
    if row.extraVocation in (0, FIRST_CLASS + hero_class):
        for extra, level in zip(row.extraAtt, row.extraLv):
            kind, _, value, _ = map(int, extra.split("|"))
            if part["partLv"] >= level:
                yield kind, value


def class_of(hero):
    return table("HeroTemplateVO")[hero["heroId"]].heroType % 10  # the type's last digit


def bonus(parts, hero_class):
    """What they add to each hero of this class, by attribute."""
    total = collections.Counter()
    for part in parts:
        for kind, value in (*given(part), *given_from_level(part, hero_class)):
            total[heroes_wardrobe.HERO_ATTRIBUTES[kind]] += value
    return total
