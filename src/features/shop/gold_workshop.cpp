/*
 * Offers several ways to get gold, one free after a wait and the others for gems. A table of
 * member pointers tells where each way's amounts, price and remaining uses are found, so the code
 * only distinguishes free from paid. OnOpen hides the contents and asks the server; the answer
 * reaches Refresh, which fills the ways and the timer. After gold is taken the state is asked for
 * again, so the counts shown come from the server and are not reckoned here.
 */
#include "features/shop/gold_workshop.h"

#include "data/dots/server_dots.h"
#include "data/items/cost.h"
#include "data/role/role_data_center.h"
#include "data_types/Show_GoldmetallurgyData.h"
#include "enums/items.h"
#include "enums/red_points.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "protocol/goldmetallurgy.h"
#include "protocol/send.h"
#include "shell/ask.h"
#include "shell/format_number.h"
#include "shell/texts.h"
#include "tables/rows/base.h"
#include "tables/rows/charge.h"
#include "tables/rows/role.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/items/price.h"
#include "widgets/parts/write.h"
#include "widgets/texts/count_down_timer.h"

namespace game::shop {
namespace {

// A way to get gold: where the tables have its numbers. Requests count the ways from 1.
struct Way {
  int32_t PlayerExpTemplateVO::*base;
  int32_t VipPrivilegeTemplateVO::*bonus;     // ten-thousandths
  int32_t constantTemplateVO::*price;         // in gems; null is free
  int32_t GC_Show_Goldmetallurgy_Msg::*left;  // how often it may still be used today; null without a limit
};
// The order is part of the protocol: the entry at index 0 is requested as number 1. Price and left
// must be both null or both set, because GoldWay::Show tests the price alone before it follows
// left.
constexpr Way kWays[] = {
    {&PlayerExpTemplateVO::getGold1, &VipPrivilegeTemplateVO::gold1RewardRatio, nullptr, nullptr},
    {&PlayerExpTemplateVO::getGold2, &VipPrivilegeTemplateVO::gold2RewardRatio,
     &constantTemplateVO::freeGold1Num, &GC_Show_Goldmetallurgy_Msg::domondTimes2},
    {&PlayerExpTemplateVO::getGold3, &VipPrivilegeTemplateVO::gold3RewardRatio,
     &constantTemplateVO::freeGold2Num, &GC_Show_Goldmetallurgy_Msg::domondTimes3}};

int64_t GoldOf(const Way& way) {
  const auto& role = RoleDataCenter::Info();
  const auto level = PlayerExpTemplateVODataCenter::GetTemplateVO(role.lv, true);
  const auto vip = StaticDataCenter::GetVipPrivilegeTemplateVOByVipLv(role.vipLv);
  // Without a row for the level there is no gold to show, while a missing VIP row merely means no
  // bonus. A base of 2000 with a bonus of 1500 ten-thousandths gives 2000 * 11500 / 10000 = 2300.
  return level ? WorkshopGold((*level).*way.base, vip ? (*vip).*way.bonus : 0) : 0;
}

// One of the ways to get gold, with how much it gives and what it costs.
class GoldWay : public Component {
 public:
  // Has to lie between 1 and the number of entries in kWays, since Row subtracts 1 and indexes
  // without a check.
  Field<int> number{"number", 1};

  const Way& Row() const { return kWays[number - 1]; }
  // For paid ways only: the price pointer of the free way is null and must not be followed.
  // Callers test Row().price first.
  Cost Price() const { return {EItemType::Diamond, 0, (*StaticDataCenter::GetConstVO()).*Row().price}; }
  void Show(const GC_Show_Goldmetallurgy_Msg& state) {
    const bool free = !Row().price;
    part::Write(gold, {"+", MUtils::FormatNumber(GoldOf(Row()))});
    // For the free way the bool becomes a count, 1 once the waiting time has passed and 0 before,
    // so both kinds enable the button by the same test below.
    const int32_t times = free ? state.surplusTime.Passed() : state.*Row().left;
    if (!free) {
      take->node().GetComponent<PriceCtrl>()->Show(Price());
      left->SetText(TextOf("GoldWorkshop_Left", times));
    }
    take->SetIsEnabled(times > 0);
  }

 private:
  Field<UILabel> gold{"gold"};
  Field<UILabel> left{"left"};
  Field<UIButton3> take{"take"};
};
const ComponentClass<GoldWay> kWayClass;

// Gold: some for nothing now and then, more for gems.
class UIGoldMetallurgyPanel : public PanelOf<panels::SystemGoldMetallurgyPanel> {
 public:
  void OnOpen() override {
    // Nothing is shown until the first answer has filled the ways; Refresh turns the contents on.
    uiContents->SetActive(false);
    Listen(EmDataType::Show_GoldmetallurgyData, &UIGoldMetallurgyPanel::Refresh);
    AskWith(&UIGoldMetallurgyPanel::Ask);
  }
  KXTask<> OnTakeClick(int32_t number) {
    // Takes the way by its position among the components found, so their order in the panel must
    // follow their numbers. The request below sends the number itself.
    const GoldWay& way = *Ways()[static_cast<size_t>(number - 1)];
    if (way.Row().price) {
      const Cost price = way.Price();
      // A player who cannot pay is stopped here, before the question is asked.
      if (!price.Check()) co_return;
      const auto asking =
          AskForGems(TextOf("GoldWorkshop_Question", MUtils::FormatNumber(GoldOf(way.Row()))), price);
      const bool agreed = co_await asking;
      if (!agreed) co_return;
    }
    const auto taking = Send(GoldmetallurgyCGMessage::CG_Receive_Goldmetallurgy, number);
    co_await taking;
    // Runs after the request has ended, so that the new state includes this purchase. Its answer
    // goes through Refresh like the first one.
    Ask();
  }

 private:
  std::vector<GoldWay*> Ways() const { return node().GetComponentsInChildren<GoldWay>(Inactive::Include); }
  void Ask() { GoldmetallurgyCGMessage::CG_Show_Goldmetallurgy(true); }

  void Refresh(const Shared<GC_Show_Goldmetallurgy_Msg>& state) {
    uiContents->SetActive(true);
    for (GoldWay* way : Ways()) way->Show(*state);
    const bool waits = !state->surplusTime.Passed();
    untilFree->SetActive(waits);
    // The countdown starts only if the free gold still has to be waited for; otherwise its node
    // stays hidden.
    if (waits) timer->StartCountDown(state->surplusTime);
    AskForDotAt(EmRedPointType::GOLDMETALLURGY, state->surplusTime);
  }

  Field<Node> uiContents{"uiContents"};
  Field<Node> untilFree{"untilFree"};
  Field<UICountDownTimer> timer{"timer"};
};
const PanelClass<UIGoldMetallurgyPanel, &UIGoldMetallurgyPanel::OnTakeClick> kWorkshopPanel(
    panels::SystemGoldMetallurgyPanel);

}  // namespace
}  // namespace game::shop
