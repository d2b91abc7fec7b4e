/*
 * Offers two fights, against a world boss and against a wave, on the tower room layout. OnOpen
 * switches the widgets by the player's level. Each fight handler opens the formation screen with
 * SendBoss or SendWave as its onSaved callback, and that callback sends the battle request. The
 * boss request reads the formation back from CommonFormation, so it depends on the formation
 * having been stored first.
 */
#include "data/activities/unlocked_gifts.h"
#include "data/formation/common_formation.h"
#include "data/role/role_data_center.h"
#include "engine/scene/field.h"
#include "engine/scene/node.h"
#include "engine/ui/sprite.h"
#include "features/formation/public/formation.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/DoubleTowerRoomPanel_Tishen.h"
#include "protocol/dovrak.h"
#include "protocol/mineral.h"
#include "shell/texts.h"
#include "tables/rows/waves.h"
#include "tables/rows/world_boss.h"

namespace game::twin_towers {
namespace {

constexpr int32_t kBoss = 70301, kWave = 400010;

void SendWave() {
  constexpr int32_t kNormalBattle = 2;
  DovrakCGMessage::CG_GoOn_Dovrak(kNormalBattle, Join(kWave), true);
  DropWaitingGift();
}

void SendBoss() {
  constexpr int32_t kWorldBoss = 3;
  std::string fight = Join(kBoss);
  // The boss id leads and the heroes follow in slot order, with empty slots left out: heroes 11
  // and 12 give "70301,11,12".
  for (const int64_t hero : CommonFormation::GetFormation(CommonFormation::WorldBossFormationTag)) {
    if (hero != CommonFormation::kEmptySlot) fight += Join(",", hero);
  }
  DovrakCGMessage::CG_GoOn_Dovrak(kWorldBoss, fight, true);
}

// In place of the rooms, for stores that look at the game first.
class DoubleTowerOnHookAduitPanel : public PanelOf<panels::DoubleTowerRoomPanel_Tishen> {
 public:
  void OnOpen() override {
    constexpr int32_t kOpensAt = 50;
    // Level 50 itself counts as open. At 49 the buttons are hidden, the hints shown and the
    // pictures grey; at 50 all three turn round.
    const bool is_open = RoleDataCenter::Info().lv >= kOpensAt;
    for (const Ref<Node>& button : buttons) button->SetActive(is_open);
    for (const Ref<Node>& hint : unlocks) hint->SetActive(!is_open);
    for (const Ref<UISprite>& picture : textures) picture->SetGray(!is_open);
  }

  void OnFightBoss() {
    // SendBoss reads the formation under this same tag, so a change of tag has to be made in both
    // places.
    formation::Open({.tag = std::string(CommonFormation::WorldBossFormationTag),
                     .onSaved = SendBoss,
                     .opponent = Opponent()});
  }
  void OnFightWave() {
    // Without a table row for the wave, the formation screen is given 0 as its wave.
    const bool is_known(BattleNormalSetVODataCenter::GetTemplateVO(kWave, false));
    formation::Open({.tag = std::string(CommonFormation::BattleFormationTag),
                     .onSaved = SendWave,
                     .wave = is_known ? kWave : 0});
  }

 private:
  // Null where the tables have no such boss.
  static Shared<MineralMaster> Opponent() {
    const auto row = worldBossTemplateVODataCenter::GetTemplateVO(kBoss, false);
    if (!row) return nullptr;
    const auto boss = MakeShared<MineralMaster>();
    boss->roleId = row->id;
    boss->roleName = TextOf(row->name);
    boss->image = row->icon;
    return boss;
  }

  Field<std::vector<Ref<Node>>> buttons{"buttons"}, unlocks{"unlocks"};
  Field<std::vector<Ref<UISprite>>> textures{"textures"};
};

const PanelClass<DoubleTowerOnHookAduitPanel, &DoubleTowerOnHookAduitPanel::OnFightBoss,
                 &DoubleTowerOnHookAduitPanel::OnFightWave>
    kReviewPanel(panels::DoubleTowerRoomPanel_Tishen);
const PanelSample kReviewSample(panels::DoubleTowerRoomPanel_Tishen, {.player = "veteran"});

}  // namespace
}  // namespace game::twin_towers
