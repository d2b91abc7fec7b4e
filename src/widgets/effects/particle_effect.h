#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/ui/widget.h"
#include "shell/asset_provider.h"

namespace game {

class ParticleLayerControl;
class Template;

// Loads the template of an effect. For an unknown name, which is logged once, a sparkle arrives instead.
void AskForEffect(AssetUse& use, const std::string& name, AssetUse::Arrived arrived);

// Makes an instance part of the interface around it: drawn above `widget`, or with null where it stands.
ParticleLayerControl& LayerEffect(Node& instance, Ref<UIWidget> widget);

// A place in a panel where an effect plays: a template with particles, a skeleton or tweened pictures. The
// piece is `Effect`; content/panels/effects has the shared ones.
class UIParticleEffect : public Component {
 public:
  UIParticleEffect();

  Field<std::string> uiEffectName{"uiEffectName"};
  Field<Template> uiEffect;  // wins over the name
  Field<bool> loadOnStart{"loadOnStart", false};
  Field<bool> isDefaultPlay{"isDefaultPlay", false};
  Field<UIWidget> layerWidget{"layerWidget"};  // drawn right above it; null: where the node is in the tree
  Field<int> renderQue{"renderQue", 0};
  Field<int> audioID{"audioID", 0};
  Field<bool> destroyOnEnd{"destroyOnEnd", false};
  Field<bool> isSupportChild{"isSupportChild", true};
  Field<bool> runOnlyOnce{"runOnlyOnce", true};
  Field<bool> stopWhenDisable{"stopWhenDisable", false};
  Field<bool> withAdapter{"withAdapter", false};  // particles are smaller on a narrow screen
  Field<bool> rotateWithParent{"rotateWithParent", false};
  Field<Vec3> effectScale{"effectScale", Vec3{1, 1, 1}};
  Field<Vec3> effectOffset{"effectOffset"};

  // From its beginning, until it is stopped or an earlier time limit ends.
  void Play(float delayTime = 0);
  // For `time` seconds after the delay; 0 or less is endless.
  void Play(float time, Callback<> endFunc, float delayTime = 0);
  void PlayLoop();
  void Stop(bool callFunc = false);
  void StopAnimation();  // only hides it
  void Clear();          // takes its instance away
  bool IsPlaying() const { return isPlay_; }

  void Load();
  void Init();  // loads it, and draws what there is in its place among the widgets
  void SetLayerWidget(const Ref<UIWidget>& widget);
  void UpdateLayerWidget();
  void SetEffectVisable(bool visable);
  void SetParent(Node& parent);
  Ref<Node> particleGO() const { return instance_; }

  void OnStart() override;
  void OnUpdate() override;
  void OnDisable() override;
  void OnDestroy() override { Clear(); }

 private:
  void Arrive(const Ref<Asset>& form);
  void Place();
  void Restart(bool may_loop);

  AssetUse form_;
  std::optional<std::string> loaded_;   // the name that was asked for
  Field<Node> instance_{"particleGO"};  // a copy of this component keeps the copy of its instance
  Ref<Node> effectParent_;
  Callback<> playEndFunc_;
  float playTime_ = 0;  // 0: endless
  float playDelayTime_ = 0;
  bool isPlay_ = false;
  bool visible_ = true;  // also of an instance that is still to come
  bool forced_loop_ = false;
};

// Shows one of several effects behind a map.
class UIParticleEffectList : public Component {
 public:
  UIParticleEffectList();

  Field<UIWidget> layerWidget{"layerWidget"};
  Field<std::vector<Ref<Template>>> effects;
  Ref<UIWidget> mapBackground;  // followed where there is no `layerWidget`

  void Init(int effectIndex);        // an index without an effect shows nothing
  void UpdateLayerWidget(float xx);  // also moves the effect to this x
  void Play();
  void Stop();
  void Clear();
  int currentEffect() const { return currentEffect_; }

 private:
  void Load(const Template& form);

  Ref<Node> particleGo_;
  int currentEffect_ = -1;
};

namespace MUtils {
void ScaleParticle(Node& root);  // by the screen's factor, which is 1 from 16:9 on
}

}  // namespace game
