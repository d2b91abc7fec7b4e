/*
 * Shows a reward that can be won later and rotates the texts about it. SetData chooses the row and
 * whether the piece is visible, OnUpdate fades and advances the text, and OnClick explains the
 * reward. The row, the text's index and its time on show are shared between them, so a new row
 * resets the other two.
 */
#include "features/campaign/showcase.h"

#include "core/numbers.h"
#include "data/heroes/hero_card.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/play_sound.h"
#include "enums/items.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/campaign.h"
#include "tables/static_data_center.h"

namespace game::campaign {
namespace {

constexpr float kShowcaseText = 3, kShowcaseFade = 0.5f;

bool GuideAllowsShowcase() {
  const std::vector<int32_t> step =
      MUtils::SplitToIntList(StaticDataCenter::GetConstVO()->waveShow_BeginnerStepID, ",");
  // The constant holds two numbers parted by a comma; with fewer than two the showcase stays
  // hidden.
  return step.size() >= 2 && GuidePort::Get().HasReached(step[0], step[1]);
}

}  // namespace

void FbWaveImportentItem::SetData(int32_t waveShowId) {
  const auto row = waveShowId > 0 ? waveShowTemplateVODataCenter::GetTemplateVO(waveShowId, true) : nullptr;
  node().SetActive(row && RoleDataCenter::War().maxTongguanWave >= row->waveID && GuideAllowsShowcase());
  if (!node().IsActive()) return;
  // Stores the new row and compares it with the old one. A repeated call with the same row keeps
  // the current text and its time, where a reset would restart the rotation at each redraw.
  if (std::exchange(row_, row) != row) {
    icon->SetInfo(row->GiftID, row->GiftType, row->GiftNum);
    text_ = 0;
    shown_for_ = 0;
  }
  itemChedanLbl->SetText(row->DesID.empty() ? "" : TextOf(row->DesID[text_]));
}

void FbWaveImportentItem::OnUpdate() {
  if (!row_ || row_->DesID.size() < 2) return;
  // Fade in, text and fade out: 0.5 + 3 + 0.5 = 4.
  constexpr float kTurn = kShowcaseText + 2 * kShowcaseFade;
  shown_for_ += world().Clock().delta;
  if (shown_for_ >= kTurn) {
    shown_for_ = 0;
    text_ = (text_ + 1) % row_->DesID.size();
    itemChedanLbl->SetText(TextOf(row_->DesID[text_]));
  }
  // The smallest of the three wins: 0.25 into a turn the alpha is 0.5, at 2 it is 1, and at 3.75
  // it is 0.5 again.
  itemChedanLbl->SetAlpha(std::min({1.f, shown_for_ / kShowcaseFade, (kTurn - shown_for_) / kShowcaseFade}));
}

void FbWaveImportentItem::OnClick() {
  if (!row_) return;
  SoundClick(node(), kTapSound);
  if (EItemType{row_->GiftType} == EItemType::Hero) return ShowHeroCard(row_->GiftID);
  ShowTipsOf(*MakeRewardData({row_->GiftType, row_->GiftID, row_->GiftNum}), node());
}

static const ComponentClass<FbWaveImportentItem, &FbWaveImportentItem::OnGiftClick> kShowcaseClass;

}  // namespace game::campaign
