"""The three battle passes: points, tiers, the passes themselves and the gifts for their owners."""
from kit import *
from rules import activities, tasks
from rules.charge import purchase
from rules.role import role

AHEAD, REACHED, ALL_TAKEN, FREE_TAKEN, PAID_LEFT = 0, 1, 2, 3, 4  # a tier's rewardState


class Pass:
    """The names that one of the passes has in tables and in the role."""

    def __init__(self, name, number, kind, settings):
        self.name, self.points, self.kind = f"{name}TemplateVO", f"battlepass{number}Point", kind
        self.owned, self.gifts = f"isBattlePass{number}Vip", f"isBattlePass{number}Buy"
        self.settings, self.product = f"{settings}TemplateVO", f"{name[0].lower()}{name[1:]}_statusID"


FIRST, SECOND, THIRD = 448, 454, 469  # the types of their activities
PASSES = {
    FIRST: Pass("BattlePass", "", Kind.BattlePassPoint, "BattlePassEven"),
    SECOND: Pass("ArtBattlePass", "2", Kind.NewBattlePassPoint, "artBattlePassEven"),
    THIRD: Pass("LampGodBattlePass", "3", Kind.NewCopyBattlePassPoint, "LampGodBattlePassEven"),
}
OF_ARTIFACT_PASS = 1  # a task's displayType
GIFTS = {2141: SECOND, 2311: THIRD, 2312: THIRD, 2313: THIRD}  # the pass by the product of a gift for its owners


def taken(game, activity):
    """How much of each tier was taken this season: 1 for the free reward, 2 for all. Points and pass end with it."""
    season = game.state("passSeasons").setdefault(str(activity["type"]), {"start": activity["startTime"], "taken": {}})
    if season["start"] != activity["startTime"]:
        season.update(start=activity["startTime"], taken={})
        one = PASSES[activity["type"]]
        role(game).update({name: 0 for name in (one.points, one.owned, one.gifts) if name in role(game)})
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    return season["taken"]


for type in PASSES:
    activities.renewed(type)(taken)  # whoever has stayed is told that the pass is over


@holding(*(each.kind for each in PASSES.values()))
def points(game, kind, id, change):
    one = next(each for each in PASSES.values() if each.kind == kind)
    role(game)[one.points] += change
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@activities.shows(*PASSES)
def show_tiers(game, activity, fields):
    """Each tier has a free reward, and further ones for those who have bought the pass."""
    one, done = PASSES[activity["type"]], taken(game, activity)
    owned = role(game)[one.owned] == 1
    states = {}
    for row in table(one.name).rows:
        had = done.get(str(row.ID), 0)
        if role(game)[one.points] < row.integral:
            states[row.ID] = AHEAD
        elif not had:
            states[row.ID] = REACHED
        elif had > 1:
            states[row.ID] = ALL_TAKEN
        else:
            states[row.ID] = PAID_LEFT if owned else FREE_TAKEN
    fields["activityItemBeanList"] = [{"activityItemId": id, "rewardState": state, "progress": "", "jumpTo": "",
                                       "param": "", "itemRewardList": []} for id, state in states.items()]


@at_login
def GC_Show_ActivityDetail(game):
    """What waits in them has its dots at once."""
    for type in PASSES:
        activity = activities.of_type(game, type)
        if activity:
            yield activities.detail(game, activity)


@activities.claims(*PASSES)
def claim_tier(game, activity, entry, count):
    one, done = PASSES[activity["type"]], taken(game, activity)
    if entry["rewardState"] not in (REACHED, PAID_LEFT):
        raise Refused()
    owned, had = role(game)[one.owned] == 1, done.get(str(entry["activityItemId"]), 0)
    done[str(entry["activityItemId"])] = 2 if owned else 1
    rewards = table(one.name)[entry["activityItemId"]].rewards
    return game.give_all(rewards[had:] if owned else rewards[:1])


def begin_season(game, type):
    """Before anything is added, since a new season takes away what is left of the last one."""
    taken(game, activities.required(game, type))


def buy_points(game, type, count):
    one = PASSES[type]
    begin_season(game, type)
    missing = max(row.integral for row in table(one.name).rows) - role(game)[one.points]
    if not 0 < count <= missing:
        raise Refused()
    game.pay(Kind.Diamond, 0, table(one.settings)[type].buyItemCost * count)
    game.give(one.kind, 0, count)
    show(game, type)


def show(game, type):
    activity = activities.of_type(game, type)
    if activity:
        game.push(activity["kind"], activities.detail(game, activity))


@rule
def CG_Buy_Battlepass_Point(game, request):
    buy_points(game, FIRST, request.count)


@rule
def CG_Buy_Battlepass2_Point(game, request):
    buy_points(game, SECOND, request.count)


@rule
def CG_Buy_Battlepass3_Point(game, request):
    buy_points(game, THIRD, request.count)


@purchase
def pass_bought(game, product):
    """The gifts for owners are only counted here: their offer hands them out, if it still runs."""
    bought = next((type for type, one in PASSES.items() if product.statusID == constants()[one.product]), None)
    type = bought or GIFTS.get(product.statusID)
    if not type:
        return False
    begin_season(game, type)
    if bought and role(game)[PASSES[type].owned]:
        raise Refused()
    if bought:
        role(game)[PASSES[type].owned] = 1
    else:
        role(game)[PASSES[type].gifts] += 1
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    show(game, type)
    return bool(bought)


def earn(game, type, points):
    if points > 0 and activities.of_type(game, type):
        begin_season(game, type)
        game.give(PASSES[type].kind, 0, points)
        show(game, type)


def worth(type, done):
    """The points of a day's tasks, as far as its chests go. Those of the artifact pass count once more there."""
    points = min(tasks.points_of(done), table("dailychestTemplateVO").rows[-1].code)
    return points + (tasks.points_of(row for row in done if row.displayType == OF_ARTIFACT_PASS) if type == SECOND else 0)


def gained(game, type, day, done):
    """What a day's tasks have not brought in this pass yet."""
    state = game.state("passPoints")
    if state.get("period") != day:
        state.clear()
        state["period"] = day
    before = state.get(str(type), 0)
    state[str(type)] = max(before, worth(type, done))
    return state[str(type)] - before


@after("CG_TaskDaily_Reward", "CG_OneKeyGetTaskAward")
def earn_points(game, name):
    for type in PASSES:
        earn(game, type, gained(game, type, this_day(), tasks.claimed_today(game)))


def settle_day(game, day, done):
    """Tasks whose rewards come by mail count for the season in which they were done."""
    for type in PASSES:
        activity = activities.of_type(game, type)
        if activity and day_of(activity["startTime"]) <= day:
            earn(game, type, gained(game, type, day, done))


tasks.SETTLED.append(settle_day)


@activities.left(*PASSES)
def left_tiers(game, activity):
    """Also those that the season's last tasks have reached, whether the player has collected these or not."""
    day, done = tasks.last_day(game)
    if day_of(activity["startTime"]) <= day:
        game.give(PASSES[activity["type"]].kind, 0, gained(game, activity["type"], day, done))
    return activities.left_ready(game, activity)
