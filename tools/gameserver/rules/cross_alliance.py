"""The alliance war: every week the clubs of several servers take forts from each other, for what these yield."""
import random

from clock import until_day
from kit import *
from rules import activities, club, formation, functions, heroes, mail
from rules.charge import purchase
from rules.role import role
from rules.shared import replays, rivals
from rules.tasks import fought

WAR, FUNCTION = 484, 243  # the type of its activity
LOST_FORT_DOT, TASK_DOT = 129, 130
WON = 76  # the status of a won fight
COLLECTED_THERE = 54  # the type of the push with what a fort has brought
SEARCHED = 2  # an update of forts that shows who holds them
ATTACK, DEFENCE = 0, 1  # what a report is about
YIELDED, ROBBED, WON_FROM, DRIVEN_OUT = 1, 2, 3, 4  # what a record tells
FIGHT_TEAM, GARRISONS = 120, (117, 118, 119)
OWN_CLUB, VICTORIES, SUPPLIES, CLUBS, TERRITORIES = range(1, 6)  # rankings
HOLD, FIGHT, SEARCH, COLLECT = range(1, 5)  # tasks
OFFER = 10_000  # the marching orders among the offers
UNUSED, RAISED, USED = 0, 1, 2  # the shield
ASSAULTS_EVERY = 6 * HOUR  # on the player's forts
BOX_EVERY = HOUR // 2  # a fort may bring one
TIER = 100  # a fort's id is its tier times this, and its number
MOST = 3  # forts that the player can hold
ENEMIES = 30  # players who hold the others
MOST_ATTACKS = 5  # with one request
CONTESTED, OWNED = 1, 2  # a land's manorStage, by how many of its forts one club holds
TASK_READY, TASK_TAKEN = 1, 2  # a task's state
MOST_ASSAULTS = 3  # on a fort, however long the player was away
DAY_MINUTES = 24 * 60

season = Stages("cross_alliance", preparing=DAY_MINUTES, fighting=3 * DAY_MINUTES, counting=DAY_MINUTES // 2,
                resting=5 * DAY_MINUTES // 2)


def settings():
    return table("crossAllianceConstantTemplateVO")[1]


def lands():
    return table("crossAllianceCompetPTemplateVO").rows


def stage(game):
    """The activity says when the war has begun."""
    game.state("schedules").setdefault("cross_alliance", {}).setdefault("start", activities.required(game, WAR)["startTime"])
    return season.now(game)


@after("CG_Sys_GetTime")
def war_goes_on(game, name):
    if "cross_alliance" in game.state("schedules") and activities.of_type(game, WAR):
        stage(game)


@season.begins
def preparing(game, stage):
    game.state("cross_alliance").clear()
    war(game)  # at once, for whoever has looked at the last one and holds its state
    for garrison in GARRISONS:
        move_in(game, garrison, [])


@season.begins
def counting(game, stage):
    """What lies in the player's forts counts and comes home. What the club's place and its lands bring comes by mail, too."""
    state, name, found = war(game), own_club(game)["clubName"], []
    for own in state["own"]:
        supplies, boxes = stored(game, state, own["land"], own["fort"], stage.start)
        gain(state, supplies)
        found += open_boxes(activities.Parcel(game), state, own["land"], own["fort"], boxes)
    mail.send_left(game, "function_alliance_war", found)
    game.state("cross_alliance_last")["rankings"] = honours(game)
    send_home(game, state)
    if not name or not state["supplies"]:
        return
    place = next(entry["rank"] for entry in club_ranking(game) if entry["clubName"] == name)
    mail.send_prize(game, "Alliance_MailPlace", "Alliance_MailPlaceText", table("crossAllianceRewardTemplateVO").rows, place,
                    "rankingLower", "rankingTop")
    for land in lands():
        if manor(game, land)["isMyClub"]:
            mail.send(game, "Alliance_MailLand", "Alliance_MailLandText",
                      [reward(*each) for each in table("crossAllianceOccupiedTemplateVO")[land.id].rewards])


def send_home(game, state):
    """The teams leave their forts, which the player keeps in the rankings."""
    note_forts(game)
    for own in state["own"]:
        state["holders"][f"{own['land']}/{own['fort']}"] = role(game)["roleKey"]
        move_in(game, own["garrison"], [])
    state["own"] = []


@club.binds_members
def war_binds(game):
    return bool(functions.is_open(game, FUNCTION) and activities.of_type(game, WAR)) and stage(game).name in ("fighting", "counting")


def clubs(game):
    """Those that fight in this war."""
    return {*rivals.CLUBS[:4], own_club(game)["clubName"]} - {""}


def enemies(game):
    """Players who can be beaten, the strongest first."""
    return rivals.near(game, ENEMIES, clubs=clubs(game))


def war(game):
    """What the player has done in this war."""
    state = game.state("cross_alliance")
    if "own" not in state:
        state.update(own=[], holders={}, morale={}, searched={}, supplies=0, boxes=0, wins=0, fights=0, rally=0, bought={}, records=[],
                     strength=settings().strength, rested=now(), lost=0, shield=0, seed=role(game)["roleKey"] + stage(game).cycle,
                     rivals=enemies(game))
    return state


def war_to_fight(game):
    """The same for what can only be done while the clubs fight."""
    if stage(game).name != "fighting":
        raise Refused()
    return war(game)


# The forts.

def forts(land):
    return [tier * TIER + number for tier in (1, 2, 3) for number in range(1, land[f"strongholdNum{tier}"] + 1)]


def of_tier(land, fort, column):
    """What a land's row says of the forts of this tier."""
    return table("crossAllianceCompetPTemplateVO")[land][f"{column}{fort // TIER}"]


def kind_of(land, fort):
    return table("crossAllianceCityTemplateVO")[of_tier(land, fort, "strongholdTpye")]


def dice(state, land, fort, *draw):
    """What is random about a fort is the same throughout a war."""
    return random.Random("/".join(map(str, (state["seed"], land, fort, *draw))))


def own_fort(state, land, fort):
    return next((each for each in state["own"] if (each["land"], each["fort"]) == (land, fort)), None)


def garrison(game, own):
    """Those who still hold a fort of the player's: heroes can be used up elsewhere."""
    known = {hero["key"]: hero for hero in heroes.owned(game)}
    return [known[key] for key in own["team"] if key in known]


def holder(game, state, land, fort):
    """0 if nobody is there. The best forts have the strongest holders."""
    if own_fort(state, land, fort):
        return role(game)["roleKey"]
    name, lot, tier = f"{land}/{fort}", dice(state, land, fort), fort // TIER
    if name in state["holders"]:
        return state["holders"][name]
    if lot.random() < .2 * tier - .1:
        return 0
    third = len(state["rivals"]) // 3
    return lot.choice(state["rivals"][(tier - 1) * third:tier * third])


def morale(state, land, fort):
    own = own_fort(state, land, fort)
    return own["morale"] if own else state["morale"].get(f"{land}/{fort}", dice(state, land, fort).randrange(55, 101))


def club_bonus(game, land):
    """(of supplies, of boxes): what a land gives to the player's club, if that holds or rules it."""
    held = manor(game, land)
    stage = held["manorStage"] if held["isMyClub"] else 0
    return land.allianceBonus1 * (stage >= CONTESTED) + land.allianceBonus2 * (stage == OWNED), land.allianceBonus3 * (stage == OWNED)


def holds(game, own):
    """How the club has held the land since the player took his fort there: from when on, and its bonuses."""
    known = own.setdefault("holds", [])
    bonus = list(club_bonus(game, table("crossAllianceCompetPTemplateVO")[own["land"]]))
    if not known or known[-1][1:] != bonus:
        known.append([now() if known else own["since"], *bonus])
    return known


def stored(game, state, land, fort, moment=None):
    """(supplies, boxes) that lie in a fort. All is counted from when it was taken, so that collecting often breaks nothing off."""
    own, step = own_fort(state, land, fort), settings().resourcesTime
    since, known = (own["since"], holds(game, own)) if own else (0, [[0, 0, 0]])
    begin, end = (own["fetched"], moment or now()) if own else (0, dice(state, land, fort).randrange(20, 90) * step)
    output, bonus = kind_of(land, fort).outputNum, table("crossAllianceCompetPTemplateVO")[land].territoryBonus

    def brought(until):
        ends = [hold[0] for hold in known[1:]] + [until]
        return sum(((min(end, until) - since) // step - (start - since) // step) * output * (WHOLE + bonus + more)
                   for (start, more, _), end in zip(known, ends) if start < until) // WHOLE

    def holds_box(draw):
        more = next((more for start, _, more in reversed(known) if start <= since + draw * BOX_EVERY), 0)
        return dice(state, land, fort, since, draw).random() * WHOLE < of_tier(land, fort, "OutputProbab") * (WHOLE + more) / WHOLE

    return brought(end) - brought(begin), sum(map(holds_box, range((begin - since) // BOX_EVERY, (end - since) // BOX_EVERY)))


def own_club(game):
    return game.fields("GC_Load_Club_Info", "clubInfo")


def server_of(game, name):
    """The one in which the club's id ends."""
    own = own_club(game)
    return own["id"] % club.ID_STEP if name == own["clubName"] else club.server_of(rivals.CLUBS.index(name))


def club_of(game, key):
    return rivals.rival(game, key)["clubName"]


def shown_fort(game, state, land, fort):
    key, (supplies, boxes) = holder(game, state, land, fort), stored(game, state, land, fort)
    fields = {"manorId": land, "fortId": fort, "morale": morale(state, land, fort), "pebbleNum": supplies, "boxNum": boxes}
    if not key:
        return fields | {"pebbleNum": 0, "boxNum": 0}
    own, club = own_fort(state, land, fort), club_of(game, key)
    team = garrison(game, own) if own else rivals.line_up(game, key)
    return rivals.named(game, "CrossMineFortData", rivals.with_team(rivals.rival(game, key), team)) | fields | {
        "uniqueHumanId": rivals.member_id(game, key), "clubName": club, "clubAbbreviation": rivals.short_name(game, club), "serverId": server_of(game, club),
        "isMyClub": int(club == own_club(game)["clubName"]), "occupyTime": own["since"] if own else now() - HOUR * 9, "lastFetchTime": own["fetched"] if own else 0,
        "probeTime": state["searched"].get(f"{land}/{fort}", 0), "stickState": int(bool(own) and shield(state) == RAISED)}


def manor(game, land):
    """A land, with the club that holds most of its forts."""
    state = war(game)
    held = [club_of(game, key) for key in (holder(game, state, land.id, fort) for fort in forts(land)) if key]
    best = max(sorted(set(held)), key=held.count, default="")
    share = held.count(best) / len(forts(land))
    if share < 1 / 4:
        return {"manorId": land.id, "peopleCount": len(held), "isMyClub": 0}
    return {"manorId": land.id, "peopleCount": len(held), "manorStage": OWNED if share >= 1 / 2 else CONTESTED, "clubName": best,
            "clubAbbreviation": rivals.short_name(game, best), "isMyClub": int(best == own_club(game)["clubName"]), "clubServerId": server_of(game, best)}


# The player's troops.

def rest(state):
    """The troops' strength comes back with time."""
    state["strength"], state["rested"] = regained(state["strength"], state["rested"], settings().restoreStrength, settings().strength)


def show_strength(game, state):
    game.push("GC_Update_CrossMine_physical", {"physical": state["strength"], "lastPhysicalTime": state["rested"]})


def check_strength(state, needed):
    rest(state)
    if state["strength"] < needed:
        raise Refused(NOT_ENOUGH)


def spend(game, state, strength):
    check_strength(state, strength)
    if state["strength"] >= settings().strength:
        state["rested"] = now()
    state["strength"] -= strength
    show_strength(game, state)


def move_in(game, battle_type, keys):
    """Makes these heroes the team of this battle type."""
    if game.state("formations").get(str(battle_type), []) != keys:
        game.state("formations")[str(battle_type)] = keys
        game.push("GC_Init_Battle_Array", {"battleType": battle_type, "heroKeys": keys})


def leave(game, state, fort):
    """The player no longer holds it."""
    state["own"].remove(fort)
    move_in(game, fort["garrison"], [])


def give_up(game, state, fort):
    """Leaves it to nobody."""
    leave(game, state, fort)
    state["holders"][f"{fort['land']}/{fort['fort']}"] = 0


def shield(state, moment=None):
    """It can be raised again some time after it has fallen."""
    moment = moment or now()
    if not state["shield"] or moment < state["shield"]:
        return UNUSED
    falls = state["shield"] + settings().holdFastTime
    return RAISED if moment < falls else USED if moment < falls + settings().holdFastCoolTime else UNUSED


def note(state, kind, land, rewards, name="", moment=None):
    state["records"] = [{"type": kind, "manorId": land, "name": name, "recordTime": moment or now(), "rewardDataList": rewards},
                        *state["records"]][:20]


def assaults(game, state):
    """Now and then somebody tries to take a fort of the player's, also while he is away."""
    due = []
    for own in state["own"]:
        count = int((now() - own["watched"]) // ASSAULTS_EVERY)
        own["watched"] += count * ASSAULTS_EVERY
        due += [(own["watched"] - back * ASSAULTS_EVERY, own) for back in range(min(count, MOST_ASSAULTS))]
    for moment, own in sorted(due, key=lambda each: each[0]):
        if own in state["own"] and shield(state, moment) != RAISED:
            assault(game, state, own, random.choice(attackers(game, state)), moment)


def attackers(game, state):
    """Nobody attacks his own club."""
    return [key for key in state["rivals"] if club_of(game, key) != own_club(game)["clubName"]]


def assault(game, state, own, rival, moment):
    """He takes the fort once its defenders have no morale left."""
    team = garrison(game, own)
    report = replays.challenge(game, role(game)["roleKey"], WON, others=team, by=rival)
    wear_down(state, own["land"], own["fort"], report, team)
    report.update(kind=DEFENCE, rival=rival, supplies=0, boxes=0, time=moment)
    if own["morale"] > 0:
        return
    report["supplies"], report["boxes"] = loot(game, state, own["land"], own["fort"], moment)
    state["lost"] = state["unread"] = 1
    taken = [reward(Kind.CrossAllianceRes, 0, report["supplies"])]
    note(state, DRIVEN_OUT, own["land"], taken, rivals.rival(game, rival)["name"], moment)
    leave(game, state, own)
    name = f"{own['land']}/{own['fort']}"
    state["holders"][name], state["morale"][name] = rival, settings().moraleTop


def wear_down(state, land, fort, report, defenders):
    """A won fight costs the defenders most of their morale."""
    left, loss = morale(state, land, fort), settings().heroMorale
    if report["won"]:
        loss = settings().moraleDefensive + settings().heroMorale * len(defenders)
    loss = min(loss, left)
    report.update(land=land, fort=fort, morale=left - loss, loss=loss)
    own = own_fort(state, land, fort)
    if own:
        own["morale"] = left - loss
    else:
        state["morale"][f"{land}/{fort}"] = left - loss


def loot(game, state, land, fort, moment=None):
    """(supplies, boxes) that whoever takes a fort finds there."""
    supplies, boxes = stored(game, state, land, fort, moment)
    return supplies * kind_of(land, fort).grabRatio // WHOLE, boxes


def shown_report(game, report):
    attacked = report["kind"] == ATTACK
    return rivals.shown(
        game, report["rival"], "CrossMineReportData", "enemy", combatBackKey=str(report["id"]), battleTime=report["time"],
        reportType=report["kind"], isWin=int(report["won"] == attacked), isHold=int((report["morale"] == 0) == attacked),
        nowMorale=report["morale"], lossMorale=report["loss"], lootBoxNum=report["boxes"],
        enemyClubAbbreviation=rivals.short_name(game, club_of(game, report["rival"])),
        lootRewardList=[reward(Kind.CrossAllianceRes, 0, report["supplies"])])


# What the player sees.

def overview(game):
    state, now_on = war(game), stage(game)
    for own in list(state["own"]):
        if not garrison(game, own):
            give_up(game, state, own)
    if now_on.name == "fighting":
        assaults(game, state)
    rest(state)
    lost, state["lost"] = state["lost"], 0
    up = shield(state)
    return "GC_Show_CrossMine_Info", {
        "rallyId": state["rally"], "physical": state["strength"], "buyTime": state["bought"].get(str(OFFER), 0), "isDialog": lost,
        "lastPhysicalTime": state["rested"], "lastRefreshTime": now(), "isStick": int(up == RAISED), "stickState": up,
        "stickOpenTime": state["shield"], "lastStickEndTime": state["shield"] + settings().holdFastTime if up == USED else 0,
        "crossMineFortList": [shown_fort(game, state, own["land"], own["fort"]) for own in state["own"]],
        "crossMineManorList": [manor(game, land) for land in lands()]}


@rule
def CG_Show_CrossMine_Info(game, request):
    tell_of_boxes(game, war(game))
    yield overview(game)


@rule
def CG_Show_CrossMine_Manor(game, request):
    state, land = war(game), table("crossAllianceCompetPTemplateVO").get(request.manorId)
    if not land:
        raise Refused()
    wanted = [fort for fort in forts(land) if not request.fortIdList or fort in request.fortIdList]
    yield "GC_Show_CrossMine_Manor", {"manorId": land.id, "operType": request.operType, "lastRefreshTime": now(),
                                      "crossMineFortList": [shown_fort(game, state, land.id, fort) for fort in wanted]}


def news_of(game, state, land, fort, kind=0):
    return "GC_Update_CrossMine_Fort", {"operType": kind, "crossMineFort": [shown_fort(game, state, land, fort)]}


def unasked(answer):
    """Beside the answer that ends a request."""
    name, fields = answer
    return name, fields | {"transactionId": 0}


def land_of(request):
    """Where a fort stands that a request names."""
    land = table("crossAllianceCompetPTemplateVO").get(request.manorId)
    if not land or request.fortId not in forts(land):
        raise Refused()
    return land


@rule
def CG_CrossMine_Occupy_Fort(game, request):
    """A free fort is taken at once; the others lose morale with each fight, and fall without any."""
    state, land, fort = war_to_fight(game), request.manorId, request.fortId
    row = land_of(request)
    if len(state["own"]) >= MOST or not 1 <= request.count <= MOST_ATTACKS:
        raise Refused()
    # The central lands (cityType 0) open later than the others.
    if not row.cityType and now() < stage(game).start - settings().preparationTime + settings().remainingTime:
        raise Refused()
    key, team = holder(game, state, land, fort), formation.team(game, str(FIGHT_TEAM))
    if key != request.uniqueHumanId or any(hero["key"] in own["team"] for own in state["own"] for hero in team):
        raise Refused()
    if key and club_of(game, key) == own_club(game)["clubName"]:
        raise Refused()
    cost = settings().occupiedStrength if key else settings().consumeStrength
    check_strength(state, cost * request.count)
    if shield(state) == RAISED:  # whoever attacks gives it up
        state["shield"] = now() - settings().holdFastTime
    reports = []
    while key and len(reports) < request.count and morale(state, land, fort):
        reports.append(attack(game, state, land, fort, key, team))
    spend(game, state, cost * max(len(reports), 1))  # what the last attacks would have cost stays, if the fort has fallen before
    plays = len(reports) == 1 == request.count  # a single fight is watched, and what was found is told afterwards
    if key and not morale(state, land, fort):
        state["untold"] = plunder(game, state, land, fort, reports[-1])
        if not plays:
            tell_of_boxes(game, state)
    if not key or not morale(state, land, fort):
        take(game, state, land, fort, team)
    yield "GC_CrossMine_Occupy_Fort", {"isPlayFight": int(plays), "crossMineReportList": [shown_report(game, each) for each in reports[::-1]]}
    if plays:
        yield from replays.outcome(game, reports[0])
    yield unasked(overview(game))
    yield unasked(news_of(game, state, land, fort))


def attack(game, state, land, fort, rival, team):
    """The less morale the defenders have, the weaker they fight."""
    defenders, spirit = rivals.line_up(game, rival), morale(state, land, fort)
    lowered = next(row.reducedStrength for row in table("crossAllianceMoraleTemplateVO").rows
                   if row.moraleLower <= spirit <= row.moraleTop)
    report = replays.challenge(game, rival, WON, team, rivals.weakened(defenders, lowered), kind=ATTACK, rival=rival,
                               supplies=0, boxes=0)
    wear_down(state, land, fort, report, defenders)
    state["fights"] += 1
    state["wins"] += report["won"]
    count(game, FIGHT)
    fought(game)
    return report


def plunder(game, state, land, fort, report):
    """What lies in a fort goes to whoever has won the last fight for it. Returns what was in the boxes."""
    report["supplies"], report["boxes"] = loot(game, state, land, fort)
    gain(state, report["supplies"])
    count(game, COLLECT, report["supplies"])
    found = open_boxes(game, state, land, fort, report["boxes"])
    note(state, WON_FROM, land, summed([reward(Kind.CrossAllianceRes, 0, report["supplies"]), *found]),
         rivals.rival(game, report["rival"])["name"])
    return found


def tell_of_boxes(game, state):
    if found := state.pop("untold", None):
        game.push("GC_Sys_Reward", {"rewardList": summed(found)})


def take(game, state, land, fort, team):
    """The player holds the fort from now on, with this team."""
    garrison = next(each for each in GARRISONS if all(own["garrison"] != each for own in state["own"]))
    keys = [hero["key"] for hero in team]
    state["own"].append({"land": land, "fort": fort, "since": now(), "fetched": now(), "watched": now(), "morale": settings().moraleTop,
                         "garrison": garrison, "team": keys})
    move_in(game, garrison, keys)
    move_in(game, FIGHT_TEAM, [])
    count(game, HOLD)


def gain(state, supplies):
    state["supplies"] += supplies


def open_boxes(game, state, land, fort, boxes):
    """What was in them."""
    state["boxes"] += boxes
    rows = list(table("crossAllianceOutput1TemplateVO").where(outputGroup=of_tier(land, fort, "specialOutput")))
    drawn = random.choices(rows, [row.outputProbability for row in rows], k=boxes) if boxes else []
    return [game.give(row.rewardType, row.rewardId, row.rewardNum) for row in drawn]


def bring_home(game, state, own):
    """What lies in a fort of the player's."""
    supplies, boxes = stored(game, state, own["land"], own["fort"])
    if not supplies:
        return []
    brought = [reward(Kind.CrossAllianceRes, 0, supplies), *open_boxes(game, state, own["land"], own["fort"], boxes)]
    own["fetched"] = now()
    gain(state, supplies)
    count(game, COLLECT, supplies)
    note(state, YIELDED, own["land"], summed(brought))
    return brought


@rule
def CG_CrossMine_Fetch_Reward(game, request):
    state, rewards, done = war_to_fight(game), [], []
    for wanted in request.crossMineFetchList:
        own = own_fort(state, wanted["manorId"], wanted["fortId"])
        brought = bring_home(game, state, own) if own and now() >= own["fetched"] + settings().timeInterval else []
        if not brought:
            raise Refused()
        rewards += brought
        done.append(own)
    if not done:
        raise Refused()
    yield "GC_Sys_Reward", {"type": COLLECTED_THERE, "rewardList": summed(rewards)}
    yield "GC_Update_CrossMine_Fort", {"crossMineFort": [shown_fort(game, state, own["land"], own["fort"]) for own in done]}


@rule
def CG_CrossMine_Search(game, request):
    state, land = war_to_fight(game), land_of(request)
    if holder(game, state, land.id, request.fortId) != request.uniqueHumanId:
        raise Refused()
    spend(game, state, settings().probeStrength)
    state["searched"][f"{request.manorId}/{request.fortId}"] = now()
    count(game, SEARCH)
    yield news_of(game, state, request.manorId, request.fortId, SEARCHED)


@rule
def CG_CrossMine_Recall_Fort(game, request):
    state = war_to_fight(game)
    own = own_fort(state, request.manorId, request.fortId)
    if not own:
        raise Refused()
    game.pay(Kind.NormalItem, settings().specialProps, settings().withdrawNumber)
    brought = bring_home(game, state, own)
    give_up(game, state, own)
    if brought:
        yield "GC_Sys_Reward", {"type": COLLECTED_THERE, "rewardList": summed(brought)}
    yield unasked(overview(game))
    yield news_of(game, state, own["land"], own["fort"])


@rule
def CG_CrossMine_BuyMorale(game, request):
    own = own_fort(war_to_fight(game), request.manorId, request.fortId)
    if not own or request.useNum < 1 or own["morale"] + (request.useNum - 1) * settings().exchangeMorale >= settings().moraleTop:
        raise Refused()
    game.pay(Kind.NormalItem, settings().specialProps, request.useNum)
    own["morale"] = min(own["morale"] + request.useNum * settings().exchangeMorale, settings().moraleTop)
    yield news_of(game, war(game), own["land"], own["fort"])


@rule
def CG_Open_CrossMine_Stick(game, request):
    state, last = war_to_fight(game), stage(game).start - settings().preparationTime + settings().holdFastRemainingTime
    if shield(state) != UNUSED or not state["own"] or now() > last:
        raise Refused()
    assaults(game, state)  # those that the last one has kept away
    state["shield"] = now()
    yield "GC_Open_CrossMine_Stick", {"isStick": 1, "stickState": RAISED, "stickOpenTime": state["shield"]}
    yield unasked(overview(game))


@rule
def CG_Set_CrossMine_Rally(game, request):
    if request.rallyId and request.rallyId not in table("crossAllianceCompetPTemplateVO"):
        raise Refused()
    war(game)["rally"] = request.rallyId
    yield "GC_Set_CrossMine_Rally", {"rallyId": request.rallyId}


# Reports and rankings.

@rule
def CG_Show_CrossMine_Reports(game, request):
    war(game)["unread"] = 0
    yield "GC_Show_CrossMine_Reports", {"crossMineReportList": [shown_report(game, each) for each in replays.reports(game, WON)]}


@rule
def CG_CrossMine_PlayReport(game, request):
    report = replays.kept(game, WON, request.combatBackKey)
    yield "GC_CrossMine_PlayReport"
    yield from replays.outcome(game, report, watched=1)


@rule
def CG_Show_CrossMine_Record(game, request):
    yield "GC_Show_CrossMine_Record", {"crossMineRecordList": war(game)["records"]}


def progress(game):
    """How much of the war has been fought."""
    now_on = stage(game)
    return {"preparing": 0, "counting": 1, "resting": 1}.get(now_on.name, (now() - now_on.start) / (now_on.end - now_on.start))


def ranked(game, scores, field):
    entries = rivals.ranking(game, "CrossMineRankData", scores, field)
    for entry in entries:
        server = server_of(game, entry["clubName"])
        entry |= {"clubAbbreviation": rivals.short_name(game, entry["clubName"]), "serverId": server, "serverName": rivals.SERVERS[server][0]}
    return entries


def gathered(game, edition="", share=None):
    """The supplies of all players, in this war or in another edition, as it is when this share of it has been fought. A club
    that the player has founded has only his own."""
    share = progress(game) if share is None else share
    members = {each["uid"]: 0 if club.is_young(game) else int((900 + each["uid"] // 10_000 % 97 * 40) * share) for each in own_members(game)}
    return fighters(game, topic(game, edition), int(9000 * share) + 50) | members | {
        role(game)["roleKey"]: 0 if edition else war(game)["supplies"]}


def topic(game, edition):
    return f"alliance war {edition or stage(game).cycle}"


def club_ranking(game, edition="", share=None):
    """A club has what its members have gathered."""
    own = own_club(game)
    supplies = dict.fromkeys(sorted(clubs(game) - ({own["clubName"]} if edition and club.is_young(game) else set())), 0)
    for key, count in gathered(game, edition, share).items():
        name = own["clubName"] if key == role(game)["roleKey"] else club_of(game, key)
        if name in supplies:
            supplies[name] += count
    held, entries = [manor(game, land).get("clubName") for land in lands()], []
    for place, name in enumerate(sorted(supplies, key=supplies.get, reverse=True), 1):
        entries.append({"rank": place, "clubName": name, "clubAbbreviation": rivals.short_name(game, name),
                        "pebbleNum": supplies[name], "manorNum": held.count(name), "serverId": server_of(game, name),
                        "clubId": own["id"] if name == own["clubName"] else place})
    return entries


def ranking(game, kind, edition="", share=None):
    """The entries of one of the rankings, likewise."""
    state, key, share = war(game), role(game)["roleKey"], progress(game) if share is None else share
    if kind == CLUBS:
        return club_ranking(game, edition, share)
    if kind == TERRITORIES:
        held = [manor(game, land) for land in lands()]
        return [{"manorId": each["manorId"], "clubName": each.get("clubName", ""), "clubAbbreviation": each.get("clubAbbreviation", ""),
                 "clubId": int(bool(each.get("clubName"))), "serverId": each.get("clubServerId", 0)} for each in held]
    if kind == VICTORIES:
        won = fighters(game, topic(game, edition), int(60 * share) + 3) | {key: 0 if edition else state["wins"]}
        entries = ranked(game, won, "winNum")
        for entry in entries:
            fights = state["fights"] if entry["humanId"] == key else entry["winNum"] * (20 + entry["rank"]) // 20 + 1
            entry["odds"] = round(WHOLE * entry["winNum"] / fights)
        return entries
    supplies = gathered(game, edition, share)
    if kind == OWN_CLUB:
        own = {key, *(each["uid"] for each in own_members(game))}
        return ranked(game, {each: count for each, count in supplies.items() if each in own}, "pebbleNum")
    return [entry | {"boxNum": state["boxes"] if entry["humanId"] == key else entry["pebbleNum"] // 150}
            for entry in ranked(game, supplies, "pebbleNum")]


def own_members(game):
    return club.life(game)["members"] if own_club(game)["clubName"] else []


def fighters(game, topic, best):
    """Scores of players whose clubs are in the war."""
    known = clubs(game)
    return {key: score for key, score in rivals.scores(game, topic, best, rivals.MANY // 2).items() if club_of(game, key) in known}


@rule
def CG_Show_CrossMine_Rank(game, request):
    state, places, club = war(game), ranking(game, request.rankType), own_club(game)["clubName"]
    if request.rankType == CLUBS:
        own = next((entry for entry in places if entry["clubName"] == club), {})
    else:
        own = next((entry for entry in places if entry.get("humanId") == role(game)["roleKey"]), {})
    yield "GC_Show_CrossMine_Rank", {
        "rankType": request.rankType, "crossMineRankList": places, "myRank": own.get("rank", 0), "myWinNum": state["wins"],
        "myPebbleNum": own.get("pebbleNum", state["supplies"]), "myClubName": club,
        "myClubAbbreviation": rivals.short_name(game, club)}


def honours(game, *edition):
    return [{"rankType": kind, "crossMineRankList": ranking(game, kind, *edition)} for kind in (VICTORIES, SUPPLIES, CLUBS, TERRITORIES)]


@rule
def CG_CrossMine_Honor(game, request):
    """Of the last war. Before the player's first one, others have fought."""
    rankings = game.state("cross_alliance_last").get("rankings") or honours(game, "before", 1)
    yield "GC_CrossMine_Honor", {
        "heroCode": rivals.line_up(game, rankings[0]["crossMineRankList"][0]["humanId"])[0]["heroId"],
        "honorClubRewardList": [{"startRank": row.rankingLower, "endRank": row.rankingTop, "rewardDataList": [reward(*each) for each in row.rewards]}
                                for row in table("crossAllianceRewardTemplateVO").rows],
        "honorManorRewardList": [{"manorId": row.id, "rewardDataList": [reward(*each) for each in row.rewards]}
                                 for row in table("crossAllianceOccupiedTemplateVO").rows],
        "honorRankList": rankings}


# Tasks and offers.

def today(game):
    return game.state("cross_alliance_today", this_day)


def count(game, task, times=1):
    """Notes that something was done for one of the day's tasks."""
    done = today(game).setdefault("done", {})
    done[str(task)] = done.get(str(task), 0) + times


def note_forts(game):
    """Whoever holds forts needn't take another one each day."""
    done = today(game).setdefault("done", {})
    done[str(HOLD)] = max(done.get(str(HOLD), 0), len(game.state("cross_alliance").get("own", [])))


def tasks(game):
    note_forts(game)
    state = today(game)
    for row in table("crossAllianceTaskTemplateVO").rows:
        done = state.get("done", {}).get(str(row.id), 0)
        yield {"taskId": row.id, "taskProgress": min(done, row.times),
               "state": TASK_TAKEN if row.id in state.get("claimed", []) else TASK_READY if done >= row.times else 0}


@closes("cross_alliance_today", this_day)
def send_left_tasks(game):
    ready = [table("crossAllianceTaskTemplateVO")[task["taskId"]] for task in tasks(game) if task["state"] == TASK_READY]
    mail.send_left(game, "function_alliance_war", [each for row in ready for each in row.rewards])


@rule
def CG_Show_CrossMine_Task(game, request):
    yield "GC_Show_CrossMine_Task", {"resetTime": now() + until_day(this_day() + 1), "crossMineTaskList": list(tasks(game))}


@rule
def CG_Fetch_CrossMine_Task(game, request):
    if not any(task["taskId"] == request.taskId and task["state"] == TASK_READY for task in tasks(game)):
        raise Refused()
    today(game).setdefault("claimed", []).append(request.taskId)
    yield from CG_Show_CrossMine_Task(game, request)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(table("crossAllianceTaskTemplateVO")[request.taskId].rewards)}


def can_return(game):
    """Whoever has seen the war's map finds it closed some minutes before the end of the fights."""
    if "cross_alliance" not in game.state("schedules") or not activities.of_type(game, WAR):
        return False
    return stage(game).name == "fighting" and now() < stage(game).end - settings().advanceTime


@dot(LOST_FORT_DOT)
def fort_was_lost(game):
    return can_return(game) and bool(war(game).get("unread"))


@dot(TASK_DOT)
def task_waits(game):
    return can_return(game) and any(task["state"] == TASK_READY for task in tasks(game))


def offers(game):
    bought = war(game)["bought"]
    limits = {OFFER: settings().purchases} | {row.id: row.limit for row in table("crossAllianceChargeTemplateVO").rows}
    return "GC_Show_CrossMine_Charge", {"crossMineChargeList": [
        {"chargeId": id, "buyCount": bought.get(str(id), 0), "state": int(bought.get(str(id), 0) >= limit)} for id, limit in limits.items()]}


@rule
def CG_Show_CrossMine_Charge(game, request):
    yield offers(game)


@rule
def CG_CrossMine_BuyProp(game, request):
    """Marching orders for gems, or strength for marching orders."""
    state, bought = war(game), war(game)["bought"]
    if request.buyNum < 1:
        raise Refused()
    if request.buyType:
        rest(state)
        game.pay(Kind.NormalItem, settings().specialProps, request.buyNum)
        state["strength"] += request.buyNum * settings().exchangeStrength
    for _ in range(0 if request.buyType else request.buyNum):
        row = table("crossAllianceCodeTemplateVO").get(bought.get(str(OFFER), 0) + 1)
        if not row or row.id > settings().purchases:
            raise Refused()
        game.pay(row.codeType, row.codeId, row.codeNum)
        bought[str(OFFER)] = row.id
        yield "GC_Sys_Reward", {"rewardList": [game.give(Kind.NormalItem, settings().specialProps, 1)]}
    yield "GC_CrossMine_BuyProp", {"buyType": request.buyType, "buyTime": bought.get(str(OFFER), 0), "physical": state["strength"],
                                   "lastPhysicalTime": state["rested"]}
    yield offers(game)


@purchase
def buy_supplies(game, product):
    row = next(iter(table("crossAllianceChargeTemplateVO").where(payShop=product.statusID)), None)
    if row:
        bought = war(game)["bought"]
        bought[str(row.id)] = bought.get(str(row.id), 0) + 1
        game.push("GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)})
        game.push(*offers(game))
        return True
