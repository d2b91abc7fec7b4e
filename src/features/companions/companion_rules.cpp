#include "features/companions/companion_rules.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/lists.h"
#include "data/missing_rows.h"
#include "data/role/role_data_center.h"
#include "framework/panels/panel_sample.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/rules/harem.h"

namespace game::companions {
namespace {

constexpr int32_t kActive = 1;         // of a companion whom the player has
constexpr int32_t kPercentages = 100;  // kinds of skills above it are those below, as percentages

bool IsPercentage(const Skill& skill) { return skill.skillType > kPercentages; }

std::string ValueText(const Skill& skill, int32_t value) {
  return IsPercentage(skill) ? MUtils::GetPercentString(static_cast<float>(value)) : std::to_string(value);
}

std::string NameAndValue(const Skill& skill, int32_t value) {
  const int32_t kind = IsPercentage(skill) ? skill.skillType - kPercentages : skill.skillType;
  return Join(HaremDataCenter::GetAttributeName(HaremDataCenter::HaremSkillType{kind}), " +",
              ValueText(skill, value));
}

}  // namespace

std::vector<Shared<SingleHaremData>> Companions() {
  std::vector<Shared<SingleHaremData>> list;
  for (const auto& row : HaremTemplateVODataCenter::All()) {
    const auto companion = MakeShared<SingleHaremData>();
    companion->haremdata = &row;
    for (const auto& held : HaremDataCenter::State().HaremListdata) {
      if (held->haremId != row.heroID || held->haremStatu != kActive) continue;
      companion->isUnlock = true;
      companion->fitNum = held->favor;
      break;
    }
    list.push_back(companion);
  }
  std::ranges::stable_sort(list, std::greater(), [](const auto& companion) {
    return std::pair(companion->isUnlock, companion->fitNum);
  });
  return list;
}

Shared<SingleHaremData> CompanionOf(int32_t hero) {
  return FirstWhere(Companions(),
                    [=](const auto& companion) { return companion->haremdata->heroID == hero; });
}

const HaremConstantTemplateVO& Rules() { return ConstantsOrZero<HaremConstantTemplateVO>(); }

std::string NameOf(int32_t companion) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(companion, true);
  return hero ? TextOf(hero->nameType) : "";
}

int32_t GiftsWanted(int32_t companion) {
  const auto who = CompanionOf(companion);
  const int32_t each = std::max(Rules().giftLiking, 1);
  return who ? (who->haremdata->upperLimit - who->fitNum + each - 1) / each : 0;
}

int32_t VisitsLeft() { return std::max(Rules().interactionTimes - HaremDataCenter::State().interactNum, 0); }

int32_t TotalBonus(int32_t attribute) {
  int32_t total = 0;
  for (const auto& held : HaremDataCenter::State().HaremListdata) {
    const auto row = HaremTemplateVODataCenter::GetTemplateVO(held->haremId, false);
    if (row) total += HaremBonus(*row, attribute, held->favor, RoleDataCenter::GetLevel());
  }
  return total;
}

std::string SkillText(const Skill& skill, int32_t tenths) {
  return NameAndValue(skill, skill.skillParameter * tenths / 10);
}

std::string PromiseText(const Skill& skill, int32_t tenths, int32_t role_level) {
  const bool is_open = role_level >= skill.unlockLevel;
  const std::string text = is_open ? SkillText(skill, tenths) : NameAndValue(skill, skill.skillParameter);
  // A locked value is the highest already. Percentages name that all the same.
  if (!is_open && !IsPercentage(skill)) return text;
  return Join(text, "   ", TextOf("HaremHightestSkillTips", ValueText(skill, skill.skillParameter)));
}

void EndVisit() { ScreenSlot<CompanionVisit>::Call(&CompanionVisit::OnVisited); }

void AskForCompanions() { HaremCGMessage::CG_Show_Harem_Info(); }
Args FirstCompanion() { return {FirstOf(Companions())->haremdata->heroID}; }

}  // namespace game::companions
