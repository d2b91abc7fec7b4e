/*
 * Compares the server's map with the local one, registers only what differs, and downloads it.
 * SynchronizeResource fills sync_ with the files still needed; the handler then starts background
 * downloads, which end in OnFileComplete. LoadFile brings in a package that the game asks for,
 * trying again until its file is sound, and shares completed_files_ and sync_ with the background
 * path. Update must run each frame: it drives the loader, wakes resting loads and reports waiting.
 * Once retired_ is set, loads end with null and synchronisation stops, so code that resumes after
 * an await checks it first.
 */
#include "resources/repository_remote.h"

#include "core/digest.h"
#include "core/file_checker.h"
#include "engine/files.h"
#include "engine/scene/world.h"
#include "resources/manager.h"
#include "resources/util/real_time.h"

namespace game {
namespace {

constexpr double kRestAfterFailure = 30;  // seconds until background downloads go on by themselves
constexpr double kRetryDelay = 5;         // the same for a package that the game waits for

}  // namespace

// The loader and the record take their paths from config_, which is declared before them; `config`
// has been moved from by then.
RemoteAssetRepository::RemoteAssetRepository(RemoteAssetRepositoryConfig config, KXResourceManager& manager)
    : BaseAssetRepository(manager.Platform(), config.LocalPath, config.LocalBundlemapFileName),
      config_(std::move(config)),
      manager_(manager),
      web_res_loader_(config_.DownloadPath + "/downloading"),
      record_(config_.DownloadPath) {
  web_res_loader_.UpdateDownLoadProgress = [this](int64_t bytes) {
    if (handler_) handler_->UpdateDownloadProgress(bytes);
  };
  web_res_loader_.OnNetworkError = [this](NetErrorType type, const std::string& name,
                                          const std::string& info) {
    if (handler_) handler_->OnNetworkError(type, name, info, nullptr);
  };
}

KXTask<> RemoteAssetRepository::SynchronizeResource(IRemoteSyncHandler& handler) {
  if (retired_) co_return;
  // Started stays set until all files have come, the synchronisation fails, or the repository
  // retires.
  if (sync_.Started) {
    LogError("Synchronization already started");
    co_return;
  }
  handler_ = &handler;
  sync_ = {};
  sync_.Started = true;
  // Emptied as it is taken, so a retry after a failure asks the server.
  std::string server_text = std::exchange(config_.LastRemoteBundleMap, "");
  if (server_text.empty()) {
    HttpRequest request = {.url = config_.RemoteURL + "/" + config_.RemoteBundlemapName,
                           .timeout = static_cast<double>(config_.TimeOut)};
    if (!config_.RemoteHost.empty()) request.headers.emplace_back("Host", config_.RemoteHost);
    const std::string address = request.url;
    const KXTask<HttpReply> answer = Http::Current().Fetch(std::move(request));
    const HttpReply reply = co_await answer;
    // Retire may have run during the wait and set handler_ to null.
    if (retired_) co_return;
    if (!reply.Ok() || reply.body.empty()) {
      FailSynchronization(address, reply.Ok() ? "the map is empty" : reply.message);
      co_return;
    }
    server_text = reply.body;
  }
  std::string problem;
  try {
    // With NoLocal the local text is empty but present, so every entry of the server counts as
    // new.
    const auto local_text = config_.NoLocal ? std::string() : ReadText(bundlemap_path_);
    if (!config_.NoLocal && (!local_text || local_text->empty()))
      throw GameError(Join("cannot read ", bundlemap_path_));
    Compare(server_text, *local_text);
  } catch (const std::exception& error) {
    problem = error.what();
  }
  if (!problem.empty()) FailSynchronization("", problem);
}

// sync_ is reset first, or the retry would be turned away as already started. The retry keeps its
// own copy of the handler, since handler_ may be null by the time it is called.
void RemoteAssetRepository::FailSynchronization(const std::string& name, const std::string& info) {
  sync_ = {};
  handler_->OnNetworkError(NetErrorType::QuitGame, name, info,
                           [this, handler = handler_] { SynchronizeResource(*handler); });
}

// Sorts the server's entries into unchanged, changed and new. Suppose A is unchanged, B (100
// bytes) is changed and C (50 bytes) is new: B and C are served, and only B is forced. If C is
// already complete on disk, total_size is 150, need_size 100 and force_size 100, and 50 of 150
// bytes are reported as downloaded.
void RemoteAssetRepository::Compare(const std::string& server_text, const std::string& local_text) {
  BundleMap server, local, served;
  server.ReadFrom(server_text);
  if (server.Bundles().empty()) throw GameError("the map is empty");
  if (!server.IsWhole()) throw GameError("the map ends early");
  local.ReadFrom(local_text, BundleMap::Lists::Skip);
  std::unordered_set<std::string_view> changed;
  for (const auto& item : server.Bundles()) {
    const BundleMapItem* own = local.BundleMapItemFromName(item->Name);
    // Not registered here, so FindAsset and FindBundle do not know it and the content in the
    // application can serve it.
    if (own && own->FinalName == item->FinalName && own->MD5 == item->MD5) continue;
    if (served.BundleMapItemFromName(item->Name))
      throw GameError(item->Name + " is twice in the server's map");
    if (own) changed.insert(item->Name);
    served.Add(item);
  }

  record_.Load();
  // The pointers in it belong to records that are about to be replaced.
  completed_files_.clear();
  DeleteUnlisted(served);
  int64_t total_size = 0, need_size = 0, force_size = 0;
  for (const BundleInfo* info : RegiestBundleMap(served, config_.DownloadPath)) {
    total_size += info->Size();
    if (IsFileComplete(*info)) continue;
    DeleteFile(info->Path);
    need_size += info->Size();
    sync_.UpdatingMap.Set(info->Name(), info);
    if (!changed.contains(info->Name())) continue;
    force_size += info->Size();
    sync_.ForceUpdatingSet.insert(info->Name());
  }
  // Older repositories give way only now that the new map has been parsed and registered; a
  // failure before this point leaves them working. The loop walks a copy of the manager's list.
  for (IAssetRepository* other : std::vector(manager_.AssetRepositories())) {
    auto* older = dynamic_cast<RemoteAssetRepository*>(other);
    if (older && older->Id() < Id() && older->config_.DownloadPath == config_.DownloadPath) older->Retire();
  }

  handler_->ReportDownloadSize(total_size - need_size, total_size);
  handler_->OnGotRemoteBundleMapInfo(server_text);
  if (force_size < 1) {
    // Set before the call, so that GoGetWebResEnd does not report it a second time.
    sync_.ForceReported = true;
    handler_->OnForceDownloadCompleted();
  } else {
    handler_->ShowForceUpdate(force_size, [this] { GoGetWebResFromServerForce(); });
  }
  handler_->SetUpdateInfo(
      need_size, [this](const auto* names) { GoGetWebResFromServer(names); },
      [this](bool pause) { Pause(pause); }, [this] { DoStop(); });
}

// Files of earlier contents that the server no longer lists. Only those that were downloaded here.
void RemoteAssetRepository::DeleteUnlisted(const BundleMap& served) {
  std::unordered_set<std::string_view> listed;
  for (const auto& item : served.Bundles()) listed.insert(item->FinalName);
  // Names are copied out first, because Erase changes the record that the loop above walks.
  std::vector<std::string> unlisted;
  for (const auto& [file, digest] : record_.Digests()) {
    if (!listed.contains(file)) unlisted.push_back(file);
  }
  for (const std::string& file : unlisted) {
    // A recorded name that leads out of the folder loses its record, but no file is deleted for
    // it.
    if (StaysInFolder(file)) DeleteFile(config_.DownloadPath + "/" + file);
    record_.Erase(file);
  }
  if (!unlisted.empty()) record_.Save();
  std::error_code ignored;
  std::filesystem::remove_all(config_.DownloadPath + "/downloading", ignored);
}

// The order matters. Clearing awaited_ and telling of it while handler_ is still set lets the
// handler hear that the wait is over. Loads that are resumed by the last two calls already find
// retired_ set and give up. Their BundleInfo references stay valid, since registering an empty map
// keeps the old records.
void RemoteAssetRepository::Retire() {
  retired_ = true;
  awaited_.clear();
  TellOfWait();
  handler_ = nullptr;
  sync_ = {};
  RegiestBundleMap({}, config_.DownloadPath);
  web_res_loader_.Abort();
  WakeSleepers();
}

void RemoteAssetRepository::WakeSleepers() {
  // The list is emptied before anyone wakes, since a resumed load may add a new sleeper.
  for (const Sleeper& sleeper : std::exchange(sleepers_, {})) sleeper.Wake->TrySetResult();
}

void RemoteAssetRepository::CollectDependencies(std::unordered_set<std::string>& names,
                                                const std::string& name) const {
  // Asks the manager, so dependencies are followed through the packages of other repositories too.
  const BundleInfo* info = manager_.GetBundleInfoByName(name);
  if (!info) return;
  for (const std::string& needed : info->DependsOn()) {
    // Only a name that is new to the set is followed, which ends cycles: if A needs B and B needs
    // A, the second visit to A stops.
    if (names.insert(needed).second) CollectDependencies(names, needed);
  }
}

// Null asks for everything; a set without names queues nothing.
void RemoteAssetRepository::GoGetWebResFromServer(const std::unordered_set<std::string>* bundle_names) {
  Pause(false);
  std::unordered_set<std::string> wanted;
  if (bundle_names) {
    wanted = *bundle_names;
    // Walks the caller's set, not `wanted`, which grows meanwhile.
    for (const std::string& name : *bundle_names) CollectDependencies(wanted, name);
  }
  sync_.Begun = true;
  if (!sync_.UpdatingMap.Empty()) handler_->OnBeginDownload();
  for (const auto& [name, info] : sync_.UpdatingMap) {
    if (!bundle_names || wanted.contains(name)) AddLoader(*info);
  }
  // With nothing left to download, this reports completion at once.
  GoGetWebResEnd();
}

void RemoteAssetRepository::GoGetWebResFromServerForce() {
  Pause(false);
  sync_.Begun = true;
  for (const auto& [name, info] : sync_.UpdatingMap) {
    if (sync_.ForceUpdatingSet.contains(name)) AddLoader(*info);
  }
  GoGetWebResEnd();
}

// Either value also ends the rest after a failure, so Pause(false) resumes downloads immediately.
void RemoteAssetRepository::Pause(bool pause) {
  is_paused_ = pause;
  paused_until_ = 0;
}

WebFile RemoteAssetRepository::FileOf(const BundleInfo& info, const std::string& remote_name) const {
  return {info.Name(),        info.Size(), config_.RemoteURL + "/" + remote_name,
          config_.RemoteHost, info.Path,   info.Item->MD5};
}

void RemoteAssetRepository::AddLoader(const BundleInfo& info) {
  if (web_res_loader_.Has(info.Name())) return;
  const auto completed = [this](const std::string& name, const std::string& error) {
    OnGetWebRes(name, error);
  };
  web_res_loader_.AddWebResourceLoader(FileOf(info, info.Item->FinalName), completed, false);
}

// Result of a background download. A name no longer in UpdatingMap was finished another way or
// belongs to an ended synchronisation, and is ignored.
void RemoteAssetRepository::OnGetWebRes(const std::string& name, const std::string& error) {
  const auto* waiting = sync_.UpdatingMap.Find(name);
  if (retired_ || !waiting) return;
  const BundleInfo& info = **waiting;
  if (error.empty()) return OnFileComplete(info);
  // The other files wait as well: most likely the connection is lost.
  paused_until_ = RealTime() + kRestAfterFailure;
  // Queued again, so that it is retried after the rest without the handler doing anything.
  AddLoader(info);
  handler_->OnNetworkError(NetErrorType::DownBundleInfo, name, error, [this] { Pause(false); });
}

// Both download paths end here. The file counts as sound from now on, so IsFileSound does not read
// it through again.
void RemoteAssetRepository::OnFileComplete(const BundleInfo& info) {
  record_.Set(info.Item->FinalName, info.Item->MD5);
  completed_files_.insert(&info);
  sound_files_.insert(&info);
  sync_.UpdatingMap.Erase(info.Name());
  sync_.ForceUpdatingSet.erase(info.Name());
  GoGetWebResEnd();
}

// Reports the two milestones. If B is forced and C is not, the end of B brings
// OnForceDownloadCompleted and the end of C OnDownloadCompleted. Without Begun, files fetched only
// because the game needed them do not end the synchronisation.
void RemoteAssetRepository::GoGetWebResEnd() {
  if (!sync_.Started) return;
  if (sync_.ForceUpdatingSet.empty() && !std::exchange(sync_.ForceReported, true))
    handler_->OnForceDownloadCompleted();
  if (!sync_.Begun || !sync_.UpdatingMap.Empty()) return;
  // Reset before the call, so that the handler may start another synchronisation from within it.
  sync_ = {};
  handler_->OnDownloadCompleted();
}

bool RemoteAssetRepository::IsFileComplete(const BundleInfo& info) {
  const bool complete = FileExists(info.Path) && FileSize(info.Path) == info.Size() &&
                        !record_.Differs(info.Item->FinalName, info.Item->MD5);
  if (complete) {
    completed_files_.insert(&info);
  } else {
    completed_files_.erase(&info);
  }
  return complete;
}

// The device may have damaged a file since it was downloaded, so each is read through before its first use.
bool RemoteAssetRepository::IsFileSound(const BundleInfo& info) {
  if (!IsFileComplete(info)) return false;
  // A second request finds the entry and skips the costly read. The entry goes in before the check
  // and is taken out again if the digest does not match.
  if (!sound_files_.insert(&info).second) return true;
  const std::string& digest = info.Item->MD5;
  // An entry whose digest does not have the form of an MD5 cannot be compared, and is accepted by
  // size and record alone.
  if (!IsMd5(digest) || FileChecker::Equals(info.Path, digest)) return true;
  LogWarning(info.Name(), " is damaged and will be downloaded anew");
  sound_files_.erase(&info);
  completed_files_.erase(&info);
  return false;
}

KXTask<EngineAssetBundle*> RemoteAssetRepository::LoadAssetbundle(std::string_view bundle_name) {
  EngineAssetBundle* bundle = FindBundle(bundle_name);
  if (!bundle) return nullptr;
  return LoadFile(*bundle);
}

// Tries until the file is there. Only the end of the scene, or newer content, ends the wait before.
KXTask<EngineAssetBundle*> RemoteAssetRepository::LoadFile(EngineAssetBundle& bundle) {
  const BundleInfo& info = bundle.Info();
  // TryLeaveScene raises the counter, so a different value later means that the asking scene is
  // gone.
  const int scene = scenes_left_;
  // Tested before the scene is, so a file that arrived after all is still opened.
  while (!IsFileSound(info)) {
    if (retired_ || scene != scenes_left_) {
      LogInfo("nobody waits for ", info.Name(), " any more");
      // A load from the present scene may be waiting for the same package; the flag then stays.
      if (!awaited_.contains(&info)) bundle.IsDowning = false;
      // The background synchronisation still needs the file, so it goes back to the queue.
      if (sync_.Begun && sync_.UpdatingMap.Has(info.Name())) AddLoader(info);
      co_return nullptr;
    }
    bundle.IsDowning = true;
    awaited_.insert(&info);
    const KXTask<std::string> download = Download(info);
    const std::string error = co_await download;
    if (error.empty()) {
      // Several loads can wait for one file; the first to resume records it, and the others find
      // it in completed_files_.
      if (!completed_files_.contains(&info)) OnFileComplete(info);
    } else if (!retired_ && scene == scenes_left_) {
      const KXTask<> rest = RestBeforeRetry(info.Name(), error);
      co_await rest;
    }
  }
  awaited_.erase(&info);
  const auto opening = MakeShared<EngineAssetBundle::Source>();
  bundle.BeginLoad(opening);
  const KXTask<EngineAssetBundle*> task = opening->Task();
  EngineAssetBundle* opened = co_await task;
  if (!opened && bundle.IsBroken()) {
    // Without the file IsFileComplete fails, which sends the next request through the download
    // loop.
    DeleteFile(info.Path);  // the next request downloads it anew
    completed_files_.erase(&info);
  }
  co_return opened;
}

// The result is the error text; an empty one means success.
KXTask<std::string> RemoteAssetRepository::Download(const BundleInfo& info) {
  if (retired_) return std::string("newer content has taken over");
  const KXTaskProducer<std::string> outcome;
  const auto completed = [outcome](const std::string&, const std::string& error) {
    outcome->TrySetResult(error);
  };
  const BundleMapItem& item = *info.Item;
  web_res_loader_.AddWebResourceLoader(
      FileOf(info, config_.ForceUseMD5NameOnRemote ? item.MD5 : item.FinalName), completed, true);
  return outcome->Task();
}

KXTask<> RemoteAssetRepository::RestBeforeRetry(const std::string& name, const std::string& error) {
  const KXTaskProducer<> wake;
  // Added before the handler is told, so that a retry called at once finds it. That retry wakes
  // all sleepers, not just this one.
  sleepers_.push_back({RealTime() + kRetryDelay, wake});
  if (handler_)
    handler_->OnNetworkError(NetErrorType::DownBundleForUse, name, error, [this] { WakeSleepers(); });
  return wake->Task();
}

// tells_of_wait_ holds whether the previous call found a wait, which gives exactly one OnWaitOver
// when awaited_ becomes empty.
void RemoteAssetRepository::TellOfWait() {
  const bool waited = std::exchange(tells_of_wait_, !awaited_.empty());
  if (!handler_ || (awaited_.empty() && !waited)) return;
  if (awaited_.empty()) return handler_->OnWaitOver();
  int64_t bytes = 0;
  for (const BundleInfo* info : awaited_)
    bytes += std::max<int64_t>(web_res_loader_.GetDownloadBytes(info->Name()), 0);
  // The clock restarts when a wait begins or the sum grows. With 100 bytes in two calls running,
  // the reported time goes on; at 150 it returns to about zero. A sum that shrinks, as when a
  // package leaves awaited_, only becomes the new base.
  if (std::exchange(awaited_bytes_, bytes) < bytes || !waited) last_byte_ = RealTime();
  handler_->OnWaiting(RealTime() - last_byte_);
}

void RemoteAssetRepository::TryLeaveScene() {
  // Raised before the loader is told, so a load that resumes because of it already sees that its
  // scene has ended.
  ++scenes_left_;
  awaited_.clear();
  web_res_loader_.TryLeaveScene();
}

// Goes by completed_files_ without touching the disk. False for packages that this repository does
// not serve.
bool RemoteAssetRepository::NeedDownload(std::string_view bundle_name) {
  const EngineAssetBundle* bundle = FindBundle(bundle_name);
  return bundle && !completed_files_.contains(&bundle->Info());
}

bool RemoteAssetRepository::IsAssetbundleInDowning(std::string_view bundle_name) {
  const EngineAssetBundle* bundle = FindBundle(bundle_name);
  return bundle && bundle->IsDowning;
}

int32_t RemoteAssetRepository::GetBundleDownloadedBytes(std::string_view bundle_name) {
  const int64_t bytes = web_res_loader_.GetDownloadBytes(bundle_name);
  // A negative count means that the loader has no figure for the name. Larger ones are capped:
  // 3000000000 becomes 2147483647.
  if (bytes >= 0) return static_cast<int32_t>(std::min<int64_t>(bytes, INT32_MAX));
  const BundleInfo* info = GetBundleInfoByName(bundle_name);
  return info && completed_files_.contains(info) ? info->Size() : 0;
}

void RemoteAssetRepository::Update() {
  for (size_t i = 0; i < sleepers_.size();) {
    if (sleepers_[i].Until > RealTime()) {
      ++i;
      continue;
    }
    const Sleeper sleeper = std::move(sleepers_[i]);
    // Removed before waking, since the resumed load may add to sleepers_. The index stays, because
    // the next element has moved into this place.
    sleepers_.erase(sleepers_.begin() + static_cast<std::ptrdiff_t>(i));
    sleeper.Wake->TrySetResult();
  }
  web_res_loader_.Update(!is_paused_ && RealTime() >= paused_until_);
  // After the loader's turn, so that bytes which came in this frame count.
  TellOfWait();
}

}  // namespace game
