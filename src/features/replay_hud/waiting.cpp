/*
 * Drives the moving and picture parts of a fight overlay: a pulsing skill chain, a row of buff
 * icons, a beast with its tip, a folding list and an anger bar. Values are pushed in from outside,
 * and a part keeps only what it needs to draw, to answer a tap or to finish a movement. The list
 * and the bar go on in OnUpdate until they reach their goal, the list by a fixed step for each
 * call and the bar by elapsed time. The pulse uses two tweens joined by a delayed call.
 */
#include "features/replay_hud/waiting.h"

#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "framework/panels/panel_of.h"
#include "shell/texts.h"
#include "tables/rows/beasts.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"
#include "widgets/live_values.h"
#include "widgets/parts/show.h"

namespace game::replay_hud {
namespace {

const ComponentClass<PvpPanelSkill, &PvpPanelSkill::Init, &PvpPanelSkill::ScaleSkillIcon> kSkillChainClass;
const ComponentClass<PvpPanelBuff, &PvpPanelBuff::UpdateBuff> kBuffRowClass;
const ComponentClass<PvpPanelGodBeast, &PvpPanelGodBeast::InitInfo, &PvpPanelGodBeast::OnClick>
    kGodBeastClass;
const ComponentClass<PvpHeroListEffect, &PvpHeroListEffect::ShowList, &PvpHeroListEffect::OnBtnClicked>
    kHeroListClass;
const ComponentClass<SliderEffectCtrl, &SliderEffectCtrl::SetValue> kAngerClass;
constexpr float kGrowSeconds = 0.2f, kShrinkSeconds = 0.4f, kPulse = 2;
int32_t WholePercent(int32_t value) { return TruncTo<int32_t>(StaticDataCenter::GetPercent(value * 100)); }

}  // namespace

void PvpPanelSkill::Init(int32_t skillNum) {
  skill1_->SetActive(skillNum > 0);
  // An arrow goes with the skill after it: for 2, arrow2 and skill2 join skill1, while arrow3 and
  // skill3 stay hidden.
  for (Field<Node>* part : {&arrow2_, &skill2_}) (*part)->SetActive(skillNum > 1);
  for (Field<Node>* part : {&arrow3_, &skill3_}) (*part)->SetActive(skillNum > 2);
}

void PvpPanelSkill::ScaleSkillIcon(int32_t index) {
  // Kept in a field because the shrinking half runs later and takes no argument.
  current_ = index == 1 ? skill1_ : index == 2 ? skill2_ : skill3_;
  TweenScale::Start(*current_, kGrowSeconds, {kPulse, kPulse, kPulse});
  CallLater(&PvpPanelSkill::ScaleSkillIconOver, kGrowSeconds);
}

void PvpPanelSkill::ScaleSkillIconOver() {
  if (current_) TweenScale::Start(*current_, kShrinkSeconds, {1, 1, 1});
}

void PvpPanelBuff::UpdateBuff(const Shared<List<Value>>& buffList) {
  const size_t count = buffList ? buffList->size() : 0;
  // Runs over the places, not the buffs, so places left over from a longer list are reset: 3 buffs
  // in 5 places give the last two image 0. Buffs beyond the last place are dropped.
  for (size_t i = 0; i < buffIcons_.size(); ++i) {
    const auto row = i < count ? SkillBuffTemplateVODataCenter::GetTemplateVO(
                                     static_cast<int32_t>(detail::NumberIn((*buffList)[i])), true)
                               : nullptr;
    part::ShowImage(buffIcons_[i], row ? row->iconId : 0);
  }
}

void PvpPanelGodBeast::InitInfo(const Shared<Pet>& pet) {
  if (!pet) return;
  const auto beast = pet->petid > 0 ? SacredTemplateVODataCenter::GetTemplateVO(pet->petid, true) : nullptr;
  // Who has no beast is shown the first one in grey.
  const auto shown = beast ? beast : SacredTemplateVODataCenter::GetTemplateVO(1, false);
  // Starts the tip afresh. The soul lines below only append, so this has to come first.
  tip_ = beast
             ? TextOf("godbeast_tips",
                      MUtils::Colored(MUtils::GetHeroQualityColor(beast->grade), TextOf(beast->sacredNameID)),
                      WholePercent(beast->propertyValue1), WholePercent(beast->propertyValue2))
             : TextOf("godbeast_tips_no");
  if (shown) picture_->SetImage(shown->headIcon);
  picture_->SetGray(!beast);

  const int32_t souls[] = {pet->flagid1, pet->flagid2, pet->flagid3, pet->flagid4, pet->flagid5};
  bool has_soul = false;
  for (size_t i = 0; i < std::min(souls_.size(), std::size(souls)); ++i) {
    // An id of 0 and an id without a row both hide the place, and neither counts as a soul.
    const auto soul = souls[i] > 0 ? FlagTemplateVODataCenter::GetTemplateVO(souls[i], true) : nullptr;
    souls_[i]->node().SetActive(soul != nullptr);
    if (!soul) continue;
    has_soul = true;
    souls_[i]->SetImage(soul->picture);
    tip_ +=
        Join("\n", TextOf("godbeast_tips_soul",
                          MUtils::Colored(MUtils::GetHeroQualityColor(soul->grade), TextOf(soul->flagNameID)),
                          WholePercent(soul->effectValue)));
  }
  if (!has_soul) tip_ += Join("\n", TextOf("role_no_club"));
}

void PvpPanelGodBeast::OnClick() { MUtils::ShowTextTip(TextOf("godbeast_title"), tip_, &node()); }

void PvpHeroListEffect::ShowList(int32_t percent) {
  constexpr int32_t kClosed = 50, kOpen = 320;
  percent_ = std::clamp(percent, 0, 100);
  // The clamp makes this test meet the ends exactly: steps of 3 go 96, 99, then 102 becomes 100
  // and the movement stops.
  if (percent_ == 0 || percent_ == 100) moves_ = false;
  list_->node().SetActive(percent_ > 0);
  // Multiplying before dividing keeps the whole-number steps small: 50 percent gives 50 + 270 * 50
  // / 100 = 185.
  list_->SetHeight(static_cast<float>(kClosed + (kOpen - kClosed) * percent_ / 100));
}

void PvpHeroListEffect::OnBtnClicked() {
  unfolds_ = !unfolds_;
  // percent_ is left alone, so a tap halfway turns the list round from where it stands.
  moves_ = true;
  arrow_->SetAngles({0, 0, unfolds_ ? 180.0f : 0});
}

void PvpHeroListEffect::OnUpdate() {
  constexpr int32_t kStep = 3;
  if (moves_) ShowList(percent_ + (unfolds_ ? kStep : -kStep));
}

void SliderEffectCtrl::SetValue(int32_t curMp, int32_t maxMp, bool now) {
  limit_->SetValue(Ratio(maxMp, VALUE_MAX_CELL));
  wanted_ = static_cast<float>(std::clamp(curMp, 0, VALUE_MAX));
  if (now) Show(wanted_);
}

void SliderEffectCtrl::OnUpdate() {
  constexpr float kPerSecond = 40;
  // Comparing floats for equality works here because min and max below land on wanted_ itself.
  if (shown_ == wanted_) return;
  const float step = kPerSecond * world().Clock().real_delta;
  Show(shown_ < wanted_ ? std::min(shown_ + step, wanted_) : std::max(shown_ - step, wanted_));
}

void SliderEffectCtrl::Show(float value) {
  shown_ = value;
  first_->SetValue(Ratio(value, VALUE_MAX_CELL));
  // At 90 the first layer has its full 60 and this one gets 30 of 60.
  second_->SetValue(Ratio(value - VALUE_MAX_CELL, VALUE_MAX_CELL));
}

}  // namespace game::replay_hud
