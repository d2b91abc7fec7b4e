#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/task.h"
#include "framework/panels/panel.h"
#include "framework/panels/panel_stack.h"

namespace game {

class Camera;
class UiContext;

// Owns the panels below one root: loads them by id, opens, covers, closes and releases them. Panels written
// as scripts are opened and closed like all others.
class UIPanelManager : public Object {
 public:
  explicit UIPanelManager(UiContext& context) : context_(context) {}

  void SetUIRoot(Node& root);
  Ref<Node> UiRoot() const { return uiRoot_; }
  Ref<Camera> GetUICamera() const;  // which sees the panels

  // The id may carry arguments ("City/ArenaPanel|2"), which don't reach the panel; `args` do. One that names
  // no panel is refused with a line in the log.
  void OpenPanel(std::string_view id, Args args = {}) { OpenPanelAwait(std::string(id), std::move(args)); }
  // Null if nothing was opened, as for a panel that somebody else is opening already.
  KXTask<Ref<UIPanelCtrlBase>> OpenPanelAwait(std::string id, Args args = {});
  // The panel without opening it, loaded if need be. `visibleAtStart` shows one that is loaded now.
  KXTask<Ref<UIPanelCtrlBase>> GetPanel(std::string id, bool visibleAtStart);
  template <class T>
  KXTask<Ref<T>> GetPanelCtrl(std::string id) {
    const KXTask<Ref<UIPanelCtrlBase>> loading = GetPanel(std::move(id), true);
    const Ref<UIPanelCtrlBase> panel = co_await loading;
    co_return panel ? panel->node().template GetComponent<T>() : Ref<T>();
  }
  // Null unless it is loaded.
  Ref<UIPanelCtrlBase> TryGetPanel(const std::string& id) const;

  // A closed panel stays loaded, so that it opens at once the next time, unless it is destroyed.
  void ClosePanel(std::string_view id, bool destroy = false);
  void CloseDialogsOn(std::string_view id);  // if the panel is open and only dialogs cover it
  void CloseAll();
  // All from the first full screen on that stands on another panel.
  void CloseAllButFirstScreen();
  void ClearPanelWithoutMainCity();  // all above the city's own; nothing in other scenes
  void ReleasePanelMap();

  bool IsPanelOpen(std::string_view id) const { return stack_.Find(id) != nullptr; }
  bool IsTopPanel(std::string_view id) const;
  Ref<UIPanelCtrlBase> GetTopPanel() const;
  bool CheckIsMainSceneAndOnlyMainCityUI() const;
  const PanelStack& Stack() const { return stack_; }

  void RefreshPanels();         // those in sight
  void UpdateStackPanelList();  // script panels have their update from here

 private:
  // What is known of one panel. Until it is loaded there is no controller.
  struct PanelCtrlData : Record {
    using Loaded = KXTaskCompletionSource<Ref<UIPanelCtrlBase>>;
    std::string id;
    Ref<UIPanelCtrlBase> PanelCtrl;
    Shared<Loaded> loaded = MakeShared<Loaded>();
    bool has_layout = false;
    bool opening = false;
  };

  Shared<PanelCtrlData> FindOrLoad(const std::string& id, bool visible);
  KXTask<> Load(Shared<PanelCtrlData> record, bool visible);
  bool Holds(const Shared<PanelCtrlData>& record) const;
  void Push(UIPanelCtrlBase& panel, const Args& args);
  void Close(const PanelStack::Ids& ids, bool destroy);
  void Uncover();
  void GiveBack(PanelCtrlData& record);

  UiContext& context_;
  Ref<Node> uiRoot_;
  OrderedMap<std::string, Shared<PanelCtrlData>> panelMap_;
  PanelStack stack_;
};

}  // namespace game
