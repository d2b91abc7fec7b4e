/*
 * Fills and merges lists of triangles, raising the version each time so that the painter sends the
 * mesh to the graphics card again.
 */
#include "engine/draw/mesh.h"

#include "engine/base/error.h"

namespace game {

void Mesh::Set(std::vector<Vertex> vertices, std::vector<uint32_t> triangles) {
  // Checked before anything is moved, so a throw leaves the old triangles in place.
  for (const uint32_t corner : triangles) {
    if (corner >= vertices.size()) {
      throw GameError(Join("mesh ", Name(), ": corner ", corner, " of ", vertices.size()));
    }
  }
  vertices_ = std::move(vertices);
  triangles_ = std::move(triangles);
  ++version_;
}

void Mesh::Add(const Mesh& other, const Matrix& to) {
  const auto first = static_cast<uint32_t>(vertices_.size());
  for (Vertex vertex : other.vertices_) {
    vertex.position = to.Point(vertex.position);
    vertices_.push_back(vertex);
  }
  // The other mesh counts from its own start: after four vertices here, its corner 2 becomes 6.
  for (const uint32_t corner : other.triangles_) triangles_.push_back(first + corner);
  ++version_;
}

}  // namespace game
