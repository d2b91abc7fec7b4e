#pragma once

#include <string_view>

#include "engine/base/port.h"

namespace game {

// Who follows the language and the use of texts.
class TextPort : public Port<TextPort> {
 public:
  virtual void LanguageSwitching() {}  // for the chat client
  virtual void TextsChanged() {}       // for the labels on the screen
  virtual void TextUsed(std::string_view /*key*/, std::string_view /*text*/) {}  // for the translators' log
};

}  // namespace game
