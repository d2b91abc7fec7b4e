/*
 * Passes the server's hero answers on to the classes that keep the data, then lets the rest of the
 * client know. Where a handler does both, the data is updated first, because the timers, events
 * and dots that follow are worked out from it. Some entries of kHeroHandlers are methods of other
 * classes, which take their message directly. The refund for a star-up comes by another way, as a
 * registered reward notice.
 */
#include "data/bag/bag_dots.h"
#include "data/dots/dots.h"
#include "data/heroes/hero_contract.h"
#include "data/heroes/hero_dots.h"
#include "data/heroes/hero_fates.h"
#include "data/heroes/hero_fragments.h"
#include "data/heroes/hero_materials.h"
#include "data/heroes/hero_rebirth.h"
#include "data/heroes/hero_reveal.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_skins.h"
#include "data/heroes/hero_updates.h"
#include "data/items/reward_notice.h"
#include "data/items/reward_popup.h"
#include "data/publish.h"
#include "data_types/HERO_DATA_LIST.h"
#include "data_types/HERO_DEBRIS_DATA_LIST.h"
#include "enums/items.h"
#include "panels/HeroAwakeningRestitutionPanel.h"
#include "protocol/answers.h"
#include "protocol/fate.h"
#include "shell/screen_slot.h"
#include "shell/toast.h"

namespace game {
namespace {

void GC_HeroDetailedList_Show(const Shared<GC_HeroDetailedList_Show_Msg>& answer) {
  HeroUpdates::OnHeroDetailedListReceived(*answer);
  // The trial hero may have come, gone or got another end with this list, so his timer is set anew
  // from the heroes just stored.
  HeroContractDataCenter::AwaitFarewell();
  Publish(EmDataType::HERO_DATA_LIST);
  TouchDots(HeroDots::HeroHasStrongEquip);
}

void GC_HeroDecomposeList(const Shared<GC_HeroDecomposeList_Msg>& answer) {
  HeroUpdates::OnHeroDecomposeListReceived(*answer);
  // The timer is looked at again here because the heroes owned may have changed: AwaitFarewell
  // stops it if the trial hero is no longer among them.
  HeroContractDataCenter::AwaitFarewell();
  Publish(EmDataType::HERO_DATA_LIST);
  TouchDots(HeroDots::HeroHasStrongEquip);
}

void GC_Hero_reset(const Shared<GC_Hero_reset_Msg>& answer) { HeroUpdates::OnHeroResetListReceived(*answer); }

void GC_HeroSkill_Show(const Shared<GC_HeroSkill_Show_Msg>& answer) {
  HeroUpdates::OnHeroSkillDataReceived(*answer);
}

void GC_HeroFragment_ShowList(const Shared<GC_HeroFragment_ShowList_Msg>& answer) {
  HeroFragments::OnHeroDebrisListReceived(*answer->showHeroFragmentList);
  // Fragments bear on the dots of the bag, so these are touched here and not those of the heroes.
  TouchDots(CheckBagDots);
  Publish(EmDataType::HERO_DEBRIS_DATA_LIST);
}

void GC_Update_HeroFragment_Info(const Shared<GC_Update_HeroFragment_Info_Msg>& answer) {
  HeroFragments::OnUpdateDebrisList(*answer);
  TouchDots(CheckBagDots);
  Publish(EmDataType::HERO_DEBRIS_DATA_LIST);
}

// Only tells the player of the success. The message isn't read, and no fragment is counted here.
void GC_Convert_HeroFragment(const Shared<GC_Convert_HeroFragment_Msg>&) {
  Toast("commonly_fragment_exchange_success");
}

void GC_Change_Hero(const Shared<GC_Change_Hero_Msg>&) {
  // The answer carries nothing that is used here; the formation screen just learns that the change
  // went through.
  ScreenSlot<FormationScreen>::Call(&FormationScreen::OnServerReceivedChangeHero);
}

void GC_Awaken_Hero_Show_Reward(const Shared<GC_Awaken_Hero_Show_Reward_Msg>& answer) {
  // An awakening that gives nothing back opens no panel.
  if (answer->ItemData->empty()) return;
  Open(panels::HeroAwakeningRestitutionPanel, answer->ItemData);
}

void GC_Show_Skin_Data(const Shared<GC_Show_Skin_Data_Msg>& answer) {
  HeroSkins::OnReceiveHeroSkinListData(*answer);
}

void GC_Wear_Skin(const Shared<GC_Wear_Skin_Msg>& answer) { HeroSkins::OnReceiveHeroWearSkinData(*answer); }

void GC_Hero_Info(const Shared<GC_Hero_Info_Msg>& answer) {
  // The hero is shown straight from the message and isn't stored by this handler.
  HeroReveal::Show3DHero(answer->showHeroDetailed);
}

void GC_Update_HeroFate_Info(const Shared<GC_Update_HeroFate_Info_Msg>& answer) {
  HeroFates::OnHeroFateDataReceived(*answer);
}

// The functions above are reached only through this list, so a new handler has to be added here
// too.
const AnswerHandlers kHeroHandlers{GC_HeroDetailedList_Show,
                                   GC_HeroDecomposeList,
                                   GC_Hero_reset,
                                   GC_HeroSkill_Show,
                                   GC_HeroFragment_ShowList,
                                   GC_Update_HeroFragment_Info,
                                   GC_Convert_HeroFragment,
                                   GC_Change_Hero,
                                   GC_Awaken_Hero_Show_Reward,
                                   GC_Show_Skin_Data,
                                   GC_Wear_Skin,
                                   GC_Hero_Info,
                                   GC_Update_HeroFate_Info,
                                   HeroContractDataCenter::UpdateContractInfoData,
                                   HeroContractDataCenter::UpdateHeroProChangeInfo,
                                   HeroContractDataCenter::UpdateGetRewardInfo,
                                   HeroMaterialControl::ReceiveHeroMaterialInitData,
                                   HeroMaterialControl::ReceiveHeroMaterialUpdateData,
                                   HeroRebirthControl::ReceiveHeroRebirthInitMsg,
                                   HeroRebirthControl::ReceiveHeroRebirthClearCDMsg};

void ShowStarUpRefund(const Shared<GC_Sys_Reward_Msg>& notice) {
  ScreenSlot<StarUpRefundScreen>::Call(&StarUpRefundScreen::OnStarUpRefund, notice);
}
// Ties the function to one type of award. The trial hero's refund is registered in the same way,
// but is kept for later instead of going straight to a screen.
const Registered<RewardNotice> kStarUpRefund{{EmSytemAwardType::HEROUPSTAR_REBACK, ShowStarUpRefund}};

}  // namespace
}  // namespace game
