#include "framework/panels/top_window.h"

#include <algorithm>
#include <utility>

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "engine/ui/tapped_spot.h"

namespace game {

static const ComponentClass<TopPanelWindow> kTopWindowClass;

namespace {

Ref<TopPanelWindow> window;

template <class Do>
void WithSparks(Do&& act) {
  if (window && window->clickPS) act(*window->clickPS);
}

void ShowFlower(bool show) {
  if (window && window->flowerGo) window->flowerGo->SetActive(show);
}

}  // namespace

void TopPanelWindow::OnWake() {
  if (window) {
    Destroy();
  } else {
    window = this;
    if (PointerEvents::Exists()) PointerEvents::Current().tapped.Add(this, &TopPanelWindow::NoteTap);
  }
}

// A second tap on the same spot or button is impatience, and must not do the same thing twice.
void TopPanelWindow::NoteTap(const PointerTouch& touch) {
  const Vec2 before = std::exchange(last_tap_, touch.position);
  const bool made_up = std::exchange(makes_up_, false);
  if (!touch.current || !touch.current->IsUnder(&node())) {
    last_meant_ = touch.current;
    if (!made_up) late_taps_.clear();
    return;
  }
  const std::vector<Node*> nodes = PointerEvents::Current().AllAt(touch.position);
  const auto meant = std::ranges::find_if(nodes, [this](Node* at) { return !at->IsUnder(&node()); });
  const Ref<Node> last = std::exchange(last_meant_, meant == nodes.end() ? nullptr : *meant);
  if (!last_meant_) return;
  const bool is_same = last == last_meant_ && last->GetComponent<UIButton>();
  if (!made_up && (is_same || IsSameSpot(touch.position, before))) return;
  late_taps_.push_back({touch.id, touch.position, last_meant_, world().Clock().real_time});
}

// In their order, as they would have come without the wait. What the first ones lead to may cover the others.
void TopPanelWindow::OnLateUpdate() {
  constexpr double kLatest = 3;         // seconds after which nobody expects it any more
  constexpr double kSettling = 1;       // after the wait, until what was meant can be reached
  constexpr double kLongestStep = 0.1;  // of it in one frame
  const double now = world().Clock().real_time;
  std::erase_if(late_taps_, [now](const LateTap& tap) { return now - tap.at > kLatest; });
  if (late_taps_.empty()) return;
  const auto at = [](const LateTap& tap) { return PointerEvents::Current().HitAt(tap.place).node; };
  const Node* hit = at(late_taps_.front());
  if (hit && hit->IsUnder(&node())) {
    free_for_ = 0;
    return;
  }
  const auto next = std::ranges::find_if(
      late_taps_, [&](const LateTap& tap) { return tap.meant && at(tap) == tap.meant.Get(); });
  if (next == late_taps_.end()) {
    free_for_ += std::min<double>(world().Clock().real_delta, kLongestStep);
    if (free_for_ > kSettling) late_taps_.clear();
    return;
  }
  Input::Current().Down(next->finger, next->place);
  Input::Current().Up(next->finger, next->place);
  makes_up_ = true;
  late_taps_.erase(late_taps_.begin(), std::next(next));
  for (LateTap& tap : late_taps_) tap.at = now;  // it may have to wait once more
}

std::vector<Ref<Node>> TopPanelWindow::LateTargets() {
  std::vector<Ref<Node>> targets;
  if (window) {
    for (const LateTap& tap : window->late_taps_) targets.push_back(tap.meant);
  }
  return targets;
}

void TopPanelWindow::ForgetTapsOn(const Node& node) {
  if (window)
    std::erase_if(window->late_taps_,
                  [&](const LateTap& tap) { return tap.meant && tap.meant->IsUnder(&node); });
}

Ref<Node> TopPanelWindow::GetSystemBroadCastRoot() {
  if (!window) return {};
  if (!window->broadcasts_) {
    window->broadcasts_ = &window->world().NewNode("SystemBroadCactRoot", &window->node());
  }
  return window->broadcasts_;
}

void TopPanelWindow::ShowFlower() { game::ShowFlower(true); }
void TopPanelWindow::HideFlower() { game::ShowFlower(false); }
bool TopPanelWindow::isFlower() { return window && window->flowerGo && window->flowerGo->IsActive(); }

void TopPanelWindow::Click(Vec3 position) {
  if (window && window->world().Clock().scale == 0) return;  // the game is paused
  WithSparks([&](ParticleSystem& sparks) {
    sparks.node().SetWorldPosition(position);
    sparks.Play();
  });
}
void TopPanelWindow::ClearClickEffect() {
  WithSparks([](ParticleSystem& sparks) { sparks.Clear(); });
}
void TopPanelWindow::StopClickEffect() {
  WithSparks([](ParticleSystem& sparks) { sparks.node().SetActive(false); });
}
void TopPanelWindow::ResumeClickEffect() {
  WithSparks([](ParticleSystem& sparks) { sparks.node().SetActive(true); });
}

}  // namespace game
