#pragma once

#include <functional>

#include "app/server_process.h"
#include "engine/files.h"
#include "engine/http.h"
#include "engine/scene/world.h"

namespace game {

// The way to the local server, on which a test makes things go wrong.
class ScriptedNetwork : public Http {
 public:
  static constexpr std::string_view kAddress = "http://127.0.0.1:0";
  static std::string CentreServer() {
    return Join(kAddress, "/center?clientBatch={0}&gameCode={1}&safeMd5={2}");
  }

  explicit ScriptedNetwork(ServerProcess& server) : Http(World::Current()), server_(server) {
    world_.At(Phase::Poll).Add(this, &ScriptedNetwork::Deliver);
  }

  std::function<void(const HttpRequest&, HttpReply&)> change = [](const HttpRequest&, HttpReply&) {};
  double delay = 0;  // seconds

 private:
  struct Late {
    double due;
    Shared<HttpTransfer> transfer;
    HttpReply reply;
  };

  void Start(HttpRequest request, const Shared<HttpTransfer>& transfer) override {
    HttpReply reply = server_.Ask(std::string_view(request.url).substr(kAddress.size()), request.body);
    change(request, reply);
    if (reply.Ok() && !request.file.empty()) WriteFile(request.file, std::exchange(reply.body, ""));
    late_.push_back({world_.Clock().real_time + delay, transfer, std::move(reply)});
  }
  void Deliver() {
    std::erase_if(late_, [this](Late& late) {
      const bool due = late.due <= world_.Clock().real_time;
      if (due) Finish(late.transfer, std::move(late.reply));
      return due;
    });
  }

  ServerProcess& server_;
  std::vector<Late> late_;
};

}  // namespace game
