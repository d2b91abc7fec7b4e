#pragma once

#include <unordered_set>

#include "engine/base/ordered_map.h"
#include "resources/download_record.h"
#include "resources/repository_base.h"
#include "resources/web_loader.h"

namespace game {

class KXResourceManager;

// Where the content comes from and where it is kept.
struct RemoteAssetRepositoryConfig {
  int32_t TimeOut = 30;  // seconds for the server's map
  int32_t Priority = 1;
  std::string LocalBundlemapFileName = {};
  std::string LocalPath = {};     // the content inside the application
  std::string DownloadPath = {};  // where downloaded files lie
  std::string RemoteURL = {};
  std::string RemoteHost = {};  // the "Host" header, if not empty
  std::string RemoteBundlemapName = {};
  std::string LastRemoteBundleMap = {};  // if not empty, used once instead of asking the server
  bool NoLocal = false;                  // compare with nothing: all content counts as new
  bool ForceUseMD5NameOnRemote = false;  // what the game waits for is asked for by its digest
};

// The game's side of a synchronisation: shows it, and decides when downloads start.
class IRemoteSyncHandler {
 public:
  using DoBegin = std::function<void(const std::unordered_set<std::string>* bundle_names)>;  // empty: all

  virtual ~IRemoteSyncHandler() = default;
  virtual void ReportDownloadSize(int64_t downloaded_size, int64_t total_size) = 0;
  // Content that the application has must be replaced before the game goes on.
  virtual void ShowForceUpdate(int64_t total_size, std::function<void()> do_begin_force) = 0;
  virtual void SetUpdateInfo(int64_t total_size, DoBegin do_begin, std::function<void(bool)> do_pause,
                             std::function<void()> do_stop) = 0;
  virtual void UpdateDownloadProgress(int64_t downloaded_bytes) = 0;
  virtual void OnGotRemoteBundleMapInfo(const std::string& content) = 0;
  // Another try happens by itself after a while, except for QuitGame; `retry` makes it at once.
  virtual void OnNetworkError(NetErrorType type, const std::string& name, const std::string& info,
                              std::function<void()> retry) = 0;
  virtual void OnBeginDownload() = 0;
  virtual void OnDownloadCompleted() = 0;
  virtual void OnForceDownloadCompleted() = 0;  // once
  // Each frame while the game waits for packages, with the seconds since their last byte; and once when it
  // waits for none any more, whether they have come or not.
  virtual void OnWaiting(double /*still*/) {}
  virtual void OnWaitOver() {}
};

// Keeps the content up to date with the resource server. It serves what differs from the content inside the
// application, from files that it downloads: changed ones before the game goes on, new ones in the background
// or when the game needs them.
class RemoteAssetRepository : public BaseAssetRepository {
 public:
  RemoteAssetRepository(RemoteAssetRepositoryConfig config, KXResourceManager& manager);

  // Compares the maps and notifies the handler, which must live as long as the repository. One at a time.
  KXTask<> SynchronizeResource(IRemoteSyncHandler& handler);
  // Downloads the packages with all that they need, or everything.
  void GoGetWebResFromServer(const std::unordered_set<std::string>* bundle_names);
  void GoGetWebResFromServerForce();
  void Pause(bool pause);
  void DoStop() { web_res_loader_.Stop(); }
  // A newer one has taken over: ends all downloads and serves nothing any more.
  void Retire();

  int32_t Priority() const override { return config_.Priority; }
  KXTask<EngineAssetBundle*> LoadAssetbundle(std::string_view bundle_name) override;
  bool NeedDownload(std::string_view bundle_name) override;
  bool IsAssetbundleInDowning(std::string_view bundle_name) override;
  int32_t GetBundleDownloadedBytes(std::string_view bundle_name) override;
  void Update() override;
  void TryLeaveScene() override;

 private:
  struct Context {
    bool Started = false;
    OrderedMap<std::string, const BundleInfo*> UpdatingMap;  // still to download, by package name
    std::unordered_set<std::string> ForceUpdatingSet;        // of those, what the game cannot go on without
    bool ForceReported = false;
    bool Begun = false;  // the handler has started a download
  };
  struct Sleeper {
    double Until;
    KXTaskProducer<> Wake;
  };

  void Compare(const std::string& server_text, const std::string& local_text);
  void DeleteUnlisted(const BundleMap& served);
  void FailSynchronization(const std::string& name, const std::string& info);
  void CollectDependencies(std::unordered_set<std::string>& names, const std::string& name) const;
  void AddLoader(const BundleInfo& info);
  void OnGetWebRes(const std::string& name, const std::string& error);
  void GoGetWebResEnd();
  KXTask<EngineAssetBundle*> LoadFile(EngineAssetBundle& bundle);
  KXTask<std::string> Download(const BundleInfo& info);
  KXTask<> RestBeforeRetry(const std::string& name, const std::string& error);
  void WakeSleepers();
  void TellOfWait();
  bool IsFileComplete(const BundleInfo& info);
  bool IsFileSound(const BundleInfo& info);
  void OnFileComplete(const BundleInfo& info);
  WebFile FileOf(const BundleInfo& info, const std::string& remote_name) const;

  RemoteAssetRepositoryConfig config_;
  KXResourceManager& manager_;
  IRemoteSyncHandler* handler_ = nullptr;
  Context sync_;
  WebResLoader web_res_loader_;
  DownloadRecord record_;
  std::unordered_set<const BundleInfo*> completed_files_;
  std::unordered_set<const BundleInfo*> sound_files_;  // compared with their digests in this run
  bool is_paused_ = false;
  double paused_until_ = 0;                        // after a failure
  std::vector<Sleeper> sleepers_;                  // loads that the game waits for, until their next try
  std::unordered_set<const BundleInfo*> awaited_;  // what the present scene waits for
  int64_t awaited_bytes_ = 0;                      // that have come of it
  double last_byte_ = 0;                           // when the last of them came
  bool tells_of_wait_ = false;
  int scenes_left_ = 0;
  bool retired_ = false;
};

}  // namespace game
