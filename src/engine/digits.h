#pragma once

#include <initializer_list>

namespace game {

// A digit that an Arabic, Persian, Indian or Chinese keyboard writes as the Latin one; others stay.
constexpr char32_t LatinDigit(char32_t character) {
  for (const char32_t zero : {U'\u0660', U'\u06F0', U'\u0966', U'\uFF10'}) {
    if (character >= zero && character <= zero + 9) return U'0' + (character - zero);
  }
  return character;
}

}  // namespace game
