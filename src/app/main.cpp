#include "engine/app.h"
#include "engine/collider.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/world.h"

namespace game {
namespace {

// A paper lantern on its thread. It swings for a while when it is touched.
class Lantern : public Component, public PointerTarget {
 public:
  void OnPress(bool pressed) override {
    if (pressed) swing_ = 25;
  }
  void OnUpdate() override {
    time_ += world().Clock().delta;
    swing_ = std::max(3.0f, swing_ - 6 * world().Clock().delta);
    node().SetAngles({0, 0, swing_ * std::sin(time_ * 2.5f)});
  }

 private:
  float time_ = 0;
  float swing_ = 3;
};

void AddPaper(Node& parent, Vec3 position, Vec2 size, Color color) {
  static Texture white(Image(1, 1, Rgba()));
  white.SetName("paper");
  static Atlas paper(&white);
  Node& node = World::Current().NewNode("paper", &parent);
  node.SetPosition(position);
  auto& sheet = node.AddComponent<SpriteRenderer>();
  sheet.Set(&paper, white.Name());
  sheet.size = size;
  sheet.color = color;
}

void StartScene() {
  World& world = World::Current();
  Node& eye = world.NewNode("Camera");
  eye.SetTag("MainCamera");
  eye.SetPosition({0, 0, -100});
  auto& camera = eye.AddComponent<Camera>();
  camera.orthographic = true;
  camera.size = 360;
  camera.clears = true;
  camera.background = Color::Hex(0x241830);

  Node& lantern = world.NewNode("Lantern");
  lantern.SetPosition({0, 360});
  lantern.AddComponent<Lantern>();
  auto& touch = lantern.AddComponent<BoxCollider>();
  touch.center = Vec3(0, -340);
  touch.size = Vec3(200, 200, 1);
  AddPaper(lantern, {0, -120, 1}, {3, 240}, Color::Hex(0xF3DDB5));
  AddPaper(lantern, {0, -340, 0}, {180, 180}, Color::Hex(0xCB4630));
  AddPaper(lantern, {0, -340, -1}, {120, 140}, Color::Hex(0xFFC978));
  AddPaper(lantern, {0, -245, -2}, {100, 16}, Color::Hex(0xBF9E68));
  AddPaper(lantern, {0, -435, -2}, {100, 16}, Color::Hex(0xBF9E68));

  static SceneHitTester colliders;
  PointerEvents::Current().AddHitTester(colliders);
}

}  // namespace
}  // namespace game

int main(int argc, char** argv) { return game::RunApp(argc, argv, {"Paper Lanterns", {}, game::StartScene}); }
