"""The mystery shop, and the black market that comes to town now and then: few offers, drawn by weight."""
import random

from kit import *
from rules.functions import is_open
from rules.role import privileges, role

SHOWN = 8  # offers at a time
DOT, FUNCTION = 23, 132
STAYS, FIGHTS = 60 * MINUTE, 12  # of the market: how long, and after how many fights it comes
# The names of each in messages, tables and privileges, and the currency that refreshes it.
SHOP = ("MysteryShop", "MysticalShop", "mysticalShop", Kind.Diamond)
MARKET = ("BlackMarketeer", "BlackMarket", "blackMarket", Kind.herosoul)


class Shelf:
    """One of the two, with the offers of the day."""

    def __init__(self, game, names):
        self.game, (self.name, goods, self.privilege, self.currency) = game, names
        self.goods, self.settings = table(goods + "TemplateVO"), table(goods + "SettingTemplateVO")[1]
        self.state, self.today = game.state(self.name), game.state(self.name + "_today", this_day)
        self.most_free = self.allowed("Free")
        self.state.setdefault("free", self.most_free)
        self.state.setdefault("since", now())
        came = max(now() - self.state["since"], 0) // self.settings.freeCD
        self.state["free"] = max(min(self.state["free"] + came, self.most_free), self.state["free"])
        self.state["since"] = now() if self.state["free"] >= self.most_free else self.state["since"] + came * self.settings.freeCD
        if "offers" not in self.today:
            self.draw()

    def allowed(self, what=""):
        return privileges(self.game)[self.privilege + what]

    def draw(self):
        useful = [row for row in self.goods.rows if row.lvmin <= role(self.game)["lv"]]
        drawn = sorted(useful, key=lambda row: random.random() ** (1 / row.weight), reverse=True)[:SHOWN]
        self.today["offers"] = [{"shopId": row.ID, "isBuy": 0} for row in sorted(drawn, key=lambda row: row.ID)]

    def refreshes(self):
        return self.allowed() - self.today.get("refreshed", 0)

    def shown(self, **more):
        state = self.state
        waits = state["since"] + self.settings.freeCD - now() if state["free"] < self.most_free else 0
        yield f"GC_Show_{self.name}", {"refreshTimes": self.refreshes(), "freeRefreshTimes": state["free"], "freecdTime": waits} | more
        yield f"GC_{self.name}_List", {f"{self.name}InfoList": self.today["offers"]}

    def refresh(self):
        """Free ones first, then those for a bell, then those for money."""
        settings, bells = self.settings, self.game.fields("GC_Show_ItemBagInfo_List")["showItemBagList"]
        if self.state["free"]:
            self.state["free"] -= 1
        elif self.refreshes() < 1:
            raise Refused()
        else:
            self.today["refreshed"] = self.today.get("refreshed", 0) + 1
            if sum(stack["count"] for stack in bells if stack["itemId"] == settings.itemID) >= settings.itemNum:
                self.game.pay(settings.itemType, settings.itemID, settings.itemNum)
            else:
                self.game.pay(self.currency, 0, settings.goldConsumption)
        self.draw()

    def buy(self, id, price):
        offer = next((each for each in self.today["offers"] if each["shopId"] == id), None)
        if not offer or offer["isBuy"]:
            raise Refused()
        row = self.goods[id]
        self.game.pay(row.coinType, 0, price(row))
        offer["isBuy"] = 1
        yield f"GC_Buy_{self.name}", {"shopid": id}
        yield "GC_Sys_Reward", {"rewardList": [self.game.give(row.itemType, row.itemID, row.itemNum)]}


@rule
def CG_Show_MysteryShop(game, request):
    yield from Shelf(game, SHOP).shown()


@rule
def CG_Refresh_MysteryShop(game, request):
    shelf = Shelf(game, SHOP)
    shelf.refresh()
    yield from shelf.shown()


@rule
def CG_Buy_MysteryShop(game, request):
    yield from Shelf(game, SHOP).buy(request.shopId, lambda row: row.price)


def stays(game):
    """Whether the market never leaves, which high VIP levels bring."""
    return int(is_open(game, FUNCTION) and privileges(game).blackMarketOpen)


def leaves(game):
    """When the market does, in milliseconds from now."""
    return STAYS if stays(game) else game.state("black_market").get("leaves", 0) - now()


def market(game):
    if leaves(game) <= 0:
        raise Refused(GONE)
    return Shelf(game, MARKET)


def market_shown(game, shelf):
    return shelf.shown(blackMarketeerResident=stays(game), blackMarketeercdTime=leaves(game))


@rule
def CG_Show_BlackMarketeer(game, request):
    yield from market_shown(game, market(game))


@rule
def CG_Refresh_BlackMarketeer(game, request):
    shelf = market(game)
    shelf.refresh()
    yield from market_shown(game, shelf)


@rule
def CG_Buy_BlackMarketeer(game, request):
    yield from market(game).buy(request.shopId, lambda row: row.price * row.discount // WHOLE if row.discount else row.price)


@dot(DOT)
def market_is_here(game):
    return leaves(game) > 0


@after("CG_War_Report", "CG_War_Sweeps")
def bring_market(game, name):
    """Where it stays, it has new goods as often as it would come."""
    state = game.state("black_market")
    if not is_open(game, FUNCTION) or leaves(game) > 0 and not stays(game):
        return
    state["fights"] = state.get("fights", 0) + 1
    if state["fights"] < FIGHTS:
        return
    state["fights"] = 0
    Shelf(game, MARKET).draw()
    if not stays(game):
        state["leaves"] = now() + STAYS
        game.push("GC_War_BlackMarketeer")
