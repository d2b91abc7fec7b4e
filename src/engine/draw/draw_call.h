#pragma once

#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "engine/draw/gpu_name.h"
#include "engine/draw/material.h"
#include "engine/draw/vertex.h"
#include "engine/scene/node.h"

namespace game {

// A rectangle outside of which nothing is drawn, in the space of a node. Within `softness` of its edges
// things fade.
struct ClipRegion {
  Ref<Node> space;  // null: no clipping
  Rect region;
  Vec2 softness;
};

// A retained batch of quads. The toolkit keeps one or several for each panel; the renderer sorts them
// together with effects and all else that a camera sees, by sorting order, then render queue. On a tie draw
// calls come first and effects follow, so leave at least 2 between the queues of neighbours. It takes part
// from birth to death while `space` is active and not hidden; the layer of `space` decides which cameras see
// it.
class DrawCall : public Object {
 public:
  explicit DrawCall(Node& space);
  ~DrawCall() override;

  std::string name;
  int sorting_order = 0;
  int render_queue = kUsualQueue;
  Ref<Node> space;         // what the positions are relative to
  Ref<Material> material;  // null: the plain one
  Ref<Texture> texture;    // null: nothing is drawn
  ClipRegion clip;
  ClipRegion outer_clip;  // of a clipped panel around this one

  const Quads& GetQuads() const { return quads_; }
  // For writing; the new content is uploaded with the next frame.
  Quads& ChangeQuads() {
    ++version_;
    return quads_;
  }

  static const std::vector<DrawCall*>& All();

 private:
  friend class Painter;
  Quads quads_;
  uint32_t version_ = 1;  // of the quads
  uint32_t sent_ = 0;
  uint32_t searched_ = 0;  // for corners without colour
  bool has_grey_ = false;
  GpuName buffer_{GpuName::Kind::Buffer};
};

}  // namespace game
