/*
 * Lets the player pick what to hand in for one cost, on a working copy that replaces the stored
 * choice only on submit. Opening copies the stored list, and a change of the hero list rebuilds
 * the candidates and drops picks that are no longer among them. A tap adds or removes a pick, with
 * WhyNot deciding on additions, and then redraws the marks. Submitting stores the list and
 * publishes the change, which the panel with the costs listens for.
 */
#include "data/activities/activitydata_center.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data/resonance/artifact_crystal.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HeroGatheringRewardUpdate.h"
#include "enums/items.h"
#include "features/hero_events/gathering.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroGetheringAwardChoosePanel.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rules/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/choose_hero_item.h"
#include "widgets/items/icon_ctrl.h"

namespace game::hero_events {
namespace {

// An artifact or costume that may be handed in.
class UIHeroGatheringAwardChooseItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto entry = Data<ItemInfo>();
    iconCtrl->SetInfo(entry->itemId, entry->itemType, 0, true, entry->grade);
    // A level of 0 or less leaves the label empty.
    artifactLabel->SetText(entry->itemLv > 0 ? ArtifactResonanceCrystalDataCenter::LevelTextChangeColor(
                                                   TextOf("Level_Short", entry->itemLv), entry->key)
                                             : "");
    selectBox->SetSprite(entry->isCheck ? "ui/box_on" : "ui/box_off");
  }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> artifactLabel{"artifactLabel"};
  Field<UISprite> selectBox{"selectBox"};
};
const ComponentClass<UIHeroGatheringAwardChooseItem> kThingClass;

// What the player hands in for one cost.
class UIHeroGatheringAwardChoosePanel : public PanelOf<panels::HeroGetheringAwardChoosePanel> {
 public:
  void OnOpen(Shared<RewardData> cost, int32_t place) override {
    cost_ = std::move(cost);
    place_ = static_cast<size_t>(place);
    // InitData uses cost_ without a check, so it must not be watched when there is none. A
    // negative place has become a huge size_t by now and fails the same test as one past the last
    // list.
    if (!cost_ || place_ >= Chosen().size()) return;
    // Starts from what was submitted before, so reopening the panel continues that choice.
    working_ = Chosen()[place_];
    grid->SetItemCallbackAction({this, &UIHeroGatheringAwardChoosePanel::OnItemCheckClick});
    skingrid->SetItemCallbackAction({this, &UIHeroGatheringAwardChoosePanel::OnItemCheckClick});
    Watch(EmDataType::HERO_DATA_LIST, &UIHeroGatheringAwardChoosePanel::InitData);
  }
  void OnClose() override { working_.clear(); }

  void OnClickSubmitBtn() {
    if (!cost_ || place_ >= Chosen().size()) return;
    // Stored before publishing, because the listener counts from the stored lists. An empty list
    // is stored too: that is how a choice is taken back, though the panel then stays open with a
    // toast.
    ActivitydataCenter::SetGatheringChoice(place_, working_);
    Publish(EmDataType::HeroGatheringRewardUpdate, {static_cast<int32_t>(place_)});
    if (working_.empty()) return Toast("heroGethering15");
    ClosePanel();
  }

 private:
  void InitData() {
    candidates_ = CandidatesFor(*cost_);
    // The candidates are new objects, so the picks are looked up by key and kind.
    std::erase_if(working_, [this](const auto& entry) { return !Holds(candidates_, *entry); });
    ShowMarks();
  }
  void ShowMarks() {
    // The mark sits on the candidate, which the cells read, and has to be set anew whenever either
    // list changes.
    for (const auto& candidate : candidates_) candidate->isCheck = Holds(working_, *candidate);
    const EItemType kind{cost_->rewardKind};
    const bool heroes = kind == kAnyHero || kind == EItemType::Hero;
    heroPage->SetActive(heroes);
    thingPage->SetActive(!heroes);
    if (heroes) {
      grid->SetInfoList(candidates_, chooseObject);
    } else {
      skingrid->SetInfoList(candidates_, thingObject);
    }
    chosenCount->SetText(TextOf("Heroes_Chosen", working_.size(), cost_->rewardCount));
  }
  void OnItemCheckClick(UISuperGridItemCtrl& cell) {
    const auto candidate = cell.Data<ItemInfo>();
    // Removal comes before WhyNot, so a full choice can still be reduced: with 2 of 2 picked, a
    // tap on a picked one leaves 1.
    if (Holds(working_, *candidate)) {
      std::erase_if(working_, [&](const auto& entry) { return entry->key == candidate->key; });
    } else if (const Refusal why = WhyNot(*candidate, working_, place_, *cost_); !why.key.empty()) {
      // Only a refusal because of a line-up may bring a second text, the name to fill in.
      return why.function.empty() ? Toast(why.key) : Toast(why.key, TextOf(why.function));
    } else {
      working_.push_back(candidate);
    }
    ShowMarks();
  }

  Field<Node> heroPage{"heroPage"};
  Field<Node> thingPage{"thingPage"};
  Field<UISuperGrid> grid{"heroList"};
  Field<UISuperGrid> skingrid{"thingList"};
  Field<UIChooseHeroItem> chooseObject{"chooseObject"};
  Field<UIHeroGatheringAwardChooseItem> thingObject{"thingObject"};
  Field<UILabel> chosenCount{"chosenCount"};
  Shared<RewardData> cost_;
  size_t place_ = 0;
  std::vector<Shared<ItemInfo>> candidates_;
  std::vector<Shared<ItemInfo>> working_;  // the choice so far, which counts once it is submitted
};
const PanelClass<UIHeroGatheringAwardChoosePanel, &UIHeroGatheringAwardChoosePanel::OnClickSubmitBtn>
    kChoicePanel(panels::HeroGetheringAwardChoosePanel);
// Shows the hero page: two heroes of three stars, for the first cost.
const PanelSample kChoiceSample(panels::HeroGetheringAwardChoosePanel,
                                {.player = "host", .args = [] {
                                   const auto cost = MakeShared<RewardData>();
                                   cost->rewardKind = static_cast<int32_t>(kAnyHero);
                                   cost->quality = 3 * kStar;
                                   cost->rewardCount = 2;
                                   return Args{cost, 0};
                                 }});

}  // namespace
}  // namespace game::hero_events
