/*
 * Groups the recordings of a JSON list by name once, in the constructor, so that the pointers and
 * spans handed out later stay undisturbed while Pick() moves on the group's last index.
 */
#include "engine/audio/sound_list.h"

#include <nlohmann/json.hpp>

#include "engine/base/error.h"

namespace game {

SoundList::SoundList(std::string_view text) {
  try {
    for (const auto& sound : nlohmann::json::parse(text)) {
      const std::string name = sound.at("name"), path = sound.at("file");
      // Without a slash rfind gives npos, and adding 1 wraps to 0: the whole path is kept.
      const Entry entry = {path.substr(path.rfind('/') + 1), sound.value("loop", false)};
      choices_[name].entries.push_back(entry);
      // Listed a second time under the shared name, so both names find it.
      if (sound.contains("one_of")) choices_[sound["one_of"]].entries.push_back(entry);
    }
  } catch (const nlohmann::json::exception& error) {
    throw GameError(Join("list of sounds: ", error.what()));
  }
}

const SoundList::Entry* SoundList::Pick(std::string_view name) {
  const auto found = choices_.find(name);
  if (found == choices_.end()) return nullptr;
  auto& [entries, last] = found->second;
  const auto count = static_cast<int32_t>(entries.size());
  // Any but the last one.
  last = (last + static_cast<size_t>(random_.Int(1, count))) % entries.size();
  return &entries[last];
}

std::span<const SoundList::Entry> SoundList::Recordings(std::string_view name) const {
  const auto found = choices_.find(name);
  return found == choices_.end() ? std::span<const Entry>() : found->second.entries;
}

}  // namespace game
