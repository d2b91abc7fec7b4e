/*
 * Two panels that show pictures and move on at a tap: one leads to a web shop, the other pages
 * through the current adverts. The second fetches its list once on opening, and after the last
 * picture it closes and may open the sign-in panel.
 */
#include "data/activities/activitydata_center.h"
#include "data/sign_in/sign_in_logic.h"
#include "engine/scene/field.h"
#include "framework/panels/open.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/AdPanel.h"
#include "panels/SignInPanel.h"
#include "panels/UIAdvActivityPanel.h"
#include "platform/login/start_up_port.h"
#include "shell/web_page.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::small_events {
namespace {

// A picture that leads to a partner's shop, where the edition has one.
class UIADPanel : public PanelOf<panels::AdPanel> {
 public:
  void OnOpen() override { adPic->SetTexture(kPicture); }
  void OnPicClick() {
    const std::string shop = StartUpPort::Get().Setting("partnerShop");
    // Without a shop in the settings the tap merely closes the panel.
    if (!shop.empty()) OpenWebPage(shop);
    ClosePanel();
  }

 private:
  static constexpr int32_t kPicture = 9600001;

  Field<UITextureCtrl> adPic{"adPic"};
};

// What is on, picture by picture. Who has not signed in today does so afterwards.
class AdvActivityPanel : public PanelOf<panels::UIAdvActivityPanel> {
 public:
  void OnOpen() override {
    pictures_ = ActivitydataCenter::AdvertFigures();
    page_ = 0;
    // Show indexes the list without a check, so an empty one has to be turned away here.
    pictures_.empty() ? ClosePanel() : Show();
  }
  void GetNextTexture() {
    // With 3 pictures the first two taps show indexes 1 and 2; the third raises page_ to 3 and
    // closes the panel.
    if (++page_ < pictures_.size()) return Show();
    ClosePanel();
    if (SignInLogic::CanSign()) Open(panels::SignInPanel);
  }

 private:
  void Show() { picture->SetTexture(static_cast<int32_t>(pictures_[page_]->picId)); }

  Field<UITextureCtrl> picture{"picture"};
  std::vector<Shared<AdvFigureBean>> pictures_;
  size_t page_ = 0;
};

const PanelClass<UIADPanel, &UIADPanel::OnPicClick> kPartnerPanel(panels::AdPanel);
const PanelClass<AdvActivityPanel, &AdvActivityPanel::GetNextTexture> kPosterPanel(
    panels::UIAdvActivityPanel);
const PanelSample kPosterSample(panels::UIAdvActivityPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::small_events
