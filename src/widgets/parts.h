#pragma once

#include <initializer_list>

#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/pictures/image_ctrl.h"

// Fills the optional parts of a cell. Each function skips a part that the layout lacks, and none allocates.
namespace game::part {

void Show(const Ref<Component>& widget, bool shown);
void Show(const Ref<Node>& node, bool shown);

// Sets the joined text. The second form also shows the label, or hides it if the text is empty.
void Write(const Ref<UILabel>& label, std::initializer_list<JoinPart> text);
void ShowText(const Ref<UILabel>& label, std::initializer_list<JoinPart> text);

// "3/5". The second form counts what something needs: large numbers are shortened, and too few are red.
void ShowCount(const Ref<UILabel>& label, int64_t have, int64_t of);
void ShowOwned(const Ref<UILabel>& label, int64_t owned, int64_t needed);

// An id below 1 hides the image; an empty name hides the sprite.
void ShowImage(const Ref<UIImageCtrl>& image, int32_t id);
void ShowSprite(const Ref<UISprite>& sprite, std::string_view name);

// A star that is earned or not; a row of such sprites, of which the first `lit` are.
void ShowStar(UISprite& star, bool lit);
void ShowStars(const Node& row, int32_t lit);

// The list cell around a part, which gets the touches that the part has no use for. Null outside a cell.
Ref<Node> CellAround(const Component& part);

}  // namespace game::part
