/*
 * Keeps three options of the device in the preferences, each as a 32-bit integer under its own
 * key. The public getters and setters only forward to a constant that pairs the key with the value
 * that counts until one is stored. No copy is held here, so a getter asks the preferences again at
 * each call.
 */
#include "shell/game_settings.h"

#include "core/kx_debug.h"
#include "engine/base/log.h"
#include "engine/device.h"
#include "engine/preferences.h"

namespace game {
namespace {

template <class T>
struct DeviceSetting {
  std::string_view key;
  T otherwise;

  T Get() const {
    if (!Preferences::Exists()) return otherwise;
    // The enumerator's number is what gets stored, so renumbering an enum would change the meaning
    // of settings already saved: LOW is kept as 1.
    return static_cast<T>(Preferences::Current().GetInt(key, static_cast<int32_t>(otherwise)));
  }
  void Set(T value) const {
    // Compares with the effective value, fallback included: setting HIGH while nothing is stored
    // writes no key and skips the save.
    if (value == Get()) return;
    Preferences::Current().SetInt(key, static_cast<int32_t>(value));
    Preferences::Current().Save();
  }
};

constexpr DeviceSetting<GameGraphicsType> kGraphicsSetting{"GameGraphicsType", GameGraphicsType::HIGH};
constexpr DeviceSetting<ShowBattleNumberType> kNumbersSetting{"ShowBattleNumberType",
                                                              ShowBattleNumberType::SHOW};
constexpr DeviceSetting<PushMessageStatus> kPushSetting{"PushMessageStatus", PushMessageStatus::ENABLE};

}  // namespace

GameGraphicsType GameSettingData::GetGameGraphicsType() { return kGraphicsSetting.Get(); }
ShowBattleNumberType GameSettingData::GetShowBattleNumberType() { return kNumbersSetting.Get(); }
PushMessageStatus GameSettingData::GetPushMessageStatus() { return kPushSetting.Get(); }

void GameSettingData::SetGraphicsType(GameGraphicsType graphics) { kGraphicsSetting.Set(graphics); }
void GameSettingData::SetBattleNumberType(ShowBattleNumberType type) { kNumbersSetting.Set(type); }
void GameSettingData::SetPushMessageType(PushMessageStatus type) { kPushSetting.Set(type); }

void GameSettingData::PrintSystemInfo() {
  std::string text = "[System Info]\n";
  for (const auto& [name, value] : Device::Current().Properties()) text += Join("  ", name, "=", value, "\n");
  KXDebug::LogT(text);
}

}  // namespace game
