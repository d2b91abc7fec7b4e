/*
 * Leads to either of two fights by way of the formation screen. The request that starts a fight
 * sits in onSaved, so nothing begins until a formation is saved. Opening the panel asks for the
 * tower's info, and OnTower takes its opponent from the tower's state.
 */
#include "data/activities/unlocked_gifts.h"
#include "data/climbing_tower/climb_tower_data_center.h"
#include "data/formation/common_formation.h"
#include "data/pvp/fight.h"
#include "enums/battle.h"
#include "enums/modes.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/UICrossAlliancePointPanel_Tishen.h"
#include "protocol/dovrak.h"
#include "tables/rows/waves.h"

namespace game::cross_alliance {
namespace {

// kWave is used twice, as the id of a table row and, written out as text, in the request to fight.
// A change has to fit both.
constexpr int32_t kLayer = 1, kWave = 400011;

// Two fixed fights, which one edition offers in place of the list of challenges.
class UICrossAllianceTerritoryInfoTishenPanel : public PanelOf<panels::UICrossAlliancePointPanel_Tishen> {
 public:
  void OnOpen() override { TowerCGMessage::CG_Tower_Info(); }

  void OnTower() {
    formation::Open({.tag = std::string(CommonFormation::PVPClimbTowerTag),
                     .onSaved =
                         [] {
                           // The formation is read inside the callback, after saving, so the fight
                           // gets the new line-up. The tag must be the one under which the screen
                           // was opened.
                           TowerCGMessage::CG_Tower_Fight(
                               kLayer, CommonFormation::GetFormation(CommonFormation::PVPClimbTowerTag), true,
                               BeginFight({.type = BattleType::CLIMBTOWER_BATTLE,
                                           .pvpType = EmPVPType::Tower,
                                           .back = {panels::UICrossAlliancePointPanel_Tishen}}));
                         },
                     .opponent = ClimbTowerDataCenter::State().CurrentRobotData,
                     .closeAfterSave = false});
  }
  void OnWave() {
    // The row only supplies the wave to show. If it is missing, 0 is passed and the fight can
    // still be asked for.
    const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(kWave, false);
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved =
                         [] {
                           constexpr int32_t kBegins = 2;
                           DovrakCGMessage::CG_GoOn_Dovrak(kBegins, std::to_string(kWave));
                           // Done on saving and not on opening, so a player who backs out of the
                           // formation keeps the waiting gift.
                           DropWaitingGift();
                         },
                     .wave = wave ? wave->waveID : 0});
  }
};

const PanelClass<UICrossAllianceTerritoryInfoTishenPanel, &UICrossAllianceTerritoryInfoTishenPanel::OnTower,
                 &UICrossAllianceTerritoryInfoTishenPanel::OnWave>
    kStandInPanel(panels::UICrossAlliancePointPanel_Tishen);

}  // namespace
}  // namespace game::cross_alliance
