#pragma once

#include <vector>

#include "engine/draw/draw_call.h"
#include "engine/draw/mesh.h"

namespace game {

class Shader;

// Collects what one camera draws and hands it to the graphics card in as few steps as the order allows.
class Painter {
 public:
  // Quads in world space. Append to the answer before the next call; what looks like its neighbour is drawn
  // together with it. The material, the block and the texture must live until Finish().
  Quads& AddQuads(const Material& material, const PropertyBlock& block, Texture& texture);
  void AddMesh(Mesh& mesh, const Matrix& to_world, const Material& material, const PropertyBlock& block,
               Texture& texture);
  void AddCall(DrawCall& call);

  const Matrix& View() const { return view_; }  // from the world to the camera
  Vec3 Right() const { return {view_.m[0], view_.m[4], view_.m[8]}; }
  Vec3 Up() const { return {view_.m[1], view_.m[5], view_.m[9]}; }

  // For the renderer: a picture of so many pixels begins; everything collected is drawn.
  void Begin(const Matrix& view, const Matrix& projection, Vec2 pixels);
  int Finish();  // how often the graphics card was called
  // Replaces the whole picture by a texture, seen through a material.
  void Cover(Texture& texture, const Material& material, Vec2 pixels);

 private:
  struct Batch {
    const Material* material;
    const PropertyBlock* block;
    Texture* texture;
    size_t first = 0;  // of the collected vertices
    size_t count = 0;
    DrawCall* call = nullptr;
    Mesh* mesh = nullptr;
    Matrix to_world;
  };

  void Send();
  void Draw(const Batch& batch);
  void SetClip(const DrawCall* call, const Shader& shader) const;
  void DrawQuads(size_t first, size_t count);

  std::vector<Batch> batches_;
  Quads quads_;
  GpuName quads_buffer_{GpuName::Kind::Buffer};
  GpuName corners_buffer_{GpuName::Kind::Buffer};  // the two triangles of each quad
  Matrix view_;
  Matrix screen_;  // from the world to the picture
  Vec2 pixels_;
  int calls_ = 0;
};

}  // namespace game
