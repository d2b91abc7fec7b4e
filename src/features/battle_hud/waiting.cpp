#include "engine/scene/component_class.h"
#include "enums/battle.h"
#include "framework/panels/panel.h"
#include "shell/game_state.h"

// They wait for a layout of a fight that names them.
namespace game::battle_hud {
namespace {

constexpr int32_t kRefightWave = 1001;

// Begins the same fight anew, by a button. It has no panel id.
class CJPVPEnding : public UIPanelCtrlBase {
 public:
  void Refight() {
    GameStateManager::Instance().StartFight(SceneStart::Battle, BattleType::NORMAL_BATTLE, kRefightWave);
  }
};

// A mark without behaviour.
class Umbrella : public Component {};
const ComponentClass<CJPVPEnding, &CJPVPEnding::Refight> kEndingClass;
const ComponentClass<Umbrella> kUmbrellaClass;

}  // namespace
}  // namespace game::battle_hud
