"""The battle hymn, a mode of fights that follow each other. Each is called a verse, and won against the team that holds it."""
from kit import *
from rules import formation, heroes
from rules.role import role
from rules.shared import replays, rivals
from rules.shared.outfits import duellists

WON = 62  # the status of a won verse, and the kind of its reports
INIT, REWARD, FIGHT, REPORTS, LOOK = range(1, 6)  # what a request asks for
READY, OPENED = 1, 2  # a box
DOT = 53
RECORDS = ["blows", "power"]  # of a verse, whose fights can be watched: won with the fewest blows, and with the weakest team
IN_REACH = 3  # times as strong as its holders are at most those who won a verse when they came to it
FIRST_RECORD = 20 * DAY  # since then the one of the first verse stands; those of the next ones are younger


def hymn(game):
    """How far the player is: the verse that he fights for, and the boxes of those that he has won."""
    state = game.state("battle_hymn")
    state.setdefault("verse", table("elegyOutpostTemplateVO").rows[0].ID)
    state.setdefault("boxes", {})
    return state


def holders(verse):
    """The heroes who hold a verse."""
    team = table("ElegyRobotTemplateVO")[verse.robotID]
    robots = [table("RobotHeroTemplateVO")[id] for id in team.heroes]
    return [heroes.computed({"key": at, "heroId": robot.heroID, "lv": robot.heroLv}) for at, robot in enumerate(robots, 1)]


def holder(verse):
    """As a fight names an opponent, by the key of a text. A hero's portrait has the number of his line."""
    leader = table("HeroTemplateVO")[holders(verse)[0]["heroId"]]
    return {"key": 0, "name": leader.nameType, "image": leader.heroID // 10, "lv": 0}


def box(game, verse):
    state = hymn(game)["boxes"].get(str(verse.ID))
    return {"passId": verse.ID, "state": state or 0,
            "rewardList": [reward(*each) for each in table("elegyRewardTemplateVO")[verse.rewardID].rewards]}


def current(game):
    verse = table("elegyOutpostTemplateVO")[hymn(game)["verse"]]
    team = holders(verse)
    return {"nowPassId": verse.ID, "monster": {
        "roleId": verse.ID, "roleName": holder(verse)["name"], "image": holder(verse)["image"], "fight": rivals.power(team)}}


def shown(game):
    won = [table("elegyOutpostTemplateVO")[int(id)] for id in hymn(game)["boxes"]]
    return "GC_Request_Elegy", current(game) | {"elegyHistoryBeanList": [box(game, verse) for verse in won]}


def fight(game, verse, keys):
    state = hymn(game)
    own = formation.sent(game, keys)
    if verse.ID != state["verse"] or str(verse.ID) in state["boxes"] or not own:
        raise Refused()
    fought = replays.against_monsters(game, game.new_key(), own, holders(verse), holder(verse))
    if fought["iswin"]:
        note_win(game, verse, own, fought)
        state["boxes"][str(verse.ID)] = READY
        if verse.nextOutpost > 0:
            state["verse"] = verse.nextOutpost
        yield "GC_Update_Elegy", current(game) | {"elegyHistoryBean": box(game, verse)}
    yield from replays.shown(fought, WON)


def win(key, team, fought, time):
    """What could become a record."""
    return {"key": key, "id": fought["battleId"], "time": time, "power": rivals.power(team),
            "blows": sum(len(duel["roundInfoList"]) for duel in fought["battleInfoList"])}


def records(game, verse):
    """The best wins. Before the player comes, others hold them, with the levels that they had then."""
    kept = hymn(game).setdefault("records", {})
    if kept.get("rules") != replays.RULES:
        kept.clear()
        kept["rules"] = replays.RULES
    if str(verse.ID) not in kept:
        wins, strongest = [], IN_REACH * rivals.power(holders(verse))
        for key in rivals.strangers(rivals.MANY):
            team = rivals.line_up(game, key, 0)
            if rivals.power(team) < strongest:
                fought = replays.against_monsters(game, verse.ID, team, holders(verse), holder(verse), rivals.rival(game, key, 0))
                if fought["iswin"]:
                    wins.append(win(key, team, fought, now() - FIRST_RECORD // verse.ID - key // rivals.STEP % 24 * HOUR))
        kept[str(verse.ID)] = {name: min(wins, key=lambda each: each[name]) for name in RECORDS}
    return kept[str(verse.ID)]


def note_win(game, verse, own, fought):
    """The player takes each record that he has bettered."""
    best = records(game, verse)
    new = win(role(game)["roleKey"], own, fought, now()) | replays.helpers(game) | {"team": duellists(game, own)}
    best.update({name: new for name in RECORDS if new[name] < best[name][name]})


def video(game, verse, name):
    record = records(game, verse)[name]
    return rivals.shown(game, record["key"], "ElegyVideoBean", fight=record["power"], videoId=verse.ID * 10 + RECORDS.index(name),
                        passTime=record["time"])


@replays.reports_of(WON)
def sung(game, id):
    verse = table("elegyOutpostTemplateVO")[id // 10]
    record = records(game, verse)[RECORDS[id % 10]]
    return replays.against_monsters(game, record["id"], record.get("team") or rivals.line_up(game, record["key"], 0), holders(verse),
                                    holder(verse), rivals.rival(game, record["key"], 0), then=record if "team" in record else None)


@dot(DOT)
def box_waits(game):
    return READY in hymn(game)["boxes"].values()


@rule
def CG_Request_Elegy(game, request):
    if request.stateId in (INIT, LOOK):
        yield shown(game)
        return
    verse = table("elegyOutpostTemplateVO").get(request.passId)
    if not verse:
        raise Refused()
    if request.stateId == FIGHT:
        yield from fight(game, verse, request.heroKeys)
    elif request.stateId == REWARD:
        if hymn(game)["boxes"].get(str(verse.ID)) != READY:
            raise Refused()
        hymn(game)["boxes"][str(verse.ID)] = OPENED
        yield "GC_Sys_Reward", {"rewardList": game.give_all(table("elegyRewardTemplateVO")[verse.rewardID].rewards)}
        yield "GC_Update_Elegy", current(game) | {"elegyHistoryBean": box(game, verse)}
    elif request.stateId == REPORTS:
        yield "GC_Elegy_Report", {"passId": verse.ID, "fastVideo": video(game, verse, "blows"),
                                  "lowFightVideo": video(game, verse, "power")}
