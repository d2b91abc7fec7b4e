/*
 * Carries out the two ways of taking growth off an artifact: passing it to another one, or
 * splitting it into materials. For the first, one panel picks the target and hands both artifacts
 * to a second, which asks the server for the outcome and offers the exchange once that has
 * arrived. The split panel likewise asks for the returns first and sends the order only when they
 * are known. Answers come back while the panels may already show something else, so each is
 * compared with the current artifacts before it is used.
 */
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data_types/ArtifactData.h"
#include "data_types/ArtifactInheritTip.h"
#include "enums/items.h"
#include "features/artifacts/card.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArtifactInheritanceInfoPanel.h"
#include "panels/ArtifactInheritancePanel.h"
#include "panels/ArtifactSplitResultPanel.h"
#include "protocol/artifact.h"
#include "protocol/send.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/heroes.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/award_grid.h"
#include "widgets/items/price.h"
#include "widgets/stage/display_model_manager.h"
#include "widgets/stage/stand_figure.h"

namespace game::artifacts {
namespace {

// Whether the hero it is made for exists, whoever wears it.
bool HasOwner(const ArtifactDataInfo& artifact) {
  // Only the row of the hero is looked up. Whether the player has that hero plays no part.
  return artifact.artifactTempVO &&
         HeroTemplateVODataCenter::GetTemplateVO(artifact.artifactTempVO->ownHero, false);
}

// Counts five of the six attributes, as the server does.
Cost PriceOf(const ArtifactDataInfo& source) {
  // The first five entries count in the order of the player's list, not in that of kElements. If
  // their rows cost 10, 10, 20, 20 and 30, the price is 90 diamonds, and a sixth entry adds
  // nothing.
  constexpr int32_t kCounted = 5;
  Cost price{EItemType::Diamond, 0, 0};
  const auto& elements = ItemsOf(source.artifactBagInfo->StrengPropList);
  // Checked before the loop, which reads five places without looking at the size again. A shorter
  // list gives a price of 0 and an entry in the log.
  if (std::ssize(elements) < kCounted) {
    LogError("StrengPropData 's count is wrong!");
    return price;
  }
  for (int32_t place = 0; place < kCounted; ++place) {
    const auto row =
        ArtifactDataCenter::GetFiveLevelVO(elements[place]->propLevel, elements[place]->propKind);
    // A level without a row adds nothing to the price.
    if (row) price.count += row->inheritcost;
  }
  return price;
}

// An artifact that may take over the growth of another.
class UIChooseArtifactItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto artifact = Data<ArtifactDataInfo>();
    ShowArtifact(*iconCtrl, *artifact);
    lblName->SetText(NameOf(*artifact, GradeOf(*artifact)));
    lblStrengthLV->SetText(TextOf("Level_Short", ArtifactDataCenter::GetTotalLevel(artifact)));
    lblHero->SetText(WearerOf(*artifact));
    fiveProperty->SetFiveProperty(*artifact);
    // The mark is set along with the rest, so a cell that is filled with another entry doesn't
    // keep the state of the one before.
    SetSelectedState(info->bSelectedState);
  }
  void SetSelectedState(bool selected) override { choosedMark->SetActive(selected); }

 private:
  Field<UIIconCtrl> iconCtrl{"iconCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblStrengthLV{"lblStrengthLV"};
  Field<UILabel> lblHero{"lblHero"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<Node> choosedMark{"choosedMark"};
};
const ComponentClass<UIChooseArtifactItem> kChoiceClass;

// Chooses the artifact that takes over what another has gained.
class UIArtifactInheritancePanel : public PanelOf<panels::ArtifactInheritancePanel> {
 public:
  void OnOpen(Artifact artifact) override {
    source_ = std::move(artifact);
    // Forgets the choice made in an earlier opening, which may not suit the new source.
    target_ = nullptr;
    // Opened without an artifact, the panel falls back on the first one owned, and closes if there
    // is none.
    if (!source_) source_ = SampleArtifact();
    if (!source_) return ClosePanel();
    grid->SetItemCallbackAction({this, &UIArtifactInheritancePanel::OnItemChoose});
    // Nothing else in this class calls Redraw, so all drawing hangs on this watch. The callback of
    // the grid is set before it.
    Watch(EmDataType::ArtifactData, &UIArtifactInheritancePanel::Redraw);
  }

  void OnClickInheritance() {
    // Tested here as well as on the detail screen, since the artifact may come from elsewhere,
    // such as the fallback in OnOpen, which can pick a worn one.
    if (source_->artifactBagInfo->heroKey != 0) return Toast("ArtifactCanNotInheritFromEquipd");
    if (!target_) return Toast("ChooseArtifactToInherit");
    Open(panels::ArtifactInheritanceInfoPanel, source_, target_);
  }

 private:
  // Offers artifacts with a different table row than the source. This leaves out the source itself
  // and any second copy of the same artifact. Both sides need a hero, so a source without one gets
  // an empty list.
  ArtifactList Targets() const {
    if (!HasOwner(*source_)) return {};
    return Where(ArtifactDataCenter::GetServerArtifactList(false), [this](const Artifact& each) {
      return HasOwner(*each) && each->artifactTempVO != source_->artifactTempVO;
    });
  }
  void Redraw() {
    // The object itself is looked for, without a second search by key as on the detail screen.
    // Once the source has left the list, the panel closes before anything of it is drawn.
    if (!Contains(ArtifactDataCenter::GetServerArtifactList(false), source_)) return ClosePanel();
    ShowOnStage();
    lblSkill->SetText(SkillOf(*source_, GradeOf(*source_)));
    lblCurArtifactName->SetText(NameOf(*source_, GradeOf(*source_)));
    lblHero->SetText(WearerOf(*source_));
    fiveProperty->SetFiveProperty(*source_);
    refineProperty->SetRefineProperty(*source_);
    inheritanceConsume->Show(PriceOf(*source_));
    const ArtifactList targets = Targets();
    grid->SetInfoList(targets, chooseItem);
    // Finds the earlier choice in the new list, where its place may have changed. If it is no
    // longer offered, target_ is dropped, so that OnClickInheritance can't send it on.
    const int32_t chosen = IndexWhere(targets, [this](const Artifact& each) { return each == target_; });
    if (chosen < 0) target_ = nullptr;
    // Comes after SetInfoList, because the index counts in the new list. A negative one selects
    // nothing.
    grid->NotifySelect(chosen);
  }
  // Both the model and its mode depend on the grade, so the stage is set again on each Redraw.
  void ShowOnStage() {
    const int32_t grade = GradeOf(*source_);
    DisplayModelManager::ShowArtifactModel(ArtifactDataCenter::GetModelID(grade, *source_->artifactTempVO),
                                           ArtifactDataCenter::GetArtifactGradeInMode(grade, *source_), true,
                                           EmModelDisplayType::UpLeftArtifactInfo);
  }
  void OnItemChoose(UISuperGridItemCtrl& cell) {
    const auto artifact = cell.Data<ArtifactDataInfo>();
    // Looks for the wearing hero himself, where the source is judged by its heroKey alone.
    if (HeroQueries::GetHeroDataByHeroKey(artifact->artifactBagInfo->heroKey))
      return Toast("ArtifactCanNotInheritFromEquipd");
    // Refusals return before target_ is touched, so an earlier choice stays valid and marked.
    if (RefusesLentLevels(*artifact)) return;
    target_ = artifact;
    // The index in the data, not that of the visible cell, as in Redraw.
    grid->NotifySelect(cell.info->mDataIndex);
  }

  Field<UILabel> lblCurArtifactName{"lblCurArtifactName"};
  Field<UILabel> lblHero{"lblOwner"};
  Field<UILabel> lblSkill{"lblSkill"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<UIArtifactRefineProperty> refineProperty{"refineProperty"};
  Field<PriceCtrl> inheritanceConsume{"inheritanceConsume"};
  Field<UISuperGrid> grid{"grid"};
  Field<UIChooseArtifactItem> chooseItem{"chooseItem"};
  // source_ stays the same while the panel is open. target_ is null until a choice passes the
  // checks in OnItemChoose.
  Artifact source_, target_;
};
using Inheritance = UIArtifactInheritancePanel;
const PanelClass<Inheritance, &Inheritance::OnClickInheritance> kInheritancePanel(
    panels::ArtifactInheritancePanel);
const PanelSample kInheritanceSample(
    panels::ArtifactInheritancePanel,
    {.player = "veteran", .args = [] {
       return Args{FirstOf(Where(ArtifactDataCenter::GetServerArtifactList(false), [](const Artifact& each) {
         return each->artifactBagInfo->heroKey == 0;  // only those can be exchanged
       }))};
     }});

// One of the two artifacts as it will be.
class ArtifactHeir : public Component {
 public:
  // Takes the grade from the artifact given, which here is built from the server's answer. So
  // colour, skill and attributes are those after the exchange, not those in the bag now.
  void Show(const ArtifactDataInfo& artifact) {
    ShowArtifact(*icon, artifact);
    lblName->SetText(NameOf(artifact, GradeOf(artifact)));
    lblGrade->SetText(TextOf("ArtifactAdvanceGradeTitle", GradeOf(artifact)));
    lblSkill->SetText(SkillOf(artifact, GradeOf(artifact)));
    fiveProperty->SetFiveProperty(artifact);
    refineProperty->SetRefineProperty(artifact);
  }

 private:
  Field<UIIconCtrl> icon{"artifactIcon"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblGrade{"lblGrade"};
  Field<UILabel> lblSkill{"lblSkill"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<UIArtifactRefineProperty> refineProperty{"refineProperty"};
};
const ComponentClass<ArtifactHeir> kHeirClass;

// Asks the server what both artifacts will be like, and then for the exchange.
class UIArtifactInheritancePreview : public PanelOf<panels::ArtifactInheritanceInfoPanel> {
 public:
  void OnOpen(Artifact source, Artifact target) override {
    source_ = std::move(source);
    target_ = std::move(target);
    // Comes first, so that neither the results of an earlier pair nor the button can be seen while
    // the new answer is on its way.
    ShowResults(false);
    if (!source_ || !target_) return ClosePanel();
    StandHero(*guest, target_->artifactTempVO->ownHero);
    price_ = PriceOf(*source_);
    lblInheritanceConsume->Show(price_);
    Listen(EmDataType::ArtifactInheritTip, &UIArtifactInheritancePreview::OnInheritSucced);
    // Asked last, when both members are set, because the answer is compared with them.
    AskForResults(source_, target_);
  }

  void OnClickInheritance() {
    // The visible results stand for an answer that has arrived, so nobody exchanges without having
    // seen the outcome. The price is checked only after that. The message is sent without waiting,
    // and success is reported through ArtifactInheritTip.
    if (results->IsActive() && price_.Check())
      ArtifactCGMessage::CG_Transmit_Artifact(source_->Key(), target_->Key());
  }

 private:
  // Takes both artifacts by value, so the coroutine holds them while it waits, even if the panel
  // moves on to others.
  KXTask<> AskForResults(Artifact source, Artifact target) {
    const auto asking = Send<GC_Show_Browse_Artifact_Msg>(ArtifactCGMessage::CG_Show_Browse_Artifact,
                                                          source->Key(), target->Key());
    const auto answer = co_await asking;
    // Drops a failed answer, and also one for a pair that is no longer shown. Without the
    // comparison a late answer could put the wrong results beside the new price.
    if (!answer || source_ != source || target_ != target) co_return;
    from->Show(*ArtifactDataCenter::MakeArtifact(answer->formArtifact));
    to->Show(*ArtifactDataCenter::MakeArtifact(answer->toArtifact));
    ShowResults(true);
  }
  // Switches the results and the button together. OnClickInheritance reads the state of the
  // results as its sign that they are known.
  void ShowResults(bool known) {
    results->SetActive(known);
    inherit->SetActive(known);
  }
  void OnInheritSucced() { Toast("Artifact_Inherit_Success"); }

  Field<UIModel> guest{"guest"};
  Field<Node> results{"results"};
  Field<Node> inherit{"inherit"};
  Field<ArtifactHeir> from{"from"};
  Field<ArtifactHeir> to{"to"};
  Field<PriceCtrl> lblInheritanceConsume{"lblInheritanceConsume"};
  Artifact source_, target_;
  Cost price_;
};
using Preview = UIArtifactInheritancePreview;
const PanelClass<Preview, &Preview::OnClickInheritance> kPreviewPanel(panels::ArtifactInheritanceInfoPanel);
const PanelSample kPreviewSample(panels::ArtifactInheritanceInfoPanel,
                                 {.player = "veteran", .args = [] {
                                    // Finds an unworn artifact whose id differs from the given
                                    // one. The first call passes 0 to get a source, and the second
                                    // passes the source's id, so that the target is a different
                                    // artifact, as Targets demands.
                                    const auto free = [](int32_t artifact) {
                                      return FirstWhere(ArtifactDataCenter::GetServerArtifactList(false),
                                                        [=](const Artifact& each) {
                                                          return each->artifactBagInfo->heroKey == 0 &&
                                                                 each->artifactBagInfo->artifactId !=
                                                                     artifact;
                                                        });
                                    };
                                    const Artifact source = free(0);
                                    // Reads the source's bag info, so the sample player must own
                                    // at least one unworn artifact.
                                    return Args{source, free(source->artifactBagInfo->artifactId)};
                                  }});

// Turns what was spent on an artifact back into materials.
class UIArtifactSplitResultPanel : public PanelOf<panels::ArtifactSplitResultPanel> {
 public:
  void OnOpen(Artifact artifact) override {
    artifact_ = std::move(artifact);
    rewards_ = nullptr;
    // An empty list clears the grid, which could otherwise show the returns of the artifact opened
    // before.
    awardGridCtrl->ShowAwards(MakeShared<List<Shared<RewardData>>>());
    if (!artifact_) return ClosePanel();
    StandHero(*guest, artifact_->artifactTempVO->ownHero);
    const auto row = ArtifactDataCenter::GetArtifactGradeTemplateVO(GradeOf(*artifact_));
    // The price of a split depends on the present grade. Without a row a default Cost is used.
    price_ =
        row ? Cost(row->artifactResetItmeType, row->artifactResetItmeID, row->artifactResetItmeNum) : Cost();
    itemCost->Show(price_);
    AskForReturns(artifact_);
  }

  KXTask<> OnConfirmClick() {
    // Null counts as an empty list here. The new request is not awaited, so unless the returns are
    // already there this press ends at the next line. The player sees them first and confirms with
    // another press.
    if (ItemsOf(rewards_).empty()) AskForReturns(artifact_);  // which may have been refused before
    if (ItemsOf(rewards_).empty() || !price_.Check()) co_return;
    const auto splitting = Send(ArtifactCGMessage::CG_Resolve_Artifact, artifact_->Key());
    const auto split = co_await splitting;
    // If the server refuses, the panel stays open with its returns, and the player can try again.
    if (!split) co_return;
    Toast("Artifact_Split_Success");
    ClosePanel();
  }

 private:
  KXTask<> AskForReturns(Artifact artifact) {
    const auto asking =
        Send<GC_Resolve_Show_Artifact_Msg>(ArtifactCGMessage::CG_Resolve_Show_Artifact, artifact->Key());
    const auto answer = co_await asking;
    // Compares with the artifact now shown, so that a late answer can't fill the grid with the
    // returns of another one.
    if (!answer || artifact_ != artifact) co_return;
    rewards_ = answer->rewardDatas;
    awardGridCtrl->ShowAwards(rewards_);
  }

  Field<UIModel> guest{"guest"};
  Field<AwardGridCtrl> awardGridCtrl{"awardGridCtrl"};
  Field<PriceCtrl> itemCost{"itemCost"};
  Artifact artifact_;
  // Null until the server has answered. OnConfirmClick takes an empty list as not yet known and
  // won't split on it.
  Shared<List<Shared<RewardData>>> rewards_;
  // Kept from OnOpen so that the check on confirming uses the same price that the player was
  // shown.
  Cost price_;
};
using Split = UIArtifactSplitResultPanel;
const PanelClass<Split, &Split::OnConfirmClick> kSplitPanel(panels::ArtifactSplitResultPanel);
const PanelSample kSplitSample(panels::ArtifactSplitResultPanel,
                               {.player = "veteran", .args = [] { return Args{SampleArtifact()}; }});

}  // namespace
}  // namespace game::artifacts
