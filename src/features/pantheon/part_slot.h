#pragma once

#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "features/pantheon/common.h"
#include "widgets/items/icon_ctrl.h"

namespace game::pantheon {

// A place for a part on the statue of the main screen.
class PantheonPartIconItem : public Component {
 public:
  enum class SlotState { SS_None, SS_Empty, SS_Active, SS_Inst };

  Callback<PantheonPartIconItem&> onClick;

  void SetData(const PantheonStatue& statue, int32_t site);
  void PlayInstalled();
  SlotState State() const { return state_; }
  Ptr<const statuePartsTemplateVO> Part() const { return part_; }

  void OnClick() { onClick(*this); }

 private:
  void ShowGlow(const std::string& name);

  Field<UIIconCtrl> iconImg{"iconImg"};
  Field<UILabel> lvLbl{"lvLbl"};
  Field<Node> activeGo{"activeGo"};  // the part can be put here
  Field<Node> maskGo{"maskGo"};      // the player has none
  Field<Node> redpoint{"redpoint"};
  Field<UIParticleEffect> qualityEffBack{"qualityEffBack"};
  Field<UIParticleEffect> qualityEffFont{"qualityEffFont"};  // in front of the part
  Field<UIParticleEffect> activeEffect{"activeEffect"};
  Field<TweenPosition> floating{"floating"};
  SlotState state_ = SlotState::SS_None;
  Ptr<const statuePartsTemplateVO> part_;
};

}  // namespace game::pantheon
