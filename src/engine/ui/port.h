#pragma once

#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

// What the toolkit asks of the game above it. Where none is plugged, keys are their own texts and the rest
// does nothing.
class UIPort : public Port<UIPort> {
 public:
  virtual std::string Localized(std::string_view key) { return std::string(key); }
  virtual float LetterSpacing() { return 0; }      // of the current language
  virtual bool IsReviewServer() { return false; }  // the one on which an app store tries the game
  virtual void PlaySound(int /*id*/) {}
  virtual void OpenPanel(std::string_view /*id*/) {}
};

}  // namespace game
