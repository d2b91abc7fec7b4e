#pragma once

#include <vector>

#include "engine/base/singular.h"
#include "shell/data_hub.h"

namespace game {

// Collects who has to be drawn again, so that ten changes in a frame cost one drawing.
class Redraws : public Singular<Redraws> {
 public:
  void Mark(const Callback<>& redraw);
  void Forget(const Callback<>& redraw);
  void Run();  // once a frame, after the updates

 private:
  std::vector<Callback<>> marked_;
  std::vector<Callback<>> running_;
};

// What one screen or cell listens to. All of it ends together.
class Subscriptions {
 public:
  Subscriptions() = default;
  Subscriptions(const Subscriptions&) = delete;
  ~Subscriptions() { End(); }

  // Marks `redraw` now and whenever data of this type changes. Data that never came is asked for. Watching
  // the same again only marks again.
  void Watch(EmDataType type, const Callback<>& redraw);
  void End();

 private:
  struct Watched : Record {
    EmDataType type;
    Callback<> redraw;
    DynamicDataCenter::DataReceiveDelegate receive;
  };
  std::vector<Shared<Watched>> watched_;
};

}  // namespace game
