#pragma once

#include <array>
#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "engine/base/shared.h"

namespace game {
struct HeroBean;
struct PVPBattleInfo;
}  // namespace game

// A fight between two teams that the server has computed.
namespace game::replay {

enum class Side : uint8_t { Left, Right };  // the player's own is the left one
constexpr Side kBothSides[] = {Side::Left, Side::Right};
constexpr Side Other(Side side) { return side == Side::Left ? Side::Right : Side::Left; }

template <class T>
struct Sides {
  T left{}, right{};
  T& operator[](Side side) { return side == Side::Left ? left : right; }
  const T& operator[](Side side) const { return side == Side::Left ? left : right; }
  bool operator==(const Sides&) const = default;
};

// A hero by his side and his position in its line-up, from 0.
struct Place {
  Side side = Side::Left;
  int32_t index = 0;
  bool operator==(const Place&) const = default;
};

// The bits of a round.
enum AttackType : int32_t {
  IS_SKILL = 1,
  IS_CRIT = 2,
  IS_DODGE = 4,
  IS_BLOCK = 8,
  IS_BUFF = 16,
  IS_BUFF_DAMAGE = 32,
  IS_DEFEND_ROUND = 64,   // the right side acts
  IS_INIT_ROUND = 128,    // the duel's starting values
  IS_RESERHP = 256,       // the actor drains hit points
  IS_REFECTDAMAGE = 512,  // the struck hero strikes back
  IS_RESEANGERY = 1024,   // the actor gains energy for his next skill
  IS_DOUBLEHIT = 2048,
  IS_MITAMABUFF = 4096,  // the actor casts again
  IS_CHECK_HP = 8192,    // the hit points of this moment are stated
  IS_SKILL_FAIL = 65536
};

// A hero of a line-up.
struct HeroEntry {
  int64_t heroKey = 0, fightCap = 0, baseHp = 0;
  int32_t heroId = 0, traitLv = 0, skinId = 0, sceneSkillId = 0;
  int32_t model = 0, height = 0;                // of a boss; 0: the hero's own
  int32_t artifactModel = 0;                    // what he holds
  std::array<int32_t, 4> faces{};               // and his pictures by mood, if he has any
  static constexpr int32_t kStatueSkin = -100;  // of a pantheon statue that fights as a hero
  bool IsStatue() const { return skinId == kStatueSkin; }
};

// What a round does to a buff of one hero.
struct BuffChange {
  enum Kind : uint8_t { End = 0, Add = 1, Dispel = 3, Trigger = 4, Stack = 5, StackAndValue = 6 };
  static constexpr int32_t kEndsAll = -999;  // a stack count that ends every buff named in the round
  Kind kind{};
  Place place{};
  int32_t buffId = 0, stackCount = 0;
  int64_t value = 0;  // of a shield
};

// What a round does to one of the two duellists. Losses are negative.
struct Outcome {
  int32_t mp = 0;
  int64_t damage = 0, cure = 0, shieldDamage = 0, maxHp = 0;
  int64_t hp = 0;  // when the round begins, by the server's count
};

// One attack or cast of a duel, or the effect of its buffs.
struct Round {
  int32_t attackType = 0, number = 0;
  Side acting = Side::Left;
  std::optional<int32_t> helper{};  // a hero of the acting side who steps in for this round
  int32_t attackCount = 1;
  int32_t skillId = 0;  // in a buff round: the buff whose end shows
  Sides<Outcome> outcomes{};
  std::vector<BuffChange> buffs{};

  bool Is(AttackType bit) const { return (attackType & bit) != 0; }
};

// Two heroes who fight until one falls.
struct Duel {
  std::optional<Side> winner{};  // none: both fall
  Sides<int32_t> heroes{};       // positions in the line-ups
  std::vector<Round> rounds{};   // at least one
};

// All that the replay of a fight is made from.
struct FightRecord {
  Sides<std::vector<HeroEntry>> teams{};
  Sides<int32_t> pets{};                       // 0: none
  Sides<std::vector<int32_t>> sceneEffects{};  // the weather that a side's statues bring
  std::vector<Duel> duels{};
  bool isAirfight = false;  // which has effects of its own
  bool isClubBoss = false;  // the right side's hero waits on his fighting place
};

// The server's record. It ends before the first duel that cannot be fought: one without rounds, or of heroes
// whom the line-ups lack.
FightRecord ReadRecord(const Sides<std::span<const Shared<HeroBean>>>& teams,
                       std::span<const Shared<PVPBattleInfo>> duels, const Sides<int32_t>& pets = {});

}  // namespace game::replay
