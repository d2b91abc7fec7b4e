/*
 * Turns the server-list answer into records and decides which server the player is sent to. The
 * list must be read before the account's roles, because SetEverLogined() looks up each role's
 * server in it. A later list brings new records, so the selection, the last login and the roles
 * are then pointed at those with the same id. The effective server is the selected one, else that
 * of the last login, else the last in the list.
 */
#include "data/login/game_servers.h"

#include <algorithm>

#include "core/split.h"
#include "engine/text.h"
#include "enums/game_flow.h"
#include "enums/result_codes.h"
#include "shell/game_state.h"
#include "shell/notices.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"

namespace game {
namespace {

// id, name, address, port, state[, unused[, shown id[, link id[, https flag, https address]]]]
Shared<GameServerVO> ReadServer(std::string_view entry) {
  // Empty pieces are kept because fields are known by their position.
  const auto parts = Split(entry, ',', EmptyPieces::Kept);
  // Five fields are the least that include the state. Nine would mean an https flag without the
  // address that belongs to it.
  if (parts.size() < 5 || parts.size() == 9) return nullptr;
  bool valid = true;
  // A field beyond the end takes the given default, while one that is there but can't be read
  // makes the whole entry invalid.
  const auto number = [&](size_t index, int32_t absent) {
    const auto value = index < parts.size() ? ParseNumber<int32_t>(parts[index]) : absent;
    valid &= value.has_value();
    return value.value_or(0);
  };
  auto server = MakeShared<GameServerVO>();
  server->serverID = number(0, 0);
  server->serverName = parts[1];
  server->port = TrimBlanks(parts[3]);
  server->serverState = server->serverWorking = number(4, 0);
  server->showServerID = number(6, server->serverID);
  server->linkServerId = number(7, server->serverID);
  server->isHttps = number(8, 0);
  if (parts.size() > 9) server->httpsServerAddress = TrimBlanks(parts[9]);
  server->url =
      server->isHttps > 0 ? Join("https://", server->httpsServerAddress) : Join("http://", parts[2]);
  return valid ? server : nullptr;
}

std::optional<int32_t> StatusOfList(std::string_view answer) {
  // Without a semicolon, the whole answer is taken as the status.
  return ParseNumber<int32_t>(answer.substr(0, answer.find(';')));
}

}  // namespace

std::string GameServers::ServerListError(std::string_view answer) {
  using enum EGetGameserverListRes;
  constexpr std::pair<EGetGameserverListRes, std::string_view> kTexts[] = {
      {CLIENT_GAME_SERVE_CLIENTBATCH_INVALID, "ClientBatchInvalid"},
      {CLIENT_GAME_SERVE_PARAM_INVALID, "ClientBatchParamInvalid"},
      {CLIENT_GAME_SERVE_NULLLIST, "ClientBatchInvalid_noserverlist"}};
  const auto status = StatusOfList(answer);
  if (!status) return Localization::GetStartupText("DownLoadServerInfoListError");
  for (const auto& [code, key] : kTexts) {
    if (static_cast<int32_t>(code) == status) return Localization::GetStartupText(key);
  }
  // A code without a text of its own is put into the general message as a number.
  return Format(Localization::GetStartupText("ClientBatchInvalid_other"), *status);
}

bool GameServers::SetGameServerInfoByStr(std::string_view answer) {
  // An unreadable status is empty and so differs from the OK code too; it takes the same way out,
  // before the old list is touched.
  if (StatusOfList(answer) != static_cast<int32_t>(EGetGameserverListRes::CLIENT_GAME_SERVE_OK)) {
    // The start-up shows it in a notice of its own, which offers to try again.
    if (!GameStateManager::Instance().IsIn(GameState::GS_SPLASH))
      MUtils::ShowNoticeWithoutCancel(ServerListError(answer));
    return false;
  }
  const auto fields = Split(answer, ';', EmptyPieces::Kept);
  // The first field is the status. An empty piece, as after a closing semicolon, has too few
  // fields for ReadServer() and is dropped.
  TakeList(std::span(fields).subspan(1));
  ScreenSlot<ServerListScreen>::Call(&ServerListScreen::MakeServList);
  return true;
}

void GameServers::TakeList(std::span<const std::string_view> entries) {
  gameServersDataAll.clear();
  for (const std::string_view entry : entries) {
    if (auto server = ReadServer(entry)) gameServersDataAll.push_back(std::move(server));
  }
  // A server that is still listed may have a new state or address.
  const auto renew = [this](Shared<GameServerVO>& server) {
    // A server that has left the list keeps its old record, so neither the selection nor a role
    // loses its server here.
    if (auto listed = server ? GetGameServers(server->serverID) : nullptr) server = std::move(listed);
  };
  renew(curSlectedGameServer);
  renew(lastLoginGameServer);
  for (const auto& role : everLoginedServerList) renew(role->serverVOInfo);
  if (!curSlectedGameServer && !gameServersDataAll.empty()) curSlectedGameServer = gameServersDataAll.back();
}

void GameServers::SetEverLogined(std::span<const std::string_view> entries) {
  everLoginedServerList.clear();
  for (const std::string_view entry : entries) {
    auto parts = Split(entry, '|', EmptyPieces::Kept);
    // Short entries are filled up with empty fields, so the reads below stay in range.
    parts.resize(4);
    const auto id = ParseNumber<int32_t>(parts[0]);
    auto role = MakeShared<GameServerEverLogedVO>();
    role->serverVOInfo = id ? GetGameServers(*id) : nullptr;
    role->name = parts[1];
    role->level = ParseNumber<int32_t>(parts[2]).value_or(0);
    role->headIcon = ParseNumber<int32_t>(parts[3]).value_or(0);
    // Each role goes to the front, which turns oldest first into most recent first: A, B, C
    // becomes C, B, A. A role whose server isn't listed is left out.
    if (role->serverVOInfo) everLoginedServerList.insert(everLoginedServerList.begin(), std::move(role));
  }
  lastLoginGameServer = HasEverlogined() ? everLoginedServerList.front()->serverVOInfo : nullptr;
  // Cleared first, as GetEffectServerInfo() would otherwise return the old selection instead of
  // the newest role's server.
  curSlectedGameServer = nullptr;
  curSlectedGameServer = GetEffectServerInfo();
}

Shared<GameServerVO> GameServers::GetGameServers(int32_t id) const {
  for (const auto& server : gameServersDataAll) {
    if (server->serverID == id) return server;
  }
  return nullptr;
}

Shared<GameServerVO> GameServers::GetEffectServerInfo() const {
  if (curSlectedGameServer) return curSlectedGameServer;
  if (lastLoginGameServer) return lastLoginGameServer;
  return gameServersDataAll.empty() ? nullptr : gameServersDataAll.back();
}

std::string GameServers::GetEffectServerId() const {
  const auto server = GetEffectServerInfo();
  return server && server->serverID > 0 ? Join(server->serverID) : "";
}

Shared<GameServerEverLogedVO> GameServers::GetEverLogined(int32_t servId) const {
  for (const auto& role : everLoginedServerList) {
    // Needs no null check because SetEverLogined() keeps only roles with a server.
    if (role->serverVOInfo->serverID == servId) return role;
  }
  return nullptr;
}

std::string_view GameServers::StatusOf(int32_t serverState) {
  return serverState >= 0 && serverState < std::ssize(imageStatus) ? imageStatus[serverState] : "";
}

std::string_view GameServers::GetLastServerStatus() const {
  if (!lastLoginGameServer) return "";
  const auto listed = GetGameServers(lastLoginGameServer->serverID);
  // A last server that is no longer listed is shown with state 0, maintenance.
  return StatusOf(listed ? listed->serverState : 0);
}

int32_t GameServers::SortServerByShowID(const GameServerVO& d1, const GameServerVO& d2) {
  // Gives 1, 0 or -1. Comparing instead of subtracting can't overflow.
  return (d1.showServerID > d2.showServerID) - (d1.showServerID < d2.showServerID);
}

// A copy, since the last server of the answer's order is the one that new accounts get.
std::vector<Shared<GameServerVO>> GameServers::SortedForChoice() const {
  auto sorted = gameServersDataAll;
  std::ranges::stable_sort(sorted, std::greater(), [this](const Shared<GameServerVO>& server) {
    // Pairs compare the role first and the id second, and true is greater than false. Servers 1, 2
    // and 3 with a role on 1 come out as 1, 3, 2.
    return std::pair(static_cast<bool>(GetEverLogined(server->serverID)), server->serverID);
  });
  return sorted;
}

}  // namespace game
