"""The teams that bar the way into some stages of the campaign."""
from kit import *
from rules import campaign, formation
from rules.people import Player, Robot, line_ups, replays

WON, LOST = 23, 24  # the status of the fight
LEVEL, IMAGE = 60, 1021  # of all these teams, whose power their texts tell


def guards(game, id):
    return Robot(game, 0, name=table("BattlePvPCheckTemplateVO")[id].bossName, face=IMAGE, level=LEVEL,
                 team=line_ups.helped(line_ups.made_up(id, line_ups.LINE_UP, LEVEL), LEVEL))


@rule
def CG_Pvp_CheckInfo(game, request):
    id, own = request.waveId, formation.team(game)
    if not own or not campaign.is_guarded(game, id) or not campaign.is_open(game, campaign.waves()[id]):
        raise Refused()
    result = replays.recorded(game, game.new_key(), Player(game, team=own), guards(game, id))
    if result["iswin"]:
        campaign.taken(game, "guards").append(id)
    yield "GC_Grab_Result", {"status": WON if result["iswin"] else LOST, "rewardsList": []}
    yield "GC_Update_WavePvp", {"WaveInfo": campaign.wave_info(game, id)}
    yield "GC_PVP_Battle", result
