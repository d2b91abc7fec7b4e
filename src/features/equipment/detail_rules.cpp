/*
 * Works out what a description says, without touching a screen. `DetailLines` uses up its own copy
 * of the bonuses as it goes, so what went into one line can't turn up again in a later one. The
 * other functions find a piece's suit, the suit's tiers, what a hero wears, and the piece that an
 * id and a key stand for.
 */
#include <cmath>

#include "engine/text.h"
#include "enums/heroes.h"
#include "features/equipment/detail.h"
#include "shell/texts.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"

namespace game::equipment {
namespace {

constexpr int32_t kFirstFragment = 100000;  // a fragment's id is its piece's with two more digits

// Takes the bonus out of the map.
std::optional<TalentBonus> Take(std::map<int32_t, TalentBonus>& bonuses, int32_t attribute) {
  // Extracting removes the entry, so the later loops in `DetailLines` see only what is left.
  const auto found = bonuses.extract(attribute);
  return found.empty() ? std::nullopt : std::optional(found.mapped());
}

// Divides last, so that halves stay exact.
double Part(double whole, const std::optional<TalentBonus>& share) {
  // A bonus that isn't a percentage is divided by 1, so `Part(1, more)` is simply its value. No
  // bonus gives 0.
  return share ? whole * share->value / (share->displayKind == kAsPercent ? kWholeShare : 1) : 0;
}

std::string Gain(double value, bool percent) {
  // Percentages keep one decimal if they need it: "+2.5%", but "+3%". Other values are rounded, by
  // default with halves to the even side: 12.5 gives "+12" and 13.5 gives "+14".
  return percent ? Format("+{0:0.#}%", value) : Format("+{0:N0}", std::nearbyint(value));
}

}  // namespace

std::vector<DetailLine> DetailLines(const EquipTemplateVO& row, TalentBonuses bonuses) {
  using enum EmHeroAttributes;
  const std::pair<EmHeroAttributes, int32_t> own[] = {{Attack, row.attack},
                                                      {HP, row.hp},
                                                      {PhyDefense, row.armor},
                                                      {MagDefense, row.magicResistance},
                                                      {KXAttack, row.KXattack}};
  std::vector<DetailLine> lines;
  for (const auto& [type, base] : own) {
    // A bonus to an attribute that the piece lacks stays in the map and gets a line of its own
    // below.
    if (base <= 0) continue;
    const auto attribute = static_cast<int32_t>(type);
    const auto share = Take(bonuses.percent, attribute), more = Take(bonuses.addition, attribute);
    // The share is taken of the base alone. With a base of 200, a share of a tenth and 15 more,
    // this is 200 + 20 + 15 = 235.
    const double value = base + Part(base, share) + Part(1, more);
    lines.push_back({attribute, Gain(value, false), share || more});
  }
  // Additions come before the percentages that are left, so that a share of the same attribute
  // raises this line instead of making a second one.
  for (const auto& [attribute, bonus] : std::exchange(bonuses.addition, {})) {
    const auto share = Take(bonuses.percent, attribute);
    const double value = bonus.Shown() + Part(bonus.Shown(), share);
    lines.push_back({attribute, Gain(value, bonus.displayKind == kAsPercent), true});
  }
  for (const auto& [attribute, bonus] : bonuses.percent)
    lines.push_back({attribute, Gain(bonus.Shown(), bonus.displayKind == kAsPercent), true});
  return lines;
}

std::vector<SuitTier> SuitTiers(const SuitTemplateVO& suit) {
  std::string text;
  const auto add = [&](int32_t attribute, const auto& amount) {
    // 0 marks an unused column.
    if (attribute == 0) return;
    const std::string bonus = Join(TextOf(Join("propertyName", attribute)), " +", amount);
    text = text.empty() ? bonus : TextOf("Text_List", text, bonus);
  };
  std::vector<SuitTier> tiers;
  // Empties the text for the next tier, so each tells only what it adds itself. A tier without
  // attributes is still listed, which keeps the number at three.
  const auto close = [&](int32_t pieces) { tiers.push_back({pieces, std::exchange(text, {})}); };
  add(suit.property11, suit.pronum11);
  close(2);
  add(suit.property21, suit.pronum21);
  add(suit.property22, suit.pronum22);
  close(3);
  add(suit.property31, suit.pronum31);
  add(suit.property32, suit.pronum32);
  add(suit.property33, suit.pronum33);
  add(suit.property34, suit.pronum34);
  close(4);
  return tiers;
}

Ptr<const SuitTemplateVO> SuitOf(int32_t equip) {
  // Piece 1005 is looked up as it is, and fragment 100512 as 100512 / 100 = 1005.
  return StaticDataCenter::GetSuitTempByEquipID(equip < kFirstFragment ? equip : equip / 100);
}

std::vector<int32_t> WornBy(int64_t hero) {
  std::vector<int32_t> ids;
  // 0 stands for no hero, who wears nothing.
  if (hero == 0) return ids;
  for (const auto& piece : BagDataCenter::GetEquipsOnHero(hero)) {
    if (piece) ids.push_back(piece->equipTemplateVO->equipID);
  }
  return ids;
}

Shared<EquipDataInfo> PieceOf(int32_t id, int64_t key) {
  // A piece found by its key wins over the id. An unknown key falls through to the preview.
  if (const auto owned = key != 0 ? BagDataCenter::GetEquipByKey(key) : nullptr) return owned;
  const auto preview = MakeShared<EquipDataInfo>();
  // Only the row is set. Without a bag record the piece has no training and no wearer, and a null
  // result tells the caller that the id has no row.
  preview->equipTemplateVO = EquipTemplateVODataCenter::GetTemplateVO(id, true);
  return preview->equipTemplateVO ? preview : nullptr;
}

}  // namespace game::equipment
