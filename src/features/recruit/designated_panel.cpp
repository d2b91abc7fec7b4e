/*
 * Runs one panel with three tabs: the draws of the camps, the horoscope and the statues. A click
 * passes CheckTab, which may refuse it, and then SelectPage, which hides the old page, shows the
 * new one and remembers the choice. The horoscope and the statues are handled through
 * RecruitTabPage, found beneath their nodes and told to open, show, hide and close; where no page
 * is found, the step is skipped. While a draw is waiting for its answer, changing tabs and closing
 * are refused.
 */
#include "data/publish.h"
#include "data/recruit/horoscope_data_center.h"
#include "data/role/role_data_center.h"
#include "data_types/HoroscopeOpenState.h"
#include "data_types/RECRUIT_SHOW.h"
#include "engine/ui/label.h"
#include "enums/functions.h"
#include "features/recruit/faction_recruit.h"
#include "features/recruit/public/recruit_movie.h"
#include "features/recruit/public/recruit_page.h"
#include "features/recruit/recruit_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/prefs/player_prefer_entries.h"
#include "panels/DirectionalRecruitPanel.h"
#include "panels/SubstitutionRecruitPanel.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/tabs.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::recruit {
namespace {

// The camps' pools with a second of ceremony before the request.
class DesignatedRecruitCtrl : public UIRecruitDirectionalCtrl {
 public:
  void SetRecruitLimitCount(int32_t count) override {
    curRecruitLimitCountLab->SetText(
        TextOf("recruitmentRestrictions4", count, StaticDataCenter::GetConstVO()->recruitmentRestrictions2));
  }

 protected:
  Routine Prelude() override {
    AudioMgr::PlaySound(AudioMgr::WISHING_TREE_SOUND);
    // The node's name ends in the camp's number after a space, so camp 3 plays "recruitEffect 3".
    // Each camp that can be drawn from needs a node of that name with a particle effect on it.
    node().FindInTree(Join("recruitEffect ", curFaction_))->GetComponent<UIParticleEffect>()->Play();
    co_await RealSeconds(1);
  }
};

// The wishing tree: heroes of a chosen camp, the horoscope and the draw of statue parts, a tab each.
class UIDesignatedRecruitPanel : public PanelOf<panels::DirectionalRecruitPanel, RecruitHost> {
 public:
  void OnOpen(Value tab) override {
    HideMovie();
    AskWith(&UIDesignatedRecruitPanel::AskForDraws);
    Watch(EmDataType::RECRUIT_SHOW, &UIDesignatedRecruitPanel::RecruitShow);
    // No page is shown yet. This must be set before SelectTab, or SelectPage could take the first
    // tab for the one already shown and return early.
    previousIndex_ = -1;
    // Both pages are told to open before a tab is selected, because the selection can lead
    // straight to ShowPanel.
    Tell(kHoroscopeTab, &RecruitTabPage::OnOpen);
    Tell(kStatueTab, &RecruitTabPage::OnOpen);
    tabCtrl->OnTabSelected = {this, &UIDesignatedRecruitPanel::SelectPage};
    tabCtrl->CheckTabCanSelected = {this, &UIDesignatedRecruitPanel::CheckTab};
    // The handlers above must be in place by now, so that the first selection also goes through
    // SelectPage. A missing argument becomes -1, for which FirstTab chooses by itself.
    tabCtrl->SelectTab(FirstTab(tab.Or(-1)));
    // The tab disappears if there is no horoscope page at all, and is only greyed if the page
    // exists but is not open.
    tabCtrl->cellList[kHoroscopeTab]->SetShown(bool(PageOf(kHoroscopeTab)));
    tabCtrl->cellList[kHoroscopeTab]->SetGray(!IsHoroscopeOpen());
    tabCtrl->cellList[kStatueTab]->SetGray(!RoleDataCenter::IsFunctionOpened(EmFunctionID::PantheonLoot));
    recruitGo->OpenPanel();
    bgTexture->SetTexture(kBackdrop);
    RecruitDataCenter::ShowType(RecruitType::ProphetTree);
  }
  void AskForDraws() { RecruitCGMessage::CG_Show_Recruit(false); }
  // Asked on each update, so the cover comes and goes with the draw without the control having to
  // report it.
  void OnUpdate() override { zheZhao->SetActive(recruitGo->Waiting()); }
  void CloseClick() override {
    // A close during the movie only skips the movie; the panel closes on a later click, provided
    // no draw is waiting.
    if (!SkipMovie() && recruitGo->CheckNotWaiting()) UIPanelCtrlBase::CloseClick();
  }
  void OnClose() override {
    // Comes first, so that the page in view is told to hide before it is told to close.
    HideAllPanel();
    Tell(kHoroscopeTab, &RecruitTabPage::OnClose);
    Tell(kStatueTab, &RecruitTabPage::OnClose);
    recruitGo->ClosePanel();
  }

  void OnMaskClick() {
    if (!SkipMovie()) recruitGo->CheckNotWaiting();
  }
  void OnZhiHuanBtnClick() {  // to where one hero is exchanged for another
    if (!recruitGo->CheckNotWaiting()) return;
    ClosePanel();
    Open(panels::SubstitutionRecruitPanel);
  }

 private:
  // These numbers index cellList and kTitles, are stored in the player's preferences and come in
  // as the panel's argument from other files, so the order cannot be changed here alone. kTabs is
  // their count.
  enum Tab { kRecruitTab, kHoroscopeTab, kStatueTab, kTabs };
  static constexpr int32_t kBackdrop = 9500010;
  bool IsHoroscopeOpen() const {
    return PageOf(kHoroscopeTab) && HoroscopeDataCenter::State().HoroscopeOpenState == 1;
  }

  // The horoscope introduces itself once; otherwise the player returns to the tab he left.
  int FirstTab(int asked) const {
    // A tab asked for by the caller goes before the introduction and the saved tab. A number past
    // the end, such as 3, falls back to the draws.
    if (asked >= 0) return asked < kTabs ? asked : kRecruitTab;
    if (IsHoroscopeOpen() && PlayerPreferEntries::HoroscopeOpen.Get() == 0) {
      // Noted before the tab is shown, so the next opening goes on to the saved tab.
      PlayerPreferEntries::HoroscopeOpen.Set(1);
      return kHoroscopeTab;
    }
    const int saved = PlayerPreferEntries::HoroscopeSelectIndex.Get();
    return saved >= 0 && saved < kTabs ? saved : kRecruitTab;
  }

  Node& PageNode(int tab) const {
    return tab == kHoroscopeTab ? *horoscopePanel : tab == kStatueTab ? *statueFrame : recruitGo->node();
  }
  Ref<RecruitTabPage> PageOf(int tab) const {
    // Inactive children are included because SelectPage switches off the nodes of the other tabs,
    // whose pages must still be found for OnOpen and OnClose.
    return PageNode(tab).GetComponentInChildren<RecruitTabPage>(Inactive::Include);
  }
  void Tell(int tab, void (RecruitTabPage::*step)()) const {
    if (const auto page = PageOf(tab)) ((*page).*step)();
  }
  void HideAllPanel() {
    if (previousIndex_ >= 0) Tell(previousIndex_, &RecruitTabPage::HidePanel);
    previousIndex_ = -1;
  }

  // A refusal is simply a return without SelectTab, which leaves the current tab in place. The
  // waiting draw is checked first, so it blocks even a tab that is open.
  void CheckTab(int tab) {
    if (!recruitGo->CheckNotWaiting()) return;
    if (tab == kStatueTab && !RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PantheonLoot)) return;
    if (tab == kHoroscopeTab && !HoroscopeDataCenter::CheckOpen()) return;
    tabCtrl->SelectTab(tab);
  }

  void SelectPage(int tab) {
    constexpr std::string_view kTitles[] = {"DirectionalRecruitEntranceUIpanel_title", "vowTips3",
                                            "statueTips32"};
    titleLabel->SetText(TextOf(kTitles[tab]));
    purse->SetActive(tab == kRecruitTab);
    helpButton->SetActive(tab == kRecruitTab);
    // Selecting the shown tab again refreshes the title and the buttons above, but does not hide
    // and show its page once more.
    if (tab == previousIndex_) return;
    // The old page is told to hide while its node is still active. This also sets previousIndex_
    // to -1, which is why the new tab is stored further down.
    HideAllPanel();
    for (int each = 0; each < kTabs; ++each) PageNode(each).SetActive(each == tab);
    Tell(tab, &RecruitTabPage::ShowPanel);
    if (tab == kHoroscopeTab) Publish(EmDataType::HoroscopeOpenState, {0});
    previousIndex_ = tab;
    PlayerPreferEntries::HoroscopeSelectIndex.Set(tab);
  }

  void RecruitShow() {
    // Until the server's data is there, the count is left as it is.
    if (const auto state = RecruitDataCenter::State().recruitData)
      recruitGo->SetRecruitLimitCount(state->treeCount);
  }

  Field<UILabel> titleLabel{"tabTitle"};
  Field<Node> purse{"purse"}, helpButton{"helpButton"};  // of the tree
  Field<UITabCtrl> tabCtrl{"tabCtrl"};
  Field<DesignatedRecruitCtrl> recruitGo{"recruitGo"};
  Field<Node> horoscopePanel{"horoscopePanel"};
  Field<Node> statueFrame{"statueFrame"};
  Field<Node> zheZhao{"zheZhao"};  // takes the touches during a draw
  Field<UITextureCtrl> bgTexture{"bgTexture"};
  int previousIndex_ = -1;
};

const ComponentClass<DesignatedRecruitCtrl, &DesignatedRecruitCtrl::OnOnceBtnClick,
                     &DesignatedRecruitCtrl::OnTenBtnClick>
    kDesignatedCtrlClass;
const PanelClass<UIDesignatedRecruitPanel, &UIDesignatedRecruitPanel::OnMaskClick,
                 &UIDesignatedRecruitPanel::OnZhiHuanBtnClick>
    kDesignatedPanel(panels::DirectionalRecruitPanel);
const PanelSample kDesignatedSample(panels::DirectionalRecruitPanel, {.player = "veteran"});

}  // namespace
}  // namespace game::recruit
