#pragma once

#include <array>
#include <cstdint>
#include <deque>
#include <span>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/random.h"

namespace game::advert_game {

// The rules of the small shooting game that adverts for the game show: a hero fires fans of bullets to the
// right, at monsters that walk towards him. They drop pieces of five heroes; those of the first one, who is
// the hero himself, make him stronger. Lengths are its own units, of which the stage is about seven wide; the
// road lies at height 0.
class Shooting {
 public:
  static constexpr int32_t kRounds = 3, kHeroes = 5, kPieces = 3;
  static constexpr Vec2 kHero{-2.7f, 0.62f}, kSpawn{3.4f, 0};
  static constexpr float kChangeSeconds = 0.7f, kMonsterSeconds = 7;

  struct Monster {
    uint32_t id = 0;
    int32_t kind = 0;  // 1 is the boss
    Vec2 at = kSpawn;
    float speed = 0, left = 0;  // seconds to live
    int32_t heart = 0, maxHeart = 0;
  };
  struct Bullet {
    Vec2 at, direction;
    float age = 0;
    bool lies = false;  // on the ground
  };
  enum class Happened : uint8_t { Volley, LevelUp, Hit, Death, RoundBegan, RoundOver, Won };
  struct Event {
    Happened what{};
    Vec2 at{};         // where the monster stands
    int32_t kind = 0;  // of the monster
    int32_t damage = 0;
  };

  explicit Shooting(Random& random) : random_(random) {}

  void Start();              // the first round
  void Step(float seconds);  // a tick of 1/30 s or so
  // Once all monsters of a round are dead: the way to the next one, or the victory after the last.
  void NextRound();
  // Makes the hero stronger for kPieces of his pieces. Returns false if he lacks them.
  bool LevelUp();
  void Clear();

  int32_t Round() const { return round_; }  // that have begun
  int32_t Level() const { return level_; }
  int32_t MonstersLeft() const { return monsters_left_; }
  bool Runs() const { return runs_; }
  float ChangeProgress() const { return change_left_ > 0 ? 1 - change_left_ / kChangeSeconds : 1; }
  std::span<const Monster> Monsters() const { return monsters_; }
  std::span<const Bullet> Bullets() const { return bullets_; }
  const std::array<int32_t, kHeroes>& Pieces() const { return pieces_; }
  // Pieces by hero that have fallen since the last call.
  std::array<int32_t, kHeroes> TakeLoot();
  std::vector<Event> TakeEvents();

  static float VolleySeconds(int32_t level);
  static int32_t BulletsOf(int32_t level) { return 2 * level - 1; }

 private:
  void BeginRound();
  void MoveHero(float seconds);
  void Fire();
  void Spawn(float seconds);
  void MoveMonsters(float seconds);
  void MoveBullets(float seconds);
  void Kill(size_t index);
  void DropLoot();
  void GivePiece(size_t hero);
  void Tell(Happened what) { events_.push_back({what}); }

  Random& random_;
  int32_t round_ = 0, level_ = 1, monsters_left_ = 0;
  bool runs_ = false, won_ = false;
  bool aims_ = false;  // which takes the hero a while before the first volley of a round
  float volley_timer_ = 0, spawn_timer_ = 0, change_left_ = 0;
  std::deque<int32_t> queue_;  // kinds that are still to come
  uint32_t last_id_ = 0;
  std::vector<Monster> monsters_;
  std::vector<Bullet> bullets_;
  std::array<int32_t, kHeroes> pieces_{}, loot_{};
  std::vector<Event> events_;
};

}  // namespace game::advert_game
