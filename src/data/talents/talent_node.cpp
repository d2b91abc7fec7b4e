/*
 * Joins the server's record of one talent type with two table rows: that of the type, looked up
 * once by the constructor, and that of the current level, which UpdateData looks up anew with each
 * record. From these it works out learning time, unlock conditions, costs, page lines and
 * attribute bonuses. The attribute methods share LevelBonus, which picks the first or second bonus
 * of a level row. AddAttributeBonus and GetAttributeBonusValue both add up what Grants lists,
 * while attributeDataList builds its lines separately and also shows a bonus that is not yet
 * earned.
 */
#include "data/talents/talent_node.h"

#include "data/items/cost.h"
#include "data/mirror.h"
#include "data/role/role_data_center.h"
#include "engine/text.h"
#include "shell/percent.h"
#include "shell/texts.h"
#include "tables/rows/battle_hymn.h"
#include "tables/rows/charge.h"
#include "tables/rows/equipment.h"
#include "tables/rows/waves.h"
#include "tables/rules/shares.h"

namespace game {
namespace {

// The values are those of the `type` column in the unlock table, which is cast straight to this
// enum, so their order and the start at 1 must stay as they are.
enum class EquipGiftsUnlockCondition {
  EquipGiftsLevel = 1,
  ClimbLayer,
  LostBattleHymnLevel,
  LampLevel,
  EquipNum,
  NormalLevel
};
// A grant's `type` with this value goes to the percent sums; every other value goes to the
// additions.
constexpr int32_t kPercentBonus = 1;

// Both the condition list and JudgeConditionEnough ask this, so the page and the check agree on
// what is met.
bool IsFulfilled(const StudyLockData& condition) { return condition.lockState >= 1; }

// An outpost's row id is not the number shown to the player, so progress and target both pass
// through here. A missing row gives "0".
std::string OutpostNumber(int32_t id) {
  const auto row = elegyOutpostTemplateVODataCenter::GetTemplateVO(id, false);
  return std::to_string(row ? row->currentOutpostNum : 0);
}

std::string WaveName(int32_t id) {
  const auto row = BattleNormalSetVODataCenter::GetTemplateVO(id, false);
  return row ? Localization::Get(row->levelInfoName) : "";
}

// The progress, its target, and the description, which is empty where a row is missing.
std::array<std::string, 3> DescribeCondition(const talentUnlockTemplateVO& row, int32_t progress) {
  // `parameter1` is text. Most cases read it as a row id, and text that is no number becomes id 0;
  // the climb and lamp cases show the text itself.
  const int32_t id = ParseNumber<int32_t>(row.parameter1).value_or(0);
  const std::string reached = std::to_string(progress), stated(row.parameter1);
  switch (EquipGiftsUnlockCondition{row.type}) {
    // `parameter1` names a level row, whose `lvl` is the target, and `parameter2` names the talent
    // type for the description.
    case EquipGiftsUnlockCondition::EquipGiftsLevel: {
      const auto level = talentTemplateVODataCenter::GetTemplateVO(id, false);
      const auto type = talentTypeTemplateVODataCenter::GetTemplateVO(row.parameter2, false);
      return {reached, std::to_string(level ? level->lvl : 0),
              level && type ? TextOf(row.tips1, TextOf(type->name), level->lvl) : ""};
    }
    case EquipGiftsUnlockCondition::ClimbLayer:
    case EquipGiftsUnlockCondition::LampLevel: return {reached, stated, TextOf(row.tips1, stated)};
    case EquipGiftsUnlockCondition::LostBattleHymnLevel:
      return {OutpostNumber(progress), OutpostNumber(id),
              elegyOutpostTemplateVODataCenter::CheckHasID(id) ? TextOf(row.tips1, OutpostNumber(id)) : ""};
    // Here the target is the count in `parameter2`; the row named by `parameter1` only supplies
    // the equipment level for the description.
    case EquipGiftsUnlockCondition::EquipNum: {
      const auto piece = EquipTemplateVODataCenter::GetTemplateVO(id, false);
      return {reached, std::to_string(row.parameter2),
              piece ? TextOf(row.tips1, row.parameter2, piece->lvl) : ""};
    }
    // Progress and target are stage ids, so both are turned into names and can't be compared as
    // numbers.
    case EquipGiftsUnlockCondition::NormalLevel:
      return {WaveName(progress), WaveName(id),
              BattleNormalSetVODataCenter::CheckHasID(id) ? TextOf(row.tips1, WaveName(id)) : ""};
  }
  // Reached for a `type` that the enum doesn't list; all three texts are then empty.
  return {};
}

TalentBonus LevelBonus(const talentTemplateVO& row, bool second) {
  return second ? TalentBonus{row.show2, row.value2} : TalentBonus{row.show1, row.value1};
}

// One page line for a bonus of the level row. The next level is found through `row.next`; without
// such a row the next value and next level are both 0, which marks the last level.
EquipGiftsAttributeData LevelLine(const talentTemplateVO& row, bool second) {
  const auto next = talentTemplateVODataCenter::GetTemplateVO(row.next, false);
  return {.name = Localization::Get(second ? row.systemTips2 : row.systemTips1),
          .attribute = second ? row.number2 : row.number1,
          .displayKind = LevelBonus(row, second).displayKind,
          .value = LevelBonus(row, second).Shown(),
          .nextValue = next ? LevelBonus(*next, second).Shown() : 0,
          .currentLevel = row.lvl,
          .nextLevel = next ? next->lvl : 0};
}

}  // namespace

float TalentBonus::Shown() const {
  const auto plain = static_cast<float>(value);
  switch (displayKind) {
    // With 10000 as the whole, a value of 250 is shown as 2.5.
    case kAsPercent: return plain / kWholeShare * 100;
    case kAsNumber: return plain;
    default: return 0;
  }
}

EquipGiftsNodeData::EquipGiftsNodeData(const Shared<EquipTalentData>& data)
    : talentTypeTemplate(talentTypeTemplateVODataCenter::GetTemplateVO(data->talentType, false)) {
  UpdateData(data);
}

// `data` must belong to the same talent type as before, since the type's row is not looked up
// again. If the new level has no row, the former level's row stays in place.
void EquipGiftsNodeData::UpdateData(const Shared<EquipTalentData>& data) {
  serverData = data;
  if (const auto row = talentTemplateVODataCenter::GetTemplateVO(data->talentId, false)) talentTemplate = row;
}

// The VIP saving is a share in ten-thousandths. A time of 600 with a `talentSpeed` of 2000 gives
// 600 * 8000 / 10000 = 480.
int64_t EquipGiftsNodeData::GetLearnTotalTime() const {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  if (!vip || !talentTemplate) return 0;
  return talentTemplate->time * (kWholeShare - vip->talentSpeed) / kWholeShare;
}

std::string EquipGiftsNodeData::GetName() const {
  return talentTypeTemplate ? Localization::Get(talentTypeTemplate->name) : "";
}

std::string EquipGiftsNodeData::GetVipDesc() {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  return vip && vip->talentSpeed > 0 ? TextOf(vip->talentTips, PercentText(vip->talentSpeed)) : "";
}

std::vector<EquipGiftsUnlockData> EquipGiftsNodeData::unlockDataList() const {
  std::vector<EquipGiftsUnlockData> conditions;
  for (const auto& lock : ItemsOf(serverData->studyLockList)) {
    const auto row = talentUnlockTemplateVODataCenter::GetTemplateVO(lock->lockId, false);
    // A condition without a row is still listed, with its state but no icon or texts, so the list
    // has one entry for each lock.
    const auto texts = row ? DescribeCondition(*row, lock->lockProgress) : std::array<std::string, 3>();
    // Stage conditions carry names instead of numbers, and this flag tells the reader so.
    const bool counts =
        !row || EquipGiftsUnlockCondition{row->type} != EquipGiftsUnlockCondition::NormalLevel;
    conditions.push_back({IsFulfilled(*lock), row ? row->icon : 0, texts[0], texts[1], texts[2], counts});
  }
  return conditions;
}

Rewards EquipGiftsNodeData::upgradeItemList() const {
  return talentTemplate ? Rewards(talentTemplate->costs()) : Rewards();
}

std::vector<EquipGiftsAttributeData> EquipGiftsNodeData::attributeDataList() const {
  if (!talentTemplate || !talentTypeTemplate) return {};
  std::vector lines = {LevelLine(*talentTemplate, false)};
  const talentTypeTemplateVO& type = *talentTypeTemplate;
  // A level's own second bonus takes precedence; the type's bonus gets a line only where the level
  // has none. Grants makes the same choice.
  if (talentTemplate->doesItExist >= 1) {
    lines.push_back(LevelLine(*talentTemplate, true));
  } else if (type.doesItExist >= 1) {
    // This line appears at every level, marked as a full-level bonus, though Grants gives it only
    // at the full level. It has no next value, since it doesn't grow, and takes its levels from
    // the first line.
    lines.push_back({.name = Localization::Get(type.systemTips),
                     .attribute = type.number,
                     .fullLevelAttr = true,
                     .displayKind = type.show,
                     .value = TalentBonus{type.show, type.value}.Shown(),
                     .currentLevel = lines[0].currentLevel,
                     .nextLevel = lines[0].nextLevel});
  }
  return lines;
}

// A talent with no locks passes, because all_of is true for an empty list.
bool EquipGiftsNodeData::JudgeConditionEnough() const {
  return std::ranges::all_of(ItemsOf(serverData->studyLockList),
                             [](const auto& lock) { return IsFulfilled(*lock); });
}

bool EquipGiftsNodeData::JudgeLearnItemNumEnough() const { return Enough(upgradeItemList()); }

// What the talent gives right now: the first bonus of the level, then either the level's second
// one or, at full level only, the type's. Empty if either row is missing.
std::vector<EquipGiftsNodeData::Grant> EquipGiftsNodeData::Grants() const {
  if (!talentTemplate || !talentTypeTemplate) return {};
  const talentTemplateVO& level = *talentTemplate;
  const talentTypeTemplateVO& type = *talentTypeTemplate;
  std::vector<Grant> grants = {{level.pro1, level.type1, level.number1, LevelBonus(level, false)}};
  if (level.doesItExist >= 1) {
    grants.push_back({level.pro2, level.type2, level.number2, LevelBonus(level, true)});
  } else if (type.doesItExist >= 1 && IsFullLevel()) {
    grants.push_back({type.pro, type.type, type.number, {type.show, type.value}});
  }
  return grants;
}

void EquipGiftsNodeData::AddAttributeBonus(TalentBonuses& totals) const {
  for (const Grant& grant : Grants()) {
    auto& sums = grant.type == kPercentBonus ? totals.percent : totals.addition;
    // The first grant for an attribute fixes the display kind; later ones add only their value.
    // Grants of 100 and 50 for one attribute give 150. `totals` is added to and not cleared, so
    // one object can collect several talents.
    sums.try_emplace(grant.attribute, TalentBonus{grant.bonus.displayKind, 0}).first->second.value +=
        grant.bonus.value;
  }
}

std::optional<TalentBonus> EquipGiftsNodeData::GetAttributeBonusValue(int32_t attrNum) const {
  if (!talentTemplate || !talentTypeTemplate) return std::nullopt;
  // This matches the `number` columns, not the `pro` columns by which AddAttributeBonus keys its
  // sums.
  if (attrNum != talentTemplate->number1 && attrNum != talentTemplate->number2 &&
      attrNum != talentTypeTemplate->number)
    return std::nullopt;
  // Stays 0 when a row names the attribute but doesn't grant it yet, as with the type's bonus
  // below full level. That differs from no value, which means that the talent has nothing to do
  // with the attribute.
  TalentBonus sum;
  for (const Grant& grant : Grants()) {
    if (grant.number == attrNum) sum = {grant.bonus.displayKind, sum.value + grant.bonus.value};
  }
  return sum;
}

}  // namespace game
