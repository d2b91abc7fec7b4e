/*
 * Cuts a sheet into textures and steps through them on the real-time clock. BuildFrames fills
 * frameList_, which owns the textures; newTexList_ runs parallel to it and has null where a frame
 * is switched off. Whatever changes either list ends in UpdateFrameDuration, which restarts the
 * preview at frame 0. A changed setting only marks the frames as out of date, and the old ones
 * stay until the next build.
 */
#include "widgets/waiting/sequence_frames.h"

#include "engine/draw/image.h"
#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<SequenceFrameDivide> kSequenceFramesClass;

Image CutFromSheet(const Image& sheet, int left, int bottom, int width, int height) {
  Image frame(width, height);
  for (int y = 0; y < height; ++y) {
    for (int x = 0; x < width; ++x) frame.At(x, y) = sheet.At(left + x, bottom + y);
  }
  return frame;
}

}  // namespace

void SequenceFrameDivide::OnFieldSet() {
  canUpdate_ = false;
  isDirty_ = true;
}

void SequenceFrameDivide::SetTexture(const Ref<Texture>& sheet) {
  texture_ = sheet;
  OnFieldSet();
}

void SequenceFrameDivide::SetWidth(int columns) {
  width_ = columns;
  OnFieldSet();
}

void SequenceFrameDivide::SetHeight(int rows) {
  height_ = rows;
  OnFieldSet();
}

bool SequenceFrameDivide::CanBuildFrames() const {
  // The limit holds for columns and rows separately, so a sheet gives at most 10000 frames.
  constexpr int kMost = 100;
  return texture_ && width_ >= 1 && width_ <= kMost && height_ >= 1 && height_ <= kMost;
}

void SequenceFrameDivide::BuildFrames() {
  if (!CanBuildFrames()) return;
  ReleaseFrameList();
  const Image sheet = texture_->Read();
  const int frame_width = sheet.width / width_, frame_height = sheet.height / height_;
  for (int row = 0; row < height_; ++row) {
    const int bottom = row * sheet.height / height_;
    for (int column = 0; column < width_; ++column) {
      // Multiplying before dividing spreads the remainder: 101 pixels in 3 columns start at 0, 33
      // and 67, each 33 wide, and none reaches past the sheet.
      const int left = column * sheet.width / width_;
      frameList_.push_back(
          std::make_unique<Texture>(CutFromSheet(sheet, left, bottom, frame_width, frame_height)));
    }
  }
  columns_ = width_;
  isDirty_ = false;
  canUpdate_ = true;
  RefreshNewList();
}

// Reversing everything and then each row back leaves the columns in order: 0 1 2 3 in two columns
// becomes 3 2 1 0, then 2 3 0 1. It steps by columns_, since width_ may have changed after the
// cut. Frames that were switched off come on again.
void SequenceFrameDivide::ReverseFrames() {
  std::ranges::reverse(frameList_);
  for (auto row = frameList_.begin(); row != frameList_.end(); row += columns_)
    std::reverse(row, row + columns_);
  RefreshNewList();
}

void SequenceFrameDivide::SwitchFrame(int index) {
  if (index < 0 || index >= std::ssize(newTexList_)) return;
  newTexList_[index] = newTexList_[index] ? nullptr : frameList_[index].get();
  UpdateFrameDuration();
}

bool SequenceFrameDivide::UpdatePreviewFrame() {
  if (newTexList_.empty()) return canUpdate_ = false;
  const double now = world().Clock().real_time;
  // A current frame that is switched off is left at once, without waiting for its time.
  if (newTexList_[frameIndex_] && now - lastFrameTime_ < static_cast<double>(frameTime_)) return true;
  lastFrameTime_ = now;
  // As many tries as entries, so the last one comes back to the current frame. A single frame that
  // is on is therefore found again.
  for (size_t tried = 0; tried < newTexList_.size(); ++tried) {
    frameIndex_ = (frameIndex_ + 1) % static_cast<int>(newTexList_.size());
    if (newTexList_[frameIndex_]) return true;
  }
  return false;
}

void SequenceFrameDivide::RefreshNewList() {
  newTexList_.clear();
  for (const auto& frame : frameList_) newTexList_.push_back(frame.get());
  UpdateFrameDuration();
}

int SequenceFrameDivide::avaiableFrameCount() const {
  return static_cast<int>(
      std::ranges::count_if(newTexList_, [](const Ref<Texture>& frame) { return !!frame; }));
}

void SequenceFrameDivide::UpdateFrameDuration() {
  const int count = avaiableFrameCount();
  // The whole run keeps its length however many frames are on: 2 seconds over 8 frames give 0.25
  // each, over 4 give 0.5.
  frameTime_ = count > 0 ? playDuration_ / static_cast<float>(count) : 1;
  lastFrameTime_ = world().Clock().real_time;
  frameIndex_ = 0;
}

void SequenceFrameDivide::ReleaseFrameList() {
  frameList_.clear();
  // Follows at once, so that newTexList_ keeps no entry for a destroyed texture.
  RefreshNewList();
}

}  // namespace game
