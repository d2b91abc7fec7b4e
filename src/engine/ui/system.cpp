/*
 * Keeps the panels in order and up to date, and finds what lies under a point. FitScreen runs in
 * the event phase. In the layout phase Refresh repeats layouts and Follow until sizes settle, then
 * draws the sorted panels and numbers their draw calls. Search also runs Follow, but walks the
 * sorted list from its end, so what is drawn last is hit first.
 */
#include "engine/ui/system.h"

#include <algorithm>
#include <tuple>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/draw/text_layout.h"
#include "engine/scene/world.h"
#include "engine/ui/layout.h"
#include "engine/ui/root.h"
#include "engine/ui/widget.h"

namespace game {
namespace {

constexpr int kFirstQueue = kUsualQueue;
constexpr int kQueueStep = 2;  // effects find room above and below each draw call
constexpr int kMaxRounds = 4;  // layouts that answer to sizes that answer to layouts

// Whether every clipped panel around shows this place, too.
bool Shows(const UIPanel& panel, Vec3 world_point) {
  // The walk starts at the panel itself, and one panel on the way out that takes no touches shuts
  // off those inside it. Each clip region is in its own panel's space, hence the world point.
  for (const UIPanel* at = &panel; at; at = at->Outer().Get()) {
    if (!at->takesTouches) return false;
    if (at->Clips() && !at->FinalClipRegion().Contains(at->node().FromWorld(world_point).Xy())) return false;
  }
  return true;
}

// Where the ray through a point of the screen meets the plane of a node, in its space.
Vec3 OnPlane(const Node& node, const Ray& ray) {
  const Matrix back = node.ToWorld().Inverse();
  const Vec3 origin = back.Point(ray.origin);
  const Vec3 way = back.Vector(ray.direction);
  // With the origin at z -10 and a way of z 2 the quotient is -5, so the point lies five ways
  // ahead, at z 0. A ray along the plane has no such point and would divide by zero; its origin is
  // taken.
  return way.z == 0 ? origin : origin - way * (origin.z / way.z);
}

}  // namespace

UISystem::UISystem(World& world) : world_(world) {
  world.At(Phase::Events).Add(this, &UISystem::FitScreen);
  world.At(Phase::Layout).Add(this, &UISystem::Refresh);
  if (!PointerEvents::Exists()) return;
  PointerEvents::Current().AddHitTester(*this);
}

UISystem::~UISystem() {
  if (PointerEvents::Exists()) PointerEvents::Current().RemoveHitTester(*this);
}

// The first root decides how high the logical screen is.
void UISystem::FitScreen() {
  // The roots are fitted every time, and before the signal, so its listeners find them fitted to
  // the new size.
  for (UIRoot* root : UIRoot::All()) root->Fit();
  if (MainScreen().Size() == screen_) return;
  screen_ = MainScreen().Size();
  screenResized();
}

void UISystem::Follow() {
  for (UIPanel* panel : panels_) panel->Collect();
  // Cleared in a loop of its own: done together with the linking, it would wipe links that an
  // earlier panel had just set.
  for (UIPanel* panel : panels_) panel->outer_ = nullptr;
  for (UIPanel* panel : panels_) {
    for (const uint32_t i : panel->inner_) panel->entries_[i].inner->outer_ = panel;
  }
  sorted_.clear();
  const auto follow = [this](const auto& self, UIPanel& panel, float alpha) -> void {
    panel.Follow(alpha, resized_);
    panel.place_ = static_cast<uint32_t>(sorted_.size());
    if (panel.final_alpha_ > 0) sorted_.push_back(&panel);
    for (const uint32_t i : panel.inner_) {
      const UIPanel::Entry& entry = panel.entries_[i];
      // Panels inside an invisible one are not skipped but followed with alpha 0.
      self(self, *entry.inner, panel.final_alpha_ > 0 ? entry.alpha : 0);
    }
  };
  for (UIPanel* panel : panels_) {
    // Inner panels are reached through their outer one, which hands its alpha on.
    if (panel->outer_) continue;
    const bool hidden = panel->node().HiddenInTree() || panel->node().DyingInTree();
    follow(follow, *panel, hidden ? 0 : 1);
  }
  const auto place = [](UIPanel* panel) {
    const UIPanel& screen = panel->Screen();
    // Compared from left to right. The place is different for each panel in the list, so the order
    // is definite although std::sort is not stable, and on a tie an outer panel comes before its
    // inner ones.
    return std::tuple(screen.SortingOrder(), screen.Depth(), screen.opened_, panel->DepthInScreen(),
                      panel->place_);
  };
  std::sort(sorted_.begin(), sorted_.end(), [&](UIPanel* a, UIPanel* b) { return place(a) < place(b); });
}

void UISystem::Refresh() {
  // Ends early once a round leaves no resized widget, no waiting layout and no new letters. After
  // the fourth round the panels are drawn as they are.
  for (int round = 0; round < kMaxRounds; ++round) {
    UILayout::RunWaiting();
    const uint32_t letters = TextLayout::GlyphVersion();
    Follow();
    // New letters may have moved those of widgets that were drawn before.
    if (resized_.empty() && !UILayout::AnyWaiting() && letters == TextLayout::GlyphVersion()) break;
    // Moved out first, so that a handler cannot change the list while it is walked.
    for (const Ref<UIWidget>& widget : std::vector(std::move(resized_))) {
      if (widget) widget->onSizeChange();
    }
    resized_.clear();
  }
  // Runs on across the panels: after one with three draw calls the next begins 6 higher.
  int queue = kFirstQueue;
  for (UIPanel* panel : sorted_) {
    panel->Draw();
    const auto clip = [](const UIPanel& by) {
      return ClipRegion{by.Clips() ? &by.node() : nullptr, by.FinalClipRegion(), by.clipSoftness};
    };
    // A draw call takes two regions, its own panel's and one from further out, so panels that do
    // not clip are passed over to reach the nearest that does.
    const UIPanel* outer = panel->outer_.Get();
    while (outer && !outer->Clips()) outer = outer->outer_.Get();
    for (const auto& call : panel->draw_calls_) {
      call->sorting_order = panel->Screen().SortingOrder();
      call->render_queue = queue;
      call->clip = clip(*panel);
      call->outer_clip = outer ? clip(*outer) : ClipRegion();
      queue += kQueueStep;
    }
  }
}

std::optional<Vec3> UISystem::TouchedPoint(const Node& plane) {
  const auto& touch = PointerEvents::Current().CurrentTouch();
  const Ref<Camera> camera = touch ? touch->camera.As<Camera>() : nullptr;
  if (!camera) return std::nullopt;
  // OnPlane answers in the node's space, so the point is brought back to the world. Without a
  // current touch or its camera there is none.
  return plane.ToWorld().Point(OnPlane(plane, camera->ScreenToRay(touch->position)));
}

std::optional<Rect> UISystem::RectOnScreen(const UIWidget& widget) {
  // The panel's node decides what sees its widgets.
  const Ref<UIPanel> panel = widget.Panel();
  const Ref<Camera> camera = panel ? Camera::ByLayer(panel->node().Layer()) : nullptr;
  if (!camera) return std::nullopt;
  std::optional<Rect> rect;
  for (const Vec3& corner : widget.WorldCorners()) {
    const Vec3 place = camera->WorldToScreen(corner);
    // The first corner starts the rectangle and the others widen it, so a turned widget gets the
    // upright box around it.
    rect = rect ? rect->Including({place.x, place.y}) : Rect{place.x, place.y};
  }
  return rect;
}

PointerHit UISystem::Search(Vec2 point, std::vector<Node*>* all) {
  // Widgets found resized here stay in `resized_` until Refresh tells them.
  Follow();  // what moved or appeared in this frame counts
  const std::vector<Camera*>& cameras = Camera::All();
  for (auto camera = cameras.rbegin(); camera != cameras.rend(); ++camera) {
    if (!(*camera)->Viewport().Contains(point)) continue;
    const Ray ray = (*camera)->ScreenToRay(point);
    for (auto panel = sorted_.rbegin(); panel != sorted_.rend(); ++panel) {
      const Node& node = (*panel)->node();
      // Must be ruled out before OnPlane, which needs the inverse of this matrix; a scale of zero
      // has none.
      const bool is_scaled_to_nothing = node.ToWorld().Vector({1, 1, 0}).SquaredLength() == 0;
      if (!(*camera)->Sees(node.Layer()) || is_scaled_to_nothing) continue;
      const Vec3 place = OnPlane(node, ray);
      if (!Shows(**panel, node.ToWorld().Point(place))) continue;
      if ((*panel)->sort_) (*panel)->Sort();
      // The first panel that names a node ends the search, for the cameras behind as well.
      if (Node* hit = (*panel)->HitAt(place, all)) return {hit, *camera};
    }
  }
  return {};
}

}  // namespace game
