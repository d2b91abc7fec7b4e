#pragma once

#include "protocol/common.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/items/icon_ctrl.h"

namespace game {

struct AwardLook {
  bool isshowitemname = false;
  bool showimportant = false;  // with its effects
  float delay = 0;             // seconds; then it comes with a flash, and after that its icon
  bool noquality = false;      // the name stays uncoloured
};

// One reward. A tap shows what it is, unless the screen has something else to do. The pieces are `Award`
// and, with the name, `NamedAward`.
class AwardCtrl : public Component, public PointerTarget {
 public:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};  // null: the one beside it
  Field<Node> iconGroup{"iconGroup"};      // all but the effects
  Field<UIParticleEffect> BlashEffect{"BlashEffect"};
  Field<UIParticleEffect> ImportantEffect{"ImportantEffect"};
  Field<Node> ImgDaily{"ImgDaily"};  // seen on all but VIP points

  // Nobody sees the cell until it is due. A new reward ends the wait for an earlier one.
  void SetRewardData(const Shared<RewardData>& reward, AwardLook look = {});
  const Shared<RewardData>& GetRewardData() const { return rewardData_; }
  UIIconCtrl& IconCtrl();

  void PlayImportantEffect();
  void PlayBlashEffect();
  void PlayBlashEffect(std::string_view effectName);
  void StopBlashEffect();
  // A copy of the icon flies to the city's bag button, if there is one.
  void PlayItemIntoBagAnimation();

  using ClickFunc = Callback<const Shared<RewardData>&>;
  using ClickFuncWithTrans = Callback<const Shared<RewardData>&, Node&>;
  void SetOnClickFunc(Callback<> func) { onClickFunc_ = std::move(func); }
  void SetOnClickFunc(ClickFunc func) { dataClickFunc_ = std::move(func); }
  void SetOnClickDataWithTrans(ClickFuncWithTrans func) { dataClickWithTans_ = std::move(func); }
  void ClearClickFunc();
  bool isOnClick = true;  // off: a tap does nothing

  void OnClick() override;

 private:
  void Begin();
  void ShowIcon();

  Shared<RewardData> rewardData_;
  AwardLook look_;
  Callback<> onClickFunc_;
  ClickFunc dataClickFunc_;
  ClickFuncWithTrans dataClickWithTans_;
};

// A cell of this size around its node, in the game's own look.
AwardCtrl& MakePlainAward(Node& parent, std::string_view name, float size);

}  // namespace game
