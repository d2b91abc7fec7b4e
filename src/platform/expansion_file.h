#pragma once

#include <optional>
#include <string>
#include <string_view>

#include "engine/base/signal.h"

namespace game {

// An app store's downloader of the expansion file, in which some Android editions ship their content.
class ObbDownloader {
 public:
  virtual ~ObbDownloader() = default;
  virtual bool IsAvailable() = 0;
  virtual bool HasStorage() = 0;
  virtual std::optional<std::string> MainFile() = 0;
  virtual void Fetch(const std::string& publicKey, Callback<> ended) = 0;
};

// Holds back the start of such an edition until the file is there.
class ExpansionFileGate : public Object {
 public:
  ExpansionFileGate(ObbDownloader& downloader, Callback<> loadGameScene)
      : m_obbDownloader_(downloader), load_game_scene_(std::move(loadGameScene)) {}

  void LoadSettingDone(std::string_view settings);
  // Every frame. Returns the line to show if the game cannot start on this device.
  std::string_view Check();

 private:
  ObbDownloader& m_obbDownloader_;
  Callback<> load_game_scene_;
  std::string public_key_;
  bool fetching_ = false;
  bool isLoadGameScene_ = false;
};

}  // namespace game
