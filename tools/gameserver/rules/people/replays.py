"""Fights against other players, and reports of them, by which they are watched again."""
from fights import fight
from kit import *
from kit import register
from rules import formation, pets
from rules.heroes_helpers import woken
from rules.people import growth, line_ups
from rules.people.outfits import duellists
from rules.people.person import Player, who
from rules.role import role

REPORT = 35  # the status of a watched fight that was won, if the client asks for no other
KEPT = 30  # of each mode
RULES = 9  # by which duels are fought. Reports from before are gone, since the same fight would take another course
REPORTS = {}  # the functions that compute a mode's fights anew, by the status of its results
SIZES = (6, 6, 5, 3, 8)  # of the line-ups in made-up fights, in turn; of eight heroes, the last two are a second team


def helpers(game):
    """Who helps the player's heroes, by which rules, and when."""
    return {"statues": woken(game), "pet": pets.brought(game), "rules": RULES, "fought": game.moment or now()}


def moment_of(fight):
    """When one was fought that has these helpers(). The others have got further since. Where nothing tells it, they had their first
    levels."""
    return fight.get("fought", 0)


def in_costume(pet):
    """As a fight shows it."""
    return {"petId": pet.get("dressId") or pet.get("petId", 0)}


def recorded(game, id, left, right, then=None, bonuses=({}, {})):
    """A fight between the teams of two players that the client replays, as fields of GC_PVP_Battle. `then` has the helpers() of an
    earlier fight, in place of those that the game's player has now. `bonuses` are those of fight()."""
    then = helpers(game) if then is None else then
    if then.get("rules") != RULES:
        raise Refused(GONE)
    helped = [(then["statues"], then["pet"]) if person.key == role(game)["roleKey"] else
              (person.statues, person.pet if person.key else {}) for person in (left, right)]  # nobody's key is 0
    statues, beside = zip(*helped)
    fought = fight(duellists(game, left.team), duellists(game, right.team), then.get("seed", id), statues,
                   [pet.get("petId", 0) for pet in beside], bonuses)
    if then.get("won", fought["iswin"]) != fought["iswin"]:
        raise Refused(GONE)
    return fought | {
        "battleId": id, "isHiddenPower": int(then.get("hides_power", False)),
        "myName": left.name, "myLv": left.level, "myImage": left.face, "myHeadFrameId": left.frame,
        "enemyName": right.name, "enemyLv": right.level, "enemyImage": right.face, "otherHeadFrameId": right.frame,
        **right.membership._asdict(), "myStatueInfoList": statues[0], "enemyStatueInfoList": statues[1],
        "myGodBeast": in_costume(beside[0]), "enemyGodBeast": in_costume(beside[1])}


def against_giant(game, own, boss, health, **more):
    """A fight against a boss whose health, what is left of it and all of it, is for many of them: its answer, and the
    damage."""
    left, whole = (-(-each // 2) for each in health)  # a fight begins with twice the health
    boss.team = [boss.team[0] | {"hp": left, "wholeHp": whole, "armor": 0, "isGiant": True}]
    fought = recorded(game, game.new_key(), Player(game, team=own), boss, **more)
    return fought, 2 * left - fought["enemyHeroList"][0]["hp"]


def won_by(game, id, person, monsters):
    """How somebody has beaten monsters, whose team was as strong as that took."""
    team = person.team
    for strength in range(1, 100):
        person.team = [hero | {"attack": hero["attack"] * strength, "hp": hero["hp"] * strength} for hero in team]
        fought = recorded(game, id, person, monsters)
        if fought["iswin"]:
            return fought


def replayed(game, report):
    """The fight of a report once more, as fields of GC_PVP_Battle."""
    left, right = (who(game, report[side], moment_of(report)) for side in ("left", "right"))
    left.team, right.team = report["teams"]["left"] or left.team, report["teams"]["right"] or right.team
    return recorded(game, report["id"], left, right, then=report)


def challenge(game, key, status, own=None, others=None, by=None, moment=None, **noted):
    """A fight against a rival, and its report, which is kept with what is noted. `status` is that of a won fight; the
    next number is that of a lost one. Both sides come with their line-ups unless heroes are given, and the player
    attacks unless it is somebody else. One that is settled late has its `moment`, and ends the same however late that is, and at
    whatever second of its hour."""
    own = (own or None) if by else (own or formation.team(game))
    if not own and not by:
        raise Refused()
    report = noted | helpers(game) | ({"fought": moment, "seed": moment // HOUR} if moment else {}) | {
        "id": moment or game.new_key(), "time": moment or now(), "status": status, "left": by or role(game)["roleKey"], "right": key,
        "teams": {"left": duellists(game, own or ()), "right": duellists(game, others or ())}}
    report["won"] = replayed(game, report)["iswin"]
    kept = game.state("reports").setdefault("kept", [])
    kept.append(report)
    for old in [each for each in kept if each["status"] == status][:-KEPT]:
        kept.remove(old)
    return report


def reports(game, status):
    """Of the fights with this status, the last one first."""
    return [each for each in reversed(game.state("reports").get("kept", [])) if each["status"] == status]


def watch(game, status, id, answer):
    """Answers a request for the one that it names by this text, and shows it once more."""
    report = next((each for each in reports(game, status) if str(each["id"]) == id), None)
    if not report:
        raise Refused(GONE)
    yield answer
    yield from outcome(game, report, watched=1)


def outcome(game, report, rewards=(), status=None, watched=0):
    """The answers that show a fight and its result."""
    yield from shown(replayed(game, report), status or report["status"], rewards, watched)


def shown(fought, status, rewards=(), watched=0):
    """The same for a fight without a report."""
    yield "GC_Grab_Result", {"status": status + (not fought["iswin"]), "result": watched,
                             "rewardsList": [{"rewardDataList": list(rewards)}] if rewards else []}
    yield "GC_PVP_Battle", fought


def made_up(game, id):
    """The report of a fight that nobody fought."""
    size = SIZES[id % len(SIZES)]
    own = formation.team(game)
    own = (own + line_ups.made_up(-id, size, own[0]["lv"] if own else who(game, -id).level))[:size]
    level = sum(hero["lv"] for hero in own) // size
    others = line_ups.made_up(id, size, min(level * 3 // 2, growth.TOP_LEVEL) if id % 3 == 2 else level)
    return helpers(game) | {"id": id, "left": role(game)["roleKey"], "right": id, "teams": {"left": own, "right": others}}


def reports_of(kind):
    """function(game, id) computes a fight anew, for a mode that names its reports itself."""
    return lambda function: register(REPORTS, kind, function)


def found(game, id, status=0):
    """The kept report, or one that is made up. Of several modes in which others attacked at the same moment it is that with this status."""
    kept = [report for report in game.state("reports").get("kept", []) if report["id"] == id]
    return next((report for report in kept if report["status"] == status), kept[0] if kept else None) or made_up(game, id)


@rule
def CG_PVP_Battle_Report(game, request):
    """The request's kind, if it has one, is the status that the result shall have."""
    if request.pvpType in REPORTS:
        return (yield from shown(REPORTS[request.pvpType](game, request.pvpBattleId), request.pvpType, watched=1))
    yield from outcome(game, found(game, request.pvpBattleId, request.pvpType), status=request.pvpType or REPORT, watched=1)


@rule
def CG_PVP_Battle_Report_Other(game, request):
    yield from CG_PVP_Battle_Report(game, request)
