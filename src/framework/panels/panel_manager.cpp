/*
 * Opens panels by id and keeps a record of each from the start of its load until it is destroyed,
 * released or fails to load. OpenPanelAwait gets the record from FindOrLoad, which starts Load
 * when the map has none, waits for the record's `loaded` and then puts the panel on the stack
 * through Push. The map tells what is loaded or loading, the stack what is open. Closing takes ids
 * off the stack first, then runs Close on them and Uncover for what comes back in sight. Waits and
 * closing steps can change both, so Holds or IsPanelOpen is asked again after them.
 */
#include "framework/panels/panel_manager.h"

#include <algorithm>
#include <map>

#include "core/lifetime.h"
#include "data_types/HeroPanelCloseEvent.h"
#include "data_types/UILogPanelCloseEvent.h"
#include "engine/draw/camera.h"
#include "framework/layout/build_panel.h"
#include "framework/operation_log.h"
#include "framework/panels/function_gate.h"
#include "framework/panels/panel_class.h"
#include "framework/panels/panel_id.h"
#include "framework/ui_context.h"
#include "panels.h"
#include "panels/HeroPanel.h"
#include "panels/MainCityPanel.h"
#include "panels/SceneUIPanelCity.h"
#include "panels/UILogPanel.h"
#include "shell/asset_provider.h"
#include "shell/game_state.h"
#include "shell/no_room.h"
#include "shell/resource_facade.h"
#include "shell/toast.h"
#include "shell/wanted_load.h"

namespace game {
namespace {

// What other parts want to hear about.
struct ToldClosing {
  std::string_view id;
  DataType type;
  const char* name;
};
constexpr ToldClosing kToldClosings[] = {
    {panels::HeroPanel, EmDataType::HeroPanelCloseEvent, "HeroPanelClose"},
    {panels::UILogPanel, EmDataType::UILogPanelCloseEvent, "UILogPanelClose"}};

const PanelStack::Ids kCityPanels = {std::string(panels::MainCityPanel),
                                     std::string(panels::SceneUIPanelCity)};

bool IsKnown(std::string_view id) {
  return PanelClasses::Find(id) || std::ranges::count(AllPanels(), id) > 0;
}

std::string LayoutFile(const std::string& id) {
  return ResourceManagerNew::GetAssetNameWithExt(PanelAssetName(id), ClassOf<Template>());
}

// A layout that is in the content and does not come has yet to be downloaded: no plain form stands in for it.
bool IsInContent(const std::string& id) {
  return ResourceManagerNew::Exists() && ResourceManagerNew::Instance().HasAsset(LayoutFile(id));
}

constexpr double kPatience = 5;  // seconds; touches wait no longer for a panel

Routine OutOfPatience(std::function<void()> call) {
  co_await RealSeconds(kPatience);
  call();
}
// Nothing cancels the call when the load ends sooner, so what is passed in must check for itself
// whether it still applies, or do no harm when it comes late.
void AfterPatience(std::function<void()> call) {
  World::Current().Routines().Start(OutOfPatience(std::move(call)));
}

// A panel that has yet to be downloaded: with what it was asked for last, and on which panel the player was
// then. Once he is elsewhere it stays closed.
struct LateOpening {
  std::string place;  // empty: it opens in any case
  Args args;
};
PerLogin<std::map<std::string, LateOpening>> late_openings;  // by the panel's id

std::string PlaceOn(const PanelStack& stack) { return stack.Top() ? stack.Top()->id : ""; }

// Neither the connection nor a full device is to blame for what is there and only loads slowly.
std::string WhyLate(const std::string& id, const LateOpening& opening) {
  if (IsInContent(id) && ResourceManagerNew::Instance().IsDownloaded(LayoutFile(id)))
    return TextOf("LoadingSlowly");
  const std::string no_room = NoRoomText(kRoomForAPackage);
  return !no_room.empty() ? no_room : TextOf(opening.place.empty() ? "DownloadStalls" : "DownloadMissing");
}

std::string WhyLost(const std::string& id) {
  const bool is_here = ResourceManagerNew::Instance().IsDownloaded(LayoutFile(id));
  return UnlessFewFiles(TextOf(is_here ? "StartUp_Damaged" : "DownloadStalls"));
}

void TellLate(const std::string& id, LateOpening opening) {
  UIPopTipsManager::PopText(WhyLate(id, opening));
  (*late_openings)[id] = std::move(opening);
}

// Blocks touches while a panel loads. When the load ends without it, as its scene has ended, whoever waits is
// dropped.
class PanelLoad : public Record {
 public:
  PanelLoad(UiContext& context, Shared<TaskSource> loaded) : context_(&context), loaded_(std::move(loaded)) {
    context.overlays.BeginLoad();
  }
  ~PanelLoad() override {
    Unblock();
    loaded_->Abandon();
  }
  void Unblock() {
    // Both the patience timer and the end of the load call Unblock. The exchange empties the
    // reference, so one BeginLoad gets just one EndLoad.
    if (const Ref<UiContext> context = std::exchange(context_, nullptr)) context->overlays.EndLoad();
  }

 private:
  Ref<UiContext> context_;
  Shared<TaskSource> loaded_;
};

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
  const bool in_scene = this == &context_.scene;  // all others are dialogs that come wherever the player is
  // One opening at a time: a second request gets null while the first still waits. Its arguments
  // replace the earlier ones only if the panel has already been told as late.
  if (std::exchange(record->opening, true)) {
    if (late_openings->contains(name)) TellLate(name, {in_scene ? PlaceOn(stack_) : "", std::move(args)});
    co_return Ref<UIPanelCtrlBase>();
  }
  const KXTask<Ref<UIPanelCtrlBase>> loading = record->loaded->Task();
  // The loading screen of a scene tells by itself what the scene waits for.
  if (!loading.IsCompleted() && !GameStateManager::Instance().IsLoading()) {
    // After 5 s the manager may be gone, the panel closed or the load done, and then nothing is
    // told. Otherwise the entry left here makes the code after the wait check where the player is.
    AfterPatience([manager = Ref<UIPanelManager>(this), record, args, in_scene] {
      if (manager && manager->Holds(record) && !record->loaded->IsCompleted())
        TellLate(record->id, {in_scene ? PlaceOn(manager->stack_) : "", args});
    });
  }
  const Ref<UIPanelCtrlBase> panel = co_await loading;
  // Reset before the ways out below, or a later opening of this record would be refused.
  record->opening = false;
  if (!panel || !Holds(record)) co_return Ref<UIPanelCtrlBase>();
  if (const auto late = late_openings->extract(name)) {
    const std::string& place = late.mapped().place;
    // Asked for on "City/HeroPanel" and loaded when "City/ArenaPanel" is on top: the names differ,
    // so the node is switched off and the result is null, but the panel stays loaded for the next
    // opening. An empty place skips this check.
    if (!place.empty() && place != PlaceOn(stack_)) {
      panel->node().SetActive(false);
      co_return Ref<UIPanelCtrlBase>();
    }
    args = late.mapped().args;
  }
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
  // A new load starts without the late entry of an earlier one, which would otherwise bring its
  // old arguments and place to this opening.
  late_openings->erase(id);
  // In the map before Load starts, since Load builds the panel only for a record that the map
  // holds.
  panelMap_.Set(id, record);
  Load(record, visible);
  return record;
}

// Compares the record itself, not just its id: if a panel is closed while it loads and then asked
// for again, the map holds a new record, and the old load must not touch that one.
bool UIPanelManager::Holds(const Shared<PanelCtrlData>& record) const {
  const auto* current = panelMap_.Find(record->id);
  return current && *current == record;
}

KXTask<> UIPanelManager::Load(Shared<PanelCtrlData> record, bool visible) {
  const auto load = MakeShared<PanelLoad>(context_, record->loaded);
  Ref<Template> layout;
  try {
    const std::string asset(PanelAssetName(record->id));
    const KXTask<Ref<Asset>> loading = WhileWanted(
        AssetProvider::Get().Load(asset, ClassOf<Template>(), LoadPriority::HighestPrior),
        [manager = Ref<UIPanelManager>(this), record] { return manager && manager->Holds(record); });
    if (!loading.IsCompleted()) AfterPatience([load] { load->Unblock(); });
    const Ref<Asset> loaded = co_await loading;
    layout = loaded.As<Template>();
  } catch (...) {
    LogCurrentException(record->id);
  }
  load->Unblock();
  record->has_layout = layout != nullptr;
  // Meanwhile the scene may have changed, or the panel was closed.
  if (!layout && IsInContent(record->id)) {
    LogWarning("panel ", record->id, " cannot be fetched");
    // Who has closed it or left the scene meanwhile doesn't miss it.
    if (Holds(record)) UIPopTipsManager::PopText(WhyLost(record->id));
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
    // A failed load is forgotten, so that the next request tries again instead of finding this
    // null. If the map holds a newer record under the same id, that one stays.
    if (Holds(record)) {
      OperationLog::WriteLog(Join("UIPanelManager LoadPanel() ", uiRoot_ ? "go" : "uiRoot",
                                  " is null panelname = ", record->id));
      panelMap_.Erase(record->id);
    }
    GiveBack(*record);
  }
  // Comes last, as it lets the waiting callers go on, and they rely on the panel's id and on what
  // the map holds by then. Null tells them that there is no panel.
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
    // Asks the stack, so it has to come before Remove takes the panel off. A panel that is loaded
    // but not open tells nothing.
    if (told.id == name && IsPanelOpen(name)) context_.data.ReceiveData(told.type, {told.name});
  }
  const bool was_dialog = panel && IsPanelOpen(name) && !panel->isFullscreen;
  // Read before closing, since Close may destroy the panel. Uncover passes over panels that are
  // still active, so those that stayed in sight below a dialog are refreshed through this flag
  // instead.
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
    // Shares the record, as the closing steps can change the map that `found` points into.
    const Shared<PanelCtrlData> record = *found;
    if (record->PanelCtrl) {
      context_.overlays.TakeSheetFrom(*record->PanelCtrl);
      record->PanelCtrl->ClosePanelFromManager(destroy);
    }
    // A panel that is still loading has no controller and is dropped even without `destroy`; its
    // load then finds that it is no longer held and gives the layout back. Holds is asked again
    // because closing may have put another record in its place.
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
    // Closing one dialog may already have closed others of this list.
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
  // Map and stack are emptied before the panels are released, so whatever runs in Release finds
  // nothing open here. Whether a panel was open has to be noted before that, and the shared
  // records keep alive what the map lets go.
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
    // Cut before the node is destroyed, so that the panel no longer leads to this manager while it
    // goes.
    record.PanelCtrl->uimgr_ = nullptr;
    record.PanelCtrl->node().Destroy();
  }
  // The exchange clears the flag, so a loaded layout is released once, however often its record is
  // given back.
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
  // Both city panels open and at most two entries leave no room for a third panel.
  return PanelPorts::Get().IsInCity() && stack_.Entries().size() <= 2 &&
         std::ranges::all_of(kCityPanels, is_open) && !PanelPorts::Get().HasChangeScenePanel() && top &&
         !top->IsScript();
}

void UIPanelManager::UpdateStackPanelList() {
  // By index, with the size read anew on each pass, because an update can open or close panels and
  // so change the entries under the loop.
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
