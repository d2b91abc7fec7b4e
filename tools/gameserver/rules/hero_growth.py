"""Levels, advances and stars of heroes."""
from kit import *
from rules import heroes

STAR_UP_REFUND = 26  # the type of a reward push


def cost_of_level(hero, advance):
    """A level that takes a second item is an advance."""
    star = table("HeroTemplateVO")[hero["heroId"]].star
    if hero["lv"] >= table("heroLimitTemplateVO")[star].levelLimit:
        raise Refused()
    cost = table("heroExpTemplateVO")[hero["lv"]]
    if bool(cost.material2) != advance:
        raise Refused()
    return cost


def one_level_on(game, hero, advance):
    return heroes.dressed(game, hero | {"lv": hero["lv"] + 1, "stepLv": hero.get("stepLv", 0) + advance})


def level_up(game, key, advance):
    hero = heroes.find(game, key)
    cost = cost_of_level(hero, advance)
    game.pay(cost.materialType, cost.materialID, cost.material)
    game.pay(cost.materialType2, cost.materialID2, cost.material2)
    game.pay(Kind.Silver, 0, cost.spendMoney)
    hero.update(one_level_on(game, hero, advance))
    heroes.push_heroes(game, [hero])


@rule
def CG_LevelUp_HeroInfo(game, request):
    level_up(game, request.key, advance=False)


@rule
def CG_UpStep_HeroInfo(game, request):
    level_up(game, request.key, advance=True)


@rule
def CG_Preview_HeroDetail(game, request):
    yield "GC_Preview_HeroDetail", {"showHeroDetailedList": one_level_on(game, heroes.find(game, request.heroKey), True)}


@rule
def CG_Lock_Hero(game, request):
    hero = heroes.find(game, request.heroKey)
    hero["lockHero"] = request.lockHero
    heroes.push_heroes(game, [heroes.dressed(game, hero)])


def spend_material(game, key, formula, slot):
    """A material hero is named by its id. Returns the owned hero that the key names, if it does."""
    hero = next((hero for hero in heroes.owned(game) if hero["key"] == key), None)
    row = table("HeroTemplateVO")[hero["heroId"]] if hero else table("materialHeroTemplateVO").get(key)
    if not row or hero and (hero["lockHero"] or hero["isTrial"]):
        raise Refused()
    if formula[f"heroID{slot}"]:
        fits = hero and hero["heroId"] == formula[f"heroID{slot}"]
    else:
        fits = row.star == formula[f"heroStar{slot}"] and formula[f"heroType{slot}"] in (0, row.campType)
    if not fits:
        raise Refused()
    if hero:
        heroes.remove(game, [hero])
    else:
        spend_material_hero(game, key)
    return hero


def spend_material_hero(game, id):
    stacks = game.fields("GC_Init_Hero_Material")["heroMaterialInfos"]
    stack = next((stack for stack in stacks if stack["heroMaterialId"] == id and stack["count"] > 0), None)
    if not stack:
        raise Refused(NOT_ENOUGH)
    stack["count"] -= 1
    game.push("GC_Update_Hero_Material", {"heroMaterialInfo": dict(stack)})


def star_up(game, order):
    """Returns the experience that the heroes who were used up had been given."""
    formula = table("formulaTemplateVO").get(order["id"])
    if not formula or len(order["material1Keys"]) != 1:
        raise Refused()
    hero = heroes.find(game, order["material1Keys"][0])
    if table("HeroTemplateVO")[hero["heroId"]].nextStar != formula.heroID:
        raise Refused()
    spent = []
    for slot in 2, 3, 4:
        keys = order[f"material{slot}Keys"]
        if len(keys) != formula[f"heroNum{slot}"] or hero["key"] in keys:
            raise Refused()
        spent += filter(None, [spend_material(game, key, formula, slot) for key in keys])
    game.pay(formula.materialType1, formula.materialID1, formula.material1)
    game.pay(formula.materialType2, formula.materialID2, formula.material2)
    hero["heroId"] = formula.heroID
    heroes.push_heroes(game, [heroes.dressed(game, hero)])
    return sum(table("heroExpTemplateVO")[level].material for each in spent for level in range(1, each["lv"]))


@rule
def CG_Hero_Up_Star(game, request):
    refund = sum(star_up(game, order) for order in request.heroUpStarBeanList)
    yield "GC_Hero_Up_Star"
    if refund:
        books = table("heroExpTemplateVO")[1]
        yield "GC_Sys_Reward", {"type": STAR_UP_REFUND,
                                "rewardList": [game.give(books.materialType, books.materialID, refund)]}
