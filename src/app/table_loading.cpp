/*
 * Table files become text assets, their bytes go to StaticDataCenter as one list, and the tables
 * are then built in steps. A caller can await ReadTablePackage and then call StepTables with a
 * small budget until it returns true, or let LoadTables do both in one blocking call.
 * TablesAreUsable is worth asking only once the steps have ended.
 */
#include "app/table_loading.h"

#include "app/installation.h"
#include "engine/clock.h"
#include "engine/package.h"
#include "shell/game_content.h"
#include "tables/compiler/compile.h"
#include "tables/rows/base.h"

namespace game {
namespace {

// The list is taken by value because the coroutine still reads it after a suspension, when the
// caller's temporary is gone.
KXTask<> ReadTableFiles(std::vector<std::string> files) {
  std::vector<KXTask<Ref<Asset>>> loads;
  for (const std::string& file : files) {
    // All loads are started before the first is awaited, so none waits for its turn.
    loads.push_back(AssetProvider::Get().Load(file, ClassOf<TextAsset>(), LoadPriority::HighestPrior));
  }
  std::vector<TableSource::Asset> assets;
  for (size_t i = 0; i < files.size(); ++i) {
    const KXTask<Ref<Asset>> load = loads[i];
    const Ref<Asset> text = co_await load;
    TableSource::Asset& asset = assets.emplace_back();
    // Cut at the last dot: "a.b.txt" gives "a.b", and a name without a dot stays whole.
    asset.name = files[i].substr(0, files[i].rfind('.'));
    // Without its rows, all that the player owns of a kind would seem to be gone.
    if (!text) throw GameError(DamagedText(files[i]));
    asset.bytes = text.As<TextAsset>()->Bytes();
    AssetProvider::Get().Release(files[i], ClassOf<TextAsset>());
  }
  StaticDataCenter::InitDataMap(std::make_unique<TableList>(std::move(assets)));
}

}  // namespace

KXTask<> ReadTablePackage(GameContent& content) {
  const BundleInfo* package = content.Manager().GetBundleInfoByName("staticdatacenter.bundle");
  return ReadTableFiles(package ? package->Files() : std::vector<std::string>());
}

bool StepTables(double seconds) {
  const auto running = [] { return StaticDataCenter::State() == StaticDataCenter::LoadState::Running; };
  // The clock is read between steps, so one long step can overrun the budget.
  for (const double end = DeviceSeconds() + seconds; running() && DeviceSeconds() < end;) {
    StaticDataCenter::LoadStep();
  }
  return !running();
}

bool TablesAreUsable() {
  return StaticDataCenter::IsLoadComplete() && constantTemplateVODataCenter::CheckHasID(1);
}

void LoadTables(GameContent& content) {
  const KXTask<> reading = ReadTablePackage(content);
  content.FinishLoads();
  reading.GetResult();
  StepTables(std::numeric_limits<double>::infinity());
  if (!TablesAreUsable()) throw GameError("the content's tables are unusable");
}

}  // namespace game
