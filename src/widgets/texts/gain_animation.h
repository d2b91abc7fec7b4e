#pragma once

#include <vector>

#include "engine/base/signal.h"
#include "engine/ui/label.h"

namespace game {

// Shows how values change: each change appears beside its value, flies to it, and the value counts on.
// Derived classes name the labels.
class GainAnimation : public Component {
 public:
  struct Line {
    Ref<UILabel> gain, value;
    double before = 0, change = 0;
    std::string after_value = {};  // stays behind it, such as a limit
  };
  void Play(std::vector<Line> lines, Callback<> ended = {});  // a line without a change stays as it is
  void Stop();                                                // without `ended`
  bool IsPlaying() const { return playing_; }

  void OnDisable() override { Stop(); }

 protected:
  Field<bool> percent{"percent", false};

 private:
  Routine Run(Callback<> ended);
  std::string TextOfValue(double value) const;

  std::vector<Line> lines_;
  bool playing_ = false;
};

}  // namespace game
