/*
 * Takes a screen through opening, showing, hiding and closing when its manager says so. Opening
 * runs OnOpen, then shows the panel only if the manager's stack still has it as shown. Closing
 * hides it, runs OnClose, ends what belonged to that opening and then opens the places kept for
 * afterwards. The flag shown_ pairs OnPause with an earlier showing. A screen that wants to end
 * calls ClosePanel, which asks the manager, so that the stack stays right.
 */
#include "framework/panels/panel.h"

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/box.h"
#include "framework/anim/sequence.h"
#include "framework/anim/timeline.h"
#include "framework/panels/panel_frame.h"
#include "framework/panels/panel_manager.h"
#include "framework/panels/panel_places.h"
#include "framework/ui_context.h"
#include "shell/game_state.h"
#include "shell/toast.h"

namespace game {
namespace {

constexpr int64_t kCloseWarningFrames = 3;
constexpr int kDepthPerLayer = 10;
constexpr double kLongestDragBlock = 5;

PanelHistory& HistoryOf(Node& panel) {
  const Ref<PanelHistory> history = panel.GetComponent<PanelHistory>();
  return history ? *history : panel.AddComponent<PanelHistory>();
}

PanelMotion AsThePlayerWants(PanelMotion motion) {
  return PanelPorts::Get().AreAnimationsOn() ? motion : PanelMotion::None;
}

}  // namespace

static const ComponentClass<UIPanelCtrlBase, &UIPanelCtrlBase::CloseClick, &UIPanelCtrlBase::ClosePanel>
    kPanelClass;

// Named here, so that not every screen has to know what a timeline is.
UIPanelCtrlBase::UIPanelCtrlBase() : panelAnimation("panelAnimation") {}
UIPanelCtrlBase::~UIPanelCtrlBase() = default;

// Dereferences uimgr_, so code that may run after the panel was given back has to test uimgr_
// first.
UIPanelManager& UIPanelCtrlBase::uimgr() const { return static_cast<UIPanelManager&>(*uimgr_); }

void UIPanelCtrlBase::OpenPanelFromManager(const Args& args) {
  static uint64_t openings = 0;
  open_order_ = ++openings;
  HistoryOf(node()).args = args;
  // Taken before OnOpen, so that news published while the screen is being filled counts as seen:
  // 12 here and 13 later makes HasSeenNews true.
  news_at_opening_ = UiContext::Current().data.Publications();
  closeWarningFrameCount_ = world().Clock().frame + kCloseWarningFrames;
  Mover().Stop();
  SetEnabled(true);
  node().SetActive(true);
  // The screens with which a scene begins come below the pop-ups that arrived while it was loading.
  const bool is_early = &uimgr() == &UiContext::Current().global && GameStateManager::Instance().IsLoading();
  // On layer 2 a panel gets depth 20, an early one 25, which is still below layer 3 at 30.
  panel()->SetDepth(nLayer * kDepthPerLayer + (is_early ? kDepthPerLayer / 2 : 0));
  panel()->BringToFront();
  if (panelAnimation) UTAController::Current().RegisterDirector(*panelAnimation);
  node().Broadcast("OnLocalize");
  node().SetUiHidden(false);
  opening_ = true;
  Guarded(panelID_, [&] {
    try {
      OnOpen(args);
    } catch (...) {
      ClosePanel();  // it would stand there half drawn
      Toast("error_not_available");
      throw;
    }
  });
  opening_ = false;
  // The screen may have found that there is nothing to show, or opened another one that covers it.
  const PanelStack::Entry* place = uimgr_ ? uimgr().Stack().Find(panelID_) : nullptr;
  if (!place) return;
  if (place->shown) {
    ShowPanelFromManager();
    if (const auto frame = node().GetComponent<PanelFrame>()) frame->Opened();
    ArrangeTree(node());  // the motion needs the body's size
    Mover().Come(AsThePlayerWants(motion), Body(), !isFullscreen);
    PlayTimelineAnim();
  }
  if (functionID > 0) PanelPorts::Get().FunctionOpened(functionID);
}

void UIPanelCtrlBase::ShowPanelFromManager() {
  shown_ = true;
  node().SetUiHidden(false);
  UiContext::Current().overlays.Refresh();
  Guarded(panelID_, [&] { OnResume(); });
  // OnResume may have led to the panel being hidden again, so shown_ is read anew; a plain false
  // would wake the subscriptions of a hidden screen.
  subscriptions_.SetCovered(!shown_);
  if (const auto entrance = node().GetComponent<UIAnimManager>()) entrance->Play();
  TellMountPoints("OnFastShow");
}

bool UIPanelCtrlBase::HasSeenNews() const {
  return UiContext::Current().data.Publications() != news_at_opening_;
}

void UIPanelCtrlBase::Refresh() { UiContext::Current().redraws.Refresh(node()); }

void UIPanelCtrlBase::HidePanelFromManager() {
  node().SetUiHidden(true);
  opening_ = false;
  subscriptions_.SetCovered(true);
  // Hiding twice, or closing a panel that is already covered, must not run OnPause a second time.
  if (!std::exchange(shown_, false)) return;
  TellMountPoints("OnFastHide");
  Guarded(panelID_, [&] { OnPause(); });
}

void UIPanelCtrlBase::ClosePanelFromManager(bool isDestroy) {
  // Opened in frame 100, a panel warns up to and including frame 103. It closes all the same.
  if (closeWarningFrameCount_ >= world().Clock().frame) {
    LogWarning("Close panel too fast since opening panel: ", panelID_);
  }
  // Kept now, because hiding clears shown_ and the closing motion further down depends on it.
  const bool was_shown = shown_;
  HidePanelFromManager();
  if (functionID > 0) PanelPorts::Get().FunctionClosed(functionID);
  Guarded(panelID_, [&] { OnClose(); });
  // Going on would tear down the scope and subscriptions of the new opening.
  if (uimgr_ && uimgr().IsPanelOpen(panelID_)) return;  // OnClose has opened it again
  EndScope();
  // EndScope has stopped the routine that would have released the drags later, so it has to happen
  // here.
  ReleaseDrags();
  if (!isDestroy) {
    // Hiding has just made the panel invisible; one that was in sight must be seen again while it
    // moves out.
    node().SetUiHidden(!was_shown);
    Mover().Go(was_shown ? AsThePlayerWants(motion) : PanelMotion::None, Body());
  }
  if (panelAnimation) UTAController::Current().UnregisterDirector(*panelAnimation);
  if (isDestroy) Guarded(panelID_, [&] { ClearLogicRef(); });
  const std::string next = std::exchange(openWhenClose_, "");
  // Both are emptied before anything opens, so the same places can't be opened twice. With A and B
  // below and C as next, the list is A, B, C.
  PanelPlaces below = std::exchange(HistoryOf(node()).below, {});
  if (!next.empty()) below.push_back({.id = next});
  if (!below.empty()) OpenPlaces(std::move(below));
}

// Unlike closing, this plays no motion and opens nothing afterwards, which is why openWhenClose_
// is cleared first.
void UIPanelCtrlBase::Release(bool is_open) {
  ClearOpenWhenClose();
  HidePanelFromManager();
  if (is_open) Guarded(panelID_, [&] { OnClose(); });
  EndScope();
  Guarded(panelID_, [&] { ClearLogicRef(); });
}

// The reference is good only until EndScope puts a new scope in place.
Object& UIPanelCtrlBase::Scope() const { return *scope_; }

void UIPanelCtrlBase::Keep(Shared<Record> token) { scope_->kept.push_back(std::move(token)); }

// The updates of what is inside end a moment later, when the mover switches the node off.
void UIPanelCtrlBase::EndScope() {
  EndSubscriptions();
  // The old scope lets go of the tokens given to Keep, and the next opening finds an empty one.
  scope_ = std::make_unique<OpenScope>();
  StopRoutines();
  for (Component* inside : node().GetComponentsInChildren<Component>(Inactive::Include))
    inside->CancelCalls();
  SetEnabled(false);
}

void UIPanelCtrlBase::CloseClick() {
  if (panelAnimation) panelAnimation->Stop();
  ClosePanel();
}

void UIPanelCtrlBase::ClosePanel() {
  if (!uimgr_) return;  // closed and given back already
  uimgr().ClosePanel(panelID_);
  UiContext::Current().redPoints.panelCloseDelegate(panelID_);
}

void UIPanelCtrlBase::PlayTimelineAnim() {
  UiContext& context = UiContext::Current();
  if (!panelAnimation || !PanelPorts::Get().AreAnimationsOn()) return;
  drags_blocked_ = context.drags.Hold();
  panelAnimation->Play({this, &UIPanelCtrlBase::ReleaseDrags});
  // The timer of an earlier play would release the new hold too soon: played at 0 s and again at 3
  // s, it would end at 5 s instead of 8 s.
  StopRoutine("drags");
  StartRoutine(ReleaseDragsLater(), "drags");
}

// Also when the animation never ends.
Routine UIPanelCtrlBase::ReleaseDragsLater() {
  co_await RealSeconds(kLongestDragBlock);
  ReleaseDrags();
}

void UIPanelCtrlBase::TellMountPoints(std::string_view message) {
  for (const auto& point : guideMountPointArray) {
    if (point) {
      Guarded(panelID_, [&] { point->Call(message); });
    } else {
      LogError("NUll in guideMountPointArray");
    }
  }
}

// A full screen stands still unless a part of it is to move.
Ref<Node> UIPanelCtrlBase::Body() const {
  // Null for a full screen without closeAnim; a pop-up without it moves as a whole.
  return closeAnim || isFullscreen ? Ref<Node>(closeAnim) : Ref<Node>(&node());
}

PanelMover& UIPanelCtrlBase::Mover() {
  const auto mover = node().GetComponent<PanelMover>();
  return mover ? *mover : node().AddComponent<PanelMover>();
}

void UIPanelCtrlBase::OnDestroy() {
  if (panelAnimation) panelAnimation->Stop();
  // The hold is on the context's drags, which other screens share, so it must not outlive the
  // panel.
  ReleaseDrags();
}

}  // namespace game
