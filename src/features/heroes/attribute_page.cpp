/*
 * Fills the page that shows one hero: model, trial time and place on the left, level, attributes,
 * skills and levelling on the right. SetData chooses the hero and must come before the other
 * calls, since the drawing methods read hero_ without a check. Events about levels, equipment and
 * advances bring the records from before and after, from which the changes are animated. A skill
 * opened by an advance is remembered in locked_slot_ and stays locked through redraws until the
 * success panel has closed and its unlocking has been played.
 */
#include "features/heroes/attribute_page.h"

#include "core/deadline.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_skins.h"
#include "data/items/item_tips.h"
#include "data/items/quality.h"
#include "data/open_panels.h"
#include "data/resonance/resonance_crystal.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/component_class.h"
#include "panels/AverageLevelPanel.h"
#include "panels/HeroAdvanceSuccessPanel.h"
#include "panels/HeroEvolutionPanel.h"
#include "panels/HeroSkillBook.h"
#include "shell/audio_manager.h"
#include "shell/format_time.h"
#include "shell/guide.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/items/item_marks.h"

namespace game::heroes {

using AttributePage = HeroInfoPanelAttributePage;
static const ComponentClass<AttributePage, &AttributePage::OnBeforeEightButtonClick,
                            &AttributePage::OnCampClick, &AttributePage::OnClickSwitchAttribute,
                            &AttributePage::OnSlide, &AttributePage::WillOpenSkillClicked>
    kAttributePageClass;

void AttributePage::SetData(const Shared<HeroData>& hero) {
  // The exchange stores the new hero and compares the former one with him. For the same hero this
  // is a refresh, and a running animation and a pending lock are kept.
  const bool same_hero = std::exchange(hero_, hero) == hero;
  if (!same_hero) {
    attributeChangeAnima->Stop();
    locked_slot_ = 0;
  }
  ShowLeftHalf(same_hero);
  // A hidden right half is not filled, so whoever shows it has to see that it is drawn.
  if (rightGroup->IsActive()) ShowRightHalf();
}

// Without a hero, the next SetData counts as a change and plays the entrance, even for the hero
// shown before.
void AttributePage::Reset() {
  hero_ = nullptr;
  attributeChangeAnima->Stop();
  levelUpArea->Reset();
  attributeGo1->SetActive(true);
  attributeGo2->SetActive(false);
}

void AttributePage::ShowLeftHalf(bool same_hero) {
  const HeroAttributeBean& record = *hero_->heroServerData;
  const bool trial = hero_->IsTrial();
  trialHeroTime->SetActive(trial);
  if (trial) {
    trialHeroCountdown->ShowAs("Heroes_OnTrial");
    trialHeroCountdown->StartCountDown(Deadline::At(record.trialTime));
  }
  shareBtn->SetIsEnabled(!trial);
  lockBtn->SetIsEnabled(!trial);
  MUtils::SetHeroCampIcon(hero_->heroTmpl->campType, campIcon);
  pinzhiTImg->Show(*hero_->heroTmpl);

  // Places count from zero, so the first becomes 1 for the text and the badge. A hero outside the
  // top eight must come out at 0 or below, which hides the button.
  const int32_t place = HeroOrder::PlaceInTopEight(hero_) + 1;
  beforeEightButtonGo->SetActive(place > 0 && !trial);
  beforeEightPlace->SetText(TextOf("Heroes_CastPlace", place));
  if (const auto badge = LevelIconTemplateVODataCenter::GetTemplateVO(place, false))
    beforeEightUISprite->SetImage(badge->icon);

  // A refresh of the same hero must not start his model and sound again.
  if (!same_hero) PlayEntrance();
  theatre->Show(*hero_);
  // Plays only when the same hero has become stronger since the last drawing. Switching to a
  // stronger hero is no gain, but his power is noted below for the next comparison.
  if (same_hero && record.fightPower > shown_power_) powerChangeEffect->Play(1, {});
  shown_power_ = record.fightPower;
}

void AttributePage::PlayEntrance() {
  theatre->stage->Show(HeroSkins::GetHeroModel(hero_), true, EmModelDisplayType::HeroPanelHeroDisplayInfo,
                       {.heroData = hero_->heroTmpl, .wearer = hero_->Key()});
  DisplayModelManager::PlayHeroBornSound(hero_->heroTmpl->heroID);
}

void AttributePage::ShowRightHalf() {
  const HeroTemplateVO& row = *hero_->heroTmpl;
  const bool physical = IsPhysical(row.heroType);
  spriteAttackType->SetSprite(physical ? "marks/attack" : "marks/mana");
  attackTypeLabel->SetText(TextOf(physical ? "Heroes_Physical" : "Heroes_Magical"));
  occuptionLabel->Show(row);
  ShowLevel();
  heroAttributes->SetData(*hero_, NextLevelGain(*hero_));
  // The full list is filled only while it is open; OnClickSwitchAttribute fills it on opening.
  if (attributeGo2->IsActive()) allAttributes->SetData(*hero_);
  skillCells->Show(*hero_->heroServerData);
  // The cells have just been drawn from the hero's record, so a lock that is still pending has to
  // be put back.
  ApplySkillLock(true);
  levelUpArea->SetData(hero_);
}

void AttributePage::ShowLevel() {
  const int32_t level = hero_->heroServerData->lv, max = HeroGrowth::GetHeroMaxLevel(hero_->heroTmpl->heroID);
  // A hero at his highest level gets the warning colour, unless he sits in a slot of the crystal,
  // which then decides the colour.
  const bool at_cap = level == max && !ResonanceCrystalDataCenter::JudgeHeroInTheSlot(hero_->Key());
  labelLevel->SetText(
      TextOf("Heroes_LevelOfMax",
             at_cap ? MUtils::Colored(palette::kLack, Join(level))
                    : ResonanceCrystalDataCenter::LevelTextChangeColor(Join(level), hero_->Key()),
             max));
}

void AttributePage::OnHeroLevelUp(const Bean& before, const Bean& after) {
  // Events about other heroes are ignored, here and for equipment.
  if (!Shows(*before)) return;
  levelUpEffect->Play(0.8f, {});
  AudioMgr::PlaySound(AudioMgr::AUDIOID_HERO_LEVELUP);
  attributeChangeAnima->Play(GrowthOf(*before), GrowthOf(*after));
}

void AttributePage::OnEquimentChanged(const Bean& before, const Bean& after, float oldKXAtk) {
  if (!Shows(*before)) return;
  Growth from = GrowthOf(*before);
  // The former tower attack is passed in separately and replaces the one computed from the old
  // record. It is cut, not rounded: 120.9 becomes 120.
  from[kTowerAttack] = TruncTo<int64_t>(oldKXAtk);
  attributeChangeAnima->Play(from, GrowthOf(*after));
}

void AttributePage::OnHeroAdvanced(const Bean& before, const Bean& after) {
  CloseLocalPanel(panels::HeroEvolutionPanel);
  Open(panels::HeroAdvanceSuccessPanel, before, after);
  theatre->stage->PlayLevelUpEffect();
  PlayEntrance();
}

void AttributePage::OnAdvancePanelOpenLockSkill(int32_t index, int32_t family, bool locked) {
  locked_slot_ = SkillSlot(index, family);
  ApplySkillLock(locked);
  // Cleared only after the call above, which finds the cell through this slot.
  if (!locked) locked_slot_ = 0;
}

// A skill that has only gained a level is never locked.
void AttributePage::ApplySkillLock(bool locked) {
  const auto cell = skillCells->Cell(locked_slot_);
  if (cell && cell->heroSkillInfo() && cell->heroSkillInfo()->skillLv == 1) cell->LockSkill(locked);
}

void AttributePage::OnAdvancePanelClose(int32_t index, int32_t family) {
  // Taken from the message again, so unlocking does not depend on the slot still being remembered
  // from the lock.
  locked_slot_ = SkillSlot(index, family);
  if (const auto cell = skillCells->Cell(locked_slot_)) StartRoutine(UnlockSkill(cell));
}

Routine AttributePage::UnlockSkill(Ref<UIHeroSkillShowItem> cell) {
  // Held as a local of the routine, so it lasts through the wait and the unlocking below.
  const BlockToken block = BlockTouches();
  if (cell->unlockEffect) cell->unlockEffect->Play(1.5f, {}, 0.3f);
  co_await Seconds(1);
  // The slot must still be set here, or the wrong cell would be looked up; clearing it afterwards
  // keeps later redraws from locking the skill again.
  ApplySkillLock(false);
  locked_slot_ = 0;
}

void AttributePage::OnSlide(EmSlideDirection direction) {
  // Where text reads from the left, a slide to the right gives 1 and one to the left gives -1;
  // where it reads from the right, the two are swapped. Slides do nothing until the beginners'
  // guide is finished.
  const auto onwards = ReadsFromRight() ? EmSlideDirection::left : EmSlideDirection::right;
  if (BeginnersGuideLogic::IsBeginnersGuideFinished()) onSlide(direction == onwards ? 1 : -1);
}

void AttributePage::OnBeforeEightButtonClick() { Open(panels::AverageLevelPanel); }

void AttributePage::OnCampClick() {
  if (const auto camp = CountryTemplateVODataCenter::GetTemplateVO(hero_->heroTmpl->campType, false))
    MUtils::ShowTextTip(TextOf(camp->langId), TextOf("PvpTips_Camps_1"), &campIcon->node());
}

void AttributePage::OnClickSwitchAttribute() {
  // Read before the switch: if the short list is active now, the full one is about to open and
  // needs fresh data, since redraws skip it while it is hidden.
  const bool all = attributeGo1->IsActive();
  attributeGo1->SetActive(!all);
  attributeGo2->SetActive(all);
  if (all) allAttributes->SetData(*hero_);
}

void AttributePage::WillOpenSkillClicked() { Open(panels::HeroSkillBook); }

}  // namespace game::heroes
