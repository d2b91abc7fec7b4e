/*
 * Collects what a camera has to draw, in drawing order, and drops what a full-screen picture would
 * cover anyway. ListDrawItems() takes draw calls and drawables that pass IsSeen(), sorts them with
 * Before() and cuts the list below the topmost draw call that hides everything. The public
 * HidesAllBelow() asks only whether a camera has such a call.
 */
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
  // The farther one first, so that nearer ones are blended over it. Draw calls all have depth 0
  // and go on to the id.
  if (a.depth != b.depth) return a.depth > b.depth;
  return a.id < b.id;
}

bool IsSeen(const Node& node, uint32_t layers) {
  return node.IsActiveInScene() && layers >> node.Layer() & 1 && !node.HiddenInTree() && !node.DyingInTree();
}

bool HidesAllBelow(const DrawCall& call, const Camera& camera) {
  constexpr float kCorner = 0.9999f;  // rounding may take a tenth of a pixel
  const Quads& quads = call.GetQuads();
  if (camera.target || camera.viewportCorner != Vec2() || camera.viewportSize != Vec2{1, 1}) return false;
  // Anything that could let something shine through rules the call out: a texture with gaps, a
  // material of its own, clipping, or a vertex with alpha below 255.
  if (!call.texture || !call.texture->IsOpaque() || call.material || call.clip.space ||
      call.outer_clip.space || quads.size() != 4 ||
      std::ranges::any_of(quads, [](const Vertex& vertex) { return vertex.color.a < 255; }))
    return false;
  const Matrix to_screen = camera.Projection() * camera.View() * call.space->ToWorld();
  // Each corner of the screen needs a vertex at or beyond it. One vertex can serve only one
  // corner, so all four are used. A vertex at (-1.2, -1) serves the lower left: the products are
  // 1.2 and 1.
  return std::ranges::all_of(std::array{Vec2{-1, -1}, Vec2{-1, 1}, Vec2{1, 1}, Vec2{1, -1}},
                             [&](Vec2 corner) {
                               return std::ranges::any_of(quads, [&](const Vertex& vertex) {
                                 const Vec3 at = to_screen.Project(vertex.position);
                                 return at.x * corner.x > kCorner && at.y * corner.y > kCorner;
                               });
                             });
}

}  // namespace

bool HidesAllBelow(const Camera& camera) {
  return std::ranges::any_of(DrawCall::All(), [&](const DrawCall* call) {
    // The space is checked first, since the other two tests use it.
    return call->space && HidesAllBelow(*call, camera) && IsSeen(*call->space, camera.LayerMask());
  });
}

void ListDrawItems(const Camera& camera, std::vector<DrawItem>& items) {
  items.clear();
  const uint32_t layers = camera.LayerMask();
  const Matrix view = camera.View();
  for (DrawCall* call : DrawCall::All()) {
    if (!call->space || !IsSeen(*call->space, layers) || call->GetQuads().empty()) continue;
    items.push_back({call, nullptr, call->sorting_order, call->render_queue, 0, call->Id()});
  }
  for (Drawable* drawable : Drawable::All()) {
    if (!drawable->Running() || drawable->Dying() || !IsSeen(drawable->node(), layers)) continue;
    // The depth is z in the camera's space, which grows away from it.
    items.push_back({nullptr, drawable, drawable->sortingOrder, drawable->RenderQueue(),
                     view.Point(drawable->node().WorldPosition()).z, drawable->Id()});
  }
  std::sort(items.begin(), items.end(), Before);
  // Searched from the end, to find the topmost cover and drop as much as possible.
  const auto cover = std::find_if(items.rbegin(), items.rend(), [&](const DrawItem& item) {
    return item.call && HidesAllBelow(*item.call, camera);
  });
  // base() points one past the cover, so prev() is the cover itself, which stays. With the cover
  // at index 3 of 6, items 0 to 2 go and 3 to 5 remain.
  if (cover != items.rend()) items.erase(items.begin(), std::prev(cover.base()));
}

}  // namespace game
