#pragma once

#include <memory>

#include "data/campaign/stage_rules.h"
#include "data/items/after_rewards.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/label.h"
#include "engine/ui/sprite.h"
#include "features/results/public/star_gain.h"

namespace game::campaign {

// A chest above the star bar.
class FbStarAwardBox : public Component {
 public:
  void Show(const StarBoxes& boxes, int32_t number);
  void SetBoxPicAwardState(EmAwardState value);
  void PlayOpenEffect();
  // Before what it holds is shown.
  void BurstOpen(std::shared_ptr<RewardsHeld> held) { StartRoutine(Burst(std::move(held))); }
  void OnBtnOpenClicked();

 private:
  Routine Burst(std::shared_ptr<RewardsHeld> held);

  Field<UILabel> lblStarNumber{"lblStarNumber"};
  Field<UISprite> objNotOpen{"objNotOpen"};
  Field<Node> objAlreadyOpen{"objAlreadyOpen"};
  Field<Node> effectReady{"effectReady"};
  Field<Node> effectOpen{"effectOpen"};
  Field<Node> redPoint{"redPoint"};
  StarBoxes boxes_;
  int32_t number_ = 1;
};

// The stars of a level or chapter on their way to its three boxes. The piece is `StarBar`.
class FbStarAwardsCtrl : public Component {
 public:
  void SetAwardBoxData(const StarBoxes& boxes, int32_t maxStars);
  // Goes back to the stars before a fight, and lets the animation and a count-up bring the new ones.
  void PrepareGain(results::FbGetMoreStarAnimation& animation, int32_t starsBefore);
  void EndGain();
  void BurstOpen(int32_t number, std::shared_ptr<RewardsHeld> held);

 private:
  Routine CountUp(int32_t from);
  void ShowCount(int32_t stars);

  Field<std::vector<Ref<FbStarAwardBox>>> awardBoxItems{"awardBoxItems"};
  Field<UIProgressBar> progressSlider{"progressSlider"};
  Field<UILabel> curTotalStarNumLabel{"curTotalStarNumLabel"};
  Field<Node> starProgFullEffect{"starProgFullEffect"};
  StarBoxes boxes_;
  int32_t max_stars_ = 0;
  bool gaining_ = false;
};

}  // namespace game::campaign
