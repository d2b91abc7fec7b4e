#pragma once

#include <functional>
#include <string>

#include "resources/repository_remote.h"

namespace game {

// Fetches what a resource server has newer, before the game shows anything. Outlives the resource manager.
class ContentUpdate : public IRemoteSyncHandler {
 public:
  // `done` runs in a frame of its own, once everything is here. If the server's list cannot be had, it runs
  // as well, and the content stays as it was; single files are tried until they come.
  void Start(KXResourceManager& manager, const std::string& server, std::function<void()> done);

  void ReportDownloadSize(int64_t, int64_t) override {}
  void ShowForceUpdate(int64_t, std::function<void()>) override {}
  void SetUpdateInfo(int64_t total_size, DoBegin do_begin, std::function<void(bool)>,
                     std::function<void()>) override;
  void UpdateDownloadProgress(int64_t) override {}
  void OnGotRemoteBundleMapInfo(const std::string&) override {}
  void OnNetworkError(NetErrorType type, const std::string& name, const std::string& info,
                      std::function<void()>) override;
  void OnBeginDownload() override {}
  void OnDownloadCompleted() override { Finish(); }
  void OnForceDownloadCompleted() override {}

 private:
  void Finish();

  std::function<void()> done_;
};

}  // namespace game
