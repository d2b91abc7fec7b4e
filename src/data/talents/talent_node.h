#pragma once

#include <map>
#include <optional>

#include "core/deadline.h"
#include "data/items/rewards.h"
#include "protocol/equiptalent.h"
#include "tables/rows/talents.h"

namespace game {

enum class EquipGiftsLearnState { NoStudy, Learning, QueueUp };

// A condition of a talent. The server judges it; this only describes it.
struct EquipGiftsUnlockData {
  bool met = false;
  int32_t icon = 0;
  std::string currentProgress, targetProgress, description;
  bool counts = true;  // otherwise both are names of stages
};

// How a bonus is shown.
inline constexpr int32_t kAsPercent = 1, kAsNumber = 2;

// One line of a talent's page. Values are as shown.
struct EquipGiftsAttributeData {
  std::string name;
  int32_t attribute = 0;
  bool fullLevelAttr = false;  // the bonus that only the full level gives
  int32_t displayKind = kAsPercent;
  float value = 0, nextValue = 0;
  int32_t currentLevel = 0, nextLevel = 0;  // the next one is 0 at the last level
};

// A bonus as the tables hold it.
struct TalentBonus {
  float Shown() const;  // percents from ten-thousandths; 0 for another display kind
  bool operator==(const TalentBonus&) const = default;
  int32_t displayKind = 0, value = 0;
};

// By attribute id.
struct TalentBonuses {
  std::map<int32_t, TalentBonus> percent, addition;
};

// One talent type of a player. What needs a missing row is 0, false or empty.
class EquipGiftsNodeData : public Record {
 public:
  explicit EquipGiftsNodeData(const Shared<EquipTalentData>& data);
  void UpdateData(const Shared<EquipTalentData>& data);

  EquipGiftsLearnState GetLearnState() const { return EquipGiftsLearnState{serverData->study}; }
  int32_t GetQueueUpID() const { return serverData->queueId; }
  Deadline GetLearnEnd() const { return serverData->studyTime; }
  int64_t GetLearnTotalTime() const;  // less what the VIP level saves
  int32_t GetCurrentLevel() const { return serverData->talentLv; }
  int32_t GetFullLevel() const { return talentTypeTemplate ? talentTypeTemplate->limit : 0; }
  bool IsFullLevel() const { return talentTypeTemplate && GetCurrentLevel() >= GetFullLevel(); }
  int32_t GetIconID() const { return talentTypeTemplate ? talentTypeTemplate->icon : 0; }
  int32_t GetGroupType() const { return talentTypeTemplate ? talentTypeTemplate->group : 0; }  // 1 to 4
  std::string GetName() const;
  static std::string GetVipDesc();

  std::vector<EquipGiftsUnlockData> unlockDataList() const;
  Rewards upgradeItemList() const;
  std::vector<EquipGiftsAttributeData> attributeDataList() const;
  bool JudgeConditionEnough() const;
  bool JudgeLearnItemNumEnough() const;

  void AddAttributeBonus(TalentBonuses& totals) const;
  // For an attribute of the overview, which the rows name in columns of their own, such as `number1`. No
  // value unless they do.
  std::optional<TalentBonus> GetAttributeBonusValue(int32_t attrNum) const;

  Shared<EquipTalentData> serverData;
  Ptr<const talentTemplateVO> talentTemplate;
  Ptr<const talentTypeTemplateVO> talentTypeTemplate;

 private:
  struct Grant {
    int32_t attribute, type, number;
    TalentBonus bonus;
  };
  std::vector<Grant> Grants() const;
};

}  // namespace game
