/*
 * Opens two dialogs from the same panel, signing in again between them, and compares the ground
 * behind their titles.
 */
#include "app/widget_gallery.h"
#include "panels/FbWaveDetailPanel.h"

namespace game {
namespace {

class InnerDialogTest : public WidgetGalleryTest {};

TEST_F(InnerDialogTest, HasTheSameGroundAsAPopUp) {
  constexpr Rect kTitleOfTheMap = {80, 640, 200, 70};
  const auto look_after = [this](std::string_view button) {
    Open(panels::FbWaveDetailPanel);
    Pass(2);
    Tap(button);
    Pass(1);
    // Named after the last part of the path; without a slash, npos + 1 is 0 and keeps it all.
    const Image picture = Picture(std::string(button.substr(button.rfind('/') + 1)));
    SignInAgain();
    return picture;
  };
  const Image pop_up = look_after("allStarImg"), dialog = look_after("UIFbLevelPanel/title");
  EXPECT_LT(ChangedPixels(pop_up, dialog, kTitleOfTheMap), 100);
}

}  // namespace
}  // namespace game
