/*
 * Stands in for the web while the program plays against a local server. SignIn fills in the
 * settings, asks for the game servers and an account, and passes the login check straight to
 * LevelManagerLogin, which must leave a session behind. Later requests come through Start, which
 * sorts them by address: those for the local server are answered before it returns, the others go
 * on to the earlier network.
 */
#include "app/sample_session.h"

#include "app/server_process.h"
#include "core/split.h"
#include "engine/files.h"
#include "engine/scene/world.h"
#include "enums/login.h"
#include "framework/ui_context.h"
#include "net/net_service.h"
#include "platform/login/level_manager_login.h"
#include "shell/download_manager.h"
#include "shell/main_root.h"

namespace game {
namespace {

constexpr int64_t kIdleFrames = 5;
constexpr int kServerFault = 500;

}  // namespace

SampleSession::SampleSession(World& world, ServerProcess& server, Http* network)
    : Http(world), server_(server), network_(network) {}

void SampleSession::SignIn() {
  LevelManagerLogin& login = LevelManagerLogin::GetInstance();
  DownloadManager& settings = DownloadManager::Instance();
  settings.LoadSettingDone(ReadText(PackagedFolder() / "Setting.txt").value_or(""));
  // Set after the settings text is loaded, so the local address holds whatever that text contains.
  settings.loginServerInfo = Info().loginServerInfo;
  RequestGameServer();
  const std::string account = server_.Get("/test/sign_in");
  // Empty pieces are kept because the fields go by position: "a&&b" has to give three.
  if (!login.TakeSignIn(Split(account, '&', EmptyPieces::Kept))) throw GameError("the sample has no account");
  login.ReceiveLoginGameResult(Get(LevelManagerLogin::GetUrl(EURLTYPE::E_URL_GAMESERVER)));
  if (!NetService::Current().HasSession()) throw GameError("the login check has failed");
}

// The address is cut off by its length without a comparison, so the URL has to begin with
// kAddress.
std::string SampleSession::Get(const std::string& url) { return server_.Get(url.substr(kAddress.size())); }

StartUpInfo SampleSession::Info() {
  return {.loginServerInfo = Join(kAddress, "/"),
          .AppId = DownloadManager::Instance().AppId,
          .BundleVersion = std::string(Main::BundleVersion)};
}

void SampleSession::RequestGameServer() {
  GameServers::Current().SetGameServerInfoByStr(server_.Get("/clientGameServerData.py"));
}

// With a request in frame 40 the session is idle from frame 45 on. The direct calls in SignIn do
// not count, since only Start notes the frame.
bool SampleSession::Idle() const { return world_.Clock().frame - last_request_ >= kIdleFrames; }

void SampleSession::Start(HttpRequest request, const Shared<HttpTransfer>& transfer) {
  if (!request.url.starts_with(kAddress)) {
    // With no network behind it the request fails at once, so its sender is not left waiting.
    if (!network_) return Finish(transfer, {.error = HttpError::Transport});
    network_->Send(std::move(request),
                   {this, [this, transfer](const HttpReply& reply) { Finish(transfer, reply); }});
    return;
  }
  last_request_ = world_.Clock().frame;
  HttpReply reply = server_.Ask(std::string_view(request.url).substr(kAddress.size()), request.body);
  // The fault is logged, but the reply still goes to the sender like any other.
  if (reply.status == kServerFault) LogError("local server: ", reply.body);
  Finish(transfer, std::move(reply));
}

}  // namespace game
