#include "battle/view/boss_face.h"

#include <algorithm>
#include <utility>

namespace game::replay {
namespace {

using enum battle::AniType;
constexpr std::pair<battle::AniType, HitPlannnerFaceType> kMoods[] = {
    {BeiJi01, HitPlannnerFaceType::Damage},      {GongJi01, HitPlannnerFaceType::Attack},
    {GongJi02, HitPlannnerFaceType::Attack},     {GongJi03, HitPlannnerFaceType::Attack},
    {GongJi01_PVP, HitPlannnerFaceType::Attack}, {GongJi02_PVP, HitPlannnerFaceType::Attack},
    {GongJi03_PVP, HitPlannnerFaceType::Attack}, {JiNeng01, HitPlannnerFaceType::Cast},
    {JiNeng02, HitPlannnerFaceType::Cast},       {JiNeng03, HitPlannnerFaceType::Cast},
    {JiNeng04, HitPlannnerFaceType::Cast},       {JiNeng01_PVP, HitPlannnerFaceType::Cast},
    {JiNeng02_PVP, HitPlannnerFaceType::Cast},   {JiNeng03_PVP, HitPlannnerFaceType::Cast},
    {JiNeng04_PVP, HitPlannnerFaceType::Cast},   {JiNeng01_XuLi_PVP, HitPlannnerFaceType::Cast}};

}  // namespace

// What he does himself shows before what is done to him.
HitPlannnerFaceType MoodOf(battle::AniType clip, bool is_hurt) {
  const auto mood = std::ranges::find(kMoods, clip, &std::pair<battle::AniType, HitPlannnerFaceType>::first);
  if (mood != std::end(kMoods)) return mood->second;
  return is_hurt ? HitPlannnerFaceType::Damage : HitPlannnerFaceType::Idle;
}

}  // namespace game::replay
