/*
 * Lets script classes act as panels and sub views, and lets scripts drive panels. RegisterPanel
 * ties a panel's id to a native carrier component and a script class; from then on the carrier
 * offers the panel's events to the script object and falls back to the native behaviour. In the
 * other direction, the bound classes and modules turn script calls into calls on panels, their
 * managers and the property notifications. What a script registers here lasts as long as its
 * ScriptDomain.
 */
#include "scripting/panel_carrier.h"

#include "data/go_to.h"
#include "framework/panels/script_panel.h"
#include "framework/panels/sub_view.h"
#include "framework/ui_context.h"
#include "scripting/binding.h"

// Panels whose classes are a script's, and what scripts may do with any panel.
namespace game::scripting {
namespace {

// A panel whose class is a script's.
class ScriptPanel : public PanelCarrier<ILRPanelBase> {
 public:
  // IsOpenUpdate goes along with the method's name; scripts read and set it through the property
  // bound below.
  void OnPanelUpdate() override { ForwardEachFrame("Update", IsOpenUpdate); }

  // Until the panel closes.
  void Subscribe(DataType type, const Callback<const Args&>& receive, bool ask) {
    DynamicDataCenter::Current().RequestData(type, receive, ask, ask);
    // Kept because RemoveCallBack needs the same type and callback again when the panel's
    // subscriptions end.
    received_.emplace_back(type, receive);
  }

 protected:
  void EndSubscriptions() override {
    ILRPanelBase::EndSubscriptions();
    // The exchange empties received_ before the first removal, so a second call finds nothing left
    // to remove.
    for (const auto& [type, receive] : std::exchange(received_, {}))
      DynamicDataCenter::Current().RemoveCallBack(type, receive);
  }

 private:
  std::vector<std::pair<DataType, Callback<const Args&>>> received_;
};

// The script's OnOpen or OnClose replaces the native one: the UISubView version runs only when
// Forward returns false. PanelCarrier is not used, since a sub view opens with its parent panel as
// an extra argument.
class ScriptSubView : public UISubView, public Carrier {
 public:
  void OnOpen(const Ref<UIPanelCtrlBase>& parentPanel, const Args& obj) override {
    if (!Forward("OnOpen", {parentPanel, ToScript(obj)})) UISubView::OnOpen(parentPanel, obj);
  }
  void OnClose() override {
    if (!Forward("OnClose")) UISubView::OnClose();
  }
};

// ButtonMethod has to be among the class's methods, or the buttons of a layout could not find
// "CallScript" on the panel.
const ComponentClass<ScriptPanel> kScriptPanelClass("ScriptPanel", {ScriptPanel::ButtonMethod()});
const ComponentClass<ScriptSubView> kScriptSubViewClass;

const BoundClass kBoundSubView(IsA<UISubView>, {{"OnOpen", [](UISubView& view, Ref<UIPanelCtrlBase> parent,
                                                              Args obj) { view.OnOpen(parent, obj); }},
                                                {"OnClose", [](UISubView& view) { view.OnClose(); }}});

// Three names carry an underscore that the C++ methods lack: "_OnClose", for example, calls
// OnClose.
const BoundClass kBoundPanel(
    IsA<UIPanelCtrlBase>,
    {{"CloseClick", [](UIPanelCtrlBase& panel) { panel.CloseClick(); }},
     {"ClosePanel", [](UIPanelCtrlBase& panel) { panel.ClosePanel(); }},
     {"OnOpen", [](UIPanelCtrlBase& panel, Args args) { panel.OnOpen(args); }},
     {"_OnClose", [](UIPanelCtrlBase& panel) { panel.OnClose(); }},
     {"_OnResume", [](UIPanelCtrlBase& panel) { panel.OnResume(); }},
     {"_OnPause", [](UIPanelCtrlBase& panel) { panel.OnPause(); }},
     {"ClearOpenWhenClose", [](UIPanelCtrlBase& panel) { panel.ClearOpenWhenClose(); }},
     {"OpenWhenClose", [](UIPanelCtrlBase& panel, std::string id) { panel.OpenWhenClose(id); }}},
    {{"PanelID", [](UIPanelCtrlBase& panel) { return panel.PanelID(); }},
     {"isUIActive", [](UIPanelCtrlBase& panel) { return panel.isUIActive(); }}});

const BoundClass kBoundScriptPanel(
    IsA<ScriptPanel>,
    {{"FindChildPath", [](ScriptPanel& panel, std::string path) { return panel.FindChildPath(path); }},
     {"Invoke", [](ScriptPanel& panel, Callback<const Value&> call, float delay,
                   Value param) { panel.Invoke(call, delay, param); }},
     {"Subscribe", [](ScriptPanel& panel, DataType type, Callback<const Args&> receive,
                      bool ask) { panel.Subscribe(type, receive, ask); }},
     {"AddPropChangedNotify",
      [](ScriptPanel& panel, int id, Callback<int, const Value&> changed) {
        // The sender is dropped, so the script's callback gets two arguments, the event and its
        // value.
        panel.AddPropChangedNotify(
            id, [changed](IPropertyObject*, int event, const Value& param) { changed(event, param); });
      }}},
    {{"IsOpenUpdate", [](ScriptPanel& panel) { return panel.IsOpenUpdate; }}},
    {{"IsOpenUpdate", [](ScriptPanel& panel, bool on) { panel.IsOpenUpdate = on; }}});

const BoundModule kPanelRegistry(
    "Host", {{"RegisterPanel",
              [](std::string id, std::string className, std::string carrier) {
                PanelClasses::SetScript(id, {&ComponentClassNamed(carrier), className});
                // Undoes the registration when the domain goes. Without it the id would still lead
                // to a class of scripts that are no longer loaded.
                ScriptDomain::Current().OnDispose([id] { PanelClasses::SetScript(id, {}); });
              }},
             {"HasPanel", [](std::string id) { return PanelClasses::Find(id) != nullptr; }},
             {"NotifyChanged",
              [](int id, int event, Value param) {
                // A stand-alone sender that carries nothing but the id. It lives on the stack
                // until NotifyChanged returns, so a receiver must not keep the pointer it is
                // given.
                IPropertyObject sender;
                sender.mPropertyID = id;
                sender.NotifyChanged(event, param);
              }},
             {"ReleaseNotifys", [](int id) { PropertyNotifyManager::Current().RemoveAllReceiver(id); }}});

// One table serves both managers. Instance() is called inside the lambdas, when a script calls, so
// building these constants at program start touches no manager.
template <class Manager>
BoundModule BindPanelManager(const char* name) {
  return {name,
          {{"OpenPanel", [](std::string id, Args args) { Manager::Instance().OpenPanel(id, args); }},
           {"ClosePanel", [](std::string id, bool destroy) { Manager::Instance().ClosePanel(id, destroy); }},
           {"IsPanelOpen", [](std::string id) { return Manager::Instance().IsPanelOpen(id); }},
           {"TryGetPanel", [](std::string id) { return Manager::Instance().TryGetPanel(id); }}}};
}
const BoundModule kLinks("MUtils", {{"OpenGotoLink", [](std::string_view target) { GoTo(target); }}});
const BoundModule kScenePanels = BindPanelManager<UIPanelManagerLocal>("UIPanelManagerLocal");
const BoundModule kGlobalPanels = BindPanelManager<UIPanelManagerGlobal>("UIPanelManagerGlobal");

}  // namespace
}  // namespace game::scripting
