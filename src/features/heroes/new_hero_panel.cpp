/*
 * Shows one gained hero full screen and holds its buttons back until the reveal has run. The hero
 * comes either with the opening arguments or later through ShowHero, which can also replace the
 * hero of a panel that is already open. Closing drops the hero and then runs the callback that was
 * handed over with it.
 */
#include "data/heroes/hero_card.h"
#include "data/heroes/hero_screens.h"
#include "data/heroes/hero_share.h"
#include "data/profiles/other_player_data_center.h"
#include "features/heroes/common.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/HeroComposeUIPanel.h"
#include "platform/review_util.h"
#include "widgets/heroes/hero_show.h"

namespace game::heroes {
namespace {

// Presents a hero that the player has just gained. One that it opens with is only to be looked at.
class UIHeroComposePanel : public PanelOf<panels::HeroComposeUIPanel>, public HeroRevealScreen {
 public:
  UIHeroComposePanel() { isFullscreen = true; }

  void OnOpen(bool shares, Shared<HeroData> looksAt) override {
    // Opened without a hero, it may share whatever ShowHero brings; opened with one, only if the
    // caller says so.
    may_share_ = shares || !looksAt;
    funcGo->SetActive(false);
    if (looksAt) ShowHero(looksAt, {});
  }
  void ShowHero(const Shared<HeroData>& hero, Callback<> closed) override {
    constexpr double kRevealTime = 0.8;
    // An empty callback leaves an earlier one in place. The same hero again still takes a new
    // callback, but does not restart the reveal.
    if (closed) closed_ = std::move(closed);
    if (std::exchange(hero_, hero) == hero) return;
    showHeroCtrl->Show(hero->heroServerData->heroId);
    // funcGo may still be visible from an earlier hero, so the share button is hidden by itself
    // until ShowButtons decides again.
    shareBtn->SetActive(false);
    CallLater(&UIHeroComposePanel::ShowButtons, kRevealTime);
  }
  void OnClose() override {
    showHeroCtrl->Hide();
    hero_ = nullptr;
    // Emptied before the call, so a callback that leads back here does not run twice.
    std::exchange(closed_, {})();
  }

  void OnShare() {
    if (CheckCanShare()) ShareHero(hero_->Key(), true);
  }
  void OnClickArrtBtn() {
    if (!may_share_) OtherPlayerDataCenter::DressAsKnown(*hero_);
    ShowHeroCard(hero_);
  }
  void OnClickOk() { CloseClick(); }

 private:
  void ShowButtons() {
    funcGo->SetActive(true);
    const bool reviewed = ReviewUtil::IsReviewed(ReviewUtil::kSecondPackage);
    infoBtn->SetActive(!reviewed);
    shareBtn->SetActive(may_share_ && !reviewed);
  }

  Field<UIRecruitResultShowHeroCtrl> showHeroCtrl{"showHeroCtrl"};
  Field<Node> funcGo{"funcGo"};
  Field<Node> infoBtn{"infoBtn"};
  Field<Node> shareBtn{"shareBtn"};
  Shared<HeroData> hero_;
  Callback<> closed_;
  bool may_share_ = false;
};
const PanelClass<UIHeroComposePanel, &UIHeroComposePanel::OnShare, &UIHeroComposePanel::OnClickArrtBtn,
                 &UIHeroComposePanel::OnClickOk>
    kNewHeroPanel(panels::HeroComposeUIPanel);
const PanelSample kNewHeroSample(panels::HeroComposeUIPanel, {.args = [] {
                                   return Args{false, SampleHero()};
                                 }});

}  // namespace
}  // namespace game::heroes
