/*
 * Points at the target of a guide step and relays touches on a transparent area to the real
 * receiver. SetData enters Waiting, where Wait looks for the target each frame; once ReachableBox
 * yields a box, PointAtTarget starts the flight and Follow changes to Shown on arrival. A target
 * that is lost or covered leads back to Waiting. A tap or a finished drag leads to Answered, which
 * lasts until the next step or Hide. Only Enter changes phase_, and step_ must be set before any
 * phase but Off.
 */
#include "features/guide/guide_pointer.h"

#include <algorithm>

#include "battle/view/running_battle.h"
#include "core/numbers.h"
#include "data/recruit/newbie_up.h"
#include "engine/draw/image.h"
#include "engine/draw/screen.h"
#include "engine/draw/texture.h"
#include "engine/ui/box.h"
#include "engine/ui/tween.h"
#include "enums/guide.h"
#include "features/global/public/dialogs.h"
#include "features/guide/beginners_guide.h"
#include "features/guide/public/guide_engine.h"
#include "framework/anim/capped_time.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_frame.h"
#include "framework/panels/top_window.h"
#include "shell/game_state.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "widgets/screen_points.h"

namespace game::guide {
namespace {

constexpr int32_t kNewbieUpLesson = 5230, kNewbieUpMountPoint = 6000002;
constexpr int kSpotPixels = 128;
constexpr float kSpotInner = 0.78f, kSpotOuter = 0.96f;  // of the texture's radius
constexpr float kSpotMargin = 14, kMaxSpotRadius = 190, kMinTouchSide = 72;
constexpr float kArrowGap = 44;

// The answer that brings a target may still come.
bool WaitsForServer() { return TopPanelWindow::isFlower() || global::ReconnectPanelIsOpen(); }

// Half the diagonal plus the margin, up to the maximum: a box of 60 by 80 gives 50 + 14 = 64, and
// one of 600 by 800 gives 190 instead of 514.
float SpotRadius(const Rect& box) { return std::min(box.Size().Length() / 2 + kSpotMargin, kMaxSpotRadius); }

Image SpotImage() {
  Image image(kSpotPixels, kSpotPixels);
  for (int y = 0; y < kSpotPixels; ++y) {
    for (int x = 0; x < kSpotPixels; ++x) {
      // Measured from the pixel's centre and scaled so that 1 is the texture's radius. Up to 0.78
      // the shade is 0, at 0.87 about 127, and from 0.96 on 255.
      const float distance = (Vec2{x + 0.5f, y + 0.5f} / (kSpotPixels / 2.f) - Vec2{1, 1}).Length();
      const auto shade = static_cast<uint8_t>(
          255 * std::clamp((distance - kSpotInner) / (kSpotOuter - kSpotInner), 0.f, 1.f));
      image.At(x, y) = {shade, shade, shade, shade};
    }
  }
  return image;
}

// The transparent area over the target.
class GuideUIEventTrigger : public Component, public PointerTarget {
 public:
  void OnPress(bool pressed) override { Pointer().OnClickAreaPress(pressed); }
  void OnClick() override { Pointer().OnClickAreaClick(); }
  void OnDragStart() override { Pointer().OnClickAreaDragStart(); }
  void OnDrag(Vec2 delta) override { Pointer().OnClickAreaDrag(delta); }
  void OnDragEnd() override { Pointer().OnClickAreaDragEnd(); }

 private:
  // The trigger has to lie below a GuidePointerCtrl in the tree, since the result is dereferenced.
  GuidePointerCtrl& Pointer() const { return *node().GetComponentInParent<GuidePointerCtrl>(); }
};

const ComponentClass<GuideUIEventTrigger> kEventTriggerClass;
const ComponentClass<GuideFocusEffect> kFocusEffectClass;
const ComponentClass<GuidePointerCtrl> kPointerClass;

}  // namespace

void GuideFocusEffect::OnWake() {
  // Kept in a member because the widget is given only a raw pointer to it.
  spot_ = std::make_unique<Texture>(SpotImage());
  node().GetComponent<UITexture>()->SetTexture(spot_.get());
}

void GuideFocusEffect::Aim(Vec2 centre, float radius) {
  centre_ = centre;
  radius_ = radius;
}

// The texture's dark rim is drawn on to the edges of the screen.
void GuideFocusEffect::OnLateUpdate() {
  const Vec2 screen = MainScreen().Size();
  // The larger distance on each axis leads to the farthest corner: on a 1280 by 720 screen with
  // the centre at (200, 100) it is (1080, 620).
  const Vec2 corner{std::max(centre_.x, screen.x - centre_.x), std::max(centre_.y, screen.y - centre_.y)};
  timer_ = std::min<float>(timer_ + CappedRealDelta(), focusTime);
  const float left = 1 - timer_ / focusTime;
  // The side at which the clear circle has the wanted radius: 78 needs 2 * 78 / 0.78 = 200. At the
  // start the radius reaches the farthest corner, so nothing is dark yet, and squaring the
  // remaining time makes the circle slow down as it closes.
  const float side = 2 * (radius_ + (corner.Length() - radius_) * left * left) / kSpotInner;
  // Lays the texture's middle on centre_. With a side of 200 and centre_.x at 300, the left edge
  // of the screen is at u = -1, well outside the texture.
  node().GetComponent<UITexture>()->SetUvRect(
      {0.5f - centre_.x / side, 0.5f - centre_.y / side, screen.x / side, screen.y / side});
}

void GuidePointerCtrl::PlayFocusEffect() {
  focusEffect->Play();
  tipWidget->node().SetScale(1.15f);
  TweenScale::Start(tipWidget->node(), 0.3f, {1, 1, 1});
}

void GuidePointerCtrl::SetData(const GuideStep& tmpl) {
  step_ = &tmpl;
  missing_for_ = 0;
  // Expects x and y separated by a comma. With fewer than two numbers there is no offset, and
  // further ones are ignored.
  const std::vector<int32_t> offset = MUtils::SplitToIntList(tmpl.fingerTipsOffset, ",");
  tip_offset_ =
      offset.size() < 2 ? Vec2() : Vec2(static_cast<float>(offset[0]), static_cast<float>(offset[1]));
  tipText->SetText(TextOf(tmpl.fingerTipsDes));
  const EmGuidePresentation presentation = PresentationOf(tmpl);
  // Steps of other kinds have no target to show and leave the pointer off. IsDrag reads step_,
  // which is why that is set first.
  const bool points = presentation == EmGuidePresentation::Default || IsDrag();
  maskBg->SetActive(points);
  Enter(points ? Phase::Waiting : Phase::Off);
  // Looks for the target at once, so one that is already there is not left waiting for the next
  // frame.
  if (points) Wait(0);
}

void GuidePointerCtrl::Hide() { Enter(Phase::Off); }

void GuidePointerCtrl::OnClose() {
  Hide();
  flight_.Stop();
}

// Visibility is worked out anew from the phase on each change, so no part depends on the phase
// before. Entering a phase also restarts time_, even if it is the same phase.
void GuidePointerCtrl::Enter(Phase phase) {
  phase_ = phase;
  time_ = 0;
  const bool points = phase == Phase::Flying || phase == Phase::Shown, shown = phase == Phase::Shown;
  if (!points) {
    // The receiver of a drag that is cut short must not be left holding it.
    if (std::exchange(dragging_, false) && PointerEvents::Current().CurrentTouch())
      Relay(&PointerTarget::OnDragEnd);
    // Gives up the pause taken in PointAtTarget, so the game is not held while there is nothing to
    // point at.
    pause_ = nullptr;
  }
  // Hide may come before the first SetData, when step_ is still null. The order of the tests keeps
  // IsDrag from being called then.
  focusEffect->node().SetActive(points && !IsDrag());
  hand->SetActive(points);
  finger->SetShown(true);
  clickArea->node().SetActive(shown || (points && !IsDrag()));  // who is quicker than the hand need not wait
  ring->node().SetActive(shown);
  arrow->node().SetActive(shown && IsDrag());
  tipWidget->node().SetActive(shown && !step_->fingerTipsDes.empty());
  bgArrow->node().SetActive(false);
}

void GuidePointerCtrl::OnUpdate() {
  const float seconds = world().Clock().real_delta;
  if (phase_ == Phase::Off) return;
  if (phase_ == Phase::Waiting || phase_ == Phase::Answered) return Wait(seconds);
  // Once a drag is under way the target needs only a box on the screen; being covered no longer
  // interrupts it.
  const std::optional<Rect> box = dragging_ && target_ ? target_->ScreenBox() : ReachableBox();
  if (!box) return Enter(Phase::Waiting);
  Follow(*box, seconds);
}

void GuidePointerCtrl::Wait(float seconds) {
  // Time spent loading counts neither towards unmasking nor towards giving up.
  if (GameStateManager::Instance().IsLoading()) return;
  time_ += seconds;
  if (time_ > kSecondsBeforeUnmasking) maskBg->SetActive(false);
  // After an answer only the unmasking above goes on; the target is not looked for again.
  if (phase_ == Phase::Answered) return;

  // A drag ends at the target of the step that follows, so without a next step it has no
  // destination.
  const auto next = IsDrag() ? GetNextGuideTemplate() : nullptr;
  target_ = GetMountPoint(step_->finishArgument);
  destination_ = next ? GetMountPoint(next->finishArgument) : nullptr;
  if (target_) target_->SetSceneGuide(step_->finishArgument2);
  if (destination_) destination_->SetSceneGuide(next->finishArgument2);
  if (ReachableBox()) return PointAtTarget();

  const bool exists =
      target_ && target_->ScreenBox() && (!IsDrag() || (destination_ && destination_->ScreenBox()));
  // Counts unbroken absence only. A target that exists but is covered sets it back to 0, so a
  // lesson is not given up for that, however long it lasts.
  missing_for_ = exists || WaitsForServer() ? 0 : missing_for_ + seconds;
  // For this one lesson the target is known not to come when its event is closed, so the 20
  // seconds are not waited out.
  const bool cannot_come = !target_ && step_->groupID == kNewbieUpLesson &&
                           step_->finishArgument == kNewbieUpMountPoint &&
                           !NewbieUpControl::CheckNewbieUpIsOpen();
  if (!cannot_come && missing_for_ < kSecondsBeforeGivingUp) return;
  // Hidden first, because ending the group may bring in another step, which a later Hide would
  // switch off again.
  Hide();
  FinishCurrentGuideGroup();
}

// Null unless a finger would reach the target if the guide were not there.
std::optional<Rect> GuidePointerCtrl::ReachableBox() const {
  // The mount point must still be the one registered under this id; if another has taken its
  // place, Wait has to look it up anew.
  if (!target_ || GetMountPoint(step_->finishArgument) != target_) return std::nullopt;
  if (IsDrag() && !(destination_ && destination_->ScreenBox())) return std::nullopt;
  const std::optional<Rect> box = target_->ScreenBox();
  const Vec2 screen = MainScreen().Size();
  if (!box || !Rect{0, 0, screen.x, screen.y}.Contains(box->Centre())) return std::nullopt;
  const Node& guide = node().GetComponentInParent<UIPanelCtrlBase>()->node();
  const Node& receiver = target_->Receiver();
  const bool in_scene = target_->guideBindType() != EmGuideBindType::normal;
  // The first hit that does not belong to the guide decides. A target in the scene counts as
  // reached if that hit is in no panel, any other target if the hit lies under its receiver.
  for (const Node* hit : PointerEvents::Current().AllAt(box->Centre())) {
    if (hit->IsUnder(&guide)) continue;
    const bool reached = in_scene ? !hit->GetComponentInParent<UIPanelCtrlBase>() : hit->IsUnder(&receiver);
    return reached ? box : std::nullopt;
  }
  return std::nullopt;
}

void GuidePointerCtrl::PointAtTarget() {
  // If a component of the receiver says that it cannot be dragged, the player could never finish
  // the step, so it is reported as done without being shown.
  const auto refuses = [](const Component* component) {
    const auto* drag = dynamic_cast<const GuidedDrag*>(component);
    return drag && !drag->CanBeDragged();
  };
  if (IsDrag() && std::ranges::any_of(target_->Receiver().Components(), refuses)) {
    Enter(Phase::Answered);
    return BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DragFinished, step_->finishArgument);
  }
  // Relies on Wait having just received a box from ReachableBox.
  const Rect box = *target_->ScreenBox();
  maskBg->SetActive(true);
  flight_.Play(box.Centre(), step_->flySign);
  focusEffect->Stop();
  // Directions are quarter turns, so 1 means 90 degrees.
  hand->SetAngles({0, 0, 90.f * static_cast<float>(step_->fingerDirection)});
  Enter(Phase::Flying);
  if (step_->isPause == 1) pause_ = PauseGame();
  // Places everything within this frame, so the parts are not seen where the last step left them.
  Follow(box, 0);
}

void GuidePointerCtrl::Follow(const Rect& box, float seconds) {
  // FingerDelay is in milliseconds: 500 hides the hand and the spot for half a second and holds
  // back the flight, while the click area of a tap step already takes taps.
  time_ += seconds;
  // What has just come may be looked at before all else goes dark.
  const bool points = phase_ == Phase::Shown || time_ * 1000 >= static_cast<float>(step_->FingerDelay);
  hand->SetActive(points);
  focusEffect->node().SetActive(points && !IsDrag());
  const bool arrived = points && flight_.Step(box.Centre(), CappedRealDelta());
  if (phase_ == Phase::Flying && arrived) {
    // This sets time_ back to 0, so the ring's pulse and WasSeen both count from the arrival.
    Enter(Phase::Shown);
    if (step_->autoFocus == 1) PlayFocusEffect();
  }
  focusEffect->Aim(flight_.Position(), SpotRadius(box));
  MoveToScreen(*hand, flight_.Position());
  finger->SetAlpha(phase_ == Phase::Shown || !arrived ? 1 : 0);
  MoveToScreen(clickArea->node(), box.Centre());
  // Small targets get a larger area to touch: 40 by 100 becomes 72 by 100.
  clickArea->SetSize({std::max(box.width, kMinTouchSide), std::max(box.height, kMinTouchSide)});
  if (phase_ != Phase::Shown) return;
  ShowFinger(box);
  ShowTip(box);
}

void GuidePointerCtrl::ShowFinger(const Rect& box) {
  // For a tap the goal is the target itself, and for a drag it is the destination, so the ring
  // marks where the finger should end.
  const Vec2 origin = box.Centre(),
             goal = IsDrag() && destination_ ? destination_->ScreenBox().value_or(box).Centre() : origin;
  // Runs from 0 to 1 every second. Halfway the ring has a scale of 0.85 and an alpha of 0.75.
  const float pulse = std::fmod(time_, 1.f);
  MoveToScreen(ring->node(), goal);
  ring->node().SetScale(0.6f + 0.5f * pulse);
  ring->SetAlpha(1 - pulse * pulse);
  finger->node().SetPosition({0, IsDrag() ? 0 : -WaitingFingerLift(time_), 0});
  if (!IsDrag()) return;

  const auto pose = GuidePointerDragAnimation::At(time_, origin, goal);
  MoveToScreen(*hand, pose.position);
  // The example finger vanishes while the player is dragging.
  finger->SetAlpha(dragging_ ? 0 : pose.alpha);
  MoveToScreen(arrow->node(), (origin + goal) / 2);
  // Leaves a gap at both ends: 200 between the points gives 200 - 88 = 112, and at 132 or less the
  // height stays at 44.
  arrow->SetHeight(std::max((goal - origin).Length() - 2 * kArrowGap, kArrowGap));
  arrow->node().SetAngles({0, 0, GuidePointerDragAnimation::ArrowAngle(origin, goal)});
}

void GuidePointerCtrl::ShowTip(const Rect& box) {
  if (!tipWidget->node().IsActive()) return;
  // The tip's size depends on its text, so the tree is arranged before Size is read below.
  ArrangeTree(tipWidget->node());
  const TipPlace place = PlaceTip(EmGuideTipTextPos{step_->fingerTipsPos}, box, tipWidget->Size(),
                                  bgArrow->Height() - kSpotMargin, tip_offset_, MainScreen().Size());
  MoveToScreen(tipWidget->node(), place.bubble);
  bgArrow->node().SetActive(place.arrow.has_value());
  if (!place.arrow) return;
  MoveToScreen(bgArrow->node(), *place.arrow);
  bgArrow->node().SetAngles({0, 0, place.arrowAngle});
}

// The receiver finds itself as the pressed and dragged node of the touch.
template <class... Parameters>
void GuidePointerCtrl::Relay(void (PointerTarget::*message)(Parameters...), Parameters... arguments) {
  if (!target_) return;
  PointerEvents& events = PointerEvents::Current();
  const Shared<PointerTouch> real = events.CurrentTouch();
  // A copy is changed, so the real touch keeps its own nodes and can be put back afterwards. There
  // has to be a current touch, since it is dereferenced here.
  const auto relayed = MakeShared<PointerTouch>(*real);
  relayed->pressed = relayed->dragged = relayed->current = &target_->Receiver();
  events.SetCurrentTouch(relayed);
  PointerEvents::Notify(relayed->pressed, message, arguments...);
  events.SetCurrentTouch(real);
}

void GuidePointerCtrl::OnClickAreaPress(bool pressed) { Relay(&PointerTarget::OnPress, pressed); }

// Whoever taps what is to be dragged sees the drag from its beginning.
void GuidePointerCtrl::OnClickAreaClick() {
  if (phase_ == Phase::Shown && IsDrag()) {
    time_ = 0;
    return PlayFocusEffect();
  }
  if (!TakesTap()) return;
  AnswerTap([this] {
    // A target bound to a battle post has that post selected directly; only the others are sent a
    // click.
    if (const std::optional<int32_t> post = target_->BoundPost()) {
      battle::RunningBattle::Get()->SelectPost(post);
    } else {
      Relay(&PointerTarget::OnClick);
    }
  });
}

void GuidePointerCtrl::PressBackKey() {
  // The key counts as the tap only if the receiver can close a panel; otherwise nothing happens
  // here.
  const auto closer = TakesTap() ? target_->Receiver().GetComponent<PanelCloser>() : nullptr;
  if (closer) AnswerTap([&] { closer->Close(); });
}

bool GuidePointerCtrl::TakesTap() const {
  // A tap is accepted during the flight too, but a drag step never takes one as its answer.
  return (phase_ == Phase::Shown || phase_ == Phase::Flying) && !IsDrag() && target_;
}

template <class Action>
void GuidePointerCtrl::AnswerTap(const Action& act) {
  // The id is copied because act may bring in the next step and replace step_. Answered is entered
  // before act for the same reason, as it would otherwise overwrite the new step's phase; it also
  // makes TakesTap refuse a second tap.
  const int32_t id = step_->finishArgument;
  Enter(Phase::Answered);
  act();
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::MountPointClicked, id);
}

void GuidePointerCtrl::OnClickAreaDragStart() {
  // A drag that starts before the hand has arrived is not relayed, and neither are its later moves
  // or its end.
  dragging_ = phase_ == Phase::Shown && IsDrag();
  if (dragging_) Relay(&PointerTarget::OnDragStart);
}

void GuidePointerCtrl::OnClickAreaDrag(Vec2 delta) {
  if (dragging_) Relay(&PointerTarget::OnDrag, delta);
}

// A hero who is let go beside the post has not been placed, so the step is shown once more, as after a drag
// that the window lost.
void GuidePointerCtrl::OnClickAreaDragEnd() {
  // If Enter has already cut the drag short, the receiver has had its OnDragEnd and must not get a
  // second one.
  if (!std::exchange(dragging_, false)) return;
  const std::optional<int32_t> post = destination_ ? destination_->BoundPost() : std::nullopt;
  // Worked out before the relays below, which may change the battle or the touch. Without a bound
  // post only a cancelled touch counts as missed.
  const bool missed = std::ranges::any_of(Input::Current().Touches(), &Touch::canceled) ||
                      (post && battle::RunningBattle::Get()->PostAt(
                                   PointerEvents::Current().CurrentTouch()->position) != post);
  const int32_t id = step_->finishArgument;
  Relay(&PointerTarget::OnDragEnd);
  Relay(&PointerTarget::OnPress, false);
  // The receiver has been told of the end in either case. After a miss the phase stays Shown, so
  // the pointer goes on showing the drag.
  if (missed) return;
  Enter(Phase::Answered);
  BeginnersGuideLogic::ProcessEvent(EmGuideEvent::DragFinished, id);
}

}  // namespace game::guide
