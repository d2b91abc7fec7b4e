/*
 * Presents the outcome of a boss fight in steps and then offers to watch it again or to leave.
 * OnOpen fills in the texts, hides what comes later and starts Run, which plays the stars, the
 * rewards and the buttons in turn. A skip stops Run and jumps to the same end, and both ways
 * finish in ShowWaysOn. From then on is_whole_ is set, and closing leaves the fight instead of
 * skipping.
 */
#include "data/items/rewards.h"
#include "data/pvp/fight.h"
#include "data/pvp/pvp_data_center.h"
#include "data/pvp/replay_scene.h"
#include "data/world_boss/world_boss_data_center.h"
#include "engine/format.h"
#include "engine/ui/label.h"
#include "enums/items.h"
#include "features/results/public/first_look.h"
#include "features/results/public/result_animations.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/WorldBossResultPanel.h"
#include "protocol/worldboss.h"
#include "shell/audio_manager.h"
#include "shell/screen_slot.h"
#include "shell/texts.h"
#include "widgets/items/award_grid.h"

namespace game::world_boss {
namespace {

// What a fight against the boss has done, one thing after the other: stars if he has fallen, the rewards, the
// ways on. The result is kept until the player goes, since he may watch the fight again.
class WorldBossResultPanel : public PanelOf<panels::WorldBossResultPanel> {
 public:
  void OnOpen() override {
    first_look_.Begin();
    // An earlier Run must not go on over the freshly hidden parts, and is_whole_ must be false
    // again or the first click would leave at once.
    StopRoutines();
    is_whole_ = false;
    // Whether he has fallen comes from the fight's own result; the damage and rewards come from
    // the kept boss result. The sound of victory is played either way.
    const bool has_fallen = PvpDataCenter::State().result == 1;
    AudioMgr::PlayOutcome(/*won=*/true);
    title->SetText(TextOf(has_fallen ? "WorldBoss_Fallen" : "worldBossTips13"));
    starAnimation->node().SetActive(has_fallen);
    // Scale 0 keeps the rewards out of sight until their animation or a skip shows them.
    rewards->node().SetScale(0);
    watch->node().SetActive(false);
    back->node().SetActive(false);
    // Without a kept result the labels and the grid are left as they are, but the steps still run.
    if (const auto result = WorldBossDataCenter::State().result) {
      thisTimeDmgLbl->SetText(Format("{0:N0}", result->finalHurt));
      totalDmgLbl->SetText(Format("{0:N0}", result->totalHurt));
      rankLbl->SetText(Join(result->rank));
      grid->ShowAwards(result->rewardList);
    }
    StartRoutine(Run());
  }

  void OnSkipClick() {
    if (is_whole_) return;
    // Stopping comes first, or Run would later play its remaining steps over the finished picture.
    StopRoutines();
    if (starAnimation->node().IsActive()) starAnimation->ShowDirect(kStars);
    rewards->ShowDirect();
    ShowWaysOn();
  }
  // It is the end of the replay's scene, so every way out leaves that.
  void CloseClick() override {
    // The first click on close only completes the picture. A later one leaves, provided the first
    // look is over.
    if (!is_whole_) return OnSkipClick();
    if (first_look_.IsOver()) OnContinueClick();
  }
  void OnContinueClick() {
    // Leaving is what drops the result; the replay below keeps it, so this panel can show it again
    // afterwards.
    WorldBossDataCenter::ForgetResult();
    LeaveFight();
  }
  void OnBtnReplayClicked() {
    ClosePanel();
    ScreenSlot<PvpReplayScene>::Call(&PvpReplayScene::Replay);
  }

 private:
  static constexpr int32_t kStars = 3;

  Routine Run() {
    constexpr double kTitle = 0.3;  // seconds until it has come to rest
    co_await Seconds(kTitle);
    // OnOpen activates the star node only if the boss has fallen, so the node itself tells whether
    // there are stars to play.
    if (starAnimation->node().IsActive()) {
      Routine stars = starAnimation->Run(kStars);
      co_await std::move(stars);
    }
    Routine unfolding = rewards->Run();
    co_await std::move(unfolding);
    // A skip makes the same call, so the rewards end up alike on both ways.
    rewards->ShowDirect();
    ShowWaysOn();
  }
  void ShowWaysOn() {
    is_whole_ = true;
    watch->Play();
    back->Play();
  }

  Field<UILabel> title{"title"};
  Field<UILabel> thisTimeDmgLbl{"thisTimeDmgLbl"}, totalDmgLbl{"totalDmgLbl"}, rankLbl{"rankLbl"};
  Field<results::FbJieSuanStarAnimation> starAnimation{"stars"};
  Field<results::FbJieSuanWinAwardGridAnimation> rewards{"awardRow"};
  Field<AwardGridCtrl> grid{"grid"};
  Field<results::FbJieSuanWinBtnAnimation> watch{"watch"}, back{"back"};
  results::FirstLook first_look_;
  bool is_whole_ = false;
};

const PanelClass<WorldBossResultPanel, &WorldBossResultPanel::OnSkipClick,
                 &WorldBossResultPanel::OnContinueClick, &WorldBossResultPanel::OnBtnReplayClicked>
    kResultPanel(panels::WorldBossResultPanel);
// OnOpen reads the result only once, so the sample has to keep one before the panel opens.
const PanelSample kResultSample(panels::WorldBossResultPanel, {.before = [] {
                                  const auto result = MakeShared<GC_Boss_battle_reward_Msg>();
                                  result->finalHurt = 48'210;
                                  result->totalHurt = 131'560;
                                  result->rank = 12;
                                  Rewards won;
                                  won.emplace_back(EItemType::Silver, 0, 12'000);
                                  won.emplace_back(EItemType::Diamond, 0, 30);
                                  result->rewardList = won.ToRewardData();
                                  WorldBossDataCenter::KeepResult(result);
                                }});

}  // namespace
}  // namespace game::world_boss
