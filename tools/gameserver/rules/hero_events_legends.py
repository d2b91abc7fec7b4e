"""Legends in Town: heroes whom the grand recruit brings more often for some days, each with a gift."""
import random

from kit import *
from rules import activities, recruit

GIFT, LUCKY_GIFT = (Kind.GoodieBag, 403, 1), (Kind.GoodieBag, 404, 1)
LUCK = 0.2  # how likely the second gift comes with the first


def legends(game):
    """Ids of the heroes. None are in town while the event doesn't run."""
    running = activities.of_type(game, recruit.RAISED_RATES)
    entries = activities.detail(game, running)["activityItemBeanList"] if running else []
    return [int(entry["progress"].split("_")[0]) for entry in entries]


@rule
def CG_Show_NewLimitRecruitDetail(game, request):
    running = activities.required(game, recruit.RAISED_RATES)
    yield "GC_Show_NewLimitRecruitDetail", {
        "activityId": running["activityId"], "startTime": running["startTime"], "endTime": running["endTime"],
        "dec": "god_heroes_about", "luckGiftReward": reward(*LUCKY_GIFT),
        "nsewLimitRecruitHeroList": [{"heroId": hero, "heroGiftReward": reward(*GIFT)} for hero in legends(game)]}


def bring_gifts(game, pool, hero):
    if pool.systemType == recruit.GRAND and hero in legends(game):
        gifts = [GIFT, LUCKY_GIFT] if random.random() < LUCK else [GIFT]
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(gifts)})


recruit.WELCOMES.append(bring_gifts)
