#pragma once

#include <vector>

#include "engine/draw/texture.h"
#include "engine/ui/sprite.h"

namespace game {

// Fills the sprite beside it, and empties it again from the other side, for ever.
class SpriteAmountAutoCtrl : public Component {
 public:
  Field<float> speedToFull{"speedToFull", 2};  // seconds

  void OnWake() override;
  void OnUpdate() override;

 private:
  Ref<UIBasicSprite> spriteMask_;
  float time_ = 0;
  bool filling_ = true;
};

// Runs the tweens of some nodes until the player has closed a panel.
class NewDayCtrl : public Component {
 public:
  Field<std::vector<Ref<Node>>> newDayOnceObjs{"newDayOnceObjs"};
  Field<std::string> panelName{"panelName"};

  void SetData() { Highlight(true); }
  void OnStart() override;

 private:
  void OnPanelClose(const std::string& id);
  void Highlight(bool on);
};

// Shows textures one after the other on the UITexture beside it. It plays while it is enabled.
class UITextureAnimation : public Component {
 public:
  Field<std::vector<Ref<Texture>>> frames{"frames"};
  Field<int> framerate{"framerate", 10};  // below 0 plays backwards
  Field<bool> ignoreTimeScale{"ignoreTimeScale", true};
  Field<bool> loop{"loop", true};  // otherwise the node is switched off at the end

  bool isPlaying() const { return Enabled(); }
  void Play();
  void Pause() { SetEnabled(false); }
  void ResetToBeginning();
  void OnUpdate() override;

 private:
  int NextIndex() const { return mIndex_ + (framerate < 1 ? -1 : 1); }
  bool HasFrame(int index) const { return static_cast<size_t>(index) < frames.size(); }
  double Now() const;
  void UpdateSprite();

  int mIndex_ = 0;
  double mUpdate_ = 0;
};

}  // namespace game
