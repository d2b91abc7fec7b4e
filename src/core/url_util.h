#pragma once

#include <string>
#include <string_view>

#include "core/dictionary.h"
#include "engine/http.h"

namespace game {

// Encrypted requests. `scripts` maps the names of scripts to those that the server uses.
struct URLUtil {
  static std::string ConvertKey(std::string_view aesKey, const Dictionary& scripts);
  static std::string ConvertUrl(std::string_view url, const Dictionary& scripts);
  // Moves the query into the returned form, encrypted, and leaves the address that the form is posted to.
  static HttpFields AESEntryContentKey(std::string& url, const Dictionary& scripts);
  // The answer to a request made from this address template; empty if it cannot be read.
  static std::string DecryptAnswer(std::string_view answer, std::string_view addressTemplate,
                                   const Dictionary& scripts);
};

}  // namespace game
