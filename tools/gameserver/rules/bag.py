"""The items, equipment and equipment fragments in the bag."""
from kit import *
from rules import equipment_refining

EQUIPMENT_BAG, FRAGMENT_BAG, ITEM_BAG = 0, 1, 2
STAGE_NOTES = 1001  # an item
CHOSEN_GIFT = 2  # a gift's openType
FROM_GIFT = 6  # the type of a reward push
USES = {}  # what items do when they are used, by their id


def stacks(game, bag):
    if bag == EQUIPMENT_BAG:
        return game.fields("GC_Show_EquipBagInfo_List")["showEquipBagList"]
    if bag == FRAGMENT_BAG:
        return game.state("bag").setdefault("fragments", [])
    return game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"]


def held(game, bag, key):
    """The stack with this key that nobody wears."""
    for stack in stacks(game, bag):
        if stack["key"] == key and not stack.get("heroKey"):
            return stack
    raise Refused()


def is_plain(game, stack):
    """Neither worn nor, if it is equipment, strengthened or refined."""
    return not stack.get("heroKey") and not stack.get("lv") and not equipment_refining.is_refined(game, stack["key"])


def change_bag(game, bag, id, change):
    """Adds so many of a thing or takes them away, and tells the player."""
    id_field = "equipId" if bag == EQUIPMENT_BAG else "itemId"
    new = None if bag == EQUIPMENT_BAG else lambda: {"key": game.new_key()}
    stack, status = change_stack(game, stacks(game, bag), id_field, id, change, new,
                                 lambda stack: is_plain(game, stack))
    if new and change > 0:
        stack["getTime"] = now()  # what is added keeps the others fresh
    if bag == EQUIPMENT_BAG:
        game.push("GC_UpDate_EquipBagInfo_List",
                  {"bagType": bag, "statusType": status, "updateEquipBagList": [dict(stack)]})
    else:
        game.push("GC_UpDate_ItemBagInfo_List",
                  {"bagType": bag, "itemType": 0, "updateItemBagList": [stack | {"statusType": status}]})


def is_spoilt(game, id):
    """Some items keep for a time only."""
    lasts = table("ItemTemplateVO")[id].lasttime
    return lasts > 0 and any(stack["itemId"] == id and stack.get("getTime", 0) + lasts <= now() for stack in stacks(game, ITEM_BAG))


@holding(Kind.NormalItem, Kind.GoodieBag, Kind.ExpItem, Kind.HeroGiftBag, Kind.InstanceMaterial, Kind.SyntheseItem,
         Kind.HeroAdvanceItem, Kind.TimeItem, Kind.YuhunGift)
def items(game, kind, id, change):
    change_bag(game, ITEM_BAG, id, change)


@holding(Kind.HeroExp)
def stage_notes(game, kind, id, change):
    """What heroes learn is paid from the bag."""
    change_bag(game, ITEM_BAG, STAGE_NOTES, change)


@holding(Kind.EquipmentAndDebris)
def equipment(game, kind, id, change):
    change_bag(game, FRAGMENT_BAG if table("EquipTemplateVO")[id].fragment else EQUIPMENT_BAG, id, change)


@at_login
def GC_Show_ItemBagInfo_List(game):
    for bag in FRAGMENT_BAG, ITEM_BAG:
        yield {"bagType": bag, "showItemBagList": stacks(game, bag)}


def use(*ids):
    """function(game, id, count) does what these items are for, if they are no gifts. It may return rewards, which are shown."""
    return lambda function: USES.update(dict.fromkeys(ids, function))


def open_gifts(game, key, count):
    """Takes them out of the bag and returns their gift row."""
    item = table("ItemTemplateVO")[held(game, ITEM_BAG, key)["itemId"]]
    if count < 1 or not item.use or item.useID not in table("giftTemplateVO"):
        raise Refused()
    game.pay(Kind.NormalItem, item.itmeID, count)
    return table("giftTemplateVO")[item.useID]


@rule
def CG_UseItem_BagInfo(game, request):
    item = table("ItemTemplateVO")[held(game, ITEM_BAG, request.itemKey)["itemId"]]
    if game.fields("GC_Loading_Role", "roleInfoBean")["lv"] < item.uselevel:
        raise Refused()
    if item.type == Kind.SyntheseItem:
        if request.count < 1 or not item.syntheticID:
            raise Refused()
        game.pay(item.type, item.itmeID, item.synthetic * request.count)
        made = game.give(Kind.NormalItem, item.syntheticID, request.count)
        yield "GC_Sys_Reward", {"type": FROM_GIFT, "rewardList": [made]}
        return
    if item.itmeID in USES and request.count > 0:
        game.pay(item.type, item.itmeID, request.count)
        if rewards := USES[item.itmeID](game, item.itmeID, request.count):
            yield "GC_Sys_Reward", {"type": FROM_GIFT, "rewardList": rewards}
        return
    gift = open_gifts(game, request.itemKey, request.count)
    if gift.openType == CHOSEN_GIFT:
        raise Refused()
    rewards = game.give_all((kind, id, count * request.count) for kind, id, count in gift.rewards)
    yield "GC_Sys_Reward", {"type": FROM_GIFT, "rewardList": rewards}


@rule
def CG_UseItem_GiveItem(game, request):
    gift = open_gifts(game, request.itemKey, 1)
    chosen = [reward for reward in gift.rewards if tuple(reward[:2]) == (request.itemType, request.itemId)]
    if not chosen:
        raise Refused()
    rewards = game.give_all(chosen[:1])
    yield "GC_UseItem_GiveItem", {"code": 1}
    yield "GC_Sys_Reward", {"type": FROM_GIFT, "rewardList": rewards}


@rule
def CG_BatchSell_BagInfo(game, request):
    for sold in request.sellBagList:
        item = table("ItemTemplateVO")[held(game, ITEM_BAG, sold["key"])["itemId"]]
        if sold["bagType"] != ITEM_BAG or sold["count"] < 1 or not item.isSale:
            raise Refused()
        game.pay(Kind.NormalItem, item.itmeID, sold["count"])
        game.give(Kind.Silver, 0, item.recyclingPrice * sold["count"])
