/*
 * Tells whether a hero wears something and remembers for which heroes the artifact slot effect is
 * due or done. A hero key is first put in a waiting set, and the effect is due while the key is
 * there and not among the played ones. Reporting it as played moves the key to the played list,
 * which is cached in the hero state and written back to the preference.
 */
#include "data/heroes/hero_gear.h"

#include <algorithm>

#include "core/split.h"
#include "data/heroes/gear_kind.h"
#include "data/heroes/hero_state.h"
#include "engine/text.h"
#include "framework/prefs/player_prefer_entries.h"

namespace game {
namespace {

// The preference holds a JSON array of keys.
std::vector<int64_t>& PlayedArtifactEffects() {
  auto& played = HeroStore::State().playedHeroArtifact;
  if (played) return *played;
  // Created before parsing, so an empty preference also counts as loaded and is not read again.
  played.emplace();
  std::string text = PlayerPreferEntries::PlayedArtifactSlotEffect.Get();
  // With the brackets gone, "[12,40]" splits into 12 and 40; pieces that do not parse as numbers
  // are left out.
  std::erase_if(text, [](char c) { return c == '[' || c == ']'; });
  for (const std::string_view piece : Split(text, ',', EmptyPieces::Dropped)) {
    if (const auto key = ParseNumber<int64_t>(piece)) played->push_back(*key);
  }
  return *played;
}

bool WasArtifactEffectPlayed(int64_t key) { return std::ranges::count(PlayedArtifactEffects(), key) > 0; }

}  // namespace

bool HeroGear::WearsSomething(const HeroData& hero) {
  return Registered<GearKind>::Any(&GearKind::is_worn, hero);
}

void HeroGear::AwaitArtifactSlotEffect(int64_t heroKey) { State().waitForPlayHeroArtifact.insert(heroKey); }

// The preference is read only here: the first hero list may come before the role that it belongs to.
bool HeroGear::AwaitsArtifactSlotEffect(int64_t heroKey) {
  return State().waitForPlayHeroArtifact.contains(heroKey) && !WasArtifactEffectPlayed(heroKey);
}

void HeroGear::AritfactSlotEffectPlayed(int64_t heroKey) {
  State().waitForPlayHeroArtifact.erase(heroKey);
  // The check keeps a key from being listed twice when the effect is reported again.
  if (!WasArtifactEffectPlayed(heroKey)) PlayedArtifactEffects().push_back(heroKey);
  std::string keys;
  for (const int64_t key : PlayedArtifactEffects()) keys += Join(keys.empty() ? "" : ",", key);
  PlayerPreferEntries::PlayedArtifactSlotEffect.Set("[" + keys + "]");
}

}  // namespace game
