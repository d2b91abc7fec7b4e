#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/draw/drawable.h"
#include "engine/package.h"
#include "shell/asset_provider.h"

namespace game {

// Moves attachment nodes along the baked frames of the clip that plays.
class MountData : public Component {
 public:
  // One for each mount point, with lines "clip:time:(x,y,z):(x,y,z,w):(x,y,z)" at 30 frames a second.
  Field<std::vector<Ref<TextAsset>>> mountTexts{"mountTexts"};

  void setNowAnimation(std::string_view n);
  Ref<Node> MountPoint(size_t index) const { return index < mounts_.size() ? mounts_[index].point : nullptr; }

  void OnStart() override;
  void OnUpdate() override;

 private:
  struct Frame {
    Vec3 pos;
    Quat r;
    Vec3 scale;
  };
  struct Mount {
    Ref<Node> point;
    std::map<std::string, std::vector<Frame>, std::less<>> clips = {};
  };

  std::vector<Mount> mounts_;
  std::string nowAnimation_;
  float time_ = 0;
};

// Tells the renderer beside it which of its baked frames to play. The shader "BakedFrames" does so with a
// texture that has `_Frames` frames side by side, 30 to a second.
class BaseAnimation : public Component {
 public:
  // The text asset of this name followed by "AnimationData" has lines "clip|start|end|loop", in seconds.
  Field<std::string> animationFileName{"animationFileName", "Warriorprefab"};
  Field<MountData> mountdata{"mountdata"};
  Field<float> blendSpeed{"blendSpeed", 0.8f};  // a second

  void ReadClips(std::string_view table);
  void changeAnimation(std::string_view animationName, float off = 0, bool needBlend = false);
  void Frezz() { isFrezz_ = true; }
  void Resume() { isFrezz_ = false; }
  bool HasAnimationData(std::string_view clipName) const { return dic_.contains(clipName); }
  float AnimLength(std::string_view clipName) const;

  void OnWake() override;
  void OnUpdate() override;

 private:
  struct Clip {
    float startNum = 0, endNum = 0;
    bool isLoop = true;
  };
  void Arrive(const Ref<Asset>& table);
  PropertyBlock& Block() const { return node().GetComponent<Drawable>()->Properties(); }

  AssetUse table_{ClassOf<TextAsset>()};
  std::map<std::string, Clip, std::less<>> dic_;
  Clip playing_;
  float timer_ = 0;
  float level_time_ = 0;  // since it woke, which keeps the shader's numbers small
  bool isFrezz_ = false;
};

// Named timers in fixed steps. A key's event fires once its time has passed, and again every second.
class AnimatorEvent : public Component {
 public:
  void startAnimator(const std::string& animatorKey, bool isOverride);
  void stopAnimator(const std::string& animatorKey);
  void addEvent(float time, const std::string& animatorKey, Callback<const std::string&> func);  // one a key
  void removeEvent(const std::string& animatorKey) { events_.erase(animatorKey); }

  void OnFixedUpdate() override;

 private:
  struct Event {
    float time;
    Callback<const std::string&> func;
    int fired = 0;
  };
  struct Timer {
    std::string key;
    int64_t steps = 0;
    bool stopping = false;
  };

  std::map<std::string, Event> events_;
  std::vector<Timer> timers_;  // in the order in which they started
};

}  // namespace game
