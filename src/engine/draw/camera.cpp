/*
 * Computes a camera's matrices and converts points between the world, its viewport and the logical
 * screen. View() and Projection() are worked out from the node and the fields at each call, so
 * changes take effect at once. Constructor and destructor keep a list of living cameras, from
 * which All() picks and sorts the running ones for ByTag() and ByLayer().
 */
#include "engine/draw/camera.h"

#include <algorithm>

#include "engine/draw/screen.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<Camera> kCameraClass;

std::vector<Camera*>& LiveCameras() {
  static std::vector<Camera*> cameras;
  return cameras;
}

}  // namespace

Camera::Camera() { LiveCameras().push_back(this); }
Camera::~Camera() { std::erase(LiveCameras(), this); }

uint32_t Camera::LayerMask() const {
  if (layers.empty()) return ~0u;
  uint32_t mask = 0;
  // Each layer is one of 32 bits, so its number must be 0 to 31: layers 0 and 5 give the mask 33.
  for (const std::string& name : layers) mask |= 1u << world().LayerByName(name);
  return mask;
}

Matrix Camera::View() const {
  // The scale is fixed at 1, so a scaled node doesn't change what its camera sees.
  return Matrix::Pose(node().WorldPosition(), node().WorldRotation(), {1, 1, 1}).Inverse();
}

Matrix Camera::Projection() const {
  const Vec2 shown = target ? Vec2{static_cast<float>(target->Width()), static_cast<float>(target->Height())}
                            : MainScreen().Size();
  // Half the width of a 1920 by 1080 screen gives 960 / 1080, about 0.89. The lower bound avoids a
  // division by zero for an empty viewport.
  const float aspect = shown.x * viewportSize.x / std::max(shown.y * viewportSize.y, 1e-6f);
  if (!orthographic) return Matrix::Perspective(fieldOfView, aspect, nearPlane, farPlane);
  return Matrix::Orthographic(-size * aspect, size * aspect, -size, size, nearPlane, farPlane);
}

Rect Camera::Viewport() const {
  const Vec2 screen = MainScreen().Size();
  return {viewportCorner.x * screen.x, viewportCorner.y * screen.y, viewportSize.x * screen.x,
          viewportSize.y * screen.y};
}

Vec3 Camera::WorldToViewport(Vec3 point) const {
  const Vec3 seen = View().Point(point);
  const Vec3 place = Projection().Project(seen);
  // Projected places run from -1 to 1, so 0 becomes the middle, 0.5. z stays the depth in front of
  // the camera, which ScreenToWorld() needs for the way back.
  return {place.x / 2 + 0.5f, place.y / 2 + 0.5f, seen.z};
}

Vec3 Camera::WorldToScreen(Vec3 point) const {
  const Vec3 part = WorldToViewport(point);
  const Rect viewport = Viewport();
  return {viewport.x + part.x * viewport.width, viewport.y + part.y * viewport.height, part.z};
}

Vec3 Camera::ScreenToWorld(Vec3 point) const {
  const Rect viewport = Viewport();
  const Matrix projection = Projection();
  // Undoes WorldToScreen(): in a viewport 800 wide at 0, x 600 becomes 0.5, then is divided by the
  // projection's scale.
  Vec3 seen = {((point.x - viewport.x) / viewport.width * 2 - 1) / projection.m[0],
               ((point.y - viewport.y) / viewport.height * 2 - 1) / projection.m[5], point.z};
  if (!orthographic) {
    // In perspective the visible width grows with depth. At depth 0 every screen point falls on
    // the camera itself.
    seen.x *= point.z;
    seen.y *= point.z;
  }
  return View().Inverse().Point(seen);
}

Ray Camera::ScreenToRay(Vec2 point) const {
  const Vec3 from = ScreenToWorld({point.x, point.y, nearPlane});
  // Two points one unit of depth apart give the direction in both projections. Off the middle of a
  // perspective view they lie further apart than 1, hence Unit().
  return {from, (ScreenToWorld({point.x, point.y, nearPlane + 1}) - from).Unit()};
}

const std::vector<Camera*>& Camera::All() {
  // The next call of All(), also through ByTag() or ByLayer(), rewrites this list, so copy it to
  // keep it.
  static std::vector<Camera*> running;
  running.clear();
  std::copy_if(LiveCameras().begin(), LiveCameras().end(), std::back_inserter(running),
               [](const Camera* camera) { return camera->Running(); });
  std::sort(running.begin(), running.end(), [](const Camera* a, const Camera* b) {
    // The id settles equal depths, so that their order doesn't change from call to call.
    return std::pair<float, int32_t>(a->depth, a->Id()) < std::pair<float, int32_t>(b->depth, b->Id());
  });
  return running;
}

Ref<Camera> Camera::ByTag(std::string_view tag) {
  for (Camera* camera : All()) {
    if (camera->node().Tag() == tag) return camera;
  }
  return {};
}

Ref<Camera> Camera::ByLayer(int layer) {
  for (Camera* camera : All()) {
    if (camera->Sees(layer)) return camera;
  }
  return {};
}

}  // namespace game
