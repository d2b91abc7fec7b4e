/*
 * Fills the icon of a pet with its head, quality frame, advance and name. The SetIcon() forms for
 * a row and for a pet end in the one that takes plain values, and SetPet() goes through the form
 * for a pet. That last form and SetEmpty() set the same parts, so an icon used again keeps nothing
 * of the pet before.
 */
#include "widgets/players/beast_icon.h"

#include "core/common_define.h"
#include "data/pets/pet_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/ui/play_sound.h"
#include "protocol/common.h"
#include "shell/texts.h"
#include "tables/rows/pets.h"
#include "widgets/items/icon_ctrl.h"
#include "widgets/parts/show.h"
#include "widgets/parts/show_text.h"

namespace game {

static const ComponentClass<BeastIconCtrl> kBeastIconClass;

void BeastIconCtrl::SetIcon(const PetTemplateVO& row) {
  SetIcon(row.headIcon, row.grade, TextOf(row.sacredNameID), row.sacredLv);
}

void BeastIconCtrl::SetIcon(const RolePet& pet) {
  const auto own = PetDataCenter::GetPetTempVO(pet.petId, 0),
             looks = PetDataCenter::GetPetTempVO(pet.petId, pet.dressId);
  // The costume's row gives head and name, the row for costume 0 gives grade and advance.
  if (own && looks) SetIcon(looks->headIcon, own->grade, TextOf(looks->sacredNameID), own->sacredLv);
}

void BeastIconCtrl::SetPet(int32_t pet, int32_t costume) {
  // Emptied first, because SetIcon() leaves the icon as it is when a row is missing.
  SetEmpty();
  if (pet <= 0) return;
  RolePet worn;
  worn.petId = pet;
  worn.dressId = costume;
  SetIcon(worn);
}

void BeastIconCtrl::SetIcon(int32_t iconID, int32_t grade, std::string_view petName, int32_t advance) {
  part::Show(lockMark, false);
  part::ShowImage(iconImage, iconID);
  part::ShowSprite(iconBg, QualityFrame(grade));
  part::ShowText(iconAdvance, {"+", advance});
  part::ShowText(beastName, {petName});
}

void BeastIconCtrl::SetEmpty() {
  part::ShowImage(iconImage, 0);
  part::ShowSprite(iconBg, QualityFrame(0));
  part::ShowText(iconAdvance, {""});
  part::ShowText(beastName, {""});
  part::Show(lockMark, true);
}

void BeastIconCtrl::OnClick() {
  if (!msgReceiver || functionName.empty()) return;
  SoundClick(node(), kTapSound);
  msgReceiver->Send(functionName, {Value(this)});
}

}  // namespace game
