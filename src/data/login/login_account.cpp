/*
 * Holds the current login and carries it between runs of the game, with the password in
 * Credentials and the rest in Preferences. The constructor loads what was stored, while changes
 * made through SetLoginInfo() last only once SavePlayerPrefs() is called. That call also moves the
 * account to the front of the remembered names. The binding account and the two notice flags
 * bypass the object and go straight to Preferences.
 */
#include "data/login/login_account.h"

#include <algorithm>

#include "core/split.h"
#include "engine/credentials.h"
#include "engine/preferences.h"

namespace game {
namespace {

constexpr std::string_view kGuestKey = "TROV_IsYKLogin";
constexpr std::string_view kAccountKey = "TROV_LoginAccount";
constexpr std::string_view kPasswordKey = "TROV_LoginPassword";
constexpr std::string_view kFacebookKey = "TROV_Facebook";
constexpr std::string_view kGoogleKey = "TROV_Google";
constexpr std::string_view kAccountListKey = "TROV_EverLoginAccount";
constexpr std::string_view kBindingKey = "BindingAccount";
constexpr std::string_view kAgreedKey = "NewUserShowAgreenment";
constexpr std::string_view kProtectNoticeKey = "IsShowProtectNotice";

}  // namespace

void LoginAccount::SetLoginInfo(bool guest, std::string account, std::string password) {
  isGuest = guest;
  loginAccount = std::move(account);
  loginPassword = std::move(password);
}

void LoginAccount::ForgetLogin() {
  // The empty name makes SavePlayerPrefs() leave the remembered accounts as they are, so
  // GetLastAccount() can still offer one.
  SetLoginInfo(false, "", "");
  isFacebookLogin = isGoogleLogin = false;
  SavePlayerPrefs();
}

void LoginAccount::ReadPlayerPrefs() {
  const Preferences& stored = Preferences::Current();
  SetLoginInfo(stored.GetInt(kGuestKey) == 1, stored.GetString(kAccountKey),
               Credentials::Current().Get(kPasswordKey));
  isFacebookLogin = stored.GetInt(kFacebookKey) == 1;
  isGoogleLogin = stored.GetInt(kGoogleKey) == 1;
  const std::string list = stored.GetString(kAccountListKey);
  // SaveAccountList() ends each name with a bar, so the empty piece after the last one has to be
  // dropped.
  const auto names = Split(list, '|', EmptyPieces::Dropped);
  everLoginAccountLst.assign(names.begin(), names.end());
}

void LoginAccount::SavePlayerPrefs() {
  Preferences& stored = Preferences::Current();
  stored.SetInt(kGuestKey, isGuest);
  stored.SetString(kAccountKey, loginAccount);
  stored.SetInt(kFacebookKey, isFacebookLogin);
  stored.SetInt(kGoogleKey, isGoogleLogin);
  // A guest's loginAccount is a display name and doesn't belong among the accounts.
  if (!isGuest && !loginAccount.empty()) {
    // Erasing before inserting prevents duplicates: with a, b stored, a login as b gives b, a.
    std::erase(everLoginAccountLst, loginAccount);
    everLoginAccountLst.insert(everLoginAccountLst.begin(), loginAccount);
  }
  SaveAccountList();
  // The password is written at once, and must not meet another account's name after a crash.
  stored.Save();
  Credentials::Current().Set(kPasswordKey, loginPassword);
}

void LoginAccount::SaveAccountList() const {
  std::string list;
  for (const std::string& name : everLoginAccountLst) list += name + '|';
  // An empty list is written only over an existing one. Without that, the last removed name would
  // return at the next start.
  if (!list.empty() || Preferences::Current().Has(kAccountListKey)) {
    Preferences::Current().SetString(kAccountListKey, list);
  }
}

std::string LoginAccount::BindingAccount() { return Preferences::Current().GetString(kBindingKey); }

void LoginAccount::SetBindingAccount(std::string_view account) {
  Preferences::Current().SetString(kBindingKey, account);
  Preferences::Current().Save();
}

std::string LoginAccount::GetLastAccount() const {
  return everLoginAccountLst.empty() ? "" : everLoginAccountLst.front();
}

// Takes a copy, since a reference to an entry of the list or to loginAccount would change while
// the function still needs it.
void LoginAccount::RemoveAccount(std::string account) {
  if (std::erase(everLoginAccountLst, account) == 0) return;
  // Must come before the save, which would otherwise put the removed name back at the front.
  if (account == loginAccount) SetLoginInfo(isGuest, "", "");
  SavePlayerPrefs();
}

// Stored the other way round: 0 means that the agreement is still to be shown, hence the negation
// in the setter.
bool LoginAccount::IsShowUserAgreenment() { return Preferences::Current().GetInt(kAgreedKey) == 0; }

void LoginAccount::SetIsShowUserAgreenment(bool show) {
  Preferences::Current().SetInt(kAgreedKey, !show);
  Preferences::Current().Save();
}

bool LoginAccount::IsShowProtectNotice() { return Preferences::Current().GetInt(kProtectNoticeKey) == 1; }

void LoginAccount::SetIsShowProtectNotice(bool show) {
  Preferences::Current().SetInt(kProtectNoticeKey, show);
}

}  // namespace game
