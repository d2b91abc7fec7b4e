/*
 * Shows the gift bags of a membership on five tabs and sends the requests to collect them, one by
 * one or all at once. The table of kinds ties each tab to its bags and texts. A change of tab and
 * an update of the data lead to the same redraw, which reads the selected tab and rebuilds the
 * lines, the marks on the tabs and the state of the common button. Collecting changes nothing on
 * the panel by itself; the new state shows with the next update.
 */
#include <algorithm>

#include "data/hall/blue_diamond.h"
#include "data/role/role_data_center.h"
#include "data_types/BlueDiamondDataUpdate.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/BlueDiamondGiftBagPanel.h"
#include "platform/hall/qq_game_hall_sdk.h"
#include "shell/toast.h"
#include "tables/rows/hall.h"
#include "widgets/buttons/tabs.h"
#include "widgets/items/reward_list.h"

namespace game::hall {
namespace {

using Gifts = BlueDiamondPrivileDataCenter;

// A tab of the panel, in the order of its tabs.
struct Kind {
  // A function and not the bags themselves, so that each redraw reads the current data.
  const Gifts::Bags& (*bags)();
  std::string_view title;               // takes the level of the membership or the player
  std::string_view about = "QQtips25";  // who gets them
};
// The place in this table is the number of the tab. A new kind needs a tab and an entry in `news`
// at the same place, as the redraw goes through all kinds.
constexpr Kind kKinds[] = {{Gifts::GuideGiftbagData, "Hall_Welcome"},
                           {Gifts::GrowthGiftbagData, "Hall_PlayerLevel"},
                           {Gifts::DailyGiftbagData, "Hall_BlueLevel"},
                           {Gifts::LuxuryDailyGiftbagData, "Hall_Luxury", "QQtips17"},
                           {Gifts::AnnuityDailyGiftbagData, "Hall_Yearly", "QQtips18"}};

// Gifts for members of the game hall, the portal of one publisher. Its membership is called the blue diamond.
class UIBlueDiamondPrivilegePanel : public PanelOf<panels::BlueDiamondGiftBagPanel> {
 public:
  void OnOpen() override {
    // Without the hall's SDK there is nothing that could take the payment, so the button is
    // hidden.
    openBdBtn->SetActive(QQGameHallSDK::Instance() != nullptr);
    tabs->OnTabSelected = {this, &UIBlueDiamondPrivilegePanel::OnTabSelected};
    rewards->onCollect = {this, &UIBlueDiamondPrivilegePanel::Collect};
    tabs->SelectTab(0);
    Watch(EmDataType::BlueDiamondDataUpdate, &UIBlueDiamondPrivilegePanel::BlueDiamondDataUpdate);
    AskWith(&UIBlueDiamondPrivilegePanel::Ask);
  }

  void OnClickOneKeyBtn() { Gifts::RequestOneKeyFetchReward(); }
  void OnClickOpenBdBtn() {
    if (const auto hall = QQGameHallSDK::Instance()) hall->PayBlueVip();
  }

 private:
  void Ask() { Gifts::RequestShowBlueDiamondInfo(); }
  // Needs no request, since the data for all tabs is already held.
  void OnTabSelected(int) { BlueDiamondDataUpdate(); }

  void BlueDiamondDataUpdate() {
    // Keeps the index inside the table if no valid tab is selected: -1 becomes 0, and 7 becomes 4.
    const Kind& kind = kKinds[std::clamp(tabs->curSelect(), 0, static_cast<int>(std::size(kKinds)) - 1)];
    about->SetText(TextOf(kind.about));
    std::vector<RewardLine> lines;
    for (const auto& bag : kind.bags()) {
      const auto state = bag->bag_State;
      // The id of the bag's template, with which Collect() finds the row again.
      lines.push_back({.id = bag->bag_TempData->id,
                       .title = TextOf(kind.title, bag->GetReceiveLv()),
                       .rewards = bag->GetRewards(),
                       .state = RewardLine::StateOf(state == BD_GIFTBAG_STATUS::RECEIVE,
                                                    state == BD_GIFTBAG_STATUS::RECEIVED)});
    }
    rewards->Show(std::move(lines));
    // Bags can be ready without a membership. The marks and the common button therefore ask for
    // both.
    const bool member = Gifts::SelfBlueDiamondInfo().IsHaveBlueDianmod();
    const bool waits = member && Gifts::IsHaveGiftbagReward();
    // Goes through all tabs, not just the open one, so that the player sees where else a gift is
    // ready.
    for (size_t tab = 0; tab < std::size(kKinds); ++tab) {
      const auto is_ready = [](const auto& bag) { return bag->bag_State == BD_GIFTBAG_STATUS::RECEIVE; };
      news.at(tab)->SetActive(member && std::ranges::any_of(kKinds[tab].bags(), is_ready));
    }
    oneKeyBtn->SetIsEnabled(waits);
    // Three cases: a member with gifts to collect, a member with none, and a player without
    // membership.
    oneKeyBtn->label->SetText(TextOf(waits ? "QQtips21" : member ? "QQtips20" : "QQtips19"));
  }

  // A line may look collectable to a player who is no member, as its state comes from the bag
  // alone. He gets a message here and no request is sent.
  void Collect(const RewardLine& line) {
    const RoleInfoBean& role = RoleDataCenter::Info();
    const auto membership = Gifts::GetBlueDiamondShowIconIds(role.showBuleVipState, role.showBuleVipLevel);
    if (!membership.IsHaveBlueDianmod()) return Toast("QQtips25");
    // The request needs the type of reward besides the id, and the line carries only the id.
    const auto row = qqPrivilegeTemplateVODataCenter::GetTemplateVO(line.id, true);
    Gifts::RequestFetchBlueDiamondReward(row->rewardType, row->id);
  }

  Field<UITabCtrl> tabs{"kinds"};
  Field<std::vector<Ref<Node>>> news{"news"};  // on the tabs
  Field<UILabel> about{"about"};
  Field<RewardList> rewards{"rewards"};
  Field<UIButton3> oneKeyBtn{"oneKeyBtn"};
  Field<Node> openBdBtn{"openBdBtn"};
};
const PanelClass<UIBlueDiamondPrivilegePanel, &UIBlueDiamondPrivilegePanel::OnClickOneKeyBtn,
                 &UIBlueDiamondPrivilegePanel::OnClickOpenBdBtn>
    kBluePanel(panels::BlueDiamondGiftBagPanel);
const PanelSample kBlueSample(panels::BlueDiamondGiftBagPanel, {.player = "reveller"});

}  // namespace
}  // namespace game::hall
