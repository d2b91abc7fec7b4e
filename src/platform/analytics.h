#pragma once

#include <cstdint>
#include <map>
#include <string>
#include <string_view>

#include "engine/base/port.h"

namespace game {

struct ChargeTemplateVO;

// The numbers by which a publisher's analytics know the steps of the login and of play.
enum class PublisherEvent : int32_t {
  Splash = 1,
  FirstLoginScreen = 2,
  Started = 3,
  DataLoaded = 4,
  SdkLogin = 5,
  LoginSceneLoads = 7,
  LoginScreen = 8,
  NoticeShown = 9,
  NoticeClosed = 10,
  UserCenter = 11,
  NoticeOpenedByPlayer = 13,
  NoticeClosedByPlayer = 14,
  LoginChecked = 15,
  CampaignMap = 16,
  RoleCreated = 17,
  SdkLoggedOut = 18,
  VipChanged = 19,
  IdleRewards = 20,
  RecruitedOnce = 22,
  RecruitedTen = 23,
  Renamed = 26,
  OnlineRewardClaimed = 27,
  BattleEntered = 28,
  BattleLeft = 29,
  PaidOrder350 = 138,  // of the product 350, and of 530
  PaidOrder530 = 221
};

enum class PublisherLog : int32_t {
  BeginArea = 201,
  EndAmerica = 202,
  EndEurope = 203,
  BeginLogin = 501,
  EndLogin = 502,
  CustumEnterArea = 702,
  BeginnerGuide = 901
};

// Where an edition reports what the player does.
class Analytics : public Port<Analytics> {
 public:
  using Properties = std::map<std::string, std::string>;

  virtual void Track(std::string_view /*event*/, Properties) {}
  virtual void Login(std::string_view /*accountId*/) {}
  virtual void Logout() {}
  virtual std::string GetDistinctId() { return {}; }
  virtual void SendAnalyticsEvt(PublisherEvent) {}
  virtual void SendAnalyticsLogin() {}                                          // the event "custom6/login"
  virtual void ChangePlayerLevel(int32_t /*newlevel*/, int32_t /*upgrade*/) {}  // the event "level_upgrade"
  virtual void ChangePlayerName(std::string_view /*playerName*/) {}
  virtual void StartFight(int32_t /*stage*/) {}                // the event "fight_start"
  virtual void EndFight(int32_t /*stage*/, bool /*isWin*/) {}  // the event "fight_done"
  // The edition picks its milestones among these.
  virtual void SendAnalyticsLevel(int32_t /*lv*/) {}
  virtual void SendAnalyticsHeroStar(int32_t /*star*/) {}
  virtual void EventRegister(std::string_view /*channel*/) {}
  // A reply of the game server has taken longer than the constants allow.
  virtual void SendNetMessageLog(int16_t /*serialID*/, int16_t /*messageID*/, int /*sendTimes*/,
                                 int64_t /*milliseconds*/) {}
  virtual void SendGameLog(PublisherLog, std::string_view /*activity*/) {}
  virtual void CommondUILog(std::string_view /*panel*/, bool /*isOpen*/) {}
  // An order goes to the SDK; the payment is reported, with its order if that is known.
  virtual void SaveRevenue(const ChargeTemplateVO&) {}
  virtual void SendRevenue(int64_t /*order*/) {}
};

}  // namespace game
