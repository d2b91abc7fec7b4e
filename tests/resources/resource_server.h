/*
 * Answers HTTP requests from a table of files in memory, so tests need no network. Start queues a
 * transfer with its own copy of the file and its fault, and Work gives each one step per call
 * until it is finished, failed or disposed of. A request that names a target file gets its bytes
 * written there; others get them in the reply.
 */
#pragma once

#include <algorithm>
#include <filesystem>
#include <fstream>
#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/http.h"
#include "engine/scene/world.h"
#include "support/small_device.h"

namespace game {

// A resource server inside the test: answers over some frames, and as badly as it is told to. The device that
// keeps the files comes with it.
class ResourceServer : public Http {
 public:
  // None and Damaged send the full length, Damaged with one byte replaced. Drop, Stall, Truncated
  // and NoFile stop at half: the first fails there, the second hangs, and the last two report
  // success, NoFile without writing a file.
  enum class Fault { None, Missing, Drop, Stall, Truncated, NoFile, Damaged };

  explicit ResourceServer(World& world) : Http(world) {}

  std::map<std::string, std::string> files;  // by what stands after the last slash
  // Asked once, when a request starts. A file that is not in the table counts as missing without
  // this being asked.
  std::function<Fault(const std::string& file)> fault = [](const std::string&) { return Fault::None; };
  int64_t bytes_per_frame = INT64_MAX;
  std::vector<std::string> asked;  // all addresses
  SmallDevice device;

  // Moves every transfer on. Call it once a frame.
  void Work() {
    // The list is emptied first because ending a transfer may start another, which would be added
    // to the list while it is being walked. New ones wait for the next call.
    for (Transfer& transfer : std::exchange(transfers_, {})) {
      if (transfer.handle->Done()) continue;  // disposed of
      if (!Step(transfer)) transfers_.push_back(std::move(transfer));
    }
  }
  // Ends what is under way, as a restart does.
  void Restart() {
    for (Transfer& transfer : std::exchange(transfers_, {}))
      if (!transfer.handle->Done()) Fail(transfer, HttpError::Transport, "connection reset");
  }

 private:
  struct Transfer {
    HttpRequest request;
    Shared<HttpTransfer> handle;
    Fault fault;
    double begun;
    std::string body;
    int64_t sent = 0;
  };

  void Start(HttpRequest request, const Shared<HttpTransfer>& handle) override {
    // A copy, because the request with its address is moved away before the fault is looked up.
    const std::string name = request.url.substr(request.url.rfind('/') + 1);
    asked.push_back(request.url);
    const auto found = files.find(name);
    transfers_.push_back({.request = std::move(request),
                          .handle = handle,
                          .fault = found == files.end() ? Fault::Missing : fault(name),
                          .begun = world_.Clock().real_time,
                          .body = found == files.end() ? "" : found->second});
  }

  // True means that the transfer is over, well or badly, and can be forgotten.
  bool Step(Transfer& transfer) {
    const auto size = static_cast<int64_t>(transfer.body.size());
    if (transfer.fault == Fault::Missing) return Fail(transfer, HttpError::Status, "Not Found");
    const double timeout = transfer.request.timeout;
    // A timeout of 0 means no limit.
    if (timeout > 0 && world_.Clock().real_time - transfer.begun > timeout)
      return Fail(transfer, HttpError::Timeout, "too late");
    const bool whole = transfer.fault == Fault::None || transfer.fault == Fault::Damaged;
    const int64_t end = whole ? size : size / 2;
    if (transfer.fault == Fault::Damaged && size > 0) transfer.body[static_cast<size_t>(size / 3)] = '?';
    // With 10 bytes, Drop and 2 bytes a frame, the end is 5 and the steps reach 2, 4 and 5. The
    // smaller value is taken before adding, so the unlimited rate cannot overflow.
    transfer.sent += std::min(bytes_per_frame, end - transfer.sent);
    SetReceived(*transfer.handle, transfer.sent);
    if (transfer.sent < end || transfer.fault == Fault::Stall) return false;
    if (transfer.fault == Fault::Drop) return Fail(transfer, HttpError::Transport, "connection reset");

    HttpReply reply = {.status = 200};
    if (transfer.request.file.empty()) {
      reply.body = transfer.body.substr(0, static_cast<size_t>(end));
    } else if (transfer.fault != Fault::NoFile) {
      std::filesystem::create_directories(transfer.request.file.parent_path());
      // The temporary stream closes with this statement, so the file is complete on disk before
      // Finish tells anybody.
      std::ofstream(transfer.request.file, std::ios::binary).write(transfer.body.data(), end);
    }
    Finish(transfer.handle, std::move(reply));
    return true;
  }
  bool Fail(Transfer& transfer, HttpError error, std::string message) {
    Finish(transfer.handle, {.error = error, .message = std::move(message)});
    return true;
  }

  std::vector<Transfer> transfers_;
};

}  // namespace game
