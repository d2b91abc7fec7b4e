/*
 * Keeps the game's texts in the chosen language, in two dictionaries: a small one for startup and
 * the full one for the game. Files are read asynchronously. LoadLanguageAsset() only sets the
 * bytes aside, and Init() then installs them, saves the choice and tells the server. SetLanguage()
 * runs that whole sequence, reloads the startup texts beside it and goes back to the former
 * language if the load fails. Lookups fall back on the key itself, so a missing text never leaves
 * a gap.
 */
#include "shell/texts.h"

#include <algorithm>
#include <optional>

#include "core/dictionary.h"
#include "core/split.h"
#include "engine/device.h"
#include "engine/draw/text_direction.h"
#include "engine/package.h"
#include "engine/preferences.h"
#include "net/net_service.h"
#include "protocol/system.h"
#include "shell/asset_provider.h"
#include "shell/text_port.h"
#include "shell/text_view.h"

namespace game {
namespace {

constexpr std::string_view kLanguagePreference = "ArDeskMutiLanguageNameTag";

// By the code that the server knows them under.
constexpr std::string_view kLanguageNames[] = {"Afrikaans",
                                               "Arabic",
                                               "Basque",
                                               "Belarusian",
                                               "Bulgarian",
                                               "Catalan",
                                               "Chinese",
                                               "Czech",
                                               "Danish",
                                               "Dutch",
                                               "English",
                                               "Estonian",
                                               "Faroese",
                                               "Finnish",
                                               "French",
                                               "German",
                                               "Greek",
                                               "Hebrew",
                                               "Hungarian",
                                               "Icelandic",
                                               "Indonesian",
                                               "Italian",
                                               "Japanese",
                                               "Korean",
                                               "Latvian",
                                               "Lithuanian",
                                               "Norwegian",
                                               "Polish",
                                               "Portuguese",
                                               "Romanian",
                                               "Russian",
                                               "SerboCroatian",
                                               "Slovak",
                                               "Slovenian",
                                               "Spanish",
                                               "Swedish",
                                               "Thai",
                                               "Turkish",
                                               "Ukrainian",
                                               "Vietnamese",
                                               "ChineseSimplified",
                                               "ChineseTraditional",
                                               "Unknown"};

struct TextState {
  // Empty until ChosenLanguage() or SetLanguage() fills it.
  std::string curLanguage;
  std::string preLanguage;  // of the texts in use, while a switch is under way
  std::string defaultLanguage = "English";
  std::optional<std::string> loaded;  // until Init()
  std::optional<Dictionary> game;
  std::optional<Dictionary> startup;
};
TextState text_state;
// Of two loads that overlap, the later one counts.
int game_text_loads = 0, startup_text_loads = 0;

// Null both without a dictionary and without the key. The pointer leads into the dictionary and is
// void once that is replaced.
Ptr<const std::string> FindText(const std::optional<Dictionary>& dictionary, std::string_view key) {
  if (!dictionary) return nullptr;
  const auto found = dictionary->find(key);
  return found == dictionary->end() ? nullptr : &found->second;
}

// A text's plain {0} writes a number as one reads it: 12,345. What is a name, such as an id, asks for {0:D}.
Dictionary ReadTexts(std::string_view lines) {
  Dictionary texts = ReadDictionary(lines);
  for (auto& [key, text] : texts) {
    // "{0}" becomes "{0:#,##0.####}". "{0:D}" stays, because a colon and not a brace follows its
    // digit, and so does "{10}" with its two digits. The size test keeps both look-aheads inside
    // the text.
    for (size_t at = 0; (at = text.find('{', at)) != text.npos && at + 2 < text.size(); ++at) {
      const bool is_plain = text[at + 1] >= '0' && text[at + 1] <= '9' && text[at + 2] == '}';
      if (is_plain) text.insert(at + 2, ":#,##0.####");
    }
  }
  return texts;
}

// Tries the language's own file and then the fallback. The result is empty only if neither loads,
// so a result does not prove that the wanted language was found. The names are taken by value, as
// the coroutine outlives the caller's strings.
KXTask<std::optional<std::string>> ReadTextFile(std::string file, std::string fallback) {
  const std::vector<std::string> names = {file, fallback};
  for (const std::string& name : names) {
    const KXTask<Ref<Asset>> loading =
        AssetProvider::Get().Load(name, ClassOf<TextAsset>(), LoadPriority::Default);
    const Ref<Asset> asset = co_await loading;
    if (!asset) continue;
    // The bytes are taken out before the asset is released, under the name that did load.
    std::optional<std::string> bytes = asset.As<TextAsset>()->Bytes();
    AssetProvider::Get().Release(name, ClassOf<TextAsset>());
    co_return bytes;
  }
  LogError("Can't load file ", fallback);
  co_return std::nullopt;
}

// Each call takes the next number from `loads`, and a reading hands on its result only if its
// number is still the latest. If reading 1 ends after reading 2 has begun, it is dropped and its
// `then` does not run at all. The counter is held by reference and so has to outlive every
// reading.
void WhenTextFileIsRead(const KXTask<std::optional<std::string>>& reading, int& loads,
                        std::function<void(std::optional<std::string>)> then) {
  reading.OnCompleted([reading, &loads, load = ++loads, then] {
    // Stays empty if the reading gives no result, which `then` has to treat as a failed load.
    std::optional<std::string> bytes;
    Guarded("texts", [&] { bytes = reading.GetResult(); });
    if (load == loads) then(std::move(bytes));
  });
}

// Settles the language at the first request, since file names are built from it.
const std::string& ChosenLanguage() {
  if (text_state.curLanguage.empty()) text_state.curLanguage = Localization::GetCurLanguage();
  return text_state.curLanguage;
}

}  // namespace

std::string TextOf(std::string_view key) {
  // The text is fetched again through Get(), which reports its use to the TextPort.
  if (FindText(text_state.game, key)) return Localization::Get(key);
  if (const auto text = FindText(text_state.startup, key)) return *text;
  // Before the game texts are installed a missing key is no error, as only the startup texts can
  // be there.
  if (text_state.game && !key.empty()) LogError("no text for the key ", key);
  return std::string(key);
}

std::string_view ViewOfText(std::string_view key) {
  // Looks at the game texts alone and logs nothing. For an unknown key the caller gets its own
  // view back, which lasts no longer than the caller's string.
  const auto text = FindText(text_state.game, key);
  return text ? std::string_view(*text) : key;
}

bool HasText(std::string_view key) {
  return FindText(text_state.game, key) || FindText(text_state.startup, key);
}

std::string Localization::Get(std::string_view key) {
  if (!isInited()) LogError("Localization has not been initilized");
  const auto text = FindText(text_state.game, key);
  // A text equal to its key counts as missing and is not reported as used.
  if (!text || *text == key) return std::string(key);
  TextPort::Get().TextUsed(key, *text);
  return *text;
}

std::string Localization::GetStartupText(std::string_view key) {
  if (const auto text = FindText(text_state.startup, key)) return *text;
  if (!text_state.startup) {
    LogError("No localization data present");
  } else if (key.empty()) {
    LogError("key is null or empty");
  } else {
    LogError(key, "is not found in dict");
  }
  return std::string(key);
}

// True means that this language is already the current one and nothing was started. False means
// that a switch has begun, whose outcome is not known yet.
bool Localization::SetLanguage(std::string_view newLanguage) {
  if (newLanguage == text_state.curLanguage) return true;
  // Set only by the first of several overlapping switches. Going from English to French and on to
  // German before French has loaded keeps English here, and a failure of German then leads back to
  // English, whose texts are still in use.
  if (text_state.preLanguage.empty()) text_state.preLanguage = text_state.curLanguage;
  // Has to be set before the load, which takes its file name from it.
  text_state.curLanguage = newLanguage;
  LoadLanguageAsset([](bool success) {
    const std::string before = std::exchange(text_state.preLanguage, "");
    if (success) return Init();
    // The startup texts were already requested for the new language, so they are read again for
    // the old one. The game texts were not touched.
    text_state.curLanguage = before;
    ReloadGameUpdateLanguage();
  });
  TextPort::Get().LanguageSwitching();
  ReloadGameUpdateLanguage();
  return false;
}

void Localization::LoadLanguageAsset(StateChangeCallBack calBack) {
  // Forgets an earlier load that was not installed, so that Init() cannot put it in under the new
  // language.
  text_state.loaded.reset();
  WhenTextFileIsRead(ReadTextFile(ChosenLanguage() + ".txt", GetDefaultLanguageFileName()), game_text_loads,
                     [calBack](std::optional<std::string> bytes) {
                       text_state.loaded = std::move(bytes);
                       if (calBack) calBack(text_state.loaded.has_value());
                     });
}

void Localization::Init() {
  if (!text_state.loaded) return LogError("localized text is not loaded");
  // Takes the text out, so a second Init() without a new load logs an error and changes nothing.
  Install(*std::exchange(text_state.loaded, std::nullopt));
  // Reached only after the texts are installed, so a language that failed to load is not saved. An
  // unchanged choice is not written again.
  if (Preferences::Exists() && Preferences::Current().GetString(kLanguagePreference) != curLanguage()) {
    Preferences::Current().SetString(kLanguagePreference, curLanguage());
    Preferences::Current().Save();
  }
  // Before a session, the login check carries the language.
  const bool waits_for_login = NetService::Exists() && !NetService::Current().HasSession();
  if (RequestSink::Exists() && !waits_for_login) {
    SystemCGMessage::CG_Client_SwitchLanguage(LanguageCode(curLanguage()), true);
  }
}

void Localization::InitGameUpdateLanguage(std::string_view langAssets) {
  // Read as they are: unlike in the game texts, a plain {0} gets no number format here.
  text_state.startup = ReadDictionary(langAssets);
  SetReadsFromRight(curLanguage() == "Arabic");
  TextPort::Get().TextsChanged();
}

void Localization::ReloadGameUpdateLanguage() {
  WhenTextFileIsRead(ReadTextFile(GetGameUpdateLanguageFileName(), GetDefaultUpdateLanguageFileName()),
                     startup_text_loads, [](std::optional<std::string> bytes) {
                       if (bytes) InitGameUpdateLanguage(*bytes);
                     });
}

void Localization::KeepToOffered(std::string_view mutiLanguages) {
  const auto offered = Split(mutiLanguages, ',', EmptyPieces::Dropped);
  // An empty list also leads to the default language, which is itself not checked against the
  // list. If it is already the current one, SetLanguage() returns at once.
  if (std::ranges::count(offered, curLanguage()) == 0) SetLanguage(defaultLanguagesNames());
}

const std::string& Localization::curLanguage() { return text_state.curLanguage; }
bool Localization::isInited() { return text_state.game.has_value(); }

// The saved choice comes first, then the device's language, then the default.
std::string Localization::GetCurLanguage() {
  std::string language = Preferences::Exists() ? Preferences::Current().GetString(kLanguagePreference) : "";
  if (language.empty() && Device::Exists()) language = Device::Current().Language();
  return language.empty() ? defaultLanguagesNames() : language;
}

int32_t Localization::LanguageCode(std::string_view language) {
  // The search stops before the last name, so a language that is not listed gets the index of
  // "Unknown", 42. English gives 10. The order of the names is therefore part of what the server
  // is told.
  const auto unknown = std::end(kLanguageNames) - 1;
  return static_cast<int32_t>(std::find(std::begin(kLanguageNames), unknown, language) - kLanguageNames);
}

std::string Localization::GetGameUpdateLanguageFileName() {
  return Join(ChosenLanguage(), GAME_UPDATE_LOCALIZE_FILE_SUFFIX, ".txt");
}

std::string Localization::defaultLanguagesNames() { return text_state.defaultLanguage; }

void Localization::SetDefaultLanguagesNames(std::string_view language) {
  // Never left empty, so GetCurLanguage() always has an answer.
  text_state.defaultLanguage = language.empty() ? "English" : language;
}

void Localization::Install(std::string_view lines) {
  // Replaces the dictionary, which ends the views given out by ViewOfText(). The labels are told
  // last, when both the texts and the reading direction are new.
  text_state.game = ReadTexts(lines);
  SetReadsFromRight(curLanguage() == "Arabic");
  TextPort::Get().TextsChanged();
}

void Localization::Clear() {
  text_state = {};
  // Makes the loads still under way outdated, so that none of them writes into the fresh state.
  // The counters stand outside TextState for this reason: set back to 0, they could match an old
  // load again.
  ++game_text_loads;
  ++startup_text_loads;
}

}  // namespace game
