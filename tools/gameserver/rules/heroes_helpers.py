"""Who stands beside the heroes in a duel: the statues that are awake, and a pet. What they do there counts as power of each hero."""
from kit import *
from rules import functions

PETS = 94  # a function
# Percent that each of the statues adds from a level on, as it grows and keeps its promises, in the order of their ids.
STATUE_SHARES = {1: (4, 4, 4, 4, 5), 3: (9, 10, 9, 7, 11), 4: (11, 16, 13, 7, 14), 6: (14, 16, 17, 10, 24), 8: (18, 20, 23, 12, 30)}


def helped(power, statues, pet):
    """A hero's power with such statues and with a pet of this power."""
    for statue in statues:
        shares = STATUE_SHARES[max(level for level in STATUE_SHARES if level <= max(statue["statueLv"], 1))]
        power += power * shares[statue["statueId"] - 1] // 100
    return power + pet


def woken(game):
    """The player's statues that fight with him."""
    return [{"statueId": statue["statueId"], "statueLv": statue["statueLv"]}
            for statue in game.fields("GC_Show_Pantheon_Info")["statueInfoList"] if statue["isEnable"]]


def pet(game):
    """The row of the player's pet, or None before he has one."""
    return table("PetTemplateVO")[game.fields("GC_Show_Pet_Info")["id"]] if functions.is_open(game, PETS) else None
