#pragma once

#include <nlohmann/json_fwd.hpp>

#include "platform/editions/edition_platform.h"
#include "platform/hall/blue_diamond.h"
#include "platform/hall/web_socket.h"

namespace game {

// The edition that a game hall starts on the player's desktop. The hall names the player on the command line,
// and takes payments through a socket on the same machine. Nothing that is logged here may hold a key.
class QQGameHallSDK : public EditionPlatform {
 public:
  static constexpr std::string_view APPID = "7309441529", PF = "qqgame";

  using EditionPlatform::EditionPlatform;
  static Ptr<QQGameHallSDK> Instance();  // null in other editions

  void pxPlatformInit() override;
  void Init(std::span<const std::string> commandLineArgs);  // without the program's path

  bool PlatformLoginDirectly() const override { return true; }
  bool IsNeedRegistUser() const override { return false; }
  void pxPlatformLogin() override;
  std::optional<std::string> PlatformCustomLoginUrl(std::span<const std::string> args) override;
  void OnLoginAccepted() override { SendBluevipInfoRequest(false); }
  std::string UIN() const override { return openid_; }
  void pxSaveRoleInfo() override;
  void pxPlatformExit() override { socket_.reset(); }

  bool BlocksWhileCharging() const override { return false; }
  std::optional<std::string> PlatformCustomOrderIdUrl(const ChargeTemplateVO& chargeTemp) override;
  std::optional<OrderId> ParseOrderId(const std::string& response) const override;  // "order&address"
  bool pxPlatformPayRMB(const std::string& url, const ChargeTemplateVO&) override;

  void PayBlueVip();
  void PayYearVip();
  void PayBlueVipRenewal();
  std::optional<BlueDiamondInfo> bdInfo;

 private:
  void ConnectQQGame();
  void Update();
  void RenewOpenKeyTime();
  void SendBluevipInfoRequest(bool is_renew);
  bool SendMessageToHall(std::string_view cmd, nlohmann::ordered_json parameters);

  std::string openid_, key_, pfkey_;
  int32_t port_ = 0;
  std::unique_ptr<WebSocket> socket_;
};

}  // namespace game
