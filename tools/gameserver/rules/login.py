"""A guest makes an account, and keeps his roles there."""
from kit import *


@rule
def CG_Role_Bind(game, request):
    if not game.login.centre.bind(game.login.uid, request.bindPassportId, request.bindUniqueKey):
        raise Refused()
