#include "framework/ui_context.h"

namespace game {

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
  data.Update();
  scene.UpdateStackPanelList();
  redraws.Run();
  anims.Tick();
  timelines.Update();
}

}  // namespace game
