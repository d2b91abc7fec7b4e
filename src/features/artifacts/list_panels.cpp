/*
 * Lists the player's artifacts in a grid, describes a single one on a card, and fills the short
 * summary that other features can embed. A grid cell leads to the details panel, at a page of its
 * own choice, or from its icon to the card. The card takes either an existing artifact, perhaps
 * with a hero, or an id, grade and level from which it builds a preview. Both panels set up what
 * they show in OnOpen and leave the parts that depend on changing data to a watched method.
 * Equipping goes out as a message, after which the card closes.
 */
#include "data/artifacts/artifact_card.h"
#include "data/heroes/hero_updates.h"
#include "data/items/item_tips.h"
#include "data/resonance/artifact_crystal.h"
#include "data/role/role_data_center.h"
#include "data_types/ArtifactData.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "engine/ui/localize.h"
#include "enums/functions.h"
#include "enums/heroes.h"
#include "enums/items.h"
#include "features/artifacts/card.h"
#include "features/artifacts/public/artifacts.h"
#include "features/city/public/sources.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArtifactBagPanel.h"
#include "panels/ArtifactDetailsPanel.h"
#include "panels/ArtifactShowDetailPanel.h"
#include "panels/HeroPanel.h"
#include "protocol/artifact.h"
#include "shell/texts.h"
#include "tables/rows/artifacts.h"
#include "tables/rows/functions.h"
#include "widgets/grid/super_grid.h"
#include "widgets/items/bag_item.h"
#include "widgets/stage/stand_figure.h"

namespace game::artifacts {
namespace {

// Without artifactBagInfo there are no element levels to add up, so the artifact counts as new,
// with one level for each entry of kElements. With a record, the total comes from GetTotalLevel
// and the finished text passes through LevelTextChangeColor under the artifact's key.
std::string LevelOf(const Artifact& artifact) {
  constexpr int32_t kNewLevels = std::size(kElements);  // each element begins at level 1
  if (!artifact->artifactBagInfo) return TextOf("Level_Short", kNewLevels);
  return ArtifactResonanceCrystalDataCenter::LevelTextChangeColor(
      TextOf("Level_Short", ArtifactDataCenter::GetTotalLevel(artifact)), artifact->Key());
}

// An artifact in the player's list, with the ways to its pages.
class ArtifactDetailedItemCtrl : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    artifact_ = Data<ArtifactDataInfo>();
    // A cell without a template row stops here and leaves its labels as they were. artifact_ is
    // already replaced by then, so the buttons act on the new data.
    if (!artifact_->artifactTempVO) return;
    ShowArtifact(*artifactIconCtrl, *artifact_);
    lblName->SetText(NameOf(*artifact_, GradeOf(*artifact_)));
    lblLevel->SetText(LevelOf(artifact_));
    lblArtifactHeroName->SetText(WearerOf(*artifact_));
    fiveProperty->SetFiveProperty(*artifact_);
    ShowGrowthDots(*artifact_, *canStrongRedpoint, *canAdvanceRedpoint);
  }
  void OnStrengthenBtnClicked() { Open(ArtifactDetailIndex::Strong); }
  void OnRefineBtnClicked() { Open(ArtifactDetailIndex::Refine); }
  void OnAdvanceBtnClicked() { Open(ArtifactDetailIndex::Advance); }
  void OnIconClicked() { ShowArtifactCard(artifact_); }

 private:
  // The qualified name is needed, because this member hides the free function Open that opens
  // panels.
  void Open(ArtifactDetailIndex page) { game::Open(panels::ArtifactDetailsPanel, artifact_, page); }

  Field<UIIconCtrl> artifactIconCtrl{"artifactIconCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblLevel{"lblLevel"};
  Field<UILabel> lblArtifactHeroName{"lblArtifactHeroName"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<Node> canStrongRedpoint{"canStrongRedpoint"};
  Field<Node> canAdvanceRedpoint{"canAdvanceRedpoint"};
  Artifact artifact_;
};
using BagCell = ArtifactDetailedItemCtrl;
const ComponentClass<BagCell, &BagCell::OnStrengthenBtnClicked, &BagCell::OnRefineBtnClicked,
                     &BagCell::OnAdvanceBtnClicked, &BagCell::OnIconClicked>
    kBagCellClass;

// All artifacts of the player, or the way to a first one.
class UIArtifactBagPanel : public PanelOf<panels::ArtifactBagPanel> {
 public:
  void OnOpen() override {
    // A click on the cell itself names no page, unlike the three buttons inside it.
    grid->SetItemCallbackAction(
        [](UISuperGridItemCtrl& cell) { Open(panels::ArtifactDetailsPanel, cell.Data<ArtifactDataInfo>()); });
    // Redraw is reached through this watch alone, so a data type that it comes to depend on has to
    // be added here.
    Watch({EmDataType::ArtifactData, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO,
           EmDataType::NEW_FUNCTION_OPEN},
          &UIArtifactBagPanel::Redraw);
  }
  // Looks for the source again at the click instead of keeping the one from the last Redraw. Both
  // use ShardsInReach, so the button and its visibility follow the same rule.
  void OnFindClick() { MUtils::ShowItemSources(EItemType::NormalItem, ShardsInReach()); }

 private:
  void Redraw() {
    const ArtifactList owned = ArtifactDataCenter::GetServerArtifactList(false);
    grid->SetInfoList(owned, artifactBagItem);
    // The key has to be set before OnLocalize, which turns it into the text on the label.
    said->key = owned.empty() ? "ArtifactPanel_SaidNone" : "ArtifactPanel_Said";
    said->OnLocalize();
    // This depends on what the player owns, whereas find and shardsFrom below depend on the open
    // sources alone.
    first->SetActive(owned.empty());
    const bool in_reach = ShardsInReach() != 0;
    find->SetActive(in_reach);
    const auto stages =
        NewFunctionTemplateVODataCenter::GetTemplateVO(static_cast<int32_t>(EmFunctionID::EMengFuBen), true);
    // The hint stays empty if shards are in reach or the stages have no row, which also guards the
    // read of openLv. With nothing in reach and an openLv of 12, the text is built from the key
    // and 12.
    shardsFrom->SetText(in_reach || !stages ? "" : TextOf("ArtifactPanel_ShardsFrom", stages->openLv));
  }
  // Those of the first artifact that the player can find any of; 0 if there are none yet.
  static int32_t ShardsInReach() {
    // The order of the table decides: the first row with an open source wins, even if later ones
    // have sources too.
    for (const ArtifactTemplateVO& row : ArtifactTemplateVODataCenter::All()) {
      if (city::HasOpenSource(EItemType::NormalItem, row.itemObtainID)) return row.itemObtainID;
    }
    return 0;
  }

  Field<UILocalize> said{"said"};
  Field<UISuperGrid> grid{"grid"};
  // Handed to the grid together with the list, as the cell that shows its entries.
  Field<BagCell> artifactBagItem{"artifactBagItem"};
  Field<Node> first{"first"};  // the way to a first artifact
  Field<UILabel> shardsFrom{"shardsFrom"};
  Field<Node> find{"find"};
};
const PanelClass<UIArtifactBagPanel, &UIArtifactBagPanel::OnFindClick> kBagPanel(panels::ArtifactBagPanel);
const PanelSample kBagSample(panels::ArtifactBagPanel, {.player = "veteran"});

// What another feature shows of an artifact, below its name.
class ArtifactSummaryBlock : public ArtifactSummary {
 public:
  // The result is that of SetRefineProperty, which tells the caller whether there is a refined
  // part to show.
  bool Show(const ArtifactDataInfo& artifact) override {
    lblSkill->SetText(SkillOf(artifact, GradeOf(artifact)));
    fiveProperty->SetFiveProperty(artifact);
    return refineProperty->SetRefineProperty(artifact);
  }

 private:
  Field<UILabel> lblSkill{"lblSkill"};
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<UIArtifactRefineProperty> refineProperty{"refineProperty"};
};
const ComponentClass<ArtifactSummaryBlock> kSummaryClass;

// An artifact that nobody owns, with all its elements at a level.
Artifact PreviewOf(int32_t artifact, int32_t grade, int32_t level) {
  // A record is built by hand so that the card can treat a preview like an owned artifact. No key
  // is set on it, and SetButtonState relies on that to tell the two apart.
  const auto record = MakeShared<ArtifactData>();
  record->artifactId = artifact;
  // Grades below 1 are raised to 1, as are levels further down: a grade of 0 and a level of 0 give
  // grade 1 with each element at level 1.
  record->artifactGrade = std::max(1, grade);
  record->StrengPropList = MakeShared<List<Shared<StrengPropData>>>();
  for (const EmHeroAttributes kind : kElements) {
    record->StrengPropList->push_back(MakeShared<StrengPropData>());
    record->StrengPropList->back()->propKind = static_cast<int32_t>(kind);
    record->StrengPropList->back()->propLevel = std::max(1, level);
  }
  return ArtifactDataCenter::MakeArtifact(record);
}

// Describes an artifact: an owned one, perhaps for a hero who may wear it, or a preview.
class ArtifactShowDetailPanel : public PanelOf<panels::ArtifactShowDetailPanel> {
 public:
  // The kind decides how the two values are read. ShowPreview(7, 3, 20) arrives as OfGrade, 3, 20,
  // 7 and becomes PreviewOf(7, 3, 20); for another kind the first value is the artifact itself and
  // the second the hero, if there is one.
  void OnOpen(ArtifactCard kind, Value artifactOrGrade, Value heroOrLevel, int32_t artifact) override {
    hero_ = heroOrLevel.Or(Shared<HeroData>());
    artifact_ = kind == ArtifactCard::OfGrade ? PreviewOf(artifact, artifactOrGrade.Or(1), heroOrLevel.Or(1))
                                              : artifactOrGrade.Or(Artifact());
    // The template row is needed below for ownHero. Returning here also skips the watch, so
    // SetButtonState doesn't run for an artifact that is missing.
    if (!artifact_ || !artifact_->artifactTempVO) return ClosePanel();
    ShowArtifact(*artifactIconCtrl, *artifact_);
    lblName->SetText(NameOf(*artifact_, GradeOf(*artifact_)));
    lblOrnamentEnhanceLev->SetText(LevelOf(artifact_));
    lblEquipHeroName->SetText(WearerOf(*artifact_));
    summary->Show(*artifact_);
    StandHero(*guest, artifact_->artifactTempVO->ownHero);
    // Comes last because SetButtonState dereferences artifact_.
    Watch({EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO}, &ArtifactShowDetailPanel::SetButtonState);
  }

  void OnGotoDetail() {
    Open(panels::ArtifactDetailsPanel, artifact_);
    ClosePanel();
  }
  void OnStrengthenClick() {
    OpenStrengthening(artifact_);
    ClosePanel();
  }
  void OnGotoHeroList() {
    Open(panels::HeroPanel);
    ClosePanel();
  }
  // Equipping and taking off are the same request; a key of 0 stands for no artifact.
  void OnPutUpClick() { Equip(artifact_->Key()); }
  void OnTakeOffClick() { Equip(0); }

 private:
  // A trial artifact, or that of a hero on trial, is only looked at.
  void SetButtonState() {
    // A preview has a record too, so the record alone doesn't prove ownership and the key is
    // checked as well.
    const bool owned = artifact_->artifactBagInfo && artifact_->Key() != 0;
    const bool acts = owned && !artifact_->IsTrial() && (!hero_ || !hero_->IsTrial());
    const int64_t wearer = owned ? artifact_->artifactBagInfo->heroKey : 0;
    buttons->SetActive(acts);
    strengthenBtn->SetActive(!hero_);
    // With hero 12 on the card, a wearer of 12 offers taking off and a wearer of 0 offers putting
    // on. A wearer of 30 offers neither. Without a hero, an artifact that nobody wears leads to
    // the hero list instead.
    takeOffBtn->SetActive(hero_ && wearer == hero_->Key());
    putOnBtn->SetActive(hero_ && wearer == 0);
    heroListBtn->SetActive(!hero_ && wearer == 0);
    canStrongRedpoint->SetActive(acts && CanGrow(*artifact_));
  }
  // Needs hero_. Its callers are the click handlers of putOnBtn and takeOffBtn, which are active
  // only if there is a hero.
  void Equip(int64_t artifact) {
    // ExpectEquipmentChange is an argument, so it has run before the message is sent.
    ArtifactCGMessage::CG_Equip_Artifact(hero_->Key(), artifact, true,
                                         HeroUpdates::ExpectEquipmentChange(hero_->Key()));
    ClosePanel();
  }

  Field<UIModel> guest{"guest"};
  Field<UIIconCtrl> artifactIconCtrl{"artifactIconCtrl"};
  Field<UILabel> lblName{"lblName"};
  Field<UILabel> lblOrnamentEnhanceLev{"lblOrnamentEnhanceLev"};
  Field<UILabel> lblEquipHeroName{"lblEquipHeroName"};
  Field<ArtifactSummary> summary{"summary"};
  Field<Node> buttons{"buttons"};
  Field<Node> strengthenBtn{"strengthenBtn"};
  Field<Node> putOnBtn{"putOnBtn"};
  Field<Node> takeOffBtn{"takeOffBtn"};
  Field<Node> heroListBtn{"heroListBtn"};
  Field<Node> canStrongRedpoint{"canStrongRedpoint"};
  Artifact artifact_;
  // The hero for whom the card was opened; null if it was opened without one. It is assigned at
  // each opening, so none is left from the time before.
  Shared<HeroData> hero_;
};
using Card = ArtifactShowDetailPanel;
const PanelClass<Card, &Card::OnGotoDetail, &Card::OnStrengthenClick, &Card::OnGotoHeroList,
                 &Card::OnPutUpClick, &Card::OnTakeOffClick>
    kCardPanel(panels::ArtifactShowDetailPanel);
const PanelSample kCardSample(panels::ArtifactShowDetailPanel,
                              {.player = "veteran", .args = [] {
                                 return Args{ArtifactCard::OfArtifact, SampleArtifact()};
                               }});

}  // namespace

// An id of 0 means that there is nothing to show, and the call does nothing.
void ShowPreview(int32_t artifact, int32_t grade, int32_t level) {
  if (artifact != 0) Open(panels::ArtifactShowDetailPanel, ArtifactCard::OfGrade, grade, level, artifact);
}

}  // namespace game::artifacts
