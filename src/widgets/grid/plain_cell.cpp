#include "framework/layout/completion.h"
#include "framework/layout/paper.h"
#include "widgets/grid/super_grid_item.h"

// How a cell looks that nobody has drawn: a card, with what its class declares in two columns.
namespace game {
namespace {

constexpr float kListMargin = 14;  // between a plain list and its frame
constexpr float kPadding = 12;
constexpr float kGap = 8;  // between cells

Component& MakeCell(const FieldPiece::Row& row) {
  const float width = row.width - 2 * kListMargin;
  Node& place = paper::Box(row.node, row.field, {0, 0, width, 0});
  UISprite& card = paper::Sheet(place, "card", "ui/card_plain", {0, 0, width, 0});
  Component& cell = place.AddComponent(row.type);
  const Missing missing = FindMissing(cell);
  const float column = (width - 3 * kPadding) / 2;
  float height = 0;
  for (const bool right : {false, true}) {
    const auto half = static_cast<std::ptrdiff_t>((missing.fields.size() + 1) / 2);
    Missing part;
    part.fields.assign(missing.fields.begin() + (right ? half : 0),
                       right ? missing.fields.end() : missing.fields.begin() + half);
    if (right) part.handlers = missing.handlers;
    Node& content =
        paper::Box(card.node(), "content", {kPadding + (right ? column + kPadding : 0), kPadding, column, 0});
    height = std::max(height, AddMissing(cell, part, content, column));
  }
  card.SetHeight(height + 2 * kPadding);
  place.GetComponent<UIWidget>()->SetHeight(height + 2 * kPadding + kGap);
  place.SetActive(false);
  return cell;
}
const FieldPiece kCell(ClassOf<UISuperGridItemCtrl>(), 0, MakeCell);

}  // namespace
}  // namespace game
