/*
 * Loads assets by name and class through the resource manager and gives each caller a task of its
 * own. Load makes a Request, and Ask puts a Delivery on the manager's task to complete it. If the
 * manager drops that Delivery, the Request goes to dropped_ and the next Update asks again, so the
 * caller's task outlasts a scene change.
 */
#include "shell/game_content.h"

#include "engine/clock.h"
#include "engine/package.h"
#include "resources/bundle_resource_util.h"

namespace game {
namespace {

// Packages that are opened at a time, and how many of them may wait for their download.
constexpr int32_t kMaxLoading = 20;
constexpr int32_t kMaxDownloading = 10;
// Steps in a row without a finished read after which LoadFor gives up.
constexpr int kMaxIdleSteps = 10;

}  // namespace

// Waits for one load of the manager, which drops it when the scene changes.
class GameContent::Delivery : public Waiter {
 public:
  Delivery(GameContent& content, Shared<Request> request, KXTask<Ref<Asset>> task)
      : content_(content), request_(std::move(request)), task_(std::move(task)) {}
  ~Delivery() override {
    // A request that has run is null by now and is not asked for again, nor is one that nobody
    // waits for. The null test must come first, as Alive reads request_. dropped_ is declared
    // before manager_ and so outlives it, in case deliveries are dropped while the manager is
    // destroyed.
    if (request_ && Alive()) content_.dropped_.push_back(request_);
  }
  void Run() override {
    // Emptying request_ tells the destructor that this delivery is done.
    const Shared<Request> request = std::exchange(request_, nullptr);
    Ref<Asset> asset;
    Guarded(request->name, [&] { asset = task_.GetResult(); });
    request->loaded->TrySetResult(content_.Accept(request->name, *request->type, asset));
  }
  bool Alive() const override { return !request_->loaded->Deserted(); }

 private:
  GameContent& content_;
  Shared<Request> request_;
  KXTask<Ref<Asset>> task_;
};

GameContent::GameContent(World& world, const std::string& folder) : platform_(world) {
  manager_.BundleMaxLoadCount() = kMaxLoading;
  manager_.BundleMaxDowningCount() = kMaxDownloading;
  manager_.OnBundleLoaded = [this](const std::string& name) {
    if (BundleInfo* info = manager_.GetBundleInfoByName(name)) info->CanForceRelease = true;
  };
  AseetBundleResourceUtil::AddLocalAssetRepository(manager_, folder, "InPackBundleMap.txt", 1).GetResult();
  // Added last, so that no Update runs before the packages are listed and nothing is registered if
  // reading the map throws.
  world.At(Phase::Poll).Add(this, &GameContent::Update);
}

KXTask<Ref<Asset>> GameContent::Load(const std::string& name, const ClassInfo& type, LoadPriority priority) {
  auto request = MakeShared<Request>();
  request->name = AssetKind::FullName(name, type);
  request->type = &type;
  request->priority = priority;
  // A name the manager does not have gives null without a request.
  if (!manager_.HasAsset(request->name)) return Ref<Asset>();
  // Taken before Ask, which may complete the request inside the call.
  const KXTask<Ref<Asset>> task = request->loaded->Task();
  Ask(request);
  return task;
}

void GameContent::Ask(const Shared<Request>& request) {
  const KXTask<Ref<Asset>> task = manager_.GetAsset<Asset>(request->name, request->priority);
  auto delivery = std::make_unique<Delivery>(*this, request, task);
  if (task.IsCompleted()) {
    delivery->Run();
  } else {
    // The source owns the delivery from here on, so dropping it runs the destructor that saves the
    // request.
    task.GetSource()->OnCompleted(std::move(delivery));
  }
}

// An asset of another class goes back at once.
Ref<Asset> GameContent::Accept(const std::string& name, const ClassInfo& type, const Ref<Asset>& asset) {
  // Null passes through with nothing to release. For a wrong class the caller gets null too, so
  // the asset is released here.
  if (!asset || type.GetTraits().is_instance(asset.Get())) return asset;
  manager_.ReleaseAsset(name);
  return {};
}

void GameContent::Release(const std::string& name, const ClassInfo& type) {
  // The full name must be formed as in Load, since the manager knows the asset by it.
  Guarded(name, [&] { manager_.ReleaseAsset(AssetKind::FullName(name, type)); });
}

void GameContent::Update() {
  manager_.Update();
  // The list is emptied first, so a request dropped during Ask waits for the next Update.
  for (const Shared<Request>& request : std::exchange(dropped_, {})) {
    Guarded(request->name, [&] { Ask(request); });
  }
}

void GameContent::LoadFor(double seconds) {
  const double end = DeviceSeconds() + seconds;
  Update();
  // A load has steps between which nothing is read; longer than that it is a download.
  for (int idle = 0; manager_.HasLoading() && idle < kMaxIdleSteps && DeviceSeconds() < end; Update()) {
    // A finished read sets the count back to 0, so only an unbroken run of idle steps ends the
    // loop early.
    idle = platform_.FinishLoads() ? 0 : idle + 1;
  }
}

}  // namespace game
