"""Other players: the neighbours, and strangers who are made up from their keys."""
import functools
import itertools
import random

from fights import VALUES, shown_skin
from kit import *
import login_centre
from login_centre import SERVERS
from rules import equipment_refining, formation, heroes_bonds, heroes_helpers, heroes_wardrobe, pantheon_parts, pets
from rules.heroes import computed, owned, within_limit
from rules.role import name_colour, role
from rules.shared import outfits

FIRST_NAMES = ["Amber", "Basil", "Clover", "Dusty", "Elder", "Fern", "Ginger", "Hazel", "Ivy", "Jasper", "Linden", "Misty"]
LAST_NAMES = ["Ash", "Brook", "Candle", "Drum", "Ember", "Fiddle", "Gale", "Hearth", "Inkwell", "Kettle", "Moth", "Thimble"]
RARER_NAMES = [  # in place of those, once all pairs have been given
    ["Alder", "Bramley", "Copper", "Dove", "Farthing", "Grove", "Hollow", "Larkin", "Marsh", "Nettle", "Quill", "Rook"],
    ["Sparrow", "Tansy", "Umber", "Vane", "Wicket", "Yarrow", "Barley", "Cobble", "Dapple", "Flint", "Harbour", "Pepper"],
    ["Acorn", "Bellows", "Cinder", "Dawn", "Feather", "Gable", "Heather", "Juniper", "Lark", "Meadow", "Orchard", "Plume"],
    ["Reed", "Saffron", "Thatch", "Willow", "Anvil", "Bracken", "Chimney", "Drift", "Foxglove", "Hemlock", "Ladle", "Mallow"]]
FLAGS = {  # of the other clubs, by their names
    "Night Watch": "NW", "Paper Cranes": "PC", "Ember Court": "EC", "The Wick Trimmers": "WT", "Moth and Flame": "MF", "Tin Soldiers": "TS",
    "The Long Table": "LT", "Candle Street": "CS", "Quiet Thunder": "QT", "The Seventh Stair": "ST", "Salt and Sugar": "SS",
    "Lost Umbrellas": "LU", "The Night Bakers": "NB"}
CLUBS = list(FLAGS)
NO_CLUB = -1
FIRST_STRANGER, STEP = 30_010_001, 10_000  # the first key, and from one to the next, as the neighbours are numbered
TEAM_SIZE, STARS = 5, 4  # of a team that is made up for a fight
LINE_UP = 6  # heroes at most
PORTRAITS = 32  # that players choose from
FIRST_FACE = 5  # where their choice begins, so that the strongest eight differ
TOP_LEVEL = 120
MORE_LEVELS, KEEN = 8, (0.6, 1.4)  # that others ever gain, and how much more or less of them each
HALF_WAY = 60 * DAY  # that everybody takes to half of what he will ever get further
PLAIN_FRAME, FRAMES = 1, 5  # around portraits: the one that all have, and how many there are
FRAMED = 600  # a level of so much would be sure of one of the others
FACES_APART = 5  # players of a list who look different
TAKEN_FACES = 1001, 1009  # by the sample players who meet most of the others, and by all who are new
STATUES_FROM, STATUE_EVERY, STATUE_GROWS_IN = 45, 16, 12  # a player's level, and further ones for each statue and for each of its levels
MANY = 120  # strangers that a mode chooses from
GROWN, GROWN_LEVELS = 432, (90, 121)  # from this number on, where the fourth set of names begins, strangers have these levels
MATCHES = 8  # opponents who take turns
BEATABLE = 70  # percent of the player's power, against which he wins most fights
EQUIPMENT, ORNAMENT, ARTIFACT = 1, 2, 3  # types of a HeroEquipInfo
ROBOTS = {}  # whom a mode invents: functions(game) for who he is and for his team, by his key
MEMBERSHIP = "showBuleVipState", "showBuleVipLevel", "showYellowVipState", "showYellowVipLevel"  # of the game hall
# Every so many players are members; their states, one of them for a year; levels.
MEMBER_EVERY, KINDS, TOP_MEMBER = 3, (16, 32, 64, 128 + 32), 9
# What messages call the same thing of a player or of one of the heroes, in lower case.
CALLED = {"key": "key rolekey roleid uid userid humanid uniquehumanid herokey", "name": "name rolename nickname",
          "image": "image headicon headpic headid", "frame": "headframeid", "lv": "lv level rolelv rolelevel",
          "vip": "vip viplv viplevel viplvl rolevip roleviplv", "clubName": "clubname", "serverId": "serverid",
          "serverName": "servername", "clubFlag": "clubflag", "nameColor": "namecolor",
          "fightPower": "fightpower battlevalue battle fight power",
          "heroes": "herolist heroinfolist arenaherolist herobeanlist otherherolist", "rank": "rank ranking rankindex",
          "heroId": "heroid heromodelid", "traitLv": "traitlv", "place": "pvpbattle", "skinId": "skinid skincode",
          "artifact": "artifactcode", "artifactGrade": "artifactquality",
          **{name: name.lower() for name in MEMBERSHIP}}
MEANS = {name: meaning for meaning, names in CALLED.items() for name in names.split()}


def neighbours(game):
    return {each["roleId"]: each for each in game.state("neighbours")["list"]}


def strangers(count, first=0):
    return [FIRST_STRANGER + STEP * number for number in range(first, first + count)]


@functools.cache
def of_all_servers():
    """With the strongest, who are a match for a champion."""
    return tuple(strangers(MANY * len(SERVERS)) + strangers(2 * MANY, GROWN))


def of_own_server(game):
    """The same, of the one to which the player has signed in."""
    return [key for key in of_all_servers() if is_at_home(game, key)]


def is_stranger(key):
    return key >= FIRST_STRANGER and (key - FIRST_STRANGER) % STEP == 0


def stranger_name(key):
    """Another one for each of the strangers, and for ids in a row. Every first name is heard on each server."""
    pairs = len(FIRST_NAMES) * len(LAST_NAMES)
    row, first = divmod((key + key // STEP) % pairs, len(FIRST_NAMES))
    given = max(key - FIRST_STRANGER, 0) // STEP // pairs  # how often all pairs have been
    sets = [LAST_NAMES, *RARER_NAMES]
    names = sets[given % len(sets)]
    return f"{FIRST_NAMES[(row + first) % len(FIRST_NAMES)]} {names[(row + first * 2) % len(names)]}"


def own_server(game):
    """The one to which the player has signed in."""
    return login_centre.server_of(game.player.uid)


def server_of(game, key):
    """The neighbours, who talk in the chat, are of the player's server."""
    return (key // STEP - 1) % len(SERVERS) + 1 if is_stranger(key) else own_server(game)


def is_at_home(game, key):
    return server_of(game, key) == own_server(game)


def from_afar(game, keys):
    """How many of them are of another server than the player."""
    return sum(not is_at_home(game, key) for key in keys)


def bound(game):
    """Players whose clubs fight in the alliance war, which nobody leaves."""
    return game.state("cross_alliance").get("rivals", [])


def number_of(key):
    """The place in CLUBS of the club to which somebody belongs, as long as the player has no part in it."""
    return (key // STEP - 2001) % len(CLUBS)


def club_number(game, key):
    """The same now; None for a member of the player's club, and NO_CLUB for whoever asks to join it. Its members have
    left the others, and whoever has left it is in the next one."""
    number, members = number_of(key), game.state("club").get("members", [])
    if any(each["uid"] == key for each in members):
        return None
    if key in game.state("club").get("applicants", []) and key not in bound(game):
        return NO_CLUB
    return (number + 1) % len(CLUBS) if members and number == role(game)["clubId"] // STEP - 1 else number


def club_name(game, key):
    number = club_number(game, key)
    if number is None:
        return game.fields("GC_Load_Club_Info", "clubInfo")["clubName"]
    return "" if number == NO_CLUB else CLUBS[number]


def short_name(game, club, field="clubAbbreviation"):
    """The player's club has chosen its own, and a flag, which stands before the names of its members."""
    own = game.fields("GC_Load_Club_Info", "clubInfo")
    return own[field] if role(game)["clubId"] and club == own["clubName"] else FLAGS.get(club, "")


@functools.cache
def made_up_level(key):
    chance = random.Random(key)
    for draws in FIRST_NAMES, LAST_NAMES, range(PORTRAITS):
        chance.choice(draws)  # unused, but everybody keeps the level that he has had in stored worlds
    return chance.randrange(*GROWN_LEVELS if key >= FIRST_STRANGER + STEP * GROWN else (8, 90))


@functools.cache
def made_up_portraits():
    """Of those whom a mode chooses from. Who may be seen together, as they are of about one level or follow each other, have
    different ones, and nobody has a face that is taken."""
    worn = {}  # by portrait: the numbers and levels of those who have it
    chosen = {}

    def choose(number, key, but=()):
        level = made_up_level(key)
        leaders = [face for face in leaders_at(level) if face not in but]
        chosen[key] = max(leaders[FIRST_FACE:] + leaders[:FIRST_FACE], key=lambda face: min(
            (min(abs(number - other), abs(level - of_other)) for other, of_other in worn.get(face, ())), default=MANY))
        worn.setdefault(chosen[key], []).append((number, level))

    for number, key in enumerate(strangers(MANY)):
        choose(number, key)
    for number, key in enumerate(strangers(MANY)):  # only now, so that all others keep theirs in stored worlds
        if chosen[key] in TAKEN_FACES:
            choose(number, key, but=TAKEN_FACES)
    return chosen


@functools.cache
def made_up_portrait(key):
    leaders = leaders_at(made_up_level(key))
    first = key // STEP % len(leaders)
    return made_up_portraits().get(key) or next(face for face in leaders[first:] + leaders[:first] if face not in TAKEN_FACES)


def faces_apart(keys, worn=()):
    """The same strangers, but whoever looks like one before him, or has one of the faces that are worn, comes after all others."""
    first = {made_up_portrait(key): key for key in reversed(keys)}
    return sorted(keys, key=lambda key: first[made_up_portrait(key)] != key or made_up_portrait(key) in worn)


def doubles_apart(game, keys):
    """The same players in nearly the same order: whoever looks like one of the few before him lets others go first."""
    faces, waiting, order = {key: rival(game, key)["image"] for key in keys}, list(keys), []
    while waiting:
        seen = [faces[key] for key in order[-FACES_APART:]]
        order.append(next((key for key in waiting[:2 * FACES_APART] if faces[key] not in seen), waiting[0]))
        waiting.remove(order[-1])
    return order


def since(game):
    """When the player has first met the others. From then on they get further."""
    return game.state("people").setdefault("since", now())


@functools.cache
def ambition(key):
    """How many levels somebody will gain, and how far he was on the way to the next one when the player met him."""
    chance = random.Random(f"levels {key}")
    return MORE_LEVELS * chance.uniform(*KEEN), chance.random()


def first_level(game, key):
    """Of another player when this one met him. Whatever goes by levels once and for all goes by these."""
    if key in ROBOTS:
        return ROBOTS[key][0](game)["lv"]
    known = {} if is_stranger(key) else neighbours(game)
    return known[key]["level"] if key in known else made_up_level(key)


def level(game, key, moment=None):
    """Of another player, without looking for his face: now, at a moment, or at that of what is settled late."""
    first = first_level(game, key)
    if key in ROBOTS:
        return first
    (more, begun), passed = ambition(key), max((game.moment or now() if moment is None else moment) - since(game), 0)
    return max(min(first + int(begun + more * passed / (passed + HALF_WAY)), TOP_LEVEL), first)


def rival(game, key, moment=None):
    """Who has this key, which may be the player's own. Others are shown as they are now, or were at a moment."""
    if key in ROBOTS:
        return ROBOTS[key][0](game) | {"key": key}
    own, known = role(game), neighbours(game).get(key)
    if key == own["roleKey"]:
        club = club_name(game, key) if own["clubId"] else ""
        return {"key": key, "name": own["name"], "nameColor": own["nameColor"], "image": own["image"], "frame": own["headframeId"],
                "lv": own["lv"], "vip": 0 if own["vipSwitch"] else own["vipLv"], **{name: own[name] for name in MEMBERSHIP},
                "clubName": club, "clubFlag": short_name(game, club, "clubFlag"), "serverId": own_server(game),
                "serverName": SERVERS[own_server(game)][0]}
    who = known or {"name": stranger_name(key), "headIcon": made_up_portrait(key)}
    return known_as(game, key, who | {"level": level(game, key, moment)})


def known_as(game, key, who):
    """Somebody with a neighbour's name, portrait and level. The rest follows from his key."""
    server, club, vip = server_of(game, key), club_name(game, key), who.get("vip", who["level"] // 15)
    return {"key": key, "name": who["name"], "nameColor": name_colour(vip), "image": who["headIcon"], "frame": frame(key, who["level"]),
            "lv": who["level"], "vip": vip, "clubName": club, "clubFlag": short_name(game, club, "clubFlag"), "serverId": server,
            "serverName": SERVERS[server][0], **dict(zip(MEMBERSHIP, membership(game, key)))}


def frame(key, level):
    """Around somebody's portrait. Few have won another one than everybody has, most of them of high levels."""
    chance = random.Random(f"frame {key}")
    return chance.randint(PLAIN_FRAME + 1, FRAMES) if chance.random() * FRAMED < level else PLAIN_FRAME


def membership(game, key):
    """Of somebody else. Only members play in the game hall, where they meet each other."""
    number, own = key // STEP, role(game)
    if not own["showBuleVipLevel"] and not own["showYellowVipLevel"] or number % MEMBER_EVERY != 1:
        return 0, 0, 0, 0
    return KINDS[number // MEMBER_EVERY % len(KINDS)], 1 + number % TOP_MEMBER, 0, 0


def member_id(game, key):
    """The key by which clubs, forts and airships know a player."""
    return game.login.centre.member_id(game.login.uid, game.player) if key == role(game)["roleKey"] else key


def role_key(game, key):
    """Whom a key means that may be of member_id()."""
    own = role(game)["roleKey"]
    return own if key == member_id(game, own) else key


def line_up(game, key, moment=None):
    """The same heroes at every look: more and better ones the higher the player's level is, now or at a moment. He wears the
    portrait of the first."""
    if key in ROBOTS:
        return helped(ROBOTS[key][0](game), ROBOTS[key][1](game), {})
    if key == role(game)["roleKey"]:
        return formation.team(game) or owned(game)[:LINE_UP]
    return [dict(hero) for hero in team_of(game, key, moment)]


def team_of(game, key, moment=None):
    """The heroes of another player, whom nobody may change."""
    portrait = made_up_portrait(key) if is_stranger(key) else rival(game, key)["image"]
    return made_up_heroes(key, level(game, key, moment), portrait, first_level(game, key))


def power_of(game, key):
    """Of his line-up."""
    return power(team_of(game, key) if is_stranger(key) and key not in ROBOTS else line_up(game, key))


@functools.cache
def heroes_at(level):
    """The best form of each hero that a player of this level has, from three stars (30000) on, by the portrait."""
    forms = {}
    for row in table("HeroTemplateVO").rows:
        if row.baseheroID and row.heroID in table("HeroSkillTemplateVO") and 30000 <= row.star <= 40000 + level * 600:
            forms[row.heroCardIcon] = row.heroID
    return {portrait: computed(within_limit(id, max(level * 3 // 2, 1))) for portrait, id in forms.items()}


def team_size(level):
    return min(LINE_UP, 2 + level // 6)


def is_weaker(hero, leader):
    """Also once both wear something."""
    return hero["fightPower"] * 8 < leader["fightPower"] * 7


@functools.cache
def leaders_at(level):
    """The portraits of those who find enough weaker heroes for a team."""
    heroes = heroes_at(level)
    followers = {portrait: sum(is_weaker(hero, leader) for hero in heroes.values()) for portrait, leader in heroes.items()}
    return [portrait for portrait, count in followers.items() if count >= team_size(level) - 1]


@functools.cache
def made_up_heroes(key, level, portrait, first_level):
    """With the power that they have beside their statues and their pet, and with the bonds among them."""
    team = unaided_heroes(key, level, portrait, first_level)
    bonds = [{"finishFateIds": heroes_bonds.listed(outfits.of(hero), hero, team)} for hero in team]
    return [hero | bond for hero, bond in zip(helped({"lv": level}, team, pets.beside(team)), bonds)]


@functools.cache
def unaided_heroes(key, level, portrait, first_level):
    """The strongest comes first, and is the one on the portrait. Whoever gains levels keeps those whom he had on his first one, who
    grow with him; but none of them outgrows the first."""
    heroes = heroes_at(level)
    order = list(heroes_at(first_level))
    first = order.index(portrait) if portrait in order else key // STEP % len(order)
    leader, others, team = heroes[order[first]], [heroes[each] for each in order if each != order[first]], {}
    random.Random(key).shuffle(others)  # who leads with the same hero has other followers
    others.sort(key=lambda hero: not is_weaker(hero, leader))

    def train(hero, most, least):
        """Adds him at the highest of these levels on which he is weaker than the first."""
        for trained in range(most, least - 1, -1):
            made = {"key": key * 10 + len(team)} | within_limit(hero["heroId"], max(trained, 1))
            equipped = outfits.equipped(made, given_by_parts(level, pantheon_parts.class_of(made)))
            if not team or equipped["fightPower"] < next(iter(team.values()))["fightPower"]:
                team[hero["heroId"]] = equipped | {"skinId": outfits.costume(made)}
                return

    if level > first_level:
        for known in unaided_heroes(key, first_level, portrait, first_level):
            hero = heroes[table("HeroTemplateVO")[known["heroId"]].heroCardIcon]
            train(hero, known["lv"] * level // first_level if team else level * 3 // 2, known["lv"] // 2)
    for share, hero in itertools.product((1, 2), [leader, *others]):  # some find enough followers only where these have trained less
        if hero["heroId"] not in team and len(team) < team_size(level):
            most = level * 3 // 2 // share - len(team)
            train(hero, most, most)
    return list(team.values())


def pet(game, key, team=None):
    """As a RolePet, which is empty for a player without one."""
    if key in ROBOTS:
        return {}
    return pets.brought(game) if key == role(game)["roleKey"] else pets.beside(team or line_up(game, key))


def statues(who):
    """Those that somebody has woken, and their levels."""
    grown = who.get("lv", 0) - STATUES_FROM
    return [{"statueId": row.id, "statueLv": min(1 + grown // STATUE_GROWS_IN, row.lvLimit)}
            for at, row in enumerate(table("statueTemplateVO").rows) if grown >= at * STATUE_EVERY]


def parts(statue):
    """What one of these statues is made of. It is never above the level of its parts."""
    row = table("statueTemplateVO")[statue["statueId"]]
    return [{"partSite": site, "partCode": id, "partLv": statue["statueLv"], "partStar": 1}
            for id, site in zip(row.statuePartsId, row.statuePartsPlace)]


@functools.cache
def given_by_parts(level, hero_class):
    """What those of all his statues add to a player's heroes."""
    return pantheon_parts.bonus([part for statue in statues({"lv": level}) for part in parts(statue)], hero_class)


def helped(who, team, pet):
    """The team of somebody else, with the power that his statues and this RolePet add."""
    return [hero | {"fightPower": heroes_helpers.helped(hero["fightPower"], statues(who), pet.get("battleValue", 0))} for hero in team]


def power_alone(game, key):
    """Of another player's line-up without his statues and his pet."""
    who = rival(game, key)
    return power(unaided_heroes(key, who["lv"], who["image"], first_level(game, key)))


def best_hero(game, key):
    """Nobody's for a player without heroes."""
    return max(line_up(game, key), key=lambda hero: hero["fightPower"], default={"heroId": 0, "lv": 0, "fightPower": 0})


def might(level):
    """What the power of a line-up is about at this level, where nobody can wait for the line-ups of many."""
    return 15 * level ** 2 + 250 * level


def team(game, key, size=TEAM_SIZE, level=None):
    """Opponents of a chosen strength."""
    return teams(game, key, [size], level)[0]


def teams(game, key, sizes, level=None):
    """Several of the same player, in which no hero comes twice."""
    forms = [row.heroID for row in table("HeroTemplateVO").rows if row.heroID % 10 == STARS]
    chosen = iter(random.Random(key).sample(forms, sum(sizes)))
    level = level or rival(game, key)["lv"]
    return [[computed({"key": at} | within_limit(next(chosen), level)) for at in range(1, size + 1)] for size in sizes]


def told(game, record, prefix=""):
    """What a record of the messages tells of a player or a hero, by the names of its fields."""
    fields = game.lists.layout(game.lists.answers.get(record, record))
    meanings = {field: MEANS.get(field.name.lower().removeprefix(prefix)) for field in fields
                if field.name.lower().startswith(prefix)}
    return {field: meaning for field, meaning in meanings.items() if field.is_record == (meaning == "heroes")}


def named(game, record, values, prefix=""):
    """What is known of a player or a hero, under the names that this record has for it."""
    fields = told(game, record, prefix)
    if "skinId" in values:
        values = values | {"skinId": shown_skin(values)}
    if "artifact" in fields.values() and "heroId" in values:
        held = outfits.held(game, values)
        values = values | {"artifact": held.get("artifactId", 0),
                           "artifactGrade": held.get("artifactGrade", -1) + 1}  # counted from one higher
    return {field.name: [named(game, field.type, hero) for hero in values[meaning]] if field.is_record else values[meaning]
            for field, meaning in fields.items() if meaning in values}


def with_team(who, heroes):
    """A rival together with his heroes and their power."""
    return who | {"fightPower": power(heroes), "heroes": [
        hero | {"place": at, "traitLv": table("HeroTemplateVO")[hero["heroId"]].star} for at, hero in enumerate(heroes, 1)]}


def shown(game, key, record, prefix="", team=None, **more):
    """A player as a record of the messages shows one, with the fields of `more`. A record about two players names one
    of them with a prefix, as in `enemyName`. A mode with a team of its own passes that."""
    prefix, who = prefix.lower(), rival(game, key)
    if {"heroes", "fightPower"} & set(told(game, record, prefix).values()):
        who = with_team(who, team or line_up(game, key))
    return named(game, record, who, prefix) | more


def matched(game, count, batch=0, at_home=None):
    """Keys of such opponents; each batch has others, until they begin anew."""
    close = sorted(near(game, max(MATCHES, count), at_home))
    return [close[(batch * count + place) % len(close)] for place in range(count)]


def power(team):
    return sum(hero["fightPower"] for hero in team)


def weakened(team, lowered):
    """By so many ten-thousandths of all that strengthens them. Their power adds up to that which is shown of them."""
    left, lost = WHOLE - lowered, {*VALUES, "fightPower"} - {"critDamage"}  # most of which everybody has
    weak = [hero | {name: hero[name] * left // WHOLE for name in lost & hero.keys()} for hero in team]
    for last in weak[-1:]:
        last["fightPower"] += power(team) * left // WHOLE - power(weak)
    return weak


def near(game, count, at_home=None, clubs=None):
    """Keys of opponents whose line-ups come close to the player's, and most can be beaten; the strongest first."""
    return of_strength(game, within_reach(game, at_home, clubs), count)


def within_reach(game, at_home=None, clubs=None):
    """Keys of those among whom opponents are found. They are of all servers, or all of the player's own, or none of them; and
    of all clubs or of these. A champion, for whom hardly anybody is a match, meets the strongest of all."""
    fitting = [key for key in of_all_servers() if at_home in (None, is_at_home(game, key)) and (not clubs or club_name(game, key) in clubs)]
    usual = fitting[:MANY]
    has_outgrown = not clubs and len(who_match(game, usual)) < MATCHES
    return fitting if has_outgrown else usual


def of_strength(game, keys, count, percent=BEATABLE, least=0, own=None):
    """Those of these players whose power comes closest to so many percent of the player's, the strongest first. Who has less
    than the least is there only if there aren't enough others. The player's may be what he had before."""
    own, strength = (formation.strength(game) if own is None else own) / 100, {key: power_of(game, key) for key in keys}
    chosen = sorted(strength, key=lambda key: (strength[key] < own * least, abs(strength[key] - own * percent)))[:count]
    return sorted(chosen, key=lambda key: -strength[key])


def not_of_his_club(game, keys):
    """Those of these players who would come for something that is the player's."""
    return [key for key in keys if club_number(game, key) is not None]


def who_match(game, keys, least=BEATABLE):
    """Those of these players who have at least so many percent of the player's power."""
    own = formation.strength(game) * least
    return [key for key in keys if power_of(game, key) * 100 >= own]


def applause(key, place, occasion, most):
    """How many others applaud one of the best: a number for each day or tournament, and a smaller one for each lower place."""
    return random.Random(f"{occasion} {key}").randrange(most * 3 // 4, most) // place


def in_order(game, scores):
    """The keys of all who have these scores, the best first, the player before his equals."""
    own = role(game)["roleKey"]
    return sorted(scores, key=lambda key: (-scores[key], key != own))


def ranking(game, record, scores, field="score"):
    """Entries of a ranking. `scores` are by key; whoever has none isn't listed."""
    order = [key for key in in_order(game, scores) if scores[key]]
    return [shown(game, key, record, **{field: scores[key]}) | named(game, record, {"rank": place})
            for place, key in enumerate(order, 1)]


def is_own(game, hero):
    return any(each["key"] == hero["key"] for each in owned(game))


def wardrobe(game, hero):
    """Of which the rules for gear say what this hero wears."""
    return game if is_own(game, hero) else outfits.of(hero)


def worn(game, hero):
    """As records of HeroEquipInfo."""
    game = wardrobe(game, hero)
    bag, ornaments, artifacts = (kind(game).worn(hero) for kind in (
        heroes_wardrobe.BagEquipment, heroes_wardrobe.Ornaments, heroes_wardrobe.Artifacts))
    pieces = [(EQUIPMENT, piece["equipId"], piece.get("lv", 0), equipment_refining.kept(game, piece["key"])["grade"]) for piece in bag]
    pieces += [(ORNAMENT, piece["itemId"], piece["lv"], piece["refinelv"]) for piece in ornaments]
    pieces += [(ARTIFACT, piece["artifactId"], 0, piece["artifactGrade"]) for piece in artifacts]
    return [dict(zip(("type", "templateId", "lv", "traitLv"), piece)) for piece in pieces]


@rule
def CG_Show_RoleHero(game, request):
    key = role_key(game, request.roleKey)
    yield "GC_Show_RoleHero", {"arenaInfo": shown(game, key, "ArenaInfo", godBeast=pet(game, key), roleKey=request.roleKey)}


@rule
def CG_Get_Equipment_Ornaments(game, request):
    """What one of somebody's heroes wears, unless he has left since."""
    key = role_key(game, request.uid)
    heroes = owned(game) if key == role(game)["roleKey"] else line_up(game, key)
    hero = next((hero for hero in heroes if hero["key"] == request.heroid), None)
    yield "GC_Get_Equipment_Ornaments", {"herokey": request.heroid, "heroEquipInfoList": worn(game, hero) if hero else []}


@rule
def CG_Select_RoleHero(game, request):
    hero = next((hero for hero in line_up(game, role_key(game, request.roleKey)) if hero["key"] == request.herokey), None)
    if not hero:
        raise Refused()
    yield "GC_Select_RoleHero", {"roleKey": request.roleKey, "showHeroDetailed": hero}
    yield "GC_Get_Equipment_Ornaments", {"herokey": hero["key"], "heroEquipInfoList": worn(game, hero)}
