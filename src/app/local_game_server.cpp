#include "app/local_game_server.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include "app/server_process.h"
#include "engine/app.h"
#include "engine/base/error.h"

namespace game {
namespace {

// Returns the socket and its port.
std::pair<int, int> ListenOnFreePort() {
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  socklen_t size = sizeof(address);
  auto* any_address = reinterpret_cast<sockaddr*>(&address);
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0);
  if (bind(listener, any_address, size) != 0 || listen(listener, SOMAXCONN) != 0 ||
      getsockname(listener, any_address, &size) != 0) {
    close(listener);
    throw GameError("no port for the local server");
  }
  return {listener, ntohs(address.sin_port)};
}

}  // namespace

bool LocalGameServer::IsInstalled() { return FileExists(ProgramFolder() / "gameserver"); }

LocalGameServer::LocalGameServer(std::string_view player, const std::string& data_folder,
                                 const std::string& content_folder) {
  const auto [listener, port] = ListenOnFreePort();
  port_ = port;
  const int silence = open("/dev/null", O_WRONLY | O_CLOEXEC);
  process_ = StartServerProgram({"--listening", "--parent", std::to_string(getpid()), "--player",
                                 std::string(player), "--data", data_folder, "--content", content_folder},
                                listener, silence);
  close(silence);
  close(listener);
  if (process_ == 0) throw GameError("cannot start the local server");
}

LocalGameServer::~LocalGameServer() {
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
}

std::string LocalGameServer::Url() const { return Join("http://127.0.0.1:", port_); }

}  // namespace game
