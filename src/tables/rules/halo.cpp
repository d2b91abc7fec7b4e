#include "tables/rules/halo.h"

#include <algorithm>
#include <map>
#include <set>
#include <vector>

#include "tables/rows/formation.h"
#include "tables/rows/heroes.h"

namespace game {
namespace {

constexpr int32_t kLightCamp = 4;  // its heroes join any other camp
constexpr int32_t kDarkCamp = 5;   // its heroes only deepen the halo

// Every requirement takes a camp of its own, the smallest that is large enough. The camps are in order.
bool Fits(std::span<const int32_t> camps, std::vector<int32_t> needed) {
  std::ranges::sort(needed);
  auto camp = camps.begin();
  for (const int32_t size : needed) {
    camp = std::lower_bound(camp, camps.end(), size);
    if (camp == camps.end()) return false;
    ++camp;
  }
  return true;
}

Ptr<const AuroraTemplateVO> Best(std::vector<int32_t> camps) {
  std::ranges::sort(camps);
  Ptr<const AuroraTemplateVO> best;
  for (const AuroraTemplateVO& row : AuroraTemplateVODataCenter::All()) {
    if (row.campNum.empty()) continue;
    if (Fits(camps, {row.campNum.begin(), row.campNum.end()}) && (!best || row.ID > best->ID)) best = &row;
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
  auto row = Best(sizes);
  if (!row) {
    sizes.push_back(light);
    row = Best(sizes);
  }
  return {row, dark};
}

}  // namespace game
