"""The saved hero teams, by battle type."""
from kit import *
from rules.heroes import find, owned

EMPTY_SLOT = -10_000_000_000
CAMPAIGN = "2"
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


def line_up(game):
    """Hero keys by position. Until the player changes it, it is the campaign's team."""
    team = game.state("formations").get(CAMPAIGN, [])
    return game.state("lineUp").setdefault("keys", {str(at): key for at, key in enumerate(team, 1) if key > 0})


@rule
def CG_Show_Arena_Embattle(game, request):
    ids = {hero["key"]: hero["heroId"] for hero in owned(game)}
    yield "GC_Arena_Embattle_Hero", {"arenaEmbattleList": [{"index": int(at), "heroKey": key, "heroId": ids[key]}
                                                           for at, key in line_up(game).items() if key in ids]}


@rule
def CG_Arena_Embattle_Hero(game, request):
    game.state("lineUp")["keys"] = {str(slot["index"]): slot["heroKey"] for slot in request.arenaEmbattleList}
    yield from CG_Show_Arena_Embattle(game, request)


@rule
def CG_Change_Hero(game, request):
    others = {at: key for at, key in line_up(game).items() if key != find(game, request.key)["key"]}
    game.state("lineUp")["keys"] = others | {str(request.index): request.key}


@rule
def CG_Exchange_Hero_Index(game, request):
    keys, first, second = line_up(game), str(request.index1), str(request.index2)
    if first not in keys or second not in keys:
        raise Refused()
    keys[first], keys[second] = keys[second], keys[first]
