/*
 * Announces the egg event in one panel and opens a drawn egg in another. OpenEgg leaves the
 * caller's callback in an EggOpener on the caller's node, then opens the panel with that node and
 * the name of the method to call. The panel brings the egg in, waits for a tap, shows the gifts
 * and closes with their popup. The callback runs from the panel's OnClose and not from the
 * animation, so the caller's own sequence goes on even if the panel is closed early.
 */
#include "features/recruit/egg_panels.h"

#include "data/items/reward_popup.h"
#include "data/recruit/recruit_data_center.h"
#include "data/recruit/recruit_egg.h"
#include "data_types/CommonRewardPanelClose.h"
#include "engine/ui/label.h"
#include "engine/ui/tween.h"
#include "enums/activities.h"
#include "features/activities/public/activity_view.h"
#include "features/recruit/public/featured.h"
#include "features/recruit/recruit_rules.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_of.h"
#include "framework/panels/panel_sample.h"
#include "panels/RecruitPanel.h"
#include "panels/UIRecruitEggOpenPanel.h"
#include "panels/UIRecruitEggPanel.h"
#include "shell/audio_manager.h"
#include "widgets/effects/particle_effect.h"

namespace game::recruit {
namespace {

// Announces the event in which draws may also bring eggs, which hold gifts.
class UIRecruitEggPanel : public PanelOf<panels::UIRecruitEggPanel> {
 public:
  void OnOpen(bool leadsThere) override {
    gotoBtn->SetActive(leadsThere);
    activities::CloseWithEvent(*this, ActivityType::RecruitEggActivity);
    // Without a current event the time text is left as it is.
    if (const auto activity = RecruitEggDataCenter::Current())
      activityTime->SetText(PeriodText("heroEgg6", activity->startTime, activity->endTime));
  }
  void OnGotoBtn() {
    RecruitEggDataCenter::SetTrigger(RecruitEggDataCenter::TriggerType::AUTO_GOTO);
    if (CheckNoDebt(kRecruitFunction)) Open(panels::RecruitPanel);
  }

 private:
  Field<UILabel> activityTime{"activityTime"};
  Field<Node> gotoBtn{"gotoBtn"};
};

// An egg that opens at a tap. The method of the opener's node is called in the end.
class UIRecruitEggOpenPanel : public PanelOf<panels::UIRecruitEggOpenPanel> {
 public:
  void OnOpen(Ref<Node> opener, std::string method, Shared<RecruitHeroInfo> opened) override {
    opened_ = opened;
    // Both flags are cleared here, since they may still be set from an egg opened before.
    isCanClick_ = rewards_shown_ = false;
    tips->SetShown(false);
    showItemCtrl_ = opener;
    functionName_ = method;
    Listen(EmDataType::CommonRewardPanelClose, &UIRecruitEggOpenPanel::CommonRewardPanelClose);
    StartRoutine(ShowAnimation());
  }
  // However the panel closes, its opener goes on.
  void OnClose() override {
    // The fields are emptied before the message is sent. A second close then sends nothing, and if
    // the opener opens another egg in answer, the values of that one are not wiped.
    const std::string method = std::exchange(functionName_, "");
    const Ref<Node> opener = std::exchange(showItemCtrl_, nullptr);
    if (opener && !method.empty()) opener->Send(method);
  }
  void OnClickBg() {
    // The flag is cleared by the tap that uses it, so quick taps cannot start the opening twice,
    // and taps before the egg is ready do nothing.
    if (std::exchange(isCanClick_, false)) StartRoutine(ShowOpenAnimation());
  }
  void CloseClick() override { OnClickBg(); }  // the surprise is not thrown away

 private:
  static constexpr int32_t kShakeSound = 200017, kOpenSound = 210008;

  // Swings the egg back and forth between -degrees and +degrees, each way taking the given
  // seconds: Rock(5, 0.5f) goes from -5 to 5 in half a second and then back.
  void Rock(float degrees, float seconds) {
    egg->SetAngles({});
    auto& rocking = TweenRotation::Start(*egg, seconds, {0, 0, degrees});
    rocking.from = Vec3{0, 0, -degrees};
    rocking.style = TweenStyle::PingPong;
    rocking.easing = Easing::EaseInOut;
  }

  Routine ShowAnimation() {
    effectShow->Play();
    effectShow2->Play();
    egg->SetScale(0);
    TweenScale::Start(*egg, 0.5f, {1, 1, 1}).easing = Easing::Overshoot;
    co_await RealSeconds(0.5);
    Rock(5, 0.5f);
    co_await RealSeconds(0.5);
    tips->SetShown(true);
    // Taps count from here on, about one second after the start: half a second of growing and half
    // a second of rocking.
    isCanClick_ = true;
  }

  Routine ShowOpenAnimation() {
    tips->SetShown(false);
    AudioMgr::PlaySound(kShakeSound);
    Rock(12, 0.07f);
    TweenScale::Start(*egg, 0.8f, {1.3f, 1.3f, 1}).easing = Easing::EaseIn;
    co_await RealSeconds(0.8);
    // The egg vanishes just as the sound and the effect of opening begin, so that they seem to
    // replace it.
    egg->SetScale(0);
    AudioMgr::PlaySound(kOpenSound);
    effectOpen->Play();
    co_await RealSeconds(0.5);
    // With no gifts there is no popup whose closing could end the panel, so it closes itself.
    if (!opened_ || opened_->heroGiftList->empty()) {
      ClosePanel();
      co_return;
    }
    // Set before the popup is shown, so that its closing is recognised as the one awaited.
    rewards_shown_ = true;
    // UITenRecruitHeroPanel holds rewards back until its batch ends, and the batch cannot end
    // before this egg is done. The gifts must therefore be shown in spite of the hold.
    CommonRewardPanel::Show(opened_->heroGiftList, {.despite_hold = true});
  }

  void CommonRewardPanelClose() {
    // The closing of a reward popup that is not the egg's own may be reported too; before the
    // gifts are shown it is ignored.
    if (rewards_shown_) ClosePanel();
  }

  Field<UILabel> tips{"tips"};
  Field<Node> egg{"egg"};
  Field<UIParticleEffect> effectOpen{"effectOpen"};
  Field<UIParticleEffect> effectShow{"effectShow"};
  Field<UIParticleEffect> effectShow2{"effectShow2"};
  Ref<Node> showItemCtrl_;
  std::string functionName_;
  Shared<RecruitHeroInfo> opened_;
  bool isCanClick_ = false;
  bool rewards_shown_ = false;
};

// Takes the egg panel's message on the opener's node.
class EggOpener : public Component {
 public:
  // The callback is taken out before it runs, because it may open the next egg on the same node
  // and store a new callback, which must not be cleared afterwards.
  void OnEggFinishedCallback() { std::exchange(finished, {})(); }
  Callback<> finished;
};

// Registers the method that OpenEgg names as a string; if it is renamed, both places must change.
const ComponentClass<EggOpener, &EggOpener::OnEggFinishedCallback> kEggOpenerClass;
const PanelClass<UIRecruitEggPanel, &UIRecruitEggPanel::OnGotoBtn> kEggPanel(panels::UIRecruitEggPanel);
const PanelSample kEggSample(panels::UIRecruitEggPanel,
                             {.player = "reveller", .args = [] { return Args{true}; }});
const PanelClass<UIRecruitEggOpenPanel, &UIRecruitEggOpenPanel::OnClickBg> kEggOpenPanel(
    panels::UIRecruitEggOpenPanel);
// With a null opener and an empty method, OnClose has nobody to tell.
const PanelSample kEggOpenSample(panels::UIRecruitEggOpenPanel, {.args = [] { return Args{nullptr, ""}; }});

}  // namespace

void OpenEgg(const Shared<RecruitHeroInfo>& egg, Node& opener, Callback<> finished) {
  // An opener already on the node is used again, so one node keeps one EggOpener and a second
  // OpenEgg replaces the callback.
  const auto known = opener.GetComponent<EggOpener>();
  (known ? *known : opener.AddComponent<EggOpener>()).finished = std::move(finished);
  Open(panels::UIRecruitEggOpenPanel, &opener, "OnEggFinishedCallback", egg);
}

}  // namespace game::recruit
