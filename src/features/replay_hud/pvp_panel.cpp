#include "data/cross_arena/cross_arena_data_center.h"
#include "data/events/hit_plannner_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/towers/climb_tower_data_center.h"
#include "data/towers/double_tower_data_center.h"
#include "engine/scene/world.h"
#include "enums/functions.h"
#include "features/formation/public/halo.h"
#include "features/replay_hud/side_info.h"
#include "features/replay_hud/skip_rules.h"
#include "panels/CrossArenaBattlePopupPanel.h"
#include "panels/DoubleTowerBattleRoundPanel.h"
#include "panels/PvpPanel.h"
#include "panels/UIAuroraPanel.h"
#include "panels/UIPantheonBattelSkillPanel.h"
#include "protocol/pvp.h"
#include "shell/game_state.h"
#include "shell/main_root.h"
#include "shell/pop_tips.h"
#include "shell/texts.h"
#include "tables/rows/constants.h"
#include "tables/static_data_center.h"
#include "ui/framework/panels/open_panel.h"
#include "ui/framework/panels/panel_class.h"
#include "ui/framework/panels/panel_sample.h"
#include "ui/framework/prefs/player_prefer_entries.h"
#include "ui/widgets/buttons/button3.h"

namespace game::replay_hud {
namespace {

constexpr std::string_view kSpeedOfReplays = "PVP";

// The functions that open the higher speeds.
constexpr std::pair<int32_t, EmFunctionID> kSpeeds[] = {{2, EmFunctionID::SpeedDouble},
                                                        {3, EmFunctionID::SpeedThree},
                                                        {4, EmFunctionID::SpeedFour},
                                                        {8, EmFunctionID::SpeedEight}};

// A button that counts down until it may be pressed.
class WaitingButton {
 public:
  void Start(UIButton3& button, UILabel& label, std::string_view key, const SkipRule& rule) {
    button.node().SetActive(rule.isShown);
    button_ = &button;
    label_ = &label;
    key_ = key;
    left_ = rule.wait;
    button.SetIsEnabled(left_ <= 0);
    text_.Forget();
    if (left_ <= 0) label.SetText(TextOf(key));
  }
  void Advance(float seconds) {
    if (left_ <= 0) return;
    left_ -= seconds;
    if (left_ > 0) return void(text_.Show(*label_, TruncTo<int32_t>(left_)));
    label_->SetText(TextOf(key_));
    button_->BeNormal();
  }

 private:
  Ref<UIButton3> button_;
  Ref<UILabel> label_;
  std::string_view key_;
  float left_ = 0;
  NumberText text_;
};

// The overlay of every replay but the air fight's.
class PvpPanel : public PvpBasePanel {
 public:
  void Init(const Replay&) override {
    normal_speed_ = StaticDataCenter::GetPercent(StaticDataCenter::GetConstVO()->pvpBattlefieldDefaultSpeed);
    speed_button_->node().SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::BattleSpeedUp));
    speed_flag_->SetActive(speed_button_->node().IsActive());
    leftPvpInfo->ShowPlayer(PvpDataCenter::State().leftInfo, false);
    rightPvpInfo->ShowPlayer(PvpDataCenter::State().rightInfo, HidesOpponent());
    ShowHaloOf(Side::Left, *my_halo_);
    ShowHaloOf(Side::Right, *other_halo_);
    const auto offers = [](Node& button, std::string_view panel, bool wanted) {
      button.SetActive(wanted && PanelClasses::Find(panel));
    };
    offers(*my_statues_, UIPanelDefine::UIPantheonBattelSkillPanel,
           !PvpDataCenter::State().myStatueInfo.empty());
    offers(*other_statues_, UIPanelDefine::UIPantheonBattelSkillPanel,
           !PvpDataCenter::State().otherStatueInfo.empty());
    skip_.Start(*skip_button_, *skip_label_, "Battle_jump", SkipOfFight());
    skip_all_.Start(*skip_all_button_, *skip_all_label_, "全部跳过", SkipAllOfFight());
    SetSettingSpeedStatus(false);
    const float saved = PlayerPreferEntries::BattleGameSpeed.Get(kSpeedOfReplays);
    PlaySpeed(saved >= 1 ? saved : normal_speed_, false);
    talk_->SetActive(false);
    OpenRoundOfMode();
  }

  // Back to the normal pace, which is not saved.
  void OnClose() override { Main::SetGameSpeed(1); }

  void Refresh(const Replay& show) override {
    const float seconds = world().Clock().delta;
    skip_.Advance(seconds);
    skip_all_.Advance(seconds);
    controls_->SetActive(!show.IsOver());
    talk_left_ -= seconds;
    if (talk_->IsActive() && talk_left_ <= 0) talk_->SetActive(false);
  }

  void ShowPlannnerTalk(EmHitPlannnerPopType type) override {
    constexpr float kTalkSeconds = 2.5f;
    talk_text_->SetText(HitPlannnerDataCenter::GetPopTip(type));
    talk_->SetActive(true);
    talk_left_ = kTalkSeconds;
  }

  void OnPlaySpeed() {
    if (speed_ <= normal_speed_ && !RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::SpeedDouble))
      return;
    const bool triple = speed_ == 2 && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::SpeedThree);
    PlaySpeed(NextSpeed(speed_, {normal_speed_, triple}), true);
  }

  void OnClickSettingSpeedBtn() { SetSettingSpeedStatus(!speed_frame_->IsActive()); }

  // The choices are named by their speeds.
  void OnClickSpeedBtn(int32_t speed) {
    const auto choice = std::ranges::find(kSpeeds, speed, &std::pair<int32_t, EmFunctionID>::first);
    const bool is_open = speed == 1 || (choice != std::end(kSpeeds) &&
                                        RoleDataCenter::IsFunctionOpenedAndShowTips(choice->second));
    if (!is_open) return;
    PlaySpeed(static_cast<float>(speed), true);
    SetSettingSpeedStatus(false);
  }

  void OnSkipPlay() {
    const BattleType type = GameStateManager::Instance().GetBattleType();
    const int32_t floor = StaticDataCenter::GetConstVO()->endlessToweJumpUse;
    if (type == BattleType::CLIMBTOWER_BATTLE && ClimbTowerDataCenter::State().CurrentTowerLayerID < floor) {
      return UIPopTipsManager::PopText(TextOf("demand185Tips06", floor));
    }
    const bool is_free = type == BattleType::CLIMBTOWER_BATTLE || type == BattleType::CROSSALLIANCE;
    if (!is_free && !RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PvpSkipBattle)) return;
    replay::RunningReplay::Get()->SkipBattle();
    if (PvpDataCenter::pvpType() != EmPVPType::CrossArena) return;
    CrossArenaState& arena = CrossArenaDataCenter::State();
    arena.curGroundIndex = static_cast<int32_t>(arena.pvpBattleDatas.size()) - 1;
  }

  void OnAllSkipPlay() {
    DoubleClimbTowerDataCenter::State().IsClickAllSkip = true;
    replay::RunningReplay::Get()->SkipBattle();
  }

  void ShowMyAuroraPanel() { MUtils::OpenPanel(UIPanelDefine::UIAuroraPanel, {formation::kOwnSide}); }
  void ShowOppoAuroraPanel() { MUtils::OpenPanel(UIPanelDefine::UIAuroraPanel, {formation::kOpposingSide}); }
  void ShowMyStatuePanel() { MUtils::OpenPanel(UIPanelDefine::UIPantheonBattelSkillPanel, {true}); }
  void ShowOppoStatuePanel() { MUtils::OpenPanel(UIPanelDefine::UIPantheonBattelSkillPanel, {false}); }

 private:
  static void ShowHaloOf(Side side, UISprite& icon) {
    std::vector<int32_t> heroes;
    for (const replay::Fighter& hero : replay::RunningReplay::Get()->Show().Team(side)) {
      heroes.push_back(hero.entry.heroId);
    }
    formation::ShowHalo(icon, heroes, side == Side::Left);
  }

  // Modes with several fights in a row announce each of them.
  static void OpenRoundOfMode() {
    constexpr int32_t kAnnouncesGround = 0;
    const auto open = [](std::string_view panel, Args args) {
      if (PanelClasses::Find(panel)) MUtils::OpenPanel(panel, std::move(args));
    };
    if (PvpDataCenter::pvpType() == EmPVPType::CrossArena) {
      return open(UIPanelDefine::CrossArenaBattlePopupPanel,
                  {kAnnouncesGround, CrossArenaDataCenter::State().curGroundIndex});
    }
    if (PvpDataCenter::IsDoubleTower() && !DoubleClimbTowerDataCenter::IsReportPlayback())
      open(UIPanelDefine::DoubleTowerBattleRoundPanel, {});
  }

  // What the fight was started as is forgotten with the first showing, but a repeated replay hides the same.
  bool HidesOpponent() {
    using enum BattleType;
    const BattleType type = GameStateManager::Instance().GetBattleType();
    bool& from_club = CurrentFight().isClubBossBattle;
    if (type == ELITE_BATTLE || type == CLIMBTOWER_BATTLE || type == LOSTBATTLEHYMN || from_club ||
        PvpDataCenter::pvpType() == EmPVPType::WorldBoss || PvpDataCenter::IsDoubleTower()) {
      from_club = false;
      hides_opponent_ = true;
    }
    if (PvpDataCenter::pvpType() == EmPVPType::CrossAlliance) {
      PvpDataCenter::pvpType() = EmPVPType::None;
      hides_opponent_ = !PvpDataCenter::State().rightInfo.showFight;
    }
    return hides_opponent_;
  }

  void PlaySpeed(float speed, bool save) {
    speed_ = speed;
    Main::SetGameSpeed(speed);
    if (save) PlayerPreferEntries::BattleGameSpeed.Set(kSpeedOfReplays, speed);
    speed_label_->SetText(Join("×", TruncTo<int32_t>(speed)));
    speed_button_->SetSprite(speed > normal_speed_ ? "ui/round_gold" : "ui/round_paper");
  }

  void SetSettingSpeedStatus(bool shown) {
    speed_frame_->SetActive(shown);
    speed_flag_->SetAngles({0, 0, shown ? 180.0f : 0});
    for (const auto& [speed, function] : kSpeeds) {
      const Ref<Node> choice = speed_frame_->FindInTree(Join(speed));
      if (choice)
        choice->GetComponent<UIWidget>()->SetColor(
            RoleDataCenter::IsFunctionOpened(function) ? Color() : Color::Hex(0x968CA0));
    }
  }

  Field<PvpPanelInfo> leftPvpInfo{"leftPvpInfo"};
  Field<PvpPanelInfo> rightPvpInfo{"rightPvpInfo"};
  Field<Node> controls_{"controls"};
  Field<UISprite> speed_button_{"speedBtn"};
  Field<UILabel> speed_label_{"spriteSpeed"};
  Field<Node> speed_flag_{"speedFlag"};
  Field<Node> speed_frame_{"speedFrame"};
  Field<UIButton3> skip_button_{"skipBtn"};
  Field<UILabel> skip_label_{"labelSkip"};
  Field<UIButton3> skip_all_button_{"allSkipBtn"};
  Field<UILabel> skip_all_label_{"allSkipLabel"};
  Field<UISprite> my_halo_{"myAuroraSp"};
  Field<UISprite> other_halo_{"oppoAuroraSp"};
  Field<Node> my_statues_{"playerTempleBtn"};
  Field<Node> other_statues_{"enemyTempleBtn"};
  Field<Node> talk_{"plannnerTalkObj"};
  Field<UILabel> talk_text_{"lblPlannerTalk"};

  WaitingButton skip_, skip_all_;
  float speed_ = 1, normal_speed_ = 1, talk_left_ = 0;
  bool hides_opponent_ = false;
};

const PanelClass<PvpPanel> kPvpPanel(UIPanelDefine::PvpPanel,
                                     {{"OnPlaySpeed", &PvpPanel::OnPlaySpeed},
                                      {"OnClickSettingSpeedBtn", &PvpPanel::OnClickSettingSpeedBtn},
                                      {"OnClickSpeedBtn", &PvpPanel::OnClickSpeedBtn},
                                      {"OnSkipPlay", &PvpPanel::OnSkipPlay},
                                      {"OnAllSkipPlay", &PvpPanel::OnAllSkipPlay},
                                      {"ShowMyAuroraPanel", &PvpPanel::ShowMyAuroraPanel},
                                      {"ShowOppoAuroraPanel", &PvpPanel::ShowOppoAuroraPanel},
                                      {"ShowMyStatuePanel", &PvpPanel::ShowMyStatuePanel},
                                      {"ShowOppoStatuePanel", &PvpPanel::ShowOppoStatuePanel}});

const PanelSample kPvpPanelSample(UIPanelDefine::PvpPanel, {.player = "veteran", .before = [] {
                                                              constexpr int32_t kReport = 0;
                                                              PvpCGMessage::CG_PVP_Battle_Report(
                                                                  kReport, 1, false, BeginFight({}));
                                                            }});

}  // namespace
}  // namespace game::replay_hud
