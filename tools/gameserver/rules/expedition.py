"""The expedition: layers of cards that are turned over for provisions. Its lord opens the way to the next one."""
import random

from kit import *
from rules import campaign, formation, labyrinth
from rules.functions import is_open
from rules.people import opponents, replays, who

BOX, OMEN, MONSTER, LORD, JOKER, PICNIC, THIEF, EMPTY = range(1, 9)  # the kinds of cards
NUMBERS = {BOX: "ItemNum", OMEN: "NextEvent", MONSTER: "MonsterNum", LORD: "BossNum", JOKER: "jokerNum",
           PICNIC: "happyNum", THIEF: "unhappyNum", EMPTY: "nullNum"}  # the columns that say how many there are
CHANGES = {PICNIC: 3, THIEF: -2}  # of the provisions, beside the one that a card costs
PVE, PVP = 1, 2  # whether a card's fight is against monsters or a player
BEATEN, PAST = 1, 3  # a card's isKill
PROVISIONS = 12  # to which a new day fills them up
WAYS_DOWN, CLOSED = 4, -9061  # how often a day the next layer can be reached; the refusal after that
FRAGMENTS = (0, 1, 1, 2)  # of keys, below a treasure
FUNCTION, DOT, CHEST_DOT = 172, 30, 170
WON = 52  # the status of a won fight against a rival
AGAINST_RIVALS = 3  # the team
TREASURES = ((Kind.Silver, 0, 3000), (Kind.HeroExp, 0, 400), (Kind.NormalItem, 104, 3), (Kind.NormalItem, 111, 5),
             (Kind.Diamond, 0, 10), (Kind.NormalItem, 201, 1))


def row_of(layer):
    """Its id. All layers below the last row are like that one."""
    return min(layer, table("ChallengeBattleTemplateVO").rows[-1].ID)


def layer_row(layer):
    return table("ChallengeBattleTemplateVO")[row_of(layer)]


def expedition(game):
    state = game.state("expedition")
    if "layer" not in state:
        state["fragments"] = 0
        lay_out(game, 1)
    if state.get("day") != this_day():
        state.update(day=this_day(), provisions=max(state.get("provisions", 0), PROVISIONS))
    return state


def lay_out(game, layer):
    """The cards of a layer, in the order of their places."""
    row, state = layer_row(layer), game.state("expedition")
    kinds = [kind for kind, column in NUMBERS.items() for _ in range(row[column])]
    random.shuffle(kinds)
    omens = random.sample([row.EventID for row in table("ChallengeEventTemplateVO").rows], kinds.count(OMEN))
    waves, cards, guards = row.MonsterID.split("|"), [], 0
    for place, kind in enumerate(kinds, 1):
        card = {"boxId": place, "status": kind, "isOpen": 0, "isKill": 0, "state": 0, "RewardData": []}
        if kind == OMEN:
            card["specialId"] = omens.pop()
        if kind == MONSTER:
            card.update(typeIndex=guards, monsterId=int(waves[guards % len(waves)]), fightType=PVP if guards == 1 else PVE)
            guards += 1  # the second is another player's team
        if kind == LORD:
            card.update(typeIndex=0, monsterId=int(row.BOSSID), fightType=PVE)
        if card.get("fightType") == PVP:
            card["rival"] = opponents.matched(game, 1, layer)[0]
        cards.append(card)
    state.update(layer=layer, cards=cards)


def shown(game, card):
    """With the rival, as the client shows him before the fight."""
    if "rival" not in card:
        return card
    own = {name: value for name, value in card.items() if name != "rival"}
    return own | {"mainMineralMaster": who(game, card["rival"]).shown("MineralMaster")}


def omens(state):
    """Those that lie open: their ids, and their cards."""
    cards = [card for card in state["cards"] if card["status"] == OMEN and card["isOpen"] and card["isKill"] != PAST]
    return {"specialId": [card["specialId"] for card in cards], "boxId": [card["boxId"] for card in cards]}


def standing(game, cards):
    state = expedition(game)
    return {"checkpointId": state["layer"], "tili": state["provisions"], "keyFragmentNum": state["fragments"],
            "checkpointBoxBean": [shown(game, card) for card in cards]} | omens(state)


def layer_info(game):
    return "GC_Elisitcopy_Info", standing(game, expedition(game)["cards"])


def ways_down(game):
    """How often the player has gone deeper today. Each layer brings more than its provisions, so these set no end."""
    return game.state("expedition_ways", this_day).get("down", 0)


@dot(DOT)
def something_is_left(game):
    """A fight, a card that can be turned, or an open way down."""
    if not is_open(game, FUNCTION):
        return False
    state = expedition(game)
    is_beaten, hidden = lord_is_beaten(state), any(not card["isOpen"] for card in state["cards"])
    return (hidden and (is_beaten or state["provisions"] > 0) or is_beaten and ways_down(game) < WAYS_DOWN or any(
        card["status"] in (MONSTER, LORD) and card["isOpen"] and card["isKill"] != BEATEN for card in state["cards"]))


@dot(CHEST_DOT)
def has_key(game):
    return is_open(game, FUNCTION) and expedition(game)["fragments"] >= constants().ruriTrickKey


def lord_is_beaten(state):
    return all(card["isKill"] == BEATEN for card in state["cards"] if card["status"] == LORD)


def end_omens(state):
    """They end with the layer's lord."""
    for card in state["cards"]:
        if card["status"] == OMEN and card["isOpen"] and lord_is_beaten(state):
            card["isKill"] = PAST


def turn(game, card, costs):
    """Turns a card over."""
    state = game.state("expedition")
    card["isOpen"] = 1
    change = CHANGES.get(card["status"], 0)
    state["provisions"] = max(state["provisions"] + (change - 1 if costs else max(change, 0)), 0)
    end_omens(state)
    if card["status"] == BOX:
        kind, id, count = random.choice(TREASURES)
        card["RewardData"] = [game.give(kind, id, count * (1 + row_of(state["layer"]) // 2))]
        state["fragments"] += random.choice(FRAGMENTS)


def beat(game, card):
    """Pays what a won fight brings."""
    state, row = game.state("expedition"), layer_row(game.state("expedition")["layer"])
    is_lord = card["status"] == LORD
    drops = str(row.BOSSDrop if is_lord else row.MonsterDrop).split("|")
    spoils = table("ChallengeSpoilsTemplateVO")[int(drops[card["typeIndex"]])]
    card.update(isKill=BEATEN, state=1)
    end_omens(state)
    provisions = int(str(row.BossWinChange if is_lord else row.MonsterWinChang).split(",")[0])
    state["provisions"] += provisions
    return [reward(Kind.EliteStrength, 0, provisions), *game.give_all(spoils.rewards)]


def waiting(game, **wanted):
    """A card whose fight can be fought."""
    for card in expedition(game)["cards"]:
        fights = card["isOpen"] and card["status"] in (MONSTER, LORD) and card["isKill"] != BEATEN
        if fights and all(card.get(name) == value for name, value in wanted.items()):
            return card
    raise Refused()


@rule
def CG_Elisitcopy_Info(game, request):
    yield layer_info(game)


@rule
def CG_Elisitcopy_open(game, request):
    """Once the lord is beaten, the rest costs nothing. Whoever completes a key is told of it."""
    state, costs = expedition(game), not lord_is_beaten(expedition(game))
    cards = [card for card in state["cards"] if card["boxId"] in request.boxIndexList and not card["isOpen"]]
    if len(cards) != len(request.boxIndexList) or costs and (len(cards) != 1 or state["provisions"] < 1):
        raise Refused()
    key, held = constants().ruriTrickKey, state["fragments"]
    for card in cards:
        turn(game, card, costs)
    completed = state["fragments"] // key - held // key
    yield "GC_Elisitcopy_open", standing(game, cards) | {"count": completed * key}


@rule
def CG_Elisitcopy_openBox(game, request):
    state = expedition(game)
    if state["fragments"] < constants().ruriTrickKey:
        raise Refused(NOT_ENOUGH)
    state["fragments"] -= constants().ruriTrickKey
    prize = [tuple(map(int, each.split(","))) for each in
             table("ChallengeTreasureTemplateVO")[row_of(state["layer"])].starGift1.split("|")]
    yield "GC_Elisitcopy_openBox", {"keyFragmentNum": state["fragments"]}
    yield "GC_Sys_Reward", {"rewardList": game.give_all(prize)}


@rule
def CG_Elisitcopy_nextIn(game, request):
    state = expedition(game)
    if not lord_is_beaten(state):
        raise Refused()
    if ways_down(game) >= WAYS_DOWN:
        raise Refused(CLOSED)
    game.state("expedition_ways", this_day)["down"] = ways_down(game) + 1
    lay_out(game, state["layer"] + 1)
    yield "GC_Elisitcopy_nextIn"
    yield layer_info(game)


@rule
def CG_Lamp_War_Report(game, request):
    """A fight against a card's monsters begins without a request."""
    wave = request.warReportInfo["waveId"]
    if labyrinth.is_fighting(game, wave):
        yield from labyrinth.end_fight(game, request)
        return
    card = waiting(game, monsterId=wave, fightType=PVE)
    star = campaign.stars_for(campaign.waves()[wave], request.ep)
    rewards = beat(game, card) if star else []
    yield "GC_War_End", {"win": int(star > 0), "waveId": wave, "star": star, "RewardsList": [{"rewardDataList": rewards}]}


@rule
def CG_ElisitcopyPvp_Fight(game, request):
    card = waiting(game, boxId=request.boxIndex, fightType=PVP)
    report = replays.challenge(game, card["rival"], WON, formation.team(game, AGAINST_RIVALS))
    yield from replays.outcome(game, report, beat(game, card) if report["won"] else [])
