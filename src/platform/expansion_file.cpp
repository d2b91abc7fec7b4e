/*
 * Starts the game scene once the expansion file is there, and fetches the file if it is missing.
 */
#include "platform/expansion_file.h"

#include "core/dictionary.h"

namespace game {

void ExpansionFileGate::LoadSettingDone(std::string_view settings) {
  public_key_ = ReadDictionary(settings)["googlePlayKey"];
}

std::string_view ExpansionFileGate::Check() {
  if (!m_obbDownloader_.IsAvailable()) return "Use GooglePlayDownloader only on Android device!";
  if (!m_obbDownloader_.HasStorage()) return "External storage is not available!";
  if (m_obbDownloader_.MainFile()) {
    if (!std::exchange(isLoadGameScene_, true)) load_game_scene_();
  } else if (!public_key_.empty() && !std::exchange(fetching_, true)) {
    // The flag allows one download at a time; when it has ended, the next Check finds the file or
    // fetches again.
    m_obbDownloader_.Fetch(public_key_, {this, [this] { fetching_ = false; }});
  }
  return {};
}

}  // namespace game
