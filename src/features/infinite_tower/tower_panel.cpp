#include "data/mirror.h"
#include "data/towers/infinite_tower_data_center.h"
#include "panels/InfiniteTowerPanel.h"
#include "shell/game_state.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "tables/rows/heroes.h"
#include "tables/static_data_center.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_sample.h"
#include "ui/widgets/parts.h"
#include "ui/widgets/scene/visited_scene.h"

namespace game::infinite_tower {
namespace {

// A level of the floor: whose it is, and how the climb stands there.
class InfiniteTowerLevelCtrl : public Component {
 public:
  void SetData(std::string_view bossName, int32_t stars, int32_t number, int32_t reached) {
    bossName_->SetText(Join(TextOf("Id_General_LevelNumber", number), " ", bossName));
    successMark_->SetActive(number < reached);
    canChallengeStatus_->SetActive(number == reached);
    cannotChallengeStatus_->SetActive(number > reached);
    for (size_t i = 0; i < stars_.size(); ++i)
      stars_[i]->SetSprite(static_cast<int32_t>(i) < stars ? "marks/star" : "marks/star_off");
  }

 private:
  Field<UILabel> bossName_{"bossName"};
  Field<Node> successMark_{"successMark"};
  Field<Node> canChallengeStatus_{"canChallengeStatus"};
  Field<Node> cannotChallengeStatus_{"cannotChallengeStatus"};
  Field<std::vector<Ref<UISprite>>> stars_{"normalStars"};
};

// How far the climb has come, and the way back.
class InfiniteTowerPanel : public UIPanelCtrlBase, public InfiniteTowerScreen {
 public:
  void OnOpen(const Args&) override {
    Keep(ScreenSlot<InfiniteTowerScreen>::Fill(*this));
    OnClimbInfoAndFloorInfoReceived();
  }

  void OnResume() override { ShowStage(true); }
  void OnPause() override { ShowStage(false); }

  void CloseClick() override {
    const auto scene = GameStateManager::Instance().GetLevelManager().As<VisitedScene>();
    scene ? scene->BackToCity() : UIPanelCtrlBase::CloseClick();
  }

  void OnClimbInfoReceived() override { OnClimbInfoAndFloorInfoReceived(); }
  void OnFloorInfoReceived() override { OnClimbInfoAndFloorInfoReceived(); }
  void OnClimbInfoAndFloorInfoReceived() override {
    const InfiniteTowerState& tower = InfiniteTowerDataCenter::State();
    const bool runs = tower.climbInfo->lastresult == 1;
    floorNumber->SetText(TextOf("Id_General_Floor2", tower.floorInfo->steps));
    failedTip->SetActive(!runs);
    failedTipText->SetText(TextOf("Id_InfiniteTower_FailedTip", tower.floorInfo->steps));
    levelCtrlGroup->SetActive(runs);
    const auto& guards = ItemsOf(tower.floorInfo->passRoleList);
    const auto& stars = ItemsOf(tower.climbInfo->passStarList);
    for (size_t i = 0; i < levels.size(); ++i) {
      levels[i]->node().SetActive(i < guards.size());
      if (i >= guards.size()) continue;
      const auto hero = StaticDataCenter::GetHeroTemplate(guards[i]->passRole);
      levels[i]->SetData(hero ? TextOf(hero->nameType) : "", i < stars.size() ? stars[i]->starcount : 0,
                         static_cast<int32_t>(i) + 1, tower.climbInfo->pass);
    }
  }

 private:
  static void ShowStage(bool shown) {
    if (const auto level = SceneStage::Current()) level->stage->SetActive(shown);
  }

  Field<UILabel> floorNumber{"floorNumber"};
  Field<Node> failedTip{"failedTip"};
  Field<UILabel> failedTipText{"failedTipText"};
  Field<Node> levelCtrlGroup{"levelCtrlGroup"};
  Field<std::vector<Ref<InfiniteTowerLevelCtrl>>> levels{"levels"};
};

const ComponentClass<InfiniteTowerLevelCtrl> kLevelClass("InfiniteTowerLevelCtrl");
const PanelClass<InfiniteTowerPanel> kTowerPanel(UIPanelDefine::InfiniteTowerPanel);
const PanelSample kTowerSample(UIPanelDefine::InfiniteTowerPanel,
                               {.before = [] { GameStateManager::Instance().StartTowerScene(); }});

}  // namespace
}  // namespace game::infinite_tower
