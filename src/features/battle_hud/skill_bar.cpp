/*
 * Runs the skill buttons of the heroes on the field: a tap shows a tip, a drag aims, and letting
 * go casts. Buttons pass their input on to the bar, which holds the one drag that they all share.
 * The bar's Refresh first rebuilds the list of heroes if needed, then drops an aim that lost its
 * hero, and only then draws buttons, mark and tip. The mark and the cast both come from
 * CurrentAim, so what is shown is what is ordered.
 */
#include <algorithm>

#include "battle/sim/actors/hero.h"
#include "battle/sim/paths/pathfinding_center.h"
#include "battle/sim/posts.h"
#include "battle/sim/skills/skill_holder.h"
#include "engine/draw/screen.h"
#include "engine/scene/palette.h"
#include "engine/scene/world.h"
#include "features/battle_hud/skill_aim.h"
#include "features/battle_hud/skill_tip.h"
#include "features/guide/public/mount_point.h"
#include "shell/audio_manager.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rules/shares.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/pictures/image_ctrl.h"

namespace game::battle_hud {
namespace {

using HeroHandle = battle::Handle<battle::HeroAI>;

constexpr int32_t kReadySound = 300027;
constexpr float kSkillTipSeconds = 6;
constexpr float kAimingLift = 14, kPressedSink = -4;
constexpr float kLessonReach = 1 / 6.f;           // of the screen's height, around what a lesson points at
constexpr int32_t kSkillMountPoints = 5'000'000;  // and the hero's id, since places change

// Null if the hero has no first skill or that skill no first stage. ResetSkillUI admits only
// heroes with a row, which is why the code further down uses skill1 and the row without a check.
Ptr<const SkillTargetTemplateVO> TargetRowOf(const battle::HeroAI& hero) {
  const Shared<battle::SkillManager>& skill = hero.skillAI->skill1;
  return skill && skill->stages[0] ? skill->stages[0]->skillTargetTemp : nullptr;
}

// The first match wins, so a dead hero shows the skull even if he was stunned as well.
std::string_view HindranceOf(const battle::HeroAI& hero) {
  if (!hero.IsAlive()) return "marks/skull";
  if (hero.dizzyFor > 0) return "marks/stun";
  return hero.CannotCastSkill() ? "marks/silenced" : "";
}

class BattleSkillBar;

// The button of a hero's skill. A tap explains the skill, a drag aims it, and its end casts it.
class BattleUISkillCtrl : public Component, public PointerTarget, public guide::GuidedDrag {
 public:
  // Loads the pictures before anybody is sent, most of which come from the same atlases.
  void Prepare(const battle::HeroEntry& hero, Ptr<const HeroTemplateVO> row) {
    // Without a hero the button can neither be dragged nor explain anything until InitSkillCtrl
    // gives it one.
    myHero = nullptr;
    node().SetActive(true);
    if (const auto skill = ActiveSkillOf(hero)) icon_->SetImage(skill->iconId);
    if (row) face_->SetPortrait(*row, hero.heroBean.Get());
  }

  void InitSkillCtrl(battle::HeroAI& hero) {
    node().SetActive(true);
    myHero = hero;
    icon_->SetImage(hero.skillAI->skill1->skillTemp->iconId);
    face_->SetPortrait(*hero.heroTemp, &hero.GetHeroAttributeBean());
  }

  // Needs a living handle in myHero. The bar sees to that by calling this only for the heroes of
  // its list, after it has been rebuilt.
  void Refresh(const BattleWorld& world, bool aiming) {
    const battle::SkillManager& skill = *myHero->skillAI->skill1;
    const Refusal refusal = myHero->CheckActiveSkill();
    // Another hero's cast holds all skills for a moment only.
    const bool ready = refusal == Refusal::None || refusal == Refusal::ScreenEffect;
    // Sound and bump mark the change to ready, not the state, so they don't repeat with each
    // Refresh.
    if (ready && !was_ready_) {
      bump_.Start();
      PlayOnce(kReadySound);
    }
    was_ready_ = ready;
    bump_.Apply(*body_);
    glow_->SetActive(ready);
    if (ready) glow_->SetScale(Breath(*this, 0.03f));
    // A skill that is cooling down keeps the shade of a ready one, since the cover already shows
    // the wait. Other hindrances change it.
    icon_->SetColor(ShadeOf(ready || skill.CDTime > 0));

    // Mana is counted in ten-thousandths: a cost of 20000 shows 2, and 20001 shows 3, so the label
    // never promises less than is needed. The sum is made in 64 bits so that it can't overflow.
    cost_text_.Show(*cost_, (int64_t{skill.consumeMana()} + kWholeShare - 1) / kWholeShare);  // rounded up
    // Compares the exact amounts, so the colour may show a lack although the rounded figures look
    // equal.
    cost_->SetColor(world.CurrentMana() < skill.consumeMana() ? palette::kLackOnDark : palette::kOnDark);

    const std::string_view hindrance = HindranceOf(*myHero);
    hindrance_->SetSprite(hindrance);
    cover_->node().SetActive(skill.CDTime > 0);
    cover_->SetFillAmount(Ratio(skill.CDTime, skill.skillCooldown));
    // The mark of a hindrance takes the place of the seconds.
    wait_->SetShown(hindrance.empty());
    wait_text_.Show(*wait_, WholeSeconds(skill.CDTime));

    const float press = pressed_ ? kPressedSink : 0;
    // Aiming outweighs pressing: the finger is still down during a drag, yet the button is lifted
    // and not sunk.
    const Vec3 lift{0, aiming ? kAimingLift : press, 0};
    if (!(body_->Position() == lift)) body_->SetPosition(lift);
  }

  void Clear() {
    myHero = nullptr;
    node().SetActive(false);
  }

  // Stricter than BeginAim, which lets a drag begin while another hero's cast holds the skills.
  bool CanBeDragged() const override { return myHero && myHero->CheckActiveSkill() == Refusal::None; }
  void OnPress(bool pressed) override { pressed_ = pressed; }
  // A button that is hidden while held may miss the release, and would come back sunk.
  void OnDisable() override { pressed_ = false; }
  void OnClick() override;
  void OnDragStart() override;
  void OnDrag(Vec2 delta) override;
  void OnDragEnd() override;

  HeroHandle myHero;

 private:
  // Defined at the end of the file, because BattleSkillBar is still incomplete here.
  BattleSkillBar& Bar() const;

  Field<Node> body_{"body"};
  Field<Node> glow_{"canCastEffect"};
  Field<UIImageCtrl> icon_{"imageIcon"};
  Field<HeroPortraitCtrl> face_{"heroPortrait"};
  Field<UISprite> cover_{"spriteCooldown"};
  Field<UILabel> wait_{"labelCoolddown"};
  Field<UILabel> cost_{"labelConstMP"};
  Field<UISprite> hindrance_{"blackDizz"};
  NumberText cost_text_, wait_text_;
  Bump bump_;
  bool was_ready_ = false, pressed_ = false;
};

// A button for each hero on the field who has an active skill. One finger aims at a time. A hero keeps his
// button for the whole fight, so that a drag goes on when others come and leave.
class BattleSkillBar : public HudPart {
 public:
  // Interrupt comes first, so that no drag of an earlier fight keeps a button or its slow motion.
  void Init(const BattleWorld& world) override {
    AudioMgr::LoadSound(kReadySound);
    Interrupt();
    selected_ = nullptr;
    stale_ = false;
    heroes_.clear();
    heroes_.reserve(world.setup.heroes.size());
    // The button's index is the hero's place in the setup, the same number that ButtonOf reads
    // from `entry`. The posts' list of heroes has to run in the same order.
    for (size_t i = 0; i < world.setup.heroes.size(); ++i)
      buttons_.At(i, sample_).Prepare(world.setup.heroes[i], world.posts->Heroes()[i].heroTemp);
    buttons_.HideFrom(0);
  }

  void OnBattleEvent(const BattleWorld& world, const battle::Event& event) override {
    using enum EventKind;
    // While heroes are being placed they come and go without the bar; the list is made once the
    // fight is on.
    if (event.kind == FightCalled || event.kind == HeroSent || event.kind == HeroLeft ||
        event.kind == HeroLevelledUp)
      stale_ = !IsDeploying(world);
  }

  void OnPostSelected(const BattleWorld&, std::optional<int32_t>) override { tip_left_ = 0; }

  void Interrupt() override {
    // Init and Refresh may get here without a fight or a drag, so the mark is hidden only if both
    // are there.
    if (aim_ && battle::RunningBattle::Get()) Fight().HideAim();
    aim_.reset();
    tip_left_ = 0;
    tip_->node().SetActive(false);
    cancel_zone_->node().SetActive(false);
  }

  // Dropping the drag also lets go of its slow motion, which a hidden bar would otherwise hold on
  // to.
  void OnDisable() override { aim_.reset(); }

  void Refresh(const BattleWorld& world) override {
    const auto gone = [](HeroHandle hero) { return !hero; };
    // The exchange stands on the left so that the flag is cleared in either case. A hero who is
    // gone must be sorted out before the loop below, which dereferences each handle.
    if (std::exchange(stale_, false) || std::any_of(heroes_.begin(), heroes_.end(), gone))
      ResetSkillUI(world);
    // Ends the drag if its hero is gone or its button now belongs to another.
    if (aim_ && !(aim_->hero && aim_->button->myHero == aim_->hero)) Interrupt();
    for (const HeroHandle hero : heroes_) {
      BattleUISkillCtrl& button = ButtonOf(*hero);
      button.Refresh(world, aim_ && aim_->button == Ref(&button));
    }
    if (aim_) ShowAim();
    tip_left_ = guide::GuidedGoal() ? 0 : tip_left_ - this->world().Clock().real_delta;  // or lies in the way
    tip_->node().SetActive(tip_left_ > 0 && selected_);
    if (tip_->node().IsActive()) tip_->ShowState(selected_->CheckActiveSkill());
  }

  void ToggleTip(const BattleUISkillCtrl& button) {
    if (aim_ || !button.myHero) return;
    // A second tap on the same hero closes the tip; a tap on another hero moves it there and
    // starts the time afresh.
    tip_left_ = tip_left_ > 0 && selected_ == button.myHero ? 0 : kSkillTipSeconds;
    selected_ = button.myHero;
    tip_->SetInfo(*selected_);
  }

  void BeginAim(BattleUISkillCtrl& button) {
    if (aim_ || !button.myHero) return;
    // A stunned hero gets words of his own; the other refusals are explained in the common way. A
    // cast that merely holds the screen doesn't stop the aiming.
    if (const Refusal refusal = button.myHero->CheckActiveSkill();
        refusal != Refusal::None && refusal != Refusal::ScreenEffect)
      return button.myHero->dizzyFor > 0 ? Toast("PVE_Dizzy_HeroSkill") : Explain(refusal);
    Fight().SelectPost(std::nullopt);
    const int32_t slow = Fight().Sim().World().constants.pveSkillSlowDown;
    // The touch's id is kept so that a second finger can neither move nor end this drag. A
    // slow-down of 0 in the constants means that the fight keeps its speed.
    aim_ = {&button, button.myHero, PointerEvents::Current().CurrentTouch()->id, TouchPoint(),
            slow > 0 ? Fight().SlowDown(Ratio(slow, kWholeShare)) : nullptr};
    tip_left_ = 0;
    // A lesson's cast can't be called off, so there the zone would mislead.
    cancel_zone_->node().SetActive(!guide::GuidedGoal());
  }

  void MoveAim(const BattleUISkillCtrl& button) {
    if (IsAiming(button)) aim_->finger = TouchPoint();
  }

  void PlaySkill(const BattleUISkillCtrl& button) {
    if (!IsAiming(button)) return;
    aim_->finger = TouchPoint();
    const HeroHandle hero = aim_->hero;
    // Hero and aim are taken out before Interrupt, which destroys the drag that CurrentAim reads.
    // Interrupt runs without an aim too, since a drag let go over the bar has to end as well.
    const std::optional<SkillAim> aim = hero ? CurrentAim() : std::nullopt;
    Interrupt();
    if (!aim) return;
    if (Fight().Do(aim->Order(hero->towerID)) == Refusal::SummonOffRoad)
      AudioMgr::PlaySound(AudioMgr::SOUND_CLICKFEED);
  }

 private:
  // The slow motion ends with the drag, however that ends.
  struct Drag {
    Ref<BattleUISkillCtrl> button;
    HeroHandle hero;
    int32_t touch;
    Vec2 finger;
    // Null without a slow-down. Whoever resets aim_ ends it, so no path needs to restore the speed
    // by hand.
    Shared<Record> slow_motion;
  };

  bool IsAiming(const BattleUISkillCtrl& button) const {
    return aim_ && &*aim_->button == &button && aim_->touch == PointerEvents::Current().CurrentTouch()->id;
  }

  // `entry` doesn't change with the order on screen, so a hero finds the same button after each
  // rebuild.
  BattleUISkillCtrl& ButtonOf(const battle::HeroAI& hero) { return buttons_.At(hero.entry, sample_); }

  // The places count from the right.
  void ResetSkillUI(const BattleWorld& world) {
    heroes_.clear();
    for (battle::ActorAIBase* actor : world.heroList) {
      battle::HeroAI* hero = actor->As<battle::HeroAI>();
      if (hero && TargetRowOf(*hero)) heroes_.push_back(hero);
    }
    const auto rank = [](HeroHandle hero) { return RankOf(*hero->heroTemp, hero->GetHeroAttributeBean()); };
    std::sort(heroes_.begin(), heroes_.end(), [&](HeroHandle a, HeroHandle b) { return rank(a) > rank(b); });
    // Clears the buttons of heroes who left or have no skill to aim. The list must be complete by
    // now.
    for (const Ref<BattleUISkillCtrl>& button : buttons_) {
      const auto is_his = [&](HeroHandle hero) { return &ButtonOf(*hero) == &*button; };
      if (std::none_of(heroes_.begin(), heroes_.end(), is_his)) button->Clear();
    }
    for (const HeroHandle hero : heroes_) {
      BattleUISkillCtrl& button = ButtonOf(*hero);
      button.InitSkillCtrl(*hero);
      // Each button goes to the front in turn, so the order is reversed: ranks 30, 20 and 10 end
      // up as siblings 10, 20, 30.
      button.node().SetSiblingIndex(0);
      guide::BindUIObject(button.node(), kSkillMountPoints + hero->heroTemp->heroID);
    }
  }

  // Down there is no field to aim at, only the cards, the mana and the skills.
  bool IsOverBar() const { return aim_->finger.y < ScreenBoxOf(*node().GetComponent<UIWidget>()).Top(); }

  // nullopt where letting go would cast nothing. A lesson's cast cannot be called off, nor wasted: whoever
  // lets go elsewhere hits what the lesson points at.
  std::optional<SkillAim> CurrentAim() const {
    const std::optional<Vec2> goal = guide::GuidedGoal();
    // On a screen 1080 high the reach is 180, so a finger 200 away from the goal counts as a miss.
    const bool misses = goal && (*goal - aim_->finger).Length() > kLessonReach * MainScreen().Size().y;
    // Outside a lesson `goal` is empty, so over the bar there is no place and nothing is cast. In
    // a lesson the goal steps in for a bad place, and a good one is kept.
    const std::optional<Vec2> place = IsOverBar() || misses ? goal : aim_->finger;
    const std::optional<Vec3> ground = place ? Fight().ToGround(*place) : std::nullopt;
    if (!ground) return std::nullopt;
    // The hero must still be there: Refresh and PlaySkill check that before they come here.
    const battle::HeroAI& hero = *aim_->hero;
    const battle::SkillManager& skill = *hero.skillAI->skill1;
    return SkillAim{.target = *TargetRowOf(hero),
                    .caster = hero.position,
                    .point = *ground,
                    .isHealSkill = skill.SkillDamage() < 1,
                    .forbidden = skill.IsSummon() && !hero.world.paths->IsPointInRoadArea(*ground)};
  }

  void ShowAim() {
    const std::optional<SkillAim> aim = CurrentAim();
    // No mark means that letting go now would cast nothing.
    aim ? Fight().ShowAim(aim->Mark()) : Fight().HideAim();
    cancel_zone_->SetAlpha(IsOverBar() ? 1 : 0.75f);
  }

  Field<BattleUISkillCtrl> sample_{"skill"};
  Field<SkillTipCtrl> tip_{"skillTip"};
  Field<UIWidget> cancel_zone_{"cancleSkillObj"};
  Copies<BattleUISkillCtrl> buttons_;
  // Highest rank first. A handle may turn null between two calls of Refresh, which then rebuilds
  // the list.
  std::vector<HeroHandle> heroes_;
  HeroHandle selected_;
  std::optional<Drag> aim_;
  float tip_left_ = 0;
  bool stale_ = false;
};

// Each button has to sit below a bar in the tree, since the result is used unchecked.
BattleSkillBar& BattleUISkillCtrl::Bar() const { return *node().GetComponentInParent<BattleSkillBar>(); }
void BattleUISkillCtrl::OnClick() { Bar().ToggleTip(*this); }
void BattleUISkillCtrl::OnDragStart() { Bar().BeginAim(*this); }
void BattleUISkillCtrl::OnDrag(Vec2) { Bar().MoveAim(*this); }
void BattleUISkillCtrl::OnDragEnd() { Bar().PlaySkill(*this); }

const ComponentClass<BattleUISkillCtrl> kSkillButtonClass;
const ComponentClass<BattleSkillBar> kSkillBarClass;

}  // namespace
}  // namespace game::battle_hud
