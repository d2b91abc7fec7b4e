/*
 * Writes every part of the cell on each call, so a cell that is used again keeps nothing of its
 * former item.
 */
#include "ui/widgets/pictures/item_cell.h"

#include "engine/format.h"

namespace game {

static const ComponentClass<ItemCell> kItemCellClass("ItemCell");

void ItemCell::Show(const ItemLook& item) {
  frame->SetSprite(Join("ui/quality_", item.quality));
  picture->SetSprite(item.picture);
  caption->SetText(item.name);
  count->SetText(item.count > 0 ? Format("{0:N0}", item.count) : "");
  note->SetShown(!item.note.empty());
  noteText->SetText(item.note);
}

}  // namespace game
