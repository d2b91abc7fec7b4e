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
  std::vector<NewFunctionTemplateVO> OtherOpenings(int32_t level) const override;
  int32_t Draw(int32_t end) override;
  std::string Language() const override;
  void UseDefaultLanguage() override;
  void TakeUnknownTable(std::string_view name, std::string_view bytes) override;
};

}  // namespace game
