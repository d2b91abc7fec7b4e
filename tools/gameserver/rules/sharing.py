"""Links that the player posts elsewhere for a reward. His tasks stand in GC_Get_ShareList."""
from kit import *
from rules.functions import is_open
from rules.heroes import owned
from rules.role import role

AHEAD, READY, POSTED, CLAIMED = range(4)  # a task's status
DOT = 8
SMITHY = 169
# What each task asks for, by its id.
DEEDS = {1: lambda game: role(game)["lv"] >= 10, 2: lambda game: is_open(game, SMITHY), 3: lambda game: len(owned(game)) >= 20}


def advance(game, key, status):
    """A task goes from one status to the next only."""
    task = next((each for each in game.fields("GC_Get_ShareList")["shareList"] if each["shareid"] == key), None)
    if not task or task["status"] != status - 1:
        raise Refused()
    task["status"] = status
    return "GC_Update_Share", {"share": task}


@dot(DOT)
def reward_waits(game):
    return any(task["status"] == POSTED for task in game.fields("GC_Get_ShareList")["shareList"])


def done(game):
    """The tasks that become ready to be posted."""
    for task in game.fields("GC_Get_ShareList")["shareList"]:
        if task["status"] == AHEAD and DEEDS[task["shareid"]](game):
            task["status"] = READY
            yield task


@at_login
def GC_Get_ShareList(game):
    list(done(game))
    yield game.fields("GC_Get_ShareList")


@after("*")
def tell_of_deeds(game, name):
    if game.login.dots:  # otherwise the login is under way
        for task in done(game):
            game.push("GC_Update_Share", {"share": task})


@rule
def CG_Share(game, request):
    yield advance(game, request.shareid, POSTED)
    yield "GC_Share"


@rule
def CG_Give_ShareReward(game, request):
    yield advance(game, request.shareid, CLAIMED)
    row = table("ShareTemplateVO")[request.shareid]
    yield "GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)}
    yield "GC_Give_ShareReward"
