"""What things are worth in gems, as the shops sell them at their cheapest."""
from kit import Kind
from game_tables import table
from rules import shop

BLANK_SCRAPS = 2900  # an item, which becomes scraps of anybody


def inside(kind, id):
    """What an item is opened for: all of it, or the first of what one can choose."""
    item = table("ItemTemplateVO").get(id) if kind == Kind.NormalItem else None
    gift = table("giftTemplateVO").get(item.useID) if item else None
    return gift.rewards[:1] if gift and gift.openType else gift.rewards if gift else []


def prices():
    """Of single things."""
    found = {(Kind.Diamond, 0): 1}
    sold = [(row.itemType, row.itemID, row.theNumber, row.originalPrice)
            for row in table("PvPshopTemplateVO").where(sellType=Kind.Diamond) if row.shopType != shop.GIFT_SHOP]
    sold += [(row.itmeType, row.itmeID, row.theNumber, row.price) for row in table("TumblingShopTemplateVO").where(coinType=Kind.Diamond)
             if row.itmeType == Kind.Silver]  # which no other shop sells
    for kind, id, count, price in sold:
        for kind, id, each in [(kind, id, 1), *inside(kind, id)]:
            found[kind, id] = min(price / count / each, found.get((kind, id), price))
    return found


PRICES = prices()


def worth(kind, id, count):
    """0 for what no shop sells."""
    if kind == Kind.HeroDebris:
        kind, id = Kind.NormalItem, BLANK_SCRAPS
    if kind in (Kind.Diamond, Kind.Silver):
        id = 0
    if (kind, id) in PRICES:
        return PRICES[kind, id] * count
    return sum(worth(*each, number * count) for *each, number in inside(kind, id))
