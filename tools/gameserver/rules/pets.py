"""The player's pet, which grows by feeding, and its costumes."""
import random

from kit import *
from rules import bag, heroes, heroes_helpers

ON, ENDED = 1, 2  # whether the client goes on feeding by itself
FULLY_GROWN, TO_STAR = 0, 1  # what full wishes bring: a row's upgradeType
BY_ITEMS = 1  # a costume's unlock
SPOILT = -9010  # a row of the error table
FIRST_COSTUME = 100  # rows of the pets' table above this id are costumes
WITHOUT_COSTUME = 4  # as many of the others put no costume on their pets as there are costumes
FIRST_FED, STAR = 45, 12  # the heroes' level at which others begin to feed theirs, and the levels for each star


def pet(game):
    """The player's. Feeding it adds wishes, and enough of them make it grow. Wishes are forgotten some time after the first of them;
    a grown pet may have earned a costume."""
    state = game.fields("GC_Show_Pet_Info")
    row = table("PetTemplateVO")[state["id"]]
    if state["wishNum"] and now() >= state["lastTime"] + row.cleaningTime:
        state["wishNum"] = 0
    earned = [each.ID for each in table("PetTemplateVO").rows if each.ID > FIRST_COSTUME and each.unlock != BY_ITEMS
              and table("PetTemplateVO")[each.parameter1].sacredLv <= row.sacredLv]
    state["fashionDress"] += [id for id in earned if id not in state["fashionDress"]]
    state["fight"] = heroes.pet_power(row)
    return state


def brought(game):
    """The one at the side of the player's heroes, as a RolePet."""
    if not heroes_helpers.pet(game):
        return {}
    state = pet(game)
    return {"petId": state["id"], "dressId": state["onFashionDressId"], "battleValue": state["fight"]}


def beside(team):
    """The one that somebody else has raised along with such heroes."""
    level = max((hero["lv"] for hero in team), default=0)
    if level < FIRST_FED:
        return {}
    id, lot = (level - FIRST_FED) // STAR + 1, random.Random(f"pet {team[0]['key']}")
    costumes = [0] * WITHOUT_COSTUME + [row.ID for row in table("PetTemplateVO").rows if row.ID > FIRST_COSTUME]
    return {"petId": id, "dressId": lot.choice(costumes), "battleValue": heroes.pet_power(table("PetTemplateVO")[id])}


@at_login
def GC_Show_Pet_Info(game):
    yield pet(game)


@rule
def CG_Show_Pet_Info(game, request):
    yield "GC_Show_Pet_Info", pet(game)


def meal(row):
    """What feeding costs."""
    if row.upgradeType == TO_STAR:
        return row.starUpType, row.starUpID, row.starUpNum
    return row.advancedType, row.advancedId, row.advancedNum


@rule
def CG_Pet_Up(game, request):
    """The client shows the growth first, and then asks for the pet that has come of it."""
    state = pet(game)
    row = table("PetTemplateVO")[state["id"]]
    if row.upgradeType == FULLY_GROWN:
        raise Refused()
    kind, id, count = meal(row)
    if kind == Kind.NormalItem and bag.is_spoilt(game, id):
        raise Refused(SPOILT)
    game.pay(kind, id, count)
    luck = random.randrange(constants().chance)
    critical = row.rate2 if luck < row.critChance2 else row.rate1 if luck < row.critChance1 else 0
    gain, full = row.blessingValue * max(1, critical), row.thresholdValueOfBlessing
    if not state["wishNum"]:
        state["lastTime"] = now()
    state["wishNum"] += gain
    is_full = state["wishNum"] >= full
    if is_full:
        state.update(id=state["id"] + 1, wishNum=state["wishNum"] - full, lastTime=now())
        if table("PetTemplateVO")[state["id"]].upgradeType == FULLY_GROWN:
            state["wishNum"] = 0
        heroes.push_all(game)
    yield "GC_Pet_Up", {"type": ENDED if is_full else ON, "crit": critical, "id": state["id"], "full": int(is_full),
                        "wishNum": gain, "nowWishNum": state["wishNum"], "fight": pet(game)["fight"]}


@rule
def CG_Pet_Unlock_Dress(game, request):
    row, state = table("PetTemplateVO").get(request.fashionDressId), pet(game)
    if not row or row.ID <= FIRST_COSTUME or row.unlock != BY_ITEMS or row.ID in state["fashionDress"]:
        raise Refused()
    game.pay(Kind.NormalItem, row.parameter1, row.parameter2)
    state["fashionDress"].append(row.ID)
    yield "GC_Pet_Unlock_Dress"
    yield "GC_Show_Pet_Info", state


@rule
def CG_Pet_Change_Dress(game, request):
    """Asked for the one that it wears, the pet takes it off."""
    state = pet(game)
    if request.fashionDressId not in state["fashionDress"]:
        raise Refused()
    worn = state["onFashionDressId"] == request.fashionDressId
    state["onFashionDressId"] = 0 if worn else request.fashionDressId
    yield "GC_Pet_Change_Dress"
    yield "GC_Show_Pet_Info", state
