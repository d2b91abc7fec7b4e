#pragma once

#include <vector>

#include "engine/scene/component.h"

namespace game {

// The components that want one of the per-frame callbacks, in order of creation.
class UpdateList {
 public:
  UpdateList(void (Component::*callback)(), int place) : callback_(callback), place_(place) {}

  void Add(Component& component);
  void Remove(Component& component);
  // Calls everybody who was there when the pass began and still is.
  void Run();

 private:
  void Arrange();

  void (Component::*callback_)();
  int place_;                           // which of the component's places this list uses
  std::vector<Component*> components_;  // with gaps where one left
  size_t arranged_ = 0;                 // how many of them stand in order
  bool gaps_ = false;
  bool running_ = false;
};

}  // namespace game
