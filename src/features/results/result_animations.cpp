/*
 * Moves the stars, the loot and the button of a result by routines that set visibility and scale
 * over time. A longer sequence can wait for a Run, as the victory panel does with stars and loot,
 * or a component starts its own through Restart, which calls back at the end. Stars are drawn from
 * the elapsed time alone, so showing them directly is the same drawing at a very late time.
 */
#include "features/results/public/result_animations.h"

#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"
#include "widgets/items/award_ctrl.h"

// The moving parts of the screens after a fight.
namespace game::results {
namespace {

const ComponentClass<FbJieSuanStarAnimation> kStarsClass;
const ComponentClass<FbJieSuanWinBtnAnimation> kButtonClass;
const ComponentClass<FbJieSuanWinAwardGridAnimation> kGridClass;

constexpr int32_t kAllStars = 3;
constexpr float kUsualStarGap = 0.2f;

// A win has a star at least. One for which the server names none shows all.
size_t StarsToLight(int32_t stars) {
  if (stars == 0) LogWarning("发送星级为0");
  // Other counts are cut to the range: 5 lights three stars, and -1 none.
  return static_cast<size_t>(stars == 0 ? kAllStars : std::clamp(stars, 0, kAllStars));
}

Routine ThenCall(Routine steps, Callback<> del) {
  co_await std::move(steps);
  if (del) del();
}

}  // namespace

void ResultAnimation::Restart(Routine steps, Callback<> del) {
  // An earlier run has to end first, or both would set the same scale.
  StopRoutines();
  StartRoutine(ThenCall(std::move(steps), std::move(del)));
}

float FbJieSuanStarAnimation::DelayOf(size_t star) const {
  const std::vector<float>& delays = scaleStartDelayTimeArray;
  // Stars without a delay of their own follow at 0.2, 0.4 and 0.6 seconds.
  return star < delays.size() ? delays[star] : kUsualStarGap * static_cast<float>(star + 1);
}

void FbJieSuanStarAnimation::ShowAt(float time, size_t stars) {
  const std::vector<Ref<Node>>&lit = yellowStarArray, &splashes = splashEffectArray;
  for (size_t star = 0; star < lit.size(); ++star)
    lit[star]->SetActive(star < stars && time >= DelayOf(star));
  for (size_t star = 0; star < splashes.size(); ++star)
    splashes[star]->SetActive(star < stars && time >= DelayOf(star) + scaleTime);
}

Routine FbJieSuanStarAnimation::Run(int32_t stars) {
  const size_t count = StarsToLight(stars);
  float length = 0;
  // The delays needn't rise from star to star, so the latest end counts and not the last star's.
  // Without stars the length stays 0.
  for (size_t star = 0; star < count; ++star) length = std::max(length, DelayOf(star) + scaleTime);
  return Over(length, [=, this](float done) { ShowAt(done * length, count); });
}

void FbJieSuanStarAnimation::ShowDirect(int32_t stars) {
  ShowAt(std::numeric_limits<float>::max(), StarsToLight(stars));
}

void FbJieSuanWinBtnAnimation::Play(Callback<> del) {
  node().SetActive(true);
  node().SetScale(0);
  Restart(Run(), std::move(del));
}

Routine FbJieSuanWinBtnAnimation::Run() {
  // Where there is a guideMountCtrl, it is off while the button still has no size.
  if (guideMountCtrl) guideMountCtrl->SetEnabled(false);
  co_await CappedSeconds(startDelay);
  if (guideMountCtrl) guideMountCtrl->SetEnabled(true);
  Routine growing = Over(scaleTime, [this](float done) {
    node().SetScale(std::lerp(float{startScale}, float{endScale}, done));
  });
  co_await std::move(growing);
  co_await CappedSeconds(scaleEndDelayTime);
}

Routine FbJieSuanWinAwardGridAnimation::Run() {
  // Returns before the scale is touched and without the delay, so whoever waits goes on at once.
  if (node().GetComponentsInChildren<AwardCtrl>().empty()) co_return;
  node().SetScale(0);
  co_await CappedSeconds(activeStartDelayTime);
  // They unfold in the first half of their time.
  Routine unfolding = Over(activeTime, [this](float done) { node().SetScale(std::min(done * 2, 1.f)); });
  co_await std::move(unfolding);
}

void FbJieSuanWinAwardGridAnimation::ShowDirect() { node().SetScale(1); }

}  // namespace game::results
