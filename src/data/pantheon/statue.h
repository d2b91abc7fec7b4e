#pragma once

#include "data/pantheon/part_growth.h"

namespace game {

// Of one place on a statue, and of a whole statue: parts missing, complete, enabled.
enum class StatuePartSlotStatus { SPSS_None, SPSS_Has, SPSS_Active };

// One place of a statue as a screen shows it.
struct PartShowData {
  bool IsActive() const { return state == StatuePartSlotStatus::SPSS_Active; }
  bool IsHave() const { return state != StatuePartSlotStatus::SPSS_None; }

  int32_t statueId = 0, partId = 0;
  StatuePartSlotStatus state = StatuePartSlotStatus::SPSS_None;
  int32_t lv = 0, star = 0, upStarProgress = 0;
  int32_t showType = 0;  // the tab of the screen that shows it, given to GetStatueAllParts
};

// Whether a statue or a part can grow. A part's missing means count as No.
enum class GrowthCheck { LacksMeans = -3, PartsTooLow, AtLimit, No, Yes };

class PantheonStatue : public Record {
 public:
  explicit PantheonStatue(Shared<StatueInfoNData> record) { SetServStatueData(std::move(record)); }
  void SetServStatueData(Shared<StatueInfoNData> record);
  const Shared<StatueInfoNData>& servStatueData() const { return record_; }
  int32_t Id() const { return record_->statueId; }

  int32_t PartAt(int32_t site) const;  // the id of the part that belongs there, or 0
  Ptr<const PartInfoNData> GetPart(int32_t partId) const;
  int32_t GetPartLevel() const;  // the lowest; 0 without parts
  StatuePartSlotStatus ActiveState() const;
  std::vector<PartShowData> GetStatueAllParts(int32_t showType) const;
  int64_t Fight() const;

  std::vector<AttrBlock> GetAttrBlock(int32_t partId) const;
  std::vector<AttrBlock> combineAttrBlocks() const;
  std::vector<PartUpLvBaseAttrBlock> GetPartBaseAttr(int32_t partId) const;  // empty unless it is installed
  std::vector<PartUpLvAppendAttrBlock> GetPartAppendAttr(int32_t partId) const;

  // Text keys. Among all of them, those that are not in force begin with kLockedSkill.
  static constexpr std::string_view kLockedSkill = "###";
  std::vector<std::string> wholeSkillEffs() const;
  std::vector<std::string> affectSkillEffs() const;

  GrowthCheck CanLevelUp() const;
  GrowthCheck CanLevelUp(int32_t partId) const;
  GrowthCheck CanStarUp(int32_t partId, int32_t times = 1) const;
  bool HasLevelUp() const;
  bool HasStarUp() const;
  bool HasCouldActivePart() const;

  Ptr<const statueTemplateVO> statueTmpl;

 private:
  std::span<const int32_t> PartIds() const;

  Shared<StatueInfoNData> record_;
};

}  // namespace game
