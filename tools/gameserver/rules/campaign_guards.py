"""The teams that bar the way into some stages of the campaign."""
from kit import *
from rules import campaign, formation
from rules.shared.replays import recorded
from rules.shared import rivals

WON, LOST = 23, 24  # the status of the fight
LEVEL, IMAGE = 60, 1021  # of all these teams, whose power their texts tell


def guards(game, id):
    """Who they are, and their heroes."""
    who = {"name": table("BattlePvPCheckTemplateVO")[id].bossName, "image": IMAGE, "lv": LEVEL}
    return who, rivals.helped(who, rivals.team(game, id, rivals.LINE_UP, LEVEL), {})


@rule
def CG_Pvp_CheckInfo(game, request):
    id, own = request.waveId, formation.team(game)
    if not own or not campaign.is_guarded(game, id) or not campaign.is_open(game, campaign.waves()[id]):
        raise Refused()
    who, team = guards(game, id)
    result = recorded(game, now() // 1000, own, team, who)
    if result["iswin"]:
        campaign.taken(game, "guards").append(id)
    yield "GC_Grab_Result", {"status": WON if result["iswin"] else LOST, "rewardsList": []}
    yield "GC_Update_WavePvp", {"WaveInfo": campaign.wave_info(game, id)}
    yield "GC_PVP_Battle", result
