/*
 * Mirrors the player's progress through the outposts and builds from it the chapters that the
 * screens show. Both server messages first store the cleared levels and then go through
 * SetHymnProgress, which rebuilds the chapters up to the current one; the order matters, since
 * each level looks up its record there. Fights and replays note their level before the request
 * leaves. The queries read the same state, which lasts for one login, and the flags for news are
 * cleared as they are taken.
 */
#include "data/battle_hymn/lost_battle_hymn_data_center.h"

#include <algorithm>
#include <utility>

#include "core/lifetime.h"
#include "data/formation/common_formation.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/publish.h"
#include "data/pvp/fight.h"
#include "data/pvp/robot_heroes.h"
#include "data_types/LostBattleHymnInitData.h"
#include "data_types/LostBattleHymnUpdateData.h"
#include "enums/battle.h"
#include "panels/UILostBattleHymnPanel.h"
#include "protocol/answers.h"
#include "protocol/pvp.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/battle_hymn.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

using Hymn = LostBattleHymnDataCenter;

constexpr int32_t kHymnFunction = 201;
constexpr int32_t kFightOutpost = 3;  // the request's state
constexpr int32_t kNoNextOutpost = -1;
constexpr int32_t kOutpostRewardWaits = 1;

PerLogin<LostBattleHymnState> hymn;

Ptr<const elegyOutpostTemplateVO> OutpostRow(int32_t levelId) {
  return FirstBy<&elegyOutpostTemplateVO::ID>(levelId);
}

int32_t FirstHeroOfOutpostRobot(int32_t robotId) {
  const auto robot = Hymn::GetElegyRobotData(robotId);
  return robot ? HeroOfRobot(robot->hero1) : 0;
}

Shared<OneLevelData> LevelOf(const elegyOutpostTemplateVO& row) {
  using enum OutpostState;
  const auto level = MakeShared<OneLevelData>();
  level->levelData = &row;
  level->levelRewardData = Hymn::GetLevelRewardData(row.ID);
  const int32_t current = hymn->CurrentLevelID;
  // With level 7 current, 6 is Won and 8 is NotOpen; 7 itself is Current, or Won if it is the last
  // outpost and already has its record.
  level->state = row.ID > current ? NotOpen : row.ID == current && !Hymn::AreAllWon() ? Current : Won;
  return level;
}

void SetHymnProgress(int32_t level, const Shared<MineralMaster>& robot) {
  robot->heroBeanList->clear();
  // The name arrives as a text key and is replaced in place, so the same robot must not pass
  // through here twice.
  robot->roleName = Localization::Get(robot->roleName);
  hymn->CurrentRobotData = robot;
  // Set before the loop, because CurrentChapter and LevelOf both read it.
  hymn->CurrentLevelID = level;
  hymn->AllChapterData.clear();
  // Chapters are added in the order of their ids from 1, so chapter 3 lies at index 2, and the
  // lookups below count on that. An unknown current level gives chapter 0 and leaves the list
  // empty.
  for (int32_t id = 1; id <= Hymn::CurrentChapter(); ++id) {
    const auto& chapter = hymn->AllChapterData.emplace_back(MakeShared<OneChpaterData>());
    chapter->chapterData = Hymn::GetChapterData(id);
    for (const auto* row : AllBy<&elegyOutpostTemplateVO::passagesID>(id))
      chapter->levelList.push_back(LevelOf(*row));
  }
}

// The book opens with this level afterwards, unless the fight is refused.
RequestEnded BeginHymnFight(int32_t level, std::string report) {
  // If level 4 was noted and the fight for 5 is refused, the callback puts 4 back, not 0.
  const int32_t before = std::exchange(hymn->foughtLevel, level);
  return BeginFight({.type = BattleType::LOSTBATTLEHYMN,
                     .back = {.panel = panels::UILostBattleHymnPanel, .function = kHymnFunction},
                     .report = std::move(report)},
                    [before] { hymn->foughtLevel = before; });
}

const AnswerHandlers kHymnHandlers{Hymn::ReceiveLostBattleHymnData, Hymn::ReceiveLostBattleHymnUpdateData};

}  // namespace

Shared<List<Shared<RewardData>>> OneLevelData::GetRewardData() const {
  if (levelRewardData) return levelRewardData->rewardList;
  return levelData ? Hymn::GetRewardListFromTemplate(levelData->rewardID) : Rewards().ToRewardData();
}

LostBattleHymnState& LostBattleHymnDataCenter::State() { return *hymn; }

void LostBattleHymnDataCenter::ReceiveLostBattleHymnData(const Shared<GC_Request_Elegy_Msg>& msg) {
  State().AllLevelData.Replace(ItemsOf(msg->elegyHistoryBeanList));
  SetHymnProgress(msg->nowPassId, msg->monster);
  Publish(EmDataType::LostBattleHymnInitData);
}

void LostBattleHymnDataCenter::ReceiveLostBattleHymnUpdateData(const Shared<GC_Update_Elegy_Msg>& msg) {
  // Read before the progress moves, as CurrentChapter follows CurrentLevelID. Going from chapter 2
  // to 3 sets the flag, a step within chapter 2 does not.
  const int32_t old_chapter = CurrentChapter();
  State().AllLevelData.Upsert(msg->elegyHistoryBean);
  SetHymnProgress(msg->nowPassId, msg->monster);
  State().OpenNewChapter = old_chapter < CurrentChapter();
  Publish(EmDataType::LostBattleHymnUpdateData, {msg->elegyHistoryBean});
}

void LostBattleHymnDataCenter::Fight(int32_t levelId) {
  ElegyCGMessage::CG_Request_Elegy(kFightOutpost, levelId,
                                   CommonFormation::GetFormation(CommonFormation::PVPClimbTowerTag), true,
                                   BeginHymnFight(levelId, {}));
}

void LostBattleHymnDataCenter::Replay(int32_t levelId, const ElegyVideoBean& video) {
  constexpr int32_t kHymnReport = 62;
  PvpCGMessage::CG_PVP_Battle_Report_Other(video.roleId, kHymnReport, video.videoId, true,
                                           BeginHymnFight(levelId, std::to_string(video.videoId)));
}

// The flag starts out false, so the first call sets it and returns true, and later ones return
// false until RemoveAllData resets the state.
bool LostBattleHymnDataCenter::TakeFirstLook() { return !std::exchange(State().OpenDetailPanelFlag, true); }
LostBattleHymnDataCenter::News LostBattleHymnDataCenter::TakeNews() {
  return {std::exchange(State().IsLevelWin, false), std::exchange(State().OpenNewChapter, false)};
}

int32_t LostBattleHymnDataCenter::GetChapterID(int32_t levelId) {
  const auto row = OutpostRow(levelId);
  return row ? row->passagesID : 0;
}

Ptr<const elegyPassagesTemplateVO> LostBattleHymnDataCenter::GetChapterData(int32_t chapterId) {
  return FirstBy<&elegyPassagesTemplateVO::ID>(chapterId);
}

std::string LostBattleHymnDataCenter::GetRobotName(int32_t levelId) {
  const auto row = OutpostRow(levelId);
  return row ? TextOf(row->outpostName) : "";
}

Ptr<const ElegyRobotTemplateVO> LostBattleHymnDataCenter::GetElegyRobotData(int32_t robotId) {
  return FirstBy<&ElegyRobotTemplateVO::ID>(robotId);
}

Ptr<const HeroTemplateVO> LostBattleHymnDataCenter::GetHeroData(int32_t robotId) {
  return HeroTemplateVODataCenter::GetTemplateVO(FirstHeroOfOutpostRobot(robotId), false);
}

Shared<List<Shared<RewardData>>> LostBattleHymnDataCenter::GetRewardListFromTemplate(int32_t rewardId) {
  const auto row = RowLoggedOnce<elegyRewardTemplateVO>(rewardId);
  return (row ? Rewards(row->rewards()) : Rewards()).ToRewardData();
}

bool LostBattleHymnDataCenter::AreAllWon() {
  const auto current = OutpostRow(State().CurrentLevelID);
  // The current level does not move past the last outpost, so being there is not enough; only its
  // record shows that it has been cleared.
  return current && current->nextOutpost == kNoNextOutpost && GetLevelRewardData(current->ID);
}

Shared<OneChpaterData> LostBattleHymnDataCenter::GetChapterDataByChapterID(int32_t chapterId) {
  return EntryAt(State().AllChapterData, GetCurrentChapterIndex(chapterId));
}

int32_t LostBattleHymnDataCenter::GetCurrentChapterIndex(int32_t chapterId) {
  const auto chapter = EntryAt(State().AllChapterData, chapterId - 1);
  // A chapter that has been reached but has no table row gives -1 as well.
  return chapter && chapter->chapterData ? chapterId - 1 : -1;
}

Shared<OneLevelData> LostBattleHymnDataCenter::GetLevelDataByLevelID(int32_t levelId) {
  // Only chapters up to the current one are built, so a level of a later chapter gives null, while
  // one in the current chapter is found even if it is NotOpen.
  const auto chapter = EntryAt(State().AllChapterData, GetChapterID(levelId) - 1);
  if (!chapter) return nullptr;
  return FirstWhere(chapter->levelList, [&](const auto& level) { return level->levelData->ID == levelId; });
}

bool LostBattleHymnDataCenter::IsLastChapter() {
  const auto chapters = elegyPassagesTemplateVODataCenter::All();
  // The table's last row counts as the last chapter, so the rows must stay in order.
  return !chapters.empty() && chapters.back().ID == CurrentChapter();
}

bool LostBattleHymnDataCenter::ChapterDataHaveReward(const OneChpaterData& chapterD) {
  return std::ranges::any_of(chapterD.levelList, [](const auto& level) {
    // A level that has not been cleared has no record and so no reward to collect.
    return level->levelRewardData && level->levelRewardData->state == kOutpostRewardWaits;
  });
}

}  // namespace game
