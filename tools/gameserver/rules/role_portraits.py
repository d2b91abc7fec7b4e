"""Portraits that are lent for a time, by items of the bag."""
from kit import *
from rules import bag, mail
from rules.heroes import HEADS_ADDED
from rules.role import LENT, role, wear_own

HEADS_REMOVED = 3  # a status, as HEADS_ADDED is
LENDERS = {row.itmeID: row.useID for row in table("ItemTemplateVO").rows if row.type == Kind.TimeItem}  # the portrait by the item
NAMES = {portrait: table("ItemTemplateVO")[item].nameID for item, portrait in LENDERS.items()}


def owned(game):
    return game.fields("GC_Update_Head")["headBeanList"]


@bag.use(*LENDERS)
def lend(game, id, count):
    """Each for a week, one after the other."""
    portrait = next((each for each in owned(game) if each["headId"] == LENDERS[id]), None)
    if not portrait:
        portrait = {"headId": LENDERS[id], "createTime": now()}
        owned(game).append(portrait)
    portrait["endTime"] = max(portrait.get("endTime", 0), now()) + count * LENT
    game.push("GC_Update_Head", {"status": HEADS_ADDED, "headBeanList": [portrait]})
    return [reward(Kind.LimitHeadIcon, id, count)]


@after("CG_Loading_Role", "CG_Sys_GetTime")
def take_back(game, name=None):
    """Whoever still wears one has his own again."""
    held = game.player.answers.get("GC_Update_Head", {}).get("headBeanList", [])
    over = [each for each in held if 0 < each.get("endTime", 0) <= now()]
    if not over:
        return
    for portrait in over:
        held.remove(portrait)
        mail.send_ended(game, "ChangeIcon_Heads", NAMES[portrait["headId"]], portrait["endTime"])
    game.push("GC_Update_Head", {"status": HEADS_REMOVED, "headBeanList": over})
    if role(game)["image"] in [each["headId"] for each in over]:
        wear_own(game, "image", [each["headId"] for each in held])
        game.push("GC_Update_Role", {"roleInfoBean": role(game)})


@rule
def CG_Update_Head(game, request):
    """The client asks when the time of one is up."""
    take_back(game)
    yield "GC_Update_Head"
