/*
 * Covers the advance of a hero in two panels: one compares him with the server's preview and asks
 * for the materials, the other celebrates the result. The first only sends the request and does
 * not open the second, which receives the records from before and after. Both find a newly opened
 * skill by looking it up with the level before the advance. The second publishes one message when
 * it presents such a skill and another when it closes, so that a listener can keep the skill
 * locked in between.
 */
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_skills.h"
#include "data/heroes/hero_state.h"
#include "data/heroes/hero_store.h"
#include "data/heroes/hero_updates.h"
#include "data/lists.h"
#include "data/publish.h"
#include "data_types/HeroAdvanceLockSkill.h"
#include "data_types/HeroAdvancePanelClose.h"
#include "features/heroes/growth_lines.h"
#include "features/heroes/rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroAdvanceSuccessPanel.h"
#include "panels/HeroEvolutionPanel.h"
#include "protocol/heronew.h"
#include "tables/rows/heroes.h"
#include "widgets/heroes/skill_show_item.h"
#include "widgets/items/price.h"

namespace game::heroes {
namespace {

// A zero in either field means that the advance opens no skill.
bool Opens(const HeroSkills::OpenedSkill& skill) {
  return skill.openSkillId != 0 && skill.openSkillIndex != 0;
}

// Some levels are only reached by an advance, which takes materials. This compares the hero with the server's
// preview of him after it.
class HeroAdvanceUI : public PanelOf<panels::HeroEvolutionPanel> {
 public:
  void OnOpen(Shared<HeroData> hero, Bean preview, int32_t level) override {
    hero_ = hero;
    const auto row = heroExpTemplateVODataCenter::GetTemplateVO(level, false);
    // Emptied before the checks, so an opening without hero, preview or row leaves no old costs
    // behind, and the button then does nothing.
    costs_.clear();
    if (!hero_ || !preview || !row) return;

    const Bean& now = hero_->heroServerData;
    Growth after = GrowthOf(*preview);
    // The level shown is counted up from the present one and not taken from the preview: a hero at
    // 80 is shown going to 81.
    after[kLevel] = now->lv + 1;
    ShowGrownHero(*guest, *heroName, now->heroId);
    propertyObj->Show(GrowthOf(*now), after);
    // Asked with the level he has now, to learn what leaving it will open.
    const auto skill = HeroSkills::GetHeroDifOpenSkill(now->heroId, now->lv);
    skillObj->SetActive(Opens(skill));
    if (Opens(skill))
      skillShowItem->SetData(now, skill.openSkillId, SkillSlot(skill.openSkillIndex, skill.pvx));

    // The first cost goes to the first slot and the last to the gold slot, so there must be at
    // least two. With three, the middle one fills the second slot. With two, costs_[1] is the gold
    // itself, and the second slot is hidden.
    costs_ = HeroGrowth::CostsOf(*row);
    spentItem->Show(costs_.front());
    spentItem2->node().SetActive(costs_.size() > 2);
    spentItem2->Show(costs_[1]);
    needGold->Show(costs_.back());
  }

  void OnClickSureBtn() {
    // A hero whose advance is already noted in the store is not sent again, so a second click does
    // not ask twice. CheckCosts comes last and runs only for an advance that could really be sent.
    const bool under_way = hero_ && HeroStore::State().advancedHeroHeorKey == hero_->Key();
    if (costs_.empty() || under_way || !CheckCosts(costs_)) return;
    // ExpectAdvance is evaluated as an argument, so it has run before the request is sent.
    HeronewCGMessage::CG_UpStep_HeroInfo(hero_->Key(), true, HeroUpdates::ExpectAdvance(hero_->Key()));
  }

 private:
  Field<UIModel> guest{"guest"};
  Field<UILabel> heroName{"heroName"};
  Field<GrowthLines> propertyObj{"propertyObj"};
  Field<Node> skillObj{"skillObj"};
  Field<UIHeroSkillShowItem> skillShowItem{"skillShowItem"};
  Field<PriceCtrl> spentItem{"spentItem"};
  Field<PriceCtrl> spentItem2{"spentItem2"};
  Field<PriceCtrl> needGold{"needGold"};
  Shared<HeroData> hero_;
  // Empty means that there is nothing to confirm.
  std::vector<Amount> costs_;
};
const PanelClass<HeroAdvanceUI, &HeroAdvanceUI::OnClickSureBtn> kAdvancePanel(panels::HeroEvolutionPanel);
const PanelSample kAdvanceSample(panels::HeroEvolutionPanel,
                                 {.player = "veteran", .args = [] {
                                    // Within this lambda the name hides the kLevel that serves as
                                    // an index into Growth above.
                                    constexpr int32_t kLevel = 80;  // at which levelling stops
                                    const auto hero =
                                        FirstOf(Where(HeroQueries::GetAllHero(), [](const auto& each) {
                                          return each->heroServerData->lv == kLevel;
                                        }));
                                    return Args{hero, SampleGrowth(1, /*next_star=*/false, hero), kLevel};
                                  }});

// What an advance has brought, and the skill that it may have opened.
class HeroAdvanceSuccessPanel : public PanelOf<panels::HeroAdvanceSuccessPanel> {
 public:
  void OnOpen(Bean before, Bean after) override {
    // Reset before the checks; otherwise OnClose could announce the skill of an earlier opening.
    skill_ = {};
    skillObj->SetActive(false);
    if (!before || !after) return;
    openEffect->Play();
    ShowGrownHero(*guest, *heroName, after->heroId);
    attributsObj->CountUp(GrowthOf(*before), GrowthOf(*after));
    skill_ = HeroSkills::GetHeroDifOpenSkill(before->heroId, before->lv);
    if (!Opens(skill_)) return;
    // The final true asks for the lock. It is published before the presentation begins, so a page
    // behind this panel need not show the skill as open too soon.
    Publish(EmDataType::HeroAdvanceLockSkill, {skill_.openSkillId, skill_.openSkillIndex, skill_.pvx, true});
    changeSkillItem->SetData(after, skill_.openSkillId, SkillSlot(skill_.openSkillIndex, skill_.pvx));
    StartRoutine(PresentSkill());
  }
  // Clicks are ignored while the skill's effect plays. Without a new skill that effect is never
  // started here, and the first click closes the panel.
  void CloseClick() override {
    if (!effectCtrl->IsPlaying()) ClosePanel();
  }
  void OnClose() override {
    effectCtrl->Stop();
    // The counterpart of the lock message, sent under the same condition, so a close is announced
    // only for a skill that was locked.
    if (Opens(skill_))
      Publish(EmDataType::HeroAdvancePanelClose, {skill_.openSkillId, skill_.openSkillIndex, skill_.pvx});
  }
  void OnClick() { CloseClick(); }

 private:
  Routine PresentSkill() {
    effectCtrl->Play(1.2f, {});
    // The skill appears halfway through the effect of 1.2 seconds.
    co_await Seconds(0.6);
    skillObj->SetActive(true);
  }

  Field<UIModel> guest{"guest"};
  Field<UILabel> heroName{"heroName"};
  Field<GrowthLines> attributsObj{"attributsObj"};
  Field<Node> skillObj{"skillObj"};
  Field<UIHeroSkillShowItem> changeSkillItem{"changeSkillItem"};
  Field<UIParticleEffect> openEffect{"openEffect"};
  Field<UIParticleEffect> effectCtrl{"effectCtrl"};
  HeroSkills::OpenedSkill skill_;
};
const PanelClass<HeroAdvanceSuccessPanel, &HeroAdvanceSuccessPanel::OnClick> kAdvancedPanel(
    panels::HeroAdvanceSuccessPanel);
const PanelSample kAdvancedSample(
    panels::HeroAdvanceSuccessPanel, {.args = [] {
      return Args{SampleHero()->heroServerData, SampleGrowth(1, /*next_star=*/false)};
    }});

}  // namespace
}  // namespace game::heroes
