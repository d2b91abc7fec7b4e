#pragma once

#include <string>

#include "platform/analytics.h"

namespace game {

// Puts together what the publishers want to know of play. No service receives it yet: it is written to the
// log's channel "T", and the game logs also go to the phone's side. A failure here never reaches the game.
class PublisherAnalytics : public Analytics {
 public:
  void Track(std::string_view event, Properties properties) override;
  void Login(std::string_view accountId) override;
  void Logout() override;
  std::string GetDistinctId() override;  // made at the first start, and kept

  void SendAnalyticsEvt(PublisherEvent event) override;
  void SendAnalyticsLogin() override { SendAnalyticsLog("custom6/login"); }
  void ChangePlayerLevel(int32_t newlevel, int32_t upgrade) override;
  void ChangePlayerName(std::string_view playerName) override;
  void StartFight(int32_t stage) override;
  void EndFight(int32_t stage, bool isWin) override;
  void SendAnalyticsLevel(int32_t lv) override;
  void SendAnalyticsHeroStar(int32_t star) override;
  void EventRegister(std::string_view channel) override;
  void SaveRevenue(const ChargeTemplateVO& charge) override;
  void SendRevenue(int64_t order) override;

  void SendGameLog(PublisherLog log, std::string_view activity) override;
  void SendNetMessageLog(int16_t serialID, int16_t messageID, int sendTimes, int64_t milliseconds) override;
  void CommondUILog(std::string_view panel, bool isOpen) override;

  // Those of other publishers' activities are not wanted.
  static bool IsWanted(int32_t event);

 protected:
  virtual void Report(std::string_view event, Properties properties);  // where a service would be called

 private:
  void SendAnalyticsLog(std::string_view logKey, Properties args = {});
  void PackAndSendRevenueLog(std::string_view status, int64_t order);
  void SendToPhone(const std::string& id, const std::string& activity, const std::string& name);

  Ptr<const ChargeTemplateVO> charge_;  // what the SDK was last asked to sell
  bool phone_listens_ = true;           // until a game log fails: only one publisher's phones take them
};

}  // namespace game
