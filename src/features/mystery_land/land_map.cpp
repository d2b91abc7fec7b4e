/*
 * Draws the road of the mystery land: it colours the points, stands the hero on one or walks him
 * there, and flags the branches of a fork. InitMapData has to run before any place is asked for,
 * since it fills the index that PlaceOf searches. ShowFlags remembers the branches behind the
 * flags, and a click clears them and hands the chosen one to onBranch.
 */
#include "features/mystery_land/land_map.h"

#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skins.h"
#include "data/missing_rows.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "features/mystery_land/land_rules.h"
#include "tables/rows/mystery_land.h"
#include "widgets/stage/stand_figure.h"

// The map on which a hero walks through the mystery land.
namespace game::mystery_land {
namespace {

constexpr float kHeroHeight = 118;

const ComponentClass<MysteryLandMapItem> kPointClass;
const ComponentClass<MysteryLandMap, &MysteryLandMap::OnFlagClickChoosePath> kMapClass;

}  // namespace

void MysteryLandMapItem::ShowKind() {
  const auto row = RowLoggedOnce<MysteryLandPathTemplateVO>(pointId);
  if (!row) return;
  // An award outranks an event box, so a point with both turns gold.
  plate->SetSprite(row->awardType > 0         ? "bases/gold"
                   : !row->eventBoxId.empty() ? "bases/purple"
                                              : "bases/plain");
}

void MysteryLandMap::InitMapData() {
  // Flags from an earlier opening are cleared even when the points are already indexed.
  SetFlagOff();
  if (!points_.empty()) return;
  for (MysteryLandMapItem* point : node().GetComponentsInChildren<MysteryLandMapItem>()) {
    point->ShowKind();
    // Of two points with the same id, the first one found stays.
    points_.try_emplace(point->pointId, point);
  }
}

void MysteryLandMap::ShowHero(int64_t heroKey) {
  StandFigure(*hero, HeroSkins::GetHeroModel(HeroQueries::GetHeroDataByHeroKey(heroKey)), kHeroHeight);
}

Vec2 MysteryLandMap::PlaceOf(int32_t point) const {
  const auto item = points_.find(point);
  if (item != points_.end()) return item->second->node().Position().Xy();
  LogError("point id = ", point, " is not exist");
  return {};
}

void MysteryLandMap::SetRolePos(int32_t point) { land->StandAt(PlaceOf(point)); }
Routine MysteryLandMap::WalkTo(int32_t point) { return land->WalkTo(PlaceOf(point)); }

void MysteryLandMap::ShowFlags(const std::vector<int32_t>& ways) {
  ways_ = ways;
  for (size_t i = 0; Node * flag : {&*leftFlag, &*rightFlag}) {
    // With a single way only the left flag shows; an empty list hides both.
    flag->SetActive(i < ways.size());
    if (i < ways.size()) flag->SetPosition(Vec3(PlaceOf(FlagPointOf(ways[i]))));
    ++i;
  }
}

void MysteryLandMap::OnFlagClickChoosePath(int32_t flag) {
  if (flag < 0 || flag >= std::ssize(ways_)) return;
  // Read before SetFlagOff, which empties ways_.
  const int32_t branch = ways_[static_cast<size_t>(flag)];
  SetFlagOff();
  onBranch(branch);
}

}  // namespace game::mystery_land
