/*
 * Fills a vessel to its level, writes both numbers beside it and shows a glint once it is full.
 */
#include "widgets/meters.h"

#include <algorithm>

#include "engine/format.h"
#include "widgets/parts/show.h"

namespace game {

static const ComponentClass<SliderCtrl> kLiquidMeterClass;

void SliderCtrl::SetSlider(float max, float cur) {
  part::Show(glint, cur >= max);
  waterRenderer->SetFillAmount(max > 0 ? cur / max : 0);
  SetSliderText(Format("{0}/{1}", cur, max));
}

}  // namespace game
