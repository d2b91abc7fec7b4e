#pragma once

#include <map>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"
#include "widgets/boards/walked_map.h"
#include "widgets/stage/model.h"

namespace game::mystery_land {

// A point of the road.
class MysteryLandMapItem : public Component {
 public:
  Field<int> pointId{"pointId", 0};
  Field<UISprite> plate{"plate"};

  void ShowKind();  // whether something is to be found there
};

// The land with its points, the hero who walks from one to the next, and the flags of a fork.
class MysteryLandMap : public Component {
 public:
  Callback<int32_t> onBranch;

  void InitMapData();
  void ShowHero(int64_t heroKey);  // 0: nobody
  void SetRolePos(int32_t point);
  Routine WalkTo(int32_t point);
  void ShowFlags(const std::vector<int32_t>& ways);
  void SetFlagOff() { ShowFlags({}); }
  void OnFlagClickChoosePath(int32_t flag);

 private:
  Vec2 PlaceOf(int32_t point) const;

  Field<WalkedMap> land{"board"};
  Field<UIModel> hero{"hero"};
  Field<Node> leftFlag{"leftFlag"}, rightFlag{"rightFlag"};
  std::map<int32_t, Ref<MysteryLandMapItem>> points_;
  std::vector<int32_t> ways_;  // behind the flags
};

}  // namespace game::mystery_land
