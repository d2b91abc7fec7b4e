#pragma once

#include <cstdint>
#include <string>
#include <vector>

#include "protocol/teamclimb.h"

// The double tower's tables as its screens read them.
namespace game {

struct DoubleTowerChapteTemplateVO;
struct DoubleTowerDifficuTemplateVO;
struct DoubleTowerLevelData;
struct DoubleTowerSpeciallyTemplateVO;
struct DoubleTowerTemplateVO;
struct SkillTemplateVO;

// A skill or special effect that a difficulty applies to one side. Without its row it is blank.
struct DoubleTowerBuffData : Record {
  DoubleTowerBuffData(int32_t skillOrBuffId, bool isSkillOrBuff, bool isPlayer);

  bool IsBelongPlayer() const { return isBelongPlayer; }
  int32_t GetIconID() const;
  std::string GetName() const;
  std::string GetDesc() const;
  std::string GetTip() const { return GetName() + " : " + GetDesc(); }

  int32_t skillOrBuffID;
  bool isSkill, isBelongPlayer;
  Ptr<const SkillTemplateVO> skillTemplate;
  Ptr<const DoubleTowerSpeciallyTemplateVO> buffTemplate;
};

struct DoubleTowerChapterData : Record {
  explicit DoubleTowerChapterData(const DoubleTowerChapteTemplateVO& row);

  void SetLevelListData();
  void SetChapterAwardData();

  int32_t GetChapterID() const;
  int32_t GetCurrentDifficultLevel() const;
  Ptr<const DoubleTowerDifficuTemplateVO> GetDifficultTemplateVO() const { return difficultTemplate; }
  // These three give 0 without the difficulty's row.
  int32_t GetBoxIcon() const;
  int32_t GetFirstTeamLimitNum() const;
  int32_t GetSecondTeamLimitNum() const;
  Shared<TeamClimbSectionRewardNData> GetChapterAwardState() const { return chapterAwardData; }
  const std::vector<Shared<DoubleTowerBuffData>>& GetBuffList() const { return buffList; }
  const std::vector<Shared<DoubleTowerLevelData>>& GetLevelList() const { return levelListData; }
  int32_t GetLastLevelID() const;  // its shown number; 0 without levels
  Shared<List<Shared<RewardData>>> GetChapterReward() const;

  Ptr<const DoubleTowerChapteTemplateVO> chapterTemplate;
  Ptr<const DoubleTowerDifficuTemplateVO> difficultTemplate;
  Shared<TeamClimbSectionRewardNData> chapterAwardData;  // null before the reward states have come
  std::vector<Shared<DoubleTowerLevelData>> levelListData;
  std::vector<Shared<DoubleTowerBuffData>> buffList;
};

// A level finds its chapter through the store: holding it would keep both alive for ever.
struct DoubleTowerLevelData : Record {
  explicit DoubleTowerLevelData(const DoubleTowerTemplateVO& row) : towerTemplate(&row) {}

  int32_t GetLevelID() const;
  int32_t GetChapterID() const;
  int32_t GetLevelShowID() const;
  int32_t GetCurrentDifficultLevel() const;
  Shared<DoubleTowerChapterData> GetChapterData() const;
  int32_t GetCurrentIconID() const;
  int32_t GetIconBgID() const;
  int32_t GetTasIconID() const;
  bool IsCurrentLevel() const;
  bool IsLastLevel() const;
  bool IsPassed() const;
  Shared<List<Shared<RewardData>>> GetLevelReward() const;
  // The enemy teams as player cards, built at the first call.
  Shared<MineralMaster> GetFirstTeamMonster();
  Shared<MineralMaster> GetSecondMonster();
  Ptr<const DoubleTowerTemplateVO> GetTowerTemplate() const { return towerTemplate; }
  static Shared<OtherHeroBean> GetHeroBean(int32_t heroId);

  Ptr<const DoubleTowerTemplateVO> towerTemplate;

 private:
  Shared<MineralMaster> firstTeamMonster_, secondTeamMonster_;
};

// A difficulty with its idle reward box.
struct DoubleTowerDifficultData : Record {
  explicit DoubleTowerDifficultData(const DoubleTowerDifficuTemplateVO& row);

  int32_t GetIcon() const;
  int32_t GetDifficultLevel() const;
  Shared<List<Shared<RewardData>>> GetRewardList() const { return rewardList; }

  Ptr<const DoubleTowerDifficuTemplateVO> difficultTemplate;
  Shared<List<Shared<RewardData>>> rewardList;
};

// A difficulty with its chapters.
struct DoubleTowerDifficultShowData : Record {
  explicit DoubleTowerDifficultShowData(const DoubleTowerDifficuTemplateVO& row);

  Ptr<const DoubleTowerDifficuTemplateVO> GetDifficultTemplate() const { return difficultTemplate; }
  const std::vector<Shared<DoubleTowerChapterData>>& GetChapterList() const { return chapterList; }

  Ptr<const DoubleTowerDifficuTemplateVO> difficultTemplate;
  std::vector<Shared<DoubleTowerChapterData>> chapterList;
};

}  // namespace game
