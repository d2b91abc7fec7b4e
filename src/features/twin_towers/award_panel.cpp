/*
 * Lists the chapter rewards of the twin towers and lets the player collect them. On opening, the
 * panel sets up the collecting and the listener before it asks for the states; the answer then
 * rebuilds the whole list from the data centre. A chapter's id travels in its line and comes back
 * when the line is collected.
 */
#include "data/lists.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DoubleClimbTowerChapterAward.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerAwardPanel.h"
#include "shell/texts.h"
#include "tables/rows/twin_towers.h"
#include "widgets/items/reward_list.h"

namespace game::twin_towers {
namespace {

using Tower = DoubleClimbTowerDataCenter;

// The rewards for the chapters of all difficulties that the player has reached.
class DoubleTowerChapterAwardPanel : public PanelOf<panels::DoubleTowerAwardPanel> {
 public:
  void OnOpen() override {
    rewards->onCollect = [](const RewardLine& line) { TeamclimbCGMessage::CG_Fetch_Section_Reward(line.id); };
    Listen(EmDataType::DoubleClimbTowerChapterAward, &DoubleTowerChapterAwardPanel::OnStates);
    AskWith(&DoubleTowerChapterAwardPanel::Ask);
  }

 private:
  void Ask() { TeamclimbCGMessage::CG_Show_Section_Reward(); }
  // The title names the difficulty and the chapter's last level: difficulty 2 with last level 15
  // gives "2-15".
  static RewardLine LineOf(const DoubleTowerChapterData& chapter) {
    constexpr int32_t kClaimed = 2;
    // There may be no award entry for a chapter. The null test comes first, so that the state is
    // read only from an entry that exists.
    const auto award = chapter.GetChapterAwardState();
    return {.id = chapter.GetChapterID(),
            .title = TextOf("doubleTower41",
                            Join(chapter.GetCurrentDifficultLevel(), "-", chapter.GetLastLevelID())),
            .rewards = Rewards(chapter.chapterTemplate->rewards()),
            .state = RewardLine::StateOf(award != nullptr, award && award->rewardState == kClaimed)};
  }
  // The message serves as a signal alone: the lines are built from the data centre, which must
  // hold the new states by then.
  void OnStates(const Shared<GC_Show_Section_Reward_Msg>&) {
    std::vector<RewardLine> lines;
    for (const auto& difficulty : Tower::GetDifficultChaterDataList()) {
      for (const auto& chapter : difficulty->GetChapterList()) lines.push_back(LineOf(*chapter));
    }
    rewards->Show(std::move(lines));
  }

  Field<RewardList> rewards{"rewards"};
};
const PanelClass<DoubleTowerChapterAwardPanel> kAwardPanel(panels::DoubleTowerAwardPanel);
// The chapters come from the data centre, so the sample asks for the climb's status before the
// panel opens.
const PanelSample kAwardSample(panels::DoubleTowerAwardPanel, {.player = "veteran", .before = [] {
                                                                 TeamclimbCGMessage::CG_Show_TeamClimb_Info();
                                                               }});

}  // namespace
}  // namespace game::twin_towers
