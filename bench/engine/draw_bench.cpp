/*
 * Compares frames of 2,000 sprites that sit on nodes of their own with frames that only shift
 * ready corners and draw them. Both go through the same offscreen Scene, whose Draw also fails the
 * run if the sprites need too many draw calls.
 */
#include <SDL.h>

#include "engine/draw/image.h"
#include "engine/draw/renderer.h"
#include "engine/draw/sprite_renderer.h"
#include "engine/scene/world.h"
#include "ratio.h"

namespace game {
namespace {

constexpr int kSprites = 2000;

// A window without a display, and pictures so small that mostly the program's own work counts.
class Scene {
 public:
  Scene() {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, 64, 36, Renderer::PrepareWindow());
    renderer_ = std::make_unique<Renderer>(window_);
    auto& camera = world.NewNode("camera").AddComponent<Camera>();
    camera.orthographic = true;
    camera.size = 360;
    camera.nearPlane = -1;
  }
  // The renderer was made on the window and so has to go before it.
  ~Scene() {
    renderer_.reset();
    SDL_DestroyWindow(window_);
  }
  void Draw(benchmark::State& state) {
    renderer_->Draw();
    const int calls = renderer_->DrawCallsOfLastFrame();
    // No call would mean that nothing was drawn, and more than four that the sprites no longer
    // share their calls.
    if (calls < 1 || calls > 4) state.SkipWithError(Join(calls, " draw calls").c_str());
  }

  World world;
  Texture texture{Image(4, 4, {})};
  // Takes the address of the texture, which is therefore declared first.
  Atlas atlas{R"({"sprites": {"dot": {}}})", "bench", &texture};

 private:
  SDL_Window* window_;
  std::unique_ptr<Renderer> renderer_;
};

// Moving sprites, against corners that only need to be sent and drawn.
void ReadyQuads(benchmark::State& state) {
  Scene scene;
  // Declared after the scene, so that it is gone before the world that holds its node.
  DrawCall call(scene.world.NewNode());
  call.texture = &scene.texture;
  // A hundred sprites in each row: number 250 stands at (50, 2). MovingSprites uses the same
  // places.
  for (int i = 0; i < kSprites; ++i) {
    const SpriteShape shape = {.box = {static_cast<float>(i % 100), static_cast<float>(i / 100), 4, 4}};
    AddSprite(call.ChangeQuads(), scene.atlas.Sprites()[0], shape);
  }
  for (auto _ : state) {
    for (Vertex& corner : call.ChangeQuads()) corner.position.x += 0.01f;  // what stands still isn't drawn
    scene.Draw(state);
  }
}

void MovingSprites(benchmark::State& state) {
  Scene scene;
  std::vector<Node*> nodes;
  for (int i = 0; i < kSprites; ++i) {
    nodes.push_back(&scene.world.NewNode());
    nodes.back()->AddComponent<SpriteRenderer>().Set(&scene.atlas, "dot");
  }
  float x = 0;
  for (auto _ : state) {
    // Every node moves in each pass, so none of the 2,000 can be left out as unchanged.
    x += 0.01f;
    for (int i = 0; i < kSprites; ++i) {
      nodes[static_cast<size_t>(i)]->SetPosition(
          {static_cast<float>(i % 100) + x, static_cast<float>(i / 100)});
    }
    scene.Draw(state);
  }
}
const Ratio kDrawing("2,000 moving sprites", MovingSprites, ReadyQuads, 5);

}  // namespace
}  // namespace game
