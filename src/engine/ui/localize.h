#pragma once

#include <string>

#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// Gives the label beside it the text of a key, whenever it is enabled or the language is applied.
class UILocalize : public Component {
 public:
  Field<std::string> key{"key"};                      // empty: the label's text at first
  Field<std::string> iOSPreviewKey{"iOSPreviewKey"};  // instead of it while an app store reviews the game

  void OnEnable() override { OnLocalize(); }
  void OnLocalize();
};

}  // namespace game
