/*
 * Lays marks over the battlefield: wave entrances, end points, locked posts, ready skills and the
 * name of a skill just cast. Init prepares copies of the sample nodes for a new world,
 * OnBattleEvent starts what a single event triggers, and Refresh reads the simulation anew each
 * frame. For entrances, end points and locked posts, Refresh fills copies from index 0 upwards and
 * hides the rest, so a copy belongs to no fixed place. Taps run the other way: an entrance starts
 * the fight or calls a wave through Fight(), and a tutorial button opens its panel.
 */
#include "battle/sim/actors/hero.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/skills/skill_holder.h"
#include "battle/sim/wave_spawn.h"
#include "engine/scene/world.h"
#include "features/battle_hud/posted_panel.h"
#include "panels/MonsterTutorial.h"
#include "shell/texts.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"
#include "tables/static_data_center.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::battle_hud {
namespace {

constexpr Vec2 kIndicatorMargin{70, 170};  // clear of the top and bottom bars
constexpr float kLowerTopBar = 60;         // of a fight than while heroes are placed
// Used twice: ShowSpawnEnemy merges entrances closer than this, and PointAt shows the arrow beyond
// it. It must stay above 64, the height at which a spawn indicator floats, or the arrow would show
// over an entrance in plain sight.
constexpr float kSameEntrance = 70;        // scene units
constexpr float kFarScale = 0.8f;
constexpr float SHOW_SKILL_NAME_DURATION = 2;
constexpr float kSkillIconGap = 34;

// Keeps a node on the screen, as close above a point of the scene as it can be. Its arrow shows only from
// afar.
void PointAt(Node& node, Node& arrow, Vec2 point, float above) {
  // Shifting the point and both margins by half the difference moves only the upper limit. In a
  // fight the height minus 30 is kept between 140 and the screen height minus 140; adding 30 again
  // gives 170 at the bottom, as before, and 110 at the top instead of 170.
  const Vec2 raised{0, IsDeploying(Fight().Sim().World()) ? 0 : kLowerTopBar / 2};
  const Vec2 wanted = point + Vec2{0, above};
  const Vec2 place = KeepOnScreen(wanted - raised, kIndicatorMargin - raised) + raised;
  const Vec2 way = point - place;
  MoveToScreen(node, place);
  // A place that differs from the wanted one was pushed in from the edge, so the node shrinks.
  node.SetScale(place == wanted ? 1 : kFarScale);
  arrow.SetActive(way.Length() > kSameEntrance);
  // The angle is counted from straight up: a target above gives 0, one to the right -90 degrees.
  if (arrow.IsActive()) arrow.SetAngles({0, 0, std::atan2(-way.x, way.y) / kDegrees});
}

// Where the next monsters will come. A tap calls them now.
class UIMonsterSpawnCtrl : public Component {
 public:
  void Show(const BattleWorld& world, Vec3 place) {
    const battle::WaveSpawn& waves = *world.waveSpawn;
    const bool waiting = world.IsFighting();
    entrance = place;
    node().SetActive(true);
    PointAt(node(), *arrow_, Fight().ToScreen(place), 64);  // leaves the fight at the entrance in sight
    body_->SetScale(Breath(*this, 0.04f));
    // The fill shrinks as the timer nears the interval's length. Before the fight there is no
    // countdown, so it is full.
    fill_->SetFillAmount(waiting ? 1 - Ratio(waves.Timer(), waves.IntervalLength()) : 1);
    // The index counts from 0, and past the last wave the number stays at the count: index 9 of 10
    // and index 10 both read 10/10.
    text_.Show(*label_, "{0}/{1}", std::min(waves.WaveIndex() + 1, waves.WaveCount()), waves.WaveCount());
  }

  void OnSpawnClick() {
    if (IsDeploying(Fight().Sim().World())) return CallFight();
    Fight().Do({.kind = CommandKind::CallNextWave, .point = entrance});
  }

  // Kept from the last Show for two readers: the tap sends it with the command, and ShowSpawnEnemy
  // compares further roads with it.
  Vec3 entrance;

 private:
  Field<Node> body_{"body"};
  Field<Node> arrow_{"transArrow"};
  Field<UISprite> fill_{"sprSpwanEnemyCD"};
  Field<UILabel> label_{"labelSpawnTime"};
  NumberText text_;
};

// The hearts that are left, at the end point that the monsters must not reach.
class UIEndPointSpawnCtrl : public Component {
 public:
  void Show(const battle::ActorAIBase& end_point) {
    node().SetActive(!Fight().SelectedPost());  // beside a hero's menu it looks like one of the prices
    PointAt(node(), *arrow_, Fight().ToScreen(end_point.position), -22);
    body_->SetScale(Breath(*this, 0.04f));
    text_.Show(*label_, end_point.world.values.heart);
  }

 private:
  Field<Node> body_{"body"};
  Field<Node> arrow_{"transArrow"};
  Field<UILabel> label_{"hpText"};
  NumberText text_;
};

// On a post that is still locked: the player's level with which it opens.
class UILockedPostCtrl : public Component {
 public:
  void Show(const battle::TowerCtrl& post) {
    node().SetActive(true);
    MoveToScreen(node(), Fight().ToScreen(post.position) - Vec2{0, 30});
    const int32_t level = StaticDataCenter::TowerLockedUntil(post.towerID);
    // A copy may stand for another post than in the last frame, so the level is compared each
    // time; the text is built only when it differs.
    if (std::exchange(level_, level) != level) label_->SetText(TextOf("Level_Short", level));
  }

 private:
  Field<UILabel> label_{"openLevel"};
  int32_t level_ = 0;
};

// At the feet of a hero whose skill can be cast.
class UIHeroSkillIcon : public Component {
 public:
  void SetSkill(const SkillTemplateVO& skill) {
    if (std::exchange(icon_id_, skill.iconId) != skill.iconId) icon_->SetImage(skill.iconId);
  }

  void Show(const battle::HeroAI& hero, Vec2 place) {
    node().SetActive(true);
    // Needs a hero with a first skill. ShowAllHeroSkillIcon calls this only after CheckActiveSkill
    // has refused nothing.
    SetSkill(*hero.skillAI->skill1->skillTemp);
    MoveToScreen(node(), place);
  }

 private:
  Field<UIImageCtrl> icon_{"skillIcon"};
  int32_t icon_id_ = 0;
};

// What the battle panel shows at places and actors of the field: where monsters come from and want to go, and
// the skills of the heroes.
class UIBattleDynamicPanel : public HudPart {
 public:
  void Init(const BattleWorld& world) override {
    // The handle points into the old world. Without a caster the name plate stays hidden, so the
    // rest of name_left_ does no harm.
    caster_ = nullptr;
    if (!world.setup.isRestart) introduced_ = {};
    for (const Ref<Node>& button : TutorialButtons()) button->SetActive(false);
    // Copies are requested here because Refresh must not allocate. The size itself serves as the
    // index, which also works for an empty list, where size minus one would wrap around.
    spawns_.At(world.paths->pathMarks().size(), spawn_);
    end_points_.At(world.endPointList.size(), end_point_);
    for (size_t i = 0; i < world.setup.heroes.size(); ++i) {
      if (const auto skill = ActiveSkillOf(world.setup.heroes[i])) icons_.At(i, icon_).SetSkill(*skill);
    }
    icons_.HideFrom(0);
    places_.reserve(world.setup.heroes.size());
  }

  void OnBattleEvent(const BattleWorld& world, const battle::Event& event) override {
    if (event.kind == EventKind::MonsterCreated) InitTutorialMonster(world, event.id);
    if (event.kind == EventKind::SkillCast && battle::SkillType(event.value) == battle::SkillType::Active)
      ShowSkillName(world.FindActor(event.actor), event.id);
  }

  void Refresh(const BattleWorld& world) override {
    ShowSpawnEnemy(world);
    size_t ends = 0;
    for (const battle::ActorAIBase* end : world.endPointList) {
      if (world.IsFighting() && !IsTutorial(world) && world.values.heart > 0)
        end_points_.At(ends++, end_point_).Show(*end);
    }
    // When the condition above fails, no copy was counted and this hides them all.
    end_points_.HideFrom(ends);
    size_t locked = 0;
    for (const battle::TowerCtrl& post : world.posts->Towers()) {
      if (post.isLocked && !post.isHidden && !post.myHero)
        locked_posts_.At(locked++, locked_post_).Show(post);
    }
    locked_posts_.HideFrom(locked);
    ShowAllHeroSkillIcon(world);
    // The parameter hides the component's own world(), hence "this".
    name_left_ -= this->world().Clock().delta;
    name_plate_->SetActive(caster_ && name_left_ > 0);
    if (!name_plate_->IsActive()) return;
    MoveToScreen(*name_plate_, KeepOnScreen(Fight().ToScreen(caster_->Head()) + Vec2{0, 52}, {120, 110}));
    name_bump_.Apply(*name_plate_);
  }

  void OnTutorialMonster(int32_t index) {
    // Marked by the tap, not when the button appears: a button that was ignored can come back
    // after a restart, one that was tapped cannot.
    introduced_.at(index) = true;
    Open(panels::MonsterTutorial, index, TutorialButtons().at(index));
  }

 private:
  std::array<Ref<Node>, 2> TutorialButtons() const { return {tutorial_, tutorial2_}; }

  // Roads that begin at the same place share an indicator.
  void ShowSpawnEnemy(const BattleWorld& world) {
    size_t count = 0;
    const bool waiting = IsDeploying(world) || (world.IsFighting() && world.waveSpawn->IsInInterval());
    for (const int32_t id : world.waveSpawn->ComingPaths()) {
      // A null path stands for "nothing to show": outside a waiting time and in the tutorial every
      // road is skipped, and HideFrom(0) clears the indicators.
      const auto path = waiting && !IsTutorial(world) ? world.paths->GetEnemyPathData(id) : nullptr;
      if (!path) continue;
      const Vec3 entrance = path->roadPoints.front();
      const auto same = [&](const auto& spawn) {
        return Distance(spawn->entrance, entrance) < kSameEntrance;
      };
      // Only the first count copies belong to this frame; later ones still hold entrances of
      // earlier frames. Roads are compared with shown entrances alone: at 0, 50 and 100 on a line,
      // 50 joins 0, but 100 gets its own indicator.
      if (std::none_of(spawns_.begin(), spawns_.begin() + count, same))
        spawns_.At(count++, spawn_).Show(world, entrance);
    }
    spawns_.HideFrom(count);
  }

  void ShowAllHeroSkillIcon(const BattleWorld& world) {
    const auto heroes = world.posts->Heroes();
    places_.clear();
    for (size_t i = 0; i < heroes.size(); ++i) {
      // The index is the hero's, not a running count, so each icon keeps its picture and is hidden
      // singly.
      UIHeroSkillIcon& icon = icons_.At(i, icon_);
      const battle::HeroAI* hero = heroes[i].actor.Get();
      if (!hero || hero->CheckActiveSkill() != Refusal::None) {
        icon.node().SetActive(false);
        continue;
      }
      Vec2 place = Fight().ToScreen(hero->position) + Vec2{30, 4};
      for (const Vec2 other : places_) {
        // One pass to the right, in the order of the heroes. With icons at 100 and 134 on one
        // height, a third at 105 moves to 134 and then, too close to the second, to 168.
        if ((other - place).Length() < kSkillIconGap) place.x = other.x + kSkillIconGap;
      }
      places_.push_back(place);
      icon.Show(*hero, place);
    }
  }

  void ShowSkillName(battle::ActorAIBase* caster, int32_t skillId) {
    // Each early return comes before any change, so a cast that is not shown leaves the current
    // name and its time alone. A cast that is shown replaces it.
    if (!caster || caster->kind != battle::ActorKind::Hero) return;
    const auto skill = StaticDataCenter::GetSkillTemplate(skillId);
    if (!skill || skill->nameId.empty()) return;
    name_->SetText(TextOf(skill->nameId));
    caster_ = caster;
    name_left_ = SHOW_SKILL_NAME_DURATION;
    name_bump_.Start();
  }

  void InitTutorialMonster(const BattleWorld& world, int32_t monsterID) {
    const std::span<const int32_t> ids = world.waveData.newMonsterID;
    // The list, introduced_ and the two buttons share an index. A list longer than two shows no
    // button at all, as it would reach past the arrays.
    if (monsterID < 1 || ids.size() > introduced_.size()) return;
    for (size_t i = 0; i < ids.size(); ++i) {
      if (ids[i] == monsterID && !introduced_[i]) TutorialButtons()[i]->SetActive(true);
    }
  }

  // These four are the samples handed to the Copies below.
  Field<UIMonsterSpawnCtrl> spawn_{"spawn"};
  Field<UIEndPointSpawnCtrl> end_point_{"endPoint"};
  Field<UILockedPostCtrl> locked_post_{"lockedPost"};
  Field<UIHeroSkillIcon> icon_{"heroSkillIcon"};
  Field<Node> name_plate_{"uiSkillName"};
  Field<UILabel> name_{"labelSkillName"};
  Field<Node> tutorial_{"tutorialMonsterBtn"};
  Field<Node> tutorial2_{"tutorialMonsterBtn2"};

  Copies<UIMonsterSpawnCtrl> spawns_;
  Copies<UIEndPointSpawnCtrl> end_points_;
  Copies<UILockedPostCtrl> locked_posts_;
  Copies<UIHeroSkillIcon> icons_;  // one for each hero of the team
  std::vector<Vec2> places_;       // of those that are shown
  battle::ActorRef caster_;
  float name_left_ = 0;
  Bump name_bump_;
  std::array<bool, 2> introduced_{};  // once in a fight, however often it is restarted
};

const ComponentClass<UIMonsterSpawnCtrl, &UIMonsterSpawnCtrl::OnSpawnClick> kSpawnClass;
const ComponentClass<UIEndPointSpawnCtrl> kEndPointClass;
const ComponentClass<UILockedPostCtrl> kLockedPostClass;
const ComponentClass<UIHeroSkillIcon> kSkillIconClass;
const ComponentClass<UIBattleDynamicPanel, &UIBattleDynamicPanel::OnTutorialMonster> kDynamicClass;

}  // namespace
}  // namespace game::battle_hud
