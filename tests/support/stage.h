/*
 * Sets up SDL's offscreen video, a window of 64 by 48, a renderer and a camera for a test, and
 * takes the window and renderer down after it. A test fills `world` and calls Picture(), which
 * draws and reads the pixels back. MainScreen() outlives the fixture, so it is set at the start
 * and reset at the end.
 */
#pragma once

#include <SDL.h>
#include <gtest/gtest.h>

#include <fstream>
#include <memory>
#include <string>
#include <vector>

#include "engine/draw/image.h"
#include "engine/draw/renderer.h"
#include "engine/draw/screen.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "support/folders.h"

namespace game {

inline std::string ReadFont(std::string_view name) {
  std::ifstream file((SourceFolder() + "/content/fonts/").append(name), std::ios::binary);
  if (!file) throw GameError(Join("no file ", name));
  return {std::istreambuf_iterator<char>(file), {}};
}

// For tests of what is drawn: a small picture without a display. One unit is one pixel, 0, 0 the lower left
// corner; the camera looks along z.
class Stage : public testing::Test {
 protected:
  static constexpr int kWidth = 64;
  static constexpr int kHeight = 48;

  Stage() {
    // SDL picks its video driver when the subsystem starts, so the hint comes first.
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window = SDL_CreateWindow("", 0, 0, kWidth, kHeight, Renderer::PrepareWindow());
    if (!window) throw GameError(SDL_GetError());
    renderer = std::make_unique<Renderer>(window);
    MainScreen() = {kWidth, kHeight, kHeight};
    Node& node = world.NewNode("camera");
    node.SetPosition({kWidth / 2.0f, kHeight / 2.0f, -10});
    camera = &node.AddComponent<Camera>();
    camera->orthographic = true;
    // Half the height: with the camera at 32, 24 the view spans 0 to 48 upwards and 0 to 64
    // across.
    camera->size = kHeight / 2.0f;
  }
  ~Stage() override {
    // The renderer was built on the window, so it goes before it.
    renderer.reset();
    SDL_DestroyWindow(window);
    MainScreen() = {};
  }

  Image Picture() {
    renderer->Draw();
    return renderer->ReadScreen();
  }

  World world;
  SDL_Window* window = nullptr;
  std::unique_ptr<Renderer> renderer;
  Camera* camera = nullptr;
};

}  // namespace game
