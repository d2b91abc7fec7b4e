/*
 * Keeps the table of slots through which references find objects. Construction enters an object's
 * address and id in a slot; forgetting clears it for reuse.
 */
#include "engine/base/ref.h"

#include <limits>
#include <vector>

namespace game {
namespace {

detail::ObjectSlot none;
int32_t last_id = 0;

std::vector<detail::ObjectSlot>& Slots() {
  // Never destroyed: statics of any file may still hold references at exit.
  static auto* slots = new std::vector<detail::ObjectSlot>(1);
  return *slots;
}
std::vector<uint32_t>& FreeSlots() {
  static auto* free_slots = new std::vector<uint32_t>();
  return *free_slots;
}

}  // namespace

detail::ObjectSlot* detail::object_slots = &none;

Object::Object() {
  if (last_id == std::numeric_limits<int32_t>::max()) throw GameError("no object ids left");
  id_ = ++last_id;
  auto& slots = Slots();
  auto& free_slots = FreeSlots();
  if (free_slots.empty()) {
    slot_ = static_cast<uint32_t>(slots.size());
    slots.push_back({this, id_});
    // Growing may move the table, so the pointer that references read through is set anew.
    detail::object_slots = slots.data();
  } else {
    slot_ = free_slots.back();
    free_slots.pop_back();
    slots[slot_] = {this, id_};
  }
}

void Object::Forget() {
  detail::ObjectSlot& slot = Slots()[slot_];
  // Forget can run twice, also from the destructor; the slot must be freed only once.
  if (slot.id != id_) return;
  slot = {};
  FreeSlots().push_back(slot_);
}

}  // namespace game
