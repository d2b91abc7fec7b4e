#include "app/sample_session.h"

#include <cstdio>

#include "app/server_process.h"
#include "engine/scene/world.h"
#include "net/net_service.h"
#include "protocol/system.h"
#include "ui/framework/ui_context.h"

namespace game {
namespace {

constexpr int64_t kIdleFrames = 5;
constexpr int kServerFault = 500;

}  // namespace

SampleSession::SampleSession(World& world, ServerProcess& server, Http* network)
    : Http(world), server_(server), network_(network) {}

void SampleSession::SignIn() {
  const std::string reply = server_.Get("/checkLogin");
  int login = 0, compress = 0, scramble = 0;
  if (std::sscanf(reply.c_str(), "0&&&0&%d&%d&%d", &login, &compress, &scramble) != 3) {
    throw GameError(Join("the login check says ", reply));
  }
  NetService& net = NetService::Current();
  net.uniqueId = login;
  net.NET_MESSAGE_COMPRESS = compress;
  net.NET_MESSAGE_ENCODE = scramble;
  net.SetUrl(Join(kAddress, "/hr"));
  SystemCGMessage::CG_Key(true);
}

bool SampleSession::Idle() const { return world_.Clock().frame - last_request_ >= kIdleFrames; }

void SampleSession::Start(HttpRequest request, const Shared<HttpTransfer>& transfer) {
  if (!request.url.starts_with(kAddress)) {
    if (!network_) return Finish(transfer, {.error = HttpError::Transport});
    network_->Send(std::move(request),
                   {this, [this, transfer](const HttpReply& reply) { Finish(transfer, reply); }});
    return;
  }
  last_request_ = world_.Clock().frame;
  HttpReply reply = server_.Ask(std::string_view(request.url).substr(kAddress.size()), request.body);
  if (reply.status == kServerFault) LogError("local server: ", reply.body);
  Finish(transfer, std::move(reply));
}

UIPanelManager& ManagerOf(std::string_view panel_id) {
  return panel_id.starts_with("Global/") ? UIPanelManagerGlobal::Instance() : UIPanelManagerLocal::Instance();
}

}  // namespace game
