"""How the clubs stand beside each other."""
from kit import *
from rules.club import *
from rules.role import role

PAGE = 10  # clubs


def standings(game):
    """The ranking with the clubs' leaders and all the experience that they have gathered."""
    known = {club["id"]: club for club in others(game)}
    if role(game)["clubId"]:
        known[own(game)["id"]] = counted(game) | own_leader(game)
    for entry in ranking(game):
        club = known[entry["id"]]
        yield club | entry | {"exp": sum(level_row(each).clubExp for each in range(1, entry["lv"])) + club["clubExp"]}


def ranked(game, record, clubs):
    """The fields of an answer with a ranking of clubs."""
    mine = next((club for club in clubs if club["id"] == role(game)["clubId"]), {"clubName": "", "rank": 0})
    return {"myClubName": mine["clubName"], "myClubRank": mine["rank"]}, [as_record(game, record, club) for club in clubs]


@rule
def CG_Show_Club_Rank(game, request):
    mine, clubs = ranked(game, "ClubRankInfoBean", list(standings(game)))
    yield "GC_Show_Club_Rank", mine | {"clubRankList": clubs}


@rule
def CG_Club_Rank(game, request):
    clubs = ranking(game)
    mine = next((club for club in clubs if club["id"] == role(game)["clubId"]), None)
    yield "GC_Club_Rank", {"clubCount": len(clubs), "rankList": clubs[request.page * PAGE:][:PAGE]} | (
        {"myClubRankInfo": mine} if mine else {})
