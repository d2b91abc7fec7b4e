/*
 * Collects quads, meshes and draw calls as batches in painting order and sends them to OpenGL ES.
 * Begin() sets the matrices and empties the lists, the Add methods append batches that point to
 * their material and texture, and both Finish() methods go through Send(), which uploads the quads
 * and draws batch after batch. Collected quads share one vertex array in which a batch knows only
 * its start until Send() works out its count. Meshes and draw calls have buffers of their own,
 * sent again when their version has changed.
 */
#include "engine/draw/painter.h"

#include <GLES3/gl3.h>

#include <algorithm>
#include <array>
#include <cmath>
#include <cstddef>
#include <utility>

#include "engine/draw/shader.h"
#include "engine/draw/streamed_texture.h"

namespace game {
namespace {

constexpr size_t kUsualBatches = 128, kUsualCorners = 4096;
constexpr size_t kQuadsAtOnce = 16384;  // as many as 16-bit corners can name

// Makes the buffer on first use and replaces all it held. It stays bound to `kind` afterwards.
void SendTo(GpuName& buffer, GLenum kind, const void* data, size_t bytes, GLenum usage) {
  glBindBuffer(kind, buffer.Get() ? buffer.Get() : buffer.Make());
  glBufferData(kind, static_cast<GLsizeiptr>(bytes), data, usage);
}

// The pointers refer to the buffer bound to GL_ARRAY_BUFFER at this moment, so bind that first.
// `first` shifts the start, because the corner numbers of quads begin at zero again in each part.
void SetCorners(size_t first) {
  const auto at = [first](size_t offset) {
    return reinterpret_cast<const void*>(first * sizeof(Vertex) + offset);
  };
  constexpr GLsizei kStep = sizeof(Vertex);
  glVertexAttribPointer(0, 3, GL_FLOAT, GL_FALSE, kStep, at(offsetof(Vertex, position)));
  glVertexAttribPointer(1, 2, GL_FLOAT, GL_FALSE, kStep, at(offsetof(Vertex, uv)));
  glVertexAttribPointer(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, kStep, at(offsetof(Vertex, color)));
  glVertexAttribPointer(3, 2, GL_UNSIGNED_BYTE, GL_TRUE, kStep, at(offsetof(Vertex, grey)));
}

// Colours arrive multiplied by their alpha.
void SetBlend(Blend blend) {
  // All but Normal leave the alpha of the frame as it was, through GL_ZERO and GL_ONE.
  switch (blend) {
    case Blend::Normal: glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA); break;
    case Blend::Additive: glBlendFuncSeparate(GL_ONE, GL_ONE, GL_ZERO, GL_ONE); break;
    case Blend::Multiply: glBlendFuncSeparate(GL_DST_COLOR, GL_ONE_MINUS_SRC_ALPHA, GL_ZERO, GL_ONE); break;
    case Blend::Screen: glBlendFuncSeparate(GL_ONE, GL_ONE_MINUS_SRC_COLOR, GL_ZERO, GL_ONE); break;
  }
}

// Moves both ends of a hard clip to the edges of pixels: in a pixel that it cuts through, what lies below a
// picture would shine out. `unit` is how many pixels one is long, `origin` the pixel of zero. Returns half a
// pixel.
float Sharpen(float& low, float& length, float unit, float origin) {
  if (unit == 0) return 0.5f;
  // Both ends are rounded, not the length, so regions that share an edge still meet. With two
  // pixels to a unit and origin 0, a clip from 0.3 to 1.3 covers pixels 0.6 to 2.6, which become 1
  // and 3: low 0.5, length 1.
  const float first = std::round(origin + low * unit), end = std::round(origin + (low + length) * unit);
  low = (first - origin) / unit;
  length = (end - first) / unit;
  return 0.5f / std::abs(unit);
}

}  // namespace

Painter::Clip Painter::MakeClip(const ClipRegion& clip) const {
  Clip out;
  if (!clip.space) {
    out.to_region.m = {};  // everything lies in the middle
    return out;
  }
  Rect region = clip.region;
  // At least one half, so that the fade below never divides by zero.
  Vec2 softness = {std::max(clip.softness.x, 0.5f), std::max(clip.softness.y, 0.5f)};
  const Matrix& to_world = clip.space->ToWorld();
  const Matrix to_screen = screen_ * to_world;
  // Pixel edges can be matched only if the region stays upright on the screen: no turn or slant in
  // its plane, and no perspective across it.
  if (to_screen.m[1] == 0 && to_screen.m[4] == 0 && to_screen.m[3] == 0 && to_screen.m[7] == 0) {
    // The screen runs from -1 to 1, hence the half: at 800 pixels of width, a factor of 0.0025
    // makes one unit one pixel.
    const Vec2 unit = {to_screen.m[0] * pixels_.x / 2, to_screen.m[5] * pixels_.y / 2};
    const Vec2 origin = {(to_screen.m[12] + 1) * pixels_.x / 2, (to_screen.m[13] + 1) * pixels_.y / 2};
    if (clip.softness.x == 0) softness.x = Sharpen(region.x, region.width, unit.x, origin.x);
    if (clip.softness.y == 0) softness.y = Sharpen(region.y, region.height, unit.y, origin.y);
  }
  // An empty region keeps a tiny size, as its half is a divisor below.
  const Vec2 half = {std::max(region.width / 2, 1e-6f), std::max(region.height / 2, 1e-6f)};
  const Vec2 centre = region.Centre();
  const Matrix scale = {
      {1 / half.x, 0, 0, 0, 0, 1 / half.y, 0, 0, 0, 0, 1, 0, -centre.x / half.x, -centre.y / half.y, 0, 1}};
  out.to_region = scale * to_world.Inverse();
  // How many times the softness fits into half the region: 100 units with a softness of 20 give 5.
  out.fade = {half.x / softness.x, half.y / softness.y};
  return out;
}

// Spans of 0 to 10 and 8 to 20 share 8 to 10; for 0 to 10 and 15 to 20 the width would be -5 and
// becomes 0.
Rect Painter::Common(const Rect& one, const Rect& other) {
  const float left = std::max(one.x, other.x), low = std::max(one.y, other.y);
  return {left, low, std::max(0.0f, std::min(one.Right(), other.Right()) - left),
          std::max(0.0f, std::min(one.Top(), other.Top()) - low)};
}

void Painter::Begin(const Matrix& view, const Matrix& projection, Vec2 pixels) {
  view_ = view;
  screen_ = projection * view;
  pixels_ = pixels;
  batches_.clear();
  batches_.reserve(kUsualBatches);
  // The last frame's quads are kept for comparison, and the older array is emptied and used again
  // with its memory.
  std::swap(quads_, quads_before_);
  quads_.clear();
  quads_.reserve(kUsualCorners);
  quads_sent_ = false;
  calls_ = 0;
  SetClip({}, {});
}

void Painter::SetClip(const ClipRegion& clip, const ClipRegion& outer_clip) {
  clip_ = MakeClip(clip);
  outer_clip_ = MakeClip(outer_clip);
}

Quads& Painter::AddQuads(const Material& material, const PropertyBlock& block, Texture& texture) {
  if (!batches_.empty()) {
    Batch& last = batches_.back();
    // Only the last batch can take more quads, or the painting order would change. Materials,
    // textures and blocks are compared by address, save that two empty blocks count as equal;
    // clips are compared by value.
    if (!last.call && !last.mesh && last.material == &material && last.texture == &texture &&
        (last.block == &block || (last.block->Empty() && block.Empty())) && last.clip == clip_ &&
        last.outer_clip == outer_clip_) {
      return quads_;
    }
  }
  batches_.push_back(
      {&material, &block, &texture, quads_.size(), 0, nullptr, nullptr, {}, clip_, outer_clip_});
  return quads_;
}

void Painter::AddMesh(Mesh& mesh, const Matrix& to_world, const Material& material,
                      const PropertyBlock& block, Texture& texture) {
  if (mesh.Triangles().empty()) return;
  // A mesh adds no collected quads but still notes where they stand, because that is where the
  // quads of the batch before it end.
  batches_.push_back(
      {&material, &block, &texture, quads_.size(), 0, nullptr, &mesh, to_world, clip_, outer_clip_});
}

void Painter::AddCall(DrawCall& call) {
  Texture* texture = call.texture.Get();
  if (!texture) return;
  // Static, because the batch keeps its address until it is drawn.
  static const PropertyBlock none;
  const Material* material = call.material ? call.material.Get() : &Material::Plain();
  // A call brings its own clips; those from SetClip() do not touch it.
  batches_.push_back({material, &none, texture, quads_.size(), 0, &call, nullptr, call.space->ToWorld(),
                      MakeClip(call.clip), MakeClip(call.outer_clip)});
}

int Painter::Finish() {
  glEnable(GL_BLEND);
  Send();
  return calls_;
}

// Needs an entry in drawn_ for each batch it draws. The counter goes back to zero, so that several
// parts of one frame each report their own calls.
int Painter::Finish(const Rect& part, size_t first_batch, size_t end_batch) {
  glEnable(GL_BLEND);
  Send(&part, first_batch, end_batch);
  return std::exchange(calls_, 0);
}

void Painter::SendQuads() {
  for (GLuint i = 0; i < 4; ++i) glEnableVertexAttribArray(i);
  if (!corners_buffer_.Get()) {
    std::vector<uint16_t> corners;
    for (size_t i = 0; i < kQuadsAtOnce * 4; i += 4) {
      // The second quad, for example, gets 4, 5, 6 and 6, 7, 4.
      for (const size_t corner : {0, 1, 2, 2, 3, 0}) corners.push_back(static_cast<uint16_t>(i + corner));
    }
    SendTo(corners_buffer_, GL_ELEMENT_ARRAY_BUFFER, corners.data(), corners.size() * 2, GL_STATIC_DRAW);
  }
  // Sent once a frame, however many parts are drawn, until Begin() resets the flag. Quads added
  // after the first sending would not reach the buffer.
  if (!quads_.empty() && !std::exchange(quads_sent_, true)) {
    SendTo(quads_buffer_, GL_ARRAY_BUFFER, quads_.data(), quads_.size() * sizeof(Vertex), GL_STREAM_DRAW);
  }
}

void Painter::Send(const Rect* part, size_t first_batch, size_t end_batch) {
  SendQuads();
  for (size_t i = first_batch; i < std::min(batches_.size(), end_batch); ++i) {
    // Batches that start at 0, 8 and 8 with 20 corners in all get counts of 8, 0 and 12; the
    // middle one is a mesh or a call, or got no quads.
    const size_t end = i + 1 < batches_.size() ? batches_[i + 1].first : quads_.size();
    batches_[i].count = end - batches_[i].first;
    if (part) {
      // What lies outside of a clip would be painted, only to be seen through.
      const Rect shown = Common(drawn_[i].bounds, *part);
      if (shown.width <= 0 || shown.height <= 0) continue;
      const int left = static_cast<int>(std::floor(shown.x)), low = static_cast<int>(std::floor(shown.y));
      // Rounded outwards to take in pixels that are only touched: 10.4 to 20.2 gives 10 and a
      // width of 11.
      glScissor(left, low, static_cast<int>(std::ceil(shown.Right())) - left,
                static_cast<int>(std::ceil(shown.Top())) - low);
    }
    // Kept pictures are for the window; in the ground they would stand upside down.
    const bool in_window = part && end_batch == ~size_t{};
    // Leaving end_batch at its default is what marks drawing for the window.
    RenderTarget* picture = in_window ? drawn_[i].picture.get() : nullptr;
    picture ? DrawPicture(batches_[i], *picture) : Draw(batches_[i]);
  }
}

// Whether nothing but its shader, its texture and the colours of its corners decides how it looks.
bool Painter::IsPlain(const Batch& batch) const {
  if (batch.mesh || !batch.material->Properties().Empty() || !batch.block->Empty()) return false;
  static const Clip open = MakeClip({});
  if (batch.clip != open || batch.outer_clip != open) return false;
  const auto has_grey = [](const Quads& quads, size_t first, size_t count) {
    const auto begin = quads.begin() + static_cast<std::ptrdiff_t>(first);
    return std::any_of(begin, begin + static_cast<std::ptrdiff_t>(count),
                       [](const Vertex& vertex) { return vertex.grey > 0; });
  };
  if (!batch.call) return !has_grey(quads_, batch.first, batch.count);
  DrawCall& call = *batch.call;
  // The corners of a call are searched again only when its version has changed.
  if (call.searched_ != call.version_) {
    call.searched_ = call.version_;
    call.has_grey_ = has_grey(call.quads_, 0, call.quads_.size());
  }
  return !call.has_grey_;
}

void Painter::Draw(const Batch& batch) {
  // Someone asked for quads here but appended none.
  if (batch.count == 0 && !batch.call && !batch.mesh) return;
  const Material& material = *batch.material;
  const Shader& shader = Shader::Get(material.ShaderName());
  // OpenGL sets inputs on the program in use, so this comes before them.
  shader.Use(IsPlain(batch));
  shader.SetMatrix(Shader::Input::ToScreen, screen_);
  shader.SetMatrix(Shader::Input::ToWorld, batch.to_world);
  shader.Set(Shader::Input::Pixels, {pixels_.x, pixels_.y, 0, 0});
  const Vec2 offset = material.TextureOffset();
  const Vec2 scale = material.TextureScale();
  shader.Set(Shader::Input::TextureArea, {scale.x, scale.y, offset.x, offset.y});
  shader.SetProperties(material, batch.block);
  shader.SetMatrix(Shader::Input::Clip, batch.clip.to_region);
  shader.SetMatrix(Shader::Input::Clip2, batch.outer_clip.to_region);
  shader.Set(Shader::Input::Fade, batch.clip.fade);
  shader.Set(Shader::Input::Fade2, batch.outer_clip.fade);
  SetBlend(material.GetBlend());
  // The main texture of the material wins over the one given with the batch.
  Texture& texture = material.MainTexture() ? *material.MainTexture() : *batch.texture;
  if (auto* streamed = dynamic_cast<StreamedTexture*>(&texture); streamed && !streamed->NeedsFullSize()) {
    const std::span<const Vertex> quads =
        batch.call ? std::span(batch.call->quads_) : std::span(quads_).subspan(batch.first, batch.count);
    const Vec2 texels = {static_cast<float>(texture.Width()) * scale.x,
                         static_cast<float>(texture.Height()) * scale.y};
    // Quads are measured as they appear on the screen, against the texels they show; a mesh is not
    // measured and asks for 1.
    streamed->Require(batch.mesh ? 1 : Magnification(quads, screen_ * batch.to_world, pixels_, texels));
  }
  texture.Bind();

  if (batch.mesh) {
    Mesh& mesh = *batch.mesh;
    // sent_ starts at 0 and version_ at 1, so the first draw sends in any case.
    if (mesh.sent_ != mesh.version_ || !mesh.vertex_buffer_.Get()) {
      SendTo(mesh.vertex_buffer_, GL_ARRAY_BUFFER, mesh.vertices_.data(),
             mesh.vertices_.size() * sizeof(Vertex), GL_STATIC_DRAW);
      SendTo(mesh.index_buffer_, GL_ELEMENT_ARRAY_BUFFER, mesh.triangles_.data(), mesh.triangles_.size() * 4,
             GL_STATIC_DRAW);
      mesh.sent_ = mesh.version_;
    }
    glBindBuffer(GL_ARRAY_BUFFER, mesh.vertex_buffer_.Get());
    glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, mesh.index_buffer_.Get());
    SetCorners(0);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(mesh.triangles_.size()), GL_UNSIGNED_INT, nullptr);
    ++calls_;
  } else if (batch.call) {
    DrawCall& call = *batch.call;
    if (call.sent_ != call.version_ || !call.buffer_.Get()) {
      SendTo(call.buffer_, GL_ARRAY_BUFFER, call.quads_.data(), call.quads_.size() * sizeof(Vertex),
             GL_DYNAMIC_DRAW);
      call.sent_ = call.version_;
    }
    glBindBuffer(GL_ARRAY_BUFFER, call.buffer_.Get());
    DrawQuads(0, call.quads_.size());
  } else {
    glBindBuffer(GL_ARRAY_BUFFER, quads_buffer_.Get());
    DrawQuads(batch.first, batch.count);
  }
}

// The batch is a copy, so its material and texture can be exchanged here. The new material keeps
// the way of blending and has no main texture, which would hide the picture in Draw().
void Painter::DrawPicture(Batch batch, RenderTarget& picture) {
  static auto& materials = *new std::array<Material, 4>{
      Material("OnScreen", Blend::Normal), Material("OnScreen", Blend::Additive),
      Material("OnScreen", Blend::Multiply), Material("OnScreen", Blend::Screen)};
  batch.material = &materials[static_cast<size_t>(batch.material->GetBlend())];
  batch.texture = &picture;
  Draw(batch);
}

void Painter::DrawQuads(size_t first, size_t count) {
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, corners_buffer_.Get());
  // The vertex buffer must be bound by the caller. 20000 quads have 80000 corners: the first round
  // draws 65536 of them with 98304 indices, the second the other 14464 with 21696.
  for (size_t done = 0; done < count; done += kQuadsAtOnce * 4) {
    const size_t part = std::min(count - done, kQuadsAtOnce * 4);
    SetCorners(first + done);
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(part / 4 * 6), GL_UNSIGNED_SHORT, nullptr);
    ++calls_;
  }
}

void Painter::Cover(Texture& texture, const Material& material, Vec2 pixels) {
  static const PropertyBlock none;
  // Drops whatever was collected before.
  Begin({}, {}, pixels);
  Quads& quads = AddQuads(material, none, texture);
  for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
    Vertex vertex;
    // Stretches 0 to 1 into -1 to 1, the full extent of the screen.
    vertex.position = {corner.x * 2 - 1, corner.y * 2 - 1, 0};
    vertex.uv = corner;
    quads.push_back(vertex);
  }
  // Without blending, nothing of the old frame shines through, even where the texture is clear.
  // Finish() switches it on again.
  glDisable(GL_BLEND);
  Send();
}

}  // namespace game
