#pragma once

#include <array>
#include <span>
#include <vector>

#include "battle/view/stage_pen.h"
#include "engine/draw/text_layout.h"

namespace game::battle {

// `Hurt` is plain damage to the player's side.
enum class battleTipsType : uint8_t {
  Damage,
  Hurt,
  Dodge,
  Crit,
  Block,
  Cure,
  Res,  // coins that the fight brings
  Score,
  CastInterrupt,
  SkillTotal,
  Shield,  // what a shield has taken
  BlockedCrit,
  Grave,    // a count of seconds that stands until it is hidden
  DeadWord  // of a fallen foe; the value is the word's number
};
inline constexpr size_t kTipTypes = 14;

struct BattleTip {
  battleTipsType type{};
  int64_t value = 0;
  Vec2 origin;  // on the stage
  float y = 0;  // newer tips push it up
  float age = 0;
  int32_t stack = 0;
};

// The tips of the fight or replay on screen, at points of its scene, as scripts reach them.
class TipScreen {
 public:
  virtual void ShowTip(battleTipsType type, Vec3 point, int64_t value) = 0;
  virtual void HideTip(battleTipsType type, Vec3 point) = 0;
  virtual void ShowDeadWord(Vec3 point) = 0;

 protected:
  ~TipScreen() = default;
};

// The numbers and words that float over a fight.
class BattleTipsMgr {
 public:
  static constexpr size_t ORIGINDMGCOUNT = 300;  // beyond this many, the oldest makes room
  static constexpr size_t DEADWORD_MAX = 3;      // at once
  static constexpr int32_t kDeadWords = 7;

  BattleTipsMgr() { tips_.reserve(ORIGINDMGCOUNT); }

  // Sets the digits and the current language's words once, so that showing a tip allocates nothing.
  void InitFont(Ref<Font> font);
  void Show(battleTipsType type, Vec2 at, int64_t value = 0);
  void Hide(battleTipsType type, Vec2 at);
  void HideTipObjects() { tips_.clear(); }
  void Update(float realSeconds, float gameSeconds);
  void Draw(StagePen& pen) const;
  std::span<const BattleTip> Tips() const { return tips_; }  // oldest first

 private:
  // Outlines are drawn before all letters of a tip, so that they cover no neighbour.
  struct Lettering {
    TextLayout outline, letters;
  };

  void ArrangeTipsPosition(BattleTip& newTip);
  void Draw(Quads& quads, const BattleTip& tip, const StagePen& pen, float sink) const;

  std::vector<BattleTip> tips_;
  std::array<Lettering, 13> signs_;  // the digits, plus, minus and comma
  std::array<Lettering, kTipTypes> words_;
  std::array<Lettering, kDeadWords> dead_words_;
  int32_t last_stack_ = 0;
};

// The same at points of the scene, for those who know no stage.
class StageTips final : public TipScreen {
 public:
  StageTips(BattleTipsMgr& tips, const TableView& table) : tips_(tips), table_(table) {}
  void ShowTip(battleTipsType type, Vec3 point, int64_t value) override;
  void HideTip(battleTipsType type, Vec3 point) override { tips_.Hide(type, table_.ToStage(point)); }
  void ShowDeadWord(Vec3 point) override;

 private:
  BattleTipsMgr& tips_;
  const TableView& table_;
};

}  // namespace game::battle
