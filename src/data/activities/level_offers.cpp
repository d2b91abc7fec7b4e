/*
 * Takes in the offers for the role's level, the daily gift, the stage gifts and the comeback
 * offer, and refreshes the buttons, dots, panels or listeners that depend on them. Each handler
 * writes the shared state first, so whatever the refresh reads is already new. A level offer
 * arrives in steps: one message sets its state, another brings its end and the levels bought, and
 * later ones add single purchases.
 */
#include "data/activities/level_offers.h"

#include <algorithm>

#include "core/deadline.h"
#include "core/kx_debug.h"
#include "data/activities/activity_dots.h"
#include "data/activities/activity_screens.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/dots/dots.h"
#include "data/items/after_rewards.h"
#include "data/lists.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data_types/LevelPreferentialData.h"
#include "data_types/OperationShowStageGift.h"
#include "data_types/OperationStageGift.h"
#include "panels/OperationComebackRolePanel.h"
#include "panels/OperationLevelPreferentialPanel.h"
#include "panels/OperationLevelRecommendedPanel.h"
#include "protocol/activity.h"
#include "protocol/answers.h"
#include "protocol/chargefee.h"
#include "protocol/role.h"

namespace game {
namespace {

// The values are matched with the status in the server's message, so their order counts: 0 is
// over, 1 is offered.
enum class ComebackStatus { Over, Offered };

// Empty until an offer has come, so callers need no test for null.
const List<Shared<SeckillGiftInfo>>& StageGifts() {
  const auto& offer = ActivityStore::State().stageGift;
  return ItemsOf(offer ? offer->seckillGifList : nullptr);
}

void GC_Update_Level_Recommend(const Shared<GC_Update_Level_Recommend_Msg>& msg) {
  LevelOffers::UpdateLevelRecommend(msg->lvRecommend);
}

const AnswerHandlers kLevelOfferHandlers{
    LevelOffers::ShowRecommendPreferential, GC_Update_Level_Recommend,
    LevelOffers::ShowLevelPreferential,     LevelOffers::UpdateLevelPreferential,
    LevelOffers::ShowLevelRedPacket,        LevelOffers::OnDailyGiftReceived,
    LevelOffers::ReceiveStageGift,          LevelOffers::ReceiveComebackRole};

}  // namespace

void LevelOffers::ShowRecommendPreferential(const Shared<GC_Show_Recommend_Preferential_Msg>& msg) {
  KXDebug::LogT("ShowRecommendPreferential");
  State().showLvRecommend = msg->lvRecommend;
  State().showLvPreferential = msg->lvPreferential;
  // With an old end that has passed, IsPreferentialOpen() would refuse the new offer. The cleared
  // deadline counts as open until ShowLevelPreferential() stores the real one.
  if (msg->lvPreferential != LvPreferential_None) State().preferentialTime = {};  // not the last ones' end
  ResetCityButtons();
}

void LevelOffers::UpdateLevelRecommend(int32_t lvRecommend) {
  KXDebug::LogT("UpdateLevelRecommend");
  // Stores the new state and compares the old one, so a repeated message neither opens the panel
  // again nor resets the buttons.
  if (std::exchange(State().showLvRecommend, lvRecommend) == lvRecommend) return;
  if (lvRecommend == LvRecommend_Already) AfterRewards([] { Open(panels::OperationLevelRecommendedPanel); });
  ResetCityButtons();
}

void LevelOffers::ShowLevelPreferential(const Shared<GC_Show_Level_Preferential_Msg>& msg) {
  KXDebug::LogT("ShowLevelPreferential");
  State().preferentialTime = msg->preferentialTime;
  State().preferentialLv = msg->preferentialLv;
  State().preferentialList = ItemsOf(msg->lvPreferentialList);
  // The timer is for the end of the offer, when the buttons must change without a new message; the
  // next call covers its start.
  StartLoginTimer("LevelOffers", msg->preferentialTime, ResetCityButtons);
  ResetCityButtons();
  Open(panels::OperationLevelPreferentialPanel);
}

void LevelOffers::UpdateLevelPreferential(const Shared<GC_Reward_Level_Preferential_Msg>& msg) {
  KXDebug::LogT("UpdateLevelPreferential");
  State().preferentialTime = msg->preferentialTime;
  // The message carries one purchase, which is added to the levels already known.
  State().preferentialList.push_back(msg->lvPreferential);
  Publish(EmDataType::LevelPreferentialData);
}

bool LevelOffers::IsPreferentialOpen() {
  const Deadline end = State().preferentialTime;
  // An empty deadline means an end not yet known, so it must not be taken for one that has passed.
  return State().showLvPreferential != LvPreferential_None && (end == Deadline() || !end.Passed());
}

bool LevelOffers::IsLevelPreferentialItemAvaliable(int32_t level) {
  // Looks at purchases only; the highest level on offer and the end of the offer are for the
  // caller to check.
  return std::ranges::none_of(State().preferentialList,
                              [=](const auto& bought) { return bought->lv == level; });
}

void LevelOffers::ShowLevelRedPacket(const Shared<GC_FeeLv_Info_Msg>& msg) {
  State().lvRedPacketMsg = msg;
  State().isOpenLvRedPacket = msg->isOpen == 1;
  // An open screen takes the message itself, and the dot is then left alone.
  if (const auto screen = ScreenSlot<CashRedPacketScreen>::Get()) return screen->ShowLevelRedPacket(msg);
  LightLevelRedPacket();
}

void LevelOffers::OnDailyGiftReceived(const Shared<GC_Show_Activity_Box_Msg>& msg) {
  State().hasGetDailyGift = msg->box_state == 1;
  SetDot("ActivityDailyGift", !State().hasGetDailyGift);
}

void LevelOffers::ReceiveStageGift(const Shared<GC_Show_SeckillGift_Detail_Msg>& msg) {
  // IsStageGiftFinished() takes the last entry for the final gift, so the list must be in order of
  // id before it is stored.
  std::ranges::stable_sort(*msg->seckillGifList, {}, [](const auto& gift) { return gift->id; });
  State().stageGift = msg;
  Publish(EmDataType::OperationStageGift, {msg});
  // Comes on top of the general notice, and only for the message that is marked as sent at login.
  if (msg->islogin == 1) Publish(EmDataType::OperationShowStageGift, {msg});
  if (IsStageGiftFinished()) ResetCityButtons();
}

bool LevelOffers::IsStageGiftFinished() {
  const auto& offer = State().stageGift;
  // With gifts 1, 2 and 3, the offer is finished once its item is 3 and isGet is 1; at item 2 it
  // is not. The test for an empty list comes first and also covers an offer that has not come, so
  // `offer` is not null after it.
  return !StageGifts().empty() && offer->activityItemId == StageGifts().back()->id && offer->isGet == 1;
}

Shared<SeckillGiftInfo> LevelOffers::FindStageGift(int32_t tempId) {
  return EntryAt(StageGifts(), PlaceOfStageGift(tempId));
}

int32_t LevelOffers::PlaceOfStageGift(int32_t tempId) {
  // The place counts in order of id, as the list was sorted on arrival.
  return IndexWhere(StageGifts(), [=](const auto& gift) { return gift->id == tempId; });
}

void LevelOffers::ReceiveComebackRole(const Shared<GC_Comeback_Role_Msg>& msg) {
  State().comebackRoleMsg = msg;
  if (ComebackStatus{msg->status} == ComebackStatus::Over)
    CloseLocalPanel(panels::OperationComebackRolePanel);
}

bool LevelOffers::IsComebackOffered() {
  const auto& offer = State().comebackRoleMsg;
  // The message is kept even when the offer is over, so its presence alone does not mean that the
  // offer stands.
  return offer && ComebackStatus{offer->status} == ComebackStatus::Offered;
}

}  // namespace game
