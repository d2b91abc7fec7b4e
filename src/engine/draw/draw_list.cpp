#include "engine/draw/draw_list.h"

#include <algorithm>
#include <array>
#include <tuple>

namespace game {
namespace {

bool Before(const DrawItem& a, const DrawItem& b) {
  if (a.order != b.order) return a.order < b.order;
  if (a.queue != b.queue) return a.queue < b.queue;
  if (!a.call != !b.call) return a.call;  // effects follow their widget
  if (a.depth != b.depth) return a.depth > b.depth;
  return a.id < b.id;
}

bool HidesAllBelow(const DrawCall& call, const Camera& camera) {
  constexpr float kCorner = 0.9999f;  // rounding may take a tenth of a pixel
  const Quads& quads = call.GetQuads();
  if (!call.texture || !call.texture->IsOpaque() || call.material || call.clip.space ||
      call.outer_clip.space || quads.size() != 4 ||
      std::ranges::any_of(quads, [](const Vertex& vertex) { return vertex.color.a < 255; }))
    return false;
  const Matrix to_screen = camera.Projection() * camera.View() * call.space->ToWorld();
  return std::ranges::all_of(std::array{Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}},
                             [&](Vec2 corner) {
                               return std::ranges::any_of(quads, [&](const Vertex& vertex) {
                                 const Vec3 at = to_screen.Project(vertex.position);
                                 return at.x * corner.x > kCorner && at.y * corner.y > kCorner;
                               });
                             });
}

}  // namespace

bool ListDrawItems(const Camera& camera, std::vector<DrawItem>& items) {
  items.clear();
  const uint32_t mask = camera.LayerMask();
  const auto shows = [mask](const Node& node) {
    return node.IsActiveInScene() && mask >> node.Layer() & 1 && !node.HiddenInTree() && !node.DyingInTree();
  };
  const Matrix view = camera.View();
  for (DrawCall* call : DrawCall::All()) {
    if (!call->space || !shows(*call->space) || call->GetQuads().empty()) continue;
    items.push_back({call, nullptr, call->sorting_order, call->render_queue, 0, call->Id()});
  }
  for (Drawable* drawable : Drawable::All()) {
    if (!drawable->Running() || drawable->Dying() || !shows(drawable->node())) continue;
    items.push_back({nullptr, drawable, drawable->sortingOrder, drawable->RenderQueue(),
                     view.Point(drawable->node().WorldPosition()).z, drawable->Id()});
  }
  std::sort(items.begin(), items.end(), Before);
  if (camera.target || camera.viewportCorner != Vec2() || camera.viewportSize != Vec2{1, 1}) return false;
  const auto cover = std::find_if(items.rbegin(), items.rend(), [&](const DrawItem& item) {
    return item.call && HidesAllBelow(*item.call, camera);
  });
  if (cover == items.rend()) return false;
  items.erase(items.begin(), std::prev(cover.base()));
  return true;
}

}  // namespace game
