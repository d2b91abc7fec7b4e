/*
 * Controls that show a value or a state through sprites and colours. The two sliders swap a sprite
 * when full or fill a single one, the star row shows as many nodes as its level and moves itself
 * to stay centred, and the colour control passes one tint on to a list of widgets. They share no
 * state.
 */
#include "widgets/waiting/meters.h"
#include "widgets/parts/show.h"

#include <algorithm>

namespace game {
namespace {

const ComponentClass<UISliderEx> kSliderExClass;
const ComponentClass<UISimpleSlider> kSimpleSliderClass;
const ComponentClass<UIStar> kStarNodesClass;
const ComponentClass<UISetWidgetsColorCtrl> kWidgetsColorClass;

}  // namespace

void UISliderEx::OnWake() {
  UISlider::OnWake();
  // Read before the first OnValueChange below, which may already replace the sprite; this is the
  // name to return to when the value falls under 1.
  if (const auto sprite = foreground.As<UISprite>()) originForegroundName_ = sprite->SpriteName();
  onChange.Add(this, &UISliderEx::OnValueChange);
  OnValueChange();
}

void UISliderEx::OnValueChange() {
  const std::string& name = Value() < 1 ? originForegroundName_ : fullForegroundName;
  const auto sprite = foreground.As<UISprite>();
  // An empty name leaves the sprite as it is, so a slider without a full sprite looks the same at
  // 1.
  if (sprite && !name.empty()) sprite->SetSprite(name);
}

void UISimpleSlider::SetValue(float value) {
  mValue_ = value;
  ForceUpdate();
}

void UISimpleSlider::ForceUpdate() {
  if (!mFG) mFG = node().GetComponent<UISprite>();
  if (!mFG) return;
  if (mFG->Type() == SpriteType::Filled) {
    // Only a straight fill takes its direction from the fields here. A sprite with another fill
    // direction keeps it and just gets the amount.
    const auto direction = mFG->Get("direction").As<FillDirection>();
    if (direction == FillDirection::Horizontal || direction == FillDirection::Vertical) {
      mFG->SetFillDirection(isHorizontal ? FillDirection::Horizontal : FillDirection::Vertical);
      mFG->SetInvert(isInverted);
    }
    return mFG->SetFillAmount(mValue_);
  }
  // Tiny and negative values count as empty, and Value() then returns 0 too. Values above 1 are
  // cut for drawing only.
  if (mValue_ < 0.001f) mValue_ = 0;
  // A value of 0.3 draws the part from 0 to 0.3, or from 0.7 to 1 when inverted.
  const float length = std::min<float>(mValue_, 1), start = isInverted ? 1 - length : 0;
  mFG->SetDrawnPart(isHorizontal ? Rect{start, 0, length, 1} : Rect{0, start, 1, length});
  mFG->SetEnabled(true);
}

void UIStar::SetStarLv(int32_t lv) {
  // The real distance between the first two stars replaces the field, which serves only when there
  // are fewer than two.
  if (stars.size() > 1) singleStarWidth = stars[1]->Position().x - stars[0]->Position().x;
  int32_t place = 0;
  for (const Ref<Node>& star : stars) part::Show(star, place++ < lv);
  // Moves by half a star for each star gained or lost, relative to where the node stands: from 5
  // to 3 stars 17 apart it goes 17 to the right. So preLv must match the present position.
  node().SetPosition(node().Position() + Vec3(singleStarWidth * static_cast<float>(preLv - lv) / 2, 0, 0));
  preLv = lv;
}

void UISetWidgetsColorCtrl::SetColor(float r, float g, float b, float a) {
  for (const Ref<UIWidget>& widget : ctrlArray) {
    if (widget) widget->SetColor({r, g, b, a});
  }
}

void UISetWidgetsColorCtrl::SetBtnGray(bool isGray) {
  // Leaving grey sets plain white at full alpha; an earlier tint is not restored.
  const float level = isGray ? 0.5f : 1;
  SetColor(level, level, level, 1);
}

}  // namespace game
