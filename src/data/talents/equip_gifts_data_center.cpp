/*
 * Holds the equipment talents of the player and of another player being looked at, and supports
 * decomposing and compounding. Server answers fill or update the nodes, after which the study
 * timer, the listeners and the red dots follow. ShowType picks the list that the Shown functions
 * read, while upgrade checks and attribute totals stay with the player's own. The decompose screen
 * gets numbered pieces from the bag and keeps its selection in the same per-login state. Recipes
 * are read straight from their table.
 */
#include "data/talents/equip_gifts_data_center.h"

#include "core/lifetime.h"
#include "data/bag/bag_data_center.h"
#include "data/dots/dots.h"
#include "data/dots/means_dots.h"
#include "data/items/item_info.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/under_way.h"
#include "data_types/EquipGiftsDecompose.h"
#include "data_types/EquipGiftsInit.h"
#include "data_types/EquipGiftsUpdate.h"
#include "enums/functions.h"
#include "framework/ui_context.h"
#include "panels/EquipmentDecomposRewardPanel.h"
#include "panels/EquipmentTalentPanel.h"
#include "protocol/answers.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"

namespace game {
namespace {

using TalentNodes = EquipGiftsDataCenter::Nodes;

constexpr int32_t kTalentGroups[] = {1, 2, 3, 4};
constexpr int32_t kOthersTalents = 1;
constexpr int32_t kMaxListedPieces = 100'000;  // whatever counts the server claims

// The two lists are separate, so that looking at someone else leaves the player's own talents in
// place for the timer and the totals.
struct TalentState : EquipGiftsDataCenter::Screens {
  TalentNodes own, other;
  UnderWay asking;
};
PerLogin<TalentState> talents;

// Gives the first node whose key matches, or null. The projection may be a plain function or a
// pointer to a member function, since std::invoke takes both.
template <class Key, class Projection>
Shared<EquipGiftsNodeData> NodeWith(const TalentNodes& nodes, Key key, Projection key_of) {
  const auto found =
      std::ranges::find(nodes, key, [&](const auto& node) { return std::invoke(key_of, *node); });
  return found == nodes.end() ? nullptr : *found;
}

int32_t TalentTypeOf(const EquipGiftsNodeData& node) { return node.serverData->talentType; }

// Each group has to reach the number by itself: with 30 asked for, levels of 40, 40, 40 and 29 are
// not enough. Without row 1 the answer is false.
bool AllGroupsReach(int32_t talentConsTemplateVO::*level) {
  const auto row = talentConsTemplateVODataCenter::GetTemplateVO(1, true);
  return row && std::ranges::all_of(kTalentGroups, [&](int32_t group) {
           return EquipGiftsDataCenter::ShownLevels(group) >= (*row).*level;
         });
}

void CheckTalentDots() {
  // No tab is marked while a talent is being studied or another player is shown. The first test
  // also makes sure that ShownStudy looks at the player's own list here.
  const bool free = talents->ShowType != kOthersTalents && !EquipGiftsDataCenter::ShownStudy();
  for (const int32_t group : kTalentGroups)
    SetDot(Join("EquipGiftsPage", group), free && EquipGiftsDataCenter::JudgeCanUpgradeGiftsTab(group));
}

// At its end the server is asked what has become of it, wherever the player is. A screen that counts it down
// has a moment to celebrate first.
void FollowStudy() {
  constexpr char kStudyTimer[] = "TalentStudy";
  constexpr int64_t kFlourish = 800;  // milliseconds
  const auto studied =
      NodeWith(talents->own, EquipGiftsLearnState::Learning, &EquipGiftsNodeData::GetLearnState);
  // With nothing being studied, a timer left from an earlier study must not fire.
  if (!studied) return StopLoginTimer(kStudyTimer);
  // The closure holds a share of the node, so it stays alive even if a new list replaces this one
  // before the timer ends.
  AskAtEnd(kStudyTimer, Deadline::At(studied->GetLearnEnd().End() + kFlourish),
           [studied] { EquipGiftsDataCenter::AskForState(*studied); });
}

// This has to run before the node takes the new record, or the levels would be equal and nothing
// would be shown. A talent not known yet gives no message, which keeps the first list after login
// quiet.
void TellOfNewLevel(const Shared<EquipTalentData>& record) {
  const auto known = NodeWith(talents->own, record->talentType, TalentTypeOf);
  if (known && record->talentLv > known->GetCurrentLevel())
    Toast("talentTips97", known->GetName(), record->talentLv);
}

void ReceiveEquipGiftsInitMsg(const Shared<GC_Show_Equip_Talent_Msg>& msg) {
  const bool others = msg->type == kOthersTalents;
  talents->ShowType = msg->type;
  // The study time is the player's own, so another player's answer leaves it alone.
  if (!others) talents->CurrentLearnTotalTime = msg->studyTime;
  TalentNodes nodes;
  for (const auto& record : ItemsOf(msg->equipTalentList)) {
    if (!others) TellOfNewLevel(record);
    nodes.push_back(MakeShared<EquipGiftsNodeData>(record));
  }
  std::ranges::stable_sort(nodes, {}, [](const auto& node) { return TalentTypeOf(*node); });
  // An empty answer about the player keeps the nodes already held, while an empty one about
  // another player clears the list, so that the talents of whoever was viewed before do not
  // remain.
  if (others || !nodes.empty()) (others ? talents->other : talents->own) = std::move(nodes);
  FollowStudy();
  Publish(EmDataType::EquipGiftsInit, {msg});
  // The panel opens after the new list is in place; one that is already open relies on the event
  // above.
  if (others && !UIPanelManagerLocal::Instance().IsPanelOpen(panels::EquipmentTalentPanel))
    Open(panels::EquipmentTalentPanel);
  EquipGiftsDataCenter::HandleRedPoint();
}

void PopUseSpeedItemSpecial(int32_t useId, int32_t count) {
  if (const auto row = talentSpeedTemplateVODataCenter::GetTemplateVO(useId, false))
    Toast("talentTips68", GetCommonItemInfo(row->type, row->itemId).myName, count);
}

// Unlike the full answer, this one changes nodes in place and touches just the player's own.
// Records of talents that are not in the list are passed over, and ShowType stays as it was.
void ReceiveEquipGiftsUpdateMsg(const Shared<GC_Update_Talent_Info_Msg>& msg) {
  talents->MessageType = EquipGiftsMessageType{msg->type};
  talents->CurrentLearnTotalTime = msg->studyTime;
  if (talents->MessageType == EquipGiftsMessageType::UseSpeedItemSpecial)
    PopUseSpeedItemSpecial(msg->useId, msg->useCount);
  if (talents->MessageType == EquipGiftsMessageType::SpeedLearn) Toast("talentTips67");
  for (const auto& record : ItemsOf(msg->equipTalentList)) {
    TellOfNewLevel(record);
    if (const auto node = NodeWith(talents->own, record->talentType, TalentTypeOf)) node->UpdateData(record);
  }
  FollowStudy();
  Publish(EmDataType::EquipGiftsUpdate, {msg});
  EquipGiftsDataCenter::HandleRedPoint();
}

void ReceiveEquipGiftsDecomposeMsg(const Shared<GC_Equip_Resolve_Msg>& msg) {
  Open(panels::EquipmentDecomposRewardPanel, Rewards(msg->fixedRewardList).ToRewardData(),
       Rewards(msg->randomRewardList).ToRewardData());
  Publish(EmDataType::EquipGiftsDecompose, {msg});
}

const AnswerHandlers kTalentHandlers{ReceiveEquipGiftsInitMsg, ReceiveEquipGiftsUpdateMsg,
                                     ReceiveEquipGiftsDecomposeMsg};

const Registered<DotOfMeans> kTalentDots{{CheckTalentDots}};
const Registered<TopicFunction> kTalentFunction{
    {.id = EmFunctionID::EquipGifts,
     .opened = [] { EquiptalentCGMessage::CG_Show_Equip_Talent(false); },
     .has_city_dot = true}};

}  // namespace

EquipGiftsDataCenter::Screens& EquipGiftsDataCenter::State() { return *talents; }

const TalentNodes& EquipGiftsDataCenter::ShownTalents() {
  return talents->ShowType == kOthersTalents ? talents->other : talents->own;
}

Shared<EquipGiftsNodeData> EquipGiftsDataCenter::ShownTalent(int32_t typeId) {
  return NodeWith(ShownTalents(), typeId, TalentTypeOf);
}

Shared<EquipGiftsNodeData> EquipGiftsDataCenter::ShownStudy() {
  return NodeWith(ShownTalents(), EquipGiftsLearnState::Learning, &EquipGiftsNodeData::GetLearnState);
}

// The list is copied before filtering, so the shown nodes keep their order by type. The copies
// share the nodes themselves.
TalentNodes EquipGiftsDataCenter::ShownQueue() {
  TalentNodes queue = ShownTalents();
  std::erase_if(queue,
                [](const auto& node) { return node->GetLearnState() != EquipGiftsLearnState::QueueUp; });
  std::ranges::stable_sort(queue, {}, [](const auto& node) { return node->GetQueueUpID(); });
  return queue;
}

int32_t EquipGiftsDataCenter::ShownLevels(int32_t group) {
  int32_t sum = 0;
  for (const auto& node : ShownTalents()) sum += node->GetGroupType() == group ? node->GetCurrentLevel() : 0;
  return sum;
}

bool EquipGiftsDataCenter::EquipGiftsTotalLevelExceed30() {
  return AllGroupsReach(&talentConsTemplateVO::showNeedNum1);
}
bool EquipGiftsDataCenter::EquipGiftsTotalLevelExceed70() {
  return AllGroupsReach(&talentConsTemplateVO::showNeedNum2);
}

// Adds up one attribute over the learned talents of the shown player. The result is empty, not
// zero, if none of them gives it. The display kind is the first one above zero: kinds 0 and 2 with
// values 5 and 3 give kind 2 and value 8.
std::optional<TalentBonus> EquipGiftsDataCenter::ShownBonus(int32_t attrNum) {
  std::optional<TalentBonus> total;
  for (const auto& node : ShownTalents()) {
    const auto bonus = node->GetCurrentLevel() > 0 ? node->GetAttributeBonusValue(attrNum) : std::nullopt;
    if (!bonus) continue;
    const TalentBonus before = total.value_or(TalentBonus());
    total = {before.displayKind > 0 ? before.displayKind : bonus->displayKind, before.value + bonus->value};
  }
  return total;
}

TalentBonuses EquipGiftsDataCenter::GetTotalAttributeBonusByGroupType(int32_t groupType) {
  TalentBonuses totals;
  for (const auto& node : talents->own) {
    if (node->GetCurrentLevel() > 0 && node->GetGroupType() == groupType) node->AddAttributeBonus(totals);
  }
  return totals;
}

// A single talent has to meet all the conditions at once; one with its conditions met and another
// with enough items do not add up to a yes.
bool EquipGiftsDataCenter::JudgeCanUpgradeGiftsTab(int32_t groupType) {
  return std::ranges::any_of(talents->own, [groupType](const auto& node) {
    return node->GetGroupType() == groupType && !node->IsFullLevel() && node->JudgeConditionEnough() &&
           node->JudgeLearnItemNumEnough();
  });
}

int32_t EquipGiftsDataCenter::GetQueueUpNum() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  // Without a row for the player's VIP level there are no places in the queue.
  return vip ? vip->talentNum : 0;
}

void EquipGiftsDataCenter::AskForState(const EquipGiftsNodeData& node) {
  const int32_t talent = TalentTypeOf(node);
  // Requests are tracked by talent type, though the message names the talent by its id. While one
  // is under way, a second call for the same type does nothing.
  if (talents->asking.Has(talent)) return;
  EquiptalentCGMessage::CG_Study_Talent(node.serverData->talentId,
                                        static_cast<int32_t>(EquipGiftsMessageType::UpdateLearn), true,
                                        talents->asking.Begin(talent));
}

void EquipGiftsDataCenter::HandleRedPoint() { TouchDots(CheckTalentDots); }

// Turns each stack into single pieces that can be picked one by one. The numbers start at 1 and
// run on across stacks: stacks of 3 and 2 give 1 to 3 and 4 to 5. They are given before sorting,
// so they follow the bag's order and not the list's. Pieces compare by this number alone, so a
// selection belongs to the list it was picked from.
std::vector<EquipGiftsPackEquipData> EquipGiftsDataCenter::GetPackEquipDatas() {
  std::vector<EquipGiftsPackEquipData> pieces;
  int32_t listed = 0;
  for (const auto& entry : BagDataCenter::GetEquipsNotInHero()) {
    // Equipment whose row has 0 here is left out.
    if (entry->equipTemplateVO->decompose == 0) continue;
    // The limit holds for all stacks together, since the running number is never reset.
    for (int32_t i = 0; i < entry->equipBagInfo->count && listed < kMaxListedPieces; ++i)
      pieces.push_back({entry, ++listed});
  }
  std::ranges::stable_sort(pieces, {},
                           [](const auto& piece) { return piece.equipData->equipTemplateVO->equipID; });
  return pieces;
}

bool EquipGiftsDataCenter::IsContain(const EquipGiftsPackEquipData& data) {
  return std::ranges::count(talents->SelectDataList, data) > 0;
}

void EquipGiftsDataCenter::AddEquipPackData(const EquipGiftsPackEquipData& data) {
  // A piece is selected at most once, however often it is added.
  if (!IsContain(data)) talents->SelectDataList.push_back(data);
}

// The piece is taken by value, because a caller may pass an element of the selection itself, which
// std::erase could overwrite while it is still comparing.
void EquipGiftsDataCenter::RemoveEquipPackData(EquipGiftsPackEquipData data) {
  std::erase(talents->SelectDataList, data);
}

// The table cannot be reordered, so pointers to its rows are sorted instead. Rows with equal order
// keep their place in the table.
std::vector<const talentItemTemplateVO*> EquipGiftsDataCenter::GetCompoundDataList() {
  std::vector<const talentItemTemplateVO*> recipes;
  for (const auto& row : talentItemTemplateVODataCenter::All()) recipes.push_back(&row);
  std::ranges::stable_sort(recipes, {}, &talentItemTemplateVO::order);
  return recipes;
}

// The search follows the sorted list, so if several recipes make the same item, the one with the
// lowest order is found.
Ptr<const talentItemTemplateVO> EquipGiftsDataCenter::GetCompoundData(int32_t itemId) {
  const auto recipes = GetCompoundDataList();
  const auto found = std::ranges::find(recipes, itemId, &talentItemTemplateVO::evoID);
  return found == recipes.end() ? nullptr : *found;
}

// An item counts whether it goes into a recipe or comes out of one.
bool EquipGiftsDataCenter::JudgeIsTalentPieces(int32_t itemId) {
  return std::ranges::any_of(talentItemTemplateVODataCenter::All(), [itemId](const auto& row) {
    return row.originalID == itemId || row.evoID == itemId;
  });
}

}  // namespace game
