/*
 * Loads the table package in small steps, so that the game can go on drawing frames meanwhile.
 * InitDataMap starts a load, and repeated calls of LoadStep first read all assets, then let the
 * tables answer from the new rows, then check the result. One Load holds the progress, the readers
 * waiting for the second phase and the names of what failed. A table that fails is noted and the
 * rest goes on.
 */
#include <algorithm>
#include <deque>

#include "core/split.h"
#include "enums/game_flow.h"
#include "tables/arena.h"
#include "tables/derived.h"
#include "tables/lookup_context.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

// The most assets, or readers, that one LoadStep handles. 70 assets take three steps, of 30, 30
// and 10, and the look-ups begin with the fourth.
constexpr size_t kPerFrame = 30;

class TableReader : public StaticDataCenterBase {
 public:
  TableReader(Table& table, Rows rows) : table_(table), rows_(rows) {}
  void Clear() override { table_.Clear(); }
  void Init() override { InitTable(table_, rows_); }

 private:
  Table& table_;
  Rows rows_;
};

using LoadState = StaticDataCenter::LoadState;

struct Load {
  LoadState state = LoadState::None;
  std::unique_ptr<TableSource> assets;
  size_t read = 0, ready = 0;  // assets, readers
  std::vector<Shared<StaticDataCenterBase>> readers;
  std::vector<std::string> failed;
};

Load& Current() {
  static auto& load = *new Load;
  return load;
}

void Fail(std::string name, std::string_view error) {
  LogError(error);
  Current().failed.push_back(std::move(name));
}

// Look-ups and caches hand out rows and their texts, so both stay for the whole run.
void ReadTable(Table& table, std::string bytes) {
  // A deque leaves its strings where they are when it grows. A vector would move them, and with
  // them the characters of short ones that rows may point to.
  static auto& kept = *new std::deque<std::string>;
  kept.push_back(std::move(bytes));
  try {
    const Rows rows = table.Read(kept.back(), Lasting());
    StaticDataCenterMgr::AddDataCenterIntoList(MakeShared<TableReader>(table, rows));
  } catch (const GameError& error) {
    kept.pop_back();
    Fail(std::string(table.Name()), error.what());
  }
}

void ReadAsset(TableSource::Asset asset) {
  if (Table* table = FindTable(asset.name)) {
    if (asset.bytes) return ReadTable(*table, *std::move(asset.bytes));
    return Fail(asset.name, Join(asset.name, " is no text"));
  }
  // Left-overs of the package that nobody reads.
  if (asset.name == "EquipTypeDesTemplateVO" || asset.name == "crossTeamRobotAttributeTemplate") return;
  // A failure in here is not added to the failed names, so the load can still end as Complete.
  if (asset.bytes) Guarded("a script's table", [&] { Lookups().TakeUnknownTable(asset.name, *asset.bytes); });
}

// The old rows of a failed table go on answering, and so does what follows from them.
void ResetDerived() {
  // Has to run before the first reader's Init, which adds to the derived data: a later reset would
  // wipe what the new tables gave.
  DerivedData() = {};
  for (const std::string& name : Current().failed) {
    if (Table* table = FindTable(name)) DeriveFromKeptRows(*table);
  }
}

void CheckLanguage(const constantTemplateVO& constants) {
  const auto offered = Split(constants.mutiLanguages, ',', EmptyPieces::Dropped);
  if (std::ranges::find(offered, Lookups().Language()) == offered.end()) Lookups().UseDefaultLanguage();
}

void Finish() {
  Load& load = Current();
  load.assets.reset();
  // Without the row of constants the state is Unusable, however many other tables were read.
  const auto constants = constantTemplateVODataCenter::GetTemplateVO(1, true);
  if (!constants) {
    load.state = LoadState::Unusable;
    return;
  }
  CheckLanguage(*constants);
  load.state = load.failed.empty() ? LoadState::Complete : LoadState::Incomplete;
}

}  // namespace

void StaticDataCenterMgr::AddDataCenterIntoList(Shared<StaticDataCenterBase> center) {
  Current().readers.push_back(std::move(center));
}

void StaticDataCenter::InitDataMap(std::unique_ptr<TableSource> assets) {
  // Drops the readers and failed names of an earlier load, which would otherwise mix with the new
  // ones.
  Current() = {};
  Current().state = LoadState::Running;
  Current().assets = std::move(assets);
}

void StaticDataCenter::LoadStep() {
  Load& load = Current();
  if (load.state != LoadState::Running) return;
  const size_t count = load.assets->Count();
  if (load.read < count) {
    for (const size_t end = std::min(load.read + kPerFrame, count); load.read < end; ++load.read) {
      if (!Guarded("the table package", [&] { ReadAsset(load.assets->Get(load.read)); })) {
        load.failed.push_back(Join("asset ", load.read));
      }
    }
    // Returns even when the last asset is read, so the readers start in the next step.
    if (load.read == count) ResetDerived();
    return;
  }
  if (load.readers.empty()) {
    LogError("The table package holds no table.");
    load.state = LoadState::Unusable;
    return;
  }
  for (const size_t end = std::min(load.ready + kPerFrame, load.readers.size()); load.ready < end;) {
    // The count moves on before Init runs, so a reader that throws is not run a second time.
    Guarded("a table's look-ups", [reader = load.readers[load.ready++]] { reader->Init(); });
  }
  if (load.ready == load.readers.size()) Finish();
}

StaticDataCenter::LoadState StaticDataCenter::State() { return Current().state; }

const std::vector<std::string>& StaticDataCenter::FailedTables() { return Current().failed; }

}  // namespace game
