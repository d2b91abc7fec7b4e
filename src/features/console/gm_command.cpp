/*
 * Builds the web address that carries a typed command, which GMControl then posts with an empty
 * form.
 */
#include "features/console/gm_command.h"

#include <algorithm>

#include "core/strings/writing.h"
#include "data/login/game_servers.h"
#include "data/login/login_account.h"
#include "engine/base/log.h"

namespace game::console {

std::optional<std::string> CommandUrl([[maybe_unused]] std::string_view command) {
#ifdef RELEASE_BUILD
  return std::nullopt;
#else
  // Characters with a meaning of their own in an address; a bare "&" would end the command
  // parameter early.
  constexpr std::string_view kEscaped = " !&/:=?~";
  const auto server = GameServers::Current().GetEffectServerInfo();
  // Taken as unsigned, the bytes of UTF-8 text aren't negative and so don't pass for control
  // characters.
  if (!server || std::ranges::any_of(command, [](unsigned char c) { return c < ' ' || c == 0x7F; }))
    return std::nullopt;
  std::string url = Join(server->url.find("://") == server->url.npos ? "http://" : "", server->url, ":",
                         server->port, "/gmCommand?uid=", LoginAccount::Current().userID, "&command=");
  for (const char c : command)
    url += kEscaped.find(c) == kEscaped.npos ? Join(c) : "%" + StringUtility::byteToHEXString(c);
  return url;
#endif
}

}  // namespace game::console
