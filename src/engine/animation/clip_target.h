#pragma once

#include <string>

#include "engine/animation/clip.h"
#include "engine/scene/node.h"

namespace game {

struct ClipNumbers;

// The node that a clip means by a path, in which ".." leads up. Null if there is none.
Ref<Node> FindPlace(Node& from, std::string_view path);

// A property of a node that clips change. Several may do so at once: numbers are mixed by weight, of anything
// else the heaviest wins.
class ClipTarget {
 public:
  explicit ClipTarget(const AnimationClip::Track& track);
  bool IsOf(const AnimationClip::Track& track) const {
    return track.node == path_ && track.property == property_;
  }

  // Looks for it below the player's node, unless it is known and still there.
  void Find(Node& from);
  bool HasNode() const { return node_ != nullptr; }
  bool Takes(const AnimationClip::Track& track) const;

  // In every frame: what each clip wants, then the result.
  void Begin();
  void Add(const AnimationClip::Track& track, float time, float weight);
  void Apply();
  // Sets also what is as it was set before.
  void Renew() { applied_ = nullptr; }

 private:
  bool Found() const { return node_ && (of_node_ || component_); }
  bool FindField(Component& component);
  void ApplyNumbers();
  void ApplyStep();

  std::string path_, property_;
  std::string name_;  // the property without its part
  int part_ = -1;     // of its numbers; -1: all
  bool of_node_;
  Ref<Node> node_;
  Ref<Component> component_;
  const FieldInfo* field_ = nullptr;
  const ClipNumbers* numbers_ = nullptr;  // null if it has no numbers

  float sums_[4] = {}, weights_[4] = {};
  const Value* step_ = nullptr;
  const Value* applied_ = nullptr;
  float heaviest_ = 0;
};

}  // namespace game
