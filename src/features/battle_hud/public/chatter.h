#pragma once

namespace game::battle_hud {

// The running fight's speech bubbles, through their ScreenSlot. Each lets a random available actor of its
// kind say a line of his bubble group at once.
class Chatter {
 public:
  virtual void LetHeroSpeak() = 0;
  virtual void LetMonsterSpeak() = 0;  // never a boss
  virtual void LetBossSpeak() = 0;

 protected:
  ~Chatter() = default;
};

}  // namespace game::battle_hud
