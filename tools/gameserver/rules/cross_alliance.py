"""The alliance war: every week the clubs of several servers take forts from each other, for what these yield."""
import random

from kit import *
from rules import activities, chat, club, functions, heroes, mail
from rules.formation import move_in
from rules.people import line_ups, opponents, population, replays, who
from rules.people.clubs import name_of, places, short_name
from rules.role import role

WAR, FUNCTION = 484, 243  # the type of its activity
WON = 76  # the status of a won fight
ATTACK, DEFENCE = 0, 1  # what a report is about
YIELDED, ROBBED, WON_FROM, DRIVEN_OUT = 1, 2, 3, 4  # what a record tells
BOASTS = [f"Alliance_Boast{number}" for number in range(1, 7)]  # of whoever has taken a fort
UNUSED, RAISED, USED = 0, 1, 2  # the shield
ASSAULTS_EVERY = 12 * HOUR  # on the player's forts
ATTACKS_AN_HOUR, LUCK = 3, 0.5  # of the others on each other's forts, and how many of them are won
BOX_EVERY = HOUR // 2  # a fort may bring one
TIER = 100  # a fort's id is its tier times this, and its number
ENEMIES = 30  # players who hold the others
MOST = 3  # forts that anybody can hold
CHANGED_HANDS = -2156  # a row of the error table, after which the client looks at the fort again
CONTESTED, OWNED = 1, 2  # a land's manorStage, by how many of its forts one club holds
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
    """The others don't wait until the player looks at it. It begins once he has a club, whose members are
    among them."""
    if (role(game)["clubId"] or "cross_alliance" in game.state("schedules")) and is_on(game):
        stage(game)
        defend(game, war(game))


@club.at_parting
def leave_war(game):
    """What the club has won in one that is over is won for him, too."""
    if "cross_alliance" in game.state("schedules") and activities.of_type(game, WAR):
        stage(game)


def is_on(game):
    """Whether there is a war for the player, also while the clubs prepare it or rest."""
    return functions.is_open(game, FUNCTION) and activities.of_type(game, WAR)


@club.binds_members
def war_binds(game):
    return bool(is_on(game)) and stage(game).name in ("fighting", "counting")


def fights(game):
    """When those of this war begin and end."""
    now_on, lengths = stage(game), season.lengths
    begin = now_on.start - sum(lengths[:season.names.index(now_on.name)]) + lengths[0]
    return begin, begin + lengths[1]


def opens(game, land):
    """When a land does, for everybody. The central one (cityType 0) comes after the others."""
    return fights(game)[0] + (0 if land.cityType else settings().remainingTime - settings().preparationTime)


def clubs(game):
    """Those that fight in this war."""
    return {*(name_of(game, place) for place in range(4)), own_club(game)["clubName"]} - {""}


def enemies(game):
    """Players who can be beaten, as many of each club, the strongest first."""
    names = sorted(clubs(game))
    found = [key for name in names for key in opponents.near(game, ENEMIES // len(names), of_clubs=[name])]
    return sorted(found, key=lambda key: -who(game, key).power)


def war(game):
    """What the player has done in this war."""
    state = game.state("cross_alliance")
    if "own" not in state:
        state.update(own=[], holders={}, morale={}, searched={}, supplies=0, boxes=0, wins=0, fights=0, rally=0, bought={}, records=[],
                     strength=settings().strength, rested=now(), lost=0, shield=0, hours=0, seed=role(game)["roleKey"] + stage(game).cycle,
                     rivals=[])
    if not state["rivals"] or stage(game).name == "preparing" and state.get("club") != own_club(game)["clubName"]:
        state.update(rivals=enemies(game), club=own_club(game)["clubName"])  # among whom are the members of the player's club
        state["holders"] = first_holders(state)
    return state


def war_to_fight(game):
    """The same for what can only be done while the clubs fight, and by their members."""
    if stage(game).name != "fighting" or not functions.is_open(game, FUNCTION) or not role(game)["clubId"]:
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


def first_holders(state):
    """Who holds each fort when the war begins, 0 for nobody. The better a fort, the stronger its holder. Some have two."""
    posts = sorted(((land.id, fort) for land in lands() for fort in forts(land)),
                   key=lambda post: (post[1] // TIER, dice(state, *post).random()))
    held = [post for post in posts if dice(state, *post, "held").random() >= .2 * (post[1] // TIER) - .1]
    return dict.fromkeys((f"{land}/{fort}" for land, fort in posts), 0) | {
        f"{land}/{fort}": state["rivals"][place * len(state["rivals"]) // len(held)] for place, (land, fort) in enumerate(held)}


def holder(game, state, land, fort):
    """0 if nobody is there."""
    if own_fort(state, land, fort):
        return role(game)["roleKey"]
    name = f"{land}/{fort}"
    if name in state["holders"]:
        return state["holders"][name]
    lot, tier, third = dice(state, land, fort), fort // TIER, len(state["rivals"]) // 3  # of a war that began before they were noted
    return 0 if lot.random() < .2 * tier - .1 else lot.choice(state["rivals"][(tier - 1) * third:tier * third])


def morale(state, land, fort):
    own = own_fort(state, land, fort)
    return own["morale"] if own else state["morale"].get(f"{land}/{fort}", dice(state, land, fort).randrange(55, 101))


def club_bonus(game, land):
    """(of supplies, of boxes): what a land gives to the player's club, if that holds or rules it."""
    held = manor(game, land)
    stage = held["manorStage"] if held["isMyClub"] else 0
    return land.allianceBonus1 * (stage >= CONTESTED) + land.allianceBonus2 * (stage == OWNED), land.allianceBonus3 * (stage == OWNED)


def holds(game, own, moment=None):
    """How the club has held the land since the player took his fort there: from when on, and its bonuses."""
    known = own.setdefault("holds", [])
    bonus = list(club_bonus(game, table("crossAllianceCompetPTemplateVO")[own["land"]]))
    if not known or known[-1][1:] != bonus:
        known.append([max(moment or now(), known[-1][0]) if known else own["since"], *bonus])
    return known


def pass_to(game, state, land, fort, rival, moment, losers):
    """One of the others has taken it from a member of this club, and says so in the war's channel. What that changes for the player's
    forts nearby holds from that moment on."""
    name, place = f"{land}/{fort}", game.worded(table("crossAllianceCompetPTemplateVO")[land].cityName)
    boast = dice(state, land, fort, moment, "boast").choice(BOASTS)
    chat.write_to_room(game, game.worded(boast, place, losers), rival, moment)
    state["holders"][name], state["morale"][name] = rival, settings().moraleTop
    for own in state["own"]:
        if own["land"] == land:
            holds(game, own, moment)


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
    """The one in which the club's id ends. Whoever has none fights for his own."""
    if not name:
        return population.own_server(game)
    own = own_club(game)
    id = own["id"] if name == own["clubName"] else next(club.id_of(game, place) for place in places(game) if name_of(game, place) == name)
    return id % club.ID_STEP


def club_of(game, key):
    return who(game, key).club


def shown_fort(game, state, land, fort):
    key, (supplies, boxes) = holder(game, state, land, fort), stored(game, state, land, fort)
    fields = {"manorId": land, "fortId": fort, "morale": morale(state, land, fort), "pebbleNum": supplies, "boxNum": boxes}
    if not key:
        return fields | {"pebbleNum": 0, "boxNum": 0}
    own, person = own_fort(state, land, fort), who(game, key)
    if own:
        person.team = garrison(game, own)
    return person.shown("CrossMineFortData", uniqueHumanId=person.member_id) | fields | {
        "clubAbbreviation": short_name(game, person.club), "serverId": server_of(game, person.club),
        "isMyClub": int(person.club == own_club(game)["clubName"]), "occupyTime": own["since"] if own else now() - HOUR * 9,
        "lastFetchTime": own["fetched"] if own else 0,
        "probeTime": state["searched"].get(f"{land}/{fort}", 0), "stickState": int(has_shield(game, state, key))}


def manor(game, land):
    """A land, with the club that holds most of its forts. Nobody holds one that isn't open yet."""
    state = war(game)
    held = [club_of(game, key) for key in (holder(game, state, land.id, fort) for fort in forts(land)) if key]
    best = max(sorted({*held} - {""}), key=held.count, default="")
    share = held.count(best) / len(forts(land))
    if not best or share < 1 / 4 or now() < opens(game, land):
        return {"manorId": land.id, "peopleCount": len(held), "isMyClub": 0}
    return {"manorId": land.id, "peopleCount": len(held), "manorStage": OWNED if share >= 1 / 2 else CONTESTED, "clubName": best,
            "clubAbbreviation": short_name(game, best), "isMyClub": int(best == own_club(game)["clubName"]),
            "clubServerId": server_of(game, best)}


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


def has_shield(game, state, key):
    """The others raise theirs whenever they can. It keeps nobody away from them, but makes them stronger."""
    if key == role(game)["roleKey"]:
        return shield(state) == RAISED
    (begin, end), every = fights(game), settings().holdFastTime + settings().holdFastCoolTime
    first = begin + random.Random(f"shield {state['seed']} {key}").randrange(every)
    raised = first + (now() - first) // every * every
    last = begin - settings().preparationTime + settings().holdFastRemainingTime
    return begin <= raised <= last and now() < min(raised + settings().holdFastTime, end)


def note(state, kind, land, rewards, name="", moment=None):
    state["records"] = [{"type": kind, "manorId": land, "name": name, "recordTime": moment or now(), "rewardDataList": rewards},
                        *state["records"]][:20]


def defend(game, state, until=None):
    """What the others have done meanwhile. Now and then somebody tries to take a fort of the player's. One without heroes is nobody's."""
    begin, end = fights(game)
    game.state("cross_alliance_today", this_day)  # a day that is over is paid by the forts that he had then
    until = until or now()
    hours = max((min(until, end) - begin) // HOUR, 0)
    due = [(begin + hour * HOUR, None) for hour in range(state.setdefault("hours", hours) + 1, hours + 1)]
    state["hours"] = hours
    for own in list(state["own"]):
        if not garrison(game, own):
            give_up(game, state, own)
            continue
        count = int((until - own["watched"]) // ASSAULTS_EVERY)
        due += [(own["watched"] + number * ASSAULTS_EVERY, own) for number in range(1, count + 1)]
        own["watched"] += max(count, 0) * ASSAULTS_EVERY
    homes = {key: club_of(game, key) for key in state["rivals"]} if due else {}
    for moment, own in sorted(due, key=lambda each: each[0]):
        with game.at(moment):
            if not own:
                fight_each_other(game, state, homes, moment)
            elif own in state["own"] and shield(state, moment) != RAISED:
                lot = dice(state, own["land"], own["fort"], moment)
                assault(game, state, own, lot.choice(attackers(game, state, homes)), moment)


def held_by(state):
    """How many forts each of the others holds."""
    held = dict.fromkeys(state["rivals"], 0)
    for name, key in state["holders"].items():
        if key in held and not own_fort(state, *map(int, name.split("/"))):
            held[key] += 1
    return held


def attackers(game, state, homes, victims=None):
    """Those who may attack a fort of this club, or of the player's. Nobody attacks his own club, or has more forts than he can hold."""
    victims, held = victims or own_club(game)["clubName"], held_by(state)
    return [key for key in state["rivals"] if homes[key] != victims and held[key] < MOST]


def fight_each_other(game, state, homes, moment):
    """In each hour some forts of the others are attacked. Who wins is up to chance."""
    lot = random.Random(f"{state['seed']} {(moment - fights(game)[0]) // HOUR}")
    open_lands = {land.id for land in lands() if opens(game, land) <= moment}
    names = [name for name, key in state["holders"].items() if key in homes and int(name.split("/")[0]) in open_lands]
    for name in lot.sample(names, min(ATTACKS_AN_HOUR, len(names))):
        key, (land, fort) = state["holders"][name], map(int, name.split("/"))
        rivals_there = attackers(game, state, homes, homes[key])
        if own_fort(state, land, fort) or not rivals_there:
            continue
        rival, won = lot.choice(rivals_there), lot.random() < LUCK
        state["morale"][name] = left = max(morale(state, land, fort) - lost_morale(won, line_ups.size_at(who(game, key).level)), 0)
        if not left:
            pass_to(game, state, land, fort, rival, moment, homes[key])


def assault(game, state, own, rival, moment):
    """He takes the fort once its defenders have no morale left."""
    team = garrison(game, own)
    report = replays.challenge(game, role(game)["roleKey"], WON, others=in_spirits(game, state, own["land"], own["fort"], team), by=rival,
                               moment=moment + own["garrison"])  # a number of its own, should two forts be attacked at once
    wear_down(state, own["land"], own["fort"], report, team)
    report.update(kind=DEFENCE, rival=rival, supplies=0, boxes=0, time=moment)
    if own["morale"] > 0:
        return
    report["supplies"], report["boxes"] = loot(game, state, own["land"], own["fort"], moment)
    state["lost"] = state["unread"] = 1
    taken = [reward(Kind.CrossAllianceRes, 0, report["supplies"])]
    note(state, DRIVEN_OUT, own["land"], taken, who(game, rival).name, moment)
    mail.send(game, "function_alliance_war", "Alliance_MailLost", [], who(game, rival).name,
              mail.Key(table("crossAllianceCompetPTemplateVO")[own["land"]].cityName), f"{report['supplies']:,}")
    leave(game, state, own)
    pass_to(game, state, own["land"], own["fort"], rival, moment, own_club(game)["clubName"])


def in_spirits(game, state, land, fort, defenders):
    """The less morale they have, the weaker they fight, and behind a shield they are stronger."""
    spirit = morale(state, land, fort)
    lowered = next(row.reducedStrength for row in table("crossAllianceMoraleTemplateVO").rows if row.moraleLower <= spirit <= row.moraleTop)
    behind_shield = not own_fort(state, land, fort) and has_shield(game, state, holder(game, state, land, fort))
    return line_ups.weakened(defenders, lowered - settings().holdFastMoraleReduce * behind_shield)


def lost_morale(won, defenders):
    """What an attack costs so many defenders: most of their morale if it is won."""
    return settings().heroMorale * (defenders if won else 1) + settings().moraleDefensive * won


def wear_down(state, land, fort, report, defenders):
    left = morale(state, land, fort)
    loss = min(lost_morale(report["won"], len(defenders)), left)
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
    person = who(game, report["rival"])
    return person.shown(
        "CrossMineReportData", "enemy", combatBackKey=str(report["id"]), battleTime=report["time"],
        reportType=report["kind"], isWin=int(report["won"] == attacked), isHold=int((report["morale"] == 0) == attacked),
        nowMorale=report["morale"], lossMorale=report["loss"], lootBoxNum=report["boxes"],
        enemyClubAbbreviation=short_name(game, person.club),
        enemyServerName=f"S{server_of(game, person.club)}",  # for which he fights, as on the map
        lootRewardList=[reward(Kind.CrossAllianceRes, 0, report["supplies"])])
