/*
 * Starts the game server as a child process with a data folder of its own. The constructor forks,
 * sends the child's output to a log file and polls it until the first full line gives the address.
 * The destructor stops the child and waits for it before it deletes the folder.
 */
#pragma once

#include <fcntl.h>
#include <signal.h>
#include <sys/prctl.h>
#include <sys/wait.h>
#include <unistd.h>

#include <filesystem>
#include <fstream>
#include <stdexcept>
#include <string>
#include <vector>

#include "support/folders.h"

namespace game {

// tools/gameserver, running as long as this object lives, with a player of its own.
class LocalServer {
 public:
  explicit LocalServer(std::vector<std::string> options = {}) {
    std::string name = std::filesystem::temp_directory_path() / "game-server-XXXXXX";
    // mkdtemp replaces the six X in place, so `name` is the real folder afterwards.
    if (!mkdtemp(name.data())) throw std::runtime_error("no folder for " + name);
    folder_ = name;
    options.insert(options.begin(),
                   {Python(), SourceFolder() + "/tools/gameserver", "--port", "0", "--data", folder_});
    pid_ = fork();
    if (pid_ == 0) {
      prctl(PR_SET_PDEATHSIG, SIGKILL);
      dup2(open((folder_ / "log").c_str(), O_CREAT | O_WRONLY, 0600), STDOUT_FILENO);
      std::vector<char*> words;
      for (std::string& option : options) words.push_back(option.data());
      words.push_back(nullptr);
      execv(Python(), words.data());
      // Reached only if execv fails; _exit skips the exit handlers that the child has inherited
      // from the test.
      _exit(127);
    }
    while (url.empty()) {
      // With WNOHANG, 0 means that the child still runs.
      if (waitpid(pid_, nullptr, WNOHANG) != 0) throw std::runtime_error("the local server did not start");
      usleep(10000);
      const std::string said = Log();
      // Waits for the line's end, so that a half-written address is not taken.
      if (said.find('\n') != std::string::npos) url = said.substr(0, said.find("/center"));
    }
  }
  ~LocalServer() {
    kill(pid_, SIGTERM);
    waitpid(pid_, nullptr, 0);
    std::filesystem::remove_all(folder_);
  }
  LocalServer(const LocalServer&) = delete;
  LocalServer& operator=(const LocalServer&) = delete;

  std::string Log() const { return Read(folder_ / "log"); }
  std::string Player() const { return Read(PlayerFile()); }

  std::string url;  // without a slash at its end

 private:
  std::filesystem::path PlayerFile() const { return folder_ / "1001.json"; }
  static std::string Read(const std::filesystem::path& path) {
    std::ifstream file(path);
    return {std::istreambuf_iterator<char>(file), {}};
  }

  std::filesystem::path folder_;
  pid_t pid_;
};

}  // namespace game
