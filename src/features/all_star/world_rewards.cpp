/*
 * Covers two panels of an all-star championship. The award preview rebuilds its reward lines from
 * table rows each time a tab is selected. The invitation reads its prizes out of one constant when
 * it opens, pages through them seven at a time and lists the stages from another table. A watch on
 * the championship's data then drives its countdown and closes it once the status has gone past
 * the prebattle.
 */
#include "core/numbers.h"
#include "core/split.h"
#include "data/items/rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/CrossServAllStarDataUpdate.h"
#include "engine/scene/component_class.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "features/all_star/bonus.h"
#include "features/all_star/championship.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossServerAllStarAwardPreviewPanel.h"
#include "panels/CrossServerAllStarInvitationPanel.h"
#include "panels/CrossServerAllStarQualifyingPanel.h"
#include "shell/format_time.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/all_star.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/reward_list.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

namespace game::all_star {
namespace {

// What the places of each stage give. Opened for one stage, the others are left out.
class CrossServerAllStarPreheatAwardPreviewPanel
    : public PanelOf<panels::CrossServerAllStarAwardPreviewPanel> {
 public:
  void OnOpen(int32_t stage) override {
    // Stages count from 1 and cells from 0, while stage 0 means no particular stage. Opening with
    // 0 leaves each tab active; opening with 2 leaves only `cellList[1]`.
    for (int32_t page = 1; page <= static_cast<int32_t>(tabs_->cellList.size()); ++page)
      tabs_->cellList[page - 1]->node().SetActive(stage == 0 || stage == page);
    // Nothing else here calls ShowStage, so the handler must be in place before the first tab is
    // selected below.
    tabs_->OnTabSelected = [this](int page) { ShowStage(page + 1); };
    // Stage 0 and stage 1 both start on the first tab, stage 3 on index 2.
    tabs_->SelectTab(std::max(stage, 1) - 1);
  }

 private:
  void ShowStage(int32_t stage) {
    constexpr int32_t kGroupsAndFinal = 3;
    std::vector<RewardLine> lines;
    for (const csbRewardTemplateVO* row : AllBy<&csbRewardTemplateVO::activeStage>(stage)) {
      const Rewards prize = row->rewards();
      // Only the lines of stage 3 go through WithBonus; the other stages show the rewards just as
      // the row has them.
      RewardLine line =
          RewardLine::ForPlaces(row->topLimit, row->lowerLimit,
                                stage == kGroupsAndFinal ? WithBonus(prize, kMoreForPlaces) : prize);
      line.title = TextOf(row->depictTips);
      lines.push_back(std::move(line));
    }
    // A stage without rows hands over an empty list, so the lines of the tab before it do not stay
    // behind.
    rewards_->Show(std::move(lines));
  }

  Field<UITabCtrl> tabs_{"tabs"};
  Field<RewardList> rewards_{"rewards"};
};

// A stage of the championship, with its time.
class AnnouncedStageItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto stage = Data<csbTSTemplateVO>();
    icon_->SetImage(stage->iconID);
    name_->SetText(TextOf(stage->value));
    about_->SetText(TextOf(stage->explain));
    time_->SetText(Join(TextOf(stage->key), stage->time));
  }

 private:
  Field<UIImageCtrl> icon_{"stageIcon"};
  Field<UILabel> name_{"stageName"}, about_{"stageAbout"}, time_{"stageTime"};
};

// Invites the player before the championship and at the beginning of its qualifying.
class CrossServAllStarPreheatPanel : public PanelOf<panels::CrossServerAllStarInvitationPanel> {
 public:
  void OnOpen() override {
    // Opening again must not append the same prizes a second time.
    prizes_.clear();
    if (const auto rules = WorldStars::Constants()) {
      for (const std::string_view part : Split(rules->preliminaryRewardIcon, '|', EmptyPieces::Dropped)) {
        // Prizes are separated by '|' and the two numbers of each by a comma: "5,10|7,1" becomes
        // {5,10,0} and {7,1,0}. A part that does not yield exactly two numbers is skipped, and
        // without constants the list stays empty.
        const std::vector<int32_t> thing = MUtils::SplitToIntList(part, ",");
        if (thing.size() == 2) prizes_.push_back({thing[0], thing[1], 0});
      }
    }
    pager_->onTurn = {this, &CrossServAllStarPreheatPanel::ShowPrizes};
    ShowPrizes(0);
    stages_->SetInfoList(csbTSTemplateVODataCenter::All(), stage_);
    // OnOpen itself sets neither the countdown nor the button; both are left to Redraw, which is
    // tied to the data here.
    Watch(EmDataType::CrossServAllStarDataUpdate, &CrossServAllStarPreheatPanel::Redraw);
  }

  void Goto() {
    constexpr int32_t kInvitation = 2;
    // When the function is not open yet, the invitation stays where it is and no message is sent.
    if (!RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::CrossServAllStar)) return;
    ClosePanel();
    Open(panels::CrossServerAllStarQualifyingPanel);
    CrossallstarCGMessage::CG_Cross_AllStar_Request_buy(kNoticeSeen, kInvitation, true);
  }

 private:
  static constexpr int32_t kShownAtOnce = 7;

  void ShowPrizes(int first) {
    // The pager gets starting offsets, not pages, so each turn moves the window by one prize. Ten
    // prizes give the offsets 0 to 3; seven or fewer give only 0. As they count up from 0 by one,
    // an offset equals its index in the list.
    const int32_t last_first = std::max<int32_t>(static_cast<int32_t>(prizes_.size()) - kShownAtOnce, 0);
    std::vector<int64_t> firsts;
    for (int64_t place = 0; place <= last_first; ++place) firsts.push_back(place);
    pager_->Show(firsts, first);
    const auto begin = prizes_.begin() + first;
    // Relies on `first` being one of those offsets: with ten prizes the last window is 3 to 10 and
    // ends exactly at the end. With seven or fewer the window runs to the end, which also covers
    // an empty list.
    const auto end = prizes_.size() > kShownAtOnce ? begin + kShownAtOnce : prizes_.end();
    shown_->ShowAwards(Rewards(std::vector(begin, end)).ToRewardData());
  }

  void Redraw() {
    // Compares by the order of the Stage values, so each status after the prebattle closes the
    // panel, and the lines below are not reached.
    if (WorldStars::State().crtStatus > Stage::CSASS_Prebattle) {
      Toast("csaClickTips12");
      return ClosePanel();
    }
    const bool begins = WorldStars::State().crtStatus == Stage::CSASS_Preheat;
    go_->SetActive(!begins);
    left_->ShowAs(begins ? "interfaceId113" : "interfaceId114");
    left_->StartCountDown(WorldStars::State().statusCountDown);
  }

  Rewards prizes_;
  Field<Pager> pager_{"pager"};
  Field<AwardGridCtrl> shown_{"prizes"};
  Field<UISuperGrid> stages_{"stages"};
  Field<AnnouncedStageItem> stage_{"announced"};
  Field<UICountDownTimer> left_{"left"};
  Field<Node> go_{"go"};
};

const ComponentClass<AnnouncedStageItem> kStageClass;
const PanelClass<CrossServerAllStarPreheatAwardPreviewPanel> kPrizesPanel(
    panels::CrossServerAllStarAwardPreviewPanel);
// Goto has to stay public, since its address is taken here, outside the class.
const PanelClass<CrossServAllStarPreheatPanel, &CrossServAllStarPreheatPanel::Goto> kInvitationPanel(
    panels::CrossServerAllStarInvitationPanel);
const PanelSample kInvitationSample(panels::CrossServerAllStarInvitationPanel, {.player = "star2"});
const PanelSample kPrizesSample(panels::CrossServerAllStarAwardPreviewPanel, {.player = "star2"});

}  // namespace
}  // namespace game::all_star
