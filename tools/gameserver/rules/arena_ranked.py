"""The old arena: whoever beats a better-placed player takes his place."""
import random

from kit import *
from clock import moment_of
from rules import activities, campaign, formation, mail
from rules.functions import is_open
from rules.ornaments_raids import draw_card
from rules.people import Player, contests, opponents, population, replays, who
from rules.role import role

FUNCTION = 12
EVENT = 315  # a type of activity
WON, SWEEP = 1, 3  # statuses: of a won fight, of five at once
FIRST_LEVEL, LAST_LEVEL = 12, 14
PLAYERS, BEST, INVITED = 60, 10, 5  # all but the player, those that everybody sees, and those who may move up
ABOVE, BELOW = 18, 3  # whom the player may challenge; the client shows a few of them at a time
REST = 5  # minutes after a lost fight
AT_ONCE = 5  # fights
HONOURED = 10  # wins of a day against players below, which are practice
CHALLENGERS = 2  # just below the player, one of whom attacks him each day
MEETINGS, FORM = 12, 12  # of neighbours among the others, each day; how many places somebody's good day is worth
WEAKEST = 40  # percent of the player's power, which everybody has who awaits him
# There are three arenas, and the best of the lower ones may apply for the next. The first is that of his own server.
SHARES = {13: 70, 14: 85}  # percent of his power that everybody in the higher ones has
NO, NOT_YET, MAY_MOVE_UP, STAYS = range(4)  # the state of an application
HONOUR = {12: Kind.Honor, 13: Kind.MiddleHonor, 14: Kind.AdvanceHonor}


def arena(game):
    """The state of the arena. With each day that begins come those before: what the others have done, and then the prize."""
    state = game.state("ranked_arena")
    if "order" not in state:
        enter(game, FIRST_LEVEL)
    if event := activities.of_type(game, EVENT):
        activities.detail(game, event)  # notes the place that counts there, before it changes
    for ended in mail.owed(game, state.get("day", this_day()), this_day()):
        change_places(game, state["order"], state["day"] + ended)
        stronger = be_challenged(game, state)
        if has_fought(state):
            mail.send_prize(game, "ArenaRanked_Mail", "ArenaRanked_MailPassed" if stronger else "ArenaRanked_MailText",
                            table("ArenaRewardTemplateVO").where(arenaLv=state["level"]), place(game, state), "rankedCap", "rankedBottom",
                            names=[who(game, key).name for key in stronger])
    if state.get("day") != this_day():
        state.update(day=this_day(), applauded=[], practised=0)
    return state


def change_places(game, order, day):
    """Some neighbours among the others meet each day, and who fights better stands higher from then on. They were in the order of
    their strength when the player came."""
    chance, own = random.Random(day), role(game)["roleKey"]
    strength = game.state("ranked_arena").setdefault("strongest", [key for key in order if key != own])
    for at in chance.sample(range(1, len(order)), MEETINGS):
        pair = order[at - 1:at + 1]
        higher, lower = (chance.uniform(0, FORM) - strength.index(key) if key != own else 0 for key in pair)
        if own not in pair and lower > higher:
            order[at - 1:at + 1] = reversed(pair)


def be_challenged(game, state):
    """Once a day, by one of those just below. Returns who has taken the player's place, if anybody has."""
    own = place(game, state)
    if below := state["order"][own:own + CHALLENGERS]:
        key = random.Random(f"{below} {game.moment}").choice(below)
        if replays.challenge(game, role(game)["roleKey"], WON, by=key, moment=game.moment)["won"]:
            change_with(game, state, key)
            return [key]
    return []


def change_with(game, state, key):
    """The player and somebody else take each other's places."""
    order, own = state["order"], role(game)["roleKey"]
    here, there = order.index(own), order.index(key)
    order[here], order[there] = key, own


def has_fought(state):
    """Only then a place is paid. Older saves tell it just of those who have risen."""
    return state.get("fought") or state["level"] > FIRST_LEVEL or state["best"] <= PLAYERS


def awaiting(game, level):
    """Who is in an arena when the player comes. Nobody comes with him from the last one, where each place was easier to take."""
    at_home = opponents.of_own_server(game)
    if level == FIRST_LEVEL:
        own = game.state("ranked_arena").get("strength", formation.strength(game))
        return opponents.of_strength(game, at_home, PLAYERS, least=WEAKEST, own=own)
    before = [key for key in game.state("ranked_arena")["order"] if key != role(game)["roleKey"]]
    strength = {key: who(game, key).power for key in population.of_all_servers() if key not in [*before, *at_home]}
    share = LAST_LEVEL - level + 1  # the strongest are dealt out to this arena and those above
    for place, key in enumerate(sorted(strength, key=strength.get, reverse=True)[:PLAYERS * share], 1):
        if place % share:
            del strength[key]
    least, chosen = formation.strength(game) * SHARES[level] // 100, []
    for each in sorted(who(game, key).power for key in before):
        aim = max(each, least)
        chosen.append(min(strength, key=lambda key: (strength[key] < aim, abs(strength[key] - aim))))
        del strength[chosen[-1]]
    return sorted(chosen, key=lambda key: -who(game, key).power)


@after("CG_Loading_Role")
def note_strength(game, name):
    """Who awaits the player in the first arena is a match for him as he is when it opens, whenever somebody asks for them."""
    if "GC_HeroDetailedList_Show" not in game.player.login:
        return
    state = game.state("ranked_arena")
    if "order" not in state and not (is_open(game, FUNCTION) and "strength" in state):
        state["strength"] = formation.strength(game)
        state.pop("awaiting", None)


def company(game):
    """All others in the player's arena, the best first. Those who will await him in the first one are chosen once, and don't wait
    for him to meet each other."""
    state = game.state("ranked_arena")
    if "order" in state:
        return [key for key in state["order"] if key != role(game)["roleKey"]]
    if "awaiting" not in state:
        others = opponents.doubles_apart(game, awaiting(game, FIRST_LEVEL))
        state.update(awaiting=others, strongest=list(others), seen=this_day())
    for ended in mail.owed(game, state.get("seen", this_day()), this_day()):
        change_places(game, state["awaiting"], state["seen"] + ended)
    state["seen"] = this_day()
    return state["awaiting"]


def enter(game, level):
    """The newcomer stands at the end."""
    state = game.state("ranked_arena")
    others = company(game) if level == FIRST_LEVEL else opponents.doubles_apart(game, awaiting(game, level))
    if level > FIRST_LEVEL:
        state["strongest"] = list(others)
    state.pop("awaiting", None)
    state.update(level=level, order=others + [role(game)["roleKey"]], best=PLAYERS + 1,
                 application=NO, is_new=int(level > FIRST_LEVEL), rested=0)


def place(game, state):
    return state["order"].index(role(game)["roleKey"]) + 1


def own_place(game):
    """0 for whoever has not entered it."""
    state = game.state("ranked_arena")
    return place(game, state) if "order" in state else 0


def settled_at(activity):
    """Where the event's clock ends: at the evening's hour before its own end."""
    moment = moment_of(day_of(activity["endTime"] - 1), constants().settlementTime1)
    return moment - DAY if moment > activity["endTime"] - HOUR else moment


@activities.shows(EVENT)
def show_goals(game, activity, fields):
    """Each goal is a place. It counts where the player stands at that moment."""
    state = activities.edition(game, "arenaEvent", activity)
    own = state.get("place") or own_place(game) or PLAYERS + 1
    if now() >= settled_at(activity):
        state["place"] = own
    for goal in fields["activityItemBeanList"]:
        text, target, _ = goal["progress"].split("#")
        goal["progress"] = f"{text}#{target}#{own}"
        if "place" in state and goal["rewardState"] == activities.OPEN:
            goal["rewardState"] = activities.READY if own <= int(target) else activities.MISSED


def shown(game):
    state = arena(game)
    own, everybody = place(game, state), list(enumerate(state["order"], 1))
    application = state["application"] or (NOT_YET if state["level"] < LAST_LEVEL else NO)
    near = [each for each in everybody if each[0] <= BEST or own - ABOVE <= each[0] <= own + BELOW]
    worship = {rank: contests.applause(key, rank, state["day"], 300) + (rank in state["applauded"]) for rank, key in near}
    return "GC_Show_Arena", {
        "clubFlag": Player(game).club_flag, "rank": own, "isOpenArena": 1, "arenaLv": state["level"],
        "isNewEnter": state["is_new"], "applyStatus": application,
        "loseCdTime": max(state["rested"] - now(), 0), "myWorshipNum": worship.get(own, 0), "isWorship": state["applauded"],
        "arenaInfoList": [who(game, key).card(rank=rank, worshipNum=worship[rank]) for rank, key in near]}


def ranking(game):
    """A look doesn't take the player into the arena, where his place would be paid."""
    order = arena(game)["order"] if "order" in game.state("ranked_arena") else company(game)
    return [who(game, key).shown("RankInfo", rank=rank) for rank, key in enumerate(order, 1)]


def honour(game, state, stands_higher):
    """What a won fight brings: in a higher arena also the honour of those below, whose shops stay open."""
    if not stands_higher:
        state["practised"] = state.get("practised", 0) + 1
        if state["practised"] > HONOURED:
            return []
    return [game.give(kind, 0, 20 if stands_higher else 10) for level, kind in HONOUR.items() if level <= state["level"]]


def practice(game, state):
    """What one of several won fights brings. As long as there is honour to gain, a card is drawn for it, too."""
    gained = honour(game, state, False)
    if not gained:
        return {"rewardDataList": []}
    card = draw_card()
    game.give(card.itmeType, card.itmeID, card.itmeNum)
    return {"cardId": card.ID, "rewardDataList": gained}


def rest(state):
    state["rested"] = now() + REST * MINUTE


@rule
def CG_Challenge_Arena(game, request):
    state = arena(game)
    if now() < state["rested"] or request.roleKey not in state["order"]:
        raise Refused()
    report, own, theirs = replays.challenge(game, request.roleKey, WON), place(game, state), state["order"].index(request.roleKey) + 1
    rewards, state["fought"] = [], True
    if report["won"]:
        rewards = honour(game, state, theirs < own)
        if theirs < own:
            change_with(game, state, request.roleKey)
        if theirs < state["best"]:
            gems = (state["best"] - theirs) * 2
            game.give(Kind.Diamond, 0, gems)
            game.push("GC_Arena_History", {"rank": theirs, "upRank": state["best"] - theirs, "diamond": gems})
            state["best"] = theirs
        if place(game, state) <= INVITED and state["level"] < LAST_LEVEL and state["application"] == NO:
            state["application"] = MAY_MOVE_UP
    else:
        rest(state)
    yield from replays.outcome(game, report, rewards)
    yield shown(game)


@rule
def CG_Challenge_Arena_Sweep(game, request):
    """Fights against somebody who stands lower, until one is lost."""
    state = arena(game)
    if now() < state["rested"] or request.roleKey not in state["order"][place(game, state):]:
        raise Refused()
    won, state["fought"] = 0, True
    while won < AT_ONCE and replays.challenge(game, request.roleKey, WON)["won"]:
        won += 1
    lost = int(won < AT_ONCE)
    if lost:
        rest(state)
    done_again(game, "CG_Challenge_Arena_Sweep", won + lost - 1)  # the request counts as one of them
    yield "GC_Grab_Result", {"status": SWEEP, "result": won * 100 + lost, "rewardsList": [practice(game, state) for _ in range(won)]}
    yield shown(game)


@rule
def CG_Arena_Worship(game, request):
    """Place 0 stands for all of the best."""
    state = arena(game)
    places = [rank for rank in ([request.rank] if request.rank else range(1, BEST + 1)) if rank not in state["applauded"]]
    if not places or not all(1 <= rank <= BEST for rank in places):
        raise Refused()
    state["applauded"] += places
    gold = constants().worshipReward * len(places)
    game.give(Kind.Silver, 0, gold)
    yield "GC_Arena_Worship", {"gold": gold}


@rule
def CG_Arena_Apply(game, request):
    state = arena(game)
    if state["application"] not in (MAY_MOVE_UP, STAYS):
        raise Refused()
    enter(game, state["level"] + 1)
    yield "GC_Update_RoleWar", {"roleWarBean": campaign.war(game)}
    yield "GC_Arena_Apply"
    yield shown(game)


@rule
def CG_Arena_Not_Apply(game, request):
    state = arena(game)
    if state["application"] != MAY_MOVE_UP:
        raise Refused()
    state["application"] = STAYS
    yield "GC_Arena_Not_Apply"


@rule
def CG_Arena_Enter_New(game, request):
    arena(game)["is_new"] = 0
    yield "GC_Arena_Enter_New"

