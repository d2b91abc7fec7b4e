/*
 * Runs the roulette panel from the first request to the reward panel. The answer to Ask is kept in
 * event_ and fills the wheel; Play pays with tickets or first has the missing ones bought, and its
 * answer updates event_ and starts the wheel. The labels wait until ShowResult, which the wheel
 * calls after landing, or at once when there is nothing to turn to. Requests, redraws and closing
 * are held back while the wheel spins, so that the result is not given away or lost.
 */
#include <algorithm>

#include "data/dots/server_dots.h"
#include "data/items/item_info.h"
#include "data/items/owned.h"
#include "data/items/used_at_once.h"
#include "data/mirror.h"
#include "data/shop/shop_data_center.h"
#include "data/under_way.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/SHOP_BUY.h"
#include "data_types/TURNTABLE_PLAY.h"
#include "data_types/TURNTABLE_SHOW.h"
#include "engine/ui/markup.h"
#include "engine/ui/toggle.h"
#include "enums/activities.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "features/activities/public/activity_view.h"
#include "features/city/public/timed_event.h"
#include "features/shop/public/shop.h"
#include "features/wheels/prize_wheel.h"
#include "features/wheels/roulette.h"
#include "framework/panels/inner_dialog.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RoulettePanel.h"
#include "panels/RoulettleRewardPanel.h"
#include "panels/ShopMulBuy.h"
#include "protocol/mall.h"
#include "protocol/turntable.h"
#include "shell/percent.h"
#include "shell/toast.h"
#include "tables/rows/shop.h"
#include "widgets/effects/neon_lamps.h"
#include "widgets/items/award_reveal.h"
#include "widgets/items/price.h"
#include "widgets/texts/count_down_timer.h"

namespace game::wheels {
namespace {

// Who has won what.
class RouletteLogItemUI : public UISuperGridItemCtrl {
 public:
  // The name of the winner comes from a player and goes into a text with markup, so it is escaped
  // first; otherwise a name could change how the line looks.
  void SetInfo() override {
    const auto win = Data<TurnTableRewardData>();
    record->SetText(TextOf("Roulette_Record", EscapeMarkup(win->humanName),
                           GetCommonItemInfo(EItemType{win->rewardKind}, win->rewardId).ColoredName(),
                           Format("{0:N0}", win->rewardCount)));
  }

 private:
  Field<UILabel> record{"record"};
};

// Spins for tickets. Gems are paid from a pool to which every spin of every player adds.
class RoulettePanel : public PanelOf<panels::RoulettePanel> {
 public:
  void OnOpen() override {
    // Comes first, so that a panel for an event that is over neither listens nor asks for
    // anything.
    if (activities::LeaveIfOver(*this, ActivityType::ROULETTE_ACTIVITY)) return;
    NoteAsked(0);
    CloseChances();
    Listen(EmDataType::TURNTABLE_SHOW, &RoulettePanel::OnShowTurnTable);
    Listen(EmDataType::TURNTABLE_PLAY, &RoulettePanel::OnShowPlayTurnTable);
    Listen(EmDataType::SHOP_BUY, &RoulettePanel::OnBuySuccess);
    lights->PlayLightPointMove();
    Watch(EmDataType::ITEM_IN_SLOT, &RoulettePanel::Redraw);
    AskWith(&RoulettePanel::Ask);
  }
  // Forgets a spin that still waits for its tickets, so that a later purchase does not start it.
  void OnClose() override { NoteAsked(0); }
  // The result of a spin is on its way.
  void CloseClick() override {
    if (!wheel->Spins()) ClosePanel();
  }

  void ClickOneTime() { Play(1); }
  void ClickTenTimes() { Play(10); }
  void ClickExchangeShop() {
    if (!wheel->Spins()) shop::Open(shop::Tab::Wheel);
  }
  void OnClickLottoRate() { chances->Show(true); }
  void CloseChances() { chances->Show(false); }

 private:
  // The first offer in the list of tickets for the wheel, or null if the list is empty. Play does
  // nothing without it, and ShowState shows an empty cost.
  static Shared<ShopData> Ticket() {
    const auto& offers = ShopDataCenter::ShopList(ShopDataCenter::PLAYTURN_BET);
    return offers.empty() ? nullptr : offers.front();
  }
  // Reads event_, so callers must have made sure that it is set. Only a single spin can be free;
  // ten at once cost tenTurnCost even when free_ is true.
  int32_t TicketsFor(int32_t times) const {
    if (times == 1) return free_ ? 0 : event_->oneTurnCost;
    return event_->tenTurnCost;
  }

  void Ask() {
    // An answer during a spin would lay the wheel out anew and show the state before the prize, so
    // none is asked for.
    if (!wheel->Spins()) TurntableCGMessage::CG_Show_TurnTable(true);
  }
  void Redraw() {
    if (event_ && !wheel->Spins()) ShowState();
  }

  // Started by the buttons and again by OnBuySuccess, so every check runs afresh after a purchase.
  // It either sends the spin, or notes it in asked_ and opens the purchase for what is lacking.
  void Play(int32_t times) {
    const auto ticket = Ticket();
    if (!event_ || !ticket || wheel->Spins() || playing_) return;
    if (end_.Passed()) return Toast("Activity_Over");
    const Cost tickets(ticket->tmpl->itemType, ticket->tmpl->itemID, TicketsFor(times));
    // If ten spins cost 10 tickets and the player has 7, 3 are lacking, and just these 3 are
    // offered for sale below.
    const auto lacking = static_cast<int32_t>(tickets.Lacking());
    // With nothing lacking this also drops an earlier spin that was still waiting, so that it
    // cannot follow this one.
    NoteAsked(lacking > 0 ? times : 0);
    if (lacking == 0) return TurntableCGMessage::CG_Play_TurnTable(times, true, playing_.Begin());
    if (!ticket->CostOf(lacking).Check()) return;
    // Must come after NoteAsked, which resets bought_.
    bought_.emplace(tickets);
    Open(panels::ShopMulBuy, ticket, lacking);
  }
  void NoteAsked(int32_t times) {
    asked_ = times;
    bought_.reset();
  }
  // The tickets were bought for a spin that the player has asked for.
  void OnBuySuccess(const Shared<GC_Buy_Mall_Msg>& bought) {
    const bool ticket =
        bought && bought->mallInfo && bought->mallInfo->mallType == ShopDataCenter::PLAYTURN_BET;
    // The number is copied before NoteAsked clears it, so one purchase starts the spin once.
    // Purchases of other kinds give 0 and leave asked_ as it is.
    if (const int32_t times = ticket ? asked_ : 0) {
      NoteAsked(0);
      Play(times);
    }
  }

  void OnShowTurnTable(const Shared<GC_Show_TurnTable_Msg>& answer) {
    event_ = answer;
    TakeTimes(*answer);
    // A missing list is shown as an empty wheel. The loop below relies on this call, as it changes
    // the cells that are laid out here.
    wheel->Show(answer->rewardItemDataList ? *answer->rewardItemDataList : Slots());
    int32_t most = 0;
    for (size_t i = 0; i < ItemsOf(answer->rewardItemDataList).size(); ++i) {
      const RewardItemData& slot = *(*answer->rewardItemDataList)[i];
      if (!IsPoolShare(slot)) continue;
      most = std::max(most, slot.rewardCount);
      // Replaces the raw number on the cell, which for a share is hundredths of a percent and not
      // an amount of gems.
      wheel->SlotAt(i).IconCtrl().lblNumber->SetText(PercentText(slot.rewardCount));
    }
    // The largest share on the wheel, so 2500 reads as 25. Without any share it is 0.
    lblMaxGet->SetText(TextOf("Roulette_Total_Max", Format("{0:0.##}", most / 100.0)));
    rightTips->SetText(TextOf("Roulette_Descript", answer->oneTurnScore, answer->oneTurnGivePool));
    rewardProbBtn->SetActive(answer->isShowPfr == 1);
    chanceList->Show(ChancesOf(ItemsOf(answer->rewardItemDataList)));
    ShowState();
  }

  void OnShowPlayTurnTable(const Shared<GC_Play_TurnTable_Msg>& answer) {
    if (!event_) return;
    // Read before event_ takes the new pool: SlotOf needs the pool from which the prize was paid.
    const int64_t pool_before = event_->poolDiamond;
    // The answer holds the total score, so the gain is the difference: from 120 to 150 it is 30.
    // It must be worked out before event_ takes over the new total.
    score_won_ = answer->trurnTableScore - event_->trurnTableScore;
    prizes_ = answer->rewardItemDataList;
    event_->trurnTableScore = answer->trurnTableScore;
    event_->poolDiamond = answer->poolDiamond;
    TakeTimes(*answer);
    event_->personRecordList = answer->personRecordList;
    event_->serverRecordList = answer->serverRecordList;
    const bool spins = !skipAnim->Value() && !ItemsOf(prizes_).empty();
    // After ten spins the wheel turns once, to the last prize. With the animation skipped, no
    // prizes or no matching slot this is -1, and the wheel then calls ShowResult at once.
    const int slot = spins ? SlotOf(*prizes_->back(), ItemsOf(event_->rewardItemDataList), pool_before) : -1;
    if (slot >= 0) lights->Reset();
    wheel->Spin(slot, {this, &RoulettePanel::ShowResult});
  }

  // A template, since the answers to Show and to Play are different types with the same two
  // fields. freeTime fills the end of the event, and remainFreeTime the moment of the next free
  // spin.
  void TakeTimes(const auto& answer) {
    end_ = answer.freeTime;
    next_free_ = answer.remainFreeTime;
    AskForDotAt(EmRedPointType::Lottery, next_free_);
  }

  void ShowResult() {
    auto rewards = MakeShared<List<Shared<RewardData>>>();
    for (const auto& prize : ItemsOf(prizes_)) {
      rewards->push_back(MakeRewardData({prize->rewardKind, prize->rewardId, prize->rewardCount}));
    }
    lights->PlayTwinkle({this, &RoulettePanel::Idle});
    // The first redraw since the answer came, so the pool, prices and records change together with
    // the result.
    ShowState();
    // An answer without prizes still updates the labels but opens no panel.
    if (!rewards->empty()) Open(panels::RoulettleRewardPanel, rewards, score_won_);
  }
  void Idle() { lights->PlayLightPointMove(); }

  // Nobody buys tickets for a wheel that no longer turns, but a spin that is under way still shows its prize.
  void End() {
    NoteAsked(0);
    // During a spin the panel stays. ShowResult then comes to ShowState, which sets the countdown
    // with this callback again.
    if (!wheel->Spins()) activities::LeaveEnded(*this);
  }

  // What a spin changes is seen after it.
  void ShowState() {
    // Must be set before the prices are made, because TicketsFor reads it.
    free_ = next_free_.Passed();
    lblLeftReward->SetText(Format("{0:N0}", event_->poolDiamond));
    const auto ticket = Ticket();
    const auto price = [&](int32_t times) {
      return ticket ? Cost(ticket->tmpl->itemType, ticket->tmpl->itemID, TicketsFor(times)) : Cost();
    };
    oneTimeFree->SetActive(free_);
    oneTimeMoney->node().SetActive(!free_);
    oneTimeMoney->Show(price(1));
    tenTimesMoney->Show(price(10));
    // The wait for a free spin is shown only if it ends before the event does.
    oneTimeCountTimer->node().SetActive(activities::ComesBefore(next_free_, end_.End()));
    oneTimeCountTimer->ShowAs("Roulette_FreeIn");
    // When the wait is over ShowState runs again, which sets free_ and swaps the price for the
    // free label.
    activities::ShowTimeLeft(*oneTimeCountTimer, next_free_.End(), {this, &RoulettePanel::ShowState});
    activities::ShowTimeLeft(*countDownTimer, end_.End(), {this, &RoulettePanel::End});
    personLogGrid->SetInfoList(event_->personRecordList, personLogItem);
    allLogGrid->SetInfoList(event_->serverRecordList, allLogItem);
  }

  Field<PrizeWheel> wheel{"wheel"};
  Field<NeonLampAnimation> lights{"lamps"};
  Field<UIToggle> skipAnim{"skipAnim"};
  Field<UICountDownTimer> countDownTimer{"countDownTimer"};
  Field<UICountDownTimer> oneTimeCountTimer{"oneTimeCountTimer"};
  Field<UILabel> lblLeftReward{"lblLeftReward"};
  Field<UILabel> lblMaxGet{"lblMaxGet"};
  Field<UILabel> rightTips{"rightTips"};
  Field<Node> oneTimeFree{"oneTimeFree"};
  Field<PriceCtrl> oneTimeMoney{"oneTimeMoney"};
  Field<PriceCtrl> tenTimesMoney{"tenTimesMoney"};
  Field<UISuperGrid> personLogGrid{"personLogGrid"};
  Field<RouletteLogItemUI> personLogItem{"personLogItem"};
  Field<UISuperGrid> allLogGrid{"allLogGrid"};
  Field<RouletteLogItemUI> allLogItem{"allLogItem"};
  Field<Node> rewardProbBtn{"rewardProbBtn"};
  Field<InnerDialog> chances{"chances"};
  Field<RewardList> chanceList{"chanceList"};
  // Null until the first answer to Ask; Play, Redraw and OnShowPlayTurnTable do nothing until
  // then. Each spin's answer is merged into it.
  Shared<GC_Show_TurnTable_Msg> event_;
  // Kept from the answer of a spin until ShowResult reads it, which may be a whole turn of the
  // wheel later.
  Shared<Slots> prizes_;
  UnderWay playing_;
  int32_t score_won_ = 0;
  int32_t asked_ = 0;                 // spins that wait for their tickets
  std::optional<UsedAtOnce> bought_;  // these
  Deadline end_, next_free_;
  // As of the last ShowState, so the price that Play takes agrees with the one on the button.
  bool free_ = false;
};

// What the spins have brought, and the points for the wheel's shop.
class RoulettleRewardPanel : public PanelOf<panels::RoulettleRewardPanel> {
 public:
  void OnOpen(Shared<List<Shared<RewardData>>> prizes, int32_t score) override {
    RevealAwards(*awards, prizes, *scoreLine);
    points->ShowGain({EItemType::RouletteScore, 0, score});
  }

 private:
  Field<AwardGridCtrl> awards{"awards"};
  Field<Node> scoreLine{"score"};
  Field<PriceCtrl> points{"points"};
};

const ComponentClass<RouletteLogItemUI> kLogItem;
const PanelClass<RoulettePanel, &RoulettePanel::ClickOneTime, &RoulettePanel::ClickTenTimes,
                 &RoulettePanel::ClickExchangeShop, &RoulettePanel::OnClickLottoRate,
                 &RoulettePanel::CloseChances>
    kWheelPanel(panels::RoulettePanel);
const PanelClass<RoulettleRewardPanel> kRewardPanel(panels::RoulettleRewardPanel);
const PanelSample kWheelSample(panels::RoulettePanel, {.player = "reveller"});
// Sample arguments in the order of OnOpen: the prizes, then a score of 10.
const PanelSample kRewardSample(
    panels::RoulettleRewardPanel,
    {.player = "reveller", .args = [] {
       return Args{Rewards{{EItemType::Diamond, 0, 1200}, {EItemType::NormalItem, 201, 2}}.ToRewardData(),
                   10};
     }});

constexpr city::TimedEvent kRouletteEvents[] = {{.activity = ActivityType::Roulette, .served = "Lottery"}};
const city::TimedEvents kRouletteListed(kRouletteEvents);

}  // namespace
}  // namespace game::wheels
