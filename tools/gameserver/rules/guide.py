"""How far the player has come in the guide."""
from kit import *


@rule
def CG_Sync_Newguide(game, request):
    game.fields("GC_Load_Newguide").update(step=request.step, detailedStep=request.detailedStep)
