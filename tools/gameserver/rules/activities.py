"""Activities, which a player's file describes by id in the state `activities`."""
import contextlib
import copy
import functools

import kit
from kit import *
from rules import mail
from rules.functions import is_open

OPEN, READY, TAKEN, MISSED, PARTLY = range(5)  # an entry's rewardState; of the last kind, something is still left
DAILY = 1  # the resetType of an exchange
ACTIVITY = 1  # the activityType of a row of timeLimitedTemplateVO whose functionId is an activity's type
DOUBLE_REWARDS = 21  # a type of activity
BOXES = 470  # the same, which for all of its goals brings one of the rewards that it shows
VIP_PACKS, STAGE_PACKS, TOWER_PACKS = 9, 155, 208  # the same, of packs that open once the player has got far enough
TOTAL, ALL = 100, 200  # in a request, instead of an entry's id
CLAIMS, MEASURES, SHOWS, RENEWALS, LEFT, TITLES, TOTALS = {}, {}, {}, {}, {}, {}, {}
COUNTS = "paid", "throws", "day", "exchangeDay"  # what rules note in an activity itself, for one edition
MODEL = "reveller"  # the sample player for whom every event is on
PARAMS = {}  # by type: function(game) returns the `param` of its entry in the list
UNLISTED, LISTED = 0, 1  # the operType of an entry of the list


def claims(*types):
    """function(game, activity, entry, count) hands out the entries of these types of activities, and returns the
    rewards. Otherwise claim() does."""
    def add(function):
        CLAIMS.update(dict.fromkeys(types, function))
        return function
    return add


def measure(*goals):
    """function(game, activity) tells how far the player is with goals of these texts, or in these types of activities,
    whatever their texts say. The entries' `progress` is "text#target#reached"."""
    def add(function):
        MEASURES.update(dict.fromkeys(goals, function))
        return function
    return add


def total(name):
    """function(game) returns how much the player has ever done of what events count from their beginning on."""
    def add(function):
        TOTALS[name] = function
        return function
    return add


def totals(game):
    return {name: function(game) for name, function in TOTALS.items()}


def since_it_began(game, activity, name):
    """What has been added to a total in this edition, whether the player has looked at the event or not."""
    return TOTALS[name](game) - activity.get("before", {}).get(name, 0)


def shows(*types):
    """function(game, activity, fields) brings the fields of the answer that shows it up to date, each time before it
    is sent. They are empty if the player's file describes none."""
    def add(function):
        SHOWS.update(dict.fromkeys(types, function))
        return function
    return add


def renewed(type):
    """function(game, activity) makes what the player's answers hold of this type's event as it was in the beginning,
    when the next one begins."""
    def add(function):
        RENEWALS[type] = function
        return function
    return add


def left(*types, title=None):
    """function(game, activity) returns what the player has earned there and not collected, and marks it as taken. It
    comes by mail once the event has ended, under this title if no list names the event. Otherwise that is what the
    entries hold ready."""
    def add(function):
        LEFT.update(dict.fromkeys(types, function))
        TITLES.update(dict.fromkeys(types, title))
        return function
    return add


class Parcel(kit.Turn):
    """For what hands out rewards: it returns them, but the player has to open a mail first."""

    def __init__(self, game):
        self.__dict__ = game.__dict__

    def give(self, kind, id, count):
        return reward(kind, id, count)


def is_sold(entry):
    """Whether it costs money. Such an entry names its product; a "1" there only marks a collection."""
    return bool(entry.get("statusId")) or entry.get("jumpTo", "").isdigit() and entry["jumpTo"] != "1"


def choose(entry):
    """Where the player has not chosen his reward, it is the first that he could have had."""
    for place in entry.get("optionalItemLibList", []):
        if not place["itemReward"]["rewardCount"]:
            place["itemReward"] = place["itemRewardList"][0]


def for_all(activity, shown):
    """What comes once everything has been reached there."""
    shown["globalRewardState"] = TAKEN
    rewards = shown["globalRewardList"]
    day = min(this_day(), day_of(activity["endTime"] - 1))
    return [rewards[day % len(rewards)]] if activity["type"] == BOXES else rewards


def left_ready(game, activity):
    """The rewards that the player could have claimed and has not."""
    if "kind" not in activity:
        return []
    hand_out, parcel = claims_of(activity), Parcel(game)
    waiting = [entry for entry in entries(game, activity).values() if entry.get("rewardState") in (READY, PARTLY) and not is_sold(entry)]
    for entry in waiting:
        choose(entry)
    rewards = [each for entry in waiting for each in hand_out(parcel, activity, entry, 1)]
    shown = detail(game, activity)
    if shown.get("globalRewardState") == READY:
        rewards += parcel.give_all(for_all(activity, shown))
    return rewards


def title_of(activity):
    """Under which the player knows the event."""
    name = activity.get("activityName", "")
    if name:
        return f"{name}_01" if name.startswith("event_") else name
    return next((row.title for row in table("timeLimitedTemplateVO").where(activityType=ACTIVITY, functionId=activity["type"])),
                TITLES.get(activity["type"]))


def settle(game, ended):
    """Mails what was not collected in events that have ended. Those with a title send a mail of their own."""
    others = []
    for activity in ended:
        with game.at(activity["endTime"]):
            owed = game.step(LEFT.get(activity["type"], left_ready), activity, name=f"event {activity['activityId']}") or []
            rewards = [each for each in owed if each["rewardCount"]]
            title = title_of(activity)
            if rewards and title:
                mail.send(game, title, "Event_MailLeftText", summed(rewards))
            else:
                others += rewards
    if others:
        with game.at(max(activity["endTime"] for activity in ended)):
            mail.send(game, "Event_MailLeft", "Event_MailLeftText", summed(others))


@functools.lru_cache(maxsize=2)
def described(samples, player, minute):
    """All events in a sample player's files. Several often renew at once, and reading these takes longer than all else in that."""
    return samples.player(player)["state"].get("activities", {})


def as_described(game, id):
    """The event as the sample player's file has it, before anything was done in it."""
    return copy.deepcopy(described(game.player.samples, game.player.sample, now() // MINUTE).get(id, {}))


def renew(game, id, activity):
    """The next period, with the entries as they were in the beginning. Some events pause before it."""
    period = activity["endTime"] - activity["startTime"] + activity.get("pauseDays", 0) * DAY
    past = ((now() - activity["endTime"]) // period + 1) * period
    activity.update(startTime=activity["startTime"] + past, endTime=activity["endTime"] + past)
    for count in COUNTS:
        activity.pop(count, None)
    if "detail" in as_described(game, id):
        activity["detail"] = as_described(game, id)["detail"]
    if activity["type"] in RENEWALS:
        RENEWALS[activity["type"]](game, activity)


@functools.lru_cache(maxsize=8)
def turns(calendar, first, today):
    """What the calendar has today for a role whose life began on the `first` day: (its Turns, the day on which this one began)."""
    found = []
    for each in calendar:
        since = today - first - each.day + 1  # its first beginning
        begun = today - (since % each.every if each.every else since)
        if since >= 0 and today < begun + each.days:
            found.append((each, begun))
    return found


def begin_turn(game, turn, begun):
    """An event of the calendar, as the player has it who has all of them."""
    event = copy.deepcopy(described(game.player.samples, MODEL, now() // MINUTE)[turn.id])
    event.pop("before", None)  # nor is anything else done that he has done
    for entry in listed(event.get("detail", {})):
        entry.pop("rewardState", None)
    event.update(startTime=day_begins(begun), endTime=day_begins(begun + turn.days), renews=False, isNews=True)
    game.state("activities")[turn.id] = event
    if event["type"] in RENEWALS:
        RENEWALS[event["type"]](game, event)


def begin_turns(game):
    """Who can't use an event yet meets it once he can, or the next time. A journey to another zone shifts the days by less than one,
    which makes no new event of the last one."""
    held = game.state("activities")
    first = day_of(game.fields("GC_Loading_Role", "roleInfoBean")["creatTime"]) if game.player.calendar else 0
    for turn, begun in turns(game.player.calendar, first, this_day()):
        last = held.get(turn.id)
        had = last and (not turn.every or last["startTime"] >= day_begins(begun - 1) or last["endTime"] > now() or "isSettling" in last)
        if not had and (not turn.function or is_open(game, turn.function)):
            game.step(begin_turn, turn, begun, name=f"event {turn.id}")


def running(game):
    """The activities of this moment, by id. Those that have ended are settled, and begin anew if they do so."""
    ended = {id: activity for id, activity in game.state("activities").items()
             if activity["endTime"] <= now() and activity.get("settled") != activity["startTime"] and not game.goes_without(f"event {id}")}
    for activity in ended.values():  # what settles them looks for running ones, too, and for what was done in the last edition
        activity.update(settled=activity["startTime"], isSettling=True)
    try:
        settle(game, ended.values())
    finally:
        for activity in ended.values():
            del activity["isSettling"]
    for activity in game.state("activities").values():
        if activity["startTime"] > now():
            activity["isToCome"] = True
        elif activity.pop("isToCome", False):
            activity["isNews"] = True
    for id, activity in ended.items():
        activity["isNews"] = True
        if "renews" not in activity:  # an older save
            described = as_described(game, id)
            activity.update({"renews": False} | {name: described[name] for name in ("renews", "pauseDays") if name in described})
        if activity["renews"] and all(turn.id != id for turn in game.player.calendar):
            game.step(renew, id, activity, name=f"event {id}")
    begin_turns(game)
    for activity in game.state("activities").values():
        before = activity.get("before", {})  # a sample player may have done something already
        if before.get("edition") != activity["startTime"] <= now():
            done = {} if "edition" in before else before
            activity["before"] = totals(game) | game.state("totals") | done | {"edition": activity["startTime"]}
    return {each["activityId"]: each for each in game.state("activities").values() if each["startTime"] <= now() < each["endTime"]}


def of_type(game, type):
    """The running one, or None."""
    return next((each for each in running(game).values() if each["type"] == type), None)


@contextlib.contextmanager
def of_purchase(game, type):
    """The one in which a purchase counts, or None. It may have ended since the order, and then mails what that has added."""
    running(game)
    moment = game.moment or now()
    activity = next((each for each in game.state("activities").values()
                     if each["type"] == type and each["startTime"] <= moment < each["endTime"]), None) or of_type(game, type)
    yield activity
    if activity and activity["endTime"] <= now():
        settle(game, [activity])


def note_milestones(game, type, reached):
    """Notes when the player got so far, if packs of this type open there."""
    for row in table("GiftsTemplateVO").where(TypeID=type):
        if row.openCondition in reached:
            game.state("milestones").setdefault(str(type), {})[str(row.openCondition)] = now()


def reward_factor(game, fights):
    """By how much an event multiplies what these fights bring, by the name of the field that tells the client."""
    event = of_type(game, DOUBLE_REWARDS)
    return detail(game, event)[fights] or 1 if event else 1


def required(game, type):
    """The same for requests and purchases, which are refused where none runs."""
    activity = of_type(game, type)
    if not activity:
        raise Refused(GONE)
    return activity


def time_left(game, type):
    """Milliseconds; 0 where none runs, at which the game closes its screen."""
    activity = of_type(game, type)
    return activity["endTime"] - now() if activity else 0


def listed(fields):
    """All records in the fields of an answer, alone or in lists."""
    values = [each for value in fields.values() for each in (value if isinstance(value, list) else [value])]
    return [each for each in values if isinstance(each, dict)]


def edition(game, topic, activity):
    """A state for what the player does in an event, which is empty again when the event begins anew."""
    state, start = game.state(topic), activity["startTime"]
    if state.setdefault("edition", start) != start:
        state.clear()
        state["edition"] = start
    return state


def latest(game, topic, type):
    """The same for the event of this type that runs, or for the last one."""
    activity = of_type(game, type)
    return edition(game, topic, activity) if activity else game.state(topic)


def detail(game, activity):
    """The fields of the answer that shows it, to read and to change."""
    computed = activity["type"] in SHOWS
    fields = activity["detail"] if "detail" in activity else {} if computed else game.fields(activity["kind"])
    game.complete(game.lists.answers[activity["kind"]], fields)
    fields |= {name: activity[name] for name in ("activityId", "startTime", "endTime") if name in fields}
    if activity.get("exchangeDay") != this_day():
        activity["exchangeDay"] = this_day()
        for offer in listed(fields):
            if offer.get("resetType") == DAILY:
                offer["getExchangeTimes"] = 0
    if computed:
        SHOWS[activity["type"]](game, activity, fields)
    for entry in (each for each in listed(fields) if str(each.get("progress")).count("#") == 2):
        text, target, _ = entry["progress"].split("#")
        count = MEASURES.get(activity["type"]) or MEASURES.get(text)
        if count:
            reached = count(game, activity)
            entry["progress"] = f"{text}#{target}#{min(reached, int(target))}"
            entry["rewardState"] = entry["rewardState"] or int(reached >= int(target))
            entry["param"] = str(reached)
    return fields


def is_ready(game, type):
    """Whether something can be claimed there."""
    activity = of_type(game, type)
    return bool(activity) and (any(entry.get("rewardState") == READY and not is_sold(entry) for entry in entries(game, activity).values())
                               or "kind" in activity and detail(game, activity).get("globalRewardState") == READY)


def entries(game, activity):
    """Whatever can be claimed or bought, by the id that the client sends. An event with a screen of its own lists nothing."""
    if "kind" not in activity:
        return {}
    return {each.get("activityItemId", each.get("itemId")): each for each in listed(detail(game, activity))
            if "rewardState" in each or "canExchangeTimes" in each}


def claim(game, entry, count=1):
    """Once if it is a reward, `count` times if it is an exchange. Returns the rewards."""
    if "canExchangeTimes" in entry:
        entry["getExchangeTimes"] += count
        if entry["getExchangeTimes"] > entry["canExchangeTimes"]:
            raise Refused()
        for cost in entry["afterConsumeList"]:
            game.pay(cost["rewardKind"], cost["rewardId"], cost["rewardCount"] * count)
        return game.give_all(entry["itemRewardList"], count)
    if entry["rewardState"] != READY or is_sold(entry):
        raise Refused()
    entry["rewardState"] = TAKEN
    slots = entry.get("optionalItemLibList") or entry.get("giftPosList") or []
    if any(not slot["itemReward"]["rewardCount"] for slot in slots):
        raise Refused()
    return game.give_all(entry.get("itemRewardList") or [slot["itemReward"] for slot in slots])


def claims_of(activity):
    """The function that hands out its entries."""
    return CLAIMS.get(activity["type"], lambda game, activity, entry, count: claim(game, entry, count))


def claimed(game, activity, chosen, count=1):
    """The answers after some entries were claimed: how the activity is now, and what has come of it."""
    hand_out = claims_of(activity)
    rewards = [reward for entry in chosen for reward in hand_out(game, activity, entry, count)]
    yield activity["kind"], detail(game, activity)
    yield "GC_Sys_Reward", {"rewardList": summed(rewards)}


def told(game, chosen):
    """The fields of GC_Show_Activity for these activities, of which those that have ended leave the list."""
    listed = {field.name for field in game.lists.layout("ActivityList")}
    for activity in chosen:
        activity.pop("isNews", None)
        activity["operType"] = LISTED if activity["startTime"] <= now() < activity["endTime"] else UNLISTED
        if activity["type"] in PARAMS and activity["operType"] == LISTED:
            activity["param"] = game.step(PARAMS[activity["type"]])
    return {"activityList": [{name: value for name, value in each.items() if name in listed} for each in chosen]}


@at_login
def GC_Show_Activity(game):
    yield told(game, running(game).values())
    for activity in game.state("activities").values():
        activity.pop("isNews", None)  # whoever signs in has an empty list


@after("*")
def tell_of_changes(game, name):
    """Whoever has stayed learns of what has ended and of the next edition, too."""
    if not game.login.dots or "activities" not in game.player.state:  # the login is under way
        return
    runs = running(game)
    news = [each for each in game.state("activities").values() if each.get("isNews")]
    if news:  # with which others may change, too
        others = [each for each in runs.values() if each["type"] in PARAMS and not each.get("isNews")]
        news += [each for each in others if game.step(PARAMS[each["type"]]) != each.get("param")]
        game.push("GC_Show_Activity", told(game, news))


@after("*")
def note_totals(game, name):
    """An edition that the next request finds has begun with these."""
    if "activities" in game.player.state:
        game.state("totals").update(totals(game))


@after("CG_Sys_GetTime")
def settle_ended(game, name):
    running(game)


@rule
def CG_Show_ActivityDetail(game, request):
    """The request's line names a detail for every kind of activity. Each gets only its own."""
    activity = running(game).get(request.activityId)
    if not activity:
        raise Refused()
    if "kind" not in activity:  # it has a screen of its own, with answers of its own
        yield "GC_Show_ActivityDetail", {name: activity[name] for name in ("activityId", "startTime", "endTime")}
        return
    yield activity["kind"], detail(game, activity)


@rule
def CG_Get_ActivityReward(game, request):
    activity = running(game).get(request.activityId, {})
    entry = entries(game, activity).get(request.conditionId)
    if not entry or request.count < 0:
        raise Refused()
    yield "GC_Get_ActivityReward"
    yield from claimed(game, activity, [entry], request.count or 1)


@rule
def CG_Activity_GetReward(game, request):
    activity = of_type(game, request.activityType) or {}
    if "kind" not in activity:
        raise Refused()
    shown, every = detail(game, activity), entries(game, activity)
    if request.activityItemId == TOTAL and shown.get("globalRewardState") == READY:
        rewards = for_all(activity, shown)
        yield activity["kind"], shown
        yield "GC_Sys_Reward", {"rewardList": game.give_all(rewards)}
        return
    at_once = request.activityItemId in (ALL, activity["activityId"])
    chosen = [entry for id, entry in every.items()
              if id == request.activityItemId or at_once and entry.get("rewardState") in (READY, PARTLY) and not is_sold(entry)]
    if not chosen:
        raise Refused()
    yield from claimed(game, activity, chosen)
