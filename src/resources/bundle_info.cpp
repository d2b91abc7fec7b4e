/*
 * Opens a package file once for all who ask meanwhile: BeginLoad collects their sources in
 * waiting_, and Open answers them with this bundle or null. Unload during the opening sets
 * called_off_, which makes Open discard the package when it arrives, unless another BeginLoad has
 * cleared the flag by then.
 */
#include "resources/bundle_info.h"

namespace game {

EngineAssetBundle::~EngineAssetBundle() {
  for (const auto& source : std::exchange(waiting_, {})) source->Abandon();
}

void EngineAssetBundle::BeginLoad(Shared<Source> source) {
  IsDowning = false;
  if (ab_) {
    source->TrySetResult(this);
    return;
  }
  called_off_ = false;
  waiting_.push_back(std::move(source));
  if (std::exchange(is_loading_, true)) return;
  Open();
}

KXTask<> EngineAssetBundle::Open() {
  const KXTask<Shared<ContentPackage>> opening = platform_.OpenPackage(info_.Path);
  const Shared<ContentPackage> package = co_await opening;
  is_loading_ = false;
  is_broken_ = !package;
  if (!called_off_) {
    ab_ = package;
  } else if (package) {
    package->Unload(true);
  }
  EngineAssetBundle* loaded = ab_ ? this : nullptr;
  // The list is emptied first, so a request made by an awakened waiter does not change the list
  // being walked.
  for (const auto& source : std::exchange(waiting_, {})) source->TrySetResult(loaded);
}

KXTask<Ref<Asset>> EngineAssetBundle::LoadAsset(std::string_view name) const {
  if (!ab_) throw GameError(Join(info_.Name(), " is not loaded yet, and neither is its asset ", name));
  return ab_->LoadAsset(name);
}

void EngineAssetBundle::Unload(bool with_assets) {
  called_off_ = true;
  if (ab_) std::exchange(ab_, nullptr)->Unload(with_assets);
}

}  // namespace game
