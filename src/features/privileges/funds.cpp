/*
 * Shows a fund that is bought once and pays gems at milestones, with one component for four funds.
 * What differs between them stands in a constant table of function pointers, where the component
 * finds its entry by its function id. It sends the fund's request, redraws when the fund's store
 * or the role has news, and builds one reward line per milestone. Only the growth fund is
 * collected by hand; there the line's id carries the level back to the request.
 */
#include "data/privileges/funds.h"

#include <algorithm>

#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data_types/DOUBLETOWERUPFUND_ACTIVE.h"
#include "data_types/DOUBLETOWERUPFUND_SHOW.h"
#include "data_types/GROWTHFUND_ACTIVE.h"
#include "data_types/GROWTHFUND_AWARD.h"
#include "data_types/GROWTHFUND_SHOW.h"
#include "data_types/NEWTOWERUPFUND_ACTIVE.h"
#include "data_types/NEWTOWERUPFUND_SHOW.h"
#include "data_types/PLAYERINFO.h"
#include "data_types/TOWERUPFUND_ACTIVE.h"
#include "data_types/TOWERUPFUND_SHOW.h"
#include "engine/scene/component_class.h"
#include "enums/functions.h"
#include "enums/items.h"
#include "features/charge/public/sales.h"
#include "features/privileges/public/privilege_ctrl.h"
#include "panels/UIRechargePanel.h"
#include "shell/toast.h"
#include "tables/rows/charge.h"
#include "tables/rows/privileges.h"
#include "tables/rows/twin_towers.h"
#include "widgets/items/pack_list.h"
#include "widgets/items/reward_list.h"
#include "widgets/parts/show_text.h"

namespace game::privileges {
namespace {

// What a fund's table says of it.
struct FundRow {
  int32_t status = 0;  // the id of the product that opens it
  int32_t vip = 0;     // the lowest VIP level that may buy it
  int64_t total = 0;   // gems of all milestones
};
template <class Row>
FundRow RowOf() {
  // Row 1 describes the whole fund. Without it the result is all zeros, which means no VIP limit
  // and a total of 0.
  const auto row = DataCenter<Row>::GetTemplateVO(1, true);
  if (!row) return {};
  FundRow fund{row->statusID, row->vipLv};
  for (const auto& [level, gems, icon] : row->steps()) fund.total += gems;
  return fund;
}

int32_t RoleLevel() { return RoleDataCenter::GetLevel(); }
std::string LevelText(int32_t level) { return TextOf("GrowthFund_reward_lv", level); }
// A tower tells the floor on which the player stands.
template <class Fund>
int32_t FloorsPassed() {
  // The floor he stands on is not passed yet: towerId 5 gives 4. Both 0 and 1 give 0, as max keeps
  // the count from going below zero.
  return std::max(0, Fund::State().towerId - 1);
}
std::string FloorText(int32_t floor) { return TextOf("TowerGrowthTips3", floor); }
int32_t DoubleFloorsPassed() {
  const auto& fund = DoubleTowerUpFundControl::State();
  const auto tower = DoubleClimbTowerDataCenter::GetConstantTemplate();
  // On the last floor towerId alone cannot tell whether that floor is done, so isPlayer decides:
  // with maxImum 60 and towerId 60 the result is 60 if isPlayer is 1, else 59.
  const bool passed_last =
      fund.FundMsg && fund.FundMsg->isPlayer == 1 && tower && fund.towerId == tower->maxImum;
  return passed_last ? fund.towerId : FloorsPassed<DoubleTowerUpFundControl>();
}
std::string DoubleFloorText(int32_t floor) {
  return TextOf("doubleTower57", DoubleClimbTowerDataCenter::GetChapterLevelName(floor));
}

// A fund is bought once, and pays for each level or floor that the player reaches.
struct Fund {
  EmFunctionID function;
  // A fund with only two kinds leaves the last as DataType{}, which OnEnable skips.
  DataType news[3];  // what its store publishes
  void (*ask)();
  FundRow (*row)();
  const FundState& (*state)();
  int32_t (*reached)();                // the player's level, or the floors that he has passed
  std::string (*goal)(int32_t);        // the title of such a milestone
  void (*collect)(int32_t) = nullptr;  // null: it pays by itself
};
template <class Store>
const FundState& StateOf() {
  // Gives each store's State() the same function type, so that its address fits into Fund::state.
  return Store::State();
}

using namespace EmDataType;
// The lambdas capture nothing, so they turn into plain function pointers and the table can be
// constexpr. A new fund needs an entry here before a component may carry its function, as fund()
// relies on finding one.
constexpr Fund kFunds[] = {
    {.function = EmFunctionID::GrowthFund,
     .news = {GROWTHFUND_SHOW, GROWTHFUND_ACTIVE, GROWTHFUND_AWARD},
     .ask = [] { LevelupfundCGMessage::CG_Show_LevelUpFund(true); },
     .row = RowOf<GrowthFundTemplateVO>,
     .state = StateOf<GrowthFundDataCenter>,
     .reached = RoleLevel,
     .goal = LevelText,
     .collect = [](int32_t level) { LevelupfundCGMessage::CG_Award_LevelUpFund(level, true); }},
    {.function = EmFunctionID::ClimbTowerFund,
     .news = {TOWERUPFUND_SHOW, TOWERUPFUND_ACTIVE},
     .ask = [] { TowerupfundCGMessage::CG_Show_TowerUpFund(true); },
     .row = RowOf<GrowthTowerTemplateVO>,
     .state = StateOf<TowerUpFundDataCenter>,
     .reached = FloorsPassed<TowerUpFundDataCenter>,
     .goal = FloorText},
    {.function = EmFunctionID::NewClimbTowerFund,
     .news = {NEWTOWERUPFUND_SHOW, NEWTOWERUPFUND_ACTIVE},
     .ask = [] { TowerupfundCGMessage::CG_Show_TowerUpFundTwo(true); },
     .row = RowOf<GrowthNewTowerTemplateVO>,
     .state = StateOf<NewTowerUpFundControl>,
     .reached = FloorsPassed<NewTowerUpFundControl>,
     .goal = FloorText},
    {.function = EmFunctionID::DoubleClimbTowerFund,
     .news = {DOUBLETOWERUPFUND_SHOW, DOUBLETOWERUPFUND_ACTIVE},
     .ask = [] { TowerupfundCGMessage::CG_Show_TeamClimb_UpFund(true); },
     .row = RowOf<GrowtDoubleTowerTemplateVO>,
     .state = StateOf<DoubleTowerUpFundControl>,
     .reached = DoubleFloorsPassed,
     .goal = DoubleFloorText}};

// A fund is bought once, and pays gems at milestones. Which one it is, its function says.
class PrivilegeCtrl_Fund : public PrivilegeCtrlBase {
 public:
  void OnEnable() override {
    rewards->onCollect = {this, &PrivilegeCtrl_Fund::Collect};
    for (const DataType type : fund().news) {
      if (type != DataType{}) Watch(type, &PrivilegeCtrl_Fund::Redraw);
    }
    // The VIP level decides whether the buy button or the limit is shown, and it comes from the
    // role, not from the fund's store.
    Watch(PLAYERINFO, &PrivilegeCtrl_Fund::Redraw);
    AskWith(&PrivilegeCtrl_Fund::Ask);
  }

  void OnBuyBtnClick() {
    const FundRow row = fund().row();
    // The limit itself is enough: 3 turns away VIP 2 and lets VIP 3 buy, the same bound as may_buy
    // in Redraw.
    if (RoleDataCenter::Info().vipLv < row.vip) return Toast("GrowthFund_vip_less");
    charge::Buy(ChargeDataCenter::GetChargeTemplateVOByStatus(row.status));
  }

 private:
  const Fund& fund() const {
    return *std::ranges::find(kFunds, EmFunctionID{int{function}}, &Fund::function);
  }
  void Ask() { fund().ask(); }
  // Only a fund with a collect function may get here. LineOf keeps to that by never treating a
  // milestone as waiting when collect is null.
  void Collect(const RewardLine& line) { fund().collect(line.id); }

  void Redraw() {
    const FundRow row = fund().row();
    const FundState& state = fund().state();
    totalAwards->SetText(Format("{0:N0}", row.total));
    const bool may_buy = RoleDataCenter::Info().vipLv >= row.vip;
    part::ShowText(limitVipLab, {may_buy ? "" : TextOf("growth_vip_limit", row.vip)});
    recharge->SetActive(!may_buy);
    buyBtn->node().SetActive(may_buy);
    // An empty list keeps the button disabled even if IsActive is 0, so nobody can buy before the
    // milestones have arrived.
    const bool is_known = !state.growthFundList.empty();
    buyBtn->SetIsEnabled(is_known && state.IsActive == 0);
    if (const auto product = ChargeDataCenter::GetChargeTemplateVOByStatus(row.status)) {
      buyBtn->label->SetText(state.IsActive == 0 ? PriceOf(product) : TextOf("Fund_Bought"));
      vipExpLab->SetText(TextOf("VIP_VipAddExp", product->getVIPExp));
    }
    std::vector<RewardLine> lines;
    for (const auto& milestone : state.growthFundList) lines.push_back(LineOf(*milestone, state));
    rewards->Show(std::move(lines));
  }
  RewardLine LineOf(const FundMilestone& milestone, const FundState& state) const {
    const int32_t reached = fund().reached();
    // A growth fund milestone of level 30 waits once the player is at 30 or above. Before the
    // purchase StateOf is not asked at all and the line is merely Shown, whatever has been
    // reached.
    const bool bought = state.IsActive > 0, waits = fund().collect && reached >= milestone.lv;
    return {.id = milestone.lv,
            .title = fund().goal(milestone.lv),
            .rewards = {{EItemType::ActivityDiamond, 0, milestone.rewardCount}},
            .state =
                bought ? RewardLine::StateOf(waits, milestone.fundRewardInfo != nullptr) : RewardState::Shown,
            .have = reached,
            .need = milestone.lv};
  }

  Field<UILabel> totalAwards{"totalAwards"};
  Field<RewardList> rewards{"rewards"};
  Field<UILabel> limitVipLab{"limitVipLab"};
  Field<Node> recharge{"recharge"};
  Field<UILabel> vipExpLab{"vipExpLab"};
  Field<UIButton3> buyBtn{"buyBtn"};
};
const ComponentClass<PrivilegeCtrl_Fund, &PrivilegeCtrl_Fund::OnBuyBtnClick> kFundClass;

}  // namespace
}  // namespace game::privileges
