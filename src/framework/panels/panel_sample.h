#pragma once

#include <string_view>

#include "engine/base/error.h"
#include "engine/base/value.h"

namespace game {

// How --panel, the screenshots and the check of all panels open a panel that needs more than its id. One
// static object, beside the panel's class:
//
//   static const PanelSample kSample(panels::MailInfoPanel, {.args = [] { return Args{FirstMail()};
//   }});
class PanelSample {
 public:
  struct Opening {
    std::string_view player = "keeper";  // the sample player who is signed in
    void (*before)() = nullptr;          // sends what the screen before would; the answers are waited for
    Args (*args)() = nullptr;
  };

  PanelSample(std::string_view id, Opening opening);
  static bool Has(std::string_view id);
  static Opening Of(std::string_view id);
};

// What a sample shows of a list. A player who has nothing there is told apart from a fault of the panel.
template <class Entries>
auto FirstOf(const Entries& list) {
  if (list.empty()) throw GameError("this player has nothing that the panel shows");
  return list.front();
}

}  // namespace game
