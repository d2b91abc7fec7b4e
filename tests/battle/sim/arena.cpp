/*
 * Builds the battles that the simulation's tests play, either on a small made-up arena or on a
 * sample wave with its real battlefield. The ArenaTest constructor loads the sample tables and
 * fills in the rows and the setup, Open registers the rows and creates the battle, and Fight
 * brings it past the preparation. Run, Send, Spawn and Count work on that battle, so one must have
 * been opened before they are called.
 */
#include "battle/sim/arena.h"

#include <fstream>
#include <sstream>

#include "battle/sim/sample_team.h"
#include "support/folders.h"
#include "support/tables.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"

namespace game::battle {
namespace {

HeroEntry ArenaHero(int32_t id, bool melee) {
  HeroTemplateVO row{};
  row.heroID = id;
  row.heroType = melee ? 11 : 33;  // whose tens are an ActorType, here physical
  row.range = melee ? 60 : 300;
  row.warning = melee ? 170 : 300;
  row.mobile = 220;
  row.moveSpeed = 150;
  row.colliderRadius = 28;
  row.taunt = 2;
  row.blockValue = 2500;
  row.buildRes = 100;
  row.lvupRes = "60|90";
  // The rows go into the shared tables, where the battle looks them up by hero id; the bean below
  // carries only what belongs to this player's hero.
  HeroTemplateVODataCenter::AddTemplateVO(id, row);
  HeroSkillTemplateVO skills{};
  skills.heroID = id;
  skills.keyFrame1 = 10;
  HeroSkillTemplateVODataCenter::AddTemplateVO(id, skills);

  const auto bean = MakeShared<HeroAttributeBean>();
  bean->key = bean->heroId = id;
  bean->hp = 500;
  bean->attackSpeed = 1000;
  return {.roleKey = kSampleRoleKey, .xyKey = id, .attack = 40, .heroBean = bean};
}

Level ArenaLevel() {
  return ReadLevel(R"({"screen": [0, -500, 2000, 1000],
    "paths": [{"id": 1, "width": 100, "points": [[0, 0], [1000, 0], [2000, 0]]}],
    "areas": [{"type": "road", "corners": [[-50, -60], [2050, -60], [2050, 60], [-50, 60]]},
              {"type": "moveable", "corners": [[-100, -500], [2100, -500], [2100, 500], [-100, 500]]}],
    "posts": [{"id": 1, "at": [500, 120], "guard": [500, 0]}, {"id": 2, "at": [1000, 120], "guard": [1000, 0]},
              {"id": 3, "at": [1500, 120], "guard": [1500, 0]}],
    "endPoints": [{"id": 10051, "at": [2000, 0]}]})");
}

}  // namespace

void LoadSampleTables() {
  // Compiled once for the whole run, but loaded at each call, which drops the rows that an earlier
  // test added.
  static const auto assets = CompileTables(SourceFolder() + "/content/tables");
  LoadOnly(assets);
}

BattleSetup SampleFight(int32_t waveId, uint64_t seed) {
  std::stringstream text;
  const std::string_view map = StaticDataCenter::GetBattleNormalTemplate(waveId)->mapID;
  text << std::ifstream(Join(SourceFolder(), "/content/battlefields/", map, ".level")).rdbuf();
  return SampleSetup(waveId, ReadLevel(text.str()), seed);
}

ArenaTest::ArenaTest() {
  LoadSampleTables();
  for (Table* table : AllTables()) {
    if (!table->IsReady()) table->Init({});  // so that rows can be added
  }
  wave.waveID = setup.waveId = kWave;
  wave.hpRatio = wave.atkRatio = 100;
  wave.endHP = wave.endMaxHP = 10;
  wave.heroCountLimit = 2;
  wave.startRes = 300;
  wave.manaCap = 10;
  wave.monster = "0~0,77003,1";  // holds its monster back until it is called
  group.groupID = kGroup;
  // 77002 is kWalker, just as the 77003 in the wave's text is kGroup; the strings have to follow
  // if those constants change.
  group.monster1 = "0,77002";
  walker.monsterID = kWalker;
  walker.monsterType = 1;
  walker.hp = 100;
  walker.moveSpeed = 100;
  walker.colliderRadius = 20;
  walker.range = 30;
  walker.warning = 90;
  walker.attackSpeed = 1000;
  walker.taunt = walker.damage = 1;
  setup.roleKey = kSampleRoleKey;
  setup.level = ArenaLevel();
  // The order matters: kArcher and kGuard are indices into this list.
  setup.heroes = {ArenaHero(77011, false), ArenaHero(77012, true), ArenaHero(77013, false)};
}

// Rows are registered here and not in the constructor, so that a test can change them first. A
// second call replaces the battle, and references to the earlier world or its actors are then
// dangling.
BattleWorld& ArenaTest::Open() {
  BattleNormalSetVODataCenter::AddTemplateVO(kWave, wave);
  BattleGroupVODataCenter::AddTemplateVO(kGroup, group);
  MonsterTemplateVODataCenter::AddTemplateVO(kWalker, walker);
  return battle.emplace(setup).World();
}

BattleWorld& ArenaTest::Fight() {
  BattleWorld& world = battle ? battle->World() : Open();
  world.StartPrepare();
  Run(kPrepareTicks + 1);
  return world;
}

void ArenaTest::Run(int32_t ticks) {
  for (; ticks > 0; --ticks) battle->Step();
}

void ArenaTest::RunToEnd() {
  // The limit of 120 simulated seconds turns a battle that never ends into a failed test instead
  // of a hang.
  for (int32_t left = 120 * kTicksPerSecond; left > 0 && !battle->IsOver(); --left) battle->Step();
  ASSERT_TRUE(battle->IsOver());
}

HeroAI& ArenaTest::Send(int32_t hero, int32_t post) {
  EXPECT_EQ(Do({.kind = CommandKind::SendHero, .post = post, .hero = hero}), Refusal::None);
  return *battle->World().posts->Heroes()[hero].actor;
}

MonsterAI& ArenaTest::Spawn(float distance) {
  // The distance serves as the x coordinate too, which holds only because the arena's road runs
  // straight along x from 0.
  return *battle->World().CreateMonster(kWalker, 1, distance, {distance, 0, 0}, 0);
}

int32_t ArenaTest::Count(EventKind kind) const {
  const auto events = battle->Events();
  return static_cast<int32_t>(
      std::count_if(events.begin(), events.end(), [&](const Event& e) { return e.kind == kind; }));
}

}  // namespace game::battle
