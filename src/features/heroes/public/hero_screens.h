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

// What costumes say in every screen: what they add, a line for each attribute, and how long they last.
std::string SkinValuesText(const skinTemplateVO& skin);
std::string SkinTimeText(const skinTemplateVO& skin);
bool IsTimeLimited(const skinTemplateVO& skin);
void ShowSkinSources(const skinTemplateVO& skin);  // a costume that stays comes of its scraps

// The image of a rarity's line; 0 for an unknown rarity.
constexpr int32_t GetLineImageId(int32_t rarity) { return rarity >= 0 && rarity <= 4 ? 9001191 + rarity : 0; }

}  // namespace game::heroes
