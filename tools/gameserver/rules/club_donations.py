"""Members of the club ask each other for fragments of heroes."""
import random

from clock import fitting, until_day
from kit import *
from rules import chat, club, mail
from rules.people import who
from rules.role import role

DOT = 227
REQUESTS, GIFTS = 1, 3  # a day
WISHES = "Can anyone spare some?", "Nearly there. Every scrap helps!", "I will gladly return the favour.", "For my favourite hero, please!"
LOGGED = 10  # gifts that the board tells of
ASKING, TO_SPARE = 4, 3  # members a day, and how many of them look for what the player has
FORMS, FRAGMENT = 10, 100  # the forms of a hero differ in their ids' last digit; a fragment's id has two digits more


def fragment(id):
    return table("HeroFragmentTemplateVO")[id]


def owned(game, id):
    return sum(each["count"] for each in game.fields("GC_HeroFragment_ShowList")["showHeroFragmentList"]
               if each["heroFragmentId"] == id)


def board(game):
    """What the player has done today, the state of the board, and the keys of the other members."""
    members = club.mates(game)
    day = game.state("club_donation_day", this_day)
    if "gifts" not in day:
        day.update(gifts=0, asked=0)
    return day, game.state("club_donations"), members


def asked(game, day):
    """The others' requests on a day: who asks, for what, who gives it to him, and whether the player has."""
    _, state, members = board(game)
    known = state.setdefault("asked", {})
    if str(day) not in known:
        chance, here = random.Random(f"{day} {role(game)['clubId']}"), club.regulars(game)
        chips = [row.heroID for row in table("HeroFragmentTemplateVO").rows if row.Donation]
        chance.shuffle(chips)
        spare = [id for id in chips if owned(game, id)][:TO_SPARE]
        known[str(day)] = [
            {"uid": uid, "chip": chip, "given": 0, "thanked": 0,
             "givers": chance.sample([each for each in here if each != uid], len(here) - 1)}
            for uid, chip in zip(chance.sample(here, min(ASKING, len(here))), [*spare, *(id for id in chips if id not in spare)])]
        state["asked"] = {key: known[key] for key in known if int(key) >= this_day() - 1}
    return [each for each in known[str(day)] if each["uid"] in members]  # some may have left since


def gifts(game, day):
    """(when, who gives, the request) of the others on a day. The last fragment is left to the player. In a club that he has founded
    nobody has given anything before him."""
    begun = club.life(game).get("joined", 0) if club.is_young(game) else 0
    for place, each in enumerate(asked(game, day), 1):
        for number, giver in enumerate(each["givers"][:fragment(each["chip"]).Donation - 1], 1):
            if begun <= (moment := day_begins(day) + number * place * HOUR) <= now():
                yield moment, giver, each


def donated(game, day):
    """How many fragments each of the others has got on a day."""
    count = {each["uid"]: each["given"] for each in asked(game, day)}
    for _, _, each in gifts(game, day):
        count[each["uid"]] += 1
    return count


def gift(game, moment, giver, uid, chip):
    return {"chipId": chip, "chipNum": 1, "donateTime": moment // 1000, "donateName": who(game, giver).name,
            "requestName": who(game, uid).name, "donatelUid": giver, "requestUid": uid}


def note(game, state, *gifts):
    """Those of the player and to him."""
    state["log"] = state.get("log", [])[1 - LOGGED:] + [gift(game, *gifts)]


def latest(game, state):
    """The board shows the latest gifts first."""
    others = [gift(game, moment, giver, each["uid"], each["chip"])
              for day in (this_day() - 1, this_day()) for moment, giver, each in gifts(game, day)]
    return sorted(others + state.get("log", []), key=lambda each: -each["donateTime"])[:LOGGED]


def progress(game, state, members):
    """How many fragments the player's own request has got: one a minute, each from another member."""
    request = state.get("own")
    return min((now() - request["since"]) // MINUTE, fragment(request["chip"]).Donation, len(members)) if request else 0


@dot(DOT)
def scraps_wait(game):
    """All that the player has asked for."""
    if not role(game)["clubId"]:
        return False
    _, state, members = board(game)
    return "own" in state and progress(game, state, members) >= fragment(state["own"]["chip"]).Donation


def note_helpers(game, state, members):
    """The board also tells who has given to the player."""
    mine, count = state.get("own"), progress(game, state, members)
    for number in range(mine.get("noted", 0), count) if mine else ():
        note(game, state, mine["since"] + (number + 1) * MINUTE, members[number], role(game)["roleKey"], mine["chip"])
        mine["noted"] = count


@closes("club_donation_day", this_day)
def end_request(game, send=mail.send_left):
    """With its day, whether the club was large enough to fill it or not. What the others have given is the player's."""
    if not role(game)["clubId"]:
        return
    _, state, members = board(game)
    if given := progress(game, state, members):
        send(game, "Club_Donation_Complete", [(Kind.HeroDebris, state["own"]["chip"], given)])
    state.pop("own", None)


@club.at_parting
def leave_request(game):
    end_request(game, club.send_after)


def entry(game, uid, chip, donate, status, message, since=0):
    return {"status": status, "chipId": chip, "donate": donate, "chipNum": owned(game, chip), "requestTime": fitting(since // 1000),
            "requestUid": uid, "requestName": who(game, uid).name, "message": message}


def tell_club(game, uid, chip):
    """A request also stands in the chat, and leads from there to the board."""
    line = chat.say(game, uid, "", chat.CLUB)
    line["giftKey"] = chip
    chat.tell(game, line)


@after("CG_Sys_GetTime")
def members_ask(game, name):
    """One of them also asks in the chat, once a day and not before the chat has begun with its first lines."""
    if not role(game)["clubId"] or not chat.chat(game)["lines"]:
        return
    day, _, _ = board(game)
    if not day.get("told") and (others := asked(game, this_day())):
        day["told"] = True
        tell_club(game, others[0]["uid"], others[0]["chip"])


@rule
def CG_Show_DonateData(game, request):
    day, state, members = board(game)
    note_helpers(game, state, members)
    count = donated(game, this_day())
    requests = [entry(game, each["uid"], each["chip"], count[each["uid"]], each["given"], game.translated(WISHES[at % len(WISHES)]))
                for at, each in enumerate(asked(game, this_day()))]
    if mine := state.get("own"):
        requests.insert(0, entry(game, role(game)["roleKey"], mine["chip"], progress(game, state, members), 0, mine["message"],
                                 mine["since"]))
    grateful, may_ask = thankful(game), not mine and day["asked"] < REQUESTS
    yield "GC_Show_DonateData", {
        "requestNum": int(may_ask), "donateNum": GIFTS - day["gifts"], "lastTime": 0 if may_ask else until_day(this_day() + 1) // 1000,
        "uidList": grateful, "nameList": [who(game, uid).name for uid in grateful],
        "infoList": [each | {"donateTime": fitting(each["donateTime"])} for each in latest(game, state)], "requestList": requests}


def thankful(game):
    """Whom the player has helped, once they have all that they need."""
    return [each["uid"] for day in (this_day() - 1, this_day()) for each in asked(game, day)
            if each["given"] and not each["thanked"] and donated(game, day)[each["uid"]] >= fragment(each["chip"]).Donation]


@rule
def CG_Show_ChipData(game, request):
    """The heroes that the player has or collects."""
    known = {id // FORMS for id in game.fields("GC_Show_Obtain_HeroIds")["heroIds"]}
    ids = [row.heroID for row in table("HeroFragmentTemplateVO").rows
           if row.Donation and (row.heroID // FRAGMENT // FORMS in known or owned(game, row.heroID))]
    yield "GC_Show_ChipData", {"chipList": [{"key": id, "itemId": id, "count": owned(game, id)} for id in ids]}


@rule
def CG_Request_Donate(game, request):
    day, state, _ = board(game)
    if state.get("own") or day["asked"] >= REQUESTS or not fragment(request.chipId).Donation:
        raise Refused()
    day["asked"] += 1
    state["own"] = {"chip": request.chipId, "message": request.message, "since": now()}
    tell_club(game, role(game)["roleKey"], request.chipId)


@rule
def CG_Answer_Donate(game, request):
    day, state, _ = board(game)
    wanted = next((each for each in asked(game, this_day()) if each["uid"] == request.requesterUid), None)
    if not wanted or wanted["given"] or day["gifts"] >= GIFTS:
        raise Refused()
    game.pay(Kind.HeroDebris, wanted["chip"], 1)
    row = fragment(wanted["chip"])
    wanted["given"] = 1
    day["gifts"] += 1
    game.give(row.ItemType, row.itmeID, row.number)
    note(game, state, now(), role(game)["roleKey"], wanted["uid"], wanted["chip"])
    yield "GC_Answer_Donate", {"chipId": wanted["chip"]}


@rule
def CG_Show_GetChipData(game, request):
    _, state, members = board(game)
    mine, count = state.get("own"), progress(game, state, members)
    if not scraps_wait(game):
        yield "GC_Show_GetChipData", {"nameList": []}
        return
    yield "GC_Show_GetChipData", {"chipId": mine["chip"], "chipNum": count, "donate": count,
                                  "nameList": [who(game, uid).name for uid in members[:count]]}


@rule
def CG_Acknowledge(game, request):
    """The fragments are the player's with his thanks."""
    _, state, members = board(game)
    count = progress(game, state, members)
    if scraps_wait(game):
        game.give(Kind.HeroDebris, state.pop("own")["chip"], count)
    yield "GC_Acknowledge"


@rule
def CG_Close_Acknowledge(game, request):
    """The player has seen the thanks of those whom he has helped."""
    for day in this_day() - 1, this_day():
        for each in asked(game, day):
            each["thanked"] |= each["uid"] in request.uidList
    yield "GC_Close_Acknowledge"
