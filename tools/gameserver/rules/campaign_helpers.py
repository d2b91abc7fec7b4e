"""Friends, who lend a hero in some of the later stages."""
import bisect
import random

from kit import *
from rules import friends
from rules.heroes import computed, grown, owned
from rules.people import who

FIRST_LEVEL = 103  # the third on the way
EVERY = 2  # stages


def lent(game, wave):
    """The friend whose hero helps most; in the same stages all day."""
    if wave.levelID < FIRST_LEVEL or random.Random(f"lent {this_day()} {wave.waveID}").randrange(EVERY):
        return []
    offers = {key: no_stronger(who(game, key).best_hero, owned(game)) for key in sorted(friends.circle(game)["friends"])}
    offers = {key: hero for key, hero in offers.items() if hero}
    if not offers:
        return []
    key = max(offers, key=lambda friend: offers[friend]["fightPower"])
    return [{"rolekey": key, "roleName": who(game, key).name, "heroDetailed": offers[key], "heroEquipInfoList": []}]


def no_stronger(hero, team):
    """A copy of the hero, as far as the best of this team: of fewer levels, or even fewer stars."""
    most = max((each["fightPower"] for each in team), default=0), max((grown(each, "KXattack") for each in team), default=0)

    def copy(id, level):
        return computed({"key": hero["key"], "heroId": id, "lv": level, "skinId": hero.get("skinId", 0)})

    def is_stronger(id, level):
        made = copy(id, level)
        return made["fightPower"] > most[0] or grown(made, "KXattack") > most[1]

    row, copies = table("HeroTemplateVO")[hero["heroId"]], []
    for form in table("HeroTemplateVO").where(baseheroID=row.baseheroID):
        levels = range(1, min(hero["lv"], table("heroLimitTemplateVO")[form.star].levelLimit) + 1)
        fitting = bisect.bisect_left(levels, True, key=lambda level: is_stronger(form.heroID, level))
        if form.star <= row.star and fitting:
            copies.append(copy(form.heroID, levels[fitting - 1]))
    return max(copies, key=lambda made: made["fightPower"], default=None)
