/*
 * Routes the server's answers about ornaments, chips and raids to the kept data, the dots and the
 * screens. The list and update handlers first write the message into OrnamentDataCenter and, where
 * they touch dots, do so afterwards, so that the checks count the new state. Raid answers go to
 * the automatic run if it stands at the step that waits for them, and otherwise to the manual
 * screen or a result panel.
 */
#include "data/dots/dots.h"
#include "data/heroes/hero_dots.h"
#include "data/open_panels.h"
#include "data/ornaments/ornament_data_center.h"
#include "data/ornaments/ornament_screens.h"
#include "data/pvp/pvp_data_center.h"
#include "enums/modes.h"
#include "panels/ArenaChallenge5TimesResultpanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/OrnamentQiangDuoResultpanel.h"
#include "protocol/answers.h"
#include "shell/audio_manager.h"
#include "shell/input_blocker.h"
#include "shell/screen_slot.h"

namespace game {
namespace {

// The automatic run, if it is at this step.
Ptr<AutoGrabScreen> AutoGrabAt(int32_t step) {
  // Null without a run as well as for a run at another step, so a caller needs one test before it
  // takes the manual path.
  const auto run = ScreenSlot<AutoGrabScreen>::Get();
  return run && run->autoStep() == step ? run : nullptr;
}

void GC_Get_OrnamentsChipInfo_List(const Shared<GC_Get_OrnamentsChipInfo_List_Msg>& msg) {
  OrnamentDataCenter::SetOrnamentChipsData(*msg);
  TouchDots(OrnementCanComposite);
}

void GC_UpDate_OrnamentsChipInfo_List(const Shared<GC_UpDate_OrnamentsChipInfo_List_Msg>& msg) {
  OrnamentDataCenter::UpdateOrnamentChipsData(*msg);
  TouchDots(OrnementCanComposite);
}

void GC_Get_OrnamentsInfo_List(const Shared<GC_Get_OrnamentsInfo_List_Msg>& msg) {
  OrnamentDataCenter::SetOrnamentInBag(*msg);
}

void GC_UpDate_OrnamentsInfo_List(const Shared<GC_UpDate_OrnamentsInfo_List_Msg>& msg) {
  OrnamentDataCenter::UpdateOrnamentInBag(*msg);
  TouchDots(OrnementCanComposite);
  TouchDots(HeroDots::HeroHasStrongEquip);
}

void GC_Streng_Ornaments(const Shared<GC_Streng_Ornaments_Msg>&) {
  // Input is released before the growth screen reacts, so the block is gone when StrengthSuccess
  // runs.
  ForceInputCtrl::HideForceInputPanel();
  ScreenSlot<OrnamentGrowthScreen>::Call(&OrnamentGrowthScreen::StrengthSuccess);
}

void GC_Refine_Ornaments(const Shared<GC_Refine_Ornaments_Msg>&) {
  // Only the sound belongs to this answer; OrnamentRefineRaised is not called from here.
  AudioMgr::PlaySound(AudioMgr::AUDIOID_ORNAMENT_REFINE);
}

void GC_Compose_Ornaments(const Shared<GC_Compose_Ornaments_Msg>&) {
  AudioMgr::PlaySound(AudioMgr::AUDIOID_ORNAMENT_COMPOSS);
  ForceInputCtrl::HideForceInputPanel();
}

void GC_Grab_RoleInfoList(const Shared<GC_Grab_RoleInfoList_Msg>& msg) {
  // A run that waits for rivals takes the list alone; the manual list is then not told.
  if (const auto run = AutoGrabAt(AutoGrabScreen::kWaitsForRivals)) return run->SetAutoGrabRoleInfoList(msg);
  ScreenSlot<OrnamentRivalsScreen>::Call(&OrnamentRivalsScreen::UpdateGridUI, msg);
}

void GC_Grab_Result(const Shared<GC_Grab_Result_Msg>& msg) {
  using enum EmBattleResultStatus;
  // The cast checks nothing, so a status without a name here also lands in the default branch.
  switch (EmBattleResultStatus{msg->status}) {
    case Arena_Challenge5Times: return Open(panels::ArenaChallenge5TimesResultpanel, msg);
    case OrnamentPick_Five:
      // Outside step kWaitsForResult, even with the automatic page open, the result is shown in
      // the ordinary panel.
      if (const auto run = AutoGrabAt(AutoGrabScreen::kWaitsForResult)) return run->SetAutoGrabResult(msg);
      return Open(panels::OrnamentQiangDuoResultpanel, msg);
    case OrnamentPick_OneKeyPick_Success:
    case OrnamentPick_OneKeyPick_Fail:
      // The reward panel is closed before the result opens. Success and failure share this path,
      // and the additional true sets it apart from the raid of five above.
      CloseGlobalPanel(panels::CommonRewardPanel);
      return Open(panels::OrnamentQiangDuoResultpanel, msg, true);
    case YEAR_WORLD_BOSS: return;             // GC_Fight_Year_World_Boss tells of that fight
    default: PvpDataCenter::KeepResult(msg);  // until its fight has been shown
  }
}

const AnswerHandlers kOrnamentHandlers{GC_Get_OrnamentsChipInfo_List,
                                       GC_UpDate_OrnamentsChipInfo_List,
                                       GC_Get_OrnamentsInfo_List,
                                       GC_UpDate_OrnamentsInfo_List,
                                       GC_Streng_Ornaments,
                                       GC_Refine_Ornaments,
                                       GC_Compose_Ornaments,
                                       GC_Grab_RoleInfoList,
                                       GC_Grab_Result};

}  // namespace
}  // namespace game
