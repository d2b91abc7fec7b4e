/*
 * Fetches assets by name for one user at a time and keeps the count of loads and releases even.
 * Ask starts a request, Take receives its result, and Drop gives back what is in use.
 */
#include "shell/asset_provider.h"

#include "engine/package.h"
#include "shell/wanted_load.h"

namespace game {

KXTask<Ref<Asset>> AssetProvider::Load(const std::string& name, const ClassInfo& type, LoadPriority) {
  return Package::Find(name, type);
}

void AssetUse::Ask(const std::string& name, Arrived arrived, LoadPriority priority) {
  Cancel();
  // Answered from what is held, without a second Load that would need a second Release.
  if (Holds(name)) {
    arrived(held_);
    return;
  }
  auto request = MakeShared<Request>();
  request->name = name;
  request->type = &type_;
  request->user = this;
  request->arrived = std::move(arrived);
  waiting_ = request;
  // A finished null task, which stays in place if Load throws, so that `arrived` still runs.
  KXTask<Ref<Asset>> task = Ref<Asset>();
  Guarded(name, [&] {
    task = WhileWanted(AssetProvider::Get().Load(name, type_, priority),
                       [request] { return request->user && request->arrived.Alive(); });
  });
  task.OnCompleted([request, task] {
    Ref<Asset> asset;
    Guarded(request->name, [&] { asset = task.GetResult(); });
    Take(*request, asset);
  });
}

void AssetUse::Take(const Request& request, const Ref<Asset>& asset) {
  AssetUse* user = request.user;
  // Nobody wants it any more, but it was loaded, so it is released here.
  if (!user || !request.arrived.Alive()) {
    if (asset) AssetProvider::Get().Release(request.name, *request.type);
    return;
  }
  // Emptied before Drop and the callback, so that Drop cancels nothing and `arrived` may call Ask
  // again.
  const Shared<Request> done = std::move(user->waiting_);
  if (asset) {
    user->Drop();
    user->held_name_ = done->name;
    user->held_ = asset;
  }
  done->arrived(asset);
}

void AssetUse::Cancel() {
  if (const Shared<Request> waiting = std::exchange(waiting_, nullptr)) waiting->user = nullptr;
}

void AssetUse::Drop() {
  Cancel();
  if (held_name_.empty()) return;
  AssetProvider::Get().Release(std::exchange(held_name_, ""), type_);
  held_ = nullptr;
}

// A request that `other` still waits for stays with `other`.
void AssetUse::TakeFrom(AssetUse& other) {
  Drop();
  held_name_ = std::exchange(other.held_name_, "");
  held_ = std::exchange(other.held_, nullptr);
}

}  // namespace game
