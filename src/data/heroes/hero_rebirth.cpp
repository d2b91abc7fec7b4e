/*
 * Keeps the cooldown and the selection for the rebirth of heroes, prices the clearing of the
 * cooldown and lists the heroes that qualify. Server messages set the end time and are then
 * published. TimeLeft derives the remaining time from it, and the two price functions take such a
 * time and differ just in the column they charge by.
 */
#include "data/heroes/hero_rebirth.h"

#include <algorithm>
#include <cmath>
#include <tuple>

#include "core/deadline.h"
#include "core/lifetime.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/HeroRebirthClearCD.h"
#include "data_types/HeroRebirthResult.h"
#include "engine/base/math.h"
#include "tables/rows/retrieve.h"
#include "tables/rules/heroes.h"

namespace game {
namespace {

// Rows hold stars in units of kStar, so this value compares directly with a row's star.
constexpr int32_t kMinRebirthStar = 6 * kStar;

PerLogin<HeroRebirthState> rebirth;

// In single precision, since the server checks the amount that is sent.
int32_t ClearingPrice(int64_t time, int32_t HeroRetrieveConsTemplateVO::*per_unit) {
  const auto row = HeroRebirthControl::GetCons();
  // Guards the division below. A time of 0 or less, such as the -1 from TimeLeft, costs nothing.
  if (!row || row->unitCoolTime <= 0 || time <= 0) return 0;
  // A started unit is charged in full: with a unit of 60000, a time of 61000 makes 2 units, and at
  // 10 per unit the price is 20.
  const float units = std::ceil(static_cast<float>(time) / static_cast<float>(row->unitCoolTime));
  return TruncTo<int32_t>(double{units} * ((*row).*per_unit));
}

// Takes legendary heroes that have left their base form and whose isTrial is neither 1 nor 2.
bool MayBeReborn(const Shared<HeroData>& hero) {
  constexpr int32_t kLent = 1, kContractTarget = 2;
  const int32_t trial = hero->heroServerData->isTrial;
  const HeroTemplateVO& form = *hero->heroTmpl;
  return form.heroQuality == kLegendaryQuality && form.heroID != form.baseheroID && trial != kLent &&
         trial != kContractTarget;
}

}  // namespace

HeroRebirthState& HeroRebirthControl::State() { return *rebirth; }

void HeroRebirthControl::ReceiveHeroRebirthInitMsg(const Shared<GC_Hero_Retrieve_Info_Msg>& msg) {
  // Stored before publishing, so listeners that ask for TimeLeft get the new end.
  rebirth->RebirthCDEndTime = msg->retrieveEndTime;
  Publish(EmDataType::HeroRebirthResult, {msg});
}

void HeroRebirthControl::ReceiveHeroRebirthClearCDMsg(const Shared<GC_Hero_Retrieve_Clear_Time_Msg>& msg) {
  rebirth->RebirthCDEndTime = msg->retrieveEndTime;
  Publish(EmDataType::HeroRebirthClearCD, {msg});
}

int64_t HeroRebirthControl::TimeLeft() {
  // Falls to 0 and below once the end has passed, since the end time stays set: an end of 5000 at
  // time 8000 gives -3000.
  return rebirth->RebirthCDEndTime < 1 ? -1 : rebirth->RebirthCDEndTime - ServerNow();
}

Ptr<const HeroRetrieveConsTemplateVO> HeroRebirthControl::GetCons() {
  const auto row = HeroRetrieveConsTemplateVODataCenter::GetTemplateVO(1, true);
  if (!row) LogError("the rebirth has no row of constants");
  return row;
}

int32_t HeroRebirthControl::GetConsumeDiamond(int64_t time) {
  return ClearingPrice(time, &HeroRetrieveConsTemplateVO::unitConsumeNum);
}

int32_t HeroRebirthControl::GetConsumeItem(int64_t time) {
  return ClearingPrice(time, &HeroRetrieveConsTemplateVO::consumeNum);
}

bool HeroRebirthControl::IsContain(const Shared<ItemInfo>& info) {
  return std::ranges::any_of(rebirth->SelectList, [&](const auto& e) { return e->heroKey == info->heroKey; });
}

void HeroRebirthControl::AddItem(const Shared<ItemInfo>& item) {
  if (!IsContain(item)) rebirth->SelectList.push_back(item);
}

void HeroRebirthControl::RemoveItem(const Shared<ItemInfo>& info) {
  // The key is copied first because `info` may refer to an element of this very list, which the
  // erasing moves.
  std::erase_if(rebirth->SelectList, [key = info->heroKey](const auto& e) { return e->heroKey == key; });
}

HeroList HeroRebirthControl::GetHeroRebirthList(int32_t camp) {
  HeroList heroes = Where(HeroQueries::GetHerosByCampFromStar(camp, kMinRebirthStar), MayBeReborn);
  const auto key = [](const HeroData& hero) {
    // Tuples compare from left to right in ascending order, so the negated fields descend: highest
    // level first, then the smaller camp, then the larger id. Level 100 of camp 2 comes before
    // level 90 of camp 1.
    return std::tuple(-hero.heroServerData->lv, hero.heroTmpl->campType, -hero.heroTmpl->heroID);
  };
  std::stable_sort(heroes.begin(), heroes.end(),
                   [&](const auto& a, const auto& b) { return key(*a) < key(*b); });
  return heroes;
}

Ptr<const HeroRetrieveTemplateVO> HeroRebirthControl::GetTemplate(const Shared<HeroData>& hero) {
  return hero && hero->heroTmpl ? RebirthOf(*hero->heroTmpl) : nullptr;
}

}  // namespace game
