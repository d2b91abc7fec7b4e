"""Members of the club ask each other for fragments of heroes."""
from clock import fitting
from kit import *
from rules import chat, club, mail
from rules.role import role
from rules.shared import rivals

REQUESTS, GIFTS = 1, 3  # a day
LOGGED = 10  # gifts that the board tells of
ASKED = (1002300, 1007300, 1001500, 1009300)  # what the others look for
FORMS, FRAGMENT = 10, 100  # the forms of a hero differ in their ids' last digit; a fragment's id has two digits more


def fragment(id):
    return table("HeroFragmentTemplateVO")[id]


def owned(game, id):
    return sum(each["count"] for each in game.fields("GC_HeroFragment_ShowList")["showHeroFragmentList"]
               if each["heroFragmentId"] == id)


def board(game):
    """The requests of the day, the player's own and what has become of it, and the keys of the other members. An entry's
    `donate` is how many fragments it has got; the others begin with 0, 1 and 2."""
    members = [each["uid"] for each in club.life(game)["members"] if each["uid"] != role(game)["roleKey"]]
    day = game.state("club_donation_day", this_day)
    if "gifts" not in day:
        day.update(gifts=0, asked=0)
    state = game.state("club_donations")
    if day.get("club") != role(game)["clubId"]:
        day.update(club=role(game)["clubId"], thanked=[], others=[])
        for place, (uid, chip) in enumerate(zip(members, ASKED)):
            givers = [each for each in members if each != uid][:place]
            day["others"].append({"uid": uid, "chip": chip, "donate": len(givers), "given": 0})
            for giver in givers:
                note(game, state, giver, uid, chip)
    day["others"] = [each for each in day["others"] if each["uid"] in members]  # some may have left since
    return day, state, members


def note(game, state, giver, uid, chip):
    """The board shows the latest gifts."""
    state["log"] = state.get("log", [])[1 - LOGGED:] + [{
        "chipId": chip, "chipNum": 1, "donateTime": now() // 1000, "donateName": rivals.rival(game, giver)["name"],
        "requestName": rivals.rival(game, uid)["name"], "donatelUid": giver, "requestUid": uid}]


def progress(game, state, members):
    """How many fragments the player's own request has got: one a minute, each from another member."""
    request = state.get("own")
    return min((now() - request["since"]) // MINUTE, fragment(request["chip"]).Donation, len(members)) if request else 0


def note_helpers(game, state, members):
    """The board also tells who has given to the player."""
    mine, count = state.get("own"), progress(game, state, members)
    for giver in members[mine.get("noted", 0):count] if mine else []:
        note(game, state, giver, role(game)["roleKey"], mine["chip"])
        mine["noted"] = count


@club.at_parting
@closes("club_donation_day", this_day)
def end_request(game):
    """With its day, whether the club was large enough to fill it or not. What the others have given is the player's."""
    if not role(game)["clubId"]:
        return
    _, state, members = board(game)
    if given := progress(game, state, members):
        mail.send_left(game, "Club_Donation_Complete", [(Kind.HeroDebris, state["own"]["chip"], given)])
    state.pop("own", None)


def entry(game, uid, chip, donate, status, message, since=0):
    return {"status": status, "chipId": chip, "donate": donate, "chipNum": owned(game, chip), "requestTime": fitting(since // 1000),
            "requestUid": uid, "requestName": rivals.rival(game, uid)["name"], "message": message}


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
    if day["others"] and not day.get("told"):
        day["told"] = True
        tell_club(game, day["others"][0]["uid"], day["others"][0]["chip"])


@rule
def CG_Show_DonateData(game, request):
    day, state, members = board(game)
    note_helpers(game, state, members)
    requests = [entry(game, each["uid"], each["chip"], each["donate"], each["given"], "Can anyone spare some?")
                for each in day["others"]]
    if mine := state.get("own"):
        requests.insert(0, entry(game, role(game)["roleKey"], mine["chip"], progress(game, state, members), 0, mine["message"],
                                 mine["since"]))
    thankful = [each["uid"] for each in day["others"]
                if each["given"] and each["donate"] >= fragment(each["chip"]).Donation and each["uid"] not in day["thanked"]]
    yield "GC_Show_DonateData", {
        "requestNum": int(not mine and day["asked"] < REQUESTS), "donateNum": GIFTS - day["gifts"], "lastTime": 0,
        "uidList": thankful, "nameList": [rivals.rival(game, uid)["name"] for uid in thankful],
        "infoList": [each | {"donateTime": fitting(each["donateTime"])} for each in state.get("log", [])], "requestList": requests}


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
    wanted = next((each for each in day["others"] if each["uid"] == request.requesterUid), None)
    if not wanted or wanted["given"] or day["gifts"] >= GIFTS:
        raise Refused()
    game.pay(Kind.HeroDebris, wanted["chip"], 1)
    row = fragment(wanted["chip"])
    wanted.update(given=1, donate=wanted["donate"] + 1)
    day["gifts"] += 1
    game.give(row.ItemType, row.itmeID, row.number)
    note(game, state, role(game)["roleKey"], wanted["uid"], wanted["chip"])
    yield "GC_Answer_Donate", {"chipId": wanted["chip"]}


@rule
def CG_Show_GetChipData(game, request):
    _, state, members = board(game)
    mine, count = state.get("own"), progress(game, state, members)
    if not mine or count < fragment(mine["chip"]).Donation:
        yield "GC_Show_GetChipData", {"nameList": []}
        return
    yield "GC_Show_GetChipData", {"chipId": mine["chip"], "chipNum": count, "donate": count,
                                  "nameList": [rivals.rival(game, uid)["name"] for uid in members[:count]]}


@rule
def CG_Acknowledge(game, request):
    """The fragments are the player's with his thanks."""
    _, state, members = board(game)
    mine, count = state.get("own"), progress(game, state, members)
    if mine and count >= fragment(mine["chip"]).Donation:
        del state["own"]
        game.give(Kind.HeroDebris, mine["chip"], count)
    yield "GC_Acknowledge"


@rule
def CG_Close_Acknowledge(game, request):
    """The player has seen the thanks of those whom he has helped."""
    board(game)[0]["thanked"].extend(request.uidList)
    yield "GC_Close_Acknowledge"
