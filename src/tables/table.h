#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "tables/groups.h"

namespace game {

class Arena;
class Table;

// How a column lies in an asset, all numbers little-endian. A list is a text with "," between its elements.
enum class ColumnType : uint8_t { Int, Long, Float, Double, Bool, Text, Ints, Floats, Texts };

struct Column {
  std::string_view name;
  ColumnType type;
  uint32_t offset;                // of the member in the row's struct
  const Table* target = nullptr;  // the table whose ids the column holds

  template <class T>
  const T& Get(const void* row) const {
    return *reinterpret_cast<const T*>(static_cast<const std::byte*>(row) + offset);
  }
};

// The rows of one asset in file order, all of one struct.
struct Rows {
  std::byte* first = nullptr;
  size_t count = 0;

  template <class Row>
  std::span<Row> As() const {
    return {reinterpret_cast<Row*>(first), count};
  }
};

// One configuration table: what its rows look like, and the rows that answer its look-ups.
class Table {
 public:
  constexpr Table(std::string_view name, std::span<const Column> columns, uint32_t row_size)
      : name_(name), columns_(columns), row_size_(row_size) {}

  std::string_view Name() const { return name_; }
  std::span<const Column> Columns() const { return columns_; }
  const Column* FindColumn(std::string_view name) const;  // null where the table has none

  // Decodes an asset. The rows lie in the arena and point into the bytes. Throws GameError with the place of
  // the fault; whatever the bytes say, no more is allocated than they can fill.
  Rows Read(std::string_view bytes, Arena& arena) const;
  const std::byte* RowAt(Rows rows, size_t index) const { return rows.first + index * row_size_; }

  // From now on the look-ups answer from these rows. Of two rows with one id the first is found, the other is
  // logged and stays among the rows.
  void Init(Rows rows);
  // Drops the ids; the next Find builds them again, without the rows that were added.
  void Clear();

  bool IsReady() const { return ready_; }
  // The rows in effect: empty before the first Init.
  Rows Current() const { return rows_; }
  // Null where there is none, which is logged if it `must` be there. Before the first Init nothing is logged.
  const void* Find(int32_t id, bool must);
  bool Has(int32_t id) const { return indexed_ && Place(id); }
  // Adds a copy of the row to the look-ups, not to the rows; an id that is there keeps its row.
  void Add(int32_t id, const void* row);

 private:
  struct Slot {
    int32_t id;
    uint32_t place;  // counted from 1: first the rows, then the added ones; 0 is free
  };
  void Index();
  void Grow(size_t ids);
  uint32_t Place(int32_t id) const;
  bool Insert(int32_t id, uint32_t place);
  size_t FirstSlot(int32_t id) const { return static_cast<uint32_t>(id) * 0x9E3779B1u >> shift_; }

  std::string_view name_;
  std::span<const Column> columns_;
  uint32_t row_size_;
  bool ready_ = false;    // Init ran
  bool indexed_ = false;  // and Clear did not since
  uint8_t shift_ = 0;
  Rows rows_;
  std::vector<Slot> slots_;  // a power of two, at most three quarters full
  std::vector<const std::byte*> added_;
};

// Every table that an asset can fill.
std::span<Table* const> AllTables();
Table* FindTable(std::string_view name);  // the exact name; null where there is none

// The look-ups of one table, as in HeroTemplateVODataCenter::GetTemplateVO(id, true).
template <class Row>
class DataCenter {
 public:
  static Ptr<const Row> GetTemplateVO(int32_t id, bool must) {
    return static_cast<const Row*>(Row::table.Find(id, must));
  }
  static bool CheckHasID(int32_t id) { return Row::table.Has(id); }
  static void AddTemplateVO(int32_t id, const Row& row) { Row::table.Add(id, &row); }
  // All rows in file order, those with a repeated id too.
  static std::span<const Row> All() { return Row::table.Current().template As<const Row>(); }
};

}  // namespace game
