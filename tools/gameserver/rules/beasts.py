"""The souls of the great beast: compounding them and fitting them to its five places. Messages and tables call them flags."""
import collections

from kit import *
from rules import functions, heroes, heroes_wardrobe
from rules.role import privileges

GREAT_BEAST, FUNCTION = 1, 21
PLACES = [f"flagid{place}" for place in range(1, 6)]
TOP_LEVEL = 10
PRICE = Kind.Diamond


def souls(game):
    return game.fields("GC_Get_FlagList")["flagList"]


def count_of(game, id):
    return sum(soul["count"] for soul in souls(game) if soul["id"] == id)


@holding(Kind.flag)
def change_souls(game, kind, id, change):
    soul, status = change_stack(game, souls(game), "id", id, change, new=lambda: {"statusType": ADDED})
    game.push("GC_Update_FlagList", {"flagList": [soul | {"statusType": status}]})


def beast(game):
    """The great beast joins the player as soon as its function is open."""
    pet = game.fields("GC_Get_PetList", "pet")
    if not pet["petid"] and functions.is_open(game, FUNCTION):
        pet["petid"] = GREAT_BEAST
        game.push("GC_Update_PetList", {"pet": pet})
    return pet


@at_login
def GC_Get_PetList(game):
    yield {"pet": beast(game)}


@heroes.bonus
def bonus(game, bare):
    """What the beast and its souls add to a hero who has only its own values so far."""
    total, pet = collections.Counter(), beast(game)
    row = table("SacredTemplateVO").get(pet.get("petid"))
    souls_worn = filter(None, (table("FlagTemplateVO").get(pet.get(place)) for place in PLACES))
    shares = [(row.propertyType1, row.propertyValue1), (row.propertyType2, row.propertyValue2),
              *((soul.effectType, soul.effectValue) for soul in souls_worn)] if row else ()
    for attribute, share in shares:
        total.update(heroes_wardrobe.by_percentage(bare, heroes_wardrobe.general(attribute), share))
    return total


def changed(game):
    game.push("GC_Update_PetList", {"pet": beast(game)})
    heroes.push_all(game)


def row_to_compound(id):
    """The row of a soul from which the next level can be made."""
    row = table("FlagTemplateVO").get(id)
    if not row or row.flagLv >= TOP_LEVEL:
        raise Refused()
    return row


def replace_if_gone(game, row):
    """A place whose soul was used up gets the new one."""
    if count_of(game, row.ID):
        return
    for place in PLACES:
        if beast(game)[place] == row.ID:
            beast(game)[place] = row.composeFlagID
            changed(game)


@rule
def CG_Compose_Flag(game, request):
    """What is missing is bought."""
    row = row_to_compound(request.flagcodeid)
    used = min(row.flagNum, count_of(game, row.ID))
    if not used:
        raise Refused()
    game.pay(PRICE, 0, (row.flagNum - used) * row.buyItemCount)
    game.pay(Kind.flag, row.ID, used)
    game.give(Kind.flag, row.composeFlagID, 1)
    replace_if_gone(game, row)


@rule
def CG_Compose_All_Flag(game, request):
    if not privileges(game).synthesisAllOpen:
        raise Refused()
    owned = {soul["id"]: soul["count"] for soul in souls(game)}
    risen = []
    for id, row in sorted(table("FlagTemplateVO").items()):  # a soul's next level follows it
        made = owned.get(id, 0) // row.flagNum if row.flagLv < TOP_LEVEL else 0
        if made:
            owned[id] -= made * row.flagNum
            owned[row.composeFlagID] = owned.get(row.composeFlagID, 0) + made
            risen.append(row)
    if not risen:
        raise Refused()
    souls(game)[:] = [{"id": id, "count": count, "statusType": ADDED} for id, count in owned.items() if count]
    game.push("GC_Get_FlagList", {"flagList": souls(game)})
    for row in risen:
        replace_if_gone(game, row)


@rule
def CG_Install_Flag(game, request):
    """The beast carries one soul of a kind: another of it makes room."""
    row = table("FlagTemplateVO").get(request.flag1id)
    if not row or not count_of(game, row.ID) or not 1 <= request.position <= len(PLACES):
        raise Refused()
    for place in PLACES:
        worn = table("FlagTemplateVO").get(beast(game)[place])
        if worn and worn.flagMold == row.flagMold:
            beast(game)[place] = 0
    beast(game)[PLACES[request.position - 1]] = row.ID
    changed(game)
