/*
 * Plays the animations of a panel's entrance, each described by a UIAnimInfo. UIAnimManager
 * gathers the infos beside it, has InitAnim bring their targets to where they begin, then starts
 * them one by one as its timer passes their delays. A table gives each type a prepare and a play
 * step; play hands the movement to UIAnimCenter or, for clips and opening panels, to a UIAnimCtrl
 * on the target. Either reports the end by setting isPlayOver on the info, which the manager reads
 * to release entries that wait and to end the whole.
 */
#include "framework/anim/sequence.h"

#include <algorithm>

#include "engine/animation/clip_player.h"
#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "engine/ui/root.h"
#include "framework/anim/anim_center.h"
#include "framework/anim/capped_time.h"

namespace game {
namespace {

constexpr float kClipHeight = 1500;  // higher than any screen

// How one type of animation is played: first the node is brought to where it begins.
struct Kind {
  UIAnimType type;
  void (*prepare)(UIAnimInfo&);
  void (*play)(UIAnimInfo&);
};

template <class... Values>
void Start(UIAnimInfo& info, Values... values) {
  // The target's id is the key here, and Clear stops the animation by the same id.
  UIAnimCenter::StartAnim(info.transTarget.Id(), info.transTarget, values..., info.animTime,
                          {&info, &UIAnimInfo::CallBack}, info.isLoop);
}

template <int x, int y>
void PrepareSlide(UIAnimInfo& info) {
  // Measured only once, because playing moves the node: a replay that measured again midway would
  // take a passing place for the end. With LeftIn a node resting at (50, 0) comes from (-150, 0)
  // on each replay.
  if (!info.constToPos) info.constToPos = info.transTarget->Position();
  if (!info.constFromPos) info.constFromPos = *info.constToPos + Vec3(x, y);
  info.transTarget->SetPosition(*info.constFromPos);
}
void PlaySlide(UIAnimInfo& info) {
  Start(info, *info.constFromPos, *info.constToPos, CurveMethod::Pos_EaseOut);
}

template <bool width>
void PrepareUnfold(UIAnimInfo& info) {
  if (!info.constToPos) info.constToPos = info.transTarget->Scale();
  const Vec3 to = *info.constToPos;
  // One axis starts at 0 and the others keep their scale: (2, 1, 1) unfolds from (0, 1, 1) by
  // width and from (2, 0, 1) by height.
  if (!info.constFromPos) info.constFromPos = width ? Vec3(0, to.y, to.z) : Vec3(to.x, 0, to.z);
  info.transTarget->SetScale(*info.constFromPos);
}
void PlayUnfold(UIAnimInfo& info) {
  Start(info, *info.constFromPos, *info.constToPos, CurveMethod::Scale_Appear);
}

void PrepareScale(UIAnimInfo& info) { info.transTarget->SetScale(1); }
template <int to, CurveMethod method>
void PlayScale(UIAnimInfo& info) {
  Start(info, Vec3(to, to, to), method);
}

void PreparePosition(UIAnimInfo& info) { info.transTarget->SetPosition(info.fromPos); }
template <CurveMethod method>
void PlayPosition(UIAnimInfo& info) {
  // Start deduces its types from the arguments, so the fields are turned into plain vectors first.
  Start(info, Vec3(info.fromPos), Vec3(info.toPos), method);
}

void PrepareFade(UIAnimInfo& info) {
  if (!info.alphaFade) info.alphaFade = info.Widget().Alpha();
}

void PlayControl(UIAnimInfo& info) {
  auto control = info.transTarget->GetComponent<UIAnimCtrl>();
  if (!control) control = &info.transTarget->AddComponent<UIAnimCtrl>();
  control->Begin(info);
}

// PopUp0_100 has no row, so FindKind gives null for it.
constexpr Kind kKinds[] = {
    {UIAnimType::Animation, [](UIAnimInfo&) {}, PlayControl},
    {UIAnimType::LeftIn, PrepareSlide<-200, 0>, PlaySlide},
    {UIAnimType::RightIn, PrepareSlide<200, 0>, PlaySlide},
    {UIAnimType::TopIn, PrepareSlide<0, 200>, PlaySlide},
    {UIAnimType::BottomIn, PrepareSlide<0, -200>, PlaySlide},
    {UIAnimType::PopUpWidth0_100, PrepareUnfold<true>, PlayUnfold},
    {UIAnimType::PopUpHeight0_100, PrepareUnfold<false>, PlayUnfold},
    {UIAnimType::PopUp100_120_100, PrepareScale, PlayScale<1, CurveMethod::Scale_Jump>},
    {UIAnimType::PanelPopUp,
     [](UIAnimInfo& info) {
       auto panel = info.transTarget->GetComponent<UIPanel>();
       if (!panel) panel = &info.transTarget->AddComponent<UIPanel>();
       panel->clipping = Clipping::Soft;
       panel->clipCenter = Vec2();
       panel->clipSize = Vec2{1, kClipHeight};
     },
     PlayControl},
    {UIAnimType::BeatIn, [](UIAnimInfo& info) { info.transTarget->SetActive(false); },
     [](UIAnimInfo& info) { Start(info, Vec3(10, 10, 10), Vec3(1, 1, 1), CurveMethod::Scale_EastIn); }},
    {UIAnimType::FadeIn,
     [](UIAnimInfo& info) {
       // Has to come before the alpha is cleared, or the first play would remember 0 as the alpha
       // to reach.
       PrepareFade(info);
       info.Widget().SetAlpha(0);
     },
     [](UIAnimInfo& info) { Start(info, 0.0f, *info.alphaFade, CurveMethod::Alpha_EaseOut); }},
    {UIAnimType::FadeOut, PrepareFade,
     [](UIAnimInfo& info) { Start(info, *info.alphaFade, 0.0f, CurveMethod::Alpha_Linear); }},
    {UIAnimType::FadeBreath,
     [](UIAnimInfo& info) {
       info.alphaFade = 1;
       info.Widget().SetAlpha(1);
     },
     [](UIAnimInfo& info) { Start(info, 0.0f, *info.alphaFade, CurveMethod::Alpha_Breath); }},
    {UIAnimType::PosToPosFlat, PreparePosition, PlayPosition<CurveMethod::Pos_EaseOut>},
    {UIAnimType::PopUp100_300, PrepareScale, PlayScale<3, CurveMethod::Scale_EastOut>},
    {UIAnimType::PopUpBounce, PrepareScale, PlayScale<1, CurveMethod::Scale_Bounce>},
    {UIAnimType::PosToPosElastic, PreparePosition, PlayPosition<CurveMethod::Pos_EaseOutElastic>},
};

const Kind* FindKind(UIAnimType type) {
  const auto found = std::ranges::find(kKinds, type, &Kind::type);
  return found == std::end(kKinds) ? nullptr : found;
}

}  // namespace

static const ComponentClass<UIAnimInfo> kInfo;
static const ComponentClass<UIAnimManager, &UIAnimManager::Play> kManager;
static const ComponentClass<UIAnimCtrl> kControl;

UIWidget& UIAnimInfo::Widget() {
  const auto widget = transTarget->GetComponent<UIWidget>();
  return widget ? *widget : transTarget->AddComponent<UIWidget>();
}

void UIAnimInfo::InitAnim() {
  // A replay must not find the flag of the play before, or entries that wait for this one would
  // start at once.
  isPlayOver = false;
  if (const Kind* kind = FindKind(animType)) kind->prepare(*this);
}

void UIAnimInfo::PlayAnim() {
  const Kind* kind = FindKind(animType);
  if (!transTarget || !kind) {
    isPlayOver = true;  // nothing to wait for
    return;
  }
  // BeatIn hides its target while it waits for its turn, so the node has to be switched on here.
  transTarget->SetActive(true);
  kind->play(*this);
}

void UIAnimInfo::Clear() {
  if (transTarget) UIAnimCenter::StopAnim(transTarget.Id());
}

void UIAnimManager::Play() {
  sequence_.clear();
  for (Component* component : node().Components()) {
    if (auto* info = dynamic_cast<UIAnimInfo*>(component)) sequence_.push_back(info);
  }
  // Stored sequences with this kind are meant to stay still.
  const auto never = [](const Ref<UIAnimInfo>& info) { return info->animType == UIAnimType::PopUp0_100; };
  if (std::ranges::any_of(sequence_, never)) return;
  // Set before SetEnabled, because OnEnable calls Play when isAutoPlay is set and nothing is
  // playing.
  playing_ = true;
  timer_ = 0;
  current_ = 0;
  SetEnabled(true);
  for (const auto& info : sequence_) {
    if (info->transTarget) {
      info->InitAnim();
    } else {
      LogError(node().Name(), " transTarget is null");
    }
  }
}

void UIAnimManager::Stop() {
  playing_ = false;
  // With isAutoPlay the component stays enabled but idle, as OnUpdate returns while playing_ is
  // false.
  SetEnabled(isAutoPlay);
}

void UIAnimManager::OnEnable() {
  if (isAutoPlay && !playing_) Play();
}

void UIAnimManager::OnUpdate() {
  if (!playing_) return;
  timer_ += CappedRealDelta();
  while (playing_ && TryAnimPlay()) {
    const auto info = sequence_[current_++];
    // Only the delay is taken off, so the rest counts for the next entry. With delays of 0.1 and
    // 0.1 and a timer at 0.25, both start in this frame and 0.05 is left.
    timer_ -= info->delayTime;
    info->PlayAnim();
  }
}

bool UIAnimManager::TryAnimPlay() {
  // An info that has been destroyed counts as over, so that nothing waits for it for ever.
  const bool last_is_over = current_ == 0 || !sequence_[current_ - 1] || sequence_[current_ - 1]->isPlayOver;
  if (current_ < sequence_.size()) {
    if (!sequence_[current_]->isWaitForLast || last_is_over) return timer_ > sequence_[current_]->delayTime;
    // Held at 0 while the entry before is still running, so the delay of a waiting entry counts
    // from that one's end.
    timer_ = 0;
  } else if (last_is_over && !sequence_.empty()) {
    // Stopped before the callback, so that a callback which calls Play again is not undone. Only
    // the last entry is asked whether it is over; earlier ones may still run.
    Stop();
    playOverCallBack();
  }
  return false;
}

void UIAnimManager::OnDestroy() {
  if (!UIAnimCenter::Exists()) return;
  for (const auto& info : sequence_) {
    if (info) info->Clear();
  }
}

void UIAnimCtrl::Begin(UIAnimInfo& info) {
  info_ = &info;
  timer_ = 0;
  clip_ = 1;
  SetEnabled(true);
  if (info.animType == UIAnimType::PanelPopUp) {
    panel_ = node().GetComponent<UIPanel>();
    duration_ = info.animTime;
    return;
  }
  panel_ = nullptr;
  const auto player = node().GetComponent<ClipPlayer>();
  const auto state = player ? player->DefaultState() : nullptr;
  // A clip lasts as long as it is, whatever animTime says. Without one the duration is 0, and
  // unless it loops the next update reports the end, so the sequence goes on.
  duration_ = state ? state->Length() : 0;
  if (!state) return;
  player->Stop();
  state->wrap = info.isLoop ? ClipWrap::Loop : ClipWrap::Once;
  player->PlayDefault();
}

void UIAnimCtrl::OnUpdate() {
  if (!info_) return;
  timer_ += CappedDelta();
  if (panel_) {
    const float width = UIRoot::All().empty() ? 0 : UIRoot::All().front()->designWidth;
    clip_ += UpdateFloat(0, width, timer_ / duration_, CurveMethod::Alpha_EaseIn);
    panel_->clipSize = Vec2{clip_, kClipHeight};
  }
  if (timer_ < duration_) return;
  // A loop never sets isPlayOver here: an entry that waits for it does not start, and as the last
  // entry it keeps the manager playing.
  if (info_->isLoop) {
    timer_ = 0;
    return;
  }
  SetEnabled(false);
  info_->isPlayOver = true;
  if (panel_) panel_->clipping = Clipping::None;
}

}  // namespace game
