"""Mine raids: mines that the player and his rivals work in and take from each other. In each of two areas he may have one of his
own, or help in that of somebody else."""
import random

from clock import fitting
from kit import *
from rules import mail
from rules.mines import rich_time
from rules.people import Player, line_ups, opponents, population, replays, who
from rules.role import role

TAKEN, DEFENDED = 39, 41  # the statuses of fights that are won: for a mine, and to get one back
HELPER, OWNER = 0, 1  # what the player is in a mine
TOOK, FOUND, LEFT, SENT_AWAY, ATTACKED = range(5)  # kinds of news
OWN_NEWS, OTHERS_NEWS = 1, 2
SHIFT = 8 * HOUR  # the others then change places
FREE = 3  # every so many mines nobody is there
MOST_HOURS, MOST_HELPERS = 24, 3  # of the player in a mine
FREE_HOURS = 2  # in which the player may still choose any time
KEPT, OTHERS_KEPT = 30, 8  # news
VISITORS = population.strangers(MOST_HELPERS + 4)  # some of whom come to help the player
RIVALS = 40  # who hold the mines
HELPERS_SHARE = 0.1  # that each helper adds to the output
HELPER_TENTHS = 3  # of a mine's output, which a helper gets for himself
RISK = 0.005  # that somebody comes in an hour, for each that the player has stayed before
CALM = 6  # hours in which nobody wants the player's mine, at first and after an attack
PARTING = 0.05  # that the player's help ends in an hour, after the first ones
FOES = 8  # who may come while the player is in a mine
AREAS = {1: "GrabMine_NormalAreaName", 2: "GrabMine_GoldAreaName"}
PARTED = {SENT_AWAY: "GrabMain_Mail_Abandon_Others", LEFT: "GrabMain_Mail_GiveUp_Helper", ATTACKED: "GrabMain_Mail_Helper_Pick_Others"}


def mines():
    return table("mineTemplateVO").rows


def mine(id):
    return table("mineTemplateVO")[id]


def hour_of(passed):
    """The row of the hour that has begun."""
    return table("produceTemplateVO")[min(max(-(-passed // HOUR), 1), MOST_HOURS)]


def output(since, until):
    """Of a plain mine. It changes with each hour that somebody stays."""
    minutes = max(until - since, 0) // MINUTE
    return sum(min(max(minutes - hour * 60, 0), 60) * table("produceTemplateVO")[hour + 1].produceunittimenum for hour in range(MOST_HOURS))


def dug(game, id, since, helpers=0, until=None, club=0):
    """What a mine has brought since then. `helpers` is how many there were on average."""
    until = until or now()
    rich, share = rich_time(game, since, until)
    more = (1 + HELPERS_SHARE * helpers) * (1 + club / WHOLE) * (1 + share * rich / WHOLE / max(until - since, 1))
    return int(output(since, until) * mine(id).ratio / WHOLE * more)


def world(game):
    """Brings the mines up to the moment: who has moved, and whose shift is over. Whom the player helps stays with him, and whoever has
    taken a mine from him for a day, so that he can take it back whenever he hears of it."""
    state = game.state("mine_raids")
    for name, empty in {"own": {}, "holders": {}, "news": []}.items():
        state.setdefault(name, empty)
    shift = now() // SHIFT
    if state.get("shift") != shift:
        taken = [place["mine"] for place in state["own"].values()]
        stay = {id: holder for id, holder in state["holders"].items() if int(id) in taken or stays(holder.get("tookAt", 0))}
        state["shift"], state["holders"] = shift, stay | first_holders(game, shift, [*taken, *map(int, stay)],
                                                                       [each["key"] for each in stay.values()])
    for place in state["own"].values():
        count_club(game, state, place)
    be_attacked(game, state)
    for area, place in list(state["own"].items()):
        end = place["since"] + place["hours"] * HOUR
        if end <= now():
            with game.at(end):
                mail.send(game, "function_mine_raids", "Raids_ShiftMail", [], f"{leave(game, state, area, end):,}")
    return state


def stays(moment):
    """Whoever has taken a mine then."""
    return now() < moment + MOST_HOURS * HOUR


def first_holders(game, shift, taken, busy):
    """Who begins a shift in the mines that aren't taken. Nobody has two in an area; the later the page, the stronger he is."""
    chance, free = random.Random(shift), [row for at, row in enumerate(mines()) if row.ID not in taken and at % FREE != shift % FREE]
    keys = opponents.of_strength(game, {*opponents.near(game, 3 * RIVALS, at_home=True)} - {*VISITORS, *busy}, RIVALS)[::-1]
    pages = [[row.ID for row in free if row.areaid == area] for area in {row.areaid for row in free}]
    return {str(id): {"key": keys[place * len(keys) // len(page)], "since": now() - chance.randrange(20 * MINUTE, 7 * HOUR),
                      "helpers": chance.randrange(3)}
            for page in pages for place, id in enumerate(page)}


@after("CG_Sys_GetTime")
def let_time_pass(game, name):
    """The ore of a shift that is over comes home whether or not the player looks."""
    if game.state("mine_raids").get("own"):
        with game.told_by_login():
            world(game)


def note(game, state, status, id, type=OWNER, moment=None, **fields):
    news = [{"status": status, "type": type, "mineId": id, "createTime": (moment or now()) // 1000} | fields] + state["news"]
    state["news"] = sorted(news, key=lambda each: -each["createTime"])[:KEPT]


def visits(place, until):
    """Neighbours drop in, one an hour, and stay unless they are sent away: from when to when, by their keys."""
    keys = VISITORS[place["mine"] % 4:][:MOST_HELPERS]
    came = {key: place["since"] + hour * HOUR for hour, key in enumerate(keys, 1)}
    return {key: (begin, min(until, place.get("gone", {}).get(str(key), until))) for key, begin in came.items() if begin <= until}


def helpers_of(place):
    return [key for key in visits(place, now()) if str(key) not in place.get("gone", {})]


def helped(place, until):
    """How many helpers there were on average: each counts from when he came until he went."""
    since = place["since"]
    return sum(output(since, end) - output(since, begin) for begin, end in visits(place, until).values()) / max(output(since, until), 1)


def helpers_of_others(game, id):
    """Of another server than those who hold mines, as nobody works in two."""
    first = MOST_HELPERS * mines().index(mine(id))
    return [key for key in population.abroad(game) if key not in VISITORS][first:first + MOST_HELPERS]


def page_of(tab, area):
    return [row.ID for row in mines() if (row.tab, row.areaid) == (tab, area)]


def members(game, state, page):
    """How many of the player's club hold a mine there."""
    own_key = role(game)["roleKey"]
    club = who(game, own_key).club
    keys = [own_key if own(state, id) else state["holders"].get(str(id), {}).get("key") for id in page] if club else []
    return sum(who(game, key).club == club for key in keys if key)


def count_club(game, state, place):
    """Notes what the club adds to the player's mine from now on."""
    row, steps = mine(place["mine"]), place.setdefault("club", [])
    count = members(game, state, page_of(row.tab, row.areaid))
    share = next((each.add for each in table("mineClubAddTemplateVO").rows if each.num == count), 0)
    if not steps or steps[-1][1] != share:
        steps.append([now() if steps else place["since"], share])


def club_share(place, until):
    """What the club has added in all that time, on average."""
    steps = place.get("club", [])
    ends = [begin for begin, _ in steps[1:]] + [until]
    added = sum(share * max(min(end, until) - begin, 0) for (begin, share), end in zip(steps, ends))
    return round(added / max(until - place["since"], 1))


def earned(game, place, until=None):
    """What a place of the player's has brought him."""
    if place["type"] == HELPER:
        return dug(game, place["mine"], place["since"], until=until) * HELPER_TENTHS // 10
    until = until or now()
    return dug(game, place["mine"], place["since"], helped(place, until), until, club_share(place, until))


def leave(game, state, area, until=None, **fields):
    """Returns the ore, which is the player's now."""
    place = state["own"].pop(area)
    ore = earned(game, place, until)
    game.give(Kind.Mineral, 0, ore)
    note(game, state, moment=until, id=place["mine"], type=place["type"],
         **{"status": LEFT, "income": ore, "handelUid": role(game)["roleKey"]} | fields)
    return ore


def settle(game, state, id, type=OWNER):
    """The player works there from now on."""
    state["own"][str(mine(id).areaid)] = {"mine": id, "since": now(), "type": type, "hours": MOST_HOURS, "gone": {}, "foes": foes(game)}


def foes(game):
    """Who may come for a mine that the player has or helps in."""
    return opponents.of_strength(game, opponents.not_of_his_club(game, opponents.within_reach(game, at_home=True)), FOES)


def place_of(state, id, type=None):
    """The player's place in this mine; without one the request is refused."""
    place = state["own"].get(str(mine(id).areaid))
    if not place or place["mine"] != id or type not in (None, place["type"]):
        raise Refused()
    return place


def own(state, id, type=OWNER):
    """The player's place in this mine, or None."""
    return next((place for place in state["own"].values() if place["mine"] == id and place["type"] == type), None)


def shown(game, state, id):
    """The fields that both answers have of a mine, or none for a free one."""
    place, holder = own(state, id), state["holders"].get(str(id))
    if place:
        key, since, helpers, ore = role(game)["roleKey"], place["since"], len(helpers_of(place)), earned(game, place)
    elif holder:
        key, since, helpers, ore = holder["key"], holder["since"], holder["helpers"], dug(game, id, holder["since"], holder["helpers"])
        if helping := own(state, id, HELPER):
            helpers += 1
            ore += dug(game, id, helping["since"], 1) - dug(game, id, helping["since"])
    else:
        return {}
    return who(game, key).shown("MineData", mineId=id, time=(now() - since) // 1000, outPut=ore, helped=helpers)


@rule
def CG_Tab_Data(game, request):
    state = world(game)
    page, club = page_of(request.tab, request.areaId), Player(game).club
    rich, share = rich_time(game, now() - MINUTE, now())
    yield "GC_Tab_Data", {"tab": request.tab, "areaId": request.areaId, "addition": share if rich else 0, "clubName": club,
                          "clubMemberNum": members(game, state, page),
                          "mineList": [each for id in page if (each := shown(game, state, id))],
                          "infoList": [{"mineId": place["mine"], "status": place["type"]} for place in state["own"].values()]}


@rule
def CG_Mine_Data(game, request):
    state, id = world(game), mine(request.mineId).ID
    fields, place = shown(game, state, id), own(state, id)
    if not fields:
        yield "GC_Mine_Data", {"mineId": id}
        return
    keys = helpers_of(place) if place else helpers_of_others(game, id)[:state["holders"][str(id)]["helpers"]]
    helping, since = own(state, id, HELPER), now() - fields["time"] * 1000
    came = {key: begin for key, (begin, _) in visits(place, now()).items()} if place else {}
    helpers = [who(game, key).shown("HelperData", outPut=dug(game, id, came.get(key, since)) * HELPER_TENTHS // 10) for key in keys]
    if helping:
        helpers.append(Player(game).shown("HelperData", outPut=earned(game, helping)))
    del fields["helped"]
    yield "GC_Mine_Data", fields | {"setTime": place["hours"] if place and place["hours"] < MOST_HOURS else 0, "helperList": helpers,
                                    "caRob": fields["outPut"] * hour_of(fields["time"] * 1000).rob // WHOLE}


def enter(game, state, id):
    """Pays for a mine in an area where the player has none."""
    row = mine(id)
    if str(row.areaid) in state["own"]:
        raise Refused()
    game.pay(Kind(row.costtype), 0, row.costnum)


def occupy(game, state, id):
    if str(id) in state["holders"]:
        raise Refused()
    enter(game, state, id)
    settle(game, state, id)
    note(game, state, FOUND, id)
    yield "GC_Mine_Occupy", {"mineId": id}


@rule
def CG_Mine_Occupy(game, request):
    yield from occupy(game, world(game), request.mineId)


def take_over(game, state, id, status):
    """A fight for a mine. Whoever wins takes a share of the ore, too."""
    holder = state["holders"].get(str(id))
    if not holder:
        raise Refused()
    enter(game, state, id)
    tired = line_ups.weakened(who(game, holder["key"]).team, hour_of(now() - holder["since"]).fatigue)
    report, rewards = replays.challenge(game, holder["key"], status, others=tired), []
    if report["won"]:
        ore = dug(game, id, holder["since"], holder["helpers"]) * hour_of(now() - holder["since"]).rob // WHOLE
        rewards = [game.give(Kind.Mineral, 0, ore)]
        del state["holders"][str(id)]
        settle(game, state, id)
        note(game, state, TOOK, id, eventName=who(game, holder["key"]).name, income=ore, videoId=report["id"])
    yield from replays.outcome(game, report, rewards)


@rule
def CG_Mine_Loot(game, request):
    yield from take_over(game, world(game), request.mineId, TAKEN)


@rule
def CG_Mine_BeatBack(game, request):
    """Once for each mine that was lost. Whoever took it may have gone home since; then it is free, and the player simply returns."""
    state, id = world(game), request.mineId
    lost = next((each for each in state["news"] if request.uid and (ATTACKED, id, request.uid, 1)
                 == (each["status"], each["mineId"], each.get("handelUid"), each.get("result"))), None)
    if not lost:
        raise Refused()
    lost["handelUid"] = 0  # without whom the client offers none
    yield from take_over(game, state, id, DEFENDED) if str(id) in state["holders"] else occupy(game, state, id)


@rule
def CG_Mine_Help(game, request):
    state, id = world(game), request.mineId
    holder = state["holders"].get(str(id))
    if not holder or holder["helpers"] >= MOST_HELPERS or str(mine(id).areaid) in state["own"]:
        raise Refused()
    settle(game, state, id, HELPER)
    yield "GC_Mine_Help"


@rule
def CG_Mine_Kick(game, request):
    place = place_of(world(game), request.mineId, OWNER)
    if request.uid not in helpers_of(place):
        raise Refused()
    place.setdefault("gone", {})[str(request.uid)] = now()
    yield "GC_Mine_Kick"


@rule
def CG_Mine_SetTime(game, request):
    """A time that has passed already ends the shift."""
    place = place_of(world(game), request.mineId, OWNER)
    stayed = (now() - place["since"]) // HOUR
    if not (0 if stayed < FREE_HOURS else stayed) < request.time <= MOST_HOURS:
        raise Refused()
    place["hours"] = request.time
    world(game)
    yield "GC_Mine_SetTime"


def give_up(game, id, type, answer):
    state = world(game)
    place_of(state, id, type)
    ore = leave(game, state, str(mine(id).areaid))
    yield answer
    if ore:
        yield "GC_Sys_Reward", {"rewardList": [reward(Kind.Mineral, 0, ore)]}


@rule
def CG_Mine_GiveUp(game, request):
    yield from give_up(game, request.mineId, OWNER, "GC_Mine_GiveUp")


@rule
def CG_Mine_Helper_GiveUp(game, request):
    yield from give_up(game, request.mineId, HELPER, "GC_Mine_Helper_GiveUp")


def be_attacked(game, state):
    """Each hour may bring somebody who wants a mine of the player's, and the later it is, the likelier; or the end of his help in
    somebody else's. All of it follows from the hour, however often he looks. The first attack of all comes for certain."""
    for area, place in list(state["own"].items()):
        stayed = min(place["hours"] * HOUR, now() - place["since"])
        while area in state["own"] and place.setdefault("calm", CALM) * HOUR < stayed:
            hour = place["calm"]
            lot = random.Random(f"{place['mine']} {place['since']} {hour}")
            place["calm"] += 1
            if place["type"] == HELPER:
                if lot.random() < PARTING:
                    part(game, state, area, hour, lot)
            elif not state.get("attacked") or lot.random() < RISK * hour:
                place["calm"] += CALM - 1
                attack(game, state, area, hour, lot)


def part(game, state, area, hour, lot):
    """The player's help ends: its owner sends him away, or goes home, or has to leave the mine to somebody else."""
    place = state["own"][area]
    id, moment, ending = str(place["mine"]), place["since"] + hour * HOUR, lot.choice((SENT_AWAY, LEFT, ATTACKED))
    key = owner = state["holders"][id]["key"]
    if ending == LEFT:
        del state["holders"][id]
    elif ending == ATTACKED:
        key = lot.choice([each for each in place.get("foes") or foes(game) if each != owner])
        take(state, place["mine"], key, moment)
    visitor, name = who(game, key).name, mail.Key(mine(place["mine"]).name)
    ore = leave(game, state, area, moment, status=ending, handelUid=key, handelName=visitor)
    tell(game, PARTED[ending], place["mine"], moment, *([visitor] if ending == SENT_AWAY else [name, visitor]), ore)


def tell(game, text, id, moment, *words):
    """A letter in the words of the news, where numbers are ore."""
    row, ore = mine(id), mail.Key(table("coinTemplateVO")[Kind.Mineral].nameID)
    values = [each for word in words for each in ((f"{word:,}", ore) if isinstance(word, int) else (word,))]
    with game.at(moment):
        mail.send(game, "function_mine_raids", text, [], mail.Key(AREAS[row.areaid]), row.tab, *values)


def take(state, id, key, moment):
    """Whoever comes leaves the mine that he had in this area. One who has come long ago is gone again."""
    if not stays(moment):
        return state["holders"].pop(str(id), None)
    left = [other for other, holder in state["holders"].items() if holder["key"] == key and mine(int(other)).areaid == mine(id).areaid]
    for other in left:
        del state["holders"][other]
    state["holders"][str(id)] = {"key": key, "since": moment, "helpers": 0, "tookAt": moment}


def attack(game, state, area, hour, lot):
    """If the player is driven out, a share of his ore is lost."""
    place, own_key = state["own"][area], role(game)["roleKey"]
    id, key, moment = place["mine"], lot.choice(place.get("foes") or foes(game)), place["since"] + hour * HOUR
    tired = line_ups.weakened(who(game, own_key).team, hour_of(hour * HOUR).fatigue)
    report = replays.challenge(game, own_key, TAKEN, others=tired, by=key, moment=moment)
    visitor, state["attacked"], kept, loot = who(game, key).name, True, 0, 0
    if report["won"]:
        ore = earned(game, place, moment)
        loot = ore * hour_of(hour * HOUR).rob // WHOLE
        kept = game.give(Kind.Mineral, 0, ore - loot)["rewardCount"]
        del state["own"][area]
        take(state, id, key, moment)
        tell(game, "Raids_LostMail", id, moment, mail.Key(mine(id).name), visitor, loot, kept)
    note(game, state, ATTACKED, id, moment=moment, handelUid=key, handelName=visitor, result=int(report["won"]),
         loot=loot, income=kept, videoId=report["id"])


@rule
def CG_Mine_LogData(game, request):
    state = world(game)
    news = state["news"]
    if request.type == OTHERS_NEWS:
        came = sorted(state["holders"].items(), key=lambda each: -each[1]["since"])[:OTHERS_KEPT]
        news = [{"handelName": who(game, holder["key"]).name, "eventName": who(game, before).name,
                 "mineId": int(id), "createTime": holder["since"] // 1000}
                for (id, holder), before in zip(came, population.strangers(OTHERS_KEPT, 2 * population.MANY))]
    yield "GC_Mine_MyLog", {"type": request.type, "logList": [each | {"createTime": fitting(each["createTime"])} for each in news]}
