/*
 * Plays an endless show fight for the wave where the team idles. BeginBattle clears the old show,
 * places the heroes and clones a fixed pool of monsters; after that OnUpdate moves everything. A
 * monster that has left the field waits in the pool to be sent in again. A hero goes from Attack
 * to Launch at the key moment, then to a blow, a missile or a beam, and so to Hit. Heroes know
 * their target by its index in monsters_, so the pool keeps its size until Release drops both
 * together.
 */
#include "features/campaign/idle_battle.h"

#include "battle/sim/effects/effect_types.h"
#include "core/deadline.h"
#include "core/numbers.h"
#include "data/lists.h"
#include "engine/scene/component_class.h"
#include "features/campaign/idle_team.h"
#include "framework/anim/capped_time.h"
#include "shell/audio_manager.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"
#include "widgets/stage/stand_figure.h"

namespace game::campaign {
namespace {

constexpr int32_t kFirstRangedType = 30;
constexpr size_t kIdleHeroes = 3, kSpareMonsters = 2;
constexpr float kIdleHeroHeight = 104, kIdleMonsterHeight = 72, kShotHeight = 44;
constexpr float kStunTime = 0.3f, kFallTime = 0.26f, kHopLength = 20, kHopTilt = 4;
constexpr float kEffectTime = 0.3f, kShotWidth = 36, kBeamWidth = 14;
constexpr int32_t kPlainHitEffect = 1;
constexpr std::string_view kAttackClip = "GongJi01", kReadyClip = "ZhanDouDaiJi01";

Vec3 CentreOf(const UIModel& figure) { return figure.node().Position() + Vec3(0, kShotHeight, 0); }

bool IsBeam(Ptr<const EffectTemplateVO> effect) {
  using battle::EffectFlyType;
  return effect && EffectFlyType{effect->flyType} == EffectFlyType::Laser;
}

void Aim(UISprite& shot, Vec3 way) { shot.node().SetAngles({0, 0, std::atan2(way.y, way.x) * 180 / kPi}); }

Routine Flash(Ref<UISprite> effect) {
  // The sprite grows from half to full size in the first third, stays opaque until 0.6 and then
  // fades. Being hidden at the end is what frees it for PlayEffect.
  return Over(kEffectTime, [effect](float done) {
    effect->node().SetScale(std::lerp(0.5f, 1.f, std::min(done * 3, 1.f)));
    effect->SetAlpha(std::min((1 - done) * 2.5f, 1.f));
    effect->node().SetActive(done < 1);
  });
}

bool FightsHandToHand(const HeroData& hero) { return hero.heroTmpl->heroType < kFirstRangedType; }

size_t Draw(Random& dice, size_t count) {
  // The upper bound is exclusive: a count of 3 gives 0, 1 or 2. The count must not be 0.
  return static_cast<size_t>(dice.Int(0, static_cast<int32_t>(count)));
}

Shared<HeroData> DrawFrom(HeroList& group, Random& dice) {
  const auto drawn = group.begin() + static_cast<ptrdiff_t>(Draw(dice, group.size()));
  // Copied out first, since erase ends the life of the entry that drawn points to.
  Shared<HeroData> hero = *drawn;
  group.erase(drawn);
  return hero;
}

const ComponentClass<FbModelDisplayManager> kIdleBattleClass;

}  // namespace

HeroList GetRandomHero(const HeroList& team, Random& dice) {
  HeroList melee, ranged, picked;
  for (const auto& hero : team) (FightsHandToHand(*hero) ? melee : ranged).push_back(hero);
  if (team.empty()) return picked;
  // The front place goes to a melee hero if there is one.
  picked.push_back(DrawFrom(melee.empty() ? ranged : melee, dice));
  while (picked.size() < std::min(kIdleHeroes, team.size())) {
    const bool shoots = !ranged.empty();
    // Shooters are added at the back. Once they run out, further melee heroes go in right behind
    // the first, so two melee and one ranged hero end as melee, melee, ranged.
    picked.insert(shoots ? picked.end() : picked.begin() + 1, DrawFrom(shoots ? ranged : melee, dice));
  }
  return picked;
}

void FbModelDisplayManager::BeginBattle(int32_t waveId) {
  if (waveId == wave_) return;
  Release();
  // Set after Release, which resets it to 0.
  wave_ = waveId;
  const auto wave = BattleNormalSetVODataCenter::GetTemplateVO(waveId, waveId != 0);
  if (!wave) return;
  const auto level = StaticDataCenter::GetBattleLevelInfoTemplate(wave->levelID);
  // The wave's own background wins; without one the level's is used, if the level is known.
  idleSceneBg->SetTexture(wave->backgroundID > 0 || !level ? wave->backgroundID : level->bgID);
  monster_models_ = MUtils::SplitToIntList(wave->IdleMonster, ",");
  // StandFigure would show nothing for these, and the hero would fight an unseen monster.
  std::erase_if(monster_models_, [](int32_t model) { return model <= 0; });

  dice_ = Random(static_cast<uint64_t>(ServerNow()));
  ShowHeroModel(GetRandomHero(IdleTeam(), dice_));
  // Without monsters the heroes still stand there, and Attack does nothing. These checks also keep
  // the later draws from an empty list.
  if (heroes_.empty() || monster_models_.empty()) return;
  if (monsterOrigins.empty()) return LogError("the idle battle has no place for monsters to come from");
  // Three heroes get a pool of five monsters, which is also the most that can be on the field at
  // once.
  for (size_t i = 0; i < heroes_.size() + kSpareMonsters; ++i)
    monsters_.push_back({.model = monsterSample->Clone(monsterSample->Parent()).GetComponent<UIModel>()});
  next_monster_ = 1;
}

void FbModelDisplayManager::Release() {
  wave_ = 0;
  StopRoutines();
  // The stopped routines can no longer hide their effects, and an effect left visible would never
  // count as free.
  for (const auto& effect : effects_) effect->node().SetActive(false);
  for (const Monster& monster : std::exchange(monsters_, {})) monster.model->node().Destroy();
  for (const Hero& hero : std::exchange(heroes_, {})) hero.shot->node().Destroy();
  for (const auto& slot : heroModels) slot->Load("");
}

void FbModelDisplayManager::ShowHeroModel(const HeroList& heroes) {
  for (size_t slot = 0; slot < std::min(heroes.size(), heroModels.size()); ++slot) {
    const HeroTemplateVO& row = *heroes[slot]->heroTmpl;
    const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(row.heroID, true);
    const float reach =
        FightsHandToHand(*heroes[slot]) ? meleeHeroAttackRangeMultip : rangeHeroAttackRangeMultip;
    StandFigure(*heroModels[slot], row.model, kIdleHeroHeight);
    heroes_.push_back(
        {.model = heroModels[slot],
         .shot = shotSample->Clone(shotSample->Parent()).GetComponent<UISprite>(),
         .effect =
             skills ? EffectTemplateVODataCenter::GetTemplateVO(skills->attackEffects1, false) : nullptr,
         .range = reach * static_cast<float>(row.range),
         .key_time = skills ? StaticDataCenter::GetFrameTime(skills->keyFrame1) : 0,
         .sound = skills ? skills->gongji : 0});
  }
}

void FbModelDisplayManager::ShowMonsterModel(Monster& monster) {
  // Everything but the model starts afresh. The upper bound is exclusive, so it takes one to three
  // hits.
  monster = {.model = monster.model, .hits_left = dice_.Int(1, 4), .on_field = true};
  Node& figure = monster.model->node();
  figure.SetActive(true);
  figure.SetPosition(monsterOrigins[Draw(dice_, monsterOrigins.size())]->Position());
  figure.SetAngles({});
  // The fall of its last round left it tilted and transparent.
  monster.model->SetAlpha(1);
  StandFigure(*monster.model, monster_models_[Draw(dice_, monster_models_.size())], kIdleMonsterHeight);
}

void FbModelDisplayManager::OnUpdate() {
  const float seconds = CappedDelta();
  next_monster_ -= seconds;
  for (Monster& monster : monsters_) {
    if (monster.on_field) {
      Step(monster, seconds);
    } else if (next_monster_ <= 0) {
      ShowMonsterModel(monster);
      // Setting the timer inside the loop lets just one monster in per delay. If all are on the
      // field, it runs on below 0 and the next free one enters without a further wait.
      next_monster_ = monsterBornDelay;
    }
  }
  // Heroes come after the monsters, so they aim at where these stand in this frame.
  for (Hero& hero : heroes_) Step(hero, seconds);
}

void FbModelDisplayManager::Step(Monster& monster, float seconds) {
  Node& figure = monster.model->node();
  monster.stunned -= seconds;
  if (!monster.IsAlive()) {
    monster.falling -= seconds;
    // The fall fades and tips the figure together: with 0.13 of the 0.26 seconds left, it is half
    // transparent and turned by -40 degrees.
    monster.model->SetAlpha(std::max(0.f, monster.falling / kFallTime));
    figure.SetAngles({0, 0, -80 * (1 - monster.model->Alpha())});
    monster.on_field = monster.falling > 0;
  } else if (monster.stunned <= 0) {
    const Vec3 place = figure.Position() - Vec3(monsterMoveSpeed * seconds, 0, 0);
    figure.SetPosition(place);
    // The tilt depends on the place and not on time, so a stunned monster does not rock. It swings
    // by up to 4 degrees, once in about 42 units.
    figure.SetAngles({0, 0, kHopTilt * std::sin(place.x / kHopLength * 3)});
    // Monsters walk towards smaller x and are gone once they reach the destination.
    monster.on_field = place.x > destination->Position().x;
  }
  figure.SetActive(monster.on_field);
}

void FbModelDisplayManager::Step(Hero& hero, float seconds) {
  hero.since_attack += seconds;
  if (!hero.launched && hero.since_attack >= hero.key_time) Launch(hero);
  // The attack must have launched first; a clip shorter than the key time would otherwise end it
  // without a blow.
  if (hero.attacking && hero.launched && !hero.model->IsPlaying(kAttackClip)) EndAttack(hero);
  // While a shot is out, the hero begins no new attack, even if the cooldown is over.
  if (hero.shot->node().IsActive()) return IsBeam(hero.effect) ? StretchBeam(hero) : FlyShot(hero, seconds);
  if (hero.since_attack >= heroAttackCd) Attack(hero);
}

// The nearest monster in range, unless the last one still is.
void FbModelDisplayManager::Attack(Hero& hero) {
  const auto distance = [&](const Monster& monster) {
    // A fallen or absent monster is infinitely far away, so it is never in range. If all are,
    // min_element still returns one, and the second range check stops there.
    return monster.IsAlive() ? std::abs(monster.model->node().Position().x - hero.model->node().Position().x)
                             : INFINITY;
  };
  if (monsters_.empty()) return;
  if (distance(monsters_[hero.target]) > hero.range)
    hero.target = static_cast<size_t>(std::ranges::min_element(monsters_, {}, distance) - monsters_.begin());
  if (distance(monsters_[hero.target]) > hero.range) return;
  // This one clock measures both the key time and the cooldown.
  hero.since_attack = 0;
  hero.attacking = true;
  hero.launched = false;
  Node& figure = hero.model->node();
  const float side = monsters_[hero.target].model->node().Position().x < figure.Position().x ? -1 : 1;
  // The sign of x turns the figure to its target. The size is taken from y, which stays positive
  // when x has been mirrored before.
  figure.SetScale({side * figure.Scale().y, figure.Scale().y, 1});
  hero.model->Play(kAttackClip, false);
  AudioMgr::PlaySound(hero.sound);
  if (hero.effect) PlayEffect(hero.effect->release, CentreOf(*hero.model));
}

// Without a missile or a beam the blow lands at once.
void FbModelDisplayManager::Launch(Hero& hero) {
  hero.launched = true;
  // The target may have fallen since the attack began. The attack then ends without a shot.
  if (!monsters_[hero.target].IsAlive()) return;
  AudioMgr::PlaySound(hero.sound);
  const bool shoots = IsBeam(hero.effect) || (hero.effect && hero.effect->flySpeed > 0);
  // A hero without an effect never reaches the sprite test, because shoots is false for it.
  if (!shoots || !hero.shot->HasSprite(hero.effect->flight)) return Hit(hero);
  hero.shot->SetSprite(hero.effect->flight);
  // Width becomes 36 and the height follows: a sprite of 72 by 20 is drawn as 36 by 10.
  hero.shot->SetSize(hero.shot->NaturalSize() * (kShotWidth / hero.shot->NaturalSize().x));
  hero.shot->node().SetPosition(CentreOf(*hero.model));
  hero.shot->node().SetActive(true);
}

// A beam strikes as it ends.
void FbModelDisplayManager::EndAttack(Hero& hero) {
  hero.attacking = false;
  hero.model->Play(kReadyClip, true);
  if (!IsBeam(hero.effect) || !hero.shot->node().IsActive()) return;
  // Hiding the beam lets the next attack begin.
  hero.shot->node().SetActive(false);
  Hit(hero);
}

void FbModelDisplayManager::StretchBeam(Hero& hero) {
  const Vec3 from = CentreOf(*hero.model), way = CentreOf(*monsters_[hero.target].model) - from;
  hero.shot->SetSize({std::hypot(way.x, way.y), kBeamWidth});
  // The sprite lies halfway, so that it spans the distance between both centres.
  hero.shot->node().SetPosition(from + way * 0.5f);
  Aim(*hero.shot, way);
}

void FbModelDisplayManager::FlyShot(Hero& hero, float seconds) {
  const Monster& target = monsters_[hero.target];
  Node& shot = hero.shot->node();
  const Vec3 way = CentreOf(*target.model) - shot.Position();
  const float left = std::hypot(way.x, way.y), step = static_cast<float>(hero.effect->flySpeed) * seconds;
  Aim(*hero.shot, way);
  // The missile follows its target. At speed 300 and 0.02 seconds the step is 6: with 60 left it
  // covers a tenth of the way, with 5 left it strikes. Since left must exceed step, the division
  // never meets 0.
  if (target.IsAlive() && left > step) return shot.SetPosition(shot.Position() + way * (step / left));
  shot.SetActive(false);
  Hit(hero);
}

void FbModelDisplayManager::Hit(const Hero& by) {
  Monster& monster = monsters_[by.target];
  if (!monster.IsAlive()) return;
  --monster.hits_left;
  monster.stunned = kStunTime;
  // Set at every hit, but it runs down only once no hits are left.
  monster.falling = kFallTime;
  // The jolt stays for the whole stun, as Step sets no new angle until then.
  monster.model->node().SetAngles({0, 0, -3 * kHopTilt});
  if (by.effect && !by.effect->hitDamage.empty())
    return PlayEffect(by.effect->hitDamage, CentreOf(*monster.model));
  if (const auto plain = EffectTemplateVODataCenter::GetTemplateVO(kPlainHitEffect, false))
    PlayEffect(plain->release, CentreOf(*monster.model));
}

void FbModelDisplayManager::PlayEffect(std::string_view sprite, Vec3 at) {
  if (!effectSample->HasSprite(sprite)) return;
  // Hidden sprites are used again, so the list grows only to the most effects seen at one time.
  Ref<UISprite> effect = FirstWhere(effects_, [](const auto& each) { return !each->node().IsActive(); });
  if (!effect)
    effect = effects_.emplace_back(
        effectSample->node().Clone(effectSample->node().Parent()).GetComponent<UISprite>());
  effect->SetSprite(sprite);
  effect->node().SetPosition(at);
  effect->node().SetActive(true);
  StartRoutine(Flash(effect));
}

}  // namespace game::campaign
