/*
 * Runs the title screen on which a logged-in player enters the chosen server. OnOpen fits the
 * buttons to the platform and slides the account line in for a moment. A tap on the entry button
 * goes through EnterGame, which refreshes the server list, then EnterWhenFree, which waits until
 * nothing covers the title and moves the login on to the game server. Two times, busy_until_ and
 * next_tap_, hold back further taps meanwhile.
 */
#include "data/role/store_review.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "enums/login.h"
#include "features/login/title.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "framework/ui_context.h"
#include "panels/Announcement.h"
#include "panels/UIHelpPanel.h"
#include "panels/UILoginServerPanel.h"
#include "platform/analytics.h"
#include "platform/login/start_up_port.h"
#include "platform/platform_manager.h"
#include "shell/game_state.h"
#include "shell/input_blocker.h"
#include "shell/texts.h"
#include "shell/toast.h"

namespace game::login {
namespace {

// Seconds.
constexpr double kTapGap = 1;
constexpr double kEnterPatience = 6;  // for which a second tap is told that the first is under way
constexpr double kGreetingTime = 3;

// The title after the login, from which the player enters the chosen server.
class UILoginServerPanel : public PanelOf<panels::UILoginServerPanel, TitleScreen> {
 public:
  void OnOpen() override {
    // Otherwise a wait left from an earlier opening would turn the first tap away.
    busy_until_ = 0;
    userCenterBtn->SetActive(PlatformManager::IsSupportUserCenter());
    serviceBtn->SetActive(PlatformManager::Binding().HasServiceQuestion());
    changeAccountBtn->SetActive(PlatformManager::IsNeedRegistUser());
    ageRating->SetActive(!IsIOSAuditServer());
    const int32_t platform = PlatformManager::platformType();
    // Other editions' accounts have no name that the player would know.
    const bool named = Login().isGuest || platform == PlatformManager::PLATFORM_NOPLATFORM ||
                       platform == PlatformManager::PLATFORM_APPSTORE;
    lblUserID->SetText(named ? TextOf("Login_Success", Login().loginAccount)
                             : TextOf("Login_Default_Account"));
    // Ends routines left from an earlier opening, so that two greetings do not move the same
    // label.
    StopRoutines();
    StartRoutine(Greet());
  }

  void EnterGame() {
    const double now = world().Clock().real_time;
    // The two limits differ in effect: before busy_until_ a tap gets a message, before next_tap_
    // it is dropped silently. A tap at second 10 sets them to 16 and 11. If the refresh fails at
    // 10.5, busy_until_ falls to 0, taps are dropped until 11 and then work again.
    if (now < busy_until_) return Toast("Mineral_RequestCoolDown");
    if (now < next_tap_) return;
    next_tap_ = now + kTapGap;
    // Runs out by itself, so a refresh that gets no answer does not lock the button for good.
    busy_until_ = now + kEnterPatience;
    GameStateManager::Instance().ClearLastUserData();
    Analytics::Get().Track("ThinkingEnterGame", {{"Key_EnterGame", "点击进入游戏"}});
    StartUpPort::Get().RefreshServerInfos({&Scope(), [this](bool good) {
                                             // After a good answer the time stays set, since the
                                             // entry may still have to wait in EnterWhenFree.
                                             if (!good) busy_until_ = 0;
                                             if (good) StartRoutine(EnterWhenFree(), "enter");
                                           }});
  }
  void ChangeAccount() { Login().ChangeAccount(); }
  void EnterUserCenter() {
    Analytics::Get().SendAnalyticsEvt(PublisherEvent::UserCenter);
    Login().EnterUserCenter();
  }
  void OnClick16Plus() {
    Open(panels::UIHelpPanel, TextOf("CARPATips02"), Value(), TextOf("Login_AgeTitle"));
  }
  void OnClickAIHelp() { PlatformManager::EnterServiceQuestion(); }

 private:
  // The title takes taps while it still asks for the news, and other requests may have begun after the tap.
  Routine EnterWhenFree() {
    if (Login().is_news_awaited) ForceInputCtrl::ShowForceInputPanel(TextOf("Mineral_RequestCoolDown"));
    // Both are tested again in each frame, because the news panel may open just as the block ends.
    // If neither is there, the login moves on without waiting a frame.
    while (ForceInputCtrl::IsActive() || UIPanelManagerGlobal::Instance().IsPanelOpen(panels::Announcement))
      co_await NextFrame();
    busy_until_ = 0;  // from here on, touches are blocked until there is an answer
    Login().SetLoginState(LoginState::LS_LOGIN_GAMESERVER);
  }
  Routine Greet() {
    // Plays the same tween forth and back, with the pause counted in real seconds.
    tweenUserID->PlayForward();
    co_await RealSeconds(kGreetingTime);
    tweenUserID->PlayReverse();
  }

  Field<UILabel> lblUserID{"lblUserID"};
  Field<TweenPosition> tweenUserID{"tweenUserID"};
  Field<Node> userCenterBtn{"userCenterBtn"};
  Field<Node> serviceBtn{"serviceBtn"};
  Field<Node> changeAccountBtn{"changeAccountBtn"};
  Field<Node> ageRating{"icon_16+"};
  // Compared with the clock's real_time; 0 holds nothing back.
  double busy_until_ = 0;  // real time
  double next_tap_ = 0;
};

const PanelClass<UILoginServerPanel, &UILoginServerPanel::EnterGame, &UILoginServerPanel::ChangeAccount,
                 &UILoginServerPanel::EnterUserCenter, &UILoginServerPanel::OnClick16Plus,
                 &UILoginServerPanel::OnClickAIHelp>
    kLoginServerPanel(panels::UILoginServerPanel);
const PanelSample kLoginServerSample(panels::UILoginServerPanel, {.before = [] {
                                       // Gives the account line a name to show, as no login has
                                       // run before the sample.
                                       Login().loginAccount = "lantern7";
                                       OpenStage();
                                     }});

}  // namespace
}  // namespace game::login
