/*
 * Keeps the state of the timed hunt and tells the screens of each change: an answer handler stores
 * what the server sent and then publishes an event for it. Answers to a fight, a used item or a
 * draw also ask for the bosses again, because that answer carries the fresh item counts, attack
 * count and team records. The list of teams is rebuilt from the table at each boss answer, and the
 * questions about caught thieves are answered from it. Shop offers and rank rewards are built from
 * tables by calls of their own, and a shop answer then renews the offers in place.
 */
#include "data/thief_hunt/wipe_out_thief_data_center.h"

#include <algorithm>

#include "core/durations.h"
#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/lists.h"
#include "data/open_panels.h"
#include "data/publish.h"
#include "data_types/WipeOutThierAccumulativeGain.h"
#include "data_types/WipeOutThierAttackBoss.h"
#include "data_types/WipeOutThierBoss.h"
#include "data_types/WipeOutThierDraw.h"
#include "data_types/WipeOutThierErrorCode.h"
#include "data_types/WipeOutThierHitRecord.h"
#include "data_types/WipeOutThierMainPanel.h"
#include "data_types/WipeOutThierPersonRank.h"
#include "data_types/WipeOutThierSelectTeam.h"
#include "data_types/WipeOutThierSettlement.h"
#include "data_types/WipeOutThierShop.h"
#include "data_types/WipeOutThierTeamRank.h"
#include "data_types/WipeOutThierUseItem.h"
#include "enums/red_points.h"
#include "panels/WipeOutThierInletPanel.h"
#include "panels/WipeOutThierPanel.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/thief_hunt.h"

namespace game {
namespace {

using Hunt = WipeOutThierDataCenter;

// The one feedback on an item that gets a tip chosen by item, through PopErrorCode, in place of
// the general error message.
constexpr int32_t kHuntItemRefused = -2194;
constexpr int32_t kPersonalRanks = 1, kTeamRanks = 2;  // a reward row's mode
constexpr int64_t kLastBossHp = -1;  // it takes any number of hits, and is caught after enough damage

PerLogin<WipeOutThierState> hunt;

int32_t HuntDaysUntil(int64_t time) {
  // Rounds up to whole days: 2 days and 1 hour give 2 + 1 = 3, exactly 2 days give 2, and
  // BeginTime itself gives 0. Division cuts towards zero, so a time less than a day before the
  // start gives 0 as well. BeginTime must have come with an activity answer first.
  const int64_t span = time - hunt->BeginTime;
  return static_cast<int32_t>(span / kDay + (span % kDay > 0));
}

Shared<WipeOutThierBossData> OwnTeamsBoss() {
  // There is no team to find until a boss answer has filled TeamDataList, so callers must expect
  // null even after a team is chosen.
  const auto team = Hunt::GetTeamDataByTeamID(hunt->MyTeamID);
  return team ? team->GetCurrentFightBoss() : nullptr;
}

void OpenHuntPanel(const PanelId<0>& id) {
  // Activity answers can arrive while the panel is already up, and it should not be opened a
  // second time.
  if (!IsLocalPanelOpen(id)) Open(id);
}

// The answer has all teams, whichever is asked for.
void AskForHuntBosses() { TumblingCGMessage::CG_Show_Tumbling_Boss_ILR(1, true); }

void GC_Tumbling_Fight_ILR(const Shared<GC_Tumbling_Fight_ILR_Msg>& msg) {
  Hunt::ReceiveWipeOutThierHitBossMsg(msg);
  // The hit's answer brings just its own damage; AttackCount and LastBossDamage are renewed by the
  // boss answer asked for here.
  AskForHuntBosses();
}

void GC_Tumbling_Item_ILR(const Shared<GC_Tumbling_Item_ILR_Msg>& msg) {
  // This check has to come first, or the general error display would get the code before the
  // item's own tip.
  if (msg->feedback == kHuntItemRefused) return Hunt::PopErrorCode(*msg);
  // True ends the handling here, so a refused item neither publishes a use nor asks for the
  // bosses.
  if (AnswerPorts::Get().ShowGCMessageError(msg->feedback)) return;
  Hunt::ReceiveWipeOutThierUseItemMsg(msg);
  AskForHuntBosses();
}

void GC_Tumbling_Draw_ILR(const Shared<GC_Tumbling_Draw_ILR_Msg>& msg) {
  // A failed draw goes to the screens as an event with its code, and the currency and the time of
  // the free draw stay as they were.
  if (msg->feedback != kSuccess) return Publish(EmDataType::WipeOutThierErrorCode, {msg->feedback});
  Hunt::ReceiveWipeOutThierLotteryMsg(msg);
  AskForHuntBosses();
}

// clang-format off
const AnswerHandlers kHuntHandlers{
    Hunt::ReceiveWipeOutThierActivityMsg, Hunt::ReceiveWipeOutThierSelectTeamMsg, Hunt::ReceiveWipeOutThierSettlementMsg,
    Hunt::ReceiveWipeOutThierBossMsg, GC_Tumbling_Fight_ILR, GC_Tumbling_Item_ILR, GC_Tumbling_Draw_ILR,
    Hunt::ReceiveWipeOutThierAwardRecordMsg, Hunt::ReceiveWipeOutThierHitBossRecordMsg, Hunt::ReceiveWipeOutThierShopMsg,
    Hunt::ReceiveWipeOutThierPersonRankMsg, Hunt::ReceiveWipeOutThierTeamRankMsg};
// clang-format on

const Registered<NumberedDots> kHuntShopDots{{EmRedPointType::WipeOutThierShop, 1, 7}};

}  // namespace

WipeOutThierState& WipeOutThierDataCenter::State() { return *hunt; }

void WipeOutThierDataCenter::ReceiveWipeOutThierActivityMsg(
    const Shared<GC_Show_Tumbling_Activity_ILR_Msg>& msg) {
  WipeOutThierState& state = State();
  state.MyTeamID = msg->teamId;
  // Without a team the player is sent to the entrance panel, and the rest of the message is
  // neither stored nor published.
  if (state.MyTeamID == 0) return OpenHuntPanel(panels::WipeOutThierInletPanel);
  // While the entrance panel is open the message is published but not stored, and the main panel
  // stays shut. The next activity answer that finds it closed fills the state.
  if (!IsLocalPanelOpen(panels::WipeOutThierInletPanel)) {
    state.CurrentActivityBossNum = msg->bossNum;
    state.LastShopOpenHpCondition = msg->lastBossHp;
    state.BeginTime = msg->beginTime;
    state.EndTime = msg->endTime;
    state.MyAbilityValue = msg->moneyAbility;
    state.FreeDrawCountOfDown = msg->freeLuckyDrawTime;
    // The pools are made anew from the message, so the choices CanLottery checks are those the
    // server has recorded.
    state.AwardDataList.clear();
    for (const auto& pool : ItemsOf(msg->activityItemList))
      state.AwardDataList.push_back(MakeShared<WipeOutThierAwardData>(pool));
    OpenHuntPanel(panels::WipeOutThierPanel);
  }
  Publish(EmDataType::WipeOutThierMainPanel, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierBossMsg(const Shared<GC_Show_Tumbling_Boss_ILR_Msg>& msg) {
  WipeOutThierState& state = State();
  state.AttackCount = msg->AttackCount;
  state.LastBossDamage = msg->damage;
  state.ItemListData = ItemsOf(msg->tumblingItemList);
  // This must be stored before the teams are built below: the constructor of each team looks up
  // its record here through GetServerTeamData, and would otherwise pick up the previous answer's.
  state.ServerTeamData = ItemsOf(msg->tumblingTeamDataList);
  state.TeamDataList.clear();
  // Every team of the table gets an entry, with or without a server record, so that all can be
  // listed.
  for (const auto& row : TumblingTeamTemplateVODataCenter::All())
    state.TeamDataList.push_back(MakeShared<WipeOutThierTeamData>(row));
  Publish(EmDataType::WipeOutThierBoss, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierHitBossMsg(const Shared<GC_Tumbling_Fight_ILR_Msg>& msg) {
  State().Damage = msg->damage;
  Publish(EmDataType::WipeOutThierAttackBoss, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierUseItemMsg(const Shared<GC_Tumbling_Item_ILR_Msg>& msg) {
  // Nothing is stored, as the item counts come in ItemListData with the boss answer that is asked
  // for next.
  Publish(EmDataType::WipeOutThierUseItem, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierLotteryMsg(const Shared<GC_Tumbling_Draw_ILR_Msg>& msg) {
  State().MyAbilityValue = msg->moneyAbility;
  State().FreeDrawCountOfDown = msg->freeLuckyDrawTime;
  // The same time serves the countdown and the red dot, so the two must be updated together.
  AskForDotAt(EmRedPointType::WipeOutThierFreeDraw, msg->freeLuckyDrawTime);
  Publish(EmDataType::WipeOutThierDraw, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierAwardRecordMsg(
    const Shared<GC_Tumbling_RewardRecord_ILR_Msg>& msg) {
  State().AccumulativeGainAwardList = ItemsOf(msg->rewardRecordList);
  Publish(EmDataType::WipeOutThierAccumulativeGain, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierHitBossRecordMsg(
    const Shared<GC_Tumbling_FightRecord_ILR_Msg>& msg) {
  State().HitRecordList = ItemsOf(msg->fightRecordList);
  Publish(EmDataType::WipeOutThierHitRecord, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierSelectTeamMsg(
    const Shared<GC_Tumbling_Choose_Team_ILR_Msg>& msg) {
  // OwnTeamsBoss looks up by this id, so its answers switch to the new team at once, from the
  // teams already held.
  State().MyTeamID = msg->teamId;
  Publish(EmDataType::WipeOutThierSelectTeam, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierShopMsg(const Shared<GC_Tumbling_Shop_Show_ILR_Msg>& msg) {
  // The records are replaced first, since UpdateServerData reads them from here. Each offer holds
  // on to its record, so without the loop it would go on counting purchases from the old one.
  // Offers built after this answer fetch their record in the constructor, so BuildShop may run
  // before or after it.
  State().ServerShopData.Replace(ItemsOf(msg->tumblingShopList));
  for (const auto& offer : State().ShopData) offer->UpdateServerData();
  Publish(EmDataType::WipeOutThierShop, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierPersonRankMsg(
    const Shared<GC_Tumbling_RoleRank_ILR_Msg>& msg) {
  // Personal ranks travel in the event alone; unlike the team ranks below, they are not kept in
  // the state.
  Publish(EmDataType::WipeOutThierPersonRank, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierTeamRankMsg(const Shared<GC_Tumbling_TeamRank_ILR_Msg>& msg) {
  State().TeamRankData = ItemsOf(msg->tumblingTeamRankList);
  Publish(EmDataType::WipeOutThierTeamRank, {msg});
}

void WipeOutThierDataCenter::ReceiveWipeOutThierSettlementMsg(
    const Shared<GC_Tumbling_SettlementStatus_Msg>& msg) {
  State().SettlementStatus = msg->settlementStatus;
  State().SettlementEndTime = msg->settlementCountDown;
  Publish(EmDataType::WipeOutThierSettlement, {msg});
}

void WipeOutThierDataCenter::PopErrorCode(const GC_Tumbling_Item_ILR_Msg& msg) {
  using enum WipeOutThierItemType;
  // Items 1 and 2 share a tip and 3 has its own; any other id shows none.
  const WipeOutThierItemType item{msg.itemId};
  if (item == Inspire || item == Conciliate) Toast("TumblingTips81");
  if (item == Lapidation) Toast("TumblingTips82");
}

void WipeOutThierDataCenter::BuildRankAwards() {
  WipeOutThierState& state = State();
  // Both lists are emptied first, so a repeated call does not double them. A row whose mode is
  // neither 1 nor 2 goes into neither.
  state.PersonRankAwardData.clear();
  state.TeamRankAwardData.clear();
  for (const auto& row : TumblingRewardTemplateVODataCenter::All()) {
    if (row.mode == kPersonalRanks)
      state.PersonRankAwardData.push_back(MakeShared<WipeOutThierRankAwardData>(row));
    if (row.mode == kTeamRanks) state.TeamRankAwardData.push_back(MakeShared<WipeOutThierRankAwardData>(row));
  }
}

void WipeOutThierDataCenter::BuildShop() {
  // A rebuild replaces the offers themselves. One that a screen still holds from before is no
  // longer reached by the loop in ReceiveWipeOutThierShopMsg.
  State().ShopData.clear();
  for (const auto& row : TumblingShopTemplateVODataCenter::All())
    State().ShopData.push_back(MakeShared<WipeOutThierShopData>(row));
}

bool WipeOutThierDataCenter::CanLottery() {
  // With no pools at all this is true, so it says something about choices only after an activity
  // answer has filled the list.
  return std::ranges::all_of(State().AwardDataList, [](const auto& pool) { return pool->IsSelectAward(); });
}

int32_t WipeOutThierDataCenter::GetActivityTotalDay() { return HuntDaysUntil(State().EndTime); }
int32_t WipeOutThierDataCenter::GetActivityCurrentDay() { return HuntDaysUntil(ServerNow()); }

std::vector<Shared<WipeOutThierShopData>> WipeOutThierDataCenter::GetShopDataByBossID(int32_t bossId) {
  // The shopType column holds the id of the boss to which the offer belongs.
  return Where(State().ShopData, [&](const auto& offer) { return offer->shopTemplate->shopType == bossId; });
}

Shared<TumblingTeamData> WipeOutThierDataCenter::GetServerTeamData(int32_t teamId) {
  return FirstWhere(State().ServerTeamData, [&](const auto& team) { return team->teamId == teamId; });
}

Shared<WipeOutThierTeamData> WipeOutThierDataCenter::GetTeamDataByTeamID(int32_t teamId) {
  return FirstWhere(State().TeamDataList, [&](const auto& team) { return team->GetTeamID() == teamId; });
}

std::vector<Shared<WipeOutThierTeamData>> WipeOutThierDataCenter::GetTeamListExceptTeamID(int32_t teamId) {
  return Where(State().TeamDataList, [&](const auto& team) { return team->GetTeamID() != teamId; });
}

int32_t WipeOutThierDataCenter::GetItemNum(int32_t itemId) {
  const auto held = FirstWhere(State().ItemListData, [&](const auto& item) { return item->id == itemId; });
  // An item missing from the server's list counts as none owned.
  return held ? held->ownCount : 0;
}

bool WipeOutThierDataCenter::JudgeEliminateFirstBoss() {
  const auto boss = OwnTeamsBoss();
  // Bosses are fought in the order of their ids, so a current id above the first means the first
  // is beaten. This needs the table's first row to have the lowest id.
  return boss && boss->GetBossID() > TumblingBossTemplateVODataCenter::All().front().id;
}

bool WipeOutThierDataCenter::IsThiefCaught(int32_t bossId) {
  const auto boss = OwnTeamsBoss();
  // The id is compared with the number of bosses, which works while ids count up from 1. With 5
  // bosses, id 6 is never caught.
  if (!boss || bossId > State().CurrentActivityBossNum) return false;
  // A team on boss 3 has caught 1 and 2. With ordinary hit points on boss 3, the last line then
  // gives false for 3, 4 and 5.
  if (bossId < boss->GetBossID()) return true;
  // No boss follows the last one, so its capture can't be seen from the ids. It is told by the
  // damage reaching the threshold from the activity answer.
  return boss->GetTotalHp() == kLastBossHp && State().LastBossDamage >= State().LastShopOpenHpCondition;
}

}  // namespace game
