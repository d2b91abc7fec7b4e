/*
 * Keeps typed values in memory and merges them into a JSON file. The constructor loads the file or
 * puts a useless one aside; Set and Delete change only values_ and note the key in changed_. Save
 * reads the file again, lays just the changed keys over it and writes the result, so keys written
 * there by others meanwhile survive.
 */
#include "engine/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/app_events.h"

namespace game {

using nlohmann::json;

Preferences::Preferences(const Path& folder, AppEvents& events) : file_(folder / "preferences.json") {
  events.paused.Add({this, [this](bool) { Save(); }});
  events.quitting.Add(this, &Preferences::Save);
  const auto text = Text();
  if (auto kept = text ? Parse(*text) : std::nullopt) {
    values_ = *std::move(kept);
  } else {
    PutAside();
  }
}

std::optional<std::string> Preferences::Text() const {
  std::error_code error;
  // A missing file counts as an empty object. One that is there but can't be read gives null: the
  // constructor puts it aside, while Save leaves it alone.
  const bool is_there = std::filesystem::status(file_, error).type() != std::filesystem::file_type::not_found;
  return is_there ? ReadFile(file_) : "{}";
}

std::optional<Preferences::Values> Preferences::Parse(const std::string& text) const {
  Values values;
  try {
    const json all = json::parse(text);
    for (const auto& [key, value] : all.items()) {
      // Integers must be asked for first, as is_number() holds for them too.
      if (value.is_number_integer()) {
        values[key] = value.get<int32_t>();
      } else if (value.is_number()) {
        values[key] = value.get<float>();
      } else if (value.is_string()) {
        values[key] = value.get<std::string>();
      }
    }
  } catch (const json::exception& error) {
    LogError(file_.string(), ": ", error.what());
    return std::nullopt;
  }
  return values;
}

// The first ones stay, as they may hold most; of many, the last place is taken again.
void Preferences::PutAside() const {
  constexpr int kMostKept = 5;
  std::error_code ignored;
  Path aside = Path(file_) += ".broken";
  // Tries .broken, then .broken2 up to .broken5. If the first four exist, .broken5 is taken
  // without a look and replaced.
  for (int number = 2; number <= kMostKept && std::filesystem::exists(aside, ignored); ++number)
    aside = Path(file_) += Join(".broken", number);
  LogError(file_.string(), " can't be used; kept as ", aside.filename().string());
  std::filesystem::rename(file_, aside, ignored);
}

void Preferences::Set(std::string_view key, Stored value) {
  const auto [place, added] = values_.try_emplace(std::string(key), value);
  // Setting an equal value marks nothing, so it causes no writing. An int 1 and a float 1 differ,
  // since variants compare their type first.
  if (added || place->second != value) changed_.emplace(key);
  place->second = std::move(value);
}

void Preferences::Delete(std::string_view key) {
  const auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.erase(found);
  changed_.emplace(key);
}

void Preferences::DeleteAll() {
  for (const auto& [key, value] : std::exchange(values_, {})) changed_.insert(key);
}

void Preferences::Save() {
  if (changed_.empty()) return;
  const auto text = Text();
  if (!text) return LogError(file_.string(), " can't be read now, so nothing is written over it");
  auto read = Parse(*text);
  if (!read) PutAside();
  // If the file was damaged meanwhile, all values in memory take its place.
  Values kept = read ? *std::move(read) : values_;
  for (const std::string& key : changed_) {
    // A changed key without a value of its own was deleted. With a=1, b=2 on disk, a deleted here
    // and b set to 3 by another game, b=3 remains.
    kept.erase(key);
    if (const auto own = values_.find(key); own != values_.end()) kept.insert(*own);
  }
  json all = json::object();
  for (const auto& [key, value] : kept) std::visit([&](const auto& plain) { all[key] = plain; }, value);
  // Broken UTF-8 is replaced, as dump() would otherwise throw. After a failed writing the keys
  // stay marked for the next Save.
  if (WriteFile(file_, all.dump(1, ' ', false, json::error_handler_t::replace))) changed_.clear();
}

}  // namespace game
