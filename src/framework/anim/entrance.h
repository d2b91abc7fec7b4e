#pragma once

#include "engine/scene/component.h"

namespace game {

// Lets the parts of a screen come in one after the other. Each part has a tween that plays once, with the
// delay after which its turn comes; a TweenValue moves nothing and is only the cue of a sound. Effects play
// along.
class UIEntrance : public Component {
 public:
  void Play();
  // Shows everything at once, without the sounds that are still to come. False if all had come in already.
  bool Finish();
};

}  // namespace game
