/*
 * Scales a root's node so that the active height spans the whole screen, and lets the first
 * running root set the logical height of the main screen. Later roots keep their own units;
 * PixelSizeAdjustment() converts between the two.
 */
#include "engine/ui/root.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "engine/draw/screen.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"

namespace game {
namespace {

const ComponentClass<UIRoot> kRootClass;

std::vector<UIRoot*> roots;

}  // namespace

const std::vector<UIRoot*>& UIRoot::All() { return roots; }

float UIRoot::ActiveHeight() const {
  const Screen& screen = MainScreen();
  // With a design of 1280 by 720, a screen of 1920 by 1080 pixels gives 720, and a square one
  // gives 1280, so the full width still fits.
  return std::max<float>(designHeight, designWidth * static_cast<float>(screen.pixel_height) /
                                           static_cast<float>(std::max(screen.pixel_width, 1)));
}

Vec2 UIRoot::Size() const { return MainScreen().Size() * PixelSizeAdjustment(); }

float UIRoot::PixelSizeAdjustment() const { return ActiveHeight() / MainScreen().height; }

void UIRoot::OnEnable() {
  // Before Fit(), which reads the front of the list.
  roots.push_back(this);
  if (!node().GetComponent<UIPanel>()) node().AddComponent<UIPanel>();
  Fit();
}

void UIRoot::OnDisable() { std::erase(roots, this); }

void UIRoot::Fit() {
  if (roots.front() == this) MainScreen().height = ActiveHeight();
  // A camera of size 1 sees exactly the screen.
  const float scale = 2 / ActiveHeight();
  if (node().Scale().x != scale) node().SetScale(scale);
}

UIRoot& UIRoot::Make(World& world, std::string_view name) {
  Node& node = world.NewNode(name);
  node.SetLayer(world.LayerByName("UI"));
  Node& eye = world.NewNode("Camera", &node);
  eye.SetPosition({0, 0, -1000});
  auto& camera = eye.AddComponent<Camera>();
  camera.orthographic = true;
  camera.depth = 10;
  camera.layers = std::vector<std::string>{"UI"};
  return node.AddComponent<UIRoot>();
}

}  // namespace game
