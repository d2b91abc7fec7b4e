#pragma once

#include <memory>

#include "engine/draw/draw_call.h"

namespace game {

// What something needs to be drawn for the first time, made before it appears, so that the frames of a fight
// ask for no memory.
class Spares {
 public:
  // Fills the stock. To be called where a frame may take long; `node` is any node.
  static void Prepare(Node& node);

  // Room for so many corners. What `quads` held is lost.
  static void MakeRoom(Quads& quads, size_t corners);

  static std::unique_ptr<DrawCall> TakeCall(Node& space);
  static void GiveBack(std::unique_ptr<DrawCall> call);
};

}  // namespace game
