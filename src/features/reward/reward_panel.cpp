#include "features/reward/reward_panel.h"

#include "engine/format.h"
#include "engine/ui/tween.h"
#include "panels/CommonRewardPanel.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_sample.h"

namespace game {

static const PanelClass<RewardPanel> kPanel(UIPanelDefine::CommonRewardPanel,
                                            {{"OnCardClick", &RewardPanel::OnCardClick},
                                             {"OnCollectClick", &RewardPanel::OnCollectClick}});

static Args SampleGift() {
  auto gift = MakeShared<Gift>();
  gift->title = "Victory";
  gift->place = "Lamplight Quay";
  gift->items = {{"items/gold", "white", "Gold", 4800}, {"items/gem", "blue", "Gems", 12}};
  gift->level = 12;
  gift->progress = 0.4f;
  gift->experience = 480;
  return {gift};
}
static const PanelSample kSample(UIPanelDefine::CommonRewardPanel, {.args = SampleGift});

void RewardPanel::OnOpen(const Args& args) {
  if (!args.empty()) Show(*args[0].As<Shared<Gift>>());
  entrance->Play();
}

void RewardPanel::CloseClick() {
  if (!entrance->Finish()) ClosePanel();
}

void RewardPanel::Show(const Gift& reward) {
  title->SetText(reward.title);
  place->SetText(reward.place);
  level->SetText(Format("Level {0}", reward.level));
  progress->SetValue(reward.progress);
  experience->SetText(Format("+{0:N0}", reward.experience));
  const std::vector<ItemCell*> cells = items->node().GetComponentsInChildren<ItemCell>(Inactive::Include);
  for (size_t i = 0; i < cells.size(); ++i) {
    cells[i]->node().SetActive(i < reward.items.size());
    if (i < reward.items.size()) cells[i]->Show(reward.items[i]);
  }
  items->Reposition();
}

}  // namespace game
