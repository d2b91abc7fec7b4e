#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/math.h"
#include "engine/scene/component.h"
#include "engine/scene/component_class.h"

namespace game {

enum class Inactive { Skip, Include };
enum class Receiver { Optional, Required };
enum class Keep { LocalPose, WorldPose };

// A place in the scene: a name, a pose, components and ordered children. Nodes are made by World::NewNode()
// or by copying; the world owns them.
class Node : public Object {
 public:
  World& world() const { return world_; }

  const std::string& Name() const { return name_; }
  void SetName(std::string_view name) { name_ = name; }
  const std::string& Tag() const { return tag_; }
  void SetTag(std::string_view tag) { tag_ = tag; }
  int Layer() const { return layer_; }
  void SetLayer(int layer) { layer_ = layer; }
  void SetLayerOfTree(int layer);

  // Its own switch, and whether it and everything above it are switched on in a scene.
  bool IsActive() const { return active_; }
  bool IsActiveInScene() const { return live_; }
  void SetActive(bool active);
  // Neither drawn nor hit, with all below it; everything else goes on and no callback fires.
  bool UiHidden() const { return ui_hidden_; }
  void SetUiHidden(bool hidden) { ui_hidden_ = hidden; }
  bool HiddenInTree() const;
  // Whether it or anything above it is being destroyed: it is no longer drawn, touched or updated.
  bool DyingInTree() const;

  Node* Parent() const { return parent_; }
  const std::vector<Node*>& Children() const { return children_; }
  // Becomes the last child of `parent`, or a root of its scene.
  void SetParent(Node* parent, Keep keep = Keep::LocalPose);
  int SiblingIndex() const;
  void SetSiblingIndex(int index);
  bool IsUnder(const Node* ancestor) const;  // also itself
  // Grows when a child at or below this node left or changed its place, and when a component there says that
  // it came or went. Whoever keeps a list of the tree compares it.
  uint32_t TreeVersion() const { return tree_version_; }
  void TreeChanged();

  Vec3 Position() const { return position_; }
  Quat Rotation() const { return rotation_; }
  Vec3 Scale() const { return scale_; }
  void SetPosition(Vec3 position);
  void SetRotation(Quat rotation);
  void SetAngles(Vec3 degrees) { SetRotation(Quat::Euler(degrees)); }
  void SetScale(Vec3 scale);
  void SetScale(float scale) { SetScale({scale, scale, scale}); }

  const Matrix& ToWorld() const;
  Vec3 WorldPosition() const { return ToWorld().Position(); }
  Quat WorldRotation() const;
  Vec3 WorldScale() const;  // exact only without turned parents of uneven scale
  void SetWorldPosition(Vec3 position);
  void SetWorldRotation(Quat rotation);
  Vec3 FromWorld(Vec3 point) const { return ToWorld().Inverse().Point(point); }

  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ClassOf<T>()));
  }
  Component& AddComponent(const ClassInfo& type);
  const std::vector<Component*>& Components() const { return components_; }

  // Look-ups return the first in order, or null; T may be a base class or an interface.
  template <class T>
  Ref<T> GetComponent() const {
    return static_cast<T*>(Search(Is<T>, Inactive::Include, false));
  }
  template <class T>
  Ref<T> GetComponentInChildren(Inactive inactive = Inactive::Skip) const {  // itself first, depth first
    return static_cast<T*>(Search(Is<T>, inactive, true));
  }
  template <class T>
  Ref<T> GetComponentInParent() const {  // itself first, nearest first
    for (const Node* node = this; node; node = node->parent_) {
      if (Ref<T> found = node->GetComponent<T>()) return found;
    }
    return {};
  }
  template <class T>
  std::vector<T*> GetComponentsInChildren(Inactive inactive = Inactive::Skip) const {
    std::vector<T*> found;
    ForEachComponent(inactive, [&found](Component& component) {
      if (T* match = dynamic_cast<T*>(&component)) found.push_back(match);
    });
    return found;
  }
  // A "/" path from here, through hidden nodes too.
  Ref<Node> Find(std::string_view path) const;
  Ref<Node> FindInTree(std::string_view name) const;  // by bare name, depth first, not itself
  std::string Path() const;

  // Calls the method of this name on every component that has it, disabled ones too. An inactive node hears
  // nothing. Required: nobody there is worth an error line.
  void Send(std::string_view method, const Args& args = {}, Receiver receiver = Receiver::Optional);
  void Broadcast(std::string_view method, const Args& args = {}, Receiver receiver = Receiver::Optional);

  // A copy in the present state, with references inside it turned to the copy. Wakes within the call if it
  // lands in an active place.
  Node& Clone(Node* parent = nullptr) const;
  // Leaves its parent's children and all look-ups at once, ends at the end of the frame. Until then it still
  // knows its parent, and so its place.
  void Destroy();
  void DestroyNow();
  bool Dying() const { return dying_; }

 private:
  friend class World;
  friend class Component;

  Node(World& world, std::string_view name) : world_(world), name_(name) {}
  template <class T>
  static bool Is(const Component* component) {
    return dynamic_cast<const T*>(component) != nullptr;
  }
  Component* Search(bool (*matches)(const Component*), Inactive inactive, bool deep) const;
  template <class F>
  void ForEachComponent(Inactive inactive, F&& call) const {
    if (inactive == Inactive::Skip && !live_) return;
    for (size_t i = 0; i < components_.size(); ++i) call(*components_[i]);
    for (size_t i = 0; i < children_.size(); ++i) children_[i]->ForEachComponent(inactive, call);
  }
  Node& CopyThings(Node* parent);
  void CopyFields();
  void ForgetTwins();
  Component& Attach(std::unique_ptr<Component> component, const ClassInfo& type);
  std::vector<Node*>& Siblings();
  void Leave();
  void UpdateLive();
  void MarkMoved();
  int SendHere(std::string_view method, const Args& args);
  int SendDown(std::string_view method, const Args& args);

  World& world_;
  std::string name_;
  std::string tag_;
  Node* parent_ = nullptr;
  std::vector<Node*> children_;
  std::vector<Component*> components_;

  Vec3 position_;
  Quat rotation_;
  Vec3 scale_ = {1, 1, 1};
  mutable Matrix to_world_;
  mutable bool moved_ = true;
  uint32_t tree_version_ = 1;

  int layer_ = 0;
  bool active_ = true;
  bool live_ = false;
  bool ui_hidden_ = false;
  bool dying_ = false;
  bool has_routines_ = false;
  bool is_root_ = false;  // stands directly below a scene
};

}  // namespace game
