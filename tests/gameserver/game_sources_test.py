"""Whatever a price, a tip or a collection names can be got by everybody who begins today."""
import unittest

from fixtures import CODEC
from game_tables import schema, table
from kit import Kind
from rules import activities
from rules.equipment_chests import CHESTS
from rules.ornaments import pieces_of
from samples import Samples

# Tables of rewards that are open to all. An event's count only if every newcomer meets it.
REWARDS = ("AllStarRewardTemplateVO", "ArenaRewardTemplateVO", "ArenaSeasonRewardTemplateVO", "BattleSpoilsTemplateVO", "ClubDodHeroTemplateVO",
           "CompetitionRankRewardTemplateVO", "CrossArenaTaskTemplateVO", "RankRewardTemplateVO", "ResolveTemplateVO", "csbRewardTemplateVO",
           "dailychestTemplateVO", "lampRewardTemplateVO")
# Tables of goods, or of recipes: the columns with the kind and the id of what is given, and of what it takes.
TRADES = {
    "PvPshopTemplateVO": ("itemType", "itemID", "sellType", "sellID"), "MysticalShopTemplateVO": ("itemType", "itemID", "coinType", None),
    "OnSaleShopTemplateVO": ("itemType", "itemID", "coinType", None), "BlackMarketTemplateVO": ("itemType", "itemID", "coinType", None),
    "airShipshopTemplateVO": ("commodityType", "commodityId", "priceityType", None),
    "talentItemTemplateVO": ("evoType", "evoID", "originalType", "originalID"),
    "HeroFragmentTemplateVO": (Kind.Hero, lambda row: row.heroID // 100, Kind.HeroDebris, "heroID"),
    "HeroTemplateVO": (Kind.Hero, "nextStar", Kind.Hero, "heroID"),
    "EquipTemplateVO": (Kind.EquipmentAndDebris, "equipID", Kind.EquipmentAndDebris, "originalID"),
    "FlagTemplateVO": (Kind.flag, "composeFlagID", Kind.flag, "ID"),
    "ArtifactFragmentTemplateVO": (Kind.Artifact, "artfactID", Kind.ArtifactDebris, "ID"),
    "skinFragmentTemplateVO": (Kind.Skin, "skinID", Kind.SkinFragment, "ID"),
    "ItemTemplateVO": (Kind.NormalItem, "syntheticID", Kind.NormalItem, "itmeID")}
SHOPS_OF_PASSES = 28, 30  # a shopType
# What rules bring without a table: by fights for mines, forts and the club, from the temple and the wheel.
BY_PLAYING = (Kind.Mineral, Kind.WuExploit, Kind.PlaneWarCoin, Kind.PlaneWarUpstarMat, Kind.PantheonCurrency, Kind.StatuePart,
              Kind.RouletteScore)
COLLECTIONS = {"skinTemplateVO": (Kind.Skin, "skinID"), "ArtifactTemplateVO": (Kind.Artifact, "artifactID"),
               "EquipmentTemplateVO": (Kind.EquipmentType, "equipID"),
               "heroCollectTemplateVO": (Kind.Hero, "heroID"), "OrnamentsTemplateVO": (Kind.ornaments, "ornamentsID"), "obtainTemplateVO": ("itmeType", "itmeID"),
               "HeadPortraitFrameTemplateVO": (Kind.LimitHeadFrame, lambda row: row.obtainID // 100)}
WITHOUT = {
    (Kind.Hero, 10289): "awakening is closed",
    (Kind.LimitHeadFrame, 4601): "everybody begins with it",
    (Kind.NormalItem, 321): "the wishing well's event brings it", (Kind.NormalItem, 322): "the same", (Kind.NormalItem, 323): "the same",
    (Kind.NormalItem, 1017): "a pass brings it while it runs", (Kind.NormalItem, 1018): "the same",
    (Kind.NormalItem, 15101): "only a sign for an artifact", (Kind.NormalItem, 15102): "the same", (Kind.NormalItem, 15103): "the same",
    (Kind.NormalItem, 39999): "only a sign for soul stones"}
IN_BAG = (Kind.NormalItem, Kind.GoodieBag, Kind.ExpItem, Kind.HeroGiftBag, Kind.InstanceMaterial, Kind.SyntheseItem, Kind.HeroAdvanceItem,
          Kind.TimeItem, Kind.YuhunGift)
WITH_IDS = {kind for kind, _ in WITHOUT} | {
    Kind.EquipmentAndDebris, Kind.HeroDebris, Kind.flag, Kind.Artifact, Kind.ArtifactDebris, Kind.Skin, Kind.SkinFragment, Kind.MaterialHero,
    Kind.PlaneWarEquipment, Kind.EquipmentType, Kind.ornaments}


def thing(kind, id=0):
    kind = Kind.NormalItem if kind in IN_BAG else Kind.HeroDebris if kind == Kind.HeroDebrisNotSingle else Kind(kind)
    return kind, id if kind in WITH_IDS else 0


def named(row, kind, id):
    """By columns, or by what stands in their place."""
    value = id(row) if callable(id) else row[id] if id else 0
    return thing(row[kind] if isinstance(kind, str) else kind, value)


def given_to_all():
    yield from (thing(*reward[:2]) for name in REWARDS for row in table(name).rows for reward in row.rewards)
    yield from (named(row, "itmeType", "itmeID") for row in table("CardTemplateVO").rows)
    yield from (thing(Kind.Hero, row.heroId) for row in table("RecruityPreviewTemplateVO").rows)
    yield from map(thing, BY_PLAYING)
    yield from (thing(Kind.ornaments, piece) for row in table("OrnamentsTemplateVO").where(basis=1) for piece in pieces_of(row))
    for chapter in table("BattleChapterTemplateVO").rows:
        yield from (thing(*map(int, gift.split(",")[:2])) for _, gifts in chapter.starGifts for gift in gifts.split("|"))
    newcomer, described = (Samples(CODEC).player(name) for name in ("newcomer", activities.MODEL))
    to_come = [described["state"]["activities"][turns.id] for turns in newcomer["calendar"]]
    for activity in [*newcomer["state"]["activities"].values(), *to_come]:
        for entry in activity.get("detail", {}).get("activityItemBeanList", []):
            yield from (thing(each["rewardKind"], each.get("rewardId", 0)) for each in entry.get("itemRewardList", []))


def trades():
    """Each as what it takes and what it gives."""
    for name, (kind, id, price_kind, price) in TRADES.items():
        for row in table(name).rows:
            if row.get("shopType") not in SHOPS_OF_PASSES or name != "PvPshopTemplateVO":
                yield named(row, price_kind, price), named(row, kind, id)
    for scraps in table("HeroFragmentTemplateVO"):  # the club's members give those of one's own heroes
        yield thing(Kind.Hero, scraps // 100), thing(Kind.HeroDebris, scraps)
    for ornament in table("OrnamentsTemplateVO").rows:
        for piece in pieces_of(ornament):  # with one in hand, raids bring the others, and all make the ornament
            yield from ((thing(Kind.ornaments, piece), thing(Kind.ornaments, id)) for id in (*pieces_of(ornament), ornament.ornamentsID))
    for chest, grade in CHESTS.items():
        for piece in table("EquipmentTemplateVO").where(grade=grade):
            yield thing(Kind.NormalItem, chest), thing(Kind.EquipmentType, piece.equipID)
    for item in table("ItemTemplateVO").rows:
        if item.useID in table("giftTemplateVO"):
            yield from ((thing(item.type, item.itmeID), thing(*gift[:2])) for gift in table("giftTemplateVO")[item.useID].rewards)


def obtainable():
    got, left = set(given_to_all()), set(trades())
    while new := {given for price, given in left if price in got} - got:
        got |= new
    return got


def asked_for():
    """Whatever a row names, with the table that does."""
    for name, columns in COLLECTIONS.items():
        yield from ((named(row, *columns), name) for row in table(name).rows)
    yield from ((named(row, "sellType", "sellID"), "PvPshopTemplateVO") for row in table("PvPshopTemplateVO").rows if not row.chargeID)
    for name, description in schema().items():
        for group in description.groups:
            if group.name in ("costs", "materials"):
                yield from ((thing(*cost[:2]), name) for row in table(name).rows for cost in row[group.name])


class SourcesTest(unittest.TestCase):
    def test_whatever_is_named_can_be_got(self):
        got = obtainable()
        self.assertEqual({}, {each: name for each, name in asked_for() if each not in got and each not in WITHOUT})
        self.assertEqual([], [each for each in WITHOUT if each in got], "these have a source now")


if __name__ == "__main__":
    unittest.main()
