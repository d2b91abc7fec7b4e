/*
 * Tracks which heroes and material units fill the slots of a star-up formula, and turns them into
 * a request. Begin puts the main hero into slot 0 and reads the needs of the other slots from its
 * formula; Offer then fills those slots, and DropLost removes what has since become unusable. A
 * request list has the same index as its slot, and building one from a choice needs a formula. The
 * server's answer ends up as a reward pop-up.
 */
#include "features/heroes/compound_choice.h"

#include <algorithm>

#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_uses.h"
#include "data/items/reward_popup.h"
#include "data/items/rewards.h"
#include "data/lists.h"
#include "enums/items.h"
#include "protocol/shown_skin.h"
#include "tables/rows/heroes.h"
#include "tables/rows/heroes_growth.h"

namespace game::heroes {
namespace {

// The array holds handles to the request's own lists, so what is pushed through it lands in the
// request.
auto KeyLists(const HeroUpStarBean& request) {
  return std::array{request.material1Keys, request.material2Keys, request.material3Keys,
                    request.material4Keys};
}

}  // namespace

void CompoundChoice::Begin(const HeroData& main) {
  Clear();
  slots_[0].push_back({main.Key()});
  const HeroTemplateVO& row = *main.heroTmpl;
  // The main hero stays in slot 0 even without a formula, so that a hero who can't be compounded
  // differs from no hero at all.
  if (row.canStar != 1) return;
  formula_ = HeroGrowth::GetCompoundFormulaTempDataByMainMaterial(row.heroID, row.campType);
  if (formula_) needs_ = NeedsOf(*formula_);
}

size_t CompoundChoice::SlotOf(const CompoundMaterial& material) const {
  size_t slot = 0;
  while (slot < kFormulaSlots && !Contains(slots_[slot], material)) ++slot;
  return slot;
}

size_t CompoundChoice::SlotFor(const HeroAndMaterialHeroData& entry) const {
  size_t slot = 1;
  while (slot < kFormulaSlots && !(needs_[slot].count > 0 && needs_[slot].Fits(entry))) ++slot;
  return slot;
}

std::array<size_t, kFormulaSlots - 1> CompoundChoice::PickiestFirst() const {
  std::array<size_t, kFormulaSlots - 1> order{1, 2, 3};
  // False sorts before true: needs for one certain hero come first, then those for a camp, then
  // open ones. If slot 1 is open, slot 2 asks for a camp and slot 3 for a hero, the order is 3, 2,
  // 1.
  std::ranges::stable_sort(
      order, {}, [this](size_t slot) { return std::pair(needs_[slot].heroId == 0, needs_[slot].camp == 0); });
  return order;
}

std::string_view CompoundChoice::Offer(const HeroAndMaterialHeroData& entry) {
  for (const size_t slot : PickiestFirst()) {
    if (std::ssize(slots_[slot]) >= needs_[slot].count || !needs_[slot].Fits(entry)) continue;
    slots_[slot].push_back(entry.material);
    // The check looks at all spent heroes together, so the candidate goes in first and comes out
    // again if there is an objection.
    const std::string_view why = WhyHeroesStay(SpentHeroes());
    if (!why.empty()) slots_[slot].pop_back();
    return why;
  }
  return IsComplete() ? "immortalGarden_finish" : "immortalGarden_noChoice";
}

// Leaves formula_ and needs_ alone, so the main hero is given up through Clear instead.
void CompoundChoice::Remove(const CompoundMaterial& material) {
  for (CompoundMaterials& slot : slots_) std::erase(slot, material);
}

void CompoundChoice::DropLost() {
  if (HasMain() && !slots_[0].front().Exists()) return Clear();
  for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
    std::erase_if(slots_[slot], [](const CompoundMaterial& material) { return !material.MayBeUsedUp(); });
  }
}

bool CompoundChoice::IsComplete() const {
  // Slot 0 needs no check: Begin fills it before it sets formula_.
  if (!formula_) return false;
  for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
    if (std::ssize(slots_[slot]) < needs_[slot].count) return false;
  }
  return true;
}

std::vector<int64_t> CompoundChoice::HeroesBeside(size_t slot) const {
  std::vector<int64_t> keys;
  for (const CompoundMaterials& other : slots_) {
    if (&other != &slots_[slot]) std::ranges::copy(HeroKeysOf(other), std::back_inserter(keys));
  }
  return keys;
}

std::vector<int64_t> CompoundChoice::SpentHeroes() const {
  std::vector<int64_t> keys;
  for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
    const std::vector<int64_t> heroes = HeroKeysOf(slots_[slot]);
    keys.insert(keys.end(), heroes.begin(), heroes.end());
  }
  return keys;
}

bool CompoundChoice::SpendsHeroAbove(int32_t level) const {
  return std::ranges::any_of(SpentHeroes(), [level](int64_t key) {
    const auto hero = HeroQueries::GetHeroDataByKey(key);
    return hero && hero->heroServerData->lv > level;
  });
}

std::string_view CompoundChoice::RareHeroName() const {
  std::string_view name;
  for (size_t slot = 1; slot < kFormulaSlots; ++slot) {
    if (needs_[slot].heroId != 0) continue;
    for (const int64_t key : HeroKeysOf(slots_[slot])) {
      const auto hero = HeroQueries::GetHeroDataByKey(key);
      if (!hero || hero->heroTmpl->heroQuality < kLegendaryQuality) continue;
      // The break leaves only the inner loop, so with finds in several slots the last slot's name
      // is returned.
      name = hero->heroTmpl->nameType;
      break;
    }
  }
  return name;
}

Shared<HeroUpStarBean> CompoundChoice::MakeRequest() const {
  const auto request = MakeShared<HeroUpStarBean>();
  request->id = formula_->ID;
  const auto lists = KeyLists(*request);
  for (size_t slot = 0; slot < kFormulaSlots; ++slot) {
    for (const int64_t key : SentKeys(slots_[slot])) lists[slot]->push_back(key);
  }
  return request;
}

std::vector<int64_t> SentKeys(const CompoundMaterials& slot) {
  const auto is_like_first = [&](const CompoundMaterial& material) {
    return !material.IsHero() && material.material_id == slot.front().material_id;
  };
  std::vector<int64_t> keys;
  for (const CompoundMaterial& material : slot) keys.push_back(material.SentAs());
  // Three units of the same material hero become one key. A slot with a hero or with different
  // units keeps one key for each entry.
  if (!slot.empty() && std::ranges::all_of(slot, is_like_first)) keys.resize(1);
  return keys;
}

Shared<HeroUpStarBean> MakeRequest(const OneKeyCompoundData& compound) {
  const auto request = MakeShared<HeroUpStarBean>();
  request->id = compound.formulaTemp->ID;
  const auto lists = KeyLists(*request);
  for (size_t slot = 0; slot < kFormulaSlots; ++slot) {
    for (const auto& entry : compound.materials[slot]) lists[slot]->push_back(entry.material.SentAs());
  }
  return request;
}

void ShowCompounded(const GC_Hero_Up_Star_Msg& answer, Callback<> closed) {
  const auto rewards = MakeShared<List<Shared<RewardData>>>();
  for (const auto& change : *answer.heroNewOldBeanList) {
    // The second record is the hero after the star-up, so an entry without one has nothing to
    // show.
    if (change->heroDetailedList->size() < 2) continue;
    const HeroAttributeBean& hero = *(*change->heroDetailedList)[1];
    rewards->push_back(MakeRewardData({EItemType::Hero, hero.heroId, 1}));
    rewards->back()->param = Join(ShownSkin(hero));
  }
  CommonRewardPanel::Show(rewards, {.closed = std::move(closed),
                                    .source = static_cast<int32_t>(EmSytemAwardType::ONEKEYCOMPLATE)});
}

}  // namespace game::heroes
