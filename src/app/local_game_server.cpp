#include "app/local_game_server.h"

#include <fcntl.h>
#include <netinet/in.h>
#include <signal.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>

#include "app/server_process.h"
#include "core/calendar.h"
#include "core/lifetime.h"
#include "engine/app.h"
#include "engine/base/error.h"
#include "net/net_service.h"
#include "shell/download_manager.h"
#include "shell/no_room.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int kCannotRun = 127;  // the exit code of a program that lacks what it needs

PerLogin<bool> is_login_forgotten;

// Returns the socket and its port. 0 is any free one.
std::pair<int, int> ListenOn(int port) {
  sockaddr_in address = {};
  address.sin_family = AF_INET;
  address.sin_addr.s_addr = htonl(INADDR_LOOPBACK);
  address.sin_port = htons(static_cast<uint16_t>(port));
  socklen_t size = sizeof(address);
  auto* any_address = reinterpret_cast<sockaddr*>(&address);
  const int listener = socket(AF_INET, SOCK_STREAM | SOCK_CLOEXEC, 0), yes = 1;
  setsockopt(listener, SOL_SOCKET, SO_REUSEADDR, &yes,
             sizeof yes);  // the connections of a dead server linger
  if (bind(listener, any_address, size) != 0 || listen(listener, SOMAXCONN) != 0 ||
      getsockname(listener, any_address, &size) != 0) {
    close(listener);
    throw GameError("no port for the local server");
  }
  return {listener, ntohs(address.sin_port)};
}

// One in which the server can't keep anything, such as a folder of its name; empty if there is none.
std::string LostFile(const std::string& folder) {
  std::error_code error;
  for (const auto& entry : std::filesystem::directory_iterator(folder, error)) {
    const std::string path = entry.path();
    const bool is_needed = path.ends_with(".json") || path.ends_with(".new") || path.ends_with("lock");
    if (is_needed && (!entry.is_regular_file(error) || access(path.c_str(), R_OK | W_OK) != 0)) return path;
  }
  return {};
}

// A dying process closes its connections a little before it has ended.
bool HasEnded(int process, int& status) {
  constexpr int kTries = 10;
  for (int tries = 0; tries < kTries; ++tries, usleep(10'000)) {
    if (waitpid(process, &status, WNOHANG) == process) return true;
  }
  return false;
}

// What keeps the server from working until the player has mended it; empty if nothing does.
std::string FindHindrance(const std::string& folder) {
  if (std::string no_room = NoRoomText(kRoomToPlay); !no_room.empty()) return no_room;
  if (const std::string file = LostFile(folder); !file.empty()) return TextOf("LocalServer_NoFile", file);
  std::error_code error;
  std::filesystem::create_directories(folder, error);
  return access(folder.c_str(), R_OK | W_OK | X_OK) != 0 ? TextOf("LocalServer_NoFolder", folder) : "";
}

std::string WhyEnded(int status, bool was_hindered) {
  const bool could_not_begin = WIFEXITED(status);  // once it runs, only a signal ends it
  if (could_not_begin && WEXITSTATUS(status) == kCannotRun) return TextOf("LocalServer_NoPython");
  return TextOf(could_not_begin && !was_hindered ? "StartUp_Damaged" : "LocalServer_Ended");
}

}  // namespace

bool LocalGameServer::IsInstalled() { return FileExists(ProgramFolder() / "gameserver"); }

LocalGameServer::LocalGameServer(std::string_view player, const std::string& data_folder,
                                 const std::string& content_folder)
    : player_(player), data_folder_(data_folder), content_folder_(content_folder) {
  Start();
}

void LocalGameServer::Start() {
  const auto [listener, port] = ListenOn(port_);
  port_ = port;
  const int silence = open("/dev/null", O_WRONLY | O_CLOEXEC);
  process_ = StartServerProgram({"--listening", "--parent", std::to_string(getpid()), "--player", player_,
                                 "--data", data_folder_, "--content", content_folder_},
                                listener, silence);
  close(silence);
  close(listener);
  if (process_ == 0) throw GameError("cannot start the local server");
}

LocalGameServer::~LocalGameServer() {
  if (process_ == 0) return;
  kill(process_, SIGTERM);
  waitpid(process_, nullptr, 0);
}

std::string LocalGameServer::Url() const { return Join("http://127.0.0.1:", port_); }

std::string LocalGameServer::FindTrouble() {
  constexpr int64_t kReportedTogether = 1000;  // milliseconds: one death fails several requests
  int status = SIGKILL;                        // as of one that couldn't be started
  if (process_ == 0 || HasEnded(process_, status)) {
    process_ = 0;
    why_ended_ = WhyEnded(status, std::exchange(is_hindered_, false));
    explained_until_ = MUtils::SteadyMilliseconds() + kReportedTogether;
    Guarded("the local server", [this] { Start(); });
    *is_login_forgotten = NetService::Exists() && NetService::Current().HasSession();
  }
  if (std::string hindrance = FindHindrance(data_folder_); !hindrance.empty()) {
    is_hindered_ = true;
    return hindrance;
  }
  if (MUtils::SteadyMilliseconds() < explained_until_) return why_ended_;
  return *is_login_forgotten ? TextOf("LocalServer_Ended") : "";
}

bool LocalGameServer::KnowsLogin() { return !*is_login_forgotten; }

std::string NoLocalGameServer::FindTrouble() {
  const std::string& server = DownloadManager::Instance().setting.centerServerAddress;
  return server.starts_with("http://127.0.0.1") ? TextOf("StartUp_Damaged") : "";
}

}  // namespace game
