"""Who somebody is. who(game, key) has a name, a face, a level, a club, a server and a team, and is shown alike in all messages."""
from functools import cached_property
import random

from kit import *
from login_centre import SERVERS
from rules import formation, heroes_helpers, pets
from rules.heroes import owned
from rules.people import clubs, growth, line_ups, population, records, strangers
from rules.people.records import Membership
from rules.role import name_colour, role

PLAIN_FRAME, FRAMES = 1, 5  # around portraits: the one that all have, and how many there are
FRAMED = 600  # a level of so much would be sure of one of the others
VIP_EVERY = 15  # levels
# Every so many players are members of the game hall; their states, one of them for a year; levels.
MEMBER_EVERY, KINDS, TOP_MEMBER = 3, (16, 32, 64, 128 + 32), 9
INVENTED = {}  # functions(game, key) that make up whom a mode invents, by his key


class Person:
    """Another player, as he is now or was at a moment. What isn't `known` of him follows from a number, which is his key, too, unless
    he is known by another one."""

    def __init__(self, game, number, moment=None, **known):
        self.game, self.key, self.number, self.moment = game, number, number, moment
        vars(self).update(known)

    @cached_property
    def name(self):
        return strangers.name(self.number)

    @cached_property
    def face(self):
        """The portrait of the first of his heroes."""
        return strangers.face(self.number)

    @cached_property
    def frame(self):
        """Around his portrait. Few have won another one than everybody has, most of them of high levels."""
        chance = random.Random(f"frame {self.number}")
        return chance.randint(PLAIN_FRAME + 1, FRAMES) if chance.random() * FRAMED < self.level else PLAIN_FRAME

    @cached_property
    def first_level(self):
        """When the player met him. Whatever goes by levels once and for all goes by this one."""
        return strangers.level(self.number)

    @cached_property
    def level(self):
        return growth.level(self.game, self.number, self.first_level, self.moment)

    @cached_property
    def vip(self):
        return self.level // VIP_EVERY

    @cached_property
    def colour(self):
        """Of his name."""
        return name_colour(self.vip)

    @cached_property
    def membership(self):
        """Only members play in the game hall, where they meet each other."""
        place, own = self.number // population.STEP, role(self.game)
        if not own["showBuleVipLevel"] and not own["showYellowVipLevel"] or place % MEMBER_EVERY != 1:
            return Membership()
        return Membership(KINDS[place // MEMBER_EVERY % len(KINDS)], 1 + place % TOP_MEMBER)

    @cached_property
    def server(self):
        return population.server_of(self.game, self.number)

    @property
    def server_name(self):
        return SERVERS[self.server][0]

    @cached_property
    def club(self):
        """Its name, which is empty for whoever has none."""
        return clubs.club_name(self.game, self.number)

    @property
    def club_flag(self):
        return clubs.short_name(self.game, self.club, "clubFlag")

    @property
    def member_id(self):
        """The key by which clubs, forts and airships know him."""
        return self.key

    @cached_property
    def team(self):
        """The heroes with whom he fights, the same ones at every look."""
        return [dict(hero) for hero in line_ups.whole(self.number, self.level, self.face, self.first_level)]

    @property
    def power(self):
        return line_ups.power(self.team)

    @property
    def power_alone(self):
        """Without his statues and his pet."""
        return line_ups.power(line_ups.alone(self.number, self.level, self.face, self.first_level))

    @property
    def heroes(self):
        """His team as messages list it."""
        return [hero | {"place": at, "traitLv": table("HeroTemplateVO")[hero["heroId"]].star} for at, hero in enumerate(self.team, 1)]

    @property
    def best_hero(self):
        """Nobody's for a player without heroes."""
        return max(self.team, key=lambda hero: hero["fightPower"], default={"heroId": 0, "lv": 0, "fightPower": 0})

    @cached_property
    def pet(self):
        """The one beside his team, as a RolePet, which is empty for a player without one."""
        return pets.beside(self.team)

    @cached_property
    def statues(self):
        """Those that he has woken, and their levels."""
        return line_ups.statues(self.level)

    def shown(self, record, prefix="", **more):
        """As this record of the messages shows him, with the fields of `more`. One about two players names one of them with a prefix."""
        return records.of_person(self, record, prefix) | more

    def card(self, **more):
        """The record that lists show which lead to his heroes."""
        return self.shown("ArenaInfo", godBeast=self.pet, **more)


class Neighbour(Person):
    """Whom the player's file describes."""

    def __init__(self, game, told, moment=None):
        super().__init__(game, told["roleId"], moment, name=told["name"], face=told["headIcon"], first_level=told["level"])


class Player(Person):
    """The one who asks, as others see him."""

    def __init__(self, game, **known):
        own = role(game)
        super().__init__(game, own["roleKey"], name=own["name"], colour=own["nameColor"], face=own["image"], frame=own["headframeId"],
                         level=own["lv"], vip=0 if own["vipSwitch"] else own["vipLv"],
                         membership=Membership(*(own[name] for name in Membership._fields)))
        vars(self).update(known)

    @cached_property
    def club(self):
        return clubs.club_name(self.game, self.key) if role(self.game)["clubId"] else ""

    @property
    def member_id(self):
        return self.game.login.centre.member_id(self.game.login.uid, self.game.player)

    @cached_property
    def team(self):
        return formation.team(self.game) or owned(self.game)[:line_ups.LINE_UP]

    @cached_property
    def pet(self):
        return pets.brought(self.game)

    @cached_property
    def statues(self):
        return heroes_helpers.woken(self.game)


class Robot(Person):
    """Whom a mode invents. It says what he is called, what he looks like and with whom he fights; he has no more than his statues."""
    level = face = frame = vip = colour = server = 0
    name = server_name = club = club_flag = ""
    membership, pet = Membership(), {}


class Monsters(Robot):
    """Nobody's team. It has no statues either."""
    statues = ()


def who(game, key, moment=None, team=None):
    """Who has this key. A mode in which he has a team of his own names that; without one he comes with his line-up."""
    if key in INVENTED:
        person = INVENTED[key](game, key)
    elif population.is_stranger(key):
        person = Person(game, key, moment)
    elif key == role(game)["roleKey"]:
        person = Player(game)
    elif told := population.neighbours(game).get(key):
        person = Neighbour(game, told, moment)
    else:  # any number can name the opponent of a made-up fight
        person = Person(game, key, moment)
    if team:
        person.team = team
    return person


def role_key(game, key):
    """Whom a key means that may be a member_id."""
    own = Player(game)
    return own.key if key == own.member_id else key
