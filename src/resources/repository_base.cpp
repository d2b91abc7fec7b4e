/*
 * Answers lookups of assets, packages and raw files, and passes loads on to packages and the
 * platform. RegiestBundleMap must run first: it puts the records into deques and rebuilds three
 * maps that point at them. An asset name leads to a BundleInfo, whose package name then leads to
 * the EngineAssetBundle to load.
 */
#include "resources/repository_base.h"

#include <filesystem>

namespace game {
namespace {

template <class T>
T* FindIn(const std::unordered_map<std::string_view, T*>& map, std::string_view name) {
  const auto found = map.find(name);
  return found == map.end() ? nullptr : found->second;
}

}  // namespace

// The path is joined before `folder` is moved from, because bundlemap_path_ is declared ahead of
// folder_.
BaseAssetRepository::BaseAssetRepository(ContentPlatform& platform, std::string folder,
                                         std::string_view map_file_name)
    : platform_(platform), bundlemap_path_(Join(folder, "/", map_file_name)), folder_(std::move(folder)) {}

EngineAssetBundle* BaseAssetRepository::FindBundle(std::string_view name) const {
  return FindIn(bundle_map_, name);
}

BundleInfo* BaseAssetRepository::FindRawFile(std::string_view name) const {
  return FindIn(raw_file_mapping_, name);
}

AssetEntry* BaseAssetRepository::FindAsset(std::string_view asset_name) {
  const auto found = bundle_file_map_.find(asset_name);
  return found == bundle_file_map_.end() ? nullptr : &found->second;
}

// A package wins over a raw file of the same name.
BundleInfo* BaseAssetRepository::GetBundleInfoByName(std::string_view bundle_name) {
  const EngineAssetBundle* bundle = FindBundle(bundle_name);
  return bundle ? &bundle->Info() : FindRawFile(bundle_name);
}

std::string BaseAssetRepository::GetRawFilePath(std::string_view file_name) {
  const BundleInfo* file = FindRawFile(file_name);
  return file ? file->Path : "";
}

// The files are already here, so the full size counts as downloaded.
int32_t BaseAssetRepository::GetBundleDownloadedBytes(std::string_view bundle_name) {
  const BundleInfo* info = GetBundleInfoByName(bundle_name);
  return info ? info->Size() : 0;
}

KXTask<EngineAssetBundle*> BaseAssetRepository::LoadAssetbundle(std::string_view bundle_name) {
  EngineAssetBundle* bundle = FindBundle(bundle_name);
  if (!bundle) return nullptr;
  const auto source = MakeShared<EngineAssetBundle::Source>();
  bundle->BeginLoad(source);
  return source->Task();
}

void BaseAssetRepository::SetAssetBundleInvalid(std::string_view bundle_name) {
  EngineAssetBundle* bundle = FindBundle(bundle_name);
  if (bundle && bundle->IsLoaded()) bundle->Unload(true);
}

void BaseAssetRepository::Dispose() {
  for (EngineAssetBundle& bundle : bundles_) bundle.Unload(true);
}

// The platform gets the bare scene name: "a/b/Main.unity" becomes "Main".
KXTask<> BaseAssetRepository::LoadScene(std::string_view name, bool additive) {
  if (!scene_load_.IsCompleted())
    return KXTask<>::FromException(
        std::make_exception_ptr(GameError("the scene before is still being loaded")));
  // A new float for each load, so that a late write for an earlier scene cannot disturb this one.
  scene_progress_ = std::make_shared<float>(0.0f);
  scene_load_ = platform_.LoadScene(std::filesystem::path(name).stem().string(), additive, scene_progress_);
  return scene_load_;
}

std::vector<BundleInfo*> BaseAssetRepository::RegiestBundleMap(const BundleMap& map,
                                                               const std::string& folder) {
  std::vector<BundleInfo*> registered;
  bundle_file_map_.clear();
  raw_file_mapping_.clear();
  bundle_map_.clear();
  size_t assets = 0;
  for (const auto& item : map.Bundles()) assets += item->Assets.size();
  bundle_file_map_.reserve(assets);
  bundle_map_.reserve(map.Bundles().size());
  for (const auto& item : map.Bundles()) {
    // A deque leaves its elements in place when it grows at the end, so the pointers and string
    // views taken below stay valid.
    BundleInfo& info = infos_.emplace_back(item, folder, *this);
    registered.push_back(&info);
    if (item->IsRaw) {
      raw_file_mapping_[info.Name()] = &info;
      continue;
    }
    // Assigning also drops the Loaded reference of an earlier entry with the same asset name.
    for (const std::string& asset : info.Files()) bundle_file_map_[asset] = {&info};
    bundle_map_[info.Name()] = &bundles_.emplace_back(info, platform_);
  }
  return registered;
}

}  // namespace game
