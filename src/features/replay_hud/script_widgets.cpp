/*
 * Implements the widgets for a skill chain, a row of buffs and a god beast, which scripts fill
 * through the registered methods. Each widget looks up the rows behind the ids it is given and
 * shows them in a fixed set of places. The beast's widget also composes its tip while it is
 * filled, and a click merely shows that stored text.
 */
#include "features/replay_hud/public/script_widgets.h"

#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "engine/ui/tween.h"
#include "framework/panels/panel_of.h"
#include "shell/texts.h"
#include "tables/rows/pets.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"
#include "widgets/parts/show.h"

// What only scripts put over a replayed fight.
namespace game::replay_hud {
namespace {

const ComponentClass<PvpPanelSkill, &PvpPanelSkill::Init, &PvpPanelSkill::ScaleSkillIcon> kSkillChainClass;
const ComponentClass<PvpPanelBuff, &PvpPanelBuff::UpdateBuff> kBuffRowClass;
const ComponentClass<PvpPanelGodBeast, &PvpPanelGodBeast::InitInfo, &PvpPanelGodBeast::OnClick>
    kGodBeastClass;

constexpr float kGrowSeconds = 0.2f, kShrinkSeconds = 0.4f, kPulse = 2;

int32_t WholePercent(int32_t value) { return TruncTo<int32_t>(StaticDataCenter::GetPercent(value * 100)); }

}  // namespace

void PvpPanelSkill::Init(int32_t skillNum) {
  // Each further skill comes with the arrow that leads to it: for 2, the first two skills and
  // arrow2_ are shown, the third pair is hidden.
  skill1_->SetActive(skillNum > 0);
  for (Field<Node>* part : {&arrow2_, &skill2_}) (*part)->SetActive(skillNum > 1);
  for (Field<Node>* part : {&arrow3_, &skill3_}) (*part)->SetActive(skillNum > 2);
}

void PvpPanelSkill::ScaleSkillIcon(int32_t index) {
  // Whatever is neither 1 nor 2 picks the third icon.
  current_ = index == 1 ? skill1_ : index == 2 ? skill2_ : skill3_;
  TweenScale::Start(*current_, kGrowSeconds, {kPulse, kPulse, kPulse});
  // The delay equals the growing time, so the icon starts to shrink just when it has reached
  // double size.
  CallLater(&PvpPanelSkill::ScaleSkillIconOver, kGrowSeconds);
}

void PvpPanelSkill::ScaleSkillIconOver() {
  if (current_) TweenScale::Start(*current_, kShrinkSeconds, {1, 1, 1});
}

void PvpPanelBuff::UpdateBuff(const Shared<List<Value>>& buffList) {
  // A null list counts as an empty one. Icons past the end of the list, or whose buff has no row,
  // get image 0, and buffs beyond the last icon are not shown.
  const size_t count = buffList ? buffList->size() : 0;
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
  // The tip is assigned afresh here and only extended below, so filling the widget again does not
  // pile up old lines.
  tip_ = beast
             ? TextOf("godbeast_tips",
                      MUtils::Colored(MUtils::GetHeroQualityColor(beast->grade), TextOf(beast->sacredNameID)),
                      WholePercent(beast->propertyValue1), WholePercent(beast->propertyValue2))
             : TextOf("godbeast_tips_no");
  if (shown) picture_->SetImage(shown->headIcon);
  picture_->SetGray(!beast);

  const int32_t souls[] = {pet->flagid1, pet->flagid2, pet->flagid3, pet->flagid4, pet->flagid5};
  bool has_soul = false;
  // The shorter of the two arrays sets the limit, so the prefab may have fewer places than a pet
  // has flags.
  for (size_t i = 0; i < std::min(souls_.size(), std::size(souls)); ++i) {
    const auto soul = souls[i] > 0 ? FlagTemplateVODataCenter::GetTemplateVO(souls[i], true) : nullptr;
    // An id of 0 or one without a row hides its place and adds nothing to the tip.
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

}  // namespace game::replay_hud
