/*
 * Records what a synchronisation reports, so that a test can compare it as a list of short
 * strings. The callbacks it receives are stored and not called; the test runs them when it wants
 * to begin, pause, stop or retry. Progress, waiting time and error text are kept as latest values
 * beside the list.
 */
#pragma once

#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "resources/repository_remote.h"

namespace game {

// Writes down what it is told.
class SyncHandler : public IRemoteSyncHandler {
 public:
  void ReportDownloadSize(int64_t downloaded, int64_t total) override {
    events.push_back(Join("size ", downloaded, "/", total));
  }
  void ShowForceUpdate(int64_t total, std::function<void()> begin) override {
    events.push_back(Join("force ", total));
    // The forced download stays where it is until the test calls this.
    begin_force = std::move(begin);
  }
  void SetUpdateInfo(int64_t total, DoBegin begin, std::function<void(bool)> pause,
                     std::function<void()> stop) override {
    events.push_back(Join("update ", total));
    do_begin = std::move(begin);
    do_pause = std::move(pause);
    do_stop = std::move(stop);
  }
  void UpdateDownloadProgress(int64_t bytes) override { progress = bytes; }
  void OnGotRemoteBundleMapInfo(const std::string&) override {}
  void OnNetworkError(NetErrorType type, const std::string& name, const std::string& info,
                      std::function<void()> retry) override {
    // The two recording kinds leave no event, and the error and retry callback of an earlier
    // failure stay as they were.
    if (type == NetErrorType::RecordingLog || type == NetErrorType::RecordingLogMore) return;
    const char* what = type == NetErrorType::QuitGame           ? "map"
                       : type == NetErrorType::DownBundleForUse ? "urgent"
                                                                : "update";
    // Just the part after the last slash is kept, so "x/y/p1" becomes "p1". Without a slash rfind
    // gives npos, npos + 1 is 0, and the whole name remains.
    events.push_back(Join("error: ", what, " ", name.substr(name.rfind('/') + 1)));
    error = info;
    do_retry = std::move(retry);
  }
  void OnBeginDownload() override { events.push_back("begin"); }
  void OnDownloadCompleted() override { events.push_back("completed"); }
  void OnForceDownloadCompleted() override { events.push_back("forced"); }
  void OnWaiting(double seconds) override { still = seconds; }
  void OnWaitOver() override { still.reset(); }

  // Empties the list as well, so the next call returns only newer events.
  std::vector<std::string> Take() { return std::exchange(events, {}); }

  std::vector<std::string> events;
  std::string error;
  int64_t progress = 0;
  std::optional<double> still;  // seconds since the last byte of what the game waits for
  std::function<void()> begin_force, do_stop, do_retry;
  std::function<void(bool)> do_pause;
  DoBegin do_begin;
};

}  // namespace game
