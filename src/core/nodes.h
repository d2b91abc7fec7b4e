#pragma once

#include <functional>
#include <span>

#include "engine/scene/node.h"

namespace game {

class Camera;

namespace MUtils {

// Visits a node and all below it, parents before their children.
void TraverseGameObjectTree(const Ref<Node>& root, const std::function<void(Node&)>& visitFunc);
Node& CloneInto(const Node& sample, Node& parent, Vec3 localPosition, Vec3 localScale);
// By the first number in each name, 0 without one; equal ones keep their order.
void SortGoByNumberInName(std::span<Ref<Node>> array);

// Looks only among the direct children, unlike the function of Node.
template <class T>
Ref<T> GetComponentInChildren(const Node& parent) {
  for (const Node* child : parent.Children()) {
    if (const Ref<T> found = child->GetComponent<T>()) return found;
  }
  return {};
}

// Shows or hides a node, whose components run on either way; unlike Node::SetActive, which stops them.
inline void SetActive(Node& node, bool shown) { node.SetUiHidden(!shown); }
inline bool IsActive(const Ref<Node>& node) { return node && !node->UiHidden(); }

// Where the main camera's ray through that point of the screen meets a collider; zero if it meets none.
Vec3 ChangeScreenPosToWorldPos(Vec2 pos);

}  // namespace MUtils

namespace UIUtils {

// Shows `count` children and hides the others; missing ones are copies of the first.
void ShowChildren(const Ref<Node>& parent, int32_t count,
                  const std::function<void(Node&, int32_t)>& action = {});

// The component of the node at this path below the parent. An empty path is the parent itself.
template <class T>
Ref<T> Find(Node& parent, std::string_view path) {
  const Ref<Node> node = path.empty() ? Ref<Node>(&parent) : parent.Find(path);
  return node ? node->GetComponent<T>() : Ref<T>();
}

}  // namespace UIUtils
}  // namespace game
