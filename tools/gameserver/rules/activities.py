"""Activities that a player's file describes."""
from kit import *


@rule
def CG_Show_ActivityDetail(game, request):
    """The request's line names a detail for every kind of activity; one that the player has gets only its own."""
    if game.fields("GC_Show_ActivityDetail")["activityId"] == request.activityId:
        yield "GC_Show_ActivityDetail"
