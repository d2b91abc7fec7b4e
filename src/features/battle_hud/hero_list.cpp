/*
 * Runs the row of hero cards from which the player fills posts. Init orders the heroes and gives
 * each card an index into the setup's hero list; Refresh then updates every card from the
 * simulation and the selected post. A tap or a drag checks the hero with CheckSendable, and both
 * end in SendHero, which gives the command. The cards change nothing in the simulation themselves:
 * the next Refresh shows the outcome.
 */
#include <algorithm>

#include "battle/sim/posts.h"
#include "battle/sim/skills/modifiers.h"
#include "core/kx_debug.h"
#include "data/items/item_helpers.h"
#include "engine/scene/palette.h"
#include "features/battle_hud/hud_part.h"
#include "features/guide/public/mount_point.h"
#include "protocol/shown_skin.h"
#include "shell/guide.h"
#include "shell/texts.h"
#include "shell/toast.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rules/heroes.h"
#include "widgets/heroes/hero_portrait.h"
#include "widgets/pictures/texture_ctrl.h"

namespace game::battle_hud {
namespace {

constexpr int32_t kMostBorrowed = 4;  // heroes on the field
constexpr float kCardLift = 12, kCardSink = -4;
constexpr int32_t kFirstCardMountPoint = 5011;

// Counts the borrowed heroes that are not free; the setup and the posts list heroes under the same
// index. With four of them out a fifth borrowed hero is held back, while the player's own heroes
// always pass.
bool ExceedsBorrowLimit(const BattleWorld& world, int32_t hero) {
  int32_t borrowed = 0;
  for (size_t i = 0; i < world.setup.heroes.size(); ++i)
    borrowed += world.setup.heroes[i].isBorrowed && !world.posts->Heroes()[i].isFree();
  return world.setup.heroes[hero].isBorrowed && borrowed >= kMostBorrowed;
}

// Returns whether the hero could go to an empty post, and tells the player if not.
bool CheckSendable(int32_t hero) {
  const BattleWorld& world = Fight().Sim().World();
  // The simulation's refusal comes first, so the player gets one reason, not two.
  const Refusal refusal = world.posts->CheckHero(hero);
  if (refusal != Refusal::None) {
    Explain(refusal);
    return false;
  }
  if (!ExceedsBorrowLimit(world, hero)) return true;
  Toast("hero_shousha_limit");
  return false;
}

void SendHero(int32_t hero, int32_t post) {
  if (Fight().Sim().World().posts->GetTowerByTowerId(post)->myHero) return Toast("hero_already_in");
  // The selection goes only when the command is accepted. After a refusal the post stays selected
  // for another try.
  if (Fight().Do({.kind = CommandKind::SendHero, .post = post, .hero = hero}) == Refusal::None)
    Fight().SelectPost(std::nullopt);
}

// It teaches the drag, so a tap must not do the job.
bool IsThirdHeroLesson() {
  constexpr int32_t kWave = 10102, kGroup = 360, kLastStep = 2;
  // Only OnClick asks this, so the drag keeps working during the lesson.
  const GuidePosition guide = GuidePort::Get().Position();
  return Fight().Sim().World().setup.waveId == kWave && guide.groupID == kGroup && guide.step <= kLastStep;
}

// Borrowed heroes first, then by stars and power.
std::vector<int32_t> CardOrder(const BattleWorld& world) {
  std::vector<int32_t> order;
  for (size_t i = 0; i < world.setup.heroes.size(); ++i) {
    // Heroes without a row and scripted ones get no card. The sort below reads the row and the
    // bean of all others without a check.
    if (world.posts->Heroes()[i].heroTemp && !world.setup.heroes[i].scripted)
      order.push_back(static_cast<int32_t>(i));
  }
  const auto key = [&](int32_t hero) {
    const battle::HeroEntry& entry = world.setup.heroes[hero];
    return std::pair(entry.isBorrowed, RankOf(*world.posts->Heroes()[hero].heroTemp, *entry.heroBean));
  };
  // Descending, so true comes before false and borrowed heroes lead; RankOf decides within each
  // group.
  std::stable_sort(order.begin(), order.end(), [&](int32_t a, int32_t b) { return key(a) > key(b); });
  return order;
}

// A hero who is not on the field. A tap sends it to the selected post, a drag to the post where it ends.
class UIHeroTowerOnItem : public Component, public PointerTarget, public guide::GuidedDrag {
 public:
  void SetData(const BattleWorld& world, int32_t hero) {
    hero_ = hero;
    const HeroTemplateVO& row = *world.posts->Heroes()[hero].heroTemp;
    const HeroAttributeBean& bean = *world.setup.heroes[hero].heroBean;
    face_->SetPortrait(row, &bean);
    // Cards are used again after a restart. Refresh only ever sets the grey of the fallen, so it
    // is taken back here.
    face_->SetGrey(false);
    face_->SetCampToJob(HeroClassOf(row.heroType));
    level_->SetText(TextOf("Level_Cell", bean.lv));
    guest_->SetActive(world.setup.heroes[hero].isBorrowed || bean.isTrial == 1);
    figure_->SetTexture(MUtils::GetDrawing(row.heroID, ShownSkin(bean)));
    // A drag begun in the old world must not go on in the new one.
    EndDrag();
  }

  void Refresh(const BattleWorld& world, bool post_waits, bool recommended) {
    const battle::LevelTowerHero& posts = *world.posts;
    const battle::TowerHeroData& data = posts.Heroes()[hero_];
    // Has to come before the card is hidden.
    if (!data.isFree()) LetGo();  // a hidden card does not hear the end of its drag
    node().SetActive(data.isFree());
    const bool sendable = posts.CheckHero(hero_) == Refusal::None;
    if (data.isDead) {
      face_->SetGrey(true);
    } else {
      face_->heroIcon->SetColor(ShadeOf(sendable));
      face_->starFrame->SetColor(ShadeOf(sendable));
    }
    fallen_->SetActive(data.isDead);
    price_->SetActive(!data.isDead);
    cost_text_.Show(*cost_, posts.DeployCost(hero_));
    cost_->SetColor(world.values.heroRes < posts.DeployCost(hero_) ? palette::kLackOnDark : palette::kOnDark);

    const int32_t wait = posts.CoolDownTicks(hero_);
    cover_->node().SetActive(wait > 0);
    // The cover is full when the wait begins and empties with it. The seconds beside it are
    // rounded up, so they never read 0 while the hero still waits.
    cover_->SetFillAmount(Ratio(wait, battle::TicksOfMilliseconds(world.constants.pveherocd)));
    wait_text_.Show(*wait_, WholeSeconds(static_cast<float>(wait) * battle::kTickSeconds));

    const bool offered = sendable && post_waits;
    chosen_->SetActive(offered);
    advised_->SetActive(offered && recommended);
    const float rise = offered ? kCardLift : 0;
    // A finger on the card wins over the offer: -4 while pressed, otherwise 12 when offered and 0
    // when not.
    const Vec3 lift{0, pressed_ ? kCardSink : rise, 0};
    if (!(body_->Position() == lift)) body_->SetPosition(lift);
  }

  bool CanBeDragged() const override {
    // Asks silently. The messages, and the limit on borrowed heroes, come with CheckSendable when
    // the drag starts.
    return Fight().Sim().World().posts->CheckHero(hero_) == Refusal::None;
  }
  int32_t Hero() const { return hero_; }
  // The visible figure is the only record of a drag; whatever hides it ends the drag.
  bool IsDragged() const { return figure_->node().IsActive(); }
  void EndDrag() {
    figure_->node().SetActive(false);
    pressed_ = false;
  }

  void OnPress(bool pressed) override { pressed_ = pressed; }

  void OnClick() override {
    if (IsThirdHeroLesson() || !CheckSendable(hero_)) return;
    const std::optional<int32_t> post = Fight().SelectedPost();
    post ? SendHero(hero_, *post) : Toast("BattleHud_ChoosePost");
  }

  void OnDragStart() override {
    if (!guide::MayDrag(node()) || !CheckSendable(hero_)) return;
    figure_->node().SetActive(true);
    // Puts the figure under the finger at once, not at the first movement. The argument is unused,
    // as OnDrag reads TouchPoint.
    OnDrag({});
  }

  // Over an empty post the figure snaps onto it, and shows how far the hero would reach.
  void OnDrag(Vec2) override {
    // The finger may still move after Interrupt or Refresh has ended the drag.
    if (!IsDragged()) return;
    const BattleWorld& world = Fight().Sim().World();
    const std::optional<int32_t> id = Fight().PostAt(TouchPoint());
    const auto post = id ? world.posts->GetTowerByTowerId(*id) : nullptr;
    const bool fits = post && !post->myHero && !post->isLockOrHide();
    MoveToScreen(figure_->node(), fits ? Fight().ToScreen(post->position) : TouchPoint());
    figure_->uiTexture().SetAlpha(fits ? 1 : 0.7f);
    if (!fits) return Fight().HideAim();
    const HeroTemplateVO& row = *world.posts->Heroes()[hero_].heroTemp;
    const int32_t range =
        world.modifiers->GetModifyValue(row.range, battle::PVEEffectType::PVEET_AttackRange);
    // The circle takes the larger of the modified attack range and the row's mobile value: 300 and
    // 350 give 350.
    Fight().ShowAim({.type = battle::ECircleType::HeroSkillRange,
                     .center = post->position,
                     .radius = static_cast<float>(std::max(range, row.mobile))});
  }

  void OnDragEnd() override {
    // False for a drag that never started or was cut short, so lifting the finger then sends
    // nobody.
    if (!LetGo()) return;
    const std::optional<int32_t> post = Fight().PostAt(TouchPoint());
    // Without a guided post the fallback equals the post itself and the drop passes. With one,
    // only a drop on that very post counts.
    if (post && guide::GuidedPost().value_or(*post) != *post)
      return KXDebug::LogNewGuide("BeginnersGuide not findTower or wron tower");
    if (post) SendHero(hero_, *post);
  }

 private:
  // Ends the drag together with its range circle and tells whether there was one. EndDrag alone
  // leaves the circle to the caller.
  bool LetGo() {
    if (!IsDragged()) return false;
    EndDrag();
    Fight().HideAim();
    return true;
  }

  Field<Node> body_{"body"};
  Field<HeroPortraitCtrl> face_{"heroPortrait"};
  Field<UILabel> level_{"level"};
  Field<Node> price_{"price"};
  Field<UILabel> cost_{"cost"};
  Field<UISprite> cover_{"heroBackCDSp"};
  Field<UILabel> wait_{"wait"};
  Field<Node> fallen_{"fallen"};
  Field<Node> guest_{"guest"};
  Field<Node> chosen_{"chosen"};
  Field<Node> advised_{"advised"};
  Field<UITextureCtrl> figure_{"DragModel"};

  int32_t hero_ = 0;  // in BattleSetup::heroes
  NumberText cost_text_, wait_text_;
  bool pressed_ = false;
};

// The cards of the heroes who can be sent to a post.
class UIBattleHeroList : public HudPart {
 public:
  void Init(const BattleWorld& world) override {
    // In the tutorial the order is empty, so count_ is 0 and no card shows.
    const std::vector<int32_t> order = IsTutorial(world) ? std::vector<int32_t>() : CardOrder(world);
    count_ = order.size();
    for (size_t i = 0; i < count_; ++i) cards_.At(i, sample_).SetData(world, order[i]);
    cards_.HideFrom(count_);
  }

  void Interrupt() override {
    for (const Ref<UIHeroTowerOnItem>& card : cards_) card->EndDrag();
  }

  void Refresh(const BattleWorld& world) override {
    const std::optional<int32_t> id = Fight().SelectedPost();
    const auto post = id ? world.posts->GetTowerByTowerId(*id) : nullptr;
    const bool waits = post && !post->myHero;
    // Empty when no free post is selected, and then equal to no card's hero.
    const auto recommended = waits ? world.posts->RecommendHero(post->recommendHeroType) : std::nullopt;
    // Only visible cards use up a number: if the second of three is hidden, the others get 5011
    // and 5012, and the hidden one 0.
    int32_t mount_point = kFirstCardMountPoint;
    for (size_t i = 0; i < count_; ++i) {
      UIHeroTowerOnItem& card = cards_.At(i, sample_);
      card.Refresh(world, waits, recommended == card.Hero());
      // The guide counts the cards that are shown.
      guide::BindUIObject(card.node(), card.node().IsActive() ? mount_point++ : 0);
    }
  }

 private:
  Field<UIHeroTowerOnItem> sample_{"heroTowerOnItem"};
  Copies<UIHeroTowerOnItem> cards_;
  size_t count_ = 0;
};

const ComponentClass<UIHeroTowerOnItem> kHeroCardClass;
const ComponentClass<UIBattleHeroList> kHeroListClass;

}  // namespace
}  // namespace game::battle_hud
