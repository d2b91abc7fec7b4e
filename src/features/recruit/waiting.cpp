/*
 * Small parts for recruiting screens: a hero's name and stars, a rune that can dim by itself, and
 * a card flip. The rune's changes of state all pass through BeSelected, and the flip runs in two
 * halves joined by a delayed call.
 */
#include "features/recruit/waiting.h"

#include "data/items/quality.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "widgets/parts/show.h"

namespace game::recruit {
namespace {

const ComponentClass<UIRecruitShowHero, &UIRecruitShowHero::SetData> kShowHeroClass;
const ComponentClass<UIRecruitRune, &UIRecruitRune::OnClick, &UIRecruitRune::BeSelected,
                     &UIRecruitRune::LightRune, &UIRecruitRune::PlayEffect>
    kRuneClass;
const ComponentClass<UIRecruitFlipAnimation, &UIRecruitFlipAnimation::StartAnimation> kFlipClass;
const Vec3 kEdgeOn{0, 1, 1}, kFaceOn{1, 1, 1};

}  // namespace

void UIRecruitShowHero::SetData(const Shared<HeroData>& data) {
  if (!data || !data->heroTmpl) return;
  const HeroTemplateVO& row = *data->heroTmpl;
  namelabel->SetText(MUtils::Colored(MUtils::GetHeroQualityColor(row.star), TextOf(row.nameType)));
  if (starQuality) starQuality->SetStar(row.star);
}

void UIRecruitRune::OnEnable() {
  BeSelected(false);
  part::Show(effectGo, false);
}

void UIRecruitRune::BeSelected(bool state) {
  selected_ = state;
  part::Show(normal, !state);
  part::Show(select, state);
  // Dimming also cancels the countdown, while lighting leaves it as it was.
  autoClose_ &= state;
}

void UIRecruitRune::LightRune(bool state, float delay) {
  // The countdown is armed before BeSelected, which disarms it again if state is false.
  // LightRune(true, 1.5f) lights the rune, and OnUpdate dims it once 1.5 of clock time has passed.
  autoClose_ |= delay > 0;
  lightTime_ = delay;
  BeSelected(state);
}

void UIRecruitRune::OnUpdate() {
  if (!autoClose_) return;
  lightTime_ -= world().Clock().delta;
  if (lightTime_ <= 0) BeSelected(false);
}

void UIRecruitRune::PlayEffect() {
  // Hiding first makes an effect that is already showing start over.
  part::Show(effectGo, false);
  part::Show(effectGo, true);
}

void UIRecruitFlipAnimation::StartAnimation(const Ref<Node>& firstGo, const Ref<Node>& secondGo) {
  firstGo_ = firstGo;
  secondGo_ = secondGo;
  firstGo->SetActive(true);
  secondGo->SetActive(false);
  firstGo->SetScale(kFaceOn);
  secondGo->SetScale(kEdgeOn);
  TweenScale::Start(*firstGo, PerTime, kEdgeOn);
  CallLater(&UIRecruitFlipAnimation::OnFlip, PerTime);
}

// Runs when the first side has shrunk to zero width, so the exchange is not seen. The hidden side
// gets its full width back at once, and the second widens over afterTime.
void UIRecruitFlipAnimation::OnFlip() {
  firstGo_->SetActive(false);
  secondGo_->SetActive(true);
  TweenScale::Start(*firstGo_, 0, kFaceOn);
  TweenScale::Start(*secondGo_, afterTime, kFaceOn);
}

}  // namespace game::recruit
