#pragma once

#include <algorithm>
#include <ranges>
#include <span>
#include <utility>
#include <vector>

#include "core/numbers.h"

// Small algorithms on lists. An empty sequence gives its elements' default value.
namespace game::MUtils {

// Both are lazy, and refer to their sequences.
inline constexpr auto Where = std::views::filter;
template <class T>
auto Concat(std::span<const T> first, std::span<const T> second) {
  return std::views::iota(size_t{0}, first.size() + second.size()) |
         std::views::transform(
             [=](size_t i) -> const T& { return i < first.size() ? first[i] : second[i - first.size()]; });
}

template <class Source>
std::ranges::range_value_t<Source> FirstOrDefault(Source&& source) {
  if (source.begin() == source.end()) return {};
  return *source.begin();
}

// Of equal ones, the first.
template <class Source>
std::ranges::range_value_t<Source> Max(Source&& source) {
  return FirstOrDefault(std::ranges::subrange(std::ranges::max_element(source), source.end()));
}
template <class Source>
std::ranges::range_value_t<Source> Min(Source&& source) {
  return FirstOrDefault(std::ranges::subrange(std::ranges::min_element(source), source.end()));
}

// Puts the element at `left` between the smaller and the larger ones, and returns its new position.
template <class T>
int32_t GetMiddleFroQuickSort(std::vector<T>& array, int32_t left, int32_t right) {
  if (left >= right) return left;
  T pivot = std::move(array.at(left));
  while (left < right) {
    while (left < right && pivot < array.at(right)) --right;
    if (left < right) array[left++] = std::move(array[right]);
    while (left < right && array[left] < pivot) ++left;
    if (left < right) array[right--] = std::move(array[left]);
  }
  array[left] = std::move(pivot);
  return left;
}

// Sorts the elements from `left` to `right`, both included. Equal ones may change places.
template <class T>
void QuickSort(std::vector<T>& array, int32_t left, int32_t right) {
  while (left < right) {
    const int32_t middle = GetMiddleFroQuickSort(array, left, right);
    // Recursing into the smaller side keeps the stack shallow for a list that is sorted already.
    if (middle - left < right - middle) {
      QuickSort(array, std::exchange(left, middle + 1), middle - 1);
    } else {
      QuickSort(array, middle + 1, std::exchange(right, middle - 1));
    }
  }
}

template <class T>
void Shuffle(std::vector<T>& list) {
  const auto size = static_cast<int32_t>(list.size());
  for (int32_t i = 0; i < size; ++i) std::swap(list[i], list[GetRandomInt(i, size)]);
}

}  // namespace game::MUtils
