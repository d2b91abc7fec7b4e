/*
 * Shows the gift for a returning player and sends the request to collect it. Both the list of
 * awards and the button read the offer from the activity store, so the panel holds no copy of its
 * own.
 */
#include "data/activities/activity_state.h"
#include "data/activities/activity_store.h"
#include "data/activities/level_offers.h"
#include "data/items/rewards.h"
#include "enums/items.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/OperationComebackRolePanel.h"
#include "protocol/activity.h"
#include "widgets/items/award_grid.h"

namespace game::offers {
namespace {

// A gift for somebody who was away for long. The city opens it, and the store closes it.
class UIOperationComebackRolePanel : public PanelOf<panels::OperationComebackRolePanel> {
 public:
  void OnOpen() override {
    // The store may hold no offer, in which case the grid is left unfilled.
    if (Offer()) awardGridCtrl->ShowAwards(Offer()->bean->list);
  }
  void OnGetAwardClicked() {
    if (Offer()) ActivityCGMessage::CG_Comeback_Role(Offer()->bean->id, true);
  }

 private:
  // Read anew at each use, so a press sends the id of the offer that is in the store at that
  // moment.
  static const Shared<GC_Comeback_Role_Msg>& Offer() { return ActivityStore::State().comebackRoleMsg; }

  Field<AwardGridCtrl> awardGridCtrl{"awards"};
};
const PanelClass<UIOperationComebackRolePanel, &UIOperationComebackRolePanel::OnGetAwardClicked>
    kComebackPanel(panels::OperationComebackRolePanel);
const PanelSample kComebackSample(
    panels::OperationComebackRolePanel, {.before = [] {
      const auto offer = MakeShared<GC_Comeback_Role_Msg>();
      // The sample builds an offer with one reward of 300 gems and passes it to the ordinary
      // receiving function before the panel is shown.
      offer->bean->list->push_back(MakeRewardData({EItemType::Diamond, 0, 300}));
      LevelOffers::ReceiveComebackRole(offer);
    }});

}  // namespace
}  // namespace game::offers
