#include "features/global/public/blockers.h"

#include <limits>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/label.h"
#include "features/global/public/loading_panel.h"

// All times are real ones, so that these also work while the game is paused. Their signs leave the loading
// screen alone, which has its own bar.
namespace game::global {
namespace {

constexpr double kNever = std::numeric_limits<double>::infinity();
constexpr double disableDelayTime = 0.15;  // for the next request of a row
constexpr float kLeastCloseAuto = 0.5f;
constexpr double kCloudDelay = 2, kLongestLoadBlock = 5;
constexpr double FlowerShowDelayTime = 1;

double RealNow() { return World::Current().Clock().real_time; }

// Takes all touches while the game waits, for instance for an answer, and may say why.
class ForceInputBlocker : public Component {
 public:
  // The newest switch-on owns the time, so an old automatic close never lifts a newer block.
  void SwitchOn(std::string_view message, float closeAuto) {
    hide_at_ = closeAuto > kLeastCloseAuto ? RealNow() + closeAuto : kNever;
    node().SetActive(true);
    lblShowStr->SetText(message);
    ShowMessage();
  }
  void SwitchOff() { hide_at_ = std::min(hide_at_, RealNow() + disableDelayTime); }
  bool SaysWhy() const { return node().IsActive() && objBg->IsActive(); }
  void OnUpdate() override {
    ShowMessage();
    if (RealNow() >= hide_at_) node().SetActive(false);
  }

 private:
  void ShowMessage() { objBg->SetActive(!lblShowStr->Text().empty() && !UILoadingPanel::IsShown()); }

  Field<UILabel> lblShowStr{"lblShowStr"};
  Field<Node> objBg{"objBg"};
  double hide_at_ = 0;
};

// Takes them while a panel loads, and in the frame in which it comes, since it has no place there yet.
class LoadForceInput : public Component {
 public:
  void ShowForceInputPanel(bool isShow) {
    loads_ = isShow;
    if (!isShow) return;
    shown_at_ = RealNow();
    disableObj->SetActive(false);
    node().SetActive(true);
  }
  void OnUpdate() override {
    disableObj->SetActive(RealNow() >= shown_at_ + kCloudDelay);
    if (!loads_ || RealNow() >= shown_at_ + kLongestLoadBlock) node().SetActive(false);
  }

 private:
  Field<Node> disableObj{"disableObj"};  // the sign that it takes a while
  bool loads_ = false;
  double shown_at_ = 0;
};

// The blockers sleep until they are needed, so this records where they are.
class TopBlockers : public Component {
 public:
  void OnWake() override { instance = this; }

  // Outlives the login: the top window does, too.
  static inline Ref<TopBlockers> instance;

  Field<ForceInputBlocker> forceInputCtrl{"forceInputCtrl"};
  Field<LoadForceInput> loadInputCtrl{"loadInputCtrl"};
};

// Keeps the spinner hidden during a short wait, and while a message with its own tells of it.
class LoadingFlowerCtrl : public Component {
 public:
  void OnEnable() override {
    show_at_ = RealNow() + FlowerShowDelayTime;
    flowerGo->SetActive(false);
  }
  void OnUpdate() override {
    const bool is_told = UILoadingPanel::IsShown() || TopBlockers::instance->forceInputCtrl->SaysWhy();
    flowerGo->SetActive(RealNow() >= show_at_ && !is_told);
  }

 private:
  Field<Node> flowerGo{"flowerGo"};
  double show_at_ = 0;
};

const ComponentClass<ForceInputBlocker> kForceInputClass("ForceInputCtrl");
const ComponentClass<LoadForceInput> kLoadForceInputClass;
const ComponentClass<LoadingFlowerCtrl> kLoadingFlowerClass;
const ComponentClass<TopBlockers> kTopBlockersClass;

}  // namespace

void ForceInputView::Switch(bool isShow, std::string_view showStr, float closeAuto) {
  if (!TopBlockers::instance) return;
  ForceInputBlocker& blocker = *TopBlockers::instance->forceInputCtrl;
  if (isShow) return blocker.SwitchOn(showStr, closeAuto);
  blocker.SwitchOff();
}

void ForceInputView::HideSelf() {
  if (TopBlockers::instance) TopBlockers::instance->forceInputCtrl->node().SetActive(false);
}

bool ForceInputView::IsActive() {
  return TopBlockers::instance && TopBlockers::instance->forceInputCtrl->node().IsActive();
}

Node* ForceInputView::Signs() { return TopBlockers::instance ? &TopBlockers::instance->node() : nullptr; }

void ShowLoadForceInput(bool isShow) {
  if (TopBlockers::instance) TopBlockers::instance->loadInputCtrl->ShowForceInputPanel(isShow);
}

bool IsPanelLoading() {
  return TopBlockers::instance && TopBlockers::instance->loadInputCtrl->node().IsActive();
}

}  // namespace game::global
