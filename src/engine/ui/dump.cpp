/*
 * Lists what the UI shows and finds out where, if anywhere, a tap would reach a node given by
 * name. Everything rests on the list of visible widgets, taken after a refresh of the UI; names
 * are matched against those widgets' nodes and the nodes above them. A point counts as tappable
 * only if the pointer's own hit test at the centre agrees. When no point is found, the last
 * function looks for the reason, in the whole scene if need be.
 */
#include "engine/ui/dump.h"

#include <algorithm>
#include <cmath>

#include "engine/draw/screen.h"
#include "engine/scene/box_collider.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/markup.h"
#include "engine/ui/sprite.h"
#include "engine/ui/system.h"

namespace game {
namespace {

bool IsCalled(const Node& node, std::string_view path) {
  for (const Node* step = &node; step; step = step->Parent()) {
    // Compares from the end of the path upwards. The last part must be the node itself, but nodes
    // further up may be skipped: "shop/buy" fits a "buy" inside a "panel" inside "shop". Without a
    // slash, `npos + 1` wraps to 0 and the whole path is compared.
    const size_t slash = path.rfind('/');
    if (step->Name() == path.substr(slash + 1)) {
      if (slash == path.npos) return true;
      path = path.substr(0, slash);
    } else if (step == &node) {
      break;
    }
  }
  return false;
}

// Depth first, a node before its children, whether it is shown or not.
const Node* FirstCalled(const std::vector<Node*>& nodes, std::string_view name) {
  for (const Node* node : nodes) {
    if (IsCalled(*node, name)) return node;
    if (const Node* below = FirstCalled(node->Children(), name)) return below;
  }
  return nullptr;
}

std::optional<Vec2> CentreOnScreen(const Node& node) {
  const auto widget = node.GetComponentInChildren<UIWidget>();
  const auto rect = widget ? UISystem::RectOnScreen(*widget) : std::nullopt;
  const Vec2 screen = MainScreen().Size();
  // Only the centre has to be on the screen; a widget cut off at its edge still counts.
  const bool in_sight = rect && Rect{0, 0, screen.x, screen.y}.Contains(rect->Centre());
  return in_sight ? std::optional(rect->Centre()) : std::nullopt;
}

}  // namespace

std::vector<VisibleWidget> VisibleWidgets() {
  std::vector<VisibleWidget> visible;
  if (!UISystem::Exists()) return visible;
  UISystem::Current().Refresh();
  for (UIPanel* panel : UISystem::Current().Panels()) {
    for (UIWidget* widget : panel->Widgets()) {
      const auto rect = UISystem::RectOnScreen(*widget);
      if (!widget->IsVisible() || !rect) continue;
      std::string text;
      if (const auto* label = dynamic_cast<UILabel*>(widget)) text = WithoutMarkup(label->Text());
      if (const auto* sprite = dynamic_cast<UISprite*>(widget)) text = sprite->SpriteName();
      visible.push_back({&widget->node(), widget->Class().Name(), text, *rect});
    }
  }
  return visible;
}

std::string DumpWidgets() {
  std::string lines;
  for (const VisibleWidget& widget : VisibleWidgets()) {
    const Rect& rect = widget.rect;
    lines += Join(widget.node->Path(), " ", widget.type, " \"", widget.text, "\" ", std::round(rect.x), ",",
                  std::round(rect.y), " ", std::round(rect.width), "x", std::round(rect.height), "\n");
  }
  return lines;
}

std::vector<Node*> ShownNodes(std::string_view name) {
  const std::vector<VisibleWidget> visible = VisibleWidgets();
  std::vector<Node*> nodes;
  // Goes from the last widget listed to the first, and from each one upwards, so a node without a
  // widget of its own is found through what it holds. The check for duplicates keeps a window with
  // three labels from being listed three times.
  for (auto widget = visible.rbegin(); widget != visible.rend(); ++widget) {
    for (Node* node = widget->node.Get(); node; node = node->Parent()) {
      if (IsCalled(*node, name) && !std::ranges::count(nodes, node)) nodes.push_back(node);
    }
  }
  return nodes;
}

std::optional<Vec2> PointToTap(const Node& node) {
  const auto centre = CentreOnScreen(node);
  if (!centre) return std::nullopt;
  const Node* hit = PointerEvents::Current().HitAt(*centre).node;
  // What takes no touches itself, such as a caption, is reached through what it lies in or holds.
  const bool reached =
      node.GetComponent<BoxCollider>() ? hit == &node : hit && (hit->IsUnder(&node) || node.IsUnder(hit));
  return reached ? centre : std::nullopt;
}

std::optional<Vec2> PointToTap(std::string_view name) {
  // Several nodes may share the name; one that is covered doesn't hide another that can be tapped.
  for (const Node* node : ShownNodes(name)) {
    if (const auto point = PointToTap(*node)) return point;
  }
  return std::nullopt;
}

std::string WhyOutOfReach(std::string_view name) {
  const std::vector<Node*> shown = ShownNodes(name);
  if (shown.empty()) {
    const Node* node = FirstCalled(World::Current().Roots(), name);
    if (!node) return "there is no such node";
    const Node* off = nullptr;
    for (const Node* above = node; above; above = above->Parent()) {
      // Overwritten on the way up, so the topmost cause is named: if a button and the window
      // around it are both off, it is the window.
      if (!above->IsActive() || above->UiHidden()) off = above;
    }
    return off ? Join(off->Path(), " is switched off") : Join(node->Path(), " shows nothing");
  }
  // Explains the first match only.
  const std::string path = shown.front()->Path();
  const auto centre = CentreOnScreen(*shown.front());
  if (!centre) return Join(path, " lies outside the screen");
  const auto hit = PointerEvents::Current().HitAt(*centre).node;
  // The hit isn't compared with the node itself, so the answer makes sense only after `PointToTap`
  // has found no point.
  return hit ? Join(path, " lies under ", hit->Path()) : Join(path, " takes no touches");
}

}  // namespace game
