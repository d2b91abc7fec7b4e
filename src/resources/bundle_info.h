#pragma once

#include <memory>
#include <string>
#include <vector>

#include "resources/bundle_map.h"
#include "resources/content_platform.h"

namespace game {

class IAssetRepository;

// What a repository knows of one package or raw file. The repository owns it for the whole run.
struct BundleInfo {
  BundleInfo(std::shared_ptr<const BundleMapItem> item, const std::string& folder,
             IAssetRepository& repository)
      : Item(std::move(item)), Path(folder + "/" + Item->FinalName), Repository(&repository) {}

  const std::string& Name() const { return Item->Name; }
  int32_t Size() const { return Item->Size; }
  const std::vector<std::string>& Files() const { return Item->Assets; }
  const std::vector<std::string>& DependsOn() const { return Item->Dependencies; }

  std::shared_ptr<const BundleMapItem> Item;
  std::string Path;
  IAssetRepository* Repository;
  bool BundlePersistent = false;  // never release this package
  bool AssetPersistent = false;   // never release its assets
  bool IsDependency = false;      // another cached package has needed this one
  bool CanForceRelease = false;   // the regular collection considers only these
};

// The package file of one record: closed, being opened, or open.
class EngineAssetBundle : public Object {
 public:
  using Source = KXTaskCompletionSource<EngineAssetBundle*>;

  EngineAssetBundle(BundleInfo& info, ContentPlatform& platform) : info_(info), platform_(platform) {}
  ~EngineAssetBundle() override;

  BundleInfo& Info() const { return info_; }
  bool IsLoaded() const { return bool(ab_); }
  bool IsBroken() const { return is_broken_; }  // the last load found no package in the file
  ContentPackage& Ab() const { return *ab_; }

  // Completes the source with this bundle once it is open, with null if the file is no package. A load that
  // has outlived its scene serves the next request.
  void BeginLoad(Shared<Source> source);
  // Throws GameError while the package is not open.
  KXTask<Ref<Asset>> LoadAsset(std::string_view name) const;
  // Also calls off a load under way, which then ends with null.
  void Unload(bool with_assets);

  bool IsDowning = false;  // the file is being downloaded before it can be opened

 private:
  KXTask<> Open();

  BundleInfo& info_;
  ContentPlatform& platform_;
  Shared<ContentPackage> ab_;
  std::vector<Shared<Source>> waiting_;
  bool is_loading_ = false;
  bool called_off_ = false;
  bool is_broken_ = false;
};

}  // namespace game
