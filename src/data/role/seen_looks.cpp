/*
 * Converts seen looks to JSON text and back, as an array of objects such as {"getTime":7,"id":3}.
 */
#include "data/role/seen_looks.h"

#include <nlohmann/json.hpp>

namespace game {

std::optional<SeenTimes> SeenLooks(const std::string& text) {
  // With false as the last argument, bad text gives a discarded value instead of an exception, and
  // that is no array.
  const auto list = nlohmann::json::parse(text, nullptr, false);
  if (!list.is_array()) return std::nullopt;
  SeenTimes seen;
  for (const auto& entry : list) {
    const auto id = entry.find("id"), time = entry.find("getTime");
    if (id == entry.end() || time == entry.end() || !id->is_number() || !time->is_number()) continue;
    // The first entry wins if an id occurs twice.
    seen.emplace(id->get<int32_t>(), time->get<int64_t>());
  }
  return seen;
}

std::string SeenLooksText(const SeenTimes& seen) {
  auto list = nlohmann::json::array();
  for (const auto& [id, time] : seen) list.push_back({{"id", id}, {"getTime", time}});
  return list.dump();
}

}  // namespace game
