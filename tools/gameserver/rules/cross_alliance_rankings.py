"""The alliance war's reports and rankings."""
import random

from fights import shown_skin
from kit import *
from login_centre import SERVERS
from rules.cross_alliance import *
from rules.people import contests, replays, who
from rules.role import role

OWN_CLUB, VICTORIES, SUPPLIES, CLUBS, TERRITORIES = range(1, 6)  # rankings
MOST_SUPPLIES, MOST_WINS = 9000, 60  # that anybody else has at the end of a war


@rule
def CG_Show_CrossMine_Reports(game, request):
    war(game)["unread"] = 0
    yield "GC_Show_CrossMine_Reports", {"crossMineReportList": [shown_report(game, each) for each in replays.reports(game, WON)]}


@rule
def CG_CrossMine_PlayReport(game, request):
    yield from replays.watch(game, WON, request.combatBackKey, "GC_CrossMine_PlayReport")


@rule
def CG_Show_CrossMine_Record(game, request):
    yield "GC_Show_CrossMine_Record", {"crossMineRecordList": war(game)["records"]}


def ranked(game, scores, field):
    entries = contests.ranking(game, "CrossMineRankData", scores, field)
    for entry in entries:
        server = server_of(game, entry["clubName"])
        entry |= {"clubAbbreviation": short_name(game, entry["clubName"]), "serverId": server,
                  "serverName": SERVERS[server][0]}
    return entries


def done(game, topic, best, is_past):
    """What those who hold the forts have done in this war so far, or in the one before. Luck says who does the most."""
    begins, ends = (moment - is_past * sum(season.lengths) for moment in fights(game))
    keys = sorted({*war(game)["rivals"]} - {role(game)["roleKey"]})
    most = contests.falling(best, len(keys))
    random.Random(f"{topic} {begins // HOUR}").shuffle(most)
    return {key: int(count * contests.progress(key, begins, ends)) for key, count in zip(keys, most)}


def gathered(game, is_past=False):
    """The supplies of all players."""
    return done(game, "supplies", MOST_SUPPLIES, is_past) | {role(game)["roleKey"]: 0 if is_past else war(game)["supplies"]}


def club_ranking(game, is_past=False):
    """A club has what its members have gathered."""
    own = own_club(game)
    supplies = dict.fromkeys(sorted(clubs(game) - ({own["clubName"]} if is_past and club.is_young(game) else set())), 0)
    for key, count in gathered(game, is_past).items():
        name = own["clubName"] if key == role(game)["roleKey"] else club_of(game, key)
        if name in supplies:
            supplies[name] += count
    held, entries = [manor(game, land).get("clubName") for land in lands()], []
    for place, name in enumerate(sorted(supplies, key=supplies.get, reverse=True), 1):
        entries.append({"rank": place, "clubName": name, "clubAbbreviation": short_name(game, name),
                        "pebbleNum": supplies[name], "manorNum": held.count(name), "serverId": server_of(game, name),
                        "clubId": own["id"] if name == own["clubName"] else place})
    return entries


def ranking(game, kind, is_past=False):
    """The entries of one of the rankings, likewise."""
    state, key = war(game), role(game)["roleKey"]
    if kind == CLUBS:
        return club_ranking(game, is_past)
    if kind == TERRITORIES:
        held = [manor(game, land) for land in lands()]
        return [{"manorId": each["manorId"], "clubName": each.get("clubName", ""), "clubAbbreviation": each.get("clubAbbreviation", ""),
                 "clubId": int(bool(each.get("clubName"))), "serverId": each.get("clubServerId", 0)} for each in held]
    if kind == VICTORIES:
        won = done(game, "victories", MOST_WINS, is_past) | {key: 0 if is_past else state["wins"]}
        entries = ranked(game, won, "winNum")
        for entry in entries:
            fights = state["fights"] if entry["humanId"] == key else entry["winNum"] * (20 + entry["rank"]) // 20 + 1
            entry["odds"] = round(WHOLE * entry["winNum"] / fights)
        return entries
    supplies = gathered(game, is_past)
    if kind == OWN_CLUB:
        own = {key, *(each["uid"] for each in own_members(game))}
        return ranked(game, {each: count for each, count in supplies.items() if each in own}, "pebbleNum")
    return [entry | {"boxNum": state["boxes"] if entry["humanId"] == key else entry["pebbleNum"] // 150}
            for entry in ranked(game, supplies, "pebbleNum")]


def own_members(game):
    return club.life(game)["members"] if own_club(game)["clubName"] else []


@rule
def CG_Show_CrossMine_Rank(game, request):
    state, places, club = war(game), ranking(game, request.rankType), own_club(game)["clubName"]
    if request.rankType == CLUBS:
        own = next((entry for entry in places if entry["clubName"] == club), {})
    else:
        own = next((entry for entry in places if entry.get("humanId") == role(game)["roleKey"]), {})
    yield "GC_Show_CrossMine_Rank", {
        "rankType": request.rankType, "crossMineRankList": places, "myRank": own.get("rank", 0), "myWinNum": state["wins"],
        "myPebbleNum": own.get("pebbleNum", state["supplies"]), "myClubName": club,
        "myClubAbbreviation": short_name(game, club)}


def honours(game, is_past=False):
    return [{"rankType": kind, "crossMineRankList": ranking(game, kind, is_past)} for kind in (VICTORIES, SUPPLIES, CLUBS, TERRITORIES)]


@rule
def CG_CrossMine_Honor(game, request):
    """Of the last war. Before the player's first one, others have fought."""
    rankings = game.state("cross_alliance_last").get("rankings") or honours(game, is_past=True)
    hero = who(game, rankings[0]["crossMineRankList"][0]["humanId"]).team[0]
    yield "GC_CrossMine_Honor", {
        "heroCode": hero["heroId"], "skinId": shown_skin(hero),
        "honorClubRewardList": [{"startRank": row.rankingLower, "endRank": row.rankingTop,
                                 "rewardDataList": [reward(*each) for each in row.rewards]}
                                for row in table("crossAllianceRewardTemplateVO").rows],
        "honorManorRewardList": [{"manorId": row.id, "rewardDataList": [reward(*each) for each in row.rewards]}
                                 for row in table("crossAllianceOccupiedTemplateVO").rows],
        "honorRankList": rankings}
