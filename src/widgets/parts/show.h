#pragma once

#include "engine/scene/node.h"
#include "widgets/pictures/image_ctrl.h"

// Shows or hides the optional parts of a cell. Each function skips a part that the layout lacks, and none
// allocates.
namespace game::part {

void Show(const Ref<Component>& widget, bool shown);
void Show(const Ref<Node>& node, bool shown);

// An id below 1 hides the image; an empty name hides the sprite.
void ShowImage(const Ref<UIImageCtrl>& image, int32_t id);
void ShowSprite(const Ref<UISprite>& sprite, std::string_view name);

// A star that is earned or not; a row of such sprites, of which the first `lit` are.
void ShowStar(UISprite& star, bool lit);
void ShowStars(const Node& row, int32_t lit);

// The list cell around a part, which gets the touches that the part has no use for. Null outside a cell.
Ref<Node> CellAround(const Component& part);

}  // namespace game::part
