"""A guest gives its roles to a new account."""
from kit import *


@rule
def CG_Role_Bind(game, request):
    if not game.login.centre.bind(game.login.uid, request.bindPassportId, request.bindUniqueKey):
        raise Refused()
