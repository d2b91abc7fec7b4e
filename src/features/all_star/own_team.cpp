#include "features/all_star/own_team.h"

#include <algorithm>

#include "data/formation/common_formation.h"
#include "data/formation/duellists.h"
#include "data/mirror.h"
#include "enums/modes.h"
#include "features/all_star/rounds.h"
#include "features/formation/public/formation.h"

namespace game::all_star {
namespace {

// When a section's team can be set; in the last of its stages fights go on.
struct TeamTime {
  Section section;
  Stage first, last;
};
constexpr TeamTime kTeamTimes[] = {
    {Section::CSASSUI_Scorebattle, Stage::CSASS_Prebattle_Over, Stage::CSASS_Scorebattle},
    {Section::CSASSUI_Teambattle, Stage::CSASS_Teambattle_Show, Stage::CSASS_Teambattle},
    {Section::CSASSUI_Champoinbattle, Stage::CSASS_Championbattle_Show, Stage::CSASS_Championbattle}};

bool TakesPart(Section section) {
  if (section == Section::CSASSUI_Scorebattle) return WorldStars::SelfIsInScoreBattle();
  return section == Section::CSASSUI_Teambattle ? WorldStars::IsTeamBattleHasMe()
                                                : WorldStars::IsChampionBattleHasMe();
}

std::string_view RefusalNow(Section section) {
  // The battle for scores has no rounds.
  const auto round = section == Section::CSASSUI_Scorebattle ? std::nullopt : RoundStateOf(section);
  const bool fighting = round && round->progress == RoundState::kUnderWay;
  return TeamRefusal({section, WorldStars::State().crtStatus, TakesPart(section), round ? round->fight : 0,
                      WorldStars::IsCanSetFormation(), fighting});
}

}  // namespace

std::string_view TeamRefusal(const TeamQuestion& question) {
  const auto time = std::ranges::find(kTeamTimes, question.section, &TeamTime::section);
  if (time == std::end(kTeamTimes) || question.stage < time->first) return "interfaceId153";
  const bool has_fights = question.section != Section::CSASSUI_Scorebattle && question.stage == time->last;
  if (has_fights && (question.fight > 1 || question.fighting))
    return "csaClickTips66";                                 // the round has begun
  if (question.stage > time->last) return "interfaceId152";  // the section is over
  if (!question.takes_part) return "csaClickTips30";
  return question.unlocked ? "" : "csaTips96";  // a fight is about to begin
}

void SetTeam(Section section, Callback<> saved) {
  formation::Open({.tag = std::string(CommonFormation::CrossServAllStarFormationTag),
                   .onSaved = saved,
                   .refusal = [section] { return RefusalNow(section); }});
}

int64_t OwnPower() {
  const int64_t set = CommonFormation::GetFormationPower(CommonFormation::CrossServAllStarFormationTag);
  if (set > 0) return set;
  // Otherwise some of the campaign's heroes fight, of which the server tells together with the others.
  for (const auto& match : WorldStars::GetPlayer16()) {
    for (const auto& player : ItemsOf(match->allStarRoleList)) {
      if (player->roleKey == WorldStars::State().crossServRoleKey) return player->battlevalue;
    }
  }
  const auto known = WorldStars::GetSelfScoreBattle();
  return known ? known->fight : DuellistsPower();
}

}  // namespace game::all_star
