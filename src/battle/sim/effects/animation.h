#pragma once

#include <cstdint>
#include <optional>
#include <string_view>

namespace game::battle {

// What an actor can be seen doing. Skill1 is the active skill; replayed fights have clips of their own.
// clang-format off
enum class AniType : int32_t {
  None, Run, Idle, BattleIdle, Hurt, Attack1, Attack2, Attack3,
  Skill1, Skill2, Skill3, Skill4, Appear, Death1, Death2, Leap, Victory, Defeat,
  DuelAttack1, DuelAttack2, DuelAttack3, DuelSkill1, DuelSkill2, DuelSkill3, DuelSkill4,
  Assist, DuelCharge, JumpOff, JumpFlight, JumpLanding,
};
// clang-format on

// An animation in the two sets of clips, and whether it repeats itself.
struct AniInfo {
  std::string_view clipName, skeletonName;
  bool loops;
};
const AniInfo& InfoOf(AniType type);

// The clock of an actor's animation. Clip lengths are rows of AnimationTemplateVO, whose id is
// model * 1000 + part * 100 + AniType, with parts a, b, c as 1, 2, 3; model 0 serves every model. Where the
// table has no clips at all, every animation lasts 1 s. The Play operations return seconds as played.
class AnimationController {
 public:
  // What the view shows.
  struct State {
    AniType type = AniType::None;
    char part = 0;               // 'a', 'b' or 'c' of a three-part animation
    uint32_t plays = 0;          // changes with every start, also of the same clip
    float time = 0, length = 1;  // seconds of the clip
    float speed = 1;
  };

  void SetModel(int32_t model) { *this = {}, model_ = model; }
  void Update();  // one tick
  const State& Current() const { return state_; }

  float PlayAni(AniType aniID, float speed = 1);         // 0 for a missing clip, and the running one goes on
  float PlayAniWithTime(AniType aniID, float playTime);  // stretches or squeezes
  float PlayAniInTime(AniType aniID, float playTime);    // only squeezes
  bool HasAniABC(AniType aniID) const { return ClipLength(aniID, 'a').has_value(); }
  float PlayAniABC(AniType aniID, char addName);
  float GetAnimTimeLen(AniType aniID) const { return ClipLength(aniID).value_or(1); }
  bool HasAnim(AniType aniID) const { return ClipLength(aniID).has_value(); }
  bool HasAnimCore() const;  // whether the table has any clips

 private:
  std::optional<float> ClipLength(AniType type, char part = 0) const;
  std::optional<float> PlayableLength(AniType type) const;
  void Start(AniType type, char part, float length, float speed);

  int32_t model_ = 0;
  State state_;
};

}  // namespace game::battle
