/*
 * Turns a kind and an id into what a cell or tip shows: icon, grade, stars, camp and text keys.
 * Looks constants name the columns to read from each table, and kKinds maps a kind to the function
 * that fills an ItemAppearance, often FromTable over one of those constants. AppearanceOf chooses
 * between that function and the coin table. GetCommonItemInfo builds on it, turns the keys into
 * texts, counts what the player has if asked, and leaves kinds unknown to both to a script.
 */
#include "data/items/item_info.h"

#include <algorithm>

#include "core/split.h"
#include "data/items/owned.h"
#include "data/items/quality.h"
#include "data/missing_rows.h"
#include "engine/text.h"
#include "enums/items.h"
#include "shell/script_entries.h"
#include "shell/text_view.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/battle.h"
#include "tables/rows/beasts.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rows/items.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/plane_war.h"
#include "tables/rows/retrieve.h"
#include "tables/rows/skins.h"
#include "tables/rows/soul_gear.h"
#include "tables/rules/modifiers.h"

namespace game {
namespace {

using Info = ItemAppearance;

// NameColor also reads this value as the sign to colour a name by its stars instead of its grade.
constexpr int32_t kHeroGrade = 8;  // of heroes, skins and their pieces, whose tables give no grade

// The columns of a table that say how its things look. Without one for the grade, it is that of heroes.
template <class Row>
struct Looks {
  // A null column means that the table has none, and Fill then leaves the field at its default.
  int32_t Row::*icon = nullptr;
  // Fill reads this one without a null check, so every Looks has to set it.
  std::string_view Row::*name = nullptr;
  std::string_view Row::*desc = nullptr;
  int32_t Row::*grade = nullptr;
  int32_t Row::*text_star = nullptr;
  int32_t Row::*camp = nullptr;
  // The edge is gold only where this column holds 1.
  int32_t Row::*gold = nullptr;
  int32_t Row::*item_star = nullptr;
  int32_t Row::*upper_icon = nullptr;
};

using ItemRow = ItemTemplateVO;
// Several kinds in kKinds share this table. It has no star column for the text, so textStar stays
// at -1 for them.
constexpr Looks<ItemRow> kItem = {.icon = &ItemRow::piture,
                                  .name = &ItemRow::nameID,
                                  .desc = &ItemRow::displayID,
                                  .grade = &ItemRow::trait,
                                  .gold = &ItemRow::isGold,
                                  .item_star = &ItemRow::starLvl,
                                  .upper_icon = &ItemRow::uppicture};
using CoinRow = coinTemplateVO;
// Without designators the columns follow the order of the members of Looks: icon, name, desc,
// grade. Reordering those members would silently swap columns of the same type here and in the
// other short lists. The rows are found by kind, not by item id.
constexpr Looks<CoinRow> kCoin = {&CoinRow::piture, &CoinRow::nameID, &CoinRow::typeID, &CoinRow::trait};
using EquipRow = EquipTemplateVO;
constexpr Looks<EquipRow> kEquip = {.icon = &EquipRow::piture,
                                    .name = &EquipRow::nameID,
                                    .desc = &EquipRow::typeID,
                                    .grade = &EquipRow::grade,
                                    .text_star = &EquipRow::star,
                                    .gold = &EquipRow::isGold};
using EquipmentRow = EquipmentTemplateVO;
// There is no desc column, so descID keeps its default. Camp and stars do not come from the table
// either: FromEquipment sets them.
constexpr Looks<EquipmentRow> kEquipment = {
    .icon = &EquipmentRow::icon, .name = &EquipmentRow::nameID, .grade = &EquipmentRow::grade};
using HeroRow = HeroTemplateVO;
// With no grade column, heroes get kHeroGrade, and the star column then decides the colour of the
// name.
constexpr Looks<HeroRow> kHero = {.icon = &HeroRow::piture,
                                  .name = &HeroRow::nameType,
                                  .desc = &HeroRow::typeID,
                                  .text_star = &HeroRow::star,
                                  .camp = &HeroRow::campType};
using HeroPieceRow = HeroFragmentTemplateVO;
constexpr Looks<HeroPieceRow> kHeroPiece = {.icon = &HeroPieceRow::piture,
                                            .name = &HeroPieceRow::nameID,
                                            .desc = &HeroPieceRow::typeID,
                                            .text_star = &HeroPieceRow::star,
                                            .camp = &HeroPieceRow::campType};
using MaterialRow = materialHeroTemplateVO;
constexpr Looks<MaterialRow> kMaterial = {&MaterialRow::icon,  &MaterialRow::name, &MaterialRow::key,
                                          &MaterialRow::trait, &MaterialRow::star, &MaterialRow::campType};
using HeroBoxRow = HeroRetrieveBoxTemplateVO;
constexpr Looks<HeroBoxRow> kHeroBox = {&HeroBoxRow::icon, &HeroBoxRow::name, &HeroBoxRow::key,
                                        &HeroBoxRow::trait, &HeroBoxRow::star};
using OrnamentRow = OrnamentsTemplateVO;
constexpr Looks<OrnamentRow> kOrnament = {.icon = &OrnamentRow::piture,
                                          .name = &OrnamentRow::nameID,
                                          .desc = &OrnamentRow::ornamentsTypeID,
                                          .grade = &OrnamentRow::grade,
                                          .gold = &OrnamentRow::isGold};
using FlagRow = FlagTemplateVO;
constexpr Looks<FlagRow> kFlag = {&FlagRow::picture, &FlagRow::flagNameID, &FlagRow::flagInfoID,
                                  &FlagRow::grade, &FlagRow::flagLv};
using ArtifactRow = ArtifactTemplateVO;
constexpr Looks<ArtifactRow> kArtifact = {&ArtifactRow::Icon1, &ArtifactRow::artifactName,
                                          &ArtifactRow::artifactDes, &ArtifactRow::basicgrade};
using ArtifactPieceRow = ArtifactFragmentTemplateVO;
constexpr Looks<ArtifactPieceRow> kArtifactPiece = {&ArtifactPieceRow::piture, &ArtifactPieceRow::nameID,
                                                    &ArtifactPieceRow::typeID};
using SkinRow = skinTemplateVO;
// Neither grade nor stars are given, so the grade is 8 and textStar stays -1. NameColor then asks
// GetItemQualityColor for 8, which lies beyond its seven entries and yields the first.
constexpr Looks<SkinRow> kSkin = {&SkinRow::icon, &SkinRow::nameKey, &SkinRow::obtainKey};
using SkinPieceRow = skinFragmentTemplateVO;
constexpr Looks<SkinPieceRow> kSkinPiece = {&SkinPieceRow::icon, &SkinPieceRow::nameKey,
                                            &SkinPieceRow::obtainKey};
using StatuePartRow = statuePartsTemplateVO;
constexpr Looks<StatuePartRow> kStatuePart = {&StatuePartRow::icon, &StatuePartRow::nameKey,
                                              &StatuePartRow::tipsKey, &StatuePartRow::quality};
using PlaneArmsRow = airShipArmsTemplateVO;
constexpr Looks<PlaneArmsRow> kPlaneArms = {&PlaneArmsRow::icon, &PlaneArmsRow::name, &PlaneArmsRow::describe,
                                            &PlaneArmsRow::trait};

// Text that does not parse counts as 0, so a malformed part of `extra` gives the same result as an
// absent one.
int32_t Number(std::string_view text) { return ParseNumber<int32_t>(text).value_or(0); }

// Copies the columns that `looks` names from the row with this id into `info`. Fields without a
// column are left alone, so a caller may set or override them afterwards, as FromHero does with
// the icon.
template <class Row>
void Fill(Info& info, int32_t id, const Looks<Row>& looks) {
  // This comes before the lookup, so a hero, skin or piece whose row is missing still has its
  // grade.
  if (!looks.grade) info.grade = kHeroGrade;
  const auto row = RowLoggedOnce<Row>(id);
  if (!row) return;
  // Skips null columns, which keeps defaults such as -1 for textStar apart from a real 0 in a
  // table.
  const auto take = [&](int32_t& to, int32_t Row::*column) {
    if (column) to = (*row).*column;
  };
  take(info.iconID, looks.icon);
  take(info.grade, looks.grade);
  take(info.textStar, looks.text_star);
  take(info.campType, looks.camp);
  take(info.itemStar, looks.item_star);
  take(info.heroLevelIconID, looks.upper_icon);
  info.isGoldEdge = looks.gold && (*row).*looks.gold == 1;
  info.nameID = (*row).*looks.name;
  if (looks.desc) info.descID = (*row).*looks.desc;
}

using Extra = std::string_view;
// Taking the constant as a template argument makes each table a plain function of the type that
// Kind::fill needs, with no state to carry.
template <const auto& looks>
void FromTable(Info& info, Extra) {
  Fill(info, info.itemID, looks);
}

// Reads `extra` in one of two forms. "OneKey_120" splits into "OneKey" and "120" and gives
// heroLevel 120, while plain "120" is taken as the id of a skin.
void FromHero(Info& info, Extra extra) {
  Fill(info, info.itemID, kHero);
  if (extra.find("OneKey") != Extra::npos) {
    // Empty pieces are kept, so "OneKey_" still has a second part, which Number turns into 0. A
    // bare "OneKey" has one part and gives 0 as well.
    const auto parts = Split(extra, '_', EmptyPieces::Kept);
    info.heroLevel = parts.size() > 1 ? Number(parts[1]) : 0;
    return;
  }
  info.skinId = Number(extra);
  // This has to follow Fill, which has already set the hero's own icon. That icon stays if the
  // skin has no row.
  if (const auto skin = DataCenter<SkinRow>::GetTemplateVO(info.skinId, false)) info.iconID = skin->icon;
}

// The row gives icon, name and grade, while camp and stars come from `extra`. Without a bar in
// `extra` the camp is derived from the kind and textStar stays at -1.
void FromEquipment(Info& info, Extra extra) {
  Fill(info, info.itemID, kEquipment);
  if (const size_t bar = extra.find('|'); bar != Extra::npos) {
    info.campType = Number(extra.substr(0, bar));
    // The stars end at a second bar or at the end of the text. In "3|12|7" the bars are at 1 and
    // 4, so 4 - 1 - 1 = 2 characters are read, "12". With no second bar the length becomes huge
    // and substr cuts it to what is left.
    info.textStar = Number(extra.substr(bar + 1, extra.find('|', bar + 1) - bar - 1));
  } else {  // each camp has a kind of its own
    // The camp is the distance from EquipmentType1, which itself gives 0. A kind with a lower
    // value is raised to 0 instead of giving a negative camp.
    info.campType = std::max(0, info.itemType - static_cast<int32_t>(EItemType::EquipmentType1));
  }
}

// Stones of three stars are blue; six stars are red, above the orange of five.
int32_t GradeOfStars(int32_t stars) { return stars == 5 ? 5 : stars == 6 ? 4 : stars - 1; }

// Joins two tables: the stone's row gives the look and the description, and the row of its type
// gives the name. Without the first nothing is filled in; without the second only the name is
// missing.
void FromSoulStone(Info& info, Extra) {
  const auto stone = DataCenter<SecStoneConfigureTemplateVO>::GetTemplateVO(info.itemID, true);
  if (!stone) return;
  info.iconID = stone->newIcon;
  info.descID = stone->secDescribe;
  info.itemStar = stone->starLv;
  // Three stars give grade 2, four give 3, five give 5 and six give 4, so a higher grade does not
  // always mean more stars.
  info.grade = GradeOfStars(stone->starLv);
  info.secStonePosMark = MUtils::GetSecStonePostion(stone->positionMark);
  const auto type = DataCenter<SecStoneTypeTemplateVO>::GetTemplateVO(stone->typeID, true);
  if (type) info.nameID = type->typeName;
}

// Sets only the two text keys, so iconID stays 0. If OnlyEffectOf finds an effect for the box's
// group, that effect names and describes the lamp, otherwise the box does. An empty group leaves
// both keys unset.
void FromLamp(Info& info, Extra) {
  const auto box = DataCenter<BuffBoxTemplateVO>::GetTemplateVO(info.itemID, true);
  if (!box || box->BuffGroup.empty()) return;
  const auto buff = OnlyEffectOf(box->BuffGroup);
  info.nameID = buff ? buff->typeName : box->typeName;
  info.descID = buff ? buff->descId : box->descId;
}

// No table is read: the id itself serves as the icon, and all conditions share one name key.
void FromCondition(Info& info, Extra) {
  info.iconID = info.itemID;
  info.nameID = "activityConditionDayName";
}

// Ties a kind to its filler. AppearanceOf sets itemType and itemID before the call, and the
// fillers rely on both.
struct Kind {
  EItemType kind;
  void (*fill)(Info&, Extra);
};
using enum EItemType;
// The search runs from the front and takes the first match, so a kind should stand here once. A
// kind that is absent can still be known through a row in the coin table. The equipment kinds
// share one filler, which tells them apart by itemType.
constexpr Kind kKinds[] = {
    {NormalItem, FromTable<kItem>},
    {EquipmentAndDebris, FromTable<kEquip>},
    {HeroDebris, FromTable<kHeroPiece>},
    {Hero, FromHero},
    {GoodieBag, FromTable<kItem>},
    {ExpItem, FromTable<kItem>},
    {ornaments, FromTable<kOrnament>},
    {flag, FromTable<kFlag>},
    {ActivityCondition, FromCondition},
    {HeroGiftBag, FromTable<kItem>},
    {InstanceMaterial, FromTable<kItem>},
    {Artifact, FromTable<kArtifact>},
    {HeroDebrisNotSingle, FromTable<kHeroPiece>},
    {TimeItem, FromTable<kItem>},
    {LimitHeadFrame, FromTable<kItem>},
    {LimitHeadIcon, FromTable<kItem>},
    {YuhunGift, FromTable<kItem>},
    {Yuhun, FromSoulStone},
    {ArtifactDebris, FromTable<kArtifactPiece>},
    {ChangeColor, FromTable<kItem>},
    {LAMP_COLLECT, FromTable<kItem>},
    {EquipGiftsSpeedItem, FromTable<kItem>},
    {SkinFragment, FromTable<kSkinPiece>},
    {Skin, FromTable<kSkin>},
    {StatuePart, FromTable<kStatuePart>},
    {MaterialHero, FromTable<kMaterial>},
    {MaterialHeroGroup, FromTable<kHeroBox>},
    {PlaneWarEquipment, FromTable<kPlaneArms>},
    {EquipmentType, FromEquipment},
    {EquipmentType1, FromEquipment},
    {EquipmentType2, FromEquipment},
    {EquipmentType3, FromEquipment},
    {EquipmentType4, FromEquipment},
    {EquipmentType5, FromEquipment},
    {EquipmentType6, FromEquipment},
    {LampBuff, FromLamp},
};

// The script is given only the kind, so its answer cannot depend on the id or grade of the thing.
bool ScriptFlag(std::string_view accessor, int32_t kind) {
  return ILRContext::CallStaticFunc<bool>("ILRCommonItemInfoBundle", accessor, {kind});
}

// A cell shows a piece of equipment as one. What cells count in no way of their own is counted as anywhere.
int64_t OwnedForCell(EItemType kind, int32_t id) {
  // This treats the values from EquipmentType to EquipmentType6 as one unbroken range. A kind
  // numbered between them would be counted as 1 too.
  if (kind >= EquipmentType && kind <= EquipmentType6) return 1;
  // A count of 0 is an answer and is returned as such. Only an empty optional, when no holding of
  // the kind serves cells, leads on to OwnedCount.
  const auto in_cells = OwnedAs(OwnedView::Cell, kind, id);
  return in_cells ? *in_cells : OwnedCount(kind, id);
}

}  // namespace

std::string_view ItemAppearance::Name() const { return ViewOfText(nameID); }

// Things graded as heroes are coloured by stars on the scale of GetHeroQualityColor, where a
// textStar of 40000 picks entry 3, "[FF47FF]". Without stars, or with another grade, the grade is
// the index.
std::string_view ItemAppearance::NameColor() const {
  return grade == kHeroGrade && textStar > 0 ? MUtils::GetHeroQualityColor(textStar)
                                             : MUtils::GetItemQualityColor(grade);
}

// Covers pieces of equipment, ornaments and artifacts besides those of heroes. For the two kinds
// that mix whole things and pieces the id decides: 99999 is whole, 100000 is a fragment. The
// script is asked only about kinds that AppearanceOf did not know.
bool ItemAppearance::isHeroFragment() const {
  const auto kind = EItemType{itemType};
  constexpr int32_t kLastWholeThing = 99'999;  // fragments have higher ids
  if (kind == EquipmentAndDebris || kind == ornaments) return itemID > kLastWholeThing;
  return kind == HeroDebris || kind == HeroDebrisNotSingle || kind == ArtifactDebris ||
         (!known && ScriptFlag("get_isHeroFragment", itemType));
}

// A known kind other than SkinFragment gives false without a call to the script.
bool ItemAppearance::isSkinFrament() const {
  return EItemType{itemType} == SkinFragment || (!known && ScriptFlag("get_isSkinFrament", itemType));
}

// Unlike the two checks above, this asks the script about known kinds too, if they have no rule
// here.
bool ItemAppearance::isImportant() const {
  const auto kind = EItemType{itemType};
  if (kind == NormalItem) return grade > 3;
  // The bar is one grade lower than for normal items. Hero pieces have no grade column and so
  // carry 8, which always passes.
  if (kind == EquipmentAndDebris || kind == HeroDebris || kind == ornaments || kind == flag) return grade > 2;
  return ScriptFlag("get_isImportant", itemType);
}

// A count of 1 or less gets the question without a number. Only the name is needed, so this takes
// AppearanceOf and avoids building the other texts.
std::string BuyQuestion(const Amount& goods) {
  const std::string_view name = AppearanceOf(goods.kind, goods.id).Name();
  return goods.count > 1 ? TextOf("Shop_BuyManyQuestion", name, goods.count)
                         : TextOf("Shop_BuyQuestion", name);
}

ItemAppearance AppearanceOf(int32_t itemType, int32_t itemId, std::string_view extra) {
  ItemAppearance look;
  look.itemType = itemType;
  look.itemID = itemId;
  const auto* kind = std::ranges::find(kKinds, EItemType{itemType}, &Kind::kind);
  // The coin table is keyed by kind, so the check takes itemType and not the id.
  const bool has_coin = DataCenter<CoinRow>::CheckHasID(itemType);
  // Known refers to the kind alone. It stays true when the id has no row, which keeps
  // GetCommonItemInfo from passing such a thing to the script.
  look.known = kind != std::end(kKinds) || has_coin;
  // Where a kind has both a filler and a coin row, id 0 means the currency and any other id goes
  // to the filler. Without a coin row the filler gets id 0 as well.
  if (kind != std::end(kKinds) && (itemId != 0 || !has_coin)) {
    kind->fill(look, extra);
  } else if (has_coin) {
    Fill(look, itemType, kCoin);  // a currency has a row for its kind, as has a counter of one thing
  }
  return look;
}

std::string CommonItemInfoBundle::ColoredName() const { return MUtils::Colored(NameColor(), myName); }

// Works in stages: appearance, script for an unknown kind, texts, then the count. The texts are
// copied into strings, so unlike Name() they do not change or expire with the language.
CommonItemInfoBundle GetCommonItemInfo(int32_t itemType, int32_t itemId, std::string_view extra,
                                       bool getOwnCount) {
  CommonItemInfoBundle info;
  // Both being 0 stands for no thing at all and gives a blank record without a warning. If only
  // one of them is 0 the lookup goes on.
  if (itemType == 0 && itemId == 0) return info;
  // Assigns just the base part; the texts and the count keep their defaults until they are set
  // below.
  static_cast<ItemAppearance&>(info) = AppearanceOf(itemType, itemId, extra);
  if (!info.known) {
    LogWarning("unkown item in main proj: type = ", itemType, " id = ", itemId);
    // The script receives the wish for a count but not `extra`, so skin, level, camp and stars
    // passed there have no effect on such kinds.
    const auto scripted = ILRContext::CallStaticFunc<Shared<CommonItemInfoBundle>>(
        "ILRMaterialOriginPanel", "GetCommonItemInfo", {itemType, itemId, getOwnCount});
    // Without an answer from the script the record holds only the kind and the id.
    return scripted ? *scripted : info;
  }
  // The name of a condition stays a key: whoever shows it puts the day in.
  info.myName = EItemType{itemType} == ActivityCondition ? std::string(info.nameID) : TextOf(info.nameID);
  info.desc = TextOf(info.descID);
  // When no count is asked for, ownCount is 0, which looks the same as owning none.
  if (getOwnCount) info.ownCount = OwnedForCell(EItemType{itemType}, itemId);
  return info;
}

// The list is tried first, and the script is called only for kinds outside it.
bool IsCurrency(int32_t itemType) {
  constexpr EItemType kCurrencies[] = {
      Silver,        Diamond, HeroExp,        PlayerExp,        Strength,        Energy,    Honor,
      vipnumber,     Essence, ClubContribute, OwnFeats,         ClubExp,         ShakeDice, CompetitionJiFen,
      RouletteScore, Mineral, WuExploit,      LadderMatchMedal, LadderMatchScore};
  return std::ranges::count(kCurrencies, EItemType{itemType}) > 0 ||
         ILRContext::CallStaticFunc<bool>("ILRMaterialOriginPanel", "IsCurrency", {itemType});
}

}  // namespace game
