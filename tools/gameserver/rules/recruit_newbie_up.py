"""Newcomer's luck: in its first days a company draws the heroes of a chosen group more often."""
import random

from kit import *
from rules.role import role

LASTS, CHANCE = 7 * DAY, 0.8  # how long, and how often such a hero comes in place of another one of his star
ENDLESS = -1  # the count once all lucky draws are made; from then on the heroes of all groups come more often
CERTAIN = {10: 40000, 40: 50000}  # the star that the hero of this draw has at least
LIKES = 37  # of other players, for the first recommended line-up


def luck(game):
    """The chosen group, the draws that it has favoured, and the line-ups that the player likes."""
    return {"group": 0, "draws": 0, "liked": []} | game.state("newbie_up")


def standing(game):
    state, begun, limit = luck(game), role(game)["creatTime"], table("nbOnTrackConsTemplateVO")[1].summonLimit
    return {"recruitUpSelectInfo": [state["group"]] if state["group"] else [], "startTime": begun, "endTime": begun + LASTS,
            "recruitCount": state["draws"] if state["draws"] < limit else ENDLESS}


@at_login
def GC_Show_NewbieRecruit_Up_Info(game):
    yield standing(game)


@rule
def CG_Show_NewbieRecruit_Up_Info(game, request):
    yield "GC_Show_NewbieRecruit_Up_Info", standing(game)


def lasts(game):
    return bool(luck(game)["group"]) and now() < standing(game)["endTime"]


def certain_star(game):
    return CERTAIN.get(luck(game)["draws"] + 1, 0) if lasts(game) else 0


def count_draw(game):
    if lasts(game):
        state = luck(game)
        game.state("newbie_up").update(state, draws=state["draws"] + 1)


def favoured(game, star):
    """A hero of this star whom the luck brings now, or None."""
    if not lasts(game) or random.random() >= CHANCE:
        return None
    is_endless = standing(game)["recruitCount"] == ENDLESS
    groups = [row for row in table("nbOnTrackHeroGroupTemplateVO").rows
              if row.id == luck(game)["group"] or is_endless and row.groupType > 0]
    heroes = [id for row in groups for id in (row.heroID1, row.heroID2) if id > 0 and table("HeroTemplateVO")[id].star == star]
    return random.choice(heroes) if heroes else None


@rule
def CG_NewbieRecruit_Up_Select(game, request):
    event = standing(game)
    if table("nbOnTrackHeroGroupTemplateVO")[request.upId].groupType <= 0 or not event["startTime"] < now() < event["endTime"]:
        raise Refused()
    game.state("newbie_up").update(luck(game), group=request.upId)
    yield "GC_Show_NewbieRecruit_Up_Info", standing(game)


def likes(game):
    own = luck(game)["liked"]
    return {"myAgreeInfo": [{"lineUpId": id, "num": 1} for id in own],
            "agreeInfo": [{"lineUpId": row.setID, "num": LIKES // row.setID + (row.setID in own)}
                          for row in table("nbOnTrackRecommandSetTemplateVO").rows]}


@rule
def CG_NewbieRecruit_Up_Agree_Info(game, request):
    yield "GC_NewbieRecruit_Up_Agree_Info", likes(game)


@rule
def CG_NewbieRecruit_Up_Agree(game, request):
    """Likes a line-up, or with type 0 no longer does."""
    id, state = table("nbOnTrackRecommandSetTemplateVO")[request.lineUpId].setID, luck(game)
    others = [each for each in state["liked"] if each != id]
    game.state("newbie_up").update(state, liked=others + [id] if request.type else others)
    yield "GC_NewbieRecruit_Up_Agree_Info", likes(game)
