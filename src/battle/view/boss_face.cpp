/*
 * Sorts an animation clip of the boss into one of four moods, from which FaceFor takes 1 to get an
 * index into his row of pictures.
 */
#include "battle/view/boss_face.h"
#include "enums/modes.h"

namespace game::replay {

// What he does himself shows before what is done to him.
HitPlannnerFaceType MoodOf(battle::AniType clip, bool is_hurt) {
  using enum battle::AniType;
  switch (clip) {
    case Hurt: return HitPlannnerFaceType::Damage;
    case Attack1:
    case Attack2:
    case Attack3:
    case DuelAttack1:
    case DuelAttack2:
    case DuelAttack3: return HitPlannnerFaceType::Attack;
    case Skill1:
    case Skill2:
    case Skill3:
    case Skill4:
    case DuelSkill1:
    case DuelSkill2:
    case DuelSkill3:
    case DuelSkill4:
    case DuelCharge: return HitPlannnerFaceType::Cast;
    // Clips not listed above, such as Run, leave the choice to is_hurt.
    default: return is_hurt ? HitPlannnerFaceType::Damage : HitPlannnerFaceType::Idle;
  }
}

}  // namespace game::replay
