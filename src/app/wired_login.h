/*
 * Declares the login's port to the start-up, which works on a StartupMachine owned elsewhere.
 */
#pragma once

#include "platform/login/start_up_port.h"

namespace game {

class StartupMachine;

// Lets the login reach the start-up.
class WiredStartUp : public StartUpPort {
 public:
  explicit WiredStartUp(StartupMachine& startup) : startup_(startup) {}

  StartUpInfo Info() override;
  std::string Setting(std::string_view key) override;
  void RefreshServerInfos(Callback<bool> done) override;
  void RequestGameServer() override;
  void ChangeCenterServ(const std::string& address) override;
  void StartSplash() override;
  void BeginDownload(const std::set<std::string>& first) override;
  HttpFields EncryptQuery(std::string& url) override;

 private:
  // Has to outlive this object.
  StartupMachine& startup_;
  // Raised by each refresh; a request keeps its own number, and only the newest one's answer is
  // used.
  int newest_refresh_ = 0;
};

}  // namespace game
