#pragma once

#include <cstdint>
#include <initializer_list>
#include <string>
#include <string_view>
#include <vector>

namespace game {

// What the look-ups need from the layers above. Without it there is no player and no battle.
class LookupContext {
 public:
  virtual ~LookupContext() = default;

  virtual int32_t LevelId() const { return 0; }  // the level of the battle or scene
  virtual int32_t RoleLevel() const { return 0; }
  virtual std::vector<int32_t> HaremHeroes() const { return {}; }
  virtual int32_t Draw(int32_t) { return 0; }  // at random from 0 up to, but not, the given number

  virtual std::string Language() const { return {}; }
  virtual void UseDefaultLanguage() {}
  virtual std::string Text(std::string_view key) const { return std::string(key); }
  // The text of the key with {0}, {1}, ... filled.
  virtual std::string Text(std::string_view key, std::initializer_list<std::string>) const {
    return Text(key);
  }

  // An asset that is no table of the game; scripts may have one of that name.
  virtual void TakeUnknownTable(std::string_view, std::string_view) {}
};

LookupContext& Lookups();
void SetLookupContext(LookupContext* context);  // null for none

}  // namespace game
