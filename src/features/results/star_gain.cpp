/*
 * Plays a gain of stars onto a progress bar: the new stars appear one by one, fly together to
 * where the bar stands, and then the bar grows to its new value. The two PrepairePlay methods fill
 * separate parts of next_, and Play moves the whole of it into the routine, so both have to be
 * called before Play. Without an origin or a bar, Run goes straight to the end callback.
 */
#include "features/results/public/star_gain.h"

#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

// New stars fly to the level's bar after a won fight.
namespace game::results {

static const ComponentClass<FbGetMoreStarAnimation> kStarGainClass;

void FbGetMoreStarAnimation::PrepairePlayA(Node& waveStars, int32_t preStar, int32_t curStar,
                                           Callback<> showStars) {
  next_.origin = &waveStars;
  next_.before = preStar;
  next_.after = curStar;
  next_.show_stars = std::move(showStars);
}

void FbGetMoreStarAnimation::PrepairePlayB(UIProgressBar& slider, float startValue, float endValue,
                                           Box newOpenBox) {
  next_.bar = &slider;
  next_.from = startValue;
  next_.to = endValue;
  next_.box = std::move(newOpenBox);
}

void FbGetMoreStarAnimation::Play(Callback<> playEndCb) {
  // Stop leaves next_ alone, so what was prepared survives it. The exchange then empties next_,
  // and a second Play without new preparation only calls playEndCb.
  Stop();
  StartRoutine(Run(std::exchange(next_, {}), std::move(playEndCb)));
}

void FbGetMoreStarAnimation::Stop() {
  StopRoutines();
  moveStarGroup->SetActive(false);
  ShowSpark(false);
}

void FbGetMoreStarAnimation::ShowSpark(bool shown) {
  if (spark_) spark_->SetActive(shown);
}

Routine FbGetMoreStarAnimation::FlyStars(Gain gain) {
  std::vector<Ref<Node>> flying;
  moveStarGroup->SetActive(true);
  moveStarGroup->SetWorldPosition(gain.origin->WorldPosition());
  int32_t place = 0;
  for (Node* star : moveStarGroup->Children()) {
    // The flight leaves the stars at the bar, so their places are noted the first time each is
    // seen and given back on later runs.
    if (place == std::ssize(rest_positions_)) rest_positions_.push_back(star->Position());
    star->SetPosition(rest_positions_[place]);
    star->SetActive(false);
    // Going from 1 star to 3 picks places 1 and 2, the second and third child.
    if (place >= gain.before && place < gain.after) flying.emplace_back(star);
    ++place;
  }
  std::vector<Vec3> starts;
  for (const Ref<Node>& star : flying) {
    co_await CappedSeconds(showStarInterval);
    star->SetActive(true);
    starts.push_back(star->WorldPosition());
  }
  co_await CappedSeconds(showStarInterval);
  if (gain.show_stars) gain.show_stars();

  const UIWidget& fill = *gain.bar->foreground;
  // The offset counts from the middle of the fill: a reach of 0.25 on a width of 200 gives x =
  // -50.
  const Vec3 target =
      fill.node().ToWorld().Point({(gain.bar->ReachAt(gain.from) - 0.5f) * fill.Size().x, 0, 0});
  Routine flight = Over(moveStarTime, [&](float done) {
    for (size_t i = 0; i < flying.size(); ++i)
      flying[i]->SetWorldPosition(starts[i] + (target - starts[i]) * Eased(done));
  });
  co_await std::move(flight);
  moveStarGroup->SetActive(false);
}

Routine FbGetMoreStarAnimation::Run(Gain gain, Callback<> ended) {
  if (gain.origin && gain.bar) {
    gain.bar->SetValue(gain.from);
    Routine stars = FlyStars(gain);
    co_await std::move(stars);
    spark_ = gain.bar->thumb;
    ShowSpark(true);
    Routine growth = Over(progressGrowTime, [&](float done) {
      gain.bar->SetValue(std::lerp(gain.from, gain.to, Eased(done)));
    });
    co_await std::move(growth);
    ShowSpark(false);
    // Without box.open, the opened callback and both waits are left out too.
    if (gain.box.open) {
      gain.box.open();
      co_await CappedSeconds(openBoxTime);
      if (gain.box.opened) gain.box.opened();
      co_await CappedSeconds(endDelayTime);
    }
  }
  if (ended) ended();
}

}  // namespace game::results
