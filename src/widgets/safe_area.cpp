/*
 * Keeps the interface clear of a screen's cut-out and covers the strips left over. Adjust works
 * out the side inset, each SafeAreaAnchor moves its widget by it on waking, and UISafeAreaPanel
 * lays bars over the strips. Adjust must therefore run before the anchors wake.
 */
#include "widgets/safe_area.h"

#include "engine/device.h"
#include "engine/scene/node.h"

namespace game {
namespace {

const ComponentClass<SafeAreaCtrl> kArea;
const ComponentClass<SafeAreaAnchor> kAnchor;
const ComponentClass<UISafeAreaPanel> kPanel;

constexpr int kSideInset = 60;
constexpr float kFarAway = 2500;  // beyond any screen

}  // namespace

void SafeAreaCtrl::Adjust() {
  const Insets covered = Device::Exists() ? Device::Current().CutOut() : Insets();
  // A cut-out on one side insets both, so the layout stays centred: left 44 and right 0 give 60
  // for each. One at the top or bottom alone gives 0.
  safeValue_ = covered.left > 0 || covered.right > 0 ? kSideInset : 0;
  UISafeAreaPanel::ShowSafeArea(false);  // the bars were made for the old edges
}

void SafeAreaAnchor::OnWake() {
  const auto widget = node().GetComponent<UIWidget>();
  if (!widget) return;
  if (side == Side::Bottom) {
    // Both edges move by the same amount, so the widget is shifted and keeps its height. Only
    // Within narrows a widget, by 120 at an inset of 60.
    for (Edge* edge : {&widget->bottom, &widget->top}) edge->offset += SafeAreaCtrl::safeBottomValue();
  } else if (side == Side::Within) {
    static_cast<Edge&>(widget->left).offset += SafeAreaCtrl::safeValue();
    static_cast<Edge&>(widget->right).offset -= SafeAreaCtrl::safeValue();
  } else {
    const int way = side == Side::Left ? SafeAreaCtrl::safeValue() : -SafeAreaCtrl::safeValue();
    for (Edge* edge : {&widget->left, &widget->right}) edge->offset += way;
  }
  widget->UpdateAnchors();
}

void UISafeAreaPanel::ShowSafeArea(bool isShow) {
  if (!instance_) return;
  instance_->showObj->SetActive(isShow);
  if (!isShow) return;
  const auto side = static_cast<float>(SafeAreaCtrl::safeValue());
  const auto below = static_cast<float>(SafeAreaCtrl::safeBottomValue());
  const Edge low = {0, -kFarAway, true}, high = {1, kFarAway, true};
  // The bars lie outside the anchor object: at an inset of 60 the left one spans -60 to 0 from its
  // left edge. The bottom bar keeps its own lower edge.
  instance_->Cover(*instance_->left, {0, -side, true}, {0, 0, true}, low, high);
  instance_->Cover(*instance_->right, {1, 0, true}, {1, side, true}, low, high);
  instance_->Cover(*instance_->bottom, low, high, instance_->bottom->bottom, {0, -below, true});
}

void UISafeAreaPanel::Cover(UIWidget& bar, Edge from_left, Edge to_right, Edge from_bottom, Edge to_top) {
  bar.anchor = anchorObj;
  bar.left = from_left;
  bar.right = to_right;
  bar.bottom = from_bottom;
  bar.top = to_top;
  bar.UpdateAnchors();
}

}  // namespace game
