/*
 * Changes what the player owns or may still claim, so that panels can be looked at in another
 * state. UseUpWhatIsFree walks a table of screens and sends the requests of each while it is open.
 * ChangePurse and UseUpItems work on the client's own role and bag data, while RaiseLevels has the
 * server give the gains and then asks for a refresh.
 */
#include "panels/supplies.h"

#include <string_view>
#include <utility>

#include "app/server_process.h"
#include "data/bag/bag_data_center.h"
#include "data/publish.h"
#include "data/role/role_data_center.h"
#include "data_types/ITEM_IN_SLOT.h"
#include "enums/items.h"
#include "panels/BagPanel.h"
#include "panels/ClimbEntercePanel.h"
#include "panels/EquipmentTalentPanel.h"
#include "panels/ImpressPanel.h"
#include "panels/RecruitPanel.h"
#include "panels/RoulettePanel.h"
#include "panels/SignInPanel.h"
#include "panels/StrengthRaise.h"
#include "panels/SystemGoldMetallurgyPanel.h"
#include "panels/TreasureUIPanel.h"
#include "panels/UITaskNewPanel.h"
#include "protocol/equiptalent.h"
#include "protocol/goldmetallurgy.h"
#include "protocol/impress.h"
#include "protocol/lottery.h"
#include "protocol/pantheon.h"
#include "protocol/physical.h"
#include "protocol/recruit.h"
#include "protocol/role.h"
#include "protocol/sign_in.h"
#include "protocol/system.h"
#include "protocol/task.h"
#include "protocol/tower.h"
#include "protocol/turntable.h"
#include "protocol/war.h"
#include "support/running_game.h"

namespace game {
namespace {

// With its screen open, as its answer may be meant for that.
struct FreeThing {
  std::string_view panel;
  void (*act)();
};
// The lambdas capture nothing, so each converts to the plain function pointer in FreeThing; a
// capture would not compile.
const FreeThing kFreeThings[] = {
    {panels::RecruitPanel,
     [] {
       for (const int32_t kind : {1, 2, 3}) RecruitCGMessage::CG_Hero_Recruit(kind, 1, 1, 0, 0);
     }},
    {panels::TreasureUIPanel, [] { LotteryCGMessage::CG_Lottery(1, 1); }},
    {panels::SystemGoldMetallurgyPanel, [] { GoldmetallurgyCGMessage::CG_Receive_Goldmetallurgy(1); }},
    {panels::StrengthRaise, [] { PhysicalCGMessage::CG_Free_Add_Physical(); }},
    {panels::SignInPanel, [] { SignInCGMessage::CG_SignIn(1); }},
    {panels::ImpressPanel, [] { ImpressCGMessage::CG_Worship(); }},
    {panels::RoulettePanel, [] { TurntableCGMessage::CG_Play_TurnTable(1); }},
    {panels::EquipmentTalentPanel, [] { EquiptalentCGMessage::CG_Study_Talent(1102, 0); }},
    {panels::ClimbEntercePanel, [] { TowerCGMessage::CG_Tower_RewardReceive(); }},
    {panels::UITaskNewPanel,
     [] {
       for (const int32_t kind : {1, 2, 3}) TaskCGMessage::CG_OneKeyGetTaskAward(kind);
     }},
    {panels::BagPanel,
     [] {
       PantheonCGMessage::CG_Draw_Part(1);
       for (const int32_t kind : {0, 1}) WarCGMessage::CG_Get_On_Hook_Reward(kind);
     }},
};

}  // namespace

void UseUpWhatIsFree(RunningGame& game, const std::function<void()>& clear_sight) {
  for (const FreeThing& thing : kFreeThings) {
    game.Open(thing.panel);
    // The screen gets a second before the request goes out. The longer wait after Settle gives
    // what the answer brings up time to appear, before clear_sight looks for it.
    game.Pass(1);
    thing.act();
    game.Settle();
    game.Pass(3);
    clear_sight();
  }
}

Shared<RoleResBean> ChangePurse(const Shared<RoleResBean>& purse) {
  // Read before the update, since the same field is to hold the new purse afterwards.
  const Shared<RoleResBean> before = RoleDataCenter::State().roleInfoData->roleResBean;
  GC_Update_RoleRes_Msg answer;
  answer.roleResBean = purse;
  // Goes in as a server message would, without a request to the server.
  RoleDataCenter::UpdataRoleResourceMsg(answer);
  return before;
}

void RaiseLevels(ServerProcess& server) {
  constexpr std::pair<EItemType, int> kGains[] = {{EItemType::PlayerExp, 250'000},
                                                  {EItemType::vipnumber, 40'000}};
  // Two requests, with the counts written plainly as count=250000 and count=40000.
  for (const auto& [kind, count] : kGains)
    server.Get(Join("/test/give?kind=", static_cast<int32_t>(kind), "&id=0&count=", count));
  SystemCGMessage::CG_Update_Refresh();  // brings it
}

void UseUpItems() {
  for (const auto& item : BagDataCenter::GetItemsInBag()) item->itemBagInfo->count = 1;
  // Published once after the loop, so that listeners find every count already changed.
  Publish(EmDataType::ITEM_IN_SLOT);
}

}  // namespace game
