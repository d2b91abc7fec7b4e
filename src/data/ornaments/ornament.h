#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "protocol/ornament.h"

namespace game {

struct OrnamentsRefineTemplateVO;
struct OrnamentsTemplateVO;

// One ornament, owned or only shown. An owned one stays the same object; answers replace its record.
struct OrnamentDataInfo : Record {
  using Entry = Shared<OrnamentDataInfo>;

  int32_t fight = 0;                      // its power, at the level that it had when it came
  Shared<OrnamentsInfo> OrnamentBagInfo;  // null in a preview of the row alone
  Ptr<const OrnamentsTemplateVO> ornamentsTempVO;
  int32_t provideExp = 0;  // when it is fed to another
  int64_t ownHeroSortValue = 0;

  int64_t Key() const { return OrnamentBagInfo->key; }
  int64_t Wearer() const { return OrnamentBagInfo ? OrnamentBagInfo->heroKey : 0; }
  bool IsExperience() const;  // serves only as material
  void CalculateProvideExp();
  void UpdateHeroSortValue();  // before sorting for the bag

  // Whether `a` comes first. Both have a row.
  static bool BagListSortFunc(const Entry& a, const Entry& b);
  static bool EnhanceChooseMaterialSortFunc(const Entry& a, const Entry& b);
  static bool PickShowSortFunc(const Entry& a, const Entry& b);  // among those that raids bring
};
using OrnamentList = std::vector<Shared<OrnamentDataInfo>>;

// One stack of the pieces that ornaments are composed of.
struct OrnamentChipsDataInfo : Record {
  Shared<game::OrnamentsChipInfo> OrnamentChipsInfo;
  Ptr<const OrnamentsTemplateVO> ornamentsTempVO;  // null if the table lacks the code

  int64_t Key() const { return OrnamentChipsInfo->key; }
};

// One of the eight attributes of ornaments, with the columns that hold it.
struct OrnamentAttribute {
  std::string_view key;  // of its name, which also selects its icon
  int32_t OrnamentsTemplateVO::*base;
  int32_t OrnamentsTemplateVO::*per_level;
  int32_t OrnamentsRefineTemplateVO::*refine_bonus;  // hundredths of a percent
  bool is_percent = true;                            // so are the other two

  int32_t At(const OrnamentsTemplateVO& row, int32_t level) const;
  std::string Text(int32_t value) const;
  static std::string PercentText(int32_t hundredths);
  static std::span<const OrnamentAttribute> All();  // in the order of every display
};

}  // namespace game
