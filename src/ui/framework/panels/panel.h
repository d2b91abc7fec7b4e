#pragma once

#include <string>
#include <vector>

#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "engine/ui/panel.h"
#include "enums/items.h"
#include "shell/data_hub.h"
#include "ui/framework/panels/subscriptions.h"

namespace game {

class UIAnimManager;
class UIPanelManager;
class UTADirector;

// How a panel comes and goes: what is at the bottom stands and folds up from its foot, what is at the top hangs
// and drops, swaying on its threads.
enum class PanelMotion { None, Stands, Hangs };
template <>
struct EnumNames<PanelMotion> {
  static constexpr std::pair<std::string_view, PanelMotion> kAll[] = {
      {"none", PanelMotion::None}, {"stands", PanelMotion::Stands}, {"hangs", PanelMotion::Hangs}};
};

// Base of every screen: the component on the root node of a panel. A screen declares its widgets as fields,
// watches its data and answers its buttons:
//
//   class MailPanel : public UIPanelCtrlBase {
//    public:
//     MailPanel() { isFullscreen = true; }
//     void OnOpen(const Args&) override { Watch(EmDataType::MAIL_LIST, &MailPanel::Redraw); }
//     void OnTakeAllClick();
//
//    private:
//     void Redraw();
//     Field<UILabel> count{"count"};
//   };
//   static const PanelClass<MailPanel> kPanel(UIPanelDefine::MailPanel,
//                                             {{"OnTakeAllClick", &MailPanel::OnTakeAllClick}});
//
// The hooks below are empty here; the framework's own steps run around them.
class UIPanelCtrlBase : public Component {
 public:
  // Settings. A class sets them in its constructor, a layout may change them.
  Field<int> functionID{"functionID", 0};  // the guide hears when this function is opened and closed first
  Field<int> nLayer{"nLayer", 1};          // higher layers lie above, whenever they opened
  Field<bool> isFullscreen{"isFullscreen", false};  // hides all below it, down to the next full screen
  Field<bool> useBlackBg{"useBlackBg", false};      // dims what is below; a tap beside the panel closes it
  Field<bool> showMoney{"showMoney", false};
  Field<bool> closeHideMoney{"closeHideMoney", true};
  Field<EItemType> moneyType{"moneyType", EItemType{}};
  Field<PanelMotion> motion{"motion", PanelMotion::Stands};
  Field<Node> closeAnim{"closeAnim"};  // what moves when the panel comes and goes; none: the whole panel
  Field<UTADirector> panelAnimation{"panelAnimation"};  // played on opening
  Field<std::vector<Ref<Component>>> guideMountPointArray{"guideMountPointArray"};

  // The life of a panel. OnOpen runs for every opening, also of a panel that is open already, and brings the
  // arguments of that opening. OnResume and OnPause tell when the panel comes in sight and when it goes.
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

  // Calls `redraw` before the next picture, and again whenever data of this type has changed, until the panel
  // closes. Data that never came is asked for.
  template <class T>
  void Watch(EmDataType type, void (T::*redraw)()) {
    subscriptions_.Watch(type, Callback<>(static_cast<T*>(this), redraw));
  }

  const std::string& PanelID() const { return panelID_; }
  bool isUIActive() const { return shown_; }
  Ref<UIPanel> panel() const { return node().GetComponent<UIPanel>(); }
  UIPanelManager& uimgr() const { return *uimgr_; }

  void OnDestroy() override;

 protected:
  // Script panels differ in a few steps.
  virtual bool IsScript() const { return false; }

 private:
  friend class UIPanelManager;
  void OpenPanelFromManager(const Args& args);
  void ShowPanelFromManager();
  void HidePanelFromManager();
  void ClosePanelFromManager(bool isDestroy);
  void Release();
  void PlayTimelineAnim();
  void StopTimelineAnim();
  void TellMountPoints(std::string_view message);
  Routine Move(bool leaving);
  void Rest();

  std::string panelID_;
  Ref<UIPanelManager> uimgr_;
  Subscriptions subscriptions_;
  std::string openWhenClose_;
  int64_t closeWarningFrameCount_ = 0;
  bool shown_ = false;
};

}  // namespace game
