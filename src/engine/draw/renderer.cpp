#include "engine/draw/renderer.h"

#include <GLES3/gl3.h>
#include <SDL.h>

#include <algorithm>
#include <array>
#include <fstream>
#include <utility>

#include "engine/base/error.h"
#include "engine/clock.h"
#include "engine/draw/glyph_texture.h"
#include "engine/draw/image.h"
#include "engine/draw/screen.h"
#include "engine/draw/shader.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/surround.h"
#include "engine/scene/node.h"

namespace game {
namespace {

constexpr float kMaxToKeep = 0.8f;  // of the frame
constexpr size_t kMostParts = 16;   // to draw by themselves: each takes all calls for what lies in it
constexpr int kStillFrames = 30;    // until something is taken for the ground
constexpr float kWallTexels = 2;    // for each unit
constexpr float kMuch = 0.5f;       // of the frame: changes so large are worth a ground at once

// A bell curve of nine points, taken with five reads between the pixels.
const Shader kBlur("Blur", {}, R"(
uniform vec4 _Parameter;  // the way from one pixel to the next, as parts of the texture
vec4 Paint() {
  vec2 near = _Parameter.xy * 1.3846154;
  vec2 far = _Parameter.xy * 3.2307692;
  return (texture(_MainTex, uv) * 0.2270270 +
          (texture(_MainTex, uv + near) + texture(_MainTex, uv - near)) * 0.3162162 +
          (texture(_MainTex, uv + far) + texture(_MainTex, uv - far)) * 0.0702703) * colour;
})");

Vec2 SizeOf(const Texture& texture) {
  return {static_cast<float>(texture.Width()), static_cast<float>(texture.Height())};
}

Rect WholeOf(const Texture& texture) { return {0, 0, SizeOf(texture).x, SizeOf(texture).y}; }

// No display paces the frames there, so the driver would queue dozens of them.
bool IsOffscreen() { return std::string_view(SDL_GetCurrentVideoDriver()) == "offscreen"; }

// What `part` has outside of `other`, lowest first.
std::array<Rect, 4> Without(const Rect& part, const Rect& other) {
  const float low = std::max(part.y, other.y), height = std::min(part.Top(), other.Top()) - low;
  return {{{part.x, part.y, part.width, low - part.y},
           {part.x, low, other.x - part.x, height},
           {other.Right(), low, part.Right() - other.Right(), height},
           {part.x, low + height, part.width, part.Top() - low - height}}};
}

// Adds to the first `count` rectangles in `room` what none of them has of `part`. Those before `next` are
// known to lie apart from it. False if the room is too small.
bool AddMissing(const Rect& part, size_t next, std::span<Rect> room, size_t& count) {
  if (part.width <= 0 || part.height <= 0) return true;
  while (next < count && !room[next].Overlaps(part)) ++next;
  if (next < count) {
    return std::ranges::all_of(Without(part, room[next]),
                               [&](const Rect& rest) { return AddMissing(rest, next + 1, room, count); });
  }
  if (count == room.size()) return false;
  room[count++] = part;
  return true;
}

// The same places in rectangles that lie apart, so that nothing is drawn twice. Where `room` is too small for
// them, one takes in all.
std::span<const Rect> Separate(std::span<const Rect> parts, std::span<Rect> room) {
  size_t count = 0;
  if (std::ranges::all_of(parts, [&](const Rect& part) { return AddMissing(part, 0, room, count); }))
    return room.first(count);
  room[0] = parts[0];
  for (const Rect& part : parts) room[0] = room[0].Including(part);
  return room.first(1);
}

// Whether there is no graphics card, and the window still holds the last frame when the next one begins. Such
// a driver draws every frame into the same memory, while others take turns or leave that open.
bool ProcessorDraws(SDL_Window* window) {
  const auto* driver = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  if (!driver || !std::string_view(driver).starts_with("llvmpipe")) return false;
  for (const uint8_t shade : {1, 2, 3, 0}) {
    glClearColor(static_cast<float>(shade) / 255, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
    SDL_GL_SwapWindow(window);
    Rgba kept;
    glReadPixels(0, 0, 1, 1, GL_RGBA, GL_UNSIGNED_BYTE, &kept);
    if (kept.r != shade) return false;
  }
  return true;
}

// Fills the window, of which the screen covers only the middle.
void DrawSurround(const Surround& around, SDL_Window* window, Painter& painter) {
  static const PropertyBlock none;
  int width = 0, height = 0;
  SDL_GL_GetDrawableSize(window, &width, &height);
  glViewport(0, 0, width, height);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  if (!around.wall) return;
  const Vec2 pixels = {static_cast<float>(width), static_cast<float>(height)};
  const Vec2 tile = SizeOf(*around.wall) * (MainScreen().PixelsPerUnit() / kWallTexels);
  painter.Begin({}, {}, pixels);
  Quads& quads = painter.AddQuads(Material::Plain(), none, *around.wall);
  for (const Vec2 corner : {Vec2{0, 0}, Vec2{0, 1}, Vec2{1, 1}, Vec2{1, 0}}) {
    Vertex vertex;
    vertex.position = {corner.x * 2 - 1, corner.y * 2 - 1, 0};
    vertex.uv = {corner.x * pixels.x / tile.x, corner.y * pixels.y / tile.y};
    quads.push_back(vertex);
  }
  painter.Finish();
}

// The screen, and around it what it leaves free of the window; only `parts` of it if the window shows the
// rest.
void ShowInMiddle(Texture& screen, SDL_Window* window, Painter& painter, std::span<const Rect> parts = {}) {
  const Surround& around = MainSurround();
  if (around.IsSeen() && parts.empty()) DrawSurround(around, window, painter);
  glViewport(around.left, around.below, screen.Width(), screen.Height());
  if (parts.empty()) return painter.Cover(screen, Material::Plain(), SizeOf(screen));
  glEnable(GL_SCISSOR_TEST);
  for (const Rect& part : parts) {
    glScissor(around.left + static_cast<int>(part.x), around.below + static_cast<int>(part.y),
              static_cast<int>(part.width), static_cast<int>(part.height));
    painter.Cover(screen, Material::Plain(), SizeOf(screen));
  }
  glDisable(GL_SCISSOR_TEST);
}

bool IsFiltered(const Camera& camera) {
  const Ref<CameraFilter> filter = camera.node().GetComponent<CameraFilter>();
  return filter && filter->Running();
}

}  // namespace

uint32_t Renderer::PrepareWindow() {
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
  SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
  SDL_GL_SetAttribute(SDL_GL_DEPTH_SIZE, 0);
  return SDL_WINDOW_OPENGL;
}

Renderer::Renderer(SDL_Window* window) : window_(window), context_(SDL_GL_CreateContext(window)) {
  if (!context_) throw GameError(Join("no graphics: ", SDL_GetError()));
  TakeContext();
}

Renderer::~Renderer() {
  sender_.reset();
  DropSpareTargets();
  GpuName::SetContext(0);
  SDL_GL_DeleteContext(context_);
}

void Renderer::TakeContext() {
  static uint32_t last = 0;
  sender_.reset();
  GpuName::SetContext(++last);
  sender_.emplace(window_);
  glBindBuffer(GL_ARRAY_BUFFER, mark_.Make());
  by_processor_ = ProcessorDraws(window_);
  RenderTarget::passes_alone = by_processor_;
}

void Renderer::ContextLost() {
  ShowAnew();
  void* now = SDL_GL_GetCurrentContext();
  if (now && now == context_ && glIsBuffer(mark_.Get())) return;  // the pause did no harm
  context_ = now ? now : SDL_GL_CreateContext(window_);
  if (!context_) throw GameError(Join("no graphics: ", SDL_GetError()));
  layers_.clear();  // with the pictures that they kept
  TakeContext();
}

void Renderer::Draw() {
  int width = 0;
  int height = 0;
  SDL_GL_GetDrawableSize(window_, &width, &height);
  MainSurround().Fit(width, height);
  calls_ = 0;
  if (IsOffscreen()) glFinish();
  StreamedTexture::UpdateAll();
  if (KeepsPicture()) return;
  cameras_ = Camera::All();
  // Filters and inset cameras change whatever they like.
  if (std::any_of(cameras_.begin(), cameras_.end(),
                  [](const Camera* camera) { return camera->target || IsFiltered(*camera); })) {
    ShowAnew();
    is_new_ = true;
    DrawInto(nullptr);
    return;
  }
  const auto lowest = std::find_if(cameras_.rbegin(), cameras_.rend(),
                                   [](const Camera* camera) { return HidesAllBelow(*camera); });
  if (lowest != cameras_.rend()) cameras_.erase(cameras_.begin(), std::prev(lowest.base()));
  DrawChanges();
}

void Renderer::Present() {
  if (!std::exchange(is_new_, false)) return;
  SDL_GL_SwapWindow(window_);
  if (IsOffscreen()) glFlush();
}

bool Renderer::KeepsPicture() {
  constexpr double kLongest = 1;
  if (!picture.Held()) {
    held_since_.reset();
    return false;
  }
  if (!held_since_) held_since_ = DeviceSeconds();
  return DeviceSeconds() - *held_since_ < kLongest;
}

void Renderer::FindChanges() {
  const Screen& screen = MainScreen();
  const Vec2 all = {static_cast<float>(screen.pixel_width), static_cast<float>(screen.pixel_height)};
  damage_.Start(all);
  if (!kept_ || SizeOf(*kept_) != all) {
    kept_ = std::make_unique<RenderTarget>(screen.pixel_width, screen.pixel_height);
    ShowAnew();
  }
  if (layers_.size() != cameras_.size()) {
    layers_.resize(cameras_.size());
    ShowAnew();
  }
  for (size_t i = 0; i < layers_.size(); ++i) {
    if (!layers_[i]) layers_[i] = std::make_unique<Layer>();
    Layer& layer = *layers_[i];
    const Camera& camera = *cameras_[i];
    layer.place = PlaceOf(camera, all);
    const std::optional<Color> background =
        camera.clears ? std::optional<Color>(camera.background) : std::nullopt;
    if (background != std::exchange(layer.background, background)) ShowAnew();
    Collect(camera, layer.place, layer.painter);
    layer.painter.FindChanges({static_cast<float>(layer.place.left), static_cast<float>(layer.place.bottom)},
                              damage_);
  }
  if (!shows_picture_) damage_.AddAll();
}

void Renderer::DrawChanges() {
  FindChanges();
  const size_t steady = FollowGround();
  if (damage_.Parts().empty()) return;
  GlyphTexture::Common().Bind();  // sends new letters, which later would wait for what is being drawn
  if (still_frames_ >= kStillFrames) {
    DrawGround(std::exchange(still_batches_, ~size_t{}));
    still_frames_ = 0;
  } else if (FadesAbove(steady)) {
    DrawGround(steady);
  }
  if (by_processor_) {
    const size_t in_next_ground = std::max(ground_batches_, still_batches_);
    for (const std::unique_ptr<Layer>& layer : layers_) {
      const Vec2 corner = {static_cast<float>(layer->place.left), static_cast<float>(layer->place.bottom)};
      if (layer->painter.KeepStill(corner, layer == layers_.front() ? in_next_ground : 0)) break;
    }
  }

  // Keeping a frame costs a copy, which does not pay where nearly everything moves.
  const bool is_part = MainSurround().IsSeen(), in_window = by_processor_ && !is_part;
  const bool keep = is_part || (!in_window && damage_.Share() < kMaxToKeep);
  if (!in_window && !(keep && kept_is_good_)) damage_.AddAll();
  Select(keep ? kept_.get() : nullptr);
  std::array<Rect, kMostParts> room;
  const std::span<const Rect> parts = Separate(damage_.Parts(), room);
  glEnable(GL_SCISSOR_TEST);
  for (const Rect& part : parts) DrawPart(part, Part::Rest);
  glDisable(GL_SCISSOR_TEST);
  if (keep) {
    Select(nullptr);
    const Rect whole = WholeOf(*kept_);
    if (!is_part) {
      kept_->Copy(std::span(&whole, 1));
    } else {
      ShowInMiddle(*kept_, window_, painter_,
                   by_processor_ && shows_picture_ ? parts : std::span<const Rect>());
    }
  }
  kept_is_good_ = keep;
  shows_picture_ = is_new_ = true;
}

// Returns how many batches have been the same for two frames.
size_t Renderer::FollowGround() {
  const size_t unchanged = layers_.empty() ? 0 : layers_[0]->painter.UnchangedBatches();
  if (unchanged < ground_batches_) ground_batches_ = 0;
  still_batches_ = std::min(still_batches_, unchanged);
  ++still_frames_;
  return std::min(unchanged, std::exchange(unchanged_before_, unchanged));
}

// Something large changes, and will for some frames, over what is costlier to draw again than as one picture.
bool Renderer::FadesAbove(size_t batches) const {
  const float frame = SizeOf(*kept_).x * SizeOf(*kept_).y;
  return ground_batches_ == 0 && batches > 0 && damage_.Share() > kMuch &&
         layers_[0]->painter.AreaOf(batches) > frame;
}

void Renderer::DrawGround(size_t batches) {
  if (batches <= ground_batches_) return;
  ground_batches_ = batches;
  if (!ground_ || SizeOf(*ground_) != SizeOf(*kept_))
    ground_ = std::make_unique<RenderTarget>(kept_->Width(), kept_->Height());
  ground_->DrawInto();
  glEnable(GL_SCISSOR_TEST);
  DrawPart(WholeOf(*ground_), Part::Ground);
  glDisable(GL_SCISSOR_TEST);
  layers_[0]->painter.DropStills(batches);
}

void Renderer::DrawPart(const Rect& area, Part part) {
  const auto clear = [](const Rect& where, Color color) {
    glScissor(static_cast<int>(where.x), static_cast<int>(where.y), static_cast<int>(where.width),
              static_cast<int>(where.height));
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
  };
  const bool stands_on_ground = part == Part::Rest && ground_batches_ > 0;
  if (stands_on_ground) {
    // Not copied, for which a driver would end its pass.
    static auto& as_it_is = *new Material("OnScreen");
    glViewport(0, 0, ground_->Width(), ground_->Height());
    glScissor(static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
              static_cast<int>(area.height));
    painter_.Cover(*ground_, as_it_is, SizeOf(*ground_));
  } else {
    clear(area, {0, 0, 0, 1});
  }
  for (const std::unique_ptr<Layer>& layer : layers_) {
    const bool is_lowest = layer == layers_.front();
    if (part == Part::Ground && !is_lowest) return;
    const auto& [left, bottom, width, height] = layer->place;
    if (width <= 0 || height <= 0) continue;
    const float x = std::max(area.x, static_cast<float>(left));
    const float y = std::max(area.y, static_cast<float>(bottom));
    const Rect own = {x, y, std::min(area.Right(), static_cast<float>(left + width)) - x,
                      std::min(area.Top(), static_cast<float>(bottom + height)) - y};
    if (own.width <= 0 || own.height <= 0) continue;
    glViewport(left, bottom, width, height);
    if (layer->background && !(is_lowest && stands_on_ground)) clear(own, *layer->background);
    glScissor(static_cast<int>(area.x), static_cast<int>(area.y), static_cast<int>(area.width),
              static_cast<int>(area.height));
    calls_ += part == Part::Ground ? layer->painter.Finish(area, 0, ground_batches_)
                                   : layer->painter.Finish(area, is_lowest ? ground_batches_ : 0);
  }
}

void Renderer::Select(RenderTarget* picture) {
  if (picture) {
    picture->DrawInto();
  } else {
    RenderTarget::EndPass();
    glBindFramebuffer(GL_FRAMEBUFFER, 0);
  }
}

void Renderer::DrawInto(RenderTarget* picture) {
  cameras_ = Camera::All();
  // Filters read what was drawn, which a window does not allow.
  if (!picture &&
      (MainSurround().IsSeen() || std::any_of(cameras_.begin(), cameras_.end(), [](const Camera* camera) {
         return !camera->target && IsFiltered(*camera);
       }))) {
    const Temporary whole(MainScreen().pixel_width, MainScreen().pixel_height);
    DrawInto(&*whole);
    Select(nullptr);
    ShowInMiddle(*whole, window_, painter_);
    return;
  }
  Select(picture);
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  for (const Camera* camera : cameras_) {
    RenderTarget* own = camera->target.Get();
    DrawCamera(*camera, own ? own : picture);
    for (Component* component : camera->node().Components()) {
      auto* filter = dynamic_cast<CameraFilter*>(component);
      RenderTarget* drawn = own ? own : picture;
      if (!filter || !filter->Running() || !drawn) continue;
      const Temporary changed(drawn->Width(), drawn->Height());
      Guarded("camera filter", [&] { filter->Apply(*this, *drawn, *changed); });
      Blit(*changed, *drawn);
    }
  }
}

Renderer::Place Renderer::PlaceOf(const Camera& camera, Vec2 pixels) {
  const auto pixel = [](float part, float all) { return static_cast<int>(std::lround(part * all)); };
  const int left = pixel(camera.viewportCorner.x, pixels.x);
  const int bottom = pixel(camera.viewportCorner.y, pixels.y);
  return {left, bottom, pixel(camera.viewportCorner.x + camera.viewportSize.x, pixels.x) - left,
          pixel(camera.viewportCorner.y + camera.viewportSize.y, pixels.y) - bottom};
}

void Renderer::DrawCamera(const Camera& camera, RenderTarget* picture) {
  const Place place = PlaceOf(camera, picture ? SizeOf(*picture)
                                              : Vec2{static_cast<float>(MainScreen().pixel_width),
                                                     static_cast<float>(MainScreen().pixel_height)});
  const auto& [left, bottom, width, height] = place;
  if (width <= 0 || height <= 0) return;

  Select(picture);
  glViewport(left, bottom, width, height);
  if (camera.clears) {
    const Color color = camera.background;
    glEnable(GL_SCISSOR_TEST);
    glScissor(left, bottom, width, height);
    glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
    glClear(GL_COLOR_BUFFER_BIT);
    glDisable(GL_SCISSOR_TEST);
  }
  Collect(camera, place, painter_);
  calls_ += painter_.Finish();
}

void Renderer::Collect(const Camera& camera, const Place& place, Painter& painter) {
  ListDrawItems(camera, items_);
  painter.Begin(camera.View(), camera.Projection(),
                {static_cast<float>(place.width), static_cast<float>(place.height)});
  for (const DrawItem& item : items_) {
    if (item.call) {
      painter.AddCall(*item.call);
    } else if (item.drawable->opacity > 0) {
      painter.SetClip(item.drawable->clip, item.drawable->outer_clip);
      Guarded("drawing", [&] { item.drawable->Draw(painter); });
    }
  }
}

Image Renderer::ReadScreen() {
  const Temporary picture(MainScreen().pixel_width, MainScreen().pixel_height);
  DrawInto(&*picture);
  Image image = picture->Read();
  for (Rgba& pixel : image.pixels) pixel.a = 255;  // as on any screen
  Select(nullptr);
  return image;
}

void Renderer::Screenshot(const std::string& path) {
  std::ofstream file(path, std::ios::binary);
  file << ReadScreen().WritePng();
  if (!file.flush()) throw GameError(Join("cannot write ", path));
}

void Renderer::Prepare() {
  DrawUnseen();
  if (!by_processor_) return;
  std::array<std::unique_ptr<RenderTarget>, 4> stills;
  for (auto& still : stills) {
    still = BorrowTarget(MainScreen().pixel_width, MainScreen().pixel_height);
    still->Bind();
  }
  for (auto& still : stills) GiveBack(std::move(still));
}

void Renderer::Trim() {
  DropSpareTargets();
  TextureSender::Send([] { return nullptr; }).wait();  // until it has dropped what it was given before
  glFinish();                                          // only now the driver lets go of them
}

// A driver compiles a shader anew for each way of blending and each kind of texture.
void Renderer::DrawUnseen() {
  static const PropertyBlock none;
  static auto& picture = *new Texture(Image(6, 6));
  static auto& as_it_is = *new Material("OnScreen");
  const std::unique_ptr<RenderTarget> still = BlurredStill();  // what lies behind a pop-up
  Select(nullptr);
  painter_.Begin({}, {}, {1, 1});
  for (const auto& [name, blend] : EnumNames<Blend>::kAll) {
    for (Texture* texture :
         {&picture, static_cast<Texture*>(&GlyphTexture::Common()), static_cast<Texture*>(still.get())}) {
      for (const uint8_t grey : {0, 255}) {
        // Another texture between them, or both would be drawn at once.
        painter_.AddQuads(Material::Plain(), none, Texture::White());
        Quads& quads = painter_.AddQuads(Material::Plain(blend), none, *texture);
        for (const Vec3 corner : {Vec3{0, 0}, Vec3{0, 1}, Vec3{1, 1}, Vec3{1, 0}}) {
          Vertex vertex{corner, {}, Rgba{}};
          vertex.grey = grey;
          quads.push_back(vertex);
        }
      }
    }
  }
  // This one paints whatever its corners' colour is, so it gets no room.
  Quads& quads = painter_.AddQuads(as_it_is, none, *still);
  for (int corner = 0; corner < 4; ++corner) quads.push_back({{}, {}, Rgba{}});
  painter_.Finish();
}

std::unique_ptr<RenderTarget> Renderer::BlurredStill(float radius) {
  const Screen& screen = MainScreen();
  auto still = std::make_unique<RenderTarget>(std::max(1, screen.pixel_width / 4),
                                              std::max(1, screen.pixel_height / 4));
  DrawInto(&*still);
  Blur(*still, radius);
  still->SetOpaque();
  Select(nullptr);
  return still;
}

void Renderer::Blit(Texture& from, RenderTarget& to, const Material& material) {
  to.DrawInto();
  glViewport(0, 0, to.Width(), to.Height());
  painter_.Cover(from, material, SizeOf(to));
}

void Renderer::Blur(RenderTarget& target, float radius) {
  static auto& material = *new Material("Blur");
  const Temporary half(target.Width(), target.Height());
  // Repeated narrow curves make a wide one: the squares of their widths add up.
  constexpr float kWidth = 1.64f;  // of the shader's own curve
  const float wanted = radius / kWidth;
  const int passes = std::clamp(static_cast<int>(std::ceil(wanted * wanted)), 1, 4);
  const float step = wanted / std::sqrt(static_cast<float>(passes));
  for (int i = 0; i < passes; ++i) {
    material.Properties().Set("_Parameter", Vec4{step / static_cast<float>(target.Width())});
    Blit(target, *half, material);
    material.Properties().Set("_Parameter", Vec4{0, step / static_cast<float>(target.Height())});
    Blit(*half, target, material);
  }
}

}  // namespace game
