"""The events in which heroes are handed in, lent, or bought in boxes."""
import random

from fights import shown_skin
from kit import *
from rules import activities, artifacts, heroes, heroes_wardrobe, retrieve
from rules.charge import purchase

BOXES, CONTRACT, GATHERING = 380, 474, 489  # the types of the activities
ANY_HERO, HERO, ARTIFACT, ITEM, COSTUME = 1, 2, 3, 4, 5  # the kinds of a cost in the gathering
TAKEN = 2  # the state of an entry
BOX, LARGE_GIFT = 1, 2  # what was opened
GIFTS = 4  # boxes that can be bought before the large gift opens
CONTRACT_ENDED = 58  # the cause of a reward
PARTING_GIFT = (Kind.NormalItem, 103, 20)  # of a guest
CONTRACT_DOT, BOX_DOT = 78, 222


def hand_in_hero(game, key, cost):
    """These return what had gone into him, or into it, and comes back."""
    hero = heroes.find(game, key)
    form = table("HeroTemplateVO")[hero["heroId"]]
    if cost["rewardKind"] == ANY_HERO:
        fits = form.star == cost["quality"] and cost["rewardId"] in (0, form.campType)
    else:
        fits = form.heroID == cost["rewardId"]
    if not fits:
        raise Refused()
    return game.give_all(heroes.use_up(game, [hero]))


def hand_in_artifact(game, key, cost):
    owned = heroes_wardrobe.Artifacts(game)
    artifact = owned.find(key)
    if not artifact or artifact.get("heroKey") or artifact["artifactId"] != cost["rewardId"]:
        raise Refused()
    owned.all().remove(artifact)
    game.push("GC_UpDate_Artifact_List", {"statusType": heroes.REMOVED, "updateArtifactList": [artifact]})
    return artifacts.give_back(game, artifact)


def hand_in_costume(game, key, cost):
    heroes_wardrobe.end_skins(game)
    costume = next((skin for skin in heroes_wardrobe.skins(game) if skin["skinKey"] == key), None)
    if not costume or costume["heroKey"] or costume["skinId"] != cost["rewardId"]:
        raise Refused()
    heroes_wardrobe.lose_skin(game, costume)
    return []


HAND_IN = {ANY_HERO: hand_in_hero, HERO: hand_in_hero, ARTIFACT: hand_in_artifact, COSTUME: hand_in_costume}


@activities.renewed(GATHERING)
def gather_anew(game, activity):
    for entry in game.fields("GC_Show_Hero_Exchange_Activity_Detail")["activityItemBeanList"]:
        entry["rewardState"] = 0


@rule
def CG_Hero_Exchange_Reward(game, request):
    activities.required(game, GATHERING)
    entries = game.fields("GC_Show_Hero_Exchange_Activity_Detail")["activityItemBeanList"]
    entry = next((entry for entry in entries if entry["activityItemId"] == request.activityItemId), None)
    if not entry or entry["rewardState"]:
        raise Refused()
    chosen, back = (request.consumeItemOne, request.consumeItemTwo, request.consumeItemThree, request.consumeItemFour), []
    worn = [each for hero in heroes.owned(game) if any(hero["key"] in keys for keys in chosen)
            for each in heroes_wardrobe.belongings(game, hero)]
    for cost, keys in zip(entry["consumeItemList"], chosen):
        if cost["rewardKind"] == ITEM:
            game.pay(cost["quality"], cost["rewardId"], cost["rewardCount"])
            continue
        if len(set(keys)) != cost["rewardCount"] or len(keys) != cost["rewardCount"]:
            raise Refused()
        for key in keys:
            back += HAND_IN[cost["rewardKind"]](game, key, cost)
    entry["rewardState"] = TAKEN
    gained = game.give_all(entry["itemRewardList"])
    yield "GC_Hero_Exchange_Reward"
    yield "GC_Sys_Reward", {"rewardList": gained + summed(back) + worn}


@activities.renewed(CONTRACT)
def lend_anew(game, activity):
    game.fields("GC_Hero_Trial_Info").update(trialState=0, targetHeroCode=0, targetHeroLv=0, targetSkinId=0, trialHeroLv=1)


@rule
def CG_Hero_Trial_Info(game, request):
    """The guest stays until the event ends."""
    info = game.fields("GC_Hero_Trial_Info")
    info["trialTime"] = activities.time_left(game, CONTRACT)
    if info["trialTime"]:
        info["endTime"] = now() + info["trialTime"]
    for partner in heroes.owned(game):
        if partner["isTrial"] == heroes.PARTNER:
            info.update(shown_partner(partner))


def shown_partner(hero):
    return {"targetHeroCode": hero["heroId"], "targetHeroLv": hero["lv"], "targetSkinId": shown_skin(hero)}


def contracted(game, partner_key):
    """The lent hero at the level of one of the player's own."""
    activities.required(game, CONTRACT)
    info, partner = game.fields("GC_Hero_Trial_Info"), heroes.find(game, partner_key)
    star = table("HeroTemplateVO")[partner["heroId"]].star
    if info["trialState"] or not info["trialHeroCode"] or star < constants().heroLevelStandard:
        raise Refused()
    return newcomer(game, info["trialHeroCode"], partner["lv"], partner.get("stepLv", 0))


def newcomer(game, id, level, step=0):
    """A hero as he would join the others."""
    return heroes.dressed(game, {"key": game.new_key(), "heroId": id, "lv": level, "stepLv": step})


@rule
def CG_Compare_Hero_Trial(game, request):
    strengthened = contracted(game, request.targetHeroKey)
    bare = newcomer(game, strengthened["heroId"], 1)
    yield "GC_Compare_Hero_Trial", {"fightPower": bare["fightPower"], "heroAttributeBean": strengthened}


@rule
def CG_Fetch_Hero_Trial(game, request):
    info = game.fields("GC_Hero_Trial_Info")
    hero = contracted(game, request.targetHeroKey) | {"isTrial": heroes.GUEST, "trialTime": info["endTime"], "getTime": now()}
    partner = heroes.find(game, request.targetHeroKey)
    partner["isTrial"] = heroes.PARTNER
    heroes.owned(game).append(hero)
    heroes.meet(game, hero["heroId"])
    game.push("GC_Show_Obtain_HeroIds")  # to which the client adds no lent hero by itself
    heroes.push_heroes(game, [hero, partner])
    info.update(shown_partner(partner), trialState=1, trialHeroLv=hero["lv"])
    yield "GC_Fetch_Hero_Trial", {"heroAttributeBean": hero}
    yield "GC_Hero_Trial_Info"


@dot(CONTRACT_DOT)
def guest_waits(game):
    """For a partner who has enough stars."""
    if not activities.of_type(game, CONTRACT) or game.fields("GC_Hero_Trial_Info")["trialState"]:
        return False
    return any(table("HeroTemplateVO")[hero["heroId"]].star >= constants().heroLevelStandard for hero in heroes.owned(game))


@after("CG_Sys_GetTime", "CG_Red_Point", "CG_Hero_Trial_Info")
def end_contracts(game, name):
    """The guest leaves with the event, and the partner is free again. Only guests have a time."""
    guests = [hero for hero in heroes.owned(game) if 0 < hero["trialTime"] <= now()]
    if not guests:
        return
    first_levels = game.state("contracts")  # of guests in games from when they could still be trained
    left = retrieve.merged([PARTING_GIFT] * len(guests) + [
        cost for guest in guests for cost in heroes.training(game, guest, first_levels.pop(str(guest["key"]), guest["lv"]))])
    heroes.remove(game, guests)
    partners = [hero for hero in heroes.owned(game) if hero["isTrial"] == heroes.PARTNER]
    for partner in partners:
        partner["isTrial"] = 0
    heroes.push_heroes(game, partners)
    game.push("GC_Sys_Reward", {"type": CONTRACT_ENDED, "rewardList": retrieve.shown(left)})
    game.give_all(left)


@activities.renewed(BOXES)
def fill_boxes_anew(game, activity):
    game.fields("GC_Show_Hero_Gift_Data").update(buyNUm=0, modelId=0, boxStatus=0)


@rule
def CG_Show_Hero_Gift_Data(game, request):
    game.fields("GC_Show_Hero_Gift_Data")["lastTime"] = activities.time_left(game, BOXES)


def large_box_waits(game):
    gifts = game.fields("GC_Show_Hero_Gift_Data")
    return gifts["buyNUm"] >= GIFTS and not gifts["boxStatus"]


@dot(BOX_DOT)
def hero_gift_waits(game):
    return bool(activities.of_type(game, BOXES)) and large_box_waits(game)


@activities.left(BOXES)
def left_box(game, activity):
    gifts = game.fields("GC_Show_Hero_Gift_Data")
    if not large_box_waits(game):
        return []
    gifts["boxStatus"] = 1
    return gifts["list"][-1]["rewardList"]


def hand_out(game, box, kind):
    return {"id": box["id"], "type": kind, "rewardList": game.give_all(box["rewardList"])}


@purchase
def open_gift_box(game, row):
    """The client asks for the new state once its light has found the box."""
    if row.statusID != constants().heroSendGiftStatusId:
        return False
    activities.required(game, BOXES)
    gifts = game.fields("GC_Show_Hero_Gift_Data")
    if gifts["buyNUm"] >= GIFTS:
        raise Refused()
    box = random.choice(gifts["list"][:-1])
    gifts.update(buyNUm=gifts["buyNUm"] + 1, modelId=box["id"])
    game.push("GC_Get_Hero_Gift_Award", hand_out(game, box, BOX))
    return True


@rule
def CG_Get_Hero_Gift_Award(game, request):
    activities.required(game, BOXES)
    gifts = game.fields("GC_Show_Hero_Gift_Data")
    if not large_box_waits(game):
        raise Refused()
    gifts["boxStatus"] = 1
    yield "GC_Get_Hero_Gift_Award", hand_out(game, gifts["list"][-1], LARGE_GIFT)
    yield "GC_Show_Hero_Gift_Data"
