/*
 * Keeps the twin towers' climb for one login: the status message, a record for each chapter and
 * level row, the chapter rewards and the messages of the fights. The init message rebuilds the
 * records and links them; later answers patch the held data in place and publish it. Records are
 * found through the indexes of their tables, which works only while each list keeps its table's
 * order. EnterLevel clears the fights, incoming messages collect, and ReplayNextFight steps
 * through them. On-hook messages go straight on to a script.
 */
#include "data/twin_towers/double_tower_data_center.h"

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/dots/server_dots.h"
#include "data/has_base.h"
#include "data/items/holding.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data/pvp/pvp_data_center.h"
#include "data_types/DoubleClimbTowerBoxReward.h"
#include "data_types/DoubleClimbTowerBuyVit.h"
#include "data_types/DoubleClimbTowerChapterAward.h"
#include "data_types/DoubleClimbTowerInitData.h"
#include "engine/scene/node.h"
#include "enums/items.h"
#include "enums/modes.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "shell/script_entries.h"
#include "tables/by_column.h"
#include "tables/rows/pvp.h"
#include "tables/rows/twin_towers.h"

namespace game {
namespace {

using DoubleTower = DoubleClimbTowerDataCenter;
using TowerDifficulty = DoubleTowerDifficuTemplateVO;

constexpr std::string_view kOnHookScript = "DoubleTowerOnHookDataCenter";

PerLogin<DoubleTowerState> double_tower;

// The records stand in the order of their rows, so the tables' indexes find them too.
template <class Records, class Row>
EntryOf<Records> RecordOfRow(const Records& records, const Row* row) {
  // A row's distance from the start of its table is the index of its record: the third row gives
  // 2. So the row must lie in the table itself and not be a copy, and `records` must have been
  // built from the whole table without gaps.
  return row ? EntryAt(records, static_cast<int32_t>(row - DataCenter<Row>::All().data())) : nullptr;
}

template <class Records, class Row>
Records RecordsOfRows(const Records& records, std::span<const Row* const> rows) {
  Records found;
  for (const Row* row : rows) {
    // Rows for which no record is found are left out; the others keep their order.
    if (auto record = RecordOfRow(records, row)) found.push_back(std::move(record));
  }
  return found;
}

// Handed to the script unchanged; nothing of it is stored here. The same holds for the update
// below.
void GC_Show_Onhook_Info(const Shared<GC_Show_Onhook_Info_Msg>& msg) {
  ILRContext::CallStaticFunc(kOnHookScript, "ReceiveOnHookMsg", {msg});
}

void GC_Update_Onhook_Info(const Shared<GC_Update_Onhook_Info_Msg>& msg) {
  ILRContext::CallStaticFunc(kOnHookScript, "ReceiveUpdateOnHookMsg", {msg});
}

// No receiver reads the box answer, so it has no entry.
const AnswerHandlers kDoubleTowerHandlers{DoubleTower::ReceiveInitMsg, DoubleTower::ReceiveBuyVitMsg,
                                          DoubleTower::ReceiveChapterAwardMsg, GC_Show_Onhook_Info,
                                          GC_Update_Onhook_Info};

const FightRoute kDoubleTowerFights(EmPVPType::DoubleTower, [](const Shared<GC_PVP_Battle_Msg>& msg) {
  DoubleTower::ReceiveDoubleTowerFightMsg(msg);
  return true;
});

// Reads 0 until the first init message has arrived.
int64_t TowerStamina(int32_t) {
  const auto status = DoubleTower::GetInitMsg();
  return status ? status->physical : 0;
}
const Registered<Holding> kTowerStamina{{EItemType::DoubleTowerVit, kAsCell, TowerStamina}};

const Registered<ServerDot> kTwinTowerDots{
    {EmRedPointType::DoubleTower, 2, EmRedPointType::DoubleTowerChapterAward}};
// `DoubleTower1` is that of a box in the rooms: the number of DoubleTowerBox is also one of the game hall's
// gifts.
const Registered<NumberedDots> kTwinTowerBox{{EmRedPointType::DoubleTower, 1, 1}};

}  // namespace

DoubleTowerState& DoubleClimbTowerDataCenter::State() { return *double_tower; }

// The order matters: the message is stored first, both lists are built next, and only then does
// AssociatedData walk the finished chapters to link them. Publishing comes last, so receivers find
// everything in place.
void DoubleClimbTowerDataCenter::ReceiveInitMsg(const Shared<GC_Show_TeamClimb_Info_Msg>& msg) {
  State().InitMsg = msg;
  InitChapterData();
  InitAllLevelData();
  AssociatedData();
  Publish(EmDataType::DoubleClimbTowerInitData, {msg});
}

void DoubleClimbTowerDataCenter::ReceiveBuyVitMsg(const Shared<GC_Buy_TeamClimb_Physical_Msg>& msg) {
  // An answer that has no status to patch is dropped here, before the status is used.
  if (!HasBase(GetInitMsg(), *msg)) return;
  // This is the held init message itself, so TowerStamina and GetVitRecoverTime see the new values
  // at once. The whole status is published, not the answer.
  const auto status = GetInitMsg();
  status->physical = msg->physical;
  status->physicalBuyTime = msg->physicalBuyTime;
  status->lastPhysicalTime = msg->lastPhysicalTime;
  Publish(EmDataType::DoubleClimbTowerBuyVit, {status});
}

void DoubleClimbTowerDataCenter::ReceiveChapterAwardMsg(const Shared<GC_Show_Section_Reward_Msg>& msg) {
  State().ChapterAwardMsg = msg;
  // Without this, a chapter that the new message no longer lists would keep its old award.
  for (const auto& chapter : GetAlChapterList()) chapter->chapterAwardData = nullptr;
  for (const auto& award : ItemsOf(msg->teamClimbSectionReward)) {
    const auto chapter = GetChapterData(award->sectionId);
    // If a section comes twice, its first award stays, which agrees with the search in
    // GetChapterAwardData.
    if (chapter && !chapter->chapterAwardData) chapter->chapterAwardData = award;
  }
  Publish(EmDataType::DoubleClimbTowerChapterAward, {msg});
}

void DoubleClimbTowerDataCenter::ReceiveGetBoxAwardMsg(const Shared<GC_Fetch_Box_Reward_Msg>& msg) {
  if (!HasBase(GetInitMsg(), *msg)) return;
  GetInitMsg()->boxState = msg->boxState;
  Publish(EmDataType::DoubleClimbTowerBoxReward, {GetInitMsg()});
}

// Collects the messages of a level's fights and passes one on when enough are there. A report does
// not wait for others. Otherwise a first fight that was won waits until MAX_REPORT_NUM messages
// have come, while a lost one goes on alone. CurrentFightIndex picks the fight, which is the first
// one after ResetFightMsgList.
void DoubleClimbTowerDataCenter::ReceiveDoubleTowerFightMsg(const Shared<GC_PVP_Battle_Msg>& msg) {
  auto& fights = State().FightMsgList;
  fights.push_back(msg);
  const bool first_is_lost = fights.size() == 1 && msg->iswin == 0;  // then there is no second one
  if (!CurrentFight().IsReport() && fights.size() != MAX_REPORT_NUM && !first_is_lost) return;
  if (const auto fight = EntryAt(fights, State().CurrentFightIndex)) PvpDataCenter::SetPvpBattleInfo(*fight);
}

void DoubleClimbTowerDataCenter::InitChapterData() {
  DoubleTowerState& state = State();
  state.ChapterDataList.clear();
  // Each row gets a record, in table order and with none skipped, because RecordOfRow finds
  // records by the row's index.
  for (const auto& row : DoubleTowerChapteTemplateVODataCenter::All())
    state.ChapterDataList.push_back(MakeShared<DoubleTowerChapterData>(row));
  if (state.ChapterDataList.empty())
    return LogError("DoubleClimbTowerDataCenter InitChapterData() tempArray is null ");
  // The current chapter can be looked up only now, since GetChapterData reads the list that was
  // just filled.
  const auto level = GetLevelTemplate(GetCurrentLevelID());
  state.CurrentChapterData = level ? GetChapterData(level->chapter) : nullptr;
}

// Follows the same order as InitChapterData: the list is cleared, filled in table order, and only
// then used to find the current level.
void DoubleClimbTowerDataCenter::InitAllLevelData() {
  DoubleTowerState& state = State();
  state.AllLevelDataList.clear();
  for (const auto& row : DoubleTowerTemplateVODataCenter::All())
    state.AllLevelDataList.push_back(MakeShared<DoubleTowerLevelData>(row));
  if (state.AllLevelDataList.empty())
    return LogError("DoubleClimbTowerDataCenter InitAllLevelData() tempArray is null ");
  state.CurrentLevelData = GetLevelData(GetCurrentLevelID());
}

void DoubleClimbTowerDataCenter::AssociatedData() {
  for (const auto& chapter : GetAlChapterList()) {
    chapter->SetLevelListData();
    chapter->SetChapterAwardData();
  }
}

// A lastPhysicalTime of 1000 and a powerTime of 300 leave 200 when the server's time is 1100. The
// result is not held at 0, so it turns negative once that moment has passed. Without a status or
// constants it is 0.
int64_t DoubleClimbTowerDataCenter::GetVitRecoverTime() {
  const auto constants = GetInitMsg() ? GetConstantTemplate() : nullptr;
  return constants ? GetInitMsg()->lastPhysicalTime + constants->powerTime - ServerNow() : 0;
}

Ptr<const DoubleTowerConstantTemplateVO> DoubleClimbTowerDataCenter::GetConstantTemplate() {
  const auto row = DoubleTowerConstantTemplateVODataCenter::GetTemplateVO(1, false);
  if (!row) LogError("DoubleClimbTowerDataCenter GetConstantTemplate() constantTem is null");
  return row;
}

// This lookup and those below it can come back null for an unknown id, so the result has to be
// tested, as GetChapterLevelName does.
Ptr<const DoubleTowerTemplateVO> DoubleClimbTowerDataCenter::GetLevelTemplate(int32_t levelId) {
  return RowLoggedOnce<DoubleTowerTemplateVO>(levelId);
}

Ptr<const DoubleTowerChapteTemplateVO> DoubleClimbTowerDataCenter::GetChapterTemplate(int32_t chapterId) {
  return RowLoggedOnce<DoubleTowerChapteTemplateVO>(chapterId);
}

Ptr<const TowerDifficulty> DoubleClimbTowerDataCenter::GetDifficultTemplate(int32_t difficultId) {
  return RowLoggedOnce<TowerDifficulty>(difficultId);
}

Ptr<const DoubleTowerSpeciallyTemplateVO> DoubleClimbTowerDataCenter::GetBuffTemplate(int32_t buffId) {
  return RowLoggedOnce<DoubleTowerSpeciallyTemplateVO>(buffId);
}

Ptr<const DoubleTowerAutoTemplateVO> DoubleClimbTowerDataCenter::GetDifficultRewardTemplate(int32_t boxId) {
  return RowLoggedOnce<DoubleTowerAutoTemplateVO>(boxId);
}

Ptr<const DoubleTowerRobotTemplateVO> DoubleClimbTowerDataCenter::GetDoubleTowerRobotTemplate(
    int32_t robotId) {
  return RowLoggedOnce<DoubleTowerRobotTemplateVO>(robotId);
}

Ptr<const RobotHeroTemplateVO> DoubleClimbTowerDataCenter::GetRobotHeroTemplate(int32_t robotId) {
  return RowLoggedOnce<RobotHeroTemplateVO>(robotId);
}

// The team decides which column is compared with whichSlot: teamNum1 for team 1, teamNum2 for team
// 2. Other team numbers give null.
Ptr<const TowerDifficulty> DoubleClimbTowerDataCenter::GetDifficultTemplateByTeam(int32_t whichTeam,
                                                                                  int32_t whichSlot) {
  if (whichTeam == 1) return FirstBy<&TowerDifficulty::teamNum1>(whichSlot);
  return whichTeam == 2 ? FirstBy<&TowerDifficulty::teamNum2>(whichSlot) : nullptr;
}

// Goes from the id to the table row and from there to the record, so the list of records is never
// searched. An id without a row gives null.
Shared<DoubleTowerChapterData> DoubleClimbTowerDataCenter::GetChapterData(int32_t chapterId) {
  return RecordOfRow(GetAlChapterList(), FirstBy<&DoubleTowerChapteTemplateVO::ID>(chapterId).Get());
}

Shared<DoubleTowerLevelData> DoubleClimbTowerDataCenter::GetLevelData(int32_t levelId) {
  return RecordOfRow(GetAllLevelList(), FirstBy<&DoubleTowerTemplateVO::ID>(levelId).Get());
}

DoubleTower::Chapters DoubleClimbTowerDataCenter::GetChapterDataList(int32_t difficuleLevel) {
  return RecordsOfRows(GetAlChapterList(), AllBy<&DoubleTowerChapteTemplateVO::difficultyLv>(difficuleLevel));
}

// A level's difficulty is taken from its chapter, so the levels are checked one by one through
// GetChapterData. Those whose chapter has no record are left out.
DoubleTower::Levels DoubleClimbTowerDataCenter::GetLevelDataListByDifficult(int32_t difficuleLevel) {
  return Where(GetAllLevelList(), [&](const auto& level) {
    const auto chapter = GetChapterData(level->GetChapterID());
    return chapter && chapter->GetCurrentDifficultLevel() == difficuleLevel;
  });
}

DoubleTower::Levels DoubleClimbTowerDataCenter::GetLevelDataList(int32_t chapterId) {
  return RecordsOfRows(GetAllLevelList(), AllBy<&DoubleTowerTemplateVO::chapter>(chapterId));
}

// Makes new records on every call, unlike the chapters and levels, which are held in the state.
std::vector<Shared<DoubleTowerDifficultData>> DoubleClimbTowerDataCenter::GetDifficultList() {
  std::vector<Shared<DoubleTowerDifficultData>> list;
  for (const auto& row : DataCenter<TowerDifficulty>::All())
    list.push_back(MakeShared<DoubleTowerDifficultData>(row));
  return list;
}

std::vector<Shared<DoubleTowerDifficultShowData>> DoubleClimbTowerDataCenter::GetDifficultChaterDataList() {
  std::vector<Shared<DoubleTowerDifficultShowData>> list;
  // Without a current level there is no difficulty to measure against, so the list stays empty.
  if (!GetCurrentLevelData()) return list;
  const int32_t reached = GetCurrentLevelData()->GetCurrentDifficultLevel();
  for (const auto& row : DataCenter<TowerDifficulty>::All()) {
    // The IDs serve as the order of the difficulties: with 3 reached, rows 1, 2 and 3 are listed
    // and row 4 is not.
    if (row.ID <= reached) list.push_back(MakeShared<DoubleTowerDifficultShowData>(row));
  }
  return list;
}

std::map<int32_t, DoubleTower::Chapters> DoubleClimbTowerDataCenter::GetDifficultChaterDataDic() {
  std::map<int32_t, Chapters> chapters;
  // Inherits the limit of the list, so difficulties not yet reached have no key. If an ID came
  // twice, emplace would keep the first entry.
  for (const auto& shown : GetDifficultChaterDataList())
    chapters.emplace(shown->difficultTemplate->ID, shown->chapterList);
  return chapters;
}

// Null both before the first award message and when that message has no entry for the chapter.
Shared<TeamClimbSectionRewardNData> DoubleClimbTowerDataCenter::GetChapterAwardData(int32_t chapterId) {
  if (!State().ChapterAwardMsg) return nullptr;
  return FirstWhere(ItemsOf(State().ChapterAwardMsg->teamClimbSectionReward),
                    [&](const auto& award) { return award->sectionId == chapterId; });
}

std::string DoubleClimbTowerDataCenter::GetChapterLevelName(int32_t levelId) {
  const auto level = GetLevelTemplate(levelId);
  const auto chapter = level ? GetChapterTemplate(level->chapter) : nullptr;
  // A difficultyLv of 2 and a checkpoint of 5 give "2-5". The first number is the chapter's
  // difficulty, not its ID.
  return chapter ? Join(chapter->difficultyLv, "-", level->checkpoint) : "";
}

// The index points into the list, so the two have to be reset together.
void DoubleClimbTowerDataCenter::ResetFightMsgList() {
  State().CurrentFightIndex = 0;
  State().FightMsgList.clear();
}

// Notes the difficulty and the team types before the fights, because an init message that arrives
// later replaces the current level. TakeAscent compares the noted difficulty, and CurrentTeamType
// reads the team types. Old fights are cleared even when there is no current level.
void DoubleClimbTowerDataCenter::EnterLevel() {
  ResetFightMsgList();
  const auto level = GetCurrentLevelData();
  if (!level) return;
  State().CacheDifficultID = level->GetCurrentDifficultLevel();
  State().LevelTeamType = {level->towerTemplate->teamType1, level->towerTemplate->teamType2};
}

// Reports a change of difficulty once. With 2 noted and 3 current it returns true and sets the
// note to 0, which stands for none, so the next call returns false. While the difficulty is
// unchanged the note is kept for a later call.
bool DoubleClimbTowerDataCenter::TakeAscent() {
  const auto level = GetCurrentLevelData();
  const int32_t before = State().CacheDifficultID;
  if (!level || before == 0 || before == level->GetCurrentDifficultLevel()) return false;
  State().CacheDifficultID = 0;
  return true;
}

// Reading the flag also clears it, so one click counts for one reading.
bool DoubleClimbTowerDataCenter::TakeSkipAll() { return std::exchange(State().IsClickAllSkip, false); }

void DoubleClimbTowerDataCenter::ReplayNextFight() {
  // The index moves before the lookup, so the first call after a reset takes the second fight. It
  // moves on even if no further fight is held.
  if (const auto fight = EntryAt(GetFightMsgList(), ++State().CurrentFightIndex))
    PvpDataCenter::SetPvpBattleInfo(*fight);
}

// A report gives 0. Otherwise the fight's index picks the type: the first fight has teamType1 and
// the second teamType2, as EnterLevel stored them.
int32_t DoubleClimbTowerDataCenter::CurrentTeamType() {
  return CurrentFight().IsReport() ? 0 : EntryAt(State().LevelTeamType, State().CurrentFightIndex);
}

}  // namespace game
