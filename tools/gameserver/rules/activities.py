"""Activities that a player's file describes."""
from kit import *


DETAILS = "GC_Show_ActivityDetail", "GC_Show_Hero_Exchange_Activity_Detail"


@rule
def CG_Show_ActivityDetail(game, request):
    """The request's line names a detail for every kind of activity; one that the player has gets only its own."""
    for detail in DETAILS:
        if game.fields(detail)["activityId"] == request.activityId:
            yield detail
