#pragma once

#include <array>
#include <map>
#include <string_view>
#include <vector>

#include "data/heroes/hero_compound.h"
#include "protocol/heronew.h"

namespace game::heroes {

// The hero that is to gain a star, and the materials that the player has chosen for it, slot by slot.
class CompoundChoice {
 public:
  static constexpr size_t kNone = kFormulaSlots;  // no slot

  void Begin(const HeroData& main);
  void Clear() { *this = {}; }
  bool HasMain() const { return !slots_[0].empty(); }
  int64_t MainKey() const { return HasMain() ? slots_[0].front().key : 0; }
  Ptr<const formulaTemplateVO> formula() const { return formula_; }  // null if the hero can't be compounded
  const MaterialNeed& Need(size_t slot) const { return needs_[slot]; }
  const CompoundMaterials& In(size_t slot) const { return slots_[slot]; }

  size_t SlotOf(const CompoundMaterial& material) const;
  size_t SlotFor(const HeroAndMaterialHeroData& entry) const;  // the first that it fits, full or not

  // Puts the candidate into a slot that has room for it, first into one that few others fit. Otherwise
  // returns the key of the text that says why not.
  std::string_view Offer(const HeroAndMaterialHeroData& entry);
  void Remove(const CompoundMaterial& material);
  void Empty(size_t slot) { slots_[slot].clear(); }
  void DropLost();

  bool IsComplete() const;
  std::vector<int64_t> SpentHeroes() const;              // without the main one
  std::vector<int64_t> HeroesBeside(size_t slot) const;  // in the other slots
  bool SpendsHeroAbove(int32_t level) const;
  // A legendary hero in a slot that others could fill; empty without one.
  std::string_view RareHeroName() const;
  Shared<HeroUpStarBean> MakeRequest() const;

  bool operator==(const CompoundChoice&) const = default;

 private:
  std::array<size_t, kFormulaSlots - 1> PickiestFirst() const;

  Ptr<const formulaTemplateVO> formula_;
  FormulaNeeds needs_;
  std::array<CompoundMaterials, kFormulaSlots> slots_;
};

// The keys by which one slot is sent. The server takes the id of a material hero for all of a slot's units.
std::vector<int64_t> SentKeys(const CompoundMaterials& slot);

Shared<HeroUpStarBean> MakeRequest(const OneKeyCompoundData& compound);

// Shows the new heroes in the reward pop-up.
void ShowCompounded(const GC_Hero_Up_Star_Msg& answer, Callback<> closed);

}  // namespace game::heroes
