#include "framework/panels/top_window.h"

#include <algorithm>

#include "engine/pointer.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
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

// A second tap on the same spot is impatience, and must not do the same thing twice.
void TopPanelWindow::NoteTap(const PointerTouch& touch) {
  if (!touch.current || !touch.current->IsUnder(&node())) {
    last_tap_ = touch.position;
    late_tap_.reset();
    return;
  }
  if (IsSameSpot(touch.position, last_tap_)) return;
  const std::vector<Node*> nodes = PointerEvents::Current().AllAt(touch.position);
  const auto meant = std::ranges::find_if(nodes, [this](Node* at) { return !at->IsUnder(&node()); });
  if (meant != nodes.end()) late_tap_ = LateTap{touch.id, touch.position, *meant, world().Clock().real_time};
}

void TopPanelWindow::OnUpdate() {
  constexpr double kLatest = 1.5;  // seconds after which nobody expects it any more
  if (!late_tap_) return;
  const LateTap& tap = *late_tap_;
  if (world().Clock().real_time - tap.at > kLatest) return late_tap_.reset();
  if (PointerEvents::Current().HitAt(tap.place).node != tap.meant.Get()) return;
  Input::Current().Down(tap.finger, tap.place);
  Input::Current().Up(tap.finger, tap.place);
  late_tap_.reset();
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
