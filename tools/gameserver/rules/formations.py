"""The saved hero teams, by battle type."""
from kit import *
from rules.heroes import owned

EMPTY_SLOT = -10_000_000_000
CONFIRMED_WITH_TYPE = (101, 102, 120)  # the client reads these from the optional block


@at_login
def GC_Init_Battle_Array(game):
    keys = {hero["key"] for hero in owned(game)}
    for battle_type, team in game.state("formations").items():
        yield {"battleType": int(battle_type), "heroKeys": [key if key in keys else EMPTY_SLOT for key in team]}


@rule
def CG_Change_Battle_Array(game, request):
    team = [key for key in request.heroKeys if key > 0]
    if len(set(team)) < len(team) or not set(team) <= {hero["key"] for hero in owned(game)}:
        raise Refused()
    game.state("formations")[str(request.battleType)] = list(request.heroKeys)
    told = request.battleType in CONFIRMED_WITH_TYPE
    yield "GC_Change_Battle_Array", {"optionalData": bytes([request.battleType])} if told else {}


@rule
def CG_Arena_Embattle_Hero(game, request):
    game.fields("GC_Arena_Embattle_Hero")["arenaEmbattleList"] = [dict(slot) for slot in request.arenaEmbattleList]
