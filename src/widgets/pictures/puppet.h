#pragma once

#include "engine/draw/atlas.h"
#include "engine/draw/vertex.h"

namespace game {

// How a paper doll holds itself. Angles are degrees, to the left.
struct PuppetPose {
  float lean = 0;  // the whole doll, about its foot
  float head = 0;
  float left = 0;  // these two are the arms
  float right = 0;
  float rise = 0;  // of the shoulders, when it draws breath
};
// What a doll does while nobody asks anything of it.
PuppetPose RestingPose(double seconds);

// Appends the quads of a doll whose foot is the origin of `to`.
void AddPuppet(Quads& quads, const Atlas& atlas, const PuppetPose& pose, const Matrix& to, bool grey = false);
// The same for a figure in one piece, and for its shadow on the ground.
void AddFlatFigure(Quads& quads, const AtlasSprite& figure, const Matrix& to, bool grey = false);
void AddGroundShadow(Quads& quads, const AtlasSprite& figure, const Matrix& to);

}  // namespace game
