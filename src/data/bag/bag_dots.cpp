#include "data/bag/bag_dots.h"

#include <algorithm>

#include "data/artifacts/artifact_data_center.h"
#include "data/bag/bag_data_center.h"
#include "data/bag/fragments.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_fragments.h"
#include "data/skins/skin_data_center.h"
#include "enums/items.h"
#include "enums/red_points.h"

namespace game {
namespace {

constexpr int32_t kPiecesToCompose = 3;

bool IsEnough(const Shared<Record>& stack) {
  const auto fragments = FragmentsOf(*stack);
  return fragments && fragments->IsEnough();
}

}  // namespace

bool HasFragmentsToCompose() {
  return std::ranges::any_of(HeroFragments::GetHeroDebrisData(), IsEnough) ||
         std::ranges::any_of(ArtifactDataCenter::GetArtifactDebrisData(), IsEnough) ||
         std::ranges::any_of(SkinDataCenter::GetAllSkinFragment(), IsEnough);
}

void CheckBagDots() {
  const bool has_gift = !BagDataCenter::GetItemByType(static_cast<int32_t>(EItemType::GoodieBag)).empty();
  SetDot(EmRedPointType::UIBagPanelTab0, has_gift);
  SetDot(EmRedPointType::MainCityBag, has_gift || HasFragmentsToCompose());
}

void CheckEquipmentToCompose() {
  const bool lit = std::ranges::any_of(BagDataCenter::GetEquipsNotInHero(), [](const auto& piece) {
    return piece->equipTemplateVO->evolveID >= 1 && piece->equipBagInfo->count >= kPiecesToCompose;
  });
  lit ? SetDot(EmRedPointType::EquipmentCanComposite, 1) : ClearDot(EmRedPointType::EquipmentCanComposite);
}

}  // namespace game
