#pragma once

#include <string>
#include <string_view>

#include "engine/base/ordered_map.h"
#include "engine/task.h"
#include "ui/framework/panels/panel.h"
#include "ui/framework/panels/panel_stack.h"

namespace game {

class UiContext;

// What a manager knows of one panel. While its layout loads there is no controller yet.
struct PanelCtrlData : Record {
  std::string id;
  Ref<UIPanelCtrlBase> PanelCtrl;
  Shared<KXTaskCompletionSource<Ref<UIPanelCtrlBase>>> loaded =
      MakeShared<KXTaskCompletionSource<Ref<UIPanelCtrlBase>>>();
  bool opening = false;
};

// Owns the panels below one root: loads them by id, opens, covers, closes and releases them. Panels written as
// scripts are opened and closed like all others.
class UIPanelManager : public Object {
 public:
  explicit UIPanelManager(UiContext& context) : context_(context) {}

  void SetUIRoot(Node& root) { uiRoot_ = &root; }
  Ref<Node> UiRoot() const { return uiRoot_; }

  // The id may carry arguments behind it ("City/ArenaPanel|2"); they don't reach the panel, `args` do. An id
  // that names no panel is refused with a line in the log.
  void OpenPanel(std::string_view id, Args args = {}) { OpenPanelAwait(std::string(id), std::move(args)); }
  // None if nothing was opened, as for a panel that somebody else is opening already.
  KXTask<Ref<UIPanelCtrlBase>> OpenPanelAwait(std::string id, Args args = {});
  // The panel without opening it, loaded if need be.
  KXTask<Ref<UIPanelCtrlBase>> GetPanel(std::string id);
  template <class T>
  KXTask<Ref<T>> GetPanelCtrl(std::string id) {
    const Ref<UIPanelCtrlBase> panel = co_await GetPanel(std::move(id));
    co_return panel ? panel->node().template GetComponent<T>() : Ref<T>();
  }
  // None unless it is loaded.
  Ref<UIPanelCtrlBase> TryGetPanel(std::string_view id) const;

  // Closed panels stay loaded, so that they open at once the next time, unless they are destroyed.
  void ClosePanel(std::string_view id, bool destroy = false);
  // All, or all from the first screen on that stands on another panel.
  void ClearPanel(bool keepLast);
  void ClearPanelWithoutMainCity();
  void ReleasePanelMap();

  bool IsPanelOpen(std::string_view id) const { return stack_.Find(id) != nullptr; }
  bool IsTopPanel(std::string_view id) const;
  Ref<UIPanelCtrlBase> GetTopPanel() const;
  const PanelStack& Stack() const { return stack_; }
  bool CheckIsMainSceneAndOnlyMainCityUI() const;

  // Told with the id after every opening.
  Signal<const std::string&> OnOpenPanel;

 private:
  friend class UIPanelCtrlBase;
  KXTask<> Load(Shared<PanelCtrlData> record);
  void Open(UIPanelCtrlBase& panel, const Args& args);
  void Close(const PanelStack::Ids& ids, bool destroy);
  void Close(const std::string& id, bool destroy);
  void Release(PanelCtrlData& record);

  UiContext& context_;
  Ref<Node> uiRoot_;
  OrderedMap<std::string, Shared<PanelCtrlData>> panelMap_;
  PanelStack stack_;
};

}  // namespace game
