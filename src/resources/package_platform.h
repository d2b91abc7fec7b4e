#pragma once

#include <condition_variable>
#include <deque>
#include <memory>
#include <mutex>
#include <thread>

#include "engine/package.h"
#include "engine/scene/world.h"
#include "resources/content_platform.h"

namespace game {

// The real engine's side: packages are zip files. Worker threads read and decode assets; the main thread
// finishes them in the order of their requests, for a limited time in each frame. With a layout come the
// pieces and pictures that it needs, each as a part that may be finished in a frame of its own. It is handed
// in once its pictures are decoded, since the frame that draws it first would wait for them.
class PackagePlatform : public Object, public ContentPlatform {
 public:
  explicit PackagePlatform(World& world);
  ~PackagePlatform() override;

  KXTask<Shared<ContentPackage>> OpenPackage(const std::string& path) override;
  // The scene is the asset `name`.scene of an open package.
  KXTask<> LoadScene(const std::string& name, bool additive, std::shared_ptr<float> progress) override;
  void SetHighPriorityLoading(bool high) override { high_priority_ = high; }
  // Hands in what is complete, as every frame does, after waiting for something to be so. False if there was
  // nothing under way.
  bool FinishLoads();
  // Assets are read by whoever asks for them, so that the process can be forked. Before the first load.
  void StopWorker() { workers_.clear(); }
  void StartWorkers();

 private:
  friend class OpenedPackage;
  struct Part {
    Package* package;
    std::string name;
    AssetKind::Finish finish;
  };
  // Made and ended on the main thread; the worker fills in what it read.
  struct Job {
    Shared<Package> package;
    std::string name;
    std::vector<Shared<Package>> others = {};  // where a layout finds what it needs, the newest last
    KXTaskProducer<Ref<Asset>> loaded = {};
    std::deque<Part> parts = {};  // to be finished in this order, the asset itself last
    bool read = false;
    Ref<Asset> asset = {};
  };

  struct Opening {
    std::string path;
    KXTaskProducer<Shared<ContentPackage>> opened;
  };

  KXTask<Ref<Asset>> Load(const Shared<Package>& package, std::string_view name);
  static void Read(Job& job, Package& package, const std::string& name);
  static bool FinishParts(Job& job, double end);
  void Work(const std::stop_token& stop);
  void Poll();
  void HandIn(bool when_decoded);
  void OpenPackages();

  World& world_;
  bool high_priority_ = false;
  std::vector<Opening> openings_;
  std::vector<Shared<Package>> packages_;  // all that somebody else holds, too; the newest last
  std::mutex mutex_;
  std::condition_variable_any new_job_, job_read_;
  std::deque<std::unique_ptr<Job>> jobs_;
  std::deque<Job*> waiting_;  // for a worker
  std::vector<std::jthread> workers_;
};

}  // namespace game
