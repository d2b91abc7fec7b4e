#pragma once

#include <string>
#include <utility>
#include <vector>

#include "engine/format.h"
#include "framework/panels/panel_class.h"

namespace game {

// Notes that it was opened. It has the members of a scripted panel, since it is registered as one.
struct StandInPanel : UIPanelCtrlBase {
  void OnOpen(const Args& args) override {
    std::string& line = opened.emplace_back(PanelID());
    for (const Value& arg : args) line += Format(" {0}", arg);
  }

  void CallScript() {}

  Field<std::string> script{"script"};
  static inline std::vector<std::string> opened;
};
inline const ComponentClass<StandInPanel, &StandInPanel::CallScript> kStandInPanelClass;

// Blank panels that take the place of screens, written or not, while this lives.
class StandInPanels {
 public:
  ~StandInPanels() {
    for (const std::string& id : ids_) PanelClasses::SetScript(id, {});
    Take();
  }

  // Registered as a script's panel is, since that can be undone.
  void Add(const std::string& id) {
    PanelClasses::SetScript(ids_.emplace_back(id), {&ClassOf<StandInPanel>(), id});
  }
  // Each opening since the last call, as "id argument ...".
  std::vector<std::string> Take() { return std::exchange(StandInPanel::opened, {}); }

 private:
  std::vector<std::string> ids_;
};

}  // namespace game
