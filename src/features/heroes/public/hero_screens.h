#pragma once

#include <cstdint>

#include <string>

#include "data/heroes/hero_data.h"

namespace game {
struct skinTemplateVO;
}

namespace game::heroes {

// An owned hero, with the tabs on which it grows.
void OpenInfo(int64_t heroKey);

// What every screen says of a hero's skin: what it adds, a line for each attribute, and how long it lasts.
std::string SkinValuesText(const skinTemplateVO& skin);
std::string SkinTimeText(const skinTemplateVO& skin);
bool IsTimeLimited(const skinTemplateVO& skin);
void ShowSkinSources(const skinTemplateVO& skin);  // one that stays is made of its fragments

// The image that stands for a hero's rarity; 0 for an unknown rarity.
constexpr int32_t GetLineImageId(int32_t rarity) {
  constexpr int32_t kImageOfLowest = 9001191, kHighest = 4;  // the images follow one another
  return rarity >= 0 && rarity <= kHighest ? kImageOfLowest + rarity : 0;
}

}  // namespace game::heroes
