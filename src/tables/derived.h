#pragma once

#include <cstdint>
#include <unordered_map>
#include <vector>

#include "tables/table.h"

namespace game {

struct ImageResData;

// What a load computes from its tables.
struct DerivedTables {
  using WaveLists = std::unordered_map<int32_t, std::vector<int32_t>>;
  WaveLists normal_in_level, elite_in_chapter, nightmare_in_chapter;
  int32_t card_weights = 0;
  std::unordered_map<int32_t, const ImageResData*> images;
};
DerivedTables& DerivedData();

// Lets the table answer from these rows, and computes what follows from them.
void InitTable(Table& table, Rows rows);
// Computes it anew from the rows of an earlier load, for a table that the current load could not read.
void DeriveFromKeptRows(Table& table);

}  // namespace game
