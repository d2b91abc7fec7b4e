/*
 * Opens the panel that describes a thing. A registered ItemCard for its kind goes first, and the
 * short tip is the fallback. The tip opens asynchronously, so whatever it should show beyond kind
 * and id is handed over in a callback once it is there.
 */
#include "data/items/item_tips.h"

#include "data/items/item_card.h"
#include "data/items/item_info.h"
#include "data/items/quality.h"
#include "enums/items.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/ITEMPOPTIPS.h"
#include "panels/MaterialOriginPanel.h"

namespace game::MUtils {
namespace {

// `then` runs after the opening completes, and not at all if the result is no ItemTipScreen. What
// it captures must live until then.
template <class Then>
void OpenItemTip(EItemType kind, int32_t id, const Ref<Node>& at, Then then) {
  const auto opening = OpenIn(UIPanelManagerGlobal::Instance(), panels::ITEMPOPTIPS, kind, id, at);
  opening.OnCompleted([opening, then] {
    if (auto* tip = dynamic_cast<ItemTipScreen*>(opening.GetResult().Get())) then(*tip);
  });
}

// False for a thing that has only the short tip.
bool OpenCard(EItemType kind, int32_t id, std::string_view args, const Ref<Node>& at) {
  for (const ItemCard& card : Registered<ItemCard>::All()) {
    // The first card of the kind decides, and its own result tells whether the short tip is still
    // needed.
    if (card.kind == kind) return card.open(id, args, at);
  }
  return false;
}

}  // namespace

void ShowItemPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at, std::string_view args) {
  if (!OpenCard(EItemType{itemType}, itemId, args, at))
    OpenItemTip(EItemType{itemType}, itemId, at, [](ItemTipScreen&) {});
}

void ShowItemPoptips(const Shared<RewardData>& rewardData, const Ref<Node>& at) {
  if (!rewardData || OpenCard(EItemType{rewardData->rewardKind}, rewardData->rewardId, rewardData->param, at))
    return;
  // The tip knows only kind and id, so the reward's own quality is passed on afterwards.
  OpenItemTip(EItemType{rewardData->rewardKind}, rewardData->rewardId, at,
              [rewardData](ItemTipScreen& tip) { tip.SetGrade(rewardData->quality); });
}

void ShowItemHoverPoptips(int32_t itemType, int32_t itemId, const Ref<Node>& at) {
  const CommonItemInfoBundle info = GetCommonItemInfo(itemType, itemId);
  // A thing without a name gets no tip.
  if (info.myName.empty()) return;
  const EItemType kind{itemType};
  // Grades of these two kinds go through the hero scale, which counts in steps of 10000.
  const bool in_hero_colors = kind == EItemType::EquipmentAndDebris || kind == EItemType::ornaments;
  const std::string title = Colored(
      in_hero_colors ? GetHeroQualityColor(info.grade) : GetItemQualityColor(info.grade), info.myName);
  ShowTextTip(title, info.desc, at, true);
}

void ShowTextTip(const std::string& title, const std::string& text, const Ref<Node>& at, bool hover) {
  // Kind and id are empty because SetContent supplies everything. The capture copies both strings,
  // since the caller's may be gone when the tip opens.
  OpenItemTip({}, 0, nullptr, [=](ItemTipScreen& tip) { tip.SetContent(title, text, at, hover); });
}

void ShowItemSources(EItemType kind, int32_t id) { Open(panels::MaterialOriginPanel, id, kind); }

}  // namespace game::MUtils
