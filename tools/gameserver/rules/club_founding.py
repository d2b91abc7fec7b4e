"""Finding a club, founding one or joining it, and what it then says of itself."""
from kit import *
from rules import mail
from rules.club import *
from rules.people import population, strangers
from rules.people.clubs import CLUB_NAMES
from rules.role import role

JOINED, APPLIED = 1, 2  # what has become of a wish to join
NAME_TAKEN, APPLIED_BEFORE, HAS_A_CLUB = -1210, -1216, -9024  # rows of the error table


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
    yield "GC_Club_List_Info", {"serverIds": [population.own_server(game)], "clubList": shown_clubs(game, others(game)),
                                "clubServerPartList": [{"clubNumDown": 1, "clubNumTop": SERVERS}]}


@rule
def CG_Search_Club(game, request):
    wanted = request.clumName.strip().lower()
    yield "GC_Search_Club", {"clubList": shown_clubs(game, [club for club in others(game) if wanted in club["clubName"].lower()])}


@rule
def CG_Show_Club_Info(game, request):
    club = own(game) if request.id == role(game)["clubId"] else other(game, request.id)
    place = next(entry["rank"] for entry in ranking(game) if entry["id"] == club["id"])
    notice = own(game, "noticeInfo")["affiche"] if request.id == role(game)["clubId"] else greeting(club)
    yield "GC_Show_Club_Info", {"notice": game.translated(notice), "rank": place} | {
        name: club[name] for name in ("id", "leadName", "clubName", "clubFlag", "memberNum", "maxMemberNum")}


@rule
def CG_ReFresh_Club_Name(game, request):
    tried = game.state("clubs")["tried"] = game.state("clubs").get("tried", 0) + 1
    yield "GC_ReFresh_Club_Name", strangers.club_name(tried)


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
    club = {"id": (FIRST_FOUNDED + state["founded"]) * ID_STEP + population.own_server(game), "rank": len(CLUB_NAMES) + 1,
            "clubName": request.clumName,
            "clubFlag": request.clumName[:2].upper() if request.clubAbbreviation else request.clubFlag, "lv": 1,
            "clubAbbreviation": request.clubAbbreviation or request.clubFlag, "clubIcon": request.clubIcon, "leadLastLoginTime": now(),
            "clubLimitJoinBean": {"limitCond": request.limitCond, "limitLv": request.limitLv, "limitVip": request.limitVipLv}}
    enter(game, club, [], LEADER, notice)
    yield "GC_Create_Club", {"clubId": club["id"]}


@rule
def CG_Join_Club(game, request):
    if role(game)["clubId"]:
        raise Refused(HAS_A_CLUB)
    club = other(game, request.id)
    rule, number = club["clubLimitJoinBean"], place_of(club["id"])
    if not takes(game, club):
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
