"""Fights between two line-ups, computed from a seed: fight(left, right, seed) returns fields of GC_PVP_Battle.

A line-up is a list of heroes as duellists() of rules/heroes.py makes them. They meet one by one, and the winner stays.
What is put into a round is what really happens: a hero loses no more hit points than it has.
"""
import collections
import functools
import pickle
import random

import duel_skills
import duel_statues
from duel_record import *
from duel_statues import MENDED, UNBLOCKED, Statues
from game_tables import table

LEFT_WINS, RIGHT_WINS, BOTH_FALL = 0, 1, 2
SPREAD = 0.2  # by which blows differ
HELP = 0.08  # how often another hero of the team steps in
USUAL_STEPS = 20  # of speed, which every hero has
EVENING = 0.335  # how much the weaker one outdoes himself
BLOWS, STANDING = 4, 3  # after which a duel between equals would end, and that everybody withstands of a giant
TIRING, LAST_ROUND = 10, 18  # rounds: from the first one on blows grow harder, and in the last one both fall

CONSTANTS = table("constantTemplateVO").rows[0]
MOST_MANA, MANA_OF_BLOWS = duel_skills.MOST_MANA, (CONSTANTS.attackAnger, CONSTANTS.hitAnger)  # for who strikes and who is struck
# The highest chances that count.
CHANCES = {"dodge": CONSTANTS.dodge, "block": CONSTANTS.parryChance, "crit": CONSTANTS.critChance, "doubleHit": CONSTANTS.critChance}
BLOCKED = 0.3  # what is left of a blow
MAGE, HARDER = 42, 1.15  # a class of heroes, and how much harder they strike so that they are worth the power that they show
FORCE, WARDS = 1.6, {"armor": 1.9, "magicResistance": 2.3}  # what a blow makes of attack, and each point of what wards it off
SHARES_OF_DAMAGE = {"armor": 0.58, "magicResistance": 0.42}  # that each of them wards off in a usual duel


# What the sets of soul stones do of which a hero wears four.
EMBER, TIDE, GROVE, GALE, THORN, MOON = range(1, 7)
ALIGHT = 5206  # the buff that a critical blow leaves
# Healed before each new opponent; healed after each blow taken; the part of the first blow that comes twice; the part of
# critical blows that returns.
SET_GIFTS = {TIDE: 1500, GROVE: 200, GALE: 7500, THORN: 2000}


# A team's halo depends on how many of its heroes belong to the same camp. Heroes of ANY_CAMP count for the largest
# group; those of DARK_CAMP form none, but strengthen the halo.
ANY_CAMP, DARK_CAMP = 4, 5


def suffices(groups, wanted):
    """Whether there is a group of at least each wanted size; both lists are sorted."""
    left = iter(groups)
    return all(any(group >= size for group in left) for size in wanted)


def halo(team):
    """What the best halo of the heroes' camps adds to their attack and health, in ten-thousandths."""
    rows = [table("HeroTemplateVO")[hero["heroId"]] for hero in team]
    heroes = {(row.campType, row.baseheroID) for row in rows}  # one of each line counts
    camps = collections.Counter(camp for camp, _ in heroes)
    helpers, dark = camps.pop(ANY_CAMP, 0), camps.pop(DARK_CAMP, 0)
    groups = sorted(camps.values())
    joined = sorted(groups[:-1] + [groups[-1] + helpers]) if groups else []
    for sizes in (joined, sorted(groups + [helpers])):
        earned = [row for row in table("AuroraTemplateVO").rows if suffices(sizes, sorted(row.campNum))]
        if earned:
            best, constants = earned[-1], table("constantTemplateVO").rows[0]
            level = max((count for count in best.darkNum if count <= dark), default=0)
            return best.value1 + level * constants.aurora_dark_attValue, best.value2 + level * constants.aurora_dark_hpValue
    return 0, 0


def with_halo(team):
    attack, health = halo(team)
    return [hero | {"attack": hero["attack"] * (10000 + attack) // 10000, "hp": hero["hp"] * (10000 + health) // 10000}
            for hero in team]


def raised(hero, values):
    """The hero with more of some values: of those in SHARES so many ten-thousandths, of the others so many of his own."""
    return hero | {name: hero.get(name, 0) + (more if name in SHARES else hero.get(name, 0) * more // WHOLE)
                   for name, more in values.items()}


PET_VALUES = {"realDamage": "critDamage", "realAvoid": "blockValue", "critDamage": ""}


def given_by(pet):
    """What a pet adds to each hero. Its row calls true damage and true defence by other names."""
    return {name: pet.get(PET_VALUES.get(name, name), 0) for name in VALUES} if pet else {}


def with_pet(team, pet):
    given = given_by(pet)
    return [hero | {name: hero.get(name, 0) + more for name, more in given.items() if more} for hero in team]


@functools.cache
def buff_type(id):
    return table("SkillBuffTemplateVO")[id].type


class Fighter:
    """A hero as the fight has left him."""

    def __init__(self, hero, side, position):
        self.hero, self.side, self.position = hero, side, position
        self.own = {name: hero.get(name, 0) for name in VALUES} | {"taken": 0}
        self.values = self.own  # as buffs leave them now; `taken` is how much more he suffers from blows
        self.hp = max(hero["hp"], 1) * 2  # twice the health makes duels last some rounds
        self.whole = self.most = max(hero.get("wholeHp", 0) * 2, self.hp)  # the most that he can have, and that he can have now
        self.shield = self.mana = self.spare = 0
        self.buffs, self.kinds = {}, set()  # the rounds left by id, and the buffs' types
        self.sets = hero.get("stoneSets", ())  # the sets of soul stones of which he wears four
        self.padding = 0  # how much more health he has than his own, for this fight
        self.is_fresh = True  # until the first duel
        self.has_burst = self.is_saved = False  # his shield, and himself by a last stand, since this was looked at
        self.is_giant = hero.get("isGiant", False)  # whose health is for many fights, so none takes a share of it
        self.skills = duel_skills.known(hero)
        self.vigour = HARDER if table("HeroTemplateVO")[hero["heroId"]].heroType == MAGE else 1

    @property
    def own_hp(self):
        return self.hp * WHOLE / (WHOLE + self.padding)

    def reckon(self):
        """After a change of his buffs."""
        self.kinds = set(map(buff_type, self.buffs))
        self.values = raised(self.own, duel_skills.changes(self)) if self.buffs else self.own

    def measure(self):
        """How much health he can have by now. What he has beyond that is lost."""
        self.most = self.whole * (WHOLE - duel_skills.bitten(self)) // WHOLE if BITE in self.kinds else self.whole
        self.hp = min(self.hp, self.most)

    def lose(self, damage):
        """What the shield takes, and what the hero does, who doesn't fall in a last stand."""
        absorbed = min(self.shield, damage)
        lost = min(damage - absorbed, self.hp)
        if lost == self.hp > 0 and LAST_STAND in self.kinds:
            lost, self.is_saved = lost - 1, True
        self.has_burst |= 0 < absorbed == self.shield
        self.shield -= absorbed
        self.hp -= lost
        return -absorbed, -lost

    def heal(self, amount):
        """Whoever wears the stones for it keeps what is too much as a shield."""
        cure = 0 if self.is_giant else min(amount, self.most - self.hp)
        self.hp += cure
        self.spare += amount - cure if MOON in self.sets else 0
        return cure


class Duel:
    """One hero of each side, until one of them falls."""

    def __init__(self, fight, left, right):
        self.fight, self.random = fight, fight.random
        self.fighters, self.rounds, self.number = (left, right), [], 0
        self.have_struck = []
        self.pace = 1, 1  # how much harder each strikes than his values say

    def other(self, fighter):
        return self.fighters[1 - fighter.side]

    def add(self, fighter, flags=0, *, hits=(0, 0), cure=0, own_hits=(0, 0), own_cure=0, before=None, buffs=(), **values):
        """Writes down a round in which this hero acts. `hits` and `cure` are the other hero's. `before` are both heroes' hit
        points when the round begins."""
        target = self.other(fighter)
        mine, theirs = before or (fighter.hp, target.hp)
        self.rounds.append({
            "attackType": flags | RIGHT * fighter.side, "round": self.number,
            "mymp": max(0, min(fighter.mana, MOST_MANA)), "enemymp": max(0, min(target.mana, MOST_MANA)),
            "myShield": own_hits[0], "myDamagehp": own_hits[1], "myCurehp": own_cure, "mymaxhp": fighter.most,
            "enemyShield": hits[0], "enemyDamagehp": hits[1], "enemyCurehp": cure, "enemymaxhp": target.most,
            "myhp": mine, "enemyhp": theirs, "buffList": list(buffs)} | values)

    def buff(self, fighter, kind, id, rounds=0, value=0):
        """Changes a hero's buff, and returns the entry of the round that shows it. `rounds` are left of it, if they count."""
        if kind not in (END, DISPEL):
            fighter.buffs[id] = rounds
            if buff_type(id) == SHIELD and kind != STACK:
                fighter.shield = value
        else:
            fighter.buffs.pop(id, None)
            if buff_type(id) == SHIELD and not any(buff_type(other) == SHIELD for other in fighter.buffs):
                fighter.shield = 0
        if kind != STACK or buff_type(id) == MARK:
            fighter.reckon()
        return {"type": kind, "isMe": fighter.side, "heroIndex": fighter.position, "buffId": id, "stackCount": rounds,
                "tempValue": value}

    def open(self):
        """What happens before the first blow. Returns who strikes it: the faster a hero, the more often he does, unless an
        arrow has slowed him."""
        buffs, fresh = duel_skills.calm(self), [fighter for fighter in self.fighters if fighter.is_fresh]
        for fighter in self.fighters:
            fighter.measure()
        for fighter in fresh:
            buffs += duel_statues.greet(self, fighter)
        left, right = self.fighters
        steps = [USUAL_STEPS + each.values["speed"] for each in self.fighters]
        first = left if self.random.random() * sum(steps) < steps[0] else right
        self.add(first, OPENING, own_cure=first.hp, cure=self.other(first).hp, buffs=buffs)
        for fighter in self.fighters:
            if TIDE in fighter.sets and not fighter.is_fresh:
                before = fighter.hp, self.other(fighter).hp
                self.add(fighter, BUFF, own_cure=fighter.heal(fighter.most * SET_GIFTS[TIDE] // WHOLE), before=before)
            fighter.is_fresh = False
        self.pace = self.paces()
        slowed = duel_statues.show(self, fresh)
        return self.other(slowed[0]) if len(slowed) == 1 else first

    def paces(self):
        """Heroes strike so hard that no duel takes long. The weaker one outdoes himself: a hero of twice the power is twice as
        strong in health and in attack, but worth only two of the others, as the sums of powers say."""
        if any(each.is_giant for each in self.fighters):  # who takes his time, so that everybody strikes him some blows
            return [min(self.other(each).own_hp / self.force(each, self.other(each)) / STANDING, 1) if each.is_giant else 1
                    for each in self.fighters]
        forces = [sum(self.force(each, self.other(each), guard) * share for guard, share in SHARES_OF_DAMAGE.items())
                  for each in self.fighters]
        left, right = self.fighters
        lead = (forces[0] / right.most / (forces[1] / left.most)) ** EVENING
        paces = 1 / lead, lead
        needed = min(self.other(each).hp / force / pace for each, force, pace in zip(self.fighters, forces, paces))
        return [pace * max(needed / BLOWS, 1) for pace in paces]

    def force(self, fighter, target, guard="armor"):
        """What a blow does before chance has its say. Holy and true damage get through any armour."""
        mine, theirs = fighter.values, target.values
        attack = mine["attack"]
        force = FORCE * attack * attack / (attack + WARDS[guard] * theirs[guard]) if attack else 0
        force += mine["realDamage"] + mine["hoktDamage"] - theirs["realAvoid"] - theirs["holyDefense"]
        return max(force, 1) * (WHOLE + theirs["taken"]) / WHOLE

    def blow(self, fighter, target, share=WHOLE, guard="armor"):
        """The damage of so many ten-thousandths of a blow. `guard` is the value that wards it off."""
        damage = self.force(fighter, target, guard) * share / WHOLE * self.pace[fighter.side] * fighter.vigour
        damage *= 1 - self.fight.statues[target.side].ward(self.number) / WHOLE
        if self.number > TIRING:
            damage *= 1.25 ** (self.number - TIRING)
        return int(damage * self.random.uniform(1 - SPREAD, 1 + SPREAD)) + 1

    def comes(self, name, chance):
        """Whether something comes that has this chance, in ten-thousandths."""
        return chance > 0 and self.random.random() * WHOLE < min(chance, CHANCES[name])

    def strike(self, fighter, target, damage, can_dodge=True):
        """What becomes of a blow: its flags and its damage."""
        mine, theirs = fighter.values, target.values
        if can_dodge and self.comes("dodge", theirs["dodge"] - mine["hit"]):
            return DODGE, 0
        if self.comes("block", theirs["block"] - mine["rudov"]) and not self.fight.statues[fighter.side].keeps(UNBLOCKED):
            return BLOCK, int(damage * BLOCKED)
        if self.comes("crit", mine["crit"] - theirs["tenacity"]) and not self.fight.statues[target.side].averts_critical():
            return CRIT, damage * (WHOLE + mine["critDamage"]) // WHOLE
        return 0, damage

    def land(self, fighter, target, flags, damage):
        """What a blow does to both, as values of its round."""
        hits, buffs, returned = target.lose(damage), [], target.values["thorns"]
        dealt = -sum(hits)
        drained = dealt * fighter.values["suckBlood"] // WHOLE * (2 if MOON in fighter.sets else 1)
        own_cure, cure = fighter.heal(drained), 0
        if flags & CRIT:
            returned += SET_GIFTS[THORN] if THORN in target.sets else 0
            buffs = duel_skills.leave(self, target, ALIGHT) if EMBER in fighter.sets and target.hp else []
        if GROVE in target.sets and target.hp and dealt:
            cure = target.heal(target.most * SET_GIFTS[GROVE] // WHOLE)
        own_hits = fighter.lose(dealt * returned // WHOLE)
        flags |= DRAIN * (own_cure > 0) | REFLECT * any(own_hits) | STONES * bool(buffs) | ENERGY * (fighter.values["angerBack"] > 0)
        return {"flags": flags, "hits": hits, "cure": cure, "own_hits": own_hits, "own_cure": own_cure, "buffs": buffs}

    def attack(self, fighter):
        target, before = self.other(fighter), (fighter.hp, self.other(fighter).hp)
        if self.number >= LAST_ROUND:
            hits, own_hits = (each.lose(0 if each.is_giant else each.hp + each.shield) for each in (target, fighter))
            return self.add(fighter, REFLECT, hits=hits, own_hits=own_hits, before=before)
        damage, count = self.blow(fighter, target), 1
        if self.comes("doubleHit", fighter.values["doubleHit"]):
            damage, count = damage * 2, 2
        elif GALE in fighter.sets and fighter not in self.have_struck:
            damage, count = damage * 2 * SET_GIFTS[GALE] // WHOLE, 2
        self.have_struck.append(fighter)
        flags, damage = self.strike(fighter, target, damage)
        outcome = self.land(fighter, target, flags | DOUBLE * (count > 1), damage)
        self.gain_mana(fighter, target)
        self.add(fighter, **outcome, before=before, attackCount=count)

    def gain_mana(self, fighter, target):
        """What is beyond the most is kept for the next skill."""
        for each, gain in zip((fighter, target), MANA_OF_BLOWS):
            each.mana += gain * (WHOLE + each.values["angerBack"]) // WHOLE

    def cast(self, fighter, skill, helper=None):
        """With a helper, it is a skill of another hero of the team, who steps in for one round."""
        if skill.skillType == GREAT_SKILL and not helper:
            fighter.mana = max(fighter.mana - MOST_MANA, 0)
        duel_skills.use(self, fighter, skill, helper)

    def act(self, fighter):
        if duel_skills.is_held(self, fighter):
            return
        if self.number < LAST_ROUND:
            if self.random.random() < HELP:
                helpers = [each for each in self.fight.teams[fighter.side] if each.hp and each.skills and each is not fighter]
                if helpers:
                    helper = self.random.choice(helpers)
                    return self.cast(fighter, helper.skills[min(helper.skills)], helper)
            if skill := duel_skills.chosen(self, fighter):
                return self.cast(fighter, skill)
        self.attack(fighter)

    def revive(self, fighter):
        before = (0, self.other(fighter).hp)
        change = self.buff(fighter, END, next(id for id in fighter.buffs if buff_type(id) == REBORN))
        self.add(fighter, BUFF, own_cure=fighter.heal(fighter.most * 3 // 10), before=before, buffs=[change])

    def end_blow(self):
        """Ends shields that have burst, and lets those rise who can. Returns whether the duel is over."""
        for fighter in self.fighters:
            if fighter.is_saved:
                self.rounds[-1]["buffList"] += duel_skills.saved(fighter)
                fighter.is_saved = False
            if fighter.has_burst and not fighter.shield:
                shields = [id for id in fighter.buffs if buff_type(id) == SHIELD]
                self.rounds[-1]["buffList"] += [self.buff(fighter, END, id) for id in shields]
                if fighter.hp and self.fight.statues[fighter.side].keeps(MENDED):
                    before = fighter.hp, self.other(fighter).hp
                    self.add(fighter, BUFF, own_cure=fighter.heal(fighter.most // 20), before=before)
            fighter.has_burst = False
            if fighter.spare:
                self.rounds[-1]["buffList"] += duel_skills.shield(self, fighter, BUFFS[SHIELD], fighter.shield + fighter.spare)
                fighter.spare = 0
            if not fighter.hp and REBORN in fighter.kinds:
                self.revive(fighter)
        if not all(fighter.hp for fighter in self.fighters):
            return True
        for fighter in self.fighters:  # the next round states it
            fighter.measure()
        return False

    def play(self):
        fighter = self.open()
        while not self.end_blow():
            self.number += 1
            duel_statues.return_once(self)
            self.act(fighter)
            if self.end_blow():
                break
            duel_skills.end_round(self)
            fighter = self.other(fighter)
        self.add(fighter, BUFF | CHECK)  # states how it ended
        left, right = self.fighters
        result = BOTH_FALL
        if left.hp or right.hp:
            result = LEFT_WINS if left.hp else RIGHT_WINS
        return {"win": result, "roundInfoList": self.rounds, "heroIndex": left.position, "enemyHeroIndex": right.position}


class Fight:
    """Two teams, whose heroes meet in duels until one side has nobody left."""

    def __init__(self, left, right, seed, statues, pets, bonuses):
        self.random = random.Random(seed)
        self.statues = [Statues(each) for each in statues]
        self.pets = [table("PetTemplateVO").get(pet, {}) for pet in pets]
        self.teams = []
        for side, team in enumerate((left, right)):
            team = [raised(raised(hero, bonuses[side]), self.statues[side].raises()) for hero in team]
            heroes = with_pet(with_halo(team), self.pets[side])
            self.teams.append([Fighter(hero, side, position) for position, hero in enumerate(heroes, 1)])
            for fighter in self.teams[side]:
                fighter.padding = bonuses[side].get("hp", 0)

    def first(self, side):
        return next((fighter for fighter in self.teams[side] if fighter.hp), None)

    def play(self):
        duels = []
        while self.first(0) and self.first(1):
            duels.append(Duel(self, self.first(0), self.first(1)).play())
        return duels


def shown_skin(hero):
    """The costume in which everybody sees him; 0 for none, or one whose look he hides."""
    return 0 if hero.get("isHide") else hero.get("skinId", 0)


def shown(fighter):
    hero = fighter.hero
    return {"heroKey": hero["key"], "heroId": hero["heroId"], "fightCap": hero["fightPower"],
            "traitLv": table("HeroTemplateVO")[hero["heroId"]].star, "skinId": shown_skin(hero),
            "artifactId": hero.get("artifactId", 0), "artifactGrade": hero.get("artifactGrade", 0), "baseHp": fighter.whole,
            "hp": fighter.hp}


def remembered(function):
    """For plain values only. The same fight is asked for whenever somebody watches it."""
    @functools.lru_cache(maxsize=1000)
    def outcome(call):
        arguments, named = pickle.loads(call)
        return pickle.dumps(function(*arguments, **named))
    return lambda *arguments, **named: pickle.loads(outcome(pickle.dumps((arguments, named))))


@remembered
def fight(left, right, seed, statues=((), ()), pets=(0, 0), bonuses=({}, {})):
    """`statues` are those that each side has woken, with their `statueId` and `statueLv`. `pets` are ids, 0 for none.
    `bonuses` raise the values of all heroes of a side, as raised() does."""
    battle = Fight(left, right, seed, statues, pets, bonuses)
    duels = battle.play()
    beans = [[shown(fighter) for fighter in team] for team in battle.teams]
    return {"iswin": int(battle.first(0) is not None), "battleInfoList": duels, "myHeroList": beans[0],
            "enemyHeroList": beans[1]}
