"""The free meal, which brings stamina and is ready again some hours after the last one."""
from kit import *

PAUSE, PORTION = 6 * HOUR, 30  # until the next meal, and its stamina
MEAL = 0  # the countDownType


def wait(game):
    return max(0, game.state("meals").get("last", 0) + PAUSE - now())


@at_login
def GC_Get_Count_Down(game):
    yield {"countDownType": MEAL, "countDown": wait(game)}


@rule
def CG_Get_Count_Down(game, request):
    yield "GC_Get_Count_Down", {"countDownType": request.countDownType,
                                "countDown": wait(game) if request.countDownType == MEAL else 0}


@rule
def CG_Free_Add_Physical(game, request):
    if wait(game) > 0:
        raise Refused()
    game.state("meals")["last"] = now()
    game.give(Kind.Strength, 0, PORTION)
    yield "GC_Free_Add_Physical"
