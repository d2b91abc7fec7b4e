/*
 * Picks the panel with which the city announces the championship's current stage.
 * ChampionshipNotice finds the stage in kStageNotices and lets IsDue judge the row by its
 * Announced value; only UntilOpen needs further data, through IsEntranceClosed. No record is kept
 * of what was announced, so the caller has to tell whether the day is new.
 */
#include "features/city/championship_notice.h"

#include "data/all_star/cross_all_star_data_center.h"
#include "data/role/role_data_center.h"
#include "enums/modes.h"
#include "tables/rows/all_star.h"

namespace game::city {
namespace {

using ChampionshipStage = EmCrossServAllStarStatus;

enum class Announced { UntilOpen, OnNewDay, Always };  // until the championship opens, or once a day
struct StageNotice {
  ChampionshipStage stage;
  Announced when;
  std::string_view panel;
};
constexpr StageNotice kStageNotices[] = {{ChampionshipStage::CSASS_Preheat, Announced::UntilOpen,
                                          "CrossServerAllStar/CrossServerAllStarInvitationPanel"},
                                         {ChampionshipStage::CSASS_Prebattle, Announced::OnNewDay,
                                          "CrossServerAllStar/CrossServerAllStarInvitationPanel"},
                                         {ChampionshipStage::CSASS_Prebattle_Over, Announced::Always,
                                          "CrossServerAllStar/CrossServerAllStarPreheatingEndTipsPanel"},
                                         {ChampionshipStage::CSASS_Teambattle_Loot, Announced::OnNewDay,
                                          "CrossServerAllStar/CrossServerAllStarGroupPanel"},
                                         {ChampionshipStage::CSASS_Teambattle_Show, Announced::OnNewDay,
                                          "CrossServerAllStar/CrossServerAllStarGroupPanel"},
                                         {ChampionshipStage::CSASS_Championbattle_Show, Announced::OnNewDay,
                                          "CrossServerAllStar/CrossServerAllStarTheFinalPanel"},
                                         {ChampionshipStage::CSASS_Championbattle_Over, Announced::OnNewDay,
                                          "CrossServerAllStar/CrossServerAllStarChampionEndPanel"}};

bool IsEntranceClosed() {
  // Only a message that says closed counts. An answer of another type is taken as not closed, and
  // then UntilOpen announces nothing.
  const auto answer = CrossServAllStarDataCenter::GetDataByStatus(ChampionshipStage::CSASS_Preheat, true);
  return answer.Is<GC_Cross_AllStar_Entrance_Msg>() &&
         answer.As<GC_Cross_AllStar_Entrance_Msg>()->isOpen == 0;
}

bool IsDue(Announced when, bool newDay) {
  switch (when) {
    case Announced::UntilOpen: return IsEntranceClosed();
    case Announced::OnNewDay: return newDay;
    case Announced::Always: return true;
  }
  // Reached only by a value outside the enumeration.
  return false;
}

}  // namespace

bool MayWatchChampionship() {
  // Without the constants nobody may watch; with them the level lookLvl itself is enough.
  const auto rules = CrossServAllStarDataCenter::Constants();
  return rules && RoleDataCenter::GetLevel() >= rules->lookLvl;
}

std::string_view ChampionshipNotice(bool newDay) {
  for (const auto& [stage, when, panel] : kStageNotices) {
    if (stage != CrossServAllStarDataCenter::State().crtStatus) continue;
    // A row that is not due does not end the search, so a stage could have a further row with
    // another condition. With newDay false, CSASS_Prebattle_Over still gives its panel, while
    // CSASS_Teambattle_Loot gives none.
    if (IsDue(when, newDay)) return panel;
  }
  return {};
}

}  // namespace game::city
