#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <string_view>

namespace game {

// How a thing of any kind is shown: `itemType` is an EItemType, `itemID` the thing within that kind.
struct CommonItemInfoBundle {
  int32_t itemType = 0;
  int32_t itemID = 0;
  int32_t iconID = 0;  // for UIImageCtrl; 0 is none
  std::string nameID;  // the key of the name
  std::string myName;
  std::string desc;
  int32_t grade = 0;     // its quality
  int64_t ownCount = 0;  // how many: whoever shows it says so
  bool isGoldEdge = false;
  int32_t heroLevel = 0;
  int32_t heroLevelIconID = 0;  // a picture on the picture
  int32_t textStar = -1;        // of heroes, equipment and what they are made from
  int32_t itemStar = -1;
  int32_t campType = 0;
  int32_t skinId = 0;
  std::string secStonePosMark;

  bool isHeroFragment() const;
  bool isSkinFrament() const;
  bool isImportant() const;
};

// None for kind 0 without an id, and for a kind that nobody knows. A thing that is in no table has only its
// kind and id. `extra` tells what its owner made of it: for a hero "SKIN" or "OneKey_LEVEL", for equipment
// "CAMP|STARS".
std::optional<CommonItemInfoBundle> GetCommonItemInfo(int32_t itemType, int32_t itemId,
                                                      std::string_view extra = "");

}  // namespace game
