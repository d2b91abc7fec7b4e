#pragma once

#include <string>
#include <string_view>

namespace game {

// The local server as a child process on a free port of this machine. Requests may be sent at once: they wait
// until it is up. It ends with this object or with the program. Desktops only.
class LocalGameServer {
 public:
  static bool IsInstalled();
  // New accounts begin as `player`; all are kept in `data_folder`. Throws GameError.
  LocalGameServer(std::string_view player, const std::string& data_folder, const std::string& content_folder);
  ~LocalGameServer();
  LocalGameServer(const LocalGameServer&) = delete;

  std::string Url() const;

 private:
  int port_ = 0;
  int process_ = 0;
};

}  // namespace game
