#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/http.h"

namespace game {

// Runs the local server's program with these files as its standard input and output. 0 if it can't be
// started.
int StartServerProgram(std::vector<std::string> options, int input, int output);

// The local server as a child process that is asked through a socket and replies inside the call, so that no
// frame passes meanwhile. It ends with this object or with the program. Desktops only.
class ServerProcess {
 public:
  // With a folder, the players are kept there. Throws GameError.
  explicit ServerProcess(std::string_view player = "keeper", const std::string& data_folder = {});
  ~ServerProcess();
  ServerProcess(const ServerProcess&) = delete;

  // `address` is path and query. Throws GameError if the server has ended.
  HttpReply Ask(std::string_view address, std::string_view body = {});
  // The reply's body; a failure throws GameError.
  std::string Get(std::string_view address, std::string_view body = {});

 private:
  std::string Read(size_t size);

  int socket_ = -1;
  int process_ = 0;
};

}  // namespace game
