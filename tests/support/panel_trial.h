#pragma once

#include <algorithm>
#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/ui/port.h"
#include "support/panels.h"

namespace game {

struct PanelTrial {
  std::vector<std::string> errors;  // each with the panel's id and what was being done
  int pressed = 0;
  std::vector<std::string> reachable;  // the buttons that a finger finds once the panel stands
};

namespace detail {

// Whatever answers a finger: also tabs, and the cells of lists.
inline void CollectButtons(const Node& node, const std::string& path, std::vector<std::string>& buttons) {
  const auto listens = [](const Component* part) { return dynamic_cast<const PointerTarget*>(part); };
  if (std::ranges::any_of(node.Components(), listens)) buttons.push_back(path);
  for (const Node* child : node.Children()) {
    CollectButtons(*child, path.empty() ? child->Name() : path + "/" + child->Name(), buttons);
  }
}

inline bool IsReachable(const Node& button) {
  const auto widget = button.GetComponent<UIWidget>();
  const auto rect = widget ? UISystem::RectOnScreen(*widget) : std::nullopt;
  const Vec2 screen = MainScreen().Size();
  return rect && Rect{0, 0, screen.x, screen.y}.Contains(rect->Centre()) &&
         PointerEvents::Current().HitAt(rect->Centre()).node == &button;
}

}  // namespace detail

// What a player may do to a panel in a fresh interface: open it, press everything that it offers, and leave.
// Whatever would lead out of the interface goes nowhere. `open_content` gives real layouts.
inline PanelTrial TryPanel(const std::string& id,
                           const std::function<std::shared_ptr<void>()>& open_content = {},
                           Screen screen = {}) {
  PanelTrial trial;
  std::string step = "opening";
  Panels interface;
  MainScreen() = screen;
  UIPort leaving;
  const auto content = open_content ? open_content() : nullptr;
  SetLogListener([&](LogKind kind, std::string_view text) {
    if (kind >= LogKind::Error) trial.errors.push_back(Join(id, ", ", step, ": ", text));
  });
  const auto open = [&] {
    if (!interface.scene.IsPanelOpen(id)) interface.scene.OpenPanel(id);
    interface.Frames(4);
    return interface.scene.TryGetPanel(id);
  };
  std::vector<std::string> buttons;
  if (const auto panel = open()) {
    interface.Frames(8, 0.25);
    detail::CollectButtons(panel->node(), "", buttons);
    for (const std::string& path : buttons) {
      if (detail::IsReachable(*panel->node().Find(path))) trial.reachable.push_back(path);
    }
  } else {
    trial.errors.push_back(id + " does not open");
  }
  for (const std::string& path : buttons) {
    step = "opening again";
    const auto panel = open();
    const auto node = panel ? panel->node().Find(path) : nullptr;
    if (!node || !node->IsActiveInScene()) continue;
    step = "pressing " + path;
    ++trial.pressed;
    PointerEvents::Notify(node, &PointerTarget::OnPress, true);
    PointerEvents::Notify(node, &PointerTarget::OnPress, false);
    PointerEvents::Notify(node, &PointerTarget::OnClick);
    interface.Frames(2);
  }
  step = "closing";
  interface.scene.ClosePanel(id, true);
  interface.Frames(2);
  SetLogListener(nullptr);
  return trial;
}

}  // namespace game
