/*
 * Shows the beginners' event in place of another object: the heroes of the chosen group, the draws
 * that remain, the time left and a title for the draws made. OnOpen subscribes to NewbieUpInit,
 * and HandleNewbieUp redraws the view from NewbieUpControl. Its helpers treat two special cases
 * apart, the endless pool and no group chosen yet. Taps on the heroes, the empty picture or the
 * change button lead to the panel for choosing.
 */
#include "features/recruit/newbie_up_view.h"

#include "data/recruit/newbie_up.h"
#include "data_types/NewbieUpInit.h"
#include "engine/ui/label.h"
#include "features/recruit/recruit_rules.h"
#include "panels/NBOnTrackPanel.h"
#include "shell/texts.h"
#include "tables/rows/recruit.h"
#include "widgets/grid/super_grid.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

// What a beginner sees of the heroes that he has chosen to be favoured.
namespace game::recruit {

static const ComponentClass<UINewbieUpView, &UINewbieUpView::OnClickChangeHero, &UINewbieUpView::OnClickEmpty,
                            &UINewbieUpView::OnClickHelp>
    kNewbieUpViewClass;

void UINewbieUpView::OnOpen(const Ref<Node>& closeObj) {
  // Must be set before HandleNewbieUp runs, which uses it without a test.
  closeObj_ = closeObj;
  subscriptions_.Watch(EmDataType::NewbieUpInit, {this, &UINewbieUpView::HandleNewbieUp});
}

void UINewbieUpView::HandleNewbieUp() {
  const bool open = NewbieUpControl::CheckNewbieUpIsOpen();
  parentGo->SetActive(open);
  // One of the two objects is active at a time, and the other comes back when the event ends.
  closeObj_->SetActive(!open);
  if (!open) return;
  remainSummonLabel->SetText(NewbieUpControl::IsInfinityPool()
                                 ? TextOf("nbOnTrack_26")
                                 : TextOf("nbOnTrack_20", NewbieUpControl::GetRemainCount()));
  changeBtn->SetText(TextOf(NewbieUpControl::HasChosenNoGroup() ? "Newbie_Choose" : "Recruit_Change"));
  // If the chosen group can't be found, the countdown and the title keep what they showed before.
  if (!ShowGroup()) return;
  StartCountdown();
  ShowTitle();
}

bool UINewbieUpView::ShowGroup() {
  const bool endless = NewbieUpControl::IsInfinityPool();
  // The endless pool has no list of heroes either, so it shares the empty layout but with its own
  // picture.
  const bool empty = endless || NewbieUpControl::HasChosenNoGroup();
  emptyGo->SetActive(empty);
  scrollView->SetActive(!empty);
  if (empty) {
    const auto row = NewbieUpControl::GetConTemplate();
    if (row) iconCtrl->SetImage(endless ? row->randomHeroIconID : row->emptyHeroIconID);
    // Counts as success even without a row for the picture, so that countdown and title still
    // follow.
    return true;
  }
  superGrid->ClearObjList(/*isDestroy=*/false);
  const auto group = NewbieUpControl::GetCurrentSelectHero();
  if (!group) return false;
  superGrid->SetInfoList(group->GetItemInfoList(), gridItem);
  // A tap on a hero works like the change button.
  superGrid->SetItemCallbackAction({this, [this](UISuperGridItemCtrl&) { OnClickChangeHero(); }});
  return true;
}

void UINewbieUpView::StartCountdown() {
  // Without a choice a text stands where the time would be. Counting is stopped first, or a
  // running countdown could write over it.
  if (!NewbieUpControl::IsInfinityPool() && NewbieUpControl::HasChosenNoGroup()) {
    countdown->SetCounting(false);
    return countdown->SetText(TextOf("nbOnTrack_99"));
  }
  countdown->ShowAs("nbOnTrack_16");
  // Restarted from the remaining time at each redraw. At the end it shows zeros; the view itself
  // stays until HandleNewbieUp runs again.
  countdown->StartCountDown(Deadline::In(NewbieUpControl::GetCountdown()),
                            {this, [this] { countdown->SetText("00:00:00"); }});
}

void UINewbieUpView::ShowTitle() {
  const int32_t recruits = NewbieUpControl::GetRecruitCount();
  // The number of draws picks the tier, and the tier decides background, title, colours and the
  // goal shown beside the number.
  const NewbieTier tier = NewbieTierOf(recruits);
  titlebg_Gold->SetActive(tier.gold);
  titlebg_Purple->SetActive(!tier.gold);
  title_front->SetText(TextOf(tier.title));
  title_front->SetGradient(true, Color::Hex(tier.gold ? 0xFFD236 : 0xF36CF1), Color::Hex(0xFEFEFE));
  title_TotalCount->SetText(TextOf(tier.total, recruits, tier.goal));
  // The unlimited pool counts nothing, and neither is anything counted before a group is chosen.
  title_TotalCount->SetShown(recruits >= 0 && !NewbieUpControl::HasChosenNoGroup());
}

void UINewbieUpView::OnClickChangeHero() {
  // The event may have ended since the last redraw, so it is checked again at the tap.
  if (!NewbieUpControl::CheckNewbieUpIsOpen()) return Toast("airShip62");  // it is over
  Open(panels::NBOnTrackPanel);
}

void UINewbieUpView::OnClickHelp() { ShowHelp("nbOnTrack_15"); }

}  // namespace game::recruit
