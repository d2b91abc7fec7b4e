"""The mining war: a map of mines that the player and his rivals hold, rob and take from each other."""
import random

from kit import *
from rules import activities, formation, mail
from rules.functions import is_open
from rules.people import Player, line_ups, opponents, population, replays, who
from rules.role import role
from rules.tasks import fought

REFRESH, SEIZE, ROB, APPLY, DISMISS, ACCEPT, REFUSE, REPORTS, CLEAR = range(1, 10)  # what a request wants
WON = 50  # the status of a won fight
DEFENCE = "101"  # the battle type of the team that waits for others
HELD = "1"  # asks for a mine from which somebody is to be driven out
OTHERS = "1"  # asks for other mines, where a page has more than it shows
TOOK, WANTED, ROBBED, ROBBED_NOTHING = range(4)  # what a report tells of the attacker
EVENT_EVERY, EVENT_LASTS, EVENTS = 8 * HOUR, 10 * MINUTE, 9  # something stirs below ground, and others change places
SHIFT, SETTLING_IN = 12 * HOUR, 30 * MINUTE  # how long somebody works in a mine, and is safe there at first
FREE = 3  # every so many mines nobody is there
HOLDERS = {1: 60, 2: 85, 3: 110}  # percent of the player's power that those on each page have, about
HELPED, WEAK, SAFE = 1, 2, 3  # the buffs that a mine carries
SPECIAL = 3  # the mineralType of mines from which nobody is driven out
FUNCTION, DOT = 181, 31
RICH_MINES = 12  # the modelType of the events that add to the output
CYCLE = 10 * MINUTE  # after which ore comes
ANNOUNCED = 6 * HOUR  # how long such an event is told of before it adds something
FIRST_ATTACK, ATTACKS_EVERY = HOUR, 4 * HOUR  # when somebody comes to the player's mine
WANT_THE_MINE = 4  # one attacker in so many does; the others want its ore
ALL_PLACES_TAKEN = -9031  # a row of the error table
WORDS = ("I can carry twice my weight!", "My pickaxe is sharp, and I am never tired.", "I sing while I dig. Quietly!",
         "Let me help, and your sacks will be full by evening.", "I know this seam like my own pocket.")


def maps():
    return table("MineralMapTemplateVO").rows


def spots(row):
    """The mines of a map, each with its kind and its place there."""
    kinds, places = ([int(each) for each in column.split(",")] for column in (row.mineralIdArray, row.mineralPosArray))
    return {row.ID * 10 + at: (kind, place) for at, (kind, place) in enumerate(zip(kinds, places), 1)}


def all_spots():
    return {mine: spot for row in maps() for mine, spot in spots(row).items()}


def kind(mine):
    return table("MineralTemplateVO")[all_spots()[mine][0]]


def output(mine, helps=False):
    """What a place brings in an hour."""
    row = kind(mine)
    return table("MineralRewardItemTemplateVO")[row.accessoryMineralIRewardId if helps else row.mineralRewardId].clientDisplay


def left(moment):
    return max(moment - now(), 0)


def diggers(game, mines):
    """Others, one for each of these mines. The last page comes first, since for some players only a few are strong enough for it. Its
    further maps have those who are left."""
    keys, found = opponents.of_own_server(game), {}
    for row in sorted(maps(), key=lambda row: (row.ID > len(HOLDERS), -row.mapID)):
        places = [mine for mine in mines if mine in spots(row)]
        chosen = opponents.of_strength(game, [key for key in keys if key not in found.values()], len(places), HOLDERS[row.mapID])
        found |= {str(mine): key for mine, key in zip(places, chosen[::-1])}
    return found


def peopled(game):
    """Who is in the mines now. Whom the player helps stays with him."""
    state = game.state("mines")
    state.update({"own": 0, "helps": 0, "holders": {}} | state)
    event, helped = now() // EVENT_EVERY, str(state["helps"])
    if state.get("event") != event:
        others = [mine for at, mine in enumerate(all_spots()) if at % FREE != event % FREE and mine != state["own"]]
        stays = {mine: key for mine, key in state["holders"].items() if mine == helped}
        state.update(event=event, holders=diggers(game, others) | stays, taken={},
                     robbed={mine: moment for mine, moment in state.get("robbed", {}).items() if mine == str(state["own"])})
    return state


def world(game):
    """Brings the mines up to the moment: who has moved, the shift and the ore."""
    state = peopled(game)
    if state["own"] or state["helps"]:
        end = state["since"] + SHIFT
        be_attacked(game, state, min(now(), end))
        if state["own"] or state["helps"]:  # or he has had to leave
            earn(game, state, min(now(), end))
            if now() > end:
                with game.at(end):
                    mail.send(game, "function_mines", "Raids_ShiftMail", [], f"{state['earned']:,}")
                leave(state)
    if not state["own"]:
        formation.move_in(game, DEFENCE, [])
    await_revenge(game, state)
    return state


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """The ore and the guards come home whether or not the player looks."""
    state = game.state("mines")
    if state.get("own") or state.get("helps") or game.state("formations").get(DEFENCE):
        with game.told_by_login():
            world(game)


@at_login
def GC_MineralMap_Init(game):
    """Whoever works in a mine is told how long, so that the client can remind him of the end."""
    state = game.state("mines")
    if state.get("own") or state.get("helps"):
        yield shown_map(game, peopled(game), 0)[1]  # what has happened until now is settled


@dot(DOT)
def works_nowhere(game):
    state = game.state("mines")
    works = state.get("helps") or state.get("own") and now() <= state["since"] + SHIFT
    return is_open(game, FUNCTION) and not works


def leave(state):
    state.update(own=0, helps=0, helpers=[], applicants=[])


def rich_time(game, since, until):
    """How long an event has added to the output of this time, and how much, also if the player was away when it ended. The only
    entry tells the share last, after the way to the mines."""
    activities.running(game)
    rich = 0, 0
    for event in [each for each in game.state("activities").values() if each.get("modelType") == RICH_MINES]:
        start = event["startTime"]
        lasted = max(min(until, event["endTime"]) - max(since, since if event.get("renews") else start), 0)  # one follows the other
        announced = max(min(until, start + ANNOUNCED) - max(since, start), 0)
        if lasted - announced > rich[0]:
            rich = lasted - announced, int(activities.detail(game, event)["activityItemBeanList"][0]["param"].split("|")[-1])
    return rich


@activities.shows(450, 4500)
def announce_rich_mines(game, activity, fields):
    """The last but one part of the entry says when they begin to bring more."""
    for entry in (each for each in fields["activityItemBeanList"] if each.get("param")):
        *way, _, share = entry["param"].split("|")
        entry["param"] = "|".join([*way, str(left(activity["startTime"] + ANNOUNCED)), share])


def earn(game, state, until):
    """Every ten minutes bring some ore. What is left of a whole piece counts the next time."""
    cycles = (until - state["paid"]) // CYCLE
    if cycles > 0:
        more = int(table("MineralBuffTemplateVO")[HELPED].buffValueEffect) * len(state["helpers"])
        end = state["paid"] + cycles * CYCLE
        rich, share = rich_time(game, state["paid"], end)
        shares = (WHOLE + more) * cycles + share * (rich // CYCLE)
        dug = output(state["own"] or state["helps"], not state["own"]) * shares + state.get("crumbs", 0)
        ore = max(dug // (6 * WHOLE), 0)  # robbers may have carried off more
        state.update(paid=end, earned=state["earned"] + ore, crumbs=dug - ore * 6 * WHOLE)
        game.give(Kind.Mineral, 0, ore)


def settle(state, mine, helps=False):
    """The player works there from now on."""
    leave(state)
    state.update({"helps" if helps else "own": mine, "since": now(), "paid": now(), "earned": 0, "crumbs": 0, "robbers": 0})


def holder(game, state, mine):
    if mine == state["own"]:
        own = role(game)["roleKey"]
        return who(game, own, team=own_defenders(game, state, now())).shown("MineralMaster", receieveGold=state["earned"])
    key = state["holders"].get(str(mine))
    return who(game, key, team=defenders(game, state, mine)).shown("MineralMaster") if key else {}


def tired(team, stayed):
    """Whoever stays long grows weaker, hour by hour."""
    buff = table("MineralBuffTemplateVO")[WEAK]
    return line_ups.weakened(team, -int(buff.buffValueEffect) * (max(stayed - buff.buffDelayTime, 0) // HOUR))


def defenders(game, state, mine):
    return tired(who(game, state["holders"][str(mine)]).team, now() - began(state, mine))


def own_defenders(game, state, moment):
    team = formation.team(game, DEFENCE) or Player(game).team
    return tired(team, moment - state["since"])


def began(state, mine):
    """When whoever is there has come. The others did not come all at once, so that some can always be robbed."""
    if mine == state["own"]:
        return state["since"]
    return state.get("taken", {}).get(str(mine)) or state["event"] * EVENT_EVERY - mine % 4 * HOUR


def unrobbed_since(state, mine):
    return max(began(state, mine), state["robbed"].get(str(mine), 0))


def loot(state, mine, moment=None):
    """What can be robbed grows by the hour."""
    return output(mine) * (((moment or now()) - unrobbed_since(state, mine)) // HOUR) // 2


def next_load(state, mine):
    """How long the player waits for ore in his own mine, or for something to rob in another."""
    every, since = (CYCLE, state["paid"]) if mine == state["own"] else (HOUR, unrobbed_since(state, mine))
    return every - (now() - since) % every


def bean(game, state, mine):
    """A mine as messages tell of it."""
    template, place = all_spots()[mine]
    taken, since = mine == state["own"] or str(mine) in state["holders"], began(state, mine)
    helpers = [who(game, key).shown("MineralMaster") for key in state["helpers"]] if mine == state["own"] else []
    if mine == state["helps"]:
        helpers = [Player(game).shown("MineralMaster", receieveGold=state["earned"])]
    end = (state["since"] if mine == state["helps"] else since) + SHIFT
    buffs = [{"ID": WEAK, "count": 1, "endTime": left(end)}] if taken else []
    if taken and left(since + SETTLING_IN):
        buffs.append({"ID": SAFE, "count": 1, "endTime": left(since + SETTLING_IN)})
    applicants = [who(game, key).shown("MineralApplyBean", word=WORDS[key // population.STEP % len(WORDS)], applyTime=now())
                  for key in state["applicants"]] if mine == state["own"] else []
    return {"ID": mine, "templateId": template, "mineralPosId": place, "occupyTime": now() - since if taken else 0,
            "getOutTime": left(end) if taken else 0, "lootGold": loot(state, mine) if taken else 0,
            "beLootTime": next_load(state, mine) if taken else 0, "mainMineralMaster": holder(game, state, mine),
            "subMineralMasterList": helpers, "buffList": buffs, "MineralApplyBean": applicants}


def page_of(mine):
    return next((row.mapID for row in maps() if mine in spots(row)), 0)


def world_time():
    """Runs on through the last event, and begins anew when that has ended."""
    return (now() - EVENT_LASTS) % (EVENT_EVERY * EVENTS) + EVENT_LASTS + EVENT_EVERY // 1000


def map_of(state, page, others):
    """What the player sees of a page: the map where his own mine is, or the one that he has seen last. On demand it is the next."""
    own = next((row for row in maps() if (state["own"] or state["helps"]) in spots(row)), None)
    last = table("MineralMapTemplateVO").get(state.get("map"), maps()[0])
    if not page:
        return own or last
    choice = [row for row in maps() if row.mapID == page]
    if not choice:
        raise Refused()
    if last in choice:
        return choice[(choice.index(last) + others) % len(choice)]
    return own if own in choice else choice[0]


def shown_map(game, state, page, others=False):
    own = state["own"] or state["helps"]
    day = game.state("mines_today", this_day)
    row = map_of(state, page, others)
    state["map"] = row.ID
    quiet = now() % EVENT_EVERY
    return "GC_MineralMap_Init", {
        "endFreezeTime": max(EVENT_LASTS - quiet, 0), "worldRunTime": world_time(),
        "count": len({each.mapID for each in maps()}), "mapId": page_of(own),
        "lootTimes": day.get("robberies", 0), "clearSucCdTimes": day.get("clearings", 0),
        "endlootFaiureTime": left(state.get("rob_failed", 0)), "endOccupFaiureTime": left(state.get("seize_failed", 0)),
        "endOccupSucTime": left(state.get("seized", 0)), "endApplyTime": left(state.get("applied", 0)),
        "MyMineralBean": bean(game, state, own) if own else {},
        "MineralMapBeanList": {"ID": row.ID, "MineralList": [bean(game, state, mine) for mine in spots(row)]}}


def fight(game, state, mine, keys):
    team = formation.sent(game, keys) or formation.team(game)
    if not team:
        raise Refused()
    fought(game)
    return replays.challenge(game, state["holders"][str(mine)], WON, team, defenders(game, state, mine))


def rest(state, name, time):
    """After a defeat the player has to wait before he tries this again. Defeats add up."""
    state[name] = max(state.get(name, 0), now()) + time


def rob(game, state, request):
    day, mine = game.state("mines_today", this_day), request.mineralId
    ore = loot(state, mine) if str(mine) in state["holders"] else 0
    if not ore or day.get("robberies", 0) >= constants().mineralRobTimes:
        raise Refused()
    day["robberies"] = day.get("robberies", 0) + 1
    report = fight(game, state, mine, request.heroKeys)
    if report["won"]:
        state["robbed"][str(mine)] = now()
        return report, [game.give(Kind.Mineral, 0, ore)]
    rest(state, "rob_failed", constants().lootFaiureTime)
    return report, []


def seize(game, state, request):
    """A free mine needs no fight."""
    mine, report = request.mineralId, None
    is_held = str(mine) in state["holders"]
    if left(state.get("seized", 0)) or mine not in all_spots() or mine == state["own"] or is_held != (request.param == HELD):
        raise Refused()
    if is_held:
        if kind(mine).mineralType == SPECIAL or left(began(state, mine) + SETTLING_IN):
            raise Refused()
        report = fight(game, state, mine, request.heroKeys)
        if not report["won"]:
            rest(state, "seize_failed", constants().mineralOccupFaiureTime)
            return report, []
        driven_out = state["holders"].pop(str(mine))
        for visit in visits(game):
            visit["avenged"] = visit.get("avenged") or visit["attacker"] == driven_out
    settle(state, mine)
    state.update(seized=now() + constants().mineral_OccupationSuccessTime,
                 applicants=opponents.matched(game, 2, mine, at_home=True) if kind(mine).accessoryMineralCount else [],
                 foes=foes(game, state))
    return report, []


def foes(game, state):
    """Who may come during the player's shift: whoever is on the first page then, where he can take his revenge."""
    there = [key for mine, key in state["holders"].items() if int(mine) in spots(maps()[0])]
    return opponents.not_of_his_club(game, there) or opponents.matched(game, 1, at_home=True)


def be_attacked(game, state, until):
    """Every few hours of a shift somebody tries his luck. What he carries off is missing from the next loads. All of it follows from
    the hour, so that it comes out the same whenever the player looks."""
    while mine := state["own"]:
        moment = state["since"] + FIRST_ATTACK + state.setdefault("robbers", 0) * ATTACKS_EVERY
        if moment > until:
            break
        state["robbers"] += 1
        lot, own_key = random.Random(f"{mine} {moment // HOUR}"), role(game)["roleKey"]
        wants_mine = kind(mine).mineralType != SPECIAL and not lot.randrange(WANT_THE_MINE)
        key = lot.choice(state.get("foes") or foes(game, state))
        report = replays.challenge(game, own_key, WON, others=own_defenders(game, state, moment), by=key, moment=moment,
                                   attacker=key, mine=mine, wantsMine=wants_mine, ore=0)
        if report["won"] and wants_mine:
            make_way(game, state, key, moment)
        elif report["won"] and (ore := loot(state, mine, moment)):
            report["ore"], state["robbed"][str(mine)] = ore, moment
            state["crumbs"] = state.get("crumbs", 0) - ore * 6 * WHOLE


def make_way(game, state, key, moment):
    """Somebody has taken the player's mine, and given up his own. He has left it if others have changed places since."""
    mine = state["own"]
    earn(game, state, moment)
    with game.at(moment):
        mail.send(game, "function_mines", "Mines_LostMail", [], who(game, key).name, mail.Key(kind(mine).mineralName),
                  f"{state['earned']:,}")
    leave(state)
    if state["event"] == moment // EVENT_EVERY:
        state["holders"] = {other: holder for other, holder in state["holders"].items() if holder != key} | {str(mine): key}
        state.setdefault("taken", {})[str(mine)] = moment


def visits(game):
    """Reports of those who have come to the player's mine, the last one first."""
    return [report for report in replays.reports(game, WON) if "attacker" in report]


def await_revenge(game, state):
    """Whoever has come is in a mine of the first page for a day, wherever the others move, or until the player has driven him out."""
    guests = dict.fromkeys(visit["attacker"] for visit in visits(game) if now() < visit["time"] + DAY and not visit.get("avenged"))
    taken = [mine for mine, key in state["holders"].items() if key in guests and kind(int(mine)).mineralType != SPECIAL]
    free = [str(mine) for mine in spots(maps()[0]) if mine not in (state["own"], state["helps"]) and str(mine) not in taken]
    free.sort(key=lambda mine: mine not in state["holders"])  # whom nobody is after makes way first
    for key, mine in zip([key for key in guests if key not in [state["holders"][mine] for mine in taken]], free):
        state["holders"] = {other: holder for other, holder in state["holders"].items() if holder != key} | {mine: key}


def attacks(game):
    for report in visits(game):
        won, lost = (TOOK, WANTED) if report.get("wantsMine") else (ROBBED, ROBBED_NOTHING)
        yield who(game, report["attacker"]).shown("RoleFightBean", status=won if report["won"] else lost, battlefieId=report["id"],
                                                  lootResource=report["ore"], createTime=now() - report["time"])


def meant(request):
    """Whom the player means."""
    if not request.param.isdecimal():
        raise Refused()
    return int(request.param)


@rule
def CG_Mineral_Operate(game, request):
    state, wanted, page = world(game), request.operateStatus, request.mineralMapId
    if wanted == REPORTS:
        return (yield "GC_Role_Fight_Data", {"roleFightBeanList": list(attacks(game))})
    if wanted in (SEIZE, ROB):
        report, rewards = (seize if wanted == SEIZE else rob)(game, state, request)
        if report:
            yield from replays.outcome(game, report, rewards)
    elif wanted == APPLY:
        if left(state.get("applied", 0)) or state["own"] or state["helps"] or str(request.mineralId) not in state["holders"]:
            raise Refused()
        settle(state, request.mineralId, helps=True)
        state["applied"] = now() + constants().mineral_ApplyCoolDown
    elif wanted in (ACCEPT, REFUSE):
        key = meant(request)
        if key not in state.get("applicants", ()):
            raise Refused()
        if wanted == ACCEPT:
            if len(state["helpers"]) >= kind(state["own"]).accessoryMineralCount:
                raise Refused(ALL_PLACES_TAKEN)
            state["helpers"].append(key)
        state["applicants"].remove(key)
    elif wanted == DISMISS:
        if meant(request) not in state.get("helpers", ()):
            raise Refused()
        state["helpers"].remove(meant(request))
    elif wanted == CLEAR:
        day = game.state("mines_today", this_day)
        row = table("MineralOccupyResfreshTemplateVO").get(day.get("clearings", 0) + 1)
        if not row or not left(state.get("seized", 0)):
            raise Refused()
        game.pay(Kind.Diamond, 0, row.refreshCost)
        day["clearings"], state["seized"] = row.ID, 0
    yield shown_map(game, state, page, others=wanted == REFRESH and request.param == OTHERS)


@rule
def CG_Requset_Mineral_Data(game, request):
    """Whoever has no mine any more is shown the one that he was after."""
    state = world(game)
    held = (int(mine) for mine, key in state["holders"].items() if key == request.roleKey)
    wanted = (report["mine"] for report in replays.reports(game, WON) if report.get("attacker") == request.roleKey and "mine" in report)
    mine = next(held, 0) or next(wanted, 0) or state["own"] or next(iter(all_spots()))
    yield "GC_Requset_Mineral_Data", {"MyMineralBean": bean(game, state, mine)}
