"""The role and its purse."""
from kit import *

PURSE = {
    Kind.Silver: "gold", Kind.Diamond: "diamond", Kind.HeroExp: "expPool", Kind.Honor: "exploit",
    Kind.MiddleHonor: "honour_M", Kind.AdvanceHonor: "honour_H", Kind.herosoul: "herosoul", Kind.Essence: "essence",
    Kind.WarHighestJiFen: "goldPetScore", Kind.CompetitionJiFen: "contestScore",
    Kind.RouletteScore: "turntableEssence", Kind.Mineral: "mineral", Kind.WuExploit: "wuExploit",
    Kind.LadderMatchMedal: "medalTotal", Kind.LadderMatchScore: "ladderscore", Kind.FriendShip: "friendship",
    Kind.AllStarIntegral: "allstarScore", Kind.CrossServAllStar: "crossAllstarScore", Kind.LAMP_SCORE: "lampScore",
    Kind.CrossArenaCoin: "crossArenaCoin", Kind.PantheonCurrency: "pantheonBadge",
}


def role(game):
    return game.fields("GC_Loading_Role", "roleInfoBean")


@holding(*PURSE)
def purse(game, kind, id, change):
    amounts = game.fields("GC_Loading_Role", "roleResBean")
    if amounts[PURSE[kind]] + change < 0:
        raise Refused(NOT_ENOUGH)
    amounts[PURSE[kind]] += change
    game.push("GC_Update_RoleRes", {"roleResBean": amounts})


@rule
def CG_Update_Role(game, request):
    yield "GC_Update_Role", {"roleInfoBean": role(game)}


@rule
def CG_Rename(game, request):
    role(game)["name"] = request.name
    yield "GC_Rename", {"name": request.name}
    yield "GC_Update_Role", {"roleInfoBean": role(game)}
