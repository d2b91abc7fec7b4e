/*
 * Starts the local server as a child process and talks to it over one end of a socket pair, whose
 * other end is the child's input and output. Ask writes a request and blocks until the whole reply
 * is read, so requests and replies strictly alternate.
 */
#include "app/server_process.h"

#include <spawn.h>
#include <sys/socket.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cerrno>
#include <cstdio>

#include "engine/app.h"
#include "engine/base/error.h"

extern char** environ;

namespace game {

int StartServerProgram(std::vector<std::string> options, int input, int output) {
  std::string program = ProgramFolder() / "gameserver";
  // The list points into program and options, which must stay unchanged until posix_spawn returns.
  // A null pointer ends it.
  std::vector<char*> arguments = {program.data()};
  for (std::string& option : options) arguments.push_back(option.data());
  arguments.push_back(nullptr);
  posix_spawn_file_actions_t actions;
  posix_spawn_file_actions_init(&actions);
  posix_spawn_file_actions_adddup2(&actions, input, STDIN_FILENO);
  // The copies made by dup2 lack the close-on-exec flag, so they survive in the child while the
  // original socket closes.
  posix_spawn_file_actions_adddup2(&actions, output, STDOUT_FILENO);
  int process = 0;
  const int failure = posix_spawn(&process, program.c_str(), &actions, nullptr, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&actions);
  return failure == 0 ? process : 0;
}

ServerProcess::ServerProcess(std::string_view player, const std::string& data_folder) {
  std::vector<std::string> options = {"--pipe", "--player", std::string(player), "--content",
                                      ProgramFolder() / "content"};
  if (!data_folder.empty()) options.insert(options.end(), {"--data", data_folder});
  int ends[2];
  if (socketpair(AF_UNIX, SOCK_STREAM | SOCK_CLOEXEC, 0, ends) != 0)
    throw GameError("no socket for the server");
  process_ = StartServerProgram(std::move(options), ends[1], ends[1]);
  // If this end stayed open here, a dead server would not show as the end of the stream, and Read
  // would block.
  close(ends[1]);
  socket_ = ends[0];
  if (process_ != 0) return;
  // The destructor does not run after a throw in the constructor, so the socket is closed by hand.
  close(socket_);
  throw GameError("cannot start the local server");
}

ServerProcess::~ServerProcess() {
  // Hanging up must come before waitpid, which blocks until the child has ended.
  shutdown(socket_, SHUT_RDWR);
  close(socket_);
  waitpid(process_, nullptr, 0);
}

HttpReply ServerProcess::Ask(std::string_view address, std::string_view body) {
  // A body "ab" for "/x" goes out as "2 /x", a newline and "ab".
  const std::string request = Join(body.size(), " ", address, "\n", body);
  for (std::string_view rest = request; !rest.empty();) {
    // send may take only part of the bytes, hence the loop. MSG_NOSIGNAL turns a closed socket
    // into an error instead of a signal that ends the program.
    const ssize_t sent = send(socket_, rest.data(), rest.size(), MSG_NOSIGNAL);
    if (sent < 0 && errno != EINTR) throw GameError("the local server has ended");
    if (sent > 0) rest.remove_prefix(static_cast<size_t>(sent));
  }
  // Read byte by byte, so that nothing of the body is taken along.
  std::string head;
  while (!head.ends_with('\n')) head += Read(1);
  HttpReply reply;
  size_t size = 0;
  if (std::sscanf(head.c_str(), "%d %zu", &reply.status, &size) != 2) {
    throw GameError(Join("the local server says ", head));
  }
  reply.body = Read(size);
  if (reply.status == 0) reply.error = HttpError::Transport;
  if (reply.status >= 400) reply.error = HttpError::Status;
  return reply;
}

std::string ServerProcess::Get(std::string_view address, std::string_view body) {
  HttpReply reply = Ask(address, body);
  if (!reply.Ok()) throw GameError(Join("local server, ", address, ": ", reply.status, " ", reply.body));
  return std::move(reply.body);
}

std::string ServerProcess::Read(size_t size) {
  std::string bytes(size, '\0');
  for (size_t done = 0; done < size;) {
    const ssize_t count = read(socket_, bytes.data() + done, size - done);
    // Zero bytes mean that the other side has closed.
    if (count == 0 || (count < 0 && errno != EINTR)) throw GameError("the local server has ended");
    if (count > 0) done += static_cast<size_t>(count);
  }
  return bytes;
}

}  // namespace game
