/*
 * Reads timelines from JSON and plays them on the nodes around a UTADirector. Parse turns each
 * clip into its times, its curve and a factory; Play calls the factories, so every play has
 * behaviours of its own, and Process drives them from the director's clock through Start, Progress
 * and End. Process and Stop both end clips through Finish, which does so once per clip. The
 * counter play_ tells a running Process that a clip has stopped or restarted the director.
 */
#include "framework/anim/timeline.h"

#include <algorithm>
#include <cmath>
#include <nlohmann/json.hpp>

#include "engine/scene/component_class.h"
#include "engine/scene/world.h"
#include "framework/anim/timeline_clips.h"
#include "framework/anim/timeline_controller.h"

namespace game {
namespace {

using Json = nlohmann::json;
using EnableBehaviour = UTATimelineAsset::EnableBehaviour;

// An Event does its work in Start, so this only adds to the length of the timeline; a "duration"
// in the layout is ignored.
constexpr double kEventDuration = 0.2;

UTATimelineAsset::Clip ReadClip(const Json& json, const FindAsset& find_asset) {
  UTATimelineAsset::Clip clip;
  const std::string type = json.value("type", "");
  clip.make = ClipKind(type, json, find_asset);
  clip.start = json.value("start", 0.0);
  clip.duration = type == "Event" ? kEventDuration : json.value("duration", clip.duration);
  if (type == "OtherAnimation") {
    const std::string name = json.value("m_OtherAnimation", "");
    clip.nested = dynamic_cast<UTATimelineAsset*>(
        find_asset && !name.empty() ? find_asset(name, ClassOf<UTATimelineAsset>()) : nullptr);
    // Rounded to milliseconds: 1.23456 becomes 1.235. A timeline that isn't found counts as one
    // second.
    clip.duration = clip.nested ? std::nearbyint(clip.nested->Duration() * 1000) / 1000 : 1;
  }
  clip.node = json.value("node", "");
  if (json.contains("curve")) clip.curve = ReadCurve(json["curve"]);
  const std::string at_start = json.value("atStart", "DoNothing");
  clip.atStart = at_start == "Enable"    ? EnableBehaviour::Enable
                 : at_start == "Disable" ? EnableBehaviour::Disable
                                         : EnableBehaviour::DoNothing;
  return clip;
}

}  // namespace

std::unique_ptr<UTATimelineAsset> UTATimelineAsset::Parse(std::string_view text, std::string_view name,
                                                          const FindAsset& find_asset,
                                                          std::vector<std::string>& errors) {
  auto timeline = std::make_unique<UTATimelineAsset>();
  timeline->SetName(std::string(name));
  try {
    // The last two arguments let the parser throw on bad text and skip comments in it.
    const Json json = Json::parse(text, nullptr, true, true);
    timeline->m_ShouldBreakInteractions = json.value("breaksInteractions", true);
    for (const Json& clip : json.value("clips", Json::array())) {
      timeline->clips_.push_back(ReadClip(clip, find_asset));
      const Clip& added = timeline->clips_.back();
      // The timeline ends with its latest clip, not its last: clips of 0 to 0.8 and 0.1 to 0.4
      // give 0.8.
      timeline->duration_ = std::max(timeline->duration_, added.start + added.duration);
    }
  } catch (const std::exception& error) {
    // The clips read before the error stay, and the timeline is returned with them.
    errors.push_back(Join(name, ": ", error.what()));
  }
  return timeline;
}

void UTATimelineAsset::OnPlay(UTADirector& director) const {
  for (const Clip& clip : clips_) {
    // Nested timelines go first, so where both name a node the outer one has the last word.
    if (clip.nested) clip.nested->OnPlay(director);
    if (clip.atStart == EnableBehaviour::DoNothing) continue;
    if (const auto node = director.Resolve(clip.node))
      node->SetActive(clip.atStart == EnableBehaviour::Enable);
  }
}

static const ComponentClass<UTADirector, &UTADirector::Stop> kTimelineClass;

Ref<Node> UTADirector::Resolve(const std::string& name) const {
  return name.empty() ? Ref<Node>(&node()) : node().FindInTree(name);
}

void UTADirector::Play(Callback<> endCallback) {
  Stop();
  end_callback_ = std::move(endCallback);
  ends_ = playing_ = true;
  time_ = 0;
  played_ = timeline;
  // Without a timeline playing_ and ends_ stay set, so the updates that follow still lead to the
  // callback.
  if (!played_) return;
  played_->OnPlay(*this);
  for (const UTATimelineAsset::Clip& clip : played_->Clips()) {
    auto behaviour = clip.make(*this);
    behaviour->m_AffectedTransform = Resolve(clip.node);
    running_.push_back(std::make_shared<Running>(clip, std::move(behaviour)));
  }
  // Clips that start at 0 take their first state now, not a frame later.
  Process();
}

void UTADirector::Stop() {
  ++play_;
  playing_ = false;
  // The list is emptied before the clips end, since an End may call Play or Stop on this director.
  // Clips that have not begun are dropped without a trace.
  for (const auto& running : std::exchange(running_, {})) Finish(*running);
}

void UTADirector::OnUpdate() {
  if (playing_) {
    time_ += world().Clock().real_delta;
    Process();
    if (time_ >= Duration()) Stop();
  } else if (std::exchange(ends_, false)) {
    // A copy, because the callback may call Play, which replaces end_callback_ while it runs.
    Callback<> ended = end_callback_;
    ended();
  }
}

// A clip that a long frame jumped over begins and ends all the same, so that nothing stays hidden for ever.
// Whatever a clip does may start or stop this director.
void UTADirector::Process() {
  const int play = play_;
  for (size_t i = 0; play == play_ && i < running_.size(); ++i) {
    // Shares ownership, as Stop may empty running_ while this clip is at work.
    const std::shared_ptr<Running> running = running_[i];
    const UTATimelineAsset::Clip& clip = running->clip;
    if (running->ended || time_ < clip.start) continue;
    // A clip from 0.1 that lasts 0.3 is at 0.5 when the time is 0.25. A clip without length is
    // over as soon as it begins.
    const float t = clip.duration > 0 ? static_cast<float>((time_ - clip.start) / clip.duration) : 1;
    Guarded("timeline", [&] {
      if (!std::exchange(running->started, true)) {
        running->behaviour->Start();
        running->behaviour->Progress(clip.curve.Evaluate(0));
      }
      if (t < 1) running->behaviour->Progress(clip.curve.Evaluate(t));
    });
    if (t >= 1) Finish(*running);
  }
}

void UTADirector::Finish(Running& running) {
  // Marked as ended before End runs, so a Stop from within it cannot end the clip twice.
  if (!running.started || std::exchange(running.ended, true)) return;
  Guarded("timeline", [&] {
    running.behaviour->Progress(running.clip.curve.Evaluate(1));
    running.behaviour->End();
  });
}

void UTADirector::OnWake() {
  if (UTAController::Exists()) UTAController::Current().RegisterDirector(*this);
}

void UTADirector::OnDestroy() {
  if (UTAController::Exists()) UTAController::Current().UnregisterDirector(*this);
}

}  // namespace game
