/*
 * Takes the server's answers about purchases, offers, VIP gifts and red packets. Handlers that
 * keep something write it first and only then publish, check dots or call screens, since those are
 * told that something changed and look up the rest themselves. The red packet handlers keep
 * nothing here: they open a panel or pass a time on to SystemDataCenter. A new handler has to be
 * added to one of the two lists at the end.
 */
#include "data/charge/charge_data_center.h"
#include "data/charge/vip_gift_screen.h"
#include "data/dots/dots.h"
#include "data/login_timers.h"
#include "data/mirror.h"
#include "data/publish.h"
#include "data/role/city_buttons.h"
#include "data/role/role_data_center.h"
#include "data/role/role_screens.h"
#include "data/system/system_data_center.h"
#include "data_types/BESTSELLINFO.h"
#include "data_types/BESTSELLREWARD.h"
#include "data_types/FIRST_RECHARGE_DATA.h"
#include "data_types/FIRST_RECHARGE_DOUBLE_DATA.h"
#include "data_types/OperationNewActivity.h"
#include "enums/red_points.h"
#include "panels/UIRedPacketOpenPanel.h"
#include "panels/UIRedPacketOpenPanel_cash.h"
#include "panels/UIRedPacketResultPanel.h"
#include "protocol/answers.h"
#include "protocol/chargefee.h"
#include "protocol/vip.h"
#include "shell/pop_tips.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"

namespace game {
namespace {

constexpr int32_t kChargeRedPacket = 1;

void GC_Get_SeckillCharge(const Shared<GC_Get_SeckillCharge_Msg>& msg) {
  ChargeDataCenter::State().bestSellData = msg;
  // Only an offer that still runs sets the timer, so an answer whose time has already passed
  // doesn't lead to another request from here.
  if (!msg->surplustime.Passed())  // the next one follows
    AskAtEnd("Bargain", msg->surplustime, [] { ChargeCGMessage::CG_Open_Charge(false); });
  Publish(EmDataType::BESTSELLINFO);
  ResetCityButtons();
}

void GC_Get_SeckillReward(const Shared<GC_Get_SeckillReward_Msg>&) {
  constexpr int32_t kTaken = 3;
  // Changes the stored message in place, which makes IsFitToShowBestSellOpen false before the city
  // buttons are reset. If no offer has come, there is nothing to mark, but the news is still
  // published.
  if (const auto& offer = ChargeDataCenter::State().bestSellData) offer->status = kTaken;
  Publish(EmDataType::BESTSELLREWARD);
  ResetCityButtons();
}

void CheckFirstRechargeDot() {
  const auto& offer = ChargeDataCenter::State().firstRechargeDayInfo;
  // Before the purchase `chargeFirst` is 0, which keeps the dot off whatever `status` says.
  // Without an offer the dot is put out too, not left as it was.
  const bool gift_waits = offer && offer->chargeFirst != 0 && offer->status == 1;
  SetDot(EmRedPointType::FirstRechargeCanGet, gift_waits);
}

void GC_Charge_First_By_Day(const Shared<GC_Charge_First_By_Day_Msg>& msg) {
  ChargeDataCenter::State().firstRechargeDayInfo = msg;
  Publish(EmDataType::FIRST_RECHARGE_DATA, {Value()});
  // CheckFirstRechargeDot takes no argument and reads the state, so the message must have been
  // stored by now.
  TouchDots(CheckFirstRechargeDot);
  ResetCityButtons();
}

void GC_Charge_First_Double(const Shared<GC_Charge_First_Double_Msg>& msg) {
  // This answer replaces the whole list, while GC_Update_Charge_First_Double changes the one entry
  // with the same `chargeId`.
  ChargeDataCenter::State().chargeFirstDouble = ItemsOf(msg->chargeFirstDoubleList);
  Publish(EmDataType::FIRST_RECHARGE_DOUBLE_DATA);
}

void GC_Update_Charge_First_Double(const Shared<GC_Update_Charge_First_Double_Msg>& msg) {
  Upsert(ChargeDataCenter::State().chargeFirstDouble, msg->chargeFirstDouble,
         &ChargeFirstDoubleInfo::chargeId);
  Publish(EmDataType::FIRST_RECHARGE_DOUBLE_DATA);
}

void GC_Charge_Direct(const Shared<GC_Charge_Direct_Msg>&) {
  UIPopTipsManager::PopText(Localization::Get("充值成功"));
  RolePort::Get().OnBuySuccess();
}

void GC_Update_Limit_Package(const Shared<GC_Update_Limit_Package_Msg>& msg) {
  // A message that can't be applied to the role's data is dropped whole, without publishing.
  if (!RoleDataCenter::CanPatch(*msg)) return;
  RoleDataCenter::Info().isLimitActivity = msg->isLimitActivity;
  Publish(EmDataType::OperationNewActivity);
}

// Both answers about the daily gift end here. The flag is set before the call because the screen
// gets no argument and has to read it from the state. Only an `isDraw` of 1 counts as collected.
void TellDailyVipGift(bool collected) {
  ChargeDataCenter::State().hasGetDailyVipGifBag = collected;
  ScreenSlot<VipGiftScreen>::Call(&VipGiftScreen::OnDailyGiftStatusUpdate);
}
void GC_Show_VipDailyGift(const Shared<GC_Show_VipDailyGift_Msg>& msg) { TellDailyVipGift(msg->isDraw == 1); }
void GC_Draw_VipDailyGift(const Shared<GC_Draw_VipDailyGift_Msg>& msg) { TellDailyVipGift(msg->isDraw == 1); }

void GC_Show_ChargeFee(const Shared<GC_Show_ChargeFee_Msg>& msg) { Open(panels::UIRedPacketOpenPanel, msg); }
void GC_Rob_ChargeFee(const Shared<GC_Rob_ChargeFee_Msg>& msg) { Open(panels::UIRedPacketResultPanel, msg); }
// Opens the same panel as GC_Rob_ChargeFee but without a message, so the panel must cope with
// having none.
void GC_Click_Best_ChargeFee(const Shared<GC_Click_Best_ChargeFee_Msg>&) {
  Open(panels::UIRedPacketResultPanel);
}
void GC_FeeRmb_Info(const Shared<GC_FeeRmb_Info_Msg>& msg) {
  Open(panels::UIRedPacketOpenPanel_cash, kChargeRedPacket, msg);
}
void GC_ChargeFee_Time(const Shared<GC_ChargeFee_Time_Msg>& msg) {
  SystemDataCenter::SetworldRedPacketRequestTime(msg->chargeFeeTime);
}

const AnswerHandlers kChargeHandlers{
    GC_Get_SeckillCharge,    GC_Get_SeckillReward,          GC_Charge_First_By_Day,
    GC_Charge_First_Double,  GC_Update_Charge_First_Double, GC_Charge_Direct,
    GC_Update_Limit_Package, GC_Show_VipDailyGift,          GC_Draw_VipDailyGift};
const AnswerHandlers kRedPacketHandlers{GC_Show_ChargeFee, GC_Rob_ChargeFee, GC_Click_Best_ChargeFee,
                                        GC_FeeRmb_Info, GC_ChargeFee_Time};

}  // namespace
}  // namespace game
