/*
 * Makes up a player from a fixed list of favourites and random heroes drawn from a seed, and sells
 * levels against the purse. Get returns the current player or, if there is none, a shared one
 * without heroes. Because each random hero draws from the same generator in turn, the order of the
 * draws and the contents of the tables decide what a seed gives.
 */
#include "features/hero/public/sample_player.h"

#include "engine/base/random.h"

namespace game {
namespace {

using enum HeroClass;
using enum HeroQuality;

struct Figure {
  std::string_view name;
  HeroClass kind;
};
// Drawn by index, so adding or moving an entry changes the heroes that a seed gives; the same
// holds for kNames.
constexpr Figure kFigures[] = {
    {"badger", Might},    {"bandit", Hunt},    {"barbarian", Might}, {"captain", Hunt},   {"cat", Hunt},
    {"countess", Arcane}, {"crusader", Ward},  {"deer", Care},       {"diver", Ward},     {"doctor", Care},
    {"dwarf", Might},     {"elephant", Ward},  {"elf", Hunt},        {"fox", Hunt},       {"golem", Ward},
    {"healer", Care},     {"hoplite", Ward},   {"hound", Hunt},      {"knight", Ward},    {"monk", Care},
    {"monkey", Might},    {"ninja", Hunt},     {"panda", Ward},      {"pumpkin", Arcane}, {"queen", Arcane},
    {"rabbit", Care},     {"raccoon", Hunt},   {"ranger", Hunt},     {"raven", Hunt},     {"samurai", Might},
    {"shaman", Arcane},   {"showman", Arcane}, {"sister", Care},     {"tiger", Might},    {"tinman", Ward},
    {"valkyrie", Might},  {"viking", Might},   {"walrus", Ward},     {"warlock", Arcane}, {"witch", Arcane},
    {"wizard", Arcane},   {"wrestler", Might}};

constexpr std::string_view kNames[] = {
    "Abel",    "Agnes", "Alba",   "Anselm", "Basil",  "Bertil", "Bruna",  "Cato",     "Clovis", "Corin",
    "Dagny",   "Edda",  "Elric",  "Ember",  "Fabian", "Fenn",   "Gilda",  "Gustav",   "Hazel",  "Hilda",
    "Ines",    "Ivo",   "Jasper", "Juna",   "Kaspar", "Lena",   "Linus",  "Lotte",    "Magnus", "Marla",
    "Mirabel", "Nella", "Odo",    "Olive",  "Osric",  "Petra",  "Quill",  "Rosalind", "Runa",   "Silas",
    "Sorrel",  "Tobin", "Ulla",   "Vesper", "Wanda",  "Wilmot", "Yorick", "Zora"};

// The ones that the player cares for.
struct Favourite {
  std::string_view name, figure;
  HeroClass kind;
  HeroQuality quality;
  int32_t level, stars;
  bool news;
};
// The constructor copies these levels without a check, so each has to fit its stars: three stars
// allow at most 40, which Nefra has.
constexpr Favourite kFavourites[] = {
    {"Aldous", "wizard", Arcane, Orange, 47, 5, true}, {"Morgan", "captain", Hunt, Orange, 45, 4, true},
    {"Rajah", "tiger", Might, Orange, 44, 4, false},   {"Sylvie", "elf", Hunt, Purple, 44, 4, false},
    {"Gerwin", "knight", Ward, Purple, 42, 4, true},   {"Nefra", "queen", Arcane, Purple, 40, 3, false},
    {"Corvo", "raven", Hunt, Purple, 38, 3, false},    {"Hesper", "witch", Arcane, Purple, 36, 3, false},
    {"Amara", "sister", Care, Blue, 36, 3, false},     {"Bjarni", "dwarf", Might, Blue, 35, 3, false},
    {"Takeo", "samurai", Might, Blue, 30, 2, false},   {"Brother Odo", "monk", Care, Blue, 28, 2, false}};

Shared<HeroCard> Someone(Random& chance) {
  const auto any = [&chance](const auto& list) -> const auto& {
    // Relies on Int leaving out its upper bound, since the size itself would be one past the end.
    return list[static_cast<size_t>(chance.Int(0, static_cast<int32_t>(std::size(list))))];
  };
  auto hero = MakeShared<HeroCard>();
  const Figure& figure = any(kFigures);
  hero->name = any(kNames);
  hero->figure = figure.name;
  hero->kind = figure.kind;
  // The better, the rarer.
  const float luck = chance.Ratio();
  // Squaring pushes the luck down: 0.5 gives 0.75 and so White, 0.7 gives 1.47 and Green, 0.9
  // gives 2.43 and Blue.
  hero->quality = static_cast<HeroQuality>(TruncTo<int32_t>(luck * luck * 3));
  // White and Green get one star, Blue two.
  hero->stars = 1 + static_cast<int32_t>(hero->quality) / 2;
  // The product of two ratios favours low levels: 0.5 and 0.5 give 1 + 6 = 7.
  hero->level = 1 + TruncTo<int32_t>(26 * chance.Ratio() * chance.Ratio());
  // Needs the stars to be set already, as MostLevel reads them. With one star, level 24 is cut to
  // 20.
  hero->level = std::min(hero->level, hero->MostLevel());
  // One value in forty brings news.
  hero->news = chance.Int(0, 40) == 0;
  return hero;
}

}  // namespace

SamplePlayer& SamplePlayer::Get() {
  if (Exists()) return Current();
  // Outlives the login: a stand-in who owns nothing.
  static SamplePlayer nobody(0);
  return nobody;
}

SamplePlayer::SamplePlayer(int count, uint64_t seed) {
  for (const Favourite& favourite : kFavourites) {
    // A small count ends within the favourites: 5 takes the first five, 0 takes none.
    if (heroes.size() == static_cast<size_t>(count)) return;
    auto hero = MakeShared<HeroCard>();
    hero->name = favourite.name;
    hero->figure = favourite.figure;
    hero->kind = favourite.kind;
    hero->quality = favourite.quality;
    hero->level = favourite.level;
    hero->stars = favourite.stars;
    hero->news = favourite.news;
    heroes.push_back(hero);
  }
  // The favourites use no draws, so the random heroes start from the fresh seed. With the default
  // count, 9988 of them follow the 12 favourites.
  Random chance(seed);
  while (heroes.size() < static_cast<size_t>(count)) heroes.push_back(Someone(chance));
}

// Makes every check before anything is paid, so a refusal leaves both the hero and the purse
// untouched.
SamplePlayer::Upgrade SamplePlayer::Try(HeroCard& hero) {
  if (hero.level >= hero.MostLevel()) return Upgrade::Highest;
  if (purse.gold < hero.UpgradeGold()) return Upgrade::LacksGold;
  if (purse.books < hero.UpgradeBooks()) return Upgrade::LacksBooks;
  // Both prices are worked out from the level, so they must be paid before it rises. Level 10
  // costs 3150 gold and 3 books; after the step the gold price would be 3400.
  purse.gold -= hero.UpgradeGold();
  purse.books -= hero.UpgradeBooks();
  ++hero.level;
  return Upgrade::Done;
}

}  // namespace game
