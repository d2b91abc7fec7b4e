#include "tables/rules/halo.h"

#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "tables/rows/camps.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

constexpr int32_t kLightCamp = 4;  // its heroes join any other camp
constexpr int32_t kDarkCamp = 5;   // its heroes only deepen the halo

// Every requirement takes the first camp that is large enough.
bool Fits(std::vector<int32_t> camps, std::span<const int32_t> sizes) {
  std::vector<int32_t> needed(sizes.begin(), sizes.end());
  std::ranges::sort(needed);
  for (const int32_t size : needed) {
    const auto camp = std::ranges::find_if(camps, [=](int32_t heroes) { return heroes >= size; });
    if (camp == camps.end()) return false;
    camps.erase(camp);
  }
  return !needed.empty();
}

Ptr<const AuroraTemplateVO> Best(const std::vector<int32_t>& camps) {
  Ptr<const AuroraTemplateVO> best;
  for (const AuroraTemplateVO& row : AuroraTemplateVODataCenter::All()) {
    if (Fits(camps, row.campNum) && (!best || row.ID > best->ID)) best = &row;
  }
  return best;
}

}  // namespace

int32_t Halo::DarkLevel() const {
  int32_t level = 0;
  if (!row) return level;
  for (const int32_t threshold : row->darkNum) {
    if (threshold <= dark_heroes) level = threshold;
  }
  return level;
}

Halo FindHalo(std::span<const int32_t> heroes) {
  std::map<int32_t, std::set<int32_t>> camps;  // star forms of one hero count once
  for (const int32_t id : heroes) {
    if (const auto hero = HeroTemplateVODataCenter::GetTemplateVO(id, true)) {
      camps[hero->campType].insert(hero->baseheroID);
    }
  }
  const auto light = static_cast<int32_t>(camps[kLightCamp].size());
  const auto dark = static_cast<int32_t>(camps[kDarkCamp].size());
  camps.erase(kLightCamp);
  camps.erase(kDarkCamp);

  std::vector<int32_t> sizes;
  for (const auto& [camp, members] : camps) sizes.push_back(static_cast<int32_t>(members.size()));
  if (!sizes.empty()) *std::ranges::max_element(sizes) += light;
  std::ranges::sort(sizes);
  auto row = Best(sizes);
  if (!row) {
    sizes.push_back(light);
    row = Best(sizes);
  }
  return {row, dark};
}

}  // namespace game
