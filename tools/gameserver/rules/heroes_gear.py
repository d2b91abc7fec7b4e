"""Putting equipment, ornaments, artifacts and skins on heroes. A `kind` is a class of heroes_wardrobe, such as Ornaments."""
from kit import *
from rules import heroes, heroes_wardrobe


def form_of(hero):
    return table("HeroTemplateVO")[hero["heroId"]]


def announce(game, *keys):
    """Sends these heroes again, with what their gear now adds."""
    changed = [heroes.find(game, key) for key in dict.fromkeys(keys) if key]
    if changed:
        heroes.push_heroes(game, [heroes.dressed(game, hero) for hero in changed])


def put_on(kind, piece, hero):
    for old in kind.worn(hero):
        if kind.slot(old) == kind.slot(piece):
            kind.hand(old, 0)
    kind.hand(piece, hero["key"])


def wear(game, kind, key, hero_key):
    hero, piece = heroes.find(game, hero_key), kind.find(key)
    if not piece or not kind.fits(piece, form_of(hero)):
        raise Refused()
    last_wearer = piece.get("heroKey", 0)
    put_on(kind, piece, hero)
    announce(game, hero_key, last_wearer)


def take_off(game, kind, key, hero_key):
    piece = kind.find(key)
    if not piece or not hero_key or piece.get("heroKey") != hero_key:
        raise Refused()
    kind.hand(piece, 0)
    announce(game, hero_key)


def equipment_kinds(game):
    return heroes_wardrobe.Pieces(game), heroes_wardrobe.BagEquipment(game)


def kind_holding(game, key):
    pieces, bag = equipment_kinds(game)
    return pieces if pieces.find(key) else bag


@rule
def CG_Dress_Equip(game, request):
    wear(game, kind_holding(game, request.equipKey), request.equipKey, request.heroKey)


@rule
def CG_Unsnatch_Equip(game, request):
    take_off(game, kind_holding(game, request.equipKey), request.equipKey, request.heroKey)


@rule
def CG_QuickDress_Equip(game, request):
    hero = heroes.find(game, request.heroKey)
    for kind in heroes_wardrobe.kinds(game):
        if hero["isTrial"] == heroes.GUEST and isinstance(kind, heroes_wardrobe.Artifacts):
            continue
        free = [piece for piece in kind.all() if not piece.get("heroKey") and kind.fits(piece, form_of(hero))]
        best = {}
        for piece in sorted(kind.worn(hero) + free, key=kind.rank, reverse=True):
            best.setdefault(kind.slot(piece), piece)
        for piece in best.values():
            if not piece.get("heroKey"):
                put_on(kind, piece, hero)
    announce(game, hero["key"])


@rule
def CG_QuickUnsnatch_Equip(game, request):
    hero = heroes.find(game, request.heroKey)
    for kind in heroes_wardrobe.kinds(game):
        for piece in kind.worn(hero):
            kind.hand(piece, 0)
    announce(game, hero["key"])


@rule
def CG_Dress_Ornaments(game, request):
    wear(game, heroes_wardrobe.Ornaments(game), request.ornamentsKey, request.heroKey)


@rule
def CG_Unsnatch_Ornaments(game, request):
    take_off(game, heroes_wardrobe.Ornaments(game), request.ornamentsKey, request.heroKey)


@rule
def CG_Equip_Artifact(game, request):
    """Key 0 takes the hero's artifact off."""
    artifacts = heroes_wardrobe.Artifacts(game)
    if request.artifactKey:
        return wear(game, artifacts, request.artifactKey, request.heroKey)
    for artifact in artifacts.worn(heroes.find(game, request.heroKey)):
        take_off(game, artifacts, artifact["artifactKey"], request.heroKey)


def wear_skin(game, hero, is_wanted):
    announce(game, *heroes_wardrobe.end_skins(game))
    skin = next((skin for skin in heroes_wardrobe.skins(game) if is_wanted(skin) and skin["heroKey"] in (0, hero["key"])), None)
    if not skin or table("skinTemplateVO")[skin["skinId"]].heroID != form_of(hero).baseheroID:
        raise Refused()
    heroes_wardrobe.take_skin_off(game, hero)
    heroes_wardrobe.hand_skin(game, skin, hero["key"])
    hero["skinId"] = skin["skinId"]


@rule
def CG_Dress_Skin(game, request):
    """Key 0 takes the hero's skin off."""
    hero = heroes.find(game, request.heroKey)
    if request.skinKey:
        wear_skin(game, hero, lambda skin: skin["skinKey"] == request.skinKey)
    else:
        heroes_wardrobe.take_skin_off(game, hero)
    announce(game, hero["key"])


@rule
def CG_Update_Skin(game, request):
    """The client asks when the time of a costume is up."""
    announce(game, *heroes_wardrobe.end_skins(game))
    for skin in heroes_wardrobe.skins(game):
        if skin["skinKey"] == request.skinKey:
            heroes_wardrobe.push_skin(game, skin)
    if request.heroKey:
        announce(game, request.heroKey)


@rule
def CG_Wear_Skin(game, request):
    wear_skin(game, heroes.find(game, request.key), lambda skin: skin["skinId"] == request.skinId)
    announce(game, request.key)
    yield "GC_Wear_Skin", {"skinId": request.skinId, "key": request.key}


@rule
def CG_Hide_Skin(game, request):
    heroes.find(game, request.heroKey)["isHide"] = request.isHide
    announce(game, request.heroKey)
