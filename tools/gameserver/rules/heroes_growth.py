"""Levels, advances, stars and the awakening of heroes."""
from kit import *
from rules import heroes, heroes_wardrobe, retrieve

LEVEL_IS_LENT = -9001  # a row of the error table
STAR_UP_REFUND = 26  # the type of a reward push
STAR_PREVIEW = 2  # otherwise of an advance
HERO, FRAGMENTS = 1, 2  # what pays for a material of an awakening; otherwise an item
FIRST_NAMED_MATERIAL = 100
# A material that stands for any hero: the star that he must have, and the constant with the card that replaces him.
ANY_HERO = {1: (40000, "generalCardRed"), 2: (50000, "generalCardGold"), 3: (30000, "generalCardPurple")}


def own_hero(game, key):
    """A guest can't be trained."""
    hero = heroes.find(game, key)
    if hero["isTrial"] == heroes.GUEST:
        raise Refused()
    return hero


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
    hero = own_hero(game, key)
    if heroes.own_level(game, hero) != hero["lv"]:
        raise Refused(LEVEL_IS_LENT)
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
    hero = heroes.find(game, request.heroKey)
    if request.previewType == STAR_PREVIEW:
        preview = heroes.dressed(game, hero | {"heroId": table("HeroTemplateVO")[hero["heroId"]].nextStar or hero["heroId"]})
    else:
        preview = one_level_on(game, hero, True)
    yield "GC_Preview_HeroDetail", {"showHeroDetailedList": preview}


@rule
def CG_Lock_Hero(game, request):
    hero = heroes.find(game, request.heroKey)
    hero["lockHero"] = request.lockHero
    heroes.push_heroes(game, [heroes.dressed(game, hero)])


def spend_material(game, key, formula, slot):
    """A material hero is named by its id. An own one's levels are paid back, whose cost this returns."""
    hero = next((hero for hero in heroes.owned(game) if hero["key"] == key), None)
    row = table("HeroTemplateVO")[hero["heroId"]] if hero else table("materialHeroTemplateVO").get(key)
    if not row:
        raise Refused()
    if formula[f"heroID{slot}"]:
        fits = hero and hero["heroId"] == formula[f"heroID{slot}"]
    else:
        fits = row.star == formula[f"heroStar{slot}"] and formula[f"heroType{slot}"] in (0, row.campType)
    if not fits:
        raise Refused()
    if hero:
        return heroes.use_up(game, [hero])
    material_heroes(game, Kind.MaterialHero, key, -1)
    return []


@holding(Kind.MaterialHero)
def material_heroes(game, kind, id, change):
    stacks = game.fields("GC_Init_Hero_Material")["heroMaterialInfos"]
    stack, _ = change_stack(game, stacks, "heroMaterialId", id, change)
    game.push("GC_Update_Hero_Material", {"heroMaterialInfo": dict(stack)})


def materials_of(order, slot, count):
    """A lone material hero stands for all of its slot."""
    keys = order[f"material{slot}Keys"]
    return keys * count if len(keys) == 1 and keys[0] in table("materialHeroTemplateVO") else keys


def company(game, formula):
    """How many heroes the player has of those who have to be there before the star. The riser counts, too."""
    forms = [table("HeroTemplateVO")[hero["heroId"]] for hero in heroes.owned(game)]
    return sum(form.star >= formula.needStar1 and formula.needType1 in (0, form.campType) for form in forms)


def star_up(game, order):
    """Returns the hero before and after, and of the heroes who were used up what their levels have cost and what they wore."""
    formula = table("formulaTemplateVO").get(order["id"])
    if not formula or len(order["material1Keys"]) != 1:
        raise Refused()
    hero = own_hero(game, order["material1Keys"][0])
    if table("HeroTemplateVO")[hero["heroId"]].nextStar != formula.heroID:
        raise Refused()
    if company(game, formula) < formula.needNum1:
        raise Refused()
    before, spent, belongings = dict(hero), [], []
    for slot in 2, 3, 4:
        keys = materials_of(order, slot, formula[f"heroNum{slot}"])
        if len(keys) != formula[f"heroNum{slot}"] or hero["key"] in keys:
            raise Refused()
        belongings += [worn for each in heroes.owned(game) if each["key"] in keys for worn in heroes_wardrobe.belongings(game, each)]
        spent += [cost for key in keys for cost in spend_material(game, key, formula, slot)]
    game.pay(formula.materialType1, formula.materialID1, formula.material1)
    game.pay(formula.materialType2, formula.materialID2, formula.material2)
    hero["heroId"] = formula.heroID
    heroes.meet(game, formula.heroID)
    heroes.push_heroes(game, [heroes.dressed(game, hero)])
    return [before, dict(hero)], spent, belongings


@rule
def CG_Hero_Up_Star(game, request):
    done = [star_up(game, order) for order in request.heroUpStarBeanList]
    refund = game.give_all(retrieve.merged(cost for _, spent, _ in done for cost in spent))
    refund += [worn for _, _, belongings in done for worn in belongings]
    yield "GC_Hero_Up_Star", {"heroNewOldBeanList": [{"heroDetailedList": change} for change, _, _ in done]}
    if refund:
        yield "GC_Sys_Reward", {"type": STAR_UP_REFUND, "rewardList": refund}


def fits_awakening(material, payment):
    """A material names a hero, or stands for any hero of one star, whom a general card can replace."""
    id, kind = payment["Id"], payment["ConsumptionType"]
    form = table("HeroTemplateVO").get({HERO: id, FRAGMENTS: id // 100}.get(kind))
    if material >= FIRST_NAMED_MATERIAL:
        return form and form.heroID == material
    star, card = ANY_HERO.get(material, ANY_HERO[3])
    return form.star == star if form else kind not in (HERO, FRAGMENTS) and id == constants()[card]


def heroes_to_spend(game, ids, but):
    """Of each id the free hero of the lowest level."""
    spent = []
    for id in ids:
        free = [hero for hero in heroes.owned(game) if hero["heroId"] == id
                and not (heroes.has_to_stay(game, hero) or hero is but or hero in spent)]
        if not free:
            raise Refused(NOT_ENOUGH)
        spent.append(min(free, key=lambda hero: hero["lv"]))
    return spent


@rule
def CG_Awaken_Hero(game, request):
    """Type 0 only asks what would be given back."""
    row, payments = table("GrowupAwakenVO").get(request.Id), request.awakenConsumeBase
    ready = [hero for hero in heroes.owned(game) if row and hero["heroId"] == row.heroID and hero["stepLv"] >= row.stage]
    if not ready or len(payments) != 5:
        raise Refused()
    if not all(fits_awakening(row[f"Material{n}"], payment) for n, payment in enumerate(payments, 1)):
        raise Refused()
    hero = max(ready, key=lambda hero: hero["lv"])
    spent = heroes_to_spend(game, [each["Id"] for each in payments if each["ConsumptionType"] == HERO], but=hero)
    refund = retrieve.merged(cost for each in spent for cost in heroes.training(game, each))
    if request.type == 0:
        yield "GC_Awaken_Hero_Show_Reward", {"ItemData": retrieve.shown(refund)}
        return
    heroes.remove(game, spent)
    for each in payments:
        if each["ConsumptionType"] == FRAGMENTS:
            game.pay(Kind.HeroDebris, each["Id"], table("HeroFragmentTemplateVO")[each["Id"]].synthesis)
        elif each["ConsumptionType"] != HERO:
            game.pay(Kind.NormalItem, each["Id"], 1)
    hero["heroId"] = table("HeroTemplateVO")[row.heroID].reincarnationhero
    heroes.meet(game, hero["heroId"])
    heroes.push_heroes(game, [heroes.dressed(game, hero)])
    yield "GC_Awaken_Hero", {"ItemData": game.give_all(refund)}
