#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/labyrinth/rules.h"
#include "widgets/boards/walked_map.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/model.h"

namespace game::labyrinth {

// A cell of the map. What the marker cannot see yet lies below a cover.
class UIEliteTranscriptGridItem : public Component {
 public:
  Callback<const Shared<GridData>&> onTap;

  void SetData(const Shared<GridData>& cell);
  void OnClick();

 private:
  static void FadeTo(Node& part, bool shown, bool slowly);

  Field<UISprite> plate{"plate"};
  Field<UIImageCtrl> gridIcon{"gridIcon"};
  Field<Node> cover{"cover"}, maskIcon{"maskIcon"}, tick{"tick"}, namePlate{"namePlate"};
  Field<UILabel> gridName{"gridName"};
  Shared<GridData> cell_;
};

// One layer: columns of cells, the ways between them, the marker, and the exit behind the last cell.
class UIEliteTranscriptLevelMap : public Component {
 public:
  Callback<const Shared<GridData>&> onCell;

  void Show(int32_t layer);  // as the run stands now
  void Stand();              // puts the marker where the player is
  Routine WalkTo(const GridData& cell);
  void Arrive(const GridData& cell);  // with a burst
  enum class Exit { Hidden, Shown, Glows };
  void SetEndPointStatus(Exit exit);

 private:
  Vec2 PlaceOf(const GridData& cell) const;
  void Plant(int32_t layer);
  void DrawWays(const GridData& from, size_t& dots);

  Field<WalkedMap> map{"board"};
  Field<UITextureCtrl> textureBg{"ground"};
  Field<UIEliteTranscriptGridItem> gridItemObj{"cell"};
  Field<UISprite> dot{"dot"}, thing{"thing"};
  Field<UIModel> player{"player"};
  Field<Node> endPoint{"endPoint"}, enterEffect{"enterEffect"};
  Field<UIParticleEffect> arrival{"arrival"};
  Copies<UIEliteTranscriptGridItem> cells_;
  Copies<UISprite> dots_, things_;
};

}  // namespace game::labyrinth
