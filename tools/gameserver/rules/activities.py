"""Activities that a player's file describes."""
from kit import *


DETAILS = "GC_Show_ActivityDetail", "GC_Show_Hero_Exchange_Activity_Detail"


@at_login
def GC_Show_Activity(game):
    listed = game.player.shown("GC_Show_Activity").get("activityList", [])
    yield {"activityList": [each for each in listed if each["endTime"] > now()]}


@rule
def CG_Show_ActivityDetail(game, request):
    """The request's line names a detail for every kind of activity; one that the player has gets only its own."""
    for detail in DETAILS:
        if game.fields(detail)["activityId"] == request.activityId:
            yield detail
