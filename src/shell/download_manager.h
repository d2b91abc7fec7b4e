#pragma once

#include <functional>
#include <optional>
#include <string>
#include <string_view>

#include "core/dictionary.h"
#include "engine/base/port.h"
#include "engine/http.h"

namespace game {

// The build's switches, and the addresses that are no business of the login.
struct Config {
  static constexpr bool HD_VERSION = true;
  static constexpr bool useNewLoginUI = false;
  static inline bool keyUrlAES = false;        // queries travel as encrypted forms; from the settings file
  static constexpr int32_t limitMemory = 600;  // megabytes
  static constexpr int32_t limitProcessorCount = 2;

  // An edition's own images are named by one of these heads and its tail.
  static constexpr std::string_view unzipHead = "1unzip", loadingHead = "2loading", loginHead = "3login",
                                    cityHead = "4city";

  static constexpr std::string_view GameServerSendMsgUrl = "{0}:{1}/hr?uid={2}";
  static constexpr std::string_view ClientGameServerData =
      "{0}/clientGameServerData.py?clientBatch={1}&gameCode={2}&safeMd5={3}";
  static constexpr std::string_view ExceptionMarkUrl =
      "{0}/exceptionInfo.py?gameCode={1}&deviceCode={2}&roleId={3}&roleName={4}&exceptionInfo={5}"
      "&exceptionLv={6}&version={7}&platform={8}&device={9}&serverId={10}";
  static constexpr std::string_view StartGameMarkPointUrl =
      "flowUser.py?gameCode={0}&appId={1}&sdkEnum={2}&adSpreadChannel={3}&serverId={4}&appType={5}"
      "&deviceIDFA={6}&deviceIDFV={7}&deviceIMEI={8}&deviceMac={9}&deviceModel={10}&deviceOS={11}"
      "&clientVersion={12}&monitorPoint={13}";
};

// What "Setting.txt" says.
struct SettingTemplateVO {
  int32_t settingID = 1;
  int32_t regionID = 0;
  std::string branchNumber;
  std::string centerServerAddress;  // {0} branch number, {1} game code, {2} signature
};

// The start-up: how far it is, and what it has learnt of the servers.
class DownloadManager : public Port<DownloadManager> {
 public:
  static DownloadManager& Instance() { return Get(); }

  enum State : int32_t {
    STATE_NONE = 0,
    STATE_LOAD_SETTING = 1000,
    STATE_LOAD_GAMEUPDATE_LANG = 1010,
    STATE_DEVICE_NOTICE = 1020,
    STATE_REQUEST_CENTER_SERVER = 1100,
    STATE_UPDATEVERSION = 1110,
    STATE_REQUEST_GAME_SERVER = 1130,
    STATE_CHECKDOWNLOAD = 1150,
    STATE_LOAD_RES = 1200,
    STATE_INITIALIZE = 1210,
    STATE_PREENTERGAME = 1220,
    STATE_INGAME = 1230,
    STATE_ERROR = 1300
  };
  State state = STATE_NONE;
  virtual void SetState(State newState) { state = newState; }

  static constexpr std::string_view gameCode = "6";
  std::string key;  // signs requests; the setting "signingKey"
  // The `safeMd5` of a request's signed values, joined.
  std::string Sign(std::string_view values) const;
  // These fields as a query, signed over their values.
  std::string SignedQuery(const HttpFields& fields) const;

  // Takes over the text of the settings file.
  void LoadSettingDone(std::string_view text);
  SettingTemplateVO setting;
  Dictionary dictionary;  // all its pairs
  std::string Setting(std::string_view name, std::string_view otherwise = "") const;
  std::string AppId = "0";
  std::string VantorIosAppId;
  bool ShowServerList = false;
  bool directlyRecharge = false;
  bool useQuorSenPay = false;
  bool isShowExceptionBtn = false;

  // From the centre server.
  std::string loginServerInfo;
  std::string resouceServer;
  std::string statisticianServer;
  std::string resoruceBanch = "WAN2.5.0_00000_00001";
  std::string feedbackUrl;
  std::string downloadPackageUrl;

  // The callback gets the decrypted answer, or an empty text after a failure.
  using RequestTextCallBack = std::function<void(const std::string&)>;
  virtual void RequestCenterServer(RequestTextCallBack callback) { callback(""); }
  // Takes over the centre server's answer. On false a notice is shown.
  virtual bool SetServerInfos(std::string_view /*strResponse*/) { return false; }
  // Starts over with another centre server.
  void ChangeCenterServ(std::string url);
  bool changeCenterServing = false;  // until its server list is accepted
  std::string lastCenterServ;        // the one before, to which a player can return
};

}  // namespace game
