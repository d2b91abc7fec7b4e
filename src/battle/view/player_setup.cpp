/*
 * Collects what the player brings to a fight against a wave: the seed, borrowed and own heroes,
 * and the places of the guards. PlayerSetup passes one BattleSetup through a row of helpers, each
 * of which adds to what is there. Guard places that SaveGuardPos writes to the preferences come
 * back through AddPosts, since both build the same key.
 */
#include "battle/view/player_setup.h"

#include "battle/view/battle_ports.h"
#include "battle/view/scripted_heroes.h"
#include "data/arena/arena_data_center.h"
#include "data/artifacts/artifact_data_center.h"
#include "data/heroes/hero_order.h"
#include "data/heroes/hero_queries.h"
#include "data/heroes/hero_values.h"
#include "data/role/role_data_center.h"
#include "engine/preferences.h"
#include "engine/scene/world.h"
#include "protocol/war.h"
#include "tables/rows/waves.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr size_t kMaxHelpHeroes = 4;

// Waves that share their placement are fought on the same map.
std::string GuardKey(char axis, int32_t waveId, int32_t post) {
  // A positive isSaveSquad stands in for the level, so waves with the same value share their
  // places. With the value 7, axis X and post 2 the key is "GuardX-7-2". Another format would lose
  // the places already stored.
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveId, false);
  const int32_t map = wave && wave->isSaveSquad > 0 ? wave->isSaveSquad : LevelOfWave(waveId);
  return Join("Guard", std::string(1, axis), "-", map, "-", post);
}

int32_t ArtifactModelOf(int64_t hero) {
  const auto held = ArtifactDataCenter::GetLoadArtifactInfo(hero);
  return held.grade > 0 ? held.modelID : 0;
}

void AddHeroes(BattleSetup& setup) {
  // The list of heroes is still empty here, so the limit of four counts borrowed heroes only.
  // Those without details are passed over and take no place.
  for (const Shared<HeroHelpInfo>& help : HeroQueries::GetHeroHelpList()) {
    if (!help->heroDetailed || setup.heroes.size() == kMaxHelpHeroes) continue;
    setup.heroes.push_back({.roleKey = help->rolekey,
                            .isBorrowed = true,
                            .attack = TowerAttackOf(*help->heroDetailed),
                            .heroBean = help->heroDetailed});
  }
  for (const Shared<HeroData>& hero : HeroQueries::GetHeroData(0, true)) {
    // Own heroes come along only if they have a template and a slot in the arena formation.
    if (!hero->heroTmpl || !ArenaDataCenter::SlotInFormation(hero->Key())) continue;
    setup.heroes.push_back({.roleKey = setup.roleKey,
                            .xyKey = hero->Key(),
                            .attack = TowerAttackOf(*hero->heroServerData),
                            .artifactModel = ArtifactModelOf(hero->Key()),
                            .heroBean = hero->heroServerData});
  }
}

void AddPosts(BattleSetup& setup) {
  constexpr int32_t kFirstTaught = 10101, kLastTaught = 10103;  // which begin as the lessons expect them
  const bool is_taught = setup.waveId >= kFirstTaught && setup.waveId <= kLastTaught;
  // The level's own point is the default for each axis, so a post that was never moved stands
  // where the level puts it. The taught waves ignore stored places.
  const auto chosen = [&](char axis, int32_t post, float otherwise) {
    return is_taught ? otherwise
                     : Preferences::Current().GetFloat(GuardKey(axis, setup.waveId, post), otherwise);
  };
  for (const LevelPost& post : setup.level.posts) {
    // A locked post is listed as locked but still gets its guard place below.
    if (StaticDataCenter::TowerLockedUntil(post.id) > 0) setup.lockedPosts.push_back(post.id);
    setup.guards.push_back(
        {post.id, {chosen('X', post.id, post.point.x), 0, chosen('Z', post.id, post.point.z)}});
  }
}

}  // namespace

int32_t TowerAttackOf(const HeroAttributeBean& hero) {
  return HeroValues::GetHeroKXAttack(hero.heroId, hero.stepLv, hero.lv, hero.key, true) +
         HeroOrder::CalculateHeroAttackAddition(hero);
}

BattleSetup PlayerSetup(int32_t waveId, BattleType type, Level level) {
  BattleSetup setup;
  // Starts at 1, so the seed is never 0.
  setup.seed = static_cast<uint64_t>(World::Current().Chance().Int(1, std::numeric_limits<int32_t>::max()));
  setup.waveId = waveId;
  setup.battleType = type;
  setup.level = std::move(level);
  setup.roleKey = RoleDataCenter::Info().roleKey;
  // Needs the role key from above, which marks the player's own heroes.
  AddHeroes(setup);
  AutoSendHeroToBattle::AddTempHeroes(setup);
  // Reads the wave and the posts of the level, so both must be in the setup by now.
  AddPosts(setup);
  // Comes last, so the mode finds heroes, posts and guards already filled in.
  BattleModePort::Get().FillSetup(setup);
  return setup;
}

void SaveGuardPos(int32_t waveId, int32_t post, Vec3 position) {
  // The height is not stored; AddPosts puts 0 in its place.
  Preferences::Current().SetFloat(GuardKey('X', waveId, post), position.x);
  Preferences::Current().SetFloat(GuardKey('Z', waveId, post), position.z);
}

}  // namespace game::battle
