#include <SDL.h>
#include <dlfcn.h>
#include <gtest/gtest.h>
#include <link.h>

#include <cstring>

#include "engine/draw/renderer.h"

namespace game {
namespace {

// Keeps the graphics driver loaded until the program ends, or what it holds for itself would look like memory
// that the tests have lost.
class GraphicsDriver : public testing::Environment {
 public:
  void SetUp() override {
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    SDL_Window* window = SDL_CreateWindow("", 0, 0, 8, 8, Renderer::PrepareWindow());
    SDL_GL_DeleteContext(SDL_GL_CreateContext(window));
    const auto keep = [](dl_phdr_info* library, size_t, void*) {
      if (std::strstr(library->dlpi_name, "_dri.so")) dlopen(library->dlpi_name, RTLD_LAZY | RTLD_NODELETE);
      return 0;
    };
    dl_iterate_phdr(keep, nullptr);
    SDL_DestroyWindow(window);
    SDL_QuitSubSystem(SDL_INIT_VIDEO);
  }
};
const testing::Environment* const driver = testing::AddGlobalTestEnvironment(new GraphicsDriver);

}  // namespace
}  // namespace game
