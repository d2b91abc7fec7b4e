#pragma once

#include <string>
#include <string_view>

#include "engine/base/singular.h"
#include "engine/scene/world.h"

namespace game {

// The way to what only the phone's own system offers: pickers, reminders, stores, advertisements. A desktop
// has none of it: calls do nothing and return null.
class PlatformBridge : public Singular<PlatformBridge> {
 public:
  explicit PlatformBridge(World& world) : world_(world) {}
  virtual ~PlatformBridge() = default;

  virtual Value Call(std::string_view /*type*/, std::string_view /*method*/, const Args& /*args*/) {
    return {};
  }

  // What the system says by itself, as the name of a method and its text. It arrives a frame later; Answer()
  // may be called from any thread.
  Callback<const std::string&, const std::string&> received;
  void Answer(std::string method, std::string text) {
    world_.Post([this, method = std::move(method), text = std::move(text)] { received(method, text); });
  }

 private:
  World& world_;
};

}  // namespace game
