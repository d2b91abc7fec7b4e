#pragma once

#include <cstdint>
#include <set>
#include <string>
#include <string_view>

#include "engine/base/port.h"
#include "engine/base/signal.h"
#include "engine/http.h"

namespace game {

// What the settings file and the centre server have given the start-up.
struct StartUpInfo {
  std::string loginServerInfo = {};  // prefix of every login-centre address
  std::string centerServerAddress = {};
  std::string branchNumber = {};
  int32_t regionID = 0;
  std::string AppId = "0";
  std::string BundleVersion = {};
  std::string ResVersionCode = {};
  bool useNewLoginUI = false;
};

// What the login needs of the start-up.
class StartUpPort : public Port<StartUpPort> {
 public:
  virtual StartUpInfo Info() { return {}; }
  virtual std::string Setting(std::string_view /*key*/) { return {}; }  // of the settings file

  // Asks the centre server again; only the newest request counts. A failure has been shown when `done` hears
  // of it.
  virtual void RefreshServerInfos(Callback<bool> done) { done(true); }
  virtual void RequestGameServer() {}
  virtual void ChangeCenterServ(const std::string& /*address*/) {}
  virtual void StartSplash() {}
  // Fetches the remaining content in the background, these packages first.
  virtual void BeginDownload(const std::set<std::string>& /*first*/) {}

  // With encrypted requests on, moves the address's query into the returned form.
  virtual HttpFields EncryptQuery(std::string& /*url*/) { return {}; }
};

}  // namespace game
