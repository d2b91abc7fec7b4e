#include "app/startup/download_condition.h"

#include <algorithm>

#include "engine/device.h"
#include "engine/http.h"
#include "engine/scene/world.h"
#include "shell/game_state.h"

namespace game {

void DownloadCondition::AddDownloadFile(std::string_view name) {
  if (!name.empty() && std::ranges::count(allNeedDown, name) == 0) allNeedDown.emplace_back(name);
}

void DownloadCondition::VipAsset(std::string_view assetName) {
  constexpr int kNearTheFront = 3;
  const std::string name(assetName);
  if (std::erase(allNeedDown, name) == 0) return;
  const auto queued = std::ranges::find(needDownloadRes, name);
  if (queued != needDownloadRes.end() && queued - needDownloadRes.begin() < kNearTheFront) return;
  RemoveNeedDownloadRes(name);
  needDownloadRes.push_front(name);
}

void DownloadCondition::RemoveDownloadFromQueue(std::string_view assetName) {
  const std::string name(assetName);
  std::erase(allNeedDown, name);
  RemoveNeedDownloadRes(name);
}

bool DownloadCondition::AddNeedDownloadRes(std::string_view name) {
  if (std::ranges::count(needDownloadRes, name) > 0) return false;
  needDownloadRes.emplace_back(name);
  return true;
}

void DownloadCondition::Update() {
  constexpr int kFramesAName = 10;
  const GameStateManager& game = GameStateManager::Instance();
  const bool urgent = !highPriorityDownload.empty();
  if (!urgent && (allNeedDown.empty() || game.IsInSplash() || game.IsInLogin())) return;
  if (Device::Current().Reachability() == Network::None) return;
  curDownloadType = urgent ? DownloadType::HighPriorityDownload : DownloadType::Net_3G4GAllDownload;
  if (stopped_ || !isDownloadFinished() || World::Current().Clock().frame % kFramesAName != 0) return;
  auto& lane = urgent ? highPriorityDownload : allNeedDown;
  AddNeedDownloadRes(lane.front());
  lane.pop_front();
  if (!urgent && lane.empty()) curDownloadType = DownloadType::None;
}

void DownloadCondition::SetStopDownload(bool stop) {
  if (stop || !stopped_) {
    curDownloadType = DownloadType::None;
  } else if (Device::Current().Reachability() == Network::Carrier) {
    curDownloadType = DownloadType::Net_3G4GAllDownload;
  }
  stopped_ = stop;
}

void DownloadCondition::DownLoadLimit(std::string url, Callback<const std::string*> callBack) {
  Http::Current().Send({.url = std::move(url)}, [callBack](const HttpReply& reply) {
    if (!reply.Ok()) LogWarning("Request Finished with Error! ", reply.status, " ", reply.message);
    callBack(reply.Ok() ? &reply.body : nullptr);
  });
}

}  // namespace game
