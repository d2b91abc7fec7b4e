/*
 * Moves a player's clips through time, mixes their poses and sends the calls of their events. In
 * the Animate phase ClipPlayer::Advance() lets each enabled state step on and collect the events
 * it passes; then Sample() has the states add their values to shared targets and applies the mix.
 * Finished states are halted after that, and the events are told last, since a call may change the
 * states. States refer to targets by index, so targets are added but not removed.
 */
#include "engine/animation/clip_player.h"

#include <algorithm>
#include <cmath>

#include "engine/scene/world.h"

namespace game {

static const ComponentClass<ClipPlayer,
                            static_cast<bool (ClipPlayer::*)(std::string_view)>(&ClipPlayer::Play),
                            &ClipPlayer::PlayDefault, static_cast<void (ClipPlayer::*)()>(&ClipPlayer::Stop)>
    kClipPlayerClass;

void ClipState::Assign(const Ref<AnimationClip>& clip) {
  Halt();
  clip_ = clip;
  content_ = clip->GetContent();
  wrap = content_->wrap;
  // These belong to the old clip's tracks by position; FindTargets() makes new ones.
  targets_.clear();
}

// Marks the new time as not yet passed, so that the next Advance() also reports an event at
// exactly this time.
void ClipState::SetTime(float seconds) {
  time_ = seconds;
  at_start_ = true;
}

void ClipState::Begin(int64_t frame) {
  if (speed < 0 && time_ == 0) time_ = Length();
  begun_ = frame;
  enabled = true;
}

void ClipState::Halt() {
  enabled = leaving_ = over_ = false;
  weight = 1;
  fade_ = 0;
  SetTime(0);
}

void ClipState::Advance(float seconds, std::vector<Due>& due) {
  weight += fade_ * seconds;
  if (leaving_ ? weight <= 0 : fade_ > 0 && weight >= 1) {
    weight = leaving_ ? 0 : 1;
    fade_ = 0;
  }
  const double from = time_;
  time_ += static_cast<double>(seconds) * speed;
  if (Ends()) {
    time_ = std::clamp(time_, 0.0, static_cast<double>(Length()));
    // Only noted here: the player still samples the last pose before it halts the state. A leaving
    // one holds that pose until its weight is gone.
    over_ = AtEnd() && wrap == ClipWrap::Once && !leaving_;
  }
  if (!clip_ || (leaving_ && weight <= 0)) over_ = true;
  if (clip_ && !content_->events.empty()) Pass(from, time_, due);
  at_start_ = false;
}

bool ClipState::AtEnd() const { return Ends() && speed != 0 && (speed < 0 ? time_ <= 0 : time_ >= Length()); }

float ClipState::Place(double time) const {
  const double length = Length();
  if (Ends() || length <= 0) {
    return static_cast<float>(std::clamp(time, 0.0, length));
  }
  // Floor also serves times below 0. With a length of 2, a ping-pong at 2.5 is in round 1, 0.5
  // within, and so at 1.5; at -0.5 it is in round -1, 1.5 within, and so at 0.5.
  const double round = std::floor(time / length);
  const double within = time - round * length;
  const bool back = wrap == ClipWrap::PingPong && std::fmod(round, 2) != 0;
  return static_cast<float>(back ? length - within : within);
}

// The events between two times. A step into another round passes the rest of the old one first; one over
// several rounds passes a whole one instead of all.
void ClipState::Pass(double from, double to, std::vector<Due>& due) const {
  const double length = Length();
  const double old_round = length > 0 ? std::floor(from / length) : 0;
  const double round = length > 0 ? std::floor(to / length) : 0;
  if (Ends() || round == old_round) {
    PassWithin(Place(from), Place(to), at_start_, due);
    return;
  }
  const float whole = Length();
  const bool loops = wrap == ClipWrap::Loop;
  const bool forward = to > from;
  // The place in the clip where a round begins or ends. Every other round of a ping-pong runs backwards.
  const auto edge_of = [&](double some_round, bool its_end) {
    const bool runs_backwards = !loops && std::fmod(some_round, 2) != 0;
    return its_end != runs_backwards ? whole : 0;
  };
  // A loop of length 2 that goes from 1.5 to 2.5 passes 1.5 to 2 here, then 0 to 0.5 below. The
  // loop jumps to its new edge, so an event right there counts too; a ping-pong that enters the
  // next round turns at an edge it has just passed.
  PassWithin(Place(from), edge_of(old_round, forward), at_start_, due);
  const bool skips_rounds = std::abs(round - old_round) > 1;
  PassWithin(edge_of(round, !forward), skips_rounds ? edge_of(round, forward) : Place(to), loops, due);
}

void ClipState::PassWithin(float from, float to, bool with_first, std::vector<Due>& due) const {
  const auto& events = content_->events;
  for (size_t i = 0; i < events.size(); ++i) {
    const size_t event = from <= to ? i : events.size() - 1 - i;
    const float time = events[event].time;
    // The start is left out and the end counts, so that steps in a row report an event once.
    // Backwards the events are walked from the last.
    const bool passed = from <= to ? time > from && time <= to : time < from && time >= to;
    if (passed || (with_first && time == from)) due.push_back({content_, event});
  }
}

const std::vector<std::unique_ptr<ClipState>>& ClipPlayer::States() {
  if (!learned_) {
    // Set before the rest, since DefaultState() and Add() come back here through State() and would
    // otherwise recurse without end.
    learned_ = true;
    if (std::ranges::find(clips, defaultClip) == clips.end()) DefaultState();
    for (const auto& clip : clips) {
      if (clip) Add(clip);
    }
  }
  return states_;
}

Ref<ClipState> ClipPlayer::State(std::string_view name) {
  const auto found = std::ranges::find(States(), name, [](const auto& state) { return state->name_; });
  return found == states_.end() ? nullptr : found->get();
}

Ref<ClipState> ClipPlayer::DefaultState() {
  if (!defaultClip) return {};
  const auto found = std::ranges::find(States(), defaultClip, [](const auto& state) { return state->clip_; });
  return found == states_.end() ? &Add(defaultClip) : found->get();
}

float ClipPlayer::Length(std::string_view name) {
  const auto state = State(name);
  return state ? state->Length() : 0;
}

ClipState& ClipPlayer::Add(const Ref<AnimationClip>& clip, std::string_view name) {
  if (name.empty()) name = clip->PlayName();
  // A state under this name is reused and keeps its speed, but Assign() halts it.
  Ref<ClipState> state = State(name);
  if (!state) {
    state = states_.emplace_back(std::make_unique<ClipState>()).get();
    state->name_ = name;
  }
  state->Assign(clip);
  for (ClipTarget& target : targets_) target.Begin();  // they point into the old clip
  return *state;
}

bool ClipPlayer::Play(const Ref<ClipState>& state) {
  if (!state || !state->clip_) return false;
  for (const auto& other : states_) {
    if (other.get() != state.Get()) other->Halt();
  }
  // A clip held at its end would have nothing left to play, so it starts over; anywhere else it
  // goes on.
  if (state->AtEnd()) state->Halt();
  state->weight = 1;
  state->fade_ = 0;
  state->leaving_ = false;
  if (!state->enabled) Start(*state);
  Sample();
  return true;
}

bool ClipPlayer::CrossFade(std::string_view name, float seconds) {
  const auto state = State(name);
  if (!state || !state->clip_) return false;
  const auto gives_way = [&](const auto& other) { return other->enabled && other.get() != state.Get(); };
  if (seconds <= 0 || std::ranges::none_of(states_, gives_way)) return Play(state);
  for (const auto& other : states_) {
    if (!gives_way(other)) continue;
    other->leaving_ = true;
    // Each loses its present weight in the given time: 0.6 over 0.3 seconds is -2 a second, so all
    // are gone together.
    other->fade_ = -other->weight / seconds;
  }
  if (state->AtEnd()) state->Halt();
  // A new one comes in from 0; one that plays already, even while leaving, grows from the weight
  // it has.
  if (!state->enabled) {
    Start(*state);
    state->weight = 0;
  }
  state->leaving_ = false;
  state->fade_ = (1 - state->weight) / seconds;
  return true;
}

void ClipPlayer::Stop() {
  for (const auto& state : states_) state->Halt();
}

void ClipPlayer::Stop(std::string_view name) {
  if (const auto state = State(name)) state->Halt();
}

bool ClipPlayer::IsPlaying() const {
  return std::ranges::any_of(states_, [](const auto& state) { return state->enabled; });
}

bool ClipPlayer::IsPlaying(std::string_view name) {
  const auto state = State(name);
  return state && state->enabled;
}

void ClipPlayer::Start(ClipState& state) {
  state.Begin(world().Clock().frame);
  FindTargets(state);
  // The properties may have been changed by others while the clip stood, so even a step that was
  // set last is set again.
  for (const size_t target : state.targets_) targets_[target].Renew();
}

void ClipPlayer::FindTargets(ClipState& state) {
  const auto& tracks = state.content_->tracks;
  for (size_t i = 0; i < tracks.size(); ++i) {
    const auto& track = tracks[i];
    // Only tracks without an index yet are matched. Clips that move the same property share a
    // target, where their values mix; an unknown one gets the index at which it is then appended.
    if (state.targets_.size() == i) {
      const auto known =
          std::ranges::find_if(targets_, [&](const auto& target) { return target.IsOf(track); });
      state.targets_.push_back(static_cast<size_t>(known - targets_.begin()));
      if (known == targets_.end()) targets_.emplace_back(track);
    }
    ClipTarget& target = targets_[state.targets_[i]];
    target.Find(node());
    if (!target.HasNode() || target.Takes(track) || track.told) continue;
    track.told = true;
    LogWarning("clip ", state.name_, ": nothing at ", node().Name(), "/", track.node, " has such a ",
               track.property);
  }
}

void ClipPlayer::Sample() {
  if (tree_version_ != node().TreeVersion()) {
    tree_version_ = node().TreeVersion();
    for (ClipTarget& target : targets_) target.Find(node());
  }
  for (ClipTarget& target : targets_) target.Begin();
  for (const auto& state : states_) {
    if (!state->enabled || state->weight <= 0 || !state->clip_) continue;
    const auto& tracks = state->content_->tracks;
    // Play() has matched the tracks already; a state switched on through its enabled member may
    // lack that.
    if (state->targets_.size() != tracks.size()) FindTargets(*state);
    const float time = state->Place(state->time_);
    for (size_t i = 0; i < tracks.size(); ++i) {
      targets_[state->targets_[i]].Add(tracks[i], time, state->weight);
    }
  }
  // Counted by index, since applying a value may start another clip and append targets, which
  // invalidates a deque's iterators but not references to its elements.
  for (size_t i = 0; i < targets_.size(); ++i) targets_[i].Apply();
}

void ClipPlayer::OnEnable() {
  world().At(Phase::Animate).AddOnce(this, &ClipPlayer::Advance);
  if (!autoPlay || !defaultClip) return;
  // Without this, a default clip that was playing when the player was disabled would go on from
  // there.
  Stop();
  PlayDefault();
}

void ClipPlayer::OnDisable() { world().At(Phase::Animate).Remove(this, &ClipPlayer::Advance); }

void ClipPlayer::Advance() {
  if (!IsPlaying()) return;
  const FrameClock& clock = world().Clock();
  const float seconds = ignoreTimeScale ? clock.real_delta : clock.delta;
  for (const auto& state : states_) {
    // The time of this frame went by before a clip that it started.
    if (state->enabled) state->Advance(state->begun_ == clock.frame ? 0 : seconds, due_);
  }
  Sample();
  for (const auto& state : states_) {
    if (state->over_) state->Halt();
  }
  Tell();
}

// An event may do anything, also end the player or unload the clip.
void ClipPlayer::Tell() {
  for (size_t i = 0; i < due_.size() && Running(); ++i) {
    // The entry in due_ shares the content, so these references outlast a clip that an earlier
    // call unloaded.
    const auto& [path, method, args] = due_[i].content->events[due_[i].event].call;
    const auto place = FindPlace(node(), path);
    if (place && place->IsActiveInScene()) place->Send(method, args, Receiver::Required);
  }
  due_.clear();
}

}  // namespace game
