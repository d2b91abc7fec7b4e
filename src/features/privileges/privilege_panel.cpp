/*
 * Pages through the privilege parts in its layout, showing one at a time with dots and a pager.
 * Opening collects the parts, drops those whose function is closed and starts at the first. Each
 * turn of the pager comes back to CenterOnIndex, which brings pages, dots and pager to the same
 * index.
 */
#include <algorithm>

#include "data/privileges/month_cards.h"
#include "engine/scene/field.h"
#include "features/privileges/public/privilege_ctrl.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/PrivilegePanel.h"
#include "platform/analytics.h"
#include "widgets/buttons/page_dots.h"
#include "widgets/buttons/pager.h"

namespace game::privileges {
namespace {

// Cards and funds, one at a time.
class PrivilegePanel : public PanelOf<panels::PrivilegePanel> {
 public:
  void OnOpen() override {
    pages_ = node().GetComponentsInChildren<PrivilegeCtrlBase>(Inactive::Include);
    // Hidden before the list is thinned out, since dropped pages are not touched again and would
    // stay visible.
    for (PrivilegeCtrlBase* page : pages_) page->node().SetActive(false);
    std::erase_if(pages_, [](const PrivilegeCtrlBase* page) {
      return page->function != 0 && !IsPrivilegeOpen(page->function);
    });
    pager->onTurn = {this, &PrivilegePanel::CenterOnIndex};
    CenterOnIndex(0);
  }
  void OnClose() override { CheckMainCityPricilegeCloseRP(); }

 private:
  void CenterOnIndex(int shown) {
    std::vector<int64_t> keys;
    for (size_t i = 0; i < pages_.size(); ++i) {
      keys.push_back(static_cast<int64_t>(i));
      pages_[i]->node().SetActive(static_cast<int>(i) == shown);
    }
    dots->Show(static_cast<int32_t>(keys.size()), shown);
    pager->Show(std::move(keys), shown);
    // Needs at least one page in the list. A page with a logSpot is reported each time it is
    // shown, also on opening.
    if (const int spot = pages_[static_cast<size_t>(shown)]->logSpot)
      Analytics::Get().SendAnalyticsEvt(PublisherEvent{spot});
  }

  Field<Pager> pager{"pager"};
  Field<PageDots> dots{"pageDots"};
  std::vector<PrivilegeCtrlBase*> pages_;
};
const PanelClass<PrivilegePanel> kPrivilegePanel(panels::PrivilegePanel);
const PanelSample kPrivilegeSample(panels::PrivilegePanel, {.player = "veteran"});

}  // namespace
}  // namespace game::privileges
