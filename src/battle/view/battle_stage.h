#pragma once

#include "battle/sim/events.h"
#include "battle/view/aim_mark.h"
#include "battle/view/battle_tips.h"
#include "battle/view/effect_view.h"
#include "battle/view/ground_marks.h"

namespace game::battle {

class Battle;

// Draws a battle as it stands. It only reads the simulation, so a drawn fight runs exactly as a headless one.
class BattleStage {
 public:
  // Starts loading what the battle will show.
  BattleStage(const Battle& battle, const LevelInfo& level, StageArt& art);

  void Show(const Event& event);
  void Clear();  // before the actors of a restarted battle arrive
  void AfterTick() { figures_.Follow(); }
  // `between` is how far the frame is from the previous tick to the last one.
  void Update(float realSeconds, float gameSeconds, float between);
  void Draw(Painter& painter, const Rect& view);

  // The frontmost actor at a point of the stage that `wanted` accepts. `room` makes their pictures larger.
  ActorRef ActorAt(Vec2 point, bool (*wanted)(const ActorAIBase&), Vec2 room = {}) const;

  const TableView table;
  BattleTipsMgr tips;
  std::optional<int32_t> selectedPost;
  std::optional<AimMark> aim;

 private:
  // Something that shows for a moment after an event.
  struct Cue {
    float left = 0;  // real seconds
    Vec3 at{};
  };

  // Something goes in or comes out at the end of a portal.
  struct Crossing {
    float age;  // game seconds
    Vec3 at;
  };

  struct Strike {
    float left;   // game seconds
    int32_t row;  // of the area
    AimMark area;
    bool helps;
  };

  void Preload();
  float Time() const;
  void ShowStruckArea(const Event& event);
  void ShowTip(battleTipsType type, const Event& event, int64_t value);
  void ShowHit(battleTipsType type, const Event& event);
  void DrawMarks(StagePen& pen) const;
  void DrawEffects(StagePen& pen, EffectPass pass, bool lit) const;
  void DrawCover(StagePen& pen, Color color, float alpha) const;
  void DrawCues(StagePen& pen) const;
  void DrawCrossings(StagePen& pen, EffectPass pass) const;

  const Battle& battle_;
  const LevelInfo& level_;
  StageArt& art_;
  Figures figures_;
  Cue refusal_, guard_flag_, end_point_hurt_, opening_fade_;
  PostRings post_rings_;
  std::vector<Strike> strikes_;
  std::vector<Crossing> crossings_;
  ActorId caster_ = 0, guard_walker_ = 0;  // the latter is on its way to the flag
  float darkness_ = 0, between_ = 1;
};

}  // namespace game::battle
