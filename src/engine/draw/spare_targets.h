#pragma once

#include <memory>

#include "engine/draw/render_target.h"

namespace game {

// Targets for a time. New memory would take longer than drawing into it, so a few are kept, with what they
// last held.
std::unique_ptr<RenderTarget> BorrowTarget(int width, int height);
void GiveBack(std::unique_ptr<RenderTarget> target, size_t most_spare = 4);
void DropSpareTargets();

}  // namespace game
