#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "core/singleton.h"
#include "engine/base/log.h"
#include "engine/base/signal.h"

namespace game {

// A channel prints the messages up to its own level.
enum class DebugLevel : int32_t { Exception = -1, Error, Warning, Info, Detail };

// The log's channels, and the text files in the persistent folder. For the main thread.
class KXDebug : public KXCore::Singleton<KXDebug> {
 public:
  using Text = std::string_view;
  using Lines = std::vector<std::string>;
  using enum DebugLevel;

  static constexpr bool SHOWDEBUG = true;
  static constexpr Text WriteRemainInPackageKey = "WriteRemainInPackage";  // of a stored setting
  static constexpr bool WriteRemainInPackage = false;                      // its default
  static constexpr bool DonotCheckRes_WorkOffline = false;
  static bool ArabicSupporting() { return Instance().arabicSupport; }

  DebugLevel debugT = Warning;
  DebugLevel debugNet = Error, debugAI = Error, debugPVP = Error, debugPVE = Error, debugSound = Error,
             debugCompetition = Error, debugNewGuide = Error, debugLoad = Error, debugPath = Error,
             debugCrossServ = Error, debugDownLoad = Error;
  bool donotCheckRes_WorkOffline = true;  // plays with the content that is there, without asking for newer
  bool arabicSupport = false;             // see core/arabic.h
  bool writeMutilanguageFile = false;     // collects the texts that the game shows

  static void LogT(Text text, DebugLevel level = Info) { ByLevel("T", &KXDebug::debugT, text, level); }
  static void LogAI(Text text, DebugLevel level = Info) { ByLevel("AI", &KXDebug::debugAI, text, level); }
  static void LogAnim(Text text, DebugLevel level = Info) { ByLevel("Anim", &KXDebug::debugAI, text, level); }
  static void LogPVP(Text text, DebugLevel level = Info) { ByLevel("PVP", &KXDebug::debugPVP, text, level); }
  static void LogPVE(Text text, DebugLevel level = Info) { ByLevel("PVE", &KXDebug::debugPVE, text, level); }
  static void LogSound(Text text, DebugLevel level = Info) {
    ByLevel("Sound", &KXDebug::debugSound, text, level);
  }
  static void LogCompetition(Text text, DebugLevel level = Info) {
    ByLevel("Competition", &KXDebug::debugCompetition, text, level);
  }
  static void LogNewGuide(Text text, DebugLevel level = Info) {
    ByLevel("Guide", &KXDebug::debugNewGuide, text, level);
  }
  static void LogLoad(Text text, DebugLevel level = Info) {
    ByLevel("Load", &KXDebug::debugLoad, text, level);
  }
  static void LogPath(Text text, DebugLevel level = Info) {
    ByLevel("Path", &KXDebug::debugPath, text, level);
  }
  static void LogCrossServ(Text text, DebugLevel level = Info) {
    ByLevel("CrossServ", &KXDebug::debugCrossServ, text, level);
  }

  // Without title and time.
  static void LogNet(Text text, DebugLevel level);
  static void LogDownLoad(Text text, DebugLevel level);
  static void CommonPrintLog(Text text, DebugLevel level);  // whatever the channels are set to

  // Channels that are just on or off. Xiao laba is the chat's horn.
  static inline bool debugUI = false, debugAttack = false, debugSkill = false, debugEffect = false,
                     debugTask = false, debugXcode = false, debugClub = false, debugLogin = false,
                     debugCharge = false, debugXiaoLaBa = false, debugRecharge = false;

  static void LogUI(Text text) { BySwitch("UI", debugUI, text); }
  static void LogAttack(Text text) { BySwitch("Attack", debugAttack, text); }
  static void LogSkill(Text text) { BySwitch("Skill", debugSkill, text); }
  static void LogEffect(Text text) { BySwitch("Effect", debugEffect, text); }
  static void LogTask(Text text) { BySwitch("Task", debugTask, text); }
  static void LogXcode(Text text) { BySwitch("Xcode", debugXcode, text); }
  static void LogClub(Text text) { BySwitch("CLUB", debugClub, text); }
  static void LogLogin(Text text) { BySwitch("Login", debugLogin, text); }
  static void LogXiaoLaba(Text text, DebugLevel = Info) { BySwitch("XiaoLaBa", debugXiaoLaBa, text); }
  static void LogDebugCharge(Text text, DebugLevel level = Info) {
    BySwitch("Charge ", debugCharge, text, level);
  }
  static void LogRecharge(Text text, DebugLevel level = Info) {
    BySwitch("Recharge ", debugRecharge, text, level);
  }

  // Text files in the persistent folder. A missing one is empty. Writing appends a line, and throws GameError
  // if that fails.
  static constexpr Text kExceptionFile = "error_out.txt";
  static void WriteFile(Text data, Text name);
  static void WriteLoadFileLog(Text fileName) { WriteFile(fileName, "LoadFileLog.txt"); }
  static int64_t GetFileSize(Text name);
  static bool DeleteFile(Text name);  // false if there was none
  static std::string ReadFile(Text name);
  static Lines ReadLines(Text filePath);
  // The last entry of an exception file. Of one that is older than `recent` milliseconds, what follows its
  // first empty line, if anything does.
  static std::optional<std::string> LastErrorEntry(std::span<const std::string> lines, int64_t recent);

  // Collects the texts that the game has shown, while writeMutilanguageFile is on. The file of earlier runs
  // is loaded first.
  static void LoadShownTexts(Text filePath);
  static void AddShownText(Text content);
  static void SaveShownTexts(Text filePath);
  Signal<const std::string&> fileSaved;  // with the message for the toast

  static std::string ToDecimalString(std::span<const uint8_t> bytes);

 private:
  static void ByLevel(Text title, DebugLevel KXDebug::*channel, Text text, DebugLevel level);
  static void BySwitch(Text title, bool on, Text text, DebugLevel level = Info);

  std::optional<Lines> shown_texts_;  // null until they are loaded
};

}  // namespace game
