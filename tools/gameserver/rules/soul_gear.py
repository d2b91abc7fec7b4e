"""Soul stones: worn by heroes, strengthened, sold, and exchanged for."""
import random

from clock import until_day
from kit import *
from rules import heroes, heroes_gear, role
from rules.soul_gear_stones import TAKEN_OFF, grown, owned, pool, row_of

ALL, GAINED, DRESSED, LOCKED, STRENGTHENED = 1, 2, 4, 6, 7  # what an answer tells of its stones, as TAKEN_OFF does
LOCK, NO_LOCK = 1, 2  # isLock
POUCH_IS_FULL = -1020  # a row of the error table
EXPERIENCE_STONE = 99  # the typeID of stones that only strengthen others
DRAWS_A_DAY = 5
MIXED = 3  # assistant attributes of a new stone at most
FINE = 4  # stars that a chosen stone has at least
RARER = 2  # how many times as often a draw brings a stone of one star less


def find(game, key):
    for stone in owned(game):
        if stone["yuhunKey"] == key:
            return stone
    raise Refused()


def find_all(game, keys):
    if not keys or len(set(keys)) != len(keys):
        raise Refused()
    return [find(game, key) for key in keys]


def level_row(stone, level):
    row = row_of(stone)
    return next(iter(table("SecStoneLvlTemplateVO").where(starLv=row.starLv, lv=level, wareHouseId=row.wareHouseId)), None)


def experience_from(stone):
    """What another stone gains by this one. Its way to the next level counts like the levels behind it."""
    row, following = (level_row(stone, stone["yuhunLv"] + more) for more in (0, 1))
    if not following or not row.currentLvlUpExp:
        return row.provideExp
    return row.provideExp + (following.provideExp - row.provideExp) * stone["yuhunExp"] // row.currentLvlUpExp


def rolled(row):
    return random.randint(*map(int, row.valueArr.split(",")))


def unlock(stone):
    """A new assistant attribute, or a higher one if the stone has four."""
    attributes, rows = stone.setdefault("assistantAddAtt", []), table("SecStoneAssistantProTemplateVO").rows
    if len(attributes) >= 4:
        grows = random.choice(attributes)
        grows["attvalue"] += rolled(table("SecStoneAssistantProTemplateVO")[grows["attid"]])
        return
    others = [row for row in rows if row.pro not in {each["attid"] for each in attributes}]
    row = random.choices(others, [row.appearOdds for row in others])[0]
    attributes.append({"attid": row.pro, "atttype": row.type, "attvalue": rolled(row)})


def push(game, status, stones):
    game.push("GC_Show_YuhunDetail", {"status": status, "yuhunInfoBean": [dict(stone) for stone in stones]})


@at_login
def GC_Show_YuhunDetail(game):
    """A player's file needs only yuhunKey and yuhunCode of each stone."""
    yield {"status": ALL, "yuhunInfoBean": [grown(stone) for stone in owned(game)]}


def check_room(game):
    """Where the player asks for stones. What is won comes anyway. Those for experience have a pouch of their own."""
    forms = table("SecStoneConfigureTemplateVO")
    held = sum(forms[stone["yuhunCode"]].typeID != EXPERIENCE_STONE for stone in owned(game))
    if held >= constants().bagMaximumNum + role.privileges(game).secStoneBagNum:
        raise Refused(POUCH_IS_FULL)


@holding(Kind.Yuhun)
def stones(game, kind, id, change):
    if change < 0:
        raise Refused()
    gained = []
    for _ in range(change):
        stone = {"yuhunKey": game.new_key(), "yuhunCode": id, "yuhunLv": 0, "yuhunExp": 0, "heroKey": 0, "isLock": NO_LOCK,
                 "getTime": now(), "mainAddAtt": [], "assistantAddAtt": []}
        if kinds := pool(stone):
            main = random.choice(kinds)
            stone["mainAddAtt"] = [{"attid": main.pro, "atttype": main.type}]
            for _ in range(random.randint(1, MIXED)):
                unlock(stone)
        gained.append(grown(stone))
    owned(game).extend(gained)
    push(game, GAINED, gained)


@rule
def CG_Dress_Yuhun(game, request):
    heroes.find(game, request.heroKey)
    changed, wearers = [], [request.heroKey]
    for stone in find_all(game, request.yuhunKey):
        position = row_of(stone).position
        if not position:
            raise Refused()
        for worn in owned(game):
            if worn["heroKey"] == request.heroKey and row_of(worn).position == position:
                worn["heroKey"] = 0
                changed.append(worn)
        wearers.append(stone["heroKey"])
        stone["heroKey"] = request.heroKey
        changed.append(stone)
    push(game, DRESSED, changed)
    heroes_gear.announce(game, *wearers)


@rule
def CG_Unsnatch_Yuhun(game, request):
    taken = find_all(game, request.yuhunKey)
    if not request.heroKey or any(stone["heroKey"] != request.heroKey for stone in taken):
        raise Refused()
    for stone in taken:
        stone["heroKey"] = 0
    push(game, TAKEN_OFF, taken)
    heroes_gear.announce(game, request.heroKey)


@rule
def CG_Lock_Yuhun(game, request):
    stone = find(game, request.yuhunKey)
    stone["isLock"] = request.type
    push(game, LOCKED, [stone])


@rule
def CG_Strengthen_Yuhun(game, request):
    stone, eaten = find(game, request.yuhunKey), find_all(game, request.consumeYuhunKeyList)
    limit = constants().yuhunLevelLimit
    if (len(eaten) > constants().yuHunStrengthOnceUseMax or stone in eaten or stone["yuhunLv"] >= limit
            or any(each["heroKey"] or each["isLock"] == LOCK for each in eaten)):
        raise Refused()
    game.pay(Kind.Silver, 0, sum(level_row(each, each["yuhunLv"]).goldCoinsNum for each in eaten))
    stone["yuhunExp"] += sum(map(experience_from, eaten))
    unlocking = {int(level) for level in constants().yuhunUnlockPro.split("|")}
    while stone["yuhunLv"] < limit and stone["yuhunExp"] >= (needed := level_row(stone, stone["yuhunLv"]).currentLvlUpExp):
        stone["yuhunExp"] -= needed
        stone["yuhunLv"] += 1
        if stone["yuhunLv"] in unlocking:
            unlock(stone)
    if stone["yuhunLv"] == limit:
        stone["yuhunExp"] = 0
    for each in eaten:
        owned(game).remove(each)
    push(game, STRENGTHENED, [grown(stone), *eaten])
    heroes_gear.announce(game, stone["heroKey"])


@rule
def CG_Sell_Yuhun(game, request):
    sold = find_all(game, request.yuHunIdList)
    if len(sold) > constants().secStoneSaleNum or any(stone["heroKey"] or stone["isLock"] == LOCK for stone in sold):
        raise Refused()
    for stone in sold:
        row = row_of(stone)
        # A price's id strings together what it is for.
        price = table("SecStoneSaleTemplateVO").get(int(f"{row.typeID}{row.position}{row.starLv}{stone['yuhunLv']:02}"))
        if price:
            game.give(price.saleType, 0, price.saleNum)
        owned(game).remove(stone)
    yield "GC_Sell_Yuhun", {"state": 1, "yuHunIdList": list(request.yuHunIdList)}


def draws(game):
    state = game.state("soulGearShop")
    if state.get("day") != this_day():
        state.update(day=this_day(), left=DRAWS_A_DAY)
    return state


@rule
def CG_Get_YuhunShop_Info(game, request):
    yield "GC_Get_YuhunShop_Info", {"buyTimes": draws(game)["left"], "interval": until_day(this_day() + 1)}


@rule
def CG_Draw_Yuhun(game, request):
    """Without a set and a position both are drawn, too."""
    check_room(game)
    forms, by_lot = table("SecStoneConfigureTemplateVO"), not request.yuhunType
    if by_lot:
        if not draws(game)["left"]:
            raise Refused()
        draws(game)["left"] -= 1
        game.pay(Kind.NormalItem, constants().secStoneRandomMaterialID, constants().secStoneRandomMaterialQuantity)
        chosen = [row for row in forms.rows if row.typeID != EXPERIENCE_STONE]
    else:
        chosen = [row for row in forms.where(typeID=request.yuhunType, position=request.yuhunPos) if row.starLv >= FINE]
        if not chosen or request.yuhunType == EXPERIENCE_STONE:
            raise Refused()
        game.pay(Kind.NormalItem, constants().secStoneAdvancedMaterialID, constants().secStoneAdvancedMaterialQuantity)
    game.give(Kind.Yuhun, random.choices(chosen, [RARER ** -row.starLv for row in chosen])[0].id, 1)
    yield "GC_Draw_Yuhun", {"roleId": role.role(game)["roleKey"], "yuhunInfoBean": [dict(owned(game)[-1])]}
