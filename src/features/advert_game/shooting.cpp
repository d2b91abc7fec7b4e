/*
 * Runs the rules of the shooting game without drawing anything: Step moves the timers, the hero,
 * the monsters and the bullets by one tick, and what happened waits in events_ and loot_ until
 * TakeEvents and TakeLoot fetch it. When the last monster of a round is gone, RoundOver is told
 * and the owner has to call NextRound, which spends pieces on levels and lets Step begin the next
 * round after a short pause. monsters_left_ counts the queued monsters as well as the walking
 * ones.
 */
#include "features/advert_game/shooting.h"

#include <algorithm>
#include <utility>

namespace game::advert_game {
namespace {

// The monsters of a round: how many, of which kind, and how much each can bear.
struct RoundPlan {
  int32_t count, kind, hearts;
};
constexpr RoundPlan kPlans[Shooting::kRounds] = {{8, 0, 1}, {9, 0, 4}, {1, 1, 50}};

constexpr float kAimSeconds = 4, kSpawnSeconds = 1;
constexpr float kSpeed = 0.8f, kHeavySpeed = 0.3f;
constexpr int32_t kHeavy = 10;  // hearts above which a monster is slow
constexpr float kBulletSpeed = 5, kBulletSeconds = 1, kGround = -0.3f, kMuzzle = 0.18f;
constexpr float kReachSquared = 0.2f;  // how near a bullet hits

}  // namespace

float Shooting::VolleySeconds(int32_t level) {
  if (level < 2) return 1;
  // Levels 2, 3 and 4 give 0.7, 0.45 and 0.2 seconds; at level 5 the formula falls to -0.05, so
  // 0.1 is used from there on.
  const float seconds = 1.2f - 0.25f * static_cast<float>(level);
  return seconds > 0 ? seconds : 0.1f;
}

void Shooting::Start() {
  Clear();
  pieces_ = loot_ = {};
  level_ = 1;
  won_ = false;
  BeginRound();
}

void Shooting::BeginRound() {
  // round_ counts the rounds begun, so here it is the index of the next plan, and afterwards
  // round_ - 1 is that of the current one. NextRound stops at kRounds, which keeps it in range.
  const RoundPlan& plan = kPlans[round_++];
  monsters_left_ = plan.count;
  queue_.assign(static_cast<size_t>(plan.count), plan.kind);
  runs_ = true;
  Tell(Happened::RoundBegan);
}

void Shooting::NextRound() {
  if (monsters_left_ > 0 || change_left_ > 0 || won_ || round_ == 0) return;
  runs_ = false;
  if (round_ == kRounds) {
    won_ = true;
    return Tell(Happened::Won);
  }
  // Seven pieces give two levels and leave one over.
  while (LevelUp()) {
  }
  change_left_ = kChangeSeconds;
}

bool Shooting::LevelUp() {
  if (pieces_[0] < kPieces) return false;
  pieces_[0] -= kPieces;
  ++level_;
  Tell(Happened::LevelUp);
  return true;
}

void Shooting::Clear() {
  monsters_.clear();
  bullets_.clear();
  queue_.clear();
  runs_ = aims_ = false;
  monsters_left_ = round_ = 0;
  change_left_ = 0;
}

void Shooting::Step(float seconds) {
  if (change_left_ > 0) {
    change_left_ -= seconds;
    if (change_left_ <= 0) BeginRound();
  }
  MoveHero(seconds);
  Spawn(seconds);
  MoveMonsters(seconds);
  MoveBullets(seconds);
}

void Shooting::MoveHero(float seconds) {
  if (!runs_) {
    aims_ = false;
  } else if (!aims_ && volley_timer_ >= kAimSeconds) {
    volley_timer_ = 0;
    aims_ = true;
  } else if (aims_ && volley_timer_ > VolleySeconds(level_)) {
    Fire();
    volley_timer_ = 0;
  }
  // The timer runs on between rounds too, so a pause counts towards the aiming time.
  volley_timer_ += seconds;
}

// A fan from +10 to -10 degrees, turned down by 10 to 15.
void Shooting::Fire() {
  const int32_t gaps = 2 * level_ - 2;
  for (int32_t i = 0; i < BulletsOf(level_); ++i) {
    // Level 3 has 4 gaps and 5 bullets, at 10, 5, 0, -5 and -10 degrees, each with its own random
    // tilt. Level 1 has no gap, and the test avoids a division by zero.
    const float in_fan = gaps == 0 ? 0 : 10 - 20.0f / static_cast<float>(gaps) * static_cast<float>(i);
    const float angle = (in_fan + random_.Float(-15, -10)) * kDegrees;
    bullets_.push_back({kHero + Vec2{0, kMuzzle}, {std::cos(angle), std::sin(angle)}});
  }
  Tell(Happened::Volley);
}

void Shooting::Spawn(float seconds) {
  if (queue_.empty()) return;
  if (spawn_timer_ > kSpawnSeconds) {
    const int32_t hearts = kPlans[round_ - 1].hearts;
    monsters_.push_back({.id = ++last_id_,
                         .kind = queue_.front(),
                         .speed = hearts > kHeavy ? kHeavySpeed : kSpeed,
                         .left = kMonsterSeconds,
                         .heart = hearts,
                         .maxHeart = hearts});
    queue_.pop_front();
    spawn_timer_ = 0;
  }
  spawn_timer_ += seconds;
}

// One that nobody shoots dies of old age, and counts all the same.
void Shooting::MoveMonsters(float seconds) {
  for (size_t i = 0; i < monsters_.size();) {
    Monster& monster = monsters_[i];
    monster.at.x -= monster.speed * seconds;
    monster.left -= seconds;
    if (monster.left <= 0) {
      // Kill erases this element and the next one moves into its place, so i stays.
      Kill(i);
    } else {
      ++i;
    }
  }
}

// A bullet flies on through a monster that survives, and hits it again while it is there.
void Shooting::MoveBullets(float seconds) {
  for (Bullet& bullet : bullets_) {
    bullet.age += seconds;
    if (bullet.lies) continue;
    bullet.at = bullet.at + bullet.direction * (kBulletSpeed * seconds);
    const auto hit = std::ranges::find_if(monsters_, [&](const Monster& monster) {
      const Vec2 way = monster.at - bullet.at;
      return way.x * way.x + way.y * way.y <= kReachSquared;
    });
    if (hit != monsters_.end()) {
      // The damage is only a number for the event: each hit takes one heart. The event is stored
      // first because Kill erases the monster that hit points to.
      events_.push_back({Happened::Hit, hit->at, hit->kind, random_.Int(7000, 9001)});
      if (--hit->heart <= 0) {
        bullet.age = kBulletSeconds + 1;
        Kill(static_cast<size_t>(hit - monsters_.begin()));
      }
    }
    bullet.lies = bullet.at.y < kGround;
  }
  std::erase_if(bullets_, [](const Bullet& bullet) { return bullet.age > kBulletSeconds; });
}

void Shooting::Kill(size_t index) {
  // Loot is drawn before monsters_left_ falls, so the dying monster still counts. For the last one
  // with 2 pieces lacking, 1 - 2 = -1, and any ratio from 0 up gives the piece.
  DropLoot();
  events_.push_back({Happened::Death, monsters_[index].at, monsters_[index].kind});
  monsters_.erase(monsters_.begin() + static_cast<std::ptrdiff_t>(index));
  if (--monsters_left_ <= 0) Tell(Happened::RoundOver);
}

// The fewer monsters are left, the surer are the pieces that the hero still lacks.
void Shooting::DropLoot() {
  int32_t drops = random_.Int(1, 3);
  const int32_t lacking = kPieces - pieces_[0];
  if (lacking > 0) {
    const float share = static_cast<float>(lacking) / static_cast<float>(std::max(monsters_left_, 1));
    if (random_.Ratio() >= 1 - share) {
      GivePiece(0);
      --drops;
    }
  }
  for (; drops > 0; --drops) {
    const float draw = random_.Ratio();
    if (draw >= 0.7f) GivePiece(0);
    if (draw >= 0.2f) continue;
    const auto other = static_cast<size_t>(random_.Int(1, kHeroes));
    // Other heroes stop at 2 pieces, so only the first can complete a set. A draw that gives
    // nothing still uses up its drop.
    if (pieces_[other] < kPieces - 1) GivePiece(other);
  }
}

void Shooting::GivePiece(size_t hero) {
  ++pieces_[hero];
  ++loot_[hero];
}

std::array<int32_t, Shooting::kHeroes> Shooting::TakeLoot() { return std::exchange(loot_, {}); }
std::vector<Shooting::Event> Shooting::TakeEvents() { return std::exchange(events_, {}); }

}  // namespace game::advert_game
