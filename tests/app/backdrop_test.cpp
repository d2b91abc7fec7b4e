/*
 * Compares pictures of a blurred backdrop, pixel by pixel, with one taken before other windows or
 * a lost graphics context came in between. The bag panel lies below in each test, opened by the
 * fixture.
 */
#include "app/widget_gallery.h"
#include "framework/panels/still.h"
#include "panels/BagPanel.h"
#include "panels/BindAccountRegistpanel.h"
#include "panels/CommonRewardPanel.h"
#include "panels/NextNewFunctionPanel.h"

namespace game {
namespace {

// Behind windows that follow each other.
class BackdropTest : public WidgetGalleryTest {
 protected:
  BackdropTest() {
    Open(panels::BagPanel);
    Frames(60);
  }

  Image Rested(const std::string& name) {
    // Gives the windows time to come to rest, so that two pictures can be equal.
    Frames(30);
    return Picture(name);
  }
};

TEST_F(BackdropTest, ADialogThatAPopUpCoversKeepsNothingOfIt) {
  Node& screen = UIPanelManagerLocal::Instance().GetTopPanel()->node();
  Node& dialog = World::Current().NewNode("dialog", &screen);
  dialog.SetLayer(screen.Layer());
  // Stays off while its parts are added; show() then enables it complete, and anew at each call.
  dialog.SetActive(false);
  dialog.AddComponent<UIPanel>();
  const auto& backdrop = dialog.AddComponent<BlurredBackdrop>();
  const auto show = [&] {
    dialog.SetActive(true);
    Frames(30);
    const Image still = dynamic_cast<RenderTarget&>(*backdrop.MainTexture()).Read();
    dialog.SetActive(false);
    return still;
  };
  // The reference has to be taken before the pop-up opens.
  const Image alone = show();
  Open(panels::CommonRewardPanel);
  EXPECT_EQ(ChangedPixels(alone, show(), {0, 0, 1280, 720}), 0);
}

TEST_F(BackdropTest, APopUpThatOpensAnotherAndClosesIsNotSeenBehindIt) {
  Open(panels::BindAccountRegistpanel);
  const Image alone = Rested("one_pop_up");
  Close(panels::BindAccountRegistpanel);
  Frames(30);
  Open(panels::NextNewFunctionPanel);
  Frames(30);
  // Opened before the other closes and with no frame between, so the closing window is still there
  // when this one appears.
  UIPanelManagerLocal::Instance().OpenPanel(std::string(panels::BindAccountRegistpanel));
  UIPanelManagerLocal::Instance().ClosePanel(panels::NextNewFunctionPanel);
  EXPECT_EQ(ChangedPixels(alone, Rested("pop_up_after_another"), {0, 0, 1280, 720}), 0);
}

TEST_F(BackdropTest, ItIsThereAgainAfterAPauseThatTookTheGraphicsContext) {
  Open(panels::BindAccountRegistpanel);
  const Image before = Rested("pop_up");
  SDL_GL_DeleteContext(SDL_GL_GetCurrentContext());
  // The context is already gone here, so the next picture needs everything built again.
  Renderer::Current().ContextLost();
  EXPECT_EQ(ChangedPixels(before, Rested("pop_up_after_a_pause"), {0, 0, 1280, 720}), 0);
}

}  // namespace
}  // namespace game
