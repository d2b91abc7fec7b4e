#include "widgets/grid/pressed_item.h"

#include <algorithm>

#include "engine/input.h"

namespace game {
namespace {

const ComponentClass<PressedItem> kPressedItemClass;

Shared<Record> RecordOf(const UISuperGridItemInfo& item) {
  return item.mDataBase.IsRecord() ? item.mDataBase.As<Record>() : nullptr;
}

// Where a finger may still click; one that drags the list doesn't.
Ref<Node> PressedNode() {
  const auto may_click = [](const Touch& touch) {
    return !touch.ended && (touch.position - touch.start).Length() <= DragSlack(touch.id);
  };
  if (!PointerEvents::Exists() || !std::ranges::any_of(Input::Current().Touches(), may_click)) return nullptr;
  return PointerEvents::Current().Selected();
}

}  // namespace

void PressedItem::Note(Node& grid, const Cells& cells, const Items& items) {
  const Ref<Node> pressed = PressedNode();
  if (!pressed || !pressed->IsUnder(&grid)) return;
  const auto cell = std::ranges::find_if(
      cells, [&](const auto& cell) { return cell->info && pressed->IsUnder(&cell->node()); });
  if (cell == cells.end()) return;
  Ref<PressedItem> note = grid.GetComponent<PressedItem>();
  if (!note) note = &grid.AddComponent<PressedItem>();
  note->cell_ = *cell;
  note->item_ = RecordOf(*(*cell)->info);
  for (const UISuperGridItemInfo& item : items) note->list_.push_back(RecordOf(item));
}

void PressedItem::Compare(Node& grid, const Items& items) {
  const auto note = grid.GetComponent<PressedItem>();
  const Ref<UISuperGridItemCtrl> cell = note ? std::exchange(note->cell_, nullptr) : nullptr;
  if (!cell) return;
  const Shared<Record> was = std::exchange(note->item_, nullptr),
                       is = cell->info ? RecordOf(*cell->info) : was;
  const auto before = std::exchange(note->list_, {});
  const bool came_from_elsewhere = is && std::ranges::count(before, is) > 0;
  const bool has_moved = was && std::ranges::count(items, was, RecordOf) > 0;
  if (is != was && (came_from_elsewhere || has_moved)) Input::Current().CancelAll();
}

}  // namespace game
