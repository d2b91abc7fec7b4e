#pragma once

#include "engine/draw/drawable.h"
#include "engine/draw/mesh.h"
#include "engine/draw/texture.h"

namespace game {

// Draws a mesh where its node is.
class MeshRenderer : public Drawable {
 public:
  Field<Mesh> mesh{"mesh"};
  Field<Texture> texture{"texture"};  // null: the main one of its material

  void Draw(Painter& painter) override;
};

}  // namespace game
