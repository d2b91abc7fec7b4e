/*
 * Mirrors the player's companions: one answer brings the whole list, the others replace a single
 * entry, and each is published once the state has taken it in. It also puts bonuses into words,
 * and notes a newly revealed hero who is a companion the player has not won yet.
 */
#include "data/companions/harem_data_center.h"

#include "core/lifetime.h"
#include "core/numbers.h"
#include "data/heroes/hero_follower.h"
#include "data/heroes/hero_texts.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/Harem_Award.h"
#include "data_types/Harem_Interact.h"
#include "data_types/Show_Harem_Info.h"
#include "enums/functions.h"
#include "protocol/answers.h"
#include "shell/toast.h"
#include "tables/rows/companions.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

constexpr int32_t kWon = 1;  // a companion's status

PerLogin<HaremState> harem;

void GC_Show_Harem_Info(const Shared<GC_Show_Harem_Info_Msg>& answer) {
  // The list is copied, so replacing an entry later leaves the list inside the published answer as
  // it was.
  harem->HaremListdata = *answer->harems;
  harem->interactNum = answer->interactNum;
  Publish(EmDataType::Show_Harem_Info, {answer});
}

// Takes the companion as he is now, and returns how much his favour has grown.
int32_t Take(const Shared<Harem>& companion) {
  int32_t gained = 0;
  for (Shared<Harem>& held : harem->HaremListdata) {
    if (held->haremId != companion->haremId) continue;
    // The gain has to be taken before the entry is replaced: 120 held and 150 in the answer give
    // 30. A companion who is not in the list is not added, and the gain stays 0.
    gained = companion->favor - held->favor;
    held = companion;
  }
  return gained;
}

void GC_Harem_Interact(const Shared<GC_Harem_Interact_Msg>& answer) {
  if (const int32_t gained = Take(answer->harems); gained > 0) Toast("Harem_ReceiveFavor", gained);
  // Only the full list brings this count, so it is kept up by one for each interaction in between.
  ++harem->interactNum;
  Publish(EmDataType::Harem_Interact, {answer});
}

void GC_Harem_Award(const Shared<GC_Harem_Award_Msg>& answer) {
  Take(answer->harems);
  Publish(EmDataType::Harem_Award, {answer});
}

const AnswerHandlers kHaremHandlers{GC_Show_Harem_Info, GC_Harem_Interact, GC_Harem_Award};

const Registered<HeroFollower> kNewCompanions{{.revealed = HaremDataCenter::OnHeroRevealed}};

}  // namespace

HaremState& HaremDataCenter::State() { return *harem; }

std::vector<int32_t> HaremDataCenter::GetHaremHeroList() {
  std::vector<int32_t> ids;
  for (const auto& companion : harem->HaremListdata) {
    // The list also holds companions who are not won yet, which is why the status is tested.
    if (companion->haremStatu == kWon) ids.push_back(companion->haremId);
  }
  return ids;
}

std::string HaremDataCenter::BonusValue(int32_t bonus, int32_t value) {
  return IsPercentage(bonus) ? MUtils::GetPercentString(static_cast<float>(value)) : std::to_string(value);
}

std::string HaremDataCenter::BonusText(int32_t bonus, int32_t value) {
  // A percentage's id is that of its attribute raised by kPercentages, so the name is looked up
  // without it. The value below still needs the full id, by which BonusValue chooses the percent
  // sign.
  const int32_t attribute = IsPercentage(bonus) ? bonus - kPercentages : bonus;
  return Join(BonusAttributeName(attribute), " +", BonusValue(bonus, value));
}

void HaremDataCenter::OnHeroRevealed(int32_t heroId) {
  const auto hero = HeroTemplateVODataCenter::GetTemplateVO(heroId, false);
  // A hero without a template stands for himself.
  const int32_t companion = hero ? hero->baseheroID : heroId;  // the same in all his forms
  const bool moves_in =
      HaremTemplateVODataCenter::CheckHasID(companion) && !Contains(GetHaremHeroList(), companion);
  // Only one companion is remembered, so a later reveal replaces an earlier one.
  if (moves_in && RoleDataCenter::IsFunctionOpened(EmFunctionID::Harem)) harem->newHaremHeroId = companion;
}

}  // namespace game
