/*
 * Finds rows by id through a hash index with open addressing that lies beside the rows. Init takes
 * the rows and builds the index, Clear only marks it as stale, and the next Find builds it again.
 * Slots hold places instead of pointers: 1 up to the row count for rows, higher ones for added
 * copies. The probing ends only at a free slot or the id itself, so the index must never fill up.
 */
#include "tables/table.h"

#include <algorithm>
#include <bit>
#include <cstring>
#include <unordered_map>

#include "tables/arena.h"
#include "tables/by_column.h"

namespace game {
namespace {

// Goes up with each Init of any table.
uint32_t table_loads = 1;

}  // namespace

uint32_t TableLoads() { return table_loads; }

const Column* Table::FindColumn(std::string_view name) const {
  const auto found = std::ranges::find(columns_, name, &Column::name);
  return found == columns_.end() ? nullptr : &*found;
}

void Table::Init(Rows rows) {
  rows_ = rows;
  ready_ = true;
  ++table_loads;
  Index();
}

void Table::Clear() { indexed_ = false; }

void Table::Index() {
  slots_.clear();
  added_.clear();
  // Both lists are empty here, so Grow only sets the size and carries nothing over.
  Grow(rows_.count);
  for (size_t i = 0; i < rows_.count; ++i) {
    int32_t id;
    std::memcpy(&id, RowAt(rows_, i), sizeof id);  // the first column is the key
    // Rows go in by file order, which is why the first of two with one id wins.
    if (!Insert(id, static_cast<uint32_t>(i + 1))) LogError(name_, " has two rows of id ", id);
  }
  indexed_ = true;
}

void Table::Grow(size_t ids) {
  const std::vector<Slot> old = std::move(slots_);
  // 100 ids ask for 134 slots and get 256. The shift is then 24, so the top 8 bits of the hash
  // pick the slot.
  const size_t size = std::bit_ceil(std::max<size_t>(ids + ids / 3 + 1, 4));
  slots_.assign(size, {});
  shift_ = static_cast<uint8_t>(32 - std::countr_zero(size));
  for (const Slot& slot : old) {
    if (slot.place) Insert(slot.id, slot.place);
  }
}

bool Table::Insert(int32_t id, uint32_t place) {
  // Tries slot after slot; the mask wraps the search from the last to the first.
  for (size_t i = FirstSlot(id);; ++i) {
    Slot& slot = slots_[i & (slots_.size() - 1)];
    if (!slot.place) {
      slot = {id, place};
      return true;
    }
    if (slot.id == id) return false;
  }
}

uint32_t Table::Place(int32_t id) const {
  for (size_t i = FirstSlot(id);; ++i) {
    const Slot& slot = slots_[i & (slots_.size() - 1)];
    // A free slot has place 0, which is also the answer for an unknown id.
    if (!slot.place || slot.id == id) return slot.place;
  }
}

const void* Table::Find(int32_t id, bool must) {
  if (!ready_) return nullptr;
  if (!indexed_) Index();
  const uint32_t place = Place(id);
  // With 10 rows, place 11 is the first added row.
  if (place > rows_.count) return added_[place - rows_.count - 1];
  if (place) return RowAt(rows_, place - 1);
  if (must) LogError("Id=", id, " isn't found in ", name_);
  return nullptr;
}

void Table::Add(int32_t id, const void* row) {
  // Without an index nothing is added: Index() would drop the row again anyway.
  if (!indexed_ || Place(id)) return;
  auto* copy = static_cast<std::byte*>(Lasting().Take(row_size_, alignof(std::max_align_t)));
  // A bytewise copy: what the row points to is shared and must live on.
  std::memcpy(copy, row, row_size_);
  added_.push_back(copy);
  const size_t ids = rows_.count + added_.size();
  // Makes room before the insert, so that a free slot remains.
  if (ids + ids / 3 >= slots_.size()) Grow(ids * 2);
  Insert(id, static_cast<uint32_t>(ids));
}

Table* FindTable(std::string_view name) {
  // Built on the first call and kept.
  static const auto tables = [] {
    std::unordered_map<std::string_view, Table*> map;
    for (Table* table : AllTables()) map.emplace(table->Name(), table);
    return map;
  }();
  const auto found = tables.find(name);
  return found == tables.end() ? nullptr : found->second;
}

}  // namespace game
