/*
 * Shows a hero's rise to a new star in two panels in a row, and works out what a star unlocks. The
 * first panel presents the new form and, once closed, opens the second with the same two records
 * and the same callback. The second counts the attributes up from the old record to the new one
 * and adds the star after a short delay. The callback is handed along and called when the second
 * panel closes. The unlock part keeps the artifact it last showed, so that a later click can open
 * its preview.
 */
#include "data/artifacts/artifact_data_center.h"
#include "data/heroes/hero_growth.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_share.h"
#include "data/heroes/hero_skills.h"
#include "engine/base/callback_argument.h"
#include "enums/guide.h"
#include "enums/items.h"
#include "features/artifacts/public/artifacts.h"
#include "features/heroes/growth_lines.h"
#include "features/heroes/star_up_page.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeightStarModelShowPanel.h"
#include "panels/HeroUpgradeSuccessPanel.h"
#include "shell/guide.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/skills.h"
#include "widgets/heroes/hero_show.h"

namespace game::heroes {
namespace {

const ComponentClass<StarUnlock, &StarUnlock::OnClickArtifact> kStarUnlockClass;

constexpr int32_t kUnlocksSkill = 1, kUnlocksArtifactGrade = 2;

// The skill id already reached for this form comes first. If that is 0, the form's skillPVP4 from
// the table stands in, and 0 comes back if the form has no skill row.
int32_t StarSkillOf(const HeroTemplateVO& form) {
  const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(form.heroID, false);
  if (!skills) return 0;
  const int32_t reached = HeroSkills::GetHeroPvpSkill4IdByHeroId(form.heroID);
  return reached > 0 ? reached : skills->skillPVP4;
}

Args SampleStarUp() { return {SampleHero()->heroServerData, SampleGrowth(0, true)}; }

// The hero in its new form on the whole screen; a tap leads on to the numbers.
class HeightStarModelShowPanel : public PanelOf<panels::HeightStarModelShowPanel> {
 public:
  HeightStarModelShowPanel() { isFullscreen = true; }

  void OnOpen(Bean before, Bean after, Shared<CallbackArgument> closed) override {
    before_ = before;
    after_ = after;
    closed_ = closed;
    // Without a new record AllowSkip is not scheduled below, so the panel must be closable from
    // the start.
    can_skip_ = !after_;
    if (!after_) return;
    // The control gets CloseClick as its callback, so a tap on it passes the same can_skip_ test
    // as any other way of closing. Until AllowSkip has run, such taps do nothing.
    showHeroCtrl->Show(after_->heroId, {this, &HeightStarModelShowPanel::CloseClick});
    CallLater(&HeightStarModelShowPanel::AllowSkip, 1);
  }
  void CloseClick() override {
    if (!can_skip_) return;
    ClosePanel();
    // Taking after_ out leaves null behind, so a second click cannot open the success panel again,
    // and OnShare does nothing from here on.
    if (const Bean after = std::exchange(after_, nullptr))
      Open(panels::HeroUpgradeSuccessPanel, before_, after, std::exchange(closed_, nullptr));
  }
  void OnShare() {
    if (after_ && CheckCanShare()) ShareHero(after_->key, true);
  }

 private:
  void AllowSkip() { can_skip_ = true; }

  Field<UIRecruitResultShowHeroCtrl> showHeroCtrl{"showHeroCtrl"};
  Bean before_, after_;
  Shared<CallbackArgument> closed_;
  bool can_skip_ = false;
};
const PanelClass<HeightStarModelShowPanel, &HeightStarModelShowPanel::OnShare> kStarShowPanel(
    panels::HeightStarModelShowPanel);
const PanelSample kStarShowSample(panels::HeightStarModelShowPanel,
                                  {.player = "veteran", .args = SampleStarUp});

// What the new star has added and unlocked.
class HeroUpgradeSucessPanel : public PanelOf<panels::HeroUpgradeSuccessPanel> {
 public:
  void OnOpen(Bean before, Bean after, Shared<CallbackArgument> closed) override {
    // Kept before the records are tested, so that OnClose calls it even if one of them is missing.
    closed_ = closed;
    if (!before || !after) return;
    ShowGrownHero(*guest, *heroName, after->heroId);
    attributes->CountUp(GrowthOf(*before), GrowthOf(*after));
    const HeroTemplateVO& form = *StaticDataCenter::GetHeroTemplate(after->heroId);
    unlock->Show(form, form.star);
    // Starts from the old form's star, which AddStar later replaces. A hero who goes from 5 to 6
    // is seen with 5 stars for the first second.
    heroStars->SetStar(HeroQueries::GetHeroStarByHeroId(before->heroId));
    StartRoutine(AddStar(form.star));
  }
  void CloseClick() override {
    ClosePanel();
    BeginnersGuideLogic::ProcessEvent(EmGuideEvent::ClosePanelViaClickScreenBlank);
  }
  void OnClose() override {
    // The exchange empties closed_ before the call, so the callback runs once even if closing is
    // triggered again from within it.
    if (const auto closed = std::exchange(closed_, nullptr)) closed->Call();
  }
  void OnClick() { CloseClick(); }

 private:
  // Times are counted in frames of 1/30 second: the effect starts after 20 frames, about 0.67 s,
  // and the star changes 10 frames later, at 1 s, while the routine still runs.
  Routine AddStar(int32_t star) {
    constexpr double kFrame = 1.0 / 30;
    co_await Seconds(20 * kFrame);
    starChangeEffect->Play();
    co_await Seconds(10 * kFrame);
    heroStars->SetStar(star);
  }

  Field<UIModel> guest{"guest"};
  Field<UILabel> heroName{"heroName"};
  Field<HeroStarQualityCtrl> heroStars{"heroStars"};
  Field<UIParticleEffect> starChangeEffect{"starChangeEffect"};
  Field<GrowthLines> attributes{"attributes"};
  Field<StarUnlock> unlock{"unlock"};
  Shared<CallbackArgument> closed_;
};
const PanelClass<HeroUpgradeSucessPanel, &HeroUpgradeSucessPanel::OnClick> kStarredPanel(
    panels::HeroUpgradeSuccessPanel);
const PanelSample kStarredSample(panels::HeroUpgradeSuccessPanel,
                                 {.player = "veteran", .args = SampleStarUp});

}  // namespace

void StarUnlock::Show(const HeroTemplateVO& hero, int32_t star) {
  const auto growth = GrowupNewStarTemplateVODataCenter::GetTemplateVO(star, false);
  // A star without a growth row gets kind 0, which matches neither constant, so the whole part is
  // hidden. As kind has one value, at most one of the two Show methods runs.
  const int32_t kind = growth ? growth->openTypeClient : 0;
  const bool skill = kind == kUnlocksSkill && ShowSkill(hero);
  const bool artifact = kind == kUnlocksArtifactGrade && ShowArtifact(hero, growth->openValueClient);
  skillCtrl->node().SetActive(skill);
  unLockArtFaceShowObj->SetActive(artifact);
  node().SetActive(skill || artifact);
}

// The skill is open if the hero's own form has it, and locked if only a later one does.
bool StarUnlock::ShowSkill(const HeroTemplateVO& hero) {
  // The loop tries the hero's own form and up to ten later ones along nextStar, eleven in all. The
  // limit also ends a chain that leads back to itself. The first form that yields a skill wins,
  // and ahead == 0 marks it as open.
  constexpr int kFormsAhead = 10;
  Ptr<const HeroTemplateVO> form = &hero;
  for (int ahead = 0; form && ahead <= kFormsAhead; ++ahead) {
    const auto info = MUtils::makeHeroSkillInfo(form->heroID, HeroGrowth::GetHeroMaxLevel(form->heroID),
                                                StarSkillOf(*form), kStarSkillSlot, ahead == 0);
    if (info) {
      skillCtrl->SetData(info);
      return true;
    }
    form = HeroTemplateVODataCenter::GetTemplateVO(form->nextStar, false);
  }
  return false;
}

bool StarUnlock::ShowArtifact(const HeroTemplateVO& hero, int32_t grade) {
  // The lookup goes by baseheroID, so forms that share a base hero share the artifact.
  const auto row = ArtifactDataCenter::GetArtifactVO(hero.baseheroID);
  if (!row) return false;
  // OnClickArtifact has no arguments and reads these two fields, so they must match what is shown.
  artifact_id_ = row->artifactID;
  artifact_grade_ = grade;
  artifaceShowCtrl->SetInfo(artifact_id_, EItemType::Artifact, 0, true, grade);
  artifactName->SetText(TextOf(row->artifactName));
  return true;
}

void StarUnlock::OnClickArtifact() {
  // If the grade has no row, the preview is asked for with 1 as its last argument.
  const auto grade = ArtifactDataCenter::GetArtifactGradeTemplateVO(artifact_grade_);
  artifacts::ShowPreview(artifact_id_, artifact_grade_, grade ? grade->advanceNeedFiveLv : 1);
}

}  // namespace game::heroes
