/*
 * Decides which message, if any, a filled account form deserves. Each form lists its checks in
 * order of importance, and the first that fails supplies the text key; an empty result lets the
 * form go. The functions keep no state and ask no server, so they judge only the form of the
 * input, not whether an account exists.
 */
#include "features/login/account_checks.h"

#include <initializer_list>

#include "core/text_checks.h"

// What the forms of accounts accept.
namespace game::login {
namespace {

using MUtils::EndsInChinese;
using MUtils::IsEmailAddress;

// Both limits are included and count display width, not bytes: widths 6 and 12 pass, 5 and 13 do
// not.
constexpr int kMinWidth = 6, kMaxWidth = 12;

bool TooShort(std::string_view text) { return MUtils::DisplayWidth(text) < kMinWidth; }
bool TooLong(std::string_view text) { return MUtils::DisplayWidth(text) > kMaxWidth; }
// An account that was made with a code is named by its e-mail address, whatever the length.
bool IsLongName(std::string_view account) { return TooLong(account) && !IsEmailAddress(account); }

struct FormCheck {
  bool failed;
  std::string_view key;
};

// The order of the list is the order of precedence. All conditions are worked out before the call,
// so each must cope with empty input even when an earlier check has failed. Keys must outlive the
// call, as literals do.
std::string_view FirstFault(std::initializer_list<FormCheck> checks) {
  for (const FormCheck& check : checks) {
    if (check.failed) return check.key;
  }
  return {};
}

}  // namespace

// Both empty checks come before the lengths, because an empty text is also too short. The account
// "ann" with no password therefore gives "Enter_Password", not the length of the name.
std::string_view SignInFault(std::string_view account, std::string_view password) {
  return FirstFault({{account.empty(), "Enter_Account"},
                     {password.empty(), "Enter_Password"},
                     {TooShort(account), "Account_Length_Short"},
                     {IsLongName(account), "Account_Length_Long"},
                     {TooShort(password), "Password_Length_Short"},
                     {TooLong(password), "Password_Length_Long"},
                     {EndsInChinese(account), "Account_Cannot_Chinese"},
                     {EndsInChinese(password), "Password_Cannot_Chinese"}});
}

// A fault of the account or password is passed on as it is and outranks those of the address; the
// agreement is asked for last.
std::string_view RegistrationFault(std::string_view account, std::string_view password,
                                   std::string_view email, bool agreed) {
  const std::string_view pair = SignInFault(account, password);
  return FirstFault({{!pair.empty(), pair},
                     {email.empty(), "Enter_Telephone"},
                     {!IsEmailAddress(email), "Enter_Correct_Email"},
                     {!agreed, "Read_Agreenmnet_First"}});
}

// Keys that speak of a telephone are about the address to which a code is sent.
std::string_view CodeRequestFault(std::string_view email) {
  return FirstFault(
      {{email.empty(), "Enter_Telephone"}, {!IsEmailAddress(email), "Enter_Correct_Telephone"}});
}

// The address has no length limits here, only its form is checked. Whether the code is a number
// comes last: "12a" without the agreement is first answered with the agreement's key.
std::string_view CodeRegistrationFault(std::string_view email, std::string_view code,
                                       std::string_view password, bool agreed) {
  return FirstFault({{email.empty(), "Enter_Telephone"},
                     {code.empty(), "Enter_VarifyCode"},
                     {password.empty(), "Enter_Password"},
                     {!IsEmailAddress(email), "Enter_Correct_Telephone"},
                     {TooShort(password), "Password_Length_Short"},
                     {TooLong(password), "Password_Length_Long"},
                     {EndsInChinese(password), "Password_Cannot_Chinese"},
                     {!agreed, "Read_Agreenmnet_First"},
                     {!MUtils::IsNumber(code), "Enter_Correct_VarifyCode"}});
}

// The ending is tested before the length, unlike in `SignInFault`, so a short name that ends in
// Chinese gets a different message here. An empty account has its own key as well.
std::string_view RecoveryFault(std::string_view account, std::string_view email) {
  return FirstFault({{account.empty(), "Enter_Correct_Account"},
                     {email.empty(), "Enter_Telephone"},
                     {EndsInChinese(account), "Account_Cannot_Chinese"},
                     {TooShort(account), "Account_Length_Short"},
                     {IsLongName(account), "Account_Length_Long"},
                     {!IsEmailAddress(email), "Enter_Correct_Email"}});
}

}  // namespace game::login
