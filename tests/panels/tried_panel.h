#pragma once

#include <functional>
#include <optional>
#include <set>
#include <string>
#include <vector>

#include "engine/base/ref.h"
#include "support/running_game.h"

namespace game {

class ServerProcess;
class UIPanelCtrlBase;

// The panel of a trial, opened as its sample says.
class TriedPanel {
 public:
  static constexpr double kPressSeconds = 0.5;

  TriedPanel(RunningGame& game, std::string id) : game_(game), id_(std::move(id)) {}

  const std::string& Id() const { return id_; }
  Ref<UIPanelCtrlBase> Panel() const;  // null unless it is open
  // Signs in the player who has all its pages, and opens it there: 0 is where its sample does. Returns how
  // many there are beside that one.
  size_t Begin(ServerProcess& server, size_t page);
  void Prepare();  // after each other login: what comes before the panel
  void Open();
  std::vector<Ref<Node>> Tabs() const;   // that are shown
  void OpenAtTab(int tab);               // -1: the one with which it opens
  void OpenAnew(int tab);                // all of it is made again
  void ClearSight();                     // closes what pops up, until nothing does any more
  std::set<std::string> Others() const;  // what has opened since
  // The panel itself stays loaded.
  void CloseOthers(bool itself_too);

  // Whatever answers a finger, by its path: also tabs, and the first cells of lists.
  std::vector<std::string> Buttons() const;
  Ref<Node> Find(const std::string& button) const;
  // Gives the player the prices beside the button so many times over.
  void Provide(ServerProcess& server, const std::string& button, int count);
  void Press(const std::string& button);
  // Each of them once. What a press has brought up comes next, so that a page's buttons are pressed while it
  // is shown, and before the tabs that lead away from it. A page that was turned to is not left.
  void PressEach(const std::function<void(const std::string& button)>& press);
  bool TurnsPage(const std::string& button) const;  // a tab, or a cell that shows its thing beside the list

 private:
  RunningGame& game_;
  std::string id_;
  std::optional<Args> page_;
  std::set<std::string> before_;  // the panels that were open without this one
};

}  // namespace game
