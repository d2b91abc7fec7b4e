#pragma once

#include <cstdint>
#include <iterator>
#include <type_traits>
#include <vector>

// Questions that every store asks of its lists. Entries are Shared or Ptr where null is returned.
namespace game {

template <class Range>
using EntryOf = std::remove_cvref_t<decltype(*std::begin(std::declval<const Range&>()))>;

template <class Range, class T>
bool Contains(const Range& list, const T& value) {
  for (const auto& entry : list) {
    if (entry == value) return true;
  }
  return false;
}

// -1 if no entry passes.
template <class Range, class Test>
int32_t IndexWhere(const Range& list, Test test) {
  int32_t index = 0;
  for (const auto& entry : list) {
    if (test(entry)) return index;
    ++index;
  }
  return -1;
}

// Null outside the list.
template <class Range>
EntryOf<Range> EntryAt(const Range& list, int32_t index) {
  return index >= 0 && index < std::ssize(list) ? list[static_cast<size_t>(index)] : EntryOf<Range>();
}

// Null if no entry passes.
template <class Range, class Test>
EntryOf<Range> FirstWhere(const Range& list, Test test) {
  return EntryAt(list, IndexWhere(list, test));
}

template <class Range, class Test>
std::vector<EntryOf<Range>> Where(const Range& list, Test test) {
  std::vector<EntryOf<Range>> found;
  for (const auto& entry : list) {
    if (test(entry)) found.push_back(entry);
  }
  return found;
}

namespace MUtils {

// Consecutive groups of `teamNum` entries; the last may be shorter.
template <class Range>
std::vector<std::vector<EntryOf<Range>>> refreshListByTeam(const Range& list, int32_t teamNum) {
  std::vector<std::vector<EntryOf<Range>>> teams;
  for (const auto& entry : list) {
    if (teams.empty() || std::ssize(teams.back()) >= teamNum) teams.emplace_back();
    teams.back().push_back(entry);
  }
  return teams;
}

}  // namespace MUtils
}  // namespace game
