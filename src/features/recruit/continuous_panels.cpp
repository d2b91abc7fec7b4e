/*
 * Draws heroes in several batches of ten, one after another. The first panel lets the player
 * choose a count within what he can pay and passes it on with the kind of payment. In the second,
 * a DrawSequence kept in RecruitDataCenter leads the run: it calls back for each hero to show and
 * at the end of each batch, and the panel answers with ShowHero or NextBatch to move it on. The
 * sequence outlives the panel, so it is cleared both before a run begins and on closing.
 */
#include <optional>

#include "data/heroes/hero_queries.h"
#include "data/items/after_rewards.h"
#include "data/role/role_data_center.h"
#include "data_types/RECRUIT_HERO_TEN.h"
#include "engine/ui/label.h"
#include "engine/ui/scroll_view.h"
#include "enums/items.h"
#include "features/recruit/egg_panels.h"
#include "features/recruit/recruit_rules.h"
#include "features/recruit/result_cards.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/UITenRecruitHeroPanel.h"
#include "panels/UITenRecruitHeroPopPanel.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/rows/recruit.h"
#include "widgets/buttons/button3.h"
#include "widgets/buttons/count_stepper.h"
#include "widgets/grid/super_grid.h"
#include "widgets/heroes/hero_show.h"
#include "widgets/items/price.h"

namespace game::recruit {
namespace {

// Asks how many batches of ten to draw.
class UITenRecruitHeroPopPanel : public PanelOf<panels::UITenRecruitHeroPopPanel> {
 public:
  void OnOpen() override {
    const auto row = PoolRow(IdOf(EmRecruitType::Senior10));
    if (!row) return ClosePanel();
    // The price of a single batch. The upper limit, the cost shown and the choice between diamonds
    // and the other payment all derive from it, so it must be set before the stepper.
    unit_ = PriceOf(*row);
    costIcon->ShowGain(unit_);
    stepper->onChange = {this, &UITenRecruitHeroPopPanel::RefreshUI};
    stepper->onLimit = {this, &UITenRecruitHeroPopPanel::ExplainLimit};
    // Starts at zero with the number of batches the player can pay for as the maximum. The
    // callbacks are set first, so that they are in place for whatever Reset reports.
    stepper->Reset(0, TimesAffordable(unit_.Owned(), unit_.count), 0);
  }
  void OnClickSureBtn() {
    const int64_t batches = stepper->Count();
    if (batches < 1) {
      // With no batch chosen nothing is drawn and the panel stays open. The hint to choose a count
      // appears only if the price of one batch passes its own check.
      if (unit_.Check()) Toast("continuousRecruitment18");
      return;
    }
    // The bag must have room for the whole run in advance. With ten heroes a batch, 2 batches and
    // 95 heroes owned need 115 places: a bag of 115 passes and one of 114 is refused.
    if (RoleDataCenter::GetHeroBagCount() < batches * kHeroesInBatch + HeroQueries::GetHeroDataCount()) {
      return Toast("continuousRecruitment19");
    }
    Open(panels::UITenRecruitHeroPanel, batches, IsUseDiamond());
    ClosePanel();
  }

 private:
  bool IsUseDiamond() const { return unit_.kind == EItemType::Diamond; }
  void RefreshUI() {
    sureBtn->SetIsEnabled(stepper->Count() > 0);
    ownCount->SetText(Join("×", MUtils::FormatNumber(unit_.Times(stepper->Count()).count)));
  }
  void ExplainLimit(CountStepper::Limit limit) {
    const std::string_view lacking = IsUseDiamond() ? "continuousRecruitment17" : "continuousRecruitment16";
    switch (limit) {
      using enum CountStepper::Limit;
      case LessAtMin:
      case MinAtMin: return Toast("continuousRecruitment15");
      case MoreAtMax: return Toast(lacking);
      // A count of 0 at the maximum means the maximum itself is 0, so the player is told what he
      // lacks; above 0 he has simply reached the most he can choose.
      case MaxAtMax: return Toast(stepper->Count() > 0 ? "continuousRecruitment14" : lacking);
      case TypedBelowMin: return Toast("continuousRecruitment18");
      case TypedAboveMax: return;
    }
  }

  Field<CountStepper> stepper{"stepper"};
  Field<PriceCtrl> costIcon{"costIcon"};
  Field<UILabel> ownCount{"ownCount"};
  Field<UIButton3> sureBtn{"sureBtn"};
  Cost unit_;
};

// The ten heroes of one batch, in a row.
class UITenRecruitHeroItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto& batch = Data<AllRecruitHeroData>()->recruitHeroData;
    times->SetText(std::to_string(info->mDataIndex + 1));
    size_t index = 0;
    // Inactive cards are searched too, because a row used before for a shorter batch may have
    // hidden some that are needed now.
    for (auto* card : node().GetComponentsInChildren<UIRecruitPreviewItem>(Inactive::Include)) {
      card->SetShown(index < batch.size());
      // Index stops at the batch's size while the loop goes on hiding: with 7 heroes and 10 cards,
      // the first 7 are filled and the last 3 are hidden and skipped.
      if (index == batch.size()) continue;
      card->SetData(batch[index++]);
      card->PlayBackEffect();
    }
  }

 private:
  Field<UILabel> times{"times"};
};

// Draws one batch after another, until all are done, one fails or the player pauses.
class UITenRecruitHeroPanel : public PanelOf<panels::UITenRecruitHeroPanel> {
 public:
  void OnOpen(int64_t times, bool withGems) override {
    // Must come before Begin, as it clears the sequence that Begin sets up.
    ClearData();
    Run().Begin(times, withGems,
                {.show = {this, &UITenRecruitHeroPanel::ShowOneRecruitHero},
                 .finish_batch = {this, &UITenRecruitHeroPanel::ShowHeroFinish}});
    follows_newest_ = true;
    // The hold is taken at the start for the first batch; later batches take theirs in
    // HoldRewards.
    held_.emplace();
    uiContainer->SetActive(true);
    recruitGrid->SetInfoList(Run().Drawn(), recruitItem, {.bResetPos = true});
    recruitGrid->scrollview()->onDragStarted.AddOnce(this, &UITenRecruitHeroPanel::OnDragStart);
    recruitGrid->scrollview()->onDragMovingToTheEnd.AddOnce(
        this, &UITenRecruitHeroPanel::OnListMoveToEndNotification);
    Listen(EmDataType::RECRUIT_HERO_TEN, &UITenRecruitHeroPanel::RecruitHeroTen);
    ShowProgress();
  }
  void OnClose() override {
    ClearData();
    held_.reset();
  }
  // A hero who is being shown is skipped first.
  void CloseClick() override {
    // The container is inactive exactly while ShowOneRecruitHero has a hero on display, so its
    // state tells whether a click closes the panel or ends that display.
    uiContainer->IsActive() ? UIPanelCtrlBase::CloseClick() : OnAHeroShowFinished();
  }
  void OnUpdate() override {
    RecruitDataCenter::UpdataRecruitHeroStatus();
    RecruitDataCenter::UpdateShowRecruitResultStatus();
  }

  void OnClickPause() {
    // One button serves the whole run: it pauses during WAIT, resumes from PAUSE and closes at
    // END. During START a click changes nothing.
    switch (Run().Status()) {
      using enum TenRecruitStatus;
      case END: return ClosePanel();
      case WAIT: Run().Pause(); break;
      case PAUSE: HoldRewards(Run().GoOn()); break;
      case START: break;
    }
    ShowProgress();
  }
  void ShowNextEntry() { Run().ShowHero(); }

 private:
  static constexpr size_t kRowsInSight = 3;
  static DrawSequence& Run() { return RecruitDataCenter::State().sequence; }

  void ClearData() {
    StopRoutines();
    showHeroCtrl->Hide();
    RecruitDataCenter::ClearTenRecruitData();
  }

  void ShowProgress() {
    const auto row = PoolRow(IdOf(EmRecruitType::Senior10));
    if (!row) return;
    // A cost of zero merely carries the kind of payment; the next line puts the amount owned into
    // it, so that the price control can show it.
    Cost owned = Run().WithGems() ? Cost(EItemType::Diamond, 0, 0) : Cost(row->itmeType, row->itmeID, 0);
    owned.count = owned.Owned();
    ownCount->ShowGain(owned);
    // Counts the batches drawn against those asked for, such as 2/5 after the second of five.
    recruitTimes->SetText(
        TextOf("continuousRecruitment12", Join(Run().Drawn().size(), "/", Run().Batches())));
    const TenRecruitStatus status = Run().Status();
    pauseBtn->SetActive(status == TenRecruitStatus::PAUSE);
    finishBtn->SetActive(status == TenRecruitStatus::END);
    // START and WAIT share this button, so exactly one of the three is active in any status.
    startBtn->SetActive(status != TenRecruitStatus::PAUSE && status != TenRecruitStatus::END);
  }

  // The first answer begins to be shown at once; the others follow each other.
  void RecruitHeroTen() {
    // An answer that comes while a hero is being shown must not start a second chain; the running
    // one reaches the new entries by itself.
    if (!Run().IsShowing() && !Run().Drawn().empty()) ShowNextEntry();
  }

  // Each of the three ways must end in ShowNextEntry, or the run would stand still: an egg calls
  // it when its panel is done, an entry not worth showing at once, and a displayed hero through
  // OnAHeroShowFinished.
  void ShowOneRecruitHero(const Shared<RecruitHeroInfo>& info) {
    if (EmRecruitItem{info->isFragment} == EmRecruitItem::Egg)
      return OpenEgg(info, node(), {&Scope(), [this] { ShowNextEntry(); }});
    if (!UIRecruitResultShowHeroCtrl::IsWorthShowing(*info)) return ShowNextEntry();
    uiContainer->SetActive(false);
    showHeroCtrl->Show(info, {this, &UITenRecruitHeroPanel::OnAHeroShowFinished});
  }
  void OnAHeroShowFinished() {
    uiContainer->SetActive(true);
    showHeroCtrl->Hide();
    ShowNextEntry();
  }

  void ShowHeroFinish(bool isContinue) {
    // The hold is let go before the rest between batches, which waits until the rewards have been
    // seen. Only then is the next batch asked for and a new hold taken.
    held_.reset();
    ShowProgress();
    const auto& batches = Run().Drawn();
    recruitGrid->SetInfoList(batches, recruitItem);
    // With up to three batches everything is in sight, so dragging is enabled from the fourth on.
    recruitGrid->scrollview()->disableDrag = batches.size() <= kRowsInSight;
    // Rows count from 0, so the fourth batch is row 3. A player who has dragged the list away is
    // not pulled back.
    if (follows_newest_ && !batches.empty()) recruitGrid->SelectItem(static_cast<int>(batches.size()) - 1);
    if (isContinue) StartRoutine(RestBetweenBatches());
  }
  Routine RestBetweenBatches() {
    Routine seen = RewardsSeen();
    co_await std::move(seen);
    HoldRewards(Run().NextBatch());
  }
  void HoldRewards(bool batch_comes) {
    // No hold is taken when no batch comes, because it would last until the panel closes: the end
    // of a batch is what normally releases it.
    if (batch_comes) held_.emplace();
  }

  void OnDragStart() { follows_newest_ = false; }
  // Reaching the lower end turns following on again after a drag; reaching the upper end leaves it
  // off.
  void OnListMoveToEndNotification(bool isDown) { follows_newest_ = isDown; }

  Field<PriceCtrl> ownCount{"ownCount"};
  Field<UILabel> recruitTimes{"recruitTimes"};
  Field<Node> startBtn{"startBtn"};
  Field<Node> pauseBtn{"pauseBtn"};
  Field<Node> finishBtn{"finishBtn"};
  Field<UISuperGrid> recruitGrid{"recruitGrid"};
  Field<UITenRecruitHeroItem> recruitItem{"recruitItem"};
  Field<Node> uiContainer{"safeArea"};
  Field<UIRecruitResultShowHeroCtrl> showHeroCtrl{"showHeroCtrl"};
  bool follows_newest_ = true;
  std::optional<RewardsHeld> held_;  // what a batch brings besides its heroes, until it stands in the list
};

const PanelClass<UITenRecruitHeroPopPanel, &UITenRecruitHeroPopPanel::OnClickSureBtn> kCountPanel(
    panels::UITenRecruitHeroPopPanel);
const PanelSample kCountSample(panels::UITenRecruitHeroPopPanel, {.player = "veteran"});
const ComponentClass<UITenRecruitHeroItem> kBatchRowClass;
const PanelClass<UITenRecruitHeroPanel, &UITenRecruitHeroPanel::OnClickPause> kRunPanel(
    panels::UITenRecruitHeroPanel);
// Two batches, not paid with gems.
const PanelSample kRunSample(panels::UITenRecruitHeroPanel, {.player = "veteran", .args = [] {
                                                               return Args{int64_t{2}, false};
                                                             }});

}  // namespace
}  // namespace game::recruit
