#pragma once

#include <deque>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/clip.h"
#include "engine/animation/clip_target.h"
#include "engine/scene/component.h"

namespace game {

// One of a player's clips and how it plays there.
class ClipState : public Object {
 public:
  const std::string& Name() const { return name_; }
  const Ref<AnimationClip>& Clip() const { return clip_; }
  float Length() const { return clip_ ? content_->length : 0; }  // at speed 1

  bool enabled = false;  // it plays; switched off it stands, and switched on again it goes on
  float speed = 1;       // below 0 backwards
  float weight = 1;      // against other clips that play
  ClipWrap wrap = ClipWrap::Once;

  // In seconds, or as a part of the length. In a loop they grow with every round.
  float Time() const { return static_cast<float>(time_); }
  void SetTime(float seconds);
  void SetNormalizedTime(float part) { SetTime(part * Length()); }

 private:
  friend class ClipPlayer;
  struct Due {
    Shared<AnimationClip::Content> content;
    size_t event;
  };

  void Assign(const Ref<AnimationClip>& clip);
  void Begin(int64_t frame);
  void Halt();
  void Advance(float seconds, std::vector<Due>& due);
  bool Ends() const { return wrap == ClipWrap::Once || wrap == ClipWrap::Clamp; }
  bool AtEnd() const;
  float Place(double time) const;  // within the clip
  void Pass(double from, double to, std::vector<Due>& due) const;
  void PassWithin(float from, float to, bool with_first, std::vector<Due>& due) const;

  std::string name_;
  Ref<AnimationClip> clip_;
  Shared<AnimationClip::Content> content_;
  std::vector<size_t> targets_;  // of its tracks, among those of the player
  double time_ = 0;
  float fade_ = 0;        // what the weight gains in a second
  int64_t begun_ = -1;    // the frame that started it
  bool leaving_ = false;  // stops when its weight is gone
  bool over_ = false;     // stops once its last pose was shown
  bool at_start_ = true;  // an event at this very time is still to come
};

// Plays clips on the nodes at and below its own. What it does not have plays nothing and is 0 long.
class ClipPlayer : public Component {
 public:
  Field<std::vector<Ref<AnimationClip>>> clips{"clips"};
  Field<AnimationClip> defaultClip{"clip"};  // need not be among the others
  Field<bool> autoPlay{"autoPlay", true};    // the default clip, whenever the player is enabled
  Field<bool> ignoreTimeScale{"ignoreTimeScale", false};

  // In stored order, then those that were added.
  const std::vector<std::unique_ptr<ClipState>>& States();
  Ref<ClipState> State(std::string_view name);
  Ref<ClipState> DefaultState();
  float Length(std::string_view name);
  // A clip under its own or another name, instead of the one that has it.
  ClipState& Add(const Ref<AnimationClip>& clip, std::string_view name = "");

  // Instead of all others. Its first pose shows at once; if it plays already it just goes on. False if there
  // is no such clip; then nothing changes.
  bool Play(std::string_view name) { return Play(State(name)); }
  bool PlayDefault() { return Play(DefaultState()); }
  // The same, but the others give way little by little.
  bool CrossFade(std::string_view name, float seconds = 0.3f);
  // Stopped clips begin anew; the pose stays.
  void Stop();
  void Stop(std::string_view name);
  bool IsPlaying() const;
  bool IsPlaying(std::string_view name);
  // Applies the pose of what plays now, as after a change of its time.
  void Sample();

  void OnEnable() override;
  void OnDisable() override;

 private:
  bool Play(const Ref<ClipState>& state);
  void Start(ClipState& state);
  void FindTargets(ClipState& state);
  void Advance();
  void Tell();

  std::vector<std::unique_ptr<ClipState>> states_;
  std::deque<ClipTarget> targets_;  // stay where they are, since setting them may start other clips
  std::vector<ClipState::Due> due_;
  uint32_t tree_version_ = 0;
  bool learned_ = false;  // the stored clips
};

}  // namespace game
