#pragma once

#include "engine/draw/drawable.h"
#include "engine/draw/mesh.h"
#include "engine/draw/texture.h"

namespace game {

// Draws a mesh where its node is, with the main texture of its material.
class MeshRenderer : public Drawable {
 public:
  Field<Mesh> mesh{"mesh"};
  Field<Texture> texture{"texture"};  // unless the material has one

  void Draw(Painter& painter) override;
};

}  // namespace game
