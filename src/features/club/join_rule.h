#pragma once

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/label.h"
#include "widgets/buttons/button3.h"

namespace game::club {

// Who may join a club, and from which level on.
struct JoinRule {
  // A new club's: anybody of the level at which clubs open.
  static JoinRule ForAll();
  static JoinRule Of(int32_t limitType, int32_t limitLv);

  void StepType(int32_t by);
  // Stops at an end of the levels, and goes on from there at the other one. Where nobody may join the level
  // stays.
  void StepLevel(int32_t by);

  int32_t limitType = 1;  // a ClubDataCenter::JoinMode
  int32_t limitLevel = 1;
  int32_t limitMinLevel = 1, limitMaxLevel = 50;
};

// Chooses such a rule. A level button that is held goes on in steps of ten. The piece is `JoinRule`.
class ClubJoinSettingCtrl : public Component {
 public:
  void SetData(const JoinRule& rule);
  const JoinRule& Rule() const { return rule_; }

  void OnPreviousRule() { StepType(-1); }
  void OnNextRule() { StepType(1); }
  void OnLowerLevel() { OnLevelClick(-1); }
  void OnRaiseLevel() { OnLevelClick(1); }

  void OnWake() override;
  void OnUpdate() override;

 private:
  void StepType(int32_t by);
  void OnLevelClick(int32_t by);
  void OnHold(Node& button, bool pressed);

  Field<UILabel> ruleLabel{"ruleLabel"};
  Field<UILabel> levelLabel{"levelLabel"};
  Field<Node> lower{"lower"};
  Field<Node> raise{"raise"};
  JoinRule rule_;
  int32_t held_ = 0;  // -1 or 1 for the level button under the finger
  double next_step_ = 0;
  bool went_on_ = false;  // so that letting go is no click
};

}  // namespace game::club
