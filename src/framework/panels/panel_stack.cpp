/*
 * Keeps the open panels in a vector, bottom first, and works out which of them a change affects.
 * Push clears the shown flags of what it covers. Removing entries leaves the flags of the rest
 * alone, so it takes a following Uncover to set them again and learn what to show.
 */
#include "framework/panels/panel_stack.h"

#include <algorithm>
#include <ranges>
#include <utility>

namespace game {

PanelStack::Ids PanelStack::Push(Entry entry) {
  std::erase_if(entries_, [&](const Entry& other) { return other.id == entry.id; });
  Ids covered;
  if (entry.fullscreen) {
    for (Entry& below : entries_ | std::views::reverse) {
      // Reports just those that were still in sight. Pushing screen C onto screen A and dialog b
      // returns b, A; a further screen D then covers C and stops there.
      if (std::exchange(below.shown, false)) covered.push_back(below.id);
      if (below.fullscreen) break;
    }
  }
  entries_.push_back(std::move(entry));
  return covered;
}

PanelStack::Ids PanelStack::Remove(std::string_view id) {
  const auto found = std::ranges::find(entries_, id, &Entry::id);
  if (found == entries_.end()) return {};
  auto end = found + 1;
  // From screen A, dialog b, screen C, removing A also takes b but leaves C. Removing b takes b
  // alone.
  if (found->fullscreen) end = std::find_if(end, entries_.end(), [](const Entry& e) { return e.fullscreen; });
  Ids above;
  for (auto entry = found + 1; entry != end; ++entry) above.push_back(entry->id);
  entries_.erase(found, end);
  return above;
}

PanelStack::Ids PanelStack::Uncover() {
  Ids seen;
  for (Entry& entry : entries_ | std::views::reverse) {
    if (!std::exchange(entry.shown, true)) seen.push_back(entry.id);
    if (entry.fullscreen) break;
  }
  return seen;
}

PanelStack::Ids PanelStack::TakeAll() {
  Ids taken;
  for (const Entry& entry : entries_) taken.push_back(entry.id);
  entries_.clear();
  return taken;
}

PanelStack::Ids PanelStack::TakeAllButFirstScreen() {
  if (entries_.empty()) return {};
  // The search starts at the second entry, so the bottom one is kept whatever it is. That step
  // needs a stack that is not empty, hence the return above.
  const auto first =
      std::find_if(entries_.begin() + 1, entries_.end(), [](const Entry& e) { return e.fullscreen; });
  Ids taken;
  for (auto entry = entries_.end(); entry != first;) taken.push_back((--entry)->id);
  entries_.erase(first, entries_.end());
  return taken;
}

PanelStack::Ids PanelStack::TakeAllBut(const Ids& kept) {
  Ids taken;
  // Counting down keeps the indices still to come valid after an erase. A full screen that is not
  // kept is taken and the walk goes on.
  for (size_t i = entries_.size(); i-- > 0;) {
    if (std::ranges::find(kept, entries_[i].id) == kept.end()) {
      taken.push_back(entries_[i].id);
      entries_.erase(entries_.begin() + static_cast<ptrdiff_t>(i));
    } else if (entries_[i].fullscreen) {
      break;
    }
  }
  return taken;
}

// The pointer holds until the stack next changes.
const PanelStack::Entry* PanelStack::Find(std::string_view id) const {
  const auto found = std::ranges::find(entries_, id, &Entry::id);
  return found == entries_.end() ? nullptr : &*found;
}

PanelStack::Ids PanelStack::DialogsOn(std::string_view id) const {
  Ids dialogs;
  for (const Entry& entry : entries_ | std::views::reverse) {
    // Tested before the full-screen break, so a full screen finds the dialogs on itself.
    if (entry.id == id) return dialogs;
    if (entry.fullscreen) break;
    if (entry.layer > 0) dialogs.push_back(entry.id);  // lower ones are parts of the scene
  }
  return {};
}

const PanelStack::Entry* PanelStack::Top(std::string_view except) const {
  const Entry *best = nullptr, *last = nullptr;
  for (const Entry& entry : entries_) {
    if (entry.id == except) continue;
    last = &entry;
    // With >= the later of two equal layers wins: layers 1, 2, 2 give the third entry.
    if (entry.shown && !entry.script && (!best || entry.layer >= best->layer)) best = &entry;
  }
  return last && last->script ? last : best;
}

}  // namespace game
