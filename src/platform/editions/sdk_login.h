#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/android_intraction.h"
#include "data/login/login_account.h"

namespace game {

// How an SDK's login is put to the login centre.
struct SdkLogin {
  using Named = std::vector<std::pair<std::string_view, std::string_view>>;

  std::string_view values = "";     // what the SDK reports, in its order: "uin|token"
  std::string_view address = "";    // script and query, with {name} for a value and {sign} for the signature
  std::string_view signature = "";  // the signed values; 6 is the game's code
  Named fixed = {};                 // values of the edition
  Named asked = {};                 // values that methods of the SDK return
  CSharpCallJavaBridge sdk{""};
  bool LoginAccount::*remembered = nullptr;  // the flag that the next start reads
};

namespace sdk {
// An id that a method of the SDK returns; some put it in braces.
std::string IdOf(const CSharpCallJavaBridge& sdk, std::string_view method);
}  // namespace sdk

// Whom the SDK has signed in. It outlives the login, which a switched account begins anew.
class SdkAccount {
 public:
  // `names` tells the data's order if it isn't the login's. False if the data is too short.
  bool Take(const SdkLogin& login, std::string_view data, std::string_view names);
  void Forget() { *this = {}; }
  explicit operator bool() const { return login_; }
  std::string Get(std::string_view name) const;

  // Carries the token: never log it.
  std::string Address() const;
  void LogIn() const;

 private:
  const SdkLogin* login_ = nullptr;
  std::map<std::string, std::string, std::less<>> values_;
};

}  // namespace game
