#include "framework/ui_context.h"

#include <utility>

#include "core/deadline.h"
#include "core/lifetime.h"

namespace game {
namespace {

constexpr int64_t kLongPause = 60'000;  // milliseconds

PerLogin<int64_t> server_time;  // of the last frame

// What others have done while the device slept is news to the screens that it finds open. So it is when the
// server's time turns out to be another.
bool HasSlept() {
  const int64_t now = ServerNow(), last = std::exchange(*server_time, now);
  return last != 0 && now - last > kLongPause;
}

}  // namespace

UiContext::UiContext(World& world, UIRoot& root) : world(world) {
  world.KeepAlive(root.node());
  for (const auto& [name, manager] : {std::pair("scene", &scene), std::pair("global", &global)}) {
    Node& node = world.NewNode(name, &root.node());
    node.SetLayer(root.node().Layer());
    manager->SetUIRoot(node);
  }
  world.At(Phase::Animate).Add(this, &UiContext::Update);
}

void UiContext::SetRole(int32_t serverID, int64_t roleKey) {
  prefers.Set(serverID, roleKey);
  redPoints.SetRole(serverID, roleKey);
}

void UiContext::ForgetRole() {
  prefers.Forget();
  redPoints.RemoveAllData();
  switches.Forget();
}

void UiContext::Update() {
  if (HasSlept()) RefreshPanels();
  data.Update();
  scene.UpdateStackPanelList();
  redraws.Run();
  anims.Tick();
  timelines.Update();
}

}  // namespace game
