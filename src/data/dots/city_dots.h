#pragma once

#include <cstdint>
#include <string_view>

#include "core/deadline.h"

// The dots of the city's buttons and of the role.
namespace game {

struct GC_Arena_History_Msg;

// Lets a dot light once a game day. The role's preference of this name holds the time at which it last did.
struct DailyGate {
  std::string_view preference;

  bool IsOpen() const;
  void Close() const;
  void Close(int64_t server_time) const;
};

bool IsShowRedPoint();    // whether the game shows dots to this player at all
bool IsIOSAuditServer();  // one that a store reviews

// The dots of the shop and of the privileges. Each second one puts its dot out: the player has looked, and
// sees it again on the next day.
void CheckMainCityShopRP();
void CheckMainCityShopCloseRP();
void CheckMainCityPrivilegeRP();
void CheckMainCityPricilegeCloseRP();
// Notes whether this is the first login of a day.
void DispatchNewDayEvent();
void CheckHeadFrame();
void CheckHeadIcon();
void FirstRechargeCanGet();
void NewFunctionOpen(bool isHave);
// A toast, if the new arena rank has unlocked an offer.
void TellOfUnlockedOffer(const GC_Arena_History_Msg& msg);
// Asks for the special-price shop again when it is renewed.
void PriceShopUpdate(Deadline renewed);

// Whether the city's screens show these dots.
bool IsMainUIPanelRedPointActive_Instance();
bool IsMainUIPanelRedPointActive_Activity();
bool IsMainUIPanelRedPointActive_OperationActivity();
bool IsMainUIPanelRedPointActive_Formation();
bool IsSceneUIPanelRedPointActive_OrnamentGrab();

}  // namespace game
