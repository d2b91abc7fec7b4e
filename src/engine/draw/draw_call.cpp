#include "engine/draw/draw_call.h"

namespace game {
namespace {

std::vector<DrawCall*>& Alive() {
  static std::vector<DrawCall*> calls;
  return calls;
}

}  // namespace

DrawCall::DrawCall(Node& space) : space(&space) { Alive().push_back(this); }
DrawCall::~DrawCall() { std::erase(Alive(), this); }
const std::vector<DrawCall*>& DrawCall::All() { return Alive(); }

}  // namespace game
