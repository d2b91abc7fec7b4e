#pragma once

#include "battle/replay/replay.h"
#include "battle/view/battle_tips.h"
#include "battle/view/effect_view.h"

namespace game::replay {

// Draws a replay as it stands, and never changes it.
class ReplayStage {
 public:
  // Starts loading what the replay will show.
  ReplayStage(const Replay& replay, const battle::LevelInfo& level, battle::StageArt& art);

  void Show(const Event& event);
  void AfterTick();
  // `between` is how far the frame is from the previous tick to the last one.
  void Update(float realSeconds, float gameSeconds, float between);
  void Draw(Painter& painter, const Rect& view);
  Vec2 HeadOf(Place place) const;  // on the stage, above the bars

  const battle::TableView table;
  battle::BattleTipsMgr tips;

 private:
  struct Actor : battle::PaperFigure {
    Place place;
    Vec3 before, now;  // at the last two ticks
    float scale = 1;   // the fighting heroes and a club's boss are larger
    float hitAt = -1, trailingHp = 1;
  };
  struct Running {
    battle::EffectSight sight;
    battle::EffectPoint point{};
    Vec3 offset;
    Place who, target;
    float began = 0;
    float flight = 0;  // seconds of a shot
  };

  const battle::AnimationController& AnimOf(const Actor& actor) const;
  bool IsShown(const Actor& actor) const;
  bool IsFighting(const Actor& actor) const;
  bool IsClubBoss(const Actor& actor) const;  // who awaits his opponent on the fighting place
  const Actor* Find(Place place) const;
  float Time() const;
  Vec3 PointOf(Place place, battle::EffectPoint point) const;
  void Play(const Event& event);
  void ShowTip(battle::battleTipsType type, Place place, int64_t value);
  void DrawStanding(battle::StagePen& pen);
  void DrawFigure(battle::StagePen& pen, const Actor& actor) const;
  const AtlasSprite* FaceOf(const Actor& actor) const;  // null for all but a boss with moods
  void DrawBase(battle::StagePen& pen, const Actor& actor) const;
  void DrawEffects(battle::StagePen& pen, battle::EffectPass pass) const;
  void DrawWeather(battle::StagePen& pen, const Running& effect) const;
  void DrawBuffs(battle::StagePen& pen, const Actor& actor, battle::EffectPass pass) const;
  void DrawBars(battle::StagePen& pen, const Actor& actor) const;

  const Replay& replay_;
  const battle::LevelInfo& level_;
  battle::StageArt& art_;
  std::vector<Actor> actors_;
  std::vector<Running> running_;
  battle::BatchOrder order_;
  Material paper_ = battle::PaperMaterial();
  uint32_t last_number_ = 0;
  float darkness_ = 0, between_ = 1;
};

}  // namespace game::replay
