#pragma once

#include <cstdint>
#include <map>
#include <optional>
#include <set>
#include <string>
#include <string_view>
#include <variant>

#include "engine/base/ref.h"
#include "engine/base/singular.h"
#include "engine/files.h"

namespace game {

struct AppEvents;

// Small values that outlive the program, by their exact keys. A value of another type reads as the default.
// Written when the program is paused or ends; Save() is for what must not wait. Another game on the same
// folder keeps what it has written meanwhile.
class Preferences : public Object, public Singular<Preferences> {
 public:
  Preferences(const Path& folder, AppEvents& events);
  ~Preferences() override { Save(); }

  int32_t GetInt(std::string_view key, int32_t otherwise = 0) const { return Get(key, otherwise); }
  float GetFloat(std::string_view key, float otherwise = 0) const { return Get(key, otherwise); }
  std::string GetString(std::string_view key, std::string_view otherwise = "") const {
    return Get(key, std::string(otherwise));
  }
  void SetInt(std::string_view key, int32_t value) { Set(key, value); }
  void SetFloat(std::string_view key, float value) { Set(key, value); }
  void SetString(std::string_view key, std::string_view value) { Set(key, std::string(value)); }
  bool Has(std::string_view key) const { return values_.contains(key); }
  void Delete(std::string_view key);
  void DeleteAll();
  void Save();

 private:
  using Stored = std::variant<int32_t, float, std::string>;
  template <class T>
  T Get(std::string_view key, T otherwise) const {
    const auto found = values_.find(key);
    const T* value = found == values_.end() ? nullptr : std::get_if<T>(&found->second);
    return value ? *value : otherwise;
  }
  using Values = std::map<std::string, Stored, std::less<>>;
  void Set(std::string_view key, Stored value);
  std::optional<std::string> Text() const;                     // null if there is a file that can't be read
  std::optional<Values> Parse(const std::string& text) const;  // null if it is damaged
  void PutAside() const;

  Path file_;
  Values values_;
  std::set<std::string, std::less<>> changed_;  // since the last writing
};

}  // namespace game
