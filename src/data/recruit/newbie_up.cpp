/*
 * Joins two server answers with the event's tables and keeps the result for the login. The init
 * answer carries times, draw count and chosen groups, and rebuilds the hero groups; the update
 * answer carries the likes and rebuilds the recommended line-ups with them. Choice, countdown and
 * opening are worked out from the stored init answer at each call, whereas likes are attached to
 * the line-ups when these are built. Each answer is stored before its lists are built and
 * published last, so listeners see a complete state.
 */
#include "data/recruit/newbie_up.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/functions.h"
#include "data/role/role_data_center.h"
#include "data/system/system_data_center.h"
#include "data_types/NewbieUpInit.h"
#include "data_types/NewbieUpUpdate.h"
#include "engine/text.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "framework/prefs/player_prefer_entries.h"
#include "protocol/answers.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "tables/rows/recruit.h"

namespace game {
namespace {

using NewbieLikes = GC_NewbieRecruit_Up_Agree_Info_Msg;

constexpr auto kNewbieHeroKind = static_cast<int32_t>(EItemType::Hero);

PerLogin<NewbieUpState> newbie_up;

const List<int32_t>& ChosenNewbieGroups() {
  return ItemsOf(newbie_up->newbieUpInitMsg ? newbie_up->newbieUpInitMsg->recruitUpSelectInfo : nullptr);
}

// The member pointer picks which list of the update answer is searched, so own and total likes
// share one lookup. Without an answer or an entry for the group the result is null.
Shared<NewbieRecruitSimpleNData> LikesOf(int32_t groupId,
                                         Shared<List<Shared<NewbieRecruitSimpleNData>>> NewbieLikes::*list) {
  if (!newbie_up->newbieUpUpdateMsg) return nullptr;
  return FirstWhere(ItemsOf((*newbie_up->newbieUpUpdateMsg).*list),
                    [=](const auto& likes) { return likes->lineUpId == groupId; });
}

const AnswerHandlers kNewbieUpHandlers{NewbieUpControl::OnReceiveNewbieUpMsg,
                                       NewbieUpControl::OnReceiveNewbieUpUpdateMsg};

// Ties the function's data check to the event's time window, not just to an answer having come.
const Registered<TopicFunction> kNewbieUpFunction{
    {.id = EmFunctionID::NewbieUp, .has_data = NewbieUpControl::CheckNewbieUpIsOpen}};

}  // namespace

int32_t NewbieUpHeroGroupData::GetID() const { return groupTemplate->id; }
// Asks the latest answer each time, so a group object obtained earlier still reports the current
// choice.
bool NewbieUpHeroGroupData::IsSelect() const { return NewbieUpControl::IsSelectHero(GetID()); }

std::vector<Shared<ItemInfo>> NewbieUpHeroGroupData::GetItemInfoList() const {
  std::vector<Shared<ItemInfo>> heroes;
  for (const int32_t id : {groupTemplate->heroID1, groupTemplate->heroID2}) {
    // An id of 0 or less marks an empty place: a group with heroID2 at 0 yields one hero.
    if (id <= 0) continue;
    ItemInfo& hero = *heroes.emplace_back(MakeShared<ItemInfo>());
    hero.itemType = kNewbieHeroKind;
    hero.itemId = id;
  }
  return heroes;
}

int32_t NewbieUpRecommendHeroGroupData::GetGroupID() const { return recommendTemplate->setID; }
std::string NewbieUpRecommendHeroGroupData::GetTitle() const { return TextOf(recommendTemplate->setName); }
std::string NewbieUpRecommendHeroGroupData::GetDescription() const {
  return TextOf(recommendTemplate->setDesc);
}

Rewards NewbieUpRecommendHeroGroupData::GetRewardList() const {
  Rewards heroes;
  for (const int32_t id : recommendTemplate->heroes()) heroes.push_back(Reward{kNewbieHeroKind, id, 1});
  return heroes;
}

NewbieUpState& NewbieUpControl::State() { return *newbie_up; }

void NewbieUpControl::OnReceiveNewbieUpMsg(const Shared<GC_Show_NewbieRecruit_Up_Info_Msg>& msg) {
  State().newbieUpInitMsg = msg;
  // The list is rebuilt, not updated, so a group held from before is no longer one of its entries.
  State().HeroGroupLists.clear();
  const auto rows = nbOnTrackHeroGroupTemplateVODataCenter::All();
  if (rows.empty()) LogError("NewbieUpControl InitHeroGroupData() tempArray is null.");
  for (const auto& row : rows) {
    // Rows of type 0 or below are not offered. A group keeps a pointer to its row, not a copy, so
    // the table rows must outlive this method.
    if (row.groupType > 0)
      State().HeroGroupLists.emplace_back(MakeShared<NewbieUpHeroGroupData>())->groupTemplate = &row;
  }
  Publish(EmDataType::NewbieUpInit, {msg});
}

void NewbieUpControl::OnReceiveNewbieUpUpdateMsg(const Shared<NewbieLikes>& msg) {
  // The likes fetched in the loop are read from this field, so storing the message later would
  // attach those of the previous answer.
  State().newbieUpUpdateMsg = msg;
  State().RecommendHeroGroupLists.clear();
  const auto rows = nbOnTrackRecommandSetTemplateVODataCenter::All();
  if (rows.empty()) LogError("NewbieUpControl InitRecommendHeroGroupData() tempArray is null.");
  for (const auto& row : rows) {
    auto& lineup =
        *State().RecommendHeroGroupLists.emplace_back(MakeShared<NewbieUpRecommendHeroGroupData>());
    lineup.recommendTemplate = &row;
    lineup.myPraiseData = GetMyPraiseData(row.setID);
    lineup.totalPraiseData = GetTotalPraiseData(row.setID);
  }
  Publish(EmDataType::NewbieUpUpdate, {msg});
}

// The log is only a notice: the caller still gets null and has to handle it.
Shared<GC_Show_NewbieRecruit_Up_Info_Msg> NewbieUpControl::GetInitMsg() {
  if (!State().newbieUpInitMsg) LogError("NewbieUpControl GetInitMsg() newbieUpInitMsg is null");
  return State().newbieUpInitMsg;
}

Shared<NewbieLikes> NewbieUpControl::GetUpdateMsg() {
  if (!State().newbieUpUpdateMsg) LogError("NewbieUpControl GetUpdateMsg() newbieUpUpdateMsg is null");
  return State().newbieUpUpdateMsg;
}

Ptr<const nbOnTrackConsTemplateVO> NewbieUpControl::GetConTemplate() {
  // The settings are taken from the row with id 1.
  const auto row = nbOnTrackConsTemplateVODataCenter::GetTemplateVO(1, true);
  if (!row) LogError("NewbieUpControl GetConTemplate() cons is null");
  return row;
}

bool NewbieUpControl::CheckNewbieUpIsOpen() {
  const auto& info = State().newbieUpInitMsg;
  const int64_t now = ServerNow();
  // Both bounds are exclusive, so the event is closed at the exact start and end times.
  return info && RoleDataCenter::IsFunctionOpened(EmFunctionID::NewbieUp) && info->startTime < now &&
         now < info->endTime;
}

bool NewbieUpControl::CheckCanPopPanel() {
  if (!BeginnersGuideLogic::IsPlayerFree() || !CheckNewbieUpIsOpen() || !SystemDataCenter::newDay())
    return false;
  // An entry that is empty or not a number counts as 0, a moment so long ago that the three days
  // are over.
  const int64_t declined_at =
      ParseNumber<int64_t>(PlayerPreferEntries::NewbieUpThreeDaysNoPop.Get()).value_or(0);
  // The flag is set by the exchange, which runs only after every other condition has passed; a
  // refusal for another reason therefore does not use up the login's one pop-up. Declined 71 hours
  // ago means no, 72 hours ago means yes.
  return ServerNow() - declined_at >= SeventyTowHours && !std::exchange(State().IsPopPanel, true);
}

int64_t NewbieUpControl::GetCountdown() {
  return State().newbieUpInitMsg ? State().newbieUpInitMsg->endTime - ServerNow() : 0;
}

int32_t NewbieUpControl::LengthInDays() {
  const auto& info = State().newbieUpInitMsg;
  const int64_t length = info ? info->endTime - info->startTime : 0;
  // Division drops the rest, so a remainder adds one day: 648,000,000 ms is 7 days and a half and
  // gives 8, while 604,800,000 ms gives exactly 7.
  return static_cast<int32_t>(length / OneDay + (length % OneDay > 0));
}

int32_t NewbieUpControl::GetRecruitCount() {
  return State().newbieUpInitMsg ? State().newbieUpInitMsg->recruitCount : 0;
}

int32_t NewbieUpControl::GetRemainCount() {
  const auto settings = GetConTemplate();
  // A limit of 50 with 20 draws made leaves 30. Before the init answer the count is 0, so the
  // whole limit remains; without settings the result is 0.
  return settings ? settings->summonLimit - GetRecruitCount() : 0;
}

// Also true before the init answer, since the list of chosen groups is then empty.
bool NewbieUpControl::HasChosenNoGroup() { return ChosenNewbieGroups().empty(); }
bool NewbieUpControl::IsSelectHero(int32_t id) { return Contains(ChosenNewbieGroups(), id); }

Shared<NewbieUpHeroGroupData> NewbieUpControl::GetCurrentSelectHero() {
  // A count of -1 marks the unlimited pool, where a group still listed as chosen must not be
  // reported. Otherwise the first chosen group in table order is returned, or null if there is
  // none.
  if (IsInfinityPool()) return nullptr;
  return FirstWhere(GetAllSelectHeroList(), [](const auto& group) { return group->IsSelect(); });
}

Shared<NewbieUpRecommendHeroGroupData> NewbieUpControl::GetRecommendHeroGroupData(int32_t groupId) {
  // Searches the line-ups built by the last update answer, so before that answer it finds nothing
  // and gives null.
  return FirstWhere(GetAllRecommendHeroList(),
                    [=](const auto& each) { return each->GetGroupID() == groupId; });
}

Shared<NewbieRecruitSimpleNData> NewbieUpControl::GetMyPraiseData(int32_t groupId) {
  return LikesOf(groupId, &NewbieLikes::myAgreeInfo);
}

Shared<NewbieRecruitSimpleNData> NewbieUpControl::GetTotalPraiseData(int32_t groupId) {
  return LikesOf(groupId, &NewbieLikes::agreeInfo);
}

}  // namespace game
