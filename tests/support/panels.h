/*
 * Lets panels open without the rest of the game. Ports notes what a panel asks for as short texts,
 * and Source parses layouts from strings that the test supplies. A load is answered at once, or if
 * `slow`, waits in a completion source until Arrive completes it.
 */
#pragma once

#include <map>
#include <memory>
#include <string>
#include <vector>

#include "engine/scene/template.h"
#include "framework/ui_context.h"
#include "shell/asset_provider.h"
#include "support/interface.h"

namespace game {

// An interface in which panels open. Layouts are what a test writes into `layouts`; what leaves the interface
// is only noted.
struct Panels : Interface {
  // What the panels ask of the rest of the game.
  struct Ports : PanelPorts {
    void ShowMoney(UIPanelCtrlBase& panel, EItemType) override { told.push_back("money " + panel.PanelID()); }
    void HideMoney() override { told.push_back("no money"); }
    void ShowForceInputPanel(bool show) override { told.push_back(show ? "blocked" : "free"); }
    void FunctionOpened(int id) override { told.push_back(Join("first open ", id)); }
    void FunctionClosed(int id) override { told.push_back(Join("first close ", id)); }
    // Only the key counts: an entry closes its function even if the mapped value is false.
    bool IsFunctionOpened(int id) override { return !closed_functions.contains(id); }
    bool IsInCity() override { return true; }
    bool AreAnimationsOn() override { return animations; }

    std::vector<std::string> Take() { return std::exchange(told, {}); }
    std::vector<std::string> told;
    std::map<int, bool> closed_functions;
    bool animations = true;
  };

  // Gives the layouts: at once, or if `slow` when the test lets them Arrive().
  struct Source : AssetProvider {
    KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority) override {
      priorities[name] = priority;
      if (slow) {
        auto source = MakeShared<KXTaskCompletionSource<Ref<Asset>>>();
        waiting[name] = source;
        return source->Task();
      }
      return Find(name, type);
    }
    void Release(const std::string& name, const ClassInfo&) override { released.push_back(name); }
    Ref<Asset> Find(const std::string& name, const ClassInfo& type) {
      // Anything but a template with a layout gets an empty reference.
      if (&type != &ClassOf<Template>() || !layouts.contains(name)) return {};
      std::vector<std::string> errors;
      // `loaded` owns the templates for as long as the source lives, since only a raw pointer is
      // handed out. Each load parses anew, so a changed layout counts from the next one.
      loaded.push_back(Template::Parse(layouts[name], name, {}, errors));
      for (const std::string& error : errors) LogError(error);
      return loaded.back().get();
    }
    void Arrive(const std::string& name) {
      const auto source = waiting.extract(name).mapped();
      // The layout is looked up only now, so a test may write it after the load has begun.
      source->TrySetResult(Find(name, ClassOf<Template>()));
    }

    bool slow = false;
    std::map<std::string, LoadPriority> priorities;
    std::map<std::string, std::string> layouts;
    std::map<std::string, Shared<KXTaskCompletionSource<Ref<Asset>>>> waiting;
    std::vector<std::unique_ptr<Template>> loaded;
    std::vector<std::string> released;
  };

  // Declared before `context`, so both are made earlier and destroyed later than the panels'
  // context.
  Ports ports;
  Source source;
  UiContext context{world, root};
  UIPanelManager& scene = context.scene;
};

}  // namespace game
