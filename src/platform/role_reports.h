#pragma once

#include "data/role/role_screens.h"

namespace game {

// Reports to the login and the edition what becomes of the role, and knows its server from them.
class RoleReports : public RolePort {
 public:
  int32_t ServerId() override;
  int32_t ServerNumber(int32_t serverId) override;
  std::string AppId() override;

  void RoleLoaded() override;
  void FunctionsLoaded() override;
  void DownloadContentFor(int32_t roleLevel) override;
  void RoleUpdated(int32_t oldLevel, bool vipChanged) override;
  void Renamed(const std::string& name) override;
  void HeroStarChanged(int32_t star) override;
  void AccountBound() override;
  void EnteredGame(bool isNewUser) override;
  void IdleRewardsRequested() override;
  void OnlineRewardClaimed() override;
  void SDKRecharge(const ChargeTemplateVO& row) override;
  void OnBuySuccess() override;
};

}  // namespace game
