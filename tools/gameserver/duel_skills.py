"""What heroes' skills do in duels. Their rows say it all: whom each stage meets, what it does, and which buff it leaves."""
import functools

from duel_record import *
from game_tables import Record, table

STAGES = range(1, 5)
OWN_SIDE = 101  # the type of a stage's target; other stages meet the enemy
DAMAGE, LEECH, CURE, SURE_HIT = 1, 3, 21, 26  # types of effects; others only leave a buff
MOST_MANA = table("constantTemplateVO").rows[0].mpMax
WOUND, STUN, SILENCE, WARD = 1, 20, 21, 43  # types of buffs
CHANGES = {3: "attack", 7: "armor", 8: "magicResistance", 9: "hit", 10: "dodge", 11: "crit", 13: "tenacity", 14: "block",
           15: "rudov"}  # the value that a buff of this type changes


@functools.cache
def chance(trigger):
    return table("SkillTriggerTemplateVO")[trigger].parameter if trigger else WHOLE


@functools.cache
def stages(skill):
    row = table("SkillTemplateVO")[skill]
    return [Record(is_own=table("SkillTargetTemplateVO")[row[f"targetId{at}"]].targetType == OWN_SIDE,
                   effect=table("SkillEffectTemplateVO")[row[f"effectId{at}"]], buff=row[f"buffId{at}"],
                   chance=chance(row[f"triggerId{at}"]) if at > 1 else WHOLE)  # the first one's is that of the skill
            for at in STAGES if row[f"effectId{at}"]]


def known(hero):
    """The hero's duel skills by their kind. Those of the campaign stay there."""
    rows = [table("SkillTemplateVO")[skill["skillId"]] for skill in hero["heroSkillList"] if skill["key"] > CAMPAIGN_SKILLS]
    return {row.skillType: row for row in rows}


def chosen(duel, fighter):
    """The skill that takes the place of the hero's blow: the great one when he has the mana, the small one by chance."""
    if GREAT_SKILL in fighter.skills and fighter.mana >= MOST_MANA:
        return fighter.skills[GREAT_SKILL]
    small = fighter.skills.get(SMALL_SKILL)
    return small if small and duel.random.random() * WHOLE < chance(small["triggerId1"]) else None


def ended(duel, fighter, ends, kind=END):
    """Ends those buffs of a hero whose row does so, and returns the entries of the round."""
    return [duel.buff(fighter, kind, id) for id in list(fighter.buffs) if ends(table("SkillBuffTemplateVO")[id])]


def leave(duel, fighter, id):
    """Gives a hero a buff, or makes the one that he has last as long again."""
    row = table("SkillBuffTemplateVO")[id]
    if row.bossImmune and fighter.is_giant:
        return []
    if row.type == SHIELD:
        return shield(duel, fighter, id, max(fighter.most * row.percentValue // WHOLE, fighter.shield))
    count = min(fighter.buffs.get(id, 0) + 1, row.stack) if row.type in (MARK, BITE) else row.startTime
    return [duel.buff(fighter, STACK if id in fighter.buffs else ADD, id, count)]


def shield(duel, fighter, id, value):
    """Gives a hero a shield in place of the one that he has by this buff."""
    had_one = id in fighter.buffs
    given = duel.buff(fighter, ADD, id, value=value)
    return [given, given | {"type": END}] if had_one else [given]


def struck(duel, caster, target, effect):
    """The flag and the damage of a stage that strikes. No skill is dodged."""
    damage = duel.blow(caster, target, effect.percentValue, "magicResistance")
    if effect.type == SURE_HIT and not duel.fight.statues[target.side].averts_critical():
        return CRIT, damage * (WHOLE + caster.values["critDamage"]) // WHOLE
    return duel.strike(caster, target, damage, can_dodge=False)


def use(duel, fighter, skill, helper=None):
    """Does what a skill says, and writes the round. A helper strikes in the hero's place; whatever else it brings is the
    hero's."""
    target, before = duel.other(fighter), (fighter.hp, duel.other(fighter).hp)
    values = {"before": before, "skillId": skill.skillId, "attackHeroIndex": helper.position if helper else 0}
    if SILENCE in fighter.kinds and not helper:
        return duel.add(fighter, SKILL | FAIL, buffs=ended(duel, fighter, lambda row: row.type == SILENCE), **values)
    outcome = {"flags": SKILL, "own_cure": 0, "buffs": []}
    for stage in stages(skill.skillId):
        whom, effect = fighter if stage.is_own else target, stage.effect
        if effect.type in (DAMAGE, SURE_HIT):
            flags, damage = struck(duel, helper or fighter, target, effect)
            outcome = duel.land(fighter, target, SKILL | flags, damage)
        elif effect.type in (LEECH, CURE) and fighter.hp:
            source = fighter.most if effect.type == CURE else -sum(outcome["hits"])
            outcome["own_cure"] += fighter.heal(source * effect.percentValue // WHOLE)
            if effect.type == CURE:
                outcome["buffs"] = outcome["buffs"] + ended(duel, fighter, lambda row: row.type == WOUND, DISPEL)
        if stage.buff and whom.hp and duel.random.random() * WHOLE < stage.chance:
            outcome["buffs"] += leave(duel, whom, stage.buff)
    if skill.skillType == SMALL_SKILL and not helper:
        duel.gain_mana(fighter, target)
    duel.add(fighter, **outcome, **values)


def changes(fighter):
    """What his buffs add to a hero's values, in ten-thousandths. `taken` is the damage that he suffers."""
    sums = {}
    for row in map(table("SkillBuffTemplateVO").get, fighter.buffs):
        if row["type"] == WARD:
            sums["taken"] = sums.get("taken", 0) - row["percentValue"]
        elif row["type"] == MARK:
            sums["taken"] = sums.get("taken", 0) + row["percentValue"] * fighter.buffs[row["buffId"]]
        elif name := CHANGES.get(row["type"]):
            sums[name] = sums.get(name, 0) + row["percentValue"]
    return sums


def bitten(fighter):
    """The share of his health that bites keep a hero from having."""
    rows = [row for row in map(table("SkillBuffTemplateVO").get, fighter.buffs) if row["type"] == BITE]
    return sum(row["percentValue"] * fighter.buffs[row["buffId"]] for row in rows)


def saved(fighter):
    """The entries of a round in which a last stand has kept a hero from falling."""
    return [{"type": TRIGGER, "isMe": fighter.side, "heroIndex": fighter.position, "buffId": id, "stackCount": 0, "tempValue": 0}
            for id in fighter.buffs if table("SkillBuffTemplateVO")[id].type == LAST_STAND]


def end_round(duel):
    """Wounds hurt, and the buffs of both heroes have one round less."""
    if not any(fighter.buffs for fighter in duel.fighters):
        return
    before, losses, buffs, shown = [fighter.hp for fighter in duel.fighters], [], [], 0
    for fighter in duel.fighters:
        loss, lasting = [0, 0], [row for row in map(table("SkillBuffTemplateVO").get, fighter.buffs) if row["startTime"]]
        for row in lasting:
            if row["type"] == WOUND:
                damage = duel.blow(duel.other(fighter), fighter, -row["percentValue"], "magicResistance")
                loss, shown = [sum(both) for both in zip(loss, fighter.lose(damage))], BUFF_DAMAGE
        for row in lasting:
            left = fighter.buffs[row["buffId"]]
            buffs.append(duel.buff(fighter, STACK if left > 1 else END, row["buffId"], left - 1))
        losses.append(loss)
    if buffs:
        duel.add(duel.fighters[0], BUFF | shown, own_hits=losses[0], hits=losses[1], before=before, buffs=buffs)


def is_held(duel, fighter):
    """Whether the hero is stunned and loses his turn."""
    if STUN not in fighter.kinds:
        return False
    duel.add(fighter, BUFF, buffs=ended(duel, fighter, lambda row: row.type == STUN))
    return True


def calm(duel):
    """Whatever is left of an earlier duel ends; only shields and second lives stay."""
    return [entry for fighter in duel.fighters
            for entry in ended(duel, fighter, lambda row: row.type not in (SHIELD, REBORN))]
