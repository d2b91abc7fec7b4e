#include <cmath>
#include <vector>

#include "battle/sim/posts.h"
#include "data/club/club_battle_data_center.h"
#include "data/heroes/hero_queries.h"
#include "data/lists.h"
#include "data/pvp/fight.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "engine/ui/markup.h"
#include "enums/battle.h"
#include "features/battle_hud/hud_part.h"
#include "protocol/war.h"
#include "shell/audio_manager.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "widgets/buttons/button3.h"

namespace game::battle_hud {
namespace {

constexpr Vec2 kMenuMargin{150, 60};
constexpr Vec2 kTitleMargin{30, 140};  // clear of the top bar
constexpr float kMenuRise = 62;        // above the hero's head
constexpr float kMenuDrop = 72;        // below its feet, where there is no room above
constexpr float kNameDrop = 50;        // below the feet of a hero without room above
constexpr Vec2 kNameRoom{100, 32};     // from one name to the next
constexpr float kTopBarHeight = 90;
constexpr float kNewRangeSeconds = 2;
constexpr float kTotalSeconds = 1.5f, kTotalDrop = 34;  // of the number that tells what a skill has done
constexpr Vec2 kTotalReach{120, 42};                    // from its centre to that of a badge beside it
constexpr Vec2 kBadgeOffset{-50, -10};

bool CanLevelUpNow(const BattleWorld& world, const battle::HeroAI& hero) {
  return hero.heroKey > 0 && world.posts->CheckLevelUp(hero) == Refusal::None && !hero.CannotAttack();
}

// A melee hero walks about, so its menu keeps clear of both its post and its guard position.
Vec2 MenuPlace(const battle::HeroAI& hero) {
  Vec3 back = hero.towerPos, front = hero.isMelee ? hero.guardPosition : back;
  if (back.z < front.z) std::swap(back, front);
  const Vec2 above = Fight().ToScreen(back + Vec3(0, hero.actorHeight, 0)) + Vec2{0, kMenuRise};
  const bool fits = KeepOnScreen(above, {0, kTopBarHeight + kMenuMargin.y}).y >= above.y;
  return KeepOnScreen(fits ? above : Fight().ToScreen(front) - Vec2{0, kMenuDrop}, kMenuMargin);
}

// A hero whom a friend or another member of the club has lent goes by the lender's name.
std::string TitleOf(const BattleWorld& world, const battle::HeroAI& hero) {
  if (CurrentFight().type == BattleType::CLUB_BATTLE)
    return EscapeMarkup(ClubBattleDataCenter::GetHeroRoleName(hero.playerKey));
  const auto lent = world.setup.heroes[hero.entry].isBorrowed
                        ? FirstWhere(HeroQueries::GetHeroHelpList(),
                                     [&](const auto& help) { return help->rolekey == hero.playerKey; })
                        : nullptr;
  return lent ? EscapeMarkup(lent->roleName) : TextOf(hero.actorInfo.name);
}

// Over a hero: a badge while it can be promoted, which makes room for a skill's total; otherwise its name
// during the deployment, unless a menu is open.
class UIHeroTitle : public Component {
 public:
  // Nodes wake when they are first shown, which need not be in the middle of the fight.
  void Wake() {
    node().SetActive(true);
    badge_->SetActive(true);
    named_ = kNobody;
  }

  // `names` are the places of those that are shown already.
  void Follow(const BattleWorld& world, const battle::TowerCtrl& post, std::optional<Vec2> total,
              std::vector<Vec2>& names) {
    const battle::HeroAI* hero = post.myHero.Get();
    node().SetActive(hero && hero->IsAlive() && Fight().SelectedPost() != post.towerID && !IsTutorial(world));
    if (!node().IsActive()) return;
    post_ = post.towerID;
    if (std::exchange(named_, hero->entry) != hero->entry) name_->SetText(TitleOf(world, *hero));
    const bool promotable = CanLevelUpNow(world, *hero);
    const Vec2 head = Fight().ToScreen(hero->Head());
    Vec2 place = KeepOnScreen(head, kTitleMargin);
    const Vec2 gap = total ? place + kBadgeOffset - *total : kTotalReach;
    badge_->SetActive(promotable && (std::abs(gap.x) >= kTotalReach.x || std::abs(gap.y) >= kTotalReach.y));
    title_->SetActive(!promotable && IsDeploying(world) && !Fight().SelectedPost());
    if (promotable) badge_->SetScale(Breath(*this, 0.06f));
    if (!promotable && place.y < head.y) place = Fight().ToScreen(hero->position) - Vec2{0, kNameDrop};
    if (title_->IsActive()) {
      for (const Vec2 other : names) {
        const Vec2 gap = place - other;
        if (std::abs(gap.x) < kNameRoom.x && std::abs(gap.y) < kNameRoom.y)
          place.x = other.x + std::copysign(kNameRoom.x, gap.x);
      }
      names.push_back(place);
    }
    MoveToScreen(node(), place);
  }

  void OnBadgeClick() { Fight().SelectPost(post_); }

 private:
  Field<Node> title_{"spriteFrame"};
  Field<UILabel> name_{"labelName"};
  Field<Node> badge_{"heroLevelUpTipObj"};
  static constexpr int32_t kNobody = -1;
  int32_t named_ = kNobody;  // in BattleSetup::heroes
  int32_t post_ = 0;
};

// The menu of the selected hero: promote, move its guard, recall.
class BattleOperation : public HudPart {
 public:
  void Init(const BattleWorld& world) override {
    Interrupt();
    total_left_ = 0;
    if (const size_t posts = world.posts->Towers().size()) titles_.At(posts - 1, title_);
    for (const Ref<UIHeroTitle>& title : titles_) title->Wake();
    titles_.HideFrom(0);
    names_.reserve(world.posts->Towers().size());
  }

  void OnPostSelected(const BattleWorld& world, std::optional<int32_t> id) override {
    Interrupt();
    new_range_left_ = 0;
    const auto post = id && !IsTutorial(world) ? world.posts->GetTowerByTowerId(*id) : nullptr;
    if (!post || !post->myHero) return;
    const bool is_lent = post->myHero->heroKey < 1;  // by the story, which alone commands such a hero
    if (is_lent) return Fight().SelectPost(std::nullopt);
    hero_ = post->myHero;
    appear_.Start();
  }

  void OnBattleEvent(const BattleWorld&, const battle::Event& event) override {
    if (event.kind == EventKind::HeroLevelledUp) AudioMgr::PlaySound(AudioMgr::LEVELUP_INBATTLE);
    if (event.kind == EventKind::SkillTotalDamage) {
      total_at_ = event.position;
      total_left_ = kTotalSeconds;
    }
  }

  void Interrupt() override {
    hero_ = nullptr;
    guard_hint_->SetActive(false);
  }

  void Refresh(const BattleWorld& world) override {
    std::optional<Vec2> total;
    if (total_left_ > 0) total = Fight().ToScreen(total_at_) - Vec2{0, kTotalDrop};
    total_left_ -= this->world().Clock().delta;
    size_t index = 0;
    names_.clear();
    for (const battle::TowerCtrl& post : world.posts->Towers())
      titles_.At(index++, title_).Follow(world, post, total, names_);
    if (new_range_left_ > 0 && (new_range_left_ -= this->world().Clock().delta) <= 0)
      Fight().SelectPost(std::nullopt);
    menu_->SetActive(hero_ && hero_->IsAlive());
    if (menu_->IsActive()) ShowOperation(world, *hero_);
    // The guard follows a tap only while the player can see whom it moves.
    Fight().PickGuardPosition(menu_->IsActive() || guard_hint_->IsActive());
  }

  void OnHeroLevelUp() {
    if (!hero_ || Fight().Do({.kind = CommandKind::LevelUpHero, .post = hero_->towerID}) != Refusal::None)
      return;
    // The post stays selected for a moment, to show how far the hero reaches now.
    hero_ = nullptr;
    new_range_left_ = kNewRangeSeconds;
  }

  void OnHeroSell() {
    if (!BeginnersGuideLogic::IsPlayerFree()) return Toast("Battle_RecallLater");
    if (hero_ && Fight().Do({.kind = CommandKind::SellHero, .post = hero_->towerID}) == Refusal::None)
      Fight().SelectPost(std::nullopt);
  }

  void OnSetGuardPos() {
    Interrupt();
    guard_hint_->SetActive(true);
  }

 private:
  void ShowOperation(const BattleWorld& world, const battle::HeroAI& hero) {
    MoveToScreen(*menu_, MenuPlace(hero));
    appear_.Apply(*menu_, -0.3f);

    const Refusal refusal = world.posts->CheckLevelUp(hero);
    level_up_->node().SetActive(refusal != Refusal::LevelUpBanned);
    level_up_->SetState(refusal == Refusal::None);
    price_->SetActive(!hero.isLevelUp);
    cost_text_.Show(*cost_, hero.GetLevelUpRes());
    cost_->SetColor(refusal == Refusal::NotEnoughRes ? palette::kLackOnDark : palette::kOnDark);
    guard_->SetActive(hero.isMelee);
    sell_->SetState(BeginnersGuideLogic::IsPlayerFree());
    refund_text_.Show(*refund_, "+{0}", hero.GetHeroSellGold());
  }

  Field<Node> menu_{"followCam"};
  Field<UIButton3> level_up_{"heroLevelUp"};
  Field<Node> price_{"levelUpPrice"};
  Field<UILabel> cost_{"labelLevelUp"};
  Field<Node> guard_{"heroSetGuardPos"};
  Field<Node> guard_hint_{"guardHint"};  // until the next tap
  Field<UIButton3> sell_{"heroSell"};
  Field<UILabel> refund_{"labelSellGold"};
  Field<UIHeroTitle> title_{"heroTitle"};

  Copies<UIHeroTitle> titles_;  // one for each post
  std::vector<Vec2> names_;
  battle::Handle<battle::HeroAI> hero_;
  NumberText cost_text_, refund_text_;
  Bump appear_;
  Vec3 total_at_;
  float new_range_left_ = 0, total_left_ = 0;
};

const ComponentClass<UIHeroTitle, &UIHeroTitle::OnBadgeClick> kHeroTitleClass;
const ComponentClass<BattleOperation, &BattleOperation::OnHeroLevelUp, &BattleOperation::OnHeroSell,
                     &BattleOperation::OnSetGuardPos>
    kOperationClass;

}  // namespace
}  // namespace game::battle_hud
