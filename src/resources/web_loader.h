#pragma once

#include <functional>
#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "engine/http.h"

namespace game {

// What a report of the download is about.
enum class NetErrorType : int32_t {
  RecordingLog,      // a failed attempt or a retry, for the log
  RecordingLogMore,  // a large download that is complete, for the log
  QuitGame,          // the content cannot be compared with the server's
  DownBundleMap,
  DownBundleForUse,  // a package that the game waits for
  DownBundleInfo,    // a package of the synchronisation
};

using NetworkReport =
    std::function<void(NetErrorType type, const std::string& name, const std::string& info)>;

// The limits of downloads.
struct DownLoaderInfoConfig {
  static inline int32_t MaxDownLoadCount = 1;
  static inline int32_t ReTryMaxCount = 3;          // attempts in a row, and how often a file is queued again
  static inline int32_t MinDownLoadSpeed = 50;      // bytes a second: decides how long a request may take
  static inline int32_t MaxTimeOut = -1;            // seconds; -1 is no bound
  static inline int32_t DownMinSizeCheckTime = 10;  // seconds without progress until a download is given up
  static inline int64_t DownMinSize = 5120;         // bytes that count as progress
  static inline double ReTryDelayTime = 1;
  static inline float RecordMoreSize = 1 << 20;  // larger downloads are reported when complete
};

// A file to fetch.
struct WebFile {
  std::string Name;
  int32_t Size = 0;
  std::string Url;
  std::string HostName;
  std::string DownloadPath;
  std::string Digest = {};  // compared if it is an MD5 digest; maps may hold other marks
};

enum class WebResLoaderState : int32_t { Wait, Downing, Retry, Over };

// The download of one file. The file appears under its name once it is whole.
class WebLoader {
 public:
  WebLoader(WebFile file, std::string partial_path, const NetworkReport& report);
  ~WebLoader() { DisposeWebRequest(); }
  WebLoader(const WebLoader&) = delete;

  const WebFile& File() const { return file_; }
  WebResLoaderState State() const { return state_; }
  const std::string& DownError() const { return down_error_; }  // empty on success
  int64_t DownloadedBytes() const { return transfer_ ? transfer_->Received() : 0; }
  float DownloadSpeed() const;  // kilobytes, for reports

  void StartLoad();
  void RetryStartLoad();
  void Update();  // gives up what has stalled

  bool Prioritized = false;  // also runs while the others are paused

 private:
  void WebRequestCompleted(const HttpReply& reply);
  std::string TakeFile() const;
  void GiveUp(std::string_view error);  // this attempt
  void DisposeWebRequest();

  const WebFile file_;
  const std::string partial_path_;
  const NetworkReport& report_;
  double timeout_;
  WebResLoaderState state_ = WebResLoaderState::Wait;
  Shared<HttpTransfer> transfer_;
  int32_t retries_ = 0;
  std::string down_error_;
  std::string attempt_error_;

  int64_t progress_size_ = 0;  // bytes at the last progress
  double last_check_ = 0;
  double stalled_since_ = -1;
  double last_speed_check_ = 0;
  int64_t speed_sum_ = 0;
  int64_t speed_count_ = 0;
};

// The queue of downloads: one file at a time, with files that the game waits for in front, and failed ones
// queued again after a while.
class WebResLoader {
 public:
  // Called once for each file when it is there, or given up; the error is empty on success.
  using Completed = std::function<void(const std::string& name, const std::string& error)>;

  // Half files lie in a folder of their own, on the same disk as the final ones.
  explicit WebResLoader(std::string partial_folder);

  // A file that is queued already is not queued twice; everybody who asked is notified.
  void AddWebResourceLoader(WebFile file, Completed completed, bool prioritize);
  void Update(bool can_start_new);
  // It is queued, or will be again after a failure.
  bool Has(const std::string& name) const { return Find(name) || retry_dic_.contains(name); }
  // Drops what waits, except what the game waits for.
  void Stop();
  // Ends everything; whoever asked is notified.
  void Abort();
  // What waited for the old scene is no longer urgent.
  void TryLeaveScene();
  // Of a file that is being downloaded or just complete; -1 for any other.
  int64_t GetDownloadBytes(std::string_view name) const;

  std::function<void(int64_t bytes)> UpdateDownLoadProgress;
  NetworkReport OnNetworkError;

 private:
  struct RetryItem {
    WebFile File;
    int32_t ReTryCount;  // left
    double DelayRetryTime;
    bool Prioritized;
  };

  WebLoader* Find(std::string_view name) const;
  void Add(WebFile file, bool prioritize);
  void OnWebRequestEnd(const WebLoader& loader);
  void Finish(const std::string& name, const std::string& error);
  void QueueAgain();
  void SendReports();

  const std::string partial_folder_;
  const NetworkReport report_;
  int64_t last_partial_ = 0;
  std::vector<std::unique_ptr<WebLoader>> loader_list_;
  std::unordered_map<std::string, std::vector<Completed>> callbacks_;
  std::unordered_map<std::string, RetryItem> retry_dic_;
  int64_t downloaded_size_ = 0;  // of all files since the start
  // Reports wait until the queue is at rest: whoever hears them may change it.
  struct Report {
    NetErrorType Type;
    std::string Name;
    std::string Info;
  };
  std::vector<Report> reports_;
};

}  // namespace game
