#pragma once

#include <cstdint>
#include <vector>

#include "engine/asset.h"
#include "engine/draw/gpu_name.h"
#include "engine/draw/vertex.h"

namespace game {

// Triangles that stay as they are for more than a frame, such as the ground of a battle.
class Mesh : public Asset {
 public:
  const std::vector<Vertex>& Vertices() const { return vertices_; }
  const std::vector<uint32_t>& Triangles() const { return triangles_; }
  // Three corners a triangle. One beyond the vertices throws GameError.
  void Set(std::vector<Vertex> vertices, std::vector<uint32_t> triangles);
  // Merges another mesh into this one.
  void Add(const Mesh& other, const Matrix& to = {});

 private:
  friend class Painter;
  std::vector<Vertex> vertices_;
  std::vector<uint32_t> triangles_;
  uint32_t version_ = 1;  // of the corners
  uint32_t sent_ = 0;
  GpuName vertex_buffer_{GpuName::Kind::Buffer};
  GpuName index_buffer_{GpuName::Kind::Buffer};
};

}  // namespace game
