#pragma once

#include <cstdint>

namespace game {

enum class GameGraphicsType : int32_t { HIGH, LOW };
enum class ShowBattleNumberType : int32_t { NOSHOW, SHOW };
enum class PushMessageStatus : int32_t { DISABLE, ENABLE };

// The settings of the device, for every player on it. A change is saved at once.
class GameSettingData {
 public:
  static GameGraphicsType GetGameGraphicsType();
  static ShowBattleNumberType GetShowBattleNumberType();
  static PushMessageStatus GetPushMessageStatus();

  static void SetGraphicsType(GameGraphicsType graphics);
  static void SetBattleNumberType(ShowBattleNumberType battleNumberType);
  static void SetPushMessageType(PushMessageStatus type);

  static void PrintSystemInfo();
};

}  // namespace game
