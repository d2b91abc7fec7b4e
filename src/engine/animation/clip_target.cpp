/*
 * Mixes what several clips want for one property and writes the result to a node or component. The
 * constructor splits the property's name; Find() ties it to the node itself or to the first
 * component there that has such a field. For each pose Begin() clears the sums, Add() takes one
 * track at a time and Apply() writes. Numbers are averaged by weight through the tables of readers
 * and writers; other values are set whole.
 */
#include "engine/animation/clip_target.h"

#include <algorithm>
#include <cmath>
#include <cstring>

#include "engine/package.h"

namespace game {

// How to read and write a property that consists of numbers: of the node, or a member of a component.
struct ClipNumbers {
  // At most 4, the room in ClipTarget's sums and in ApplyNumbers().
  int count;
  void (*get)(const Node& node, const void* member, float* to);
  void (*set)(Node& node, void* member, const float* from);
  bool turns = false;  // degrees, which mix along the shorter way
};

namespace {

void Put(Vec3 vector, float* to) { std::memcpy(to, &vector, sizeof(vector)); }
Vec3 Take(const float* from) { return {from[0], from[1], from[2]}; }

constexpr std::pair<std::string_view, ClipNumbers> kPose[] = {
    {"position",
     {3, [](const Node& node, const void*, float* to) { Put(node.Position(), to); },
      [](Node& node, void*, const float* from) { node.SetPosition(Take(from)); }}},
    {"scale",
     {3, [](const Node& node, const void*, float* to) { Put(node.Scale(), to); },
      [](Node& node, void*, const float* from) { node.SetScale(Take(from)); }}},
    {"angles",
     {3, [](const Node& node, const void*, float* to) { Put(node.Rotation().Angles(), to); },
      [](Node& node, void*, const float* from) {
        const Quat rotation = Quat::Euler(Take(from));  // -10 and 350 degrees are the same
        if (rotation != node.Rotation()) node.SetRotation(rotation);
      },
      true}},
};

// Treats the member as a plain row of floats and counts them by its size, so T may hold nothing
// else.
template <class T>
constexpr ClipNumbers kFloats = {
    sizeof(T) / sizeof(float),
    [](const Node&, const void* member, float* to) { std::memcpy(to, member, sizeof(T)); },
    [](Node&, void* member, const float* from) { std::memcpy(member, from, sizeof(T)); }};
// Mixed as a float, then rounded: 2 and 3 in equal parts give 2.5 and so 3. Beyond 16777216 a
// float no longer holds every whole number.
constexpr ClipNumbers kInteger = {1,
                                  [](const Node&, const void* member, float* to) {
                                    *to = static_cast<float>(*static_cast<const int32_t*>(member));
                                  },
                                  [](Node&, void* member, const float* from) {
                                    *static_cast<int32_t*>(member) = TruncTo<int32_t>(std::round(*from));
                                  }};
const std::pair<const std::type_info*, const ClipNumbers*> kFields[] = {{&typeid(float), &kFloats<float>},
                                                                        {&typeid(Vec2), &kFloats<Vec2>},
                                                                        {&typeid(Vec3), &kFloats<Vec3>},
                                                                        {&typeid(Color), &kFloats<Color>},
                                                                        {&typeid(int32_t), &kInteger}};

const ClipNumbers* NumbersOf(const FieldInfo& field) {
  for (const auto& [type, numbers] : kFields) {
    if (*type == *field.type) return numbers;
  }
  return nullptr;
}

}  // namespace

Ref<Node> FindPlace(Node& from, std::string_view path) {
  Node* at = &from;
  // Each step up drops "../", or just ".." at the end of the path. If no parent is left, the
  // answer is null.
  while (at && path.starts_with("..")) {
    at = at->Parent();
    path.remove_prefix(std::min<size_t>(3, path.size()));
  }
  return !at || path.empty() ? Ref<Node>(at) : at->Find(path);
}

ClipTarget::ClipTarget(const AnimationClip::Track& track)
    : path_(track.node), property_(track.property), name_(property_.substr(0, property_.find('.'))) {
  // "angles.z" gives the name "angles" and part 2; in "color.g" the letter is found at 5, which
  // gives part 1. An unknown letter becomes part 4, which Takes() refuses, as counts go up to 4.
  const bool is_part = name_.size() + 2 == property_.size();  // such as ".x"
  if (is_part) {
    constexpr int kNoSuchPart = 4;
    const size_t part = std::string_view("xyzwrgba").find(property_.back());
    part_ = part == std::string_view::npos ? kNoSuchPart : static_cast<int>(part % 4);
  }
  const auto pose = std::ranges::find(kPose, name_, &std::pair<std::string_view, ClipNumbers>::first);
  if (pose != std::end(kPose)) numbers_ = &pose->second;
  of_node_ = numbers_ || name_ == "active";
}

void ClipTarget::Find(Node& from) {
  if (Found()) return;
  // A property found anew has not been given the last step yet.
  applied_ = nullptr;
  node_ = FindPlace(from, path_);
  if (!node_ || of_node_) return;
  for (Component* component : node_->Components()) {
    if (!component->Dying() && FindField(*component)) return;
  }
}

bool ClipTarget::FindField(Component& component) {
  field_ = component.Class().FindField(name_);
  if (name_ == "alpha") {
    // Set either way, because a component looked at earlier may have left the other value.
    part_ = field_ ? -1 : 3;  // a widget has it in its colour
    if (!field_) field_ = component.Class().FindField("color");
  }
  if (!field_) return false;
  component_ = &component;
  numbers_ = NumbersOf(*field_);
  return true;
}

bool ClipTarget::Takes(const AnimationClip::Track& track) const {
  return Found() && (!numbers_ || (!track.curves.empty() && part_ < numbers_->count));
}

void ClipTarget::Begin() {
  std::ranges::fill(sums_, 0.0f);
  std::ranges::fill(weights_, 0.0f);
  heaviest_ = 0;
  step_ = nullptr;
}

void ClipTarget::Add(const AnimationClip::Track& track, float time, float weight) {
  if (!Takes(track)) return;
  if (!numbers_) {
    // Of equal weights the one added later wins.
    if (weight < heaviest_) return;
    heaviest_ = weight;
    step_ = &track.StepAt(time);
    return;
  }
  const auto& curves = track.curves;
  for (int i = 0; i < numbers_->count; ++i) {
    if (part_ >= 0 && part_ != i) continue;
    const size_t curve = curves.size() == 1 ? 0 : static_cast<size_t>(i);  // one number stands for all
    if (curve >= curves.size()) break;
    float value = curves[curve].Evaluate(time);
    if (numbers_->turns && weights_[i] > 0) {
      // Shifts the angle by whole turns to lie nearest to the mean so far: after 350, a 10 becomes
      // 370, and equal weights give 360 instead of 180.
      value += 360 * std::round((sums_[i] / weights_[i] - value) / 360);
    }
    sums_[i] += value * weight;
    weights_[i] += weight;
  }
}

void ClipTarget::Apply() {
  if (!Found()) return;
  numbers_ ? ApplyNumbers() : ApplyStep();
}

void ClipTarget::ApplyNumbers() {
  float now[4] = {}, next[4];
  void* member = component_ ? component_->Member(*field_) : nullptr;
  numbers_->get(*node_, member, now);
  // Dividing by the sum makes weights relative: a lone clip at 0.3 still gives its full value.
  // Numbers without any weight stay as they are.
  for (int i = 0; i < 4; ++i) next[i] = weights_[i] > 0 ? sums_[i] / weights_[i] : now[i];
  if (std::ranges::equal(now, next)) return;
  numbers_->set(*node_, member, next);
  if (component_) component_->MemberSet();
}

void ClipTarget::ApplyStep() {
  // A step is set once and not in every frame, so what others set in between stays until the next
  // step or Renew().
  if (!step_ || step_ == applied_) return;
  // Noted first, as setting the value may start a clip whose Sample() comes back here.
  applied_ = step_;
  Guarded(property_, [this] {
    if (of_node_) {
      node_->SetActive(step_->As<bool>());
    } else if (field_->target && field_->target->IsAsset()) {
      component_->Set(field_->name, Package::Find(step_->As<std::string_view>(), *field_->target));
    } else {
      component_->Set(field_->name, *step_);
    }
  });
}

}  // namespace game
