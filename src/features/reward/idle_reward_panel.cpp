/*
 * Splits what was earned into sums and single entries and shows each group in its own grid. The
 * IdleRewards constructor does the split, with IsSummed choosing the group and IsSameSum finding
 * the sum to add to. The panel builds it on opening, and on closing it notifies the node it was
 * given and the guide.
 */
#include <algorithm>

#include "data/items/rewards.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/reward/idle_rewards.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/IdleRewardPanel.h"
#include "protocol/common.h"
#include "protocol/send.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/award_grid.h"

namespace game::reward {
namespace {

constexpr int32_t kStageNotes = 1001;  // the item that holds the heroes' experience

bool IsSummed(const Amount& reward) {
  return reward.kind == EItemType::Silver || reward.kind == EItemType::PlayerExp || reward.id == kStageNotes;
}
// Expects a reward that IsSummed has accepted. For others, comparing the kind alone would merge
// different items.
bool IsSameSum(const Amount& sum, const Amount& reward) {
  return reward.id == kStageNotes ? sum.id == kStageNotes : sum.kind == reward.kind;
}

// What was earned while the player was away. Whoever opens it may be told of its end.
class IdleRewardPanel : public PanelOf<panels::IdleRewardPanel> {
 public:
  // Each argument has a fallback, so a missing one means empty grids, no tip or nobody to tell.
  void OnOpen(Value earned, Value tip, Value told, Value method) override {
    const IdleRewards rewards(Rewards(earned.Or(AwardList())));
    sums->ShowAwards(rewards.sums.ToRewardData());
    others->ShowAwards(rewards.others.ToRewardData());
    tipLabel->SetShown(!tip.IsNone());
    tipLabel->SetText(tip.Or(std::string()));
    // Both are overwritten at each opening, so a receiver from an earlier one is not told again.
    told_ = told.Or(Ref<Node>());
    method_ = method.Or(std::string());
    applause->Play();
  }
  void OnClose() override {
    if (told_ && !method_.empty()) told_->Send(method_);
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
  }

 private:
  Field<AwardGridCtrl> sums{"sums"}, others{"others"};
  Field<UILabel> tipLabel{"tip"};
  Field<UIParticleEffect> applause{"applause"};
  Ref<Node> told_;
  std::string method_;
};

const PanelClass<IdleRewardPanel, &IdleRewardPanel::CloseClick> kIdlePanel(panels::IdleRewardPanel);
const PanelSample kIdleSample(
    panels::IdleRewardPanel, {.args = [] {
      // The two silver entries appear as one sum of 15000 beside the 240 experience; items 104 and
      // 201 go to the other grid.
      const Rewards earned = {{EItemType::Silver, 0, 12000},
                              {EItemType::Silver, 0, 3000},
                              {EItemType::PlayerExp, 0, 240},
                              {EItemType::NormalItem, 104, 6},
                              {EItemType::NormalItem, 201, 1}};
      return Args{earned.ToRewardData(), Join(TextOf("Campaign_TimeOut"), " 02:14:00")};
    }});

}  // namespace

IdleRewards::IdleRewards(const Rewards& earned) {
  for (const Amount& reward : earned) {
    if (!IsSummed(reward)) {
      others.push_back(reward);
      continue;
    }
    const auto sum = std::ranges::find_if(sums, [&](const Amount& each) { return IsSameSum(each, reward); });
    // The first entry of its sort starts the sum, so the sums stand in order of first appearance.
    if (sum == sums.end()) {
      sums.push_back(reward);
    } else {
      sum->count += reward.count;
    }
  }
}

}  // namespace game::reward
