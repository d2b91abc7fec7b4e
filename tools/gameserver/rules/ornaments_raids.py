"""Raids: the player fights neighbours or robots, and may win a piece of an ornament. Strangers raid him, too, but not during a truce."""
import random

from clock import until_day
from kit import *
from rules import bag, formation, mail
from rules.functions import was_open
from rules.ornaments import piece_count, pieces, pieces_of
from rules.people import INVENTED, Player, Robot, line_ups, opponents, population, replays, who
from rules.role import privileges, role, stamina_now

PLAYER, ROBOT = 1, 2  # types of rivals
ONE_FIGHT, FIVE_FIGHTS, ALL_PIECES = 1, 2, 3  # what a request wants
FIGHTS, DUEL_WON, DUEL_LOST, ALL_WON, SOME_MISSING = 11, 12, 13, 14, 15  # what a result is of
FIRST_ROBOT = 90_000_000
ROBOTS = ["raid_straw_ruffian", "raid_patchwork_pete", "raid_clockwork_crow", "raid_tin_sergeant", "raid_rag_baron",
          "raid_button_thief"]  # texts
ROBOTS_LISTED, PLAYERS_LISTED = 4, 2
MOST_FIGHTS, CERTAIN = 5, 10_000  # at once; the chance that always wins
STRONG_TEA = 303  # the item that brings energy
TRUCES = {304: 1, 305: 8}  # the hours of a truce, by the item that begins it
FUNCTION = 13
MOST_RAIDS = 3  # on the player, however long he was away
RAIDERS = 8  # who take turns at that


def is_robot(key):
    return key >= FIRST_ROBOT


def robot(game, key):
    """Each is stronger than the one before. Everybody can beat the first."""
    number = key - FIRST_ROBOT
    level = max(1, role(game)["lv"] * (4 + number) // 10)
    return Robot(game, key, name=ROBOTS[number], face=list(table("PlayerHeadPortraitTemplateVO"))[-1 - number], level=level,
                 team=line_ups.helped(line_ups.made_up(key, 2 + number // 2, level), level))


INVENTED.update((FIRST_ROBOT + number, robot) for number in range(len(ROBOTS)))


def seat(game, key):
    """A rival as the list shows him."""
    person = who(game, key)
    return person.shown("RoleInfo", type=ROBOT if is_robot(key) else PLAYER, pet=person.pet)


@rule
def CG_Grab_RoleList(game, request):
    """Each new batch (a request of type 1) moves on through the neighbours and the robots."""
    state, known = game.state("raids"), list(population.neighbours(game))
    state["batch"] = batch = state.get("batch", 0) + request.type
    players = [known[(batch * PLAYERS_LISTED + place) % len(known)] for place in range(PLAYERS_LISTED)]
    robots = [FIRST_ROBOT + (batch * ROBOTS_LISTED + place) % len(ROBOTS) for place in range(ROBOTS_LISTED)]
    yield "GC_Grab_RoleInfoList", {"grabRoleInfoList": [seat(game, key) for key in players + robots]}


def luck(game, topic, chance):
    """True as often as the chance says, without long runs of either."""
    state = game.state("raids")
    state[topic] = state.get(topic, 0) + chance
    if state[topic] < CERTAIN:
        return False
    state[topic] -= CERTAIN
    return True


def draw_card():
    cards = table("CardTemplateVO").where(belongbox=0)
    return random.choices(cards, [card.weight for card in cards])[0]


def is_tired(game):
    return stamina_now(game)["energy"] < constants().energyConsumption


def fight(game, piece, chance):
    """Pays the energy, and returns whether the piece was won, also with the card, with what is shown of the fight."""
    game.pay(Kind.Energy, 0, constants().energyConsumption)
    level, won = role(game)["lv"], luck(game, "piece", chance)
    rewards = [game.give(Kind.Silver, 0, 100 * level), game.give(Kind.PlayerExp, 0, 5)]
    if won:
        rewards.append(game.give(Kind.ornaments, piece, 1))
    card = draw_card()
    game.give(card.itmeType, card.itmeID, card.itmeNum)
    return won or (card.itmeType, card.itmeID) == (Kind.ornaments, piece), {"cardId": card.ID, "rewardDataList": rewards}


def fight_for(game, piece, chance, most=MOST_FIGHTS):
    """Until the piece is won or the energy is gone. Returns what is shown of each fight."""
    fights = []
    while len(fights) < most:
        if fights and is_tired(game):
            break
        won, shown = fight(game, piece, chance)
        fights.append(shown)
        if won:
            break
    return fights


def duel(game, piece, key, chance):
    """A single raid is fought before the player's eyes. A defeat costs nothing."""
    own = formation.team(game)
    if not own:
        raise Refused()
    if is_tired(game):
        raise Refused(NOT_ENOUGH)
    result = replays.recorded(game, game.new_key(), Player(game, team=own), who(game, key))
    fights = []
    if result["iswin"]:
        shown = fight(game, piece, chance)[1]
        card = table("CardTemplateVO")[shown.pop("cardId")]
        drawn = reward(card.itmeType, card.itmeID, card.itmeNum)
        fights = [{"rewardDataList": summed([*reversed(shown["rewardDataList"]), drawn])}]
    yield "GC_Grab_Result", {"status": DUEL_WON if fights else DUEL_LOST, "result": 0, "rewardsList": fights}
    yield "GC_PVP_Battle", result


def drink_tea(game):
    """Whether there was some."""
    tea = next((stack["key"] for stack in bag.stacks(game, bag.ITEM_BAG) if stack["itemId"] == STRONG_TEA), None)
    if tea:
        game.give_all(bag.open_gifts(game, tea, 1).rewards)
    return tea


def all_pieces(game, row, with_tea):
    """One after the other, until the energy is gone, and then the tea if that was agreed."""
    fights = []
    for piece in pieces_of(row):
        while not piece_count(game, piece):
            if is_tired(game) and not (with_tea and drink_tea(game)):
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
        if not row.stack or not privileges(game).automaticSnatch:
            raise Refused()
        status, fights = all_pieces(game, row, request.rolekey == 1)
    else:
        chance = row.robot if is_robot(request.rolekey) else row.player
        if not is_robot(request.rolekey):
            end_truce(game)
        if request.type == ONE_FIGHT:
            return (yield from duel(game, row.ornamentsID, request.rolekey, chance))
        status, fights = FIGHTS, fight_for(game, row.ornamentsID, chance)
    yield "GC_Grab_Result", {"status": status, "rewardsList": fights}


@after("CG_Sys_GetTime")
def be_raided(game, name):
    """Once a day, nobody knows when, a stranger of the player's server comes for a piece."""
    state, own, today = game.state("raids"), role(game)["roleKey"], this_day()
    day = min(max(state.get("nextRaid", today + 1), today + 1 - MOST_RAIDS), today + 1)
    while day <= today:
        lot = random.Random(f"{own}/{day}")
        moment = now() + until_day(day) + lot.randrange(DAY)
        if moment > now():
            break
        if was_open(game, FUNCTION, moment) and game.state("truce").get("end", 0) <= moment:
            with game.at(moment):
                lose_piece(game, lot)
        day += 1
    state["nextRaid"] = day


def lose_piece(game, lot):
    """With the luck that the player would have with a neighbour."""
    loose = sorted(stack["code"] for stack in pieces(game))
    piece = table("OrnamentsTemplateVO")[lot.choice(loose)] if loose else None
    if piece and lot.randrange(CERTAIN) < piece.player:
        game.pay(Kind.ornaments, piece.ornamentsID, 1)
        able = opponents.of_strength(game, opponents.not_of_his_club(game, opponents.within_reach(game, at_home=True)), RAIDERS)
        raider, ornament = who(game, lot.choice(able)), table("OrnamentsTemplateVO")[piece.ornamentsID // 100]
        mail.send(game, "function_ornament_raids", "Ornament_PieceTaken", [], raider.name, mail.Key(ornament.nameID))


def end_truce(game):
    if role(game)["nowarTime"]:
        game.state("truce")["end"] = 0
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@bag.use(*TRUCES)
def begin_truce(game, id, count):
    truce = game.state("truce")
    truce["end"] = max(now(), truce.get("end", 0)) + TRUCES[id] * count * HOUR
    game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@at_login
def GC_Update_Role(game):
    """What is left of a truce."""
    if game.state("truce"):
        yield {"roleInfoBean": role(game)}
