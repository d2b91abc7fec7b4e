#pragma once

#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "engine/scene/node.h"
#include "shell/asset_provider.h"

namespace game {

class GameContent;
class IRemoteSyncHandler;

// The content as a whole: instances, preloads, scene changes and the version. A single asset is held most
// simply by an AssetUse. Templates may be named without ".prefab".
class ResourceManagerNew : public Object, public Singular<ResourceManagerNew> {
 public:
  explicit ResourceManagerNew(GameContent& content) : content_(content) {}
  static ResourceManagerNew& Instance() { return Current(); }

  // Null if there is none. Given back by ReleaseAsset with its full name.
  template <class T>
  KXTask<Ref<T>> GetAsset(std::string name, LoadPriority priority = LoadPriority::Default) {
    const KXTask<Ref<Asset>> loading = AssetProvider::Get().Load(name, ClassOf<T>(), priority);
    const Ref<Asset> asset = co_await loading;
    co_return asset.template As<T>();
  }
  KXTask<Ref<Node>> Instantiate(std::string_view name, LoadPriority priority = LoadPriority::Default,
                                bool frameLimit = false);
  KXTask<> PreloadAsset(std::string_view fullName, LoadPriority priority = LoadPriority::Default);
  KXTask<> PreloadAssetBundle(std::string_view name, LoadPriority priority = LoadPriority::Default);
  bool HasAsset(std::string_view fullName) const;
  bool IsDownloaded(std::string_view fullName) const;  // with all that it needs
  // Both ignore a name that the content lacks.
  void ReleaseAsset(std::string_view fullName);
  void ReleaseInstance(std::string_view name, const Ref<Node>& instance);
  static std::string GetAssetNameWithExt(std::string_view name, const ClassInfo& type);

  bool NoAssetLoading() const;  // no package is on its way
  bool HasLoading() const;      // a package, an asset or an instance is
  KXTask<> WaitForLoadCompletion();
  void Hurry();  // behind a loading screen: spends much of this frame on the loads under way
  void DoLeaveScene();
  void ForceGC();  // drops every package that nobody holds; not while loads are under way

  // The resource server.
  std::string remoteURL() const;
  std::string remoteBundlemapName() const;
  // Checks that the server has this branch and then synchronises with it; `failed` runs if it has not.
  void InitRemoteRepository(IRemoteSyncHandler& handler, Callback<> failed);
  const std::string& ResVersionCode() const { return localVersionCode_; }  // empty before the check
  bool CompareVersion(bool contentEqual) const;  // whether the server's branch is newer, or as new
  Signal<> versionChecked;

  // Placeholders that stand in while a model loads.
  int32_t RegistTemporaryAsset(Node& placeholder);
  void UnRegistTemporaryAsset(int32_t uniqueID);  // destroys it

 private:
  KXTask<> SyncRemote(IRemoteSyncHandler& handler, std::string map);

  GameContent& content_;
  std::string localVersionCode_;
  std::map<int32_t, Ref<Node>> placeholders_;
  int32_t last_placeholder_ = 0;
};

}  // namespace game
