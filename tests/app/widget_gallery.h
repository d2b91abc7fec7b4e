#pragma once

#include <SDL.h>

#include <cstdlib>
#include <filesystem>

#include "engine/draw/atlas.h"
#include "engine/draw/image.h"
#include "engine/draw/renderer.h"
#include "engine/files.h"
#include "engine/package.h"
#include "engine/scene/template.h"
#include "engine/scene/world.h"
#include "engine/ui/panel.h"
#include "framework/ui_context.h"
#include "shell/game_content.h"
#include "support/folders.h"
#include "support/game_test.h"

namespace game {

// How many pixels differ in a part of the screen, which counts from the lower left corner.
inline int ChangedPixels(const Image& a, const Image& b, const Rect& part) {
  int changed = 0;
  for (int y = 0; y < a.height; ++y) {
    for (int x = 0; x < a.width; ++x) {
      const Vec2 point = {static_cast<float>(x), static_cast<float>(y)};
      changed += part.Contains(point) && std::abs(a.At(x, y).r - b.At(x, y).r) > 2;
    }
  }
  return changed;
}

// Shows the layouts of tests/app/layouts, for widgets that no screen uses yet. Their screenshots are left in
// the build's folder "gallery" by whoever runs such tests by name.
class WidgetGalleryTest : public GameTest {
 protected:
  explicit WidgetGalleryTest(std::string_view player = "keeper") : GameTest(player) {
    SDL_SetHint(SDL_HINT_VIDEODRIVER, "offscreen");
    SDL_InitSubSystem(SDL_INIT_VIDEO);
    window_ = SDL_CreateWindow("", 0, 0, 1280, 720, Renderer::PrepareWindow());
    renderer_ = std::make_unique<Renderer>(window_);
  }
  ~WidgetGalleryTest() override {
    if (page_) page_->DestroyNow();
    renderer_.reset();
    SDL_DestroyWindow(window_);
  }

  void Show(const std::string& layout) {
    const FindAsset find = [this](std::string_view name, const ClassInfo& type) -> Object* {
      if (&type == &ClassOf<Template>()) return Content().Keep<Template>({std::string(name)})[0].Get();
      if (&type == &ClassOf<Atlas>()) return Content().Keep<Atlas>({std::string(name)})[0].Get();
      return Package::Find(name, type).Get();
    };
    std::vector<std::string> errors;
    form_ = Template::Parse(*ReadFile(SourceFolder() + "/tests/app/layouts/" + layout + ".json"), layout,
                            find, errors);
    EXPECT_THAT(errors, testing::IsEmpty());
    page_ = &form_->Instantiate(UIPanelManagerLocal::Instance().UiRoot().Get());
    page_->SetLayerOfTree(page_->Parent()->Layer());
    if (!page_->GetComponent<UIPanel>()) page_->AddComponent<UIPanel>();
    Settle();
  }
  template <class T>
  T& Part(std::string_view name) const {
    return *page_->FindInTree(name)->GetComponentInChildren<T>(Inactive::Include);
  }
  Image Picture(const std::string& name) {
    std::filesystem::create_directories("gallery");
    renderer_->Draw();
    renderer_->Screenshot("gallery/" + name + ".png");
    return renderer_->ReadScreen();
  }
  // For people to look at: nothing is read from it, and drawing takes longer than most of these tests.
  void LeavePicture(const std::string& name) {
    if (GTEST_FLAG_GET(filter) != "*" || std::getenv("TEST_LONG")) Picture(name);
  }

 private:
  SDL_Window* window_ = nullptr;
  std::unique_ptr<Renderer> renderer_;
  std::unique_ptr<Template> form_;
  Ref<Node> page_;
};

}  // namespace game
