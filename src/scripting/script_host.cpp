/*
 * Chooses which scripts run and starts them. Load collects the content's packages and the
 * installed files and hands them to Start, which tries the content's scripts first and falls back
 * to the shipped ones. A patch then runs on top, in the same domain. Calls from the game go
 * through Entries to whichever domain is current, and a null domain means that no scripts run.
 */
#include "scripting/script_host.h"

#include "engine/files.h"
#include "engine/package.h"
#include "shell/asset_provider.h"

namespace game::scripting {
namespace {

// Verify comes first, so kind and version are looked at only once it has returned. An equal
// version passes: with a minimum of 7, version 7 is accepted and 6 throws.
ScriptPackage Downloaded(std::string_view bytes, std::string_view key, ScriptPackage::Kind kind,
                         int32_t min_version) {
  ScriptPackage package = ScriptPackage::Verify(bytes, key);
  if (package.kind != kind) throw GameError("the package is of another kind");
  if (package.version < min_version)
    throw GameError(Join("version ", package.version, " is older than ", min_version));
  return package;
}

KXTask<std::string> LoadBytes(std::string name) {
  std::string bytes;
  const KXTask<Ref<Asset>> loading =
      AssetProvider::Get().Load(name, ClassOf<TextAsset>(), LoadPriority::Default);
  const Ref<Asset> asset = co_await loading;
  if (!asset) co_return bytes;
  // The bytes are copied out before Release, after which the asset may be gone. A missing asset
  // returns earlier, with an empty text and nothing to release.
  bytes = asset.As<TextAsset>()->Bytes();
  AssetProvider::Get().Release(name, ClassOf<TextAsset>());
  co_return bytes;
}

}  // namespace

// Looks up the host's domain at each call, so it stays valid when Run replaces the domain. Without
// one it returns nullopt.
class ScriptHost::Entries : public ScriptPort {
 public:
  explicit Entries(ScriptHost& host) : host_(host) {}
  std::optional<Value> Call(std::string_view className, std::string_view methodName,
                            const Args& args) override {
    return host_.domain_ ? host_.domain_->CallStatic(className, methodName, args) : std::nullopt;
  }

 private:
  ScriptHost& host_;
};

ScriptHost::ScriptHost(ReceiverTable& receivers)
    : receivers_(receivers), entries_(std::make_unique<Entries>(*this)) {}
// Defined here because destroying the unique_ptr needs the complete Entries class.
ScriptHost::~ScriptHost() = default;

bool ScriptHost::Run(const ScriptPackage& package) {
  // Destroys the old domain before the new one is built; a plain assignment would have both alive
  // for a moment.
  domain_ = nullptr;
  domain_ = std::make_unique<ScriptDomain>();
  version_ = package.version;
  const bool started = Guarded("starting the scripts", [&] {
    // All sources run before MoudleStart is called, since they define it.
    for (const auto& [name, text] : package.sources) domain_->Run(name, text);
    domain_->CallStatic("MoudleApplication", "MoudleStart", {false});
  });
  if (!started) domain_ = nullptr;
  return started;
}

bool ScriptHost::Start(const Packages& packages) {
  // Records what was offered, not what ended up running. Load can then see that the same content
  // came again, even if the shipped scripts had to step in.
  offered_ = {packages.scripts, packages.patch};
  ScriptPackage shipped;
  const bool has_shipped =
      Guarded("the shipped scripts", [&] { shipped = ScriptPackage::ReadTrusted(packages.shipped); });
  bool running = false;
  if (packages.scripts != packages.shipped) {
    Guarded("the downloaded scripts", [&] {
      // With shipped version 12, downloaded version 11 throws inside Guarded, running stays false
      // and the shipped package is run below.
      running = Run(
          Downloaded(packages.scripts, packages.publicKey, ScriptPackage::Kind::Scripts, shipped.version));
    });
  }
  if (!running && has_shipped) running = Run(shipped);
  if (running && !packages.patch.empty()) Patch(packages);
  return running;
}

void ScriptHost::Patch(const Packages& packages) {
  try {
    const ScriptPackage patch =
        Downloaded(packages.patch, packages.publicKey, ScriptPackage::Kind::Patch, version_);
    // Runs in the live domain, so a failure leaves the scripts running, together with the patch
    // sources that ran before it.
    for (const auto& [name, text] : patch.sources) domain_->Run(name, text);
  } catch (const GameError& error) {
    LogError("the patch of the scripts failed: ", error.what());
  }
}

KXTask<ScriptHost::Loaded> ScriptHost::Load() {
  const KXTask<std::string> scripts = LoadBytes(kScriptsAsset), patch = LoadBytes(kPatchAsset);
  Packages packages;
  packages.scripts = co_await scripts;
  packages.patch = co_await patch;
  // Running scripts are never swapped here: other content only reports that a restart is needed.
  if (domain_) {
    const bool same = offered_ == std::pair(packages.scripts, packages.patch);
    co_return same ? Loaded::Running : Loaded::NeedsRestart;
  }
  packages.shipped = ReadFile(PackagedFolder() / kShippedScriptsFile).value_or("");
  packages.publicKey = ReadFile(PackagedFolder() / kScriptKeyFile).value_or("");
  co_return Start(packages) ? Loaded::Running : Loaded::Failed;
}

}  // namespace game::scripting
