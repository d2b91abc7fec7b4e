"""Ornaments and their pieces: how they come and go, grow and are composed. The raids for pieces are in ornaments_raids.py."""
from kit import *
from rules import heroes_gear, heroes_wardrobe
from rules.role import role

FIRST_PIECE = 100_000  # ornament N has the pieces N * 100 + 1 and up
EXPERIENCE = 7  # the slot of those that only serve as material
MOST_MATERIALS = 5
RARE_GRADE = 2  # which can be refined less often


def pieces(game):
    return game.fields("GC_Get_OrnamentsChipInfo_List")["updateOrnamentsChipList"]


def piece_count(game, id):
    return sum(stack["count"] for stack in pieces(game) if stack["code"] == id)


def pieces_of(row):
    return [row.ornamentsID * 100 + place for place in range(1, row.stack + 1)]


def change_pieces(game, id, change):
    stack, status = change_stack(game, pieces(game), "code", id, change)
    game.push("GC_UpDate_OrnamentsChipInfo_List", {"statusType": status, "updateOrnamentsChipList": [dict(stack)]})


def push_ornaments(game, status, ornaments):
    game.push("GC_UpDate_OrnamentsInfo_List",
              {"statusType": status, "updateOrnamentsList": [dict(each) for each in ornaments]})


def remove(game, ornaments):
    owned = heroes_wardrobe.Ornaments(game).all()
    for each in ornaments:
        owned.remove(each)
    push_ornaments(game, REMOVED, ornaments)


def is_untouched(ornament):
    return not any(ornament.get(field) for field in ("heroKey", "lv", "refinelv", "exp"))


@holding(Kind.ornaments)
def ornaments(game, kind, id, change):
    """Only copies that nobody has worked on are ever taken."""
    if id >= FIRST_PIECE:
        return change_pieces(game, id, change)
    owned = heroes_wardrobe.Ornaments(game).all()
    if change < 0:
        spare = [each for each in owned if each["itemId"] == id and is_untouched(each)]
        if len(spare) < -change:
            raise Refused(NOT_ENOUGH)
        return remove(game, spare[:-change])
    gained = [{"key": game.new_key(), "itemId": id, "lv": 0, "refinelv": 0, "exp": 0, "heroKey": 0}
              for _ in range(change)]
    owned.extend(gained)
    push_ornaments(game, ADDED, gained)


@rule
def CG_Streng_Compose(game, request):
    row = table("OrnamentsTemplateVO").get(request.ornamentsCode)
    if not row or not row.stack:
        raise Refused()
    for id in pieces_of(row):
        game.pay(Kind.ornaments, id, 1)
    game.give(Kind.ornaments, row.ornamentsID, 1)


def target_of(game, key):
    target = heroes_wardrobe.Ornaments(game).find(key)
    if not target or table("OrnamentsTemplateVO")[target["itemId"]].equipType == EXPERIENCE:
        raise Refused()
    return target


def level_rows(grade):
    return {row.lv: row for row in table("OrnamentsUpTemplateVO").where(grade=grade)}


def experience_of(ornament):
    row = table("OrnamentsTemplateVO")[ornament["itemId"]]
    return row.exp + level_rows(row.grade)[ornament.get("lv", 0)].totalExp + ornament.get("exp", 0)


def reachable_level(game, levels):
    """As far as the role's level allows."""
    allowed = [row.lv for row in levels.values() if row.LimitLv <= role(game)["lv"]]
    return min(max(allowed, default=0), constants().upperLimit)


@rule
def CG_Streng_Ornaments(game, request):
    """What is left at the highest level that is allowed stays, and counts when the ornament is strengthened again."""
    target, owned = target_of(game, request.ornamentsKey), heroes_wardrobe.Ornaments(game)
    levels = level_rows(owned.row(target).grade)
    reachable = reachable_level(game, levels)
    materials = [owned.find(key) for key in dict.fromkeys(request.materialList)]
    if target["lv"] >= reachable or not 1 <= len(materials) <= MOST_MATERIALS or any(
            not each or each is target or each.get("heroKey") for each in materials):
        raise Refused()
    gained = sum(map(experience_of, materials))
    game.pay(Kind.Silver, 0, gained)
    remove(game, materials)
    target["exp"] += gained
    while target["lv"] < reachable and target["exp"] >= levels[target["lv"] + 1].exp:
        target["lv"] += 1
        target["exp"] -= levels[target["lv"]].exp
    owned.push(target)
    heroes_gear.announce(game, target["heroKey"])


@rule
def CG_Refine_Ornaments(game, request):
    target, owned = target_of(game, request.ornamentsKey), heroes_wardrobe.Ornaments(game)
    grade, level = owned.row(target).grade, target["refinelv"] + 1
    step = next(iter(table("RefineTemplateVO").where(grade=grade, refineLv=level)), None)
    cap = constants().bluerefiningLimit if grade == RARE_GRADE else constants().refiningLimit
    if not step or level > cap or role(game)["lv"] < step.LimitLv:
        raise Refused()
    target["refinelv"] = level  # first, so that it is not taken for a spare copy of itself
    game.pay(Kind.Silver, 0, step.money)
    game.pay(step.itmeType, step.itmeID, step.itmeNum)
    game.pay(Kind.ornaments, target["itemId"], step.ornaments)
    owned.push(target)
    heroes_gear.announce(game, target["heroKey"])
