"""What a tap on somebody shows: his heroes, and what they wear."""
from kit import *
from rules.heroes import owned
from rules.people.outfits import worn
from rules.people.person import role_key, who
from rules.role import role


@rule
def CG_Show_RoleHero(game, request):
    yield "GC_Show_RoleHero", {"arenaInfo": who(game, role_key(game, request.roleKey)).card(roleKey=request.roleKey)}


@rule
def CG_Get_Equipment_Ornaments(game, request):
    """What one of somebody's heroes wears, unless he has left since."""
    key = role_key(game, request.uid)
    heroes = owned(game) if key == role(game)["roleKey"] else who(game, key).team
    hero = next((hero for hero in heroes if hero["key"] == request.heroid), None)
    yield "GC_Get_Equipment_Ornaments", {"herokey": request.heroid, "heroEquipInfoList": worn(game, hero) if hero else []}


@rule
def CG_Select_RoleHero(game, request):
    hero = next((hero for hero in who(game, role_key(game, request.roleKey)).team if hero["key"] == request.herokey), None)
    if not hero:
        raise Refused()
    yield "GC_Select_RoleHero", {"roleKey": request.roleKey, "showHeroDetailed": hero}
    yield "GC_Get_Equipment_Ornaments", {"herokey": hero["key"], "heroEquipInfoList": worn(game, hero)}
