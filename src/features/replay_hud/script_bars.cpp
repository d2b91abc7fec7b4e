/*
 * Gives scripts a folding list and an anger bar, both moved by their own per-frame updates. A tap
 * or a new value only sets a target; OnUpdate then steps towards it and stops once it is reached.
 */
#include "engine/scene/world.h"
#include "features/replay_hud/public/script_widgets.h"
#include "widgets/live_values.h"

// A folding list, and a bar of anger in two layers: only scripts put them over a replayed fight.
namespace game::replay_hud {
namespace {

const ComponentClass<PvpHeroListEffect, &PvpHeroListEffect::ShowList, &PvpHeroListEffect::OnBtnClicked>
    kHeroListClass;
const ComponentClass<SliderEffectCtrl, &SliderEffectCtrl::SetValue> kAngerClass;

}  // namespace

void PvpHeroListEffect::ShowList(int32_t percent) {
  constexpr int32_t kClosed = 50, kOpen = 320;
  percent_ = std::clamp(percent, 0, 100);
  // Reaching either end stops the folding, so OnUpdate rests until the next tap.
  if (percent_ == 0 || percent_ == 100) moves_ = false;
  list_->node().SetActive(percent_ > 0);
  // Whole-number arithmetic: 50 percent gives 50 + 270 * 50 / 100 = 185.
  list_->SetHeight(static_cast<float>(kClosed + (kOpen - kClosed) * percent_ / 100));
}

void PvpHeroListEffect::OnBtnClicked() {
  unfolds_ = !unfolds_;
  moves_ = true;
  arrow_->SetAngles({0, 0, unfolds_ ? 180.0f : 0});
}

void PvpHeroListEffect::OnUpdate() {
  constexpr int32_t kStep = 3;
  // Steps go by frames, not seconds: from 0 the 34th step asks for 102, which ShowList clamps to
  // 100.
  if (moves_) ShowList(percent_ + (unfolds_ ? kStep : -kStep));
}

void SliderEffectCtrl::SetValue(int32_t curMp, int32_t maxMp, bool now) {
  limit_->SetValue(Ratio(maxMp, VALUE_MAX_CELL));
  wanted_ = static_cast<float>(std::clamp(curMp, 0, VALUE_MAX));
  if (now) Show(wanted_);
}

void SliderEffectCtrl::OnUpdate() {
  constexpr float kPerSecond = 40;
  // The exact comparison works because min and max below land on wanted_ itself.
  if (shown_ == wanted_) return;
  const float step = kPerSecond * world().Clock().real_delta;
  Show(shown_ < wanted_ ? std::min(shown_ + step, wanted_) : std::max(shown_ - step, wanted_));
}

void SliderEffectCtrl::Show(float value) {
  shown_ = value;
  first_->SetValue(Ratio(value, VALUE_MAX_CELL));
  second_->SetValue(Ratio(value - VALUE_MAX_CELL, VALUE_MAX_CELL));
}

}  // namespace game::replay_hud
