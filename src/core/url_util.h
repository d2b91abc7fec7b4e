#pragma once

#include <string>
#include <string_view>

#include "core/dictionary.h"
#include "engine/http.h"

namespace game {

// Encrypted requests to the web servers, whose addresses end in a script such as "login.py". `scripts` maps
// the names of scripts to those that the server uses; that name is also the key of the encryption.
struct URLUtil {
  static std::string ServerNameOfScript(std::string_view script, const Dictionary& scripts);
  // The address with the server's name of its script; unchanged without a query.
  static std::string WithServerScript(std::string_view url, const Dictionary& scripts);
  // Moves the query into the returned form, encrypted, and leaves the address that the form is posted to.
  static HttpFields EncryptQuery(std::string& url, const Dictionary& scripts);
  // The answer to a request made from this address template; empty if it cannot be read.
  static std::string DecryptAnswer(std::string_view answer, std::string_view addressTemplate,
                                   const Dictionary& scripts);
};

}  // namespace game
