/*
 * Keeps the list of living draw calls, which each one enters when constructed and leaves when
 * destroyed.
 */
#include "engine/draw/draw_call.h"

namespace game {
namespace {

std::vector<DrawCall*>& LiveDrawCalls() {
  static std::vector<DrawCall*> calls;
  return calls;
}

}  // namespace

DrawCall::DrawCall(Node& space) : space(&space) { LiveDrawCalls().push_back(this); }
DrawCall::~DrawCall() { std::erase(LiveDrawCalls(), this); }
const std::vector<DrawCall*>& DrawCall::All() { return LiveDrawCalls(); }

}  // namespace game
