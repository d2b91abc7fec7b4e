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

}  // namespace game::heroes
