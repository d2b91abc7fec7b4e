"""Friends, who accept every request at once, and invitation codes."""
import random

from kit import *
from rules import mail
from rules.functions import is_open
from rules.people import population, who

# What a request does.
LIST, APPLICANTS, APPLY, ACCEPT, REFUSE, GIVE, COLLECT, SUGGEST, DELETE, REFUSE_ALL, EXCHANGE, ACCEPT_ALL = \
    1, 2, 3, 4, 5, 6, 7, 10, 11, 12, 13, 15
GIVEN_BACK = 8  # what only the server tells
FRIEND_DOT, APPLICANT_DOT = 33, 34
INVITATION_DOT, GUESTS, COMPANY = 9, 1, 2  # with its parts
ABOUT = 3  # others of the server who can be met on a day
HERE = 5 * MINUTE  # whoever was seen so shortly before is online
SUCCESS = 1000
FUNCTION, MOST_GUESTS = 184, 20  # one more player a week enters the code of the player, until there are so many
UNKNOWN_PLAYER, LIST_IS_FULL, UNKNOWN_CODE = -9011, -9012, -9013  # rows of the error table


def circle(game):
    """The player's friends, and those who want to be. Each friend sends a point a day."""
    state = game.state("friends")
    state.setdefault("friends", [])
    state.setdefault("applicants", [])
    if state.get("day") != this_day():
        state.update(day=this_day(), since=now(), waiting=list(state["friends"]), collected=[], given=[])
    return state


def was_here(game, key, time):
    """Notes that one of the others has said or done something."""
    seen = circle(game).setdefault("seen", {})
    seen[str(key)] = max(time, seen.get(str(key), 0))


def away(game, key):
    """How long one of the others had not been here when the player's day began."""
    age = random.Random(key).choice((0, 120_000, 5_400_000, 30_000_000, 3 * DAY))
    return population.neighbours(game).get(key, {}).get("lastLoginTime", age)


def unseen(game, key):
    """How long ago somebody was seen. He comes back the next day."""
    age = away(game, key)
    if age >= HERE:
        age += now() - circle(game).setdefault("since", now())
    return min(age, now() - circle(game).get("seen", {}).get(str(key), 0))


def acquainted(game):
    """The neighbours, and whom else the player has befriended."""
    return population.neighbours(game) | {each["roleId"]: each for each in circle(game).setdefault("met", [])}


def strangers(game):
    """Who could become a friend. Beside the neighbours, some others of the server are about each day."""
    state, others = circle(game), [key for key in population.of_all_servers() if population.is_at_home(game, key)]
    about = random.Random(f"about {this_day()}").sample(others, min(ABOUT, len(others)))
    return [key for key in dict.fromkeys([*acquainted(game), *about]) if key not in state["friends"] + state["applicants"]]


def lists(game, operation):
    state, known = circle(game), acquainted(game)

    def shown(keys):
        return [known.get(key, {}) | who(game, key).shown("FriendBean", lastLoginTime=unseen(game, key)) for key in keys]

    return "GC_Friend_Init", {
        "state": operation, "sendCount": len(state["given"]), "canReceieveFriendShipList": state["waiting"],
        "receieveFriendShipList": state["collected"], "sendFriendShipList": state["given"],
        "friendList": shown(state["friends"]), "applyList": shown(state["applicants"]), "findFriendBean": shown(strangers(game))}


@at_login
def GC_Friend_Init(game):
    """A profile must know a friend before the friends' screen was ever open."""
    yield lists(game, LIST)[1]


def take(keys, key):
    if key not in keys:
        raise Refused()
    keys.remove(key)


def befriend(game, key):
    """Only players of one server become friends."""
    state = circle(game)
    if key not in acquainted(game) and not (population.is_stranger(key) and population.is_at_home(game, key)):
        raise Refused(UNKNOWN_PLAYER)
    if key in state["friends"]:
        raise Refused()
    if len(state["friends"]) >= constants().maxfriendnum:
        raise Refused(LIST_IS_FULL)
    state["friends"].append(key)
    if key not in acquainted(game):
        person = who(game, key)
        state["met"].append({"roleId": key, "name": person.name, "headIcon": person.face, "level": person.level})
    acquainted(game)[key]["privity"] = 0  # friendship begins today
    state["applicants"] = [each for each in state["applicants"] if each != key]


def give_point(game, key):
    """Whoever has become a friend only today gives one back."""
    state, friend = circle(game), acquainted(game).get(key)
    if key not in state["friends"] or key in state["given"]:
        raise Refused()
    state["given"].append(key)
    friend["privity"] = min(friend["privity"] + 1, constants().maxfriendshipnum)
    received = state["waiting"] + state["collected"]
    if key not in received and len(received) < constants().maxfriendnum:
        state["waiting"].append(key)
        game.push("GC_Friend_Single", {"tipsCode": SUCCESS, "state": GIVEN_BACK, "roleId": key})


def collect_point(game, key):
    take(circle(game)["waiting"], key)
    circle(game)["collected"].append(key)
    game.give(Kind.FriendShip, 0, 1)


@rule
def CG_Friend_Operate(game, request):
    state, operation, key = circle(game), request.operateStateId, request.roleId
    if operation in (LIST, APPLICANTS, SUGGEST):
        yield lists(game, operation)
        return
    if operation in (APPLY, ACCEPT):
        befriend(game, key)
    elif operation == REFUSE:
        take(state["applicants"], key)
    elif operation == GIVE:
        give_point(game, key)
    elif operation == COLLECT:
        collect_point(game, key)
    elif operation == DELETE:
        take(state["friends"], key)
        state["waiting"] = [each for each in state["waiting"] if each != key]
    elif operation == REFUSE_ALL:
        state["applicants"] = []
    elif operation == ACCEPT_ALL:
        for each in state["applicants"][:constants().maxfriendnum - len(state["friends"])]:
            befriend(game, each)
    elif operation == EXCHANGE:
        for each in set(state["friends"]) - set(state["given"]):
            give_point(game, each)
        key = len(state["waiting"])  # the client shows how many points came
        for each in list(state["waiting"]):
            collect_point(game, each)
    else:
        raise Refused()
    yield "GC_Friend_Single", {"tipsCode": SUCCESS, "state": ACCEPT if operation == APPLY else operation, "roleId": key}
    if operation in (APPLY, ACCEPT, EXCHANGE, ACCEPT_ALL):  # their short answers leave the client's lists as they are
        for each in (LIST, APPLICANTS, SUGGEST):
            yield lists(game, each)


def knock(game, key):
    """Once a day somebody who has heard the player in the chat wants to be his friend: this one, or else another. Nobody asks twice."""
    state = circle(game)
    asked = state.setdefault("asked", [])
    known = [each for each in strangers(game) if each not in asked]
    if known and state.get("askedOn") != this_day():
        state["askedOn"] = this_day()
        asked.append(key if key in known else known[0])
        state["applicants"].append(asked[-1])
        game.push(*lists(game, APPLICANTS))


@dot(FRIEND_DOT)
def points_wait(game):
    return circle(game)["waiting"]


@dot(APPLICANT_DOT)
def applicants_wait(game):
    return circle(game)["applicants"]


def invitations(game):
    """The player's code, and how many guests it has brought by this week."""
    share, state = game.fields("GC_Get_Share"), game.state("friends")
    weeks = this_week() - state.setdefault("guestsUntil", this_week())
    if weeks > 0:
        state["guestsUntil"] = this_week()
        share["invitationcount"] = max(min(share["invitationcount"] + weeks, MOST_GUESTS), share["invitationcount"])
    return share


@at_login
def GC_Get_Share(game):
    yield invitations(game)


@after("CG_Sys_GetTime")
def guests_come(game, name):
    before = game.fields("GC_Get_Share")["invitationcount"]
    if invitations(game)["invitationcount"] != before:
        game.push("GC_Get_Share", dict(invitations(game)))


@after("CG_Sys_GetTime")
def hear_of_a_code(game, name):
    """A neighbour writes to whoever has entered none yet."""
    state = game.state("friends")
    if is_open(game, FUNCTION) and not state.get("toldCode") and not invitations(game)["invitationstatus"]:
        state["toldCode"] = True
        host = next(iter(population.neighbours(game).values()))["name"]
        mail.send(game, "Friends_MailCode", "Friends_MailCodeText", [], host, state["invitationCodes"][0])


@rule
def CG_Get_Invitation(game, request):
    yield "GC_Get_Invitation", {"invitationcount": invitations(game)["invitationcount"]}


def earned_by_guests(game):
    guests, claimed = invitations(game)["invitationcount"], game.fields("GC_Get_InvitationRewardList")["rewardidlist"]
    return {row.id: row for row in table("InviteTemplateVO").rows if row.inviteNum <= guests and row.id not in claimed}


def company(game):
    """How many of the guests have played yesterday and today. Each day's company is rewarded anew."""
    counts, state = game.fields("GC_Get_ActionCount"), game.state("company")
    if state.setdefault("day", this_day()) != this_day():
        with game.at(day_begins(state["day"] + 1)):
            mail.send_left(game, "Invite_Title", brought_by(counts))
        state["day"], guests = this_day(), invitations(game)["invitationcount"]
        counts.update(yestodayactivecount=counts["todayactivecount"], todayactivecount=random.randint(-(-guests // 4), guests),
                      getactionstatus=0)
    return counts


def brought_by(counts):
    """What yesterday's company has earned, until the player has had it."""
    guests = counts["yestodayactivecount"]
    row = next((row for row in table("ActiveTemplateVO").rows if row.activeNum1 <= guests <= row.activeNum2), None)
    return row.rewards if row and not counts["getactionstatus"] else []


@dot(INVITATION_DOT)
def invitations_have_earned_something(game):
    return {GUESTS: bool(earned_by_guests(game)), COMPANY: bool(brought_by(company(game)))}


@rule
def CG_Get_InvitationReward(game, request):
    milestone = earned_by_guests(game).get(request.invitationid)
    if not milestone:
        raise Refused()
    game.fields("GC_Get_InvitationRewardList")["rewardidlist"].append(request.invitationid)
    yield "GC_Get_InvitationReward", {"invitationid": request.invitationid}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(milestone.rewards)}


@rule
def CG_Get_ActionCount(game, request):
    yield "GC_Get_ActionCount", company(game)


@rule
def CG_Get_ActionReward(game, request):
    rewards = brought_by(company(game))
    if not rewards:
        raise Refused()
    game.fields("GC_Get_ActionCount")["getactionstatus"] = 1
    yield "GC_Get_ActionReward"
    yield "GC_Sys_Reward", {"rewardList": game.give_all(rewards)}


@rule
def CG_Invitation(game, request):
    share = invitations(game)
    if share["invitationstatus"]:
        raise Refused()
    if request.invitationnum.strip().upper() not in game.state("friends")["invitationCodes"]:
        raise Refused(UNKNOWN_CODE)
    share["invitationstatus"] = 1
    yield "GC_Invitation"
    yield "GC_Sys_Reward", {"rewardList": [game.give(Kind.GoodieBag, constants().invitegift, 1)]}
