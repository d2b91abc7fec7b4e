/*
 * Raises an artifact's grade, celebrates the result and previews the grades still to come. The
 * page first checks the hero, the price and the copies, asks about a copy worth keeping, and then
 * sends the request while an effect plays. During that time the data center holds back the news of
 * the advance and a RewardsHeld holds back the rewards, so that they appear in turn. EndAdvance
 * lets the news go, both after the effect and when the page closes early. All three classes rely
 * on one convention: the row of a grade says what it takes to leave that grade.
 */
#include <optional>

#include "data/items/after_rewards.h"
#include "data/items/item_tips.h"
#include "data/resonance/artifact_crystal.h"
#include "engine/scene/palette.h"
#include "enums/items.h"
#include "features/artifacts/pages.h"
#include "features/artifacts/public/artifacts.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArtifactAdvanceSuccessPanel.h"
#include "panels/ArtifactPreviewNextArtifactPanel.h"
#include "protocol/artifact.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/buttons/pager.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/items/price.h"
#include "widgets/parts/show_count.h"
#include "widgets/stage/stand_figure.h"

namespace game::artifacts {
namespace {

std::string GradeTitle(int32_t grade) { return TextOf("ArtifactAdvanceGradeTitle", grade); }

// Raises an artifact's grade, which takes a hero of enough stars and a copy of the artifact.
class UIArtifactAdvancedPanel : public UIArtifactTabContentBase {
 public:
  void Open(const Artifact& artifact) override {
    artifact_ = artifact;
    const int32_t grade = GradeOf(*artifact);
    // The row of the present grade, which holds the needs of the next advance. It can be null, so
    // ShowNeeds and OnAdvanceBtnClick test it before use.
    step_ = ArtifactDataCenter::GetArtifactGradeTemplateVO(grade);
    const Artifact next = ArtifactDataCenter::GetNextGradeInfo(*artifact);
    ShowArtifact(*iconLeft, *artifact);
    ShowArtifact(*iconRight, *next);
    lblArtifactGradeLeft->SetText(GradeTitle(grade));
    lblArtifactGradeRight->SetText(GradeTitle(grade + 1));
    leftMaxLv->SetText(Join(ArtifactDataCenter::GetArtifactMaxLvByGrade(grade)));
    rightMaxLv->SetText(Join(ArtifactDataCenter::GetArtifactMaxLvByGrade(grade + 1)));
    fiveProperty->SetFiveProperty(*artifact, next);
    lblArtifactGodSkillCur->SetText(SkillOf(*artifact, grade));
    lblArtifactGodSkillNext->SetText(SkillOf(*artifact, grade + 1));
    ShowNeeds();
  }
  void Close() override {
    // Stopping a running Advance also cuts off its own call of EndAdvance. The call below makes up
    // for it; without it the effect would go on and the held news would stay held.
    StopRoutines();
    EndAdvance();
  }
  // The flag lives in the shared data center and not in this page.
  bool IsBusy() const override { return ArtifactDataCenter::State().advingPlaying; }

  void OnAdvanceBtnClick() {
    // Ignores the button before the first Open, where there is no further step, and while an
    // advance is running.
    if (artifact_ && step_ && !IsBusy()) StartRoutine(AskAndAdvance());
  }
  void OnSelfMaterialClick() {
    // With enough copies the tap previews the artifact at the grade that a copy must have.
    // Otherwise it shows where to get one, which is also how AskAndAdvance uses this method.
    if (HasCopies()) {
      return ShowPreview(artifact_->artifactTempVO->artifactID, step_->advanceNeedArtifactGrade, 1);
    }
    MUtils::ShowItemSources(EItemType::NormalItem, artifact_->artifactTempVO->itemObtainID);
  }

 private:
  Routine AskAndAdvance() {
    // The checks run from hero to price to copies, and the first that fails ends the attempt, so
    // the player hears of one obstacle at a time.
    if (!HasHero()) {
      MUtils::ShowNoticeWithoutCancel(TextOf("Artifact_CantAdvanceTips"));
      co_return;
    }
    if (!price_.Check()) co_return;
    if (!HasCopies()) {
      OnSelfMaterialClick();
      co_return;
    }
    // Kept for the comparison after the questions, because Open can put another artifact into
    // artifact_ while they wait for an answer.
    const Artifact artifact = artifact_;
    const Artifact material = ArtifactDataCenter::GetCanBeMaterialArtifact(
        artifact->Key(), artifact->artifactTempVO->artifactID, GradeOf(*artifact));
    if (!material) co_return;
    // A copy that is both improved and a baseline of the crystal leads to two questions, one after
    // the other. The first refusal ends the attempt.
    for (const std::string_view warning : WarningsOf(*material)) {
      const auto asking = Ask(TextOf(warning));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    // The player's consent was for this artifact. If the page has moved on to another, or an
    // advance has begun meanwhile, nothing is sent.
    if (artifact_ == artifact && !IsBusy()) StartRoutine(Advance(material->Key()));
  }
  bool HasHero() const { return ArtifactDataCenter::HasHeroFor(*artifact_->artifactTempVO, *step_); }
  int32_t Copies() const {
    return ArtifactDataCenter::GetCanBeMaterialArtifactCountByID(
        artifact_->Key(), artifact_->artifactTempVO->artifactID, step_->advanceNeedArtifactGrade);
  }
  bool HasCopies() const { return Copies() >= step_->advanceArtifactNum; }
  static std::vector<std::string_view> WarningsOf(const ArtifactDataInfo& material) {
    // The views point to string literals, so they stay valid while the routine waits for the
    // player's answers.
    std::vector<std::string_view> warnings;
    if (material.IsImproved()) warnings.push_back("ArtifactAdvanceWarning");
    if (ArtifactResonanceCrystalDataCenter::JudgeIsBaselineArtifact(material.Key()))
      warnings.push_back("crystalArtifactTips11");
    return warnings;
  }

  void ShowNeeds() {
    if (!step_) return;
    // The owner may be missing from the table, and then the label is left empty.
    const auto owner = HeroTemplateVODataCenter::GetTemplateVO(artifact_->artifactTempVO->ownHero, false);
    conditionHeroIcon->SetPortrait(artifact_->artifactTempVO->ownHero, step_->needHeroAdvance, 0);
    conditionHero->SetText(
        owner ? TextOf(HasHero() ? "Artifact_HeroReady" : "Artifact_HeroNeeded", TextOf(owner->nameType))
              : "");
    conditionHero->SetColor(HasHero() ? palette::kGain : palette::kLack);
    // Stored in the page because AskAndAdvance checks this same price later. A count of 0 means
    // that the advance costs no items, and the price is hidden.
    price_ = {step_->advanceItmeType, step_->advanceItmeID, step_->advanceItmeNum};
    advanceCostItemCtrl->node().SetActive(price_.count > 0);
    if (price_.count > 0) advanceCostItemCtrl->Show(price_);
    advanceCostSelf->SetActive(step_->advanceArtifactNum > 0);
    // Drawn at the grade demanded of the copy, which can differ from the grade of the artifact
    // being raised.
    ShowArtifact(*advanceCostSelfCtrl, *artifact_, step_->advanceNeedArtifactGrade);
    part::ShowOwned(lblCostSelfCount, Copies(), step_->advanceArtifactNum);
  }

  // The new grade is celebrated once the effect is over, or the page closes.
  Routine Advance(int64_t material) {
    constexpr double kEffect = 1.5;
    // Declared before the request, so it is already in force when the answer brings rewards. As a
    // local it ends after EndAdvance and onChanged, so the rewards come after the news of the
    // advance has been let go.
    const RewardsHeld held;  // what the copy gives back
    // Has to precede the request, or the news could appear over the effect.
    ArtifactDataCenter::HoldAdvance();
    advingEffect->Play();
    // The request takes a list of materials; this page sends exactly one.
    const auto advancing =
        Send(ArtifactCGMessage::CG_Advance_Artifact, artifact_->Key(), std::vector<int64_t>{material});
    const auto advanced = co_await advancing;
    // After a failure there is no wait, but the two calls below run all the same, so the effect
    // stops and the page is drawn again.
    if (advanced) co_await Seconds(kEffect);
    EndAdvance();
    onChanged();
  }
  void EndAdvance() {
    // Also reached from Close, so it has to cope with there being no advance under way.
    advingEffect->Stop();
    ArtifactDataCenter::ShowHeldAdvance();
  }

  Field<UIIconCtrl> iconLeft{"iconLeft"};
  Field<UIIconCtrl> iconRight{"iconRight"};
  Field<UILabel> lblArtifactGradeLeft{"lblArtifactGradeLeft"};
  Field<UILabel> lblArtifactGradeRight{"lblArtifactGradeRight"};
  Field<UILabel> leftMaxLv{"leftMaxLv"};
  Field<UILabel> rightMaxLv{"rightMaxLv"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<UILabel> lblArtifactGodSkillCur{"lblArtifactGodSkillCur"};
  Field<UILabel> lblArtifactGodSkillNext{"lblArtifactGodSkillNext"};
  Field<HeroPortraitCtrl> conditionHeroIcon{"conditionHeroIcon"};
  Field<UILabel> conditionHero{"conditionHero"};
  Field<PriceCtrl> advanceCostItemCtrl{"advanceCostItemCtrl"};
  Field<Node> advanceCostSelf{"advanceCostSelf"};
  Field<UIIconCtrl> advanceCostSelfCtrl{"advanceCostSelfCtrl"};
  Field<UILabel> lblCostSelfCount{"lblCostSelfCount"};
  Field<UIParticleEffect> advingEffect{"advingEffect"};
  Artifact artifact_;
  Ptr<const ArtifactGradeTemplateVO> step_;
  Cost price_;
};
using AdvancePage = UIArtifactAdvancedPanel;
const ComponentClass<AdvancePage, &AdvancePage::OnAdvanceBtnClick, &AdvancePage::OnSelfMaterialClick>
    kAdvanceClass;

// What an advance has brought.
class UIArtifactAdvanceSuccessPanel : public PanelOf<panels::ArtifactAdvanceSuccessPanel> {
 public:
  void OnOpen(Shared<ArtifactData> before, Shared<ArtifactData> after) override {
    // Without both states there is nothing to compare, and the panel stays as its layout has it.
    if (!before || !after) return;
    // Holds back rewards for as long as this panel is open, so they don't cover it.
    held_.emplace();
    const Artifact old_one = ArtifactDataCenter::MakeArtifact(before),
                   new_one = ArtifactDataCenter::MakeArtifact(after);
    // An artifact without a table row has neither an owner nor a name to show. The hold above
    // still ends with OnClose.
    if (!old_one->artifactTempVO || !new_one->artifactTempVO)
      return LogError("artifactVOOld or artifactVONew is null!");
    StandHero(*guest, new_one->artifactTempVO->ownHero);
    ShowArtifact(*fromIconCtrl, *old_one);
    ShowArtifact(*toIconCtrl, *new_one);
    lblName->SetText(NameOf(*new_one, after->artifactGrade));
    lblFromGrade->SetText(GradeTitle(before->artifactGrade));
    lblToGrade->SetText(GradeTitle(after->artifactGrade));
    // The text comes from the row of the grade just reached, not from the one left behind.
    const auto row = ArtifactDataCenter::GetArtifactGradeTemplateVO(after->artifactGrade);
    lblNewSkill->SetText(row ? TextOf(row->advanceDes) : "");
    newProp->SetFiveProperty(*old_one, new_one);
  }
  // Released on closing, without waiting for the panel object itself to be destroyed.
  void OnClose() override { held_.reset(); }

 private:
  Field<UIModel> guest{"guest"};
  Field<UIIconCtrl> fromIconCtrl{"fromIconCtrl"};
  Field<UIIconCtrl> toIconCtrl{"toIconCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblFromGrade{"lblFromGrade"};
  Field<UILabel> lblToGrade{"lblToGrade"};
  Field<UILabel> lblNewSkill{"lblNewSkill"};
  Field<UIArtifactFiveElementsProperty> newProp{"newProp"};
  std::optional<RewardsHeld> held_;  // until it has been seen
};
const PanelClass<UIArtifactAdvanceSuccessPanel> kAdvancedPanel(panels::ArtifactAdvanceSuccessPanel);
const PanelSample kAdvancedSample(panels::ArtifactAdvanceSuccessPanel,
                                  {.player = "veteran", .args = [] {
                                     const Artifact artifact = SampleArtifact();
                                     // The later state is the same artifact one grade up, taken
                                     // from the data center's own preview.
                                     return Args{
                                         artifact->artifactBagInfo,
                                         ArtifactDataCenter::GetNextGradeInfo(*artifact)->artifactBagInfo};
                                   }});

// The grades above an artifact's own, and what each takes.
class UIPreviewNextArtifactPanel : public PanelOf<panels::ArtifactPreviewNextArtifactPanel> {
 public:
  void OnOpen(Artifact artifact) override {
    // Opened without an artifact, the panel falls back on the sample one, and closes if that is
    // missing too.
    artifact_ = artifact ? artifact : SampleArtifact();
    if (!artifact_) return ClosePanel();
    StandHero(*guest, artifact_->artifactTempVO->ownHero);
    std::vector<int64_t> grades;  // the first one needs no advance
    for (const ArtifactGradeTemplateVO& row : ArtifactGradeTemplateVODataCenter::All().subspan(1))
      grades.push_back(row.grade);
    // The lambda copies `grades`, since it is called long after OnOpen has returned. It receives a
    // position in the list and turns it into a grade.
    pager->onTurn = [this, grades](int place) { ShowNextArtifact(static_cast<int32_t>(grades[place])); };
    // Opens on the next grade, but not beyond the last: with grades 1 to 5, an artifact at 2
    // starts on 3, and one at 5 stays on 5. This relies on the table being in rising order with at
    // least two rows, as back() needs an entry.
    const int32_t next = std::min<int32_t>(GradeOf(*artifact_) + 1, static_cast<int32_t>(grades.back()));
    pager->Show(grades, next);
    ShowNextArtifact(next);
  }

 private:
  void ShowNextArtifact(int32_t grade) {
    const int32_t before = grade - 1;  // whose row says what the advance takes
    // The page for grade 4 thus reads the needs from row 3, while its icon, name and skill are
    // those of grade 4.
    const auto step = ArtifactDataCenter::GetArtifactGradeTemplateVO(before);
    ShowArtifact(*artifactIcon, *artifact_, grade);
    lblArtifactName->SetText(NameOf(*artifact_, grade));
    lblGrade->SetText(GradeTitle(grade));
    lblSkillDes->SetText(SkillOf(*artifact_, grade));
    fiveProperty->ShowNeededLevels(*artifact_, before);
    constexpr int32_t kStar = 10000;
    // Whole stars, with any remainder dropped: 50000 / 10000 gives 5. Without a row the label is
    // cleared, so no need from another page remains.
    lblHeroAdvance->SetText(step ? TextOf("ArtifactAdvanceHeroStepLv", step->needHeroAdvance / kStar) : "");
  }

  Field<UIModel> guest{"guest"};
  Field<Pager> pager{"pager"};
  Field<UIIconCtrl> artifactIcon{"artifactIcon"};
  Field<UILabel> lblArtifactName{"lblArtifactName"};
  Field<UILabel> lblGrade{"lblGrade"};
  Field<UILabel> lblSkillDes{"lblSkillDes"};
  Field<UILabel> lblHeroAdvance{"lblHeroAdvance"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  // Kept after OnOpen because each turn of the pager draws from it.
  Artifact artifact_;
};
const PanelClass<UIPreviewNextArtifactPanel> kGradesPanel(panels::ArtifactPreviewNextArtifactPanel);
// Needs no arguments, as OnOpen can supply a sample artifact itself.
const PanelSample kGradesSample(panels::ArtifactPreviewNextArtifactPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::artifacts
