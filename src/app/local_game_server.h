#pragma once

#include <string>
#include <string_view>

#include "shell/lost_server.h"

namespace game {

// The local server as a child process on a free port of this machine. Requests may be sent at once: they wait
// until it is up. It ends with this object or with the program. Desktops only.
class LocalGameServer : public ServerWatch {
 public:
  static bool IsInstalled();
  // New accounts begin as `player`; all are kept in `data_folder`. Throws GameError.
  LocalGameServer(std::string_view player, const std::string& data_folder, const std::string& content_folder);
  ~LocalGameServer() override;
  LocalGameServer(const LocalGameServer&) = delete;

  std::string Url() const;
  std::string FindTrouble() override;  // a server that has ended is started again
  bool KnowsLogin() override;

 private:
  void Start();

  const std::string player_, data_folder_, content_folder_;
  int port_ = 0;
  int process_ = 0;
  bool is_hindered_ = false;  // has met what the player can mend, and may end for it
  std::string why_ended_;     // the one before
  int64_t explained_until_ = 0;
};

// In its place where its program isn't installed. That is damage if the settings name this machine as the
// server; an edition for another one has no such program.
class NoLocalGameServer : public ServerWatch {
 public:
  std::string FindTrouble() override;
};

}  // namespace game
