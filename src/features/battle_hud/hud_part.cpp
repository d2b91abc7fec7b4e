/*
 * Implements the helpers shared by the parts of the battle panel: messages for refusals, function
 * locks, hero ranking, screen geometry and small animations. Apart from Bump, which counts down
 * its own time, they keep no state and read what they need on each call.
 */
#include "features/battle_hud/hud_part.h"

#include "data/role/role_data_center.h"
#include "engine/draw/screen.h"
#include "engine/pointer.h"
#include "engine/scene/world.h"
#include "protocol/common.h"
#include "shell/audio_manager.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rules/skills.h"

namespace game::battle_hud {
namespace {

// A level of 0 stands for no login; the three checks below then allow everything.
bool HasRole() { return RoleDataCenter::GetLevel() > 0; }

}  // namespace

void Explain(Refusal refusal) {
  // Only the text of the hero limit has a place for the number.
  Toast(battle::TextKeyOf(refusal), Fight().Sim().World().values.deployHeroMax);
}

bool IsFunctionOpen(EmFunctionID function) {
  return !HasRole() || RoleDataCenter::IsFunctionOpened(function);
}

bool IsFunctionShown(EmFunctionID function) {
  return !HasRole() || RoleDataCenter::IsFunctionShowed(static_cast<int32_t>(function));
}

bool CheckFunction(EmFunctionID function) {
  return !HasRole() || RoleDataCenter::IsFunctionOpenedAndShowTips(function);
}

void PlayOnce(int32_t sound) {
  if (!AudioMgr::CheckSoundIsPlaying(sound)) AudioMgr::PlaySound(sound);
}

Ptr<const SkillTemplateVO> ActiveSkillOf(const battle::HeroEntry& hero) {
  if (!hero.heroBean) return nullptr;
  const auto row = HeroSkillTemplateVODataCenter::GetTemplateVO(hero.heroBean->heroId, false);
  return row ? SkillTemplateVODataCenter::GetTemplateVO(SkillAtHeroLevel(row->skill1, hero.heroBean->lv),
                                                        false)
             : nullptr;
}

HeroRank RankOf(const HeroTemplateVO& row, const HeroAttributeBean& hero) {
  // Meant for descending order: heroId is negated so that the lower one still comes first.
  return {row.star, hero.fightPower, -hero.heroId, hero.key};
}

int32_t WholeSeconds(float seconds) { return TruncTo<int32_t>(std::ceil(seconds)); }

Rect ScreenBoxOf(const UIWidget& widget) {
  const Rect box = widget.BoxIn(InterfaceRoot());
  // Moves the origin from the middle of the screen to its corner: on 1280 by 720, a centre of 0, 0
  // becomes 640, 360.
  return Rect::Around(box.Centre() + MainScreen().Size() / 2, box.Size());
}

Vec2 KeepOnScreen(Vec2 point, Vec2 margin) {
  const Vec2 limit = MainScreen().Size() - margin;
  // The lower bound is applied last, so it wins on a screen too small for both margins.
  return {std::max(margin.x, std::min(point.x, limit.x)), std::max(margin.y, std::min(point.y, limit.y))};
}

Vec2 TouchPoint() { return PointerEvents::Current().CurrentTouch()->position; }

float Breath(const Component& owner, float depth) {
  // With a depth of 0.04 the size swings between 0.96 and 1.04, about once in 1.6 seconds.
  return 1 + depth * static_cast<float>(std::sin(owner.world().Clock().real_time * 4));
}

void Bump::Apply(Node& node, float size) {
  if (left_ <= 0) return;
  // Clamped at 0 so that the last step sets exactly 1; after it the scale is left alone. Halfway,
  // at 0.125 seconds left, the default size gives 1.125.
  left_ = std::max(0.0f, left_ - node.world().Clock().real_delta);
  node.SetScale(1 + size * left_ / kSeconds);
}

}  // namespace game::battle_hud
