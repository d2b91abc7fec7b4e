"""The war of airships: a crew with its ship and the parts on it meets others, for a score that brings something each day."""
import collections
import random

from kit import *
from rules import activities, formation, heroes, heroes_helpers, heroes_wardrobe, mail
from rules.functions import is_open
from rules.people import Player, contests, line_ups, opponents, population, replays, role_key, who
from rules.role import role

WAR, FAIR, FUNCTION = 491, 500, 258  # the types of its activity, and of the fair that has its entrance while it lasts
WON = 78  # the status of a won fight
CREW = "121"  # the battle type of its team
FIRST_SCORE, GAIN, LOSS = 1000, 25, 10
BEST_GAIN, WORST_LOSS, UNIT = 900, 200, 5  # what the first of all players gains in a war, what the last one loses, and the steps of both
LISTED = 31  # in the ranking
COINS, CONSOLATION = 60, 20  # for a fight
ATTACK, DEFENCE = 0, 1  # what a report is about
REMOVE = 2  # what a request does with a part; otherwise it is fitted
RAISED, RESET = 1, 2  # how talents have changed
DOT = 91
OPENS = 1  # why a client asks for the ship: its screen opens, and tells how the score has moved
TRIES, BOXES, PARTS, TALENTS = 1, 2, 3, 4  # what the parts of the dot call for
OPEN, READY, TAKEN = 0, 1, 2  # a box of the day
DAILY = (0, 40), (1000, 80), (1200, 140), (1500, 220)  # coins from this score on
FINAL = (0, 150), (1000, 300), (1200, 500), (1500, 900)  # the same for the whole war
RIVALS_SHIPS = 3  # levels that others have reached
FOES = 30  # who may attack at night
LEVEL_SHARE, GRADE_SHARE = 5, 2  # what each level of the ship, and each grade of a part on it, adds to the crew in per cent


def settings():
    return table("airShipConsTemplateVO")[1]


def price(text):
    return [int(part) for part in text.split(",")]


def challenges():
    """After how many fights the day's boxes open."""
    return price(settings().challengeNum)


def box_prize(need):
    return price(settings().challengeReward.split("|")[challenges().index(need)])


def known_day(game):
    """Of whoever hasn't looked yet, too."""
    return {"fights": 0, "taken": []} | game.state("plane_war_day", this_day)


def ship(game):
    """What outlasts a war."""
    state = game.state("airship")
    if "level" not in state:
        state.update(level=table("airShipLvlTemplateVO").rows[0].id, talents=[0, 0, 0], parts=[1, 3, 5], fitted=[], crystals=30, coins=500,
                     fuel=settings().physicalMax, fuelled=now())
    return state


def war(game):
    state = activities.edition(game, "plane_war", activities.required(game, WAR))
    if "score" not in state:
        state.update(score=FIRST_SCORE, seen=FIRST_SCORE, fought=0, batch=0, bought={}, foes=opponents.near(game, FOES))
    return state


def today(game):
    war(game)
    day = game.state("plane_war_day", this_day)
    if "fights" not in day:
        day.update(fights=0, taken=[], bought=0)
        go_on_until(game, this_day())
    return day


@after("CG_Sys_GetTime")
def day_ends(game, name):
    if "score" in game.state("plane_war") and activities.of_type(game, WAR):
        today(game)


def go_on_until(game, day):
    """With each day until this one comes what the score has brought and, in the night, another crew's attack. All this is for
    those who have fought in this war."""
    state = game.state("plane_war")
    for ended in mail.owed(game, state.get("day") or day, day) if state.get("fought") else ():
        post_prize(game, DAILY, state["score"], "Airship_MailDaily")
        be_attacked(game, day_begins(state["day"] + ended + 1) - HOUR)
    state["day"] = day


activities.PARAMS[WAR] = lambda game: f"{int(bool(activities.of_type(game, FAIR)))}|0|0"


@activities.left(WAR)
def war_ends(game, activity):
    """With the war's prize comes that of its last day."""
    state = game.state("plane_war")
    go_on_until(game, day_of(activity["endTime"]))
    if state.get("fought"):
        post_prize(game, FINAL, state["score"], "Airship_MailFinal")
    state.clear()
    return []


@closes("plane_war_day", this_day)
def send_boxes(game):
    mail.send_left(game, "function_rift_war",
                   [tuple(box_prize(box["rewardId"])) for box in boxes(known_day(game)) if box["state"] == READY])


def prize(bands, score):
    return next(coins for least, coins in reversed(bands) if score >= least)


def post_prize(game, bands, score, title):
    mail.send(game, title, title + "Text", [reward(Kind.PlaneWarCoin, 0, prize(bands, score))], f"{score:,}")


@holding(Kind.PlaneWarCoin)
def coins(game, kind, id, change):
    change_count(game, "coins", change)
    game.push(*shop(game))


@holding(Kind.PlaneWarUpstarMat)
def crystals(game, kind, id, change):
    """The screen that needs them asks for the ship."""
    change_count(game, "crystals", change)


@holding(Kind.PlaneWarEquipment)
def parts(game, kind, id, change):
    if change < 0 or id not in table("airShipArmsTemplateVO"):
        raise Refused()
    ship(game)["parts"] = sorted({*ship(game)["parts"], id})


def change_count(game, name, change):
    ship(game)[name] += change
    if ship(game)[name] < 0:
        raise Refused(NOT_ENOUGH)


# The ship.

def level(game):
    return table("airShipLvlTemplateVO")[ship(game)["level"]]


def free_points(game):
    return level(game).talentCumulative - sum(ship(game)["talents"])


def talents(points):
    return [{"talentId": table("airShipTalentLvlTemplateVO").where(talentId=kind, lvl=num)[0].id, "type": kind, "num": num}
            for kind, num in enumerate(points, 1)]


def talent_gains(points):
    """What these talents add to each hero on board, as their screen shows it."""
    gains = collections.Counter()
    for talent in talents(points):
        row = table("airShipTalentLvlTemplateVO")[talent["talentId"]]
        for number, value in (row.pro1, row.value1), (row.pro2, row.value2):
            gains[heroes_wardrobe.HERO_ATTRIBUTES[number]] += value
    return gains


def share(ship):
    """What a ship and its parts add to the attack and the health of its crew, in per cent."""
    return LEVEL_SHARE * ship["level"] + GRADE_SHARE * sum(table("airShipArmsTemplateVO")[part["partId"]].trait for part in ship["fitted"])


def crew(game):
    return [heroes.find(game, key) for _, key in sorted(formation.line_up(game, CREW).items())]


def carried(team, ship, statues):
    """A crew with what the ship adds to it. The statues are those that help it."""
    gains, more = talent_gains(ship["talents"]), share(ship)
    for hero in team:
        stronger = hero | {name: hero[name] * (100 + more) // 100 for name in ("hp", "attack")}
        stronger |= {name: stronger[name] + gain for name, gain in gains.items()}
        before, after = (heroes_helpers.helped(heroes.power(each), statues, 0) for each in (hero, stronger))
        yield stronger | {"fightPower": hero["fightPower"] + after - before}


def on_board(game):
    return list(carried(crew(game), ship(game), heroes_helpers.woken(game)))


def rivals_ship(key):
    """Others have one of the first. On every other one a part is fitted."""
    row, chance = table("airShipLvlTemplateVO").rows[key // population.STEP % RIVALS_SHIPS], random.Random(f"airship {key}")
    seats = chance.sample(sorted(slots(row).items()), chance.randrange(2))
    return {"level": row.id, "talents": [row.talentCumulative // 3] * 3, "fitted": [
        on_seat(seat, table("airShipArmsTemplateVO").where(armsType=kind, armsSubtype=group)[0]) for (kind, seat), group in seats]}


def rivals_crew(game, key, moment=None):
    """No airship carries more than the player's."""
    person = who(game, key, moment)
    return list(carried(person.team[:settings().heroNum], rivals_ship(key), person.statues))


def power(game, key=None):
    """With which it fights: the ship is in its heroes' values."""
    is_own = key in (None, role(game)["roleKey"])
    return line_ups.power(on_board(game) if is_own else rivals_crew(game, key))


def refuel(game):
    state = ship(game)
    state["fuel"], state["fuelled"] = regained(state["fuel"], state["fuelled"], settings().physicalTime, settings().physicalMax)
    return state


# What the player sees.

@rule
def CG_Show_CrossPlane_Info(game, request):
    """Scores are counted in no time, so no midnight closes the war."""
    day, state, own = today(game), war(game), refuel(game)
    changed = state["score"] - state["seen"]
    if request.showType == OPENS:
        state["seen"] = state["score"]
    yield "GC_Show_CrossPlane_Info", {
        "showType": request.showType, "planeId": own["level"], "physical": own["fuel"], "physicalBuyTime": day["bought"],
        "changeScore": changed, "rank": standing(game).place, "score": state["score"], "dareNum": day["fights"],
        "fightPower": power(game), "lastPhysicalTime": own["fuelled"], "lastFightTime": state["fought"],
        "crossPlaneTalentList": talents(own["talents"]), "crossPlaneTaskList": boxes(day)}


def boxes(day):
    """Each opens after so many fights of the day."""
    def state(need):
        if need in day["taken"]:
            return TAKEN
        return READY if day["fights"] >= need else OPEN

    return [{"rewardId": need, "state": state(need)} for need in challenges()]


@rule
def CG_CrossPlane_Host(game, request):
    own = ship(game)
    yield "GC_CrossPlane_Host", {
        "planeId": own["level"], "fightPower": power(game), "planeStarNum": own["crystals"], "talentNum": free_points(game),
        "rewardDataList": [reward(Kind.PlaneWarEquipment, part, 1) for part in own["parts"]],
        "crossPlaneTalentList": talents(own["talents"]), "crossPlanePartList": own["fitted"]}


@rule
def CG_Show_Plane_Detail(game, request):
    key, own = role_key(game, request.uniqueHumanId), ship(game)
    if key == role(game)["roleKey"]:
        team = on_board(game) or [heroes.owned(game)[0]]
    else:
        team, own = rivals_crew(game, key), rivals_ship(key)
    sums = {name: sum(hero.get(name, 0) for hero in team) for name in ("attack", "armor", "hp")}
    means = {name: sum(hero.get(name, 0) for hero in team) // len(team) for name in ("crit", "dodge")}
    yield "GC_Show_Plane_Detail", {
        "uniqueHumanId": request.uniqueHumanId, "planeId": own["level"], "fightPower": line_ups.power(team),
        "crossPlaneTalentList": talents(own["talents"]), "crossPlanePartList": own["fitted"],
        "heroAttributeBean": sums | means | {"speed": 100 + talent_gains(own["talents"])["speed"]} | {"fightPower": line_ups.power(team)}}


def standing(game):
    """All begin a war with the same score, and win or lose on each of its days. The player has a place once he has fought."""
    activity, others = activities.required(game, WAR), population.everybody(game)
    start, end = activity["startTime"], activity["endTime"]
    won = contests.have_done(game, contests.Contest("plane war", start, end, BEST_GAIN + WORST_LOSS, len(others), unit=UNIT), others)
    scores = {key: FIRST_SCORE + more - int(WORST_LOSS * contests.progress(key, start, end)) // UNIT * UNIT for key, more in won.items()}
    return contests.standing(game, scores | {role(game)["roleKey"]: war(game)["score"] if war(game)["fought"] else 0}, LISTED)


@rule
def CG_Show_CrossPlane_Rank(game, request):
    ranked, record = standing(game), "CrossPlaneRankNData"
    entries = [entry | {"fightPower": power(game, entry["uniqueHumanId"])} for entry in contests.ranking(game, record, ranked.listed)]
    yield "GC_Show_CrossPlane_Rank", {
        "myCrossPlaneRank": Player(game).shown(record, rank=ranked.place, score=war(game)["score"], fightPower=power(game)),
        "crossPlaneRankList": entries, "finalRewardList": prizes(FINAL), "dailyRewardList": prizes(DAILY)}


def prizes(bands):
    """The coins that each band of scores brings. It ends where the next one begins."""
    ends = [least for least, _ in bands[1:]] + [100_000]
    return [{"startScore": least, "endScore": end - 1, "rewardDataList": [reward(Kind.PlaneWarCoin, 0, coins)]}
            for (least, coins), end in zip(bands, ends)]


# Fights.

def settle(game, won):
    """Changes the score after a fight, and returns by how much."""
    state = game.state("plane_war")
    change = GAIN if won else -min(LOSS, state["score"])
    state["score"] += change
    return change


def be_attacked(game, moment):
    """It ends the same whenever the player looks."""
    if not crew(game):
        return
    key = random.Random(f"airship {moment}").choice(game.state("plane_war").get("foes") or opponents.near(game, FOES))
    report = replays.challenge(game, role(game)["roleKey"], WON, rivals_crew(game, key, moment), on_board(game), by=key, moment=moment,
                               kind=DEFENCE, rival=key)
    report.update(change=settle(game, not report["won"]), time=max(game.state("plane_war")["fought"], moment))


@rule
def CG_CrossPlane_Fight(game, request):
    state, day, own = war(game), today(game), refuel(game)
    if not crew(game) or now() < state["fought"] + settings().coolingTime:
        raise Refused()
    if own["fuel"] < settings().physicalDeduction:
        raise Refused(NOT_ENOUGH)
    if own["fuel"] >= settings().physicalMax:
        own["fuelled"] = now()
    own["fuel"] -= settings().physicalDeduction
    day["fights"] += 1
    state.update(fought=now(), batch=state["batch"] + 1)
    key = opponents.matched(game, 1, state["batch"])[0]
    report = replays.challenge(game, key, WON, on_board(game), rivals_crew(game, key), kind=ATTACK, rival=key)
    report["change"] = settle(game, report["won"])
    state["seen"] = state["score"]  # the result tells of it
    yield "GC_CrossPlane_Fight", {"changeScore": report["change"], "score": state["score"]}
    yield from replays.outcome(game, report, [game.give(Kind.PlaneWarCoin, 0, COINS if report["won"] else CONSOLATION)])


@rule
def CG_Show_CrossPlane_Report(game, request):
    today(game)
    yield "GC_Show_CrossPlane_Report", {"crossPlaneReportList": [
        who(game, report["rival"]).shown(
            "CrossPlaneReportRData", "enemy", combatBackKey=str(report["id"]), battleTime=report["time"], reportType=report["kind"],
            isWin=int(report["won"] == (report["kind"] == ATTACK)), changeScore=report["change"])
        for report in replays.reports(game, WON)[:settings().personalBattleNum]]}


@rule
def CG_CrossPlane_PlayReport(game, request):
    yield from replays.watch(game, WON, request.combatBackKey, "GC_CrossPlane_PlayReport")


@rule
def CG_Buy_physical(game, request):
    day, own = today(game), refuel(game)
    if day["bought"] >= settings().physicalDailyNum:
        raise Refused()
    game.pay(*price(settings().physicalPrice))
    day["bought"] += 1
    own["fuel"] += 1
    yield "GC_Buy_physical", {"physical": own["fuel"], "physicalBuyTime": day["bought"], "lastPhysicalTime": own["fuelled"]}


@rule
def CG_Fetch_Daily_Reward(game, request):
    day = today(game)
    if {"rewardId": request.rewardId, "state": READY} not in boxes(day):
        raise Refused()
    day["taken"].append(request.rewardId)
    yield "GC_Fetch_Daily_Reward", {"crossPlaneTaskList": boxes(day)}
    yield "GC_Sys_Reward", {"rewardList": [game.give(*box_prize(request.rewardId))]}


# What the player changes.

@rule
def CG_CrossPlane_Battle(game, request):
    formation.save(game, CREW, request.heroKeys)
    if not 1 <= len(crew(game)) <= settings().heroNum:
        raise Refused()
    yield "GC_CrossPlane_Battle", {"fightPower": power(game)}


def show_talents(game, change):
    return "GC_Update_CrossPlane_talent", {"type": change, "fightPower": power(game), "talentNum": free_points(game),
                                           "crossPlaneTalentList": talents(ship(game)["talents"])}


@rule
def CG_CrossPlane_UpTalent(game, request):
    points, most = ship(game)["talents"], (settings().talent1Max, settings().talent2Max, settings().talent3Max)
    for wanted in request.crossPlaneTalentList:
        if not 1 <= wanted["type"] <= len(points) or wanted["num"] < 0:
            raise Refused()
        points[wanted["type"] - 1] += wanted["num"]
    if free_points(game) < 0 or any(spent > limit for spent, limit in zip(points, most)):
        raise Refused()
    yield show_talents(game, RAISED)


@rule
def CG_CrossPlane_Talent_Reset(game, request):
    if not sum(ship(game)["talents"]):
        raise Refused()
    game.pay(*price(settings().talentReset))
    ship(game)["talents"] = [0, 0, 0]
    yield show_talents(game, RESET)


@rule
def CG_CrossPlane_UpStar(game, request):
    now_on = level(game)
    if not now_on.nextID:
        raise Refused()
    game.pay(now_on.starType, now_on.starId, now_on.starNum)
    own = ship(game)
    own["level"] = now_on.nextID
    yield "GC_CrossPlane_UpStar", {"planeId": own["level"], "fightPower": power(game), "planeStarNum": own["crystals"],
                                   "talentNum": free_points(game)}


def slots(row):
    """The group of parts that each place of a ship of this level takes, by type and seat."""
    rules = settings()
    groups = (rules.mainGunTypeId, row.mainGunNum), (rules.auxiliarGunTypeId, row.auxiliarGunNum), (rules.armorTypeId, row.armorNum)
    places = {}
    for kind, (fitting, open_seats) in enumerate(groups, 1):
        for seat, group in enumerate(fitting[:open_seats], 1):
            places[kind, seat] = group
    return places


def on_seat(seat, part):
    return {"partId": part.id, "partSeat": seat, "type": part.armsType, "sonType": part.armsSubtype}


@rule
def CG_CrossPlane_Equip_Part(game, request):
    own, places = ship(game), slots(level(game))
    for place in request.crossPlanePartList:
        kind, seat = place["type"], place["partSeat"]
        if (kind, seat) not in places:
            raise Refused()
        own["fitted"] = [part for part in own["fitted"] if (part["type"], part["partSeat"]) != (kind, seat)]
        if request.type == REMOVE:
            continue
        part = table("airShipArmsTemplateVO").get(place["partId"])
        if not part or part.id not in own["parts"] or any(each["partId"] == part.id for each in own["fitted"]):
            raise Refused()
        if (part.armsType, part.armsSubtype) != (kind, places[kind, seat]):
            raise Refused()
        own["fitted"].append(on_seat(seat, part))
    yield "GC_CrossPlane_Equip_Part", {"type": request.type, "crossPlanePartList": own["fitted"]}


def lacks_a_part(game):
    """Whether one that lies about would fit into an empty place."""
    own = ship(game)
    fitted = {each["partId"] for each in own["fitted"]}
    taken = {(each["type"], each["partSeat"]) for each in own["fitted"]}
    spare = [table("airShipArmsTemplateVO")[part] for part in own["parts"] if part not in fitted]
    wanted = {(kind, group) for (kind, seat), group in slots(level(game)).items() if (kind, seat) not in taken}
    return any((part.armsType, part.armsSubtype) in wanted for part in spare)


@dot(DOT)
def something_waits(game):
    if not activities.of_type(game, WAR) or not is_open(game, FUNCTION):
        return dict.fromkeys((TRIES, BOXES, PARTS, TALENTS), False)
    day = known_day(game)
    return {TRIES: day["fights"] < challenges()[-1] and refuel(game)["fuel"] >= settings().physicalDeduction,
            BOXES: any(box["state"] == READY for box in boxes(day)), PARTS: lacks_a_part(game), TALENTS: free_points(game) > 0}


# The shop.

def offer(game, row):
    """A part is sold once."""
    has_part = row.commodityType == Kind.PlaneWarEquipment and row.commodityId in ship(game)["parts"]
    return {"shopId": row.id, "buyNum": row.limitedQuantity if has_part else war(game)["bought"].get(str(row.id), 0)}


def shop(game):
    return "GC_Show_CrossPlane_Shop", {"planeCoin": ship(game)["coins"], "crossPlaneShopList": [
        offer(game, row) for row in table("airShipshopTemplateVO").rows]}


@rule
def CG_Show_CrossPlane_Shop(game, request):
    yield shop(game)


@rule
def CG_CrossPlane_Buy_Item(game, request):
    row = table("airShipshopTemplateVO").get(request.shopId)
    if not row or offer(game, row)["buyNum"] >= row.limitedQuantity:
        raise Refused()
    game.pay(row.priceityType, row.priceityId, row.priceityNum)
    war(game)["bought"][str(row.id)] = offer(game, row)["buyNum"] + 1
    bought = game.give(row.commodityType, row.commodityId, row.commodityNum)
    yield "GC_CrossPlane_Buy_Item", {"planeCoin": ship(game)["coins"], "rewardData": bought, "crossPlaneShopList": offer(game, row)}
    yield "GC_Sys_Reward", {"rewardList": [bought]}
