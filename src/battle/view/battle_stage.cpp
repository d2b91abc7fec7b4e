/*
 * Turns the events of a battle into short-lived pictures, and paints each frame from these and the
 * state of the simulation. Show takes one event and records what it calls for: a figure, tip, cue,
 * strike or crossing. Update ages the records and stores how far the frame lies between two ticks,
 * which Draw then uses for its clock. Cues run on real seconds, but strikes and crossings on game
 * seconds, so those two keep pace with the fight.
 */
#include "battle/view/battle_stage.h"

#include "battle/sim/battle.h"
#include "battle/sim/effects/effect_controller.h"
#include "battle/sim/posts.h"
#include "battle/sim/wave_spawn.h"
#include "battle/sim/world.h"
#include "battle/view/ground_marks.h"
#include "battle/view/hp_bars.h"
#include "battle/view/scenery.h"
#include "engine/draw/texture.h"
#include "enums/modes.h"
#include "tables/rows/heroes.h"
#include "tables/rows/skills.h"
#include "tables/rows/waves.h"

namespace game::battle {
namespace {

constexpr float kRefusalSeconds = 0.5f, kGuardFlagSeconds = 1, kHurtSeconds = 0.45f;
constexpr float kFadeInSeconds = 0.5f, kFadeOutSeconds = 0.1f, kDarkenSeconds = 0.12f;
constexpr float kStrikeSeconds = 0.4f, kCrossingSeconds = 0.6f;
constexpr float kTipAbove = 24;    // clears the health bar
constexpr float kTotalBelow = 34;  // leaves those who were hit in sight
constexpr Vec2 kHeroRing = {104, 104};
constexpr std::string_view kGuardFlag = "marks/flag";
constexpr size_t kMostCorners = 16384;  // of a usual frame

}  // namespace

// The table comes from the level's screen rules, and Preload needs the three references, so it
// runs in the body, once they are bound.
BattleStage::BattleStage(const Battle& battle, const LevelInfo& level, StageArt& art)
    : table(level.rules.screen), battle_(battle), level_(level), art_(art) {
  strikes_.reserve(32);
  Preload();
}

void BattleStage::Preload() {
  PreloadScenery(art_, level_);
  for (const std::string_view sprite :
       {"ui/plain", "bases/plus", "effects/ring", "marks/flag", "marks/glyph_arrow"})
    art_.Find(sprite);
  const BattleWorld& world = battle_.World();
  // Monsters of coming waves have no actor yet, so their models are found through the template
  // rows. An id without a row is passed over.
  for (const int32_t id : world.waveSpawn->GetMonsterIDs()) {
    if (const auto row = MonsterTemplateVODataCenter::GetTemplateVO(id, false)) art_.FindModel(row->model);
  }
  for (const TowerHeroData& hero : world.posts->Heroes()) {
    if (hero.heroTemp) art_.FindModel(hero.heroTemp->model);
  }
  for (const ActorList* list : {&world.heroList, &world.endPointList, &world.objectList}) {
    for (const ActorAIBase* actor : *list) art_.FindModel(actor->model);
  }
}

// The moment that the frame shows, which trails the simulation by up to one tick. With between_ at
// 0.25 it is three quarters of a tick before Now(); at 1 it is Now() itself.
float BattleStage::Time() const { return battle_.World().Now() - (1 - between_) * kTickSeconds; }

void BattleStage::Clear() {
  figures_.Clear();
  tips.HideTipObjects();
  aim.reset();
  strikes_.clear();
  crossings_.clear();
  refusal_ = guard_flag_ = end_point_hurt_ = opening_fade_ = {};
  caster_ = guard_walker_ = 0;
  darkness_ = 0;
}

// Places a tip over the head of the event's actor, or at the event's own position if the actor has
// no figure. A skill total belongs to no single actor, so it skips the search and goes below the
// position instead of above. Plain damage to a camp hero changes to the Hurt look; critical and
// blocked hits keep theirs.
void BattleStage::ShowTip(battleTipsType type, const Event& event, int64_t value) {
  const Figure* figure = type == battleTipsType::SkillTotal ? nullptr : figures_.Find(event.actor);
  const Vec3 at = figure ? figure->actor->position + Vec3(0, figure->height, 0) : event.position;
  if (type == battleTipsType::Damage && figure && figure->actor->isCampHero) type = battleTipsType::Hurt;
  const float above = type == battleTipsType::SkillTotal ? -kTotalBelow : kTipAbove;
  tips.Show(type, table.ToStage(at) + Vec2{0, above}, value);
}

void BattleStage::ShowHit(battleTipsType type, const Event& event) {
  // The hit is dated one tick back because Time() starts there when between_ is 0. Dated Now(), it
  // would lie ahead of the frames that lead up to this tick.
  figures_.Hit(event.actor, battle_.World().Now() - kTickSeconds);
  ShowTip(type, event, event.value);
}

// Marks the ground that a skill has struck. The caster's forward direction turns the area, so
// without a figure for the caster, or without a row, nothing is shown. Areas that fill the screen
// get no mark.
void BattleStage::ShowStruckArea(const Event& event) {
  const Figure* caster = figures_.Find(event.actor);
  const auto row = SkillTargetTemplateVODataCenter::GetTemplateVO(event.id, true);
  if (!caster || !row) return;
  const AimMark area = MarkOfArea(*row, event.position, caster->actor->forward);
  if (area.type == ECircleType::FullScreen) return;
  // The stages of one skill often reach the same ground at once.
  if (!strikes_.empty() && strikes_.back().left == kStrikeSeconds && strikes_.back().row == event.id) return;
  // A full `left` also tells the check above that no game time has passed since this strike was
  // added. Only Update lowers it, so the exact comparison of floats holds.
  strikes_.push_back({kStrikeSeconds, event.id, area, event.value == 1});
}

void BattleStage::Show(const Event& event) {
  using enum EventKind;
  using Tip = battleTipsType;
  switch (event.kind) {
    case ActorAdded:
      if (ActorAIBase* actor = battle_.World().FindActor(event.actor)) figures_.Add(*actor);
      return;
    case Damage: return ShowHit(Tip::Damage, event);
    case CritDamage: return ShowHit(Tip::Crit, event);
    case BlockedDamage: return ShowHit(Tip::Block, event);
    case Cure:
      // A cure that restored nothing leaves no tip, whereas Damage passes even a zero on.
      if (event.value != 0) ShowTip(Tip::Cure, event, event.value);
      return;
    case Dodge: return ShowTip(Tip::Dodge, event, 0);
    case CastInterrupted: return ShowTip(Tip::CastInterrupt, event, 0);
    case EarlyWaveReward: return ShowTip(Tip::Res, event, event.value);
    // The number shown for a box is the event's id, not its value.
    case BoxObtained: return ShowTip(Tip::Score, event, event.id);
    case SkillTotalDamage: return ShowTip(Tip::SkillTotal, event, event.value);
    case PortalOpened: crossings_.push_back({0, event.position}); return;
    case AreaStruck: return ShowStruckArea(event);
    case EndPointHurt:
      figures_.Hit(event.actor, battle_.World().Now() - kTickSeconds);
      end_point_hurt_ = {kHurtSeconds};
      // The value is negated to show a loss: 3 appears as -3.
      return ShowTip(Tip::Hurt, event, -event.value);
    case GuardMoved:
      guard_flag_ = {kGuardFlagSeconds, event.position};
      guard_walker_ = event.actor;
      return;
    // One cue covers both halves of the fade, 0.5 + 0.1 = 0.6 seconds; Draw tells them apart by
    // the time left.
    case OpeningFade: opening_fade_ = {kFadeInSeconds + kFadeOutSeconds}; return;
    case ScreenEffect: caster_ = event.actor; return;
    // The value of a refusal holds the kind of the refused command. Only the two kinds tested here
    // leave a cross at the event's position.
    case Refused:
      if (const auto command = static_cast<CommandKind>(event.value);
          command == CommandKind::MoveGuard || command == CommandKind::CastSkill) {
        refusal_ = {kRefusalSeconds, event.position};
      }
      return;
    default: return;
  }
}

// Moves all that is on show forward by one frame. The figures are placed first, with the same
// `between` that Time() will use in Draw, so actors and effects agree on the moment.
void BattleStage::Update(float realSeconds, float gameSeconds, float between) {
  between_ = between;
  figures_.Place(art_, table, between);
  tips.Update(realSeconds, gameSeconds);
  // Nothing stops a cue at zero. It goes on below, so those who read `left` must treat a negative
  // value as finished.
  for (Cue* cue : {&refusal_, &guard_flag_, &end_point_hurt_, &opening_fade_}) cue->left -= realSeconds;
  const Figure* walker = figures_.Find(guard_walker_);
  // While the guard walks, the flag is refilled after the countdown above, so its last second
  // begins when the guard halts.
  if (walker && walker->actor->IsMoving()) guard_flag_.left = kGuardFlagSeconds;
  for (Strike& strike : strikes_) strike.left -= gameSeconds;
  std::erase_if(strikes_, [](const Strike& strike) { return strike.left <= 0; });
  for (Crossing& crossing : crossings_) crossing.age += gameSeconds;
  std::erase_if(crossings_, [](const Crossing& crossing) { return crossing.age >= kCrossingSeconds; });
  post_rings_.Update(battle_.World(), realSeconds);
  // The shade follows the simulation's flag in small steps: 0.03 real seconds move it by a
  // quarter, and 0.12 seconds take it all the way. The clamp lets it turn back at once when the
  // flag changes.
  const float darkening = battle_.World().inCastSkillScreenEffect ? realSeconds : -realSeconds;
  darkness_ = std::clamp(darkness_ + darkening / kDarkenSeconds, 0.0f, 1.0f);
}

// Tests the boxes from the last Update, so a tap meets what the player sees. A smaller z is nearer
// to the front; at equal z the earlier figure wins. Null means that nobody fits.
ActorRef BattleStage::ActorAt(Vec2 point, bool (*wanted)(const ActorAIBase&), Vec2 room) const {
  const Figure* front = nullptr;
  for (const Figure& figure : figures_.All()) {
    if (!figure.actor || figure.actor->isHidden || !wanted(*figure.actor)) continue;
    // A figure's box has room for a weapon on either side.
    const float width = figure.actor->kind == ActorKind::Box ? 1 : 0.7f;
    // The room is added after the narrowing and is shared by both sides: a box 100 wide with a
    // room of 20 gives 100 * 0.7 + 20 = 90.
    const Rect body = Rect::Around(figure.box.Centre(), figure.box.Size() * Vec2{width, 1} + room);
    if (body.Contains(point) && (!front || figure.position.z < front->position.z)) front = &figure;
  }
  return front ? front->actor : nullptr;
}

// Paints from back to front, so the order of the calls decides what covers what. Ground and marks
// come first, then figures, glow and air effects, and health bars; the tips go above the shade and
// the red flash, and only the opening fade covers them.
void BattleStage::Draw(Painter& painter, const Rect& view) {
  StagePen pen = {painter, art_, table, view, Time(), (1 - between_) * kTickSeconds};
  // Sets room aside before the first quad, so that the list need not grow again and again. At four
  // corners each, 16384 corners are 4096 quads.
  pen.QuadsOf(Texture::White(), Material::Plain()).reserve(kMostCorners);
  DrawGround(pen, level_);
  DrawMarks(pen);
  DrawEffects(pen, EffectPass::Ground, false);
  DrawPortals(pen, battle_.World());
  DrawTrails(pen, battle_.World());
  post_rings_.Draw(pen, battle_.World(), selectedPost);
  DrawPosts(pen, battle_.World());
  figures_.DrawBases(pen);
  DrawPostSigns(pen, battle_.World());
  figures_.DrawStanding(pen, level_.decorationList);
  figures_.DrawHiddenHeroes(pen);
  for (const EffectPass pass : {EffectPass::Glow, EffectPass::Air}) {
    DrawEffects(pen, pass, false);
    DrawCrossings(pen, pass);
  }
  DrawLight(pen);
  DrawCues(pen);
  for (const Figure& figure : figures_.All()) DrawHpBars(pen, figure);
  // The shade covers all that was painted so far, up to 0.55 opaque. The cast's own effects, held
  // back by the passes above, and the caster are then painted on top.
  if (darkness_ > 0) {
    DrawCover(pen, kShade, 0.55f * darkness_);
    DrawEffects(pen, EffectPass::Ground, true);
    figures_.DrawAlone(pen, caster_);
    for (const EffectPass pass : {EffectPass::Glow, EffectPass::Air}) DrawEffects(pen, pass, true);
  }
  // The red flash starts at 0.3 and fades evenly: with 0.225 of its 0.45 seconds left, it is at
  // 0.15.
  DrawCover(pen, Color::Hex(0xCB4630), 0.3f * end_point_hurt_.left / kHurtSeconds);
  tips.Draw(pen);
  const float fade = opening_fade_.left;
  // The smaller term rules. At 0.6 seconds left the cover is clear, at 0.1 it is full, and at 0.05
  // it is half gone. So it closes for half a second and opens in a tenth.
  DrawCover(pen, kCream, std::min(fade / kFadeOutSeconds, 1 - (fade - kFadeOutSeconds) / kFadeInSeconds));
}

void BattleStage::DrawMarks(StagePen& pen) const {
  const auto post = selectedPost ? battle_.World().posts->GetTowerByTowerId(*selectedPost) : nullptr;
  if (post && post->myHero) {
    DrawAimMark(pen, RangeMarkOf(*post));
    // A melee hero may stand far from its post.
    const Figure* hero = figures_.Find(post->myHero.Id());
    if (hero && post->myHero->isMelee) pen.Lay("effects/ring_gold", hero->position, kHeroRing);
  }
  if (aim) DrawAimMark(pen, *aim);
  for (const Strike& strike : strikes_)
    DrawStruckArea(pen, strike.area, strike.helps, strike.left / kStrikeSeconds);
}

// While a cast darkens the screen, its own effects stay lit.
void BattleStage::DrawEffects(StagePen& pen, EffectPass pass, bool lit) const {
  battle_.World().effects->ForEachPlaying([&](const EffectData& effect) {
    // Without darkness the left side is false for each effect, so the unlit passes paint them all
    // and the lit ones none.
    if ((darkness_ > 0 && effect.isCastSkillEffect) == lit) DrawEffect(pen, figures_, effect, pass);
  });
}

void BattleStage::DrawCrossings(StagePen& pen, EffectPass pass) const {
  for (const Crossing& crossing : crossings_) {
    for (const std::string_view sprite : {"effects/burst_magic", "effects/spark_pink"}) {
      DrawEffect(pen,
                 {.sprite = sprite,
                  .at = crossing.at + Vec3(0, 24, 0),
                  .age = crossing.age,
                  .duration = kCrossingSeconds,
                  .scale = 1.6f},
                 pass);
    }
  }
}

void BattleStage::DrawCover(StagePen& pen, Color color, float alpha) const {
  // Held by a reference to a heap object, so it is made at the first use and not destroyed at
  // exit.
  static const auto& flat = *new Material("Flat");
  // Callers pass the plain result of their fade, which is negative once a cue has run out.
  if (alpha <= 0) return;
  Quads& quads = pen.QuadsOf(Texture::White(), flat);
  const Rect& all = pen.view;
  for (const Vec2 corner :
       {Vec2{all.x, all.y}, Vec2{all.x, all.Top()}, Vec2{all.Right(), all.Top()}, Vec2{all.Right(), all.y}})
    quads.push_back({Vec3(corner), {}, color.WithAlpha(std::min(alpha, 1.0f))});
}

void BattleStage::DrawCues(StagePen& pen) const {
  if (guard_flag_.left > 0) {
    // Four times the time left, capped at 1, keeps the flag opaque until its last quarter of a
    // second.
    pen.Stand(kGuardFlag, guard_flag_.at + Vec3(0, 26, 0), 60,
              Color().WithAlpha(std::min(guard_flag_.left * 4, 1.0f)));
  }
  if (refusal_.left <= 0) return;
  const float left = refusal_.left / kRefusalSeconds;
  // The cross shrinks from 80 to 60, fast at first: at half time it is 60 + 20 * 0.25 = 65. It
  // stays opaque until the last third.
  pen.Stand("marks/glyph_close", refusal_.at, 60 + 20 * left * left,
            Color::Hex(0xB02A1E, std::min(left * 3, 1.0f)));
}

}  // namespace game::battle
