"""The items in the bag."""
from kit import *

ITEM_BAG = 2
REMOVED, ADDED, CHANGED = 0, 1, 2


@holding(Kind.NormalItem, Kind.GoodieBag, Kind.ExpItem, Kind.HeroGiftBag, Kind.InstanceMaterial, Kind.SyntheseItem,
         Kind.HeroAdvanceItem, Kind.TimeItem, Kind.YuhunGift)
def items(game, kind, id, change):
    bag = game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"]
    stack, status = next((stack for stack in bag if stack["itemId"] == id), None), CHANGED
    if not stack:
        stack, status = {"key": game.new_key(), "itemId": id, "count": 0, "getTime": now()}, ADDED
        bag.append(stack)
    stack["count"] += change
    if stack["count"] < 0:
        raise Refused(NOT_ENOUGH)
    if stack["count"] == 0:
        bag.remove(stack)
        status = REMOVED
    game.push("GC_UpDate_ItemBagInfo_List",
              {"bagType": ITEM_BAG, "updateItemBagList": [stack | {"statusType": status}]})
