#pragma once

#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

// A short message and its look.
struct FlowTextData {
  std::string text;
  std::string color = "ffffff";  // white: as the sheet has it
  bool bgActive = true;          // on a sheet of paper
};

// Short messages above every screen. Anybody may raise one; the screens show them.
class UIPopTipsManager {
 public:
  // Flying ones rise one after the other, the rest takes the place of the last at once. An empty text is
  // nothing.
  static void PopText(std::string_view notice, bool bfly = true, std::string_view color = "ffffff") {
    PopText(FlowTextData{std::string(notice), std::string(color)}, bfly);
  }
  static void PopText(const FlowTextData& data, bool bfly = true);

  class View : public Port<View> {
   public:
    virtual void Pop(const FlowTextData& data, bool bfly);
  };
};

}  // namespace game
