#pragma once

#include "data/club/club_data_center.h"
#include "data/items/cost.h"
#include "data/system/system_data_center.h"
#include "enums/items.h"
#include "tables/rows/base.h"
#include "tables/rows/club.h"
#include "tables/static_data_center.h"
#include "widgets/texts/written_text.h"

namespace game::club {

inline Cost FoundingCost() {
  return {EItemType::Diamond, 0, StaticDataCenter::GetClubConstVO()->createMoney};
}
inline Cost RenamingCost() { return {EItemType::Diamond, 0, StaticDataCenter::GetClubConstVO()->costMoney}; }

// On a merged server a club's name begins with its first server and a dot, which is no part of what its
// members write.
inline std::string_view OwnNamePart(std::string_view name) {
  const size_t dot = SystemDataCenter::isCombineServer > 0 ? name.find('.') : name.npos;
  return dot == name.npos ? name : name.substr(dot + 1);
}

inline WrittenText ClubName(std::string_view name) {
  return {name, StaticDataCenter::GetConstVO()->club_name_max, "ClubRename_WordCountLimit",
          "ClubRename_NoInput"};
}
inline WrittenText ClubFlag(std::string_view flag) {
  return {flag, StaticDataCenter::GetConstVO()->club_name_symbol_max, "ClubFlag_DefaultText",
          "ClubFlag_NoInput"};
}

}  // namespace game::club
