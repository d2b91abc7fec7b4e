"""The saved hero teams, by battle type. The campaign's team is also the line-up, and gives the role its power."""
from kit import *
from rules.heroes import find, owned
from rules.role import role

EMPTY_SLOT = -10_000_000_000  # in place of a hero's key
CAMPAIGN = "2"
TEAM_IS_SET = -9032  # a row of the error table
KNOWN_FOR = 7  # days, in which rivals remember how strong somebody was
LOCKS, GUESTS = {}, {}  # by battle type
EXPEDITION = "13"  # the labyrinth's team, too; it has as many places as the campaign's
FOLLOWERS = ("3", "4", "5", "8", "9", "10", "11", "12", EXPEDITION)  # whose teams are the line-up until the player makes them another
APART = (("15", "16"), ("111", "112", "113"), ("114", "115", "116"))  # of these teams a hero belongs to one at most
FORTS = ("117", "118", "119", "120")  # whose teams stay where they have marched
CONFIRMED_WITH_TYPE = (101, 102, 120)  # the client reads these from the optional block


@at_login
def GC_Init_Battle_Array(game):
    for battle_type, team in game.state("formations").items():
        keys = candidates(game, battle_type)
        yield {"battleType": int(battle_type), "heroKeys": [key if key in keys else EMPTY_SLOT for key in team]}


def set_while(battle_type):
    """function(game) says whether fights are on for which this team stays as it is."""
    return lambda fights_are_on: LOCKS.setdefault(battle_type, fights_are_on)


def joined_by(battle_type):
    """function(game) returns the keys of those who may stand in this team beside the player's own heroes."""
    return lambda guests: GUESTS.setdefault(battle_type, guests)


def candidates(game, battle_type):
    guests = GUESTS.get(battle_type, lambda game: set())
    return {hero["key"] for hero in owned(game)} | guests(game)


def save(game, battle_type, keys):
    if str(battle_type) in LOCKS and LOCKS[str(battle_type)](game):
        raise Refused(TEAM_IS_SET)
    team, teams = [key for key in keys if key > 0], game.state("formations")
    before = set(teams.get(str(battle_type), []))  # those who were hired for a week may have left since
    if len(set(team)) < len(team) or not set(team) <= candidates(game, str(battle_type)) | before:
        raise Refused()
    teams[str(battle_type)] = list(keys)


def move_in(game, battle_type, keys):
    """Makes these heroes the team of this battle type. Whom a mode needs no more is free to retire."""
    if game.state("formations").get(str(battle_type), []) != keys:
        game.state("formations")[str(battle_type)] = keys
        game.push("GC_Init_Battle_Array", {"battleType": int(battle_type), "heroKeys": keys})


@rule
def CG_Change_Battle_Array(game, request):
    save(game, request.battleType, request.heroKeys)
    told = request.battleType in CONFIRMED_WITH_TYPE
    yield "GC_Change_Battle_Array", {"optionalData": bytes([request.battleType])} if told else {}


def line_up(game, battle_type=CAMPAIGN):
    """Hero keys by position, from 1."""
    keys = {hero["key"] for hero in owned(game)}
    return {at: key for at, key in enumerate(game.state("formations").get(str(battle_type), []), 1) if key in keys}


def duellists(game):
    """The line-up that meets others: as many of its places count as the player's level has opened."""
    places = table("PlayerExpTemplateVO")[role(game)["lv"]].pvpPlayer
    return {at: key for at, key in line_up(game).items() if at <= places}


def team(game, battle_type=None):
    """The heroes who fight in a mode. One without a team of its own is fought with the line-up."""
    keys = [key for _, key in sorted((battle_type and line_up(game, battle_type) or duellists(game)).items())]
    heroes = {hero["key"]: hero for hero in owned(game)}
    if not heroes.keys() >= set(keys):
        raise Refused()
    return [heroes[key] for key in keys]


def sent(game, keys):
    """The heroes of a team that a request names."""
    chosen = [key for key in keys if key > 0]
    if len(set(chosen)) < len(chosen) or len(chosen) > constants().squad_max_num:
        raise Refused()
    return [find(game, key) for key in chosen]


def set_line_up(game, keys):
    if len(set(keys.values())) < len(keys) or not all(1 <= at <= constants().squad_max_num for at in keys):
        raise Refused()
    team = [find(game, keys[at])["key"] if at in keys else EMPTY_SLOT for at in range(1, max(keys, default=0) + 1)]
    follow_line_up(game, team)
    game.state("formations")[CAMPAIGN] = team
    game.push("GC_Init_Battle_Array", {"battleType": int(CAMPAIGN), "heroKeys": team})


def follow_line_up(game, new):
    """Each fight stores its team, so those which are still the line-up change with it."""
    teams = game.state("formations")
    old = teams.get(CAMPAIGN, [])
    first = lambda team, places: (team + [EMPTY_SLOT] * places)[:places]
    for battle_type in FOLLOWERS:
        own = teams.get(battle_type, [])
        if own and own == first(old, len(own)):
            is_whole = battle_type == EXPEDITION and all(key <= 0 for key in old[len(own):])
            move_in(game, battle_type, first(new, max(len(own), len(new)) if is_whole else len(own)))


@after("*")
def stand_in(game, name):
    """Wherever a hero is gone, be it that he was used up or that a guest has left, the strongest who is free takes his place. Those
    whom nobody has trained only wait to be used up."""
    if name in ("CG_Key", "CG_Loading_Role"):  # the login tells all teams itself
        return
    teams, own = game.state("formations"), {hero["key"] for hero in owned(game)}
    for battle_type in sorted(teams, key=CAMPAIGN.__ne__):  # which others follow
        gone = {key for key in teams[battle_type] if key > 0 and key not in own}
        if gone:
            gone -= candidates(game, battle_type)  # who may be lent
        if not gone or battle_type in FORTS:
            continue
        sisters = next((each for each in APART if battle_type in each), (battle_type,))
        busy = {key for each in sisters for key in teams.get(each, [])}
        trained = [hero for hero in owned(game) if hero["lv"] > 1 and hero["key"] not in busy]
        free = iter(sorted(trained, key=lambda hero: -hero["fightPower"]))
        team = [next(free, {"key": EMPTY_SLOT})["key"] if key in gone else key for key in teams[battle_type]]
        if battle_type == CAMPAIGN:
            follow_line_up(game, team)
        move_in(game, battle_type, team)


@at_login
def GC_Arena_Embattle_Hero(game):
    yield {"arenaEmbattleList": [{"index": at, "heroKey": key, "heroId": find(game, key)["heroId"]}
                                 for at, key in line_up(game).items()]}


@at_login
def GC_Role_PvpHero(game):
    yield {"roleHeroList": [{"heroKey": key} for key in duellists(game).values()]}


@rule
def CG_Show_Arena_Embattle(game, request):
    yield "GC_Arena_Embattle_Hero", next(GC_Arena_Embattle_Hero(game))


@rule
def CG_Arena_Embattle_Hero(game, request):
    set_line_up(game, {slot["index"]: slot["heroKey"] for slot in request.arenaEmbattleList if slot["heroKey"] > 0})
    yield from CG_Show_Arena_Embattle(game, request)


@rule
def CG_Change_Hero(game, request):
    others = {at: key for at, key in line_up(game).items() if key != request.key}
    set_line_up(game, others | {request.index: request.key})


@rule
def CG_Exchange_Hero_Index(game, request):
    keys, first, second = line_up(game), request.index1, request.index2
    if first not in keys or second not in keys:
        raise Refused()
    set_line_up(game, keys | {first: keys[second], second: keys[first]})


def power(game):
    """Of the line-up that meets others, as every duel and ranking shows it."""
    return sum(hero["fightPower"] for hero in team(game))


def strongest(game):
    """What the best line-up would be worth that the player could choose."""
    places = table("PlayerExpTemplateVO")[role(game)["lv"]].pvpPlayer
    return sum(sorted((hero["fightPower"] for hero in owned(game)), reverse=True)[:places])


def strength(game):
    """By which rivals are found: the most that the player's best heroes were worth in the last days, whomever he shows now and
    whatever they have taken off."""
    return max(strongest(game), *game.state("strength").values(), 0)


def note_strength(game):
    days, today = game.state("strength"), str(this_day())
    best = max(strongest(game), days.get(today, 0))
    if best != days.get(today):
        for day in [day for day in days if int(day) <= this_day() - KNOWN_FOR]:
            del days[day]
        days[today] = best


@after("*")
def follow_team(game, name):
    """Sends the line-up and the role's power again when a rule has changed them. The login sends both anyway."""
    logs_in = name == "CG_Loading_Role"
    if "GC_Arena_Embattle_Hero" not in game.player.login or game.login.line_up is None and not logs_in:
        return
    with game.nothing_new():
        note_strength(game)
        before, game.login.line_up = game.login.line_up, next(GC_Arena_Embattle_Hero(game))
        old_power, new_power = role(game).get("fightpower"), power(game)
    role(game)["fightpower"] = new_power
    if before != game.login.line_up and not logs_in:
        game.push("GC_Arena_Embattle_Hero", game.login.line_up)
        game.push("GC_Role_PvpHero", next(GC_Role_PvpHero(game)))
    if old_power != new_power and not logs_in:
        game.push("GC_Update_FightPower", {"fightPower": new_power})
