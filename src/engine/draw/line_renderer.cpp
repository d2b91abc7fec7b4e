/*
 * Turns a row of points into a textured band of quads that faces the camera. A trail only keeps up
 * the list of points and their times in OnLateUpdate(); the inherited Draw() paints them, reading
 * them as world positions because OnEnable() sets inWorld.
 */
#include "engine/draw/line_renderer.h"

#include "engine/draw/painter.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<LineRenderer> kLine;
const ComponentClass<TrailRenderer> kTrail;

}  // namespace

void LineRenderer::Draw(Painter& painter) {
  const size_t count = points.size();
  if (count < 2) return;
  Texture* shown = texture ? texture.Get() : &Texture::White();
  Quads& quads = painter.AddQuads(UsedMaterial(), Properties(), *shown);
  const Vec3 forward = Cross(painter.Right(), painter.Up());
  const float scale = node().WorldScale().y;
  const auto place = [&](size_t i) { return inWorld ? points[i] : node().ToWorld().Point(points[i]); };
  // Both ends of the cut across the band at a point.
  const auto add = [&](size_t i, bool upper_first) {
    // Measured from the neighbour before to the one after, so both segments at a joint share one
    // cut and leave no gap. An end point stands in for its missing neighbour.
    const Vec3 way = place(std::min(i + 1, count - 1)) - place(i > 0 ? i - 1 : 0);
    const float part = static_cast<float>(i) / static_cast<float>(count - 1);
    const Vec3 across = Cross(forward, way).Unit() * (Lerp(startWidth, endWidth, part) * scale / 2);
    const Rgba color = Lerp(startColor, endColor, part) * Color{1, 1, 1, opacity};
    const Vertex lower = {place(i) - across, {part, 0}, color};
    const Vertex upper = {place(i) + across, {part, 1}, color};
    quads.push_back(upper_first ? upper : lower);
    quads.push_back(upper_first ? lower : upper);
  };
  for (size_t i = 0; i + 1 < count; ++i) {
    add(i, false);
    // The far cut is added in reverse, so that the four corners run around the quad as the
    // painter's two triangles need.
    add(i + 1, true);
  }
}

void TrailRenderer::OnEnable() {
  inWorld = true;
  points.clear();
  births_.clear();
}

void TrailRenderer::OnLateUpdate() {
  const double now = world().Clock().time;
  size_t gone = 0;
  while (gone < births_.size() && now - births_[gone] > static_cast<double>(time)) ++gone;
  // Both lists lose the same number from the front, since births_[i] must stay the time of
  // points[i].
  births_.erase(births_.begin(), births_.begin() + static_cast<std::ptrdiff_t>(gone));
  points.erase(points.begin(), points.begin() + static_cast<std::ptrdiff_t>(gone));
  // The newest point stays with the node until the one before is far enough behind.
  const Vec3 here = node().WorldPosition();
  const size_t count = points.size();
  if (count < 2 || Distance(points[count - 2], here) >= step * node().WorldScale().y) {
    points.push_back(here);
    births_.push_back(now);
  } else {
    points.back() = here;
    births_.back() = now;
  }
}

}  // namespace game
