/*
 * Lays reward cards on their faces, lets them pulse and turns them over. A click marks the card
 * and tells the listener, but only OpenCard opens it: it fills in the award and starts Turn, which
 * waits and then has TurnCardCtrl play the two halves. The timing lives in routines, so a change
 * of state first stops those still running.
 */
#include "widgets/waiting/reward_card.h"

#include "engine/ui/tween.h"
#include "enums/items.h"
#include "shell/audio_manager.h"
#include "tables/rows/battle.h"
#include "widgets/money/money_bar.h"

namespace game {
namespace {

const Vec3 kEdgeOn{0, 1, 1}, kWhole{1, 1, 1}, kRaised{1.1f, 1.1f, 1};
constexpr float kPulseTime = 0.1f, kPulseGap = 2, kPulseLag = 0.6f;

const ComponentClass<TurnCardCtrl, &TurnCardCtrl::InitUI, &TurnCardCtrl::PlayTurnCardAni> kTurnClass;
const ComponentClass<OrnamentPickResultCard> kCardClass;

void ScaleTo(Node& node, Vec3 scale, float seconds) {
  auto& tween = UITweener::Begin<TweenScale>(node, seconds);
  // Starts from the present scale, so a change begun midway doesn't jump.
  tween.from = node.Scale();
  tween.to = scale;
}

}  // namespace

void TurnCardCtrl::InitUI() {
  // A turn under way would otherwise still widen the front after the card was laid down.
  StopRoutines();
  cardBack->SetScale(kWhole);
  cardFront->SetScale(kEdgeOn);
}

void TurnCardCtrl::PlayTurnCardAni() {
  InitUI();
  AudioMgr::PlaySound(AudioMgr::AUDIOID_TURNCARD);
  StartRoutine(Turn());
}

Routine TurnCardCtrl::Turn() {
  ScaleTo(*cardBack, kEdgeOn, TURNCARD_BACKTURN_TIME);
  // The front may only widen once the back has no width left, or both sides would show at once.
  co_await Seconds(TURNCARD_BACKTURN_TIME);
  ScaleTo(*cardFront, kWhole, TURNCARD_FRONTTURN_TIME);
}

void OrnamentPickResultCard::InitUI() {
  Stop();
  open_ = chosen_ = false;
  awardItem->SetNone();
  turning->InitUI();
  StartRoutine(Pulse());
}

void OrnamentPickResultCard::Stop() {
  StopRoutines();
  node().SetScale(kWhole);
}

Routine OrnamentPickResultCard::Pulse() {
  // Cards 0, 1 and 2 begin after 0, 0.6 and 1.2 seconds.
  co_await Seconds(kPulseLag * static_cast<float>(index));
  while (true) {
    ScaleTo(node(), kRaised, kPulseTime);
    co_await Seconds(kPulseTime);
    ScaleTo(node(), kWhole, kPulseTime);
    // The shrinking runs within this gap, so a pulse comes every 2.1 seconds.
    co_await Seconds(kPulseGap);
  }
}

void OrnamentPickResultCard::OnClick() {
  // Without a listener the card isn't marked. Until OpenCard runs, each further click tells the
  // listener again.
  if (open_ || !onChosen) return;
  chosen_ = true;
  onChosen(*this);
}

void OrnamentPickResultCard::OpenCard(int32_t card, float delay) {
  if (open_) return;
  Stop();
  // Set before the row is looked up, so a card without a row still turns over, with no award on
  // it.
  open_ = true;
  if (const auto row = CardTemplateVODataCenter::GetTemplateVO(card, true)) {
    awardItem->SetInfo(row->itmeID, row->itmeType, row->itmeNum);
    // Cards opened with a delay leave the money effect out.
    if (EItemType{row->itmeType} == EItemType::Diamond && delay == 0) UIMoneyPanel::PlayYuanBaoEffect();
  }
  StartRoutine(Turn(delay));
}

Routine OrnamentPickResultCard::Turn(float delay) {
  co_await Seconds(delay);
  turning->PlayTurnCardAni();
  // Waits until both halves are over: with a delay of 1 the effect starts after 1.6 seconds.
  co_await Seconds(TurnCardCtrl::TURNCARD_BACKTURN_TIME + TurnCardCtrl::TURNCARD_FRONTTURN_TIME);
  if (chosen_) openedEffect->Play();
}

}  // namespace game
