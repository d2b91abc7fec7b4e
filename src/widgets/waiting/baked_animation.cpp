/*
 * Plays clips whose frames lie side by side in one texture, moves mount points along with them and
 * fires timed events. BaseAnimation reads a table of clips, and changeAnimation hands the chosen
 * range to the shader through the property block, which OnUpdate then advances. It also passes the
 * clip's name to MountData, which keeps its own clock and its own frames from text files.
 * AnimatorEvent stands apart: it counts fixed steps for each key and calls the event registered
 * under it.
 */
#include "widgets/waiting/baked_animation.h"

#include "core/split.h"
#include "engine/draw/shader.h"
#include "engine/scene/world.h"
#include "engine/text.h"

namespace game {
namespace {

const ComponentClass<MountData> kMountDataClass;
const ComponentClass<BaseAnimation> kBaseAnimationClass;
const ComponentClass<AnimatorEvent> kAnimatorEventClass;

// The shader has the same rate written out as 30.0; both must change together.
constexpr float kBakedFrameRate = 30;

const Shader kBakedFramesShader("BakedFrames", {{"_Frames", {1}}, {"_Blend", {1}}}, R"(
uniform float _Frames, _Time, _Pause, _Blend;
uniform float _AnimStart, _AnimEnd, _AnimOff, _OldAnimStart, _OldAnimEnd, _OldAnimOff;
vec4 FrameOf(float start, float end, float off, float held) {
  float span = max(end - start, 0.001);
  float at = start + mix(mod(_Time + off, span), span - 0.001, held);
  return texture(_MainTex, vec2((floor(at * 30.0) + uv.x) / _Frames, uv.y));
}
vec4 Paint() {
  return mix(FrameOf(_OldAnimStart, _OldAnimEnd, _OldAnimOff, 0.0),
             FrameOf(_AnimStart, _AnimEnd, _AnimOff, _Pause), _Blend) * colour;
})");

std::vector<std::string_view> BakedLines(std::string_view text) {
  return SplitAtAny(text, "\r\n", EmptyPieces::Dropped);
}

// "(1, 2, 3)"; what is missing is 0.
Vec4 ReadBakedVector(std::string_view text) {
  Vec4 vector = {};
  const auto numbers = SplitAtAny(text, "(), ", EmptyPieces::Dropped);
  for (size_t i = 0; i < std::min(numbers.size(), vector.size()); ++i) {
    vector[i] = ParseNumber<float>(numbers[i]).value_or(0);
  }
  return vector;
}

}  // namespace

void MountData::OnStart() {
  for (const Ref<TextAsset>& text : mountTexts) {
    // There is one node for each text, and the lines below fill the mount just added.
    mounts_.push_back({&world().NewNode(Join("mountPoint", mounts_.size()), &node())});
    for (const std::string_view line : BakedLines(text->Bytes())) {
      const auto fields = Split(line, ':', EmptyPieces::Kept);
      // A line holds the clip name first and position, rotation and scale in the third to fifth
      // fields; the second isn't read. Shorter lines are skipped, and the order of the lines is
      // that of the frames.
      if (fields.size() < 5) continue;
      const Vec4 p = ReadBakedVector(fields[2]), r = ReadBakedVector(fields[3]),
                 s = ReadBakedVector(fields[4]);
      mounts_.back().clips[std::string(fields[0])].push_back(
          {{p[0], p[1], p[2]}, {r[0], r[1], r[2], r[3]}, {s[0], s[1], s[2]}});
    }
  }
}

void MountData::setNowAnimation(std::string_view n) {
  constexpr float kLateFrames = 1.75f;  // the mount points follow the clip by so much
  nowAnimation_ = n;
  time_ = -kLateFrames / kBakedFrameRate;
}

void MountData::OnUpdate() {
  if (nowAnimation_.empty()) return;
  time_ += world().Clock().delta;
  const auto number = TruncTo<size_t>(time_ * kBakedFrameRate);
  for (const Mount& mount : mounts_) {
    const auto clip = mount.clips.find(nowAnimation_);
    if (clip == mount.clips.end() || !mount.point) continue;
    // Wraps round at the end: with 20 frames, one second gives 30 % 20 = 10. The list can't be
    // empty, because a clip is only entered together with a frame.
    const Frame& frame = clip->second[number % clip->second.size()];
    mount.point->SetPosition(frame.pos);
    mount.point->SetRotation(frame.r);
    mount.point->SetScale(frame.scale);
  }
}

void BaseAnimation::OnWake() {
  table_.Ask(animationFileName + "AnimationData", {this, &BaseAnimation::Arrive});
}

void BaseAnimation::Arrive(const Ref<Asset>& table) {
  if (table) ReadClips(table.As<TextAsset>()->Bytes());
}

// A line such as run|1.5|2.5|True gives a looping clip from 1.5 to 2.5 seconds. Lines with too few
// fields or without valid numbers are left out, and a repeated name replaces the earlier clip.
void BaseAnimation::ReadClips(std::string_view table) {
  for (const std::string_view line : BakedLines(table)) {
    const auto fields = Split(line, '|', EmptyPieces::Kept);
    if (fields.size() < 4) continue;
    const auto start = ParseNumber<float>(fields[1]), end = ParseNumber<float>(fields[2]);
    if (start && end)
      dic_[std::string(fields[0])] = {*start, *end, fields[3] == "True" || fields[3] == "true"};
  }
}

// In seconds; 0 for a clip that isn't known, which includes all of them until the table has
// arrived.
float BaseAnimation::AnimLength(std::string_view clipName) const {
  const auto clip = dic_.find(clipName);
  return clip == dic_.end() ? 0 : clip->second.endNum - clip->second.startNum;
}

void BaseAnimation::changeAnimation(std::string_view animationName, float off, bool needBlend) {
  // Comes before the lookup, so the mount points change even when the table has no such clip. The
  // picture then stays with the clip it has.
  if (mountdata) mountdata->setNowAnimation(animationName);
  const auto clip = dic_.find(animationName);
  if (clip == dic_.end()) return;
  playing_ = clip->second;
  timer_ = 0;
  isFrezz_ = false;
  PropertyBlock& block = Block();
  // The running clip must be copied before its values are overwritten below; the shader fades from
  // this copy.
  if (needBlend) {
    for (const std::string_view part : {"Start", "End", "Off"}) {
      block.Set(Join("_OldAnim", part), block.GetFloat(Join("_Anim", part)));
    }
  }
  // At 0 only the old clip shows, and OnUpdate raises it to 1. Without blending it starts at 1 and
  // the new clip shows at once.
  block.Set("_Blend", needBlend ? 0.0f : 1.0f);
  block.Set("_AnimStart", playing_.startNum);
  block.Set("_AnimEnd", playing_.endNum);
  // Cancels the time already gone, so that the clip starts at off. At level time 12 with off 0.5
  // this is -11.5, and the shader's sum of both is 0.5.
  block.Set("_AnimOff", off - level_time_);
  block.Set("_Pause", 0.0f);
}

void BaseAnimation::OnUpdate() {
  const float seconds = world().Clock().delta;
  PropertyBlock& block = Block();
  // This clock runs on even for a frozen clip, which is why _AnimOff is lowered by the same
  // seconds below: their sum, and with it the frame, stays put.
  block.Set("_Time", level_time_ += seconds);
  block.Set("_Blend", std::min(1.0f, block.GetFloat("_Blend") + seconds * blendSpeed));
  // A frozen clip must not run out, or it would jump to its end.
  if (isFrezz_) return block.Set("_AnimOff", block.GetFloat("_AnimOff") - seconds);
  timer_ += seconds;
  // A clip that doesn't loop is held at its end once its length has passed, or the shader would
  // start it over.
  if (!playing_.isLoop && timer_ > playing_.endNum - playing_.startNum) block.Set("_Pause", 1.0f);
}

// A running timer goes on counting unless isOverride is set; one marked as stopping starts afresh
// and is thereby saved from removal.
void AnimatorEvent::startAnimator(const std::string& animatorKey, bool isOverride) {
  const auto timer = std::ranges::find(timers_, animatorKey, &Timer::key);
  if (timer == timers_.end()) {
    timers_.push_back({animatorKey});
  } else if (isOverride || timer->stopping) {
    *timer = {animatorKey};
  }
}

// Only marks the timer, since this may be called from an event while OnFixedUpdate walks the list.
// The next step removes it.
void AnimatorEvent::stopAnimator(const std::string& animatorKey) {
  const auto timer = std::ranges::find(timers_, animatorKey, &Timer::key);
  if (timer != timers_.end()) timer->stopping = true;
}

// The first event under a key stays; a second one is logged and dropped.
void AnimatorEvent::addEvent(float time, const std::string& animatorKey, Callback<const std::string&> func) {
  if (!events_.try_emplace(animatorKey, Event{time, std::move(func)}).second) {
    LogError("the animator key ", animatorKey, " has an event already");
  }
}

void AnimatorEvent::OnFixedUpdate() {
  std::erase_if(timers_, [](const Timer& timer) { return timer.stopping; });
  // By index and with copies, since an event may start timers and remove itself.
  for (size_t i = 0, count = timers_.size(); i < count; ++i) {
    // Steps are counted and multiplied, so no rounding errors add up. Timers that an event starts
    // lie beyond count and get their first step next time.
    const double seconds = static_cast<double>(++timers_[i].steps) * kFixedStep;
    const auto found = events_.find(timers_[i].key);
    // Each firing moves the next one a second further: with time 0.5 it is due after 0.5 seconds,
    // then after 1.5 and 2.5.
    if (found == events_.end() || seconds <= static_cast<double>(found->second.time) + found->second.fired)
      continue;
    // Counted in the stored event before the call, because the event may be gone from the map
    // afterwards.
    ++found->second.fired;
    const auto [key, event] = *found;
    event.func(key);
  }
}

}  // namespace game
