/*
 * Works out which heroes and formation slots offer something to do and publishes the answers as
 * red points. The slot checks build a vector whose entry 0 is unused, fill it from the main
 * line-up and hand it to PublishSlots, which sets one dot per slot and a summary under the plain
 * key. Spare gear is measured as a lead summed over the registered gear kinds. LeaveInBag stores
 * that lead as a baseline, and HasBetterGear is true only above it, which in turn feeds DotsOf and
 * the city's dot.
 */
#include "data/heroes/hero_dots.h"

#include <algorithm>
#include <unordered_map>

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/dots/means_dots.h"
#include "data/formation/common_formation.h"
#include "data/formation/main_line_up.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/role/city_dots.h"
#include "data/role/role_data_center.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/red_points.h"
#include "framework/ui_context.h"
#include "protocol/arena.h"
#include "tables/rows/base.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"

namespace game::HeroDots {
namespace {

using HeroTest = bool (*)(const Shared<HeroData>&);

constexpr int32_t kLastGearPosition = static_cast<int32_t>(EmEquipPosition::HUFU);

void SetPayload(const std::string& key, Payload payload) {
  UiContext::Current().redPoints.eventDispatcher.DispatchEvent(key, std::move(payload));
}

Ptr<const PlayerExpTemplateVO> RoleLevelRow() {
  return PlayerExpTemplateVODataCenter::GetTemplateVO(RoleDataCenter::GetLevel(), false);
}

// By hero: by how much the gear in the bag outranked his own when he was stronger without it.
PerLogin<std::unordered_map<int64_t, int64_t>> left_in_bag;

int64_t LeadAt(int32_t place, int64_t hero) {
  return Registered<GearKind>::Sum(&GearKind::lead_at, place, hero);
}

// Adds what the gear kinds report for the hero as a whole to what they report for each position,
// so that one number can serve as the baseline in left_in_bag.
int64_t LeadOfSpareGear(const HeroData& hero) {
  int64_t lead = Registered<GearKind>::Sum(&GearKind::lead, hero);
  for (int32_t position = 1; position <= kLastGearPosition; ++position) lead += LeadAt(position, hero.Key());
  return lead;
}

// Holds one entry more than count, so that slot n sits at index n: a count of 3 gives four zeros.
// A negative count gives just the unused entry 0.
std::vector<int32_t> BlankSlots(int32_t count) {
  return std::vector<int32_t>(static_cast<size_t>(std::max(count, 0)) + 1);
}

// Ignores a slot of 0 or one beyond the vector, so entries of a formation can be passed in without
// checking their index first.
void SetSlot(std::vector<int32_t>& slots, int32_t slot, int32_t value) {
  if (slot >= 1 && slot < std::ssize(slots)) slots[static_cast<size_t>(slot)] = value;
}

// Only the value 1 lights a slot. Among the values of SlotState that is kSlotCanTakeHero, so {0,
// 2, 1, 3} lights slot 2 alone, and the plain key gets 1 together with the whole vector.
void PublishSlots(EmRedPointType dot, std::vector<int32_t> slots) {
  for (size_t slot = 1; slot < slots.size(); ++slot) {
    SetDot(DotKey(dot, static_cast<int64_t>(slot)), slots[slot] == 1);
  }
  // Has to be counted before the next statement moves the vector away.
  const int32_t any = std::ranges::count(slots, 1) > 0;
  SetPayload(DotKey(dot), MakePayload(any, MakeShared<List<int32_t>>(std::move(slots))));
}

// Of the campaign's team only those count whose places are open in the line-up, too.
void CheckFormationSlots(EmRedPointType dot, HeroTest test) {
  const auto& formation = MainLineUp::Get().slots;
  const auto level = RoleLevelRow();
  // Without a line-up, a level row or heroes nothing is published, and the dots keep their last
  // state.
  if (formation.empty() || !level || HeroQueries::GetAllHero().empty()) return;
  auto slots = BlankSlots(StaticDataCenter::maxFormationSize());
  for (const auto& entry : formation) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(entry->heroKey);
    // The level is compared first: with pvpPlayer at 4, an entry at index 5 is set to 0 and its
    // hero isn't tested.
    SetSlot(slots, entry->index, entry->index <= level->pvpPlayer && hero && test(hero));
  }
  PublishSlots(dot, std::move(slots));
}

bool AnyInFormation(CommonFormation::Tag tag, HeroTest test) {
  return std::ranges::any_of(CommonFormation::GetFormation(tag), [&](int64_t key) {
    const auto hero = HeroQueries::GetHeroDataByHeroKey(key);
    return hero && test(hero);
  });
}

void CheckPveHeroes(EmRedPointType dot, HeroTest test) {
  // Below this wave the dot isn't touched at all, rather than switched off.
  if (RoleDataCenter::War().maxWave < StaticDataCenter::GetConstVO()->trainingRedTime) return;
  SetDot(dot, AnyInFormation(CommonFormation::BattleFormationTag, test));
}

const Registered<DotOfMeans> kHeroDots{{FormationHeroCouldStrength},
                                       {FormationHeroCouldUpGrade},
                                       {FormationHeroCouldAdvance},
                                       {FormationHeroCouldAwaken},
                                       {CheckMainCityHeroRP}};

}  // namespace

// A hero without a stored baseline counts from 0, so a lead of 1 is enough. After LeaveInBag has
// stored 30, a lead of 30 stays silent and 31 counts again.
bool HasBetterGear(const HeroData& hero) {
  const auto left = left_in_bag->find(hero.Key());
  return LeadOfSpareGear(hero) > (left == left_in_bag->end() ? 0 : left->second);
}

void LeaveInBag(const HeroData& hero) {
  (*left_in_bag)[hero.Key()] = LeadOfSpareGear(hero);
  // Both checks depend on HasBetterGear, the first for the formation slots and the second through
  // DotsOf, so a new baseline has to reach both.
  TouchDots(HeroHasStrongEquip);
  TouchDots(CheckMainCityHeroRP);
}

void HeroHasStrongEquip() {
  for (int32_t position = 1; position <= kLastGearPosition; ++position) {
    const auto heroes = MakeShared<List<Value>>();
    for (const auto& hero : HeroQueries::GetAllHero()) {
      // Uses the bare lead of this position. A baseline stored by LeaveInBag doesn't take a hero
      // off these lists; it only affects the slots checked at the end.
      if (LeadAt(position, hero->Key()) > 0) heroes->push_back(hero);
    }
    SetPayload(DotKey(EmRedPointType::HeroHasStrongEquip, position),
               heroes->empty() ? MakePayload() : MakePayload(1, heroes, position));
  }
  CheckFormationSlots(EmRedPointType::FormationHeroHasBetterEquip,
                      [](const Shared<HeroData>& hero) { return HasBetterGear(*hero); });
}

void FormationHeroCouldStrength() {
  CheckFormationSlots(EmRedPointType::FormationHeroCouldStrength, HeroGrowth::CouldStrength);
}

void FormationHeroCouldUpGrade() {
  CheckFormationSlots(EmRedPointType::FormationHeroCouldUpgrade, HeroGrowth::CouldUpStar);
}

void FormationHeroCouldAdvance() {
  CheckFormationSlots(EmRedPointType::FormationHeroCouldAdvance, HeroGrowth::CouldAdvance);
}

void FormationHeroCouldAwaken() {
  CheckFormationSlots(EmRedPointType::FormationHeroCouldAwaken, HeroGrowth::CouldAwaken);
}

// With 5 slots, 4 of them unlocked, entries at 1 and 2 and 4 heroes, two heroes are spare. Slots 3
// and 4 can take one and slot 5 is locked, which gives {0, 2, 2, 1, 1, 3}.
std::vector<int32_t> SlotStates(std::span<const Shared<ArenaEmbattleInfo>> formation, int32_t slots,
                                int32_t unlocked, int32_t heroes) {
  auto states = BlankSlots(slots);
  for (const auto& entry : formation) SetSlot(states, entry->index, kSlotOccupied);
  // The difference is signed: with fewer heroes than entries it falls below 0, and no slot is
  // offered.
  auto spare = heroes - std::ssize(formation);
  for (int32_t slot = 1; slot <= slots; ++slot) {
    int32_t& state = states[static_cast<size_t>(slot)];
    if (slot > unlocked) {
      state = kSlotLocked;
    } else if (state == kSlotEmpty) {
      if (spare-- <= 0) break;
      state = kSlotCanTakeHero;
    }
  }
  return states;
}

void FormationCouldSendHero() {
  const auto level = RoleLevelRow();
  // Unlike CheckFormationSlots, this goes on with an empty line-up, because free slots are what it
  // looks for.
  if (!level || HeroQueries::GetAllHero().empty()) return;
  PublishSlots(EmRedPointType::FormationCouldSendHero,
               SlotStates(MainLineUp::Get().slots, StaticDataCenter::maxFormationSize(), level->pvpPlayer,
                          HeroQueries::GetHeroDataCount()));
}

void CheckPveHeroCanLevelUp() { CheckPveHeroes(EmRedPointType::HeroCanLevelUp, HeroGrowth::CouldLevelUp); }

void CheckPveHeroCanStepUp() { CheckPveHeroes(EmRedPointType::HeroCanStepUp, HeroGrowth::CouldStepUp); }

void PvpHaveStrongHero() {
  const auto level = RoleLevelRow();
  if (!level || !RoleDataCenter::IsFunctionOpened(EmFunctionID::Arena)) return;
  // A copy, so that sorting and cutting it leave the order of the stored heroes alone.
  HeroList best = HeroQueries::GetAllHero();
  std::stable_sort(best.begin(), best.end(),
                   [](const auto& a, const auto& b) { return HeroOrder::SortHeroByPower(a, b) < 0; });
  // With 10 heroes and a pvpPlayer of 6 the best 6 remain, with 4 heroes all 4 do. A limit of 0 or
  // less leaves nobody, and the dot is then dark.
  best.resize(std::min(best.size(), static_cast<size_t>(std::max(level->pvpPlayer, 0))));
  const int32_t lit = std::ranges::any_of(best, [](const auto& hero) { return !IsOnPvpFormation(*hero); });
  SetPayload(DotKey(EmRedPointType::PvpHaveStrongHero),
             MakePayload(lit, MakeShared<List<Value>>(best.begin(), best.end())));
}

bool HasDots(const HeroData& hero) {
  constexpr CommonFormation::Tag kLineUps[] = {CommonFormation::PVPFormationTag_ArenaNewDefense,
                                               CommonFormation::BattleFormationTag,
                                               CommonFormation::PVPFormationTag_MineralDefense};
  return IsShowRedPoint() && std::ranges::any_of(kLineUps, [&](CommonFormation::Tag tag) {
           return CommonFormation::IsInDefFormationByTarget(tag, hero.Key());
         });
}

// A lent hero can only be dressed, and a lent level not be raised.
TabDots DotsOf(const Shared<HeroData>& hero) {
  // The order matters: HasDots needs a hero, and the lines below read his table row.
  if (!hero || !hero->heroTmpl || !HasDots(*hero)) return {};
  const HeroTemplateVO& row = *hero->heroTmpl;
  const bool own = !hero->IsTrial();
  return {.level = own && !HasLentLevel(hero->Key()) &&
                   HeroGrowth::HeroCanSpecialLvUp(hero->heroServerData->lv, row.star),
          .gear = HasBetterGear(*hero),
          .star = own && HeroGrowth::HasStarUpPage(row) && HeroGrowth::CouldUpStar(hero)};
}

void CheckMainCityHeroRP() {
  // DotsOf returns nothing for heroes outside the line-ups named in HasDots, so those can't light
  // the button.
  SetDot(EmRedPointType::MainCityHeroRedPoint,
         std::ranges::any_of(HeroQueries::GetAllHero(), [](const auto& hero) { return DotsOf(hero).Any(); }));
}

// Goes by the list in the role's state, not by CommonFormation, which HasDots asks.
bool IsOnPveFormation(const HeroData& hero) {
  return std::ranges::any_of(RoleDataCenter::State().pveRoleHeroList,
                             [&](const auto& entry) { return entry->heroKey == hero.Key(); });
}

bool IsOnPvpFormation(const HeroData& hero) {
  return std::ranges::any_of(RoleDataCenter::State().pvpRoleHeroList,
                             [&](const auto& entry) { return entry->heroKey == hero.Key(); });
}

}  // namespace game::HeroDots
