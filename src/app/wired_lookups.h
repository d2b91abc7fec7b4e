#pragma once

#include "tables/lookup_context.h"

namespace game {

// Supplies the tables' look-ups with the player, the scene and the language, for as long as it lives.
class WiredLookups : public LookupContext {
 public:
  WiredLookups() { SetLookupContext(this); }
  ~WiredLookups() override { SetLookupContext(nullptr); }

  int32_t LevelId() const override;
  int32_t RoleLevel() const override;
  std::vector<int32_t> HaremHeroes() const override;
  int32_t Draw(int32_t end) override;
  std::string Language() const override;
  void UseDefaultLanguage() override;
  std::string Text(std::string_view key) const override;
  std::string Text(std::string_view key, std::initializer_list<std::string> values) const override;
  void TakeUnknownTable(std::string_view name, std::string_view bytes) override;
};

}  // namespace game
