"""What members give to their club and find there: contributions, red packets and gift bags."""
import random

from clock import until_day
from kit import *
from rules import club, club_donations, club_dungeon, club_members, mail
from rules.charge import purchase
from rules.friends import was_here
from rules.people import contests, who
from rules.role import role

PACKETS_FUNCTION = 5  # of a club
SENDERS, PICKERS = 1, 2  # the rankings
# Some members have picked before the player looks, and not the same number from each packet.
CLUB_KINDS = {1: 3, 2: 4, 3: 9}  # from those that the club itself gives, by their feeType
SENT_BEFORE = {3: 2, 8: 7}  # from those that two members have sent, by their feeID
CLUB_DOT, CONTRIBUTION_DOT, BAG_DOT = 3, 51, 58
BAG_GEMS = {1: 15, 2: 30, 3: 45}  # in the bags of a day, by their templateId
PICK_EVERY = 10 * MINUTE  # a member comes to each packet
TOLD_DAYS = 3  # before this one, of which the club's log tells whoever was away


def general():
    return table("ClubGeneralTemplateVO").rows[0]


# Contributions, and the chests that the club's score opens.

def catch_up(game):
    """Begins the day if that is due, and returns what the player has done in it. The club's score begins anew with what
    the others have given already. Who changes clubs finds that of the new one, but has still given and collected once."""
    record, state = club.own(game), game.state("club_day", this_day)
    if "done" not in state:
        state.update(done=[], boxes=[], level=record["lv"])
    if state.get("club") != record["id"]:
        state["club"] = record["id"]
        feed(game, club.life(game))
        if tell_of_others(game, club.life(game)):
            game.push("GC_Load_Club_Log_Info", {"logInfoList": club.life(game)["log"]})
        given = [club.given_on(game, each, this_day()) for each in club.life(game)["members"]]
        record["contributeNum"], record["score"] = sum(count > 0 for count in given), sum(given)
        if record["id"] not in state.setdefault("counted", []):
            state["counted"].append(record["id"])
            game.give(Kind.ClubExp, 0, record["score"])  # each offer brings as much of both
        club.changed(game)
    return state


def feed(game, life):
    """What the others have given on the days since the player was here last."""
    missed = range(life.get("fed", this_day()) + 1, this_day())
    life["fed"] = this_day()
    if given := sum(club.given_on(game, each, day) for each in life["members"] if "days" not in each for day in missed):
        game.give(Kind.ClubExp, 0, given)


def tell_of_others(game, life):
    """The club's log has what they have given lately, and who has sent a red packet. Says whether that is new."""
    today, entries = this_day(), []
    first = day_of(life.get("joined", 0)) if club.is_young(game) else today - TOLD_DAYS
    for day in range(max(life.get("told", 0) + 1, first), today + 1):
        begin = min(day_begins(day), now())  # which is still to come after a journey west

        def tell(key, model, *values):
            share = random.Random(f"{day} {key} {model} {values}").random()
            moment = begin + int(share * min(now() - begin, DAY))  # what is counted today has been given by now
            was_here(game, key, moment)
            entries.append(club.log_entry(moment, model, who(game, key).name, *values))
        for each in life["members"]:
            left = 0 if each["uid"] == role(game)["roleKey"] else club.given_on(game, each, day)
            for offer in sorted(table("OfferTemplateVO").rows, key=lambda row: -row.ownOffer):
                if offer.ownOffer <= left:
                    left -= offer.ownOffer
                    tell(each["uid"], club.CONTRIBUTED, offer.nameID)
        if club.own(game)["lv"] >= table("ClubFunctionTemplateVO")[PACKETS_FUNCTION].openLv:
            for key, _ in senders(game, day):
                tell(key, club.PACKET)
    life["told"] = today
    club.add_to_log(game, entries)
    return bool(entries)


@at_login
def GC_Load_Club_Log_Info(game):
    if role(game)["clubId"]:
        tell_of_others(game, club.life(game))
        yield {"logInfoList": club.life(game)["log"]}


@dot(CONTRIBUTION_DOT)
def may_contribute(game):
    """Once a day, if the player has the gold for the smallest offer, or there is a chest to open."""
    if not role(game)["clubId"]:
        return False
    state, smallest = catch_up(game), table("OfferTemplateVO").rows[0]
    reached = [row.scoreID for row in boxes(state) if row.scoreGrade <= club.own(game)["score"]]
    can_give = not state["done"] and game.fields("GC_Loading_Role", "roleResBean")["gold"] >= smallest.itemNum
    return can_give or set(reached) - set(state["boxes"])


def boxes(state):
    row = club.level_row(state["level"])
    return [table("ClubScoreTemplateVO")[row[f"scoreID{place}"]] for place in range(1, 5)]


@closes("club_day", this_day)
def send_chests(game, send=mail.send_left):
    """Those that nobody has opened."""
    state = game.state("club_day")
    if role(game)["clubId"] and state.get("club") == club.own(game)["id"]:
        full = [row for row in boxes(state) if row.scoreGrade <= club.own(game)["score"] and row.scoreID not in state["boxes"]]
        state["boxes"] += [row.scoreID for row in full]
        send(game, "Club_ClubContribution", [each for row in full for each in row.rewards])


@club.at_parting
def leave_chests(game):
    """Whoever was let go before this day has none of its chests or bags."""
    game.state("club_day", this_day)
    bags = game.state("club_bags", this_day)
    if club.let_go_at(game) >= day_begins(this_day()):
        send_chests(game, club.send_after)
    else:
        bags.clear()


@rule
def CG_Get_Contribute_State(game, request):
    state = catch_up(game)
    yield "GC_Get_Contribute_State", {"rewardScoreIdList": state["boxes"], "scoreLv": state["level"],
                                      "contributeFinishIdList": state["done"]}


@rule
def CG_Contribution(game, request):
    state, offer = catch_up(game), table("OfferTemplateVO")[request.contributeId]
    if offer.offerID in state["done"] or role(game)["vipLv"] < offer.vipLevel:
        raise Refused()
    game.pay(offer.itemType, offer.itemID, offer.itemNum)
    record = club.own(game)
    record["contributeNum"] += not state["done"]
    record["score"] += offer.score
    record["clubContribute"] += offer.ownOffer
    state["done"].append(offer.offerID)
    club.contribute(game, offer.ownOffer)
    game.give(Kind.ClubExp, 0, offer.clubExp)
    earned = game.give(offer.rewardType1, offer.rewardId1, offer.rewardNum1)
    club.log(game, club.CONTRIBUTED, role(game)["name"], offer.nameID)
    yield "GC_Contribution", {"contributeId": offer.offerID}
    yield "GC_Sys_Reward", {"rewardList": [earned]}


@rule
def CG_Get_Score_Reward(game, request):
    state = catch_up(game)
    box = next((row for row in boxes(state) if row.scoreID == request.scoreId), None)
    if not box or box.scoreID in state["boxes"] or box.scoreGrade > club.own(game)["score"]:
        raise Refused()
    state["boxes"].append(box.scoreID)
    game.give_all(box.rewards)  # without a notice: the chest's window has just shown them
    yield "GC_Get_Score_Reward", {"scoreId": box.scoreID}


# Red packets: what is in one is shared out by chance.

def senders(game, day):
    """Each day two of those who come daily send one, with its feeID."""
    here = club.regulars(game)
    return list(zip(random.Random(f"packets {day} {club.own(game)['id']}").sample(here, min(len(here), len(SENT_BEFORE))), SENT_BEFORE))


def packets(game):
    """The day's own. The club has one of each kind, and two members have sent some. Who changes clubs has picked already."""
    me, here, members = role(game)["roleKey"], club.own(game)["id"], club.mates(game)
    state = game.state("club_packets", this_day)
    if state.get("club") != here:
        picked = [each["id"] for each in state.get("list", []) if has_picked(game, each)]
        state.update({"sent": 0, "got": 0, "picks": []} | state)  # what he has done that day still counts
        state.update(club=here, list=[])
        for row in table("ClubFeeTemplateVO").rows:
            if row.feeType in CLUB_KINDS:
                pickers = members[:CLUB_KINDS[row.feeType]]
                add_packet(game, row, 0, pickers + [me] if row.feeID in picked else pickers)
        for sender, id in senders(game, this_day()):
            add_packet(game, table("ClubFeeTemplateVO")[id], sender, pickers=members[1:SENT_BEFORE[id] + 1])
    return state


def add_packet(game, row, sender, pickers):
    """The sender is 0 if the club itself gives it."""
    packet = {"key": game.new_key(), "id": row.feeID, "sender": sender, "taken": [], "next": now() + PICK_EVERY}
    for key in pickers:
        packet["taken"].append([key, share(packet)])
    game.state("club_packets")["list"].append(packet)
    return packet


def share(packet):
    """What the next one picks."""
    row, number = table("ClubFeeTemplateVO")[packet["id"]], len(packet["taken"])
    left = row.feeRewardNum - sum(count for _, count in packet["taken"])
    if number == row.feeNum - 1:
        return left
    return max(1, int(left / (row.feeNum - number) * random.Random(packet["key"] * 100 + number).uniform(0.4, 1.6)))


def others_pick(game, packet):
    """One after the other; they leave a share for the player. Says whether anybody has come."""
    before, picked = len(packet["taken"]), {key for key, _ in packet["taken"]}
    members = [key for key in club.mates(game) if key not in picked]
    most = table("ClubFeeTemplateVO")[packet["id"]].feeNum - (not has_picked(game, packet))
    while packet.setdefault("next", now()) <= now() and members and len(packet["taken"]) < most:
        packet["taken"].append([members.pop(0), share(packet)])
        packet["next"] += PICK_EVERY
    return len(packet["taken"]) > before


@after("CG_Sys_GetTime")
def members_pick(game, name):
    if role(game)["clubId"]:
        for packet in packets(game)["list"]:
            if others_pick(game, packet):
                push_packet(game, packet, CHANGED)


def has_picked(game, packet):
    return int(any(key == role(game)["roleKey"] for key, _ in packet["taken"]))


def shown_packet(game, packet):
    if packet["sender"]:
        return {"giftKey": packet["key"], "giftId": packet["id"], "giftRoleName": who(game, packet["sender"]).name,
                "useNum": len(packet["taken"]), "isGet": has_picked(game, packet)}
    best = max(packet["taken"], key=lambda taken: taken[1], default=None)
    return {"giftKey": packet["key"], "giftId": packet["id"], "useNum": len(packet["taken"]), "isGet": has_picked(game, packet),
            "MaxRoleName": who(game, best[0]).name if best else ""}


def push_packet(game, packet, operation):
    if packet["sender"]:
        game.push("GC_Update_GetClubGift", {"operType": operation, "roleGiftInfoList": shown_packet(game, packet)})
    else:
        game.push("GC_Update_ClubGiftInfo", {"operType": operation, "myGiftInfoList": shown_packet(game, packet)})


def all_packets(game):
    state = packets(game)
    for packet in state["list"]:
        others_pick(game, packet)
    return {"sendTimes": state["sent"], "getTimes": state["got"], "myGiftInfoList": state["picks"],
            "roleGiftInfoList": [shown_packet(game, each) for each in state["list"] if each["sender"]],
            "clubGiftInfoList": [shown_packet(game, each) for each in state["list"] if not each["sender"]]}


@at_login
def GC_Load_Club_Gift_Info(game):
    if role(game)["clubId"]:
        yield all_packets(game)


@after("CG_Enter_Club")
def show_packets(game, name):
    """Whoever is new in the club finds them in the hall."""
    game.push("GC_Load_Club_Gift_Info", all_packets(game))


def find_packet(game, key):
    packet = next((each for each in packets(game)["list"] if each["key"] == key), None)
    if not packet:
        raise Refused()
    return packet


@rule
def CG_SendClubGift(game, request):
    state, row = packets(game), table("ClubFeeTemplateVO")[request.giftId]
    if (state["sent"] >= general().sendFeeLimit or row.feeType in CLUB_KINDS or role(game)["vipLv"] < row.vipLevel
            or club.own(game)["lv"] < row.openLevel):
        raise Refused()
    game.pay(Kind.Diamond, 0, row.costNum)
    state["sent"] += 1
    count_gems(game, SENDERS, row.costNum)
    game.give(Kind.ClubExp, 0, row.clubexp)
    game.give_all(row.rewards)
    push_packet(game, add_packet(game, row, role(game)["roleKey"], []), ADDED)
    club.log(game, club.PACKET, role(game)["name"])
    yield "GC_SendClubGift", {"sendTimes": state["sent"]}


@rule
def CG_GetClubGift(game, request):
    state, packet = packets(game), find_packet(game, request.giftKey)
    row = table("ClubFeeTemplateVO")[packet["id"]]
    if has_picked(game, packet) or len(packet["taken"]) >= row.feeNum or club.own(game)["lv"] < row.openLevel:
        raise Refused()
    if packet["sender"]:
        if state["got"] >= general().getFeeLimit:
            raise Refused()
        state["got"] += 1
    count = share(packet)
    packet["taken"].append([role(game)["roleKey"], count])
    if row.feeRewardType == Kind.Diamond:
        count_gems(game, PICKERS, count)
    push_packet(game, packet, CHANGED)
    giver = who(game, packet["sender"]).name if packet["sender"] else club.own(game)["clubName"]
    pick = {"giftRoleName": giver, "itemType": row.feeRewardType, "itemId": row.feeRewardID, "itemCount": count}
    state["picks"] = state["picks"][1 - general().feeMsgNum:] + [pick]
    game.push("GC_Update_MyGetClubGift", {"clubGiftInfoList": pick})
    yield "GC_GetClubGift", {"getTimes": state["got"], "reward": game.give(row.feeRewardType, row.feeRewardID, count)}


@rule
def CG_Show_GiftRewardInfo(game, request):
    packet = find_packet(game, request.giftKey)
    row = table("ClubFeeTemplateVO")[packet["id"]]
    yield "GC_Show_GiftRewardInfo", {"clubGiftRewardList": [
        who(game, key).shown("ClubGiftRewardBean", itemType=row.feeRewardType, itemId=row.feeRewardID, itemNum=count)
        for key, count in packet["taken"]]}


def count_gems(game, ranking, count):
    gems = club.member(game, role(game)["roleKey"]).setdefault("gems", {})
    gems[str(ranking)] = gems.get(str(ranking), 0) + count


@rule
def CG_Show_RoleSendGiftRank(game, request):
    """By the gems that the members have sent or picked since they came. For those of the others a part of their contributions stands in."""
    me, part = role(game)["roleKey"], 3 if request.rankType == SENDERS else 5
    gems = {each["uid"]: each.get("gems", {}).get(str(request.rankType), 0) if each["uid"] == me else each["total"] // part
            for each in club.life(game)["members"]}
    yield "GC_Show_RoleSendGiftRank", {"rankType": request.rankType,
                                       "clubGiftRankList": contests.ranking(game, "ClubGiftRankBean", gems, "diamondNum")}


# Gift bags, which purchases of the members bring.

def bag(game, giver, template):
    return {"keyId": game.new_key(), "uid": who(game, giver).member_id, "name": who(game, giver).name,
            "startTime": now(), "endTime": now() + until_day(this_day() + 1), "templateId": template}


def bags(game):
    """Another club has bags of its own, but no more for the player than he had left that day."""
    here, state = club.own(game)["id"], game.state("club_bags", this_day)
    if state.get("club") != here:
        left = [each["templateId"] for each in state["waiting"]] if "waiting" in state else list(BAG_GEMS)
        state.update(club=here, opened=[], waiting=[bag(game, giver, template) for template, giver in zip(left, club.mates(game))])
    return state


@purchase
def bring_bag(game, product):
    """A pack that the player has chosen brings one to each member, himself among them. His own lies before the others'."""
    for row in table("RefreshGiftPackTemplateVO").where(statusID=product.statusID) if role(game)["clubId"] else ():
        bags(game)["waiting"].insert(0, bag(game, role(game)["roleKey"], row.id))


def inside(bag):
    return Kind.Diamond, 0, BAG_GEMS[bag["templateId"]]


@closes("club_bags", this_day)
def send_bags(game):
    """Those that nobody has opened."""
    mail.send_left(game, "Club_MailGifts", [inside(bag) for bag in game.state("club_bags").get("waiting", [])])


@dot(BAG_DOT)
def bag_waits(game):
    return role(game)["clubId"] and bags(game)["waiting"]


@dot(CLUB_DOT)
def club_calls(game):
    """On the way from the city."""
    return role(game)["clubId"] and (may_contribute(game) or bag_waits(game) or club_members.applicants_wait(game)
                                     or club_members.post_reward_waits(game) or club_dungeon.calls(game)
                                     or club_donations.scraps_wait(game))


@rule
def CG_Show_ResetGiftInfo(game, request):
    yield "GC_Show_ResetGiftInfo", {"clubGiftRewardList": bags(game)["waiting"]}


@rule
def CG_Show_ResetGiftRecord(game, request):
    yield "GC_Show_ResetGiftRecord", {"clubGiftRewardList": bags(game)["opened"]}


@rule
def CG_Get_ResetGiftAward(game, request):
    state = bags(game)
    bag = next((each for each in state["waiting"] if each["keyId"] == request.id), None)
    if not bag:
        raise Refused()
    state["waiting"].remove(bag)
    found = game.give(*inside(bag))
    names = "|".join(each.replace("|", "") for each in (bag["name"], role(game)["name"]))
    state["opened"].append(bag | {"name": names, "receiveTime": now(), "rewardDataList": [found]})
    yield "GC_Get_ResetGiftAward", {"removeKeyId": bag["keyId"]}
    yield "GC_Sys_Reward", {"rewardList": [found]}
