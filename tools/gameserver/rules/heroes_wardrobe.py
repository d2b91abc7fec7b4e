"""What heroes wear, and what it adds to them. The requests are in heroes_gear.py."""
import collections

from fights import ATTRIBUTES as DUEL_ATTRIBUTES, SHARES
from kit import *
from rules import equipment_refining, mail, soul_gear_stones

PIECE_SET, PIECE_GONE = 1, 2  # what has become of a piece
LEGENDARY = 3  # a hero's quality
SKIN_LOST = 1  # the statusType of a costume that the player no longer has
# What the numbers of attributes in tables stand for; those from 301 on are shares of a hero's own values.
ATTRIBUTES = {1: "attack", 2: "armor", 3: "hp"}
HERO_ATTRIBUTES = DUEL_ATTRIBUTES | {101: "KXattack"}  # the last one counts in the campaign
BONUSES = {301: ("attack", "KXattack"), 302: ("armor",), 303: ("hp",)}
BAG_SLOTS, ORNAMENT_SLOTS, ARTIFACT_SLOT = range(1, 5), (5, 6), 8  # a hero's places for what he wears
OF_THE_HERO, PLAIN = 1, 2  # types of what a talent gives: ten-thousandths of a hero's own value, or so much more


def talents(game, slot):
    """What the learned talents give to whoever wears equipment in this slot: values by attribute and type."""
    total = collections.Counter()
    for talent in game.fields("GC_Show_Equip_Talent")["equipTalentList"]:
        if talent["group"] != slot or not talent["talentLv"]:
            continue
        row, type = table("talentTemplateVO")[talent["talentId"]], table("talentTypeTemplateVO")[talent["talentType"]]
        for attribute, type_of_value, value in row.attributes:
            total[attribute, type_of_value] += value
        if talent["talentLv"] == type.limit and type.pro:
            total[type.pro, type.type] += type.value
    return total


class Pieces:
    """The equipment that is made for one class. The other kinds below have the same operations."""
    key, id, rows, kind = "equipKey", "equipId", "EquipmentTemplateVO", Kind.EquipmentType

    def __init__(self, game):
        self.game = game

    def all(self):
        return self.game.fields("GC_Show_Equip_Info")["equipInfoList"]

    def push(self, piece, change=PIECE_SET):
        self.game.push("GC_Update_Equip_Info", {"updateEquipInfoList": [{"operType": change, "equipInfoNDataList": [dict(piece)]}]})

    def add(self, id, camp):
        piece = {"equipKey": self.game.new_key(), "equipId": id, "equipCamp": camp}
        self.all().append(piece)
        self.push(self.all()[-1])

    def remove(self, piece):
        self.all().remove(piece)
        self.push(piece, PIECE_GONE)

    def row(self, piece):
        return table(self.rows)[piece[self.id]]

    def slot(self, piece):
        return self.row(piece).equipType

    def fits(self, piece, form):
        return self.row(piece).career == form.heroType

    def values(self, piece):
        return {name: self.value(piece, name) for name in ATTRIBUTES.values()}

    def value(self, piece, name):
        """The client adds the tower attack of these, "KXattack", by itself."""
        row = self.row(piece)
        return row[name] + sum(row[name] * share // WHOLE for share in row.starAdd[:piece["strengLv"]])

    def find(self, key):
        return next((piece for piece in self.all() if piece[self.key] == key), None)

    def worn(self, hero):
        return [piece for piece in self.all() if piece.get("heroKey") == hero["key"]]

    def hand(self, piece, hero_key):
        """Gives it to a hero, or with 0 takes it back."""
        piece["heroKey"] = hero_key
        self.push(piece)


class BagEquipment(Pieces):
    """The equipment of the bag, where equal pieces lie in one stack."""
    key, rows, kind = "key", "EquipTemplateVO", Kind.EquipmentAndDebris

    def all(self):
        return self.game.fields("GC_Show_EquipBagInfo_List")["showEquipBagList"]

    def push(self, piece, status=CHANGED):
        self.game.push("GC_UpDate_EquipBagInfo_List",
                       {"bagType": 0, "statusType": status, "updateEquipBagList": [dict(piece)]})

    def fits(self, piece, form):
        return self.slot(piece) in BAG_SLOTS

    def values(self, piece):
        row = self.row(piece)
        grown = {name: row[name] + row[name + "Up"] * piece.get("lv", 0)
                 for name in ("attack", "hp", "armor", "magicResistance")}
        grown["KXattack"] = row.KXattack
        refined = equipment_refining.values(self.game, piece)
        return {name: value + refined.get(name, 0) for name, value in grown.items()}

    def single(self, piece):
        """Takes a piece out of its stack. It keeps the key, and the others get a new one. The caller pushes it."""
        if piece["count"] > 1:
            self.all().append(piece | {"key": self.game.new_key(), "count": piece["count"] - 1})
            piece["count"] = 1
            self.push(self.all()[-1], ADDED)
        return piece

    def remove(self, piece, count):
        piece["count"] -= count
        if not piece["count"]:
            self.all().remove(piece)
        self.push(piece, CHANGED if piece["count"] else REMOVED)

    def hand(self, piece, hero_key):
        """One piece of a stack gets a key of its own. The client knows a piece by its key and wearer together."""
        if piece["count"] == 1:
            self.push(piece, REMOVED)
            piece["heroKey"] = hero_key
            return self.push(piece, ADDED)
        piece["count"] -= 1
        self.push(piece)
        self.all().append(piece | {"key": self.game.new_key(), "count": 1, "heroKey": hero_key})
        self.push(self.all()[-1], ADDED)


class Ornaments(Pieces):
    key, id, rows, kind = "key", "itemId", "OrnamentsTemplateVO", Kind.ornaments
    GROWTH = [(name, name + "Up", name + "Up2") for name in ("attack", "hp", "hit", "crit", "dodge")] + [
        ("tenacity", "tenacityup", "tenacityup2"), ("block", "blockup", "blockUp2"), ("rudov", "stormup", "rudovUp2")]

    def all(self):
        return self.game.fields("GC_Get_OrnamentsInfo_List")["updateOrnamentsList"]

    def push(self, piece):
        self.game.push("GC_UpDate_OrnamentsInfo_List", {"statusType": CHANGED, "updateOrnamentsList": [dict(piece)]})

    def fits(self, piece, form):
        return self.slot(piece) in ORNAMENT_SLOTS

    def values(self, piece):
        row = self.row(piece)
        refined = next(iter(table("OrnamentsRefineTemplateVO").where(ornamentsid=row.ornamentsID, lv=piece["refinelv"])), {})
        return {name: (row[name] + row[each_level] * piece["lv"]) * (WHOLE + refined.get(share, 0)) // WHOLE
                for name, each_level, share in self.GROWTH}


class Artifacts(Pieces):
    key, id, rows, kind = "artifactKey", "artifactId", "ArtifactTemplateVO", Kind.Artifact

    def all(self):
        return self.game.fields("GC_Show_Artifact_List")["showArtifactList"]

    def push(self, piece):
        self.game.push("GC_UpDate_Artifact_List", {"statusType": CHANGED, "updateArtifactList": [dict(piece)]})

    def slot(self, piece):
        return ARTIFACT_SLOT

    def fits(self, piece, form):
        return (self.row(piece).ownHero == form.baseheroID and form.heroQuality == LEGENDARY
                and form.star >= constants().artifact_Unlock_Star)

    def values(self, piece):
        total = collections.Counter()
        for row in table("ArtifactBasicAttribuTemplateVO").where(artifactID=piece["artifactId"], grade1=piece["artifactGrade"]):
            for kind, _, value in row.attributes:
                total[HERO_ATTRIBUTES[kind]] += value
        for grown in piece["StrengPropList"]:
            for row in table("ArtifactFiveLevelTemplateVO").where(fiveLevel=grown["propLevel"], pro1=grown["propKind"]):
                total[HERO_ATTRIBUTES[row.pro1]] += row.value1
        return total


def refined_row(slot):
    """The attribute that an artifact's refining has brought."""
    exclusive = slot.get("exclusiveType") == constants().exclusiveValue
    return table("ExclusiveTemplateVO" if exclusive else "ArtifactRefineTemplateVO").get(slot["propKind"])


def suits(worn):
    """What the worn pieces of a suit add together."""
    total, ids = collections.Counter(), {piece["equipId"] for piece in worn}
    if len(ids) < 2:
        return total
    for suit in table("SuitTemplateVO").rows:
        count = len(ids.intersection(suit.equips))
        for tier in (1, 2, 3):
            if count < suit[f"num{tier}"]:
                continue
            for column in (f"{tier}1", f"{tier}2", f"{tier}3", f"{tier}4"):
                if suit["property" + column]:
                    total[HERO_ATTRIBUTES[suit["property" + column]]] += int(suit["pronum" + column])
    return total


def kinds(game):
    """All that heroes wear except skins and soul stones."""
    return [kind(game) for kind in (Pieces, BagEquipment, Ornaments, Artifacts)]


def skins(game):
    return game.fields("GC_Update_Skin_Info")["skinDataList"]


def skin_list(game, hero):
    """The skins of its line that the hero wears or could wear."""
    line = table("HeroTemplateVO")[hero["heroId"]].baseheroID
    return [{"skinId": skin["skinId"], "status": int(skin["heroKey"] == hero["key"])} for skin in skins(game)
            if table("skinTemplateVO")[skin["skinId"]].heroID == line and skin["heroKey"] in (0, hero["key"])]


def time_left(game, skin):
    """A costume for a time runs from when it was first seen. None for one that stays."""
    if not skin.get("limitTime"):
        return None
    ends = game.state("costumes").setdefault(str(skin["skinKey"]), now() + skin["limitTime"])
    return max(0, ends - now())


def push_skin(game, skin, status=0):
    game.push("GC_Update_Skin_Info", {"skinDataList": [skin | {"limitTime": time_left(game, skin) or 0, "statusType": status}]})


def hand_skin(game, skin, hero_key):
    skin["heroKey"] = hero_key
    push_skin(game, skin)


def note_own_skin(game, hero):
    """He wears it again once those that he is lent have run out."""
    worn = next((skin for skin in skins(game) if skin["heroKey"] == hero["key"]), {})
    if not worn.get("limitTime"):
        game.state("costumes").setdefault("own", {})[str(hero["key"])] = worn.get("skinKey", 0)


def wear_own_skin(game, hero):
    key = game.state("costumes").get("own", {}).get(str(hero["key"]))
    own = next((skin for skin in skins(game) if skin["skinKey"] == key and not skin["heroKey"]), None)
    hero["skinId"] = own["skinId"] if own else 0
    if own:
        hand_skin(game, own, hero["key"])


def end_skins(game):
    """Takes away what has run out, and returns the keys of those who wore it."""
    wearers = []
    for skin in [skin for skin in skins(game) if time_left(game, skin) == 0]:
        for hero in game.fields("GC_HeroDetailedList_Show")["showHeroDetailedList"]:
            if hero["key"] == skin["heroKey"]:
                wear_own_skin(game, hero)
                wearers.append(hero["key"])
        ended = game.state("costumes")[str(skin["skinKey"])]
        mail.send_ended(game, "function_costumes", table("skinTemplateVO")[skin["skinId"]].nameKey, ended)
        lose_skin(game, skin)
    return wearers


def lose_skin(game, skin):
    """The handbook keeps it."""
    known = game.state("costumes").setdefault("known", [])
    if skin["skinId"] not in known:
        known.append(skin["skinId"])
    skins(game).remove(skin)
    push_skin(game, skin, SKIN_LOST)


@at_login
def GC_Update_Skin_Info(game):
    end_skins(game)
    yield {"skinDataList": [skin | {"limitTime": time_left(game, skin) or 0} for skin in skins(game)]}


def take_skin_off(game, hero):
    for skin in skins(game):
        if skin["heroKey"] == hero["key"]:
            hand_skin(game, skin, 0)
    hero["skinId"] = 0


def belongings(game, hero):
    """What strip() gives back to the player, as rewards show it."""
    for pieces in kinds(game):
        for piece in pieces.worn(hero):
            camp_and_stars = f"{piece.get('equipCamp', 0)}|{piece.get('strengLv', 0)}" if pieces.kind == Kind.EquipmentType else ""
            yield reward(pieces.kind, piece[pieces.id], 1) | {"quality": piece.get("artifactGrade", 0), "param": camp_and_stars}
    yield from (reward(Kind.Yuhun, stone["yuhunCode"], 1) for stone in soul_gear_stones.worn(game, hero))
    yield from (reward(Kind.Skin, skin["skinId"], 1) for skin in skins(game) if skin["heroKey"] == hero["key"])


def strip(game, hero):
    """Takes off all that the hero wears."""
    for kind in kinds(game):
        for piece in kind.worn(hero):
            kind.hand(piece, 0)
    for stone in soul_gear_stones.worn(game, hero):
        stone["heroKey"] = 0
        game.push("GC_Show_YuhunDetail", {"status": soul_gear_stones.TAKEN_OFF, "yuhunInfoBean": [dict(stone)]})
    take_skin_off(game, hero)


def shed_unfit(game, hero):
    """For a hero who has become another."""
    for kind in kinds(game):
        for piece in kind.worn(hero):
            if not kind.fits(piece, table("HeroTemplateVO")[hero["heroId"]]):
                kind.hand(piece, 0)
    take_skin_off(game, hero)


def by_percentage(bare, attribute, share):
    """What ten-thousandths of a hero's own values add to them, rounded up: whatever is paid for adds something."""
    return {name: share if name in SHARES else -(-bare.get(name, 0) * share // WHOLE)
            for name in BONUSES.get(attribute) or (HERO_ATTRIBUTES[attribute],)}


def general(attribute):
    """Where no kind of attack is named, both are meant."""
    return 301 if attribute == 1 else attribute


def bonus(game, bare):
    """What is added to a hero who has only its own values so far."""
    total, camp = collections.Counter(), table("HeroTemplateVO")[bare["heroId"]].campType
    for kind in kinds(game):
        for piece in kind.worn(bare):
            total.update(kind.values(piece))
            if piece.get("equipCamp") == camp:
                total.update({name: value * kind.row(piece).countryAdd // WHOLE for name, value in kind.values(piece).items()})
    worn = BagEquipment(game).worn(bare)
    total.update(suits(worn))
    for piece in worn:
        for attribute, share in equipment_refining.shares(game, piece):
            total.update(by_percentage(bare, attribute, share))
        for (attribute, type), value in talents(game, BagEquipment(game).slot(piece)).items():
            total.update({HERO_ATTRIBUTES[attribute]: value} if type == PLAIN else by_percentage(bare, attribute, value))
    for artifact in Artifacts(game).worn(bare):
        own = bare | {name: Artifacts(game).values(artifact)[name] for name in ("hoktDamage", "holyDefense")}
        for row in filter(None, map(refined_row, artifact["succinctPropList"])):
            total.update(by_percentage(own, row.pro1, row.value1))
    skin = table("skinTemplateVO").get(bare.get("skinId"), {})
    for id in filter(None, (skin.get(f"valueID{n}") for n in (1, 2, 3))):
        row = table("valueTemplateVO")[id]
        total.update(by_percentage(bare, row.attributeType, row.value) if row.show else {ATTRIBUTES[row.attributeType]: row.value})
    return total
