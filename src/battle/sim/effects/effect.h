#pragma once

#include <optional>
#include <string_view>

#include "battle/sim/effects/effect_types.h"
#include "battle/sim/projectiles/projectile.h"

namespace game {
struct EffectTemplateVO;
struct SkillTargetTemplateVO;
}  // namespace game

namespace game::battle {

Vec3 GetPoint(const ActorAIBase& actor, EffectPoint point);

// An end of a line: it follows the actor and stays where the actor was last.
struct LineEnd {
  ActorRef actor;
  EffectPoint point = EffectPoint::Center;
  Vec3 position{};
};

// One play of an effect row in one role. The simulation keeps its place and life; the view draws `resName`.
class EffectData : public Pooled {
 public:
  struct Connection {
    LineEnd from, to;
  };

  explicit EffectData(BattleWorld& world) : world(world), attackAI(*this) {}

  void Stop();      // acts once
  void Ejection();  // leaves the actor and stays at the attach point
  void SetLocalScale(float scale) { localScale = scale; }
  void SetConnection(LineEnd from, LineEnd to);
  int32_t GetEffectId() const;
  bool IsHidden() const;  // its actor is passing through a portal

  // Launches this effect as a projectile; a failed launch stops it. A null stage means a normal attack.
  bool ShootBullet(ActorAIBase& actorFrom, ActorAIBase* attackTo, SkillEffectAI* stage, float angle = 0);

  bool follows = false;            // it moves and ends with the actor that it was played on
  bool isCastSkillEffect = false;  // stays lit during the screen effect of an active skill
  EffectPoint pointType{};
  int32_t age = 0;     // ticks
  float duration = 0;  // seconds; 0 plays until it is stopped
  BattleWorld& world;
  ActorRef attachMonsterAI;  // that actor
  Vec3 position, forward;
  Vec3 offset;  // from its point of the actor
  AttackAIBase attackAI;

  Ptr<const EffectTemplateVO> effectTemp;
  EffectPlayType playType{};
  std::string_view resName;
  Vec3 scaleOffset;  // added to the scale
  float localScale = 1;
  float size = 1;     // the actor's size factor, for rows with `canResize`
  float stretch = 0;  // the length to which a release effect reaches; 0 keeps its own
  std::optional<Connection> connection;
  Ptr<const SkillTargetTemplateVO> area;  // that a skill's effect in the scene covers

 private:
  friend class EffectController;

  void Start(uint32_t id, const EffectTemplateVO& row, EffectPlayType type);
  void SetTransform(ActorAIBase& actor);
  void Update();
};

// What a row says of one role. The asset is empty where the row has none.
struct EffectRole {
  std::string_view asset;
  EffectPoint point = EffectPoint::Center;
  float seconds = 0;  // 0 plays until it is stopped
  Vec3 offset, scale;
};
EffectRole RoleOf(const EffectTemplateVO& row, EffectPlayType type);
std::string_view MatchEffectName(const EffectTemplateVO& conf, EffectPlayType efPoType);

}  // namespace game::battle
