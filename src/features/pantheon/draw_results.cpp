/*
 * Shows the results of a draw of statue parts, and introduces in a panel of its own each thing
 * marked as a first. The result panel deals the draws out to shuffled slots, all shrunk to
 * nothing, and a routine then reveals them in the order of the draws, waiting for each
 * introduction to close. The end state, with all slots at full size and the buttons on, is reached
 * when the routine finishes or is cut short. Asking for ten more closes the panel; the answer
 * opens it again from the page that listens for results.
 */
#include <numeric>

#include "core/numbers.h"
#include "engine/scene/world.h"
#include "enums/items.h"
#include "features/pantheon/rules.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/open_in.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/UIStatueRecruitNewPartsPanel.h"
#include "panels/UIStatueRecruitResultPanel.h"
#include "protocol/pantheon.h"
#include "shell/texts.h"
#include "widgets/effects/named_effect.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/items/price.h"

namespace game::pantheon {
namespace {

// One thing that was drawn.
class UIStatueRecruitResultItem : public Component {
 public:
  void SetInfo(const Shared<DrawCardResultData>& draw) {
    const RewardData& reward = *draw->reward;
    itemIcon->SetInfo(reward.rewardId, reward.rewardKind, reward.rewardCount);
    // A pair of effect names for one grade: the first plays behind the icon, the second in front
    // of it.
    const auto glow = PantheonDataCenter::GetDoubleQualityEffectName(
        GlowOf(AppearanceOf(reward.rewardKind, reward.rewardId).grade));
    PlayNamed(*back, glow[0]);
    PlayNamed(*front, glow[1]);
  }

 private:
  Field<UIIconCtrl> itemIcon{"itemIcon"};
  Field<UIParticleEffect> back{"back"};
  Field<UIParticleEffect> front{"front"};
};

// Shows what was drawn, one thing after the other if the player wants to see it so, and offers ten more.
class UIStatueRecruitResultPanel : public PanelOf<panels::UIStatueRecruitResultPanel> {
 public:
  UIStatueRecruitResultPanel() { isFullscreen = true; }

  void OnOpen(Shared<Draws> draws, int32_t count, bool oneByOne) override {
    // Must be set before FillSlots and Reveal, which both read the draws from here.
    results_ = draws;
    const bool single = count == 1;
    endButtons->SetActive(false);
    moreOffer->SetActive(!single);
    tenCost->Show(DrawCost(10));
    // A single draw is enlarged to 1.6 times, as it has the screen to itself; the offer of ten
    // more is hidden for it.
    slots->SetScale(single ? kSingleScale : 1);
    FillSlots();
    // Ends what an earlier opening may still be running, so that two reveals do not work on the
    // same slots.
    StopRoutines();
    reveal_ = StartRoutine(Reveal(oneByOne));
  }
  // A full screen that covered the reveal has ended it.
  void OnResume() override {
    // A reveal that is still running is left alone, since it reaches ShowEnd by itself.
    if (reveal_ && reveal_->Done()) ShowEnd();
  }
  // Nobody leaves before seeing all that was drawn.
  void CloseClick() override {
    // The buttons double as the mark that the reveal is over. Before that, a first close only
    // jumps to the end state, and the next one closes. The routine is stopped first, or it would
    // go on to open introductions over the finished result.
    if (endButtons->IsActive()) return UIPanelCtrlBase::CloseClick();
    if (reveal_) reveal_->Stop();
    ShowEnd();
  }

  void OnClickTenBtn() {
    // If the price cannot be met, the panel stays open with its results.
    if (!DrawCost(10).Check()) return;
    PantheonCGMessage::CG_Draw_Part(10, true);
    ClosePanel();
  }

 private:
  static constexpr float kSingleScale = 1.6f;

  // Each draw gets a slot by chance. What has no slot is not shown, and a slot without a draw neither.
  void FillSlots() {
    const auto all = slots->GetComponentsInChildren<UIStatueRecruitResultItem>(Inactive::Include);
    filled_.clear();
    for (size_t i = 0; i < all.size(); ++i) {
      all[i]->SetShown(i < results_->size());
      // Slots start at size 0, and only Reveal or ShowEnd makes them visible. A new way out of the
      // reveal must therefore lead to ShowEnd.
      all[i]->node().SetScale(0);
      if (i < results_->size()) filled_.push_back(all[i]);
    }
    const auto count = static_cast<int32_t>(filled_.size());
    // Swaps the slots, not the draws: draw i still goes to filled_[i], so the reveal keeps the
    // order of the draws while the places on the screen are mixed. With ten slots the partner must
    // lie in 0 to 9, so the code counts on GetRandomInt leaving out its upper bound. Only slots
    // that get a draw take part; a single draw stays in the first one.
    for (auto& slot : filled_) std::swap(slot, filled_[static_cast<size_t>(MUtils::GetRandomInt(0, count))]);
    for (size_t i = 0; i < filled_.size(); ++i) filled_[i]->SetInfo((*results_)[i]);
  }

  // Without one_by_one no slot grows by itself: the introductions still come in turn, and then
  // ShowEnd brings out all slots at once.
  Routine Reveal(bool one_by_one) {
    for (size_t i = 0; i < filled_.size(); ++i) {
      if (one_by_one) {
        // The index is captured by value, so the growth keeps working on its own slot.
        Routine growing = Over(dailyShowTime, [=, this](float done) { filled_[i]->node().SetScale(done); });
        co_await std::move(growing);
      }
      if (!(*results_)[i]->isFirst) continue;
      const auto opening = OpenIn(uimgr(), panels::UIStatueRecruitNewPartsPanel, (*results_)[i]);
      // The loop below holds the reveal back until the introduction is no longer active, so two of
      // them do not overlap. If no panel came of the opening, the empty reference ends the wait at
      // once.
      const Ref<UIPanelCtrlBase> introduction = co_await opening;
      while (introduction && introduction->isUIActive()) co_await NextFrame();
    }
    ShowEnd();
  }
  // Can be called at any point of the reveal and more than once: it sets final values and does not
  // build on what was reached.
  void ShowEnd() {
    for (const auto& slot : filled_) slot->node().SetScale(1);
    endButtons->SetActive(true);
  }

  Field<float> dailyShowTime{"dailyShowTime", 0.15f};  // seconds in which a slot grows
  Field<Node> slots{"slots"};
  Field<Node> endButtons{"endButtons"};
  Field<Node> moreOffer{"moreOffer"};
  Field<PriceCtrl> tenCost{"tenCost"};
  Shared<Draws> results_;
  std::vector<Ref<UIStatueRecruitResultItem>> filled_;  // in the order of the draws
  Shared<RoutineRun> reveal_;
};

// A part in the list of its statue's.
class UIStatueRecruitPartItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto part = Data<PartShowData>();
    icon->SetInfo(part->partId, EItemType::StatuePart);
    // A part that is not held is grey and gives no tip when tapped.
    icon->SetGray(!part->IsHave());
    icon->showTipsOnClick = part->IsHave();
  }

 private:
  Field<UIIconCtrl> icon{"icon"};
};

// Introduces a part that the player has never had.
class UIStatueRecruitNewPartsPanel : public PanelOf<panels::UIStatueRecruitNewPartsPanel> {
 public:
  void OnOpen(Shared<DrawCardResultData> draw) override {
    const auto part = statuePartsTemplateVODataCenter::GetTemplateVO(draw->reward->rewardId, false);
    // An unknown part leaves the panel unfilled. An unknown statue, further down, still leaves the
    // name, icon and glow of the part, without the row of its siblings.
    if (!part) return;
    partName->SetText(TextOf(part->nameKey));
    icon->SetInfo(part->id, draw->reward->rewardKind, 0);
    PlayNamed(*effect, PantheonDataCenter::GetQualityEffectName(GlowOf(part->quality)));
    const auto statue = statueTemplateVODataCenter::GetTemplateVO(part->statueId, false);
    if (!statue) return;
    tip->SetText(TextOf("statueTips42", TextOf(statue->nameKey)));
    std::vector<PartShowData> parts;
    for (const int32_t id : statue->statuePartsId) {
      // Whether a part is held is taken from the list that came with the draw, not from the
      // player's current parts.
      const bool held = std::ranges::count(draw->partList, id) > 0;
      parts.push_back(
          {.partId = id, .state = held ? StatuePartSlotStatus::SPSS_Has : StatuePartSlotStatus::SPSS_None});
    }
    grid->SetInfoList(parts, item);
    constexpr float kPlace = 124;  // a part with the gap beside it
    constexpr float kGap = 12;
    // The last part has no gap after it, so one gap is taken off: five parts give 124 * 5 - 12 =
    // 608.
    partRow->SetWidth(kPlace * static_cast<float>(parts.size()) - kGap);
  }

 private:
  Field<UILabel> partName{"partName"};
  Field<UILabel> tip{"tip"};
  Field<UIIconCtrl> icon{"newIcon"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIWidget> partRow{"partRow"};
  Field<UIStatueRecruitPartItem> item{"item"};
  Field<UIParticleEffect> effect{"glow"};
};

void DrawTen() { PantheonCGMessage::CG_Draw_Part(10, true); }
Args SampleResults() {
  const auto draws = LastDraws();
  // Without first-time marks no introduction opens over the sample, and with one-by-one off as
  // well the reveal goes straight to its end state.
  for (const auto& draw : *draws) draw->isFirst = false;
  return {draws, 10, false};
}

const ComponentClass<UIStatueRecruitResultItem> kResultItemClass;
const ComponentClass<UIStatueRecruitPartItem> kDrawnPartClass;
const PanelClass<UIStatueRecruitResultPanel, &UIStatueRecruitResultPanel::OnClickTenBtn> kResultPanel(
    panels::UIStatueRecruitResultPanel);
const PanelClass<UIStatueRecruitNewPartsPanel> kNewPartsPanel(panels::UIStatueRecruitNewPartsPanel);
const PanelSample kResultSample(panels::UIStatueRecruitResultPanel,
                                {.player = "veteran", .before = DrawTen, .args = SampleResults});
const PanelSample kNewPartsSample(panels::UIStatueRecruitNewPartsPanel,
                                  {.player = "veteran", .before = DrawTen, .args = [] {
                                     // Takes the first thing of the ten that DrawTen has asked
                                     // for, so the sample depends on that step having brought
                                     // results.
                                     return Args{LastDraws()->At(0)};
                                   }});

}  // namespace
}  // namespace game::pantheon
