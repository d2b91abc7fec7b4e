"""The battle hymn, a mode of fights that follow each other. Each is called a verse, and won against the team that holds it."""
from kit import *
from rules import formation, heroes
from rules.people import Monsters, Player, line_ups, outfits, population, replays, who
from rules.role import role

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


def holders(game, verse):
    """Who holds a verse, by the key of a text. A hero's portrait has the number of his line."""
    team = [heroes.computed({"key": at, "heroId": robot.heroID, "lv": robot.heroLv}) for at, robot in enumerate(
        (table("RobotHeroTemplateVO")[id] for id in table("ElegyRobotTemplateVO")[verse.robotID].heroes), 1)]
    leader = table("HeroTemplateVO")[team[0]["heroId"]]
    return Monsters(game, 0, name=leader.nameType, face=leader.heroID // 10, team=team)


def box(game, verse):
    state = hymn(game)["boxes"].get(str(verse.ID))
    return {"passId": verse.ID, "state": state or 0,
            "rewardList": [reward(*each) for each in table("elegyRewardTemplateVO")[verse.rewardID].rewards]}


def current(game):
    verse = table("elegyOutpostTemplateVO")[hymn(game)["verse"]]
    holder = holders(game, verse)
    return {"nowPassId": verse.ID, "monster": {
        "roleId": verse.ID, "roleName": holder.name, "image": holder.face, "fight": holder.power}}


def shown(game):
    won = [table("elegyOutpostTemplateVO")[int(id)] for id in hymn(game)["boxes"]]
    return "GC_Request_Elegy", current(game) | {"elegyHistoryBeanList": [box(game, verse) for verse in won]}


def fight(game, verse, keys):
    state = hymn(game)
    own = formation.sent(game, keys)
    if verse.ID != state["verse"] or str(verse.ID) in state["boxes"] or not own:
        raise Refused()
    fought = replays.recorded(game, game.new_key(), Player(game, team=own), holders(game, verse))
    if fought["iswin"]:
        note_win(game, verse, own, fought)
        state["boxes"][str(verse.ID)] = READY
        if verse.nextOutpost > 0:
            state["verse"] = verse.nextOutpost
        yield "GC_Update_Elegy", current(game) | {"elegyHistoryBean": box(game, verse)}
    yield from replays.shown(fought, WON)


def win(key, team, fought, time):
    """What could become a record."""
    return {"key": key, "id": fought["battleId"], "time": time, "power": line_ups.power(team),
            "blows": sum(len(duel["roundInfoList"]) for duel in fought["battleInfoList"])}


def records(game, verse):
    """The best wins. Before the player comes, others hold them, with the levels that they had then."""
    kept = hymn(game).setdefault("records", {})
    if kept.get("rules") != replays.RULES:
        kept.clear()
        kept["rules"] = replays.RULES
    if str(verse.ID) not in kept:
        wins, defence = [], holders(game, verse)
        for key in population.strangers():
            person = who(game, key, 0)
            if person.power < IN_REACH * defence.power:
                fought = replays.recorded(game, verse.ID, person, defence)
                if fought["iswin"]:
                    wins.append(win(key, person.team, fought, now() - FIRST_RECORD // verse.ID - key // population.STEP % 24 * HOUR))
        kept[str(verse.ID)] = {name: min(wins, key=lambda each: each[name]) for name in RECORDS}
    return kept[str(verse.ID)]


def note_win(game, verse, own, fought):
    """The player takes each record that he has bettered."""
    best = records(game, verse)
    new = win(role(game)["roleKey"], own, fought, now()) | replays.helpers(game) | {"team": outfits.duellists(game, own)}
    best.update({name: new for name in RECORDS if new[name] < best[name][name]})


def video(game, verse, name):
    record = records(game, verse)[name]
    return who(game, record["key"]).shown("ElegyVideoBean", fight=record["power"], videoId=verse.ID * 10 + RECORDS.index(name),
                                          passTime=record["time"])


@replays.reports_of(WON)
def sung(game, id):
    verse = table("elegyOutpostTemplateVO")[id // 10]
    record = records(game, verse)[RECORDS[id % 10]]
    person = who(game, record["key"], 0, record.get("team"))
    return replays.recorded(game, record["id"], person, holders(game, verse), then=record if "team" in record else None)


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
