"""Putting equipment, ornaments, artifacts and skins on heroes. A `kind` is a class of heroes_wardrobe, such as Ornaments."""
from kit import *
from rules import heroes, heroes_wardrobe


PROMISING = 4  # pieces for each slot that are tried together with others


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


class Fitting:
    """Tries gear on a hero: what would he be worth with it? Nobody hears of it until it is put on."""

    def __init__(self, game, hero):
        self.hero, self.weigh = hero, heroes.weigher(game, hero)
        self.kinds = [kind for kind in heroes_wardrobe.kinds(game)
                      if hero["isTrial"] != heroes.GUEST or not isinstance(kind, heroes_wardrobe.Artifacts)]
        self.pieces = {}  # that he could wear, by kind and slot
        for number, kind in enumerate(self.kinds):
            for piece in kind.all():
                if piece.get("heroKey", 0) in (0, hero["key"]) and kind.fits(piece, form_of(hero)):
                    self.pieces.setdefault((number, kind.slot(piece)), []).append(piece)
        self.worn = {place: piece for place, pieces in self.pieces.items() for piece in pieces if piece.get("heroKey")}
        self.ranked = {place: sorted(pieces, key=lambda piece: -self.power(self.worn | {place: piece}))
                       for place, pieces in self.pieces.items()}

    def power(self, worn):
        """Of the hero with just these pieces."""
        self.lend(worn)
        power = self.weigh()
        self.lend(self.worn)
        return power

    def lend(self, worn):
        for place, pieces in self.pieces.items():
            for piece in pieces:
                piece["heroKey"] = self.hero["key"] if piece is worn.get(place) else 0

    def improved(self, worn):
        """Exchanges one piece after the other as long as that makes the hero stronger. Returns the power and the pieces."""
        best, is_better = self.power(worn), True
        while is_better:
            is_better = False
            for place, pieces in self.ranked.items():
                for piece in pieces[:PROMISING]:
                    if piece is not worn.get(place) and (power := self.power(worn | {place: piece})) > best:
                        best, worn, is_better = power, worn | {place: piece}, True
        return best, worn

    def suits(self):
        """The best pieces of each suit of which there are some."""
        for suit in table("SuitTemplateVO").rows:
            parts = {place: next((piece for piece in pieces if piece.get("equipId") in suit.equips), None)
                     for place, pieces in self.ranked.items()}
            if sum(map(bool, parts.values())) > 1:
                yield {place: piece for place, piece in parts.items() if piece}

    def best(self):
        """Whole suits are tried as well, since none of their pieces need be the best by itself."""
        best = self.improved(self.worn)
        for suit in self.suits():
            if self.power(best[1] | suit) > best[0]:
                best = self.improved(best[1] | suit)
        return best[1]


@rule
def CG_QuickDress_Equip(game, request):
    """What makes the hero strongest, though finer pieces may stay in the bag."""
    hero = heroes.find(game, request.heroKey)
    fitting = Fitting(game, hero)
    better = [(fitting.kinds[number], piece) for (number, _), piece in fitting.best().items() if not piece.get("heroKey")]
    for kind, piece in better:
        put_on(kind, piece, hero)
    if better:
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
    heroes_wardrobe.note_own_skin(game, hero)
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
