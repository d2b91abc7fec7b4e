/*
 * Works out what the workshop shows and charges: names and order of pieces, the gold for a level,
 * the progress of refining and the needs of a promotion. The functions keep no state of their own
 * and read the tables and the player's belongings at each call. RefineState::Of collects the
 * values, limits and waiting changes of a piece once, and the other methods of RefineState derive
 * their answers from that copy, so a new state must be made after a roll.
 */
#include <algorithm>

#include "data/heroes/hero_queries.h"
#include "data/items/owned.h"
#include "data/items/quality.h"
#include "enums/items.h"
#include "features/equipment/workshop.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"

namespace game::equipment {

// A piece at grade 4 can still be promoted; at 5 has_next is false.
constexpr int32_t kLastGrade = 5;

BagDataCenter::Equips Sorted(BagDataCenter::Equips pieces) {
  // Refreshes the sort values before they are compared. The caller's list keeps its order, being
  // passed by value, but the pieces themselves are shared. Equal pieces stay in the order they
  // came in.
  for (const auto& piece : pieces) piece->UpdateSortValue();
  std::ranges::stable_sort(pieces, EquipDataInfo::EquipBagListSortFunc);
  return pieces;
}

std::string NameOf(const EquipTemplateVO& row) {
  // The grade of the row is the piece's quality here, not how far it has been refined.
  return MUtils::Colored(MUtils::GetItemQualityColor(row.grade), TextOf(row.nameID));
}

std::string WearerOf(const EquipDataInfo& piece) {
  // A missing record and a heroKey of 0 both mean that nobody wears it. A key without a known hero
  // gives an empty name as well.
  const int64_t key = piece.equipBagInfo ? piece.equipBagInfo->heroKey : 0;
  const auto hero = key != 0 ? HeroQueries::GetHeroDataByHeroKey(key) : nullptr;
  return hero && hero->heroTmpl ? TextOf(hero->heroTmpl->nameType) : "";
}

// Also of the first steps, which make no whole grade yet.
std::string GradeText(int32_t grade) { return TextOf("Refine_Grade", grade); }

// Treasures and amulets, which the table does not price, cost what a weapon of an armour's grade does.
int32_t GoldForLevel(int32_t level, int32_t quality, int32_t equipType) {
  constexpr int32_t kWeapon = 1, kPricedTypes = 4, kTypes = 6;
  // Must come before the lookup, since a type of 0 would index the prices at -1.
  if (equipType < 1 || equipType > kTypes) return 0;
  const bool is_priced = equipType <= kPricedTypes;
  for (const EquipMoneyTemplateVO& row : EquipMoneyTemplateVODataCenter::All()) {
    const auto prices = row.levels();
    // Type 3 reads prices[2] and compares that entry's own grade. Type 5 or 6 reads prices[0], the
    // weapon's, and compares the row's armorGrade instead. The first row that matches both quality
    // and level gives the price.
    const auto& price = prices[(is_priced ? equipType : kWeapon) - 1];
    const int32_t grade = is_priced ? price.grade : row.armorGrade;
    if (grade == quality && price.theLevel == level) return price.money;
  }
  return 0;
}

RefineState RefineState::Of(const EquipTemplateVO& row, const EquipRefineInfo& info) {
  RefineState state;
  const EquipFinishSuccinct& kept = *info.equipFinishSuccinct;
  const EquipCurSuccinct& rolled = *info.equipCurSuccinct;
  state.grade = kept.grade;
  state.has_next = state.grade < kLastGrade;
  const auto limits = SuccinctTemplateVODataCenter::GetTemplateVO(row.equipID, false);
  // Without a row of limits the attributes stay empty, which IsEmpty reports; the grade is already
  // set.
  if (!limits) return state;
  // The first array holds what the piece has kept, the second what the latest roll would change.
  // Both are matched to the limits by position, so a row may name four attributes at most.
  const int32_t values[] = {kept.curValue1, kept.curValue2, kept.curValue3, kept.curValue4};
  const int32_t changes[] = {rolled.value1, rolled.value2, rolled.value3, rolled.value4};
  size_t i = 0;
  for (const auto [type, limit] : limits->limits()) {
    state.attributes.push_back({type, values[i], EquipRefine::RaisedLimit(limit, state.grade), changes[i]});
    ++i;
  }
  return state;
}

// Also true without any attributes, so IsEmpty has to be asked first to tell a full piece from one
// that cannot be refined.
bool RefineState::IsFull() const { return std::ranges::all_of(attributes, &Attribute::IsFull); }

bool RefineState::IsHalfFull() const {
  int64_t values = 0, limits = 0;
  for (const Attribute& each : attributes) {
    values += each.value;
    limits += each.limit;
  }
  // Compares the sums, so one high attribute can make up for a low one. With limits of 400 in
  // total, 200 is not enough and 201 is.
  return limits / 2 < values;
}

bool RefineState::Waits() const {
  return std::ranges::any_of(attributes, [](const Attribute& each) { return each.change != 0; });
}

bool RefineState::HasGain() const {
  // One rise is enough, even if other attributes fall in the same roll.
  return std::ranges::any_of(attributes, [](const Attribute& each) { return each.change > 0; });
}

bool RefineState::CanReroll() const {
  // A waiting change of -3 on an attribute at 40 of 100 allows another roll. If only gains wait,
  // or the losses are on full attributes, it does not.
  return !Waits() || std::ranges::any_of(
                         attributes, [](const Attribute& each) { return each.change < 0 && !each.IsFull(); });
}

RefineState::View RefineState::Shown() const {
  return !IsFull() ? View::Refine : has_next ? View::Promote : View::Full;
}

AdvanceGain AdvanceOf(int32_t equip, int32_t grade) {
  const auto now = StaticDataCenter::GetAdvanceTemplateVO(equip, grade);
  const auto next = StaticDataCenter::GetAdvanceTemplateVO(equip, grade + 1);
  // A value of 1250 becomes 12.5. A missing row counts as 0, so a grade without a row before or
  // after it still gives a result.
  const auto percent = [](const auto& row) { return row ? row->value / 100.0 : 0; };  // of ten-thousandths
  AdvanceGain gain{.now = percent(now), .next = percent(next)};
  // Either row can name the attribute; the type stays 0 if both are missing.
  if (const auto& row = now ? now : next) gain.type = row->succinct;
  return gain;
}

// Copies of the piece come first, since they are missed first. An item may stand in for them.
std::vector<PromotionNeed> NeedsOf(const EquipTemplateVO& row, int32_t grade) {
  const auto price = StaticDataCenter::GetPromotionTempVOByGradeAndStage(row.grade, grade, row.isGold);
  // An empty result can thus mean that no price is known, not just that nothing is needed.
  if (!price) return {};
  const auto copies = [](int32_t id, int32_t needed) {
    return PromotionNeed{EItemType::EquipmentAndDebris, id, EquipRefine::CountUntouchedEquips(id), needed};
  };
  std::vector<PromotionNeed> needs;
  if (price->equipNum > 0) {
    const PromotionNeed own = copies(row.equipID, price->equipNum);
    const PromotionNeed stand_in = {EItemType{price->replaceItemType}, price->replaceItemID,
                                    OwnedCount(price->replaceItemType, price->replaceItemID),
                                    price->replaceItemNum};
    // The item is listed only if it suffices and the copies do not. With 1 of 2 copies and 5 of 5
    // items the item is taken; with 3 of 5 items the copies stay listed as what is missing.
    needs.push_back(own.Enough() || !stand_in.Enough() ? own : stand_in);
  }
  if (price->itmeNum1 > 0) {
    needs.push_back({EItemType{price->itmeType1}, price->itmeID1,
                     OwnedCount(price->itmeType1, price->itmeID1), price->itmeNum1});
  }
  const auto more = StaticDataCenter::GetPromotionAddVOByEqupId(row.equipID, grade);
  // These further pieces depend on the equipment itself, not on its quality, and are added after
  // the common needs.
  if (more && more->additionItemNum > 0) needs.push_back(copies(more->additionItemID, more->additionItemNum));
  return needs;
}

}  // namespace game::equipment
