#pragma once

#include <cstdint>
#include <string>
#include <string_view>
#include <vector>

namespace game {

struct NewFunctionTemplateVO;

// What the look-ups need from the layers above. Without it there is no player and no battle.
class LookupContext {
 public:
  virtual ~LookupContext() = default;

  virtual int32_t LevelId() const { return 0; }  // the level of the battle or scene
  virtual int32_t RoleLevel() const { return 0; }
  // What opens from this role level on without a row of its own, in the form of such rows.
  virtual std::vector<NewFunctionTemplateVO> OtherOpenings(int32_t level) const;
  virtual int32_t Draw(int32_t) { return 0; }  // at random from 0 up to, but not, the given number

  virtual std::string Language() const { return {}; }
  virtual void UseDefaultLanguage() {}

  // An asset that is no table of the game; scripts may have one of that name.
  virtual void TakeUnknownTable(std::string_view, std::string_view) {}
};

LookupContext& Lookups();
void SetLookupContext(LookupContext* context);  // null for none

}  // namespace game
