#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/scene/component.h"
#include "engine/task.h"

namespace game {

class UIPanelCtrlBase;

// A panel as the player left it, so that a way back leads to it as it was.
struct PanelPlace {
  std::string id;
  Args args = {};
  // By the path of the node within the panel.
  std::vector<std::pair<std::string, int>> chosen = {};  // tabs
  std::vector<std::pair<std::string, Vec3>> scrolled = {};
};
using PanelPlaces = std::vector<PanelPlace>;  // lowest first

// An open panel, above those that are to come back once it closes.
PanelPlaces PlacesOf(const UIPanelCtrlBase& panel);
// Opens the last of them in the scene. What is no full screen comes with the one below it; the screens
// further down follow as each one closes.
KXTask<> OpenPlaces(PanelPlaces places);

// Beside each panel: with what it was opened, and what comes back once it closes.
class PanelHistory : public Component {
 public:
  Args args;
  PanelPlaces below;
};

// A widget in which the player turns to one of several things, such as a row of tabs.
class PlaceKeeper {
 public:
  template <class T>
  PlaceKeeper(int (T::*chosen)() const, void (T::*choose)(int))
      : chosen([=](const Component& part) {
          const T* keeper = dynamic_cast<const T*>(&part);
          return keeper ? (keeper->*chosen)() : kNone;
        }),
        choose([=](Component& part, int place) { (dynamic_cast<T&>(part).*choose)(place); }) {
    All().push_back(this);
  }

  static constexpr int kNone = -1;
  static std::vector<const PlaceKeeper*>& All();

  const std::function<int(const Component&)> chosen;
  const std::function<void(Component&, int)> choose;
};

}  // namespace game
