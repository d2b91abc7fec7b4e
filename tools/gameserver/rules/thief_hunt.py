"""The thief hunt: four teams chase the same thieves one after the other. The player belongs to one, draws strength for it, and hits
with that."""
import bisect
import random

from kit import *
from rules import activities, mail
from rules.charge import purchase
from rules.people import contests, population, who
from rules.role import role

EVENT = 485  # a type of activity
SHOP_DOT, FREE_DRAW_DOT = 93, 94
PACES = 3200, 3000, 2900, 2800  # what the others of a team do to the thieves in an hour
COUNTING = 10 * MINUTE  # at the end of each of the hunt's days
DRUM, HONEY, PEBBLES = 1, 2, 3  # items, and their effects
FRESH_LEGS = 4  # the effect with which each further day of the hunt begins
UNHEARD, NOT_NOW = 201, -2194  # answers to an item that has no effect: by bad luck, or because enough are at work
HIT, CAUGHT, BY_PLAYER, RESTED, HONEY_LEFT, WARNED = 1, 2, 4, 5, 6, 8  # kinds of records
WARNED_EVERY = 4 * HOUR  # by other teams, with their pebbles
RECORDS, OTHERS_RECORDS = 40, 9
BEST_OF_A_DAY = 30_000  # strength of the first one in a team
FREE, GOLD, GEMS, MONEY = 4, 1, 2, 3  # how goods are paid
SPOILS = [(Kind.Silver, 1, 15000), (Kind.NormalItem, 201, 1)]  # of each hit
CONSOLATION = (Kind.Silver, 1, 4000)
LEAST_FACTOR = 2000  # of a hit, however many pebbles there are; in the same shares as WHOLE
OF_DAY, OF_TEAMS = 1, 2  # the mode of a prize: for the strongest of a day, for the teams at the end
# What a draw may bring. The player chooses one prize of each pool, and gets the consolation where he has not.
POOLS = [[(Kind.NormalItem, 202, 1), (Kind.NormalItem, 1002, 10), (Kind.Diamond, 0, 40)],
         [(Kind.NormalItem, 201, 2), (Kind.NormalItem, 103, 10), (Kind.NormalItem, 204, 2)],
         [(Kind.NormalItem, 104, 10), (Kind.NormalItem, 110, 3), (Kind.NormalItem, 109, 5)],
         [(Kind.Silver, 1, 30000), (Kind.NormalItem, 111, 15), (Kind.HeroExp, 0, 20000)],
         [(Kind.Diamond, 0, 20), (Kind.NormalItem, 210, 2), (Kind.NormalItem, 1003, 1)],
         [(Kind.NormalItem, 210, 1), (Kind.Silver, 1, 20000), (Kind.NormalItem, 104, 5)]]


def running(game):
    return activities.required(game, EVENT)


def known(game, activity):
    """What this edition of the hunt has seen of the player. The loot that he has chosen stays for the next one."""
    chosen = game.state("thief_hunt").get("chosen", {})
    state = activities.edition(game, "thief_hunt", activity)
    state["chosen"] = chosen
    for name, value in {"team": 0, "strength": 0, "free": 0, "items": {"1": 1, "2": 1, "3": 1}}.items():
        state.setdefault(name, value)
    for name in ("dealt", "effects", "bought", "days"):
        state.setdefault(name, {})
    for name in ("gains", "records", "paid"):
        state.setdefault(name, [])
    return state


def hunter(game):
    """The same for whoever has drawn a team."""
    state = known(game, running(game))
    if not state["team"]:
        raise Refused()
    return state


def thieves():
    return table("TumblingBossTemplateVO").rows


def teams():
    return [row.id for row in table("TumblingTeamTemplateVO").rows]


def others_of(game, team):
    """Each of the player's server belongs to one team."""
    return [key for key in population.at_home(game) if teams()[contests.team_of(key, "thief hunt", len(teams()))] == team]


def pace(activity, team):
    """Each hunt has another favourite."""
    return random.Random(f"paces {day_of(activity['startTime'])}").sample(PACES, len(PACES))[teams().index(team)]


def damage_of(game, activity, team, moment=None):
    """Until now or a moment. The others of the team strike once a minute."""
    state, until = known(game, activity), min(moment or now(), activity["endTime"])
    later = sum(each["operationValue"] for each in state["records"]
                if team == state["team"] and each["operationType"] == HIT and each.get("time", 0) > until)
    return pace(activity, team) * ((until - activity["startTime"]) // MINUTE) // 60 + state["dealt"].get(str(team), 0) - later


def chased(game, activity, team, moment=None):
    """The thief whom a team is after, now or at a moment, and what it has done to him."""
    damage = damage_of(game, activity, team, moment)
    for thief in thieves()[:-1]:
        if damage < thief.bossHp:
            return thief.id, damage
        damage -= thief.bossHp
    return thieves()[-1].id, damage


def by_damage(game, activity):
    return sorted(teams(), key=lambda team: -damage_of(game, activity, team))


def lasts(effect):
    return table("TumblingBuffTemplateVO")[effect].continued * MINUTE


def warnings(activity, team):
    """(when, by which team, the chance that decides by whom) others have thrown pebbles today at the thief whom this team is after."""
    for begins in range(day_began(activity), now(), WARNED_EVERY):
        chance = random.Random(f"pebbles {begins // HOUR}")
        moment = begins + chance.randrange(WARNED_EVERY)
        if moment <= now():
            yield moment, chance.choice([each for each in teams() if each != team]), chance


def effects(game, state, team, thief):
    activity, running_ones = running(game), state["effects"].setdefault(f"{team}-{thief}", {})
    if day_of_hunt(activity) > 1:
        running_ones[str(FRESH_LEGS)] = day_began(activity) + lasts(FRESH_LEGS), 1
    ends = [moment + lasts(PEBBLES) for moment, *_ in warnings(activity, team)
            if team == state["team"] and chased(game, activity, team, moment)[0] == thief]
    if ends:
        running_ones[str(PEBBLES)] = ends[-1], sum(end > now() for end in ends)
    for id in [id for id, (end, _) in running_ones.items() if end <= now()]:
        del running_ones[id]
    return running_ones


def strength_of(effect):
    return table("TumblingBuffTemplateVO")[effect].ability * (-1 if effect == PEBBLES else 1)


def factor(game, state, team, thief):
    """How much hits on him count."""
    share = sum(strength_of(int(id)) * layers for id, (_, layers) in effects(game, state, team, thief).items())
    return max(WHOLE + share, LEAST_FACTOR)


def sway_others(activity, state, team, effect, hurt):
    """What the others of a team hit more or less while it works counts at once."""
    change = pace(activity, team) * lasts(effect) // HOUR * strength_of(effect) // WHOLE
    state["dealt"][str(team)] = state["dealt"].get(str(team), 0) + max(change, -hurt)


def day_of_hunt(activity):
    return (min(now(), activity["endTime"] - 1) - activity["startTime"]) // DAY + 1


def day_began(activity):
    return activity["startTime"] + (day_of_hunt(activity) - 1) * DAY


def counting(activity):
    """What is left of the time in which the day's strongest are found out, when nobody hits or draws."""
    left = DAY - (now() - activity["startTime"]) % DAY
    return left if left <= COUNTING else 0


def settlement(activity):
    return "GC_Tumbling_SettlementStatus", {"settlementStatus": int(counting(activity) > 0), "settlementCountDown": counting(activity)}


def hunter_at_work(game):
    """The same while there is no counting."""
    if counting(running(game)):
        raise Refused()
    return hunter(game)


def gain(game, state, things):
    """Gives the player what he has won, and remembers it for his list."""
    given = game.give_all(things)
    state["gains"] = summed(state["gains"] + given)
    return given


def record(time, kind, name, target, value):
    """For the news. The target is a thief or, where an effect is about a team, that."""
    return {"time": time, "operationType": kind, "roleName": name, "bossId": target, "operationValue": value}


def note(game, state, kind, thief, value):
    state["records"] = (state["records"] + [record(now(), kind, role(game)["name"], thief, value)])[-RECORDS:]


def shown_thief(game, activity, state, team):
    thief, hurt = chased(game, activity, team)
    whole = table("TumblingBossTemplateVO")[thief].bossHp or -1  # the last thief takes any number of hits
    return {"bossId": thief, "nowbossHP": max(whole - hurt, -1), "totalBossHP": whole, "totalBossHurt": hurt,
            "tumblingBuffDataList": [{"buffId": int(id), "buffCountdown": end - now(), "buffFloorCount": layers}
                                     for id, (end, layers) in effects(game, state, team, thief).items()]}


def items(state):
    return [{"id": int(id), "ownCount": count} for id, count in state["items"].items()]


@rule
def CG_Show_Tumbling_Activity_ILR(game, request):
    activity = running(game)
    state = known(game, activity)
    yield settlement(activity)
    yield "GC_Show_Tumbling_Activity_ILR", {
        "beginTime": activity["startTime"], "endTime": activity["endTime"], "teamId": state["team"], "moneyAbility": state["strength"],
        "freeLuckyDrawTime": max(state["free"] - now(), 0), "bossNum": len(thieves()), "lastBossHp": constants().tumblingOpenShopLimitHurt,
        "activityItemList": [{"activityItemId": slot, "param": str(state["chosen"].get(str(slot), "")),
                              "itemRewardList": [reward(*each) for each in pool]} for slot, pool in enumerate(POOLS, 1)]}


@rule
def CG_Tumbling_Choose_Team_ILR(game, request):
    activity = running(game)
    state = known(game, activity)
    if not state["team"]:
        state["team"] = random.Random(f"{role(game)['roleKey']} {day_of(activity['startTime'])}").choice(teams())
    yield "GC_Tumbling_Choose_Team_ILR", {"teamId": state["team"]}


@rule
def CG_Show_Tumbling_Boss_ILR(game, request):
    """Each answer takes the place of the last one, so it always has all teams."""
    activity, state = running(game), hunter(game)
    ranked = by_damage(game, activity)
    own = shown_thief(game, activity, state, state["team"])
    if counting(activity):
        yield settlement(activity)
    yield "GC_Show_Tumbling_Boss_ILR", {
        "AttackCount": game.state("thief_hits", this_day).get("hits", 0), "damage": own["totalBossHurt"] if own["totalBossHP"] < 0 else 0,
        "tumblingItemList": items(state), "tumblingTeamDataList": [
            {"teamId": team, "rank": place, "tumblingBossDataList": [shown_thief(game, activity, state, team)]}
            for place, team in enumerate(ranked, 1)]}


@rule
def CG_Tumbling_Fight_ILR(game, request):
    activity, state, today = running(game), hunter_at_work(game), game.state("thief_hits", this_day)
    team = state["team"]
    thief, hurt = chased(game, activity, team)
    if today.get("hits", 0) >= constants().tumblingBossAttackFrequencyDay or not state["strength"] or thief != request.bossId:
        raise Refused()
    today["hits"] = today.get("hits", 0) + 1
    damage = int(state["strength"] * random.uniform(0.9, 1.1) * factor(game, state, team, thief) / WHOLE)
    state["dealt"][str(team)] = state["dealt"].get(str(team), 0) + damage
    note(game, state, HIT, thief, damage)
    caught = chased(game, activity, team)[0] != thief
    if caught:
        note(game, state, CAUGHT, thief, 0)
    yield "GC_Tumbling_Fight_ILR", {"damage": damage, "myKill": int(caught), "recordList": gain(game, state, SPOILS)}


@rule
def CG_Tumbling_Item_ILR(game, request):
    """Pebbles are thrown at the thief of another team, and all else helps the own one."""
    activity, state, item = running(game), hunter(game), request.itemId
    if request.teamId not in teams():
        raise Refused()
    own, (thief, hurt) = request.teamId == state["team"], chased(game, activity, request.teamId)
    if state["items"].get(str(item), 0) < 1 or thief != request.bossId or own != (item != PEBBLES):
        raise Refused()
    row, working = table("TumblingBuffTemplateVO")[item], effects(game, state, request.teamId, thief)
    layers = working.get(str(item), (0, 0))[1]
    if layers >= row.overlay:
        yield "GC_Tumbling_Item_ILR", {"feedback": NOT_NOW, "itemId": item, "teamId": request.teamId}
        return
    state["items"][str(item)] -= 1
    if item == HONEY and random.random() < 0.2:
        item = UNHEARD
    else:
        working[str(item)] = now() + lasts(item), layers + 1
        sway_others(activity, state, request.teamId, item, hurt)
        if item != PEBBLES:  # the news are about the own team's thief
            note(game, state, BY_PLAYER if item == DRUM else HONEY_LEFT, thief, item)
    yield "GC_Tumbling_Item_ILR", {"itemId": item, "teamId": request.teamId}


@rule
def CG_Tumbling_Jackpot_ILR(game, request):
    """`rewardTrench` is the slot, `activityItemId` the place of what was chosen, from 1."""
    if not 1 <= request.rewardTrench <= len(POOLS) or not 1 <= request.activityItemId <= len(POOLS[request.rewardTrench - 1]):
        raise Refused()
    hunter(game)["chosen"][str(request.rewardTrench)] = request.activityItemId
    yield "GC_Tumbling_Jackpot_ILR"


def prize(state):
    slot = random.randrange(len(POOLS))
    chosen = state["chosen"].get(str(slot + 1))
    return POOLS[slot][chosen - 1] if chosen else CONSOLATION


@rule
def CG_Tumbling_Draw_ILR(game, request):
    state, activity, rules = hunter_at_work(game), running(game), constants()
    # The largest draw once was of a hundred, and is of twenty now.
    prices = {1: rules.tumblingTurntableConsumeOne, 10: rules.tumblingTurntableConsumeTen, 20: rules.tumblingTurntableConsumeHundred}
    if request.count not in prices:
        raise Refused()
    if request.count == 1 and state["free"] <= now():
        state["free"] = activity["startTime"] + day_of_hunt(activity) * DAY
    else:
        game.pay(Kind.Diamond, 0, prices[request.count])
    state["strength"] += strength_of_a_draw() * request.count
    state["days"][str(day_of_hunt(activity))] = state["strength"]
    found = [random.choice((DRUM, HONEY, PEBBLES)) for _ in range(request.count) if random.random() < 0.25]
    for item in found:
        state["items"][str(item)] = state["items"].get(str(item), 0) + 1
    yield "GC_Tumbling_Draw_ILR", {
        "moneyAbility": state["strength"], "freeLuckyDrawTime": max(state["free"] - now(), 0),
        "recordList": summed(gain(game, state, [prize(state) for _ in range(request.count)])),
        "tumblingItemList": [{"id": item, "ownCount": state["items"][str(item)]} for item in sorted(set(found))]}


@rule
def CG_Tumbling_RewardRecord_ILR(game, request):
    yield "GC_Tumbling_RewardRecord_ILR", {"rewardRecordList": hunter(game)["gains"]}


def others_catches(game, activity, state):
    """(when, whom) the others of the team have caught today."""
    team, minutes = state["team"], range(day_began(activity), now() + MINUTE, MINUTE)
    own = [each["bossId"] for each in state["records"] if each["operationType"] == CAUGHT]
    for thief in range(chased(game, activity, team, minutes[0])[0], chased(game, activity, team)[0]):
        if thief not in own:
            at = bisect.bisect(minutes, thief, hi=len(minutes) - 1, key=lambda moment: chased(game, activity, team, moment)[0])
            yield min(minutes[at], now()), thief


def others_records(game, activity, state):
    """What the others have done today."""
    chance, began, team = random.Random(this_day()), day_began(activity), state["team"]
    if day_of_hunt(activity) > 1:
        yield record(began, RESTED, "", team, FRESH_LEGS)
    for place, key in enumerate(others_of(game, team)[:OTHERS_RECORDS]):
        moment = began + place * DAY // OTHERS_RECORDS
        if moment <= now():
            yield record(moment, HIT, who(game, key).name, chased(game, activity, team, moment)[0], chance.randrange(800, 6000))
    for moment, thief in others_catches(game, activity, state):
        catcher = random.Random(f"caught {thief} {began}").choice(others_of(game, team))
        yield record(moment, CAUGHT, who(game, catcher).name, thief, 0)
    for moment, other, chance in warnings(activity, team):
        yield record(moment, WARNED, who(game, chance.choice(others_of(game, other))).name, other, PEBBLES)


@rule
def CG_Tumbling_FightRecord_ILR(game, request):
    activity, state = running(game), hunter(game)
    records = [*others_records(game, activity, state), *state["records"]]
    yield "GC_Tumbling_FightRecord_ILR", {"fightRecordList": contests.told(sorted(records, key=lambda each: each.get("time", 0)))}


def strength_on(state, day):
    """What the player has gained on this day of the hunt."""
    before, after = (max((strength for each, strength in state["days"].items() if int(each) <= last), default=0) for last in (day - 1, day))
    return after - before


def strength_of_a_draw():
    return constants().tumblingTurntableConsumeOne * constants().tumblingBanknoteCapacityValuePerIngot


def strongest(game, activity, state, team, day):
    """Those of a team who have gained most strength on a day of the hunt."""
    start = activity["startTime"] + (day - 1) * DAY
    best = tuple(BEST_OF_A_DAY * left ** 2 // contests.SHOWN ** 2 for left in range(contests.SHOWN, 0, -1))  # few pay for many draws
    contest = contests.Contest("thief hunt", start, start + DAY - COUNTING, unit=strength_of_a_draw(), ends=best)
    own = {role(game)["roleKey"]: strength_on(state, day)} if team == state["team"] else {}
    return contests.standing(game, contests.have_done(game, contest, others_of(game, team)) | own)


@rule
def CG_Tumbling_RoleRank_ILR(game, request):
    stand = strongest(game, running(game), hunter(game), request.teamId, request.dayId)
    yield "GC_Tumbling_RoleRank_ILR", {"teamId": request.teamId, "dayId": request.dayId, "myRank": stand.place,
                                       "tumblingRoleRankList": contests.ranking(game, "TumblingRoleRankData", stand.listed, "power")}


@rule
def CG_Tumbling_TeamRank_ILR(game, request):
    activity = running(game)
    yield "GC_Tumbling_TeamRank_ILR", {"tumblingTeamRankList": [
        {"rank": place, "teamId": team, "totlehurt": damage_of(game, activity, team)}
        for place, team in enumerate(by_damage(game, activity), 1)]}


def pay_days(game, activity, state, days):
    """Once for each that is over."""
    for day in range(1, days + 1):
        if day not in state["paid"]:
            state["paid"].append(day)
            if state["team"] and strength_on(state, day):
                with game.at(activity["startTime"] + day * DAY):
                    send_prize(game, "Hunt_DayMail", OF_DAY, strongest(game, activity, state, state["team"], day).place)


@after("CG_Sys_GetTime")
def day_ends(game, name):
    activity = activities.of_type(game, EVENT)
    if activity:
        pay_days(game, activity, known(game, activity), day_of_hunt(activity) - 1)


@activities.left(EVENT)
def hunt_ends(game, activity):
    """With the last day's prize come the team's, and the presents that nobody took from the caught thieves."""
    state = known(game, activity)
    pay_days(game, activity, state, day_of_hunt(activity))
    if state["team"] and state["dealt"]:
        send_prize(game, "Hunt_TeamMail", OF_TEAMS, by_damage(game, activity).index(state["team"]) + 1)
    mail.send_left(game, "function_thief_hunt", [(row.itmeType, row.itmeID, row.theNumber) for row in presents(game, activity, state)])
    return []


def send_prize(game, text, mode, place):
    mail.send_prize(game, "function_thief_hunt", text, table("TumblingRewardTemplateVO").where(mode=mode), place)


def is_caught(game, activity, state, thief):
    now_chased, hurt = chased(game, activity, state["team"])
    return thief < now_chased or thief == thieves()[-1].id == now_chased and hurt >= constants().tumblingOpenShopLimitHurt


def loot(game):
    """What the player has bought or taken of the goods that caught thieves had."""
    return "GC_Tumbling_Shop_Show_ILR", {"tumblingShopList": [
        {"shopId": int(id), "buyCount": count} for id, count in hunter(game)["bought"].items()]}


def presents(game, activity, state):
    """That wait with the thieves whom the player's team has caught."""
    return [row for row in table("TumblingShopTemplateVO").where(buyModel=FREE)
            if state["team"] and str(row.ID) not in state["bought"] and is_caught(game, activity, state, row.shopType)]


@rule
def CG_Tumbling_Shop_Show_ILR(game, request):
    yield loot(game)


def take(game, state, row, count=1):
    """Hands out goods, once their thief is caught, up to the limit that `sort` is."""
    bought = state["bought"].get(str(row.ID), 0) + count
    if count < 1 or bought > row.sort or not is_caught(game, running(game), state, row.shopType):
        raise Refused()
    state["bought"][str(row.ID)] = bought
    game.push("GC_Sys_Reward", {"rewardList": [game.give(row.itmeType, row.itmeID, row.theNumber * count)]})


@rule
def CG_Tumbling_Shop_Buy_ILR(game, request):
    row = table("TumblingShopTemplateVO")[request.shopId]
    if row.buyModel == MONEY:
        raise Refused()
    if row.buyModel in (GOLD, GEMS):
        game.pay(Kind.Silver if row.buyModel == GOLD else Kind.Diamond, 0, row.price * request.count)
    take(game, hunter(game), row, request.count)
    yield "GC_Tumbling_Shop_Buy_ILR"


@purchase
def paid_loot(game, row):
    offers = table("TumblingShopTemplateVO").where(buyModel=MONEY, coinType=row.statusID)
    for offer in offers:
        take(game, hunter(game), offer)
        game.push(*loot(game))
    return bool(offers)


def hunting(game):
    activity = activities.of_type(game, EVENT)
    state = known(game, activity) if activity else None
    return (activity, state) if state and state["team"] else (None, None)


@dot(FREE_DRAW_DOT)
def free_draw(game):
    state = hunting(game)[1]
    return bool(state) and state["free"] <= now()


@dot(SHOP_DOT)
def free_loot(game):
    activity, state = hunting(game)
    waiting = {row.shopType for row in presents(game, activity, state)} if state else ()
    return {row.shopType: row.shopType in waiting for row in table("TumblingShopTemplateVO").where(buyModel=FREE)}
