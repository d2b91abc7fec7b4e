/*
 * Finds a record type by id or name over all message tables. Each FindMessage builds its index on
 * the first call and keeps it, so later changes to the tables are not seen.
 */
#include "protocol/message_table.h"

#include <unordered_map>

namespace game {
namespace {

template <class Key, class KeyOf>
std::unordered_map<Key, const RecordType*> Index(KeyOf key_of) {
  std::unordered_map<Key, const RecordType*> index;
  for (const MessageTable* table : MessageTables()) {
    // Of two types with the same key, the later one replaces the earlier.
    for (const RecordType* type : table->types) index[key_of(*type)] = type;
  }
  return index;
}

template <class Key>
Ptr<const RecordType> Find(const std::unordered_map<Key, const RecordType*>& index, Key key) {
  const auto found = index.find(key);
  return found == index.end() ? nullptr : found->second;
}

}  // namespace

Ptr<const RecordType> FindMessage(int16_t id) {
  static const auto index = Index<int16_t>([](const RecordType& type) { return type.id; });
  return Find(index, id);
}

Ptr<const RecordType> FindMessage(std::string_view name) {
  static const auto index = Index<std::string_view>([](const RecordType& type) { return type.name; });
  return Find(index, name);
}

}  // namespace game
