"""Links that the player posts elsewhere for a reward. His tasks stand in GC_Get_ShareList."""
from kit import *

READY, POSTED, CLAIMED = 1, 2, 3  # a task's status
DOT = 8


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
