#pragma once

#include <string>
#include <vector>

#include "engine/base/blocker.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/panel.h"
#include "framework/panels/panel_motion.h"
#include "framework/panels/subscriptions.h"
#include "shell/data_hub.h"

namespace game {

enum class EItemType : int32_t;
class UIPanelManager;
class UTADirector;

// Base of every screen: the component on the root node of a panel. A screen declares its widgets as fields,
// watches its data and handles its buttons:
//
//   class MailPanel : public UIPanelCtrlBase {
//    public:
//     MailPanel() { isFullscreen = true; }
//     void OnOpen(const Args&) override { Watch(EmDataType::UPDATE_MAIL_LIST, &MailPanel::Redraw); }
//     void OnTakeAllClick();
//
//    private:
//     void Redraw();
//     Field<UILabel> count{"count"};
//   };
//   static const PanelClass<MailPanel, &MailPanel::OnTakeAllClick> kPanel(panels::MailPanel);
//
// The hooks below are empty here; the framework's own steps run around them.
class UIPanelCtrlBase : public Component {
 public:
  UIPanelCtrlBase();
  ~UIPanelCtrlBase() override;

  // Settings. A class sets them in its constructor, a layout may change them.
  Field<int> functionID{"functionID", 0};  // the guide hears when this function is opened and closed first
  Field<int> nLayer{"nLayer", 1};          // higher layers lie above, whenever they opened
  Field<bool> isFullscreen{"isFullscreen", false};  // hides all below it, down to the next full screen
  Field<bool> useBlackBg{"useBlackBg", false};      // dims what is below; a tap beside the panel closes it
  Field<bool> showMoney{"showMoney", false};
  Field<bool> closeHideMoney{"closeHideMoney", true};
  Field<bool> manualShowMoney{"manualShowMoney", false};  // the screen calls the money bar itself
  Field<EItemType> moneyType{"moneyType", EItemType{}};
  Field<PanelMotion> motion{"motion", PanelMotion::Stands};
  Field<Node> closeAnim{"closeAnim"};  // what moves when the panel comes and goes; null: the whole panel
  Field<UTADirector> panelAnimation;   // played on opening
  Field<std::vector<Ref<Component>>> guideMountPointArray{"guideMountPointArray"};

  // The life of a panel. OnOpen runs for every opening, also of a panel that is open already, and brings the
  // arguments of that opening. OnResume and OnPause run when the panel comes in sight and when it goes.
  virtual void OnOpen(const Args& /*args*/) {}
  virtual void OnResume() {}
  virtual void OnPause() {}
  virtual void OnClose() {}
  virtual void ClearLogicRef() {}  // before its node is given back

  // What the way back, the back key and a tap beside the panel do.
  virtual void CloseClick();
  void ClosePanel();
  // Opens another panel of the scene once this one is closed.
  void OpenWhenClose(std::string_view panelId) { openWhenClose_ = panelId; }
  void ClearOpenWhenClose() { openWhenClose_.clear(); }

  // Until the panel closes, `redraw` shows it from what the stores hold: before the next frame, whenever data
  // of one of these types has changed, and with each Refresh. It keeps what the player has chosen, written
  // and scrolled to. Data that never came is asked for; a screen that needs none of its own names no type.
  template <class T>
  void Watch(std::initializer_list<DataType> types, void (T::*redraw)(),
             WhileCovered covered = WhileCovered::Runs) {
    subscriptions_.Watch(types, Callback<>(static_cast<T*>(this), redraw), covered);
  }
  template <class T>
  void Watch(DataType type, void (T::*redraw)(), WhileCovered covered = WhileCovered::Runs) {
    Watch({type}, redraw, covered);
  }
  // Sends what the screen asks the server for, by `ask`: now, and again with each Refresh, then at most every
  // 5 s.
  template <class T>
  void AskWith(void (T::*ask)()) {
    subscriptions_.AskWith(Callback<>(static_cast<T*>(this), ask));
  }
  // Calls the method with each payload of this type, until the panel closes.
  template <class T, class... Parameters>
  void Listen(DataType type, void (T::*method)(Parameters...), WhileCovered covered = WhileCovered::Runs) {
    subscriptions_.Listen(type, static_cast<T*>(this), method, covered);
  }

  // What this panel and its parts watch is drawn again, and what they ask for is asked for again. It happens
  // by itself when the panel is back in sight, when a dialog above it closes after something has changed, and
  // when a count-down on it ends.
  void Refresh();

  // Closing ends the routines, delayed calls and updates of the panel and of everything in it, and the scope.
  // The scope owns the panel's KXTask coroutines, and any Callback made with it.
  Object& Scope() const;
  // Holds a token until the panel closes: a pause, a block, a screen slot.
  void Keep(Shared<Record> token);

  const std::string& PanelID() const { return panelID_; }
  bool isUIActive() const { return shown_ || opening_; }  // open, and not covered by a full screen
  uint64_t OpenOrder() const { return open_order_; }
  Ref<UIPanel> panel() const { return node().GetComponent<UIPanel>(); }
  UIPanelManager& uimgr() const;

  // Panels written as scripts have their update from their manager.
  virtual bool IsScript() const { return false; }
  virtual void UpdateFromManager() {}

  void OnDestroy() override;

 protected:
  virtual void EndSubscriptions() { subscriptions_.End(); }

 private:
  friend class UIPanelManager;
  void OpenPanelFromManager(const Args& args);
  bool HasSeenNews() const;  // since it was opened
  void ShowPanelFromManager();
  void HidePanelFromManager();
  void ClosePanelFromManager(bool isDestroy);
  void Release(bool is_open);
  void EndScope();
  void PlayTimelineAnim();
  Routine ReleaseDragsLater();
  void ReleaseDrags() { drags_blocked_ = nullptr; }
  void TellMountPoints(std::string_view message);
  Ref<Node> Body() const;
  PanelMover& Mover();

  struct OpenScope : Object {
    std::vector<Shared<Record>> kept;
  };

  std::unique_ptr<OpenScope> scope_ = std::make_unique<OpenScope>();
  std::string panelID_;
  Ref<Object> uimgr_;  // a UIPanelManager
  Subscriptions subscriptions_;
  std::string openWhenClose_;
  Blocker::Token drags_blocked_;
  int64_t closeWarningFrameCount_ = 0;
  uint64_t open_order_ = 0;
  uint64_t news_at_opening_ = 0;
  bool shown_ = false;
  bool opening_ = false;  // within OnOpen, before OnResume
};

}  // namespace game
