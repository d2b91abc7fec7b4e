#pragma once

#include <limits>

#include "resources/manager.h"
#include "resources/package_platform.h"
#include "shell/asset_provider.h"

namespace game {

// The content of the running game. What a screen asks for comes out of its package in the background, stays
// while somebody holds it, and leaves memory afterwards.
class GameContent : public Object, public AssetProvider {
 public:
  // The packages of a folder, as its map lists them. Throws GameError if the map cannot be read.
  GameContent(World& world, const std::string& folder);

  KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority) override;
  void Release(const std::string& name, const ClassInfo& type) override;

  // Ends all loads under way inside the call, for the start and for tests: no frame passes. What must be
  // downloaded first goes on later.
  void FinishLoads() { LoadFor(std::numeric_limits<double>::infinity()); }
  void LoadFor(double seconds);  // the same, but returns once so much time has passed
  // What the whole game shares: loaded inside the call and held from then on. Null for each that is missing.
  template <class T>
  std::vector<Ref<T>> Keep(const std::vector<std::string>& names) {
    const auto tasks = LoadAll<T>(names);
    FinishLoads();
    std::vector<Ref<T>> assets;
    for (const auto& task : tasks) {
      assets.push_back(task.IsCompleted() ? task.GetResult().template As<T>() : Ref<T>());
    }
    return assets;
  }
  // The same, but uses each as soon as it is there, which may take a download.
  template <class T, class F>
  void KeepEach(const std::vector<std::string>& names, F use) {
    for (const auto& task : LoadAll<T>(names)) {
      task.OnCompleted([task, use] {
        if (const Ref<T> asset = task.GetResult().template As<T>()) use(*asset);
      });
    }
    FinishLoads();
  }
  // Begins to load what is kept later.
  template <class T>
  void LoadAhead(const std::vector<std::string>& names) {
    for (const auto& task : LoadAll<T>(names)) ahead_.push_back(task);
  }
  void StopWorker() { platform_.StopWorker(); }
  void StartWorkers() { platform_.StartWorkers(); }
  KXResourceManager& Manager() { return manager_; }

 private:
  class Delivery;
  struct Request : Record {
    std::string name;
    const ClassInfo* type;
    LoadPriority priority;
    KXTaskProducer<Ref<Asset>> loaded;
  };

  template <class T>
  std::vector<KXTask<Ref<Asset>>> LoadAll(const std::vector<std::string>& names) {
    std::vector<KXTask<Ref<Asset>>> tasks;
    for (const std::string& name : names) {
      tasks.push_back(Load(name, ClassOf<T>(), LoadPriority::HighestPrior));
    }
    return tasks;
  }
  void Ask(const Shared<Request>& request);
  Ref<Asset> Accept(const std::string& name, const ClassInfo& type, const Ref<Asset>& asset);
  void Update();

  std::vector<Shared<Request>> dropped_;  // by a scene change, while somebody still waited
  PackagePlatform platform_;
  KXResourceManager manager_{platform_};
  std::vector<KXTask<Ref<Asset>>> ahead_;
};

}  // namespace game
