"""What the server knows of the game, one function a request.

A request without a rule gets the answer that the message list names for it, with the fields that the player's
file gives that answer. A rule takes the game, the login and the request's fields, and yields answers as
(name, fields); fields of None are those of the player's file.
"""
import math
import random
import time

import packets

RULES = {}


def rule(function):
    RULES[function.__name__] = function
    return function


@rule
def CG_Key(game, login, fields):
    """From the reply after this one on, packets are made with parameters of the login's own."""
    pq = random.randrange(65537, 262144)
    e = next(e for e in iter(lambda: random.randrange(2, pq), None) if math.gcd(e, pq) == 1)
    mode = packets.ROTATE | packets.RECODE | packets.KEY_STREAM | packets.COMPLEMENT | random.choice(
        [0, packets.BACKWARDS]) | random.choice([0, *packets.SHORTENED])
    key = random.randbytes(random.randrange(16, 65))
    login.keyed = packets.Transform(mode, pq, e, pow(e, -1, pq), key)
    yield "GC_Key", {"b1": mode, "pq": pq, "e": e, "d": login.keyed.d, "optionalData": key}


@rule
def CG_Loading_Role(game, login, fields):
    for answer in game.player.state["login"]:
        yield answer, None


@rule
def CG_Sys_GetTime(game, login, fields):
    """Days begin at midnight, weeks on Monday, both on the server's clock."""
    now = time.time()
    clock = time.localtime(now)
    seconds = clock.tm_hour * 3600 + clock.tm_min * 60 + clock.tm_sec
    day = 86400 - seconds
    zone = time.strftime("%z", clock)
    yield "GC_System_Time", {
        "time": int(now * 1000),
        "countDownTime": day * 1000,
        "weekCountDownTime": (day + 86400 * (6 - clock.tm_wday)) * 1000,
        "timeZone": f"{zone[:3]}:{zone[3:5]}",
    }


@rule
def CG_Rename(game, login, fields):
    game.player.fields("GC_Loading_Role", "roleInfoBean")["name"] = fields["name"]
    yield "GC_Rename", {"name": fields["name"]}
    yield "GC_Update_Role", {"roleInfoBean": game.player.fields("GC_Loading_Role", "roleInfoBean")}


@rule
def CG_Sync_Newguide(game, login, fields):
    game.player.fields("GC_Load_Newguide").update(step=fields["step"], detailedStep=fields["detailedStep"])
    yield "GC_Sync_Newguide", {"step": fields["step"], "detailedStep": fields["detailedStep"]}
