#pragma once

#include <functional>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/animation/curve.h"
#include "engine/asset.h"
#include "engine/base/signal.h"
#include "engine/scene/component.h"
#include "engine/scene/template.h"

namespace game {

class UTADirector;

// One play of one clip. Stopping a timeline early brings every clip that has begun to its end.
class UTABasePlayableBehaviour {
 public:
  virtual ~UTABasePlayableBehaviour() = default;
  virtual void Start() {}
  // 0 at the beginning, 1 at the end; in between as the clip's curve wants it, which may overshoot.
  virtual void Progress(float progress) = 0;
  virtual void End() {}

  Ref<Node> m_AffectedTransform;
  Ref<UTADirector> director;
};

// An animation of a screen, drawn up in a layout file:
//   {"breaksInteractions": true, "clips": [
//     {"type": "Scale", "node": "card", "start": 0.1, "duration": 0.3, "curve": [[0, 0], [0.7, 1.1], [1, 1]],
//      "atStart": "Disable"}]}
// `node` is the name of a node below the director, or one of the references that code gave it. `atStart` is
// what happens to the node when the timeline starts, however late the clip does. timeline_clips.cpp lists the
// kinds of clips and their settings.
class UTATimelineAsset : public Asset {
 public:
  enum class EnableBehaviour { DoNothing, Enable, Disable };
  using MakeBehaviour = std::function<std::unique_ptr<UTABasePlayableBehaviour>(UTADirector&)>;
  struct Clip {
    double start = 0;
    double duration = 0.2;
    std::string node;
    AnimationCurve curve;
    EnableBehaviour atStart = EnableBehaviour::DoNothing;
    MakeBehaviour make;
    Ref<UTATimelineAsset> nested;
  };

  static std::unique_ptr<UTATimelineAsset> Parse(std::string_view json, std::string_view name,
                                                 const FindAsset& find_asset,
                                                 std::vector<std::string>& errors);

  const std::vector<Clip>& Clips() const { return clips_; }
  double Duration() const { return duration_; }
  // Switches the nodes to how they are to be when the timeline starts.
  void OnPlay(UTADirector& director) const;

  bool m_ShouldBreakInteractions = true;  // takes no touches while it plays

 private:
  std::vector<Clip> clips_;
  double duration_ = 0;
};

// Plays timelines on the nodes below its own.
class UTADirector : public Component {
 public:
  static constexpr UpdateGroup kUpdateGroup = UpdateGroup::UiAnimation;
  Field<UTATimelineAsset> timeline{"timeline"};  // may be replaced before a play

  // From the beginning. The callback comes a frame after the end, also after Stop(); a new play drops it.
  void Play(Callback<> endCallback = {});
  void Stop();
  bool Playing() const { return playing_; }
  float Duration() const { return timeline ? static_cast<float>(timeline->Duration()) : 0; }
  bool ShouldBreakInteractions() const { return playing_ && timeline && timeline->m_ShouldBreakInteractions; }

  Ref<Node> Resolve(const std::string& name) const;

  void OnWake() override;
  void OnUpdate() override;
  void OnDisable() override { Stop(); }
  void OnDestroy() override;

 private:
  friend class UTAController;
  struct Running {
    UTATimelineAsset::Clip clip;  // its asset may go while it plays
    std::unique_ptr<UTABasePlayableBehaviour> behaviour;
    bool started = false;
    bool ended = false;
  };
  void Process();
  static void Finish(Running& running);

  std::vector<std::shared_ptr<Running>> running_;
  Ref<UTATimelineAsset> played_;
  Callback<> end_callback_;
  std::string registered_as_;
  double time_ = 0;
  int play_ = 0;
  bool playing_ = false;
  bool ends_ = false;  // the end is still to be reported
};

// Where a node is at home, for clips that bring it in and out.
class UTAPositionStorer : public Component {
 public:
  Vec3 StoredPosition;
};

// How far a filling clip fills its node.
class UTAFloatGetter : public Component {
 public:
  Field<float> m_FloatParameter{"m_FloatParameter", 1};
};

}  // namespace game
