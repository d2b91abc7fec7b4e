#include "engine/preferences.h"

#include <nlohmann/json.hpp>

#include "engine/app_events.h"

namespace game {

using nlohmann::json;

Preferences::Preferences(const Path& folder, AppEvents& events) : file_(folder / "preferences.json") {
  events.paused.Add({this, [this](bool) { Save(); }});
  events.quitting.Add(this, &Preferences::Save);
  Load();
}

void Preferences::Load() {
  const auto text = ReadFile(file_);
  if (!text) return;
  try {
    const json all = json::parse(*text);
    for (const auto& [key, value] : all.items()) {
      if (value.is_number_integer()) {
        values_[key] = value.get<int32_t>();
      } else if (value.is_number()) {
        values_[key] = value.get<float>();
      } else if (value.is_string()) {
        values_[key] = value.get<std::string>();
      }
    }
  } catch (const json::exception& error) {
    LogError(file_.string(), ": ", error.what(), "; kept as .broken");
    std::error_code ignored;
    std::filesystem::rename(file_, Path(file_) += ".broken", ignored);
  }
}

void Preferences::Set(std::string_view key, Stored value) {
  const auto [place, added] = values_.try_emplace(std::string(key), value);
  changed_ |= added || place->second != value;
  place->second = std::move(value);
}

void Preferences::Delete(std::string_view key) {
  const auto found = values_.find(key);
  if (found == values_.end()) return;
  values_.erase(found);
  changed_ = true;
}

void Preferences::DeleteAll() {
  changed_ |= !values_.empty();
  values_.clear();
}

void Preferences::Save() {
  if (!changed_) return;
  json all = json::object();
  for (const auto& [key, value] : values_) std::visit([&](const auto& plain) { all[key] = plain; }, value);
  changed_ = !WriteFile(file_, all.dump(1, ' ', false, json::error_handler_t::replace));
}

}  // namespace game
