/*
 * Formats numbers with to_chars in fixed notation, after naming the values that are not finite.
 */
#include "engine/base/number_text.h"

#include <charconv>
#include <cmath>

namespace game {
namespace {

template <class T>
std::string Shortest(T number) {
  if (std::isnan(number)) return "NaN";
  if (std::isinf(number)) return number < 0 ? "-Infinity" : "Infinity";
  // Fixed notation spells 5e-324 with 324 decimals, hence the room.
  char text[512];
  return {text, std::to_chars(text, text + sizeof(text), number, std::chars_format::fixed).ptr};
}

}  // namespace

std::string NumberText(float number) { return Shortest(number); }
std::string NumberText(double number) { return Shortest(number); }

}  // namespace game
