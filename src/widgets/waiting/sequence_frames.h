#pragma once

#include <memory>
#include <vector>

#include "engine/draw/texture.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"

namespace game {

// For whoever prepares an animation: cuts a sheet of equal frames apart and previews them in real time.
class SequenceFrameDivide : public Component {
 public:
  // After each of these the frames are out of date until they are built again.
  void SetTexture(const Ref<Texture>& sheet);
  void SetWidth(int columns);
  void SetHeight(int rows);

  bool CanBuildFrames() const;
  void BuildFrames();    // the bottom row first
  void ReverseFrames();  // the rows only
  void SwitchFrame(int index);
  bool UpdatePreviewFrame();  // false without a frame to show
  void RefreshNewList();
  void UpdateFrameDuration();
  void ReleaseFrameList();

  const std::vector<Ref<Texture>>& newTexList() const { return newTexList_; }  // null where switched off
  int avaiableFrameCount() const;
  int frameIndex() const { return frameIndex_; }
  float frameTime() const { return frameTime_; }
  bool canUpdate() const { return canUpdate_; }
  bool isDirty() const { return isDirty_; }

  void OnFieldSet() override;

 private:
  Field<Texture> texture_{"texture"};
  Field<int> width_{"width", 1};
  Field<int> height_{"height", 1};
  Field<float> playDuration_{"playDuration", 2};

  std::vector<std::unique_ptr<Texture>> frameList_;
  std::vector<Ref<Texture>> newTexList_;
  int columns_ = 1;  // that the frames were cut with
  int frameIndex_ = 0;
  float frameTime_ = 1;
  double lastFrameTime_ = 0;
  bool canUpdate_ = false, isDirty_ = false;
};

}  // namespace game
