#pragma once

#include <memory>
#include <vector>

#include "engine/base/port.h"
#include "engine/ui/panel.h"
#include "engine/ui/sprite.h"

namespace game {

class RenderTarget;

// Whether what lies below this screen, or all if it is null, can be kept as a picture. While a scene loads,
// or a screen has yet to be drawn, there is nothing to keep, and a screen that is still moving would stay
// half-way. A speaker would stay when he has left.
bool IsAtRestBelow(const Ref<UIPanel>& screen);

// The messages above every screen. They stay there, so that no such picture shows them.
class ShownMessages : public Port<ShownMessages> {
 public:
  virtual Node* Strips() { return nullptr; }
};

// The blurred screen without these.
std::unique_ptr<RenderTarget> StillWithout(std::vector<Node*> nodes);
// Whether it was taken, and not lost with the graphics context.
bool HasPicture(const std::unique_ptr<RenderTarget>& still);

// What lies behind a dialog that a screen shows itself, blurred as behind a pop-up. The dialog has a panel of
// its own. The piece is `DialogVeil`.
class BlurredBackdrop : public UITexture {
 public:
  BlurredBackdrop();
  ~BlurredBackdrop() override;

  void OnEnable() override;
  void OnDisable() override;
  void OnLateUpdate() override;

 private:
  std::unique_ptr<RenderTarget> still_;
};

}  // namespace game
