/*
 * Loads assets and scenes out of packages in small steps between frames. Load() queues a job, a
 * worker reads it with its needs into parts, and HandIn() finishes the parts on the main thread
 * within a time share and completes the task. jobs_ keeps the order of the requests, waiting_ what
 * no worker has taken yet; mutex_ guards the hand-over between threads. Packages are opened in
 * HandIn() too, while scenes are posted to the world.
 */
#include "resources/package_platform.h"

#include <algorithm>

#include "engine/clock.h"
#include "engine/draw/streamed_texture.h"
#include "engine/draw/texture_loads.h"
#include "engine/scene/template.h"
#include "engine/ui/sprite.h"

namespace game {
namespace {

// Seconds of a frame for finishing loads.
constexpr double kUsualShare = 0.004;
constexpr double kHighShare = 0.020;

constexpr unsigned kMaxWorkers = 4;

// What has left the graphics card comes back before a screen opens that shows it.
void ExpectPictures(const Template& form) {
  const auto sprites = form.Prototype().GetComponentsInChildren<UIBasicSprite>(Inactive::Include);
  for (const UIBasicSprite* sprite : sprites) {
    if (auto* picture = dynamic_cast<StreamedTexture*>(sprite->PictureTexture().Get())) picture->Expect();
  }
}

}  // namespace

class OpenedPackage : public ContentPackage {
 public:
  OpenedPackage(PackagePlatform& platform, Shared<Package> package)
      : platform_(&platform), package_(std::move(package)) {}

  KXTask<Ref<Asset>> LoadAsset(std::string_view name) override { return platform_->Load(package_, name); }
  std::vector<Ref<Asset>> LoadAllAssets() override { return package_->LoadAll(); }
  void Unload(bool with_assets) override {
    package_->Close(with_assets ? Package::Assets::Unload : Package::Assets::Keep);
  }

 private:
  Ref<PackagePlatform> platform_;
  Shared<Package> package_;
};

PackagePlatform::PackagePlatform(World& world) : world_(world) {
  StartWorkers();
  world.At(Phase::Poll).Add(this, &PackagePlatform::Poll);
}

void PackagePlatform::StartWorkers() {
  // Half the hardware threads, from 1 to 4: 6 give 3, 16 give 4, and an unknown count, reported as
  // 0, still gives 1.
  const unsigned count = std::clamp(std::thread::hardware_concurrency() / 2, 1u, kMaxWorkers);
  while (workers_.size() < count) workers_.emplace_back([this](const std::stop_token& stop) { Work(stop); });
}

PackagePlatform::~PackagePlatform() = default;

KXTask<Shared<ContentPackage>> PackagePlatform::OpenPackage(const std::string& path) {
  return openings_.emplace_back(Opening{path, {}}).opened->Task();
}

void PackagePlatform::OpenPackages() {
  // The list is emptied first, so an opening asked for during the loop goes into the next round. A
  // package that fails to open completes its task with null.
  for (const Opening& opening : std::exchange(openings_, {})) {
    Shared<ContentPackage> package;
    Guarded("package", [&] {
      packages_.push_back(MakeShared<Package>(opening.path));
      package = Shared<ContentPackage>(new OpenedPackage(*this, packages_.back()));
    });
    opening.opened->TrySetResult(package);
  }
}

KXTask<> PackagePlatform::LoadScene(const std::string& name, bool additive, std::shared_ptr<float> progress) {
  const KXTaskProducer<> loading;
  world_.Post([this, loading, name, additive, progress] {
    const bool loaded = Guarded("scene", [&] {
      // Looked up before the clearing, so a missing scene leaves the present one standing.
      const Ref<Template> scene = Package::Find(name + ".scene", ClassOf<Template>()).As<Template>();
      if (!scene) throw GameError(Join("no scene ", name));
      if (!additive) world_.ClearScene();
      scene->Instantiate();
    });
    *progress = 1;
    if (loaded) {
      loading->TrySetResult();
    } else {
      loading->TrySetException(std::make_exception_ptr(GameError(Join("scene ", name, " was not loaded"))));
    }
  });
  return loading->Task();
}

KXTask<Ref<Asset>> PackagePlatform::Load(const Shared<Package>& package, std::string_view name) {
  Job& job = *jobs_.emplace_back(std::make_unique<Job>(Job{package, std::string(name)}));
  // Drops packages that only this list still owns. It must come before the copy below, which adds
  // an owner to each.
  std::erase_if(packages_, [](const Shared<Package>& open) { return open->Owners() == 1; });
  // A copy, so a worker can search it while the main thread changes packages_.
  job.others = packages_;
  const KXTask<Ref<Asset>> task = job.loaded->Task();
  if (workers_.empty()) {
    Read(job, *job.package, job.name);
    job.read = true;
    return task;
  }
  {
    std::lock_guard lock(mutex_);
    waiting_.push_back(&job);
  }
  new_job_.notify_one();
  return task;
}

// With all that it needs and nobody has read yet.
void PackagePlatform::Read(Job& job, Package& package, const std::string& name) {
  std::vector<std::string> needs;
  AssetKind::Finish finish;
  try {
    finish = package.Start(name, &needs);
  } catch (...) {
    // Thrown again on the main thread, which logs it once.
    finish = [error = std::current_exception()]() -> std::unique_ptr<Asset> {
      std::rethrow_exception(error);
    };
  }
  const DecodingBeside many_pictures;
  for (std::string& need : needs) {
    const auto find = [&] {
      // From the back, so the package opened last wins.
      return std::find_if(job.others.rbegin(), job.others.rend(),
                          [&](const auto& other) { return other->Has(need); });
    };
    auto owner = find();
    // A sprite lies in an atlas of its own or in that of its folder.
    if (const size_t slash = need.rfind('/'); owner == job.others.rend() && slash != need.npos) {
      // For the need "ui/icons/gold" the second search is for "ui/icons.atlas".
      need.replace(slash, need.npos, ".atlas");
      owner = find();
    }
    if (owner != job.others.rend() && (*owner)->Claim(need)) Read(job, **owner, need);
  }
  // After the recursion, so needs are finished before what uses them: if A needs B and B needs C,
  // the parts are C, B, A.
  job.parts.push_back({&package, name, std::move(finish)});
}

void PackagePlatform::Work(const std::stop_token& stop) {
  std::unique_lock lock(mutex_);
  // Asked to stop, the wait still returns true while jobs are waiting, so they are read before the
  // thread ends.
  while (new_job_.wait(lock, stop, [this] { return !waiting_.empty(); })) {
    Job* job = waiting_.front();
    waiting_.pop_front();
    lock.unlock();
    Read(*job, *job->package, job->name);
    lock.lock();
    // Set under the lock, which makes the parts visible to the main thread; from then on that
    // thread may take and delete the job.
    job->read = true;
    job_read_.notify_one();
  }
}

bool PackagePlatform::FinishLoads() {
  if (openings_.empty()) {
    if (jobs_.empty()) return false;
    std::unique_lock lock(mutex_);
    // HandIn() takes jobs in order, so a later one that is read already does not help.
    job_read_.wait(lock, [this] { return jobs_.front()->read; });
  }
  HandIn(false);
  return true;
}

void PackagePlatform::Poll() { HandIn(!high_priority_); }

// False if some are left for the next frame.
bool PackagePlatform::FinishParts(Job& job, double end) {
  while (!job.parts.empty()) {
    const Part part = std::move(job.parts.front());
    job.parts.pop_front();
    job.asset = part.package->Finish(part.name, ClassOf<Asset>(), part.finish);
    const auto form = job.parts.empty() ? job.asset.As<Template>() : nullptr;
    if (form && StreamedTexture::HasAnyLeft()) ExpectPictures(*form);
    // Checked after a part, so a call with parts left finishes at least one, however late it is.
    if (!job.parts.empty() && DeviceSeconds() >= end) return false;
  }
  return true;
}

void PackagePlatform::HandIn(bool when_decoded) {
  OpenPackages();
  const double end = DeviceSeconds() + (high_priority_ ? kHighShare : kUsualShare);
  do {
    std::unique_ptr<Job> job;
    {
      std::lock_guard lock(mutex_);
      if (jobs_.empty() || !jobs_.front()->read) return;
      job = std::move(jobs_.front());
      jobs_.pop_front();
    }
    if (!FinishParts(*job, end) || (when_decoded && job->asset.As<Template>() && !BringPictures(end))) {
      // Back to the front with its remaining parts, or with none left and only pictures to wait
      // for.
      jobs_.push_front(std::move(job));
      return;
    }
    // Outside the lock, since whoever continues here may call Load(), which takes it.
    job->loaded->TrySetResult(job->asset);
  } while (DeviceSeconds() < end);
}

}  // namespace game
