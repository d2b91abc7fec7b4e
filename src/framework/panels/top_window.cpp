/*
 * Lets static calls reach the one window of the scene through the shared `window` reference. The
 * first window to wake takes that place, and another that wakes while it is held destroys itself.
 * Calls check the reference and the field they need, so without them they do nothing, or return
 * null or false.
 */
#include "framework/panels/top_window.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/panels/late_taps.h"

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
    node().AddComponent<LateTaps>();
  }
}

Ref<Node> TopPanelWindow::GetSystemBroadCastRoot() {
  if (!window) return {};
  // Made at the first request and kept, so that later notices share one node.
  if (!window->broadcasts_) {
    window->broadcasts_ = &window->world().NewNode("SystemBroadCactRoot", &window->node());
  }
  return window->broadcasts_;
}

// The bare name would find this method, which takes no argument.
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
  // Click doesn't turn the node on again; that takes ResumeClickEffect.
  WithSparks([](ParticleSystem& sparks) { sparks.node().SetActive(false); });
}
void TopPanelWindow::ResumeClickEffect() {
  WithSparks([](ParticleSystem& sparks) { sparks.node().SetActive(true); });
}

}  // namespace game
