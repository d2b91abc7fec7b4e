/*
 * Keeps small values in the device's preferences, under keys made from a name, the server and the
 * role. An entry asks PreferRole for its key and hands it to the functions in `detail`. An empty
 * key stands for a missing role: reads then give the default, and writes and deletions are
 * dropped. So PreferRole::Set has to come before any use of an entry that isn't global.
 */
#include "framework/prefs/player_prefer_entries.h"

#include <algorithm>
#include <limits>

#include "engine/preferences.h"

namespace game {

void PreferRole::Set(int32_t serverID, int64_t roleKey) {
  server_ = std::to_string(serverID);
  role_ = std::to_string(roleKey);
}

// For the name "Tab", server 3, role 42 and part "7", RoleAndId gives "Tab3427", PartAndRole
// "Tab7342", OtherRole "Tab37" and Role "Tab342".
std::string PreferRole::Key(PreferKey form, std::string_view name, const std::string& part) const {
  const std::string text(name);
  if (form == PreferKey::Global) return text;
  // Forget clears only the server, so this test alone tells whether there is a role.
  if (server_.empty()) return {};
  switch (form) {
    case PreferKey::RoleAndId: return text + server_ + role_ + part;
    case PreferKey::PartAndRole: return text + part + server_ + role_;
    case PreferKey::OtherRole: return text + server_ + part;
    default: return text + server_ + role_;
  }
}

namespace detail {

template <>
int32_t ReadPrefer(const std::string& key, const int32_t& otherwise) {
  return key.empty() ? otherwise : Preferences::Current().GetInt(key, otherwise);
}
template <>
float ReadPrefer(const std::string& key, const float& otherwise) {
  return key.empty() ? otherwise : Preferences::Current().GetFloat(key, otherwise);
}
template <>
std::string ReadPrefer(const std::string& key, const std::string& otherwise) {
  return key.empty() ? otherwise : Preferences::Current().GetString(key, otherwise);
}
// Only a stored 1 is true; -1 counts as nothing.
template <>
bool ReadPrefer(const std::string& key, const bool& otherwise) {
  const int32_t stored = ReadPrefer<int32_t>(key, -1);
  return stored == -1 ? otherwise : stored == 1;
}

// Writes and deletions of each type end here, so an empty key skips the save as well.
template <class Set>
void Write(const std::string& key, PreferSave save, Set set) {
  if (key.empty()) return;
  set(Preferences::Current());
  if (save == PreferSave::Now) Preferences::Current().Save();
}
template <>
void WritePrefer(const std::string& key, const int32_t& value, PreferSave save) {
  Write(key, save, [&](Preferences& store) { store.SetInt(key, value); });
}
template <>
void WritePrefer(const std::string& key, const float& value, PreferSave save) {
  Write(key, save, [&](Preferences& store) { store.SetFloat(key, value); });
}
template <>
void WritePrefer(const std::string& key, const std::string& value, PreferSave save) {
  Write(key, save, [&](Preferences& store) { store.SetString(key, value); });
}
template <>
void WritePrefer(const std::string& key, const bool& value, PreferSave save) {
  // False is stored as 0, not as -1, so that it reads back as false even where the default is
  // true.
  WritePrefer<int32_t>(key, value ? 1 : 0, save);
}

void DeletePrefer(const std::string& key) {
  // Saves at once, whatever the entry's own PreferSave says.
  Write(key, PreferSave::Now, [&](Preferences& store) { store.Delete(key); });
}

}  // namespace detail

void PlayerPreferEntries::setOnlineRewardTimeLeft(int32_t seconds) {
  const int64_t most = std::numeric_limits<int32_t>::max();
  // Multiplied in 64 bits, then limited: 3,000,000 s would be 3,000,000,000 ms and is stored as
  // 2,147,483,647.
  OnlineRewardTimeLeft.Set(static_cast<int32_t>(std::clamp<int64_t>(int64_t{seconds} * 1000, -most, most)));
}

int32_t PlayerPreferEntries::GetInt(std::string_view key, int32_t otherwise) {
  // The entry only views the key's text, which is enough as it is gone when this statement ends.
  return Int(key, otherwise, Later).Get();
}
// The 0 is a default for reading and plays no part in the write.
void PlayerPreferEntries::SetInt(std::string_view key, int32_t value) { Int(key, 0, Later).Set(value); }
std::string PlayerPreferEntries::GetString(std::string_view key, std::string_view otherwise) {
  return Text(key, otherwise, Later).Get();
}
void PlayerPreferEntries::SetString(std::string_view key, std::string_view value) {
  Text(key, "", Later).Set(std::string(value));
}
bool PlayerPreferEntries::GetBool(std::string_view key, bool otherwise) {
  return Bool(key, otherwise, Later).Get();
}
void PlayerPreferEntries::SetBool(std::string_view key, bool value) { Bool(key, false, Later).Set(value); }

}  // namespace game
