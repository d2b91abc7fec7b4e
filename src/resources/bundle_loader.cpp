/*
 * Loads packages after those they depend on, within limits for loads and downloads, and hands them
 * over in groups. A request starts at once if there is room; otherwise Update starts it, after
 * handing over what has ended, and finally looks for dependency cycles. Requests and handlers can
 * move or remove entries, so FindQueued looks them up afresh. Leaving a scene takes two steps:
 * TryOnLeaveScene gives a task that ends when no package is being opened, during which Update
 * starts nothing, and ClearOnLeaveScene then empties the queue.
 */
#include "resources/bundle_loader.h"

#include <algorithm>
#include <unordered_map>

#include "resources/util/cycles.h"

namespace game {
namespace {

bool IsDowning(const BundleLoadInfo& entry) {
  return entry.IsLoading && entry.Info->Repository->IsAssetbundleInDowning(entry.Info->Name());
}

// Downloads do not count as opening, so leaving a scene does not wait for them.
bool IsOpening(const BundleLoadInfo& entry) {
  return entry.IsLoading && !entry.Task.IsCompleted() && !IsDowning(entry);
}

bool NeedDownload(const BundleInfo& info) { return info.Repository->NeedDownload(info.Name()); }

}  // namespace

// A finished entry is marked Done in the queue, but its copy in finished_ is not. The copy is
// found until its handover, so files added to it still reach the handler.
BundleLoadInfo* AssetBundleLoader::FindQueued(const BundleInfo& info) {
  const auto matches = [&](const BundleLoadInfo& entry) { return entry.Info == &info && !entry.Done; };
  for (auto& group : finished_) {
    const auto found = std::find_if(group.begin(), group.end(), matches);
    if (found != group.end()) return &*found;
  }
  return queue_.Find(matches);
}

void AssetBundleLoader::AddBundleLoadInfo(BundleInfo& info, LoadPriority priority,
                                          std::string_view asset_name) {
  BundleLoadInfo* entry = FindQueued(info);
  const bool is_new = !entry;
  if (is_new) entry = &queue_.Add({.Info = &info, .Priority = priority});
  auto& files = entry->PendingFiles;
  if (!asset_name.empty() && std::find(files.begin(), files.end(), asset_name) == files.end())
    files.emplace_back(asset_name);
  if (!is_new) return Raise(*entry, priority);

  const bool download = NeedDownload(info);
  // During a walk of the queue nothing starts here; the entry stays queued for StartWaiting.
  if (queue_.Walking() || wait_leave_scene_ || loading_count_ >= MaxLoadingCount ||
      (download && downing_count_ >= MaxDowningCount)) {
    return;
  }
  // The place is taken before the dependencies are requested, so requests that come back to this
  // method see it as used. With room for two, A that needs B that needs C fills both places and C
  // waits. StartWaiting then counts only loads really begun, and C can start.
  ++loading_count_;
  if (download) ++downing_count_;
  RequestDependencies(info);
  entry = FindQueued(info);
  if (entry && DependenciesReady(*entry)) BeginLoad(*entry);
}

// What a package waits for becomes as urgent as itself.
void AssetBundleLoader::Raise(BundleLoadInfo& entry, LoadPriority priority) {
  // This also ends the recursion when packages depend on each other, since the priority is set
  // before going deeper.
  if (entry.Priority >= priority) return;
  entry.Priority = priority;
  queue_.SortAgain();
  for (const auto& [info, task] : entry.Dependencies) {
    BundleLoadInfo* needed = task.IsCompleted() ? nullptr : FindQueued(*info);
    if (needed) Raise(*needed, priority);
  }
}

void AssetBundleLoader::RequestDependencies(BundleInfo& info) {
  BundleLoadInfo* entry = FindQueued(info);
  // The flag is set before the requests go out, so a dependency that leads back to this package
  // does not request everything again.
  if (!entry || std::exchange(entry->DependenciesRequested, true)) return;
  const LoadPriority priority = entry->Priority;
  std::vector<BundleLoadInfo::Dependency> dependencies;
  for (const std::string& name : info.DependsOn()) {
    BundleInfo* needed = GetBundleInfoByName(name);
    // One that nobody knows does not hold the package back.
    if (!needed || needed == &info) continue;
    KXTask<> task = PreloadAssetBundle(name, priority);
    if (!task.IsCompleted()) dependencies.push_back({needed, std::move(task)});
  }
  look_for_cycles_ |= !dependencies.empty();
  entry = FindQueued(info);  // requests may have moved it
  if (entry) entry->Dependencies = std::move(dependencies);
}

bool AssetBundleLoader::DependenciesReady(BundleLoadInfo& entry) {
  // Completion is enough; how the dependency's load ended is not looked at here.
  std::erase_if(entry.Dependencies, [](const auto& dependency) { return dependency.Task.IsCompleted(); });
  return entry.DependenciesRequested && entry.Dependencies.empty();
}

void AssetBundleLoader::BeginLoad(BundleLoadInfo& entry) {
  entry.IsLoading = true;
  entry.Task = entry.Info->Repository->LoadAssetbundle(entry.Info->Name());
}

bool AssetBundleLoader::HasLoading() {
  return queue_.Find([](const BundleLoadInfo& entry) { return !entry.Done && IsOpening(entry); });
}

void AssetBundleLoader::Update(bool can_load_new) {
  if (wait_leave_scene_) {
    if (!HasLoading()) std::exchange(wait_leave_scene_, nullptr)->TrySetResult();
    return;
  }
  if (queue_.Count() == 0) {
    loading_count_ = downing_count_ = 0;
    return;
  }
  TakeFinished();
  HandOver();
  StartWaiting(can_load_new);
  if (std::exchange(look_for_cycles_, false)) StartCycles();
}

void AssetBundleLoader::TakeFinished() {
  queue_.Walk([&](BundleLoadInfo& entry) {
    if (!entry.Loaded() || entry.Done) return true;
    std::vector<BundleLoadInfo*> together = {&entry};
    // Members of a cycle go only together. If A has loaded and B has not, A waits for a later
    // Update; once both have, they form one group, and Done makes the walk skip the other member.
    if (entry.Cycle) {
      together.clear();
      queue_.ForEach([&](BundleLoadInfo& other) {
        if (other.Cycle == entry.Cycle) together.push_back(&other);
      });
      if (!std::all_of(together.begin(), together.end(), [](auto* other) { return other->Loaded(); }))
        return true;
    }
    auto& group = finished_.emplace_back();
    for (BundleLoadInfo* loaded : together) {
      group.push_back(*loaded);
      loaded->Done = true;
    }
    return true;
  });
}

void AssetBundleLoader::HandOver() {
  while (!finished_.empty()) {  // leaving the scene empties it
    // Taken out before the call, so a request from the handler for the same package makes a new
    // entry and the handler may clear finished_.
    const std::vector<BundleLoadInfo> group = std::move(finished_.front());
    finished_.erase(finished_.begin());
    // A finished package may have been the last thing outside a cycle that the cycle waited for.
    look_for_cycles_ = true;
    Guarded("loaded package", [&] { OnAssetbundleLoaded(group); });
  }
}

void AssetBundleLoader::StartWaiting(bool can_load_new) {
  loading_count_ = downing_count_ = 0;
  queue_.Walk([&](BundleLoadInfo& entry) {
    if (entry.IsLoading) {
      if (!entry.Task.IsCompleted()) ++loading_count_;
      if (IsDowning(entry)) ++downing_count_;
      return true;
    }
    // Comes before the checks for room, so dependencies are queued even while this package may not
    // start.
    RequestDependencies(*entry.Info);
    if (!DependenciesReady(entry) || !can_load_new || loading_count_ >= MaxLoadingCount) return true;
    if (NeedDownload(*entry.Info)) {
      if (downing_count_ >= MaxDowningCount) return true;
      ++downing_count_;
    }
    ++loading_count_;
    BeginLoad(entry);
    return true;
  });
}

// Packages that wait for each other in a cycle would wait for ever: once they wait for nothing else they all
// start, whatever the limits say.
void AssetBundleLoader::StartCycles() {
  std::vector<BundleLoadInfo*> entries;
  std::unordered_map<const BundleInfo*, size_t> places;
  queue_.ForEach([&](BundleLoadInfo& entry) {
    places.emplace(entry.Info, entries.size());
    entries.push_back(&entry);
  });
  std::vector<std::vector<size_t>> needs(entries.size());
  for (size_t i = 0; i < entries.size(); ++i) {
    // If A and B need each other, needs is {1} and {0}, and both start. If B also waits for C, its
    // list is {0, 2}, so the cycle stays closed to starting until C has ended. Entries that
    // already have a cycle number are loading and are not started twice.
    for (const auto& [info, task] : entries[i]->Dependencies) {
      const auto found = places.find(info);
      if (!task.IsCompleted() && found != places.end()) needs[i].push_back(found->second);
    }
  }
  for (const std::vector<size_t>& cycle : FindCycles(needs)) {
    const auto inside = [&](size_t i) { return std::find(cycle.begin(), cycle.end(), i) != cycle.end(); };
    const bool closed = std::all_of(cycle.begin(), cycle.end(), [&](size_t i) {
      return !entries[i]->Cycle && std::all_of(needs[i].begin(), needs[i].end(), inside);
    });
    if (!closed) continue;
    ++last_cycle_;
    for (const size_t i : cycle) {
      entries[i]->Cycle = last_cycle_;
      BeginLoad(*entries[i]);
    }
  }
}

KXTask<> AssetBundleLoader::TryOnLeaveScene() {
  // Marks loads that are still downloading or have already completed, so ClearOnLeaveScene does
  // not invalidate their packages. A load being opened now is not spared, even if it completes
  // during the wait.
  queue_.ForEach([](BundleLoadInfo& entry) { entry.Spared |= entry.IsLoading && !IsOpening(entry); });
  if (!HasLoading()) return {};
  if (!wait_leave_scene_) wait_leave_scene_ = MakeShared<KXTaskCompletionSource<>>();
  return wait_leave_scene_->Task();
}

void AssetBundleLoader::ClearOnLeaveScene() {
  if (wait_leave_scene_) std::exchange(wait_leave_scene_, nullptr)->Abandon();
  const auto close = [](const BundleLoadInfo& entry) {
    if (entry.IsLoading && !entry.Done && !entry.Spared)
      entry.Info->Repository->SetAssetBundleInvalid(entry.Info->Name());
  };
  // A finished load is skipped here because its queue entry is Done, and is dealt with through its
  // copy in finished_. Emptying finished_ also ends the loop in HandOver if this is called from a
  // handler.
  queue_.ForEach(close);
  for (const auto& group : std::exchange(finished_, {})) std::for_each(group.begin(), group.end(), close);
  queue_.Clear();
}

}  // namespace game
