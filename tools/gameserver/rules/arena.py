"""The arenas."""
from kit import *


@rule
def CG_Show_Arenanew(game, request):
    """The old arena's list has no request of its own: the client asks for it with this one."""
    yield "GC_Show_Arenanew"
    yield "GC_Show_Arena"
