#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/base/singular.h"

namespace game {

// Who is logged in, and what the device remembers of logins. The password is kept in Credentials only.
class LoginAccount : public Singular<LoginAccount> {
 public:
  LoginAccount() { ReadPlayerPrefs(); }

  void SetLoginInfo(bool guest, std::string account, std::string password);
  void ForgetLogin();  // the next start asks who plays
  void ReadPlayerPrefs();
  void SavePlayerPrefs();

  // The account to which the game server is moving the guest's role; empty if none. Kept, since the game may
  // end before it hears of that.
  static std::string BindingAccount();
  static void SetBindingAccount(std::string_view account);

  std::string GetLastAccount() const;
  void RemoveAccount(std::string account);

  static bool IsShowUserAgreenment();
  static void SetIsShowUserAgreenment(bool show);
  static bool IsShowProtectNotice();
  static void SetIsShowProtectNotice(bool show);

  bool isGuest = false;
  bool isFacebookLogin = false;
  bool isGoogleLogin = false;
  std::string loginAccount;  // for a guest, its display name
  std::string loginPassword;
  std::vector<std::string> everLoginAccountLst;  // most recent first

  std::string userID;    // the account's passport id
  std::string userCode;  // proves the login to the game server

  bool everOpendBindAccountPanel = false;
  bool isBindAccountIng = false;  // a login at the centre binds the guest's role to that account

 private:
  void SaveAccountList() const;
};

}  // namespace game
