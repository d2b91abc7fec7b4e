/*
 * Names the place of the current fight as a level and a stage. PlaceOfFight picks the source by
 * battle type: some modes read their own data center and ignore the wave, others look the wave up
 * in tables. Missing data leaves a part empty, and Text joins whatever is there.
 */
#include "features/results/public/fight_place.h"

#include "data/club/club_battle_data_center.h"
#include "data/pvp/fight.h"
#include "data/team_fights/team_fighting_data_center.h"
#include "data/war_highest/warhighest_data_center.h"
#include "enums/battle.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/by_column.h"
#include "tables/rows/club_dungeon.h"
#include "tables/rows/daily_trials.h"
#include "tables/rows/team_fights.h"
#include "tables/rows/war_highest.h"
#include "tables/rows/waves.h"

// The name of the place where a fight was fought.
namespace game::results {
namespace {

// The wave leads to its level through levelID. If only the level row is missing, the stage name is
// still given.
FightPlace PlaceInCampaign(int32_t waveID) {
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  const auto level = wave ? BattleLevelInfoVODataCenter::GetTemplateVO(wave->levelID, false) : nullptr;
  return {level ? TextOf(level->levelInfoName) : "", wave ? TextOf(wave->levelInfoName) : ""};
}

FightPlace PlaceInDungeon() {
  const auto castle = ClubBattleDataCenter::GetMyCastleInfo();
  if (!castle) return {};
  const auto row = ClubBattleTemplateVODataCenter::GetTemplateVO(castle->castleId, false);
  // The difficulty is a text of its own, found by number: level 2 reads the key Id_General_2. It
  // is then set into the castle's difficulty text.
  const std::string difficulty = TextOf(Join("Id_General_", ClubBattleDataCenter::State().fightLevel));
  return {row ? TextOf(Join(row->nameID, "_pve")) : "", TextOf("castle_pve_difficult", difficulty)};
}

FightPlace PlaceInHighestWar() {
  const WarhighestState& war = WarhighestDataCenter::State();
  const auto level = WarhighestTemplateVODataCenter::GetTemplateVO(war.curEnterLevelID, false);
  // The two halves are independent: without wave data the level name stands alone.
  return {level ? TextOf(level->levelName) : "",
          war.curEnterWaveData
              ? TextOf("warhighest_waveIndex", MUtils::GetUPPERNum(war.curEnterWaveData->waveIndex))
              : ""};
}

}  // namespace

std::string FightPlace::Text() const {
  // Joins only two different, non-empty names. "A" with "A" or with nothing gives "A", an empty
  // level gives the stage, and two empty names give an empty string.
  if (level.empty() || stage.empty() || level == stage) return level.empty() ? stage : level;
  return TextOf("Result_Place", level, stage);
}

FightPlace PlaceOfFight(int32_t waveID) {
  switch (CurrentFight().type) {
    case BattleType::CLUB_BATTLE: return PlaceInDungeon();
    case BattleType::WARHIGHEST_BATTLE: return PlaceInHighestWar();
    case BattleType::TEAMFIGHTING_BATTLE:
      if (const auto team = TeamFightingDataCenter::State().curTeamVO)
        return {TextOf(team->teamNameId1), TextOf(team->teamNameId2)};
      // Without a team the place stays empty and does not fall back to the campaign.
      return {};
    case BattleType::DAILY_BATTLE:
      // Matches the first daily row whose battle is this wave. If there is none, the wave is
      // looked up as a campaign wave.
      if (const auto daily = FirstBy<&DailyInstanceTemplateVO::battleID>(waveID))
        return {TextOf(daily->instanceNameID1), TextOf(daily->instanceNameID2)};
      [[fallthrough]];
    default: return PlaceInCampaign(waveID);
  }
}

}  // namespace game::results
