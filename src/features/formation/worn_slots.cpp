/*
 * Lays out a hero's gear as seven positions in a fixed order and decides what tapping one of them
 * leads to. Both builders start from the same empty row, so a position with nothing on it still
 * has its position and kind, with id 0. The player's own pieces are placed by their order in the
 * lists, another player's by the position found in the template tables. A tapped position then
 * opens the chooser if the bag has something for it, and otherwise shows item sources or a toast.
 */
#include "features/formation/worn_slots.h"

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/refine.h"
#include "data/items/item_tips.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/profiles/other_player_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/formation/public/gear.h"
#include "panels/HeroChooseEquimentPanel.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/base.h"
#include "tables/rows/equipment.h"
#include "tables/rows/heroes.h"
#include "tables/rows/ornaments.h"
#include "tables/static_data_center.h"

namespace game::formation {
namespace {

using enum EmEquipPosition;

constexpr EItemType kEquipment = EItemType::EquipmentAndDebris, kOrnament = EItemType::ornaments;
constexpr int32_t kOthersEquipment = 1, kOthersOrnament = 2, kOthersArtifact = 3;  // HeroEquipInfo::type

// By position: whose sources are shown while the bag has nothing for it.
constexpr int32_t constantTemplateVO::*kPlainestPieces[] = {
    &constantTemplateVO::pretermissionWeapon,  &constantTemplateVO::pretermissionHeadpiece,
    &constantTemplateVO::pretermissionCuirass, &constantTemplateVO::pretermissionShoes,
    &constantTemplateVO::pretermissionTrump,   &constantTemplateVO::pretermissionphylactery};

// The order is part of the contract: OfOwnHero fills the row by counting, so equipment must come
// first, then the ornaments, then the artifact.
WornPieces EmptySlots() {
  return {{{{WUQI, kEquipment},
            {TOUKUI, kEquipment},
            {KAIJIA, kEquipment},
            {XIEZI, kEquipment},
            {FABAO, kOrnament},
            {HUFU, kOrnament},
            {SHENQI, EItemType::Artifact}}}};
}

template <class Row>
EmEquipPosition PositionOfRow(Ptr<const Row> row) {
  // A template id without a row gives 0. Positions are counted from 1, as the index into
  // kPlainestPieces shows.
  return EmEquipPosition{row ? row->equipType : 0};
}

EmEquipPosition PositionOf(const HeroEquipInfo& piece) {
  switch (piece.type) {
    case kOthersEquipment:
      return PositionOfRow(EquipTemplateVODataCenter::GetTemplateVO(piece.templateId, true));
    case kOthersOrnament:
      return PositionOfRow(OrnamentsTemplateVODataCenter::GetTemplateVO(piece.templateId, true));
    case kOthersArtifact: return SHENQI;
    // An unknown type is logged and gives 0 too, so one odd entry does not keep the others from
    // being shown.
    default: LogInfo("InitEquipmentOrnament has wrong type=", piece.type); return {};
  }
}

void OpenChoice(const WornPiece& worn, const Shared<HeroData>& hero) {
  Open(panels::HeroChooseEquimentPanel, static_cast<int32_t>(worn.position), worn.record, hero);
}

void ChooseArtifact(const WornPiece& worn, const Shared<HeroData>& hero) {
  if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::Artifact)) return;
  const int32_t base = hero->heroTmpl->baseheroID;
  const auto artifact = ArtifactDataCenter::GetArtifactVO(base);
  // Without an artifact row the hero's quality only picks the message: below legendary it is
  // locked, from legendary up it is not open yet.
  if (!artifact && hero->heroTmpl->heroQuality < kLegendaryQuality) return Toast("ArtifactLocked");
  if (!artifact) return Toast("Artifact_NotOpenTips");
  if (!ArtifactDataCenter::IsFunctionOpenByHero(hero->Key())) return Toast("Artifact_EquipNeedAwake");
  // The bag is searched by base hero, while the awakening check above goes by this one hero's key.
  if (ArtifactDataCenter::HasArtifactInBagByHeroID(base)) return OpenChoice(worn, hero);
  MUtils::ShowItemSources(worn.kind, artifact->artifactID);
}

}  // namespace

WornPieces WornPieces::OfOwnHero(int64_t heroKey) {
  WornPieces worn = EmptySlots();
  auto slot = worn.begin();
  // The slot moves on for a null entry too, which leaves that position empty: with a null second
  // entry, the third piece still lands on KAIJIA. This needs four entries here and two in the
  // ornament list.
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(heroKey)) {
    if (piece) {
      slot->Put(piece, piece->equipTemplateVO->equipID, piece->equipBagInfo->lv,
                EquipRefine::GetEquipRefineLev(piece->Key()));
    }
    ++slot;
  }
  for (const auto& piece : OrnamentDataCenter::GetOrnamentsOnHero(heroKey)) {
    if (piece) {
      const OrnamentsInfo& info = *piece->OrnamentBagInfo;
      slot->Put(piece, piece->ornamentsTempVO->ornamentsID, info.lv, info.refinelv);
    }
    ++slot;
  }
  // After four and two steps the slot stands on SHENQI. An artifact has no level here, so lv is 0
  // and the grade goes into refined.
  if (const auto artifact = ArtifactDataCenter::GetArtifactOnHero(heroKey))
    slot->Put(artifact, artifact->artifactBagInfo->artifactId, 0, artifact->artifactBagInfo->artifactGrade);
  return worn;
}

WornPieces WornPieces::OfOthersHero(int64_t heroKey) {
  WornPieces worn = EmptySlots();
  const auto pieces = OtherPlayerDataCenter::GetOthersEquipmentOrnamentData(heroKey);
  for (const auto& piece : ItemsOf(pieces)) {
    // These pieces may come in any order. One whose position is not in the row is skipped, and of
    // two for the same position the later one stays.
    const auto slot = std::ranges::find(worn, PositionOf(*piece), &WornPiece::position);
    if (slot == worn.end()) continue;
    slot->Put(nullptr, piece->templateId, piece->lv, piece->traitLv);
  }
  return worn;
}

int32_t WornPieces::Count(EItemType kind) const {
  return static_cast<int32_t>(std::ranges::count_if(
      *this, [&](const WornPiece& piece) { return piece.kind == kind && piece.id != 0; }));
}

// Four pieces of equipment or two ornaments; either set is enough by itself.
bool WornPieces::isEquipmentMasterEnabled() const { return Count(kEquipment) > 3 || Count(kOrnament) > 1; }

void ChoosePiece(const WornPiece& worn, const Shared<HeroData>& hero) {
  if (worn.position == SHENQI) return ChooseArtifact(worn, hero);
  const auto position = static_cast<int32_t>(worn.position);
  const bool in_bag = worn.kind == kEquipment ? BagDataCenter::HasEquipmentInBagByType(position)
                                              : OrnamentDataCenter::HasOrnamenttInBagByType(position);
  if (in_bag) return OpenChoice(worn, hero);
  // The table has six entries and none for SHENQI, which has already returned above. Position 1
  // reads entry 0, the weapon.
  MUtils::ShowItemSources(worn.kind, *StaticDataCenter::GetConstVO().*kPlainestPieces[position - 1]);
}

void ChooseGear(const Shared<HeroData>& hero, EmEquipPosition position) {
  const WornPieces worn = WornPieces::OfOwnHero(hero->Key());
  // The result of the search is used unchecked, so position must be one of the seven in the row.
  ChoosePiece(*std::ranges::find(worn, position, &WornPiece::position), hero);
}

}  // namespace game::formation
