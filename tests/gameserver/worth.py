"""What things are worth in gems, and what the shops take for them."""
from fractions import Fraction

from kit import WHOLE, Kind
from game_tables import table
from rules import festival_board, shop

BLANK_SCRAPS = 2900  # an item, which becomes scraps of anybody
# Those of heroes with fewer stars come from many stages, and the other coins' shops price them so beside a Grand Ticket.
GREAT_STAR, PLAIN_SCRAPS = 50000, 25

# The goods of each shop and what pays for them, as columns or, where it is always gems, None; the price, and what it is said to be usually.
SHOPS = {
    "PvPshopTemplateVO": ("itemType itemID theNumber", "sellType", lambda row: (row.originalPrice, row.price)),
    "OnSaleShopTemplateVO": ("itemType itemID theNumber", "coinType", lambda row: (row.price, row.price)),
    "MysticalShopTemplateVO": ("itemType itemID itemNum", "coinType", lambda row: (row.price, row.originalPrice)),
    "BlackMarketTemplateVO": ("itemType itemID itemNum", "coinType", lambda row: (row.price * (row.discount or WHOLE) // WHOLE, row.price)),
    "TumblingShopTemplateVO": ("itmeType itmeID theNumber", "coinType", lambda row: (row.price, row.price)),
    "TreasureTemplateVO": ("itmeType itmeID itmeNum", None, lambda row: (row.agioPrice, row.price)),
    "treasureShopTemplateVO": ("itemType itemId itemCount", "shopType", lambda row: (row.payShop, row.payShop * WHOLE // (row.discount or WHOLE))),
    "lampShopTemplateVO": ("itemType itemID theNumber", "sellType", lambda row: (row.price * (row.discount or WHOLE) // WHOLE, row.price)),
    "GrowupPackTemplateVO": ("rewardType rewardID rewardNum", None, lambda row: (row.pay, row.pay * WHOLE // (WHOLE - row.discount))),
    "GiftsTemplateVO": ("rewards", "coinType", lambda row: (row.costitemNum, row.costitemNum)),
}


def offers(currency=Kind.Diamond):
    """(place, things, price, usual price) of all that the shops sell for it."""
    for name, (goods, paid_in, prices) in SHOPS.items():
        for row in table(name).rows:
            if row[paid_in] == currency if paid_in else currency == Kind.Diamond:
                things = row.rewards if goods == "rewards" else [tuple(row[column] for column in goods.split())]
                yield (name, next(iter(row.values()))), things, *prices(row)


def inside(kind, id):
    """What an item is opened for: all of it, or the first of what one can choose."""
    item = table("ItemTemplateVO").get(id) if kind == Kind.NormalItem else None
    gift = table("giftTemplateVO").get(item.useID) if item else None
    return gift.rewards[:1] if gift and gift.openType else gift.rewards if gift else []


def prices():
    """Of single things: what the market takes, and for what it lacks the lowest usual price of the other shops."""
    found = {(Kind.Diamond, 0): 1, (Kind.ZillionaireDice, 0): festival_board.rules().dicepRice}
    market = {row.ID for row in table("PvPshopTemplateVO").rows if row.shopType != shop.GIFT_SHOP}
    elsewhere = {}
    for (place, row), things, _, price in offers():
        if place == "PvPshopTemplateVO" and row in market:
            (kind, id, count), = things
            for kind, id, each in [(kind, id, 1), *inside(kind, id)]:
                found[kind, id] = min(Fraction(price, count * each), found.get((kind, id), price))
        elif len(things) == 1 and not inside(*things[0][:2]):
            (kind, id, count), = things
            elsewhere[kind, id] = min(Fraction(price, count), elsewhere.get((kind, id), price))
    return elsewhere | found


PRICES = prices()


def worth(kind, id, count):
    """0 for what no shop sells. A hero is worth the scraps that call him."""
    if kind == Kind.Hero:
        kind, id = Kind.HeroDebris, table("HeroTemplateVO")[id].fragmentID
        count *= table("HeroFragmentTemplateVO")[id].synthesis
    if kind == Kind.HeroDebris:
        if table("HeroFragmentTemplateVO")[id].star < GREAT_STAR:
            return PLAIN_SCRAPS * count
        kind, id = Kind.NormalItem, BLANK_SCRAPS
    if kind in (Kind.Diamond, Kind.Silver):
        id = 0
    if (kind, id) in PRICES:
        return PRICES[kind, id] * count
    return sum(worth(*each, number * count) for *each, number in inside(kind, id))
