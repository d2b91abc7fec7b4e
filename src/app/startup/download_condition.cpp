/*
 * Feeds file names one at a time to whoever fetches them. Names wait in allNeedDown or
 * highPriorityDownload until UpdateDownload moves the front one into needDownloadRes. The next
 * follows only when that queue is empty again, so a name that is never taken off holds up all
 * behind it. VipAsset alone goes round this pacing and puts a waiting name straight into
 * needDownloadRes. The progress notice runs beside the queues, from counters that are only read
 * here.
 */
#include "app/startup/download_condition.h"

#include <algorithm>

#include "core/kx_debug.h"
#include "core/system_queries.h"
#include "engine/device.h"
#include "engine/http.h"
#include "engine/scene/world.h"
#include "enums/game_flow.h"
#include "framework/ui_context.h"
#include "panels/UILogPanel.h"
#include "shell/game_state.h"
#include "shell/notices.h"
#include "shell/script_hooks.h"
#include "shell/texts.h"

namespace game {
namespace {

void LogFailedDownload(const HttpReply& reply) {
  switch (reply.error) {
    case HttpError::None: return;
    case HttpError::Status:
      return LogWarning("Request finished Successfully, but the server sent an error. Status Code: ",
                        reply.status, "-", reply.message, " Message: ", reply.body);
    case HttpError::Transport:
    case HttpError::Untrusted: return LogError("Request Finished with Error! ", reply.message);
    case HttpError::ConnectTimeout: return LogError("Connection Timed Out!");
    case HttpError::Timeout: return LogError("Processing the request Timed Out!");
  }
}

}  // namespace

void DownloadCondition::AddDownloadFile(std::string_view name) {
  if (!name.empty() && std::ranges::count(allNeedDown, name) == 0) allNeedDown.emplace_back(name);
}

// A name that is not in allNeedDown is left alone. Otherwise it leaves that list, and its place in
// needDownloadRes decides: at index 0 to 2 it stays, while at index 3 or later, or when absent, it
// goes to the front. Removing it first keeps the queue free of duplicates.
void DownloadCondition::VipAsset(std::string_view assetName) {
  constexpr int kNearTheFront = 3;
  const std::string name(assetName);
  if (std::erase(allNeedDown, name) == 0) return;
  const auto queued = std::ranges::find(needDownloadRes, name);
  if (queued != needDownloadRes.end() && queued - needDownloadRes.begin() < kNearTheFront) return;
  RemoveNeedDownloadRes(name);
  needDownloadRes.push_front(name);
  KXDebug::LogDownLoad("vip 资源插队： " + name, DebugLevel::Info);
}

void DownloadCondition::RemoveDownloadFromQueue(std::string_view assetName) {
  const std::string name(assetName);
  std::erase(allNeedDown, name);
  RemoveNeedDownloadRes(name);
}

bool DownloadCondition::AddNeedDownloadRes(std::string_view name) {
  if (std::ranges::count(needDownloadRes, name) > 0) return false;
  needDownloadRes.emplace_back(name);
  return true;
}

void DownloadCondition::Update() {
  UpdateProgress();
  UpdateDownload();
}

void DownloadCondition::UpdateProgress() {
  constexpr int kFramesASpeed = 30;
  constexpr double kBytesAMegabyte = 1 << 20;
  // The callback is taken out of its member before it runs, so it runs once and may set a
  // successor.
  if (!showProgress) return std::exchange(downloadCallback, {})();
  // Failed files count as dealt with: of 10 files, 8 loaded and 2 failed close the panel. The
  // callback follows on the next Update.
  if (downloadedCount + exceptionCount >= totalCount) {
    showProgress = false;
    return UIPanelManagerGlobal::Instance().ClosePanel(panels::UILogPanel);
  }
  const FrameClock& clock = World::Current().Clock();
  if (speed_.empty() || clock.frame % kFramesASpeed == 0)
    speed_ = MUtils::FormatBytesSpeed(thisFileBytes, static_cast<float>(clock.real_time - downloadTimeStart));
  const std::string sizes =
      Format("{0:0.00}Mb/{1:0.00}Mb", static_cast<double>(downloadedBytes) / kBytesAMegabyte,
             static_cast<double>(totalBytes) / kBytesAMegabyte);
  MUtils::ShowDownload(downloadedBytes, totalBytes,
                       TextOf("resourcesDownload4", TextOf("resourcesDownload5", sizes, speed_)),
                       TextOf("resourcesDownload6"));
}

void DownloadCondition::UpdateDownload() {
  constexpr int kFramesAName = 10;
  const GameStateManager& game = GameStateManager::Instance();
  const bool urgent = !highPriorityDownload.empty();
  // Ordinary names wait through splash and login; urgent ones do not.
  if (!urgent && (allNeedDown.empty() || game.IsIn(GameState::GS_SPLASH) || game.IsIn(GameState::GS_LOGIN)))
    return;
  if (!MUtils::HaveNetwork()) return KXDebug::LogDownLoad("没有网络", DebugLevel::Error);
  curDownloadType = urgent ? DownloadType::HighPriorityDownload : DownloadType::Net_3G4GAllDownload;
  // At most one name moves in ten frames, and only into an empty needDownloadRes.
  if (stopped_ || !isDownloadFinished() || World::Current().Clock().frame % kFramesAName != 0) return;
  auto& lane = urgent ? highPriorityDownload : allNeedDown;
  AddNeedDownloadRes(lane.front());
  lane.pop_front();
  if (!urgent && lane.empty()) curDownloadType = DownloadType::None;
}

// Compares with the old stopped_, so that is overwritten last. Only a real resume on a carrier
// network selects the mobile type; a resume on another network keeps the type as it is.
void DownloadCondition::SetStopDownload(bool stop) {
  if (stop || !stopped_) {
    curDownloadType = DownloadType::None;
  } else if (Device::Current().Reachability() == Network::Carrier) {
    curDownloadType = DownloadType::Net_3G4GAllDownload;
  }
  stopped_ = stop;
}

void DownloadCondition::DownLoadLimit(std::string url, Callback<const std::string*> callBack) {
  Http::Current().Send({.url = std::move(url)}, [callBack](const HttpReply& reply) {
    LogFailedDownload(reply);
    // The pointer leads into the reply itself, so a receiver that needs the text later has to copy
    // it.
    callBack(reply.Ok() ? &reply.body : nullptr);
  });
}

}  // namespace game
