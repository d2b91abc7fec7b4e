/*
 * Decides whether a press or a waiting tap still counts after its list was filled anew. Note runs
 * while the cells have their old items and keeps the touched cells, their records and the old list
 * on the grid's node. Compare runs once the cells are filled, uses that note up, and lets each
 * touch stand, follow its item or lapse.
 */
#include "widgets/grid/pressed_item.h"

#include <algorithm>

#include "engine/input.h"
#include "framework/panels/late_taps.h"
#include "widgets/players/player_key.h"

namespace game {
namespace {

const ComponentClass<PressedItem> kPressedItemClass;

Shared<Record> RecordOf(const UISuperGridItemInfo& item) {
  return item.mDataBase.IsRecord() ? item.mDataBase.As<Record>() : nullptr;
}

// 0 stands for no player; the comparisons below never take two zeros for a match.
int64_t KeyOf(const Shared<Record>& record) {
  const auto* player = dynamic_cast<const MessageRecord*>(record.Get());
  return player ? PlayerKeyOf(*player) : 0;
}

// Lists of players are often made anew.
bool AreDifferentPlayers(const Shared<Record>& one, const Shared<Record>& other) {
  return KeyOf(one) != 0 && KeyOf(other) != 0 && KeyOf(one) != KeyOf(other);
}
bool AreSame(const Shared<Record>& one, const Shared<Record>& other) {
  return one && (one == other || (KeyOf(one) != 0 && KeyOf(one) == KeyOf(other)));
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
  std::vector<Held> held;
  const auto hold = [&](const Ref<Node>& node, bool is_late) {
    if (!node || !node->IsUnder(&grid)) return;
    const auto cell = std::ranges::find_if(
        cells, [&](const auto& cell) { return cell->info && node->IsUnder(&cell->node()); });
    if (cell != cells.end()) held.push_back({*cell, RecordOf(*(*cell)->info), is_late});
  };
  hold(PressedNode(), false);
  for (const Ref<Node>& target : LateTaps::Targets()) hold(target, true);
  // Without a touch on a filled cell nothing is stored, and Compare then has nothing to do.
  if (held.empty()) return;
  Ref<PressedItem> note = grid.GetComponent<PressedItem>();
  if (!note) note = &grid.AddComponent<PressedItem>();
  note->held_ = std::move(held);
  note->list_.clear();
  for (const UISuperGridItemInfo& item : items) note->list_.push_back(RecordOf(item));
}

void PressedItem::Compare(Node& grid, const Cells& cells, const Items& items) {
  const auto note = grid.GetComponent<PressedItem>();
  if (!note) return;
  // Taken out of the note, so that a later Compare doesn't judge by an old list.
  const auto before = std::exchange(note->list_, {});
  std::vector<LateTaps::Move> moves;
  for (const auto& [cell, was, is_late] : std::exchange(note->held_, {})) {
    if (!cell) continue;
    const auto has_it = [&was](const auto& other) {
      return other->info && AreSame(RecordOf(*other->info), was);
    };
    // A waiting tap moves only if exactly one cell has its item; with two, the target would be
    // unclear.
    if (is_late && !has_it(cell) && std::ranges::count_if(cells, has_it) == 1) {
      moves.push_back({&cell->node(), &(*std::ranges::find_if(cells, has_it))->node()});
      continue;
    }
    // A cell left without an item counts as unchanged.
    const Shared<Record> is = cell->info ? RecordOf(*cell->info) : was;
    const bool came_from_elsewhere = is && std::ranges::count(before, is) > 0;
    const bool has_moved = was && std::ranges::count(items, was, RecordOf) > 0;
    // Two different records alone prove nothing, as lists may be made anew. The touch lapses if
    // the new record was in the old list, the former one is in the new list, or the player keys
    // differ. With A and B before and only B now, a finger on A's cell finds B there and is
    // cancelled.
    if (is == was || (!came_from_elsewhere && !has_moved && !AreDifferentPlayers(was, is))) continue;
    is_late ? moves.push_back({&cell->node(), nullptr}) : Input::Current().CancelAll();
  }
  LateTaps::Follow(moves);
}

}  // namespace game
