#pragma once

#include <memory>

#include "engine/draw/render_target.h"

namespace game {

// Targets for a time. New memory would take longer than drawing into it, so a few are kept, with what they
// last held: those of what stands still, and a small one or two.
std::unique_ptr<RenderTarget> BorrowTarget(int width, int height);
void GiveBack(std::unique_ptr<RenderTarget> target);
void DropSpareTargets();

}  // namespace game
