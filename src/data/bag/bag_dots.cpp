#include "data/bag/bag_dots.h"

#include <algorithm>

#include "data/bag/bag_data_center.h"
#include "data/dots/city_dots.h"
#include "data/dots/dots.h"
#include "enums/items.h"

namespace game {
namespace {

constexpr DailyGate kBagDotGate{"mainCityBagRedPointShowTime"};
constexpr int32_t kPiecesToCompose = 3;

bool HasGiftPackage() {
  return !BagDataCenter::GetItemByType(static_cast<int32_t>(EItemType::GoodieBag)).empty();
}

}  // namespace

void CheckGiftPackageRP() { SetDot(EmRedPointType::UIBagPanelTab0, HasGiftPackage()); }

void CheckMainCityBagRedPoint() {
  if (!kBagDotGate.IsOpen()) return;
  const auto composes = [](const auto& stack) { return stack->CanCompose(); };
  ShowMainCityBagRP(std::ranges::any_of(BagDataCenter::GetFragmentInBag(), composes) || HasGiftPackage());
}

void ShowMainCityBagRP(bool isShow) {
  SetDot(EmRedPointType::MainCityBag, isShow);
  if (isShow) kBagDotGate.Close();
}

void CheckEquipmentToCompose() {
  const bool lit = std::ranges::any_of(BagDataCenter::GetEquipsNotInHero(), [](const auto& piece) {
    return piece->equipTemplateVO->evolveID >= 1 && piece->equipBagInfo->count >= kPiecesToCompose;
  });
  lit ? SetDot(EmRedPointType::EquipmentCanComposite, 1) : ClearDot(EmRedPointType::EquipmentCanComposite);
}

}  // namespace game
