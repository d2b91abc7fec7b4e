#pragma once

#include <cstdint>
#include <string>
#include <string_view>

#include "engine/base/shared.h"
#include "shell/amount.h"

namespace game {

enum class EItemType : int32_t;

// What the tables say about a thing of any kind: `itemType` is an EItemType, `itemID` the thing within that
// kind.
struct ItemAppearance {
  int32_t itemType = 0;
  int32_t itemID = 0;
  bool known = false;       // whether the game knows this kind
  int32_t iconID = 0;       // for UIImageCtrl; 0 is none
  std::string_view nameID;  // text keys
  std::string_view descID;
  int32_t grade = 0;  // its quality
  bool isGoldEdge = false;
  int32_t heroLevel = 0;
  int32_t heroLevelIconID = 0;  // an image over the icon
  int32_t textStar = -1;        // of heroes, equipment and what they are made from
  int32_t itemStar = -1;
  int32_t campType = 0;
  int32_t skinId = 0;
  std::string_view secStonePosMark;

  std::string_view Name() const;       // valid until the language changes
  std::string_view NameColor() const;  // the code of its quality's colour
  bool isHeroFragment() const;
  bool isSkinFrament() const;
  bool isImportant() const;
};

// Allocates nothing without `extra`, which says what its owner made of the thing: for a hero "SKIN" or
// "OneKey_LEVEL", for equipment "CAMP|STARS". A thing that is in no table has only its kind and id.
ItemAppearance AppearanceOf(int32_t itemType, int32_t itemId, std::string_view extra = "");
inline ItemAppearance AppearanceOf(EItemType kind, int32_t id, std::string_view extra = "") {
  return AppearanceOf(static_cast<int32_t>(kind), id, extra);
}

// Asks whether to buy it, and how many there are if it is more than one.
std::string BuyQuestion(const Amount& goods);

// The same with its texts, as cells and tips show it.
struct CommonItemInfoBundle : ItemAppearance, Record {
  std::string ColoredName() const;  // in the colour of its quality

  std::string myName;
  std::string desc;
  int64_t ownCount = 0;
};
// A kind that neither the game nor a script knows gives a blank record.
CommonItemInfoBundle GetCommonItemInfo(int32_t itemType, int32_t itemId, std::string_view extra = "",
                                       bool getOwnCount = false);
inline CommonItemInfoBundle GetCommonItemInfo(EItemType kind, int32_t id, std::string_view extra = "",
                                              bool getOwnCount = false) {
  return GetCommonItemInfo(static_cast<int32_t>(kind), id, extra, getOwnCount);
}
bool IsCurrency(int32_t itemType);

}  // namespace game
