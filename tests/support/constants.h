#pragma once

#include "support/tables.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"

namespace game {

// The loaded constants, for a test to set what it needs.
inline constantTemplateVO& EditConstants() {
  return const_cast<constantTemplateVO&>(*StaticDataCenter::GetConstVO());
}

// Loads other tables and keeps what the test has set.
inline void LoadTablesKeepingConstants(std::map<std::string, std::string> texts) {
  const constantTemplateVO kept = EditConstants();
  LoadTables(std::move(texts));
  EditConstants() = kept;
}

}  // namespace game
