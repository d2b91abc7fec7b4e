/*
 * Each component stores its own index in the list, so Add and Remove need no search. Remove leaves
 * a null behind, and Run first closes such gaps and restores the order by Id, then calls what
 * remains.
 */
#include "engine/scene/update_list.h"

#include <algorithm>

namespace game {

void UpdateList::Add(Component& component) {
  int32_t& place = component.list_places_[place_];
  if (place >= 0) return;
  place = static_cast<int32_t>(components_.size());
  components_.push_back(&component);
}

void UpdateList::Remove(Component& component) {
  int32_t& place = component.list_places_[place_];
  if (place < 0) return;
  // Nulled, not erased, because a pass may be going through the list by index: when B leaves [A,
  // B, C], C stays at place 2.
  components_[static_cast<size_t>(place)] = nullptr;
  place = -1;
  gaps_ = true;
}

void UpdateList::Arrange() {
  if (gaps_) std::erase(components_, nullptr);
  const auto older = [](const Component* a, const Component* b) { return a->Id() < b->Id(); };
  if (gaps_ || arranged_ != components_.size()) {
    if (!std::is_sorted(components_.begin(), components_.end(), older)) {
      std::sort(components_.begin(), components_.end(), older);
    }
    for (size_t i = 0; i < components_.size(); ++i) {
      components_[i]->list_places_[place_] = static_cast<int32_t>(i);
    }
  }
  gaps_ = false;
  arranged_ = components_.size();
}

void UpdateList::Run() {
  if (running_) return;
  running_ = true;
  Arrange();
  const size_t end = components_.size();
  // The loop stands inside the guard, so that a fine pass pays for one guard only.
  for (size_t i = 0; i < end;) {
    // The index moves on before each call, so after a throw the outer loop resumes with the next
    // component.
    Guarded("update", [&] {
      while (i < end) {
        if (Component* component = components_[i++]) (component->*callback_)();
      }
    });
  }
  running_ = false;
}

}  // namespace game
