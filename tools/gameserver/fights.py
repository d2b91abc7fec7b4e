"""Fights between two line-ups, computed from a seed: fight(left, right, seed) returns fields of GC_PVP_Battle.

A line-up is a list of heroes as rules/heroes.py computes them. The heroes of both sides meet one by one, and the
winner stays. What is put into a round is what really happens: a hero loses no more hit points than it has.
"""
import collections
import functools
import pickle
import random

from game_tables import table

# What happens in a round: the bits of its attackType.
SKILL, CRIT, DODGE, BLOCK, BUFF, BUFF_DAMAGE, RIGHT, OPENING = 1, 2, 4, 8, 16, 32, 64, 128
DRAIN, REFLECT, ENERGY, DOUBLE, AGAIN, CHECK, FAIL = 256, 512, 1024, 2048, 4096, 8192, 65536
# What becomes of a buff.
END, ADD, DISPEL, TRIGGER, STACK, STACK_AND_VALUE = 0, 1, 3, 4, 5, 6
ENDS_ALL = -999  # in place of a number of stacks

REBORN, LAST_STAND, SHIELD, MARKED = 50, 187, 227, 161  # types of buffs with which heroes begin
BUFFS = {REBORN: 5201, LAST_STAND: 5202, SHIELD: 5203, MARKED: 5204}  # their ids
BURNING, INSPIRED = 5001, 5016  # ids of buffs that come during a duel
GREAT_SKILL, SMALL_SKILL = 1, 2  # types: one takes all mana, the other comes by chance
LEFT_WINS, RIGHT_WINS, BOTH_FALL = 0, 1, 2
LAST_ROUND = 16  # in which the heroes strike each other down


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


WARDEN, LAMPLIGHTER, HUNTRESS, SAGE, DAWNBRINGER = range(1, 6)  # statues
OPENS = 13  # the type of a skill with which a statue greets whoever enters a duel
# What their skills give at each of their levels, in per cent.
GIFTS = {WARDEN: (6, 9, 12), LAMPLIGHTER: (3, 5, 8), HUNTRESS: (60, 90, 120), SAGE: (15, 22, 30), DAWNBRINGER: (10, 15, 20)}
GUARDED_ROUNDS, VOLLEYS = (5, 6, 8), (3, 3, 4)
# Each statue promises two things more, which it does once it has grown.
WARDED = WARDEN, 0  # averts the first critical blow
WATCHFUL = WARDEN, 1  # guards its side for two more rounds
UNBLOCKED = LAMPLIGHTER, 0  # no blow of its side is blocked
EAGER = LAMPLIGHTER, 1  # brings some mana
SLOWING = HUNTRESS, 0  # whom she has struck doesn't begin
SHARP = HUNTRESS, 1  # her volleys can be critical
CHILLING = SAGE, 0  # takes mana from whoever enters on the other side
RETURNING = SAGE, 1  # gives mana once more
MENDED = DAWNBRINGER, 0  # heals those whose shield has burst
RISING = DAWNBRINGER, 1  # lets the first hero rise once he has fallen
RETURNS_IN = 6  # the round of a duel in which a sage gives once more


@functools.cache
def statue_skills():
    return {(row.statueId, row.lvl): row.skill for row in table("statueLvTemplateVO").rows}


def powers(statues):
    """The skill of each statue of a side."""
    return {statue["statueId"]: table("SkillTemplateVO")[statue_skills()[statue["statueId"], max(statue["statueLv"], 1)]]
            for statue in statues}


def promises(statues):
    """What the statues of a side do besides their skills."""
    kept = set()
    for statue in statues:
        for at, level in enumerate(table("statueTemplateVO")[statue["statueId"]].extraLv):
            if level <= statue["statueLv"]:
                kept.add((statue["statueId"], at))
    return kept


def with_pet(team, pet):
    return [hero | {name: hero[name] + pet.get(name, 0) for name in ("hp", "attack")} for hero in team]


class Fighter:
    """A hero as the fight has left him."""

    def __init__(self, hero, side, position):
        self.hero, self.side, self.position = hero, side, position
        self.hp = max(hero["hp"], 1) * 2  # twice the health makes duels last some rounds
        self.most = max(hero.get("wholeHp", 0) * 2, self.hp)
        self.shield = self.mana = 0
        self.buffs = {}  # stacks by id
        self.is_fresh = True  # until the first duel
        self.has_burst = False  # its shield, in the last blow
        self.is_giant = hero.get("isGiant", False)  # whose health is for many fights, so none takes a share of it

    def lose(self, damage):
        """What the shield takes, and what the hero does."""
        absorbed = min(self.shield, damage)
        floor = 1 if BUFFS[LAST_STAND] in self.buffs else 0
        lost = max(min(damage - absorbed, self.hp - floor), 0)
        self.has_burst = absorbed > 0 and absorbed == self.shield
        self.shield -= absorbed
        self.hp -= lost
        return -absorbed, -lost

    def heal(self, amount):
        cure = 0 if self.is_giant else min(amount, self.most - self.hp)
        self.hp += cure
        return cure

    def skills(self, kind):
        skills = (table("SkillTemplateVO").get(skill["skillId"]) for skill in self.hero["heroSkillList"])
        return [skill for skill in skills if skill and skill.skillType == kind and skill.effectId]


class Duel:
    """One hero of each side, until one of them falls."""

    def __init__(self, fight, left, right):
        self.fight, self.random = fight, fight.random
        self.fighters, self.rounds, self.number = (left, right), [], 0

    def other(self, fighter):
        return self.fighters[1 - fighter.side]

    def add(self, fighter, flags=0, *, hits=(0, 0), cure=0, own_hits=(0, 0), own_cure=0, before=None, buffs=(), **values):
        """Writes down a round in which this hero acts. `hits` and `cure` are the other hero's. `before` are both heroes' hit points when the round begins."""
        target = self.other(fighter)
        mine, theirs = before or (fighter.hp, target.hp)
        self.rounds.append({
            "attackType": flags | RIGHT * fighter.side, "round": self.number, "mymp": fighter.mana, "enemymp": target.mana,
            "myShield": own_hits[0], "myDamagehp": own_hits[1], "myCurehp": own_cure, "mymaxhp": fighter.most,
            "enemyShield": hits[0], "enemyDamagehp": hits[1], "enemyCurehp": cure, "enemymaxhp": target.most,
            "myhp": mine, "enemyhp": theirs, "buffList": list(buffs)} | values)

    def buff(self, fighter, kind, id, stacks=1, value=0):
        """Changes a hero's buff, and returns the entry of the round that shows it."""
        if kind == ADD:
            fighter.buffs[id] = stacks
            if id == BUFFS[SHIELD]:
                fighter.shield = value
        elif kind in (STACK, STACK_AND_VALUE) and stacks != ENDS_ALL:
            fighter.buffs[id] = stacks
        elif kind != TRIGGER:
            fighter.buffs.pop(id, None)
            if id == BUFFS[SHIELD]:
                fighter.shield = 0
        return {"type": kind, "isMe": fighter.side, "heroIndex": fighter.position, "buffId": id, "stackCount": stacks,
                "tempValue": value}

    def gift(self, side, statue):
        """What a side's statue gives, or 0."""
        skill = self.fight.statues[side].get(statue)
        return GIFTS[statue][skill.skillLv - 1] if skill else 0

    def odds(self, fighter, better, worse):
        """What the hero's pet adds to a chance, less what the other one takes from it."""
        pets = self.fight.pets
        return (pets[fighter.side].get(better, 0) - pets[1 - fighter.side].get(worse, 0)) / 10_000

    def keeps(self, fighter, promise):
        """Whether the statues on the hero's side have grown as far as this promise."""
        return promise in self.fight.promises[fighter.side]

    def charge(self, fighter, share):
        """Gives a hero a share of its mana, in per cent, or takes it."""
        most = table("constantTemplateVO")[1].mpMax
        fighter.mana = max(0, min(fighter.mana + most * share // 100, most))

    def greet(self, fighter):
        """What the statues do for a hero in his first duel, before it begins."""
        if fighter.is_giant:
            return []
        self.charge(fighter, self.gift(fighter.side, SAGE) + 10 * self.keeps(fighter, EAGER))
        shield, buffs = fighter.most * self.gift(fighter.side, DAWNBRINGER) // 100, []
        if shield and BUFFS[SHIELD] not in fighter.buffs:
            buffs.append(self.buff(fighter, ADD, BUFFS[SHIELD], 1, shield))
        if fighter.position == 1 and self.keeps(fighter, RISING) and BUFFS[REBORN] not in fighter.buffs:
            buffs.append(self.buff(fighter, ADD, BUFFS[REBORN]))
        return buffs

    def show_statues(self, fresh):
        """The best statue of each side shows itself once. A huntress goes on to strike those who follow. Returns whom
        she has slowed."""
        slowed = []
        for fighter in self.fighters:
            target, statues = self.other(fighter), self.fight.statues[fighter.side]
            opening = [skill for _, skill in sorted(statues.items()) if skill.skillType == OPENS]
            before, hits, flags = (fighter.hp, target.hp), (0, 0), SKILL
            if target in fresh and HUNTRESS in statues and target.position <= VOLLEYS[statues[HUNTRESS].skillLv - 1]:
                team = self.fight.teams[fighter.side]
                attack = sum(each.hero["attack"] for each in team) // len(team)
                damage = attack * self.gift(fighter.side, HUNTRESS) // 100
                if self.keeps(fighter, SHARP) and self.random.random() < 0.2:
                    flags, damage = SKILL | CRIT, int(damage * 1.8)
                hits = target.lose(min(damage, target.hp + target.shield - 1))
                if self.keeps(fighter, SLOWING):
                    slowed.append(target)
            if opening and len(fresh) == 2:
                shown = statues[HUNTRESS] if any(hits) else opening[-1]
                self.add(fighter, flags, hits=hits, before=before, skillId=shown.skillId)
            elif any(hits):
                self.add(target, BUFF | BUFF_DAMAGE, own_hits=hits, before=before[::-1])
        return slowed

    def open(self):
        """What happens before the first blow. Returns who strikes it."""
        buffs, fresh = [], [fighter for fighter in self.fighters if fighter.is_fresh]
        for fighter in self.fighters:
            if fighter.hp == fighter.most and not fighter.is_giant and self.random.random() < 0.5:
                kind = self.random.choice(list(BUFFS))
                stacks = 3 if kind == MARKED else 1
                buffs.append(self.buff(fighter, ADD, BUFFS[kind], stacks, fighter.most // 5 if kind == SHIELD else 0))
        for fighter in fresh:
            fighter.is_fresh = False
            buffs += self.greet(fighter)
        for fighter in fresh:
            self.charge(fighter, -5 * self.keeps(self.other(fighter), CHILLING))
        first = self.random.choice(self.fighters)
        self.add(first, OPENING, own_cure=first.hp, cure=self.other(first).hp, buffs=buffs)
        slowed = self.show_statues(fresh)
        if self.random.random() < 0.4:  # a tactic
            self.add(first, BUFF, buffs=[self.buff(first, ADD, INSPIRED, 0)])
        return self.other(slowed[0]) if len(slowed) == 1 else first

    def strength(self, fighter, target, guard="armor"):
        """How much damage a blow does. `guard` is the value by which the target's pet wards the blow off."""
        own, other = self.fight.pets[fighter.side], self.fight.pets[target.side]
        blow = fighter.hero["attack"] * 1.6 - (target.hero["armor"] + other.get(guard, 0)) * 0.5
        blow += own.get("critDamage", 0) - other.get("blockValue", 0)  # true damage and true defence
        warden = self.fight.statues[target.side].get(WARDEN)
        if warden and self.number <= GUARDED_ROUNDS[warden.skillLv - 1] + 2 * self.keeps(target, WATCHFUL):
            blow *= 1 - self.gift(target.side, WARDEN) / 100
        least = 1 if target.is_giant else target.most * 0.05
        return int(max(blow, least) * self.random.uniform(0.8, 1.2) * 1.15 ** max(self.number - 4, 0)) + 1

    def avert(self, fighter, flag):
        """A statue may keep a hero's blow from being critical, or from being blocked. Returns whether one does."""
        wards = self.fight.promises[1 - fighter.side]
        if flag == CRIT and WARDED in wards:
            wards.remove(WARDED)  # once
            return True
        return flag == BLOCK and self.keeps(fighter, UNBLOCKED)

    def attack(self, fighter):
        target, before = self.other(fighter), (fighter.hp, self.other(fighter).hp)
        if self.number >= LAST_ROUND:
            hits, own_hits = (each.lose(0 if each.is_giant else each.hp + each.shield) for each in (target, fighter))
            return self.add(fighter, REFLECT, hits=hits, own_hits=own_hits, before=before)
        if self.random.random() < 0.08 - self.gift(fighter.side, LAMPLIGHTER) / 100 + self.odds(target, "dodge", "hit"):
            return self.add(fighter, DODGE, before=before)
        flags, damage, count = 0, self.strength(fighter, target), 1
        critical, blocked = 0.2 + self.odds(fighter, "crit", "tenacity"), 0.15 + self.odds(target, "block", "rudov")
        for flag, chance, factor in ((CRIT, critical, 1.8), (BLOCK, blocked, 0.6), (DOUBLE, 0.15, 1.4)):
            if self.random.random() < chance and not self.avert(fighter, flag):
                flags, damage = flags | flag, int(damage * factor)
        if flags & DOUBLE:
            count = 2
        hits, own_hits, own_cure = target.lose(damage), (0, 0), 0
        if self.random.random() < 0.15:
            flags, own_cure = flags | DRAIN, fighter.heal(damage // 4)
        elif self.random.random() < 0.15:
            flags, own_hits = flags | REFLECT, fighter.lose(damage // 2)
        self.gain_mana(fighter, target)
        if self.random.random() < 0.3:
            flags |= CHECK
        self.add(fighter, flags, hits=hits, own_hits=own_hits, own_cure=own_cure,
                 before=before, attackCount=count)

    def gain_mana(self, fighter, target):
        constants = table("constantTemplateVO")[1]
        fighter.mana = min(fighter.mana + constants.attackAnger, constants.mpMax)
        target.mana = min(target.mana + constants.hitAnger, constants.mpMax) if target.hp else 0

    def cast(self, fighter, skill, helper=None):
        """With a helper, it is a skill of another hero of the team, who steps in for one round."""
        target, before, buffs = self.other(fighter), (fighter.hp, self.other(fighter).hp), []
        if not helper:
            fighter.mana = 0
        values = {"before": before, "skillId": skill.skillId, "attackHeroIndex": helper.position if helper else 0}
        if self.random.random() < 0.1:
            return self.add(fighter, SKILL | FAIL, **values)
        if table("EffectTemplateVO")[skill.effectId].hitCure:
            cure = fighter.heal(fighter.most // 4)
            return self.add(fighter, SKILL | self.random.choice((0, ENERGY, AGAIN)), own_cure=cure, **values)
        factor = 1.8 if skill.skillType == GREAT_SKILL else 1.2
        hits = target.lose(int(self.strength(helper or fighter, target, "magicResistance") * factor))
        if target.hp and not target.is_giant and BURNING not in target.buffs and self.random.random() < 0.5:
            buffs.append(self.buff(target, ADD, BURNING, 3))
        flag = self.random.choice((0, 0, CRIT, BLOCK, AGAIN))
        flags = SKILL if self.avert(fighter, flag) else SKILL | flag
        self.add(fighter, flags, hits=hits, buffs=buffs, **values)

    def act(self, fighter):
        helpers = [each for each in self.fight.teams[fighter.side] if each.hp and each is not fighter]
        if helpers and self.random.random() < 0.08:
            helper = self.random.choice(helpers)
            skills = helper.skills(SMALL_SKILL) + helper.skills(GREAT_SKILL)
            if skills:
                return self.cast(fighter, skills[0], helper)
        if fighter.mana >= table("constantTemplateVO")[1].mpMax and fighter.skills(GREAT_SKILL):
            return self.cast(fighter, fighter.skills(GREAT_SKILL)[0])
        if self.random.random() < 0.15 and fighter.skills(SMALL_SKILL):
            return self.cast(fighter, fighter.skills(SMALL_SKILL)[0])
        self.attack(fighter)

    def suffer(self, fighter):
        """What its buffs do to a hero between two actions."""
        buffs = fighter.buffs
        if BURNING in buffs:
            before, hits = (fighter.hp, self.other(fighter).hp), fighter.lose(fighter.most // 25 + 1)
            left = buffs[BURNING] - 1
            change = self.buff(fighter, STACK if left else END, BURNING, left)
            self.add(fighter, BUFF | BUFF_DAMAGE, own_hits=hits, before=before, skillId=BURNING, buffs=[change])
        elif BUFFS[MARKED] in buffs:
            left = buffs[BUFFS[MARKED]] - 1
            if left:
                change = self.buff(fighter, STACK, BUFFS[MARKED], left)
            else:
                change = self.buff(fighter, DISPEL, BUFFS[MARKED])
            self.add(fighter, BUFF, buffs=[change])
        elif BUFFS[LAST_STAND] in buffs and fighter.hp == 1:
            self.add(fighter, BUFF, buffs=[self.buff(fighter, TRIGGER, BUFFS[LAST_STAND])])
            self.add(fighter, BUFF, buffs=[self.buff(fighter, END, BUFFS[LAST_STAND])])
        elif BUFFS[SHIELD] in buffs and self.random.random() < 0.1:
            self.add(fighter, BUFF, buffs=[self.buff(fighter, STACK_AND_VALUE, BUFFS[SHIELD], ENDS_ALL),
                                           self.buff(fighter, END, BUFFS[SHIELD])])

    def revive(self, fighter):
        before = (0, self.other(fighter).hp)
        change = self.buff(fighter, END, BUFFS[REBORN])
        self.add(fighter, BUFF, own_cure=fighter.heal(fighter.most * 3 // 10), before=before, buffs=[change])

    def end_blow(self):
        """Heals whose shield has burst, and lets those rise who can. Returns whether the duel is over."""
        for fighter in self.fighters:
            if fighter.has_burst and fighter.hp and self.keeps(fighter, MENDED):
                before = fighter.hp, self.other(fighter).hp
                self.add(fighter, BUFF, own_cure=fighter.heal(fighter.most // 20), before=before)
            fighter.has_burst = False
            if not fighter.hp and BUFFS[REBORN] in fighter.buffs:
                self.revive(fighter)
        return not all(fighter.hp for fighter in self.fighters)

    def play(self):
        fighter = self.open()
        while not self.end_blow():
            self.number += 1
            for each in self.fighters:
                if self.number == RETURNS_IN and self.keeps(each, RETURNING):
                    self.charge(each, self.gift(each.side, SAGE))
            self.act(fighter)
            if self.end_blow():
                break
            fighter = self.other(fighter)
            self.suffer(fighter)
        self.add(fighter, BUFF | CHECK)  # states how it ended
        left, right = self.fighters
        result = BOTH_FALL
        if left.hp or right.hp:
            result = LEFT_WINS if left.hp else RIGHT_WINS
        return {"win": result, "roundInfoList": self.rounds, "heroIndex": left.position, "enemyHeroIndex": right.position}


class Fight:
    """Two teams, whose heroes meet in duels until one side has nobody left."""

    def __init__(self, left, right, seed, statues, pets):
        self.random = random.Random(seed)
        self.statues = [powers(each) for each in statues]
        self.promises = [promises(each) for each in statues]
        self.pets = [table("PetTemplateVO").get(pet, {}) for pet in pets]
        self.teams = []
        for side, team in enumerate((left, right)):
            heroes = with_pet(with_halo(team), self.pets[side])
            self.teams.append([Fighter(hero, side, position) for position, hero in enumerate(heroes, 1)])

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
            "baseHp": fighter.most, "hp": fighter.hp}


def remembered(function):
    """For plain values only. The same fight is asked for whenever somebody watches it."""
    @functools.lru_cache(maxsize=1000)
    def outcome(call):
        arguments, named = pickle.loads(call)
        return pickle.dumps(function(*arguments, **named))
    return lambda *arguments, **named: pickle.loads(outcome(pickle.dumps((arguments, named))))


@remembered
def fight(left, right, seed, statues=((), ()), pets=(0, 0)):
    """`statues` are those that each side has woken, with their `statueId` and `statueLv`. `pets` are ids, 0 for none."""
    battle = Fight(left, right, seed, statues, pets)
    duels = battle.play()
    beans = [[shown(fighter) for fighter in team] for team in battle.teams]
    return {"iswin": int(battle.first(0) is not None), "battleInfoList": duels, "myHeroList": beans[0],
            "enemyHeroList": beans[1]}
