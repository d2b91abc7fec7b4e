/*
 * Gives tables text that is valid UTF-8, copying only where something must be replaced. The quick
 * ASCII test spares most plain text the full check.
 */
#include "tables/text.h"

#include <cstring>
#include <string>

#include "engine/text.h"

namespace game {
namespace {

bool IsAscii(std::string_view text) {
  uint64_t seen = 0, next;
  for (; text.size() >= 8; text.remove_prefix(8)) {
    std::memcpy(&next, text.data(), 8);
    // Any byte from 128 up leaves its top bit in `seen`.
    seen |= next;
  }
  for (const char c : text) seen |= static_cast<uint8_t>(c);
  return !(seen & 0x8080808080808080u);
}

}  // namespace

std::string_view CleanUtf8(std::string_view text, Arena& arena) {
  if (IsAscii(text) || IsUtf8(text)) return text;
  std::string clean;
  while (!text.empty()) AppendCharacter(clean, NextCharacter(text));
  // `clean` ends with this call, so the result has to lie in the arena.
  return arena.Copy(clean);
}

}  // namespace game
