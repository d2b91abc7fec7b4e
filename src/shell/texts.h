#pragma once

#include <string>
#include <string_view>

#include "engine/format.h"

namespace game {

// The text of a key in the player's language: a game text, or else a start-up text. An unknown key is logged
// and stands for itself; an empty key gives an empty text.
std::string TextOf(std::string_view key);
// The same as a format: TextOf("Shop_Left", 3, 5).
template <class... Arguments>
std::string TextOf(std::string_view key, const Arguments&... args) {
  return Format(TextOf(key), args...);
}
bool HasText(std::string_view key);

// The language and its two dictionaries: the game texts, and the start-up texts that are there before any
// content is downloaded.
class Localization {
 public:
  static constexpr std::string_view GAME_UPDATE_LOCALIZE_FILE_SUFFIX = "_GameUpdate";
  using StateChangeCallBack = std::function<void(bool success)>;

  // What is no key comes back unchanged, so these also take texts from the server.
  static std::string Get(std::string_view key);
  static std::string GetStartupText(std::string_view key);

  // True if it is the current language already; false if the switch has begun.
  static bool SetLanguage(std::string_view newLanguage);
  // Loads the game texts of the current language, or the default one's; Init() then puts them in use.
  static void LoadLanguageAsset(StateChangeCallBack calBack);
  static void Init();
  // The start-up texts, which go by the name of the game's update.
  static void InitGameUpdateLanguage(std::string_view langAssets);
  static void ReloadGameUpdateLanguage();
  // After the tables: switches to the default language unless the comma list offers the current one.
  static void KeepToOffered(std::string_view mutiLanguages);

  static const std::string& curLanguage();  // empty until first needed
  static bool isInited();
  static std::string GetCurLanguage();  // the one chosen earlier, or the device's
  static int32_t LanguageCode(std::string_view language);

  static std::string GetGameUpdateLanguageFileName();
  static std::string GetDefaultLanguageFileName() { return "English.txt"; }
  static std::string GetDefaultUpdateLanguageFileName() { return "English_GameUpdate.txt"; }
  static std::string defaultLanguagesNames();
  static void SetDefaultLanguagesNames(std::string_view language);

  // Puts these "key = text" lines in use as the game texts, without saving or reporting a language.
  static void Install(std::string_view lines);
  // Back to the state before the first load.
  static void Clear();
};

}  // namespace game
