"""The role, which is the player's character: its name, level and looks, its currencies, and its stamina."""
import itertools

from kit import *
from rules import activities, mail
from rules.functions import levels_of, open_functions

PURSE = {  # the field of each currency
    Kind.Silver: "gold", Kind.Diamond: "diamond", Kind.Honor: "exploit",
    Kind.MiddleHonor: "honour_M", Kind.AdvanceHonor: "honour_H", Kind.herosoul: "herosoul", Kind.Essence: "essence",
    Kind.ShakeDice: "goldPetScore", Kind.CompetitionJiFen: "contestScore",
    Kind.RouletteScore: "turntableEssence", Kind.Mineral: "mineral", Kind.WuExploit: "wuExploit",
    Kind.LadderMatchMedal: "medalTotal", Kind.LadderMatchScore: "ladderscore", Kind.FriendShip: "friendship",
    Kind.AllStarIntegral: "allstarScore", Kind.CrossServAllStar: "crossAllstarScore", Kind.LAMP_SCORE: "lampScore",
    Kind.MysteryLandStrength: "treasure", Kind.CrossArenaCoin: "crossArenaCoin", Kind.PantheonCurrency: "pantheonBadge",
}

STAMINA_PER_LEVEL = 10
LENT = 7 * DAY  # a frame that doesn't stay
VIPS_OF_A_COLOUR = 3  # levels whose players' names have the same colour


def name_colour(vip):
    """Without a VIP level that others may see there is none."""
    return -(-vip // VIPS_OF_A_COLOUR)


def role(game):
    info = game.fields("GC_Loading_Role", "roleInfoBean")
    info["nameColor"] = name_colour(0 if info["vipSwitch"] else info["vipLv"])
    truce = game.player.state.get("truce")
    if truce:
        info["nowarTime"] = max(0, truce["end"] - now())
    return info


def level_at(game, moment):
    return role(game)["lv"] - sum(reached > moment for reached in game.state("levels").values())


def privileges(game):
    """What the player's VIP level brings. The levels begin with 0, the rows with 1."""
    return table("VipPrivilegeTemplateVO")[role(game)["vipLv"] + 1]


def spending(game):
    """`gems` are all that count for the events that reward spending, and `kept` those of them that have not come back."""
    spent = game.state("spent")
    spent.setdefault("gems", 0)
    spent.setdefault("kept", spent["gems"])
    return spent


def note_spending(game, gems):
    spent = spending(game)
    spent["gems"] += gems
    spent["kept"] += gems


def take_back_spending(game, gems):
    """Gems that a thing gives back aren't spent any more."""
    spending(game)["kept"] -= gems


def invest(game, kind, id, count):
    """Pays what the thing that it is put into gives back one day. Gems that have come back so are put in again before more count."""
    if kind != Kind.Diamond:
        return game.pay(kind, id, count)
    stake_gems(game, count)
    spent = spending(game)
    spent["kept"] += count
    spent["gems"] = max(spent["gems"], spent["kept"])


def stake_gems(game, count):
    """Pays gems that may come back. They aren't spent, also if they are lost with a bet; those for tries are once they are used."""
    spent = game.state("spent")
    before = dict(spent)
    game.pay(Kind.Diamond, 0, count)
    spent.clear()
    spent.update(before)


class Tries:
    """What was free is used first. Gems for more count as spent once these are used, and come back if they never are.

    `counts` is where the player's state tells how many were bought, and how many are left or, where so many are `free` at the moment,
    how many were used. Of those that are bought the first ones have these `prices`, and all later ones the last of them."""

    def __init__(self, game, counts, prices, free=None, count="fights", bought="bought"):
        self.game, self.counts, self.prices, self.free = game, counts, prices, free
        self.count_key, self.bought_key, self.unused_key = count, bought, f"{bought}Unused"

    @property
    def bought(self):
        return self.counts.get(self.bought_key, 0)

    @property
    def left(self):
        count = self.counts.get(self.count_key, 0)
        return count if self.free is None else self.free + self.bought - count

    @property
    def unused(self):
        """Of those that were bought. Where the state tells how many are left, further ones may come for nothing."""
        return min(self.left, self.bought, self.counts.get(self.unused_key, self.bought))

    def cost(self, first, count):
        """Of so many after the first ones that were bought."""
        return sum(self.prices[min(number, len(self.prices) - 1)] for number in range(first, first + count))

    def buy(self, count=1):
        stake_gems(self.game, self.cost(self.bought, count))
        unused = self.unused + count
        self.counts[self.bought_key] = self.bought + count
        if self.free is None:
            self.counts.update({self.count_key: self.left + count, self.unused_key: unused})

    def use(self, count=1):
        before, unused = self.counts.get(self.count_key, 0), self.unused
        self.counts[self.count_key] = before - count if self.free is None else before + count
        note_spending(self.game, self.cost(self.bought - unused, unused - self.unused))
        if self.free is None:
            self.counts[self.unused_key] = self.unused

    def pay_back(self, title):
        if self.unused > 0:
            gems = self.cost(self.bought - self.unused, self.unused)
            mail.send(self.game, title, "SideModes_MailUnused", [reward(Kind.Diamond, 0, gems)])


def buy_help(game, state, kind, id, count):
    """Pays for what helps in all further fights of a siege or battle. Gems for it count as spent with the next one."""
    if kind == Kind.Diamond:
        stake_gems(game, count)
    else:
        game.pay(kind, id, count)
    state.setdefault("untried", []).append(reward(kind, id, count))


def use_help(game, state):
    note_spending(game, sum(each["rewardCount"] for each in state.pop("untried", []) if each["rewardKind"] == Kind.Diamond))


def pay_back_help(game, state, title):
    """Of which no fight has made use."""
    if "untried" in state:
        mail.send(game, title, "SideModes_MailUnused", summed(state.pop("untried")))


@activities.total("gems spent")
def gems_spent(game):
    return game.state("spent").get("gems", 0)


@holding(*PURSE, currencies=True)
def purse(game, kind, id, change):
    amounts = game.fields("GC_Loading_Role", "roleResBean")
    if amounts[PURSE[kind]] + change < 0:
        raise Refused(NOT_ENOUGH)
    amounts[PURSE[kind]] += change
    if kind == Kind.Diamond and change < 0:
        note_spending(game, -change)
    game.push("GC_Update_RoleRes", {"roleResBean": amounts})


@rule
def CG_Update_Role(game, request):
    yield "GC_Update_Role", {"roleInfoBean": role(game)}


@holding(Kind.PlayerExp)
def experience(game, kind, id, change):
    """A level's row says how much leads to the next one."""
    info, levels, before = role(game), table("PlayerExpTemplateVO"), levels_of(game)
    info["curExp"] += change
    while info["lv"] + 1 in levels and info["curExp"] >= levels[info["lv"]].exp:
        info["curExp"] -= levels[info["lv"]].exp
        info["lv"] += 1
        game.state("levels")[str(info["lv"])] = now()
        game.give(Kind.Diamond, 0, levels[info["lv"]].getDiamond)
        game.give(Kind.Strength, 0, STAMINA_PER_LEVEL)
    info["curExp"] = min(info["curExp"], levels[info["lv"]].exp)  # no level follows the last one
    game.push("GC_Update_Role", {"roleInfoBean": info})
    tell_opened(game, before)


def tell_opened(game, before):
    opened = open_functions(game, before)
    if opened["openFunctionList"]:
        game.push("GC_Update_OpenFunction", opened)


@holding(Kind.vipnumber)
def vip_points(game, kind, id, change):
    info, before = role(game), levels_of(game)
    info["vipIntegral"] += change
    info["vipLv"] = max(row.vipLv for row in table("VipTemplateVO").rows if row.vipIntegral <= info["vipIntegral"])
    activities.note_milestones(game, activities.VIP_PACKS, range(before[1] + 1, info["vipLv"] + 1))
    game.push("GC_Update_Role", {"roleInfoBean": info})
    tell_opened(game, before)


def stamina_now(game):
    """Stamina and energy come back point by point, up to the limits of the role's level."""
    amounts, limits = game.fields("GC_Show_Physical", "physicalInfo"), table("PlayerExpTemplateVO")[role(game)["lv"]]
    for field, interval in ("physical", constants().physicalRecoverTime), ("energy", constants().energyRecoverTime):
        changed = field + "ChangeTime"
        missing = max(0, limits[field] - amounts[field])
        amounts[changed] = min(amounts[changed], now())  # the clock may have been put back
        points = min(missing, (now() - amounts[changed]) // interval)
        amounts[field] += points
        amounts[changed] = now() if points == missing else amounts[changed] + points * interval
    return amounts


@after("CG_Sys_GetTime")
def tell_recovery(game, name):
    """An open screen does not count the time itself, so it is told of each new point."""
    amounts = game.fields("GC_Show_Physical", "physicalInfo")
    before = amounts["physical"], amounts["energy"]
    amounts = stamina_now(game)
    if (amounts["physical"], amounts["energy"]) != before:
        game.push("GC_Update_Physical", {"physicalInfo": amounts})


@at_login
def GC_Show_Physical(game):
    yield {"physicalInfo": stamina_now(game)}


@rule
def CG_Show_Physical(game, request):
    yield "GC_Show_Physical", next(GC_Show_Physical(game))


@holding(Kind.Strength, Kind.Energy)
def stamina(game, kind, id, change):
    amounts, field = stamina_now(game), "physical" if kind == Kind.Strength else "energy"
    if amounts[field] + change < 0:
        raise Refused(NOT_ENOUGH)
    amounts[field] += change
    game.push("GC_Update_Physical", {"physicalInfo": amounts})


@rule
def CG_Update_FightPower(game, request):
    yield "GC_Update_FightPower", {"fightPower": role(game)["fightpower"]}


def wear(game, what, id, owned):
    """A portrait or a frame. `owned` tells when each goes back, and 0 of the player's own."""
    if id not in owned:
        raise Refused()
    if not owned.get(role(game)[what]):
        game.state("worn_before")[what] = role(game)[what]
    role(game)[what] = id


def wear_own(game, what, owned):
    """In place of a lent one that has gone back: what he wore before it, or else the first."""
    before = game.state("worn_before").get(what)
    role(game)[what] = before if before in owned else owned[0]


@rule
def CG_Change_HeadIcon(game, request):
    wear(game, "image", request.headIconId,
         {head["headId"]: head.get("endTime", 0) for head in game.fields("GC_Update_Head")["headBeanList"]})
    yield "GC_Change_HeadIcon"
    yield "GC_Update_Role", {"roleInfoBean": role(game)}


@holding(Kind.LimitHeadFrame)
def win_frame(game, kind, id, change):
    """Some are lent, and for a week from the last time on which they were won."""
    if change < 0:
        raise Refused()
    row = next(row for row in table("HeadPortraitFrameTemplateVO").rows if row.obtainID // 100 == id)
    frames = game.fields("GC_Get_HeadFrame")["headFrameList"]
    frame = next((each for each in frames if each["headFrameId"] == row.ID), None)
    if not frame:
        frame = {"headFrameKey": game.new_key(), "headFrameId": row.ID, "obtainTime": now()}
        frames.append(frame)
    frame["endTime"] = now() + LENT if row.isLimit == 0 else 0
    game.push("GC_Update_Data_HeadFrame", game.fields("GC_Get_HeadFrame"))


def end_frames(game):
    """Those that were lent go back. Says whether any has gone."""
    frames = game.fields("GC_Get_HeadFrame")["headFrameList"]
    over = [frame for frame in frames if 0 < frame["endTime"] <= now()]
    for frame in over:
        frames.remove(frame)
        mail.send_ended(game, "ChangeIcon_Frames", table("HeadPortraitFrameTemplateVO")[frame["headFrameId"]].Name, frame["endTime"])
        if role(game)["headframeId"] == frame["headFrameId"]:
            wear_own(game, "headframeId", [each["headFrameId"] for each in frames])
    return bool(over)


@at_login
def GC_Get_HeadFrame(game):
    end_frames(game)
    yield game.fields("GC_Get_HeadFrame")


@after("CG_Sys_GetTime")
def tell_frames(game, name=None):
    if end_frames(game):
        game.push("GC_Update_Data_HeadFrame", game.fields("GC_Get_HeadFrame"))
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@rule
def CG_Get_HeadFrame(game, request):
    """The client asks when the time of one is up."""
    tell_frames(game)


@rule
def CG_Change_HeadFrame(game, request):
    frames = game.fields("GC_Get_HeadFrame")["headFrameList"]
    chosen = next((each["headFrameId"] for each in frames if each["headFrameKey"] == request.headFrameKey), None)
    wear(game, "headframeId", chosen, {each["headFrameId"]: each["endTime"] for each in frames})
    yield "GC_Change_HeadFrame"
    yield "GC_Update_Role", {"roleInfoBean": role(game)}


@rule
def CG_Hero_Bag_Dilatation(game, request):
    """Priced as the client shows it: the purchases begin with the table's second row."""
    places, rows = role(game)["heroBagDilatationCount"], table("HeroBagNumTemplateVO").rows
    # The places after each purchase; the first row is what a role begins with.
    totals = itertools.accumulate(row.addBagNum for row in rows[:-1])
    bought = next((count for count, total in enumerate(totals, 1) if total >= places), 0)
    if not bought:
        raise Refused()
    game.pay(Kind.Diamond, 0, rows[bought].itemNum)
    role(game)["heroBagDilatationCount"] += rows[bought].addBagNum
    yield "GC_Hero_Bag_Dilatation", {"heroBagDilatationCount": role(game)["heroBagDilatationCount"]}
