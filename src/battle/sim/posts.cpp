/*
 * Keeps the posts of a level, the heroes who stand on them and the placement to be remembered.
 * Callers ask a Check method first; HeroIn, HeroOut and SellHero then change the field through
 * CreateHero and ClearHero, which move the resources and emit the events. Once SendHeroToTower has
 * loaded the placement, changes to it go through Remember, which keeps one post per hero and one
 * hero per post. Guests are not remembered, and KeepPlaces restores entries of heroes who made
 * room for them.
 */
#include "battle/sim/posts.h"

#include <ranges>

#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/geometry.h"
#include "battle/sim/report.h"
#include "battle/sim/skills/modifiers.h"
#include "battle/sim/world.h"
#include "enums/battle.h"
#include "protocol/common.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/rules/heroes.h"
#include "tables/rules/waves.h"
#include "tables/static_data_center.h"

namespace game::battle {
namespace {

constexpr int32_t kHeroBornEffect = 4;
constexpr int32_t kHeroLevelUpEffect = 34;

// Marks with a negative id are hidden. In the first stages the guide counts on the level's own guard
// positions.
TowerCtrl MakeTower(const LevelPost& mark, const BattleSetup& setup) {
  TowerCtrl post{mark.id, mark.position, Flat(mark.point), mark.recommendHeroType, false, mark.id < 0, {}};
  post.isLocked = std::count(setup.lockedPosts.begin(), setup.lockedPosts.end(), mark.id) > 0;
  const bool guided = IsAmongFirstStages(setup.waveId, 3);
  for (const SavedGuard& guard : setup.guards) {
    if (guard.post == mark.id && !guided) post.guardPos = Flat(guard.position);
  }
  return post;
}

// Null without a heroBean or a skill row, and CheckFree then refuses the hero. His entry still
// stays in heroes_, whose indices must match those of setup.heroes.
Ptr<const HeroTemplateVO> UsableHeroRow(const HeroEntry& entry) {
  if (!entry.heroBean || !HeroSkillTemplateVODataCenter::GetTemplateVO(entry.heroBean->heroId, true))
    return nullptr;
  return StaticDataCenter::GetHeroTemplate(entry.heroBean->heroId);
}

}  // namespace

LevelTowerHero::LevelTowerHero(BattleWorld& world) : world_(world) {
  for (const LevelPost& mark : world.setup.level.posts) towers_.push_back(MakeTower(mark, world.setup));
  for (const HeroEntry& entry : world.setup.heroes) heroes_.emplace_back().heroTemp = UsableHeroRow(entry);
  called_back_.reserve(heroes_.size());
}

Ptr<const TowerCtrl> LevelTowerHero::GetTowerByTowerId(int32_t towerId) const {
  for (const TowerCtrl& post : towers_) {
    if (post.towerID == towerId) return &post;
  }
  return nullptr;
}

// Turns the read-only lookup into an index, to reach the same post for writing. The id must belong
// to a post.
TowerCtrl& LevelTowerHero::Tower(int32_t id) { return towers_[&*GetTowerByTowerId(id) - towers_.data()]; }

int32_t LevelTowerHero::HeroNumOnTower() const {
  int32_t sent = 0;
  for (size_t i = 0; i < heroes_.size(); ++i)
    sent += !heroes_[i].isFree() && !world_.setup.heroes[i].scripted;
  return sent;
}

bool LevelTowerHero::IsReachMaxPveCount() const { return HeroNumOnTower() >= world_.values.deployHeroMax; }

bool LevelTowerHero::CanSendInHero() const {
  for (size_t i = 0; i < heroes_.size(); ++i) {
    if (CheckHero(static_cast<int32_t>(i)) == Refusal::None) return true;
  }
  return false;
}

int32_t LevelTowerHero::DeployCost(int32_t hero) const {
  if (world_.setup.heroes[hero].scripted) return 0;
  return world_.modifiers->GetModifyValue(heroes_.at(hero).heroTemp->buildRes,
                                          PVEEffectType::PVEET_DeployCostCoin);
}

int32_t LevelTowerHero::CoolDownTicks(int32_t hero) const {
  // With readyAt at 300, step 240 leaves 60 ticks; a step already past leaves 0.
  return std::max(0, heroes_.at(hero).readyAt - world_.battleCounter);
}

std::optional<int32_t> LevelTowerHero::RecommendHero(int32_t recommendHeroType) const {
  for (size_t i = 0; i < heroes_.size(); ++i) {
    const TowerHeroData& hero = heroes_[i];
    if (!hero.heroTemp || !hero.isFree() || world_.setup.heroes[i].scripted) continue;
    if (HeroClassOf(hero.heroTemp->heroType) == recommendHeroType) return static_cast<int32_t>(i);
  }
  return std::nullopt;
}

Refusal LevelTowerHero::CheckFree(int32_t hero) const {
  // The cast turns a negative index into a huge one, so one comparison refuses both ends.
  if (static_cast<size_t>(hero) >= heroes_.size() || !heroes_[hero].heroTemp) return Refusal::NoSuchHero;
  if (heroes_[hero].isDead) return Refusal::HeroDead;
  return heroes_[hero].isFree() ? Refusal::None : Refusal::HeroOnPost;
}

Refusal LevelTowerHero::CheckHero(int32_t hero, Ptr<const TowerCtrl> post) const {
  if (post && post->isLockOrHide()) return Refusal::PostLocked;
  if (const Refusal refusal = CheckFree(hero); refusal != Refusal::None) return refusal;
  if (world_.setup.heroes[hero].scripted) return Refusal::NoSuchHero;
  if (CoolDownTicks(hero) > 0) return Refusal::HeroCoolingDown;
  const HeroAI* replaced = post ? post->myHero.Get() : nullptr;
  // Scripted heroes do not count towards the limit, so replacing one frees no place.
  const bool frees_a_place = replaced && !world_.setup.heroes[replaced->entry].scripted;
  if (!frees_a_place && IsReachMaxPveCount()) return Refusal::HeroLimit;
  const BattleValues& values = world_.values;
  int64_t purse = int64_t{values.heroRes} + (replaced ? replaced->GetHeroSellGold() : 0);
  // A maximum of 0 means none. With 90 in hand, a refund of 20 and a maximum of 100, the purse
  // stays at 90 and a hero who costs 95 is refused.
  if (values.heroResMax != 0 && purse > values.heroResMax)
    purse = values.heroRes;  // the refund would be lost
  return purse < DeployCost(hero) ? Refusal::NotEnoughRes : Refusal::None;
}

Refusal LevelTowerHero::CheckScripted(int32_t hero, const TowerCtrl& post) const {
  if (const Refusal refusal = CheckFree(hero); refusal != Refusal::None) return refusal;
  if (post.myHero) return Refusal::HeroOnPost;
  return world_.values.heroRes < DeployCost(hero) ? Refusal::NotEnoughRes : Refusal::None;
}

Refusal LevelTowerHero::CheckLevelUp(const HeroAI& hero) const {
  if (world_.values.banLevelUp) return Refusal::LevelUpBanned;
  if (!hero.IsAlive()) return Refusal::HeroDead;
  if (hero.isLevelUp) return Refusal::AlreadyLevelledUp;
  return world_.values.heroRes < hero.GetLevelUpRes() ? Refusal::NotEnoughRes : Refusal::None;
}

void LevelTowerHero::SendHeroToTower() {
  using enum BattleType;
  const BattleSetup& setup = world_.setup;
  const BattleType type = setup.battleType;
  // These fights begin with empty posts.
  if (type == ELITE_BATTLE || type == NEWNIGHTMARE_BATTLE || type == TEAMFIGHTING_BATTLE) return;
  if (EnumCollection::IsNightmare(&world_.waveData)) return;
  placement_ = setup.placement;
  // The other modes bring a line-up that ignores locked posts and the limit of heroes.
  const bool limited = type != DAILY_BATTLE && type != CLUB_BATTLE && type != WARHIGHEST_BATTLE;
  for (const TowerCtrl& post : towers_) {
    const auto spot = std::find_if(placement_.begin(), placement_.end(),
                                   [&](const Placement& entry) { return entry.coordId == post.towerID; });
    // A locked post is passed over, but its entry stays in the placement.
    if (spot == placement_.end() || (limited && post.isLockOrHide())) continue;
    const auto entry = std::find_if(setup.heroes.begin(), setup.heroes.end(), [&](const HeroEntry& hero) {
      return hero.xyKey == spot->key && !hero.isBorrowed && !hero.scripted;
    });
    // A missing hero yields the index heroes.size(), which CheckFree refuses in the modes without
    // limits.
    const auto hero = static_cast<int32_t>(entry - setup.heroes.begin());
    if (limited && (entry == setup.heroes.end() || IsReachMaxPveCount())) {
      // This erases from placement_ and so invalidates `spot`, which is looked up anew for each
      // post.
      Remember(post.towerID, std::nullopt);
    } else if (CheckScripted(hero, post) == Refusal::None) {
      CreateHero(post.towerID, hero, true);
    }
  }
}

void LevelTowerHero::HeroIn(int32_t post, int32_t hero) {
  // The old hero goes first, so that his refund can help to pay for the new one, as CheckHero
  // reckoned.
  ClearHero(Tower(post));
  CreateHero(post, hero, false);
  IsRemembered(hero) ? Remember(post, world_.setup.heroes[hero].xyKey) : KeepPlaces(post);
}

// Whoever has made room for a guest is there again in the next stage: the last ones who were called back, up
// to as many as there were. One who could still stand beside the guest was called back for good.
void LevelTowerHero::KeepPlaces(int32_t guests_post) {
  // Say three were remembered, and A and then B were called back. A guest on B's post restores B's
  // entry first; A's follows only if A could not be sent to an empty post now.
  for (const auto& [post, hero] : called_back_ | std::views::reverse) {
    const int64_t key = world_.setup.heroes[hero].xyKey;
    const bool is_replaced = std::ranges::any_of(
        placement_, [&](const Placement& entry) { return entry.coordId == post || entry.key == key; });
    const bool has_room = post != guests_post && CheckHero(hero) == Refusal::None;
    if (placement_.size() < most_ && !is_replaced && !has_room) Remember(post, key);
  }
}

void LevelTowerHero::CreateHero(int32_t post, int32_t hero, bool isAutoSend) {
  TowerCtrl& tower = Tower(post);
  const HeroTemplateVO& row = *heroes_[hero].heroTemp;
  HeroAI& actor = world_.CreateActor<HeroAI>(row.heroID);
  tower.myHero = heroes_[hero].actor = actor;
  // The modes that ignore locks can fill a locked post, which is open from then on.
  tower.isLocked = false;
  actor.Init(hero, tower);
  world_.ChangeRes(-DeployCost(hero));
  world_.Emit({.kind = EventKind::HeroSent, .actor = actor.Id(), .id = post, .value = isAutoSend});
  if (!world_.IsFormation() && !world_.IsFighting()) return;
  world_.PlaySound(actor.heroSkillTemp->chusheng);
  world_.effects->PlayEffectRelease(row.buildEffect > 0 ? row.buildEffect : kHeroBornEffect, tower.position);
}

void LevelTowerHero::ClearHero(TowerCtrl& post) {
  if (!post.myHero) return;
  HeroAI& hero = *post.myHero;
  // Whatever is needed from the hero must be read before DestroyActor. Nothing here empties the
  // handles in the post and in heroes_; isFree relies on their noticing that the actor is gone.
  heroes_[hero.entry].isDead = hero.actorInfo.curHp <= 0;
  const int32_t refund = hero.GetHeroSellGold();
  // ChangeRes may turn the refund down, and the event then reports 0.
  const bool paid = world_.ChangeRes(refund);
  world_.Emit(
      {.kind = EventKind::HeroLeft, .actor = hero.Id(), .id = post.towerID, .value = paid ? refund : 0});
  world_.DestroyActor(hero);
}

void LevelTowerHero::HeroOut(int32_t post) {
  const HeroAI* hero = Tower(post).myHero.Get();
  // Settled before ClearHero destroys the hero. A guest who leaves changes nothing in the
  // placement, where the entry for his post may belong to the hero he displaced.
  const bool leaves_hole = !hero || IsRemembered(hero->entry);
  if (hero && leaves_hole) {
    called_back_.push_back({post, hero->entry});
    // Counted while the leaving hero's own entry is still there, as the upper bound for
    // KeepPlaces.
    most_ = std::max(most_, placement_.size());
  }
  ClearHero(Tower(post));
  if (leaves_hole) Remember(post, std::nullopt);
}

void LevelTowerHero::SellHero(int32_t post) {
  if (world_.IsFighting()) {
    // Only a sale during the fight starts a cool-down, and it must be noted while the hero still
    // stands on the post.
    heroes_[Tower(post).myHero->entry].readyAt =
        world_.battleCounter + TicksOfMilliseconds(world_.constants.pveherocd);
  }
  ++world_.record->sellHeroNum;
  HeroOut(post);
}

void LevelTowerHero::HeroLevelUp(HeroAI& hero) {
  // Asked before LevelUp, so that the sum charged and the sum kept in paidForLevelUp agree.
  const int32_t cost = hero.GetLevelUpRes();
  world_.ChangeRes(-cost);
  hero.LevelUp();
  hero.paidForLevelUp = cost;
  world_.effects->PlayEffect(kHeroLevelUpEffect, hero, EffectPlayType::RELEASE);
  world_.Emit({.kind = EventKind::HeroLevelledUp, .actor = hero.Id(), .id = hero.towerID});
}

void LevelTowerHero::Remember(int32_t post, std::optional<int64_t> key) {
  if (EnumCollection::IsNightmare(&world_.waveData)) return;
  // Drops both the post's old hero and the hero's old post: with A on 1 and B on 2, remembering A
  // on 2 leaves just that entry. An empty key equals no entry's key, so then only the post is
  // cleared.
  std::erase_if(placement_,
                [&](const Placement& entry) { return entry.coordId == post || entry.key == key; });
  if (key) placement_.push_back({*key, post});
  placement_changed_ = true;
}

bool LevelTowerHero::IsRemembered(int32_t hero) const { return world_.setup.heroes[hero].xyKey != 0; }

void LevelTowerHero::ReduceRandomTower(int32_t count) {
  std::vector<TowerCtrl*> shown;
  for (TowerCtrl& post : towers_) {
    if (!post.isHidden) shown.push_back(&post);
  }
  // At least one shown post must remain, or nothing is taken away.
  if (count < 0 || static_cast<size_t>(count) >= shown.size()) {
    return LogError("A modifier takes away ", count, " of ", shown.size(), " posts");
  }
  // Each pick leaves the list, so no post is drawn twice. The pointers stay valid because towers_
  // does not grow after the constructor.
  for (; count > 0; --count) {
    const auto post = shown.begin() + world_.random.Int(0, static_cast<int32_t>(shown.size()));
    (*post)->isHidden = true;
    shown.erase(post);
  }
}

}  // namespace game::battle
