#include <cstring>
#include <optional>

#include "engine/draw/painter.h"
#include "engine/draw/shader.h"

namespace game {
namespace {

constexpr float kEdge = 2;  // pixels that smooth edges and sharp texts may reach beyond their corners

}  // namespace

Painter::Look Painter::LookOf(const Batch& batch) const {
  const Material& material = *batch.material;
  const Texture& texture = material.MainTexture() ? *material.MainTexture() : *batch.texture;
  const Vec2 scale = material.TextureScale(), offset = material.TextureOffset();
  Look look;
  look.thing = batch.call ? batch.call->Id() : batch.mesh ? batch.mesh->Id() : 0;
  look.material = material.Id();
  look.texture = texture.Id();
  look.thing_version = batch.call ? batch.call->version_ : batch.mesh ? batch.mesh->version_ : 0;
  look.texture_version = texture.Changes();
  look.shader = &Shader::Get(material.ShaderName());
  look.blend = material.GetBlend();
  look.texture_area = {scale.x, scale.y, offset.x, offset.y};
  look.to_world = batch.to_world;
  look.clip = batch.clip;
  look.outer_clip = batch.outer_clip;
  return look;
}

Rect Painter::BoundsOf(const Batch& batch, Vec2 corner) const {
  const Rect all = {corner.x, corner.y, pixels_.x, pixels_.y};
  const Matrix to_screen = screen_ * batch.to_world;
  std::optional<Rect> bounds;
  bool behind = false;
  const auto include = [&](Vec3 position) {
    float w = 0;
    const Vec3 place = to_screen.Project(position, &w);
    behind |= !(w > 0);
    const Rect point = {corner.x + (place.x / 2 + 0.5f) * pixels_.x,
                        corner.y + (place.y / 2 + 0.5f) * pixels_.y, 0, 0};
    bounds = bounds ? bounds->Including(point) : point;
  };
  if (batch.mesh) {
    for (const Vertex& vertex : batch.mesh->Vertices()) include(vertex.position);
  } else {
    const Quads& quads = batch.call ? batch.call->GetQuads() : quads_;
    const size_t first = batch.call ? 0 : batch.first;
    const size_t end = batch.call ? quads.size() : first + batch.count;
    for (size_t i = first; i + 3 < end; i += 4) {
      // Places that a widget does not need hold quads without an area.
      if (std::memcmp(&quads[i].position, &quads[i + 2].position, sizeof(Vec3)) == 0) continue;
      for (size_t k = 0; k < 4; ++k) include(quads[i + k].position);
    }
  }
  if (behind) return all;
  if (!bounds) return {};
  const Rect& tight = *bounds;
  return {tight.x - kEdge, tight.y - kEdge, tight.width + 2 * kEdge, tight.height + 2 * kEdge};
}

void Painter::FindChanges(Vec2 corner, Damage& damage) {
  std::swap(drawn_, drawn_before_);
  drawn_.clear();
  const Rect place = {corner.x, corner.y, pixels_.x, pixels_.y};
  if (screen_ != screen_before_ || place != place_before_) {
    damage.Add(place_before_);
    damage.Add(place);
    drawn_before_.clear();
    screen_before_ = screen_;
    place_before_ = place;
  }
  for (size_t i = 0; i < batches_.size(); ++i) {
    Batch& batch = batches_[i];
    batch.count = (i + 1 < batches_.size() ? batches_[i + 1].first : quads_.size()) - batch.first;
    drawn_.push_back({LookOf(batch),
                      batch.first,
                      batch.count,
                      !batch.material->Properties().Empty() || !batch.block->Empty(),
                      {}});
  }
  // What came or went leaves its neighbours on both sides as they were.
  const size_t before = drawn_before_.size(), now = drawn_.size(), both = std::min(before, now);
  size_t front = 0, back = 0;
  while (front < both && drawn_[front].look.SameThing(drawn_before_[front].look)) ++front;
  while (back < both - front &&
         drawn_[now - 1 - back].look.SameThing(drawn_before_[before - 1 - back].look)) {
    ++back;
  }
  for (size_t i = front; i < before - back; ++i) damage.Add(drawn_before_[i].bounds);
  for (size_t i = 0; i < now; ++i) {
    Drawn& drawn = drawn_[i];
    const Drawn* old = i < front         ? &drawn_before_[i]
                       : i >= now - back ? &drawn_before_[i + before - now]
                                         : nullptr;
    if (old && !drawn.restless && !old->restless && drawn.look == old->look && drawn.count == old->count &&
        (drawn.count == 0 ||
         std::memcmp(&quads_[drawn.first], &quads_before_[old->first], drawn.count * sizeof(Vertex)) == 0)) {
      drawn.bounds = old->bounds;
      continue;
    }
    drawn.bounds = BoundsOf(batches_[i], corner);
    if (old) damage.Add(old->bounds);
    damage.Add(drawn.bounds);
  }
}

}  // namespace game
