/*
 * Runs the scene in which the week's bosses stand on a ring. StartLevel starts the music and
 * Begin, which makes sure that there are levels, opens the main panel and then has CreateBosses
 * fill the ring. From then on the ring drives the scene through two callbacks: one refreshes the
 * panel when the selection changes, the other handles taps. A visit without levels ends in a toast
 * and the way back.
 */
#include "features/war_highest/map_scene.h"

#include "data/war_highest/warhighest_data_center.h"
#include "panels/WarHighestChoosePanel.h"
#include "panels/WarHighestPveUIpanel.h"
#include "protocol/send.h"
#include "shell/audio_manager.h"
#include "shell/event_date.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/waves.h"
#include "widgets/stage/enhance_show.h"
#include "widgets/stage/model_controller.h"
#include "widgets/stage/model_pose.h"

// The ring of bosses from which the player chooses a level of the Summit War.
namespace game::war_highest {
namespace {

const ComponentClass<LevelManagerWarhighest> kMapClass;
const SceneControllerClass<LevelManagerWarhighest> kMapController(SceneController::Warhighest);

constexpr int32_t kMusic = 100005;

}  // namespace

Ref<LevelManagerWarhighest> LevelManagerWarhighest::instance() {
  return ScenePort::Get().LevelManager(std::nullopt).As<LevelManagerWarhighest>();
}

void LevelManagerWarhighest::StartLevel() {
  AudioMgr::PlayBackGround(kMusic);
  Begin();
}

// The levels were asked for when the scene change began, and have usually come.
KXTask<> LevelManagerWarhighest::Begin() {
  // A reference into the shared state, so the second test for emptiness sees whatever arrived
  // during the wait. A copy would still be empty.
  const auto& levels = WarhighestDataCenter::State().warhighestList;
  if (levels.empty()) {
    const auto asking = Send<GC_WarHighest_Enter_Msg>(WarhighestCGMessage::CG_WarHighest_Enter);
    co_await asking;
  }
  if (levels.empty()) {
    ShowAtOnce();
    Toast("WarHighest_NoLevels");
    GoBack();
    co_return;
  }
  const auto opening = OpenPanels({panels::WarHighestPveUIpanel});
  // The bosses wait for the panel, since the ring's callback reports to it, and are not made if it
  // fails to open.
  if (co_await opening) CreateBosses();
}

void LevelManagerWarhighest::CreateBosses() {
  const Ref<EnhanceShow> ring = EnhanceShow::instance();
  if (!ring) return LogError("There is no model pos to show bosses");
  // The index is ignored because ShowLevelInFront asks the ring itself which model is in the
  // centre.
  ring->SelectedOnLevel = [](int) { ScreenSlot<MapScreen>::Call(&MapScreen::ShowLevelInFront); };
  ring->ClickOneLevel = {this, &LevelManagerWarhighest::ClickOneLevel};
  ring->ReSetPosition();
  const auto levels = WarhighestDataCenter::LevelsToShow();
  // Levels and places are paired by index up to the shorter list: 7 levels on 5 places give 5
  // bosses.
  for (size_t i = 0; i < std::min(levels.size(), ring->modelList.size()); ++i) {
    const auto boss = MonsterTemplateVODataCenter::GetTemplateVO(levels[i]->bossId, true);
    const std::string_view asset = boss ? ModelAssetOf(boss->model, false) : "";
    // A level without a model leaves its place empty; the others do not move up, so ring indexes
    // still match level indexes.
    if (asset.empty()) continue;
    UIModel& model = AddModel(ring->modelList[i]->myTrans(), asset);
    model.castsShadow = true;
    // The children are counted after AddModel. With 3 children the effect gets index 2, the last
    // one.
    if (const Ref<UIParticleEffect> sparks = ring->modelList[i]->selectedEffect)  // in front of him
      sparks->node().SetSiblingIndex(static_cast<int>(ring->modelList[i]->myTrans().Children().size()) - 1);
    model.SetGray(levels[i]->isOpen == 0);
    // Bosses of closed levels stand grey and get neither the birth animation nor a pose.
    if (levels[i]->isOpen == 0) continue;
    model.Play(UIModel::kBirth, false);
    model.node().AddComponent<ModelPose>().StartModelPos('A');
  }
  // The level that was entered last is offered again.
  const int32_t entered = WarhighestDataCenter::State().curEnterLevelID - 1;
  // Level ids count from 1 and ring indexes from 0, so level 3 gives index 2. An id of 0, for no
  // level entered, gives -1 and ends here.
  if (entered < 0) return;
  ring->ReSetPosition(entered);
  Open(panels::WarHighestChoosePanel, entered);
}

// A tap on a boss further back only turns the ring.
void LevelManagerWarhighest::ClickOneLevel(int index) {
  const auto level = WarhighestDataCenter::GetWarhighestLevelDataByIndex(index);
  if (!level) return;
  const auto ring = EnhanceShow::instance();
  if (index != ring->centerModelIndex()) return ring->TurnTo(index);
  if (level->isOpen == 1) return Open(panels::WarHighestChoosePanel, index);
  // Only the boss in front gets this far, and only when its level is not open.
  Toast("WARHIGHEST_OPENTIPS_WHATDAY", WeekdayText(level->levelId));
}

}  // namespace game::war_highest
