/*
 * Runs the shared steps once a frame; data comes before redraws, so what it marks is drawn in the
 * same frame.
 */
#include "ui/framework/ui_context.h"

namespace game {

UiContext::UiContext(World& world, PanelPorts& ports, LayoutSource& layouts)
    : world(world), ports(ports), layouts(layouts) {
  world.At(Phase::Animate).Add(this, &UiContext::Update);
}

void UiContext::Update() {
  data.Update();
  scene.UpdateStackPanelList();
  redraws.Run();
  anims.Tick();
  timelines.Update();
}

}  // namespace game
