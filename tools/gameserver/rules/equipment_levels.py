"""The levels of the bag's equipment: their price, and what those of a piece have cost."""
import functools

from kit import *


@functools.cache
def prices(grade, slot):
    """In gold, by level."""
    rows = (price.levels[slot - 1] for price in table("EquipMoneyTemplateVO").rows)
    return {level: money for row_grade, level, money in rows if row_grade == grade}


def prices_of(stock, piece):
    return prices(stock.row(piece).grade, stock.slot(piece))


def paid(game, stock, piece):
    """Lucky blows have cost nothing. The levels of a piece from before that was noted count in full."""
    known = game.state("strengthening").get(str(piece["key"]))
    return known if known is not None else sum(
        money for level, money in prices_of(stock, piece).items() if level <= piece.get("lv", 0))


def pay_for_next(game, stock, piece):
    before, price = paid(game, stock, piece), prices_of(stock, piece).get(piece.get("lv", 0) + 1, 0)
    game.pay(Kind.Silver, 0, price)
    game.state("strengthening")[str(piece["key"])] = before + price
    piece["lv"] = piece.get("lv", 0) + 1


def forget(game, piece):
    """Once that has come back."""
    game.state("strengthening").pop(str(piece["key"]), None)
