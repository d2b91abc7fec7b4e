#pragma once

#include <map>
#include <memory>
#include <string>

#include "tables/compiler/compile.h"

// Loads assets in place of whatever an earlier test left.
inline void LoadOnly(std::vector<game::TableSource::Asset> assets) {
  for (game::Table* table : game::AllTables()) {
    if (table->IsReady()) table->Init({});
  }
  game::StaticDataCenter::InitDataMap(std::make_unique<game::TableList>(std::move(assets)));
  while (game::StaticDataCenter::State() == game::StaticDataCenter::LoadState::Running) {
    game::StaticDataCenter::LoadStep();
  }
}

// Loads tables from CSV texts by name. The game's settings are there too, unless a text replaces them.
inline void LoadTables(std::map<std::string, std::string> texts) {
  texts.emplace("constantTemplateVO", "id,time,frameRate,chance,refreshTime\n1,1000,30,10000,5\n");
  std::vector<game::TableSource::Asset> assets;
  for (const auto& [name, csv] : texts) {
    const game::Table* table = game::FindTable(name);
    if (!table) throw game::GameError("no table " + name);
    assets.push_back({name, CompileTable(*table, csv)});
  }
  LoadOnly(std::move(assets));
}
