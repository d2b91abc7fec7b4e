#pragma once

#include <string>
#include <string_view>

#include "engine/asset.h"
#include "engine/base/port.h"
#include "engine/base/signal.h"
#include "engine/scene/component_class.h"
#include "engine/task.h"
#include "resources/load_priority.h"

namespace game {

// The one way by which screens and battles get what they show, by name. As it stands it finds what lies in
// the open packages; the game plugs in one that also opens and closes them.
class AssetProvider : public Port<AssetProvider> {
 public:
  // Null if there is none of that name and class. What arrives is given back once by Release().
  virtual KXTask<Ref<Asset>> Load(const std::string& name, const ClassInfo& type, LoadPriority priority);
  virtual void Release(const std::string& /*name*/, const ClassInfo& /*type*/) {}
};

// What one user has of the assets of a class: the one in use, and the one that it asked for last. Both are
// given back when the user goes.
class AssetUse {
 public:
  explicit AssetUse(const ClassInfo& type) : type_(type) {}
  AssetUse(const AssetUse&) = delete;
  ~AssetUse() { Drop(); }

  // Runs `arrived` once the asset is there, which may be inside the call; with null if there is none. A newer
  // request takes the place of one that is still waiting. What is in use stays so until then.
  using Arrived = Callback<const Ref<Asset>&>;
  void Ask(const std::string& name, Arrived arrived, LoadPriority priority = LoadPriority::Default);
  void Cancel();  // only what is on its way
  void Drop();
  // What `other` has in use, instead of what is in use here.
  void TakeFrom(AssetUse& other);

  bool Waiting() const { return waiting_ != nullptr; }
  bool WaitsFor(std::string_view name) const { return waiting_ && waiting_->name == name; }
  bool Holds(std::string_view name) const { return held_ && held_name_ == name; }
  const Ref<Asset>& Held() const { return held_; }

 private:
  struct Request : Record {
    std::string name;
    const ClassInfo* type;
    AssetUse* user;  // null once it is cancelled
    Arrived arrived;
  };
  static void Take(const Request& request, const Ref<Asset>& asset);

  const ClassInfo& type_;
  Shared<Request> waiting_;
  std::string held_name_;
  Ref<Asset> held_;
};

}  // namespace game
