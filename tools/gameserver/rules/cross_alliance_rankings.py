"""The alliance war's reports and rankings."""
from kit import *
from rules.cross_alliance import *
from rules.role import role
from rules.shared import replays, rivals

OWN_CLUB, VICTORIES, SUPPLIES, CLUBS, TERRITORIES = range(1, 6)  # rankings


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


def progress(game):
    """How much of the war has been fought."""
    now_on = stage(game)
    return {"preparing": 0, "counting": 1, "resting": 1}.get(now_on.name, (now() - now_on.start) / (now_on.end - now_on.start))


def ranked(game, scores, field):
    entries = rivals.ranking(game, "CrossMineRankData", scores, field)
    for entry in entries:
        server = server_of(game, entry["clubName"])
        entry |= {"clubAbbreviation": rivals.short_name(game, entry["clubName"]), "serverId": server, "serverName": rivals.SERVERS[server][0]}
    return entries


def gathered(game, edition="", share=None):
    """The supplies of all players, in this war or in another edition, as it is when this share of it has been fought. A club
    that the player has founded has only his own."""
    share = progress(game) if share is None else share
    members = {each["uid"]: 0 if club.is_young(game) else int((900 + each["uid"] // 10_000 % 97 * 40) * share) for each in own_members(game)}
    return fighters(game, topic(game, edition), int(9000 * share) + 50) | members | {
        role(game)["roleKey"]: 0 if edition else war(game)["supplies"]}


def topic(game, edition):
    return f"alliance war {edition or stage(game).cycle}"


def club_ranking(game, edition="", share=None):
    """A club has what its members have gathered."""
    own = own_club(game)
    supplies = dict.fromkeys(sorted(clubs(game) - ({own["clubName"]} if edition and club.is_young(game) else set())), 0)
    for key, count in gathered(game, edition, share).items():
        name = own["clubName"] if key == role(game)["roleKey"] else club_of(game, key)
        if name in supplies:
            supplies[name] += count
    held, entries = [manor(game, land).get("clubName") for land in lands()], []
    for place, name in enumerate(sorted(supplies, key=supplies.get, reverse=True), 1):
        entries.append({"rank": place, "clubName": name, "clubAbbreviation": rivals.short_name(game, name),
                        "pebbleNum": supplies[name], "manorNum": held.count(name), "serverId": server_of(game, name),
                        "clubId": own["id"] if name == own["clubName"] else place})
    return entries


def ranking(game, kind, edition="", share=None):
    """The entries of one of the rankings, likewise."""
    state, key, share = war(game), role(game)["roleKey"], progress(game) if share is None else share
    if kind == CLUBS:
        return club_ranking(game, edition, share)
    if kind == TERRITORIES:
        held = [manor(game, land) for land in lands()]
        return [{"manorId": each["manorId"], "clubName": each.get("clubName", ""), "clubAbbreviation": each.get("clubAbbreviation", ""),
                 "clubId": int(bool(each.get("clubName"))), "serverId": each.get("clubServerId", 0)} for each in held]
    if kind == VICTORIES:
        won = fighters(game, topic(game, edition), int(60 * share) + 3) | {key: 0 if edition else state["wins"]}
        entries = ranked(game, won, "winNum")
        for entry in entries:
            fights = state["fights"] if entry["humanId"] == key else entry["winNum"] * (20 + entry["rank"]) // 20 + 1
            entry["odds"] = round(WHOLE * entry["winNum"] / fights)
        return entries
    supplies = gathered(game, edition, share)
    if kind == OWN_CLUB:
        own = {key, *(each["uid"] for each in own_members(game))}
        return ranked(game, {each: count for each, count in supplies.items() if each in own}, "pebbleNum")
    return [entry | {"boxNum": state["boxes"] if entry["humanId"] == key else entry["pebbleNum"] // 150}
            for entry in ranked(game, supplies, "pebbleNum")]


def own_members(game):
    return club.life(game)["members"] if own_club(game)["clubName"] else []


def fighters(game, topic, best):
    """Scores of players whose clubs are in the war."""
    known = clubs(game)
    return {key: score for key, score in rivals.scores(game, topic, best, rivals.MANY // 2).items() if club_of(game, key) in known}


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
        "myClubAbbreviation": rivals.short_name(game, club)}


def honours(game, *edition):
    return [{"rankType": kind, "crossMineRankList": ranking(game, kind, *edition)} for kind in (VICTORIES, SUPPLIES, CLUBS, TERRITORIES)]


@rule
def CG_CrossMine_Honor(game, request):
    """Of the last war. Before the player's first one, others have fought."""
    rankings = game.state("cross_alliance_last").get("rankings") or honours(game, "before", 1)
    yield "GC_CrossMine_Honor", {
        "heroCode": rivals.line_up(game, rankings[0]["crossMineRankList"][0]["humanId"])[0]["heroId"],
        "honorClubRewardList": [{"startRank": row.rankingLower, "endRank": row.rankingTop, "rewardDataList": [reward(*each) for each in row.rewards]}
                                for row in table("crossAllianceRewardTemplateVO").rows],
        "honorManorRewardList": [{"manorId": row.id, "rewardDataList": [reward(*each) for each in row.rewards]}
                                 for row in table("crossAllianceOccupiedTemplateVO").rows],
        "honorRankList": rankings}
