#pragma once

namespace game {

// Links a phone number to the account. The SDK reports the end, and then the server tells the role.
struct PhoneLink {
  static bool IsOffered();  // by this edition
  static void Begin();
};

}  // namespace game
