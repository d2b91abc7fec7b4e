/*
 * Shows which attributes refining can give an artifact at each grade, and lets the player mark
 * those at which the automatic refining should end. Both panels fill a grid from RefineKindsOf
 * with a row for each kind. In the second, rows and column headings change the marks on the same
 * RefineKind objects, and the whole panel is then shown again so that rows, columns and the count
 * agree. Starting turns the marks into wishes, warns of attributes that could be lost and sends
 * the wishes. Inside, grades are indices from 0; clicks and texts use qualities, which begin at
 * kFirstRefineGrade.
 */
#include "data/items/quality.h"
#include "data/lists.h"
#include "enums/heroes.h"
#include "features/artifacts/card.h"
#include "features/artifacts/refine_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArtifactAutomaticPanel.h"
#include "panels/ArtifactRefinePreviewPanel.h"
#include "protocol/artifact.h"
#include "shell/ask.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "widgets/grid/super_grid.h"
#include "widgets/parts/show.h"
#include "widgets/pictures/image_ctrl.h"
#include "widgets/stage/stand_figure.h"

namespace game::artifacts {
namespace {

// Takes the grade as an index. An entry with id 0 means that the kind doesn't exist at that grade,
// and a dash in the colour of the quality fills the cell.
std::string ValueOf(const RefineKind& kind, int32_t grade) {
  const RefineKind::Entry& entry = kind.grades[grade];
  const int32_t quality = grade + kFirstRefineGrade;
  return entry.id != 0 ? RefinedText(quality, entry.value)
                       : MUtils::Colored(MUtils::GetItemQualityColor(quality), "-");
}

std::string GradeName(int32_t grade) {
  const int32_t quality = grade + kFirstRefineGrade;
  return MUtils::Colored(MUtils::GetItemQualityColor(quality), MUtils::GetGradeChineseStr(quality));
}

// Exclusive kinds share one icon, whatever their type; the others take the icon of their
// attribute.
int32_t KindIcon(const RefineKind& kind) {
  return IconOf(kind.exclusive ? EmHeroAttributes::KXAttack : EmHeroAttributes{kind.type});
}

// An attribute with its value at each grade.
class UIArtifactRefinePreviewItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto kind = Data<RefineKind>();
    icon->SetImage(KindIcon(*kind));
    lblAttType->SetText(kind->name);
    isExclusive->SetActive(kind->exclusive);
    // In the order of the grade indices, and read up to kRefineGrades, so a further grade needs a
    // label here as well as a field.
    const Ref<UILabel> values[] = {lblGrade2Value, lblGrade3Value, lblGrade4Value, lblGrade5Value,
                                   lblGrade6Value};
    for (int32_t grade = 0; grade < kRefineGrades; ++grade) values[grade]->SetText(ValueOf(*kind, grade));
  }

 private:
  Field<UIImageCtrl> icon{"icon"};
  Field<UILabel> lblAttType{"lblAttType"};
  Field<Node> isExclusive{"isExclusive"};
  Field<UILabel> lblGrade2Value{"lblGrade2Value"};
  Field<UILabel> lblGrade3Value{"lblGrade3Value"};
  Field<UILabel> lblGrade4Value{"lblGrade4Value"};
  Field<UILabel> lblGrade5Value{"lblGrade5Value"};
  Field<UILabel> lblGrade6Value{"lblGrade6Value"};
};
const ComponentClass<UIArtifactRefinePreviewItem> kKindRowClass;

// All that refining can give an artifact.
class UIArtifactRefinePreviewPanel : public PanelOf<panels::ArtifactRefinePreviewPanel> {
 public:
  void OnOpen(int32_t artifact) override {
    const auto row = ArtifactTemplateVODataCenter::GetTemplateVO(artifact, false);
    // An unknown id closes the panel before the row is used for the hero.
    if (!row) return ClosePanel();
    StandHero(*guest, row->ownHero);
    refineGrid->SetInfoList(RefineKindsOf(artifact), refineRowTemplate);
    int32_t grade = 0;
    // The headings are named in the order in which they stand in the layout, so that has to match
    // the order of the value labels in a row.
    for (auto* heading : columns->GetComponentsInChildren<UILabel>(Inactive::Include))
      heading->SetText(GradeName(grade++));
  }

 private:
  Field<UIModel> guest{"guest"};
  Field<Node> columns{"columns"};
  Field<UISuperGrid> refineGrid{"refineGrid"};
  Field<UIArtifactRefinePreviewItem> refineRowTemplate{"refineRowTemplate"};
};
const PanelClass<UIArtifactRefinePreviewPanel> kKindsPanel(panels::ArtifactRefinePreviewPanel);
const PanelSample kKindsSample(panels::ArtifactRefinePreviewPanel,
                               {.player = "veteran",
                                .args = [] { return Args{SampleArtifact()->artifactBagInfo->artifactId}; }});

// A box for one choice or for several.
class ArtifactWantedBox : public Component {
 public:
  // At most one of the two marks is on, and neither for None. An image is passed just for the box
  // of a whole kind; the boxes for grades leave it at 0.
  void Show(Wanted wanted, const std::string& text, int32_t image = 0) {
    all->SetActive(wanted == Wanted::All);
    some->SetActive(wanted == Wanted::Some);
    caption->SetText(text);
    part::ShowImage(icon, image);
  }

 private:
  Field<Node> all{"all"};
  Field<Node> some{"some"};
  Field<UILabel> caption{"caption"};
  Field<UIImageCtrl> icon{"icon"};
};
const ComponentClass<ArtifactWantedBox> kWantedBoxClass;

// Callers go by position, so hidden boxes are included to keep the others from moving up.
std::vector<ArtifactWantedBox*> BoxesIn(const Node& row) {
  return row.GetComponentsInChildren<ArtifactWantedBox>(Inactive::Include);
}

// The same with a box for each grade, behind one for all of them.
class UIArtifactRefineAutoPreviewItem : public UISuperGridItemCtrl {
 public:
  void SetInfo() override {
    const auto kind = Data<RefineKind>();
    // The layout must hold one box more than there are grades. The first stands for the whole
    // kind, so grade index 0 is in box 1 and index 3 in box 4.
    const auto boxes = BoxesIn(node());
    // A kept kind is dimmed and gets a different caption, since Toggle refuses to change it.
    node().GetComponent<UIWidget>()->SetAlpha(kind->kept ? 0.5f : 1);
    boxes.front()->Show(WantedOf(*kind),
                        kind->kept ? TextOf("ArtifactAutomatic_Kept", kind->name) : kind->name,
                        KindIcon(*kind));
    for (int32_t grade = 0; grade < kRefineGrades; ++grade)
      boxes[grade + 1]->Show(kind->grades[grade].wanted ? Wanted::All : Wanted::None, ValueOf(*kind, grade));
  }
  void OnToggleClick(int32_t grade);
  void OnAllToggleClick();

 private:
  // Defined at the end of the file, because it calls Redraw and so needs the complete class of the
  // panel.
  template <class Change>
  void Toggle(Change change);
};
const ComponentClass<UIArtifactRefineAutoPreviewItem, &UIArtifactRefineAutoPreviewItem::OnToggleClick,
                     &UIArtifactRefineAutoPreviewItem::OnAllToggleClick>
    kWantedRowClass;

// Asks for which attributes the automatic refining is to end.
class UIArtifactAutomaticPanel : public PanelOf<panels::ArtifactAutomaticPanel> {
 public:
  // The first two arguments are not used: the kind and the conditions come from the record found
  // by key, so the panel starts from the wishes stored there.
  void OnOpen(int32_t /*kind*/, Value /*conditions*/, int64_t artifact, Value locks) override {
    const auto owned = ArtifactDataCenter::GetArtifactByKey(artifact);
    if (!owned) return ClosePanel();
    StandHero(*guest, owned->artifactTempVO->ownHero);
    record_ = owned->artifactBagInfo;
    locks_ = ItemsOf(locks.Or(Shared<List<bool>>()));
    kinds_ = RefineKindsOf(record_->artifactId, ItemsOf(record_->succinctConf));
    // Has to precede the first Show, as the rows read the kept mark.
    MarkKept(kinds_, *record_, locks_);
    // The position is reset on opening alone. Later calls pass no such wish, so a tick far down
    // the list doesn't ask for a jump to the top.
    Show({.bResetPos = true});
  }
  // For the rows: a tick in one of them also changes the state of the column headings and the
  // count.
  void Redraw() { Show({}); }

  void OnToogleClick(int32_t grade) {
    // The click brings a quality, while ToggleColumn takes an index: kFirstRefineGrade itself
    // becomes column 0.
    ToggleColumn(kinds_, grade - kFirstRefineGrade);
    Show({});
  }
  KXTask<> OnClickStartBaptize() {
    const RefineWishes wishes = WishesOf(kinds_);
    // Without a wish the automatic refining would have no attribute to end at, so the panel stays
    // open and says so.
    if (wishes.empty()) {
      Toast("ArtifactAutomatic6");
      co_return;
    }
    // Losses that the player has chosen not to be warned of are left out. If none remain, the
    // wishes go out without a question.
    const RefineLosses losses = WithoutSilenced(LossesOf(*record_, locks_));
    if (!losses.empty()) {
      Notice notice{TextOf("ArtifactAutomatic7", TextOfLosses(losses))};
      notice.remindType = panels::ArtifactAutomaticPanel;
      // Holds its own copy of the losses, so ticking the box silences exactly those that were
      // listed in this warning.
      notice.remind = [losses](bool ticked) {
        if (ticked) SilenceWarnings(losses);
      };
      const auto asking = Ask(std::move(notice));
      const bool agreed = co_await asking;
      // Declining leaves the panel open with all marks in place, so the player can go back and set
      // locks or change wishes.
      if (!agreed) co_return;
    }
    // Only the wishes are sent. The refine page starts its loop when it hears of the update that
    // follows.
    ArtifactCGMessage::CG_Artifact_Auto_Succinct_Conf_Change(record_->artifactKey, wishes);
    ClosePanel();
  }

 private:
  void Show(GridUpdate how) {
    refineGrid->SetInfoList(kinds_, autoRowTemplate, how);
    int32_t grade = 0;
    for (auto* box : BoxesIn(*columns)) {
      box->Show(WantedOf(kinds_, grade), GradeName(grade));
      ++grade;
    }
    tipLab->SetText(TextOf("ArtifactAutomatic13", CountWanted(kinds_)));
  }

  Field<UIModel> guest{"guest"};
  Field<UISuperGrid> refineGrid{"refineGrid"};
  Field<UIArtifactRefineAutoPreviewItem> autoRowTemplate{"autoRowTemplate"};
  Field<Node> columns{"columns"};
  Field<UILabel> tipLab{"tipLab"};
  Shared<ArtifactData> record_;
  std::vector<bool> locks_;
  // The rows change these same objects, which is why the count and the wishes can be taken from
  // here.
  RefineKinds kinds_;
};
using AutomaticPanel = UIArtifactAutomaticPanel;
const PanelClass<AutomaticPanel, &AutomaticPanel::OnToogleClick, &AutomaticPanel::OnClickStartBaptize>
    kAutomaticPanel(panels::ArtifactAutomaticPanel);
const PanelSample kAutomaticSample(
    panels::ArtifactAutomaticPanel,
    {.player = "veteran", .args = [] {
       const auto artifact = SampleArtifact();
       const RefineKinds kinds = RefineKindsOf(artifact->artifactBagInfo->artifactId);
       // The numbers are grade indices here: kind 0 is marked at index 2, kind 1 at index 3 and
       // kind 2 at index 4. The sample artifact must have at least three kinds.
       for (const int32_t grade : {2, 3, 4}) ToggleGrade(*kinds[static_cast<size_t>(grade) - 2], grade);
       // Stored in the record because OnOpen reads the wishes from there; the conditions argument
       // can then be null.
       artifact->artifactBagInfo->succinctConf = MakeShared<RefineWishes>(WishesOf(kinds));
       return Args{artifact->artifactBagInfo->artifactId, nullptr, artifact->Key()};
     }});

template <class Change>
void UIArtifactRefineAutoPreviewItem::Toggle(Change change) {
  const auto kind = Data<RefineKind>();
  // Both kinds of click pass through here, so a kept kind can't be changed by its own row, and the
  // player is told why.
  if (kind->kept) return Toast("ArtifactAutomatic_KeptWhy", kind->name);
  change(*kind);
  node().GetComponentInParent<AutomaticPanel>()->Redraw();
}

void UIArtifactRefineAutoPreviewItem::OnToggleClick(int32_t grade) {
  Toggle([&](RefineKind& kind) { ToggleGrade(kind, grade - kFirstRefineGrade); });
}

void UIArtifactRefineAutoPreviewItem::OnAllToggleClick() { Toggle(ToggleKind); }

}  // namespace
}  // namespace game::artifacts
