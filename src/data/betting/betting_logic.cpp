/*
 * Runs two betting events through one state by turning the second one's answer into the first
 * one's type. Diamonds are changed locally ahead of the server: a draw takes its cost at once, and
 * a win is held back until the player has seen it. Whether such a change still applies is decided
 * by comparing purse pointers, because a new purse from the server already contains it. Call
 * BookWin after showing a win, or the diamonds stay short until the next purse.
 */
#include "data/betting/betting_logic.h"

#include "core/lifetime.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/BettingData.h"
#include "data_types/PLAYERINFO.h"
#include "enums/functions.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kRunning = 1;  // a `status`

PerLogin<BettingState> betting;
// Allows one draw at a time; Draw does nothing while it is set.
PerLogin<UnderWay> drawing;

// The server sends a new one with all that has changed until then.
const Shared<RoleResBean>& Purse() { return RoleDataCenter::State().roleInfoData->roleResBean; }

// Writes into the role's own purse object, so the change lasts until the server replaces that
// object.
void ChangeRoleDiamond(int32_t changeValue) {
  Purse()->diamond += changeValue;
  Publish(EmDataType::PLAYERINFO);
}

bool IsDiamondClone() { return EmFunctionID{betting->functionID} == EmFunctionID::DiamondClone; }

void TellOfChange() {
  Publish(EmDataType::BettingData);
  ResetCityButtons();
}

void TakeEvent(EmFunctionID function, const Shared<GC_Get_MammonInfo_Msg>& data) {
  // An event that isn't running leaves the state alone, so its answer can't displace the other
  // event.
  if (data->status != kRunning) return;
  betting->functionID = static_cast<int32_t>(function);
  betting->bettingData = data;
  betting->end = data->surplustime;
  TellOfChange();
  // At the end no answer need come, so the timer has listeners and city buttons look again, now
  // with `end` passed.
  StartLoginTimer("BettingEnd", betting->end, TellOfChange);  // the next edition may come later
}

template <class Answer>
void ReceiveEvent(const Shared<Answer>& msg) {
  BettingLogic::OnBettingDataRecieved(msg);
}

template <class Answer>
void ReceiveWinners(const Shared<Answer>& msg) {
  BettingLogic::OnPlayerBettingMsgListReceived(ItemsOf(msg->mammonList));
}

template <class Answer>
void ReceiveDraw(const Shared<Answer>& msg) {
  BettingLogic::OnBettingDataUpdated(msg->diamond);
}

const AnswerHandlers kBettingHandlers{
    ReceiveEvent<GC_Get_MammonInfo_Msg>, ReceiveEvent<GC_Get_DiamondClonInfo_Msg>,
    ReceiveWinners<GC_Mammon_Broad_Msg>, ReceiveWinners<GC_DiamondClon_Broad_Msg>,
    ReceiveDraw<GC_Mammon_Betting_Msg>,  ReceiveDraw<GC_DiamondClon_Betting_Msg>};

}  // namespace

BettingState& BettingLogic::State() { return *betting; }

void BettingLogic::OnPanelOpened() {
  if (IsDiamondClone()) return DiamondclonCGMessage::CG_DiamondClon_Broad(true);
  MammonCGMessage::CG_Mammon_Broad(true);
}

void BettingLogic::OnBettingDataRecieved(const Shared<GC_Get_MammonInfo_Msg>& msg) {
  TakeEvent(EmFunctionID::Betting, msg);
}

void BettingLogic::OnBettingDataRecieved(const Shared<GC_Get_DiamondClonInfo_Msg>& msg) {
  const auto data = MakeShared<GC_Get_MammonInfo_Msg>();
  data->feedback = msg->feedback;
  data->status = msg->status;
  data->surplustime = msg->surplustime;
  data->surpluscount = msg->surpluscount;
  data->totaldiamond = msg->totaldiamond;
  data->optionalSize = msg->optionalSize;
  data->optionalData = msg->optionalData;
  TakeEvent(EmFunctionID::DiamondClone, data);
}

void BettingLogic::OnPlayerBettingMsgListReceived(const std::vector<Shared<Rolemammon>>& mammonList) {
  // Filled back to front, which puts the last entry received at the top.
  State().playerBettingMsgList = {mammonList.rbegin(), mammonList.rend()};
  Publish(EmDataType::BettingData);
}

void BettingLogic::OnBettingDataUpdated(int32_t diamond) {
  // With 50 unseen and a further 30 on the same purse, win becomes 80. If a new purse has come in
  // between, it already has the 50, and win is 30. The comparison has to precede the next line,
  // which overwrites lacksWin.
  State().win = diamond + (State().lacksWin == Purse() ? State().win : 0);
  State().lacksWin = Purse();
  // With no screen to show the win, nobody would call BookWin later, so it is booked right away.
  if (!ScreenSlot<BettingScreen>::Get()) return TellAndBookWin();
  ScreenSlot<BettingScreen>::Call(&BettingScreen::OnPlayRewardReceived, diamond);
}

// Adds the win only to the purse that lacks it. Both fields are cleared on the way, so a second
// call adds nothing.
void BettingLogic::BookWin() {
  const int32_t win = std::exchange(State().win, 0);
  if (std::exchange(State().lacksWin, nullptr) == Purse()) ChangeRoleDiamond(win);
}

void BettingLogic::TellAndBookWin() {
  // Must come before BookWin, which sets win to 0.
  if (State().win > 0) Toast("Betting_WonUnseen", State().win);
  BookWin();
}

void BettingLogic::Draw(int32_t cost) {
  if (*drawing) return;
  ChangeRoleDiamond(-cost);
  // Holding `paid` keeps the old purse alive, so a new one can't turn up at the same address and
  // pass for it. With the same purse, 500 diamonds and a cost of 100 go to 400 and back to 500; a
  // new purse never had the cost taken off here, so it gets nothing back.
  const auto failed = [cost, paid = Purse()] {
    if (paid == Purse()) ChangeRoleDiamond(cost);
    ScreenSlot<BettingScreen>::Call(&BettingScreen::OnDrawFailed);
  };
  const auto send =
      IsDiamondClone() ? DiamondclonCGMessage::CG_DiamondClon_Betting : MammonCGMessage::CG_Mammon_Betting;
  send(true, drawing->Begin(0, failed));
}

bool BettingLogic::IsBettingOver(int32_t functionid) {
  const BettingState& state = State();
  if (functionid != state.functionID || state.end.Passed()) return true;
  // Having no draws left doesn't end the event while a higher VIP level would allow more.
  return state.bettingData->surpluscount == 0 && !GetNextMoreMammonVip();
}

Ptr<const VipPrivilegeTemplateVO> BettingLogic::GetNextMoreMammonVip() {
  return StaticDataCenter::GetNextVipWithMoreBets(RoleDataCenter::Info().vipLv);
}

}  // namespace game
