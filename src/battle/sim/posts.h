#pragma once

#include <cstdint>
#include <optional>
#include <span>
#include <vector>

#include "battle/sim/actors/hero.h"
#include "battle/sim/commands.h"
#include "battle/sim/setup.h"

namespace game::battle {

// A place beside the road for one hero.
struct TowerCtrl {
  int32_t towerID = 0;
  Vec3 position;
  Vec3 guardPos;  // where a melee hero sent here goes first
  int32_t recommendHeroType = 0;
  bool isLocked = false, isHidden = false;
  Handle<HeroAI> myHero;

  bool isLockOrHide() const { return isLocked || isHidden; }
};

// A hero of the setup as the battle knows it.
struct TowerHeroData {
  Ptr<const HeroTemplateVO> heroTemp;  // null where a row or the record is missing: it cannot be sent
  Handle<HeroAI> actor;                // while on a post
  bool isDead = false;
  int32_t readyAt = 0;  // the step of the fight from which a recalled hero may return

  bool isFree() const { return !actor; }
};

// Who stands on which post. Heroes are named by their index in BattleSetup::heroes.
class LevelTowerHero {
 public:
  explicit LevelTowerHero(BattleWorld& world);

  std::span<const TowerCtrl> Towers() const { return towers_; }
  std::span<const TowerHeroData> Heroes() const { return heroes_; }
  Ptr<const TowerCtrl> GetTowerByTowerId(int32_t towerId) const;
  int32_t HeroNumOnTower() const;  // without those whom the level sends
  bool IsReachMaxPveCount() const;
  bool CanSendInHero() const;              // some hero of the list could be sent to an empty post now
  int32_t DeployCost(int32_t hero) const;  // nothing for those whom the level sends
  int32_t CoolDownTicks(int32_t hero) const;
  std::optional<int32_t> RecommendHero(int32_t recommendHeroType) const;

  // The placement to remember; nightmare waves keep none.
  const std::vector<Placement>& CurrentPlacement() const { return placement_; }
  bool IsPlacementChanged() const { return placement_changed_; }

  // Whether the hero could go to an empty post, or in place of the one who stands on `post`.
  Refusal CheckHero(int32_t hero, Ptr<const TowerCtrl> post = nullptr) const;
  // For one whom the level or the remembered placement sends: no cool-down and no limit hold him back.
  Refusal CheckScripted(int32_t hero, const TowerCtrl& post) const;
  Refusal CheckLevelUp(const HeroAI& hero) const;

  // These expect that their check has passed.
  void SendHeroToTower();  // fills the posts from the remembered placement
  void HeroIn(int32_t post, int32_t hero);
  void CreateHero(int32_t post, int32_t hero, bool isAutoSend);
  void HeroOut(int32_t post);
  void SellHero(int32_t post);
  void HeroLevelUp(HeroAI& hero);
  void ReduceRandomTower(int32_t count);

 private:
  struct CalledBack {
    int32_t post, hero;
  };

  TowerCtrl& Tower(int32_t id);
  Refusal CheckFree(int32_t hero) const;
  void ClearHero(TowerCtrl& post);
  void KeepPlaces(int32_t guests_post);
  void Remember(int32_t post, std::optional<int64_t> key);
  bool IsRemembered(int32_t hero) const;  // not a guest, for whom the player's own heroes keep their posts

  BattleWorld& world_;
  std::vector<TowerCtrl> towers_;
  std::vector<TowerHeroData> heroes_;
  std::vector<Placement> placement_;
  std::vector<CalledBack> called_back_;  // of the player's own
  size_t most_ = 0;                      // of them who were there when one was called back
  bool placement_changed_ = false;
};

}  // namespace game::battle
