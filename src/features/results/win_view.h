/*
 * Declares the victory panel: a call to SetInfo starts a timed show, and stage_ tells how far it
 * has come. Input enters through GoOn and the click handlers, while ShowsAll tells callers when
 * the stars and rewards are done. The private methods hand on to one another and depend on the
 * order of Stage.
 */
#pragma once

#include "engine/ui/label.h"
#include "features/results/public/result_animations.h"
#include "framework/anim/entrance.h"
#include "protocol/war.h"
#include "widgets/effects/skeleton_animation.h"
#include "widgets/items/award_grid.h"
#include "widgets/players/level_progress.h"

namespace game::results {

// The victory: stars, the best hero, rewards, new heroes, and at last the buttons.
class FbJieSuanWinUIPanel : public Component {
 public:
  void SetInfo(const Shared<GC_War_End_Msg>& msg);

  void GoOn();  // for the back key: skips the show, then presses the button that leads on
  void OnSkipClick();
  void OnBestSellClick();
  void OnBtnRefightClicked();
  void OnBtnDrawAwardClick();
  void OnBtnReturnToCityClicked();
  // Drops the timed calls that SetInfo schedules, so they don't bring up buttons on a disabled
  // panel.
  void OnDisable() override { CancelCalls(); }
  // New heroes and the buttons may still be to come when this turns true.
  bool ShowsAll() const { return stage_ >= Stage::Heroes; }

 private:
  // The stages are compared with < and std::max, so they have to stay in the order of the show.
  enum class Stage { Stars, Rewards, Heroes, Buttons };

  void InitUI();
  void SetDoubleWar();
  void ShowMVP();
  Routine Run();
  void ShowRewards();
  AwardList ShowAwardCtrlArray(const AwardList& rewards);  // returns what it has no room for
  void Conclude();
  void ShowWaysOn();
  void CheckHasNewHero();
  void ShowBackBtn();
  void ShowOnlyBackBtn();
  void EnsureWayBack();
  AwardList Gained() const;
  bool IsTutorial() const;

  Field<UIEntrance> firstShowBgs{"firstShowBgs"};
  Field<UIEntrance> secondShowBgs{"secondShowBgs"};
  Field<Node> thirdShowBgs{"thirdShowBgs"};
  Field<UILabel> headline{"headline"}, place{"place"};
  Field<Node> mvp{"mvp"};
  Field<SkeletonAnimationCtrl> skeletonAnim{"skeletonAnim"};
  Field<FbJieSuanStarAnimation> starAnimation{"starAnimation"};
  Field<AwardGridCtrl> awardGrid{"awardGrid"};
  Field<FbJieSuanWinAwardGridAnimation> awardGridAnimation{"awardGridAnimation"};
  Field<std::vector<Ref<UIIconCtrl>>> awardCtrlArray{"awardCtrlArray"};
  Field<LevelProgress> levelProgress{"levelProgress"};
  Field<UILabel> lblNotGetExtraAward{"lblNotGetExtraAward"};
  Field<Node> newPlayerCopyShow{"newPlayerCopyShow"};
  Field<UILabel> howToGet3StarTip{"howToGet3StarTip"};
  Field<Node> jifengObj{"jifengObj"};  // shows the points of the summit war, the jifen
  Field<UILabel> lblJifen{"lblJifen"};
  Field<Node> bestSellObj{"bestSellObj"};
  Field<Node> doubleRewardTip{"doubleRewardTip"};
  Field<Node> tripleRewardTip{"tripleRewardTip"};
  Field<FbJieSuanWinBtnAnimation> backBtnAnimation{"backBtn"};
  Field<FbJieSuanWinBtnAnimation> refightBtnAnimation{"refightBtn"};
  Field<FbJieSuanWinBtnAnimation> drawAwardBtnAnimation{"drawAwardBtn"};
  // Seconds between the end of the stars and the second background; showRewardTime then runs from
  // there to the rewards.
  Field<float> showSecondBgTime{"showSecondBgTime", 0};
  Field<float> showRewardTime{"showRewardTime", 0};

  Shared<GC_War_End_Msg> resultMsg_;
  // The next entry of newHeroFromBattle to reveal; once it reaches the size of that list, the
  // buttons follow.
  size_t gainHeroIndex_ = 0;
  // Starting at Buttons makes a skip before SetInfo do nothing, while resultMsg_ is still null.
  Stage stage_ = Stage::Buttons;
};

}  // namespace game::results
