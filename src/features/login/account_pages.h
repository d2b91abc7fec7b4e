#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"

namespace game {
enum class LoginState : int32_t;
class UILabel;
}  // namespace game

namespace game::login {

// One form of the account screens, with its error line.
class AccountPage : public Component {
 public:
  virtual void OnOpenPanel();
  void OnClosePanel() { node().SetActive(false); }
  void OnInputChange();
  // Empties all inputs, so that the next player at the device finds nothing.
  void Wipe();

 protected:
  void SetError(std::string_view text);
  // Shows the fault; without one, hands the values to the login.
  void Submit(std::string_view fault, LoginState state, const Args& args);

 private:
  Field<UILabel> lblErrorNotice{"lblErrorNotice"};
};

}  // namespace game::login
