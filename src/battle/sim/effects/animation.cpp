/*
 * Looks up how long a clip lasts and keeps the clock of the one that runs. A Play operation asks
 * ClipLength, directly or through PlayableLength, then hands length and speed to Start, which
 * replaces state_. Update moves that state on by a tick, and the view reads it through Current. A
 * clip that is not found leaves the running state untouched.
 */
#include "battle/sim/effects/animation.h"

#include "battle/sim/tick.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr float kShortestPlay = 0.01f;  // also the lowest speed
constexpr int32_t kClipsPerModel = 1000, kClipsPerPart = 100;

// By AniType: the name in AnimationTemplateVO, the clip's name in the model's skeleton, and whether it loops.
constexpr AniInfo kAnimations[] = {
    {"None", "None", false},
    {"PaoBu01", "run", true},
    {"DaiJi01", "idle", true},
    {"ZhanDouDaiJi01", "idle", true},
    {"BeiJi01", "hurt", false},
    {"GongJi01", "pve_attack_01", false},
    {"GongJi02", "pve_attack_02", false},
    {"GongJi03", "pve_attack_03", false},
    {"JiNeng01", "pve_ultimate", false},
    {"JiNeng02", "pve_normal_01", false},
    {"JiNeng03", "pve_normal_02", false},
    {"JiNeng04", "pve_normal_03", false},
    {"ChuSheng01", "hurt", false},
    {"SiWang01", "death", false},
    {"SiWang02", "death", false},
    {"TiaoYue01", "TiaoYue01", false},
    {"ShengLi01", "ShengLi01", false},
    {"ShiBai01", "ShiBai01", false},
    {"GongJi01_PVP", "pvp_attack_01", false},
    {"GongJi02_PVP", "pvp_attack_02", false},
    {"GongJi03_PVP", "pvp_attack_03", false},
    {"JiNeng01_PVP", "pvp_ultimate", false},
    {"JiNeng02_PVP", "pvp_normal_01", false},
    {"JiNeng03_PVP", "pvp_normal_02", false},
    {"JiNeng04_PVP", "pvp_normal_03", false},
    {"ZhuZhan01", "ZhuZhan01", false},
    {"JiNeng01_XuLi_PVP", "JiNeng01_XuLi_PVP", false},
    {"Jump_1", "jump_1", false},
    {"Jump_2", "jump_2", true},
    {"Jump_3", "jump_3", false},
};
// Catches a missing or surplus entry, but not two swapped ones: the order must follow AniType by
// hand.
static_assert(std::size(kAnimations) == static_cast<size_t>(AniType::JumpLanding) + 1);

}  // namespace

const AniInfo& InfoOf(AniType type) { return kAnimations[static_cast<size_t>(type)]; }

bool AnimationController::HasAnimCore() const { return !AnimationTemplateVODataCenter::All().empty(); }

std::optional<float> AnimationController::ClipLength(AniType type, char part) const {
  // Part b of Skill1 gives 2 * 100 + 8 = 208, so model 12 looks for row 12208 first and then for
  // the shared row 208.
  const int32_t clip = (part ? part - 'a' + 1 : 0) * kClipsPerPart + static_cast<int32_t>(type);
  auto row = AnimationTemplateVODataCenter::GetTemplateVO(model_ * kClipsPerModel + clip, false);
  if (!row) row = AnimationTemplateVODataCenter::GetTemplateVO(clip, false);
  if (!row) return std::nullopt;
  // The floor keeps the length above zero, and with it the speed that PlayAniWithTime derives.
  return std::max(StaticDataCenter::GetTime(row->totalLen), kShortestPlay);
}

std::optional<float> AnimationController::PlayableLength(AniType type) const {
  return HasAnimCore() ? ClipLength(type) : 1.0f;
}

void AnimationController::Start(AniType type, char part, float length, float speed) {
  // time is not named here and so returns to 0, while plays carries on from the old state.
  state_ = {.type = type, .part = part, .plays = state_.plays + 1, .length = length, .speed = speed};
}

// time is neither wrapped nor stopped at length, for looping clips too.
void AnimationController::Update() { state_.time += kTickSeconds * state_.speed; }

float AnimationController::PlayAni(AniType aniID, float speed) {
  const auto length = PlayableLength(aniID);
  if (!length) return 0;
  Start(aniID, 0, *length, std::max(speed, kShortestPlay));
  // A clip of 1.5 s at speed 2 returns 0.75.
  return *length / state_.speed;
}

float AnimationController::PlayAniWithTime(AniType aniID, float playTime) {
  playTime = std::max(playTime, kShortestPlay);
  // A clip of 2 s asked to take 0.5 s runs at speed 4. Without a clip the caller still gets its
  // playTime back and can wait for it.
  if (const auto length = PlayableLength(aniID)) Start(aniID, 0, *length, *length / playTime);
  return playTime;
}

float AnimationController::PlayAniInTime(AniType aniID, float playTime) {
  // For a clip of 1.2 s, a playTime of 2 is cut to 1.2 and plays at speed 1, while 0.6 plays at
  // speed 2.
  return PlayAniWithTime(aniID, std::min(playTime, ClipLength(aniID).value_or(playTime)));
}

float AnimationController::PlayAniABC(AniType aniID, char addName) {
  const auto length = ClipLength(aniID, addName);
  if (length) Start(aniID, addName, *length, 1);
  return length.value_or(0);
}

}  // namespace game::battle
