/*
 * Decides by chance and by a pause for each topic whether the boss makes a remark. Start loads
 * both from the constants, Advance runs the pauses down, and Tries draws and updates the topic.
 */
#include "battle/view/boss_talk.h"

#include "engine/base/random.h"
#include "tables/rows/base.h"
#include "tables/rules/shares.h"
#include "tables/static_data_center.h"

namespace game::replay {

void BossTalk::Start() {
  constexpr int32_t kMillisecondsPerSecond = 1000;
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  // The integer division drops the fraction, so 2500 gives 2 seconds.
  const auto whole_seconds = [](int32_t time) { return static_cast<float>(time / kMillisecondsPerSecond); };
  topics_ = {{{constants.anniversaryBoss_attack_chance, whole_seconds(constants.anniversaryBoss_attack_cd)},
              {constants.anniversaryBoss_hide_chance, whole_seconds(constants.anniversaryBoss_hide_cd)}}};
}

void BossTalk::Advance(float seconds) {
  for (Topic& topic : topics_) {
    if (topic.counts) topic.left -= seconds;
  }
}

bool BossTalk::Tries(EmHitPlannnerPopType type, Random& random) {
  Topic& topic = topics_[static_cast<size_t>(type)];
  // The draw comes first, so even an attempt during the pause uses up a random number.
  const bool speaks = random.Int(0, kWholeShare) < topic.chance && topic.left <= 0;
  topic.counts = !speaks;
  if (speaks) topic.left = topic.pause;
  return speaks;
}

}  // namespace game::replay
