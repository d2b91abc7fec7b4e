"""Gift codes and the switches of the settings."""
from kit import *
from rules.role import role

REDEEMED, UNKNOWN, USED = 0, 1, 3  # what becomes of a gift code
GIFTS = {"LANTERN": (Kind.Diamond, 0, 100)}


@rule
def CG_Draw_Cdk(game, request):
    used, code = game.state("giftCodes"), request.cdk.upper()
    if code not in GIFTS or code in used:
        yield "GC_Draw_Cdk", {"cdkCode": USED if code in used else UNKNOWN}
        return
    used[code] = True
    yield "GC_Draw_Cdk", {"cdkCode": REDEEMED}
    yield "GC_Sys_Reward", {"rewardList": [game.give(*GIFTS[code])]}


@rule
def CG_VipSwitch(game, request):
    role(game)["vipSwitch"] = request.vipSwitch
    yield "GC_VipSwitch", {"vipSwitch": request.vipSwitch}
    yield "GC_Update_Role", {"roleInfoBean": role(game)}
