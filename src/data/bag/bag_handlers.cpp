/*
 * Takes the server's answers about the bag and passes them on. The bag's store is updated before
 * the dots are touched, because their checks read that store. Equipment and items reach different
 * checks, and the answer to a used item goes on whole to the data hub.
 */
#include "data/bag/bag_data_center.h"
#include "data/bag/bag_dots.h"
#include "data/dots/dots.h"
#include "data/dots/means_dots.h"
#include "data/heroes/hero_dots.h"
#include "data/items/item_info.h"
#include "data_types/GiftpackageChooseCallBack.h"
#include "enums/items.h"
#include "protocol/answers.h"
#include "shell/data_hub.h"
#include "shell/toast.h"

namespace game {
namespace {

// Shared by the full list and the update, so that both refresh the same three checks.
void TouchEquipmentDots() {
  TouchDots(HeroDots::HeroHasStrongEquip);
  TouchDots(CheckEquipmentToCompose);
  TouchDots(HeroDots::CheckMainCityHeroRP);
}

void GC_Show_EquipBagInfo_List(const Shared<GC_Show_EquipBagInfo_List_Msg>& msg) {
  BagDataCenter::ReceiveEquipInBag(*msg);
  TouchEquipmentDots();
}

void GC_UpDate_EquipBagInfo_List(const Shared<GC_UpDate_EquipBagInfo_List_Msg>& msg) {
  BagDataCenter::UpdateEquipInBag(*msg);
  TouchEquipmentDots();
}

void GC_Show_ItemBagInfo_List(const Shared<GC_Show_ItemBagInfo_List_Msg>& msg) {
  BagDataCenter::ReceiveItemOrFragmentInBag(*msg);
  TouchDots(CheckBagDots);
  TouchDotsOfMeans();
}

void GC_UpDate_ItemBagInfo_List(const Shared<GC_UpDate_ItemBagInfo_List_Msg>& msg) {
  BagDataCenter::UpdateItemOrFragmentInBag(*msg);
  if (msg->bagType == BagDataCenter::Item) TouchDots(CheckBagDots);
  TouchDotsOfMeans();
  // The message's item type, not its bag type, decides on the toast, so this does not depend on
  // the branch above.
  if (EItemType{msg->itemType} == EItemType::Skin) {
    Toast("Skin_Use_Success", AppearanceOf(EItemType::Skin, msg->itemId).Name());
  }
}

void GC_UseItem_GiveItem(const Shared<GC_UseItem_GiveItem_Msg>& msg) {
  DynamicDataCenter::Current().ReceiveSubData(EmDataType::GiftpackageChooseCallBack, {msg});
}

const AnswerHandlers kBagHandlers{GC_Show_EquipBagInfo_List, GC_UpDate_EquipBagInfo_List,
                                  GC_Show_ItemBagInfo_List, GC_UpDate_ItemBagInfo_List, GC_UseItem_GiveItem};

}  // namespace
}  // namespace game
