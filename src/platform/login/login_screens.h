#pragma once

#include <string_view>

namespace game {

// The account forms, as the login reaches them through their ScreenSlots while they are shown.
class AccountForm {
 public:
  virtual ~AccountForm() = default;
  virtual void ShowError(std::string_view text) = 0;  // in its error line
};

class SignInForm : public AccountForm {};
class RegistrationForm : public AccountForm {};
class RecoveryForm : public AccountForm {};

class CodeRegistrationForm : public AccountForm {
 public:
  virtual void PhonAuthen_Succ() = 0;            // a code was sent, and for a while no other one is
  virtual void ResetSendVarifyCodeButton() = 0;  // none was sent, so it can be asked for again
};

}  // namespace game
