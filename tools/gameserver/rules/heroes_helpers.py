"""Who stands beside the heroes in a duel: the statues that are awake, and a pet. What they do there counts as power of each hero."""
from kit import *
from rules import functions

PETS = 94  # a function
STATUE_SHARES = {1: 4, 3: 9, 6: 12, 8: 16}  # percent that a statue adds from a level on, as it grows and keeps its promises


def helped(power, statues, pet):
    """A hero's power with such statues and with a pet of this power."""
    for statue in statues:
        power += power * max(share for level, share in STATUE_SHARES.items() if level <= max(statue["statueLv"], 1)) // 100
    return power + pet


def woken(game):
    """The player's statues that fight with him."""
    return [{"statueId": statue["statueId"], "statueLv": statue["statueLv"]}
            for statue in game.fields("GC_Show_Pantheon_Info")["statueInfoList"] if statue["isEnable"]]


def pet(game):
    """The row of the player's pet, or None before he has one."""
    return table("PetTemplateVO")[game.fields("GC_Show_Pet_Info")["id"]] if functions.is_open(game, PETS) else None
