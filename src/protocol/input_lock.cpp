#include "protocol/input_lock.h"

#include "engine/pointer.h"

namespace game {

RequestEnded LockInputUntil(RequestEnded ended) {
  if (!PointerEvents::Exists()) return ended;
  return [ended, lock = PointerEvents::Current().ignoreAll.Hold()](RequestEnd end) { ended(end); };
}

}  // namespace game
