#pragma once

#include <functional>
#include <memory>
#include <mutex>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/blocker.h"
#include "engine/base/random.h"
#include "engine/base/signal.h"
#include "engine/scene/node.h"
#include "engine/scene/routine.h"
#include "engine/scene/update_list.h"

namespace game {

// Where systems hook into a frame, in this order. Between them the world runs completions, starts, fixed
// steps, updates, routines, delayed calls, late updates and destructions.
enum class Phase {
  Events,   // window events; touches and keys are sampled
  Poll,     // transfers and loads hand in what is complete, through World::Post
  Pointer,  // pointer messages
  Physics,  // after each fixed step
  Animate,  // clips, state machines, tweens
  Scroll,   // after late updates: timed scrolling, momentum, springs
  Layout,   // anchors and marked layouts
  Draw,
};
inline constexpr int kPhases = 8;

inline constexpr double kFixedStep = 0.02;  // seconds of game time

// All scenes and the frame loop. There is one at a time; tests make a fresh one and step it by hand.
class World {
 public:
  World();
  ~World();
  World(const World&) = delete;
  static World& Current();
  static bool Exists();

  // One whole frame, `real_seconds` after the last.
  void Frame(double real_seconds);
  const FrameClock& Clock() const { return clock_; }
  void SetTimeScale(float scale);
  // Game time stands still, from the next frame on, while this is held. The scale is kept for afterwards.
  Blocker pauses;
  Signal<>& At(Phase phase) { return phases_[static_cast<int>(phase)]; }

  // Runs the call among the next completions. From any thread; what it posts itself runs a frame later.
  void Post(std::function<void()> call);

  // On the layer of its parent; without one it is a root of the active scene.
  Node& NewNode(std::string_view name = "", Node* parent = nullptr);
  const std::vector<Node*>& Roots() const { return roots_; }
  // Destroys every root that is not kept.
  void ClearScene();
  // The node's root outlives scene changes.
  void KeepAlive(Node& node);
  bool Closing() const { return closing_; }  // scene change or exit: make no singletons anew

  // The first active one in all scenes.
  template <class T>
  Ref<T> FindComponent() const {
    for (Node* root : roots_) {
      if (Ref<T> found = root->GetComponentInChildren<T>()) return found;
    }
    return {};
  }

  // Nodes below this one never wake: templates are kept there and copied.
  Node& Dormant() { return *dormant_; }

  int LayerByName(std::string_view name);
  RoutineRunner& Routines() { return routines_; }
  Random& Chance() { return random_; }

 private:
  friend class Node;
  friend class Component;

  struct Delayed : Record {
    Delayed(Component* owner, Callback<> call, std::string_view name, double due, double repeat)
        : owner(owner), call(std::move(call)), name(name), due(due), repeat(repeat) {}
    Ref<Component> owner;  // null once cancelled
    Callback<> call;
    std::string name;
    double due;
    double repeat;
  };

  void RunPosted();
  void StartWaiting();
  void FixedSteps();
  void RunDelayed();
  void DestroyWaiting();

  void Wake(Component& component);
  void Sleep(Component& component);  // disable, if it runs
  void Start(Component& component);
  void StopUpdates(Component& component);
  void Finish(Component& component);
  void FinishTree(Node& node);
  void Free(std::unique_ptr<Object> object) { graveyard_.push_back(std::move(object)); }

  FrameClock clock_;
  float time_scale_ = 1;
  double fixed_left_ = 0;
  Signal<> phases_[kPhases];
  RoutineRunner routines_{clock_};
  Random random_;

  std::vector<Node*> roots_;
  std::vector<Ref<Node>> kept_;
  std::unique_ptr<Node> dormant_;
  std::vector<std::string> layers_ = {"Default"};  // where nodes begin

  UpdateList updates_[kUpdateGroups] = {{&Component::OnUpdate, 0}, {&Component::OnUpdate, 0},
                                        {&Component::OnUpdate, 0}, {&Component::OnUpdate, 0},
                                        {&Component::OnUpdate, 0}, {&Component::OnUpdate, 0}};
  UpdateList fixed_updates_{&Component::OnFixedUpdate, 1};
  UpdateList late_updates_{&Component::OnLateUpdate, 2};
  std::vector<Ref<Component>> to_start_;
  std::vector<Ref<Component>> starting_;
  std::vector<Shared<Delayed>> delayed_;
  std::vector<Shared<Delayed>> due_;
  std::vector<Ref<Object>> to_destroy_;
  std::vector<std::unique_ptr<Object>> graveyard_;  // ended, but perhaps still running its last callback

  std::mutex posted_mutex_;
  std::vector<std::function<void()>> posted_;
  std::vector<std::function<void()>> running_posted_;
  bool closing_ = false;
};

}  // namespace game
