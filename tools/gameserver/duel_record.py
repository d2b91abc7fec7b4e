"""The numbers that stand in the record of a duel, and those by which tables name what decides it."""
# What happens in a round: the bits of its attackType.
SKILL, CRIT, DODGE, BLOCK, BUFF, BUFF_DAMAGE, RIGHT, OPENING = 1, 2, 4, 8, 16, 32, 64, 128
DRAIN, REFLECT, ENERGY, DOUBLE, STONES, CHECK, FAIL = 256, 512, 1024, 2048, 4096, 8192, 65536
END, ADD, DISPEL, TRIGGER, STACK = 0, 1, 3, 4, 5  # what becomes of a buff

REBORN, LAST_STAND, SHIELD = 50, 187, 227  # types of buffs that the duel itself knows
MARK, BITE = 161, 166  # of those that pile up: more damage from each blow; less health at most
BUFFS = {REBORN: 5201, SHIELD: 5203}  # the ids of those that statues give
GREAT_SKILL, SMALL_SKILL = 1, 2  # types: one takes all mana, the other comes by chance
CAMPAIGN_SKILLS = 3  # slots of a hero that come first

# The values that decide a duel, by the numbers that tables have for them. Those in SHARES are ten-thousandths.
ATTRIBUTES = {
    1: "attack", 2: "armor", 3: "hp", 4: "crit", 5: "tenacity", 6: "dodge", 7: "hit", 8: "block", 9: "rudov",
    10: "magicResistance", 11: "realDamage", 12: "realAvoid", 16: "critDamage", 22: "hoktDamage", 23: "holyDefense", 24: "speed",
    25: "suckBlood", 26: "thorns", 27: "angerBack", 28: "doubleHit"}
VALUES = tuple(ATTRIBUTES.values())
SHARES = frozenset(("crit", "tenacity", "dodge", "hit", "block", "rudov", "critDamage", "suckBlood", "thorns", "angerBack",
                    "doubleHit", "taken"))
WHOLE = 10_000
