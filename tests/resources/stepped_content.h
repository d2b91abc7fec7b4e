/*
 * Lets a test decide when each asynchronous load of real packages completes. A request only puts a
 * named closure into pending_; Finish runs the closures, and these set the results of the tasks.
 * ContentFixture writes packages and a map of them into a temporary folder and hands both to a
 * manager in Open. Packages have to be added before Open, because the map file is written there.
 */
#pragma once

#include <functional>
#include <map>
#include <string>
#include <vector>

#include "engine/package.h"
#include "engine/package_writer.h"
#include "engine/scene/world.h"
#include "resources/bundle_resource_util.h"
#include "support/temp_folder.h"

namespace game {

// Opens real packages, but only when the test says so.
class SteppedContent : public ContentPlatform {
 public:
  KXTask<Shared<ContentPackage>> OpenPackage(const std::string& path) override {
    const KXTaskProducer<Shared<ContentPackage>> source;
    const std::string name = std::filesystem::path(path).filename().string();
    opened.push_back(name);
    // The file is opened in Finish, not here. If opening it yields nothing, package stays null and
    // the task still gets a result.
    pending_.emplace_back(name, [this, source, path] {
      Shared<ContentPackage> package;
      Guarded("package", [&] { package = Shared<ContentPackage>(new Opened(*this, path)); });
      source->TrySetResult(package);
    });
    return source->Task();
  }
  KXTask<> LoadScene(const std::string& name, bool, std::shared_ptr<float> progress) override {
    const KXTaskProducer<> source;
    // Queued as "scene " plus the name, which is what Finish needs to pick it. The progress
    // pointer must not be null.
    pending_.emplace_back("scene " + name, [source, progress] {
      *progress = 1;
      source->TrySetResult();
    });
    return source->Task();
  }
  void SetHighPriorityLoading(bool) override {}

  // Completes what was begun, in order; with a name only that.
  void Finish(const std::string& name = "") {
    // The queue is taken out first, so what a completion begins lands in a fresh pending_ and
    // waits for the next Finish.
    for (auto& [what, complete] : std::exchange(pending_, {})) {
      if (name.empty() || what == name) {
        complete();
      } else {
        pending_.emplace_back(what, std::move(complete));
      }
    }
  }
  std::vector<std::string> Pending() const {
    std::vector<std::string> names;
    for (const auto& [name, complete] : pending_) names.push_back(name);
    return names;
  }

  std::vector<std::string> opened;         // every package file, in order
  std::map<std::string, int> open_counts;  // packages that are open now, by path

 private:
  class Opened : public ContentPackage {
   public:
    Opened(SteppedContent& content, const std::string& path)
        : content_(content), package_(MakeShared<Package>(path)) {
      ++content_.open_counts[package_->Path()];
    }
    KXTask<Ref<Asset>> LoadAsset(std::string_view name) override {
      const KXTaskProducer<Ref<Asset>> source;
      // The closure holds the package itself and a copy of the name, since the view may be gone by
      // the time it runs.
      content_.pending_.emplace_back(name, [source, package = package_, name = std::string(name)] {
        source->TrySetResult(package->Load(name));
      });
      return source->Task();
    }
    std::vector<Ref<Asset>> LoadAllAssets() override { return package_->LoadAll(); }
    void Unload(bool with_assets) override {
      int& count = content_.open_counts[package_->Path()];
      // The entry goes with the last user, so that open_counts holds no zeros and an empty map
      // means that nothing is open.
      if (--count == 0) content_.open_counts.erase(package_->Path());
      package_->Close(with_assets ? Package::Assets::Unload : Package::Assets::Keep);
    }

   private:
    SteppedContent& content_;
    Shared<Package> package_;
  };

  std::vector<std::pair<std::string, std::function<void()>>> pending_;
};

// A manager over content that the test writes. Packages are files in a folder; their sizes in the map may be
// made up.
struct ContentFixture {
  void AddPackage(const std::string& name, const std::vector<PackedFile>& files,
                  std::vector<std::string> dependencies = {}, int32_t size = 1000) {
    WritePackage(folder.Path(name), files);
    auto item = std::make_shared<BundleMapItem>();
    *item = {name, name, size, "", false, {}, std::move(dependencies)};
    for (const PackedFile& file : files) item->Assets.push_back(file.name);
    map.Add(item);
  }
  void Open() {
    folder.Write("map.txt", map.Write());
    AseetBundleResourceUtil::AddLocalAssetRepository(manager, folder.Path(), "map.txt", 1);
  }
  // The default is 1/32 of a second, which binary fractions hold exactly, so sums of frames have
  // no rounding error.
  void Frame(double seconds = 0.03125) {
    world.Frame(seconds);
    manager.Update();
  }
  // Frames in which all that was begun is there in the next one.
  void Wait(int frames = 8) {
    for (int i = 0; i < frames; ++i) {
      // Finishing comes before the frame: what Update begins in one round is complete in the next,
      // so eight rounds carry a chain of eight dependent loads.
      content.Finish();
      Frame();
    }
  }

  World world;
  TempFolder folder;
  BundleMap map;
  SteppedContent content;
  // Declared after content, to which it is bound, and therefore destroyed before it.
  KXResourceManager manager{content};
};

}  // namespace game
