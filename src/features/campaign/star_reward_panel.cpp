/*
 * Offers star rewards in two panels: a list for the level on the map, where rewards are claimed
 * singly or all at once, and a pager through the unclaimed rewards of the campaign. Both take a
 * reward's state from StateOfReward, which combines the claimed ids with the level's stars. The
 * list panel watches the level data and rebuilds its rows from the table, while the pager draws up
 * its list once on opening and closes after a claim.
 */
#include <algorithm>

#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/stage_rules.h"
#include "data/lists.h"
#include "data_types/BATTLE_FIELD_LEVEL_INFO.h"
#include "engine/ui/label.h"
#include "features/guide/public/mount_point.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/FbAllStarAwardPanel.h"
#include "panels/FbStartAwardPanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/by_column.h"
#include "tables/rows/campaign.h"
#include "widgets/buttons/button3.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/write.h"

namespace game::campaign {
namespace {

EmAwardState StateOfReward(const BattleStarRewardTemplateVO& reward) {
  // Checked before the stars, since a claimed reward also meets its star goal and would otherwise
  // be offered again.
  if (Contains(BattleFieldDataCenter::State().starRewardGotIds, reward.ID)) return EmAwardState::ALREADY_GET;
  // Reaching the goal exactly is enough: a reward for 30 stars can be claimed at 30 but not at 29.
  return BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(reward.levelID) >= reward.chapterGiftSet1
             ? EmAwardState::CAN_GET
             : EmAwardState::CAN_NOT_GET;
}

// A reward for so many stars of a level.
class FbAllStarAwardCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto reward = Data<BattleStarRewardTemplateVO>();
    const EmAwardState state = StateOfReward(*reward);
    part::Write(needed, {reward->chapterGiftSet1});
    awards->ShowAwards(Rewards(reward->rewards()).ToRewardData());
    // Must follow ShowAwards, because it walks the cells that the grid holds for this reward.
    ShowHighlights(reward->Effect);
    // Shown only while the reward is out of reach, where it is above 0: with 24 stars of 30 the
    // text says 6. In the other states it can be 0 or less and the label stays blank.
    const int32_t missing =
        reward->chapterGiftSet1 - BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(reward->levelID);
    prograss->SetText(state == EmAwardState::CAN_NOT_GET ? TextOf("Campaign_StarsMissing", missing) : "");
    getBtn->SetActive(state == EmAwardState::CAN_GET);
    complete->SetActive(state == EmAwardState::ALREADY_GET);
    guide::BindUIObject(*getBtn, GuidePointOf(*reward));
  }

  void OnObtainClick() { WarCGMessage::CG_Get_War_Star_Reward({Data<BattleStarRewardTemplateVO>()->ID}); }

 private:
  // For the campaign's first two rewards.
  static int32_t GuidePointOf(const BattleStarRewardTemplateVO& reward) {
    constexpr int32_t kGuidePoints[] = {10014, 10099};
    // The place is the distance from the start of the table's storage, so the argument must be a
    // row of the table itself and not a copy. The third row has place 2, past the end of the list,
    // and gets 0.
    const auto place = static_cast<size_t>(&reward - BattleStarRewardTemplateVODataCenter::All().data());
    return place < std::size(kGuidePoints) ? kGuidePoints[place] : 0;
  }
  void ShowHighlights(std::span<const int32_t> flags) {
    for (size_t slot = 0; const Ref<AwardCtrl>& cell : awards->listAwardCtrl()) {
      // Cells without a flag are stopped explicitly, as SetInfo may run again on cells whose
      // effect still plays for earlier data. A list of flags shorter than the cells leaves the
      // rest without effect.
      slot < flags.size() && flags[slot] == 1 ? cell->PlayImportantEffect() : cell->ImportantEffect->Stop();
      ++slot;
    }
  }

  Field<UILabel> needed{"needed"};
  Field<AwardGridCtrl> awards{"awards"};
  Field<UILabel> prograss{"prograss"};
  Field<Node> getBtn{"getBtn"};
  Field<Node> complete{"complete"};
};

// The star rewards of the level that the map shows.
class FbAllStarAwardPanel : public PanelOf<panels::FbAllStarAwardPanel> {
 public:
  void OnOpen() override { Watch(EmDataType::BATTLE_FIELD_LEVEL_INFO, &FbAllStarAwardPanel::Refresh); }

  void OnObtainClick() {
    // Worked out anew at the click, so the request carries the rewards that can be claimed now.
    // With none, a toast appears and no request is sent.
    const std::vector<int32_t> ids = Claimable();
    ids.empty() ? Toast("FB_AwardUIpanel_tips") : WarCGMessage::CG_Get_War_Star_Reward(ids);
  }

 private:
  static auto RewardRows() {
    // Follows the map: the level is read on each call, not remembered from opening.
    return AllBy<&BattleStarRewardTemplateVO::levelID>(MapPosition::Current().curLevelID);
  }

  static std::vector<int32_t> Claimable() {
    std::vector<int32_t> ids;
    for (const auto* reward : RewardRows()) {
      if (StateOfReward(*reward) == EmAwardState::CAN_GET) ids.push_back(reward->ID);
    }
    return ids;
  }

  void Refresh() {
    const auto rows = RewardRows();
    part::Write(
        totalStar,
        {BattleFieldDataCenter::GetNormalStarTotalNumberByLevelID(MapPosition::Current().curLevelID)});
    awardList->SetInfoList(std::vector<Ptr<const BattleStarRewardTemplateVO>>(rows.begin(), rows.end()),
                           awardItem);
    // Uses the same list as the click on it, so button and request go by one rule.
    getAllBtn->SetIsEnabled(!Claimable().empty());
  }

  Field<UILabel> totalStar{"totalStar"};
  Field<UISuperGrid> awardList{"awardList"};
  Field<FbAllStarAwardCtrl> awardItem{"awardItem"};
  Field<UIButton3> getAllBtn{"getAllBtn"};
};

// Pages through the unclaimed star rewards of the whole campaign.
class FbStartAwardPanel : public PanelOf<panels::FbStartAwardPanel> {
 public:
  void OnOpen() override {
    // Emptied first, so that opening the panel again does not list rewards twice.
    rewards_.clear();
    for (const BattleStarRewardTemplateVO& row : BattleStarRewardTemplateVODataCenter::All()) {
      if (StateOfReward(row) != EmAwardState::ALREADY_GET) rewards_.push_back(&row);
    }
    TurnTo(0);
  }

  // The page is unsigned, and one before 0 would wrap to a huge number. TurnTo hides this button
  // on page 0 to prevent that.
  void OnPreBtn() { TurnTo(page_ - 1); }
  void OnNextBtn() { TurnTo(page_ + 1); }
  void OnGet() {
    // Relies on TurnTo, which disables the button when the page has no reward.
    WarCGMessage::CG_Get_War_Star_Reward({rewards_.at(page_)->ID});
    ClosePanel();
  }

 private:
  // Also copes with an empty list: page 0 then has no reward, both arrows are hidden, the claim
  // button is disabled and the award grid is empty.
  void TurnTo(size_t page) {
    page_ = page;
    const auto reward = page < rewards_.size() ? rewards_[page] : nullptr;
    const int32_t stars = BattleFieldDataCenter::GetNormalStarTotalNumber();
    preBtn->SetActive(page > 0);
    // Adding to the page instead of subtracting from the size keeps the test right for an empty
    // list, where size - 1 would wrap.
    nextBtn->SetActive(page + 1 < rewards_.size());
    getBtn->SetIsEnabled(reward && stars >= reward->chapterGiftSet1);
    // Without a reward the goal equals the stars, so the count reads as full.
    const int32_t needed = reward ? reward->chapterGiftSet1 : stars;
    // Stars above the goal are cut off: 35 for a goal of 30 show as 30 of 30.
    part::ShowCount(progress, std::min(stars, needed), needed);
    awardGrid->ShowAwards((reward ? Rewards(reward->rewards()) : Rewards()).ToRewardData());
  }

  Field<UILabel> progress{"progress"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<UIButton3> getBtn{"getBtn"};
  Field<Node> preBtn{"preBtn"};
  Field<Node> nextBtn{"nextBtn"};
  std::vector<Ptr<const BattleStarRewardTemplateVO>> rewards_;
  size_t page_ = 0;
};

const PanelClass<FbStartAwardPanel, &FbStartAwardPanel::OnPreBtn, &FbStartAwardPanel::OnNextBtn,
                 &FbStartAwardPanel::OnGet>
    kStarPagerPanel(panels::FbStartAwardPanel);

const ComponentClass<FbAllStarAwardCtrl, &FbAllStarAwardCtrl::OnObtainClick> kStarRewardClass;
const PanelClass<FbAllStarAwardPanel, &FbAllStarAwardPanel::OnObtainClick> kStarRewardPanel(
    panels::FbAllStarAwardPanel);
// The map position is set first, because both the request and the panel take the level from it.
const PanelSample kStarRewardSample(panels::FbAllStarAwardPanel, {.before = [] {
                                      MapPosition::Current().GoToWave(BattleFieldDataCenter::kFirstWave);
                                      WarCGMessage::CG_War_Info(MapPosition::Current().curLevelID);
                                    }});

}  // namespace
}  // namespace game::campaign
