#pragma once

#include "engine/pointer.h"
#include "engine/scene/routine.h"
#include "protocol/elisitcopy.h"
#include "widgets/motion/shake.h"
#include "widgets/pictures/sprite_ctrl.h"

namespace game::expedition {

bool IsFight(const CheckpointBoxBean& card);
bool IsBeaten(const CheckpointBoxBean& card);
// What has had its effect is grey; jokers and empty cards never are.
bool IsUsedUp(const CheckpointBoxBean& card);

// A card of the board. It moves within its place, which the board arranges.
class EliteCopyCardsCtrl : public Component, public PointerTarget {
 public:
  Callback<EliteCopyCardsCtrl&> onTap;

  void SetInfo(const Shared<CheckpointBoxBean>& card);
  const Shared<CheckpointBoxBean>& Card() const { return card_; }
  bool IsFaceUp() const { return card_ && card_->isOpen != 0; }

  void Lift(bool lifted);  // while the server is asked what lies below it
  Routine TurnOver(Shared<CheckpointBoxBean> card);
  // The one that was tapped: falls, shows itself large at a point of the world, and comes back from below.
  Routine Reveal(Shared<CheckpointBoxBean> card, Vec3 where);
  void Deal(Vec3 from, float delay);  // from a point of the world
  void Collect(Vec3 to, float delay);

  void OnClick() override { onTap(*this); }
  void TellOfOmen();  // if there is one

 private:
  void ShowFound(const Shared<CheckpointBoxBean>& card);  // what it brings, before that is used up
  void Show();
  void Fade(bool used, bool slowly);  // to grey, or back to its colours

  Field<UIShakeCtrl> sheet{"sheet"};
  Field<Node> back{"back"}, contents{"contents"};
  Field<UISprite> iconImg{"iconImg"}, iconType{"iconType"};
  Field<Node> usedUp{"usedUp"};  // the same in grey, above it
  Field<UISprite> greyFace{"greyFace"}, greyIcon{"greyIcon"}, greyType{"greyType"};
  Shared<CheckpointBoxBean> card_;
  bool is_new_ = false, faded_ = false;
};

}  // namespace game::expedition
