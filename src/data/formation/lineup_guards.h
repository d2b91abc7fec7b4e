#pragma once

#include <cstdint>
#include <map>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"

namespace game {

struct ItemInfo;

// The modes whose saved line-ups must keep a hero when heroes are used up as materials.
enum class GuardedMode { CrossAlliance, CrossArena, PlaneWar };

// Whether the chosen heroes leave somebody in each saved line-up of the mode in which they stand.
bool LineUpsSurvive(GuardedMode mode, std::span<const int64_t> chosen);

// The key of the text that says which mode's line-ups would be left empty; empty if the chosen heroes may go.
// The alliance war's don't forbid it: there the player is only asked.
std::string_view WhyLineUpsNeed(std::span<const int64_t> chosen);

// Names those of the chosen heroes who fight in any of the player's teams; empty if nobody does.
std::string TellWhoFights(std::span<const int64_t> chosen);
// The question before they are used up or weakened, below that line.
std::string TellWhoFights(std::span<const int64_t> chosen, std::string_view question);

// What the player loses when the chosen heroes leave for good: places in teams, as above, and bonds. Empty if
// it is nothing.
std::string TellLosses(std::span<const int64_t> chosen);
std::string TellLosses(std::span<const int64_t> chosen, std::string_view question);

// The hero keys of a screen's choice: of materials by slot, where slot 0 is the main material, or of entries.
std::vector<int64_t> ChosenHeroKeys(const std::map<int32_t, std::vector<int64_t>>& materials,
                                    bool removeMainMat);
std::vector<int64_t> ChosenHeroKeys(std::span<const Shared<ItemInfo>> items);

// Whether the keys name trial heroes and no other hero of the player.
bool HasOnlyTrialHeroes(std::span<const int64_t> heroKeys);

// `size` slots, of which the first `usable` take the saved keys and the others are empty.
std::vector<int64_t> FitLineUp(std::span<const int64_t> saved, int32_t usable, int32_t size);

}  // namespace game
