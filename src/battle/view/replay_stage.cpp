/*
 * Turns the state and events of a replay into frames. The constructor makes an actor for each hero
 * and pet; AfterTick then takes over the heroes' new positions, and Update places the figures
 * between the last two ticks. Draw paints what Update has left in the actors, so Update has to
 * come first. Show turns events into tips, hit marks and running effects. Effects and hit marks
 * are timed by the replay's own clock, so they slow down and speed up with the fight.
 */
#include "battle/view/replay_stage.h"

#include "battle/sim/effects/effect.h"
#include "battle/sim/tick.h"
#include "battle/view/boss_face.h"
#include "battle/view/hp_bars.h"
#include "battle/view/scenery.h"
#include "engine/scene/palette.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/images.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

namespace game::replay {
namespace {

using namespace battle;
using Stance = Fighter::Stance;

// Growing from 1 to 1.35 at 2.5 a second takes 0.14 seconds.
constexpr float kFighterScale = 1.35f, kGrowPerSecond = 2.5f, kFlashSeconds = 0.06f, kWobbleSeconds = 0.24f;
constexpr float kGrimaceSeconds = 0.8f;
constexpr float kTeleport = 60;  // a longer way in one tick is not shown as a movement
constexpr float kDarkenSeconds = 0.12f, kUsualEffectSeconds = 0.6f, kTrailPerSecond = 0.6f;
constexpr float kTotalBelow = 58;  // clears the counters at his feet
constexpr float kTipAbove = 30, kBarAbove = 10, kBarWidth = 96, kManaStep = 11;
constexpr float kPetHeight = 110, kUnknownHeight = 130, kDrawnHeight = 0.96f;

// The share lies in 0 to 1, and a maximum of zero gives 0 instead of a division by zero. Dividing
// as doubles keeps large hit points exact enough.
float PartOf(int64_t value, int64_t most) {
  return most > 0 ? std::clamp(static_cast<float>(static_cast<double>(value) / static_cast<double>(most)),
                               0.0f, 1.0f)
                  : 0;
}

// The id of a damage event carries flags. The pair is tested first, or a blocked crit would pass
// for a plain crit; the side matters only for a hit with neither flag.
battleTipsType TipOfDamage(const Event& event) {
  const bool is_crit = event.id & IS_CRIT, is_blocked = event.id & IS_BLOCK;
  if (is_crit && is_blocked) return battleTipsType::BlockedCrit;
  if (is_crit) return battleTipsType::Crit;
  if (is_blocked) return battleTipsType::Block;
  return event.who.side == Side::Left ? battleTipsType::Hurt : battleTipsType::Damage;
}

}  // namespace

// The results of the lookups are dropped here: they only get the loading going, and Update looks
// the models up again.
ReplayStage::ReplayStage(const Replay& replay, const LevelInfo& level, StageArt& art)
    : table(level.rules.screen), replay_(replay), level_(level), art_(art) {
  PreloadScenery(art, level);
  for (const std::string_view sprite : {"ui/plain", "ui/life_slot", "effects/ring"}) art.Find(sprite);
  // Room to start with, not a limit.
  running_.reserve(256);
  const auto add = [&](Place place, int32_t model, float height, Vec3 position) {
    Actor& actor = actors_.emplace_back();
    actor.place = place;
    actor.facing = place.side == Side::Left ? 1 : -1;
    actor.height = height;
    // Both ends are the same, so the first frames before a tick show no movement.
    actor.before = actor.now = position;
    art.FindModel(model);
  };
  for (const Side side : kBothSides) {
    for (const Fighter& hero : replay.Team(side)) {
      add(hero.place, hero.model, hero.height > 0 ? hero.height : kUnknownHeight, hero.position);
    }
    // An id of 0 means that the side has no pet, and then it gets no actor.
    if (const Pet& pet = replay.PetOf(side); pet.id != 0)
      add({side, kPet}, pet.model, kPetHeight, pet.position);
  }
}

// Null if nobody stands at the place. The pointer stays good because actors are added only in the
// constructor.
const ReplayStage::Actor* ReplayStage::Find(Place place) const {
  const auto found = std::ranges::find(actors_, place, &Actor::place);
  return found == actors_.end() ? nullptr : &*found;
}

const AnimationController& ReplayStage::AnimOf(const Actor& actor) const {
  return actor.place.index == kPet ? replay_.PetOf(actor.place.side).anim : replay_.At(actor.place).anim;
}

bool ReplayStage::IsFighting(const Actor& actor) const {
  if (actor.place.index == kPet) return false;
  const Stance stance = replay_.At(actor.place).stance;
  return stance == Stance::Duelling || stance == Stance::Helping;
}

// The first place on the right, in a record marked as a club boss fight.
bool ReplayStage::IsClubBoss(const Actor& actor) const {
  return replay_.Source().isClubBoss && actor.place.side == Side::Right && actor.place.index == 0;
}

// The figure is null while there is no art for the model, so a true result also allows callers to
// dereference it.
bool ReplayStage::IsShown(const Actor& actor) const {
  if (!actor.model.figure) return false;
  return actor.place.index == kPet ? replay_.PetOf(actor.place.side).isShown
                                   : replay_.At(actor.place).IsShown();
}

// Seconds of the replay at the drawn frame, not at the last tick. With 10 ticks done and between_
// at 0.25 it is 9.25 ticks.
float ReplayStage::Time() const {
  return (static_cast<float>(replay_.Ticks()) - (1 - between_)) * kTickSeconds;
}

// Follows the figure as drawn, with the interpolated position and the grown height. An unknown
// place gives the origin, and points without a case of their own are at the feet.
Vec3 ReplayStage::PointOf(Place place, EffectPoint point) const {
  const Actor* actor = Find(place);
  if (!actor) return {};
  switch (point) {
    case EffectPoint::Head: return actor->position + Vec3(0, actor->height, 0);
    case EffectPoint::Hand:
    case EffectPoint::Center:
    case EffectPoint::Weapon: return actor->position + Vec3(0, actor->height / 2, 0);
    default: return actor->position;
  }
}

Vec2 ReplayStage::HeadOf(Place place) const {
  return table.ToStage(PointOf(place, EffectPoint::Head)) + Vec2{0, kTipAbove};
}

// A skill's total stands below the caster, over whom his own losses are counted. Nobody strikes a pet.
void ReplayStage::ShowTip(battleTipsType type, Place place, int64_t value) {
  const bool is_below = type == battleTipsType::SkillTotal && place.index != kPet;
  const Vec2 feet = table.ToStage(PointOf(place, EffectPoint::Ground)) - Vec2{0, kTotalBelow};
  tips.Show(type, is_below ? feet : HeadOf(place), value);
}

void ReplayStage::Show(const Event& event) {
  using Tip = battleTipsType;
  switch (event.kind) {
    case EventKind::Damage: {
      // A hit during the wobble does not restart it, or quick blows would hold the figure at its
      // beginning. As hitAt starts at -1, a hit at time 0 already counts.
      if (const Actor* actor = Find(event.who); actor && Time() - actor->hitAt > kWobbleSeconds) {
        // Find gives a const actor, so its index is used to reach the one that can be changed.
        actors_[actor - actors_.data()].hitAt = Time();
      }
      // The two parts are told apart: a hit that the shield took whole has a value of 0 and shows
      // only the shield's tip.
      if (event.value != 0) ShowTip(TipOfDamage(event), event.who, event.value);
      if (event.shield != 0) ShowTip(Tip::Shield, event.who, event.shield);
      return;
    }
    case EventKind::Cure: return ShowTip(Tip::Cure, event.who, event.value);
    case EventKind::Dodge: return ShowTip(Tip::Dodge, event.who, 0);
    case EventKind::SkillTotal: return ShowTip(Tip::SkillTotal, event.who, event.value);
    case EventKind::Effect:
    case EventKind::Shot:
    case EventKind::SceneEffect: return Play(event);
    default: return;
  }
}

// The meaning of the event's value depends on its kind: a play type for an effect, the flight in
// milliseconds for a shot. Without a row or a sprite nothing starts.
void ReplayStage::Play(const Event& event) {
  const auto row = EffectTemplateVODataCenter::GetTemplateVO(event.id, true);
  if (!row) return;
  const bool is_shot = event.kind == EventKind::Shot, is_weather = event.kind == EventKind::SceneEffect;
  // For a shot or weather this is no real play type, and the next lines replace it.
  EffectPlayType type{static_cast<int32_t>(event.value)};
  if (is_shot) type = EffectPlayType::FLIGHT;
  if (is_weather) type = EffectPlayType::RELEASE;
  const EffectRole role = RoleOf(*row, type);
  if (role.asset.empty()) return;
  Running& effect = running_.emplace_back();
  // The table's scale is an addition to the natural size, so 0 leaves it and 0.5 gives 1.5.
  // Without a time of its own the effect lasts 0.6 seconds. The running number differs for each
  // effect and seeds the weather.
  effect.sight = {.sprite = role.asset,
                  .duration = role.seconds > 0 ? role.seconds : kUsualEffectSeconds,
                  .scale = 1 + role.scale.x,
                  .isPlaced = type == EffectPlayType::PLACEMENT,
                  .isHit = type == EffectPlayType::HITDAMAGE || type == EffectPlayType::HITCURE,
                  .isAtHead = role.point == EffectPoint::Head,
                  .number = ++last_number_};
  // This point is the mark by which Update keeps an effect and DrawEffects draws it as weather.
  effect.point = is_weather ? EffectPoint::Skymy : role.point;
  effect.offset = role.offset;
  effect.who = event.who;
  effect.target = event.other;
  effect.began = Time();
  // A flight above 0 is what marks a shot later on, so even a value of 0 gives it one tick. A
  // value of 450 gives 0.45 seconds.
  effect.flight = is_shot ? std::max(static_cast<float>(event.value) / 1000, kTickSeconds) : 0;
}

void ReplayStage::AfterTick() {
  for (Actor& actor : actors_) {
    // Pets keep the position from the constructor.
    if (actor.place.index == kPet) continue;
    const Fighter& hero = replay_.At(actor.place);
    // A hero who moved 30 is drawn on his way; one who moved 80 appears at the new place at once,
    // since both ends become equal.
    actor.before = Distance(actor.now, hero.position) < kTeleport ? actor.now : hero.position;
    actor.now = hero.position;
    const float wanted = IsFighting(actor) || IsClubBoss(actor) ? kFighterScale : 1;
    const float step = kGrowPerSecond * kTickSeconds;
    // Clamping the goal around the present scale moves it by one step at most and never past the
    // goal.
    actor.scale = std::clamp(wanted, actor.scale - step, actor.scale + step);
    // The trailing part sinks at 0.6 a second until it meets the real one: after a blow from full
    // to 0.4 it takes a second. A cure lifts it at once.
    actor.trailingHp =
        std::max(actor.trailingHp - kTrailPerSecond * kTickSeconds, PartOf(hero.hp, hero.maxHp));
  }
}

void ReplayStage::Update(float realSeconds, float gameSeconds, float between) {
  // Set first, because Time() reads it further down.
  between_ = between;
  for (Actor& actor : actors_) {
    const bool is_pet = actor.place.index == kPet;
    // Asked for on each frame, so a model that changes during the replay is followed.
    actor.model =
        art_.FindModel(is_pet ? replay_.PetOf(actor.place.side).model : replay_.At(actor.place).model);
    if (!is_pet) actor.held = art_.FindModel(replay_.At(actor.place).entry.artifactModel).figure;
    actor.position = Lerp(actor.before, actor.now, between);
    const float own = is_pet ? kPetHeight : replay_.At(actor.place).height;
    // The scale is part of the height, so points at the head and the bars rise as a fighter grows.
    actor.height = (own > 0 ? own : kUnknownHeight) * kDrawnHeight * actor.scale;
    actor.Fit(table);
  }
  tips.Update(realSeconds, gameSeconds);
  // Real seconds, so the screen darkens and clears in 0.12 seconds whatever the speed of the
  // replay.
  const float darkening = replay_.InCastSkillScreenEffect() ? realSeconds : -realSeconds;
  darkness_ = std::clamp(darkness_ + darkening / kDarkenSeconds, 0.0f, 1.0f);
  // A shot ends when its flight does, whatever its sprite's duration. Weather is never removed.
  std::erase_if(running_, [&](const Running& effect) {
    const float lasts = effect.flight > 0 ? effect.flight : effect.sight.duration;
    return effect.point != EffectPoint::Skymy && Time() - effect.began >= lasts;
  });
}

// Painted from back to front. Bars and tips come last, so neither the light nor the darkening
// covers them.
void ReplayStage::Draw(Painter& painter, const Rect& view) {
  // The last value is how far the frame lies behind the last tick, by which DrawFigure winds the
  // clips back.
  StagePen pen = {painter, art_, table, view, Time(), (1 - between_) * kTickSeconds};
  DrawGround(pen, level_);
  DrawEffects(pen, EffectPass::Ground);
  for (const Actor& actor : actors_) DrawBase(pen, actor);
  DrawStanding(pen);
  for (const EffectPass pass : {EffectPass::Glow, EffectPass::Air}) DrawEffects(pen, pass);
  DrawLight(pen);
  if (darkness_ > 0) {
    // The shade covers all that was painted so far, so the fighters and the upper effects are
    // painted a second time above it.
    pen.Fill("ui/plain", pen.view, kShade.WithAlpha(0.55f * darkness_));
    for (const Actor& actor : actors_) {
      if (!IsFighting(actor) || !IsShown(actor)) continue;
      DrawBase(pen, actor);
      DrawFigure(pen, actor);
    }
    for (const EffectPass pass : {EffectPass::Glow, EffectPass::Air}) DrawEffects(pen, pass);
  }
  for (const Actor& actor : actors_) DrawBars(pen, actor);
  tips.Draw(pen);
}

void ReplayStage::DrawStanding(StagePen& pen) {
  // The order is kept between frames only as storage; without clearing, the last frame's items
  // would be drawn again.
  order_.Clear();
  for (int32_t i = 0; i < std::ssize(actors_); ++i) {
    const Actor& actor = actors_[i];
    // Decorations share the list with the actors so that both are sorted together by depth. The
    // check also guards the figure's texture.
    if (IsShown(actor)) order_.Add({i, actor.position.z, actor.model.figure->texture.Get(), actor.box});
  }
  AddDecorations(order_, pen, level_.decorationList);
  for (const BatchOrder::Item& item : order_.Sort()) {
    if (item.index >= 0) {
      DrawFigure(pen, actors_[item.index]);
    } else {
      // A decoration is stored as the complement of its index, which is negative: -1 is decoration
      // 0, -2 is decoration 1.
      DrawDecoration(pen, level_.decorationList[~item.index]);
    }
  }
}

// Pets, the fallen and heroes without a table row have no base.
void ReplayStage::DrawBase(StagePen& pen, const Actor& actor) const {
  if (!IsShown(actor) || actor.place.index == kPet) return;
  const Fighter& hero = replay_.At(actor.place);
  if (hero.row && !hero.isFallen) DrawPaperBase(pen, BaseOfQuality(hero.row->star), actor, 1);
}

void ReplayStage::DrawFigure(StagePen& pen, const Actor& actor) const {
  const AnimationController::State& clip = AnimOf(actor).Current();
  // Each place runs 0.37 seconds ahead of the one before, so that a team does not move in step.
  const float own_time = pen.time + static_cast<float>(actor.place.index) * 0.37f;
  PaperLook look;
  // The clip stands at the last tick and is wound back to the frame: time 0.5 at speed 2 with a
  // lag of 0.02 gives 0.46. A clip that has just begun would fall below zero, hence the limit.
  look.pose = PoseOf(clip, std::max(clip.time - pen.lag * clip.speed, 0.0f), own_time);
  look.flashes = pen.time - actor.hitAt < kFlashSeconds;
  // The lean fades evenly with the time since the hit: its strength is 6 at first, 3 after 0.12
  // seconds and 0 at the end.
  if (const float since = pen.time - actor.hitAt; since < kWobbleSeconds) {
    look.pose.limbs.lean += 6 * (1 - since / kWobbleSeconds) * Swing(0.25f + 1.5f * since / kWobbleSeconds);
  }
  DrawPaper(pen, paper_, actor, look);
  const AtlasSprite* face = FaceOf(actor);
  if (!face) return;
  PaperFigure mask = actor;  // as large as the figure, on which it lies
  mask.model = {face};
  // The figure below has already drawn the held thing and the shadow. The rest of the look stays,
  // so the face flashes and leans along with it.
  mask.held = nullptr;
  look.hasShadow = false;
  DrawPaper(pen, paper_, mask, look);
}

// The face depends on the clip and on a hit in the last 0.8 seconds. A texture number of 0 or less
// means none.
const AtlasSprite* ReplayStage::FaceOf(const Actor& actor) const {
  if (actor.place.index == kPet) return nullptr;
  const int32_t texture = FaceFor(replay_.At(actor.place).entry.faces, AnimOf(actor).Current().type,
                                  Time() - actor.hitAt < kGrimaceSeconds);
  const auto row = texture > 0 ? TextureDataDataCenter::GetTemplateVO(texture, true) : nullptr;
  // Sprites are named without the file's extension; a name without a dot is used whole.
  return row ? art_.Find(row->textureName.substr(0, row->textureName.rfind('.'))) : nullptr;
}

void ReplayStage::DrawEffects(StagePen& pen, EffectPass pass) const {
  for (const Running& effect : running_) {
    // A copy, because age and place belong to this frame alone.
    EffectSight sight = effect.sight;
    sight.age = pen.time - effect.began;
    if (effect.flight > 0) {
      // Both ends are looked up anew, so a shot still arrives if its target walks on.
      const Vec3 from = PointOf(effect.who, EffectPoint::Hand),
                 to = PointOf(effect.target, EffectPoint::Center);
      sight.at = Lerp(from, to, std::clamp(sight.age / effect.flight, 0.0f, 1.0f));
      DrawFlight(pen, sight, (to - from).Unit(), pass);
      continue;
    }
    if (effect.point == EffectPoint::Skymy) {
      // Weather belongs to one pass only, or it would be painted in each of them.
      if (pass == EffectPass::Air) DrawWeather(pen, effect);
      continue;
    }
    sight.at = PointOf(effect.who, effect.point) + effect.offset;
    DrawEffect(pen, sight, pass);
  }
  for (const Actor& actor : actors_) {
    if (IsShown(actor) && actor.place.index != kPet) DrawBuffs(pen, actor, pass);
  }
}

// Something drifts down over the side's half for as long as the replay lasts.
void ReplayStage::DrawWeather(StagePen& pen, const Running& effect) const {
  constexpr int32_t kFlakes = 10;
  constexpr float kFallsPerSecond = 0.2f, kHeight = 240, kWidth = 26;
  const Rect& field = table.Field();
  const float left = effect.who.side == Side::Left ? field.x : field.Centre().x;
  const auto part_of = [](float value) { return value - std::floor(value); };
  for (int32_t i = 0; i < kFlakes; ++i) {
    // A fall takes five seconds, and the flakes start 0.37 of a fall apart.
    const float falls = (pen.time - effect.began) * kFallsPerSecond + static_cast<float>(i) * 0.37f;
    // The whole part of falls counts finished falls, so the seed changes only when a flake starts
    // again at the top, and it comes down elsewhere. For flake 0 of effect 1 the seed goes from 7
    // to 10, and its place across the half from about 0.33 to 0.18.
    const float part = part_of(falls),
                seed = static_cast<float>(i + effect.sight.number * 7) + std::floor(falls) * 3;
    const Vec3 at = {left + field.width / 2 * part_of(seed * 0.618f) + 30 * Swing(part), kHeight * (1 - part),
                     field.y + field.height * part_of(seed * 0.381f + 0.2f)};
    // Fades in over the first 0.18 of the fall and out over the last, so a flake never appears or
    // vanishes suddenly.
    pen.Stand(effect.sight.sprite, at, kWidth, Color().WithAlpha(std::min({part * 5, (1 - part) * 5, 0.9f})),
              60 * Swing(part * 2));
  }
}

void ReplayStage::DrawBuffs(StagePen& pen, const Actor& actor, EffectPass pass) const {
  const Fighter& hero = replay_.At(actor.place);
  if (hero.isFallen) return;
  // The age is the replay's clock, not the time since a start, so these effects go on as long as
  // their cause does. No id, no row or no sprite draws nothing.
  const auto surround = [&](int32_t id) {
    const auto effect = id > 0 ? EffectTemplateVODataCenter::GetTemplateVO(id, false) : nullptr;
    if (!effect) return;
    const EffectRole role = RoleOf(*effect, EffectPlayType::RELEASE);
    if (role.asset.empty()) return;
    DrawEffect(pen,
               {.sprite = role.asset,
                .at = PointOf(actor.place, role.point) + role.offset,
                .age = pen.time,
                .scale = 1 + role.scale.x,
                .isAtHead = role.point == EffectPoint::Head,
                .number = static_cast<uint32_t>(effect->effectID)},
               pass);
  };
  surround(hero.idle_effect);
  if (hero.entry.faces[0] > 0) {  // a boss with moods
    DrawEffect(pen,
               {.sprite = "effects/glow_warm",
                .at = PointOf(actor.place, EffectPoint::Center),
                .age = pen.time,
                .scale = 2},
               pass);
  }
  for (const Buff& buff : hero.buffs) {
    const auto row = SkillBuffTemplateVODataCenter::GetTemplateVO(buff.id, false);
    if (row) surround(row->showId);
  }
}

// Hit points, with the shield over them, and a cell for each fifty points of mana.
void ReplayStage::DrawBars(StagePen& pen, const Actor& actor) const {
  constexpr int32_t kManaPerCell = 50;
  if (!IsShown(actor) || !IsFighting(actor) || replay_.IsOver()) return;
  const Fighter& hero = replay_.At(actor.place);
  // Helpers are drawn as large as duellists but have no bars.
  if (hero.isFallen || hero.stance != Stance::Duelling || IsClubBoss(actor)) return;
  Vec2 at = table.ToStage(PointOf(actor.place, EffectPoint::Head)) + Vec2{0, kBarAbove};
  // Keeps the bar of a tall figure on the screen.
  at.y = std::min(at.y, pen.Ceiling());
  const std::string_view fill = actor.place.side == Side::Left ? "ui/life_hero" : "ui/life_monster";
  // What a lowered maximum has taken stays empty, as on his card; what a raised one adds is gold.
  const float kept = hero.maxHp < hero.originHp ? PartOf(hero.maxHp, hero.originHp) : 1;
  // With an original 1000, a maximum of 800 and 400 left, kept is 0.8 and the bar is filled to
  // 0.4. The trailing part is a share of the present maximum too, so it is scaled alike.
  DrawBar(pen, {fill, kBarWidth}, at, kept * PartOf(hero.hp, hero.maxHp), kept * actor.trailingHp);
  if (hero.maxHp > hero.originHp) {
    // A maximum raised from 1000 to 1250 colours a fifth of the inner width, measured from the
    // right end.
    const float width = (kBarWidth - 4) * PartOf(hero.maxHp - hero.originHp, hero.maxHp);
    pen.Fill("ui/plain", {at.x + kBarWidth / 2 - 2 - width, at.y - 2.5f, width, 5},
             palette::kGold.WithAlpha(0.5f));
  }
  if (hero.shield > 0) {
    // A shield above its recorded maximum fills the strip, and a maximum of 0 does not hide it.
    const float width = (kBarWidth - 4) * PartOf(hero.shield, std::max(hero.maxShield, hero.shield));
    pen.Fill("ui/plain", {at.x - kBarWidth / 2 + 2, at.y + 1, width, 3}, Color::Hex(0xA9D8FF, 0.9f));
  }
  // Whole cells only: a maximum of 120 gives two.
  const int32_t cells = StaticDataCenter::GetConstVO()->mpMax / kManaPerCell;
  for (int32_t i = 0; i < cells; ++i) {
    // Centres the row on the bar: four cells lie at -16.5, -5.5, 5.5 and 16.5.
    const float x = at.x + kManaStep * (static_cast<float>(i) - static_cast<float>(cells - 1) / 2);
    const bool lit = hero.mp >= (i + 1) * kManaPerCell;
    pen.Fill("ui/plain", Rect::Around({x, at.y - 9}, {kManaStep - 2, 4}),
             lit ? Color::Hex(0x57B5EF) : kShade);
  }
}

}  // namespace game::replay
