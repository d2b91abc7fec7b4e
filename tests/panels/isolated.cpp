/*
 * Runs work in a forked copy and brings its reports back through a temporary file that both
 * processes hold open. The constructor returns in the parent at once, while the copy works,
 * reports and leaves by _exit. Ended looks without waiting; Lines waits, then reads the file and
 * adds how the copy ended. Whichever collects the copy sets process_ to 0, so that it is not
 * waited for again.
 */
#include "panels/isolated.h"

#include <fcntl.h>
#include <sys/resource.h>
#include <sys/stat.h>
#include <sys/wait.h>
#include <unistd.h>

#include <csignal>
#include <cstring>
#include <filesystem>

#include <utility>
#include "engine/base/error.h"

namespace game {
namespace {

// Processor time, not time on the clock; the first limit raises SIGXCPU, which Lines reports as
// never ending.
constexpr rlimit kCpuSeconds = {60, 61};

// Copies of a process share the positions in its open files, so each opens the packages anew.
void OwnFilePositions() {
  for (const auto& entry : std::filesystem::directory_iterator("/proc/self/fd")) {
    const int shared = std::stoi(entry.path().filename());
    struct stat file;
    if (fstat(shared, &file) != 0 || !S_ISREG(file.st_mode)) continue;
    // The report file is open for writing too, so it is skipped and stays shared.
    if ((fcntl(shared, F_GETFL) & O_ACCMODE) != O_RDONLY) continue;
    const int own = open(entry.path().c_str(), O_RDONLY);
    lseek(own, lseek(shared, 0, SEEK_CUR), SEEK_SET);
    dup2(own, shared);
    close(own);
  }
}

}  // namespace

Isolated::Isolated(const std::function<void(const Report&)>& work) : lines_(std::tmpfile()) {
  // Unwritten output would otherwise be copied along and could be printed twice.
  std::fflush(nullptr);
  process_ = lines_ ? fork() : -1;
  if (process_ < 0) throw GameError("cannot copy the process");
  if (process_ > 0) return;
  const Report report = [this](const std::string& line) {
    // The zero goes along as the end of the line, so a line may contain line breaks; the flush
    // keeps it if the copy crashes next.
    std::fwrite(line.c_str(), 1, line.size() + 1, lines_);
    std::fflush(lines_);
  };
  try {
    setrlimit(RLIMIT_CPU, &kCpuSeconds);
    OwnFilePositions();
    work(report);
  } catch (const std::exception& error) {
    report(error.what());
  }
  std::fflush(nullptr);
  _exit(0);
}

bool Isolated::Ended() {
  if (process_ && waitpid(process_, &status_, WNOHANG) == process_) process_ = 0;
  return process_ == 0;
}

std::vector<std::string> Isolated::Lines() {
  if (process_) waitpid(std::exchange(process_, 0), &status_, 0);
  std::vector<std::string> lines;
  std::string line;
  std::rewind(lines_);
  for (int letter; (letter = std::fgetc(lines_)) != EOF;) {
    if (letter) {
      line += static_cast<char>(letter);
    } else {
      lines.push_back(std::exchange(line, {}));
    }
  }
  if (WIFSIGNALED(status_)) {
    lines.push_back(WTERMSIG(status_) == SIGXCPU ? "never ends"
                                                 : Join("crashes: ", strsignal(WTERMSIG(status_))));
  } else if (status_ != 0) {
    lines.push_back(Join("ends the program with code ", WEXITSTATUS(status_)));
  }
  return lines;
}

void HideLog() {
  const int nowhere = open("/dev/null", O_WRONLY);
  dup2(nowhere, STDOUT_FILENO);
  dup2(nowhere, STDERR_FILENO);
}

}  // namespace game
