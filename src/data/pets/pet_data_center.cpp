/*
 * Holds the state of the player's pet for one login. The full info message overwrites it, while
 * each feeding answer advances the wish total and then calls the pet screen. Two table lookups
 * serve the display, one for the row of a pet or its unreal form and one for the luck text.
 */
#include "data/pets/pet_data_center.h"

#include "core/lifetime.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data_types/BeastData.h"
#include "protocol/answers.h"
#include "protocol/pet.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/pets.h"

namespace game {
namespace {

constexpr int32_t kFeedingEndsHold = 2;  // a type of GC_Pet_Up

PerLogin<PetDataCenter::Pet> own_pet;

void OnPetReceived(const Shared<GC_Show_Pet_Info_Msg>& msg) {
  own_pet->curPetID = msg->id;
  own_pet->openWishValue = msg->wishNum;
  own_pet->curUnrealID = msg->onFashionDressId;
  own_pet->curPetPower = msg->fight;
  own_pet->ownPetUnrealList = ItemsOf(msg->fashionDress);
  own_pet->lastTime = msg->lastTime;
  Publish(EmDataType::BeastData);
}

void OnPetUpDataReceived(const Shared<GC_Pet_Up_Msg>& msg) {
  own_pet->critNum = msg->crit;
  own_pet->feeding.End();
  // The slider's start must be taken before the new wishes are added: with 30 so far and 20
  // gained, it starts at 30 and the total becomes 50. The test for the first wish needs the old
  // total too.
  own_pet->sliderStartWishValue = own_pet->openWishValue;
  if (own_pet->openWishValue == 0) own_pet->lastTime = ServerNow();  // the wishes' time begins with the first
  own_pet->openWishValue += msg->wishNum;
  own_pet->curWishValue = msg->nowWishNum;
  // A zero leaves the earlier value in place.
  if (msg->fight != 0) own_pet->powerAfter = msg->fight;
  if (msg->type == kFeedingEndsHold) ScreenSlot<PetScreen>::Call(&PetScreen::OnItemRelease);
  ScreenSlot<PetScreen>::Call(&PetScreen::OnFed);
}

const AnswerHandlers kPetHandlers{OnPetReceived, OnPetUpDataReceived};

}  // namespace

PetDataCenter::Pet& PetDataCenter::State() { return *own_pet; }

Ptr<const PetTemplateVO> PetDataCenter::GetPetTempVO(int32_t tempPetID, int32_t tempUnrealID) {
  return PetTemplateVODataCenter::GetTemplateVO(tempUnrealID != 0 ? tempUnrealID : tempPetID, true);
}

// Scales the value to the table's units, so 0.25 is looked up as 2500. Both bounds are inclusive
// and the first matching row wins; without a match the text is empty.
std::string PetDataCenter::GetCurrentPetTips(float luckyValue) {
  const float luck = luckyValue * 10000;
  for (const PetLuckyValueTemplateVO& row : PetLuckyValueTemplateVODataCenter::All()) {
    if (static_cast<float>(row.petValuelow) <= luck && luck <= static_cast<float>(row.petValueup))
      return TextOf(row.describe);
  }
  return {};
}

}  // namespace game
