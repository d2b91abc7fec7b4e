"""Matches of a championship: two players meet three times, and everybody can watch it again."""
import random

from kit import *
from rules.people import replays
from rules.people.outfits import duellists
from rules.people.person import who
from rules.role import role

FIGHTS = 3
KEPT = 1000  # fights that can be watched again
REPORTS = (1, 60, 66, 68, 70, 72)  # the statuses under which the client asks for them


def begin(game, left, right, own=(), favourites=None, beaten=0, id=None, then=None):
    """Notes a fight to be watched, and returns its id. `own` is the player's team, in case he is one of the two. `favourites`
    tells by how many ten-thousandths some players fight better, by their keys, or which of their values are raised. So many of the
    second one's heroes, the first ones, were `beaten` before. With the `id` and the helpers() of a trial it is that one."""
    id, fights, then = id or game.new_key(), game.state("matches").setdefault("fights", {}), dict(then or replays.helpers(game))
    takes_part = role(game)["roleKey"] in (left, right)
    if not takes_part:  # his statues and his pet help nobody else
        then |= {"statues": [], "pet": {}}
    fights[str(id)] = {"players": [left, right], "own": duellists(game, own) if takes_part else [],
                       "better": [(favourites or {}).get(key, 0) for key in (left, right)], "beaten": beaten, **then}
    for old in list(fights)[:-KEPT]:
        del fights[old]
    return id


def meet(game, left, right, *more, **others):
    """Such a fight: its id, and the key of who has won it."""
    id = begin(game, left, right, *more, **others)
    return [id, left if watched(game, id)["iswin"] else right]


def won_by(game, winner, left, right, favourites, moment):
    """The id of a fight between two others that has ended so. Whoever has won it had a better day, if it takes that."""
    id, then = game.new_key(), replays.helpers(game) | {"fought": moment}
    for more in range(0, 100 * WHOLE, WHOLE // 10):
        begin(game, left, right, favourites=favourites | {winner: favourites.get(winner, 0) + more}, id=id, then=then)
        if watched(game, id)["iswin"] == (winner == left):
            break
    return id


def trial(game, match, count):
    """So many fights between the two players of a match, neither of whom is the player: of each its id, and who wins it. The
    match's own are drawn from them, so they tell its true chances."""
    left, right = match["players"]
    if match.get("trial", [0])[0] != match["players"]:
        players = [who(game, key) for key in (left, right)]
        ids, then = [game.new_key() for _ in range(count)], replays.helpers(game)
        fights = [[id, left if replays.recorded(game, id, *players, then=then)["iswin"] else right] for id in ids]
        match["trial"] = [[left, right], fights, then]
    return match["trial"][1]


def is_kept(game, id):
    return str(id) in game.state("matches").get("fights", {})


def watched(game, id):
    """As fields of GC_PVP_Battle."""
    fight = game.state("matches").get("fights", {}).get(str(id))
    if not fight:
        return replays.replayed(game, replays.found(game, id))
    left, right = (who(game, key, replays.moment_of(fight)) for key in fight["players"])
    for person in left, right:
        if person.key == role(game)["roleKey"]:
            person.team = fight["own"]
    right.team = right.team[fight.get("beaten", 0):]
    bonuses = [more if isinstance(more, dict) else {"hp": more, "attack": more} if more else {} for more in fight.get("better", (0, 0))]
    return replays.recorded(game, id, left, right, then=fight, bonuses=bonuses)


for status in REPORTS:
    replays.reports_of(status)(watched)


def match(group, round, players):
    """A new one, without any fight yet. `group` is its number in the whole bracket."""
    return {"group": group, "round": round, "players": list(players), "fights": []}


def go_on(game, match, own=(), favourites=None):
    """Its next fight: one of its trial, if it has had any."""
    players, tried, *then = match.get("trial", (0, 0))
    fought = [id for id, _ in match["fights"]]
    # Of some kept matches it has only the number of wins, or doesn't say when it was.
    left = [id for id, _ in tried if id not in fought] if players == match["players"] and isinstance(tried, list) else []
    trial = {"id": random.choice(left), "then": then[0] if then else replays.helpers(game) | {"fought": 0}} if left else {}
    match["fights"].append(meet(game, *match["players"], own, favourites, **trial))


def wins(match):
    return [sum(winner == key for _, winner in match["fights"]) for key in match["players"]]


def winner(match):
    """0 until all of its fights are over."""
    first, second = wins(match)
    return 0 if len(match["fights"]) < FIGHTS else match["players"][second > first]


def loser(match):
    return next(key for key in match["players"] if key != winner(match))


def backers(match):
    """How many have bet on each of the two."""
    chance = random.Random(str(match["players"]))
    return [chance.randrange(20, 240) for _ in match["players"]]


def shown(match, players, bets=(0, 0)):
    """As an AllstarBattleInfo, with the AllStarRoleInfo of each of its players."""
    return {"round": match["round"], "group": match["group"], "winuid": winner(match),
            "battleinfoid": match["fights"][-1][0] if match["fights"] else 0,
            "battleinfoStr": "".join(f"{id}#{key}=" for id, key in match["fights"]),
            "betList": [crowd + own for crowd, own in zip(backers(match), bets)],
            "allStarRoleList": players}
