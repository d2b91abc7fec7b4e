/*
 * Decides whether the end of a battle is celebrated: the current fight's own verdict counts if
 * there is one, otherwise the status is looked up in a fixed list.
 */
#include "data/pvp/battle_result.h"

#include <algorithm>

#include "data/pvp/fight.h"
#include "enums/modes.h"

namespace game {

bool IsCelebrated(EmBattleResultStatus status) {
  using enum EmBattleResultStatus;
  // The list matters only while isWon is empty. A status that is missing here then counts as not
  // celebrated, so a new kind of success has to be added unless its fight sets isWon.
  constexpr EmBattleResultStatus kCelebrated[] = {Arena_Success,
                                                  OrnamentPick_One_Success,
                                                  Tower_Success,
                                                  pvpcheck_success,
                                                  WorldBoss_Success,
                                                  Limit_Recruit_Hero_Success,
                                                  REWARD_STATUS_PVPREPORT_SUCCESS,
                                                  REWARD_STATUS_CLUBOSS_SUCCESS,
                                                  REWARD_STATUS_MINE_LOOT_SUCCESS,
                                                  REWARD_STATUS_MINE_BEATBACK_SUCCESS,
                                                  CLUB_WAR_SUCCESS,
                                                  NEW_REWARD_STATUS_ACTIVITYPVP_SUCCESS,
                                                  LADDER_STATUS_ClUB_FIGHT_SUCCESS,
                                                  MINERAL_SUCCESS,
                                                  ELITECOPY_SUCCESS,
                                                  CLUB_BOSS_SUCCESS,
                                                  ARENANEW_SUCCESS,
                                                  ClimbTowerSuccess,
                                                  AllStarSuccess,
                                                  AllStarFailed,  // the match ends with an honour for both
                                                  LostBattleHymnSuccess,
                                                  CROSS_ALLSTAR_ARENA_SUCC,
                                                  CROSS_ALLSTAR_SCORE_SUCC,
                                                  CROSS_ALLSTAR_GROUP_SUCC,
                                                  CROSS_ALLSTAR_CHA_SUCC,
                                                  CROSS_ALLSTAR_GUESS_SUCCESS};
  // The verdict outweighs the list both ways: isWon of false with Arena_Success gives false, and
  // true with an unlisted status gives true. With isWon empty, AllStarFailed is counted once, and
  // 1 > 0 gives true. The count is worked out even when isWon holds a value, but it changes
  // nothing then.
  return CurrentFight().isWon.value_or(std::ranges::count(kCelebrated, status) > 0);
}

}  // namespace game
