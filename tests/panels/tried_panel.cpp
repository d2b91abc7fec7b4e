/*
 * Opens one panel in a running game, keeps other panels from covering it, and finds and presses
 * what can be pressed in it. Begin signs in, notes which panels were open before, and opens the
 * panel; Others measures against that note, and CloseOthers and ClearSight close what it yields.
 * Buttons turns nodes into paths and Find turns paths back into nodes, so a button can be named
 * across a reopening that makes its node anew. PressEach drives it all, leaving the press itself
 * to its caller.
 */
#include "panels/tried_panel.h"

#include <algorithm>

#include "app/server_process.h"
#include "engine/scene/box_collider.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/system.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_pages.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/sight.h"
#include "protocol/system.h"
#include "widgets/buttons/tabs.h"
#include "widgets/grid/super_grid_item.h"
#include "widgets/items/price.h"

namespace game {
namespace {

constexpr double kEntranceSeconds = 2;
// Also counts the rounds of PressEach that merely reopen the panel, so a panel that keeps bringing
// up new buttons comes to an end, too.
constexpr size_t kMaxPresses = 150;
constexpr int kCellsPressed = 2;  // of each list

std::set<std::string> OpenPanels() {
  std::set<std::string> ids;
  for (const UIPanelManager* manager : {&UiContext::Current().scene, &UiContext::Current().global}) {
    for (const PanelStack::Entry& entry : manager->Stack().Entries()) ids.insert(entry.id);
  }
  return ids;
}

// Cells are known by names made of digits alone: "0" and "1" are kept, "2" and "17" are later
// cells, and "item2" is no cell. The limit of eight digits keeps std::stoi within the range of
// int.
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
  // One listening part is enough, even beside one that scrolls. A node without a collider of its
  // own counts, but a disabled collider rules it out.
  return std::ranges::any_of(node.Components(), listens) && (!collider || collider->Enabled());
}

// Tabs often have no names of their own: the second one is "tab#2".
std::string NameAmongTabs(const Node& node) {
  int place = 0;
  for (const Node* each : node.Parent()->Children()) {
    if (each->Name() == node.Name()) ++place;
    if (each == &node) break;
  }
  return place > 1 && node.GetComponent<UITabCellCtrl>() ? Join(node.Name(), "#", place) : node.Name();
}

// A node that is hidden or a later cell takes all below it out as well. The panel's own node has
// the empty path, which Find understands.
void CollectButtons(const Node& node, const std::string& path, std::vector<std::string>& buttons) {
  if (!node.IsActiveInScene() || node.UiHidden() || IsLaterCell(node)) return;
  if (TakesPresses(node)) buttons.push_back(path);
  for (const Node* child : node.Children()) {
    const std::string name = NameAmongTabs(*child);
    CollectButtons(*child, path.empty() ? name : path + "/" + name, buttons);
  }
}

}  // namespace

Ref<UIPanelCtrlBase> TriedPanel::Panel() const {
  return ManagerOf(id_).IsPanelOpen(id_) ? ManagerOf(id_).TryGetPanel(id_) : nullptr;
}

size_t TriedPanel::Begin(ServerProcess& server, size_t page) {
  game_.SignIn(PanelPages::PlayerOf(id_), server);
  Prepare();
  const PanelPages::List pages = PanelPages::PagesOf(id_);
  if (page > 0) page_ = pages.at(page - 1);
  Open();
  CloseOthers(false);
  return pages.size();
}

// Has to run before Open: what is open at its end counts as the panel's surroundings, and
// CloseOthers leaves it alone.
void TriedPanel::Prepare() {
  if (const auto before = PanelSample::Of(id_).before) before();
  game_.Settle();
  before_ = OpenPanels();
}

void TriedPanel::Open() {
  const auto args = PanelSample::Of(id_).args;
  // A chosen page goes before the sample's arguments, and without either the panel opens with
  // empty ones.
  game_.Open(id_, page_ ? *page_ : args ? args() : Args());
  game_.Pass(kEntranceSeconds);
}

std::set<std::string> TriedPanel::Others() const {
  std::set<std::string> others = OpenPanels();
  std::erase_if(others, [this](const std::string& id) { return id == id_ || before_.contains(id); });
  return others;
}

void TriedPanel::CloseOthers(bool itself_too) {
  // Others hands over a set of its own, so closing panels does not disturb the loop.
  for (const std::string& id : Others()) game_.Close(id);
  if (itself_too && Panel()) game_.Close(id_);
}

std::vector<Ref<Node>> TriedPanel::Tabs() const {
  std::vector<Ref<Node>> tabs;
  if (!Panel()) return tabs;
  for (UITabCellCtrl* tab : Panel()->node().GetComponentsInChildren<UITabCellCtrl>()) {
    if (tab->node().IsActiveInScene() && !tab->node().UiHidden()) tabs.push_back(&tab->node());
  }
  return tabs;
}

void TriedPanel::OpenAtTab(int tab) {
  Open();
  ClearSight();
  // Fetched after the pop-ups are gone. The index counts shown tabs only, and one outside the
  // list, such as -1, leaves the panel as it opened.
  const std::vector<Ref<Node>> tabs = Tabs();
  if (tab < 0 || tab >= static_cast<int>(tabs.size())) return;
  PointerEvents::Notify(tabs[static_cast<size_t>(tab)], &PointerTarget::OnClick);
  game_.Settle();
  ClearSight();
}

void TriedPanel::OpenAnew(int tab) {
  ManagerOf(id_).ClosePanel(id_, true);
  game_.Settle();
  CloseOthers(true);
  OpenAtTab(tab);
}

// A covered panel looks as if it lacked everything, and one pop-up often follows another.
void TriedPanel::ClearSight() {
  // Two quiet rounds in a row are needed, as a pop-up may come late; one that appears sets the
  // count back to 0. It takes 1.4 seconds at least and ends after 12 rounds, or 8.4 seconds, even
  // if pop-ups keep coming.
  for (int round = 0, quiet = 0; round < 12 && quiet < 2; ++round) {
    game_.Pass(0.7);
    quiet = Others().empty() ? quiet + 1 : 0;
    CloseOthers(false);
  }
}

std::vector<std::string> TriedPanel::Buttons() const {
  std::vector<std::string> buttons;
  if (Panel()) CollectButtons(Panel()->node(), "", buttons);
  return buttons;
}

Ref<Node> TriedPanel::Find(const std::string& button) const {
  if (!Panel()) return nullptr;
  if (button.empty()) return &Panel()->node();
  // For "tab#2" the search finds the first "tab", then counts down among its siblings: 2 becomes 1
  // at the first and 0 at the second, which is returned. A path without the mark is searched
  // whole.
  const size_t mark = button.rfind('#');
  const Ref<Node> first = Panel()->node().Find(button.substr(0, mark));
  if (mark == button.npos || !first) return first;
  int place = std::stoi(button.substr(mark + 1));
  for (Node* each : first->Parent()->Children()) {
    if (each->Name() == first->Name() && --place == 0) return each;
  }
  return nullptr;
}

void TriedPanel::Provide(ServerProcess& server, const std::string& button, int count) {
  constexpr int kNear = 3;
  const Ref<Node> node = Find(button);
  for (const PriceCtrl* price : Panel()->node().GetComponentsInChildren<PriceCtrl>()) {
    const Cost& cost = price->cost();
    // At a price of 20 and a count of 3, a player with 59 is given 60 more, and one with 60
    // nothing. The panel must be open, while a button that is not found gets nothing.
    if (!node || !IsInSight(price->node()) || cost.count <= 0 || cost.Owned() >= count * cost.count ||
        Distance(*node, price->node()) > kNear)
      continue;
    server.Get(Join("/test/give?kind=", static_cast<int32_t>(cost.kind), "&id=", cost.id,
                    "&count=", count * cost.count));
    SystemCGMessage::CG_Update_Refresh();  // which brings it
    // Settled within the loop, because the next price may be in the same currency and asks Owned()
    // again.
    game_.Settle();
  }
}

void TriedPanel::Press(const std::string& button) {
  const Ref<Node> node = Find(button);
  PointerEvents::Notify(node, &PointerTarget::OnPress, true);
  PointerEvents::Notify(node, &PointerTarget::OnPress, false);
  PointerEvents::Notify(node, &PointerTarget::OnClick);
  game_.Settle();
  game_.Pass(kPressSeconds);
}

bool TriedPanel::TurnsPage(const std::string& button) const {
  const Ref<Node> node = Find(button);
  const auto cell = node ? node->GetComponent<UISuperGridItemCtrl>() : nullptr;
  return node && (node->GetComponent<UITabCellCtrl>() || (cell && cell->handlers.onClickAction));
}

void TriedPanel::PressEach(const std::function<void(const std::string&)>& press) {
  std::set<std::string> known;
  std::vector<std::string> waiting;
  size_t returned = 0;  // with so many waiting
  for (size_t presses = 0; presses < kMaxPresses && Panel(); ++presses) {
    const std::vector<std::string> buttons = Buttons();
    // Pushed backwards, since the search below starts at the end of `waiting`: of a, b and c, a is
    // pressed first. `known` keeps paths after their press, so none is queued twice.
    for (auto path = buttons.rbegin(); path != buttons.rend(); ++path) {
      if (known.insert(*path).second) waiting.push_back(*path);
    }
    const auto is_shown = [&](const std::string& path) { return std::ranges::count(buttons, path) > 0; };
    auto next = std::find_if(waiting.rbegin(), waiting.rend(),
                             [&](const std::string& path) { return is_shown(path) && !TurnsPage(path); });
    if (next == waiting.rend() && page_) return;
    if (next == waiting.rend()) next = std::find_if(waiting.rbegin(), waiting.rend(), is_shown);
    if (next == waiting.rend()) {
      // Nothing that waits is shown. With 4 waiting the panel is reopened once; if it gets stuck
      // at 4 again, the reopening gained nothing and the loop ends, but at 3 it is tried anew.
      if (waiting.empty() || std::exchange(returned, waiting.size()) == waiting.size()) return;
      game_.Close(id_);  // to what the first page still has
      Open();
      continue;
    }
    const std::string path = *next;
    // A reverse iterator's base() lies one element further on, hence std::next. The path was
    // copied before, as erasing destroys the string.
    waiting.erase(std::next(next).base());
    press(path);
  }
}

}  // namespace game
