#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/shared.h"
#include "engine/base/singular.h"

namespace game {

// Never changed once it is read: a new list brings new records.
struct GameServerVO : Record {
  int32_t serverID = 0;
  std::string serverName;
  std::string url;
  std::string port;
  int32_t serverState = 0;  // 0 maintenance, 1 new, 2 busy
  int32_t serverWorking = 0;
  int32_t showServerID = 0;
  int32_t linkServerId = 0;
  int32_t isHttps = 0;
  std::string httpsServerAddress;
};

// The account's role on one server.
struct GameServerEverLogedVO : Record {
  Shared<GameServerVO> serverVOInfo;
  int32_t level = 0;
  int32_t headIcon = 0;
  std::string name;
};

struct GameServerArea : Record {
  static constexpr int32_t kOwnServers = -1;  // the area of the servers with a role

  explicit GameServerArea(int32_t id = 0) : areaID(id) {}

  std::vector<Shared<GameServerVO>> gameServers;
  std::vector<Shared<GameServerEverLogedVO>> gameServersEverLogined;
  int32_t areaID;
};

class ServerListScreen {
 public:
  virtual ~ServerListScreen() = default;
  virtual void MakeServList() = 0;
};

// The game servers, the account's roles on them, and which server is in effect.
class GameServers : public Singular<GameServers> {
 public:
  static constexpr std::string_view imageStatus[] = {"BQ_WEIHU", "BQ_NEW", "BQ_HOT"};
  static constexpr std::string_view imageTag[] = {"", "BQ_newsevers_01", "bq_huobao_01"};

  // Reads the server-list answer, skipping broken entries. A refusal is shown and keeps the old list.
  bool SetGameServerInfoByStr(std::string_view answer);
  static std::string ServerListError(std::string_view answer);  // why that answer is of no use
  // Replaces the account's roles by those of a login answer, oldest first, and selects the newest's server.
  void SetEverLogined(std::span<const std::string_view> entries);

  Shared<GameServerVO> GetGameServers(int32_t id) const;
  Shared<GameServerVO> GetEffectServerInfo() const;
  std::string GetEffectServerId() const;  // empty without a server
  void SetSelectedServer(Shared<GameServerVO> server) { curSlectedGameServer = std::move(server); }

  Shared<GameServerEverLogedVO> GetEverLogined(int32_t servId) const;
  bool HasEverlogined() const { return !everLoginedServerList.empty(); }

  static std::string_view StatusOf(int32_t serverState);  // one of imageStatus, or empty
  std::string_view GetLastServerStatus() const;
  static int32_t SortServerByShowID(const GameServerVO& d1, const GameServerVO& d2);
  // As the chooser lists them: those with a role first, then the newest first.
  std::vector<Shared<GameServerVO>> SortedForChoice() const;

  std::vector<Shared<GameServerVO>> gameServersDataAll;
  Shared<GameServerVO> lastLoginGameServer;
  Shared<GameServerVO> curSlectedGameServer;
  std::vector<Shared<GameServerEverLogedVO>> everLoginedServerList;  // most recent first

 private:
  void TakeList(std::span<const std::string_view> entries);
};

}  // namespace game
