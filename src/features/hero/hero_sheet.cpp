/*
 * Fills the sheet of one hero: level, stats, gear, skills and the price of the next level. Show
 * hands the card to three helpers, each of which pairs a list of entries with the row components
 * under its node by means of ShowEach. Gear and skills come from tables indexed by HeroClass, so
 * their rows must follow the order of that enum.
 */
#include "features/hero/hero_sheet.h"

#include "core/short_number.h"
#include "engine/format.h"
#include "engine/scene/palette.h"
#include "features/hero/skill_row.h"
#include "features/hero/stat_row.h"
#include "ui/widgets/pictures/item_cell.h"

namespace game {
namespace {

const ComponentClass<HeroSheet> kHeroSheetClass("HeroSheet");

// The picture is the end of an image's name, put after "items/" or "skills/".
struct Named {
  std::string_view picture, name;
};
// What the classes wear and know.
constexpr Named kGear[][4] = {
    {{"axe", "Cleaver"},
     {"viking_helm", "Horned helm"},
     {"fur_coat", "Fur coat"},
     {"fur_boots", "Fur boots"}},
    {{"staff", "Star staff"}, {"hat", "Pointed hat"}, {"robe", "Night robe"}, {"sandals", "Sandals"}},
    {{"bow", "Long bow"}, {"cap", "Green cap"}, {"vest", "Vest"}, {"boots", "Soft boots"}},
    {{"sword", "Broad sword"},
     {"helm", "Closed helm"},
     {"breastplate", "Breastplate"},
     {"metal_boots", "Iron boots"}},
    {{"lantern", "Lantern"}, {"wool_hat", "Warm hat"}, {"cloak", "Cloak"}, {"sandals", "Sandals"}}};
constexpr Named kSkills[][3] = {
    {{"axe_swing", "Wide swing"}, {"rage", "Rage"}, {"quake", "Stamp"}},
    {{"polar_star", "Pole star"}, {"frost_orb", "Frost"}, {"meteor", "Falling star"}},
    {{"aimed_shot", "Aimed shot"}, {"trap", "Snare"}, {"arrow_rain", "Arrow rain"}},
    {{"shield_bash", "Shield push"}, {"guard", "Guard"}, {"stone_wall", "Wall"}},
    {{"heal", "Mending"}, {"renew", "Second wind"}, {"angel", "Wings"}}};
// One level for each column of kSkills: the second skill of every class goes with level 20.
constexpr int32_t kSkillLevels[] = {1, 20, 40};

// Pairs the i-th component of type T under the parent with the i-th entry and stops at the shorter
// of the two. Rows beyond the list are left as they were.
template <class T, class List, class Show>
void ShowEach(const Node& parent, const List& list, Show show) {
  // Hidden rows are included; otherwise one inactive row would shift the later ones to the wrong
  // entries.
  const std::vector<T*> rows = parent.GetComponentsInChildren<T>(Inactive::Include);
  for (size_t i = 0; i < std::min(rows.size(), std::size(list)); ++i) show(*rows[i], list[i], i);
}

}  // namespace

void HeroSheet::Show(const HeroCard& hero, const SamplePlayer::Purse& purse) {
  level->SetText(Format("Level {0}", hero.level));
  mostLevel->SetText(Format("max {0}", hero.MostLevel()));
  ShowStats(hero);
  ShowGear(hero);
  ShowSkills(hero);
  goldCost->SetText(Format("{0:N0}", hero.UpgradeGold()));
  // Having exactly the price is enough, in line with SamplePlayer::Try, which refuses only when
  // there is less.
  goldCost->SetColor(hero.UpgradeGold() > purse.gold ? palette::kLack : palette::kText);
  bookCost->SetText(Format("{0:N0}", hero.UpgradeBooks()));
  bookCost->SetColor(hero.UpgradeBooks() > purse.books ? palette::kLack : palette::kText);
}

void HeroSheet::ShowStats(const HeroCard& hero) {
  const HeroStrength now = hero.StrengthAt(hero.level);
  // Capped at the highest level, where both strengths are equal and no gain is shown. Two stars
  // allow level 30, so at 30 the next is 30 too.
  const HeroStrength next = hero.StrengthAt(std::min(hero.level + 1, hero.MostLevel()));
  // Works on the full numbers, not on the shortened ones on display. An orange hero's attack goes
  // from 65 at level 1 to 80 at level 2, which gives "+15".
  const auto gain = [](int64_t now, int64_t next) { return next > now ? Format("+{0:N0}", next - now) : ""; };
  // Habits depend on the class alone, so their rows have an empty gain.
  const HeroHabits& habits = hero.Habits();
  const StatRow::Stat rows[] = {
      {"marks/attack", "Attack", ShortNumber(now.attack), gain(now.attack, next.attack)},
      {"marks/health", "Health", ShortNumber(now.health), gain(now.health, next.health)},
      {"marks/defence", "Defence", ShortNumber(now.defence), gain(now.defence, next.defence)},
      {"marks/speed", "Speed", Format("{0:0.00}", habits.speed), ""},
      {"marks/critical", "Critical", Format("{0}%", habits.critical), ""},
      {"marks/reach", "Reach", Format("{0}", habits.reach), ""}};
  ShowEach<StatRow>(*stats, rows, [](StatRow& row, const auto& stat, size_t) { row.Show(stat); });
}

void HeroSheet::ShowGear(const HeroCard& hero) {
  // The class picks the items, while their quality is the hero's own.
  ShowEach<ItemCell>(
      *gear, kGear[static_cast<size_t>(hero.kind)], [&](ItemCell& cell, const Named& item, size_t) {
        cell.Show({Join("items/", item.picture), std::string(NameOf(hero.quality)), std::string(item.name)});
      });
}

void HeroSheet::ShowSkills(const HeroCard& hero) {
  ShowEach<SkillRow>(*skills, kSkills[static_cast<size_t>(hero.kind)],
                     [&](SkillRow& row, const Named& skill, size_t i) {
                       // The row gets both the skill's level and the hero's, so it can set one
                       // against the other.
                       row.Show(Join("skills/", skill.picture), skill.name, kSkillLevels[i], hero.level);
                     });
}

}  // namespace game
