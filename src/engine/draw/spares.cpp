/*
 * Stocks empty vertex buffers and draw calls, which Prepare() fills up to fixed counts. MakeRoom()
 * and TakeCall() take from the stock and ask for new memory once nothing there fits. Only calls
 * come back, through GiveBack(); the shelves are refilled by the next Prepare().
 */
#include "engine/draw/spares.h"

#include <array>
#include <utility>

#include "engine/draw/screen.h"
#include "engine/draw/spare_targets.h"

namespace game {
namespace {

constexpr size_t kCalls = 32;

struct Shelf {
  size_t corners, count;
  std::vector<Quads> quads = {};
};

std::vector<Shelf>& Shelves() {
  static auto& shelves =
      *new std::vector<Shelf>{{8, 160}, {36, 96}, {128, 64}, {512, 24}, {2048, 8}, {8192, 2}};
  return shelves;
}

std::vector<std::unique_ptr<DrawCall>>& Calls() {
  static auto& calls = *new std::vector<std::unique_ptr<DrawCall>>;
  return calls;
}

}  // namespace

void Spares::Prepare(Node& node) {
  for (Shelf& shelf : Shelves()) {
    shelf.quads.reserve(shelf.count);
    while (shelf.quads.size() < shelf.count) shelf.quads.emplace_back().reserve(shelf.corners);
  }
  Calls().reserve(kCalls);
  while (Calls().size() < kCalls) {
    auto call = std::make_unique<DrawCall>(node);
    call->name.reserve(64);
    GiveBack(std::move(call));
  }
  // For what stands still. They take no pixels before they are drawn into.
  std::array<std::unique_ptr<RenderTarget>, 4> stills;
  // All four are borrowed before one is returned, or each turn would get the same target back.
  for (auto& still : stills) still = BorrowTarget(MainScreen().pixel_width, MainScreen().pixel_height);
  for (auto& still : stills) game::GiveBack(std::move(still));
}

void Spares::MakeRoom(Quads& quads, size_t corners) {
  if (quads.capacity() >= corners) return;
  for (Shelf& shelf : Shelves()) {
    // The shelves stand in rising size, so the first that fits is the smallest: 100 corners pass 8
    // and 36 and take from 128, or from 512 once that is empty.
    if (shelf.corners < corners || shelf.quads.empty()) continue;
    quads = std::move(shelf.quads.back());
    shelf.quads.pop_back();
    return;
  }
  quads.clear();
  quads.reserve(corners);
}

std::unique_ptr<DrawCall> Spares::TakeCall(Node& space) {
  if (Calls().empty()) return std::make_unique<DrawCall>(space);
  std::unique_ptr<DrawCall> call = std::move(Calls().back());
  Calls().pop_back();
  call->space = &space;
  return call;
}

void Spares::GiveBack(std::unique_ptr<DrawCall> call) {
  // A call that finds the stock full is destroyed.
  if (Calls().size() == kCalls) return;
  call->space = nullptr;
  call->material = nullptr;
  call->texture = nullptr;
  call->clip = call->outer_clip = {};
  call->ChangeQuads().clear();
  Calls().push_back(std::move(call));
}

}  // namespace game
