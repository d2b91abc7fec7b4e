/*
 * Runs the tower's scene, from its start to the guards who stand before the tower. StartLevel puts
 * the scene into its screen slot, reports the return from a fight, starts the music and opens the
 * panel; once that has opened, the data center is asked for the guards' models. CreateBosses
 * matches stands and guards by position and reads from the shared tower state who is beaten, who
 * is next and who waits.
 */
#include "data/infinite_tower/infinite_tower_data_center.h"
#include "data/mirror.h"
#include "engine/scene/node.h"
#include "features/infinite_tower/tower_rules.h"
#include "panels/InfiniteTowerPanel.h"
#include "shell/audio_manager.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "widgets/scene/visited_scene.h"
#include "widgets/stage/model_controller.h"
#include "widgets/stage/model_pose.h"

namespace game::infinite_tower {
namespace {

constexpr int32_t kMusic = 100005;

// Where a guard stands. A fire burns once he is defeated.
class TowerStand : public Component {
 public:
  Field<Node> fire{"fire"};

  void Show(std::string_view asset, bool is_next) {
    // The earlier model goes first, so CreateBosses can run again without guards piling up; an
    // empty asset just leaves the stand bare.
    Clear();
    if (asset.empty()) return;
    UIModel& guard = AddModel(node(), asset);
    guard_ = &guard;
    guard.node().SetScale(0.75f);
    guard.castsShadow = true;
    guard.SetGray(!is_next);
    // Only the next guard makes an entrance and gets a pose; those behind him stay grey and still.
    if (!is_next) return;
    guard.Play(UIModel::kBirth, false);
    guard.node().AddComponent<ModelPose>().StartModelPos('A');
  }
  void Clear() {
    // The exchange empties guard_ before the node is destroyed, so a second Clear finds nothing to
    // do.
    if (const auto guard = std::exchange(guard_, nullptr)) guard->node().Destroy();
  }

 private:
  Ref<UIModel> guard_;
};

// The tower, before which the guards of the climb stand: the next one in colour, those behind him in grey.
class LevelManagerInfiniteTower : public VisitedScene, public InfiniteTowerScene {
 public:
  void StartLevel() override {
    // Filled before the panel opens, so that the scene can already be reached through the slot by
    // then.
    slot_ = ScreenSlot<InfiniteTowerScene>::Fill(*this);
    InfiniteTowerDataCenter::BackFromFight();
    AudioMgr::PlayBackGround(kMusic);
    Begin();
  }

  void Release(bool half) override {
    VisitedScene::Release(half);
    slot_ = nullptr;
  }

  void CreateBosses() override {
    const Ref<SceneStage> level = SceneStage::Current();
    const auto stands = level ? level->node().GetComponentsInChildren<TowerStand>(Inactive::Include)
                              : std::vector<TowerStand*>();
    if (stands.empty()) return LogError("There is no towerMarks to show bosses");
    const InfiniteTowerState& tower = InfiniteTowerDataCenter::State();
    const auto& guards = ItemsOf(tower.floorInfo->passRoleList);
    const bool runs = tower.climbInfo->lastresult == kRuns;
    for (size_t i = 0; i < stands.size(); ++i) {
      stands[i]->node().SetActive(runs);
      const int32_t number = static_cast<int32_t>(i) + 1;
      // pass counts guards from 1. With three guards and pass 2, stand 1 has only its fire, stand
      // 2 shows its guard in colour and stand 3 in grey. When the climb doesn't go on, no hero is
      // looked up and the stands are hidden.
      const bool waits = runs && i < guards.size() && number >= tower.climbInfo->pass;
      const auto hero = waits ? StaticDataCenter::GetHeroTemplate(guards[i]->passRole) : nullptr;
      stands[i]->fire->SetActive(i < guards.size() && number < tower.climbInfo->pass);
      stands[i]->Show(hero ? ModelAssetOf(hero->model, true) : "", number == tower.climbInfo->pass);
    }
  }

 private:
  KXTask<> Begin() {
    const auto opening = OpenPanels({panels::InfiniteTowerPanel});
    // The models are asked for only after the panel has opened, and not at all if opening fails.
    if (co_await opening) InfiniteTowerDataCenter::CreateBossModels();
  }

  Shared<Record> slot_;
};

const ComponentClass<TowerStand> kStandClass;
const ComponentClass<LevelManagerInfiniteTower> kTowerClass;
const SceneControllerClass<LevelManagerInfiniteTower> kTowerController(SceneController::InfiniteTower);

}  // namespace
}  // namespace game::infinite_tower
