/*
 * Plays a card's scale and fade forwards or backwards and then leaves the card shown or hidden.
 */
#include "engine/scene/component_class.h"
#include "engine/scene/node.h"
#include "engine/ui/panel.h"
#include "framework/anim/capped_time.h"
#include "framework/anim/part_motions.h"

namespace game::heroes {
namespace {

// Scales and fades a card along two curves, when its layout asks for it.
class HeroCardAttrAnima : public Component {
 public:
  void Play(bool revert, bool hideOnFinish) {
    // Ends a run still in progress, or both would write the scale and alpha.
    StopRoutines();
    StartRoutine(Animate(revert, hideOnFinish));
  }

 private:
  Routine Animate(bool revert, bool hide) {
    Routine playing = Over(animationTime, [this, revert](float done) {
      // Backwards reads the same curves from their end: a quarter of the way through, the place is
      // 0.75.
      const float place = revert ? 1 - done : done;
      trans->SetScale(Evaluate(scaleCurve, place));
      panel->SetAlpha(Evaluate(alphaCurve, place));
    });
    co_await std::move(playing);
    // Waits for the motion, so the card does not vanish before its fade ends.
    node().SetActive(!hide);
  }

  Field<float> animationTime{"animationTime", 0.3f};
  Field<CurvePoints> scaleCurve{"scaleCurve"};
  Field<CurvePoints> alphaCurve{"alphaCurve"};
  Field<UIPanel> panel{"panel"};
  Field<Node> trans{"trans"};
};
const ComponentClass<HeroCardAttrAnima, &HeroCardAttrAnima::Play> kCardAnimationClass;

}  // namespace
}  // namespace game::heroes
