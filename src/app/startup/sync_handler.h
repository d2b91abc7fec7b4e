#pragma once

#include "resources/repository_remote.h"

namespace game {

// Shows the synchronisation of the content, and moves the start-up on once its forced part is complete.
class RemoteSyncHandler : public Object, public IRemoteSyncHandler {
 public:
  // Starts the background download: these packages first, then all others.
  void BeginDownload(const std::unordered_set<std::string>& files);

  void ReportDownloadSize(int64_t, int64_t) override {}
  void OnGotRemoteBundleMapInfo(const std::string&) override { isClickDownLoad_ = false; }
  void ShowForceUpdate(int64_t totalSize, std::function<void()> doBeginForce) override;
  void SetUpdateInfo(int64_t, DoBegin begin, std::function<void(bool)>, std::function<void()>) override {
    doBegin_ = std::move(begin);
  }
  void UpdateDownloadProgress(int64_t downloadedBytes) override;
  void OnForceDownloadCompleted() override;
  void OnNetworkError(NetErrorType type, const std::string& resName, const std::string& info,
                      std::function<void()> retry) override;
  void OnBeginDownload() override {}
  void OnDownloadCompleted() override {}
  void OnWaiting(double still) override;
  void OnWaitOver() override;

 private:
  void BeginForcedDownload();
  void EndNotice();

  DoBegin doBegin_;
  std::function<void()> doBeginForce_;
  int64_t totalDownloadSize_ = 0;
  int64_t downloadedSize_ = 0;
  double moved_ = 0;  // when that last grew, in real time
  bool isForceDownLoad_ = false;
  bool isClickDownLoad_ = false;
  bool isReport50_ = false;
  Callback<> notice_;  // the answer to the notice that nothing comes, while that is shown
};

}  // namespace game
