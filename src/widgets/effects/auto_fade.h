#pragma once

#include "engine/draw/texture.h"
#include "engine/ui/widget.h"

namespace game {

// Covers the whole screen with a colour and uncovers it again, also across a change of scene.
class AutoFade : public UIWidget {
 public:
  using FadeCallBack = Callback<>;

  static AutoFade& Instance();
  static bool Fading() { return Instance().fading_; }
  // Covers the screen, calls `fadeincallback`, uncovers it and calls `finishcallback`. Ignored during another
  // fade.
  static void DoTrick(FadeCallBack fadeincallback, FadeCallBack finishcallback, float aFadeOutTime,
                      float aFadeInTime, Color aColor);
  void StartFade(float aFadeOutTime, float aFadeInTime, Color aColor);

 protected:
  void Fill(Quads& quads, const Matrix& to) const override;
  Ref<Texture> PictureTexture() const override { return &Texture::White(); }

 private:
  Routine Fade(float out_time, float in_time);
  Routine FadeTo(float alpha, float seconds);

  FadeCallBack fadeCallBack_, finCallBack_;
  bool fading_ = false;
};

}  // namespace game
