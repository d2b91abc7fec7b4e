/*
 * Feeds damaged input to the table reader and random texts to the spawn list parser. The first
 * test compiles a small valid sample of each table, spoils copies of it and expects Read() to
 * return rows or throw GameError; any other exception fails the test. The second parses short
 * texts while two battle groups are loaded. The seeds are fixed, so a failure comes back on the
 * next run of the same length.
 */
#include <gmock/gmock.h>

#include <random>

#include "support/log.h"
#include "support/scale.h"
#include "support/tables.h"
#include "tables/arena.h"
#include "tables/rules/waves.h"

namespace game {
namespace {

// Whatever the bytes are, a table reads or says why not.
TEST(BrokenTableTest, NeverHurtsTheReader) {
  std::mt19937 random(7);
  const auto draw = [&](size_t end) { return random() % end; };
  std::vector<std::pair<const Table*, std::string>> good;
  for (const Table* table : AllTables()) {
    std::string names, cells;
    for (const Column& column : table->Columns()) {
      (names += column.name) += ',';
      // Each cell must fit its column, since the sample has to compile before it is damaged.
      cells += column.type >= ColumnType::Ints   ? "\"12,34,5\","
               : column.type == ColumnType::Bool ? "1,"
                                                 : "77,";
    }
    names.pop_back();
    cells.pop_back();
    good.emplace_back(table, CompileTable(*table, names + "\n" + cells + "\n" + cells + "\n"));
  }

  int read = 0, refused = 0;
  const int runs = Runs(400'000);
  for (int i = 0; i < runs; ++i) {
    auto [table, bytes] = good[draw(good.size())];
    for (size_t changes = draw(4) + 1; changes > 0; --changes) {
      // About half of the changes are aimed at the first 12 bytes, which include the row count;
      // spread evenly, they would seldom hit it in a long table.
      const size_t at = draw(2) ? draw(bytes.size()) : draw(std::min<size_t>(bytes.size(), 12));
      switch (draw(4)) {
        case 0: bytes[at] = static_cast<char>(random()); break;
        case 1: bytes[at] = static_cast<char>(0xFF); break;
        case 2: bytes.erase(at, draw(9)); break;
        default: bytes.insert(at, draw(9), static_cast<char>(random())); break;
      }
      // With no bytes left, the next draw would divide by zero.
      if (bytes.empty()) bytes = "\x01";
    }
    Arena arena;
    try {
      const Rows rows = table->Read(bytes, arena);
      for (const Column& column : table->Columns()) {
        if (rows.count && column.type == ColumnType::Text) {
          const auto text = column.Get<std::string_view>(table->RowAt(rows, rows.count - 1));
          EXPECT_LE(text.size(), bytes.size() * 3);
        }
      }
      ++read;
    } catch (const GameError&) {
      ++refused;
    }
  }
  // Keeps the test from passing while it proves nothing: of 20,000 short runs, more than 1,000
  // must be read and more than 1,000 refused.
  EXPECT_GT(read, runs / 20);
  EXPECT_GT(refused, runs / 20);
}

TEST(BrokenTableTest, NeverHurtsTheSpawnLists) {
  std::mt19937 random(8);
  LoadTables({{"BattleGroupVO",
               "groupID,random,monster1,monster2\n1,0,\"0,1\",\"5,2,3\"\n2,1,\"0,1,2,3,4,5,6\",\n"}});
  LoggedLines log;
  for (int i = 0; i < Runs(100'000); ++i) {
    std::string text;
    for (size_t size = random() % 20; size > 0; --size) text += "0129-|,~ x"[random() % 10];
    for (const BigWave& wave : ReadSpawns(text)) EXPECT_TRUE(!wave.is_pause || wave.groups.empty());
  }
}

}  // namespace
}  // namespace game
