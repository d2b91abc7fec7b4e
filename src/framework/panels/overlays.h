#pragma once

#include "engine/pointer.h"
#include "engine/scene/component.h"
#include "engine/ui/panel.h"

namespace game {

enum class EItemType : int32_t;
class RenderTarget;
class UIPanelCtrlBase;
class UiContext;

// The dark sheet directly beneath a panel, over a blurred still of what was there. A tap on it closes that
// panel, once it can have been seen; one written as a script says itself how it is left.
class UIBlackPanel : public Component, public PointerTarget {
 public:
  UIBlackPanel();
  ~UIBlackPanel() override;

  // Beneath this panel, or null: beneath nothing, and a tap does nothing. Screens that show it themselves,
  // for an effect, have it until they hide it or close; otherwise it follows the open panels.
  static void Show(Ref<UIPanel> target);
  static void Hide();

  void OnClick() override;
  void OnLateUpdate() override;
  void OnLocalize();

 private:
  friend class PanelOverlays;
  void Serve(Ref<UIPanel> target);
  void Leave();
  void Rest();
  void ShowStill();
  void Forget(const Ref<UIPanel>& closing);
  std::unique_ptr<RenderTarget> StillOfBelow();
  bool IsAtRest() const;  // what lies below the target

  Ref<UIPanel> target_;
  uint64_t newest_ = 0;  // in the order of opening, of the panels that it has served
  float in_sight_ = 0;   // seconds since that one opened
  // What lay behind each of the pop-ups that lie on each other, blurred; the topmost last.
  struct Still {
    Ref<UIPanel> target;
    std::unique_ptr<RenderTarget> picture;
    bool outdated = false;  // what it shows may have changed
  };
  std::vector<Still> stills_;
};

// What exists once for all panels and follows from what is open: the dark sheet and the money bar serve the
// topmost panel in sight that wants them.
class PanelOverlays {
 public:
  explicit PanelOverlays(UiContext& context) : context_(context) {}

  // After anything opened, came in sight, went or closed.
  void Refresh();
  // A closing panel gives up the dark sheet that it has shown itself.
  void TakeSheetFrom(const UIPanelCtrlBase& panel);
  // Touches wait while anybody loads.
  void BeginLoad();
  void EndLoad();

 private:
  friend class UIBlackPanel;
  template <class Wants>
  Ref<UIPanelCtrlBase> Topmost(Wants wants) const;
  UIBlackPanel* Sheet();  // null before there is a root

  UiContext& context_;
  Ref<UIBlackPanel> sheet_;
  bool shown_by_hand_ = false;
  Ref<UIPanelCtrlBase> money_owner_;
  EItemType money_type_ = {};
  bool had_money_ = false;
  bool money_hides_ = false;
  int loads_ = 0;
};

}  // namespace game
