/*
 * Runs the buttons of a replay that set its speed or skip to its end. Init reads which functions
 * are open, starts a countdown for each of the two skip buttons and takes up the saved speed.
 * Refresh moves the countdowns on and carries out a skip that was asked for too early. Each change
 * of speed goes through PlaySpeed, which keeps the game's speed, the label and the button's look
 * in step.
 */
#include <cmath>

#include "data/cross_arena/cross_arena_data_center.h"
#include "data/pvp/pvp_data_center.h"
#include "data/role/role_data_center.h"
#include "data/twin_towers/double_tower_data_center.h"
#include "engine/scene/world.h"
#include "engine/ui/sprite.h"
#include "enums/functions.h"
#include "enums/modes.h"
#include "features/replay_hud/public/pvp_base_panel.h"
#include "features/replay_hud/skip_rules.h"
#include "framework/prefs/player_prefer_entries.h"
#include "shell/game_state.h"
#include "shell/main_root.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/static_data_center.h"
#include "widgets/buttons/button3.h"
#include "widgets/live_values.h"

namespace game::replay_hud {
namespace {

constexpr std::string_view kSpeedOfReplays = "PVP";  // under which the speed is kept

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
    // A locked button doesn't count down: with nothing left, Advance does nothing and the button
    // stays disabled. An unlocked one with a wait of 5 is disabled too, but counts.
    left_ = rule.isLocked ? 0 : rule.wait;
    is_wanted_ = false;
    button.SetIsEnabled(left_ <= 0 && !rule.isLocked);
    text_.Forget();
    // While there is time left, the label belongs to the countdown in Advance.
    if (left_ <= 0) label.SetText(TextOf(key));
  }
  bool IsWaiting() const { return left_ > 0; }
  // Whoever has pressed it too early gets his wish at the end.
  void Want() { is_wanted_ = true; }
  // Returns whether it has just come to its end, and was wanted.
  bool Advance(float seconds) {
    // A countdown that is over, or was never needed, gives false, so a wish is carried out once
    // and not at each later frame.
    if (left_ <= 0) return false;
    left_ -= seconds;
    if (left_ > 0) {
      // Rounded up, so 2.1 seconds show as 3, and 1 stays until the end without a 0 after it.
      text_.Show(*label_, TruncTo<int32_t>(std::ceil(left_)));
      return false;
    }
    label_->SetText(TextOf(key_));
    button_->BeNormal();
    return is_wanted_;
  }

 private:
  Ref<UIButton3> button_;
  Ref<UILabel> label_;
  std::string_view key_;
  float left_ = 0;
  bool is_wanted_ = false;
  NumberText text_;
};

// The speed of a replay, and the ways to its end. The piece is `ReplayControls`.
class ReplayControls : public ReplayPart {
 public:
  void Init(const Replay&) override {
    // Has to be known before PlaySpeed, which compares with it to choose the button's look.
    normal_speed_ = StaticDataCenter::GetPercent(StaticDataCenter::GetConstVO()->pvpBattlefieldDefaultSpeed);
    speed_button_->node().SetActive(RoleDataCenter::IsFunctionOpened(EmFunctionID::BattleSpeedUp));
    speed_flag_->SetActive(speed_button_->node().IsActive());
    skip_.Start(*skip_button_, *skip_label_, "Battle_jump", SkipOfFight());
    skip_all_.Start(*skip_all_button_, *skip_all_label_, "全部跳过", SkipAllOfFight());
    SetSettingSpeedStatus(false);
    const float saved = PlayerPreferEntries::BattleGameSpeed.Get(kSpeedOfReplays);
    // A stored value under 1 counts as no choice. The default is used but not stored, so that
    // whoever has chosen nothing goes on following the table.
    PlaySpeed(saved >= 1 ? saved : normal_speed_, false);
  }

  void Refresh(const Replay& show) override {
    // A sped-up replay can be skipped sooner, but not an air fight.
    const float seconds = PvpDataCenter::IsAirfight() && world().Clock().delta > 0 ? Main::standardDeltaTime
                                                                                   : world().Clock().delta;
    // A wish goes through the same method as a press, so the checks in OnSkipPlay still hold for
    // it.
    if (skip_.Advance(seconds)) OnSkipPlay();
    if (skip_all_.Advance(seconds)) OnAllSkipPlay();
    node().SetActive(!show.IsOver());
  }

  void OnBackKey() override {
    if (!node().IsActive()) return;
    // Three cases: an enabled button skips at once, one that shows but is disabled is treated like
    // an early press, and without a button there is only the message.
    const bool can_skip = skip_button_->node().IsActive() && skip_button_->isEnabled();
    if (can_skip) return OnSkipPlay();
    skip_button_->node().IsActive() ? OnSkipEarly() : Toast("Replay_NoSkip");
  }

  // Of a fight that can't be skipped at all, OnSkipPlay tells why.
  void OnSkipEarly() { skip_.IsWaiting() ? WantSoon(skip_) : OnSkipPlay(); }
  void OnAllSkipEarly() { WantSoon(skip_all_); }

  void OnPlaySpeed() {
    // At normal speed or below, the next step needs the function for double speed. If it is
    // closed, the player is told and the speed stays.
    if (speed_ <= normal_speed_ && !RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::SpeedDouble))
      return;
    // The function for triple speed is asked for only at speed 2. Asked at other speeds, it would
    // show its tip although that step isn't due.
    const bool triple = speed_ == 2 && RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::SpeedThree);
    PlaySpeed(NextSpeed(speed_, {normal_speed_, triple}), true);
  }

  void OnClickSettingSpeedBtn() { SetSettingSpeedStatus(!speed_frame_->IsActive()); }

  // The choices are named by their speeds.
  void OnClickSpeedBtn(int32_t speed) {
    const auto choice = std::ranges::find(kSpeeds, speed, &std::pair<int32_t, EmFunctionID>::first);
    // Speed 1 needs no function and has no entry in kSpeeds. A number found in neither, such as 5,
    // is dropped without a message, while a closed function shows its tip.
    const bool is_open = speed == 1 || (choice != std::end(kSpeeds) &&
                                        RoleDataCenter::IsFunctionOpenedAndShowTips(choice->second));
    if (!is_open) return;
    PlaySpeed(static_cast<float>(speed), true);
    SetSettingSpeedStatus(false);
  }

  void OnSkipPlay() {
    // The floors are checked first, so a player below the limit gets this message and not the tip
    // about the function.
    if (IsBelowSkippedFloors()) {
      return Toast("demand185Tips06", StaticDataCenter::GetConstVO()->endlessToweJumpUse);
    }
    if (NeedsSkipFunction() && !RoleDataCenter::IsFunctionOpenedAndShowTips(EmFunctionID::PvpSkipBattle))
      return;
    replay::RunningReplay::Get()->SkipBattle();
    if (PvpDataCenter::pvpType() == EmPVPType::CrossArena) CrossArenaDataCenter::GoToLastGround();
  }

  void OnAllSkipPlay() {
    // No function is asked for here; SkipAllOfFight has settled in Init whether the button shows
    // and when it opens.
    DoubleClimbTowerDataCenter::SkipAll();
    replay::RunningReplay::Get()->SkipBattle();
  }

 private:
  static void WantSoon(WaitingButton& button) {
    button.Want();
    Toast("Replay_SkipSoon");
  }

  // Saves only what the player has picked himself; Init passes false.
  void PlaySpeed(float speed, bool save) {
    speed_ = speed;
    Main::SetGameSpeed(speed);
    if (save) PlayerPreferEntries::BattleGameSpeed.Set(kSpeedOfReplays, speed);
    // The label drops the fraction: a speed of 1.5 reads ×1, though the game runs at 1.5.
    speed_label_->SetText(Join("×", TruncTo<int32_t>(speed)));
    speed_button_->SetSprite(speed > normal_speed_ ? "ui/round_gold" : "ui/round_paper");
  }

  void SetSettingSpeedStatus(bool shown) {
    speed_frame_->SetActive(shown);
    speed_flag_->SetAngles({0, 0, shown ? 180.0f : 0});
    // The colours are set anew at each opening and closing, so a function that has opened since
    // then shows the next time.
    for (const auto& [speed, function] : kSpeeds) {
      const Ref<Node> choice = speed_frame_->FindInTree(Join(speed));
      // A layout may leave out some of the speeds; those are passed over.
      if (choice)
        choice->GetComponent<UIWidget>()->SetColor(
            RoleDataCenter::IsFunctionOpened(function) ? Color() : Color::Hex(0x968CA0));
    }
  }

  Field<UISprite> speed_button_{"speedBtn"};
  Field<UILabel> speed_label_{"spriteSpeed"};
  Field<Node> speed_flag_{"speedFlag"};
  Field<Node> speed_frame_{"speedFrame"};
  Field<UIButton3> skip_button_{"skipBtn"};
  Field<UILabel> skip_label_{"labelSkip"};
  Field<UIButton3> skip_all_button_{"allSkipBtn"};
  Field<UILabel> skip_all_label_{"allSkipLabel"};

  WaitingButton skip_, skip_all_;
  float speed_ = 1, normal_speed_ = 1;
};

const ComponentClass<ReplayControls, &ReplayControls::OnPlaySpeed, &ReplayControls::OnClickSettingSpeedBtn,
                     &ReplayControls::OnClickSpeedBtn, &ReplayControls::OnSkipPlay,
                     &ReplayControls::OnSkipEarly, &ReplayControls::OnAllSkipEarly,
                     &ReplayControls::OnAllSkipPlay>
    kControlsClass;

}  // namespace
}  // namespace game::replay_hud
