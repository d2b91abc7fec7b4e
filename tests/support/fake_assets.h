/*
 * Stands in for the asset provider with loads that a test completes by hand. Load notes the name
 * and either answers from `assets` at once or parks a completion source in `waiting`. Arrive later
 * takes the oldest source of that name and completes it with what `assets` holds by then.
 */
#pragma once

#include <map>
#include <string>
#include <vector>

#include "shell/asset_provider.h"

// Assets that arrive when the test says so.
struct FakeAssets : game::AssetProvider {
  ~FakeAssets() override {
    for (const auto& [name, source] : waiting) source->Abandon();
  }
  game::KXTask<game::Ref<game::Asset>> Load(const std::string& name, const game::ClassInfo&,
                                            game::LoadPriority) override {
    requests.push_back(name);
    if (at_once) return game::Ref<game::Asset>(assets[name]);
    waiting.emplace_back(name, game::MakeShared<game::KXTaskCompletionSource<game::Ref<game::Asset>>>());
    return waiting.back().second->Task();
  }
  void Release(const std::string& name, const game::ClassInfo&) override { released.push_back(name); }

  // The oldest request of a name that still waits. An unknown one brings none.
  void Arrive(const std::string& name) {
    const auto found = std::ranges::find(waiting, name, [](const auto& request) { return request.first; });
    const auto source = found->second;
    // The source is copied out and its entry erased before the result is set, so a continuation
    // that calls Load again finds `waiting` in order.
    waiting.erase(found);
    source->SetResult(game::Ref<game::Asset>(assets[name]));
  }

  std::map<std::string, game::Asset*> assets;
  bool at_once = false;
  std::vector<std::string> requests, released;
  std::vector<std::pair<std::string, game::Shared<game::KXTaskCompletionSource<game::Ref<game::Asset>>>>>
      waiting;
};
