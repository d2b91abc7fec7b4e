#pragma once

#include "battle/replay/fighter.h"
#include "engine/ui/progress_bar.h"
#include "widgets/effects/particle_effect.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/live_values.h"

namespace game::replay_hud {

// The parts of a hit-point bar, each from 0 to 1.
struct HpParts {
  float fill = 0;
  float ban = 0;   // the hit points that a lowered maximum has taken
  float more = 0;  // those that a raised one has added
  float shield = 0;
  float limit = 0;  // a mark along the bar; 0: none
};
HpParts HpPartsOf(const replay::Fighter& hero);

// A duelling hero's hit points. What was lost shrinks behind the bar.
class PvPHpSlider : public Component {
 public:
  void InitHp(const replay::Fighter& hero);
  void SetHp(const replay::Fighter& hero);
  void ShowShare(float share);  // of somebody whose hit points don't tell how he is
  void Jolt();                  // a protection holds

 private:
  Field<UIProgressBar> fill_{"fill"};
  Field<UIProgressBar> shadow_{"shadow"};
  Field<UIProgressBar> shield_{"shield"};
  Field<UISprite> ban_{"ban"};
  Field<UISprite> more_{"more"};
  Field<UIProgressBar> limit_{"limitBar"};
  Field<UILabel> number_{"hpNumber"};
  NumberText text_;
};

// Mana in points, which light one after the other and go out together.
class PvpMpPoint : public Component {
 public:
  static constexpr int32_t SHOW_POINT = 50;

  void InitValue(int32_t curMp);
  void SetValue(int32_t curMp) { wanted_ = PointsOf(curMp); }
  void OnLateUpdate() override;

 private:
  size_t PointsOf(int32_t curMp) const;

  Field<std::vector<Ref<UISprite>>> points_{"transPositions"};
  size_t wanted_ = 0, shown_ = 0;
  float timer_ = 0;
};

// Mana as a row of cells. They light from the first on and go out from the last on, one after the other.
class PvpMpSlider : public Component {
 public:
  void Init(float percent);  // at once
  void SetPercent(float percent);
  void OnLateUpdate() override;

 private:
  struct Cell {
    bool lit = false;
    float delay = -1;  // until it changes over; below 0: it has
  };
  size_t CellsOf(float percent) const;

  Field<std::vector<Ref<UISprite>>> sprites_{"effectCtrls"};
  std::vector<Cell> cells_;
  size_t lit_ = 0;
};

// How many duels in a row a hero has won. Each one makes it jump. The piece is `DuelWins`.
class DuelWins : public Component {
 public:
  void Show(int64_t wins);  // 0 hides it

 private:
  Field<UILabel> text_{"winsText"};
  Field<UIParticleEffect> burst_{"winsBurst"};
};

// A hero of the second team, who waits for his turn, with the buffs that he has already.
class PvpheroItemCtrl : public Component {
 public:
  void Show(const replay::Fighter& hero);
  void ShowAllBuff();

 private:
  Field<HeroPortraitCtrl> portrait_{"portrait"};
  Field<UIImageCtrl> buff_icon_{"buffIcon"};
  Copies<UIImageCtrl> icons_;
  replay::Place place_;
  int32_t hero_id_ = 0;
  std::vector<int32_t> shown_buffs_;
};

// Names the hero's buffs over the tapped control of an overlay; nothing if he has none.
void ShowBuffDetails(replay::Place hero, Node& at);

}  // namespace game::replay_hud
