#include "app/table_loading.h"

#include "engine/package.h"
#include "shell/game_content.h"
#include "tables/compiler/compile.h"

namespace game {

void LoadTables(GameContent& content) {
  std::vector<std::string> files;
  for (const Table* table : AllTables()) files.push_back(Join(table->Name(), ".bytes"));
  const auto rows = content.Keep<TextAsset>(files);
  std::vector<TableSource::Asset> assets;
  for (size_t i = 0; i < files.size(); ++i) {
    if (!rows[i]) continue;
    assets.push_back({std::string(AllTables()[i]->Name()), rows[i]->Bytes()});
    content.Release(files[i], ClassOf<TextAsset>());
  }
  StaticDataCenter::InitDataMap(std::make_unique<TableList>(std::move(assets)));
  while (StaticDataCenter::State() == StaticDataCenter::LoadState::Running) StaticDataCenter::LoadStep();
}

}  // namespace game
