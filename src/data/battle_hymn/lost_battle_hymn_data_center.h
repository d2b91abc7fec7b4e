#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "data/mirror.h"
#include "protocol/elegy.h"

namespace game {

struct ElegyRobotTemplateVO;
struct HeroSkillTemplateVO;
struct HeroTemplateVO;
struct elegyOutpostTemplateVO;
struct elegyPassagesTemplateVO;

// One level as the screens show it; empty if its id has no row.
struct OneLevelData : Record {
  Shared<List<Shared<RewardData>>> GetRewardData() const;  // as won, or else as the table promises

  Ptr<const elegyOutpostTemplateVO> levelData;
  Shared<ElegyHistoryBean> levelRewardData;
  bool IsCurrentLevel = false, IsWinLevel = false, IsNotOpen = false;
};

struct OneChpaterData : Record {
  Ptr<const elegyPassagesTemplateVO> chapterData;
  std::vector<Shared<OneLevelData>> levelList;
};

// What lasts for one login.
struct LostBattleHymnState {
  int32_t CurrentLevelID = 0, CurrentChapterID = 0;
  Shared<MineralMaster> CurrentRobotData;
  Mirror<ElegyHistoryBean, &ElegyHistoryBean::passId> AllLevelData;  // the cleared levels
  Shared<OneChpaterData> CurrentChapterData;
  std::vector<Shared<OneChpaterData>> AllChapterData;  // up to the current one
  bool CompleteAllLevel = false;
  bool OpenNewChapter = false, IsLevelWin = false;             // until TakeNews()
  bool OpenDetailPanelFlag = false;                            // after the first TakeFirstLook()
  int32_t CacheCurrentLevelID = 0, CacheCurrentChapterID = 0;  // of the fight last started or replayed
};

// Chapters of outposts, each held by a robot.
class LostBattleHymnDataCenter {
 public:
  static LostBattleHymnState& State();
  static void NoteWin() { State().IsLevelWin = true; }
  static void RemoveAllData() { State() = {}; }

  static void ReceiveLostBattleHymnData(const Shared<GC_Request_Elegy_Msg>& msg);
  static void ReceiveLostBattleHymnUpdateData(const Shared<GC_Update_Elegy_Msg>& msg);

  static void Fight(int32_t levelId);  // with the climb tower's formation
  static void Replay(int32_t levelId, const ElegyVideoBean& video);

  static void ForgetFight();    // its chapter is no longer the one to begin with
  static bool TakeFirstLook();  // true once in a login
  struct News {
    bool won = false, new_chapter = false;
  };
  static News TakeNews();  // what no screen has shown yet

  static int32_t GetChapterID(int32_t levelId);
  static Ptr<const elegyPassagesTemplateVO> GetChapterData(int32_t chapterId);
  static std::string GetRobotName(int32_t levelId);
  static Ptr<const ElegyRobotTemplateVO> GetElegyRobotData(int32_t robotId);
  // Of the robot's first hero.
  static Ptr<const HeroTemplateVO> GetHeroData(int32_t robotId);
  static Shared<List<Shared<RewardData>>> GetRewardListFromTemplate(int32_t rewardId);

  // These three build new views.
  static Shared<OneLevelData> GetOneLevelData(int32_t levelId);
  static Shared<OneChpaterData> GetOneChapterData(int32_t chapterId);
  static void BuildAllChapters();

  static Shared<ElegyHistoryBean> GetLevelRewardData(int32_t levelId) {
    return State().AllLevelData.Find(levelId);
  }
  static bool NoteAllCleared(int32_t levelId);  // sets CompleteAllLevel if that level is cleared
  static Shared<OneChpaterData> GetChapterDataByChapterID(int32_t chapterId);
  static int32_t GetCurrentChapterIndex(int32_t chapterId);  // -1 if it is not reached
  static Shared<OneLevelData> GetLevelDataByLevelID(int32_t levelId);
  static bool IsLastChapter();
  static bool ChapterDataHaveReward(const OneChpaterData& chapterD);
};

}  // namespace game
