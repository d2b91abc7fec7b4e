/*
 * Keeps a hold on pointer input inside the returned callback; without pointer events, `ended`
 * comes back unchanged.
 */
#include "protocol/input_lock.h"

#include "engine/pointer.h"

namespace game {

RequestEnded LockInputUntil(RequestEnded ended) {
  if (!PointerEvents::Exists()) return ended;
  const auto lock = Requests().HoldWhileConnected(PointerEvents::Current().ignoreAll.Hold());
  return [ended, lock](RequestEnd end) { ended(end); };
}

}  // namespace game
