#pragma once

#include <optional>
#include <utility>
#include <vector>

#include "engine/scene/node.h"
#include "engine/ui/label.h"

// For screens that follow something from frame to frame and must not allocate meanwhile.
namespace game {

// 0 to 1; 0 when there is no maximum.
float Ratio(double part, double whole);

// Writes numbers into a label when they differ from the last ones.
class NumberText {
 public:
  // Returns whether they differed.
  bool Show(UILabel& label, std::string_view format, int64_t first, int64_t second = 0);
  bool Show(UILabel& label, int64_t number) { return Show(label, "{0:N0}", number); }
  bool ShowClock(UILabel& label, int32_t seconds) {
    return Show(label, "{0}:{1:00}", seconds / 60, seconds % 60);
  }
  void Forget() { shown_.reset(); }

 private:
  std::optional<std::pair<int64_t, int64_t>> shown_;
};

// Copies of an inactive sample, beside it. They are made on demand and kept.
template <class T>
class Copies {
 public:
  T& At(size_t index, const Ref<T>& sample) {
    while (copies_.size() <= index) {
      Node& copy = sample->node().Clone(sample->node().Parent());
      copy.SetName(Join(copies_.size()));
      copies_.push_back(copy.GetComponent<T>());
    }
    return *copies_[index];
  }
  void HideFrom(size_t index) {
    for (; index < copies_.size(); ++index) copies_[index]->node().SetActive(false);
  }
  auto begin() const { return copies_.begin(); }
  auto end() const { return copies_.end(); }
  size_t size() const { return copies_.size(); }

 private:
  std::vector<Ref<T>> copies_;
};

}  // namespace game
