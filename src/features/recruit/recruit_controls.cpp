/*
 * Runs a draw from the press of a button to the open result. A press decides on the payment,
 * passes the checks for debt, room and price and, where a question is due, waits for a yes; then
 * Draw starts RunDraw, which asks the server, plays the celebration and opens the result. The
 * routine's handle lies in the RecruitHost above the controls, so that under one host a single
 * draw runs at a time. The callbacks for a repeated draw lead into the same checks.
 */
#include "features/recruit/public/recruit_controls.h"

#include "data/items/after_rewards.h"
#include "data/items/item_info.h"
#include "data/open_panels.h"
#include "data/recruit/recruit_data_center.h"
#include "data/role/hero_room.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/public/recruit_movie.h"
#include "features/recruit/recruit_rules.h"
#include "framework/dots/dot_widgets.h"
#include "framework/panels/open_in.h"
#include "framework/ui_context.h"
#include "panels/RecruitPanel.h"
#include "panels/RecruitResultPanel.h"
#include "platform/analytics.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/recruit.h"
#include "widgets/items/price.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/texts/count_down_timer.h"

// The controls that sell a draw of heroes, or ten.
namespace game::recruit {
namespace {

constexpr int32_t kFirstTenImage = 9090224;
constexpr double kItemCtrlShowSeconds = 2.8;

// Decided at the press: a cool-down may have ended since the prices were drawn.
int32_t PaysWithDiamonds(EmRecruitType type) {
  // The number is what the MakeSure methods take: 1 for diamonds, 0 for the pool's item. A free
  // draw gives 0 even where the pool's price is in diamonds, and so does a missing row.
  const auto row = PoolRow(IdOf(type));
  return row && !IsFreeNow(*row) && PriceOf(*row).kind == EItemType::Diamond;
}

void ReportPaidDraw(EmRecruitType type) {
  if (type == EmRecruitType::Senior) Analytics::Get().SendAnalyticsEvt(PublisherEvent::RecruitedOnce);
  if (type == EmRecruitType::Senior10) Analytics::Get().SendAnalyticsEvt(PublisherEvent::RecruitedTen);
}

}  // namespace

// True from Draw until RunDraw has finished, so also while the movie plays and the result opens.
// Before the first draw there is no handle, which counts as idle.
bool UIRecruitBaseCtrl::Waiting() { return Drawing() && !Drawing()->Done(); }

void UIRecruitBaseCtrl::Draw(int32_t recruitId, bool free, bool with_diamonds) {
  if (!Waiting()) Drawing() = StartRoutine(RunDraw(recruitId, free, with_diamonds));
}

Routine UIRecruitBaseCtrl::RunDraw(int32_t recruitId, bool free, bool with_diamonds) {
  const auto row = PoolRow(recruitId);
  if (!row) co_return;
  CloseLocalPanel(panels::RecruitResultPanel);
  if (!free) ReportPaidDraw(EmRecruitType{recruitId});
  Routine prelude = Prelude();
  co_await std::move(prelude);

  const RewardsHeld held;  // that the draw brings besides its heroes, until its result holds them
  const auto asking = Send<GC_Hero_Recruit_Msg>(RecruitCGMessage::CG_Hero_Recruit, row->ID, row->systemType,
                                                int32_t{free}, int32_t{with_diamonds}, 0);
  const auto drawn = co_await asking;
  // Without an answer no movie starts and no result opens; leaving the routine also ends the hold
  // on the rewards.
  if (!drawn) co_return;
  Routine celebration = Celebrate(drawn.answer);
  co_await std::move(celebration);
  const auto opening = OpenIn(UIPanelManagerLocal::Instance(), panels::RecruitResultPanel, drawn.answer);
  co_await opening;
  // Only now, since the movie's last picture covers the page until the result is open.
  // UIRecruitItemCtrl can work without a host, hence the check.
  if (const auto host = node().GetComponentInParent<RecruitHost>()) host->HideMovie();
}

Routine UIRecruitBaseCtrl::Celebrate(Shared<GC_Hero_Recruit_Msg> answer) {
  RecruitDataCenter::ShowType(recruit_type_);
  return node().GetComponentInParent<RecruitHost>()->ShowRecruitMovie(std::move(answer));
}

Shared<RoutineRun>& UIRecruitBaseCtrl::Drawing() {
  return node().GetComponentInParent<RecruitHost>()->drawing;
}

void OnceAndTenCtrl::SetData() {
  const auto once = PoolRow(IdOf(recruitOnceID)), ten = PoolRow(IdOf(recruitTenTimesID));
  if (!once || !ten) return;
  Cost owned(once->itmeType, once->itmeID, 0);
  owned.count = owned.Owned();
  consumeItem->ShowGain(owned);
  const auto info = RecruitDataCenter::GetRecruitInfo(once->ID);
  if (!info) return;
  onceConsumeItem->Show(PriceOf(*once));
  tenTimesConsumeItem->Show(PriceOf(*ten));
  onceConsumeItem->SetShown(!IsFreeNow(*once));
  onceConsumeFree->SetActive(IsFreeNow(*once));
  ShowFreeCountdown(once->freeCD > 0 ? info->freeCdTime : Deadline());
}

void OnceAndTenCtrl::OnPlayOnceBtnClicked() {
  if (Waiting()) return;
  MakeSureRecruitOne(PaysWithDiamonds(recruitOnceID));
  if (const auto dot = node().GetComponent<UIRedPointServerDetail>()) dot->Show(false);
}

void OnceAndTenCtrl::OnPlayTenTimesBtnClicked() {
  if (Waiting()) return;
  MakeSureRecruitTen(PaysWithDiamonds(recruitTenTimesID));
}

// Serves the button and, as a callback, a repeat from the result; so debt, room and price are
// checked here and not in the button's handler. Items and free draws go straight to Draw, and only
// a draw for diamonds asks first.
void OnceAndTenCtrl::MakeSureRecruitOne(int32_t useItemOrDiamond) {
  if (!CheckNoDebt(kRecruitFunction) || !CheckHeroRoom(1)) return;
  const int32_t once = IdOf(recruitOnceID);
  const DrawPrice price = CheckPrice(once, useItemOrDiamond, {this, &OnceAndTenCtrl::MakeSureRecruitOne},
                                     {this, &OnceAndTenCtrl::MakeSureRecruitTen});
  if (price == DrawPrice::CannotPay) return;
  const bool free = price == DrawPrice::Free;
  if (free || useItemOrDiamond != 1) return Draw(once, free, false);
  StartRoutine(AskAndDraw(recruitOnceID, free, true));
}

void OnceAndTenCtrl::MakeSureRecruitTen(int32_t useItemOrDiamond) {
  if (!CheckNoDebt(kRecruitFunction) || !CheckHeroRoom(kHeroesInBatch)) return;
  const Callback<int32_t> once{this, &OnceAndTenCtrl::MakeSureRecruitOne},
      ten{this, &OnceAndTenCtrl::MakeSureRecruitTen};
  // After ten heroes of a cheap pool, the result's first button draws a single one.
  const bool repeats_once =
      recruitTenTimesID == EmRecruitType::Junior10 || recruitTenTimesID == EmRecruitType::Friendship10;
  const DrawPrice price = CheckPrice(IdOf(recruitTenTimesID), useItemOrDiamond, repeats_once ? once : ten,
                                     repeats_once ? ten : Callback<int32_t>());
  if (price == DrawPrice::CannotPay) return;
  StartRoutine(AskAndDraw(recruitTenTimesID, price == DrawPrice::Free, useItemOrDiamond == 1));
}

// With repeats_by_button_ both callbacks become AgainRecruitHero, whose number names a button, 0
// for one hero and any other for ten, and the handler then decides on the payment anew. The
// MakeSure callbacks read their number as the payment instead.
OnceAndTenCtrl::DrawPrice OnceAndTenCtrl::CheckPrice(int32_t pool, int32_t useItemOrDiamond,
                                                     Callback<int32_t> again, Callback<int32_t> again_ten) {
  if (repeats_by_button_) again = again_ten = {this, &OnceAndTenCtrl::AgainRecruitHero};
  return RecruitDataCenter::PlayRecruit(pool, useItemOrDiamond == 1, again, again_ten);
}

void OnceAndTenCtrl::AgainRecruitHero(int32_t type) {
  if (type == 0) return OnPlayOnceBtnClicked();
  OnPlayTenTimesBtnClicked();
}

// Gems and ten tickets are not spent by a slip, wherever the draw is started.
Routine OnceAndTenCtrl::AskAndDraw(EmRecruitType type, bool free, bool with_diamonds) {
  const bool ten = type == recruitTenTimesID;
  const auto row = PoolRow(IdOf(type));
  if (!row) co_return;
  const Cost price = with_diamonds ? DiamondPriceOf(*row) : ItemPriceOf(*row);
  const int64_t gems = with_diamonds ? price.count : 0;
  const RecruitState& state = RecruitDataCenter::State();
  // Tickets count as 0 gems. A silenced question stays away up to the noted sum: with saidSoOfGems
  // at 300, a draw for 280 passes without it and one for 2700 asks again.
  const bool is_silenced = state.tenTimesTipIsClose && gems <= state.saidSoOfGems;
  // Junior10 paid with items is the one case here that skips the question without being silenced.
  if ((with_diamonds || type != EmRecruitType::Junior10) && !is_silenced) {
    Notice tip{.text = TextOf(ten ? "RecruitTenTimeTip" : "Recruit_AskOne", price.count,
                              AppearanceOf(price.kind, price.id).Name())};
    tip.panelType = LogPanelType::type_02;
    tip.remindType = panels::RecruitPanel;
    const auto asking = Ask(std::move(tip));
    const bool agreed = co_await asking;
    if (!agreed) co_return;
    RecruitDataCenter::NoteQuestion(gems);
  }
  // Draw tests Waiting once more, because another draw may have begun while the question was open.
  Draw(IdOf(type), free, with_diamonds);
}

// SetData is the countdown's callback, so that the price gives way to the free mark once the time
// is over.
void TimedOnceAndTenCtrl::ShowFreeCountdown(Deadline free) {
  countdownGroup->SetActive(!free.Passed());
  countdownLable->StartCountDown(free, {this, &TimedOnceAndTenCtrl::SetData});
}

void UIRecruitItemCtrl::SetData() {
  OnceAndTenCtrl::SetData();
  const auto info = RecruitDataCenter::GetRecruitInfo(IdOf(recruitTenTimesID));
  if (!info || !firstTenDiaTips) return;
  firstTenDiaTips->SetActive(info->recruitCount == 0);
  firstTenImage->SetImage(kFirstTenImage);
}

// Without a host the control keeps its own handle, and then only its own draws exclude each other.
Shared<RoutineRun>& UIRecruitItemCtrl::Drawing() {
  return node().GetComponentInParent<RecruitHost>() ? TimedOnceAndTenCtrl::Drawing() : drawing_;
}

Routine UIRecruitItemCtrl::Celebrate(Shared<GC_Hero_Recruit_Msg> answer) {
  // No movie exists here, so a wait of 2.8 seconds in real time takes its place before the result.
  if (!node().GetComponentInParent<RecruitHost>()) {
    co_await RealSeconds(kItemCtrlShowSeconds);
    co_return;
  }
  Routine movie = TimedOnceAndTenCtrl::Celebrate(std::move(answer));
  co_await std::move(movie);
}

static const ComponentClass<UIRecruitItemCtrl, &UIRecruitItemCtrl::OnPlayOnceBtnClicked,
                            &UIRecruitItemCtrl::OnPlayTenTimesBtnClicked>
    kRecruitItemClass;

}  // namespace game::recruit
