"""The smelter: it splits heroes and gear, or renews them, which takes them back to their first level. Either way what was spent on
them comes back, and can be seen before. A rebirth is a third way: it turns a hero back into copies of his first form, and then
the altar rests for a while."""
import collections

from kit import *
from rules import equipment_levels, equipment_refining, heroes, heroes_wardrobe

HERO, EQUIPMENT, ORNAMENT = 1, 2, 3  # as requests name them
PEARL = 14900  # the ornament that gives others experience
GEMS, ITEM = 1, 2  # what ends the wait after a rebirth


def merged(rewards):
    """(kind, id, count) of each thing once."""
    total = collections.Counter()
    for kind, id, count in rewards:
        total[int(kind), id] += count
    return [(kind, id, count) for (kind, id), count in total.items() if count > 0]


def shown(rewards):
    return [reward(*each) for each in rewards]


def chosen_heroes(game, order):
    keys = [each["key"] for each in order]
    if not keys or len(set(keys)) != len(keys):
        raise Refused()
    return [heroes.find(game, key) for key in keys]


def back_to_level_one(game, hero):
    if heroes.has_to_stay(game, hero, heroes.WEAKENED):
        raise Refused()
    game.state(heroes.LENT).pop(str(hero["key"]), None)
    hero.update(lv=1, stepLv=0)
    heroes.push_lowered(game, hero)


class Heroes:
    def __init__(self, game, order):
        self.game, self.things = game, chosen_heroes(game, order)

    def belongings(self):
        """What the heroes wear goes back into the bag."""
        return [worn for hero in self.things for worn in heroes_wardrobe.belongings(self.game, hero)]

    def row(self, hero):
        return table("ResolveTemplateVO")[table("HeroTemplateVO")[hero["heroId"]].star]

    def split_gain(self):
        return merged([reward for hero in self.things
                       for reward in [*self.row(hero).rewards, *heroes.training(self.game, hero)]])

    def split(self):
        if len(self.things) == len(heroes.owned(self.game)):
            raise Refused()
        heroes.use_up(self.game, self.things)

    def renewal_gain(self):
        return merged(reward for hero in self.things for reward in heroes.training(self.game, hero))

    def renewal_price(self):
        return sum(self.row(hero).heroRebirth for hero in self.things)

    def renew(self):
        """Unlike a reset, which is cheaper, it lets them wear what they wear."""
        for hero in self.things:
            back_to_level_one(self.game, hero)


class Gear:
    """Pieces that nobody wears. One is taken from a stack."""
    def __init__(self, game, order):
        self.game, self.kind = game, self.kind_class(game)
        self.things = [self.kind.find(each["key"]) for each in order]
        if not self.things or not all(self.things) or any(piece.get("heroKey") for piece in self.things) or len(
                {each["key"] for each in order}) != len(order):
            raise Refused()

    def belongings(self):
        return []

    def renewal_gain(self):
        return merged(reward for piece in self.things for reward in self.invested(piece))

    def renewal_price(self):
        return sum(table("ResolveTemplateVO")[self.kind.row(piece).grade].equipRebirth for piece in self.things)

    def renew(self):
        for piece in self.things:
            piece.update(self.plain)
            self.kind.push(piece)


class Equipment(Gear):
    kind_class, plain = heroes_wardrobe.BagEquipment, {"lv": 0}

    def invested(self, piece):
        yield Kind.Silver, 0, equipment_levels.paid(self.game, self.kind, piece)
        yield from equipment_refining.spent(self.game, piece["key"])

    def renew(self):
        super().renew()
        self.forget_costs()

    def forget_costs(self):
        for piece in self.things:
            equipment_levels.forget(self.game, piece)
            equipment_refining.forget(self.game, piece["key"])

    def split_gain(self):
        rows = [table("ResolveTemplateVO")[self.kind.row(piece).grade] for piece in self.things]
        return merged([(row.equipResolveItemType, row.equipResolveItemID, row.equipResolve) for row in rows]
                      + self.renewal_gain())

    def split(self):
        for piece in self.things:
            piece["count"] -= 1
            if not piece["count"]:
                self.kind.all().remove(piece)
            self.kind.push(piece, CHANGED if piece["count"] else REMOVED)
        self.forget_costs()


class Ornaments(Gear):
    kind_class, plain = heroes_wardrobe.Ornaments, {"lv": 0, "refinelv": 0}

    def pearls(self, piece):
        """(how many its experience makes, what is left)"""
        level = table("OrnamentsUpTemplateVO").where(grade=self.kind.row(piece).grade, lv=piece["lv"])
        return divmod(sum(row.totalExp for row in level) + piece.get("exp", 0), table("OrnamentsTemplateVO")[PEARL].exp)

    def invested(self, piece):
        """The experience comes back as pearls, which serve to strengthen another, and what each point of it has cost. What makes
        no whole pearl stays in the piece."""
        pearls, _ = self.pearls(piece)
        yield Kind.ornaments, PEARL, pearls
        yield Kind.Silver, 0, pearls * table("OrnamentsTemplateVO")[PEARL].exp
        for step in table("RefineTemplateVO").where(grade=self.kind.row(piece).grade):
            if step.refineLv <= piece["refinelv"]:
                yield Kind.Silver, 0, step.money
                yield step.itmeType, step.itmeID, step.itmeNum
                yield Kind.ornaments, piece["itemId"], step.ornaments

    def renew(self):
        for piece in self.things:
            piece["exp"] = self.pearls(piece)[1]
        super().renew()

    def split_gain(self):
        """Ornaments are only renewed, never split."""
        raise Refused()


def things(game, request):
    kinds = {HERO: Heroes, EQUIPMENT: Equipment, ORNAMENT: Ornaments}
    if request.smelter not in kinds:
        raise Refused()
    return kinds[request.smelter](game, request.smelterList)


@rule
def CG_Smelter_Show_Decompose(game, request):
    chosen = things(game, request)
    yield "GC_Smelter_Show_Decompose", {"rewardList": [*shown(chosen.split_gain()), *chosen.belongings()]}


@rule
def CG_Smelter_Show_Recover(game, request):
    chosen = things(game, request)
    yield "GC_Smelter_Show_Recover", {"rewardList": shown(chosen.renewal_gain())}


@rule
def CG_Smelter_Decompose(game, request):
    chosen = things(game, request)
    gain, belongings = chosen.split_gain(), chosen.belongings()
    chosen.split()
    rewards = game.give_all(gain) + belongings
    yield "GC_Smelter_Decompose"
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_Smelter_Recover(game, request):
    chosen = things(game, request)
    gain = chosen.renewal_gain()
    if not gain:
        raise Refused()
    game.pay(Kind.Diamond, 0, chosen.renewal_price())
    chosen.renew()
    rewards = game.give_all(gain)
    yield "GC_Smelter_Recover"
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_Hero_reset(game, request):
    hero, = chosen_heroes(game, [{"key": request.resetHeroKey}])
    gain = merged(heroes.training(game, hero))
    if not gain:
        raise Refused()
    game.pay(Kind.Diamond, 0, constants().resetHeroConsume)
    belongings = list(heroes_wardrobe.belongings(game, hero))
    heroes_wardrobe.strip(game, hero)
    back_to_level_one(game, hero)
    rewards = game.give_all(gain) + belongings
    yield "GC_Hero_reset", {"showHeroDetailedList": [hero]}
    yield "GC_Sys_Reward", {"rewardList": rewards}


def rest_after_rebirth(game):
    """The end of the wait on the server's clock; 0 without one."""
    end = game.state("rebirth").get("end", 0)
    return end if end > now() else 0


@at_login
def GC_Hero_Retrieve_Info(game):
    yield {"retrieveEndTime": rest_after_rebirth(game)}


@rule
def CG_Hero_Retrieve(game, request):
    hero, = chosen_heroes(game, [{"key": request.heroKey}])
    form, row = table("HeroTemplateVO")[hero["heroId"]], table("HeroRetrieveTemplateVO").get(request.heroRetrieveID)
    if rest_after_rebirth(game) or not row or (row.factionType, row.heroLevel) != (form.campType, form.star):
        raise Refused()
    if form.heroQuality != heroes_wardrobe.LEGENDARY or form.heroID == form.baseheroID:  # who is in his first form has nowhere to return to
        raise Refused()
    gain = merged([(Kind.Hero, form.baseheroID, row.heroNum), *row.returns, *heroes.training(game, hero)])
    belongings = list(heroes_wardrobe.belongings(game, hero))
    heroes.use_up(game, [hero])
    rewards = game.give_all(gain) + belongings
    game.state("rebirth")["end"] = now() + table("HeroRetrieveConsTemplateVO")[1].coolTime
    yield "GC_Hero_Retrieve"
    yield "GC_Hero_Retrieve_Info", {"retrieveEndTime": rest_after_rebirth(game)}
    yield "GC_Sys_Reward", {"rewardList": rewards}


@rule
def CG_Hero_Retrieve_Clear_Time(game, request):
    row, left = table("HeroRetrieveConsTemplateVO")[1], rest_after_rebirth(game) - now()
    units = -(-left // row.unitCoolTime)
    price = {GEMS: (Kind.Diamond, 0, row.unitConsumeNum), ITEM: (row.consumeType, row.consumeId, row.consumeNum)}
    if left <= 0 or request.consumeType not in price:
        raise Refused()
    kind, id, count = price[request.consumeType]
    if not 0 < units * count <= request.consumeNum:  # the price falls while the request is on its way
        raise Refused()
    game.pay(kind, id, units * count)
    game.state("rebirth")["end"] = 0
    yield "GC_Hero_Retrieve_Clear_Time", {"retrieveEndTime": 0}
