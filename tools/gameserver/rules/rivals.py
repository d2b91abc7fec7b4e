"""The line-ups of other players, made up from their keys."""
import random

from kit import *
from rules.friends import neighbours
from rules.heroes import computed

STRANGER = {"name": "Tobin", "level": 30, "image": 1009}
TEAM_SIZE, STARS = 5, 4


def rival(game, key):
    return neighbours(game).get(key, STRANGER)


def team(game, key, size=TEAM_SIZE, level=None):
    forms = [row.heroID for row in table("HeroTemplateVO").rows if row.heroID % 10 == STARS]
    return [computed({"key": at, "heroId": id, "lv": level or rival(game, key)["level"]})
            for at, id in enumerate(random.Random(key).sample(forms, size), 1)]


@rule
def CG_Show_RoleHero(game, request):
    player = rival(game, request.roleKey)
    heroes = [{field: hero[field] for field in ("key", "heroId", "lv", "fightPower")} | {"pvpbattle": hero["key"]}
              for hero in team(game, request.roleKey)]
    yield "GC_Show_RoleHero", {"arenaInfo": {"roleKey": request.roleKey, "name": player["name"], "lv": player["level"],
                                             "arenaHeroList": heroes}}


@rule
def CG_Select_RoleHero(game, request):
    hero = next((hero for hero in team(game, request.roleKey) if hero["key"] == request.herokey), None)
    if not hero:
        raise Refused()
    yield "GC_Select_RoleHero", {"roleKey": request.roleKey, "showHeroDetailed": hero}
    worn = [{"templateId": constants()[name], "type": 1} for name in ("pretermissionWeapon", "pretermissionCuirass")]
    yield "GC_Get_Equipment_Ornaments", {"herokey": hero["key"], "heroEquipInfoList": worn}
