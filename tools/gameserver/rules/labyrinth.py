"""The labyrinth: the player crosses three layers of cells one by one, and something happens on each. Every week has a new one."""
from collections import Counter
import random

import clock
from kit import *
from rules import battle_passes, campaign, formation, heroes, heroes_wardrobe, mail
from rules.people import line_ups

FIGHT, CHARM, STRANGER, SHOP, CAMP, CHEST, HEAP, FIND, WALL, START = range(1, 11)  # an event's type
DONE = 1  # a cell's status
THING, TRIFLE = 1, 3  # what a stranger gives, beside a charm
TO_TAKE, PAST = 1, 2  # the progress of a stranger
POINTS = 5  # for whatever is no fight
HIRED, OFFERS = 999_999, 3  # where a hired hero comes from, and how many things are offered at once
NOWHERE = [-1, -1, -1]  # the way out
REWARD_WAITS = -2038  # a row of the error table
LAYERS = 3
DOT = 218
TEAM = "13"  # its battle type


def event_of(cell):
    return table("lampEventConfigureTemplateVO")[cell["event"]]


def uncollected(state):
    """What a run has earned, and the player not taken."""
    for layer, (score, taken) in enumerate(zip(state["scores"], state["collected"])):
        row = layer_reward(layer)
        if not taken and score >= row.score:
            yield row.type, row.itemId, row.Num
    if (state["over"] or state["at"][0] + 1 == LAYERS and opens_exit(state)) and not state["prize"]:  # stepping out can't be missed
        yield from next(row.rewards for row in table("lampRewardTemplateVO").rows if row.scoreLow <= sum(state["scores"]) <= row.scoreHigh)
    yield from [set_reward()] * full_sets(state)
    if (here := cell_at(state, state["at"]))["progress"] == TO_TAKE:
        yield from here.get("gift", ())
    if "thanks" in state:
        yield state["thanks"]


@after("CG_Sys_GetTime")
def end_run(game, name=None):
    """A fight that is still on ends first. Whoever asks for something else has left it."""
    state = game.state("labyrinth")
    is_on = name and campaign.goes_on(state.get("fight", {}))
    if "layers" in state and state["period"] != this_week() and not is_on:
        with game.at(week_begins(state["period"] + 1)):
            mail.send_left(game, "function_labyrinth", list(uncollected(state)))
        state.clear()


def run(game):
    end_run(game)
    state = game.state("labyrinth", this_week)
    if "layers" not in state:
        monday = this_week() * 7 + 1
        state.update(start=now() + clock.until_day(monday), end=now() + clock.until_day(monday + 7),
                     layers=[lay_out(layer) for layer in range(LAYERS)], at=[0, 0, 0], scores=[0] * LAYERS,
                     collected=[0] * LAYERS, prize=0, charms=[charm(1)], heroes=for_hire(game, 4), held=[0] * len(finds()), over=0)
        state["layers"][0][0][0]["status"] = DONE
    return state


def lay_out(layer):
    """Columns of cells. A wall stands only where a way leads round it."""
    columns = []
    for row in sorted(table("lampEventGenerateTemplateVO").where(layer=layer), key=lambda row: row.rows):
        events = [int(each) for each in str(table("lampEventGroupTemplateVO")[int(row.groupId)].eventId).split(",")]
        cells = [{"event": id, "status": 0, "progress": 0} for id in random.sample(events, row.latticeNum)]
        walls = [i for i, cell in enumerate(cells) if event_of(cell).eventType == WALL]
        if walls and columns:
            if not all_go_on(columns[-1], cells):
                cells[0], cells[walls[0]] = cells[walls[0]], cells[0]
            if not all_go_on(columns[-1], cells):
                cells[0]["event"] = next(row.id for row in table("lampEventConfigureTemplateVO").rows if row.eventType == CHEST)
        columns.append(cells)
    return columns


def all_go_on(column, next_column):
    """Whether a way without a wall leads on from each cell."""
    return all(any(event_of(next_column[there]).eventType != WALL for there in ahead(here, column, next_column))
               for here in range(len(column)))


def ahead(row, column, next_column):
    """The rows of the next column that touch this one."""
    other = row - 1 if len(next_column) < len(column) else row + 1
    return [each for each in (row, other) if 0 <= each < len(next_column)]


def charm(color):
    """Any charm of this worth."""
    return random.choice([box.Id for box in table("BuffBoxTemplateVO").where(color=color)])


def best_level(game):
    return max((heroes.own_level(game, hero) for hero in heroes.owned(game)), default=1)


def for_hire(game, count):
    """Heroes as far as the player's own."""
    return [hero | {"key": game.new_key(), "sourceId": HIRED, "kxAttack": heroes.grown(hero, "KXattack"),  # all of it
                    "fightPower": heroes.helped(game, hero["fightPower"])}
            for hero in line_ups.made_up(random.randrange(1 << 30), count, best_level(game))]


@formation.joined_by(TEAM)
def hired(game):
    state = game.state("labyrinth")
    return {hero["key"] for hero in state.get("heroes", [])} if state.get("period") == this_week() else set()


def cell_at(state, pos):
    layer, col, row = pos
    if not (0 <= layer < LAYERS and 0 <= col < len(state["layers"][layer]) and 0 <= row < len(state["layers"][layer][col])):
        raise Refused()
    return state["layers"][layer][col][row]


def place(bean):
    """A position as the state keeps it; bean() turns it back."""
    return [bean["layer"], bean["col"], bean["row"]]


def bean(pos):
    return dict(zip(("layer", "col", "row"), pos))


def finds():
    """What is collected in the run: (kind, id, how many are needed)."""
    return [tuple(map(int, each.split(","))) for each in table("lampConsTemplateVO")[1].collectItem.split("|")]


def full_sets(state):
    return min(count // needed for count, (_, _, needed) in zip(state["held"], finds()))


def set_reward():
    return tuple(map(int, table("lampConsTemplateVO")[1].collectReward.split("|")))


def held(state):
    return [reward(kind, id, count) for (kind, id, _), count in zip(finds(), state["held"])]


def opens_exit(state):
    layer, col, _ = state["at"]
    cell = cell_at(state, state["at"])
    return col + 1 == len(state["layers"][layer]) and (cell["status"] == DONE or cell.get("won", 0))


def layer_reward(layer):
    return table("lamplayerRewardTemplateVO").where(layer=layer)[0]


def standing(state):
    """The answer that tells the scores, and which rewards for them were taken."""
    return "GC_Lamp_Update_Score", {
        "scoreAll": sum(state["scores"]), "scoreAllStatus": state["prize"],
        "lampScore": [{"layer": layer, "score": score, "scoreTemplatId": layer_reward(layer).id, "scoreStatus": taken}
                      for layer, (score, taken) in enumerate(zip(state["scores"], state["collected"]))]}


def fill(game, cell):
    """What waits on a cell is decided when somebody looks for the first time, and stays so."""
    event, kind = event_of(cell), event_of(cell).eventType
    if kind == FIGHT and "battle" not in cell:
        cell.update(battle=int(event.parameter1), best=0, won=0)
    if kind == CHARM and "charms" not in cell:
        cell["charms"] = random.sample([row.Id for row in table("BuffBoxTemplateVO").rows], OFFERS)
    if kind == CAMP and "hired" not in cell:
        cell["hired"] = for_hire(game, OFFERS)
    if kind == SHOP and "goods" not in cell:
        cell["goods"] = [{"templateId": row.id, "count": 0} for row in table("lampShopTemplateVO").where(groupId=int(event.parameter1))]
    if kind == FIND and "find" not in cell:
        cell["find"] = random.randrange(len(finds()))
    return cell


def strike(game, hero):
    """A hero's attack by the rules of the campaign, which are the labyrinth's, too."""
    crests = heroes_wardrobe.Pieces(game)
    return heroes.grown(hero, "KXattack") + hero["kxAttack"] + sum(crests.value(each, "KXattack") for each in crests.worn(hero))


def shown_fight(game, cell):
    """The fight of a cell, with the heroes who are lent for it."""
    row = table("BattleEliteCopyTemplateVO")[cell["battle"]]
    lent = [{"key": hero.ID, "heroId": hero.itemID, "lv": best_level(game)} for hero in table("GMTemplateVO").where(wave=row.waveID)]
    return {"debuffId": row.debuffBox, "maxScore": cell["best"], "win": cell["won"], "battleTemplateId": row.ID,
            "historyKX": max((strike(game, hero) for hero in heroes.owned(game)), default=0),
            "heroDetailedList": [heroes.computed(hero) for hero in lent]}


def told(game, state, pos):
    """What the client shows of a cell."""
    cell = fill(game, cell_at(state, pos))
    info = {"eventType": event_of(cell).eventType, "eventId": cell["event"], "pos": bean(pos),
            "rewardDataList": cell.get("found", []), "countInfo": cell.get("goods", []),
            "selectInfo": {"selectIndex": cell.get("choice", 0), "buffIds": cell.get("charms", []), "posInfo": bean(pos),
                           "rewardList": cell.get("gift", []), "heroDetailedList": cell.get("hired", [])}}
    if "battle" in cell:
        info["battleBean"] = shown_fight(game, cell)
    if "find" in cell and not cell["status"]:
        kind, id, _ = finds()[cell["find"]]
        info["rewardDataList"] = [reward(kind, id, 1)]
    return {"eventType": info["eventType"], "eventStatus": cell["status"], "progress": cell["progress"], "lampTypeInfo": info}


@rule
def CG_Show_Lamp_Info(game, request):
    state = run(game)
    yield "GC_Show_Lamp_Info", {
        "startTime": state["start"], "endTime": state["end"], "surplusRewardList": held(state), "myselfPos": bean(state["at"]),
        "lampLayerList": [{"layer": layer, "latticeList": [shown_column(col, cells) for col, cells in enumerate(columns)]}
                          for layer, columns in enumerate(state["layers"])]}
    yield standing(state)
    if "thanks" in state:
        yield gift(state)


def shown_column(col, cells):
    return {"col": col, "latticeList": [
        {"row": row, "col": col, "eventId": cell["event"], "eventStatus": cell["status"], "eventIcon": event_of(cell).icon}
        for row, cell in enumerate(cells)]}


@rule
def CG_Show_Lattice_Info(game, request):
    yield "GC_Show_Lattice_Info", told(game, run(game), place(request.posInfo))


def may_step(state, to):
    (layer, col, row), here = state["at"], cell_at(state, state["at"])
    if to == NOWHERE:
        return layer + 1 == LAYERS and opens_exit(state)
    if to[0] != layer:
        return to == [layer + 1, 0, 0] and opens_exit(state)
    is_free = here["status"] == DONE or here.get("won", 0) or event_of(here).eventType == SHOP
    columns = state["layers"][layer]
    return (is_free and to[1] == col + 1 and event_of(cell_at(state, to)).eventType != WALL
            and to[2] in ahead(row, columns[col], columns[col + 1]))


@rule
def CG_Goto_Next_Lattice(game, request):
    state, to = run(game), place(request.posInfo)
    if not may_step(state, to):
        raise Refused()
    layer = state["at"][0]
    if to[0] != layer and not state["collected"][layer] and state["scores"][layer] >= layer_reward(layer).score:
        raise Refused(REWARD_WAITS)
    left = cell_at(state, state["at"])
    left["status"] = DONE
    if to == NOWHERE:
        state["over"] = 1
    else:
        state["at"] = to
        if event_of(cell_at(state, to)).eventType == START:
            cell_at(state, to)["status"] = DONE
    yield "GC_Goto_Next_Lattice", {"scoreAll": sum(state["scores"]), "scoreAllStatus": state["prize"], "mySelfPosInfo": bean(state["at"])}
    if left.get("choice") == TRIFLE and "thanks" not in left:  # who had nothing to give comes back with something
        left["thanks"] = 1
        state["thanks"] = reward(Kind.Diamond, 0, 10)
        yield gift(state)


def gift(state):
    return "GC_Lamp_NPC_Award", {"npcInfo": {"selectIndex": THING, "posInfo": bean(state["at"]), "rewardList": [state["thanks"]]}}


@rule
def CG_Get_Lamp_NPC_Award(game, request):
    gift = run(game).pop("thanks", None)
    if not gift:
        raise Refused()
    yield "GC_Get_Lamp_NPC_Award"
    yield "GC_Sys_Reward", {"rewardList": game.give_all([gift])}


def in_box(kind):
    """One of the things that a chest or a heap of its kind may hold, or nothing."""
    row = table("lampBoxTemplateVO").where(type=int(kind))[0]
    chances = [row[f"pro{i}"] for i in (1, 2, 3)]
    thing = random.choices([*row.rewards, None], [*chances[:len(row.rewards)], row.empty])[0]
    return [thing] if thing else []


def stranger(game, state, cell):
    """Behind each choice waits a thing, a charm or a trifle. It is the player's once he says thanks."""
    if cell["progress"] == 0:
        row = random.choice(table("lampNpcTemplateVO").rows)
        cell.update(progress=TO_TAKE, choice=row.Type)
        if row.Type == THING:
            cell["gift"] = [reward(*map(int, row.parameter.split("|")))]
        elif row.Type != TRIFLE:
            cell["charms"] = [charm(int(row.parameter))]
        return []
    cell.update(progress=PAST, status=DONE)
    if cell["choice"] not in (THING, TRIFLE):
        state["charms"] += cell["charms"]
    return game.give_all(cell.get("gift", []))


def take(game, state, cell, answer):
    """Returns what the player gets at once."""
    event, kind = event_of(cell), event_of(cell).eventType
    if kind == STRANGER:
        return stranger(game, state, cell)
    if kind == SHOP:
        bought = cell["goods"][int(answer) - 1]
        goods = table("lampShopTemplateVO")[bought["templateId"]]
        if bought["count"] >= goods.purchaseNum:
            raise Refused()
        bought["count"] += 1
        game.pay(goods.sellType, goods.sellID, goods.price * (goods.discount or WHOLE) // WHOLE)
        return game.give_all([(goods.itemType, goods.itemID, goods.theNumber)])
    cell["status"] = DONE
    if kind in (CHARM, CAMP):
        cell["choice"] = int(answer)
        offers, gathered = (cell["charms"], state["charms"]) if kind == CHARM else (cell["hired"], state["heroes"])
        gathered.append(offers[cell["choice"] - 1])
        return []
    if kind in (CHEST, HEAP):
        cell["found"] = game.give_all(in_box(event.parameter1))
        return cell["found"]
    if kind == FIND:
        state["held"][cell["find"]] += 1
        found, id, _ = finds()[cell["find"]]
        cell["found"] = [reward(found, id, 1)]
    return []


@rule
def CG_Finish_Lattice_Info(game, request):
    state, pos = run(game), place(request.posInfo)
    cell = fill(game, cell_at(state, pos))
    if event_of(cell).eventType == FIGHT and request.param == "-1":  # the last fight has been announced
        cell["progress"] = 1
        yield "GC_Finish_Lattice_Info", told(game, state, pos) | {"posInfo": bean(pos)}
        return
    if pos != state["at"] or cell["status"] == DONE or event_of(cell).eventType in (FIGHT, WALL):
        raise Refused()
    got = take(game, state, cell, request.param)
    if cell["status"] == DONE:
        state["scores"][pos[0]] += POINTS
    answer = told(game, state, pos)
    yield "GC_Finish_Lattice_Info", answer | {"posInfo": bean(pos)}
    yield standing(state)
    if got:
        yield "GC_Sys_Reward", {"rewardList": got}


@dot(DOT)
def reward_waits(game):
    state = game.state("labyrinth")
    return "layers" in state and any(uncollected(state))


@rule
def CG_Get_Layer_Score_Award(game, request):
    if not 0 <= request.layer < LAYERS:
        raise Refused()
    state, row = run(game), layer_reward(request.layer)
    if state["collected"][request.layer] or state["scores"][request.layer] < row.score:
        raise Refused()
    state["collected"][request.layer] = 1
    yield standing(state)
    yield "GC_Sys_Reward", {"rewardList": game.give_all([(row.type, row.itemId, row.Num)])}


@rule
def CG_Get_Layer_Collect_Award(game, request):
    state = run(game)
    if not full_sets(state):
        raise Refused()
    state["held"] = [count - needed for count, (_, _, needed) in zip(state["held"], finds())]
    yield "GC_Get_Layer_Collect_Award", {"surplusRewardList": held(state)}
    yield "GC_Sys_Reward", {"rewardList": game.give_all([set_reward()])}


@rule
def CG_Get_Layer_Function_Info(game, request):
    state = run(game)
    yield "GC_Get_Layer_Function_Info", {"funtionId": request.funtionId, "buffIds": state["charms"], "heroDetailedList": state["heroes"]}


@rule
def CG_Get_Layer_ScoreAll_Award(game, request):
    state, row = run(game), table("lampRewardTemplateVO")[request.scoreTemplateId]
    if not state["over"] or state["prize"] or not row.scoreLow <= sum(state["scores"]) <= row.scoreHigh:
        raise Refused()
    state["prize"] = 1
    yield standing(state)
    yield "GC_Sys_Reward", {"rewardList": game.give_all(row.rewards)}


@rule
def CG_Lamp_War_Start(game, request):
    state = run(game)
    cell = cell_at(state, state["at"])
    battle = table("BattleEliteCopyTemplateVO")[cell.get("battle", 0)]
    if cell["status"] == DONE or battle.waveID != request.waveId or not Counter(request.debuffId) <= Counter(battle.debuffBox):
        raise Refused()
    state["fight"] = {"wave": battle.waveID, "handicaps": list(request.debuffId), "begun": now()}
    yield "GC_Lamp_War_Start", {"waveId": battle.waveID}


def is_fighting(game, wave):
    return game.state("labyrinth").get("fight", {}).get("wave") == wave


def end_fight(game, request):
    """A fight may be fought again for more points, of which only the best result counts."""
    state = game.state("labyrinth")
    fight, cell = state.pop("fight"), cell_at(state, state["at"])
    star, rewards = campaign.stars_for(campaign.waves()[fight["wave"]], request.ep), []
    if star:
        score = table("lampConsTemplateVO")[1].basicIntegral + sum(table("DebuffBoxTemplateVO")[id].score for id in fight["handicaps"])
        gained = max(score - cell["best"], 0)
        state["scores"][state["at"][0]] += gained
        battle_passes.earn(game, battle_passes.THIRD, gained)
        if not cell["won"]:
            rewards = game.give_all([tuple(map(int, each.split("|"))) for each in event_of(cell).parameter2.split(",")])
        cell.update(won=1, best=max(cell["best"], score))
    yield "GC_War_End", {"win": int(star > 0), "waveId": fight["wave"], "star": star, "RewardsList": [{"rewardDataList": rewards}]}
    yield standing(state)
