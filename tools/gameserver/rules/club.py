"""The player's club and those beside it: founding and joining one, its members and their posts, its words and its log."""
import random

from clock import until_day
from kit import *
from rules import mail
from rules.friends import HERE, away, unseen, was_here
from rules.role import role
from rules.shared import rivals

ANYONE, ON_APPLICATION, NOBODY = 1, 2, 3  # a limitCond
LEADER, VICE_LEADER, ELDER, GUARDIAN, VETERAN, MEMBER = range(1, 7)  # a title; the higher ones are smaller
JOINED, APPLIED = 1, 2  # what has become of a wish to join
NAME_TAKEN, APPLIED_BEFORE, CLOSED, NOT_A_MEMBER, LEADER_IS_HERE, NAME_REFUSED = -1210, -1216, -1217, -1279, -1288, -1913
CLUB_IS_FULL, NO_POST_LEFT, HAS_A_CLUB = -9021, -9022, -9024  # rows of the error table, as those above
ID_STEP, SERVERS = 10_000, 3  # an id ends in its server
FIRST_FOUNDED = 900  # the number of the player's first club
RESTLESS = 5  # each such club misses its leader
VISITS, WAITING = 10 * MINUTE, 3  # how often somebody asks to be taken in, and how many may wait
REVIEW = MINUTE  # until a club answers an application
LONGEST_ABSENCE = 14 * DAY  # then a club lets a member go
PAGE = 10  # clubs of a ranking
BOSSES = 3  # that a club has beaten for each of its levels
APPLICANT_DOT, POST_DOT = 54, 49
# Rows of ClubLogTemplateVO.
CAME, EXPELLED, PROMOTED, DEMOTED, NEW_LEADER, RENAMED, LEVEL_UP, CONTRIBUTED, PACKET = range(1, 10)
BINDING = []  # functions that may forbid to leave
PARTING = []  # functions that send after the player what is still his there


def binds_members(function):
    """function(game) says whether nobody may leave a club now."""
    BINDING.append(function)
    return function


def at_parting(function):
    """function(game) runs before the player leaves a club."""
    PARTING.append(function)
    return function


def level_row(level):
    return table("ClubTemplateVO")[level]


# The clubs of the neighbourhood.

def keys_in(game, number):
    """Who belongs to a club, its leader first."""
    return [key for key in [*rivals.neighbours(game), *rivals.strangers(rivals.MANY)] if rivals.club_number(game, key) == number]


def server_of(number):
    return number % SERVERS + 1


def listed(game, number):
    """A club as a ClubInfoBean, with more for those who look closer."""
    keys, id = keys_in(game, number), (number + 1) * ID_STEP + server_of(number)
    if people := left_behind(game, id):
        keys = [each["uid"] for each in sorted(people, key=lambda each: each["title"])]
    grown = game.state("clubs").get("grown", {}).get(str(id), {})
    level, leader = grown.get("lv", (number + 2) % 5 + 1), rivals.rival(game, keys[0])
    short = rivals.initials(rivals.CLUBS[number])
    return grown | {"id": id, "rank": number + 1, "clubName": rivals.CLUBS[number],
            "clubFlag": short[:2], "clubAbbreviation": short, "lv": level, "memberNum": len(keys),
            "maxMemberNum": level_row(level).clubNum, "isApply": int(number in game.state("clubs").get("applied", {}).values()),
            "crossMemberNum": rivals.from_afar(game, keys), "crossMemberMaxNum": level_row(level).crossClubNum, "fightPower": 90_000 * level + 1700 * number,
            "clubLimitJoinBean": {"limitCond": (ANYONE, ON_APPLICATION, ON_APPLICATION, NOBODY)[number % 4],
                                  "limitLv": 16 + number % 4 * 4},
            "leadName": leader["name"], "leadVip": leader["vip"], "leadLastLoginTime": now() - (9 * DAY if number % RESTLESS == RESTLESS - 1 else HOUR)}


def left_behind(game, id):
    """The members of a club that the player has left, or nobody."""
    return game.state("clubs").get("members", {}).get(str(id), [])


def others(game):
    """All but the player's own."""
    return [listed(game, number) for number in range(len(rivals.CLUBS)) if number != role(game)["clubId"] // ID_STEP - 1]


def as_record(game, record, club):
    return {field.name: club[field.name] for field in game.lists.layout(record) if field.name in club}


def shown_clubs(game, clubs):
    return [as_record(game, "ClubInfoBean", club) for club in clubs]


def other(game, id):
    club = next((club for club in others(game) if club["id"] == id), None)
    if not club:
        raise Refused(CLOSED)
    return club


# The player's own club.

def own(game, record="clubInfo"):
    """What the club's members know of it, and with "myInfo" of themselves."""
    if not role(game)["clubId"]:
        raise Refused(NOT_A_MEMBER)
    return game.fields("GC_Load_Club_Info", record)


def life(game):
    """The state of the club; a sample player's begins with who belongs there."""
    state = game.state("club")
    if "members" not in state:
        number = next((number for number, name in enumerate(rivals.CLUBS) if name == own(game)["clubName"]), 0)
        settle(game, keys_in(game, number), own(game, "myInfo")["title"])
    return state


def settle(game, keys, title):
    """Gives the club these members, the player among them, with their posts. The first of the others leads, if the player
    doesn't. Those who come each day stand first, since what the others do is done by the first ones."""
    present = [key for key in keys if away(game, key) < DAY]
    there_is_one = LEADER, VICE_LEADER
    several = ELDER, ELDER, GUARDIAN, GUARDIAN, VETERAN, VETERAN, VETERAN
    posts = iter([*(each for each in there_is_one if each != title), *several])
    state, chance = game.state("club"), random.Random(len(keys))
    state.setdefault("applicants", [])
    state.setdefault("log", [])
    state["members"] = [{"uid": key, "title": next(posts, MEMBER), "total": chance.randrange(100, 9000) // 10 * 10,
                         "day": chance.choice((60, 80))} for key in [*present, *(key for key in keys if key not in present)]]
    state["members"].append({"uid": role(game)["roleKey"], "title": title, "total": own(game, "myInfo")["totalContribute"], "days": {}})
    state["log"] = state["log"] or [{"logTime": now() - weeks * 7 * DAY - chance.randrange(4 * DAY), "modelId": CAME,
                                     "parameterList": [rivals.rival(game, key)["name"]]} for weeks, key in enumerate(present[-4:], 1)]


def member(game, key):
    found = next((each for each in life(game)["members"] if each["uid"] == rivals.role_key(game, key)), None)
    if not found:
        raise Refused()
    return found


def contribute(game, count):
    """What the player gives counts for its day, and for good."""
    mine, today = member(game, role(game)["roleKey"]), this_day()
    mine["days"] = {str(day): given_on(game, mine, day) for day in (today - 1, today)}
    mine["days"][str(today)] += count
    mine["total"] += count
    own(game, "myInfo")["totalContribute"] += count
    rise(game)


def rise(game):
    """Who has given enough for a higher post has it at once, while there is one left."""
    mine, members, level = own(game, "myInfo"), life(game)["members"], level_row(own(game)["lv"])
    places = {ELDER: level.job3Num, GUARDIAN: level.job4Num}
    for title in range(ELDER, min(mine["title"], MEMBER)):
        taken = sum(each["title"] == title for each in members)
        if mine["totalContribute"] >= table("JobTemplateVO")[title].FeatsExp and taken < places.get(title, len(members)):
            return set_title(game, role(game)["roleKey"], title)


def given_on(game, player, day):
    """The others give every second day, always the same, unless they have only just come or stay away."""
    if "days" in player:
        return player["days"].get(str(day), 0)
    if (player["uid"] // ID_STEP + day) % 2 or away(game, player["uid"]) >= DAY:
        return 0
    return player["day"] or min(player["total"], 20)


def given_by(game, player):
    """All that a member has ever given. The others go on giving day after day."""
    next_day = this_day() + 1
    if "days" not in player:
        player["total"] += sum(given_on(game, player, day) for day in range(player.get("counted", next_day), next_day))
        player["counted"] = next_day
    return player["total"]


def require(game, right):
    """A column of the posts' table."""
    if table("JobTemplateVO")[own(game, "myInfo")["title"]][right] != 1:
        raise Refused()


def is_young(game):
    """Whether the player has founded the club, so that nobody has done anything for it before him."""
    return role(game)["clubId"] // ID_STEP > FIRST_FOUNDED


def counted(game):
    """The club's record, with what follows from its members."""
    club, members = own(game), life(game)["members"]
    club["memberNum"], club["maxMemberNum"] = len(members), level_row(club["lv"]).clubNum
    club["crossMemberNum"] = rivals.from_afar(game, [each["uid"] for each in members])
    club["crossMemberMaxNum"] = level_row(club["lv"]).crossClubNum
    club["leadName"] = next((rivals.rival(game, each["uid"])["name"] for each in members if each["title"] == LEADER), "")
    club["clubContribute"] = sum(given_by(game, each) for each in members)
    club["rank"] = next(entry["rank"] for entry in ranking(game) if entry["id"] == club["id"])
    return club


def changed(game):
    """Tells the player what has become of the club."""
    game.push("GC_Update_Club_Info", {"clubInfo": counted(game)})


def log(game, model, *values):
    """Notes something in the club's log. The values are those of the model's row."""
    state = life(game)
    entry = {"logTime": now(), "modelId": model, "parameterList": [str(each) for each in values]}
    state["log"] = state["log"][1 - table("ClubGeneralTemplateVO").rows[0].logNumMax:] + [entry]
    game.push("GC_Update_Club_Log_Info", {"logInfo": entry})


def set_title(game, key, title):
    member(game, key)["title"] = title
    if key == role(game)["roleKey"]:
        own(game, "myInfo").update(title=title, rewardTitle=title)
        game.push("GC_Update_My_Club_Info", {"myInfo": own(game, "myInfo")})


def take_in(game, key):
    if len(life(game)["members"]) >= level_row(own(game)["lv"]).clubNum:
        raise Refused(CLUB_IS_FULL)
    life(game)["members"].append({"uid": key, "title": MEMBER, "total": 0, "day": 0})
    log(game, CAME, rivals.rival(game, key)["name"])
    changed(game)


def look_for_visitors(game):
    """Now and then somebody asks to be taken in, or walks in where the door is open."""
    state, rule = life(game), own(game)["clubLimitJoinBean"]["limitCond"]
    arrived = (now() - state.setdefault("since", now() - VISITS)) // VISITS
    state["since"] += arrived * VISITS
    known = {each["uid"] for each in state["members"]} | set(state["applicants"]) | set(state.get("refused", []))
    strangers = [key for key in reversed(rivals.strangers(rivals.MANY)) if key not in known]  # the first ones lead clubs
    for key in strangers[:min(arrived, WAITING - len(state["applicants"]))]:
        was_here(game, key, now())
        if rule == ANYONE and len(state["members"]) < level_row(own(game)["lv"]).clubNum:
            take_in(game, key)
        elif rule == ON_APPLICATION:
            state["applicants"].append(key)


def enter(game, club, keys, title, notice=""):
    """The player belongs to this club from now on. One that has let him go for his absence knows what he was there."""
    clubs = game.state("clubs")
    clubs.pop("applied", None)
    known = clubs.get("absent", {}).pop(str(club["id"]), {"title": title, "total": 0})
    title = min(title, known["title"])
    game.state("club").clear()
    role(game).update(clubId=club["id"], clubLv=club["lv"])
    info = game.fields("GC_Load_Club_Info")
    info.update(isAffiche=int(bool(notice)), noticeInfo={"affiche": notice, "notice": ""},
                clubInfo=as_record(game, "MyClubInfoBean", club),
                myInfo={"title": title, "rewardTitle": title, "totalContribute": known["total"], "curContribute": info["myInfo"]["curContribute"]})
    game.complete(game.lists.answers["GC_Load_Club_Info"], info)
    settle(game, keys, title)
    if people := game.state("clubs").get("members", {}).pop(str(club["id"]), None):
        game.state("club")["members"][:-1] = people
    game.state("club")["joined"] = now()
    if keys:
        game.state("club")["since"] = now()  # a new club has its first visitor at once
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    game.push("GC_Load_Club_Info", info)
    log(game, CAME, role(game)["name"])
    game.push("GC_Load_Club_Log_Info", {"logInfoList": life(game)["log"]})
    changed(game)


def leave(game):
    """Badges stay the player's, and the club keeps what and whom it has gained with him."""
    for settle_up in PARTING:
        settle_up(game)
    club = own(game)
    game.state("clubs").setdefault("grown", {})[str(club["id"])] = {name: club[name] for name in ("lv", "clubExp")}
    if own(game, "myInfo")["title"] != LEADER:  # who leaves as its leader dissolves it
        game.state("clubs").setdefault("members", {})[str(club["id"])] = [
            each for each in life(game)["members"] if each["uid"] != role(game)["roleKey"]]
    own(game).clear()
    for topic in "club", "club_donations":
        game.state(topic).clear()
    role(game).update(clubId=0, clubLv=0)
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})


def greeting(club):
    return f"{club['clubName']} keeps its lanterns lit. Contribute every day, and ask if you are stuck!"


def hear_from_clubs(game):
    """A club answers an application after a while, and lets go whoever was away for too long."""
    applied, seen = game.state("clubs").get("applied", {}), game.state("clubs").get("seen", now())
    if not role(game)["clubId"]:
        for since, number in applied.items():
            if now() - int(since) >= REVIEW:
                club = listed(game, number)
                enter(game, club, keys_in(game, number), MEMBER, greeting(club))
                mail.send(game, "Club_MailWelcome", "Club_MailWelcomeText", [], club["clubName"])
                break
    elif now() - seen > LONGEST_ABSENCE and own(game, "myInfo")["title"] != LEADER:
        mail.send(game, "Club_MailExpelled", "Club_MailExpelledText", [], own(game)["clubName"])
        mine = own(game, "myInfo")
        game.state("clubs").setdefault("absent", {})[str(own(game)["id"])] = {"title": mine["title"], "total": mine["totalContribute"]}
        leave(game)
    game.state("clubs")["seen"] = now()


@after("CG_Sys_GetTime")
def clubs_write(game, name):
    hear_from_clubs(game)


@after("CG_Rename")
def the_club_knows_the_name(game, name):
    if role(game)["clubId"]:
        changed(game)


@at_login
def GC_Load_Club_Info(game):
    if role(game)["clubId"]:
        counted(game)
        yield game.fields("GC_Load_Club_Info")


@at_login
def GC_Load_Club_Log_Info(game):
    if role(game)["clubId"]:
        yield {"logInfoList": life(game)["log"]}


# What members gain for their club and for themselves.

@holding(Kind.ClubExp)
def club_experience(game, kind, id, change):
    """A club's level is reached with the experience that its row names."""
    club = own(game)
    club["clubExp"] += change
    while club["clubExp"] >= level_row(club["lv"]).clubExp and club["lv"] + 1 in table("ClubTemplateVO"):
        club["clubExp"] -= level_row(club["lv"]).clubExp
        club["lv"] += 1
        log(game, LEVEL_UP, club["lv"])
        role(game)["clubLv"] = club["lv"]
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})
    club["clubExp"] = min(club["clubExp"], level_row(club["lv"]).clubExp)
    changed(game)


@holding(Kind.ClubContribute, Kind.OwnFeats)
def badges(game, kind, id, change):
    """Both are the same purse; they outlast a membership."""
    mine = game.fields("GC_Load_Club_Info", "myInfo")
    if mine["curContribute"] + change < 0:
        raise Refused(NOT_ENOUGH)
    mine["curContribute"] += change
    role(game)["myInfo"] = dict(mine)
    game.push("GC_Update_My_Club_Info" if role(game)["clubId"] else "GC_Update_Role",
              {"myInfo": mine} if role(game)["clubId"] else {"roleInfoBean": role(game)})


# Finding and founding a club.

@rule
def CG_Get_Club_Id(game, request):
    yield "GC_Get_Club_Id", {"type": request.type, "clubId": role(game)["clubId"]}


@rule
def CG_Enter_Club(game, request):
    own(game)
    look_for_visitors(game)
    yield "GC_Enter_Club"


@rule
def CG_Get_Club_List(game, request):
    yield "GC_Club_List_Info", {"serverIds": [rivals.HOME], "clubList": shown_clubs(game, others(game)),
                                "clubServerPartList": [{"clubNumDown": 1, "clubNumTop": SERVERS}]}


@rule
def CG_Search_Club(game, request):
    wanted = request.clumName.strip().lower()
    yield "GC_Search_Club", {"clubList": shown_clubs(game, [club for club in others(game) if wanted in club["clubName"].lower()])}


@rule
def CG_Show_Club_Info(game, request):
    club = own(game) if request.id == role(game)["clubId"] else other(game, request.id)
    place = next(entry["rank"] for entry in ranking(game) if entry["id"] == club["id"])
    yield "GC_Show_Club_Info", {"notice": greeting(club), "rank": place} | {
        name: club[name] for name in ("id", "leadName", "clubName", "clubFlag", "memberNum", "maxMemberNum")}


@rule
def CG_ReFresh_Club_Name(game, request):
    tried = game.state("clubs")["tried"] = game.state("clubs").get("tried", 0) + 1
    chance = random.Random(tried)
    first, last = chance.choice(rivals.FIRST_NAMES), chance.choice(("Guild", "Watch", "Circle", "Lanterns"))
    yield "GC_ReFresh_Club_Name", {"clubName": f"{first} {last}", "clubFlag": first[0] + last[0]}


def check_name(game, name):
    if not name.strip() or any(name.lower() == club["clubName"].lower() for club in others(game)):
        raise Refused(NAME_TAKEN)


@rule
def CG_Create_Club(game, request):
    if role(game)["clubId"]:
        raise Refused(HAS_A_CLUB)
    check_name(game, request.clumName)
    game.pay(Kind.Diamond, 0, table("ClubGeneralTemplateVO").rows[0].createMoney)
    state = game.state("clubs")
    state["founded"] = state.get("founded", 0) + 1
    # The form that asks for an abbreviation sends the notice in the place of the flag.
    notice = request.clubFlag if request.clubAbbreviation else ""
    club = {"id": (FIRST_FOUNDED + state["founded"]) * ID_STEP + rivals.HOME, "rank": len(rivals.CLUBS) + 1, "clubName": request.clumName,
            "clubFlag": request.clumName[:2].upper() if request.clubAbbreviation else request.clubFlag, "lv": 1, "clubAbbreviation": request.clubAbbreviation, "clubIcon": request.clubIcon,
            "leadLastLoginTime": now(), "clubLimitJoinBean": {
                "limitCond": request.limitCond, "limitLv": request.limitLv, "limitVip": request.limitVipLv}}
    enter(game, club, [], LEADER, notice)
    yield "GC_Create_Club", {"clubId": club["id"]}


@rule
def CG_Join_Club(game, request):
    if role(game)["clubId"]:
        raise Refused(HAS_A_CLUB)
    club = other(game, request.id)
    rule, number = club["clubLimitJoinBean"], club["rank"] - 1
    if rule["limitCond"] == NOBODY or role(game)["lv"] < rule["limitLv"]:
        raise Refused(CLOSED)
    if club["memberNum"] >= club["maxMemberNum"]:
        raise Refused(CLUB_IS_FULL)
    if rule["limitCond"] == ANYONE:
        enter(game, club, keys_in(game, number), MEMBER, greeting(club))
        yield "GC_Join_Club", {"state": JOINED, "clubId": club["id"]}
        return
    if club["isApply"]:
        raise Refused(APPLIED_BEFORE)
    game.state("clubs").setdefault("applied", {})[str(now())] = number
    yield "GC_Join_Club", {"state": APPLIED, "clubId": club["id"]}


def check_free(game):
    if any(binds(game) for binds in BINDING):
        raise Refused()


@rule
def CG_Quit_Club(game, request):
    require(game, "exit")
    check_free(game)
    leave(game)
    yield "GC_Quit_Club", {"uid": role(game)["roleKey"]}


@rule
def CG_Dissolve_Club(game, request):
    require(game, "dissolution")
    check_free(game)
    leave(game)
    yield "GC_Dissolve_Club"


# The members and those who want to be.

def shown_member(game, each):
    is_self, age = each["uid"] == role(game)["roleKey"], unseen(game, each["uid"])
    given = given_on(game, each, this_day())
    if given:
        age = min(age, -until_day(this_day()))  # whoever has given today was here today
    return rivals.shown(game, each["uid"], "ClubMemberInfoBean", uid=rivals.member_id(game, each["uid"]), title=each["title"],
                        totalContribute=given_by(game, each), todayContribute=given, yestContribute=given_on(game, each, this_day() - 1),
                        isOnline=int(is_self or age < HERE), lastLoginTime=age, isThisServer=1)


@rule
def CG_Get_Club_Member_Info(game, request):
    look_for_visitors(game)
    rise(game)  # a place may have become free
    yield "GC_Get_Club_Member_Info", {"clubMemberList": [shown_member(game, each) for each in life(game)["members"]]}


@rule
def CG_Get_Apply_Info(game, request):
    look_for_visitors(game)
    yield "GC_Get_Apply_Info", {"applyMemberList": [rivals.shown(game, key, "ApplyMemberInfoBean", uid=applicant_id(game, key))
                                                    for key in life(game)["applicants"]]}


def applicant_id(game, key):
    """The client reads the server from its end."""
    return key // ID_STEP * ID_STEP + rivals.rival(game, key)["serverId"]


def applicants(game, ids):
    return [key for key in life(game)["applicants"] if applicant_id(game, key) in ids]


def drop_applicants(game, keys):
    state = life(game)
    state["applicants"] = [key for key in state["applicants"] if key not in keys]


@rule
def CG_Accept_Apply(game, request):
    require(game, "agree")
    wanted = applicants(game, [request.uid])
    if not wanted:
        raise Refused()
    take_in(game, *wanted)
    drop_applicants(game, wanted)
    yield "GC_Accept_Apply", {"uid": request.uid}


@rule
def CG_Reject_Apply(game, request):
    require(game, "refuse")
    refused = applicants(game, request.uidList)
    drop_applicants(game, refused)
    life(game).setdefault("refused", []).extend(refused)
    yield "GC_Reject_Apply", {"uidList": request.uidList}


@rule
def CG_Evict_Club(game, request):
    require(game, "expel")
    expelled = member(game, request.uid)
    if expelled["title"] <= own(game, "myInfo")["title"]:
        raise Refused()
    life(game)["members"].remove(expelled)
    life(game).setdefault("refused", []).append(request.uid)
    log(game, EXPELLED, rivals.rival(game, request.uid)["name"])
    changed(game)
    yield "GC_Evict_Club", {"uid": request.uid}


def lead(game, key):
    """The leader before becomes a member. A leader needs what a founder needs."""
    founder, who = table("ClubGeneralTemplateVO").rows[0], rivals.rival(game, key)
    vip = role(game)["vipLv"] if key == role(game)["roleKey"] else who["vip"]
    if who["lv"] < founder.createLv and vip < founder.createVip:
        raise Refused()
    for each in life(game)["members"]:
        if each["title"] == LEADER:
            set_title(game, each["uid"], MEMBER)
    set_title(game, key, LEADER)
    rise(game)
    log(game, NEW_LEADER, rivals.rival(game, key)["name"])
    changed(game)


@rule
def CG_Abdicate_Club(game, request):
    require(game, "demise")
    member(game, request.uid)
    lead(game, request.uid)
    yield "GC_Abdicate_Club", {"uid": request.uid}


@rule
def CG_Replace_Lead(game, request):
    club = own(game)
    require(game, "replace")
    patience = table("JobTemplateVO")[own(game, "myInfo")["title"]].replacetime * HOUR
    if now() - club["leadLastLoginTime"] <= max(level_row(club["lv"]).impeachTime, patience):
        raise Refused(LEADER_IS_HERE)
    game.pay(Kind.Diamond, 0, level_row(club["lv"]).price)
    club["leadLastLoginTime"] = now()
    lead(game, role(game)["roleKey"])
    yield "GC_Replace_Lead", {"uid": role(game)["roleKey"]}


@rule
def CG_Appoint_ViceLead(game, request):
    require(game, "appoint")
    vice_leaders = sum(each["title"] == VICE_LEADER for each in life(game)["members"])
    if member(game, request.uid)["title"] <= VICE_LEADER:
        raise Refused()
    if vice_leaders >= level_row(own(game)["lv"]).job2Num:
        raise Refused(NO_POST_LEFT)
    set_title(game, request.uid, VICE_LEADER)
    log(game, PROMOTED, rivals.rival(game, request.uid)["name"])
    yield "GC_Appoint_ViceLead"


@rule
def CG_Cancle_ViceLead(game, request):
    require(game, "demotion")
    if member(game, request.uid)["title"] != VICE_LEADER:
        raise Refused()
    set_title(game, request.uid, MEMBER)
    log(game, DEMOTED, rivals.rival(game, request.uid)["name"])
    yield "GC_Cancle_ViceLead"


# What the club says of itself.

@rule
def CG_Modify_Club_Name(game, request):
    require(game, "updateName")
    check_name(game, request.clubName)
    game.pay(Kind.Diamond, 0, table("ClubGeneralTemplateVO").rows[0].costMoney)
    own(game).update(clubName=request.clubName, clubFlag=request.clubFlag)
    log(game, RENAMED, request.clubName)
    changed(game)
    yield "GC_Modify_Club_Name"


def say(game, **words):
    """Changes the club's notices."""
    require(game, "notice")
    own(game, "noticeInfo").update(words)
    game.push("GC_Update_Club_Notice_Info", {"noticeInfo": own(game, "noticeInfo")})


@rule
def CG_Modify_Club_Affiche(game, request):
    say(game, affiche=request.affiche)


@rule
def CG_Modify_Club_Notice(game, request):
    say(game, notice=request.notice, affiche=request.notice)


@rule
def CG_Modify_Club_Apply(game, request):
    require(game, "setup")
    own(game)["clubLimitJoinBean"] = {"limitCond": request.limitCond, "limitLv": request.limitLv, "limitVip": request.limitVip}
    changed(game)
    yield "GC_Modify_Club_Apply", {"clubLimitJoinBean": own(game)["clubLimitJoinBean"]}


@rule
def CG_Modify_Club_Abbreviation(game, request):
    if own(game, "myInfo")["title"] != LEADER or not request.Aabbreviation.strip():
        raise Refused()
    own(game)["clubAbbreviation"] = request.Aabbreviation
    changed(game)
    yield "GC_Modify_Club_Abbreviation"


@rule
def CG_Send_Mail(game, request):
    """The sender is a member, too."""
    own(game)
    mail.send(game, "Club_MailFromClub", "Club_MailFromClubText", [], role(game)["name"], request.content)


def bosses_beaten(game, club):
    """What the player has seen of a club's bosses stays so; before he looks it has beaten some for each of its levels."""
    state = game.state("club_boss")
    if state.get("club") == club["id"]:
        return state["floor"]
    number = club["id"] // ID_STEP
    before = (club["lv"] - 1) * BOSSES + (number % BOSSES if number <= FIRST_FOUNDED else 0)
    return state.get("floors", {}).get(str(club["id"]), before)


def ranking(game):
    clubs = [{"id": club["id"], "clubName": club["clubName"], "lv": club["lv"], "memberNum": club["memberNum"],
              "bossFloor": bosses_beaten(game, club)} for club in others(game)]
    if role(game)["clubId"]:
        clubs.append({name: own(game)[name] for name in ("id", "clubName", "lv", "memberNum")} | {
            "bossFloor": bosses_beaten(game, own(game))})
    clubs.sort(key=lambda club: (-club["lv"], -club["bossFloor"]))
    return [club | {"rank": rank} for rank, club in enumerate(clubs, 1)]


def standings(game):
    """The ranking with the clubs' leaders and all the experience that they have gathered."""
    known = {club["id"]: club for club in others(game)}
    if role(game)["clubId"]:
        leader = next((each["uid"] for each in life(game)["members"] if each["title"] == LEADER), role(game)["roleKey"])
        known[own(game)["id"]] = counted(game) | {"leadVip": rivals.rival(game, leader)["vip"]}
    for entry in ranking(game):
        club, level = known[entry["id"]], entry["lv"]
        gathered = club.get("clubExp", level_row(level).clubExp * (entry["bossFloor"] % 6 + 1) // 6)
        yield club | entry | {"exp": sum(level_row(each).clubExp for each in range(1, level)) + gathered}


def ranked(game, record, clubs):
    """The fields of an answer with a ranking of clubs."""
    mine = next((club for club in clubs if club["id"] == role(game)["clubId"]), {"clubName": "", "rank": 0})
    return {"myClubName": mine["clubName"], "myClubRank": mine["rank"]}, [as_record(game, record, club) for club in clubs]


@rule
def CG_Show_Club_Rank(game, request):
    mine, clubs = ranked(game, "ClubRankInfoBean", list(standings(game)))
    yield "GC_Show_Club_Rank", mine | {"clubRankList": clubs}


@rule
def CG_Club_Rank(game, request):
    clubs = ranking(game)
    mine = next((club for club in clubs if club["id"] == role(game)["clubId"]), None)
    yield "GC_Club_Rank", {"clubCount": len(clubs), "rankList": clubs[request.page * PAGE:][:PAGE]} | (
        {"myClubRankInfo": mine} if mine else {})


@dot(APPLICANT_DOT)
def applicants_wait(game):
    return role(game)["clubId"] and own(game, "myInfo")["title"] <= ELDER and life(game)["applicants"]


# The rewards of the posts, once a week.

def week_of(game, topic, prize):
    """What is `taken` of a weekly prize. What has waited in vain for a week comes by mail."""
    state = game.state(topic)
    if state.get("period") != this_week():
        first = state.get("period", this_week()) + bool(state.get("taken"))
        for _ in mail.owed(first, this_week()) if role(game)["clubId"] else ():
            if rewards := prize(game):
                mail.send(game, "ClubBoss_Week", "Club_MailWeek", [reward(*each) for each in rewards])
        state.clear()
        state["period"] = this_week()
    return state


def week_of_post(game):
    return week_of(game, "club_job_award", lambda game: next(
        iter(table("ClubJobRewardTemplateVO").where(jobType=own(game, "myInfo")["rewardTitle"]))).rewards)


@dot(POST_DOT)
def post_reward_waits(game):
    return role(game)["clubId"] and not week_of_post(game).get("taken")


@rule
def CG_Show_Job_Award(game, request):
    own(game)
    yield "GC_Show_Job_Award", {"myId": week_of_post(game).get("taken", 0)}


@rule
def CG_Get_Job_Award(game, request):
    state, row = week_of_post(game), table("ClubJobRewardTemplateVO")[request.id]
    if state.get("taken") or row.jobType != own(game, "myInfo")["rewardTitle"]:
        raise Refused()
    state["taken"] = request.id
    game.give_all(row.rewards)
    yield "GC_Get_Job_Award", {"myId": request.id}
