#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstring>
#include <span>
#include <utility>

#include "engine/draw/painter.h"
#include "engine/draw/shader.h"
#include "engine/draw/spare_targets.h"
#include "engine/draw/spares.h"

// How a painter finds out what differs from the last frame, so that only those parts are drawn anew.
namespace game {
namespace {

constexpr int kFramesToKeep = 60;  // until something that stands still is kept as a picture
constexpr float kLarge = 0.1f;     // of the frame: what is smaller is not worth a picture
constexpr float kEdge = 2;         // pixels that smooth edges and sharp texts may reach beyond their corners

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

// How many things are new at a place of the frame, and how many of the last frame are gone there.
struct Gap {
  size_t came = 0, gone = 0;
};

// What lies between here and the next place where both frames go on alike.
template <class Same>
Gap FindGap(size_t now, size_t before, Same same) {
  constexpr size_t kFarthest = 16;
  for (size_t step = 0; step < kFarthest && now > 0 && before > 0; ++step) {
    if (step < now && same(step, 0)) return {step, 0};
    if (step < before && same(0, step)) return {0, step};
  }
  return {std::min<size_t>(now, 1), std::min<size_t>(before, 1)};
}

// Of quads that share their look, only those that changed must be drawn anew.
void AddChangedQuads(std::span<const Vertex> now, std::span<const Vertex> before, const Matrix& to_screen,
                     const Rect& frame, const Rect& seen, Damage& damage) {
  const auto add = [&](std::span<const Vertex>& quads, size_t count) {
    for (size_t i = 0; i < count; ++i, quads = quads.subspan(4)) {
      Outline outline(to_screen, frame);
      outline.IncludeQuad(quads.data());
      damage.Add(Painter::Common(outline.Bounds(), seen));
    }
  };
  while (!now.empty() || !before.empty()) {
    const auto [came, gone] = FindGap(now.size() / 4, before.size() / 4, [&](size_t a, size_t b) {
      return std::memcmp(&now[a * 4], &before[b * 4], 4 * sizeof(Vertex)) == 0;
    });
    add(now, came);
    add(before, gone);
    if (came + gone > 0) continue;
    now = now.subspan(4);
    before = before.subspan(4);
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
  return Clipped(outline.Bounds(), batch, frame);
}

// What the batch's clips let through of a part of the frame.
Rect Painter::Clipped(Rect part, const Batch& batch, const Rect& frame) const {
  for (const Clip* clip : {&batch.clip, &batch.outer_clip}) {
    const Matrix to_screen = screen_ * clip->to_region.Inverse();  // zero if all is let through
    const auto& m = to_screen.m;
    // Where depth matters, it is that of what is drawn.
    const bool is_flat = m[15] != 0 && std::ranges::all_of(std::array{m[3], m[7], m[11], m[8], m[9]},
                                                           [](float by) { return std::abs(by) < 1e-6f; });
    if (!is_flat) continue;
    Outline outline(to_screen, frame);
    for (const Vec2 corner : {Vec2{-1, -1}, Vec2{1, -1}, Vec2{1, 1}, Vec2{-1, 1}})
      outline.Include({corner.x, corner.y, 0});
    part = Common(part, outline.Bounds());
  }
  return part;
}

Painter::CallBefore& Painter::BeforeOf(int32_t call) {
  auto found = std::ranges::find(calls_before_, call, &CallBefore::call);
  if (found == calls_before_.end()) found = std::ranges::find(calls_before_, 0, &CallBefore::call);
  if (found == calls_before_.end()) {
    calls_before_.reserve(64);
    found = calls_before_.emplace(calls_before_.end());
  }
  if (std::exchange(found->call, call) != call) found->version = 0;
  return *found;
}

// Returns false if more than the corners changed, or if the former ones are unknown.
bool Painter::AddChangesOfCall(const Batch& batch, const Look& look, Look old, const Rect& place,
                               Damage& damage) {
  if (!batch.call) return false;
  CallBefore& before = BeforeOf(look.thing);
  const bool known = before.version == old.thing_version;
  old.thing_version = look.thing_version;
  const Quads& quads = batch.call->GetQuads();
  if (known && look == old)
    AddChangedQuads(quads, before.quads, screen_ * batch.to_world, place, Clipped(place, batch, place),
                    damage);
  before.version = look.thing_version;
  Spares::MakeRoom(before.quads, quads.size());
  before.quads.assign(quads.begin(), quads.end());
  return known && look == old;
}

// What was drawn last becomes what was drawn before. Once the camera has moved, nothing of it counts.
void Painter::BeginComparison(const Rect& place, Damage& damage) {
  std::swap(drawn_, drawn_before_);
  for (Drawn& gone : drawn_) GiveBack(std::move(gone.picture));
  drawn_.clear();
  if (screen_ == screen_before_ && place == place_before_) return;
  damage.Add(place_before_);
  damage.Add(place);
  for (Drawn& gone : drawn_before_) GiveBack(std::move(gone.picture));
  drawn_before_.clear();
  for (CallBefore& before : calls_before_) before.call = 0;
  screen_before_ = screen_;
  place_before_ = place;
}

void Painter::RememberBatches() {
  drawn_.reserve(batches_.capacity());
  for (size_t i = 0; i < batches_.size(); ++i) {
    Batch& batch = batches_[i];
    batch.count = (i + 1 < batches_.size() ? batches_[i + 1].first : quads_.size()) - batch.first;
    const bool has_values = !batch.material->Properties().Empty() || !batch.block->Empty();
    drawn_.push_back(
        {.look = LookOf(batch), .first = batch.first, .count = batch.count, .restless = has_values});
  }
}

void Painter::ForgetCall(int32_t call) {
  for (CallBefore& before : calls_before_) {
    if (before.call == call) before.call = 0;
  }
}

// Compares a batch with the same one of the last frame. True if it looks exactly as it did.
bool Painter::AddChangesOfBatch(size_t batch, Drawn& old, const Rect& place, Damage& damage) {
  Drawn& drawn = drawn_[batch];
  const std::span<const Vertex> quads = std::span(quads_).subspan(drawn.first, drawn.count);
  const std::span<const Vertex> old_quads = std::span(quads_before_).subspan(old.first, old.count);
  const bool steady = !drawn.restless && !old.restless;
  const bool looks_alike = steady && drawn.look == old.look;
  if (looks_alike && quads.size() == old_quads.size() &&
      (quads.empty() || std::memcmp(quads.data(), old_quads.data(), quads.size_bytes()) == 0)) {
    drawn.bounds = old.bounds;
    drawn.still_frames = old.still_frames + 1;
    drawn.picture = std::move(old.picture);
    return true;
  }
  drawn.bounds = BoundsOf(batches_[batch], {place.x, place.y});
  if (looks_alike) {
    AddChangedQuads(quads, old_quads, screen_, place, Clipped(place, batches_[batch], place), damage);
  } else if (!steady || !AddChangesOfCall(batches_[batch], drawn.look, old.look, place, damage)) {
    damage.Add(old.bounds);
    damage.Add(drawn.bounds);
  }
  return false;
}

void Painter::FindChanges(Vec2 corner, Damage& damage) {
  const Rect place = {corner.x, corner.y, pixels_.x, pixels_.y};
  BeginComparison(place, damage);
  RememberBatches();
  // However many come and go below, what lies over everything, such as a grain, is still the same.
  size_t end = drawn_.size(), end_before = drawn_before_.size();
  while (end > 0 && end_before > 0 && drawn_[end - 1].look.SameThing(drawn_before_[end_before - 1].look))
    --end, --end_before;
  unchanged_ = 0;
  for (size_t i = 0, before = 0; i < drawn_.size() || before < drawn_before_.size();) {
    const bool aligned = i >= end && before >= end_before;
    const auto same = [&](size_t a, size_t b) {
      return drawn_[i + a].look.SameThing(drawn_before_[before + b].look);
    };
    const auto [came, gone] = aligned ? Gap() : FindGap(end - i, end_before - before, same);
    for (size_t k = 0; k < gone; ++k, ++before) {
      ForgetCall(drawn_before_[before].look.thing);
      damage.Add(drawn_before_[before].bounds);
    }
    for (size_t k = 0; k < came; ++k, ++i) {
      drawn_[i].bounds = BoundsOf(batches_[i], corner);
      damage.Add(drawn_[i].bounds);
    }
    if (came + gone > 0) continue;

    const bool is_unchanged = AddChangesOfBatch(i, drawn_before_[before], place, damage);
    const bool all_below_are = unchanged_ == i && before == i;
    if (is_unchanged && all_below_are) ++unchanged_;
    ++i;
    ++before;
  }
}

float Painter::AreaOf(size_t batches) const {
  float area = 0;
  for (const Drawn& drawn : std::span(drawn_).first(std::min(batches, drawn_.size())))
    area += drawn.bounds.width * drawn.bounds.height;
  return area;
}

void Painter::DropStills(size_t batches) {
  for (Drawn& drawn : std::span(drawn_).first(std::min(batches, drawn_.size())))
    GiveBack(std::move(drawn.picture));
}

bool Painter::KeepStill(Vec2 corner, size_t first_batch) {
  const Rect place = {corner.x, corner.y, pixels_.x, pixels_.y};
  for (size_t i = first_batch; i < drawn_.size(); ++i) {
    Drawn& drawn = drawn_[i];
    const Batch& batch = batches_[i];
    const size_t corners = batch.call ? batch.call->GetQuads().size() : batch.count;
    if (drawn.picture || drawn.still_frames < kFramesToKeep || corners != 4 || !IsPlain(batch) ||
        drawn.bounds.width * drawn.bounds.height < kLarge * place.width * place.height)
      continue;
    drawn.picture = BorrowTarget(TruncTo<int>(place.Right()), TruncTo<int>(place.Top()));
    drawn.picture->DrawInto();
    glViewport(TruncTo<int>(corner.x), TruncTo<int>(corner.y), TruncTo<int>(pixels_.x),
               TruncTo<int>(pixels_.y));
    glDisable(GL_BLEND);
    SendQuads();
    Draw(batch);
    return true;
  }
  return false;
}

}  // namespace game
