"""Recruiting heroes, and exchanging one for an understudy."""
import random

from clock import free_again, free_left
from kit import *
from rules import activities, bag, heroes_wardrobe, recruit_newbie_up
from rules.heroes import RECRUITED, REPLACED, dressed, find, has_met, has_to_stay, meet, owned, push_heroes

# Rows of PubFreeTemplateVO: one grand draw, what a full score bar brings, the first price of a substitution, and draws of ten.
GRAND_ONCE, PROMISE, FIRST_SUBSTITUTION = 2, 11, 15
BATCHES = (5, 8, 10, 26, 27, 28)
GRAND, GUESTS, FRIENDSHIP, CAMP = 2, 3, 4, 5  # the systemType of a pool
COUNTERS = {GRAND: ("valhallaCount", "recruitmentRestrictions1"), CAMP: ("treeCount", "recruitmentRestrictions2")}
ODDS = {30000: 760, 40000: 190, 50000: 50}  # by the heroes' star, in thousandths
COMMON_ODDS = {10000: 450, 20000: 350, 30000: 150}  # the others bring scraps
SCRAPS, SCRAPS_STAR = 5, 40000  # how many of them at once, and of whom
FIRST_HEROES = (10093, 10182, 10153, 10053)
HERO, FRAGMENTS, EGG = 1, 2, 3  # what a draw has brought
TRUNK = 408  # an item with a hero in it
SAME_CAMP = 2  # the substitutionType
CHANGED_MEANWHILE, DAY_IS_FULL = -2039, -9051  # rows of the error table
GUEST_STARS, RAISED_RATES, EGG_HUNT, ANNIVERSARY = 320, 363, 498, 500  # activity types
SURPRISES = {}  # by systemType: function(game) returns the hero whom an event brings, or None
WELCOMES = []  # function(game, pool, id): what an event adds when a hero has come
EGG_RATE, EGG_STAR = 200, 50000  # how many of ten thousand draws bring an egg, and whom it holds
BATCH, BATCH_STAR = 10, 40000  # of so many heroes one has at least this star, whether they are drawn at once or one by one

# While the anniversary runs, the egg has its door there, otherwise a page among the city's events.
activities.PARAMS[EGG_HUNT] = lambda game: str(int(bool(activities.of_type(game, ANNIVERSARY))))


def ledger(game):
    """What the player has drawn; the counts start anew each day."""
    state = game.state("recruit")
    if state.get("day") != this_day():
        state.update(day=this_day(), valhallaCount=0, treeCount=0)
    state.setdefault("draws", {})
    return state


@activities.total("recruits")
def recruits(game, *systems):
    """How many heroes were ever drawn, from all pools or from those of these systemTypes."""
    pools = table("PubFreeTemplateVO")
    return sum(times * (10 if int(id) in BATCHES else 1) for id, times in ledger(game)["draws"].items()
               if not systems or pools[int(id)].systemType in systems)


@activities.total("understudies")
def understudies(game):
    return game.player.state.get("recruit", {}).get("understudies", 0)


@at_login
def GC_Show_Recruit(game):
    state = game.state("recruit")
    drawn = state if state.get("day") == this_day() else {}
    pools = [{"recruitId": row.ID, "recruitCount": state.get("draws", {}).get(str(row.ID), 0),
              "freeCdTime": free_left(state.get("freeAt", 0), row.freeCD) if row.freeCD else 0}
             for row in table("PubFreeTemplateVO").rows if row.systemType in (GRAND, GUESTS, FRIENDSHIP, CAMP)]
    yield {"recruitList": pools} | {counter: drawn.get(counter, 0) for counter, _ in COUNTERS.values()}


@rule
def CG_Show_Recruit(game, request):
    yield "GC_Show_Recruit", next(GC_Show_Recruit(game))


def pick(pool, least_star, favoured=lambda star: None):
    """A random hero of the pool, with at least this star if it has any. favoured(star) may return whom an event brings instead."""
    odds = COMMON_ODDS if pool.systemType == FRIENDSHIP else ODDS
    heroes = [table("HeroTemplateVO")[id] for id in {row.heroId for row in table("RecruityPreviewTemplateVO").rows}]
    heroes = [hero for hero in heroes if hero.star in odds and pool.campType in (0, hero.campType)]
    heroes = [hero for hero in heroes if hero.star >= least_star] or heroes
    stars = sorted({hero.star for hero in heroes})
    star = random.choices(stars, [odds[star] for star in stars])[0]
    return favoured(star) or random.choice([hero.heroID for hero in heroes if hero.star == star])


def surprise(game, pool):
    """What the player's file has planned next, or whom an event brings by chance: a hero's id, EGG or None."""
    if pool.systemType in SURPRISES:
        return SURPRISES[pool.systemType](game)
    return game.state("recruit")["planned"].pop(0) if pool.systemType == GRAND and game.state("recruit").get("planned") else None


def favoured(game, star):
    """Whom events bring to the grand recruit more often: a hero's id, EGG or None. They come in place of others of their star,
    so that the chances of the stars stay as they are told."""
    if lucky := recruit_newbie_up.favoured(game, star):
        return lucky
    rates, raised = [], activities.of_type(game, RAISED_RATES)
    if raised:
        rates = [map(int, item["progress"].split("_")) for item in activities.detail(game, raised)["activityItemBeanList"]]
    rates = {id: rate for id, rate in rates if table("HeroTemplateVO")[id].star == star}
    left = max(ODDS[star] * WHOLE // sum(ODDS.values()) - sum(rates.values()), 0)
    eggs = min(EGG_RATE, left) if star == EGG_STAR and activities.of_type(game, EGG_HUNT) else 0
    return random.choices([*rates, EGG, None], [*rates.values(), eggs, left - eggs])[0]


def scraps(game):
    """What friends bring in place of some heroes."""
    fragment = random.choice(table("HeroFragmentTemplateVO").where(star=SCRAPS_STAR)).heroID
    game.give(Kind.HeroDebris, fragment, SCRAPS)
    return {"isFragment": FRAGMENTS, "heroId": fragment, "count": SCRAPS}


def draw(game, pool, count):
    """A beginner gets the first heroes in their order; a full score bar and a batch each keep a promise."""
    known = game.fields("GC_Show_Obtain_HeroIds")["heroIds"] + [hero["heroId"] for hero in owned(game)]
    beginner = pool.ID == GRAND_ONCE and len(owned(game)) < len(FIRST_HEROES)
    first = next((id for id in FIRST_HEROES if beginner and id not in known), None)
    purse, promise = game.fields("GC_Loading_Role", "roleResBean"), table("PubFreeTemplateVO")[PROMISE]
    least = BATCH_STAR if count > 1 else 0
    if pool.rewardPoints:
        if purse["pubscore"] >= promise.itmeNum:
            purse["pubscore"] -= promise.itmeNum
            least = promise.star
        purse["pubscore"] += pool.rewardPoints
        game.push("GC_Update_RoleRes", {"roleResBean": purse})
    poor, kind = ledger(game).setdefault("poor", {}), str(pool.systemType)  # how many in a row have had fewer stars than promised
    game.source = RECRUITED
    by_event = (lambda star: favoured(game, star)) if pool.systemType == GRAND else lambda star: None
    for promised in [least] + [0] * (count - 1):
        if pool.systemType == GRAND:
            promised = max(promised, recruit_newbie_up.certain_star(game))
        if pool.systemType == FRIENDSHIP:
            if random.randrange(1000) >= sum(COMMON_ODDS.values()):
                yield scraps(game)
                continue
        elif poor.get(kind, 0) >= BATCH - 1:
            promised = max(promised, BATCH_STAR)
        id = first or not promised and surprise(game, pool) or pick(pool, promised, by_event)
        if pool.systemType == GRAND:
            recruit_newbie_up.count_draw(game)
        is_egg = id == EGG
        if is_egg:
            id = pick(pool, EGG_STAR)
        poor[kind] = 0 if table("HeroTemplateVO")[id].star >= BATCH_STAR else poor.get(kind, 0) + 1
        is_new, hero = not has_met(game, id), game.give(Kind.Hero, id, 1)
        for welcome in WELCOMES:
            welcome(game, pool, id)
        yield ({"isFragment": EGG, "count": 1, "heroGiftList": [hero]} if is_egg
               else {"isFragment": HERO, "heroId": id, "count": 1, "isNew": int(is_new)})
        known.append(id)


def pay(game, pool, request):
    state = ledger(game)
    if request.isFree:
        if not pool.freeCD or free_left(state.get("freeAt", 0), pool.freeCD):
            raise Refused(CHANGED_MEANWHILE)
        state["freeAt"] = free_again(pool.freeCD)
    elif request.isDiamond:
        if pool.useDiamond <= 0:
            raise Refused()
        game.pay(Kind.Diamond, 0, pool.useDiamond)
    else:
        game.pay(pool.itmeType, pool.itmeID, pool.itmeNum)


@rule
def CG_Hero_Recruit(game, request):
    pool = table("PubFreeTemplateVO").get(request.recruitId)
    if not pool or pool.systemType not in (GRAND, GUESTS, FRIENDSHIP, CAMP):
        raise Refused()
    if pool.systemType == GUESTS:
        activities.required(game, GUEST_STARS)
    state, count = ledger(game), 10 if pool.ID in BATCHES else 1
    if pool.systemType in COUNTERS:
        counter, limit = COUNTERS[pool.systemType]
        state[counter] += count
        if state[counter] > constants()[limit]:
            raise Refused(DAY_IS_FULL)
    pay(game, pool, request)
    state["draws"][str(pool.ID)] = state["draws"].get(str(pool.ID), 0) + 1
    heroes = list(draw(game, pool, count))
    game.push("GC_Show_Recruit", next(GC_Show_Recruit(game)))
    yield "GC_Hero_Recruit", {"showStatus": request.showStatus, "recruitHeroList": heroes}


@bag.use(TRUNK)
def open_trunk(game, id, count):
    """Who travels in it is shown like a recruit."""
    heroes = []
    for _ in range(count):
        hero = pick(table("PubFreeTemplateVO")[GRAND_ONCE], BATCH_STAR)
        heroes.append({"isFragment": HERO, "heroId": hero, "count": 1, "isNew": int(not has_met(game, hero))})
        game.give(Kind.Hero, hero, 1)
    game.push("GC_Hero_Recruit", {"recruitHeroList": heroes})


def replaceable(game, key):
    """The hero, who must be free to leave."""
    hero = find(game, key)
    if has_to_stay(game, hero, REPLACED):
        raise Refused()
    return hero


@rule
def CG_Open_Substitution(game, request):
    """Lets the understudy go whom the player has seen and left. One whom he has drawn in an earlier login waits for his word, unless
    the hero has risen since."""
    key, id, *login = game.state("recruit").pop("understudy", (0, 0))
    yield "GC_Open_Substitution"
    hero = next((each for each in owned(game) if each["key"] == key), None)
    if hero and login != [game.login.id] and table("HeroTemplateVO")[hero["heroId"]].star == table("HeroTemplateVO")[id].star:
        yield from present(game, hero, id)


def as_understudy(game, hero, id):
    """What he would be, with the gear that would still fit."""
    form = table("HeroTemplateVO")[id]
    unfit = [piece for kind in heroes_wardrobe.kinds(game) for piece in kind.worn(hero) if not kind.fits(piece, form)]
    for piece in unfit:
        piece["heroKey"] = 0
    shown = dressed(game, hero | {"heroId": id, "skinId": 0})
    for piece in unfit:
        piece["heroKey"] = hero["key"]
    return shown


def present(game, hero, id):
    """The understudy, whom the player may take or leave."""
    game.state("recruit")["understudy"] = [hero["key"], id, game.login.id]
    yield "GC_Preview_HeroDetail", {"showHeroDetailedList": as_understudy(game, hero, id)}
    yield "GC_Hero_Substitution_Info", {"heroKey": hero["key"], "newHeroId": id}


@rule
def CG_Hero_Substitution_Info(game, request):
    """Pays for an understudy."""
    hero = replaceable(game, request.heroKey)
    old = table("HeroTemplateVO")[hero["heroId"]]
    camp = old.campType if request.substitutionType == SAME_CAMP else 0
    prices = [row for row in table("PubFreeTemplateVO").where(star=old.star, campType=camp) if row.ID >= FIRST_SUBSTITUTION]
    others = [row.heroID for row in table("HeroTemplateVO").where(star=old.star)
              if row.baseheroID not in (0, old.baseheroID) and not row.reincarnation and camp in (0, row.campType)]
    if not prices or not others:
        raise Refused()
    game.pay(prices[0].itmeType, prices[0].itmeID, prices[0].itmeNum)
    yield from present(game, hero, random.choice(others))


@rule
def CG_Hero_Substitution(game, request):
    """The understudy takes over the hero's key, and with it the level, the gear that fits and the places in line-ups."""
    if game.state("recruit").pop("understudy", [])[:2] != [request.heroKey, request.newHeroId]:
        raise Refused()
    hero = replaceable(game, request.heroKey)
    hero["heroId"] = request.newHeroId
    game.state("recruit")["understudies"] = understudies(game) + 1
    heroes_wardrobe.shed_unfit(game, hero)
    push_heroes(game, [dressed(game, hero)])
    meet(game, request.newHeroId)
