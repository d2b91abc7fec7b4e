/*
 * Turns the stored state of the club war into a phase, texts and requests that several screens
 * share. War() reads the stored answer at each call, and the phase and the stage text are worked
 * out from it, so they stay empty until there is an answer. Asking for the war also leads on to
 * the member list.
 */
#include "features/club_war/war_parts.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "features/club_war/made_up.h"

#include "data/club/club_data_center.h"
#include "data/open_panels.h"
#include "data/pvp/fight.h"
#include "enums/modes.h"
#include "panels/ClubWarCityInfoPanel.h"
#include "panels/ClubWarSituationDetailsPanel.h"
#include "protocol/pvp.h"
#include "shell/texts.h"

namespace game::club_war {
namespace {

const ComponentClass<ClubWarStarCtrl> kStarsClass;

}  // namespace

Shared<GC_Show_Club_Fight_Info_Msg> War() { return ClubWarDataCenter::State().clubWarData; }
Phase CurrentPhase() { return War() ? PhaseOf(War()->clubFightStatus, War()->roundStatus) : Phase::None; }
std::string_view WhyNoBattle() {
  return CurrentPhase() == Phase::Accounting ? "Competition_battleOVer"
                                             : "ClubWarQueryTheMatchPanel_WarHasNotBegan";
}
std::string StageText() {
  const auto war = War();
  if (!war) return "";
  const bool finished = EmClubWarStatus(war->clubFightStatus) == EmClubWarStatus::Finished;
  const Phase phase = CurrentPhase();
  // A finished war has one fixed title. Otherwise the round is part of the key, so round 2 looks
  // up "ClubWar_Stage2".
  const std::string round = TextOf(finished ? "ClubWar_Stage4" : Join("ClubWar_Stage", war->round));
  // Indexed by the number of the Phase, so the order must follow that enum.
  constexpr std::string_view kPhases[] = {"", "ClubWar_Preparing", "ClubWar_Fighting", "ClubWar_Accounting"};
  if (phase == Phase::None) return round;
  return TextOf("ClubWar_StageNow", round, TextOf(kPhases[static_cast<size_t>(phase)]));
}

void AskForWar() {
  constexpr int32_t kOwnGroup = 0;
  ClubfightCGMessage::CG_Show_Club_Fight_Info(kOwnGroup, true, [](const RequestEnd&) {
    // Runs without looking at how the request ended.
    if (!IsMadeUp()) ClubWarDataCenter::RequireMemberList();
  });
}

void ShowReport(const FightInfo& attack) {
  WayBack back{.panel = panels::ClubWarSituationDetailsPanel};
  // The replay leads back to the details unless the city panel is open.
  if (IsLocalPanelOpen(panels::ClubWarCityInfoPanel)) back.panel = panels::ClubWarCityInfoPanel;
  ClubWarDataCenter::WatchAgain(attack);
  PvpCGMessage::CG_PVP_Battle_Report(
      static_cast<int32_t>(EmBattleResultStatus::CLUB_WAR_SUCCESS), attack.reportId, true,
      BeginFight({.back = back, .report = Join(attack.reportId), .isWon = attack.result == 1}));
}

void ClubWarStarCtrl::SetStar(int32_t star) {
  // Star i is lit while i < star: 2 lights the first two, 0 none.
  for (int32_t i = 0; i < std::ssize(stars); ++i)
    stars[i]->SetSprite(i < star ? "marks/star" : "marks/star_off");
}

}  // namespace game::club_war
