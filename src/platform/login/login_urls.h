#pragma once

#include <cstdint>
#include <span>
#include <string>

namespace game {
enum class EURLTYPE : int32_t;
}

// The addresses of the login centre and of the login check. Many carry a password or a token: never log one.
namespace game::login_urls {

// Empty for an unknown kind, for a wrong number of arguments, and for a login check without a server.
std::string Of(EURLTYPE type, std::span<const std::string> args);
std::string MaintenanceNotice();
std::string GameNotice();

}  // namespace game::login_urls
