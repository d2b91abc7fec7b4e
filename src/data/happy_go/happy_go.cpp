/*
 * Keeps the last detail of the happy-go board and the current hand game, and answers the screens'
 * questions from them. A detail message is sorted, stored and then published. The getters read
 * that one shared record, so the favour that a hand game changes shows in them at once. A hand
 * game runs from Play, which resets its state, through ReceiveMorraResult, which fills in the
 * other hand and the unlocked entries, to CheckShowAward, which turns those entries into one
 * popup.
 */
#include "data/happy_go/happy_go.h"

#include <algorithm>

#include "core/lifetime.h"
#include "data/activities/activity_details.h"
#include "data/items/reward_popup.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data_types/OperationHappyGoDetail.h"
#include "engine/text.h"
#include "enums/activities.h"
#include "framework/ui_context.h"
#include "panels/OperationHappyGoPanel.h"
#include "panels/OperationHappyGoPanel_mora.h"
#include "protocol/answers.h"
#include "shell/screen_slot.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

constexpr int32_t kMorraWon = 1, kMorraDrawn = 2, kMorraHands = 3;

PerLogin<Shared<GC_Show_HappyGo_ActivityDetail_Msg>> happy_go_detail;
PerLogin<OperationHappyGoMorraDataCenter::Game> morra_game;

// The result can come while the panel is closed, so the coroutine waits for it to open before it
// calls the screen.
KXTask<> ShowMorraResult() {
  constexpr std::string_view kPanel = panels::OperationHappyGoPanel_mora;
  if (!IsLocalPanelOpen(kPanel)) {
    const auto opening = UIPanelManagerLocal::Instance().OpenPanelAwait(std::string(kPanel));
    co_await opening;
  }
  ScreenSlot<MorraScreen>::Call(&MorraScreen::StartShowMarraResult);
}

void GC_HappyGo_Dice(const Shared<GC_HappyGo_Dice_Msg>& msg) {
  // A roll that arrives while the board's panel isn't active is dropped.
  if (HappyGoDataCenter::isHappyGoIsActive())
    ScreenSlot<HappyGoScreen>::Call(&HappyGoScreen::OnPlayResultReceivedFromSvr, msg);
}

const AnswerHandlers kHappyGoHandlers{HappyGoDataCenter::ReceiveHappyGoDetail, GC_HappyGo_Dice,
                                      OperationHappyGoMorraDataCenter::ReceiveMorraResult};

}  // namespace

void HappyGoDataCenter::RequestDataFromServer() {
  ActivityDetails::RequestActivityDetail(ActivityType::HAPPYGO);
}

void HappyGoDataCenter::ReceiveHappyGoDetail(const Shared<GC_Show_HappyGo_ActivityDetail_Msg>& msg) {
  // Sorts the message's own list before it is stored, since GetMaxFavorValue takes the last entry
  // for the highest. Entries of equal favour keep the server's order.
  std::ranges::stable_sort(*msg->activityItemfavorList, {},
                           [](const auto& entry) { return GetFavorValue(*entry); });
  *happy_go_detail = msg;
  Publish(EmDataType::OperationHappyGoDetail, {msg});
}

const Shared<GC_Show_HappyGo_ActivityDetail_Msg>& HappyGoDataCenter::GetHappyGoDetail() {
  return *happy_go_detail;
}

bool HappyGoDataCenter::isHappyGoIsActive() { return IsPanelActive(panels::OperationHappyGoPanel); }

int32_t HappyGoDataCenter::GetMyFavorValue() { return GetHappyGoDetail() ? GetHappyGoDetail()->favor : 0; }

void HappyGoDataCenter::ChangFavorValue(int32_t favor) {
  // Writes into the shared record, so whoever holds the detail sees the new favour. No event is
  // published.
  if (GetHappyGoDetail()) GetHappyGoDetail()->favor = favor;
}

float HappyGoDataCenter::GetFavorValue(const ActivityItemBean& entry) {
  // The needed favour comes as text; one that doesn't parse counts as 0.
  return ParseNumber<float>(entry.progress).value_or(0);
}

float HappyGoDataCenter::GetMaxFavorValue() {
  const auto entries = GetFavorRewardDataList();
  return entries && !entries->empty() ? GetFavorValue(*entries->back()) : 0;
}

Shared<List<Shared<ActivityItemBean>>> HappyGoDataCenter::GetFavorRewardDataList() {
  return GetHappyGoDetail() ? GetHappyGoDetail()->activityItemfavorList : nullptr;
}

Shared<List<Shared<RewardData>>> HappyGoDataCenter::GetFavorRewardData(int32_t id) {
  const auto entry = FirstWhere(ItemsOf(GetFavorRewardDataList()),
                                [=](const auto& one) { return one->activityItemId == id; });
  return entry ? entry->itemRewardList : nullptr;
}

Ptr<const HeroTemplateVO> HappyGoDataCenter::GetFavorHeroVO() {
  const int32_t hero = GetHappyGoDetail() ? GetHappyGoDetail()->heroId : 0;
  return hero == 0 ? nullptr : StaticDataCenter::GetHeroTemplate(hero);
}

OperationHappyGoMorraDataCenter::Game& OperationHappyGoMorraDataCenter::State() { return *morra_game; }

void OperationHappyGoMorraDataCenter::Play(MorraType hand, const RequestEnded& ended) {
  // Clears the hero's hand and the entries of the game before, so that they can't be shown for
  // this one.
  State() = {hand, {}, {}};
  ActivityCGMessage::CG_HappyGo_Finger_Guessing(true, ended);
}

void OperationHappyGoMorraDataCenter::ReceiveMorraResult(const Shared<GC_HappyGo_Finger_Guessing_Msg>& msg) {
  // The hero's hand is worked out from the one that Play stored. The screen is called last, when
  // hand, favour and entries are all in place.
  State().rightMorra = GetMorraTypeByResult(msg->staus);
  HappyGoDataCenter::ChangFavorValue(msg->favor);
  State().activityItemId = ItemsOf(msg->activityItemId);
  ShowMorraResult();
}

OperationHappyGoMorraDataCenter::MorraType OperationHappyGoMorraDataCenter::GetMorraTypeByResult(
    int32_t result) {
  const auto own = static_cast<int32_t>(State().leftMorra);
  if (result == kMorraDrawn || own < 0 || own >= kMorraHands) return State().leftMorra;
  // The hero holds the hand before the player's if the player won, the one after if he lost. PAPER
  // (1) that won gives (1 + 3 - 1) % 3 = 0, ROCK. Adding 3 keeps a winning ROCK from going
  // negative: (0 + 3 - 1) % 3 = 2, SCISSORS.
  return MorraType{(own + kMorraHands + (result == kMorraWon ? -1 : 1)) % kMorraHands};
}

std::string_view OperationHappyGoMorraDataCenter::GetMorraImageName(MorraType hand) {
  return hand == MorraType::PAPER      ? "items/cloth"
         : hand == MorraType::SCISSORS ? "items/dagger"
                                       : "items/stone";
}

void OperationHappyGoMorraDataCenter::CheckShowAward() {
  if (State().activityItemId.empty()) return;
  // The rewards of all unlocked entries go into one list, so the player gets a single popup. The
  // ids stay in the state until the next game.
  const auto joined = MakeShared<List<Shared<RewardData>>>();
  for (const int32_t id : State().activityItemId) {
    const auto& rewards = ItemsOf(HappyGoDataCenter::GetFavorRewardData(id));
    joined->insert(joined->end(), rewards.begin(), rewards.end());
  }
  CommonRewardPanel::Show(joined);
}

}  // namespace game
