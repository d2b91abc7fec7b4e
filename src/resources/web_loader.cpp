/*
 * Downloads files, checks them and moves them to their final place. WebResLoader::Update drives it
 * all: it starts loaders in list order, lets running ones look for stalls, takes out those that
 * ended, and only then calls listeners, since these may change the queue. Failures are handled on
 * two levels: a WebLoader repeats its own attempts, and once it ends with an error, retry_dic_
 * decides whether the file gets a new WebLoader or its callbacks get the error.
 */
#include "resources/web_loader.h"

#include <algorithm>

#include "core/digest.h"
#include "core/file_checker.h"
#include "engine/device.h"
#include "engine/files.h"
#include "engine/format.h"
#include "engine/scene/world.h"
#include "resources/util/real_time.h"

namespace game {
namespace {

using Config = DownLoaderInfoConfig;

// Seconds that a request may take. At 50 bytes a second a file of 1,000,000 bytes gets 20,000, or
// 300 if MaxTimeOut is 300.
double TimeOutFor(int32_t size) {
  if (Config::MinDownLoadSpeed < 1) return 20;
  const int32_t seconds = size / Config::MinDownLoadSpeed;
  return Config::MaxTimeOut >= 1 ? std::min(Config::MaxTimeOut, seconds) : seconds;
}

}  // namespace

WebLoader::WebLoader(WebFile file, std::string partial_path, const NetworkReport& report)
    : file_(std::move(file)),
      partial_path_(std::move(partial_path)),
      report_(report),
      timeout_(TimeOutFor(file_.Size)) {}

void WebLoader::StartLoad() {
  state_ = WebResLoaderState::Downing;
  progress_size_ = 0;
  stalled_since_ = -1;
  speed_sum_ = speed_count_ = 0;
  // What can't be kept shall not use up the player's data.
  if (Device::Current().FreeSpace() < file_.Size) return GiveUp("No Room!");
  HttpRequest request = {.url = file_.Url, .file = partial_path_, .timeout = timeout_};
  if (!file_.HostName.empty()) request.headers.emplace_back("Host", file_.HostName);
  // The callback holds a bare this, so the loader must keep its address while the transfer runs;
  // the list therefore holds pointers.
  transfer_ = Http::Current().Send(std::move(request),
                                   [this](const HttpReply& reply) { WebRequestCompleted(reply); });
}

// With a maximum of 3 the first two failures start attempts two and three, and the third ends the
// loader. Only here does down_error_ get a value, so it stays empty on success.
void WebLoader::RetryStartLoad() {
  DisposeWebRequest();
  if (++retries_ < Config::ReTryMaxCount) {
    StartLoad();
  } else {
    down_error_ = attempt_error_;
    state_ = WebResLoaderState::Over;
  }
}

void WebLoader::DisposeWebRequest() {
  if (transfer_) std::exchange(transfer_, nullptr)->Dispose();
}

void WebLoader::Update() {
  const double now = RealTime();
  const int64_t bytes = DownloadedBytes();
  if (bytes > file_.Size) return GiveUp("Size Not Fit!");
  if (now - last_check_ > 1) {
    last_check_ = now;
    // Measured from the last progress, not the last check, so slow but steady downloads survive:
    // at 2000 bytes a second the third check sees 6000 bytes, more than 5120, and the stall is
    // forgotten.
    if (bytes - progress_size_ > Config::DownMinSize) {
      progress_size_ = bytes;
      stalled_since_ = -1;
    } else if (stalled_since_ < 0) {
      stalled_since_ = now;
    } else if (now - stalled_since_ > Config::DownMinSizeCheckTime) {
      report_(NetErrorType::RecordingLog, file_.Name,
              Format("ResUrl = {0} downloadSize = {1} DownSpeed = {2} KB Logic TimeOut!", file_.Url,
                     progress_size_, DownloadSpeed()));
      return GiveUp("Logic TimeOut!");
    }
  }
  if (now - last_speed_check_ > 0.01) {
    last_speed_check_ = now;
    speed_sum_ += bytes - progress_size_;
    ++speed_count_;
  }
}

// Only marks the loader; the next attempt starts when WebResLoader::Update comes to it again.
void WebLoader::GiveUp(std::string_view error) {
  DisposeWebRequest();
  attempt_error_ = error;
  state_ = WebResLoaderState::Retry;
}

// Without a sample the file's size in whole kilobytes is used, and 0 becomes 1: 3000 bytes give 2,
// 500 bytes give 1.
float WebLoader::DownloadSpeed() const {
  const float speed = speed_count_ == 0
                          ? static_cast<float>(file_.Size / 1024)
                          : static_cast<float>(speed_sum_ >> 10) / static_cast<float>(speed_count_);
  return speed == 0 ? 1 : speed;
}

void WebLoader::WebRequestCompleted(const HttpReply& reply) {
  // An empty error means success here, so a failure without a message needs a text.
  attempt_error_ = reply.Ok() ? TakeFile() : reply.message.empty() ? "no answer" : reply.message;
  state_ = attempt_error_.empty() ? WebResLoaderState::Over : WebResLoaderState::Retry;
}

// Gives the file its final name, or says what is wrong with it.
std::string WebLoader::TakeFile() const {
  // All checks come before the rename, so a file that fails one never gets the final name.
  if (!FileExists(partial_path_)) return "File Not Written!";
  std::error_code error;
  if (FileSize(partial_path_) != file_.Size) {
    DeleteFile(partial_path_);
    return "Size Not Fit!";
  }
  if (IsMd5(file_.Digest) && !FileChecker::Equals(partial_path_, file_.Digest)) {
    DeleteFile(partial_path_);
    return "Digest Not Fit!";
  }
  std::filesystem::create_directories(Path(file_.DownloadPath).parent_path(), error);
  // Overwrites the error of create_directories: a folder that couldn't be made shows up as a
  // failed rename.
  std::filesystem::rename(partial_path_, file_.DownloadPath, error);
  return error ? error.message() : "";
}

// The loaders refer to report_, and its lambda holds this, so the object must not be moved.
WebResLoader::WebResLoader(std::string partial_folder)
    : partial_folder_(std::move(partial_folder)),
      report_([this](NetErrorType type, const std::string& name, const std::string& info) {
        reports_.push_back({type, name, info});
      }) {}

void WebResLoader::SendReports() {
  // Taken out first, so that the walk doesn't depend on reports_ while listeners run.
  for (const auto& [type, name, info] : std::exchange(reports_, {})) {
    if (OnNetworkError) OnNetworkError(type, name, info);
  }
}

WebLoader* WebResLoader::Find(std::string_view name) const {
  const auto found = std::find_if(loader_list_.begin(), loader_list_.end(),
                                  [&](const auto& loader) { return loader->File().Name == name; });
  return found == loader_list_.end() ? nullptr : found->get();
}

void WebResLoader::AddWebResourceLoader(WebFile file, Completed completed, bool prioritize) {
  // Dropped before the callback is noted, so nobody is notified of such a request.
  if (file.Name.empty() || file.Url.empty()) return;
  if (completed) callbacks_[file.Name].push_back(std::move(completed));
  const auto retry = retry_dic_.find(file.Name);
  if (retry != retry_dic_.end()) retry->second.Prioritized |= prioritize;
  // A file that only waits in retry_dic_ is queued at once, without the rest of its delay; its
  // entry stays and keeps the count of failures.
  if (!Find(file.Name)) {
    Add(std::move(file), prioritize);
  } else if (prioritize) {
    const auto found = std::find_if(loader_list_.begin(), loader_list_.end(),
                                    [&](const auto& loader) { return loader->File().Name == file.Name; });
    (*found)->Prioritized = true;
    // Moves the loader to the front and keeps the order of the others: a, b, c becomes c, a, b.
    std::rotate(loader_list_.begin(), found, found + 1);
  }
}

void WebResLoader::Add(WebFile file, bool prioritize) {
  // The running number gives each loader its own partial file, also when the same file is queued
  // again.
  auto loader =
      std::make_unique<WebLoader>(std::move(file), Join(partial_folder_, "/", ++last_partial_), report_);
  loader->Prioritized = prioritize;
  loader_list_.insert(prioritize ? loader_list_.begin() : loader_list_.end(), std::move(loader));
}

void WebResLoader::Update(bool can_start_new) {
  if (loader_list_.empty() && retry_dic_.empty()) return;
  const bool had_loaders = !loader_list_.empty();
  int64_t downing_size = 0;
  int32_t active = 0;
  std::vector<std::unique_ptr<WebLoader>> ended;
  for (auto& loader : loader_list_) {
    if (active >= Config::MaxDownLoadCount) break;
    const bool may_start = can_start_new || loader->Prioritized;
    switch (loader->State()) {
      case WebResLoaderState::Wait:
        // Passed over without taking up a place, so a prioritized loader further back can still
        // start.
        if (!may_start) continue;
        loader->StartLoad();
        break;
      case WebResLoaderState::Retry:
        if (!may_start) continue;
        loader->RetryStartLoad();
        break;
      case WebResLoaderState::Downing: loader->Update(); break;
      case WebResLoaderState::Over: break;
    }
    if (loader->State() == WebResLoaderState::Over) {
      ended.push_back(std::move(loader));
    } else {
      ++active;
      downing_size += loader->DownloadedBytes();
    }
  }
  // The moved loaders left null entries that Find would follow, so these must go before any
  // callback runs.
  std::erase(loader_list_, nullptr);
  for (const auto& loader : ended) {
    // Added before the progress is reported, so a finished file doesn't drop out of the sum.
    if (loader->DownError().empty()) downloaded_size_ += loader->File().Size;
  }
  if (had_loaders && UpdateDownLoadProgress) UpdateDownLoadProgress(downloaded_size_ + downing_size);
  // A listener may ask for more.
  for (const auto& loader : ended) OnWebRequestEnd(*loader);
  QueueAgain();
  SendReports();
}

void WebResLoader::OnWebRequestEnd(const WebLoader& loader) {
  const WebFile& file = loader.File();
  const std::string& error = loader.DownError();
  if (error.empty()) {
    if (static_cast<float>(file.Size) > Config::RecordMoreSize) {
      report_(NetErrorType::RecordingLogMore, file.Name,
              Format("DownloadOver name = {0}  DownSpeed = {1} KB", file.Name, loader.DownloadSpeed()));
    }
    return Finish(file.Name, "");
  }
  report_(NetErrorType::RecordingLog, file.Name, "name = " + file.Name + " errorInfo = " + error + "  ");
  // The first failure makes the entry with the full count, and later ones lower it. With 3, the
  // file is queued again after failures one to three, and the fourth, at 0, is final.
  const auto [found, is_new] = retry_dic_.try_emplace(
      file.Name, RetryItem{file, Config::ReTryMaxCount, Config::ReTryDelayTime, loader.Prioritized});
  RetryItem& item = found->second;
  if (!is_new) --item.ReTryCount;
  if (item.ReTryCount >= 1) {
    report_(NetErrorType::RecordingLog, file.Name,
            Format("ReTryItem name = {0}  ReTryCount = {1} DownSpeed = {2} KB", file.Name, item.ReTryCount,
                   loader.DownloadSpeed()));
    return;
  }
  report_(NetErrorType::RecordingLog, file.Name,
          Format("ReTryItem name = {0}  DownSpeed = {1} KB Remove this Item, retry over ", file.Name,
                 loader.DownloadSpeed()));
  Finish(file.Name, error);
}

void WebResLoader::Finish(const std::string& name, const std::string& error) {
  retry_dic_.erase(name);
  // The callbacks leave the map before they run, so one that asks for the same file again starts a
  // new list.
  const auto callbacks = callbacks_.extract(name);
  if (!callbacks) return;
  for (const Completed& completed : callbacks.mapped())
    Guarded("download", [&] { completed(callbacks.key(), error); });
}

void WebResLoader::QueueAgain() {
  const double passed = World::Current().Clock().real_delta;
  for (auto& [name, item] : retry_dic_) {
    item.DelayRetryTime -= passed;
    // The entry stays while the file loads again, so Find is needed to keep it from being queued
    // twice.
    if (item.DelayRetryTime < 0 && !Find(name)) Add(item.File, item.Prioritized);
  }
}

// The order matters: entries in retry_dic_ are kept if their loader is left, and callbacks if
// either is left. The other callbacks are dropped without a call, unlike in Abort.
void WebResLoader::Stop() {
  std::erase_if(loader_list_, [](const auto& loader) {
    return loader->State() == WebResLoaderState::Wait && !loader->Prioritized;
  });
  std::erase_if(retry_dic_, [&](const auto& item) { return !item.second.Prioritized && !Find(item.first); });
  std::erase_if(callbacks_, [&](const auto& waiting) {
    return !Find(waiting.first) && !retry_dic_.contains(waiting.first);
  });
}

void WebResLoader::Abort() {
  loader_list_.clear();
  retry_dic_.clear();
  // The names are copied first, since Finish takes entries out of callbacks_ and a callback may
  // add some.
  std::vector<std::string> names;
  for (const auto& [name, callbacks] : callbacks_) names.push_back(name);
  for (const std::string& name : names) Finish(name, "the download was ended");
}

void WebResLoader::TryLeaveScene() {
  for (const auto& loader : loader_list_) {
    // Only the mark goes, not the place in the list. Loaders that have started keep theirs.
    if (loader->State() == WebResLoaderState::Wait) loader->Prioritized = false;
  }
}

int64_t WebResLoader::GetDownloadBytes(std::string_view name) const {
  const WebLoader* loader = Find(name);
  // A complete loader counts until the next Update takes it out.
  const bool counts =
      loader && (loader->State() == WebResLoaderState::Downing || loader->State() == WebResLoaderState::Over);
  return counts ? loader->DownloadedBytes() : -1;
}

}  // namespace game
