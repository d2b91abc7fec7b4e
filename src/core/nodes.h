#pragma once

#include <functional>
#include <span>

#include "engine/scene/node.h"

namespace game {

class Camera;

namespace MUtils {

// Parents before their children.
void TraverseGameObjectTree(const Ref<Node>& root, const std::function<void(Node&)>& visitFunc);
Node& InstantiatePar(const Node& gameoObjectTemp, Node& parent, Vec3 localPosition, Vec3 localScale);
// By the first number in each name, 0 without one; equal ones keep their order.
void SortGoByNumberInName(std::span<Ref<Node>> array);

// Of the direct children only.
template <class T>
Ref<T> GetComponentInChildren(const Node& parent) {
  for (const Node* child : parent.Children()) {
    if (const Ref<T> found = child->GetComponent<T>()) return found;
  }
  return {};
}

// Hides a node and keeps it running.
inline void SetActive(Node& trans, bool bActive) { trans.SetUiHidden(!bActive); }
inline bool IsActive(const Ref<Node>& trans) { return trans && !trans->UiHidden(); }

// Where the main camera's ray through that point meets a collider; zero if it meets none.
Vec3 ChangeScreenPosToWorldPos(Vec2 pos);

}  // namespace MUtils

namespace UIUtils {

// Shows `count` children and hides the others; missing ones are copies of the first.
void InstantiateChild(const Ref<Node>& parent, int32_t count,
                      const std::function<void(Node&, int32_t)>& action = {});

// An empty path is the node itself.
template <class T>
Ref<T> Find(Node& parent, std::string_view path) {
  const Ref<Node> node = path.empty() ? Ref<Node>(&parent) : parent.Find(path);
  return node ? node->GetComponent<T>() : Ref<T>();
}

}  // namespace UIUtils
}  // namespace game
