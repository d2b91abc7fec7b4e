#include <algorithm>
#include <cstring>
#include <span>
#include <utility>

#include "engine/draw/painter.h"
#include "engine/draw/shader.h"

namespace game {
namespace {

constexpr float kEdge = 2;  // pixels that smooth edges and sharp texts may reach beyond their corners

// The rectangle on the screen that takes in all places given.
class Outline {
 public:
  Outline(const Matrix& to_screen, const Rect& frame) : to_screen_(to_screen), frame_(frame) {}

  void Include(Vec3 position) {
    float w = 0;
    const Vec3 place = to_screen_.Project(position, &w);
    behind_ |= !(w > 0);
    const Rect point = {frame_.x + (place.x / 2 + 0.5f) * frame_.width,
                        frame_.y + (place.y / 2 + 0.5f) * frame_.height, 0, 0};
    bounds_ = std::exchange(has_place_, true) ? bounds_.Including(point) : point;
  }
  // Places that a widget does not need hold quads without an area.
  void IncludeQuad(const Vertex* quad) {
    if (std::memcmp(&quad[0].position, &quad[2].position, sizeof(Vec3)) == 0) return;
    for (size_t i = 0; i < 4; ++i) Include(quad[i].position);
  }
  Rect Bounds() const {
    if (behind_) return frame_;
    if (!has_place_) return {};
    return {bounds_.x - kEdge, bounds_.y - kEdge, bounds_.width + 2 * kEdge, bounds_.height + 2 * kEdge};
  }

 private:
  const Matrix& to_screen_;
  const Rect& frame_;
  Rect bounds_;
  bool has_place_ = false, behind_ = false;
};

// Of quads that share their look, only those that changed must be drawn anew.
void AddChangedQuads(std::span<const Vertex> before, std::span<const Vertex> now, const Matrix& to_screen,
                     const Rect& frame, Damage& damage) {
  constexpr size_t kQuad = 4;
  const auto same = [](const Vertex* a, const Vertex* b) {
    return std::memcmp(a, b, kQuad * sizeof(Vertex)) == 0;
  };
  const auto add = [&](const Vertex* quad) {
    Outline outline(to_screen, frame);
    outline.IncludeQuad(quad);
    damage.Add(outline.Bounds());
  };
  while (!before.empty() && !now.empty() && same(&before.back() - 3, &now.back() - 3)) {
    before = before.first(before.size() - kQuad);
    now = now.first(now.size() - kQuad);
  }
  for (size_t i = 0; i < std::max(before.size(), now.size()); i += kQuad) {
    if (i < before.size() && i < now.size() && same(&before[i], &now[i])) continue;
    if (i < before.size()) add(&before[i]);
    if (i < now.size()) add(&now[i]);
  }
}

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
  const Matrix to_screen = screen_ * batch.to_world;
  const Rect frame = {corner.x, corner.y, pixels_.x, pixels_.y};
  Outline outline(to_screen, frame);
  if (batch.mesh) {
    for (const Vertex& vertex : batch.mesh->Vertices()) outline.Include(vertex.position);
  } else {
    const Quads& quads = batch.call ? batch.call->GetQuads() : quads_;
    const size_t first = batch.call ? 0 : batch.first;
    const size_t end = batch.call ? quads.size() : first + batch.count;
    for (size_t i = first; i + 3 < end; i += 4) outline.IncludeQuad(&quads[i]);
  }
  return outline.Bounds();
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
    if (old && !drawn.restless && !old->restless && drawn.look == old->look && drawn.look.thing == 0) {
      AddChangedQuads(std::span(quads_before_).subspan(old->first, old->count),
                      std::span(quads_).subspan(drawn.first, drawn.count), screen_, place, damage);
      continue;
    }
    if (old) damage.Add(old->bounds);
    damage.Add(drawn.bounds);
  }
}

}  // namespace game
