/*
 * Works out who may join a club, and runs the control that chooses it. JoinRule does the
 * arithmetic; the control holds one rule, changes it and passes it back through SetData, which
 * redraws it. A short press on a level button arrives as a click and moves one level, while a held
 * one is stepped by OnUpdate. OnHold and went_on_ keep the two apart.
 */
#include "features/club/join_rule.h"

#include <algorithm>

#include "data/club/club_data_center.h"
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/scene/world.h"
#include "engine/ui/button.h"
#include "enums/functions.h"
#include "framework/pointer_callbacks.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/functions.h"
#include "tables/static_data_center.h"

namespace game::club {
namespace {

constexpr int32_t kLowest = -1, kHighest = -2;  // that a rule may name instead of a level
constexpr int32_t kHeldStep = 10;
// Both the wait before the first big step and the pause between steps.
constexpr double kHeldSeconds = 1.0 / 3;

const ComponentClass<ClubJoinSettingCtrl, &ClubJoinSettingCtrl::OnPreviousRule,
                     &ClubJoinSettingCtrl::OnNextRule, &ClubJoinSettingCtrl::OnLowerLevel,
                     &ClubJoinSettingCtrl::OnRaiseLevel>
    kRuleClass;

}  // namespace

JoinRule JoinRule::ForAll() { return Of(ClubDataCenter::ALLOW_ANYONE_ENTER, kLowest); }

JoinRule JoinRule::Of(int32_t limitType, int32_t limitLv) {
  const auto clubs =
      NewFunctionTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(EmFunctionID::Club), true);
  JoinRule rule{.limitType = limitType,
                .limitMinLevel = clubs ? clubs->openLv : 1,
                .limitMaxLevel = StaticDataCenter::GetConstVO()->playerEnd};
  // Just kHighest needs a test of its own, as std::max lifts kLowest to the minimum by itself.
  // With a minimum of 12, -1 and 5 both give 12, and 30 stays 30.
  rule.limitLevel = limitLv == kHighest ? rule.limitMaxLevel : std::max(limitLv, rule.limitMinLevel);
  return rule;
}

void JoinRule::StepType(int32_t by) {
  constexpr int32_t kTypes = ClubDataCenter::FORBIDDEN_ANYONE_ENTER;
  // Types count from 1, and the forbidding one must be the last. With three types, a step of -1
  // from 1 gives (0 - 1 + 3) % 3 + 1 = 3. Adding kTypes keeps the remainder from going negative.
  limitType = (limitType - 1 + by + kTypes) % kTypes + 1;
}

void JoinRule::StepLevel(int32_t by) {
  if (limitType == ClubDataCenter::FORBIDDEN_ANYONE_ENTER) return;
  // In a range of 12 to 50, a step of 10 from 45 stops at 50, and the next one goes to 12.
  if (limitLevel >= limitMaxLevel && by > 0) {
    limitLevel = limitMinLevel;
  } else if (limitLevel <= limitMinLevel && by < 0) {
    limitLevel = limitMaxLevel;
  } else {
    limitLevel = std::clamp(limitLevel + by, limitMinLevel, limitMaxLevel);
  }
}

void ClubJoinSettingCtrl::OnWake() {
  for (const Ref<Node>& button : {Ref<Node>(lower), Ref<Node>(raise)})
    UIMouseEvent::On<UIMouseClick>(*button).MouseEventUpDown = {this, &ClubJoinSettingCtrl::OnHold};
}

void ClubJoinSettingCtrl::SetData(const JoinRule& rule) {
  constexpr std::string_view kTexts[] = {"ClubJoinSetting_Everybody", "ClubJoinSetting_Check",
                                         "ClubJoinSetting_Nobody"};
  rule_ = rule;
  // The clamp protects the index into kTexts; rule_ keeps the type as given.
  ruleLabel->SetText(TextOf(kTexts[std::clamp(rule.limitType, 1, 3) - 1]));
  levelLabel->SetText(Join(TextOf("Level_Short", rule.limitLevel), TextOf("ID_General_AtLeast")));
  for (const Ref<Node>& button : {Ref<Node>(lower), Ref<Node>(raise)})
    button->GetComponent<UIButton>()->SetEnabled(rule.limitType != ClubDataCenter::FORBIDDEN_ANYONE_ENTER);
}

void ClubJoinSettingCtrl::StepType(int32_t by) {
  rule_.StepType(by);
  SetData(rule_);
}

void ClubJoinSettingCtrl::OnLevelClick(int32_t by) {
  // Letting go after a hold brings a click as well. It is dropped here, and the flag is cleared
  // for the next one.
  if (std::exchange(went_on_, false)) return;
  rule_.StepLevel(by);
  SetData(rule_);
}

void ClubJoinSettingCtrl::OnHold(Node& button, bool pressed) {
  const int32_t way = &button == &*lower ? -1 : 1;
  held_ = pressed ? way : 0;
  next_step_ = world().Clock().time + kHeldSeconds;
  // Cleared at the press and not at the release, because the click that follows the release still
  // has to see it.
  if (pressed) went_on_ = false;
}

void ClubJoinSettingCtrl::OnUpdate() {
  if (held_ == 0 || world().Clock().time < next_step_) return;
  // Counts on from the planned time, not from now, so a late frame doesn't slow the pace. A press
  // at 10.0 steps at about 10.33, 10.67 and 11.0.
  next_step_ += kHeldSeconds;
  went_on_ = true;
  rule_.StepLevel(held_ * kHeldStep);
  SetData(rule_);
}

}  // namespace game::club
