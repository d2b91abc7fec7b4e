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

  // Answers arrive as messages to this node, a frame later. From any thread.
  void SetReceiver(Ref<Node> receiver) { receiver_ = receiver; }
  void Answer(std::string method, std::string text) {
    world_.Post([this, method = std::move(method), text = std::move(text)] {
      receiver_->Send(method, {Value(text)}, Receiver::Required);
    });
  }

 private:
  World& world_;
  Ref<Node> receiver_;
};

}  // namespace game
