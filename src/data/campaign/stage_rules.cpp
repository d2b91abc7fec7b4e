/*
 * Answers questions about a stage from its table row, the role and the stored wave records:
 * whether it is open, how often it can be fought or swept, what it pays, and how its star boxes
 * and refills stand. Nothing is kept between calls, so an answer holds only until the state
 * changes. StarBoxes::Of and FightRefills::Of return snapshots; the methods of StarBoxes then
 * count with the stars copied into it. The simpler rules carry the others: ObstacleTo rests on
 * StageConditions, and ObstacleToSweep on FightsLeft.
 */
#include "data/campaign/stage_rules.h"

#include <algorithm>

#include "core/numbers.h"
#include "data/activities/activity_record.h"
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/campaign/battle_field_data_center.h"
#include "data/campaign/war_end.h"
#include "data/lists.h"
#include "data/role/role_data_center.h"
#include "enums/items.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/battle.h"
#include "tables/rows/campaign.h"
#include "tables/rows/charge.h"
#include "tables/rows/items.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game {
namespace {

using Stages = BattleFieldDataCenter;

// What spoils comes only once there is a use for it.
bool IsOfUse(const Amount& drop) {
  // Only a normal item is looked up. Other kinds of reward, items without a row and those with a
  // lasttime of 0 count as useful at once; the rest wait for the function in usePanelID.
  const auto item =
      drop.kind == EItemType::NormalItem ? ItemTemplateVODataCenter::GetTemplateVO(drop.id, false) : nullptr;
  return !item || item->lasttime == 0 || RoleDataCenter::IsFunctionOpened(item->usePanelID);
}

template <class Row>
void FillBoxes(StarBoxes& into, Ptr<const Row> row, const Shared<List<Shared<GiftInfo>>>& gifts) {
  // Without a row the boxes keep needed at 0, which StateOf reports as NONE.
  if (!row) return;
  size_t index = 0;
  // The boxes take the row's order, and at() throws if the row names more than three.
  for (const auto& [needed, rewards] : row->starGifts()) into.boxes.at(index++) = {needed, false, rewards};
  if (!gifts) return;
  // Gift ids count from 1 and the array from 0, so gift 3 marks boxes[2]. The range is checked
  // first because the plain index is not. Boxes without a gift record stay untaken.
  for (const auto& gift : *gifts) {
    if (gift->giftId >= 1 && gift->giftId <= StarBoxes::kCount)
      into.boxes[gift->giftId - 1].taken = gift->state == kGiftTaken;
  }
}

// One way to get more fights: which prices it uses, and through the member pointer which column of
// the VIP row limits it.
struct RefillKind {
  EmFbDifficulty difficulty;
  bool is_reset;
  int32_t battle_type;  // in the table of prices
  int32_t VipPrivilegeTemplateVO::*limit;
};
// A normal stage can only be reset. Asking for bought fights there finds no kind, and
// FightRefills::Of returns its defaults.
constexpr RefillKind kRefillKinds[] = {
    {EmFbDifficulty::Normal, true, 1, &VipPrivilegeTemplateVO::replicaReset},
    {EmFbDifficulty::Elite, false, 2, &VipPrivilegeTemplateVO::replicaReset2},
    {EmFbDifficulty::Elite, true, 4, &VipPrivilegeTemplateVO::replicaReset3},
    {EmFbDifficulty::Nightmare, false, 5, &VipPrivilegeTemplateVO::hardReset1},
    {EmFbDifficulty::Nightmare, true, 6, &VipPrivilegeTemplateVO::hardReset2}};

// Bought fights are counted on the role for the whole difficulty, while resets are counted in the
// record of the one wave. A wave without a record has had none.
int32_t RefillsUsed(const RefillKind& kind, int32_t waveID) {
  const RoleWarBean& war = RoleDataCenter::War();
  if (!kind.is_reset)
    return kind.difficulty == EmFbDifficulty::Elite ? war.eleteWaveBuyTimes : war.hardWaveBuyTimes;
  const auto record = Stages::FindWave(waveID);
  return record ? record->resetTimes : 0;
}

}  // namespace

// Normal waves are judged by the furthest one won, the others by their own stars and the wave
// reached in their difficulty. If wave 7 is the furthest won, wave 8 with lastWaveID 7 meets
// previous, but still needs its activeLevel; wave 6 needs no level any more.
StageConditions StageConditions::Of(const BattleNormalSetVO& wave) {
  const EmFbDifficulty difficulty = DifficultyOfWave(wave.waveID);
  const bool is_normal = difficulty == EmFbDifficulty::Normal;
  const int32_t furthest_won = RoleDataCenter::War().maxTongguanWave;
  const bool was_won = is_normal ? furthest_won >= wave.waveID : Stages::StarsOf(wave.waveID) > 0;
  return {.level = was_won || RoleDataCenter::GetLevel() >= wave.activeLevel,
          .previous = is_normal ? furthest_won >= wave.lastWaveID : wave.waveID <= ReachedWaveOf(difficulty)};
}

std::string ObstacleTo(const BattleNormalSetVO& wave) {
  const StageConditions conditions = StageConditions::Of(wave);
  // The level goes first, so a player who lacks both is told only of the level.
  if (!conditions.level) return TextOf("fb_openLevel", wave.activeLevel);
  if (conditions.previous) return {};
  switch (DifficultyOfWave(wave.waveID)) {
    case EmFbDifficulty::Elite: return TextOf("EliteFbFinishAllCanOpen");
    case EmFbDifficulty::Nightmare: return TextOf("NightmareFbFinishAllCanOpen");
    default: return TextOf("FB_PreWaveNotPass");
  }
}

bool IsStageDone(const BattleNormalSetVO& wave) {
  return Stages::StarsOf(wave.waveID) >= Stages::kMaxStars && wave.isReBattle != 1;
}

int32_t FightsLeft(const BattleNormalSetVO& wave) {
  // The nightmare count is worked out elsewhere; clamping keeps a negative one from reaching the
  // callers.
  if (EnumCollection::IsNightmare(&wave)) return std::max(0, Stages::GetWaveRemainTimes(&wave));
  const auto record = Stages::FindWave(wave.waveID);
  // With rePlayTimes 3 and 2 fights on record 1 is left; 4 on record give 0, not -1. Without a
  // record the full number is left.
  return std::max(0, wave.rePlayTimes - (record ? record->num : 0));
}

int32_t FightsADay(const BattleNormalSetVO& wave) {
  return EnumCollection::IsNightmare(&wave) ? StaticDataCenter::GetConstVO()->hardBattle : wave.rePlayTimes;
}

// The order matters: no stars means the stage was not won at all, and the day's fights are of
// interest only once all the stars are there.
SweepObstacle ObstacleToSweep(const BattleNormalSetVO& wave) {
  const int32_t stars = Stages::StarsOf(wave.waveID);
  if (stars == 0) return SweepObstacle::NotPassed;
  if (stars < Stages::kMaxStars) return SweepObstacle::NeedsAllStars;
  return FightsLeft(wave) < 1 ? SweepObstacle::NoFightsLeft : SweepObstacle::None;
}

Rewards FixedRewardsOf(const BattleNormalSetVO& wave) {
  // Kept in 64 bits so that the products below are too. At level 30 a powerCast of 20 gives 600
  // experience, while the silver does not depend on the level.
  const int64_t level = RoleDataCenter::GetLevel();
  Rewards rewards{{EItemType::Silver, 0, wave.money},
                  {EItemType::PlayerExp, 0, level * wave.powerCast},
                  {EItemType::HeroExp, 0, level * wave.material}};
  // Rewards that the row leaves at 0 would otherwise show up as empty entries.
  std::erase_if(rewards, [](const Amount& reward) { return reward.count == 0; });
  return rewards;
}

// Outside the event, and for waves of no listed kind, the result is 0 and not 1, so it must not be
// multiplied in unchecked. Daily trials are told by their id before the row's kind is asked.
int32_t RewardFactorOf(int32_t waveID) {
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveID, false);
  const OperationActivityState& activities = ActivityStore::State();
  const auto event = FirstWhere(activities.activityList, [&](const auto& each) {
    return each->activityListData->activityId == activities.doubleEvent;
  });
  if (!event || event->HasEnded()) return 0;
  if (IsDailyTrial(waveID)) return activities.doubleTrial;
  if (EnumCollection::IsElite(wave)) return activities.doubleEliteWar;
  return EnumCollection::IsNormalFight(wave) ? activities.doubleWar : 0;
}

// Ids of 0 or less and those without a row are skipped. If two spoils rows name the same kind and
// id with counts 5 and 10, the 5 stays and the 10 is dropped, not added.
Rewards DropsOf(const BattleNormalSetVO& wave) {
  Rewards drops;
  for (const int32_t id : MUtils::SplitToIntList(wave.spoils, ",")) {
    const auto spoils = id > 0 ? StaticDataCenter::GetBattleSpoilsTemplate(id) : nullptr;
    if (!spoils) continue;
    for (const Amount drop : spoils->rewards()) {
      const auto same = [&](const Amount& known) { return known.kind == drop.kind && known.id == drop.id; };
      if (IsOfUse(drop) && std::ranges::none_of(drops, same)) drops.push_back(drop);
    }
  }
  return drops;
}

// The id is a level for normal waves and a chapter for the others. Without a gift record the boxes
// are still filled from the table, just with none taken.
StarBoxes StarBoxes::Of(EmFbDifficulty difficulty, int32_t id) {
  StarBoxes result{.difficulty = difficulty, .levelOrChapterID = id, .boxes = {}};
  if (difficulty == EmFbDifficulty::Normal) {
    const auto level = Stages::FindLevel(id);
    result.stars = Stages::GetNormalStarTotalNumberByLevelID(id);
    FillBoxes(result, StaticDataCenter::GetBattleLevelInfoTemplate(id),
              level ? level->GiftInfoList : nullptr);
    return result;
  }
  const bool elite = difficulty == EmFbDifficulty::Elite;
  const auto gifts = elite ? Stages::GetEliteWaveGiftInfo(id) : Stages::GetNightmareWaveGiftInfo(id);
  result.stars = elite ? Stages::GetEliteStarTotalNumberByChapterID(id)
                       : Stages::GetNightmareStarTotalNumberByChapterID(id);
  FillBoxes(result, Stages::GetBattleChapterTemplateVO(id, elite), gifts ? gifts->giftInfoList : nullptr);
  return result;
}

// A missing box is ruled out first, since its needed of 0 would be reached by any number of stars.
// A number outside 1 to 3 throws in the index operator.
EmAwardState StarBoxes::StateOf(int32_t number) const {
  const Box& box = (*this)[number];
  if (box.needed <= 0) return EmAwardState::NONE;
  if (box.taken) return EmAwardState::ALREADY_GET;
  return stars >= box.needed ? EmAwardState::CAN_GET : EmAwardState::CAN_NOT_GET;
}

float StarBoxes::Progress(int32_t ofStars) const {
  // The highest need counts, wherever it stands among the boxes. With needs of 5, 10 and 15, 6
  // stars give 0.4 and 20 stars give 1; with no boxes at all the check for 0 avoids a division by
  // zero.
  const int32_t last = std::ranges::max(boxes, {}, &Box::needed).needed;
  return last > 0 ? std::clamp(static_cast<float>(ofStars) / static_cast<float>(last), 0.f, 1.f) : 0;
}

// With needs of 5, 10 and 15, 12 stars now and 5 before, box 1 is passed over because 5 is not
// more than 5, and the result is 2. Boxes already taken are skipped.
int32_t StarBoxes::FirstReachedSince(int32_t starsBefore) const {
  for (int32_t number = 1; number <= kCount; ++number) {
    if (StateOf(number) == EmAwardState::CAN_GET && (*this)[number].needed > starsBefore) return number;
  }
  return 0;
}

// Only box 3 of a normal level above 101 has a wave, at AWARD_WAVE_ID + 2 within that level. Level
// 101 itself still gives 0.
int32_t StarBoxes::ChallengeWave(int32_t number) const {
  const bool guarded = difficulty == EmFbDifficulty::Normal &&
                       levelOrChapterID > MAX_SPECIAL_NORMAL_LEVEL_ID && number == kCount;
  return guarded ? WaveOfLevel(levelOrChapterID, Stages::AWARD_WAVE_ID + number - 1) : 0;
}

FightRefills FightRefills::Of(int32_t waveID, bool isReset) {
  const auto vip = RoleDataCenter::GetVipPrivilegeTemplateVo();
  const auto kind = std::ranges::find_if(kRefillKinds, [&](const RefillKind& each) {
    return each.difficulty == DifficultyOfWave(waveID) && each.is_reset == isReset;
  });
  // Without a VIP row or a fitting kind nothing is left, and the cost stays at kUnknownCost.
  if (!vip || kind == std::end(kRefillKinds)) return {};
  const int32_t used = RefillsUsed(*kind, waveID), max = *vip.*kind->limit;
  // A used-up limit still reports max, so that a caller can tell it from no refills at all.
  if (used >= max) return {.max = max};
  // The price is that of the next refill: with 2 of 5 used, 3 are left and the row for the third
  // is read.
  const auto price = StaticDataCenter::GetBattleResetTemplate(kind->battle_type, used + 1);
  return {max - used, max, price ? price->useUp : kUnknownCost};
}

}  // namespace game
