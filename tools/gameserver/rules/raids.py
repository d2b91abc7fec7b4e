"""Raids for pieces of ornaments, and the truces that keep raiders away."""
from kit import *
from rules import bag, rivals
from rules.friends import neighbours
from rules.ornaments import piece_count, pieces_of
from rules.role import role, stamina_now

PLAYER, ROBOT = 1, 2
ONE_FIGHT, FIVE_FIGHTS, ALL_PIECES = 1, 2, 3
FIGHTS, ALL_WON, SOME_MISSING = 11, 14, 15  # what a result is of
FIRST_ROBOT = 90_000_000
ROBOTS = ["Straw Ruffian", "Patchwork Pete", "Clockwork Crow", "Tin Sergeant", "Rag Baron", "Button Thief"]
ROBOTS_LISTED, PLAYERS_LISTED = 4, 2
MOST_FIGHTS, CERTAIN = 5, 10_000
STRONG_TEA = 303
TRUCES = {304: 1, 305: 8}  # hours


def seat(game, key, kind, name, head):
    team, level = rivals.team(game, key), rivals.rival(game, key)["level"]
    heroes = [{field: hero[field] for field in ("key", "heroId", "lv", "fightPower")}
              | {"traitLv": table("HeroTemplateVO")[hero["heroId"]].star} for hero in team]
    beasts = list(table("PetTemplateVO"))
    pet = {"pet": {"petId": beasts[key % len(beasts)]}} if beasts and kind == PLAYER else {}
    return {"rolekey": key, "type": kind, "lv": level, "nickname": name, "headpic": head, "heroList": heroes,
            "battlevalue": sum(hero["fightPower"] for hero in team)} | pet


@rule
def CG_Grab_RoleList(game, request):
    """Each new batch moves on through the neighbours and the robots."""
    state, heads = game.state("raids"), list(table("PlayerHeadPortraitTemplateVO"))
    state["batch"] = batch = state.get("batch", 0) + request.type
    known = list(neighbours(game).items())
    players = [known[(batch * PLAYERS_LISTED + place) % len(known)] for place in range(PLAYERS_LISTED)]
    robots = [(batch * ROBOTS_LISTED + place) % len(ROBOTS) for place in range(ROBOTS_LISTED)]
    yield "GC_Grab_RoleInfoList", {"grabRoleInfoList": [
        *(seat(game, key, PLAYER, each["name"], each["headIcon"]) for key, each in players),
        *(seat(game, FIRST_ROBOT + robot, ROBOT, ROBOTS[robot], heads[-1 - robot]) for robot in robots)]}


def luck(game, topic, chance):
    """True as often as the chance says, without long runs of either."""
    state = game.state("raids")
    state[topic] = state.get(topic, 0) + chance
    if state[topic] < CERTAIN:
        return False
    state[topic] -= CERTAIN
    return True


def draw_card(game):
    cards = table("CardTemplateVO").where(belongbox=0)
    state = game.state("raids")
    state["card"] = (state.get("card", -1) + 1) % len(cards)
    return cards[state["card"]]


def fight(game, piece, chance):
    """Pays the energy, and returns whether the piece was won, with what is shown of the fight."""
    game.pay(Kind.Energy, 0, constants().energyConsumption)
    level, won = role(game)["lv"], luck(game, "piece", chance)
    rewards = [game.give(Kind.Silver, 0, 100 * level), game.give(Kind.PlayerExp, 0, 5)]
    if won:
        rewards.append(game.give(Kind.ornaments, piece, 1))
    card = draw_card(game)
    game.give(card.itmeType, card.itmeID, card.itmeNum)
    return won, {"cardId": card.ID, "rewardDataList": rewards}


def fight_for(game, piece, chance, most):
    fights = []
    while len(fights) < most:
        if fights and stamina_now(game)["energy"] < constants().energyConsumption:
            break
        won, shown = fight(game, piece, chance)
        fights.append(shown)
        if won:
            break
    return fights


def drink_tea(game):
    tea = next((stack["key"] for stack in bag.stacks(game, bag.ITEM_BAG) if stack["itemId"] == STRONG_TEA), None)
    if tea:
        game.give_all(bag.open_gifts(game, tea, 1).rewards)
    return tea


def all_pieces(game, row, with_tea):
    """One after the other, until the energy is gone, and then the tea if that was agreed."""
    fights = []
    for piece in pieces_of(row):
        while not piece_count(game, piece):
            if stamina_now(game)["energy"] < constants().energyConsumption and not (with_tea and drink_tea(game)):
                if not fights:
                    raise Refused(NOT_ENOUGH)
                return SOME_MISSING, fights
            fights += fight_for(game, piece, table("OrnamentsTemplateVO")[piece].robot, 1)
    return ALL_WON, fights


@rule
def CG_Grab_OrnamentsChip(game, request):
    """For all pieces the request names the ornament, and in place of a rival whether tea may be drunk."""
    row = table("OrnamentsTemplateVO").get(request.ornamentsChipCode)
    if not row or request.type not in (ONE_FIGHT, FIVE_FIGHTS, ALL_PIECES):
        raise Refused()
    if request.type == ALL_PIECES:
        if not row.stack or not table("VipPrivilegeTemplateVO")[role(game)["vipLv"] + 1].automaticSnatch:
            raise Refused()
        status, fights = all_pieces(game, row, request.rolekey == 1)
    else:
        against_player = request.rolekey < FIRST_ROBOT
        if against_player:
            end_truce(game)
        status, fights = FIGHTS, fight_for(game, row.ornamentsID, row.player if against_player else row.robot,
                                           1 if request.type == ONE_FIGHT else MOST_FIGHTS)
    yield "GC_Grab_Result", {"status": status, "rewardsList": fights}


def end_truce(game):
    if role(game)["nowarTime"]:
        game.state("truce")["end"] = 0
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@bag.use(*TRUCES)
def begin_truce(game, id, count):
    truce = game.state("truce")
    truce["end"] = max(now(), truce.get("end", 0)) + TRUCES[id] * count * 3_600_000
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@at_login
def GC_Update_Role(game):
    """What is left of a truce."""
    if game.state("truce"):
        yield {"roleInfoBean": role(game)}
