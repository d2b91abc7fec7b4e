/*
 * Joins the table of companions with what the player holds and works out the numbers and texts for
 * the companion screens. Companions() builds new records at each call, and CompanionOf and
 * GiftsWanted go through it, so a record that is kept doesn't follow later data.
 */
#include "features/companions/companion_rules.h"

#include <algorithm>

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

constexpr int32_t kActive = 1;  // of a companion whom the player has

}  // namespace

std::vector<Shared<SingleHaremData>> Companions() {
  std::vector<Shared<SingleHaremData>> list;
  for (const auto& row : HaremTemplateVODataCenter::All()) {
    const auto companion = MakeShared<SingleHaremData>();
    companion->haremdata = &row;
    for (const auto& held : HaremDataCenter::State().HaremListdata) {
      // A row without an active entry stays in the list, locked and with a favour of 0.
      if (held->haremId != row.heroID || held->haremStatu != kActive) continue;
      companion->isUnlock = true;
      companion->fitNum = held->favor;
      break;
    }
    list.push_back(companion);
  }
  // The pair compares ownership first, so an owned companion with no favour still precedes a
  // locked one. Equal ones keep the order of the table.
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
  // Keeps the division below from dividing by 0 when the rules hold zeros.
  const int32_t each = std::max(Rules().giftLiking, 1);
  // Rounds up: 250 missing at 100 a gift are (250 + 99) / 100 = 3 gifts. A favour beyond the limit
  // can give less than 0, so callers should test for less than 1.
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
  return HaremDataCenter::BonusText(skill.skillType, skill.skillParameter * tenths / 10);
}

std::string PromiseText(const Skill& skill, int32_t tenths, int32_t role_level) {
  const bool is_open = role_level >= skill.unlockLevel;
  const std::string text = SkillText(skill, is_open ? tenths : 10);
  // A locked value is the highest already. Percentages name that all the same.
  if (!is_open && !HaremDataCenter::IsPercentage(skill.skillType)) return text;
  // An open skill with a parameter of 200 at 5 tenths shows the value for 100 and then names that
  // for 200.
  return Join(
      text, "   ",
      TextOf("HaremHightestSkillTips", HaremDataCenter::BonusValue(skill.skillType, skill.skillParameter)));
}

void EndVisit() { ScreenSlot<CompanionVisit>::Call(&CompanionVisit::OnVisited); }

void AskForCompanions() { HaremCGMessage::CG_Show_Harem_Info(); }
// The table needs at least one row, but the player needn't own anyone, as locked companions are
// listed too.
Args FirstCompanion() { return {FirstOf(Companions())->haremdata->heroID}; }

}  // namespace game::companions
