#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "engine/base/signal.h"

namespace game {

enum class DownloadType {
  None,
  WiFiAllDownload,
  Net_3G4GAllDownload,
  Net_3G4GCurDownload,
  HighPriorityDownload
};

// Hands the names of files, one at a time, to whoever fetches them and takes them off `needDownloadRes`.
// Content packages do not go through it: the remote repository has its own queue.
class DownloadCondition {
 public:
  void AddDownloadFile(std::string_view name);
  void VipAsset(std::string_view assetName);  // moves a waiting name to the front
  void RemoveDownloadFromQueue(std::string_view assetName);
  bool AddNeedDownloadRes(std::string_view name);  // false if it is there already
  void RemoveNeedDownloadRes(std::string_view name) { std::erase(needDownloadRes, name); }
  bool isDownloadFinished() const { return needDownloadRes.empty(); }
  void Update();

  bool isStopDownload() const { return stopped_; }
  void SetStopDownload(bool stop);
  // The answers to the question whether to use the mobile network.
  void ClickOK() { curDownloadType = DownloadType::Net_3G4GAllDownload; }
  void ClickCancel() { curDownloadType = DownloadType::Net_3G4GCurDownload; }

  // One GET; the callback runs once, with null after a failure.
  static void DownLoadLimit(std::string url, Callback<const std::string*> callBack);

  std::deque<std::string> allNeedDown;  // waits until the player is in the game
  std::deque<std::string> highPriorityDownload;
  std::deque<std::string> needDownloadRes;
  DownloadType curDownloadType = DownloadType::None;

  // Whoever fetches keeps these; the notice shows them while showProgress is on.
  bool showProgress = false;
  int32_t totalCount = 0, downloadedCount = 0, exceptionCount = 0;
  int64_t totalBytes = 0, downloadedBytes = 0, thisFileBytes = 0;
  double downloadTimeStart = 0;  // of the current file, in real time
  Callback<> downloadCallback;   // runs once, as soon as no progress is shown

 private:
  void UpdateProgress();
  void UpdateDownload();

  std::string speed_;
  bool stopped_ = false;
};

}  // namespace game
