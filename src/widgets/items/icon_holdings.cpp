/*
 * Fills an icon from the player's records, or from table rows, of equipment, items, heroes, skins,
 * ornaments, statue parts and artifact fragments. A setter stores kind, id and grade for the tap,
 * gives its values to SetInfoAndMarks and then calls ShowMarks. The order counts: the frame and
 * the time limit go by the stored kind, and ShowMarks clears the stars, camp and effect that a
 * reused cell still has. Setters that look up a row by id fall back on the general SetInfo if
 * there is none; the others need the pointers in their record to be set.
 */
#include "data/artifacts/artifact.h"
#include "data/bag/bag_entries.h"
#include "data/heroes/hero_materials.h"
#include "data/ornaments/ornament.h"
#include "enums/items.h"
#include "protocol/skin.h"
#include "shell/text_view.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/ornaments.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/skins.h"
#include "widgets/heroes/hero_stars.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/parts/show.h"

namespace game {
namespace {

// The part of UIIconCtrl that shows things which the player owns, each from the record that he has of it.

constexpr int32_t kFixedGrade = 8;       // of heroes, skins and artifact fragments
// 99999 is still a whole piece, 100000 a fragment.
constexpr int32_t kLastWholeId = 99999;  // of equipment and ornaments; their fragments have larger ids

constexpr int32_t KindNumber(EItemType kind) { return static_cast<int32_t>(kind); }
constexpr int32_t kItemKind = KindNumber(EItemType::NormalItem);
constexpr int32_t kEquipKind = KindNumber(EItemType::EquipmentAndDebris);
constexpr int32_t kHeroDebrisKind = KindNumber(EItemType::HeroDebris);

}  // namespace

// What a tap is to tell of.
void UIIconCtrl::Describe(int32_t kind, int32_t id, int32_t grade) {
  itemType_ = kind;
  itemId_ = id;
  itemGrade_ = grade;
}

void UIIconCtrl::SetEquipWithOutName(const EquipDataInfo& equip) {
  const EquipTemplateVO& row = *equip.equipTemplateVO;
  // The piece may have no bag entry, but its table row is required.
  const int32_t count = equip.equipBagInfo ? equip.equipBagInfo->count : 0;
  Describe(kEquipKind, row.equipID, row.grade);
  // A count of 1 becomes 0, which leaves the number out; from 2 on it is shown.
  SetInfoAndMarks({.number = count > 1 ? count : 0,  // most are single
                   .imageID = row.piture,
                   .grade = row.grade,
                   .isGoldPurpleHero = row.isGold == 1,
                   .isHeroFragment = row.equipID > kLastWholeId});
  // Camp 0 hides the camp sprite. The stars of this kind count in ones, and SetStarSpriteWithJudge
  // converts them.
  ShowMarks(kEquipKind, 0, kEquipKind, row.star);
}

void UIIconCtrl::SetFragmentWithOutName(const FragmentDataInfo& fragment) {
  const EquipTemplateVO& row = *fragment.fragmentTemplateVO;
  Describe(kEquipKind, row.equipID, row.grade);
  // Here the bag entry must exist, and a single fragment does show its 1.
  SetInfoAndMarks({.number = fragment.fragmentBagInfo->count,
                   .imageID = row.piture,
                   .grade = row.grade,
                   .isHeroFragment = true});
  ShowMarks(kEquipKind, 0, kEquipKind, row.star);
}

void UIIconCtrl::SetItemWithOutName(const ItemDataInfo& item) {
  const ItemTemplateVO& row = *item.itemTemplateVO;
  // A time item keeps its kind because SetInfoAndMarks shows the limit for that kind alone. Other
  // types are stored as NormalItem, whatever their row says.
  itemType_ = EItemType{row.type} == EItemType::TimeItem ? row.type : kItemKind;
  itemId_ = row.itmeID;
  itemGrade_ = row.trait;
  SetInfoAndMarks({.number = item.itemBagInfo->count,
                   .imageID = row.piture,
                   .grade = row.trait,
                   .heroUpImg = row.uppicture,
                   .isGoldPurpleHero = row.isGold == 1});
  // The zeros clear stars and camp left by the thing shown before.
  ShowMarks(kItemKind, 0, kItemKind, 0);
}

void UIIconCtrl::SetMaterialHeroWithOutName(const HeroMaterialData& material) {
  itemType_ = KindNumber(EItemType::MaterialHero);
  itemId_ = material.GetID();
  itemGrade_ = material.GetQuality();
  SetInfoAndMarks({.number = material.GetCount(), .imageID = material.GetIconID(), .grade = itemGrade_});
  ShowMarks(itemType_, material.GetCamp(), itemType_, material.GetStar());
  // Must follow SetInfoAndMarks, which has just set the frame by grade. A hero without stars keeps
  // that one.
  if (material.GetStar() > 0) part::ShowSprite(qualityBg, HeroPaperOf(material.GetStar()).frame);
}

void UIIconCtrl::SetHeroFragmentWithOutName(const HeroDebrisData& debris) {
  const HeroFragmentTemplateVO& row = *debris.heroDebrisTmpl;
  Describe(kHeroDebrisKind, row.heroID, kFixedGrade);
  SetInfoAndMarks({.number = debris.heroDebrisServerData->count,
                   .imageID = row.piture,
                   .grade = kFixedGrade,
                   .isHeroFragment = true});
  ShowMarks(kHeroDebrisKind, row.campType, kHeroDebrisKind, row.star);
  // The fixed grade 8 has given "ui/quality_orange"; a row with stars replaces it by the frame for
  // that number of stars.
  if (row.star > 0) part::ShowSprite(qualityBg, HeroPaperOf(row.star).frame);
}

void UIIconCtrl::SetSkinFragmentWithOutName(const SkinFragmentData& fragment) {
  const auto row = skinFragmentTemplateVODataCenter::GetTemplateVO(fragment.skinFragmentId, false);
  const auto skin = row ? skinTemplateVODataCenter::GetTemplateVO(row->skinID, false) : nullptr;
  // The image comes by way of two tables, from fragment to skin. If either row is missing, the
  // general lookup shows the fragment by its own id.
  if (!skin) return SetInfo(fragment.skinFragmentId, KindNumber(EItemType::SkinFragment), fragment.count);
  ShowSkin(*skin, fragment.count, true);
  // Has to come after ShowSkin, which stores the whole skin; the other way round, a tap would
  // describe the skin and not the fragment.
  Describe(KindNumber(EItemType::SkinFragment), fragment.skinFragmentId, kFixedGrade);
}

void UIIconCtrl::SetSkinWithOutName(const SkinData& skin) {
  const auto row = skinTemplateVODataCenter::GetTemplateVO(skin.skinId, false);
  row ? SetSkinWithOutName(*row) : SetInfo(skin.skinId, KindNumber(EItemType::Skin), 0);
}

void UIIconCtrl::ShowSkin(const skinTemplateVO& skin, int64_t count, bool is_fragment) {
  Describe(KindNumber(EItemType::Skin), skin.skinID, kFixedGrade);
  SetInfoAndMarks({.number = count, .imageID = skin.icon, .grade = kFixedGrade, .isSkinFrag = is_fragment});
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(skin.heroID, true);
  // The camp is that of the skin's hero. It is passed with the kind of a hero fragment because
  // SetCampSpriteWithJudge shows no camp for the kind Skin. Without a hero row the camp is 0 and
  // the sprite is hidden.
  ShowMarks(kHeroDebrisKind, hero ? hero->campType : 0, KindNumber(EItemType::Skin), 0);
}

void UIIconCtrl::SetOrnamentWithOutName(const OrnamentsTemplateVO& ornament) {
  Describe(KindNumber(EItemType::ornaments), ornament.ornamentsID, ornament.grade);
  // A table row knows no count, and a number below 1 is left out unless the layout sets
  // showZeroCount.
  SetInfoAndMarks({.number = -1,
                   .imageID = ornament.piture,
                   .grade = ornament.grade,
                   .isGoldPurpleHero = ornament.isGold == 1,
                   .isHeroFragment = ornament.ornamentsID > kLastWholeId});
  ShowMarks(itemType_, 0, itemType_, 0);
}

void UIIconCtrl::SetOrnamentWithOutName(const OrnamentDataInfo& ornament) {
  SetOrnamentWithOutName(*ornament.ornamentsTempVO);
}

void UIIconCtrl::SetOrnamentChips(const OrnamentChipsDataInfo& chips) {
  // Needs both the table row and the bag entry of the chips.
  SetOrnamentChips(*chips.ornamentsTempVO, chips.OrnamentChipsInfo->count);
}

void UIIconCtrl::SetOrnamentChips(const OrnamentsTemplateVO& ornament, int64_t count) {
  Describe(KindNumber(EItemType::ornaments), ornament.ornamentsID, ornament.grade);
  // Unlike the other setters here, this one fills in the name. It also sets the fragment mark
  // outright instead of comparing the id with kLastWholeId.
  SetInfoAndMarks({.name = ViewOfText(ornament.nameID),
                   .number = count,
                   .imageID = ornament.piture,
                   .grade = ornament.grade,
                   .isGoldPurpleHero = ornament.isGold == 1,
                   .isHeroFragment = true});
  ShowMarks(kItemKind, 0, kItemKind, 0);
}

void UIIconCtrl::SetPantheonPartsWithOutName(int32_t partCode, int64_t count) {
  itemType_ = KindNumber(EItemType::StatuePart);
  itemId_ = partCode;
  const auto row = statuePartsTemplateVODataCenter::GetTemplateVO(partCode, false);
  // SetInfo stores kind, id and grade anew, so the grade need not be set before this return.
  if (!row) return SetInfo(partCode, itemType_, count);
  itemGrade_ = row->quality;
  SetInfoAndMarks({.number = count, .imageID = row->icon, .grade = itemGrade_});
  ShowMarks(kItemKind, 0, kItemKind, 0);
}

void UIIconCtrl::SetArtifactDebrisData(const ArtifactDebrisData& debris) {
  SetArtifactDebrisData(debris.stackRecord->artifactFragmentId, debris.stackRecord->count);
}

void UIIconCtrl::SetArtifactDebrisData(int32_t debrisId, int64_t count) {
  const auto row = ArtifactFragmentTemplateVODataCenter::GetTemplateVO(debrisId, false);
  if (!row) return SetInfo(debrisId, KindNumber(EItemType::ArtifactDebris), count);
  Describe(KindNumber(EItemType::ArtifactDebris), debrisId, kFixedGrade);
  SetInfoAndMarks({.number = count, .imageID = row->piture, .grade = kFixedGrade, .isHeroFragment = true});
  // Fragments have no effect of their own, but the same image may have shown a whole artifact
  // before, and this call stops that effect.
  ShowMarks(kItemKind, 0, kItemKind, 0);
}

}  // namespace game
