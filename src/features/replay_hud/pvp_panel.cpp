/*
 * Fills the replay overlay with both players, their halos and the buttons that suit the mode, then
 * opens the round popup the mode calls for. The base panel calls Init at opening and again at a
 * restart, and only while a replay is running, so Init has to undo what an earlier run left on
 * screen. Names and statues come from the PvpDataCenter state, while the heroes behind the halos
 * come from the running replay.
 */
#include "data/cross_arena/cross_arena_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "data/year_boss/hit_plannner_data_center.h"
#include "enums/modes.h"
#include "features/formation/public/halo.h"
#include "features/replay_hud/side_info.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_sample.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "panels/DoubleTowerBattleRoundPanel.h"
#include "panels/DoubleTowerBuffPanel.h"
#include "panels/PvpPanel.h"
#include "panels/UIAuroraPanel.h"
#include "panels/UIPantheonBattelSkillPanel.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "widgets/scene/battle_behaviours.h"

namespace game::replay_hud {
namespace {

// The overlay of every replay but the air fight's.
class PvpPanel : public PvpBasePanel {
 public:
  void Init(const Replay&) override {
    PvpDataCenter::HideStrength();
    // ShowPlayer also sums the team's power from the running replay, so both sources have to
    // describe the same fight by now.
    leftPvpInfo->ShowPlayer(PvpDataCenter::State().leftInfo);
    rightPvpInfo->ShowPlayer(PvpDataCenter::State().rightInfo);
    ShowHaloOf(Side::Left, *my_halo_);
    ShowHaloOf(Side::Right, *other_halo_);
    // A button needs its panel to be registered as well as wanted; otherwise a tap would ask for a
    // panel that PanelClasses does not know.
    const auto offers = [](Node& button, std::string_view panel, bool wanted) {
      button.SetActive(wanted && PanelClasses::Find(panel));
    };
    offers(*my_statues_, panels::UIPantheonBattelSkillPanel, !PvpDataCenter::State().myStatueInfo.empty());
    offers(*other_statues_, panels::UIPantheonBattelSkillPanel,
           !PvpDataCenter::State().otherStatueInfo.empty());
    offers(*tower_buffs_, panels::DoubleTowerBuffPanel, PvpDataCenter::IsDoubleTower());
    // A talk from before a restart must not stay over the new run; ShowPlannnerTalk brings it back
    // when there is something to say.
    talk_->node().SetActive(false);
    OpenRoundOfMode();
  }

  void ShowPlannnerTalk(EmHitPlannnerPopType type) override {
    const std::string text = HitPlannnerDataCenter::GetPopTip(type);
    // A type without a text leaves the talk as it is, shown or not.
    if (text.empty()) return;
    talk_text_->SetText(text);
    talk_->Init(talk_->node());
  }

  void ShowMyAuroraPanel() { Open(panels::UIAuroraPanel, formation::kOwnSide); }
  void ShowOppoAuroraPanel() { Open(panels::UIAuroraPanel, formation::kOpposingSide); }
  // The flag picks the side: true for the player's own statues, false for the rival's.
  void ShowMyStatuePanel() { Open(panels::UIPantheonBattelSkillPanel, true); }
  void ShowOppoStatuePanel() { Open(panels::UIPantheonBattelSkillPanel, false); }

 private:
  static void ShowHaloOf(Side side, UISprite& icon) {
    std::vector<int32_t> heroes;
    // Team holds the waiting heroes behind the first team too, so they count for the halo as well.
    for (const replay::Fighter& hero : replay::RunningReplay::Get()->Show().Team(side)) {
      heroes.push_back(hero.entry.heroId);
    }
    formation::ShowHalo(icon, heroes, side == Side::Left);
  }

  // Modes with several fights in a row announce each of them.
  static void OpenRoundOfMode() {
    constexpr int32_t kAnnouncesGround = 0;
    // A cross arena announces its ground in reports too, whereas the double tower below stays
    // silent when the fight is a report.
    if (PvpDataCenter::pvpType() == EmPVPType::CrossArena) {
      return Open(panels::CrossArenaBattlePopupPanel, kAnnouncesGround,
                  CrossArenaDataCenter::State().curGroundIndex);
    }
    if (PvpDataCenter::IsDoubleTower() && !CurrentFight().IsReport())
      Open(panels::DoubleTowerBattleRoundPanel);
  }

  Field<PvpPanelInfo> leftPvpInfo{"leftPvpInfo"};
  Field<PvpPanelInfo> rightPvpInfo{"rightPvpInfo"};
  Field<UISprite> my_halo_{"myAuroraSp"};
  Field<UISprite> other_halo_{"oppoAuroraSp"};
  Field<Node> my_statues_{"playerTempleBtn"};
  Field<Node> other_statues_{"enemyTempleBtn"};
  Field<Node> tower_buffs_{"doubleTowerBuffGo"};
  Field<BattleBehaviorPlannnerTalk> talk_{"plannnerTalkObj"};
  Field<UILabel> talk_text_{"lblPlannerTalk"};
};

const PanelClass<PvpPanel, &PvpPanel::ShowMyAuroraPanel, &PvpPanel::ShowOppoAuroraPanel,
                 &PvpPanel::ShowMyStatuePanel, &PvpPanel::ShowOppoStatuePanel>
    kPvpPanel(panels::PvpPanel);

// The rival of this report is of the player's level, and wears another portrait.
const PanelSample kPvpPanelSample(panels::PvpPanel, {.player = "veteran", .before = [] {
                                                       constexpr int32_t kReport = 0;
                                                       // BeginFight stands among the arguments, so the
                                                       // fight has begun before the report message itself
                                                       // is handled.
                                                       PvpCGMessage::CG_PVP_Battle_Report(
                                                           kReport, 20001, false,
                                                           BeginFight({.report = "20001"}));
                                                     }});

}  // namespace
}  // namespace game::replay_hud
