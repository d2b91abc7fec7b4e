"""What every login begins with: the parameters that scramble its packets, all that the player has, and the clock."""
import math
import random

import kit
import packets
from clock import until_day, zone
from kit import *
from rules.functions import open_functions


@rule
def CG_Key(game, request):
    """From the reply after this one on, packets are made with parameters of the login's own."""
    pq = random.randrange(65537, 262144)
    e = next(e for e in iter(lambda: random.randrange(2, pq), None) if math.gcd(e, pq) == 1)
    mode = packets.ROTATE | packets.RECODE | packets.KEY_STREAM | packets.COMPLEMENT | random.choice(
        [0, packets.BACKWARDS]) | random.choice([0, *packets.SHORTENED])
    key = random.randbytes(random.randrange(16, 65))
    game.login.keyed = packets.Transform(mode, pq, e, pow(e, -1, pq), key)
    yield "GC_Key", {"b1": mode, "pq": pq, "e": e, "d": game.login.keyed.d, "optionalData": key}


@rule
def CG_Loading_Role(game, request):
    """All answers of the login, in the order that the player's files give them."""
    for name in game.player.login:
        computed = game.step(kit.AT_LOGIN[name]) if name in kit.AT_LOGIN else None
        if computed is not None:
            yield from ((name, values) for values in computed)
        else:
            by_level = name == "GC_Load_OpenFunction" and name not in game.player.answers
            yield (name, open_functions(game)) if by_level else name


@rule
def CG_Client_SwitchLanguage(game, request):
    game.login.language = str(request.languageType)
    yield "GC_Client_SwitchLanguage", {"languageType": request.languageType}


@rule
def CG_Sys_GetTime(game, request):
    yield "GC_System_Time", {"time": now(), "countDownTime": until_day(this_day() + 1), "timeZone": zone(),
                             "weekCountDownTime": until_day(7 * this_week() + 8)}
