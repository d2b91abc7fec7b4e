"""Who belongs to the club or wants to, the members' posts, and what these bring each week."""
import random

import clock
from kit import *
from rules import mail
from rules.club import *
from rules.friends import HERE
from rules.people import who
from rules.role import role

LEADER_IS_HERE, NO_POST_LEFT = -1288, -9022  # rows of the error table
APPLICANT_DOT, POST_DOT = 54, 49
ELSEWHERE = 1 / 6  # of those who apply have joined another club before they are accepted


def shown_member(game, each):
    person, age = who(game, each["uid"]), seen_ago(game, each)
    return person.shown("ClubMemberInfoBean", uid=person.member_id, title=each["title"], totalContribute=given_by(game, each),
                        todayContribute=given_on(game, each, this_day()), yestContribute=given_on(game, each, this_day() - 1),
                        isOnline=int(age < HERE), lastLoginTime=age, isThisServer=1)


@rule
def CG_Get_Club_Member_Info(game, request):
    look_for_visitors(game)
    rise(game)  # a place may have become free
    yield "GC_Get_Club_Member_Info", {"clubMemberList": [shown_member(game, each) for each in life(game)["members"]]}


@rule
def CG_Get_Apply_Info(game, request):
    look_for_visitors(game)
    yield "GC_Get_Apply_Info", {"applyMemberList": [who(game, key).shown("ApplyMemberInfoBean", uid=applicant_id(game, key))
                                                    for key in life(game)["applicants"]]}


def applicant_id(game, key):
    """The client reads the server from its end."""
    return key // ID_STEP * ID_STEP + who(game, key).server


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
    has_gone = random.Random(f"applies elsewhere {wanted}").random() < ELSEWHERE
    if has_gone:
        life(game).setdefault("refused", []).extend(wanted)
    else:
        take_in(game, *wanted)
    drop_applicants(game, wanted)
    yield "GC_Accept_Apply", {"uid": request.uid, "applyState": int(has_gone)}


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
    log(game, EXPELLED, who(game, request.uid).name)
    changed(game)
    yield "GC_Evict_Club", {"uid": request.uid}


def lead(game, key):
    """The leader before becomes a member. A leader needs what a founder needs."""
    founder, person = table("ClubGeneralTemplateVO").rows[0], who(game, key)
    vip = role(game)["vipLv"] if key == role(game)["roleKey"] else person.vip
    if person.level < founder.createLv and vip < founder.createVip:
        raise Refused()
    for each in life(game)["members"]:
        if each["title"] == LEADER:
            set_title(game, each["uid"], MEMBER)
    set_title(game, key, LEADER)
    rise(game)
    log(game, NEW_LEADER, who(game, key).name)
    changed(game)


@rule
def CG_Abdicate_Club(game, request):
    require(game, "demise")
    member(game, request.uid)
    lead(game, request.uid)
    yield "GC_Abdicate_Club", {"uid": request.uid}


@rule
def CG_Replace_Lead(game, request):
    club = counted(game)
    require(game, "replace")
    patience = table("JobTemplateVO")[own(game, "myInfo")["title"]].replacetime * HOUR
    if now() - club["leadLastLoginTime"] <= max(level_row(club["lv"]).impeachTime, patience):
        raise Refused(LEADER_IS_HERE)
    game.pay(Kind.Diamond, 0, level_row(club["lv"]).price)
    leader = next(each["uid"] for each in life(game)["members"] if each["title"] == LEADER)
    life(game)["deposed"] = {"uid": leader, "seen": club["leadLastLoginTime"]}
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
    log(game, PROMOTED, who(game, request.uid).name)
    yield "GC_Appoint_ViceLead"


@rule
def CG_Cancle_ViceLead(game, request):
    require(game, "demotion")
    if member(game, request.uid)["title"] != VICE_LEADER:
        raise Refused()
    set_title(game, request.uid, MEMBER)
    log(game, DEMOTED, who(game, request.uid).name)
    yield "GC_Cancle_ViceLead"


@dot(APPLICANT_DOT)
def applicants_wait(game):
    return role(game)["clubId"] and own(game, "myInfo")["title"] <= ELDER and life(game)["applicants"]


# The rewards of the posts, once a week.

def week_of(game, topic, title, prize):
    """What is `taken` of a weekly prize. What has waited in vain for a week comes by mail with this title, but for weeks without a club."""
    state, joined = game.state(topic), game.state("club").get("joined", 0)
    if state.get("period") != this_week():
        first = max(state.get("period", this_week()) + bool(state.get("taken")), clock.week_of(joined))
        for _ in mail.owed(game, first, min(this_week(), clock.week_of(let_go_at(game))), week_begins) if role(game)["clubId"] else ():
            if rewards := prize(game):
                mail.send(game, title, "Club_MailWeek", [reward(*each) for each in rewards])
        state.clear()
        state["period"] = this_week()
    return state


def leave_week(game, topic, title, prize):
    """Whoever leaves takes along what the running week has brought, unless the club has let him go for his absence."""
    state = week_of(game, topic, title, prize)
    if not state.get("taken") and let_go_at(game) >= now() and (rewards := prize(game)):
        state["taken"] = 1
        send_after(game, title, rewards)


def post_prize(game):
    return next(iter(table("ClubJobRewardTemplateVO").where(jobType=own(game, "myInfo")["rewardTitle"]))).rewards


POST_PRIZE = "club_job_award", "Club_PostRewards", post_prize


def week_of_post(game):
    return week_of(game, *POST_PRIZE)


@at_parting
def leave_post(game):
    leave_week(game, *POST_PRIZE)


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
