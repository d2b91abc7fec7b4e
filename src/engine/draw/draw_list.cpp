#include "engine/draw/draw_list.h"

#include <algorithm>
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

}  // namespace

void ListDrawItems(const Camera& camera, std::vector<DrawItem>& items) {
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
}

}  // namespace game
