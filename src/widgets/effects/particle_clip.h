#pragma once

#include <vector>

#include "engine/ui/panel.h"

namespace game {

class Drawable;

// Beside a soft-clipped panel: cuts off the renderers below it that follow no widget. Those that do, as all
// of UIParticleEffect, are clipped with their widget anyway.
class ParticleClip : public Component {
 public:
  Field<float> ClipInterval{"ClipInterval", 0.5f};  // between the first searches for late effects

  static ParticleClip& On(Node& panel);
  void FindRenderers();       // for whoever adds effects after those
  Rect CalcClipArea() const;  // in the world
  void Clip();

  void OnWake() override;
  void OnStart() override;

 protected:
  virtual int Searches() const { return 10; }

 private:
  void SearchAgain();

  Ref<UIPanel> panel_;
  std::vector<Ref<Drawable>> renderers_;
  int crtTryTime_ = 0;
};

}  // namespace game
