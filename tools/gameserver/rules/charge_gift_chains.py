"""Gifts for money of which each opens the next one. They begin anew with each week."""
from clock import until_day
from kit import *
from rules.charge import purchase


def gifts():
    return table("GiftChainGroupTemplateVO")


def chains(game):
    """The gift that each chain offers now; None at its end."""
    state = game.state("giftChains", this_week)
    followers = {row.nextGiftChainGroupId for row in gifts().rows}
    return state.setdefault("now", {str(row.ID): row.ID for row in gifts().rows if row.ID not in followers})


def shown(game):
    next_monday = (this_week() + 1) * 7 + 1
    end = now() + until_day(next_monday)
    return {"giftChainBeanList": [{"giftChainId": id, "buyTimes": 0, "interval": end} for id in chains(game).values() if id]}


@at_login
def GC_Gift_Chain(game):
    yield shown(game)


@rule
def CG_Gift_Chain(game, request):
    yield "GC_Gift_Chain", shown(game)


@purchase
def buy_gift(game, product):
    for chain, id in chains(game).items():
        if not id or gifts()[id].statusID != product.statusID:
            continue
        chains(game)[chain] = gifts()[id].nextGiftChainGroupId
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(gifts()[id].rewards)})
        game.push("GC_Gift_Chain", shown(game))
        return True
