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

enum class OutpostState { Won, Current, NotOpen };

// One level as the screens show it.
struct OneLevelData : Record {
  Shared<List<Shared<RewardData>>> GetRewardData() const;  // as won, or else as the table promises

  Ptr<const elegyOutpostTemplateVO> levelData;
  Shared<ElegyHistoryBean> levelRewardData;
  OutpostState state = OutpostState::NotOpen;
};

struct OneChpaterData : Record {
  Ptr<const elegyPassagesTemplateVO> chapterData;
  std::vector<Shared<OneLevelData>> levelList;
};

// What lasts for one login.
struct LostBattleHymnState {
  int32_t CurrentLevelID = 0;  // stays the last one when all are won
  Shared<MineralMaster> CurrentRobotData;
  Mirror<ElegyHistoryBean, &ElegyHistoryBean::passId> AllLevelData;  // the cleared levels
  std::vector<Shared<OneChpaterData>> AllChapterData;                // up to the current one
  int32_t foughtLevel = 0;                                           // last started or replayed; 0: none
  bool OpenNewChapter = false, IsLevelWin = false;                   // until TakeNews()
  bool OpenDetailPanelFlag = false;                                  // after the first TakeFirstLook()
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

  static void ForgetFight() { State().foughtLevel = 0; }  // its chapter is no longer the one to begin with
  static bool TakeFirstLook();                            // true once in a login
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

  static Shared<ElegyHistoryBean> GetLevelRewardData(int32_t levelId) {
    return State().AllLevelData.Find(levelId);
  }
  static int32_t CurrentChapter() { return GetChapterID(State().CurrentLevelID); }
  static bool AreAllWon();
  static Shared<OneChpaterData> GetChapterDataByChapterID(int32_t chapterId);
  static int32_t GetCurrentChapterIndex(int32_t chapterId);  // -1 if it is not reached
  static Shared<OneLevelData> GetLevelDataByLevelID(int32_t levelId);
  static bool IsLastChapter();
  static bool ChapterDataHaveReward(const OneChpaterData& chapterD);
};

}  // namespace game
