/*
 * Plays the clips of animated figures, keeps a figure at a widget's depth, and loads figures by
 * name. SkeletonAnimationCtrl goes from Play() to Load(), which picks a model or a template; both
 * ways meet in Ready(), where the figure is placed, layered and handed to the callback. asked_
 * holds the name from the request on, while animation_ stays null until the figure stands.
 */
#include "widgets/effects/skeleton_animation.h"

#include "engine/animation/clip_player.h"
#include "engine/scene/world.h"
#include "widgets/stage/model.h"

namespace game {
namespace {

const ComponentClass<SkeletonAnimation> kSkeletonAnimationClass;
const ComponentClass<SkeletonLayerCtrl> kSkeletonLayerClass;
const ComponentClass<SkeletonAnimationCtrl> kSkeletonCtrlClass;

}  // namespace

bool SkeletonAnimation::SetAnimation(std::string name, bool looping) {
  const auto player = node().GetComponent<ClipPlayer>();
  const auto model = node().GetComponent<UIModel>();
  const std::string_view model_clip = name == "idle" ? UIModel::kIdle : name;
  // The ClipPlayer comes first if it has the clip; otherwise the UIModel is tried, where a clip of
  // length 0 counts as missing. Only the model gets the translated idle name.
  if (const Ref<ClipState> state = player ? player->State(name) : nullptr) {
    player->Stop();
    state->wrap = looping ? ClipWrap::Loop : ClipWrap::Once;
    player->Play(name);
    length_ = state->Length();
  } else if (model && UIModel::ClipLength(model_clip) > 0) {
    model->Play(model_clip, looping);
    length_ = UIModel::ClipLength(model_clip);
  } else {
    return false;
  }
  AnimationName = std::move(name);
  looping_ = looping;
  time_ = 0;
  // A new clip drops the queued one, so AddAnimation() has to come after SetAnimation().
  next_.clear();
  ApplySpeed();
  return true;
}

void SkeletonAnimation::ApplySpeed() {
  if (const auto model = node().GetComponent<UIModel>()) model->speed = timeScale;
  const auto player = node().GetComponent<ClipPlayer>();
  if (const Ref<ClipState> state = player ? player->State(AnimationName) : nullptr) state->speed = timeScale;
}

void SkeletonAnimation::OnUpdate() {
  if (length_ <= 0) return;
  // Callers switch the flag off after the clip has begun.
  if (looping_ && !loop && time_ == 0) SetAnimation(AnimationName, false);
  ApplySpeed();
  if ((time_ += world().Clock().delta * timeScale) < length_) return;
  // The overshoot carries into the next cycle: at length 1, time 0.9 plus 0.2 leaves 0.1. A clip
  // that plays once sets length_ to 0 instead, which stops further updates unless a queued clip
  // follows. Complete comes last, so a listener's own SetAnimation() wins over the queue.
  time_ -= length_;
  if (!looping_) length_ = 0;
  if (!next_.empty()) SetAnimation(next_, true);
  Complete();
}

SkeletonLayerCtrl& SkeletonLayerCtrl::On(Node& node) {
  const auto found = node.GetComponent<SkeletonLayerCtrl>();
  return found ? *found : node.AddComponent<SkeletonLayerCtrl>();
}

void SkeletonLayerCtrl::SetDepend(const Ref<UIWidget>& widget, SkeletonAnimation& anim, int addQueue) {
  widget_ = widget;
  anim_ = &anim;
  addQueue_ = addQueue;
  if (widget_) SetSkeletonLayer(widget_->Depth());
}

void SkeletonLayerCtrl::SetSkeletonLayer(int depth) {
  last_depth_ = depth;
  if (!anim_) return;
  for (UIWidget* part : anim_->node().GetComponentsInChildren<UIWidget>(Inactive::Include)) {
    // The parts all get one depth: a widget at 12 with addQueue_ 3 puts them at 15.
    part->SetDepth(depth + addQueue_);
  }
}

void SkeletonLayerCtrl::OnLateUpdate() {
  if (widget_ && widget_->Depth() != last_depth_) SetSkeletonLayer(widget_->Depth());
}

void SkeletonAnimationCtrl::OnStart() {
  // A figure asked for before the start is left alone, since Play() here would replace its
  // callback with an empty one.
  if (isDefaultPlay && asked_.empty()) Play();
}

void SkeletonAnimationCtrl::Play(Callback<SkeletonAnimation&> callback) {
  callback_ = std::move(callback);
  if (asked_.empty() || asked_ != skeletonName) return Load();
  // While the figure is still loading, the callback just waits for Ready().
  if (animation_) Ready();
}

void SkeletonAnimationCtrl::Load() {
  Clear();
  asked_ = skeletonName;
  if (asked_.empty()) return;
  if (asked_.find('/') != std::string::npos) return LoadModel();
  form_.Ask(asked_, {this, &SkeletonAnimationCtrl::Arrive});
}

void SkeletonAnimationCtrl::LoadModel() {
  instance_ = &world().NewNode("figure", &node());
  auto& model = instance_->AddComponent<UIModel>();
  model.SetMeasured(false);
  model.Load(asked_, {this, [this](bool loaded) {
                        if (!loaded) return Clear();
                        animation_ = &instance_->AddComponent<SkeletonAnimation>();
                        Ready();
                      }});
}

void SkeletonAnimationCtrl::Arrive(const Ref<Asset>& form) {
  if (form) instance_ = &form.As<Template>()->Instantiate(&node());
  if (instance_) animation_ = instance_->GetComponentInChildren<SkeletonAnimation>(Inactive::Include);
  if (animation_) return Ready();
  // Logged before Clear(), which empties asked_. With asked_ empty, the next Play() tries the load
  // again.
  LogError("there is no skeleton ", asked_);
  Clear();
}

void SkeletonAnimationCtrl::Ready() {
  LoadedEffectTrans();
  UpdateLayerWidget();
  // Taken out before it runs, so it runs once, and a Play() inside it can store another.
  std::exchange(callback_, {})(*animation_);
}

void SkeletonAnimationCtrl::LoadedEffectTrans() {
  if (!instance_) return;
  instance_->SetScale(skeletonScale);
  instance_->SetPosition(skeletonOffset);
  instance_->SetLayerOfTree(node().Layer());
}

void SkeletonAnimationCtrl::UpdateLayerWidget() {
  if (animation_ && layerWidget)
    SkeletonLayerCtrl::On(node()).SetDepend(layerWidget, *animation_, renderQueue);
}

void SkeletonAnimationCtrl::Clear() {
  if (const auto layer = node().GetComponent<SkeletonLayerCtrl>()) layer->Clear();
  if (instance_) {
    // Its load may still be under way.
    if (const auto model = instance_->GetComponent<UIModel>()) model->Load("");
    instance_->Destroy();
  }
  instance_ = nullptr;
  animation_ = nullptr;
  asked_.clear();
  form_.Drop();
}

}  // namespace game
