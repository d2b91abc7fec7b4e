/*
 * Runs the scene's tree of nodes: their links, their wakefulness, their poses, searches, messages
 * by method name, copies and destruction. Switching, moving to another parent and cloning all end
 * in UpdateLive, which derives whether a node is live from its own flags and its parent and wakes
 * or puts to sleep its components. Setting a pose only marks the subtree as moved, and ToWorld
 * computes matrices when asked. Messages and copies go through ClassInfo, which supplies the
 * methods and fields of each component.
 */
#include "engine/scene/node.h"

#include <algorithm>

#include "engine/scene/world.h"

namespace game {

void Node::SetLayerOfTree(int layer) {
  layer_ = layer;
  for (Node* child : children_) child->SetLayerOfTree(layer);
}

void Node::SetActive(bool active) {
  if (active_ == active) return;
  active_ = active;
  UpdateLive();
}

bool Node::HiddenInTree() const { return ui_hidden_ || (parent_ && parent_->HiddenInTree()); }
bool Node::DyingInTree() const { return dying_ || (parent_ && parent_->DyingInTree()); }

// Brings the subtree in line with its switches. Callbacks may change the tree while this walks it.
void Node::UpdateLive() {
  // Without a parent, a node is live only if it counts as one of the world's roots.
  const bool live = active_ && !dying_ && (parent_ ? parent_->live_ : is_root_);
  if (live_ == live) return;
  live_ = live;
  // Stops the routines owned by this node's components; nodes below do the same for theirs in
  // their own turn. The flag spares nodes without routines the search.
  if (!live && has_routines_) {
    has_routines_ = false;
    world_.Routines().StopWhere(
        [this](const RoutineRun& run) { return run.Owner() && &run.Owner()->node() == this; });
  }
  // A callback may switch this node back, and the nested call then brings the subtree in line, so
  // this walk stops once the state is no longer its own. Indices are used because a callback may
  // also add components.
  for (size_t i = 0; i < components_.size() && live_ == live; ++i) {
    live ? world_.Wake(*components_[i]) : world_.Sleep(*components_[i]);
  }
  for (size_t i = 0; i < children_.size() && live_ == live;) {
    const Node* child = children_[i];
    children_[i]->UpdateLive();
    // Whoever left the list moved others forward; those that are in line already cost nothing.
    i = i < children_.size() && children_[i] == child ? i + 1 : 0;
  }
}

std::vector<Node*>& Node::Siblings() { return parent_ ? parent_->children_ : world_.roots_; }

void Node::TreeChanged() {
  // Counts up the ancestors too, so that a change shows at every level above it.
  for (Node* node = this; node; node = node->parent_) ++node->tree_version_;
}

void Node::Leave() {
  // Needs the old parent, so it has to run before parent_ is changed.
  if (parent_) parent_->TreeChanged();
  if (parent_ || is_root_) std::erase(Siblings(), this);
}

void Node::SetParent(Node* parent, Keep keep) {
  // A node counts as under itself, so it can't become its own parent either. A ring would keep the
  // walks up to the root from ending.
  if (parent && parent->IsUnder(this)) throw GameError(Join(Path(), " can't move below itself"));
  if (dying_) throw GameError(Join(Path(), " is being destroyed"));
  // Read while the old parent is still linked, since all three are computed through it.
  const Matrix pose = ToWorld();
  const Quat rotation = WorldRotation();
  const Vec3 scale = WorldScale();
  Leave();
  parent_ = parent;
  is_root_ = !parent;
  Siblings().push_back(this);
  TreeChanged();
  // The cached matrices below still contain the old parent, even when the local pose is kept as it
  // is.
  MarkMoved();
  if (keep == Keep::WorldPose) {
    SetWorldPosition(pose.Position());
    SetWorldRotation(rotation);
    const Vec3 above = parent ? parent->WorldScale() : Vec3(1, 1, 1);
    // A world scale of 6 below a parent's 2 becomes 3. Where the parent's scale is 0 the result is
    // 0 instead of a division by zero.
    const auto divide = [](float a, float b) { return b == 0 ? 0 : a / b; };
    SetScale({divide(scale.x, above.x), divide(scale.y, above.y), divide(scale.z, above.z)});
  }
  UpdateLive();
}

// A node that is no longer in the list, such as a destroyed one, gets the list's length.
int Node::SiblingIndex() const {
  const auto& siblings = const_cast<Node*>(this)->Siblings();
  return static_cast<int>(std::find(siblings.begin(), siblings.end(), this) - siblings.begin());
}

void Node::SetSiblingIndex(int index) {
  if (dying_) return;
  auto& siblings = Siblings();
  // Taken out first, so the index counts among the others: with three of them left, 10 is clamped
  // to 3, the end, and -1 to the front.
  std::erase(siblings, this);
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
  TreeChanged();
}

bool Node::IsUnder(const Node* ancestor) const {
  const Node* node = this;
  while (node && node != ancestor) node = node->parent_;
  return node != nullptr;
}

void Node::SetPosition(Vec3 position) {
  position_ = position;
  MarkMoved();
}

void Node::SetRotation(Quat rotation) {
  rotation_ = rotation;
  MarkMoved();
}

void Node::SetScale(Vec3 scale) {
  scale_ = scale;
  MarkMoved();
}

// A moved node has only moved nodes below it, so the walk stops at the first one that is marked already.
void Node::MarkMoved() {
  if (moved_) return;
  moved_ = true;
  for (Node* child : children_) child->MarkMoved();
}

const Matrix& Node::ToWorld() const {
  if (moved_) {
    // The parent is brought up to date before this node's mark is cleared, so an unmarked node has
    // no marked ancestor. MarkMoved relies on that when it stops early.
    const Matrix own = Matrix::Pose(position_, rotation_, scale_);
    to_world_ = parent_ ? parent_->ToWorld() * own : own;
    moved_ = false;
  }
  return to_world_;
}

Quat Node::WorldRotation() const { return parent_ ? parent_->WorldRotation() * rotation_ : rotation_; }

Vec3 Node::WorldScale() const {
  const Matrix& m = ToWorld();
  // Turned back into the node's own axes, the diagonal keeps mirrored scales.
  const Quat back = WorldRotation().Inverse();
  // With a quarter turn about z and a scale of 2 along x, the x axis lands on (0, 2, 0); turned
  // back it is (2, 0, 0), whose x is the scale.
  return {(back * m.Vector({1, 0, 0})).x, (back * m.Vector({0, 1, 0})).y, (back * m.Vector({0, 0, 1})).z};
}

void Node::SetWorldPosition(Vec3 position) { SetPosition(parent_ ? parent_->FromWorld(position) : position); }

void Node::SetWorldRotation(Quat rotation) {
  // A world rotation is the parent's times the node's own, so the parent's inverse on the left
  // leaves the own part.
  SetRotation(parent_ ? parent_->WorldRotation().Inverse() * rotation : rotation);
}

Component& Node::AddComponent(const ClassInfo& type) {
  if (!type.GetTraits().make) throw GameError(Join(type.Name(), " can't be made"));
  Component& component = Attach(type.GetTraits().make(), type);
  // On a sleeping node the component waits until UpdateLive wakes it.
  if (live_) world_.Wake(component);
  return component;
}

// The node takes ownership, though its list holds bare pointers. If the node is dying, this throws
// before the release, and the unique_ptr frees the component.
Component& Node::Attach(std::unique_ptr<Component> component, const ClassInfo& type) {
  if (dying_) throw GameError(Join(Path(), " is being destroyed"));
  component->node_ = this;
  component->class_ = &type;
  components_.push_back(component.get());
  return *component.release();
}

Component* Node::Search(bool (*matches)(const Component*), Inactive inactive, bool deep) const {
  // Nothing below a sleeping node is live, so its whole subtree can be skipped.
  if (inactive == Inactive::Skip && !live_) return nullptr;
  for (Component* component : components_) {
    if (!component->dying_ && matches(component)) return component;
  }
  if (!deep) return nullptr;
  for (const Node* child : children_) {
    if (Component* found = child->Search(matches, inactive, true)) return found;
  }
  return nullptr;
}

Ref<Node> Node::Find(std::string_view path) const {
  const size_t end = path.find('/');
  const std::string_view name = path.substr(0, end);
  for (Node* child : children_) {
    if (child->name_ != name) continue;
    if (end == std::string_view::npos) return child;
    // Siblings may share a name: for "a/b", a first "a" without a "b" doesn't end the search, and
    // the next "a" is tried.
    if (Ref<Node> found = child->Find(path.substr(end + 1))) return found;
  }
  return {};
}

// Goes down each child's subtree before the next child, so a deep match under the first child
// comes before a direct second child.
Ref<Node> Node::FindInTree(std::string_view name) const {
  for (Node* child : children_) {
    if (child->name_ == name) return child;
    if (Ref<Node> found = child->FindInTree(name)) return found;
  }
  return {};
}

std::string Node::Path() const { return parent_ ? parent_->Path() + "/" + name_ : name_; }

int Node::SendHere(std::string_view method, const Args& args) {
  int heard = 0;
  // Components that a call appends are reached in the same pass.
  for (size_t i = 0; i < components_.size(); ++i) {
    Component& component = *components_[i];
    const Method* found = component.dying_ ? nullptr : component.class_->FindMethod(method);
    if (!found) continue;
    ++heard;
    Guarded(method, [&] { found->call(component, args); });
  }
  return heard;
}

int Node::SendDown(std::string_view method, const Args& args) {
  if (!live_) return 0;
  int heard = SendHere(method, args);
  // Whoever hears it may leave the list, and whoever comes hears it no more.
  for (const Ref<Node>& child : std::vector<Ref<Node>>(children_.begin(), children_.end())) {
    if (child && !child->dying_) heard += child->SendDown(method, args);
  }
  return heard;
}

void Node::Send(std::string_view method, const Args& args, Receiver receiver) {
  // A sleeping node hears nothing, which counts as nobody having heard.
  const int heard = live_ ? SendHere(method, args) : 0;
  if (heard == 0 && receiver == Receiver::Required) LogError("nobody hears ", method, " at ", Path());
}

void Node::Broadcast(std::string_view method, const Args& args, Receiver receiver) {
  if (SendDown(method, args) == 0 && receiver == Receiver::Required)
    LogError("nobody hears ", method, " below ", Path());
}

// A subtree is copied in two walks: first all things, then the fields, whose references find their twins by
// then.
Node& Node::Clone(Node* parent) const {
  if (parent && parent->dying_) throw GameError(Join(parent->Path(), " is being destroyed"));
  auto& original = const_cast<Node&>(*this);  // only its twins are noted meanwhile
  Node& copy = original.CopyThings(parent);
  original.CopyFields();
  original.ForgetTwins();
  // Linked only after the fields are filled, so components that wake in UpdateLive find a finished
  // copy.
  copy.is_root_ = !parent;
  copy.Siblings().push_back(&copy);
  copy.UpdateLive();
  return copy;
}

Node& Node::CopyThings(Node* parent) {
  auto& copy = *new Node(world_, name_);
  SetTwin(&copy);
  copy.tag_ = tag_;
  copy.layer_ = layer_;
  copy.active_ = active_;
  copy.ui_hidden_ = ui_hidden_;
  copy.position_ = position_;
  copy.rotation_ = rotation_;
  copy.scale_ = scale_;
  copy.parent_ = parent;
  copy.components_.reserve(components_.size());
  for (Component* component : components_) {
    // Gets no twin, by which CopyFields knows to pass it over.
    if (component->dying_) continue;
    const ClassInfo& type = *component->class_;
    Component& twin = copy.Attach(type.GetTraits().make(), type);
    twin.enabled_ = component->enabled_;
    component->SetTwin(&twin);
  }
  copy.children_.reserve(children_.size());
  for (Node* child : children_) copy.children_.push_back(&child->CopyThings(&copy));
  return copy;
}

void Node::CopyFields() {
  for (Component* component : components_) {
    auto* twin = static_cast<Component*>(component->Twin());
    if (!twin) continue;
    for (const FieldInfo& field : component->class_->Fields()) {
      field.copy(twin->Member(field), component->Member(field));
    }
  }
  for (Node* child : children_) child->CopyFields();
}

// A twin left over would make the next Clone write the fields of a component that is dying by then
// into this older copy.
void Node::ForgetTwins() {
  SetTwin(nullptr);
  for (Component* component : components_) component->SetTwin(nullptr);
  for (Node* child : children_) child->ForgetTwins();
}

void Node::Destroy() {
  // Keeps a node from being queued twice.
  if (dying_) return;
  dying_ = true;
  // The subtree stays awake to the end of the frame, but nobody finds or updates it any more.
  Leave();
  ForEachComponent(Inactive::Include, [this](Component& component) { world_.StopUpdates(component); });
  world_.to_destroy_.push_back(this);
}

// Doesn't wait in the queue, and also takes a node that Destroy has already marked, for which
// Leave finds nothing more to erase.
void Node::DestroyNow() {
  dying_ = true;
  Leave();
  world_.FinishTree(*this);
}

}  // namespace game
