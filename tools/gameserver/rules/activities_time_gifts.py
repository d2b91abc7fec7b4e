"""The gifts for time spent in the game. Each runs once the one before has been collected, and they come
again every day."""
from kit import *


def waiting(game):
    """The row that waits, and since when."""
    gifts = game.state("timeGifts", this_day)
    gifts.setdefault("id", 1)
    gifts.setdefault("since", now())
    return gifts, table("timeRewardTemplateVO").get(gifts["id"])


@at_login
def GC_Online_TimeReward(game):
    gifts, row = waiting(game)
    left = max(gifts["since"] + row.WaitTime - now(), 0) if row else 0
    yield {"timeRewardId": gifts["id"] if row else 0, "remainingTime": left}


@rule
def CG_Online_TimeReward(game, request):
    gifts, row = waiting(game)
    if not row or now() < gifts["since"] + row.WaitTime:
        raise Refused()
    gifts.update(id=row.nextID, since=now())
    given = game.give_all(tuple(map(int, each.split(","))) for each in row.TimeReward.split("|"))
    yield "GC_Online_TimeReward", next(GC_Online_TimeReward(game))
    yield "GC_Sys_Reward", {"rewardList": given}
