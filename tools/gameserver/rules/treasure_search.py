"""The treasure search: tasks bring pieces of a map, which is crossed row by row, and points for a shop."""
import random

from kit import *
from rules import activities, campaign, mail
from rules.charge import purchase
from rules.role import role

EVENT, DOT = 467, 69  # a type of activity, and its dot
TRADING = DAY  # how long the trade stays open after the tasks
UNDER_WAY, READY, TAKEN = 0, 1, 2  # the state of a task
VISITS, IDLE, RECRUITS, GEMS, STAGES = 1, 2, 3, 4, 5  # kinds of tasks
COUNTED = {"CG_Get_On_Hook_Reward": IDLE, campaign.STAGE_WON: STAGES}
ROWS = 1, 2, 3, 4, 3, 4, 3, 4, 3, 4, 3, 2, 1  # cells in each
START, END = 9, 8  # what is on the first and on the last cell
FIRST, LAST = 101, 1301  # their positions: a hundred for each row, and the column
CHOICE, CHOICES = 2, 3  # the eventType of a cell where the player chooses, and of how many things
GIFTS, TRADE = 1, 2  # the shops
MONEY = 3  # the shopType of goods that are sold for money
TRADED = [  # the thing, its price in points, how often it can be bought
    ((Kind.NormalItem, 201, 1), 30, 10), ((Kind.NormalItem, 202, 1), 90, 5), ((Kind.NormalItem, 104, 10), 40, 10),
    ((Kind.Diamond, 0, 100), 60, 5), ((Kind.NormalItem, 110, 5), 50, 10), ((Kind.Hero, 10135, 1), 500, 1)]
REBATE = 8000  # what is left of the price of one of them each day


def event(game):
    """The running one, or the last."""
    found = next((each for each in game.state("activities").values() if each["type"] == EVENT), None)
    if not found:
        raise Refused()
    return found


def search(game):
    state = activities.edition(game, "treasure_search", event(game))
    for name, empty in (("taken", []), ("counts", {}), ("days", []), ("bought", {}), ("points", 0), ("searches", 0)):
        state.setdefault(name, empty)
    return state


def tasks_end(game):
    return event(game)["endTime"] - TRADING


def require_tasks(game):
    if tasks_end(game) <= now():
        raise Refused()


def reached(game, kind):
    """How much the player has done for the tasks of a kind."""
    state = search(game)
    if kind == VISITS:
        if this_day() not in state["days"] and now() < tasks_end(game):
            state["days"].append(this_day())
        return len(state["days"])
    if kind == GEMS:
        return activities.since_it_began(game, event(game), "gems spent")
    if kind == RECRUITS:
        return activities.since_it_began(game, event(game), "recruits")
    return state["counts"].get(str(kind), 0)


@after(*COUNTED)
def count(game, request):
    if activities.of_type(game, EVENT):
        counts, kind = search(game)["counts"], str(COUNTED[request])
        counts[kind] = counts.get(kind, 0) + 1


def task(game, row):
    done = reached(game, row.missionType)
    state = TAKEN if row.id in search(game)["taken"] else READY if done >= row.times else UNDER_WAY
    return {"taskId": row.id, "taskProgress": min(done, row.times), "fetchState": state}


def pieces(game):
    """Of the map: one for each task whose reward was taken, and none left over from the last search."""
    needed = table("treasureSecretContentTemplateVO")[1].demandNumber
    return max(min(len(search(game)["taken"]), needed) - needed * search(game)["searches"], 0)


def map_waits(game):
    """It is complete, or was left half-way."""
    return "map" in search(game) or pieces(game) >= table("treasureSecretContentTemplateVO")[1].demandNumber


def shown(game):
    return "GC_Show_Treasure", {
        "endTime": event(game)["endTime"], "buyTime": tasks_end(game), "isTreasure": int("map" in search(game)),
        "fragmentNum": pieces(game), "treasureTaskList": [task(game, row) for row in table("treasureSecretTaskTemplateVO").rows]}


@rule
def CG_Show_Treasure(game, request):
    yield shown(game)


@rule
def CG_Fetch_Task_Reward(game, request):
    row = table("treasureSecretTaskTemplateVO").get(request.taskId)
    require_tasks(game)
    if not row or task(game, row)["fetchState"] != READY:
        raise Refused()
    search(game)["taken"].append(row.id)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)}
    yield shown(game)


@activities.left(EVENT)
@after("CG_Sys_GetTime")
def end_tasks(game, _):
    """What lies on the map's way comes home all the same, walked or not."""
    held = any(each["type"] == EVENT for each in game.state("activities").values())
    state = search(game) if held and tasks_end(game) <= now() else {"over": True}
    if "over" in state:
        return []
    ready = [row for row in table("treasureSecretTaskTemplateVO").rows if task(game, row)["fetchState"] == READY]
    state["over"] = True
    state["taken"] += [row.id for row in ready]
    found = []
    if map_waits(game):
        found = whole_way(state.pop("map", None) or new_map(game))
        state["searches"] += 1
    things = [reward(*each) for row in ready for each in row.rewards] + found
    if event(game)["endTime"] <= now():  # and so is the trade
        things = [each for each in things if each["rewardKind"] != Kind.SearchTreasureScore]
    mail.send_left(game, "function_treasure_search", things)
    return []


@dot(DOT)
def reward_waits(game):
    """Of a task, or at the end of the map."""
    return bool(activities.of_type(game, EVENT)) and tasks_end(game) > now() and (map_waits(game) or any(
        task(game, row)["fetchState"] == READY for row in table("treasureSecretTaskTemplateVO").rows))


@holding(Kind.SearchTreasureScore)
def points(game, kind, id, change):
    search(game)["points"] += change
    if search(game)["points"] < 0:
        raise Refused(NOT_ENOUGH)


def bought(game, shop, id):
    return search(game)["bought"].get(f"{shop} {id}", 0)


def gifts(game):
    """Of the goods of one place, the first that isn't sold."""
    places = {}
    for good in table("treasureShopTemplateVO").rows:
        places.setdefault(good.itemPosition, []).append(good)
    offered = []
    for goods in places.values():
        left = [good for good in goods if not bought(game, GIFTS, good.id)]
        offered.append(left[0] if left else goods[-1])
    return "GC_Show_Help_Mall", {"refreshTime": tasks_end(game), "helpMallList": [
        {"goodId": good.id, "buyCount": bought(game, GIFTS, good.id), "isFinish": bought(game, GIFTS, good.id)} for good in offered]}


def rebate(id):
    return REBATE if this_day() % len(TRADED) + 1 == id else WHOLE


def trade(game):
    return "GC_Show_Brave_Mall", {"endTime": event(game)["endTime"], "cashNum": search(game)["points"], "braveMallList": [
        {"goodId": id, "buyCount": bought(game, TRADE, id), "limitCount": limit, "price": price * rebate(id) // WHOLE,
         "rebate": rebate(id) % WHOLE, "rewardData": reward(*thing)}
        for id, (thing, price, limit) in enumerate(TRADED, 1)]}


@rule
def CG_Show_Help_Mall(game, request):
    require_tasks(game)
    yield gifts(game)


@rule
def CG_Show_Brave_Mall(game, request):
    yield trade(game)


def hand_out(game, shop, id, thing):
    search(game)["bought"][f"{shop} {id}"] = bought(game, shop, id) + 1
    return "GC_Sys_Reward", {"rewardList": game.give_all([thing])}


@rule
def CG_Buy_Mall_Good(game, request):
    if request.buyCount != 1 or event(game)["endTime"] <= now():
        raise Refused()
    if request.mallType == TRADE:
        if not 0 < request.goodId <= len(TRADED):
            raise Refused()
        thing, price, limit = TRADED[request.goodId - 1]
        if bought(game, TRADE, request.goodId) >= limit:
            raise Refused()
        game.pay(Kind.SearchTreasureScore, 0, price * rebate(request.goodId) // WHOLE)
        yield hand_out(game, TRADE, request.goodId, thing)
        yield trade(game)
        return
    require_tasks(game)
    good = table("treasureShopTemplateVO").get(request.goodId)
    offered = [each["goodId"] for each in gifts(game)[1]["helpMallList"] if not each["isFinish"]]
    if not good or good.shopType == MONEY or good.id not in offered:
        raise Refused()
    game.pay(good.shopType, 1 if good.shopType == Kind.Silver else 0, good.payShop)
    yield hand_out(game, GIFTS, good.id, (good.itemType, good.itemId, good.itemCount))
    yield gifts(game)


@purchase
def buy_parcel(game, product):
    goods = [good for good in table("treasureShopTemplateVO").where(shopType=MONEY, payShop=product.statusID)
             if not bought(game, GIFTS, good.id)]
    for good in goods:
        require_tasks(game)
        game.push(*hand_out(game, GIFTS, good.id, (good.itemType, good.itemId, good.itemCount)))
        game.push(*gifts(game))
    return bool(goods)


def found(event_row, lot):
    """Something from the event's box."""
    box = table("treasuresecrEventBoxTemplateVO").where(rewardBox=event_row.rewardBox)
    count = CHOICES if event_row.eventType == CHOICE else 1
    things = []
    while box and len(things) < count:
        thing = lot.choices(box, [each.rewardWeight for each in box])[0]
        box.remove(thing)
        things.append(reward(thing.itemType, thing.itemId, thing.itemCount) | {"param": str(len(things) + 1)})
    return things


def treasure(lot):
    """One of the prizes that the screen shows, of which the last is rare."""
    prizes = table("treasureSecretContentTemplateVO")[1].exhibited
    weights = [5] * (len(prizes) - 1) + [1]
    return [reward(*lot.choices(prizes, weights)[0]) | {"param": "1"}]


def new_map(game):
    """The same whenever the player looks, or if he never does."""
    lot = random.Random(f"{role(game)['roleKey']} {day_of(event(game)['startTime'])} {search(game)['searches']}")
    events = [row for row in table("treasureSecrEventTypeTemplateVO").rows if row.rewardWeight]
    cells = []
    for row, length in enumerate(ROWS, 1):
        for column in range(1, length + 1):
            position = row * 100 + column
            kind = {FIRST: START, LAST: END}.get(position) or lot.choices(events, [each.rewardWeight for each in events])[0].id
            cells.append({"posId": position, "eventId": kind, "state": int(position == FIRST),
                          "rewardData": treasure(lot) if kind == END else found(table("treasureSecrEventTypeTemplateVO")[kind], lot)})
    return {"currentPos": FIRST, "rewardList": [], "secretMapList": cells}


@rule
def CG_Show_Secret_Map(game, request):
    state = search(game)
    require_tasks(game)
    if not map_waits(game):
        raise Refused()
    if "map" not in state:
        state["map"] = new_map(game)
    yield "GC_Show_Secret_Map", state["map"]


def ahead(position):
    """The cells of the next row that can be reached from here."""
    row, column = divmod(position, 100)
    if row == len(ROWS):
        return []
    columns = (column, column - 1) if ROWS[row] < ROWS[row - 1] else (column, column + 1)
    return [(row + 1) * 100 + each for each in columns if 1 <= each <= ROWS[row]]


def whole_way(walk):
    """What was found on the way, and what lies on the rest of it: who has the whole map doesn't lose the treasure at its end."""
    cells, position, things = {cell["posId"]: cell for cell in walk["secretMapList"]}, walk["currentPos"], list(walk["rewardList"])
    while further := ahead(position):
        position = further[0]
        kind = table("treasureSecrEventTypeTemplateVO")[cells[position]["eventId"]].eventType
        things += cells[position]["rewardData"][:1 if kind == CHOICE else None]
    return things


@rule
def CG_Fetch_Event_Reward(game, request):
    state = search(game)
    walk = state.get("map")
    require_tasks(game)
    if not walk:
        raise Refused()
    if request.walkPos == 0:
        if walk["currentPos"] != LAST:
            raise Refused()
        game.give_all(walk["rewardList"])
        del state["map"]
        state["searches"] += 1
        yield shown(game)
        return
    if request.walkPos not in ahead(walk["currentPos"]):
        raise Refused()
    cell = next(each for each in walk["secretMapList"] if each["posId"] == request.walkPos)
    things = cell["rewardData"]
    if table("treasureSecrEventTypeTemplateVO")[cell["eventId"]].eventType == CHOICE:
        things = [each for each in things if each["param"] == str(request.rewardId)]
        if not things:
            raise Refused()
    cell["state"] = 1
    walk["currentPos"] = request.walkPos
    walk["rewardList"] = summed(walk["rewardList"] + things)
    yield "GC_Show_Secret_Map", walk
