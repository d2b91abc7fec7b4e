#pragma once

#include "data/recruit/recruit_data_center.h"
#include "engine/ui/sprite.h"
#include "framework/panels/panel.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/stage/model.h"

namespace game::recruit {

// The scene between a draw and its result: the curtain closes, a lantern lights up for each hero in the
// colour of its rarity, and the curtain flies open on the best one.
class UIRecruitResultMoviePanel : public Component {
 public:
  // Ends at once for the type `none`, and early after a tap. Its last picture stays.
  Routine ShowResult(EmRecruitMovieType type, Shared<GC_Hero_Recruit_Msg> answer);
  void OnClick() { skipped_ = true; }

 private:
  Routine Hold(float share);  // of the whole movie
  void SetStage(RecruitDataCenter::Heroes heroes);
  void HangLanterns(size_t count);
  void LightLantern(size_t index, const RecruitHeroInfo& hero);
  void MoveCurtains(float gap, float time);

  Field<float> seconds{"seconds", 3.6f};
  Field<Node> curtainLeft{"curtainLeft"};
  Field<Node> curtainRight{"curtainRight"};
  Field<Node> lanterns{"garland"};
  Field<Node> spotlights{"spotlights"};
  Field<Node> reveal{"reveal"};
  Field<UISprite> rays{"rays"};
  Field<UIModel> headliner{"headliner"};
  Field<UIParticleEffect> burst{"burst"};
  Field<UIParticleEffect> confetti{"confetti"};
  bool skipped_ = false;
};

// A panel with recruit controls.
class RecruitHost : public UIPanelCtrlBase {
 public:
  Routine ShowRecruitMovie(Shared<GC_Hero_Recruit_Msg> answer);
  void HideMovie() { moviePanel->node().SetActive(false); }  // with each opening, and behind the result
  // Nobody leaves before seeing what was drawn: the back key only skips the movie.
  void CloseClick() override {
    if (!SkipMovie() && (!drawing || drawing->Done())) UIPanelCtrlBase::CloseClick();
  }

  Shared<RoutineRun> drawing;

 protected:
  bool SkipMovie() {  // false if none is playing
    if (!moviePanel->node().IsActive()) return false;
    moviePanel->OnClick();
    return true;
  }

  Field<UIRecruitResultMoviePanel> moviePanel{"moviePanel"};
};

}  // namespace game::recruit
