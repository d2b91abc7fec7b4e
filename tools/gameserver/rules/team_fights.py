"""Fights that three players win together. The others are made up, and join one after the other."""
import random

from kit import *
from rules import campaign, chat
from rules.functions import is_open
from rules.heroes import find, owned
from rules.people import opponents, population, who
from rules.role import role

FUNCTION = 120
DOT = 26  # of the draws that are left
MEMBERS, HEROES = 3, 3  # of a team, and of each member
PATIENCE = 600_000  # milliseconds until a team breaks up
BY_INVITATION = 1  # how a team can be joined; otherwise by anybody
TEAM_CHANNEL = 3  # of the chat
BOXES, SPARE = (401, 402, 407, 302), 3  # gifts that are drawn, and how many boxes are left for nobody
SEARCHES = 2  # until a team is found
BROKEN_UP = -9041  # a row of the error table


def levels():
    return table("TeamFightingTemplateVO")


def is_open_today(kind):
    return str(weekday_of(this_day())) in levels().where(teamType=kind)[0].openWeek.split(",")


def progress(game):
    """The place of the newest open level, by kind."""
    return game.state("team_fights").setdefault("levels", {})


def team(game):
    """The player's, or None. It breaks up after some time, and a hero who is used up leaves it."""
    own = game.state("team_fights").get("team")
    if not own or own["until"] <= now():
        return None
    keys = {hero["key"] for hero in owned(game)}
    own["heroes"] = [key for key in own["heroes"] if key in keys]
    return own


def draws_left(game):
    return constants().bonusNum - game.state("team_draws", this_day).get("used", 0)


@dot(DOT)
def boxes_left(game):
    left = draws_left(game)
    return {left: True} if left and is_open(game, FUNCTION) else False  # the client reads the number from the dot


def member(game, key, heroes, leads):
    return who(game, key, team=heroes).shown("TeamMemberInfo", serverId=population.own_server(game), header=int(leads), heroList=heroes)


def newcomer(game, own):
    """Somebody who is about as strong as the player."""
    keys = [key for key in opponents.matched(game, 12, at_home=True) if key not in own["others"]]
    own["others"].append(random.choice(keys))


def shown(game, own):
    me = role(game)["roleKey"]
    members = [member(game, key, who(game, key).team[:HEROES], not own["leads"] and place == 0)
               for place, key in enumerate(own["others"])]
    if own["heroes"]:
        members.append(member(game, me, [find(game, key) for key in own["heroes"]], own["leads"]))
    return {"teamId": own["id"], "time": own["until"] - now(), "userId": me, "serverId": population.own_server(game),
            "modelId": own["level"], "status": own["closed"], "memberList": members}


def host(game):
    """Who invites the player in the chat."""
    return next(iter(population.neighbours(game)))


def form(game, level, others=0, leader=None):
    """A new team, which the player leads unless there are others."""
    row = levels().get(level)
    if not row or not is_open_today(row.teamType) or row.battleOrder - 1 > progress(game).get(str(row.teamType), 0):
        raise Refused()
    own = {"id": game.new_key(), "level": level, "until": now() + PATIENCE, "closed": 0, "leads": not others, "heroes": [],
           "others": [leader] if leader else []}
    game.state("team_fights")["team"] = own
    while len(own["others"]) < others:
        newcomer(game, own)
    return own


@rule
def CG_Show_Open_Level(game, request):
    kinds = sorted({row.teamType for row in levels().rows})
    own = team(game)
    yield "GC_Show_Open_Level", {"teamId": own["id"] if own else 0,
                                 "list": [{"type": kind, "level": progress(game).get(str(kind), 0)} for kind in kinds]}


@rule
def CG_Show_Team_Data(game, request):
    own = team(game)
    if not own:
        raise Refused(BROKEN_UP)
    yield "GC_Show_Team_Data", shown(game, own)
    if own["heroes"] and not own["closed"] and len(own["others"]) < MEMBERS - 1:
        newcomer(game, own)  # whom the next look finds


@rule
def CG_Match_Team(game, request):
    state = game.state("team_fights")
    state["searches"] = state.get("searches", 0) + 1
    if state["searches"] < SEARCHES:
        yield "GC_Match_Team", {"teamId": 0}
        return
    state["searches"] = 0
    yield "GC_Match_Team", {"teamId": form(game, request.modelId, others=MEMBERS - 1)["id"]}


def invite(game, key, level, channel):
    """The line's number is the level."""
    line = chat.say(game, key, str(level), channel)
    line["giftKey"] = level
    chat.tell(game, line)


@after("CG_Show_Open_Level")
def ask_for_help(game, name):
    """Once a day a team invites the player in the chat."""
    today, kinds = game.state("team_draws", this_day), sorted({row.teamType for row in levels().rows if is_open_today(row.teamType)})
    if today.get("invited") or not kinds:
        return
    today["invited"] = True
    kind = kinds[this_day() % len(kinds)]
    level = levels().where(teamType=kind)[progress(game).get(str(kind), 0)].id
    invite(game, host(game), level, TEAM_CHANNEL)


@rule
def CG_Quick_Join_Team(game, request):
    form(game, request.teamId, others=MEMBERS - 1, leader=host(game))
    yield "GC_Quick_Join_Team"


@rule
def CG_Prepare_Team(game, request):
    own = team(game) if request.teamId else form(game, request.modelId)
    keys = list(request.heroKeyList)
    if not own or not 1 <= len(set(keys)) == len(keys) <= HEROES:
        raise Refused()
    own["heroes"] = [find(game, key)["key"] for key in keys]
    yield "GC_Prepare_Team", {"teamId": own["id"]}


@rule
def CG_Set_Ban_On_Match(game, request):
    own = team(game)
    if not own or not own["leads"]:
        raise Refused()
    own["closed"] = 0 if own["closed"] else BY_INVITATION
    yield "GC_Set_Ban_On_Match"
    yield "GC_Show_Team_Data", shown(game, own)


@rule
def CG_Invite_Team(game, request):
    """Somebody comes at once."""
    own = team(game)
    if not own:
        raise Refused(BROKEN_UP)
    if request.type == chat.CLUB and not role(game)["clubId"]:
        raise Refused()
    invite(game, role(game)["roleKey"], own["level"], request.type)
    if len(own["others"]) < MEMBERS - 1:
        newcomer(game, own)
    yield "GC_Invite_Team"
    yield "GC_Show_Team_Data", shown(game, own)


@rule
def CG_Check_Fight(game, request):
    own = team(game)
    if not own or not own["heroes"] or len(own["others"]) < MEMBERS - 1 or request.waveId != levels()[own["level"]].battleId:
        raise Refused()
    campaign.begin_fight(game, "team_fights")
    game.state("team_fights").update(fight=request.waveId, day=this_day(), draws=draws_left(game))
    yield "GC_Check_Fight"


def spoils(wave):
    return [drop for id in table("BattleNormalSetVO")[wave].spoils.split(",") if id
            for drop in table("BattleSpoilsTemplateVO")[int(id)].rewards]


def boxes(game, own, left):
    """One for each member who has a draw left, and some for nobody."""
    me = role(game)["roleKey"]
    receivers = own["others"] + [me] * (left > 0)
    drawn = [{"boxId": random.choice(BOXES), "serverId": population.own_server(game), "userId": key, "name": who(game, key).name}
             for key in receivers]
    drawn += [{"boxId": random.choice(BOXES), "serverId": 0, "userId": 0, "name": ""} for _ in range(SPARE)]
    random.shuffle(drawn)
    return drawn


@campaign.reports_of("team_fights")
def end_team_fight(game, request):
    """Its draw is one of the day on which it began."""
    state = game.state("team_fights")
    wave, own, day = state.pop("fight"), state.get("team"), state.pop("day", this_day())
    left = state.pop("draws", draws_left(game))
    if not own or wave != request.warReportInfo["waveId"]:
        raise Refused()
    won, drawn, rewards = request.ep > 0, [], []
    if won:
        row = levels()[own["level"]]
        last = len(levels().where(teamType=row.teamType)) - 1
        progress(game)[str(row.teamType)] = max(progress(game).get(str(row.teamType), 0), min(row.battleOrder, last))
        drawn, rewards = boxes(game, own, left), game.give_all(spoils(wave)) if left else []
        for box in drawn:
            if box["userId"] == role(game)["roleKey"]:
                game.give_all(table("giftTemplateVO")[box["boxId"]].rewards)
                if day == this_day():
                    game.state("team_draws", this_day)["used"] = constants().bonusNum - left + 1
        del state["team"]
    yield "GC_Fight_Result", {"win": int(won), "draw": left if won else 0, "modelId": own["level"], "teamId": own["id"],
                              "userId": role(game)["roleKey"], "serverId": population.own_server(game), "drawList": drawn}
    yield "GC_War_Report", {"waveId": wave}
    yield "GC_War_End", {"win": int(won), "waveId": wave, "star": 3, "RewardsList": [{"rewardDataList": rewards}] if won else []}
