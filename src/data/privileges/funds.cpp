/*
 * Keeps the role-level fund and three tower funds up to date from the server's answers. A show
 * answer rebuilds a fund's milestones from its table and marks the paid ones, an activation
 * changes only the bought flag, and an award marks one milestone of the role-level fund. The
 * shared template helpers store first and publish afterwards, so a listener reads the new state.
 * The role-level fund also has a dot, which is worked out again after each of its answers and when
 * the role changes.
 */
#include "data/privileges/funds.h"

#include "core/lifetime.h"
#include "data/dots/dots.h"
#include "data/lists.h"
#include "data/mirror.h"
#include "data/privileges/month_cards.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data/role/role_follower.h"
#include "data_types/DOUBLETOWERUPFUND_ACTIVE.h"
#include "data_types/DOUBLETOWERUPFUND_SHOW.h"
#include "data_types/GROWTHFUND_ACTIVE.h"
#include "data_types/GROWTHFUND_AWARD.h"
#include "data_types/GROWTHFUND_SHOW.h"
#include "data_types/NEWTOWERUPFUND_ACTIVE.h"
#include "data_types/NEWTOWERUPFUND_SHOW.h"
#include "data_types/TOWERUPFUND_ACTIVE.h"
#include "data_types/TOWERUPFUND_SHOW.h"
#include "enums/red_points.h"
#include "protocol/answers.h"
#include "tables/rows/privileges.h"

namespace game {
namespace {

PerLogin<FundState> growth_fund;
PerLogin<FundState> tower_fund;
PerLogin<NewTowerUpFundControl::Fund> second_tower_fund;
PerLogin<DoubleTowerUpFundControl::Fund> double_tower_fund;

// The records are new and have a null fundRewardInfo, so the caller must match the paid ones
// again. If the table has no row 1, the list is empty.
template <class Row>
FundMilestones MilestonesOf() {
  const auto row = DataCenter<Row>::GetTemplateVO(1, true);
  if (!row) return {};
  FundMilestones milestones;
  for (const auto& [level, diamonds, icon] : row->steps()) {
    FundMilestone& milestone = *milestones.emplace_back(MakeShared<FundMilestone>());
    milestone.lv = level;
    milestone.rewardCount = diamonds;
  }
  return milestones;
}

// Joins two sources: the table says which milestones exist, the message which are paid. The member
// pointer picks the award's level field, which is lv for the role-level fund and towerId for the
// towers. With milestones 10, 20 and 30 and awards for 10 and 20, only 30 keeps a null
// fundRewardInfo.
template <class Row, class Answer, class Award>
void ShowFund(FundState& fund, DataType type, const Shared<Answer>& msg,
              const Shared<List<Shared<Award>>>& awards, int32_t Award::*level) {
  fund.IsActive = msg->isActive;
  fund.growthFundList = MilestonesOf<Row>();
  for (const auto& milestone : fund.growthFundList) {
    milestone->fundRewardInfo = FirstWhere(
        ItemsOf(awards), [&](const Shared<Award>& award) { return (*award).*level == milestone->lv; });
  }
  Publish(type, {msg});
  // This may request the role-level fund, whose answer comes back through here;
  // growth_fund_asked_for keeps that from going round in circles.
  CheckMainCityPrivilegeRP();
}

template <class Row, class Answer>
void ShowTowerFund(FundState& fund, DataType type, const Shared<Answer>& msg) {
  // Set before ShowFund, because that publishes and a listener may read towerId.
  fund.towerId = msg->towerId;
  ShowFund<Row>(fund, type, msg, msg->TowerFundRewardList, &TowerFundRewardInfo::towerId);
}

// Milestones and towerId stay as the last show answer left them.
template <class Answer>
void ActivateFund(FundState& fund, DataType type, const Shared<Answer>& msg) {
  fund.IsActive = msg->isActive;
  Publish(type, {msg});
}

// The message lies outside the FundState fields, so a show answer, which writes only those,
// doesn't lose it. Until it comes, NewTowerFundIsOpen() is false.
void GC_Active_TowerUpFundTwoOpen(const Shared<GC_Active_TowerUpFundTwoOpen_Msg>& msg) {
  second_tower_fund->openMsg = msg;
}

const AnswerHandlers kFundHandlers{GrowthFundDataCenter::GrowthFundShow,
                                   GrowthFundDataCenter::GrowthFundActive,
                                   GrowthFundDataCenter::GrowthFundAward,
                                   TowerUpFundDataCenter::TowerUpFundShow,
                                   TowerUpFundDataCenter::TowerFundActive,
                                   NewTowerUpFundControl::NewTowerUpFundShow,
                                   NewTowerUpFundControl::NewTowerFundActive,
                                   GC_Active_TowerUpFundTwoOpen,
                                   DoubleTowerUpFundControl::DoubleTowerUpFundShow,
                                   DoubleTowerUpFundControl::DoubleTowerFundActive};

// A new role level can make a milestone due without any answer about the fund.
const Registered<RoleFollower> kFundFollowsRole{
    {.updated = [](const RoleInfoBean&) { TouchDots(GrowthFundDataCenter::CheckDot); }}};

}  // namespace

const FundState& GrowthFundDataCenter::State() { return *growth_fund; }

void GrowthFundDataCenter::GrowthFundShow(const Shared<GC_Show_LevelUpFund_Msg>& msg) {
  ShowFund<GrowthFundTemplateVO>(*growth_fund, EmDataType::GROWTHFUND_SHOW, msg, msg->fundRewardList,
                                 &FundRewardInfo::lv);
  TouchDots(CheckDot);
}

void GrowthFundDataCenter::CheckDot() {
  // An empty list or a fund that isn't bought puts the dot out. At role level 25, an unpaid
  // milestone at 20 lights it, but one at 30 doesn't.
  SetDot(EmRedPointType::GrowthFundCanAward,
         growth_fund->IsActive > 0 && std::ranges::any_of(growth_fund->growthFundList, [](const auto& each) {
           return !each->fundRewardInfo && each->lv <= RoleDataCenter::GetLevel();
         }));
}

void GrowthFundDataCenter::GrowthFundActive(const Shared<GC_Active_LevelUpFund_Msg>& msg) {
  ActivateFund(*growth_fund, EmDataType::GROWTHFUND_ACTIVE, msg);
  TouchDots(CheckDot);
}

void GrowthFundDataCenter::GrowthFundAward(const Shared<GC_Award_LevelUpFund_Msg>& msg) {
  const auto milestone =
      FirstWhere(GetGrowthFundList(), [&](const auto& each) { return each->lv == msg->fundRewardInfo->lv; });
  // The list holds shared records, so this changes the stored milestone. If the level isn't
  // listed, as before the first show answer, nothing is marked, but the message is still
  // published.
  if (milestone) milestone->fundRewardInfo = msg->fundRewardInfo;
  TouchDots(CheckDot);
  Publish(EmDataType::GROWTHFUND_AWARD, {msg});
}

const FundState& TowerUpFundDataCenter::State() { return *tower_fund; }

void TowerUpFundDataCenter::TowerUpFundShow(const Shared<GC_Show_TowerUpFund_Msg>& msg) {
  ShowTowerFund<GrowthTowerTemplateVO>(*tower_fund, EmDataType::TOWERUPFUND_SHOW, msg);
}

void TowerUpFundDataCenter::TowerFundActive(const Shared<GC_Active_TowerUpFund_Msg>& msg) {
  ActivateFund(*tower_fund, EmDataType::TOWERUPFUND_ACTIVE, msg);
}

const NewTowerUpFundControl::Fund& NewTowerUpFundControl::State() { return *second_tower_fund; }

void NewTowerUpFundControl::NewTowerUpFundShow(const Shared<GC_Show_TowerUpFundTwo_Msg>& msg) {
  ShowTowerFund<GrowthNewTowerTemplateVO>(*second_tower_fund, EmDataType::NEWTOWERUPFUND_SHOW, msg);
}

void NewTowerUpFundControl::NewTowerFundActive(const Shared<GC_Active_TowerUpFundTwo_Msg>& msg) {
  ActivateFund(*second_tower_fund, EmDataType::NEWTOWERUPFUND_ACTIVE, msg);
}

const DoubleTowerUpFundControl::Fund& DoubleTowerUpFundControl::State() { return *double_tower_fund; }

void DoubleTowerUpFundControl::DoubleTowerUpFundShow(const Shared<GC_Show_TeamClimb_UpFund_Msg>& msg) {
  // Stored first, because ShowTowerFund publishes.
  double_tower_fund->FundMsg = msg;
  ShowTowerFund<GrowtDoubleTowerTemplateVO>(*double_tower_fund, EmDataType::DOUBLETOWERUPFUND_SHOW, msg);
}

void DoubleTowerUpFundControl::DoubleTowerFundActive(const Shared<GC_Active_TeamClimb_UpFund_Msg>& msg) {
  ActivateFund(*double_tower_fund, EmDataType::DOUBLETOWERUPFUND_ACTIVE, msg);
}

}  // namespace game
