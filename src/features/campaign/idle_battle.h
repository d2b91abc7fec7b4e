#pragma once

#include <vector>

#include "data/heroes/hero_data.h"
#include "engine/base/random.h"
#include "engine/scene/component.h"
#include "engine/scene/field.h"
#include "widgets/pictures/texture_ctrl.h"
#include "widgets/stage/model.h"

namespace game {
struct EffectTemplateVO;
}

namespace game::campaign {

// At most three of the team: one who fights hand to hand in front, those who shoot at the back.
HeroList GetRandomHero(const HeroList& team, Random& dice);

// The idle team fends off its wave's monsters. It is only a show: heroes are never hurt, and monsters fall
// after one to three hits. The piece is `IdleBattle`.
class FbModelDisplayManager : public Component {
 public:
  Field<float> heroAttackCd{"heroAttackCd", 1};
  Field<float> monsterMoveSpeed{"monsterMoveSpeed", 60};
  Field<float> meleeHeroAttackRangeMultip{"meleeHeroAttackRangeMultip", 1.5f};
  Field<float> rangeHeroAttackRangeMultip{"rangeHeroAttackRangeMultip", 1};
  Field<float> monsterBornDelay{"monsterBornDelay", 1};

  void BeginBattle(int32_t waveId);  // nothing changes if that wave is shown already
  void Release();
  void OnUpdate() override;

 private:
  struct Monster {
    Ref<UIModel> model;
    int32_t hits_left = 0;
    float stunned = 0, falling = 0;  // seconds left
    bool on_field = false;
    bool IsAlive() const { return on_field && hits_left > 0; }
  };
  struct Hero {
    Ref<UIModel> model;
    Ref<UISprite> shot;  // a missile, or a beam
    Ptr<const EffectTemplateVO> effect;
    float range = 0;
    float key_time = 0;  // from the begin of an attack to its blow or shot
    int32_t sound = 0;
    float since_attack = 0;
    bool attacking = false, launched = true;
    size_t target = 0;
  };

  void ShowHeroModel(const HeroList& heroes);
  void ShowMonsterModel(Monster& monster);
  void Step(Monster& monster, float seconds);
  void Step(Hero& hero, float seconds);
  void Attack(Hero& hero);
  void Launch(Hero& hero);
  void EndAttack(Hero& hero);
  void StretchBeam(Hero& hero);
  void FlyShot(Hero& hero, float seconds);
  void Hit(const Hero& by);
  void PlayEffect(std::string_view sprite, Vec3 at);

  Field<UITextureCtrl> idleSceneBg{"idleSceneBg"};
  Field<std::vector<Ref<UIModel>>> heroModels{"heroModels"};
  Field<std::vector<Ref<Node>>> monsterOrigins{"monsterOrigins"};
  Field<Node> destination{"destination"};
  Field<Node> monsterSample{"monsterSample"};
  Field<Node> shotSample{"shotSample"};
  Field<UISprite> effectSample{"effectSample"};
  std::vector<Ref<UISprite>> effects_;  // hidden ones are free
  std::vector<Hero> heroes_;
  std::vector<Monster> monsters_;
  std::vector<int32_t> monster_models_;
  Random dice_;
  int32_t wave_ = 0;
  float next_monster_ = 0;
};

}  // namespace game::campaign
