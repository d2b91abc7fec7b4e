#pragma once

#include <memory>

#include "engine/draw/render_target.h"

namespace game {

// Render targets to use for a while. New memory would take longer than drawing into it, so a few of those
// that are given back are kept for whoever needs their size next. They still hold what was drawn last.
std::unique_ptr<RenderTarget> BorrowTarget(int width, int height);
void GiveBack(std::unique_ptr<RenderTarget> target);
void DropSpareTargets();

}  // namespace game
