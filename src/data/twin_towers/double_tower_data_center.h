#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <vector>

#include "data/twin_towers/double_tower_records.h"
#include "engine/base/ref.h"
#include "protocol/pvp.h"

namespace game {

class Node;
struct DoubleTowerAutoTemplateVO;
struct DoubleTowerConstantTemplateVO;
struct DoubleTowerRobotTemplateVO;
struct RobotHeroTemplateVO;

// What lasts for one login.
struct DoubleTowerState {
  Shared<GC_Show_TeamClimb_Info_Msg> InitMsg;
  Shared<GC_Show_Section_Reward_Msg> ChapterAwardMsg;
  // One record for each row, in table order.
  std::vector<Shared<DoubleTowerChapterData>> ChapterDataList;
  std::vector<Shared<DoubleTowerLevelData>> AllLevelDataList;
  Shared<DoubleTowerChapterData> CurrentChapterData;
  Shared<DoubleTowerLevelData> CurrentLevelData;
  std::vector<Shared<GC_PVP_Battle_Msg>> FightMsgList;

  // Set by the screens.
  int32_t CurrentFightIndex = 0;
  int32_t CacheDifficultID = 0;        // at the last fight's beginning, until its end has been shown
  std::vector<int32_t> LevelTeamType;  // of the two enemy teams
  bool IsClickAllSkip = false;
};

// The tower in which two teams fight each level at once.
class DoubleClimbTowerDataCenter {
 public:
  using Chapters = std::vector<Shared<DoubleTowerChapterData>>;
  using Levels = std::vector<Shared<DoubleTowerLevelData>>;
  static constexpr size_t MAX_REPORT_NUM = 2;

  static DoubleTowerState& State();

  static void ReceiveInitMsg(const Shared<GC_Show_TeamClimb_Info_Msg>& msg);
  static void ReceiveBuyVitMsg(const Shared<GC_Buy_TeamClimb_Physical_Msg>& msg);
  static void ReceiveChapterAwardMsg(const Shared<GC_Show_Section_Reward_Msg>& msg);
  static void ReceiveGetBoxAwardMsg(const Shared<GC_Fetch_Box_Reward_Msg>& msg);
  static void ReceiveDoubleTowerFightMsg(const Shared<GC_PVP_Battle_Msg>& msg);

  // These give null, 0 or false before the status has come.
  static Shared<GC_Show_TeamClimb_Info_Msg> GetInitMsg() { return State().InitMsg; }
  static int32_t GetCurrentLevelID() { return GetInitMsg() ? GetInitMsg()->passId : 0; }
  static bool IsCurrentLevelPassed() { return GetInitMsg() && GetInitMsg()->isPlayer == 1; }
  static int64_t GetVitRecoverTime();  // milliseconds to the next stamina point; negative when overdue

  static Ptr<const DoubleTowerConstantTemplateVO> GetConstantTemplate();
  static Ptr<const DoubleTowerTemplateVO> GetLevelTemplate(int32_t levelId);
  static Ptr<const DoubleTowerChapteTemplateVO> GetChapterTemplate(int32_t chapterId);
  static Ptr<const DoubleTowerDifficuTemplateVO> GetDifficultTemplate(int32_t difficultId);
  static Ptr<const DoubleTowerSpeciallyTemplateVO> GetBuffTemplate(int32_t buffId);
  static Ptr<const DoubleTowerAutoTemplateVO> GetDifficultRewardTemplate(int32_t boxId);
  static Ptr<const DoubleTowerRobotTemplateVO> GetDoubleTowerRobotTemplate(int32_t robotId);
  static Ptr<const RobotHeroTemplateVO> GetRobotHeroTemplate(int32_t robotId);
  // The difficulty at which a slot (from 1) of team 1 or 2 opens.
  static Ptr<const DoubleTowerDifficuTemplateVO> GetDifficultTemplateByTeam(int32_t whichTeam,
                                                                            int32_t whichSlot);

  static Shared<DoubleTowerChapterData> GetCurrentChapterData() { return State().CurrentChapterData; }
  static Shared<DoubleTowerLevelData> GetCurrentLevelData() { return State().CurrentLevelData; }
  static const Chapters& GetAlChapterList() { return State().ChapterDataList; }
  static const Levels& GetAllLevelList() { return State().AllLevelDataList; }
  static Shared<DoubleTowerChapterData> GetChapterData(int32_t chapterId);
  static Shared<DoubleTowerLevelData> GetLevelData(int32_t levelId);
  static Chapters GetChapterDataList(int32_t difficuleLevel);
  static Levels GetLevelDataListByDifficult(int32_t difficuleLevel);
  static Levels GetLevelDataList(int32_t chapterId);
  static std::vector<Shared<DoubleTowerDifficultData>> GetDifficultList();
  // These two stop at the difficulty of the current level. The map's key is the difficulty's id.
  static std::vector<Shared<DoubleTowerDifficultShowData>> GetDifficultChaterDataList();
  static std::map<int32_t, Chapters> GetDifficultChaterDataDic();
  static Shared<TeamClimbSectionRewardNData> GetChapterAwardData(int32_t chapterId);
  static std::string GetChapterLevelName(int32_t levelId);  // as 3-5

  static const std::vector<Shared<GC_PVP_Battle_Msg>>& GetFightMsgList() { return State().FightMsgList; }
  static void ResetFightMsgList();
  static void EnterLevel();  // the present one, by a new fight
  static bool TakeAscent();  // whether the last fight has led to another difficulty; once
  static bool TakeSkipAll();
  static void SkipAll() { State().IsClickAllSkip = true; }
  static void ReplayNextFight();
  static int32_t CurrentTeamType();  // of the enemy in the fight being replayed; 0 if it is a recorded one

 private:
  static void InitChapterData();
  static void InitAllLevelData();
  static void AssociatedData();
};

}  // namespace game
