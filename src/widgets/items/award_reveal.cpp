/*
 * Shows rewards in a grid with a growing delay, and lets another node pop up from almost nothing
 * once the last one's turn has passed.
 */
#include "widgets/items/award_reveal.h"

#include "engine/ui/tween.h"

namespace game {

void RevealAwards(AwardGridCtrl& awards, const AwardList& rewards, Node& rest) {
  constexpr float kBetween = 0.06f, kPop = 0.3f;
  awards.ShowAwards(rewards, {.withImportantEff = true, .delayShowTime = kBetween});
  rest.SetScale(0.01f);
  TweenScale& pop = TweenScale::Start(rest, kPop, {1, 1, 1});
  // Ten rewards give 0.6 s; a null list gives none.
  pop.delay = kBetween * static_cast<float>(rewards ? rewards->size() : 0);
  pop.easing = Easing::Overshoot;
}

}  // namespace game
