/*
 * Drives three animations for the great beast by adding up frame time: a staged reveal of a new
 * picture, a slide from one picture to another, and an effect that travels along points. The first
 * two start with Play, which stores the callback, and go on in Advance by at most one status a
 * call; the timer restarts at 0 each time, so time left over is dropped. Steps are capped at
 * kMaxAnimationStep, so a slow frame can't jump far ahead.
 */
#include "features/beasts/waiting.h"

#include <algorithm>

#include "engine/draw/texture.h"
#include "engine/scene/component_class.h"
#include "framework/anim/capped_time.h"

namespace game::beasts {

static const ComponentClass<BeastActiveAnimation> kActivation;
static const ComponentClass<BeastChangeAnimation> kChange;
static const ComponentClass<GodBeastLineEffect> kLine;

void BeastActiveAnimation::Play(Callback<> finished, const Ref<Texture>& current, const Ref<Texture>& next) {
  curTexutre->SetTexture(current);
  newTexutre->SetTexture(next);
  Play(std::move(finished));
}

void BeastActiveAnimation::Play(Callback<> finished) {
  finished_ = std::move(finished);
  newTexutre->SetAlpha(0);
  SetEnabled(true);
  ChangeStatus(EmMyStatus::Prepaire);
}

void BeastActiveAnimation::ChangeStatus(EmMyStatus status) {
  status_ = status;
  timer_ = 0;
  // Souls and lines vanish on entering HideSouls, so hideSoulTime is the pause after that. The
  // counters are made ready for ShowSouls here too.
  if (status != EmMyStatus::HideSouls) return;
  ShowAll(soulArray, false);
  ShowAll(lineArray, false);
  shown_souls_ = 0;
  effect_played_ = false;
}

void BeastActiveAnimation::ShowAll(const std::vector<Ref<Node>>& nodes, bool shown) {
  for (const Ref<Node>& node : nodes) node->SetActive(shown);
}

void BeastActiveAnimation::Advance(float seconds) {
  using enum EmMyStatus;
  timer_ += std::min(seconds, kMaxAnimationStep);
  switch (status_) {
    case None: return;
    case Prepaire:
      if (timer_ >= prepaireTime) ChangeStatus(HideSouls);
      return;
    case HideSouls:
      if (timer_ >= hideSoulTime) ChangeStatus(HideCurTexture);
      return;
    case HideCurTexture:
      // With 0.5 s to fade, 0.1 s gives an alpha of 0.8; the lower bound catches a last step that
      // passes the end.
      curTexutre->SetAlpha(std::max(0.0f, 1 - timer_ / curTextureHideTime));
      if (timer_ >= curTextureHideTime) ChangeStatus(ShowSouls);
      return;
    case ShowSouls: return ShowNextSoul();
    case ShowSoulLine:
      if (timer_ < soulLineShowTime) return;
      ShowAll(lineArray, true);
      return ChangeStatus(ShowBeastActiveEffect);
    case ShowBeastActiveEffect:
      if (timer_ < beastEffectShowTime) return;
      beastShowEffect->Play();
      return ChangeStatus(ShowNewTexture);
    case ShowNewTexture:
      if (timer_ < newTextureShowTime) return;
      newTexutre->SetAlpha(1);
      return ChangeStatus(End);
    case End:
      if (timer_ < endTime) return;
      // The callback comes last: if it calls Play, a SetEnabled(false) after it would switch the
      // new run off.
      ChangeStatus(None);
      SetEnabled(false);
      return finished_();
  }
}

void BeastActiveAnimation::ShowNextSoul() {
  if (shown_souls_ >= soulArray.size()) return ChangeStatus(EmMyStatus::ShowSoulLine);
  // With the defaults of 0.3 and 0.1 s, the effect plays at 0.2 s and the soul appears at 0.3 s. A
  // lead longer than the soul's own time is cut to it, so the effect then plays at once. Souls
  // beyond the end of soulShowEffect appear without one.
  const float lead = std::min<float>(soulEffectAdvanceTime, eachSoulShowTime);
  if (!effect_played_ && timer_ >= eachSoulShowTime - lead) {
    effect_played_ = true;
    if (shown_souls_ < soulShowEffect.size()) soulShowEffect[shown_souls_]->Play();
  }
  if (timer_ < eachSoulShowTime) return;
  soulArray[shown_souls_++]->SetActive(true);
  effect_played_ = false;
  timer_ = 0;
}

void BeastChangeAnimation::Play(Callback<> finished, const Ref<Texture>& current, const Ref<Texture>& next,
                                int32_t direction) {
  curTexutre->SetTexture(current);
  newTexutre->SetTexture(next);
  Play(std::move(finished), direction);
}

void BeastChangeAnimation::Play(Callback<> finished, int32_t direction) {
  finished_ = std::move(finished);
  direction_ = direction;
  status_ = Status::Waiting;
  timer_ = 0;
  curTexutre->SetAlpha(1);
  newTexutre->SetAlpha(0);
  SetEnabled(true);
}

// With the defaults of 0.2 and 0.4 s, a slide can be cut short in its second half. Waiting and
// Finishing both refuse.
bool BeastChangeAnimation::CouldInterrupt() const {
  return status_ == Status::Idle || (status_ == Status::Moving && timer_ > interruptMinimumTime);
}

void BeastChangeAnimation::Advance(float seconds) {
  if (status_ == Status::Idle) return;
  timer_ += std::min(seconds, kMaxAnimationStep);
  float length = endTime;
  Status next = Status::Idle;
  if (status_ == Status::Waiting) {
    length = startTime;
    next = Status::Moving;
  } else if (status_ == Status::Moving) {
    // Moved before the time check, so the last call still draws the end of the curves.
    Move();
    length = animationTime;
    next = Status::Finishing;
  }
  if (timer_ < length) return;
  timer_ = 0;
  status_ = next;
  if (next == Status::Idle) finished_();
}

void BeastChangeAnimation::Move() {
  const float time = animationTime > 0 ? std::min(1.0f, timer_ / animationTime) : 1;
  curTexutre->SetAlpha(Evaluate(curTexutreAlphaCurve, time));
  newTexutre->SetAlpha(Evaluate(newTexutreAlphaCurve, time));
  Vec3 place = curTexutre->node().Position();
  // The pictures get opposite signs. For direction 1 and a distance of 400, the new one starts at
  // x = -400, where its default curve is 1, and ends at 0. Direction 0 counts as rightward.
  const float way = direction_ < 0 ? -moveDist : moveDist;
  place.x = way * Evaluate(curTexutrePosCurve, time);
  curTexutre->node().SetPosition(place);
  place.x = -way * Evaluate(newTexutrePosCurve, time);
  newTexutre->node().SetPosition(place);
}

void GodBeastLineEffect::OnStart() {
  if (!movePointArray.empty()) effectTrans->SetPosition(movePointArray.front()->Position());
}

void GodBeastLineEffect::Advance(float seconds) {
  // Fewer than two points leave nothing to run along. Adding to point_, rather than subtracting
  // from size(), keeps an empty list from wrapping round.
  if (point_ + 1 >= movePointArray.size()) return;
  const Vec3 next = movePointArray[point_ + 1]->Position();
  effectTrans->SetPosition(
      MoveTowards(effectTrans->Position(), next, moveSpeed * std::min(seconds, kMaxAnimationStep)));
  if (effectTrans->Position() != next) return;
  // With three points the targets are 1 and then 2; reaching 2 puts the effect straight back on
  // point 0.
  if (++point_ + 1 < movePointArray.size()) return;
  point_ = 0;
  effectTrans->SetPosition(movePointArray.front()->Position());
}

}  // namespace game::beasts
