/*
 * Scales an element through a table of sizes as it appears, by way of three components that differ
 * only in table and lifetime. Init() must come first, since OnUpdate() does nothing without an
 * element.
 */
#include "widgets/scene/battle_behaviours.h"

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<BattleBehaviorCombo> kBehaviorComboClass;
const ComponentClass<BattleBehaviorDamage> kBehaviorDamageClass;
const ComponentClass<BattleBehaviorPlannnerTalk> kBehaviorTalkClass;

constexpr float kComboSizes[] = {1.4f, 1.8f, 2.0f, 1.5f, 0.8f, 1.0f}, kPopSizes[] = {1.4f, 2.0f, 1.2f, 1.0f};
// Needs at least one entry fewer than the longest size table: six combo sizes make five steps.
constexpr float kPopTimes[] = {0.033f, 0.066f, 0.1f, 0.133f, 0.166f};

}  // namespace

BattleBehaviorCombo::BattleBehaviorCombo() : BattleBehaviorPop(kComboSizes, 0) {}
BattleBehaviorDamage::BattleBehaviorDamage() : BattleBehaviorPop(kPopSizes, 1.2f) {}
BattleBehaviorPlannnerTalk::BattleBehaviorPlannnerTalk() : BattleBehaviorPop(kPopSizes, 2) {}

void BattleBehaviorPop::Init(Node& element) {
  element_ = &element;
  element.SetScale(sizes_[0]);
  timer_ = 0;
  step_ = 0;
  node().SetActive(true);
}

void BattleBehaviorPop::OnUpdate() {
  if (!element_) return;
  timer_ += world().Clock().delta;
  if (life_time_ > 0 && timer_ >= life_time_) return node().SetActive(false);
  if (step_ + 1 < sizes_.size() && timer_ > kPopTimes[step_]) element_->SetScale(sizes_[++step_]);
}

}  // namespace game
