#pragma once

#include <string>
#include <vector>

#include "data/under_way.h"
#include "engine/base/shared.h"

namespace game {

struct PetTemplateVO;

// Filled by the open pet screen.
class PetScreen {
 public:
  virtual ~PetScreen() = default;
  virtual void OnItemRelease() = 0;  // ends a held feeding
  virtual void OnFed() = 0;          // shows the gain
};

// The player's one pet, which grows by feeding.
class PetDataCenter {
 public:
  struct Pet {
    int32_t curPetID = 0;
    int32_t curUnrealID = 0;  // the illusion that it wears
    std::vector<int32_t> ownPetUnrealList;
    int64_t curPetPower = 0;
    int32_t openWishValue = 0;
    int64_t lastTime = 0;  // the wish value is cleared the row's cleaningTime after it
    UnderWay feeding;

    // Of the last feeding.
    int32_t critNum = 0;
    int32_t curWishValue = 0;          // the wishes after it, less those that a growth has used
    int32_t sliderStartWishValue = 0;  // openWishValue before it
    int64_t powerAfter = 0;            // with its growth, if any; curPetPower follows later
  };
  static Pet& State();

  static Ptr<const PetTemplateVO> GetPetTempVO(int32_t tempPetID, int32_t tempUnrealID);
  static std::string GetCurrentPetTips(float luckyValue);  // 0 to 1: how far its wish has come true
};

}  // namespace game
