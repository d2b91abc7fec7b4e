#pragma once

#include <string_view>

// What is wrong with a filled form: the text key of its first fault, or empty if it may be sent.
namespace game::login {

std::string_view SignInFault(std::string_view account, std::string_view password);
std::string_view RegistrationFault(std::string_view account, std::string_view password,
                                   std::string_view email, bool agreed);
std::string_view CodeRequestFault(std::string_view email);
std::string_view CodeRegistrationFault(std::string_view email, std::string_view code,
                                       std::string_view password, bool agreed);
std::string_view RecoveryFault(std::string_view account, std::string_view email);

}  // namespace game::login
