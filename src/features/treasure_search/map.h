/*
 * Declares a cell of the treasure map and the map that holds the cells. A tap goes from a cell's
 * OnClick through onTap to the map's onCell, which Show hands to the cells it draws. The owner
 * therefore sets onCell before calling Show, and learns from Cell() which cell was meant.
 */
#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/treasure_search/rules.h"
#include "widgets/boards/walked_map.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/live_values.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/stage/model.h"

namespace game::treasure_search {

// A cell of the map. What waits there is seen once it can be reached.
class UISearchTreasureGridItem : public Component {
 public:
  Callback<UISearchTreasureGridItem&> onTap;

  void SetData(const Shared<GridData>& cell);
  const Shared<GridData>& Cell() const { return cell_; }
  void PlayEffect() { effect->Play(); }
  void OnClick() { onTap(*this); }

 private:
  Field<UISprite> plate{"plate"};
  Field<UIImageCtrl> gridIcon{"gridIcon"};
  Field<Node> maskIcon{"maskIcon"}, tick{"tick"}, namePlate{"namePlate"};
  Field<UILabel> gridName{"gridName"};
  Field<UIParticleEffect> effect{"effect"};
  // Shared with the map's data, where SetData also marks whether the cell is covered.
  Shared<GridData> cell_;
};

// The treasure map, which the player's first hero crosses row by row.
class UISearchTreasureMap : public Component {
 public:
  Callback<UISearchTreasureGridItem&> onCell;

  void Show();
  void Stand();
  Routine WalkTo(int32_t position);

 private:
  Vec2 PlaceOfPosition(int32_t position) const;

  Field<WalkedMap> board{"board"};
  Field<UIModel> player{"player"};
  Field<UISearchTreasureGridItem> sample{"cell"};
  Field<UISprite> dot{"dot"};
  Field<Node> endPoint{"endPoint"};
  Field<UILabel> about{"about"};
  // Copies of the sample cell and dot, taken by index and used again at the next Show.
  Copies<UISearchTreasureGridItem> cells_;
  Copies<UISprite> dots_;
};

}  // namespace game::treasure_search
