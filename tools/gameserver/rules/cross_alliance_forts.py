"""What players do with forts in the alliance war, and what they see of the lands."""
from kit import *
from rules import formation
from rules.cross_alliance import *
from rules.cross_alliance_tasks import *
from rules.people import replays, who
from rules.tasks import fought

COLLECTED_THERE = 54  # the type of the push with what a fort has brought
SEARCHED = 2  # an update of forts that shows who holds them
FIGHT_TEAM, GARRISONS = 120, (117, 118, 119)
MOST_ATTACKS = 5  # with one request


def is_officer(game):
    return game.fields("GC_Load_Club_Info", "myInfo")["title"] <= club.VICE_LEADER


def day_of_fights(game):
    """Counted from 0 on, and when it has begun; None while nobody fights."""
    begin, end = fights(game)
    day = (now() - begin) // DAY
    return (day, begin + day * DAY) if begin <= now() < end else None


def rally(game, state):
    """The land to which the club is called, or 0. For those who can't choose it the leader does, on each day of the fights."""
    if is_officer(game):
        return state["rally"]
    if not role(game)["clubId"] or not (day := day_of_fights(game)):
        return 0
    return random.Random(f"rally {state['seed']} {day[0]}").choice([land.id for land in lands() if opens(game, land) <= day[1]])


@after("CG_Sys_GetTime")
def leader_calls(game, name):
    """He also writes it into the club's chat, once that has begun with its first lines."""
    if not role(game)["clubId"] or is_officer(game) or not chat.chat(game)["lines"] or not functions.is_open(game, FUNCTION) \
            or not activities.of_type(game, WAR) or not (day := day_of_fights(game)):
        return
    state, leader = war(game), club.leader(game)
    if leader and state.get("called") != day[0]:
        state["called"] = day[0]
        place = table("crossAllianceCompetPTemplateVO")[rally(game, state)].cityName
        chat.tell(game, chat.say(game, leader, game.worded("crossAlliance129", game.worded(place)), chat.CLUB, time=day[1]))


def overview(game):
    state = war(game)
    defend(game, state)
    rest(state)
    lost, state["lost"] = state["lost"], 0
    up = shield(state)
    return "GC_Show_CrossMine_Info", {
        "rallyId": rally(game, state), "physical": state["strength"], "buyTime": state["bought"].get(str(OFFER), 0), "isDialog": lost,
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
    defend(game, state)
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
    if now() < opens(game, row):
        raise Refused()
    key, team = holder(game, state, land, fort), formation.team(game, str(FIGHT_TEAM))
    if key != request.uniqueHumanId:
        raise Refused(CHANGED_HANDS)
    if any(hero["key"] in own["team"] for own in state["own"] for hero in team):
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
    yield "GC_CrossMine_Occupy_Fort", {"isPlayFight": int(plays),
                                       "crossMineReportList": [shown_report(game, each) for each in reports[::-1]]}
    if plays:
        yield from replays.outcome(game, reports[0])
    yield unasked(overview(game))
    yield unasked(news_of(game, state, land, fort))


def attack(game, state, land, fort, rival, team):
    defenders, searched = who(game, rival).team, state["searched"].get(f"{land}/{fort}", 0)
    report = replays.challenge(game, rival, WON, team, in_spirits(game, state, land, fort, defenders), kind=ATTACK, rival=rival,
                               supplies=0, boxes=0, hides_power=searched + settings().probeTime < now())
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
         who(game, report["rival"]).name)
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
        raise Refused(CHANGED_HANDS)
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
    defend(game, state)  # until now, without it
    state["shield"] = now()
    yield "GC_Open_CrossMine_Stick", {"isStick": 1, "stickState": RAISED, "stickOpenTime": state["shield"]}
    yield unasked(overview(game))


@rule
def CG_Set_CrossMine_Rally(game, request):
    club.own(game)
    if not is_officer(game) or request.rallyId and request.rallyId not in table("crossAllianceCompetPTemplateVO"):
        raise Refused()
    war(game)["rally"] = request.rallyId
    yield "GC_Set_CrossMine_Rally", {"rallyId": request.rallyId}
