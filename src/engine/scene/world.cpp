/*
 * Drives the frame and carries components through their lives. Frame advances the clock, then runs
 * the phase signals and the world's own work in a fixed order, ending with destruction. Wake,
 * Start and Sleep set woken_, started_ and running_ before the matching callback, so a nested call
 * sees the new state, and they check again afterwards where the callback may have changed it.
 * Ended objects pass through the graveyard, which DestroyWaiting empties last.
 */
#include "engine/scene/world.h"

#include <algorithm>

namespace game {
namespace {

World* current = nullptr;

// A frame after a long pause catches up with one second of fixed steps, not with hours.
constexpr int kMaxFixedSteps = 50;

}  // namespace

World::World() {
  if (current) throw GameError("there is a world already");
  current = this;
  // Built directly, not through NewNode, which would list it among the roots that ClearScene
  // destroys.
  dormant_.reset(new Node(*this, "Dormant"));
}

World::~World() {
  closing_ = true;
  while (!roots_.empty()) roots_.back()->DestroyNow();
  // Ownership is given up first, since FinishTree hands an ended node to the graveyard in a
  // unique_ptr of its own.
  dormant_.release()->DestroyNow();
  routines_.StopAll();
  DestroyWaiting();
  // Cleared last, so callbacks during the teardown still find the current world.
  current = nullptr;
}

World& World::Current() {
  if (!current) throw GameError("there is no world");
  return *current;
}

bool World::Exists() { return current != nullptr; }

void World::SetTimeScale(float scale) {
  time_scale_ = scale;
  clock_.scale = pauses.Held() ? 0 : scale;
}

void World::Frame(double real_seconds) {
  // Looks at the pauses again, so a hold or release since the last frame takes effect now.
  SetTimeScale(time_scale_);
  ++clock_.frame;
  clock_.real_delta = static_cast<float>(real_seconds);
  clock_.real_time += real_seconds;
  clock_.delta = clock_.real_delta * clock_.scale;
  clock_.time += real_seconds * static_cast<double>(clock_.scale);

  At(Phase::Events)();
  At(Phase::Poll)();
  RunPosted();
  StartWaiting();
  FixedSteps();
  At(Phase::Pointer)();
  for (UpdateList& group : updates_) group.Run();
  routines_.Tick();
  RunDelayed();
  At(Phase::Animate)();
  late_updates_.Run();
  At(Phase::Scroll)();
  while (!to_start_.empty()) StartWaiting();
  At(Phase::Layout)();
  At(Phase::Draw)();
  routines_.TickEnd();
  DestroyWaiting();
}

void World::Post(std::function<void()> call) {
  std::lock_guard lock(posted_mutex_);
  posted_.push_back(std::move(call));
}

void World::RunPosted() {
  {
    // The lock covers only the swap, so a running call can Post without a deadlock.
    std::lock_guard lock(posted_mutex_);
    std::swap(posted_, running_posted_);
  }
  for (const auto& call : running_posted_) Guarded("completion", call);
  running_posted_.clear();
}

void World::FixedSteps() {
  // What is left over carries on: a delta of 0.05 runs two steps and keeps 0.01 for the next
  // frame.
  fixed_left_ = std::min(fixed_left_ + static_cast<double>(clock_.delta), kMaxFixedSteps * kFixedStep);
  while (fixed_left_ >= kFixedStep) {
    fixed_left_ -= kFixedStep;
    fixed_updates_.Run();
    At(Phase::Physics)();
  }
}

void World::RunDelayed() {
  // While game time stands still nothing is called, not even an entry that is already due.
  if (clock_.delta == 0) return;
  std::erase_if(delayed_, [](const Shared<Delayed>& delayed) { return !delayed->owner; });
  for (const auto& delayed : delayed_) {
    // Collected before the first call, so calls that add to delayed_ do not disturb this loop.
    if (delayed->due <= clock_.time) due_.push_back(delayed);
  }
  if (due_.empty()) return;
  std::stable_sort(due_.begin(), due_.end(), [](const auto& a, const auto& b) { return a->due < b->due; });
  for (const auto& delayed : due_) {
    // Asked again for each entry, because an earlier call may have cancelled this one or ended its
    // owner.
    const Ref<Component> owner = delayed->owner;
    if (!owner || owner->Dying()) continue;
    // A negative repeat means once: the entry is cancelled before its call and swept out by a
    // later pass.
    if (delayed->repeat < 0) {
      delayed->owner = nullptr;
    } else {
      // Missed rounds are not made up one by one: with a repeat of 0.1, an entry due at 1.0 but
      // reached at 1.35 is next due at 1.35, not 1.1.
      delayed->due = std::max(delayed->due + delayed->repeat, clock_.time);
    }
    Guarded("delayed call", [&] { delayed->call(); });
  }
  due_.clear();
}

void World::Wake(Component& component) {
  if (component.dying_) return;
  if (!component.woken_) {
    component.woken_ = true;
    Guarded("wake", [&] { component.OnWake(); });
  }
  // Checked after OnWake, which may itself have disabled or destroyed the component.
  if (component.running_ || !component.enabled_ || !component.node_->live_ || component.dying_ ||
      component.node_->DyingInTree()) {
    return;
  }
  component.running_ = true;
  Guarded("enable", [&] { component.OnEnable(); });
  if (!component.running_) return;
  const ClassInfo::Traits& traits = component.class_->GetTraits();
  // One that has started before gets its updates back at once; a new one waits for StartWaiting,
  // and only if it has callbacks to wait for.
  if (component.started_) {
    Start(component);
  } else if (traits.starts || traits.updates || traits.fixed_updates || traits.late_updates) {
    to_start_.push_back(&component);
  }
}

void World::Sleep(Component& component) {
  if (!component.running_) return;
  component.running_ = false;
  StopUpdates(component);
  Guarded("disable", [&] { component.OnDisable(); });
}

void World::StartWaiting() {
  // Whatever wakes during these starts goes into the other list and waits for the next call.
  std::swap(to_start_, starting_);
  std::sort(starting_.begin(), starting_.end(), [](const auto& a, const auto& b) { return a.Id() < b.Id(); });
  for (const Ref<Component>& component : starting_) {
    // One that slept and woke again while waiting is listed twice; the second Start does no harm,
    // as started_ is set and Add ignores a component it already holds.
    if (component && component->running_ && !component->dying_ && !component->node_->DyingInTree())
      Start(*component);
  }
  starting_.clear();
}

// The start callback comes once in a life; the updates follow whenever the component runs.
void World::Start(Component& component) {
  if (!component.started_) {
    component.started_ = true;
    Guarded("start", [&] { component.OnStart(); });
    if (!component.running_ || component.dying_ || component.node_->DyingInTree()) return;
  }
  const ClassInfo::Traits& traits = component.class_->GetTraits();
  if (traits.updates) updates_[static_cast<int>(traits.group)].Add(component);
  if (traits.fixed_updates) fixed_updates_.Add(component);
  if (traits.late_updates) late_updates_.Add(component);
}

void World::StopUpdates(Component& component) {
  // No need to ask which lists hold it, since Remove ignores a component that is not listed.
  updates_[static_cast<int>(component.class_->GetTraits().group)].Remove(component);
  fixed_updates_.Remove(component);
  late_updates_.Remove(component);
}

void World::DestroyWaiting() {
  for (size_t i = 0; i < to_destroy_.size(); ++i) {  // callbacks may destroy more
    // An object that has ended meanwhile reads as null, fails both casts and is skipped.
    Object* object = to_destroy_[i].Get();
    if (auto* node = dynamic_cast<Node*>(object)) {
      FinishTree(*node);
    } else if (auto* component = dynamic_cast<Component*>(object)) {
      Sleep(*component);
      if (!to_destroy_[i]) continue;  // it has ended its node
      component->StopRoutines();
      std::erase(component->node_->components_, component);
      Finish(*component);
    }
  }
  to_destroy_.clear();
  // The last owner of a template or of other objects takes them along.
  while (!graveyard_.empty()) const auto dead = std::exchange(graveyard_, {});
}

void World::Finish(Component& component) {
  // A component that never woke gets no destroy callback either.
  if (component.woken_) Guarded("destroy", [&] { component.OnDestroy(); });
  component.dying_ = true;
  component.Forget();
  Free(std::unique_ptr<Object>(&component));
}

void World::FinishTree(Node& node) {
  // The whole subtree goes to sleep before anything in it is finished, so each OnDisable here
  // still finds its neighbours.
  node.ForEachComponent(Inactive::Include, [this](Component& component) { Sleep(component); });
  const auto finish = [this](const auto& self, Node& at) -> void {
    // NewNode refuses a parent with this flag, so callbacks cannot create children below a node
    // that is being taken apart.
    at.dying_ = true;
    at.live_ = false;
    if (at.has_routines_)
      routines_.StopWhere([&](const RoutineRun& run) { return run.Owner() && &run.Owner()->node() == &at; });
    while (!at.components_.empty()) {
      // The front is read anew each round and unlinked before its callbacks run, since these may
      // change the list.
      Component* component = at.components_.front();
      at.components_.erase(at.components_.begin());
      Sleep(*component);  // unless the tree changed while all were put to sleep, it is asleep already
      Finish(*component);
    }
    while (!at.children_.empty()) {
      Node* child = at.children_.front();
      at.children_.erase(at.children_.begin());
      self(self, *child);
    }
    if (!Ref<Node>(&at)) return;  // one of its callbacks has ended it
    at.Forget();
    Free(std::unique_ptr<Object>(&at));
  };
  finish(finish, node);
}

Node& World::NewNode(std::string_view name, Node* parent) {
  if (parent && parent->dying_) throw GameError(Join(parent->Path(), " is being destroyed"));
  auto& node = *new Node(*this, name);
  node.parent_ = parent;
  node.layer_ = parent ? parent->layer_ : 0;
  node.is_root_ = !parent;
  node.Siblings().push_back(&node);
  node.UpdateLive();
  return node;
}

void World::ClearScene() {
  closing_ = true;
  // Goes through a copy, because destroying roots changes roots_.
  for (Node* root : std::vector<Node*>(roots_)) {
    if (std::find(kept_.begin(), kept_.end(), Ref<Node>(root)) == kept_.end()) root->DestroyNow();
  }
  closing_ = false;
}

void World::KeepAlive(Node& node) {
  Node* root = &node;
  while (root->Parent()) root = root->Parent();
  kept_.push_back(root);
}

int World::LayerByName(std::string_view name) {
  const auto found = std::find(layers_.begin(), layers_.end(), name);
  // An unknown name is registered on first use: "Default" is 0, the first new name becomes 1, and
  // a 33rd layer throws.
  if (found != layers_.end()) return static_cast<int>(found - layers_.begin());
  if (layers_.size() == 32) throw GameError(Join("no layer left for ", name));
  layers_.emplace_back(name);
  return static_cast<int>(layers_.size()) - 1;
}

KXTask<void> WaitInScene(Wait wait) {
  // The wait is a parameter, not a capture, so the coroutine keeps its own copy after the lambda
  // is gone.
  const auto routine = [](Wait wait) -> Routine { co_await wait; };
  return World::Current().Routines().Start(routine(wait))->Finished();
}

}  // namespace game
