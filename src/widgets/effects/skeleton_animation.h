#pragma once

#include <string>

#include "engine/scene/template.h"
#include "engine/ui/widget.h"
#include "shell/asset_provider.h"

namespace game {

// An animated figure. It plays the clips of the UIModel or the ClipPlayer beside it. Whatever a UIModel calls
// the clip in which it stands about, here that is "idle".
class SkeletonAnimation : public Component {
 public:
  Field<std::string> AnimationName{"AnimationName", "idle"};  // plays when the figure is switched on
  Field<bool> loop{"loop", true};
  Field<float> timeScale{"timeScale", 1};
  Signal<> Complete;  // at the end of a clip, and of each cycle of a looping one

  // False if there is no such clip; then nothing changes.
  bool SetAnimation(std::string name, bool looping);
  // Loops once the present clip has ended.
  void AddAnimation(std::string name) { next_ = std::move(name); }

  void OnEnable() override { SetAnimation(AnimationName, loop); }
  void OnUpdate() override;

 private:
  void ApplySpeed();

  std::string next_;
  float length_ = 0;  // 0: nothing plays
  float time_ = 0;
  bool looping_ = false;
};

// Keeps a figure at the depth of a widget.
class SkeletonLayerCtrl : public Component {
 public:
  static SkeletonLayerCtrl& On(Node& node);

  // Without a widget the figure is drawn where it stands in the tree.
  void SetDepend(const Ref<UIWidget>& widget, SkeletonAnimation& anim, int addQueue);
  void SetSkeletonLayer(int depth);
  void Clear() { widget_ = nullptr; }

  void OnLateUpdate() override;

 private:
  Ref<UIWidget> widget_;
  Ref<SkeletonAnimation> anim_;
  int addQueue_ = 0;
  int last_depth_ = 0;
};

// Loads an animated figure by name and stands it on its node: a model's asset such as "heroes/fox" or
// "monsters/wolf", or a template that holds a SkeletonAnimation. The piece is `Skeleton`.
class SkeletonAnimationCtrl : public Component {
 public:
  Field<std::string> skeletonName{"skeletonName"};
  Field<bool> isDefaultPlay{"isDefaultPlay", true};
  Field<int> renderQueue{"renderQueue", 0};
  Field<UIWidget> layerWidget{"layerWidget"};
  Field<Vec3> skeletonScale{"skeletonScale", Vec3{1, 1, 1}};
  Field<Vec3> skeletonOffset{"skeletonOffset"};

  // `callback` runs once the figure stands, perhaps inside the call; never if there is none. After a change
  // of `skeletonName` the new figure replaces the old one.
  void Play(Callback<SkeletonAnimation&> callback = {});
  void Load();
  void LoadedEffectTrans();  // puts the figure in its place, at its size
  void UpdateLayerWidget();
  void Clear();
  Ref<SkeletonAnimation> skeletonAnimation() const { return animation_; }

  void OnStart() override;

 private:
  void LoadModel();
  void Arrive(const Ref<Asset>& form);
  void Ready();

  AssetUse form_{ClassOf<Template>()};
  std::string asked_;
  Callback<SkeletonAnimation&> callback_;
  Field<Node> instance_{"skeletonAnimationObject"};
  Ref<SkeletonAnimation> animation_;  // null until the figure stands
};

}  // namespace game
