#include "app/local_game_server.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <signal.h>
#include <spawn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <vector>

#include "engine/app.h"
#include "engine/base/error.h"

extern char** environ;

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
  std::vector<std::string> words = {ProgramFolder() / "gameserver",
                                    "--listening",
                                    "--parent",
                                    std::to_string(getpid()),
                                    "--player",
                                    std::string(player),
                                    "--data",
                                    data_folder,
                                    "--content",
                                    content_folder};
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  const auto [listener, port] = ListenOnFreePort();
  port_ = port;
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, listener, STDIN_FILENO);
  posix_spawn_file_actions_addopen(&actions, STDOUT_FILENO, "/dev/null", O_WRONLY, 0);
  const int failure = posix_spawn(&process_, arguments[0], &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  close(listener);
  if (failure != 0) throw GameError(Join("cannot start ", words[0]));
}

LocalGameServer::~LocalGameServer() {
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
}

std::string LocalGameServer::Url() const { return Join("http://127.0.0.1:", port_); }

}  // namespace game
