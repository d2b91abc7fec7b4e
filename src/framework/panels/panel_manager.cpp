#include "framework/panels/panel_manager.h"

#include <algorithm>

#include "engine/draw/camera.h"
#include "framework/layout/build_panel.h"
#include "framework/operation_log.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_id.h"
#include "framework/ui_context.h"
#include "panels.h"
#include "shell/asset_provider.h"
#include "shell/resource_facade.h"

namespace game {
namespace {

// What other parts want to hear about.
struct ToldClosing {
  std::string_view id;
  EmDataType type;
  const char* name;
};
constexpr ToldClosing kToldClosings[] = {
    {panels::HeroPanel, EmDataType::HeroPanelCloseEvent, "HeroPanelClose"},
    {panels::UILogPanel, EmDataType::UILogPanelCloseEvent, "UILogPanelClose"}};

const PanelStack::Ids kCityPanels = {std::string(panels::MainCityPanel),
                                     std::string(panels::SceneUIPanelCity)};

bool IsKnown(std::string_view id) {
  return PanelClasses::Find(id) || std::ranges::find(kAllPanels, id) != std::end(kAllPanels);
}

// A layout that is in the content and does not come has yet to be downloaded: no plain form stands in for it.
bool IsInContent(const std::string& id) {
  if (!ResourceManagerNew::Exists()) return false;
  const ResourceManagerNew& content = ResourceManagerNew::Instance();
  return content.HasAsset(content.GetAssetNameWithExt(PanelAssetName(id), ClassOf<Template>()));
}

}  // namespace

void UIPanelManager::SetUIRoot(Node& root) {
  uiRoot_ = &root;
  OperationLog::WriteLog("UIPanelManager  SetUIRoot() root =" + root.Name());
}

Ref<Camera> UIPanelManager::GetUICamera() const {
  return uiRoot_ ? Camera::ByLayer(uiRoot_->Layer()) : Ref<Camera>();
}

KXTask<Ref<UIPanelCtrlBase>> UIPanelManager::OpenPanelAwait(std::string id, Args args) {
  const std::string name = PanelNameParser(id).panelName;
  if (!IsKnown(name)) {
    LogError("there is no panel \"", id, "\"");
    co_return Ref<UIPanelCtrlBase>();
  }
  const Shared<PanelCtrlData> record = FindOrLoad(name, true);
  if (std::exchange(record->opening, true)) co_return Ref<UIPanelCtrlBase>();
  const KXTask<Ref<UIPanelCtrlBase>> loading = record->loaded->Task();
  const Ref<UIPanelCtrlBase> panel = co_await loading;
  record->opening = false;
  if (!panel || !Holds(record)) co_return Ref<UIPanelCtrlBase>();
  Push(*panel, args);
  if (!panel->IsScript()) PanelPorts::Get().PanelOpened(name);
  co_return panel;
}

KXTask<Ref<UIPanelCtrlBase>> UIPanelManager::GetPanel(std::string id, bool visibleAtStart) {
  if (!IsKnown(id)) {
    LogError("there is no panel \"", id, "\"");
    return Ref<UIPanelCtrlBase>();
  }
  return FindOrLoad(id, visibleAtStart)->loaded->Task();
}

Ref<UIPanelCtrlBase> UIPanelManager::TryGetPanel(const std::string& id) const {
  const auto* record = panelMap_.Find(id);
  return record ? (*record)->PanelCtrl : Ref<UIPanelCtrlBase>();
}

Shared<UIPanelManager::PanelCtrlData> UIPanelManager::FindOrLoad(const std::string& id, bool visible) {
  if (const auto* known = panelMap_.Find(id)) return *known;
  auto record = MakeShared<PanelCtrlData>();
  record->id = id;
  panelMap_.Set(id, record);
  Load(record, visible);
  return record;
}

bool UIPanelManager::Holds(const Shared<PanelCtrlData>& record) const {
  const auto* current = panelMap_.Find(record->id);
  return current && *current == record;
}

KXTask<> UIPanelManager::Load(Shared<PanelCtrlData> record, bool visible) {
  context_.overlays.BeginLoad();
  Ref<Template> layout;
  try {
    const std::string asset(PanelAssetName(record->id));
    const KXTask<Ref<Asset>> loading =
        AssetProvider::Get().Load(asset, ClassOf<Template>(), LoadPriority::HighestPrior);
    const Ref<Asset> loaded = co_await loading;
    layout = loaded.As<Template>();
  } catch (...) {
    LogCurrentException(record->id);
  }
  context_.overlays.EndLoad();
  record->has_layout = layout != nullptr;
  // Meanwhile the scene may have changed, or the panel was closed.
  if (!layout && IsInContent(record->id)) {
    LogWarning("panel ", record->id, " cannot be fetched");
  } else if (Holds(record) && uiRoot_) {
    Guarded(record->id, [&] { record->PanelCtrl = BuildPanel(record->id, layout, *uiRoot_, visible); });
  } else if (!uiRoot_) {
    LogError("no root for panel ", record->id);
  }
  if (record->PanelCtrl) {
    UIPanelCtrlBase& panel = *record->PanelCtrl;
    panel.panelID_ = record->id;
    panel.uimgr_ = this;
    if (panel.functionID == 0) panel.functionID = FunctionOfPanel(record->id);
  } else {
    if (Holds(record)) {
      OperationLog::WriteLog(Join("UIPanelManager LoadPanel() ", uiRoot_ ? "go" : "uiRoot",
                                  " is null panelname = ", record->id));
      panelMap_.Erase(record->id);
    }
    GiveBack(*record);
  }
  record->loaded->TrySetResult(record->PanelCtrl);
}

void UIPanelManager::Push(UIPanelCtrlBase& panel, const Args& args) {
  const std::string id = panel.PanelID();
  const auto covered = stack_.Push({id, panel.isFullscreen, panel.nLayer, panel.IsScript()});
  for (const std::string& below : covered) {
    if (const auto hidden = TryGetPanel(below)) hidden->HidePanelFromManager();
  }
  panel.OpenPanelFromManager(args);
  context_.overlays.Refresh();
  context_.OnOpenPanel(id);
}

void UIPanelManager::ClosePanel(std::string_view id, bool destroy) {
  const std::string name(id);
  if (!panelMap_.Has(name)) return;
  const auto panel = TryGetPanel(name);
  if (!panel || !panel->IsScript()) PanelPorts::Get().PanelClosed(name);
  for (const ToldClosing& told : kToldClosings) {
    if (told.id == name && IsPanelOpen(name)) context_.data.ReceiveData(told.type, {told.name});
  }
  const bool was_dialog = panel && IsPanelOpen(name) && !panel->isFullscreen;
  const bool has_news = was_dialog && panel->HasSeenNews();
  PanelStack::Ids closing = stack_.Remove(name);
  closing.push_back(name);
  Close(closing, destroy);
  Uncover();
  if (has_news) context_.RefreshPanels();
}

// The stack does not know these any more, so their last steps may open and close panels.
void UIPanelManager::Close(const PanelStack::Ids& ids, bool destroy) {
  for (const std::string& id : ids) {
    const auto* found = panelMap_.Find(id);
    if (!found || IsPanelOpen(id)) continue;  // one that closed before has opened it again
    const Shared<PanelCtrlData> record = *found;
    if (record->PanelCtrl) {
      context_.overlays.TakeSheetFrom(*record->PanelCtrl);
      record->PanelCtrl->ClosePanelFromManager(destroy);
    }
    if ((destroy || !record->PanelCtrl) && Holds(record)) {
      panelMap_.Erase(id);
      GiveBack(*record);
    }
  }
  context_.overlays.Refresh();
}

void UIPanelManager::Uncover() {
  for (const std::string& id : stack_.Uncover()) {
    // An earlier OnResume may have closed, covered or shown this one.
    const PanelStack::Entry* entry = stack_.Find(id);
    const auto seen = TryGetPanel(id);
    if (!entry || !entry->shown || !seen || seen->isUIActive()) continue;
    seen->ShowPanelFromManager();
    seen->Refresh();
  }
  context_.overlays.Refresh();
}

void UIPanelManager::CloseDialogsOn(std::string_view id) {
  for (const std::string& dialog : stack_.DialogsOn(id)) {
    if (IsPanelOpen(dialog)) ClosePanel(dialog);
  }
}

void UIPanelManager::CloseAll() {
  Close(stack_.TakeAll(), false);
  Uncover();
}

void UIPanelManager::CloseAllButFirstScreen() {
  Close(stack_.TakeAllButFirstScreen(), false);
  Uncover();
}

void UIPanelManager::ClearPanelWithoutMainCity() {
  if (!PanelPorts::Get().IsInCity()) return;
  Close(stack_.TakeAllBut(kCityPanels), false);
  Uncover();
}

void UIPanelManager::ReleasePanelMap() {
  std::vector<std::pair<Shared<PanelCtrlData>, bool>> released;  // and whether it is open
  for (const auto& [id, record] : panelMap_) released.emplace_back(record, IsPanelOpen(id));
  panelMap_.Clear();
  stack_.TakeAll();
  for (const auto& [record, is_open] : released) {
    if (!record->PanelCtrl) continue;  // given back as soon as it is loaded
    record->PanelCtrl->Release(is_open);
    GiveBack(*record);
  }
  UIBlackPanel::Hide();
}

void UIPanelManager::GiveBack(PanelCtrlData& record) {
  if (record.PanelCtrl) {
    record.PanelCtrl->uimgr_ = nullptr;
    record.PanelCtrl->node().Destroy();
  }
  if (std::exchange(record.has_layout, false)) {
    AssetProvider::Get().Release(std::string(PanelAssetName(record.id)), ClassOf<Template>());
  }
}

void UIPanelManager::RefreshPanels() {
  for (const PanelStack::Entry& entry : stack_.Entries()) {
    if (const auto panel = entry.shown ? TryGetPanel(entry.id) : nullptr) panel->Refresh();
  }
}

bool UIPanelManager::IsTopPanel(std::string_view id) const {
  return !stack_.Entries().empty() && stack_.Entries().back().id == id;
}

Ref<UIPanelCtrlBase> UIPanelManager::GetTopPanel() const {
  const PanelStack::Entry* top = stack_.Top();
  return top ? TryGetPanel(top->id) : Ref<UIPanelCtrlBase>();
}

bool UIPanelManager::CheckIsMainSceneAndOnlyMainCityUI() const {
  const auto is_open = [this](const std::string& id) { return IsPanelOpen(id); };
  const auto top = GetTopPanel();
  return PanelPorts::Get().IsInCity() && stack_.Entries().size() <= 2 &&
         std::ranges::all_of(kCityPanels, is_open) && !PanelPorts::Get().HasChangeScenePanel() && top &&
         !top->IsScript();
}

void UIPanelManager::UpdateStackPanelList() {
  for (size_t i = 0; i < stack_.Entries().size(); ++i) {
    const PanelStack::Entry& entry = stack_.Entries()[i];
    if (!entry.script || !entry.shown) continue;
    // The update may close the panel, and with it the entry.
    if (const auto panel = TryGetPanel(entry.id)) {
      Guarded(panel->PanelID(), [&] { panel->UpdateFromManager(); });
    }
  }
}

}  // namespace game
