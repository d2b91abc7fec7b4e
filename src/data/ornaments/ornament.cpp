/*
 * Holds the rules of a single ornament: the experience it gives as material, its place in three
 * sorted lists, and its attributes at a level. Each sort function compares tuples built from the
 * row and the record, with falling fields negated so that one ascending comparison serves all. The
 * bag order also needs the wearer's sort value, which UpdateHeroSortValue must have stored before
 * the sort begins.
 */
#include "data/ornaments/ornament.h"

#include <tuple>

#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "enums/heroes.h"
#include "shell/texts.h"
#include "tables/rows/ornaments.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// Widened before the negation, since the lowest int32_t has no positive counterpart in 32 bits.
int64_t Falling(int32_t value) { return -int64_t{value}; }

int32_t OrnamentLevel(const OrnamentDataInfo& ornament) {
  return ornament.OrnamentBagInfo ? ornament.OrnamentBagInfo->lv : 0;
}

// A positive value of the wearer is negated and so comes before the 0 of an unworn ornament: 500
// becomes -500. Within the same value the position decides, then grade, isGold, refinement, level
// and id, the last five falling.
auto OrnamentBagOrder(const OrnamentDataInfo& ornament) {
  const OrnamentsTemplateVO& row = *ornament.ornamentsTempVO;
  const int32_t refined = ornament.OrnamentBagInfo ? ornament.OrnamentBagInfo->refinelv : 0;
  return std::tuple(ornament.Wearer() != 0 ? -ornament.ownHeroSortValue : 0, row.equipType,
                    Falling(row.grade), Falling(row.isGold), Falling(refined),
                    Falling(OrnamentLevel(ornament)), Falling(row.ornamentsID));
}

// False sorts before true, so experience ornaments lead. Among themselves they go by falling grade
// and then id; the others compare the experience they give in between.
auto OrnamentMaterialOrder(const OrnamentDataInfo& ornament) {
  const bool is_experience = ornament.IsExperience();
  return std::tuple(!is_experience, Falling(ornament.ornamentsTempVO->grade),
                    is_experience ? 0 : Falling(ornament.provideExp), ornament.ornamentsTempVO->ornamentsID);
}

auto OrnamentRaidOrder(const OrnamentDataInfo& ornament) {
  const OrnamentsTemplateVO& row = *ornament.ornamentsTempVO;
  return std::tuple(Falling(row.grade), Falling(OrnamentLevel(ornament)), row.equipType, ornament.fight,
                    Falling(row.ornamentsID));
}

}  // namespace

bool OrnamentDataInfo::IsExperience() const {
  return ornamentsTempVO && EmEquipPosition{ornamentsTempVO->equipType} == EmEquipPosition::JINGYANSHIPING;
}

void OrnamentDataInfo::CalculateProvideExp() {
  // Without a row or a record the former value stays.
  if (!ornamentsTempVO || !OrnamentBagInfo) return;
  // Adds the row's own experience, the total for the level reached and the progress within it:
  // 100, 250 and 30 give 380. A level without a row adds nothing.
  const auto level =
      StaticDataCenter::GetOrnamentsUpTemplateData(ornamentsTempVO->grade, OrnamentBagInfo->lv);
  provideExp =
      static_cast<int32_t>(ornamentsTempVO->exp + (level ? level->totalExp : 0) + OrnamentBagInfo->exp);
}

void OrnamentDataInfo::UpdateHeroSortValue() {
  // A wearer that is not found gives 0, the same as no wearer.
  const auto hero = Wearer() != 0 ? HeroQueries::GetHeroDataByHeroKey(Wearer()) : nullptr;
  ownHeroSortValue = hero ? HeroOrder::CalculateHeroSortValue(*hero) : 0;
}

bool OrnamentDataInfo::BagListSortFunc(const Entry& a, const Entry& b) {
  return OrnamentBagOrder(*a) < OrnamentBagOrder(*b);
}

bool OrnamentDataInfo::EnhanceChooseMaterialSortFunc(const Entry& a, const Entry& b) {
  return OrnamentMaterialOrder(*a) < OrnamentMaterialOrder(*b);
}

bool OrnamentDataInfo::PickShowSortFunc(const Entry& a, const Entry& b) {
  return OrnamentRaidOrder(*a) < OrnamentRaidOrder(*b);
}

int32_t OrnamentAttribute::At(const OrnamentsTemplateVO& row, int32_t level) const {
  // The member access binds tighter than the product: a base of 100 and 12 per level give 160 at
  // level 5.
  return row.*base + row.*per_level * level;
}

std::string OrnamentAttribute::Text(int32_t value) const {
  return is_percent ? PercentText(value) : Join(value);
}

std::string OrnamentAttribute::PercentText(int32_t hundredths) {
  // Divided as float to keep the fraction: 1250 becomes 12.5, where integers would give 12.
  return Format("{0}%", static_cast<float>(hundredths) / 100);
}

std::span<const OrnamentAttribute> OrnamentAttribute::All() {
  using Row = OrnamentsTemplateVO;
  using Refined = OrnamentsRefineTemplateVO;
  // Entries that leave out the last field are percentages by its default; the first two are plain
  // numbers. The array is static because the returned span only points to it.
  static constexpr OrnamentAttribute kAttributes[] = {
      {"propertyName1", &Row::attack, &Row::attackUp, &Refined::attackUp2, false},
      {"propertyName3", &Row::hp, &Row::hpUp, &Refined::hpUp2, false},
      {"propertyName7", &Row::hit, &Row::hitUp, &Refined::hitUp2},
      {"propertyName4", &Row::crit, &Row::critUp, &Refined::critUp2},
      {"propertyName6", &Row::dodge, &Row::dodgeUp, &Refined::dodgeUp2},
      {"propertyName5", &Row::tenacity, &Row::tenacityup, &Refined::tenacityup2},
      {"propertyName8", &Row::block, &Row::blockup, &Refined::blockUp2},
      {"propertyName9", &Row::rudov, &Row::stormup, &Refined::rudovUp2},
  };
  return kAttributes;
}

}  // namespace game
