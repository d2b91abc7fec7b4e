/*
 * Links the content repository with the player: it asks before a forced download, shows its
 * progress, tells of stalls and moves the start-up on at the end. The forced path runs from
 * ShowForceUpdate over the player's consent to BeginForcedDownload, then through
 * UpdateDownloadProgress to OnForceDownloadCompleted. Network errors come in beside it and raise
 * at most one notice at a time, which is withdrawn when data flows again.
 */
#include "app/startup/sync_handler.h"

#include "app/startup/startup_notices.h"
#include "engine/scene/world.h"
#include "features/global/public/dialogs.h"
#include "features/global/public/loading_panel.h"
#include "features/global/public/update_prompts.h"
#include "platform/analytics.h"
#include "shell/download_manager.h"
#include "shell/game_state.h"
#include "shell/main_root.h"
#include "shell/no_room.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr double kPatience = 5;  // seconds; the notice comes only after minutes of further tries

double Megabytes(int64_t bytes) { return static_cast<double>(bytes) / (1 << 20); }

void TrackUpdate(Analytics::Properties properties) {
  Analytics::Get().Track("ThinkingForceUpdate", std::move(properties));
}

}  // namespace

void RemoteSyncHandler::BeginDownload(const std::unordered_set<std::string>& files) {
  // There is nothing to call before SetUpdateInfo has delivered the function.
  if (!doBegin_) return;
  doBegin_(&files);
  doBegin_(nullptr);
}

void RemoteSyncHandler::ShowForceUpdate(int64_t totalSize, std::function<void()> doBeginForce) {
  isReport50_ = false;
  isForceDownLoad_ = true;
  totalDownloadSize_ = totalSize;
  doBeginForce_ = std::move(doBeginForce);
  // At least 0.01 is shown: 2000 bytes are about 0.002 megabytes and would otherwise read as 0.
  const std::string size = Format("{0:0.##}", std::max(Megabytes(totalSize), 0.01));
  global::OpenForcedUpdatePrompt(TextOf("UpdateVersion_NoWifi_Des", size),
                                 {this, &RemoteSyncHandler::BeginForcedDownload}, Main::QuitGame);
  TrackUpdate({{"Key_ShowUpdate", Join("有强制更新", size, "M")}});
}

void RemoteSyncHandler::BeginForcedDownload() {
  // The room is measured again on every retry, since the notice leads back into this method.
  if (std::string text = NoRoomText(totalDownloadSize_); !text.empty())
    return ShowRetryNotice({this, &RemoteSyncHandler::BeginForcedDownload}, std::move(text));
  isClickDownLoad_ = true;
  // Starts the stall clock now, so the time spent on the prompt does not count as standing still.
  moved_ = World::Current().Clock().real_time;
  global::UILoadingPanel::ResetLoadingPercent();
  if (doBeginForce_) doBeginForce_();
  TrackUpdate({{"Key_ClickForceUpdate", "点击更新按钮"}});
}

void RemoteSyncHandler::UpdateDownloadProgress(int64_t downloadedBytes) {
  if (!isForceDownLoad_ || !isClickDownLoad_) return;
  const double now = World::Current().Clock().real_time;
  // The new count is stored in any case, but only growth restarts the stall clock and withdraws
  // the notice.
  if (downloadedBytes > std::exchange(downloadedSize_, downloadedBytes)) {
    moved_ = now;
    EndNotice();
  }
  global::UILoadingPanel::SetText(
      TextOf("DownloadUpdate") +
          Format(" {0:0.00}Mb/{1:0.00}Mb", Megabytes(downloadedBytes), Megabytes(totalDownloadSize_)),
      now - moved_ > kPatience ? TextOf("DownloadStalls") : "");
  global::UILoadingPanel::ShowDownload(downloadedBytes, totalDownloadSize_);
  // Doubling avoids a fraction: of 200 bytes, 99 are not yet half and 100 are. The flag is set
  // only once half is reached, which gives one report per forced update.
  if (downloadedBytes * 2 >= totalDownloadSize_ && !std::exchange(isReport50_, true)) {
    TrackUpdate({{"Key_Update50", "更新50%"}});
  }
}

void RemoteSyncHandler::OnForceDownloadCompleted() {
  EndNotice();
  DownloadManager::Instance().SetState(DownloadManager::STATE_LOAD_RES);
  Analytics::Properties properties = {{"Key_UpdateOver", "更新完毕"}};
  // The flag is still off if ShowForceUpdate was not called, so there was nothing to force; the
  // report then says so with a size of 0.
  if (!std::exchange(isForceDownLoad_, false)) properties["Key_ShowUpdate"] = "有强制更新0M";
  TrackUpdate(std::move(properties));
}

void RemoteSyncHandler::OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info,
                                       std::function<void()> retry) {
  LogInfo("OnNetworkError", info);
  // These two types are only recorded; they show no notice and do not call `retry`.
  if (type == NetErrorType::RecordingLog || type == NetErrorType::RecordingLogMore) {
    const char* key = type == NetErrorType::RecordingLog ? "Key_ResRecode_Error" : "Key_ResRecode_More";
    return Analytics::Get().Track("ThinkingResRecode", {{key, Join("resName ", resName, " info ", info)}});
  }
  // Every download tries again by itself. A player who cannot go on meanwhile is told; of a screen that is
  // late its manager tells.
  const bool stands_still =
      DownloadManager::Instance().state == DownloadManager::STATE_CHECKDOWNLOAD ||
      (type == NetErrorType::DownBundleForUse && GameStateManager::Instance().IsLoading());
  // An error that arrives while a notice is open is only logged.
  if (!stands_still || notice_) return;
  notice_ = {this, [this, retry] {
               // Cleared before the retry, so that a failure during it can show a new notice.
               notice_ = {};
               if (retry) retry();
             }};
  ShowRetryNotice(notice_, NoRoomText(kRoomForAPackage));
}

void RemoteSyncHandler::OnWaiting(double still) {
  // Runs during the wait: up to five seconds the line stays empty, after that it tells of the
  // stall.
  if (global::UILoadingPanel::IsShown())
    global::UILoadingPanel::SetNotice(still > kPatience ? TextOf("DownloadStalls") : "");
}

void RemoteSyncHandler::OnWaitOver() {
  global::UILoadingPanel::SetNotice("");
  EndNotice();
}

void RemoteSyncHandler::EndNotice() {
  // The callback itself identifies the notice to withdraw, so it must be the one that was handed
  // to ShowRetryNotice.
  if (notice_) global::WithdrawNotice(std::exchange(notice_, {}));
}

}  // namespace game
