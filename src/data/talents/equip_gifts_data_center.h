#pragma once

#include "data/bag/bag_entries.h"
#include "data/talents/talent_node.h"

namespace game {

enum class EquipGiftsMessageType { LearnGifts, CancelLearn, UpdateLearn, SpeedLearn, UseSpeedItemSpecial };

// One piece that may be decomposed.
struct EquipGiftsPackEquipData {
  bool operator==(const EquipGiftsPackEquipData& other) const { return identifer == other.identifer; }
  Shared<EquipDataInfo> equipData;
  int32_t identifer = 0;  // tells the pieces of a stack apart
};

// The equipment talents, and the decomposing and compounding that feed them.
class EquipGiftsDataCenter {
 public:
  using Nodes = std::vector<Shared<EquipGiftsNodeData>>;
  struct Screens {         // what the screens read
    int32_t ShowType = 0;  // 1 while another player's talents are shown
    EquipGiftsMessageType MessageType = {};
    int64_t CurrentLearnTotalTime = 0;  // milliseconds
    std::vector<EquipGiftsPackEquipData> SelectDataList;
  };
  static Screens& State();
  static void ReturnToOwn() { State().ShowType = 0; }  // after another player's

  // Of the player whose talents were looked at last, until ReturnToOwn.
  static const Nodes& ShownTalents();  // by type
  static Shared<EquipGiftsNodeData> ShownTalent(int32_t typeId);
  static Shared<EquipGiftsNodeData> ShownStudy();
  static Nodes ShownQueue();
  static int32_t ShownLevels(int32_t group);
  // Whether each group has the levels that talentConsTemplateVO asks for. The names tell the usual numbers.
  static bool EquipGiftsTotalLevelExceed30();
  static bool EquipGiftsTotalLevelExceed70();
  static std::optional<TalentBonus> ShownBonus(int32_t attrNum);  // for a line of the overview

  // Always the player's own.
  static TalentBonuses GetTotalAttributeBonusByGroupType(int32_t groupType);
  static bool JudgeCanUpgradeGiftsTab(int32_t groupType);
  static int32_t GetQueueUpNum();  // places
  static void HandleRedPoint();

  // Asks the server how far a talent is, unless it has been asked already.
  static void AskForState(const EquipGiftsNodeData& node);

  static std::vector<EquipGiftsPackEquipData> GetPackEquipDatas();
  static bool IsContain(const EquipGiftsPackEquipData& data);
  static void AddEquipPackData(const EquipGiftsPackEquipData& data);
  static void ClearEquipPackData() { State().SelectDataList.clear(); }
  static void RemoveEquipPackData(EquipGiftsPackEquipData data);

  static std::vector<const talentItemTemplateVO*> GetCompoundDataList();   // by `order`
  static Ptr<const talentItemTemplateVO> GetCompoundData(int32_t itemId);  // the recipe that makes it
  static bool JudgeCanCompound(int32_t itemId) { return bool(GetCompoundData(itemId)); }
  static bool JudgeIsTalentPieces(int32_t itemId);
};

}  // namespace game
