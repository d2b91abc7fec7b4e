/*
 * Turns values into label texts, sprites and visibility. The count functions format their numbers
 * and hand the pieces to Write(), the one place that sets a label's text. The image functions set
 * the picture first and leave visibility to Show().
 */
#include "data/items/quality.h"
#include "engine/format.h"
#include "engine/pointer.h"
#include "shell/format_number.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_count.h"
#include "widgets/parts/show_text.h"
#include "widgets/parts/touch.h"
#include "widgets/parts/write.h"

namespace game::part {

void EndTouchWithoutClick() {
  if (const auto& touch = PointerEvents::Current().CurrentTouch()) touch->clicks = false;
}

void Show(const Ref<Component>& widget, bool shown) {
  if (!widget) return;
  if (shown) widget->node().SetActive(true);  // a layout may start with it switched off
  widget->SetShown(shown);
}

void Show(const Ref<Node>& node, bool shown) {
  if (node) node->SetActive(shown);
}

void Write(const Ref<UILabel>& label, std::initializer_list<JoinPart> text) {
  if (!label) return;
  char buffer[256];
  size_t size = 0;
  for (const JoinPart& piece : text) {
    // A piece that does not fit sends the whole text through JoinAll(), so nothing is cut. With
    // 250 bytes used, a piece of 6 still fits and one of 7 does not.
    if (piece.Text().size() > sizeof buffer - size) return label->SetText(JoinAll(text));
    size += piece.Text().copy(buffer + size, sizeof buffer - size);
  }
  label->SetText({buffer, size});
}

void ShowText(const Ref<UILabel>& label, std::initializer_list<JoinPart> text) {
  Write(label, text);
  Show(label, label && !label->Text().empty());
}

void ShowCount(const Ref<UILabel>& label, int64_t have, int64_t of) {
  Write(label, {Format("{0:N0}/{1:N0}", have, of)});
}

void ShowOwned(const Ref<UILabel>& label, int64_t owned, int64_t needed) {
  const std::string have = MUtils::FormatNumber(owned);
  // The raw amounts are compared, so the colour does not depend on how the texts are shortened.
  Write(label,
        {owned < needed ? MUtils::Colored(palette::kLack, have) : have, "/", MUtils::FormatNumber(needed)});
}

void ShowImage(const Ref<UIImageCtrl>& image, int32_t id) {
  if (image && id > 0) image->SetImage(id);
  // An unknown positive id still shows the control, since SetImage() then tries its placeholder.
  Show(image, id > 0);
}

void ShowSprite(const Ref<UISprite>& sprite, std::string_view name) {
  if (sprite && !name.empty()) sprite->SetSprite(name);
  Show(sprite, !name.empty());
}

void ShowStar(UISprite& star, bool lit) { star.SetSprite(lit ? "marks/star" : "marks/star_off"); }

void ShowStars(const Node& row, int32_t lit) {
  // With `lit` 2 the tests see 2, 1, 0, -1, so two stars are lit. Each child needs a UISprite.
  for (const Node* star : row.Children()) ShowStar(*star->GetComponent<UISprite>(), lit-- > 0);
}

Ref<Node> CellAround(const Component& part) {
  // The search starts at the parent, not at the part's own node.
  const Node* parent = part.node().Parent();
  const auto cell = parent ? parent->GetComponentInParent<UISuperGridItemCtrl>() : nullptr;
  return cell ? &cell->node() : nullptr;
}

}  // namespace game::part
