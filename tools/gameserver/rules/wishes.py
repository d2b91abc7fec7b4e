"""Three events in which the player throws coins and makes wishes: the well, the tree and the lanterns. Chests open for his own wishes,
and for those of all players together."""
import typing

from kit import *
from rules import activities, bag, campaign
from rules.charge import purchase
from rules.people import contests, population
from rules.role import role

OWN, COMMON = 1, 2  # whose wishes
NOT_YET, READY, TAKEN = 0, 1, 2  # the state of a chest
WELCOME, CURTAIN_CALL = 5, 1  # coins: for the first look at an event, and for a won stage
BEST = {"best": 100, "least": 300}  # wishes of the others in the end, which open the last chest a day before
WERE_MADE = 12400  # by all others from the first day on, in events that had begun before others took their time
COINS_A_PURCHASE = 10
WELL_DOT = 67


class Event(typing.NamedTuple):
    """The activity's type, the table and row of its rules, and the table of its chests with the columns that tell its own."""
    activity: int
    rules: str
    row: int
    steps: str
    filter: dict

    def coin(self):
        return table(self.rules)[self.row].itemID

    def ladder(self, kind):
        return table(self.steps).where(type=kind, **self.filter)


WELL = Event(465, "treviConsTemplateVO", 1, "treviJackpotTemplateVO", {})
TREE = Event(472, "christmasConsTemplateVO", 1, "christmasJackpotTemplateVO", {"activityType": 472})
LANTERNS = Event(478, "christmasConsTemplateVO", 2, "christmasJackpotTemplateVO", {"activityType": 478})


def wishes(game, event):
    """What the player has done in the running event, or in the last one."""
    topic = f"wishes{event.activity}"
    if "edition" in game.state(topic):
        game.state(topic).setdefault("others", WERE_MADE)
    state = activities.latest(game, topic, event.activity)
    for name, empty in (("made", 0), ("bought", 0), ("taken", []), ("others", 0)):
        state.setdefault(name, empty)
    return state


def welcome(game, event):
    """Whoever looks at an event for the first time finds some coins there."""
    if activities.of_type(game, event.activity) and not wishes(game, event).get("seen"):
        wishes(game, event)["seen"] = True
        game.give(Kind.NormalItem, event.coin(), WELCOME)


def standing(game, event):
    """Of the running event, or of the last one."""
    wished = {role(game)["roleKey"]: total(game, event, OWN)}
    for activity in game.state("activities").values():
        if activity["type"] == event.activity:
            contest = contests.Contest(f"wishes {event.activity}", activity["startTime"], activity["endTime"], **BEST)
            wished |= contests.have_done(game, contest, population.everybody(game))
    return contests.standing(game, wished)


def total(game, event, kind):
    state = wishes(game, event)
    return state["made"] if kind == OWN else max(standing(game, event).total, state["others"] + state["made"])


def state_of(game, event, step):
    if step.id in wishes(game, event)["taken"]:
        return TAKEN
    return READY if total(game, event, step.type) >= step.TargetNum else NOT_YET


def ladder(game, event, kind, id="rewardId", state="rewardState"):
    """The chests and their states, under the names that the event's messages have for both."""
    return [{id: step.id, state: state_of(game, event, step)} for step in event.ladder(kind)]


def ranking(game, event, record, field):
    return contests.ranking(game, record, standing(game, event).listed, field)


def make(game, event, count):
    activities.required(game, event.activity)
    if count < 1:
        raise Refused()
    game.pay(Kind.NormalItem, event.coin(), count)
    wishes(game, event)["made"] += count


def take(game, event, kind, id):
    activities.required(game, event.activity)
    step = next((step for step in event.ladder(kind) if step.id == id), None)
    if not step or state_of(game, event, step) != READY:
        raise Refused()
    wishes(game, event)["taken"].append(id)
    return "GC_Sys_Reward", {"rewardList": game.give_all(step.shown)}


def left_chests(event):
    def left(game, activity):
        waiting = [step for kind in (OWN, COMMON) for step in event.ladder(kind) if state_of(game, event, step) == READY]
        wishes(game, event)["taken"] += [step.id for step in waiting]
        return [reward(*each) for step in waiting for each in step.shown if each[0]]
    return left


for event in (WELL, TREE, LANTERNS):
    activities.left(event.activity)(left_chests(event))


def has_chest(event, kind):
    return lambda game: bool(activities.of_type(game, event.activity)) and any(
        state_of(game, event, step) == READY for step in event.ladder(kind))


for type, event, kind in ((118, TREE, OWN), (119, TREE, COMMON), (126, LANTERNS, OWN), (127, LANTERNS, COMMON)):
    dot(type)(has_chest(event, kind))


def has_coin(event):
    return lambda game: bool(activities.of_type(game, event.activity)) and any(
        stack["itemId"] == event.coin() and stack["count"] > 0 for stack in bag.stacks(game, bag.ITEM_BAG))


for type, event in ((117, TREE), (125, LANTERNS)):
    dot(type)(has_coin(event))


@dot(WELL_DOT)
def well_waits(game):
    return any(waits(game) for waits in (has_coin(WELL), has_chest(WELL, OWN), has_chest(WELL, COMMON)))


@after(campaign.STAGE_WON)
def find_a_coin(game, name):
    for event in (WELL, TREE, LANTERNS):
        if activities.of_type(game, event.activity):
            game.give(Kind.NormalItem, event.coin(), CURTAIN_CALL)


@purchase
def bring_coins(game, row):
    for event in (WELL, TREE, LANTERNS):
        with activities.of_purchase(game, event.activity) as activity:
            if activity:
                state = wishes(game, event)
                coins = min(COINS_A_PURCHASE, table(event.rules)[event.row].payTimes - state["bought"])
                state["bought"] += coins
                game.give(Kind.NormalItem, event.coin(), coins)


def well(game, kind):
    return "GC_Show_TreviInfo_List", {
        "type": kind, "buyGetTreviNum": wishes(game, WELL)["bought"], "globalTreviNum": total(game, WELL, COMMON),
        "personalTreviNum": total(game, WELL, OWN), "treviRewardBean": ladder(game, WELL, kind, "treviRewardId", "status"),
        "treviRankBean": ranking(game, WELL, "TreviRankBean", "treviNum") if kind == COMMON else []}


@rule
def CG_Show_TreviInfo_List(game, request):
    welcome(game, WELL)
    yield well(game, request.type)


@rule
def CG_Trevi_do(game, request):
    make(game, WELL, request.num)
    yield well(game, OWN)


@rule
def CG_Trevi_GetReward(game, request):
    reward = take(game, WELL, request.type, request.rewardId)
    yield well(game, request.type)
    yield reward


def answer_requests(event, name):
    """Makes the rules of an event. The tree and the lanterns differ only in the names of their messages, which all begin alike."""
    prefix = name[0].lower() + name[1:]

    def own(game):
        return f"GC_Show_Role_{name}_Info", {
            "buyChristmaNum": wishes(game, event)["bought"], "christmaNum": total(game, event, OWN),
            "christmaRewardList": ladder(game, event, OWN)}

    def show_own(game, request):
        welcome(game, event)
        yield own(game)

    def show_common(game, request):
        yield f"GC_Show_Server_{name}_Info", {
            "transactionId": request.transactionId, "christmaNum": total(game, event, OWN),
            "serverChristmaNum": total(game, event, COMMON), f"{prefix}RewardList": ladder(game, event, COMMON),
            f"{prefix}RankList": ranking(game, event, f"{name}RankInfo", "christmaNum")}

    def wish(game, request):
        make(game, event, request.num)
        yield own(game)

    def fetch(game, request):
        reward = take(game, event, request.type, request.rewardId)
        yield f"GC_Fecth_{name}_Reward", {"type": request.type, "rewardId": request.rewardId, "rewardState": TAKEN}
        yield reward

    for request, function in ((f"CG_Show_Role_{name}_Info", show_own), (f"CG_Show_Server_{name}_Info", show_common),
                              (f"CG_{name}_Trevi", wish), (f"CG_Fecth_{name}_Reward", fetch)):
        function.__name__ = request
        rule(function)


answer_requests(TREE, "Christma")
answer_requests(LANTERNS, "ChristmaParty")
