/*
 * Shows a loaded effect on a node: one that can be delayed, timed and looped, or one picked from a
 * list. In UIParticleEffect a request runs from Play() through Load() to Arrive(), which may come
 * much later. Until then isPlay_, visible_ and forced_loop_ hold what was asked for, and Arrive()
 * applies them to the new instance. OnUpdate() counts down the delay, then the time limit, and
 * ends in Stop(). Both components share LayerEffect() for the drawing order and RestartEffect()
 * for playing from the start.
 */
#include "widgets/effects/particle_effect.h"

#include <algorithm>
#include <set>

#include "core/lifetime.h"
#include "engine/draw/particle_system.h"
#include "engine/draw/text_direction.h"
#include "engine/scene/world.h"
#include "engine/ui/tween.h"
#include "framework/effects/particle_layer_control.h"
#include "shell/audio_manager.h"
#include "shell/resource_facade.h"
#include "widgets/effects/particle_behaviours.h"
#include "widgets/effects/skeleton_animation.h"

namespace game {
namespace {

const ComponentClass<UIParticleEffect,
                     static_cast<void (UIParticleEffect::*)(float)>(&UIParticleEffect::Play),
                     &UIParticleEffect::PlayLoop, &UIParticleEffect::Stop>
    kParticleEffectClass;
const ComponentClass<UIParticleEffectList> kParticleEffectListClass;

bool IsInContent(const std::string& name) {
  return ResourceManagerNew::Exists() &&
         ResourceManagerNew::Instance().HasAsset(
             ResourceManagerNew::GetAssetNameWithExt(name, ClassOf<Template>()));
}

// Switching the node off and on also restarts a SkeletonAnimation through its OnEnable().
// Particles and tweens are looked up without Inactive::Include, so the lookup has to follow
// SetActive(true).
void RestartEffect(Node& instance) {
  instance.SetActive(false);
  instance.SetActive(true);
  for (ParticleSystem* system : instance.GetComponentsInChildren<ParticleSystem>()) system->Play(false);
  for (UITweener* tween : instance.GetComponentsInChildren<UITweener>()) {
    tween->PlayForward();
    tween->ResetToBeginning();
  }
}

// Particles that fly once and are gone.
bool IsOutburst(Node& instance) {
  const auto systems = instance.GetComponentsInChildren<ParticleSystem>(Inactive::Include);
  return !systems.empty() &&
         std::ranges::none_of(systems, [](const auto* each) -> bool { return each->loop; }) &&
         !instance.GetComponentInChildren<SkeletonAnimation>(Inactive::Include) &&
         !instance.GetComponentInChildren<UITweener>(Inactive::Include);
}

}  // namespace

ParticleLayerControl& LayerEffect(Node& instance, Ref<UIWidget> widget) {
  instance.SetLayerOfTree(instance.Parent()->Layer());
  if (!widget) widget = instance.GetComponentInChildren<UIEffectLayer>(Inactive::Include);
  if (!widget) widget = &instance.world().NewNode("layer", &instance).AddComponent<UIEffectLayer>();
  if (!instance.GetComponent<ParticleLayerControl>()) instance.AddComponent<ParticleLayerControl>();
  for (auto* layer : instance.GetComponentsInChildren<ParticleLayerControl>(Inactive::Include)) {
    layer->Follow(widget);
  }
  return *instance.GetComponent<ParticleLayerControl>();
}

void AskForEffect(AssetUse& use, const std::string& name, AssetUse::Arrived arrived) {
  use.Ask(name, [&use, name, arrived](const Ref<Asset>& form) {
    static PerLogin<std::set<std::string>> unknown;
    // For a name that is in the content, a null form goes on to the receiver.
    // UIParticleEffect::Arrive() then resets loaded_, so that a later Load() asks again.
    if (form || IsInContent(name)) return arrived(form);  // a scene change may have cut the load off
    if (unknown->insert(name).second) LogError("there is no effect ", name);
    // The sparkle is asked for without this handler, so its own absence can't start another round.
    use.Ask("FxSparkle", arrived);
  });
}

void MUtils::ScaleParticle(Node& root) {
  const float factor = NarrowScreenFactor();
  for (ParticleSystem* system : root.GetComponentsInChildren<ParticleSystem>(Inactive::Include)) {
    // The factor is multiplied in, so a second call on the same tree shrinks it again: 0.8 twice
    // gives 0.64. Arrive() calls this once for a new instance.
    system->sizeMultiplier = system->sizeMultiplier * factor;
  }
}

UIParticleEffect::UIParticleEffect() : uiEffect("uiEffect"), form_(ClassOf<Template>()) {}
UIParticleEffectList::UIParticleEffectList() : effects("effects") {}

void UIParticleEffect::OnStart() {
  if (loadOnStart) Load();
  if (isDefaultPlay && !isPlay_ && visible_) Play();
}

void UIParticleEffect::Load() {
  // loaded_ is set while the request is still under way, so a repeated Load() doesn't ask twice.
  // An empty name is remembered too, which keeps its message from being logged at each Play().
  if (loaded_ && (uiEffect || *loaded_ == uiEffectName)) return;
  Clear();
  loaded_ = uiEffectName;
  if (uiEffect) return Arrive(uiEffect);
  if (uiEffectName.empty()) {
    return LogInfo("UIParticleEffect Load Error: Effect Prefab is missing in ", node().Path());
  }
  AskForEffect(form_, uiEffectName, {this, &UIParticleEffect::Arrive});
}

void UIParticleEffect::Init() {
  Load();
  UpdateLayerWidget();
}

void UIParticleEffect::Arrive(const Ref<Asset>& form) {
  if (!form) return loaded_.reset();
  instance_ = &form.As<Template>()->Instantiate(effectParent_ ? effectParent_.Get() : &node());
  Place();
  if (withAdapter && !instance_->GetComponentInChildren<SkeletonAnimation>(Inactive::Include)) {
    MUtils::ScaleParticle(*instance_);
  }
  ParticleQualityManager::ChangeParticleQuality(*instance_);
  UpdateLayerWidget();
  // A delayed play has visible_ false here and stays hidden until OnUpdate() restarts it. If the
  // delay ran out during loading, Restart() has already set visible_, and the effect begins now.
  if (visible_ && (isPlay_ || forced_loop_)) return Restart(true);
  instance_->SetActive(visible_);
}

void UIParticleEffect::Place() {
  instance_->SetScale(effectScale);
  instance_->SetPosition(effectOffset * Vec3(ReadingWay(), 1, 1));  // as a bar fills
  if (rotateWithParent) instance_->SetRotation({});
}

void UIParticleEffect::SetParent(Node& parent) {
  effectParent_ = &parent;
  if (!instance_ || instance_->Parent() == &parent) return;
  instance_->SetParent(&parent);
  Place();
}

void UIParticleEffect::SetLayerWidget(const Ref<UIWidget>& widget) {
  layerWidget = widget;
  UpdateLayerWidget();
}

void UIParticleEffect::UpdateLayerWidget() {
  if (!instance_) return;
  ParticleLayerControl& layer = LayerEffect(*instance_, layerWidget);
  layer.isSupportChild = static_cast<bool>(isSupportChild);
  layer.renderQueue = static_cast<int>(renderQue);
  layer.runOnlyOnce = static_cast<bool>(runOnlyOnce);
  if (const auto skeleton = instance_->GetComponentInChildren<SkeletonAnimation>(Inactive::Include)) {
    // LayerEffect() took the widget by value, so a layer it found for itself isn't seen here: with
    // a null layerWidget the skeleton keeps its own depths.
    SkeletonLayerCtrl::On(*instance_).SetDepend(layerWidget, *skeleton, renderQue);
  }
}

void UIParticleEffect::Play(float time, Callback<> endFunc, float delayTime) {
  playTime_ = std::max(time, 0.0f);
  playEndFunc_ = std::move(endFunc);
  Play(delayTime);
}

void UIParticleEffect::Play(float delayTime) {
  Init();
  isPlay_ = true;
  playDelayTime_ = std::max(delayTime, 0.0f);
  if (playDelayTime_ > 0) {
    SetEffectVisable(false);
  } else {
    Restart(true);
  }
  if (audioID != 0) AudioMgr::PlaySound(audioID);
}

void UIParticleEffect::PlayLoop() {
  Init();
  // Set after Init(), because a load in there goes through Clear(), which resets the flag.
  forced_loop_ = true;
  Restart(true);
}

void UIParticleEffect::Restart(bool may_loop) {
  visible_ = true;
  if (!instance_) return;
  const auto particles = instance_->GetComponentInChildren<ParticleSystem>(Inactive::Include);
  if (particles && forced_loop_) particles->loop = true;
  RestartEffect(*instance_);
  if (const auto skeleton = instance_->GetComponentInChildren<SkeletonAnimation>(Inactive::Include)) {
    skeleton->SetAnimation(skeleton->AnimationName, may_loop && skeleton->loop);
  }
}

void UIParticleEffect::OnUpdate() {
  const float seconds = world().Clock().delta;
  if (playDelayTime_ > 0) {
    // The time limit stands still during the delay. With a delay of 0.5, a limit of 2 and frames
    // of 0.2, the delay goes 0.3, 0.1, -0.1; the third frame restarts the effect and also takes
    // its 0.2 off the limit, leaving 1.8.
    if ((playDelayTime_ -= seconds) > 0) return;
    Restart(false);
  }
  if (isPlay_ && playTime_ > 0 && (playTime_ -= seconds) <= 0) Stop(true);
}

// The end function comes last, so that it may play the effect again.
void UIParticleEffect::Stop(bool callFunc) {
  StopAnimation();
  playTime_ = playDelayTime_ = 0;
  if (destroyOnEnd) Clear();
  // The function is moved out and isPlay_ cleared before the call, or a Play() inside it would
  // lose its new state. A second Stop(true) finds isPlay_ false and calls nothing.
  const Callback<> end = std::exchange(playEndFunc_, {});
  if (std::exchange(isPlay_, false) && callFunc) end();
}

// isPlay_ and the time limit stay, so OnUpdate() goes on counting towards the end function.
void UIParticleEffect::StopAnimation() { SetEffectVisable(false); }

void UIParticleEffect::SetEffectVisable(bool visable) {
  visible_ = visable;
  if (instance_) instance_->SetActive(visable);
}

void UIParticleEffect::Clear() {
  if (instance_) instance_->Destroy();
  instance_ = nullptr;
  loaded_.reset();
  forced_loop_ = false;
  form_.Drop();
}

void UIParticleEffect::OnDisable() {
  if (stopWhenDisable) return Stop(true);
  // An effect still in its delay is hidden already, and a default one may start again with its
  // panel.
  if (isPlay_ && !isDefaultPlay && playDelayTime_ <= 0 && instance_ && IsOutburst(*instance_))
    StopAnimation();  // it would burst again whenever its panel comes back
}

void UIParticleEffectList::Init(int effectIndex) {
  if (effectIndex == currentEffect_ || effects.empty()) return;
  Clear();
  // Set after Clear(), which resets it to -1, and before the range check, so that a bad index
  // isn't tried again. With 3 effects, Init(5) removes the old one, stores 5 and shows nothing.
  currentEffect_ = effectIndex;
  if (effectIndex < 0 || effectIndex >= std::ssize(effects) || !effects[effectIndex]) return;
  Load(*effects[effectIndex]);
  UpdateLayerWidget(0);
}

void UIParticleEffectList::Load(const Template& form) {
  particleGo_ = &form.Instantiate(&node());
  particleGo_->SetScale(1);
  particleGo_->SetRotation({});
}

void UIParticleEffectList::UpdateLayerWidget(float xx) {
  constexpr int kOnTheGround = 4, kAboveTheMap = 100;  // one effect lies beneath the map's marks
  if (!particleGo_) return;
  particleGo_->SetPosition({xx, 0, 0});
  const Ref<UIWidget> widget = layerWidget ? layerWidget : mapBackground;
  LayerEffect(*particleGo_, widget).renderQueue =
      currentEffect_ == kOnTheGround || !widget ? 0 : kAboveTheMap;
}

void UIParticleEffectList::Play() {
  if (particleGo_) RestartEffect(*particleGo_);
}

void UIParticleEffectList::Stop() {
  if (particleGo_) particleGo_->SetActive(false);
}

void UIParticleEffectList::Clear() {
  currentEffect_ = -1;
  if (const Ref<Node> old = std::exchange(particleGo_, nullptr)) old->Destroy();
}

}  // namespace game
