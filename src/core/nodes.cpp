/*
 * Walks, copies, sorts and fills nodes of the scene tree, and finds the world point under a screen
 * position. ShowChildren uses CloneInto to lengthen a list of entries, then switches them on or
 * off to fit the count.
 */
#include "core/nodes.h"

#include <charconv>

#include "engine/collider.h"
#include "engine/ui/layout.h"

namespace game {
namespace MUtils {

void TraverseGameObjectTree(const Ref<Node>& root, const std::function<void(Node&)>& visitFunc) {
  if (root && visitFunc) visitFunc(*root);
  // By index, since a visit may add or destroy nodes.
  for (size_t i = 0; root && i < root->Children().size(); ++i)
    TraverseGameObjectTree(root->Children()[i], visitFunc);
}

Node& CloneInto(const Node& sample, Node& parent, Vec3 localPosition, Vec3 localScale) {
  Node& copy = sample.Clone(&parent);
  copy.SetPosition(localPosition);
  copy.SetScale(localScale);
  return copy;
}

void SortGoByNumberInName(std::span<Ref<Node>> array) {
  std::ranges::stable_sort(array, {}, [](const Ref<Node>& node) {
    const std::string_view name = node->Name();
    int32_t number = 0;
    // Without a digit this is the end of the name, so from_chars gets an empty range and leaves 0.
    // "item12_3" counts as 12, and a number too large for int32_t also stays 0.
    const size_t first = std::min(name.find_first_of("0123456789"), name.size());
    std::from_chars(name.data() + first, name.data() + name.size(), number);
    return number;
  });
}

Vec3 ChangeScreenPosToWorldPos(Vec2 pos) {
  const Ref<Camera> camera = Camera::Main();
  const auto hit = camera ? CastRay(camera->ScreenToRay(pos)) : std::nullopt;
  return hit ? hit->point : Vec3();
}

}  // namespace MUtils

void UIUtils::ShowChildren(const Ref<Node>& parent, int32_t count,
                           const std::function<void(Node&, int32_t)>& action) {
  if (!parent || parent->Children().empty()) return;
  // A reference, since the loop below waits for this very list to grow: with two children and a
  // count of 5 it makes three copies.
  const std::vector<Node*>& entries = parent->Children();
  while (std::ssize(entries) < count) MUtils::CloneInto(*entries[0], *parent, {}, {1, 1, 1}).SetRotation({});
  for (int32_t i = 0; i < std::ssize(entries); ++i) {
    // Surplus entries are only switched off, so a later call with a higher count uses them again
    // before it copies any.
    entries[i]->SetActive(i < count);
    if (i < count && action) action(*entries[i], i);
  }
  if (const auto grid = parent->GetComponent<UIGrid>()) grid->Reposition();
}

}  // namespace game
