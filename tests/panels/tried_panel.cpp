#include "panels/tried_panel.h"

#include <algorithm>

#include "engine/scene/box_collider.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/system.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"

namespace game {
namespace {

constexpr double kEntranceSeconds = 2;
constexpr size_t kMaxPresses = 150;
constexpr int kCellsPressed = 2;  // of each list

std::set<std::string> OpenPanels() {
  std::set<std::string> ids;
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) ids.insert(entry.id);
  }
  return ids;
}

bool IsLaterCell(const Node& node) {
  const std::string& name = node.Name();
  const bool numbered = !name.empty() && name.size() < 9 && name.find_first_not_of("0123456789") == name.npos;
  return numbered && std::stoi(name) >= kCellsPressed;
}

// What only scrolls a list does so through its cells, too.
bool TakesPresses(const Node& node) {
  const auto listens = [](const Component* part) {
    return dynamic_cast<const PointerTarget*>(part) && !dynamic_cast<const UIDragScrollView*>(part);
  };
  const auto collider = node.GetComponent<BoxCollider>();
  return std::ranges::any_of(node.Components(), listens) && (!collider || collider->Enabled());
}

void CollectButtons(const Node& node, const std::string& path, std::vector<std::string>& buttons) {
  if (!node.IsActiveInScene() || node.UiHidden() || IsLaterCell(node)) return;
  if (TakesPresses(node)) buttons.push_back(path);
  for (const Node* child : node.Children()) {
    CollectButtons(*child, path.empty() ? child->Name() : path + "/" + child->Name(), buttons);
  }
}

}  // namespace

Ref<UIPanelCtrlBase> TriedPanel::Panel() const {
  return ManagerOf(id_).IsPanelOpen(id_) ? ManagerOf(id_).TryGetPanel(id_) : nullptr;
}

void TriedPanel::Prepare() {
  if (const auto before = PanelSample::Of(id_).before) before();
  game_.Settle();
  before_ = OpenPanels();
}

void TriedPanel::Open() {
  const auto args = PanelSample::Of(id_).args;
  game_.Open(id_, args ? args() : Args());
  game_.Pass(kEntranceSeconds);
}

std::set<std::string> TriedPanel::Others() const {
  std::set<std::string> others = OpenPanels();
  std::erase_if(others, [this](const std::string& id) { return id == id_ || before_.contains(id); });
  return others;
}

void TriedPanel::CloseOthers(bool itself_too) {
  for (const std::string& id : Others()) game_.Close(id);
  if (itself_too && Panel()) game_.Close(id_);
}

std::vector<std::string> TriedPanel::Buttons() const {
  std::vector<std::string> buttons;
  if (Panel()) CollectButtons(Panel()->node(), "", buttons);
  return buttons;
}

void TriedPanel::Press(const std::string& button) {
  const Ref<Node> node = button.empty() ? Ref<Node>(&Panel()->node()) : Panel()->node().Find(button);
  PointerEvents::Notify(node, &PointerTarget::OnPress, true);
  PointerEvents::Notify(node, &PointerTarget::OnPress, false);
  PointerEvents::Notify(node, &PointerTarget::OnClick);
  game_.Settle();
  game_.Pass(kPressSeconds);
}

void TriedPanel::PressEach(const std::function<void(const std::string&)>& press) {
  std::set<std::string> known;
  std::vector<std::string> waiting;
  for (size_t presses = 0; presses < kMaxPresses && Panel(); ++presses) {
    const std::vector<std::string> buttons = Buttons();
    for (auto path = buttons.rbegin(); path != buttons.rend(); ++path) {
      if (known.insert(*path).second) waiting.push_back(*path);
    }
    const auto next = std::find_first_of(waiting.rbegin(), waiting.rend(), buttons.begin(), buttons.end());
    if (next == waiting.rend()) return;
    const std::string path = *next;
    waiting.erase(std::next(next).base());
    press(path);
  }
}

}  // namespace game
