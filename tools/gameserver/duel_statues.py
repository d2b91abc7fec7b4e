"""What the statues of a side do in its duels. Their skills' rows say how much."""
import functools

from duel_record import *
from game_tables import table

WARDEN, LAMPLIGHTER, HUNTRESS, SAGE, DAWNBRINGER = range(1, 6)
OPENS = 13  # the type of a skill with which a statue greets whoever enters a duel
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
MORE_ROUNDS, RETURNS_IN = 2, 6
SHARP_CHANCE, SHARPNESS = 0.2, 1.8


@functools.cache
def skills():
    return {(row.statueId, row.lvl): table("SkillTemplateVO")[row.skill] for row in table("statueLvTemplateVO").rows}


class Statues:
    """Those that one side has woken."""

    def __init__(self, statues):
        self.skills = {each["statueId"]: skills()[each["statueId"], max(each["statueLv"], 1)] for each in statues}
        self.promises = {(each["statueId"], at) for each in statues
                         for at, level in enumerate(table("statueTemplateVO")[each["statueId"]].extraLv)
                         if level <= each["statueLv"]}

    def effect(self, statue):
        """What its skill does, or nothing."""
        skill = self.skills.get(statue)
        return table("SkillEffectTemplateVO")[skill.effectId1] if skill else {}

    def gives(self, statue):
        """How much, in ten-thousandths."""
        return self.effect(statue).get("percentValue", 0)

    def keeps(self, promise):
        return promise in self.promises

    def ward(self, round):
        """The share of each blow that the warden takes off in this round of a duel."""
        guarded = self.effect(WARDEN).get("amount", 0) + MORE_ROUNDS * self.keeps(WATCHFUL)
        return self.gives(WARDEN) if round <= guarded else 0

    def averts_critical(self):
        """Whether they keep a blow against their side from being critical, which they do once."""
        averts = self.keeps(WARDED)
        self.promises.discard(WARDED)
        return averts

    def raises(self):
        """By how much they raise the values of their side's heroes."""
        return {"crit": self.gives(LAMPLIGHTER)}


def charge(fighter, share):
    """Gives a hero a share of his mana, or takes it, even before he has any."""
    fighter.mana += table("constantTemplateVO")[1].mpMax * share // WHOLE


def pet_shield(pet):
    """What a pet's skill gives the first hero of its side, in ten-thousandths of his health."""
    return table("SkillBuffTemplateVO").get(pet.get("technicalSkill"), {}).get("percentValue", 0)


def greet(duel, fighter):
    """What both sides' statues do for a hero in his first duel, before it begins, and the pet of his side. Returns his buffs."""
    if fighter.is_giant:
        return []
    own, others = (duel.fight.statues[side] for side in (fighter.side, 1 - fighter.side))
    charge(fighter, own.gives(SAGE) + 1000 * own.keeps(EAGER) - 500 * others.keeps(CHILLING))
    share, buffs = own.gives(DAWNBRINGER), []
    if fighter.position == 1:
        share += pet_shield(duel.fight.pets[fighter.side])
    shield = fighter.most * share // WHOLE
    if shield:
        buffs.append(duel.buff(fighter, ADD, BUFFS[SHIELD], value=shield))
    if fighter.position == 1 and own.keeps(RISING):
        buffs.append(duel.buff(fighter, ADD, BUFFS[REBORN]))
    return buffs


def show(duel, fresh):
    """The best statue of each side shows itself once. A huntress goes on to strike those who follow. Returns whom she has
    slowed."""
    slowed = []
    for fighter in duel.fighters:
        target, statues = duel.other(fighter), duel.fight.statues[fighter.side]
        opening = [skill for _, skill in sorted(statues.skills.items()) if skill.skillType == OPENS]
        before, hits, flags = (fighter.hp, target.hp), (0, 0), SKILL
        if target in fresh and target.position <= statues.effect(HUNTRESS).get("amount", 0):
            team = duel.fight.teams[fighter.side]
            attack = sum(each.own["attack"] for each in team) // len(team)
            damage = attack * statues.gives(HUNTRESS) / WHOLE * duel.pace[fighter.side]
            if statues.keeps(SHARP) and duel.random.random() < SHARP_CHANCE:
                flags, damage = SKILL | CRIT, damage * SHARPNESS
            hits = target.lose(min(int(damage), target.hp + target.shield - 1))
            if statues.keeps(SLOWING):
                slowed.append(target)
        if opening and len(fresh) == 2:
            shown = statues.skills[HUNTRESS] if any(hits) else opening[-1]
            duel.add(fighter, flags, hits=hits, before=before, skillId=shown.skillId)
        elif any(hits):
            duel.add(target, BUFF | BUFF_DAMAGE, own_hits=hits, before=before[::-1])
    return slowed


def return_once(duel):
    """A grown sage gives mana again in the middle of a duel."""
    for fighter in duel.fighters if duel.number == RETURNS_IN else ():
        statues = duel.fight.statues[fighter.side]
        if statues.keeps(RETURNING):
            charge(fighter, statues.gives(SAGE))
