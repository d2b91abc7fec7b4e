/*
 * Runs the screen of one owned artifact: a head that stays and four tabs, each with a page. A
 * change of tab, artifact or data ends in ShowPage, which opens the page for artifact_ and then
 * redraws the head. Data changes go through Redraw first, because the list may hold new objects by
 * then or the current tab may no longer apply. CheckPage guards the tabs that the player or
 * another screen asks for, and tells him the reason for most refusals. The buttons lead on to the
 * panels for preview, inheritance and splitting.
 */
#include "data/lists.h"
#include "data/resonance/artifact_crystal.h"
#include "data_types/ArtifactData.h"
#include "data_types/ArtifactInherit.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "data_types/NEW_FUNCTION_OPEN.h"
#include "data_types/PLAYERINFO.h"
#include "features/artifacts/pages.h"
#include "features/artifacts/public/artifacts.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/ArtifactDetailsPanel.h"
#include "panels/ArtifactInheritancePanel.h"
#include "panels/ArtifactPreviewNextArtifactPanel.h"
#include "panels/ArtifactSplitResultPanel.h"
#include "shell/ask.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/artifacts.h"
#include "widgets/buttons/pager.h"
#include "widgets/buttons/tabs.h"
#include "widgets/stage/stand_figure.h"

namespace game::artifacts {

void OpenStrengthening(const Artifact& artifact) {
  Open(panels::ArtifactDetailsPanel, artifact, ArtifactDetailIndex::Strong);
}

// If the artifact can't be refined yet, the panel says so and opens on its main page instead.
void OpenRefining(const Artifact& artifact) {
  Open(panels::ArtifactDetailsPanel, artifact, ArtifactDetailIndex::Refine);
}

namespace {

// Everything that an artifact gives.
class ArtifactCulture : public UIArtifactTabContentBase {
 public:
  void Open(const Artifact& artifact) override {
    const int32_t grade = GradeOf(*artifact);
    fiveProperty->SetFiveProperty(*artifact);
    refineProperty->SetRefineProperty(*artifact);
    lblSkill->SetText(SkillOf(*artifact, grade));
    // The preview shows the next grade, so its button appears only if the table has a row for it.
    previewNextBtn->SetActive(!!ArtifactDataCenter::GetArtifactGradeTemplateVO(grade + 1));
  }
  bool CanTurn() const override { return true; }

 private:
  Field<UIArtifactFiveElementsProperty> fiveProperty{"fiveProperty"};
  Field<UIArtifactRefineProperty> refineProperty{"refineProperty"};
  Field<UILabel> lblSkill{"lblSkill"};
  Field<Node> previewNextBtn{"previewNextBtn"};
};
const ComponentClass<ArtifactCulture> kCultureClass;

// One artifact of the player, with the pages on which it grows.
class UIArtifactDetailPanel : public PanelOf<panels::ArtifactDetailsPanel> {
 public:
  void OnOpen(Artifact artifact, ArtifactDetailIndex shown) override {
    artifact_ = std::move(artifact);
    // Cleared before the first ShowPage, which would otherwise close a page left from an earlier
    // opening.
    shown_page_ = nullptr;
    if (!FindArtifact()) return ClosePanel();
    // The pager gives back a place in the list, not a key. Turnable is built anew here, and its
    // order has to match the keys that ShowHead gave to the pager.
    pager->onTurn = [this](int place) { Select(Turnable()[place]); };
    tabCtrl->OnTabSelected = [this](int) { ShowPage(); };
    // OnTabWanted does the selecting itself once CheckPage agrees, so a refused press leaves the
    // current tab as it is.
    tabCtrl->CheckTabCanSelected = {this, &UIArtifactDetailPanel::OnTabWanted};
    for (auto* page : node().GetComponentsInChildren<UIArtifactTabContentBase>(Inactive::Include)) {
      page->onChanged = {this, &UIArtifactDetailPanel::Redraw};
      page->onLeave = {this, &UIArtifactDetailPanel::ShowTabContent};
    }
    // Comes after the callbacks, since ShowPage is reached through OnTabSelected, and before the
    // watching, since Redraw reads shown_page_. A page that can't be used gives way to the main
    // one.
    tabCtrl->SelectTab(CheckPage(TabOf(shown)) ? TabOf(shown) : kMain);
    Watch({EmDataType::ArtifactData, EmDataType::ITEM_IN_SLOT, EmDataType::PLAYERINFO,
           EmDataType::NEW_FUNCTION_OPEN},
          &UIArtifactDetailPanel::Redraw);
    Listen(EmDataType::ArtifactInherit, &UIArtifactDetailPanel::ShowHeir);
  }
  void OnClose() override {
    // Null if OnOpen gave up before a page was shown.
    if (shown_page_) shown_page_->Close();
  }

  void OnPeviewNextBtnClick() { Open(panels::ArtifactPreviewNextArtifactPanel, artifact_); }
  void OnInheritanceBtnClick() {
    if (RefusesLentLevels(*artifact_)) return;
    // A heroKey of 0 means that nobody wears it.
    if (artifact_->artifactBagInfo->heroKey != 0) return Toast("ArtifactCanNotInheritFromEquipd");
    if (ArtifactDataCenter::CheckIsInitArtifact(*artifact_)) return Toast("Artifact_InheritCantUseInit");
    Open(panels::ArtifactInheritancePanel, artifact_);
  }
  KXTask<> OnSplitBtnClick() {
    // Keeps its own hold on the artifact, because artifact_ may change while the question is open.
    // The player splits the one he was asked about.
    const Artifact artifact = artifact_;
    if (RefusesLentLevels(*artifact)) co_return;
    if (artifact->artifactBagInfo->succinctCost == 0) {
      Toast("ArtifactResetLock");
      co_return;
    }
    // A baseline artifact of the crystal can still be split, but only after the player has agreed.
    if (ArtifactResonanceCrystalDataCenter::JudgeIsBaselineArtifact(artifact->Key())) {
      const auto asking = Ask(TextOf("crystalArtifactTips11"));
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    Open(panels::ArtifactSplitResultPanel, artifact);
  }

 private:
  // These are indexes into tabCtrl->cellList. They differ from ArtifactDetailIndex, where Advance
  // is 1 and Strong is 2, while here kStrengthen is 1 and kAdvance is 2. A plain cast would swap
  // the two pages, hence TabOf.
  enum Tab { kMain, kStrengthen, kAdvance, kRefine };
  static int TabOf(ArtifactDetailIndex page) {
    switch (page) {
      case ArtifactDetailIndex::Strong: return kStrengthen;
      case ArtifactDetailIndex::Advance: return kAdvance;
      case ArtifactDetailIndex::Refine: return kRefine;
      default: return kMain;
    }
  }

  // Keeps artifact_ if the list still holds that object, else looks for one with the same key, and
  // at last takes the first entry. So the panel moves on to another artifact when its own is gone,
  // and false means that none is left.
  bool FindArtifact() {
    const ArtifactList owned = ArtifactDataCenter::GetServerArtifactList(false);
    if (!Contains(owned, artifact_)) {
      const int64_t key = artifact_ && artifact_->artifactBagInfo ? artifact_->Key() : 0;
      artifact_ = FirstWhere(owned, [=](const Artifact& each) { return each->Key() == key; });
    }
    if (!artifact_) artifact_ = EntryAt(owned, 0);
    return !!artifact_;
  }

  // Whether the artifact can grow on this page. If not, the player is told why.
  bool CheckPage(int tab) const {
    // Advancing needs a grade below the highest and a row for the present grade that names a
    // material. An advanceItmeType of 0 means that no step follows.
    if (tab == kAdvance) {
      const auto step = ArtifactDataCenter::GetArtifactGradeTemplateVO(GradeOf(*artifact_));
      if (IsHighestGrade(*artifact_)) {
        Toast("ArtifactAdvanceMaxGrade");
      } else if (step && step->advanceItmeType == 0) {
        Toast("already_grade_highest");
      }
      return !IsHighestGrade(*artifact_) && step && step->advanceItmeType != 0;
    }
    if (tab != kRefine || CanBeRefined(*artifact_)) return true;
    MUtils::ShowNoticeWithoutCancel(TextOf("ArtifactTips1"));
    return false;
  }
  void OnTabWanted(int tab) {
    if (CheckPage(tab)) tabCtrl->SelectTab(tab);
  }
  // Lets a page send the player to another one, under the same checks as a press on the tab.
  void ShowTabContent(ArtifactDetailIndex page) { OnTabWanted(TabOf(page)); }

  void Select(const Artifact& artifact) {
    artifact_ = artifact;
    ShowPage();
  }
  // Both have exchanged what they had gained: the better one is shown.
  void ShowHeir(Shared<ArtifactData> heir) {
    // Comes before the lookup, so the inheritance is ended even if no heir is found.
    ArtifactDataCenter::EndInheritance();
    const auto growth = [](const Artifact& each) {
      // Pairs compare the grade first and the level only on a tie: grade 5 with level 40 beats
      // grade 4 with level 90. Equal growth goes to the heir.
      return std::pair(GradeOf(*each), ArtifactDataCenter::GetTotalLevel(each));
    };
    const auto artifact = heir ? ArtifactDataCenter::GetArtifactByKey(heir->artifactKey) : nullptr;
    if (artifact && growth(artifact) >= growth(artifact_)) Select(artifact);
  }
  void Redraw() {
    if (!FindArtifact()) return ClosePanel();
    // A busy page is left alone, but artifact_ has already been renewed above.
    if (shown_page_->IsBusy()) return;
    const int tab = tabCtrl->curSelect();
    // The conditions are tested here directly, because CheckPage would show a toast that the
    // player did not ask for. This happens, for instance, when an advance has just reached the
    // highest grade.
    const bool grown_out = tab == kAdvance && IsHighestGrade(*artifact_);
    if (grown_out || (tab == kRefine && !CanBeRefined(*artifact_))) return tabCtrl->SelectTab(kMain);
    ShowPage();
  }
  void ShowPage() {
    const Ref<UIArtifactTabContentBase> page =
        tabCtrl->cellList[tabCtrl->curSelect()]->attachedPage->GetComponent<UIArtifactTabContentBase>();
    // Reopening the same page skips Close, so a mere change of data does not end it.
    if (shown_page_ && shown_page_ != page) shown_page_->Close();
    // Set before the head is drawn, as ShowHead asks this page whether the arrows may turn.
    shown_page_ = page;
    page->Open(artifact_);
    ShowHead();
  }

  // The list that the arrows step through.
  ArtifactList Turnable() const {
    // On the refining tab the arrows pass over artifacts that can't be refined, so turning can't
    // lead to one that the page has no use for.
    return Where(ArtifactDataCenter::GetServerArtifactList(false), [this](const Artifact& each) {
      return tabCtrl->curSelect() != kRefine || CanBeRefined(*each);
    });
  }
  void ShowHead() {
    // Stays empty for a page that can't turn, which leaves the pager nothing to step through.
    std::vector<int64_t> keys;
    if (shown_page_->CanTurn()) {
      for (const Artifact& each : Turnable()) keys.push_back(each->Key());
    }
    const int64_t key = artifact_->Key();
    pager->Show(std::move(keys), key);
    ShowArtifact(*icon, *artifact_);
    // Shows the hero that the artifact is made for, who need not be the one wearing it.
    StandHero(*owner, artifact_->artifactTempVO->ownHero);
    lblLeftArtifactName->SetText(NameOf(*artifact_, GradeOf(*artifact_)));
    equipedHero->SetText(WearerOf(*artifact_));
    lblGrade->SetText(TextOf("ArtifactAdvanceGradeTitle", GradeOf(*artifact_)));
    lblLevel->SetText(ArtifactResonanceCrystalDataCenter::LevelTextChangeColor(
        TextOf("Level_Short", ArtifactDataCenter::GetTotalLevel(artifact_)), key));
    ShowGrowthDots(*artifact_, *canStrongRedpoint, *canAdvanceRedpoint);
    refineUnlock->SetActive(!CanBeRefined(*artifact_));
    // The tab only turns grey here. A press on it still reaches CheckPage, which explains what is
    // missing.
    tabCtrl->cellList[kRefine]->SetGray(!CanBeRefined(*artifact_));
  }

  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<Pager> pager{"pager"};
  Field<UIModel> owner{"owner"};
  Field<UIIconCtrl> icon{"artifactIcon"};
  Field<UILabel> lblLeftArtifactName{"lblLeftArtifactName"};
  Field<UILabel> equipedHero{"equipedHero"};
  Field<UILabel> lblGrade{"lblGrade"};
  Field<UILabel> lblLevel{"lblLevel"};
  Field<Node> canStrongRedpoint{"canStrongRedpoint"};
  Field<Node> canAdvanceRedpoint{"canAdvanceRedpoint"};
  Field<Node> refineUnlock{"refineUnlock"};
  // FindArtifact replaces it with the list's own object after each change of data, so don't keep
  // copies of it across updates.
  Artifact artifact_;
  Ref<UIArtifactTabContentBase> shown_page_;
};
using DetailPanel = UIArtifactDetailPanel;
const PanelClass<DetailPanel, &DetailPanel::OnPeviewNextBtnClick, &DetailPanel::OnInheritanceBtnClick,
                 &DetailPanel::OnSplitBtnClick>
    kDetailPanel(panels::ArtifactDetailsPanel);
const PanelSample kDetailSample(panels::ArtifactDetailsPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::artifacts
