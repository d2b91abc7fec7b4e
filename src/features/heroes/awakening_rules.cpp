/*
 * Decides what may pay for an awakening and puts it in the form that the request needs. An entry
 * is a kind with an id, and stands for an owned hero, a stack of fragments or a card. Named
 * materials are paid for through PaymentFor, open ones through the choices that ToggleAwakenChoice
 * keeps, and ConsumeRecordOf translates both for the server.
 */
#include "features/heroes/awakening_rules.h"

#include <algorithm>

#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_queries.h"
#include "enums/items.h"
#include "features/heroes/common.h"
#include "tables/rules/heroes.h"

namespace game::heroes {
namespace {

constexpr auto kOwnedHeroKind = static_cast<int32_t>(EItemType::Hero);

// 0 for an item.
int32_t HeroIdOf(const RewardItemData& entry) {
  if (IsFragmentKind(entry.rewardKind)) return HeroOfFragment(entry.rewardId);
  return entry.rewardKind == kOwnedHeroKind ? entry.rewardId : 0;
}

bool IsSameEntry(const RewardItemData& a, const RewardItemData& b) {
  return a.rewardKind == b.rewardKind && a.rewardId == b.rewardId;
}

// A canresolve of 1 is what blocks an entry here. Cards are never blocked. The rows are used
// unchecked, so a hero's or fragment's id must be in its table.
bool IsProtected(const RewardItemData& entry) {
  if (IsFragmentKind(entry.rewardKind))
    return StaticDataCenter::GetHeroFragmentTemplate(entry.rewardId)->canresolve == 1;
  return entry.rewardKind == kOwnedHeroKind &&
         StaticDataCenter::GetHeroTemplate(entry.rewardId)->canresolve == 1;
}

// The row's heroID is the id of the fragments themselves, under which they are counted, and not
// that of the hero they make.
bool HasEnoughFragments(const HeroFragmentTemplateVO& row) {
  return HeroFragments::GetHeroDebrisCountByID(row.heroID) >= row.synthesis;
}

}  // namespace

int32_t FragmentKindOf(const HeroFragmentTemplateVO& row) {
  return static_cast<int32_t>(row.herocampType != 0 ? EItemType::HeroDebrisNotSingle : EItemType::HeroDebris);
}

Shared<RewardItemData> MakeEntry(int32_t kind, int32_t id, int32_t count) {
  const auto entry = MakeShared<RewardItemData>();
  entry->rewardKind = kind;
  entry->rewardId = id;
  entry->rewardCount = count;
  return entry;
}

Shared<List<int32_t>> NamedHeroes(const GrowupAwakenVO& row) {
  const auto ids = MakeShared<List<int32_t>>();
  for (const int32_t id : {row.Material1, row.Material2, row.Material3, row.Material4, row.Material5}) {
    if (id > kFirstNamedMaterial) ids->push_back(id);
  }
  // The awakening hero is refused as well, so it cannot be used up for itself.
  ids->push_back(row.heroID);
  return ids;
}

// Fragments come first, so an owned hero is spared while its fragments suffice. With 50 needed, 50
// owned pay and 49 do not.
Shared<RewardItemData> PaymentFor(int32_t heroId, bool mayUseFragments) {
  const auto fragment = HeroFragmentTemplateVODataCenter::GetTemplateVO(FragmentOf(heroId), false);
  if (mayUseFragments && fragment && HasEnoughFragments(*fragment))
    return MakeEntry(FragmentKindOf(*fragment), fragment->heroID, fragment->synthesis);
  return HeroQueries::GetHeroDataByHeroId(heroId) ? MakeEntry(kOwnedHeroKind, heroId) : nullptr;
}

Shared<AwakenConsumeBase> ConsumeRecordOf(const RewardItemData& payment) {
  const auto record = MakeShared<AwakenConsumeBase>();
  constexpr int32_t kHero = 1, kFragments = 2, kHeroCard = 3;
  record->ConsumptionType = payment.rewardKind == kOwnedHeroKind ? kHero
                            : IsFragmentKind(payment.rewardKind) ? kFragments
                                                                 : kHeroCard;
  record->Id = payment.rewardId;
  return record;
}

bool IsChosen(const AwakenChoices& chosen, const RewardItemData& entry) {
  return std::ranges::any_of(chosen, [&](const auto& other) { return IsSameEntry(*other, entry); });
}

// The order of the checks matters. Taking out comes before the test for a full list, so with two
// of two chosen a tap on one of them still removes it, while a tap on a third is refused.
std::string_view ToggleAwakenChoice(AwakenChoices& chosen, const RewardItemData& entry, size_t needed,
                                    std::span<const int32_t> forbidden) {
  const int32_t hero = HeroIdOf(entry);
  if (IsFragmentKind(entry.rewardKind) &&
      !HasEnoughFragments(*StaticDataCenter::GetHeroFragmentTemplate(entry.rewardId)))
    return "hero_Awakening_DebrisNotEnough";
  // A card has no hero id, so its item id is compared instead.
  if (std::ranges::count(forbidden, hero != 0 ? hero : entry.rewardId))
    return "hero_Awakening_ConfigHeroHave";
  if (IsProtected(entry)) return "hero_Awakening_HeroCannotResolve";
  if (std::erase_if(chosen, [&](const auto& other) { return IsSameEntry(*other, entry); }) > 0) return {};
  if (chosen.size() >= needed) return "hero_Awakening_ChooseFullTip";
  // The same hero cannot be chosen twice, once as itself and once as its fragments.
  if (hero != 0 &&
      std::ranges::any_of(chosen, [hero](const auto& other) { return HeroIdOf(*other) == hero; }))
    return "hero_Awakening_ConfigHeroHave";
  chosen.push_back(MakeEntry(entry.rewardKind, entry.rewardId, entry.rewardCount));
  return {};
}

}  // namespace game::heroes
