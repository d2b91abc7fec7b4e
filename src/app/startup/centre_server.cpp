/*
 * Asks the centre server which servers to use, then the login server for the game servers, and
 * turns bad answers into a notice or an offer to retry. Both requests go through LoadText, which
 * hands over an empty text for any failed transfer, so the callers judge only text. SetServerInfos
 * has to succeed before RequestGameServer, whose address is built from loginServerInfo.
 */
#include <algorithm>

#include "app/startup/startup_machine.h"
#include "app/startup/startup_notices.h"
#include "core/split.h"
#include "core/url_util.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "enums/login.h"
#include "enums/result_codes.h"
#include "features/global/public/loading_panel.h"
#include "platform/login/level_manager_login.h"
#include "shell/game_state.h"
#include "shell/lost_server.h"
#include "shell/notices.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr double kCentreTimeout = 15;  // seconds

// The fields of the centre server's answer.
enum CentreField : size_t {
  // The values are positions in the answer, so their order must not change. Positions 6, 10, 11
  // and 12 are not read here.
  kStatus,
  kLoginServer,
  kResourceServer,
  kStatisticsServer,
  kBranch,
  kNewestVersion,
  kPackageUrl = 7,
  kPackageSize,
  kVersionNotes,
  kFeedbackUrl = 13
};

std::string CentreRefusal(int32_t status) {
  using enum EGetServerInfoListRes;
  if (status == static_cast<int32_t>(CLIENT_PUB_SERVE_PARAM_INVALID))
    return TextOf("ClientBatchParamInvalid");
  if (status == static_cast<int32_t>(CLIENT_PUB_SERVE_CLIENTBATCH_INVALID))
    return TextOf("ClientBatchInvalid");
  return TextOf("ClientBatchInvalid_other", status);
}

}  // namespace

void StartupMachine::LoadText(std::string url, std::string_view addressTemplate,
                              RequestTextCallBack callback) {
  const bool encrypted = Config::keyUrlAES;
  // Without encryption the form is empty, and an empty form means that the address is sent as it
  // stands.
  const HttpFields form = encrypted ? URLUtil::EncryptQuery(url, dictionary) : HttpFields();
  HttpRequest request = form.empty() ? HttpRequest{.url = url} : HttpRequest::Form(url, form);
  request.timeout = kCentreTimeout;
  // The pattern is copied into a string, because the view may no longer be valid when the reply
  // comes.
  const auto read = [=, this, pattern = std::string(addressTemplate)](const HttpReply& reply) {
    // Set before the callback runs, as OfferRetry reads it from there. Each reply overwrites it.
    untrusted_ = reply.error == HttpError::Untrusted;
    if (reply.Ok())
      return callback(encrypted ? URLUtil::DecryptAnswer(reply.body, pattern, dictionary) : reply.body);
    // The address is cut at the question mark, which keeps its query out of the log.
    LogInfo("Can't load file ", url.substr(0, url.find('?')), " Error: ", reply.message);
    callback("");
  };
  Http::Current().Send(std::move(request), {this, read});
}

void StartupMachine::RequestCenterServer(RequestTextCallBack callback) {
  const std::string& branch = setting.branchNumber;
  LoadText(Format(setting.centerServerAddress, branch, gameCode, Sign(Join(branch, gameCode))),
           setting.centerServerAddress, std::move(callback));
}

// What cannot be read, such as the page of a hotel's network, counts as no answer.
bool StartupMachine::SetServerInfos(std::string_view strResponse) {
  // Empty pieces must be kept or the later fields would move up: in "s;a;b;;x" the statistics
  // server is empty and x is the branch.
  const auto fields = Split(TrimBlanks(strResponse), ';', EmptyPieces::Kept);
  // A field beyond the end reads as empty, so a short answer needs no special care.
  const auto field = [&](CentreField index) {
    return std::string(index < fields.size() ? fields[index] : "");
  };
  // Text that is no number gives an empty status, which equals no code and so ends as a retry, not
  // as a refusal.
  const auto status = ParseNumber<int32_t>(field(kStatus));
  const bool accepted = status == static_cast<int32_t>(EGetServerInfoListRes::CLIENT_PUB_SERVE_OK);
  // The statistics server must have its place but may be empty; the login and resource servers
  // must not.
  const bool usable = accepted && fields.size() > kStatisticsServer && !field(kLoginServer).empty() &&
                      !field(kResourceServer).empty();
  // A switch of the server that fails leaves the player in the city.
  if (!usable && GameStateManager::Instance().IsIn(GameState::GS_CITY)) {
    MUtils::ShowNoticeWithoutCancel(TextOf("Settings_SwitchFailed"));
    return false;
  }
  // A readable code other than OK is a clear refusal, so the start-up stops without offering a
  // retry.
  if (status && !accepted) {
    LogWarning("the centre server refuses with ", *status);
    Stop(CentreRefusal(*status));
    return false;
  }
  if (!usable) {
    LogWarning("请求服务器信息，网络连接错误。");
    OfferRetry();
    return false;
  }
  // Nothing is stored before this point, so a bad answer leaves the earlier servers in place.
  loginServerInfo = field(kLoginServer);
  resouceServer = field(kResourceServer);
  statisticianServer = field(kStatisticsServer);
  // Later fields are optional. An answer with five fields sets the branch and leaves the feedback
  // address and the package as they were.
  if (fields.size() > kBranch) resoruceBanch = field(kBranch);
  if (fields.size() > kFeedbackUrl) feedbackUrl = field(kFeedbackUrl);
  if (fields.size() > kPackageSize) {
    downloadPackageUrl = field(kPackageUrl);
    version_.SetUpdateInfo(field(kNewestVersion), field(kPackageSize), downloadPackageUrl,
                           field(kVersionNotes));
  }
  return true;
}

void StartupMachine::RequestGameServer(Callback<> accepted) {
  const std::string& branch = setting.branchNumber;
  std::string url =
      Format(Config::ClientGameServerData, loginServerInfo, branch, gameCode, Sign(Join(branch, gameCode)));
  std::erase(url, ' ');
  // entries_ is copied when the request is sent; if it has changed by the time the answer comes,
  // the answer is dropped.
  LoadText(url, Config::ClientGameServerData, [this, accepted, entry = entries_](const std::string& answer) {
    if (entry != entries_) return;
    if (GameServers::Current().SetGameServerInfoByStr(answer)) {
      // The exchange clears the mark of a switch, so one switch counts once, while new_region_
      // stays set if it was.
      new_region_ |= std::exchange(changeCenterServing, false);
      accepted();
    } else if (state == STATE_REQUEST_GAME_SERVER) {
      OfferRetry(GameServers::ServerListError(answer));
    }
  });
}

void StartupMachine::MarkGameAwake() {
  const std::string url = LevelManagerLogin::GetUrl(EURLTYPE::E_URL_AWAKEGAME);
  if (!url.empty()) LoadText(url, url, [](const std::string&) {});
}

// A certificate that is not trusted outweighs any other text, including the one passed in.
void StartupMachine::OfferRetry(std::string text) {
  if (text.empty()) text = LostServerText("InternetDisable");
  if (untrusted_) text = TextOf("StartUp_WrongClock");
  Callback<> back;
  // The way back is offered only during a switch to a different address; otherwise the callback
  // stays empty.
  if (changeCenterServing && setting.centerServerAddress != lastCenterServ)
    back = {this, [this] { ChangeCenterServ(lastCenterServ); }};
  ShowRetryNotice({this, &StartupMachine::RetryDownLoadServerInfo}, std::move(text), back);
}

// Starts again at the centre server, even if only the list of game servers had failed.
void StartupMachine::RetryDownLoadServerInfo() {
  global::UILoadingPanel::ResetLoadingPercent();
  SetState(STATE_REQUEST_CENTER_SERVER);
}

}  // namespace game
