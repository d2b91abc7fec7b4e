/*
 * Cycles a model's clips by counting down playTime_, not by listening to the model. StartModelPos
 * picks a sequence and waits out its opening; from then on OnUpdate hands over to PlayNext, which
 * alternates the looping idle with the next pose. Play sets both the clip and the time until the
 * next change, so whatever starts a clip also sets the timer again.
 */
#include "widgets/stage/model_pose.h"

#include "engine/scene/world.h"

namespace game {
namespace {

const ComponentClass<ModelPose> kModelPoseClass;

// An element's last two digits are its pose; all of it is the milliseconds of the idle after that.
constexpr int kPosesA[] = {10012, 10003}, kPosesB[] = {10012, 10003, 10016};
constexpr int kIdlePose = 2;

std::string_view ClipOfPose(int type) {
  constexpr std::pair<int, std::string_view> kClips[] = {{2, "DaiJi01"},     {3, "ZhanDouDaiJi01"},
                                                         {5, "GongJi01"},    {8, "JiNeng01"},
                                                         {12, "ChuSheng01"}, {16, "ShengLi01"}};
  const auto* clip = std::ranges::find(kClips, type, &std::pair<int, std::string_view>::first);
  return clip == std::end(kClips) ? "" : clip->second;
}

}  // namespace

void ModelPose::StartModelPos(char letter) {
  showPos_ = true;
  if (letter != 'A' && letter != 'B') return;
  animationLoopArray_ = letter == 'A' ? std::span<const int>(kPosesA) : kPosesB;
  curAnimaIndex_ = 0;
  isIdle_ = false;
  const std::string_view opening = ClipOfPose(animationLoopArray_[0] % 100);
  if (!node().GetComponentInChildren<UIModel>(Inactive::Include)) return LogError(opening, " is not found");
  playTime_ = UIModel::ClipLength(opening);
}

void ModelPose::ShowPos(int anima) {
  if (!showPos_ || animationLoopArray_.empty()) return LogError("Model pose is not started");
  // Whatever was playing, the next step after this pose is an idle.
  isIdle_ = false;
  Play(anima);
}

void ModelPose::Play(int aniID) {
  const auto model = node().GetComponentInChildren<UIModel>(Inactive::Include);
  if (!model) return LogError("myAnimationConroller is null");
  const bool idles = aniID == kIdlePose && !animationLoopArray_.empty();
  model->Play(ClipOfPose(aniID), aniID == kIdlePose);
  // Element 10012 is pose 12, and then 10.012 s of idle.
  playTime_ = idles ? static_cast<float>(animationLoopArray_[curAnimaIndex_]) / 1000
                    : UIModel::ClipLength(ClipOfPose(aniID));
}

void ModelPose::PlayNext() {
  if (animationLoopArray_.empty()) return;
  isIdle_ = !isIdle_;
  if (isIdle_) return Play(kIdlePose);
  // Index 1 must exist, so a sequence needs at least two elements. A repeats pose 3; B alternates
  // 3 and 16.
  if (++curAnimaIndex_ == animationLoopArray_.size()) curAnimaIndex_ = 1;  // the opening never returns
  Play(animationLoopArray_[curAnimaIndex_] % 100);
}

void ModelPose::OnUpdate() {
  if (showPos_ && playTime_ > 0 && (playTime_ -= world().Clock().delta) <= 0) PlayNext();
}

}  // namespace game
