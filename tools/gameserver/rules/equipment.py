"""Strengthening, refining ("succinct" in messages), compounding and recasting equipment. Wearing it is in heroes_gear.py."""
import random

from kit import *
from rules import bag, equipment_levels, equipment_refining, heroes_gear, heroes_wardrobe
from rules.role import invest, privileges, role

QUICK_STEPS, CRITICAL_ODDS = 5, 0.2  # levels at once, and how likely one brings another
MONEY = {2: Kind.Silver, 3: Kind.Diamond}  # that a way of refining costs beside its stones
ROLLS = {1: (-4, 8), 2: (-2, 10), 3: (0, 12)}  # the change by each way of refining, in hundredths of the attribute's limit
KEEP_RECAST = 2  # what a request says of the new camp


def find(kind, key):
    piece = kind.find(key)
    if not piece:
        raise Refused()
    return piece


def refresh_wearer(game, piece):
    if piece.get("heroKey"):
        heroes_gear.announce(game, piece["heroKey"])


def changed(game, kind, piece):
    kind.push(piece)
    refresh_wearer(game, piece)


def levels(piece_row):
    """(level, total experience at which it begins, what it gives as material), ascending."""
    total = 0
    for row in sorted(table("EquipmentMoneyTemplateVO").where(weaponsGrade=piece_row.grade), key=lambda row: row.theLevel1):
        yield row.theLevel1, total, row.spendMoney
        total += row.spendExe


def level_of(kind, piece, highest=None):
    reached = [level for level in levels(kind.row(piece)) if level[1] <= piece.get("totalStrengExp", 0)
               and (highest is None or level[0] <= highest)]
    return reached[-1] if reached else (0, 0, 0)


def consume(game, kind, target, keys, items):
    """Uses up other pieces and items. Returns the experience that the materials give."""
    experience = 0
    for key in keys:
        piece = find(kind, key)
        if piece is target or piece.get("heroKey"):
            raise Refused()
        experience += level_of(kind, piece)[2] + piece.get("curStrengExp", 0)
        kind.remove(piece)
    for item in items:
        row = next((row for row in table("ItemExeTemplateVO").rows if row.ItemId == item["rewardId"]), None)
        if not row:
            raise Refused()
        game.pay(Kind.ExpItem, item["rewardId"], item["rewardCount"])
        experience += row.exe * item["rewardCount"]
    return experience


def feed(game, kind, piece, keys, items):
    """Strengthens a piece with what it is given."""
    row = kind.row(piece)
    if piece.get("strengLv", 0) >= row.maxStar:
        raise Refused()
    experience = consume(game, kind, piece, keys, items)
    if not experience:
        raise Refused()
    game.pay(Kind.Silver, 0, experience * constants().equipMoneyRate)
    piece["totalStrengExp"] = piece.get("totalStrengExp", 0) + experience
    level, begins, _ = level_of(kind, piece, row.maxStar)
    piece["strengLv"], piece["curStrengExp"] = level, piece["totalStrengExp"] - begins
    changed(game, kind, piece)


def pay_for_level(game, stock, piece):
    if piece.get("lv", 0) >= 2 * role(game)["lv"]:
        raise Refused()
    equipment_levels.pay_for_next(game, stock, piece)


@rule
def CG_Streng_Equip(game, request):
    """Pieces of a class take materials; the bag's take gold for one level."""
    pieces, stock = heroes_gear.equipment_kinds(game)
    if pieces.find(request.equipKey):
        return feed(game, pieces, pieces.find(request.equipKey), request.equipKeyList, request.rewardDataList)
    piece = stock.single(find(stock, request.equipKey))
    pay_for_level(game, stock, piece)
    changed(game, stock, piece)


@rule
def CG_QuickStreng_Equip(game, request):
    """Several levels, as far as the gold goes. A critical one brings another for nothing, which may be critical itself."""
    stock = heroes_wardrobe.BagEquipment(game)
    piece, criticals, paid = stock.single(find(stock, request.equipKey)), 0, 0
    before = piece.get("lv", 0)
    for step in range(QUICK_STEPS):
        try:
            pay_for_level(game, stock, piece)
        except Refused:
            if step == 0:
                raise
            break
        paid += 1
        while privileges(game).strengthenCrit and piece["lv"] < 2 * role(game)["lv"] and random.random() < CRITICAL_ODDS:
            piece["lv"] += 1
            criticals += 1
            if not privileges(game).repeatedlyCrit:
                break
    done_again(game, "CG_QuickStreng_Equip", paid - 1)
    changed(game, stock, piece)
    yield "GC_QuickStreng_Equip", {"critCount": criticals, "lvUp": piece["lv"] - before}


def pay_copies(game, id, count):
    """Only pieces that are not worn, strengthened or refined."""
    stock = heroes_wardrobe.BagEquipment(game)
    for piece in [piece for piece in stock.all() if piece["equipId"] == id and bag.is_plain(game, piece)]:
        taken = min(count, piece["count"])
        count -= taken
        if taken:
            stock.remove(piece, taken)
    if count:
        raise Refused(NOT_ENOUGH)


@rule
def CG_Compose_Equip(game, request):
    made = table("EquipTemplateVO").get(request.equipId)
    if not made or not made.originalID or request.count < 1:
        raise Refused()
    material = table("EquipTemplateVO")[made.originalID]
    game.pay(Kind.Silver, 0, material.spendMoney * request.count)
    pay_copies(game, material.equipID, material.materialNum * request.count)
    reward = game.give(Kind.EquipmentAndDebris, made.equipID, request.count)
    yield "GC_Compose_Equip"
    yield "GC_Sys_Reward", {"rewardList": [reward]}


@rule
def CG_Compose_BagInfo(game, request):
    """A piece of equipment, out of its fragments."""
    stack = bag.held(game, bag.FRAGMENT_BAG, request.itemFragmentKey)
    fragment = table("EquipTemplateVO")[stack["itemId"]]
    game.pay(Kind.EquipmentAndDebris, fragment.equipID, fragment.stack)
    piece = fragment.equipID // 100  # whose id begins those of its fragments
    game.give(Kind.EquipmentAndDebris, piece, 1)
    yield "GC_Compose_BagInfo", {"itemId": piece}


@rule
def CG_Succinct_Equip(game, request):
    """An attribute that is full does not change."""
    stock, mode = heroes_wardrobe.BagEquipment(game), table("SuccinctIDTemplateVO").get(request.type)
    piece = find(stock, request.equipKey)
    done, limits = equipment_refining.kept(game, request.equipKey), equipment_refining.limits(game, piece)
    stage = table("SuccinctslimitTemplateVO").get(done["grade"])
    may_repeat = request.times == 1 or request.times in (5, 10) and privileges(game)[f"times{request.times}"]
    if not mode or not limits or not may_repeat or stage and role(game)["lv"] < stage.succinctLimitLv:
        raise Refused()
    if equipment_refining.is_full(game, piece):
        raise Refused()
    prices = [(mode.itemType1, mode.itemID1, mode.itemNum1)]
    if request.type in MONEY:
        prices.append((MONEY[request.type], 0, mode.itemNum2))
    for kind, id, count in prices:
        invest(game, kind, id, count * request.times)
        equipment_refining.remember(game, request.equipKey, kind, id, count * request.times)
    stock.push(stock.single(piece))
    roll = equipment_refining.roll(game, request.equipKey)
    roll["succinctTimes"] += request.times
    for n, limit in enumerate(limits, 1):
        now = done[f"curValue{n}"]
        change = sum(random.randint(*ROLLS[request.type]) for _ in range(request.times)) * limit // 100
        roll[f"value{n}"] = max(-now, min(limit - now, change)) if now < limit else 0
    if not any(roll[f"value{n}"] for n in equipment_refining.VALUES):  # whoever pays gets something
        for n, limit in enumerate(limits, 1):
            roll[f"value{n}"] = min(1, limit - done[f"curValue{n}"])
    yield "GC_Succinct_Equip", {"equipCurSuccinct": roll}


@rule
def CG_SuccinctConfirm_Equip(game, request):
    stock = heroes_wardrobe.BagEquipment(game)
    piece = find(stock, request.equipKey)
    done, roll = equipment_refining.kept(game, request.equipKey), equipment_refining.roll(game, request.equipKey)
    if not any(roll[f"value{n}"] for n in equipment_refining.VALUES):
        raise Refused()
    stock.push(stock.single(piece))
    for n in equipment_refining.VALUES:
        done[f"curValue{n}"] += roll[f"value{n}"]
        roll[f"value{n}"] = 0
    refresh_wearer(game, piece)
    yield "GC_SuccinctConfirm_Equip", {"equipFinishSuccinct": done}


@rule
def CG_SuccinctPromotion_Equip(game, request):
    stock = heroes_wardrobe.BagEquipment(game)
    piece = find(stock, request.equipKey)
    row, done = stock.row(piece), equipment_refining.kept(game, request.equipKey)
    grade = done["grade"] + 1
    stage = table("SuccinctslimitTemplateVO").get(grade)
    prices = table("PromotionTemplateVO").where(equipType=row.grade, succinctStage=grade, isGold=row.isGold)
    if not stage or not prices or not equipment_refining.is_full(game, piece) or role(game)["lv"] < stage.succinctLimitLv:
        raise Refused()
    price = prices[0]
    spent = [(price.itmeType1, price.itmeID1, price.itmeNum1)]
    copies = sum(each["count"] for each in stock.all() if each["equipId"] == row.equipID and bag.is_plain(game, each))
    if copies >= price.equipNum:
        spent.append((Kind.EquipmentAndDebris, row.equipID, price.equipNum))
    else:
        spent.append((price.replaceItemType, price.replaceItemID, price.replaceItemNum))
    for more in table("PromotionadditionTemplateVO").where(equipID=row.equipID, succinctStage=grade):
        spent.append((Kind.EquipmentAndDebris, more.additionItemID, more.additionItemNum))
    for kind, id, count in spent:
        pay_copies(game, id, count) if kind == Kind.EquipmentAndDebris else invest(game, kind, id, count)
        equipment_refining.remember(game, request.equipKey, kind, id, count)
    done.update({"grade": grade} | {f"curValue{n}": 0 for n in equipment_refining.VALUES})
    refresh_wearer(game, piece)
    yield "GC_SuccinctPromotion_Equip", {"equipFinishSuccinct": done}


@rule
def CG_Recast_Equip(game, request):
    pieces = heroes_wardrobe.Pieces(game)
    piece = find(pieces, request.equipKey)
    if not piece.get("equipCamp") or pieces.row(piece).grade < constants().recastQuality:
        raise Refused()
    game.pay(Kind.NormalItem, constants().recastExpend, 1)
    others = [row.id for row in table("CountryTemplateVO").rows if row.id != piece["equipCamp"]]
    piece["recastCamp"] = random.choice(others)
    pieces.push(piece)


@rule
def CG_Update_Recast_Equip(game, request):
    pieces = heroes_wardrobe.Pieces(game)
    piece = find(pieces, request.equipKey)
    if not piece.get("recastCamp"):
        raise Refused()
    if request.type == KEEP_RECAST:
        piece["equipCamp"] = piece["recastCamp"]
    piece["recastCamp"] = 0
    changed(game, pieces, piece)
