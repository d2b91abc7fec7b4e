/*
 * Turns one recorded round of a duel into cues on a time line, then applies its hits as they land.
 * PlanRound settles who acts, then lays out a buff round, a skill or a run of attacks, with
 * PlanHit counting the hits in hits_left_. Land and TakeShare use that count as the divisor that
 * splits rest_ between the hits, so planning has to be complete before the first hit lands. Settle
 * closes the round by setting both duellists to the stated values. A hero who steps in for a
 * duellist stays in helper_ across rounds, until a round comes that does not name him.
 */
#include <algorithm>
#include <array>

#include "battle/replay/replay.h"
#include "battle/replay/show_effects.h"
#include "battle/sim/tick.h"
#include "tables/rows/base.h"
#include "tables/rows/heroes.h"
#include "tables/rows/pantheon.h"
#include "tables/rows/pvp.h"
#include "tables/rows/skills.h"
#include "tables/static_data_center.h"

// One round of a duel: an attack, a skill, or what the buffs do.
namespace game::replay {
namespace {

using battle::AniType;
using battle::EffectPlayType;

constexpr int32_t kMostAttacks = 10;  // that one round shows
constexpr float kSlowestShot = 200, kUsualShot = 2000;
constexpr float kAfterHit = 0.2f, kDispelSeconds = 1;
constexpr int32_t kHideEffect = 20, kAppearEffect = 21, kFlashEffect = 18, kHurtEffect = 10014;
constexpr int32_t kActiveEffect = 10012, kPassiveEffect = 10013;
constexpr int32_t kDodgeInAirfight = 38;
constexpr int32_t kShortRangeMark = 50, kLongRangeMark = 51;
constexpr int32_t kNoHelperSkill = 0, kHelpsFromAfar = 2, kHelpsFromPost = 3;  // in `helpPosition`
constexpr int32_t kActiveSkill = 1, kPassiveSkill = 2;                         // in `skillType`
constexpr int32_t kTargetsItself = 101;

// By the codes of the column `actType`.
AniType ClipOfSkill(int32_t actType) {
  using enum AniType;
  // An `actType` without a row here, such as 8, falls through to Idle, while 5 gives DuelSkill3.
  constexpr std::pair<int32_t, AniType> kClips[] = {
      {1, DuelSkill1}, {2, DuelSkill2},  {3, DuelSkill1},  {4, DuelSkill2}, {5, DuelSkill3},  {6, Skill3},
      {7, DuelCharge}, {9, DuelAttack1}, {10, DuelSkill2}, {11, Assist},    {12, DuelSkill4}, {13, Skill4}};
  for (const auto& [type, clip] : kClips) {
    if (type == actType) return clip;
  }
  return Idle;
}

// Equal parts of what is left, so that all of them make up the whole.
Outcome TakePart(Outcome& rest, int32_t parts) {
  // Dividing by the hits still to come lets the last one carry the remainder. A cure of 100 over
  // three hits gives 100 / 3 = 33, then 67 / 2 = 33, then 34 / 1 = 34. `parts` must be at least 1.
  const Outcome part = {
      .damage = rest.damage / parts, .cure = rest.cure / parts, .shieldDamage = rest.shieldDamage / parts};
  rest.damage -= part.damage;
  rest.cure -= part.cure;
  rest.shieldDamage -= part.shieldDamage;
  return part;
}

bool HasDispel(const Round& round) {
  return std::ranges::count(round.buffs, BuffChange::Dispel, &BuffChange::kind) > 0;
}

}  // namespace

void Replay::PlanRound() {
  const Round& round = *RoundAt(round_);
  // The same helper on the same side keeps his place between two rounds, so he does not vanish and
  // appear again.
  const bool helper_stays = helper_ && helper_->side == round.acting && round.helper == helper_->index;
  // This has to come before ActorOf, which treats a helper_ that is still set as the hero of this
  // round and skips his entrance.
  if (!helper_stays) SendHelperBack();
  Fighter& actor = ActorOf(round);
  Emit({EventKind::RoundBegan, actor.place, {}, round.number});
  Correct(round);
  StartBuffs(round);
  Foresee(round);
  // PlanHit counts up from here, so a count left over from the round before would make every share
  // too small.
  hits_left_ = 0;
  if (round.Is(IS_BUFF)) return PlanBuffRound(round);

  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  if (round.Is(IS_RESERHP)) ShowEffect(0, actor.place, constants.suckBloodEffect);
  if (round.Is(IS_DOUBLEHIT)) ShowEffect(0, actor.place, constants.doubleHitEffect);
  const auto skill =
      round.Is(IS_SKILL) ? SkillTemplateVODataCenter::GetTemplateVO(round.skillId, true) : nullptr;
  const auto aim = skill ? SkillTargetTemplateVODataCenter::GetTemplateVO(skill->targetId1, false) : nullptr;
  // Only a helper can be his own target here. PlanShot then lets nothing fly, while the hit still
  // falls on the duellists, because Land looks them up by side.
  const bool on_itself = helper_ && aim && aim->targetType == kTargetsItself;
  const Fighter& target = on_itself ? actor : DuellistOf(Other(round.acting));
  if (skill) {
    PlanSkill(round, actor, target, *skill);
  } else {
    PlanAttack(round, actor, target);
  }
  if (skill && HasDispel(round)) {
    // The dispel is shown after the skill, so its start is the length of the act so far, turned
    // from ticks into seconds, and the act is then kept going for kDispelSeconds more.
    const float end = static_cast<float>(act_length_) * battle::kTickSeconds;
    Play(end, actor.place, AniType::Hurt);
    Last(end + kDispelSeconds);
  }
}

// Both heroes only take what their buffs do.
void Replay::PlanBuffRound(const Round& round) {
  const Fighter& actor = DuellistOf(round.acting);
  // A single hit at once makes hits_left_ 1, so Land hands out the whole of rest_ in one go.
  // Effect 0 means that TakeShare shows no hit effect.
  PlanHit(0, actor, DuellistOf(Other(round.acting)), 0);
  // In a buff round `skillId` is looked up among the buff rows, not the skill rows.
  const auto row =
      round.skillId > 0 ? SkillBuffTemplateVODataCenter::GetTemplateVO(round.skillId, true) : nullptr;
  if (row) ShowEffect(0, actor.place, row->showEndId);
  if (!HasDispel(round)) return;
  Play(0, actor.place, AniType::Hurt);
  Last(kDispelSeconds);
}

void Replay::PlanHit(float seconds, const Fighter& actor, const Fighter& target, int32_t effect) {
  ++hits_left_;
  // The struck fighter goes first and the dealer second, which is why Land and TakeShare read the
  // dealer from `hit.other` and the effect from `hit.id`.
  Add(seconds, CueKind::Hit, {{}, target.place, actor.place, effect});
}

float Replay::PlanShot(float seconds, const Fighter& actor, const Fighter& target, int32_t effect) {
  const auto row = effect > 0 ? EffectTemplateVODataCenter::GetTemplateVO(effect, true) : nullptr;
  if (!row || &actor == &target) return 0;
  // An effect without a flight is placed on the target straight away, and the returned 0 lets the
  // hit land without delay.
  if (row->flight.empty()) {
    if (!row->placement.empty()) Tell(seconds, EffectOn(target.place, effect, EffectPlayType::PLACEMENT));
    return 0;
  }
  // A row's speed is raised to at least 200, and a row without one gets 2000. Over a distance of
  // 1000, a speed of 100 becomes 200 and the shot flies for 5 seconds, sent as 5000 milliseconds;
  // without a speed it takes 0.5 seconds.
  const float speed =
      row->flySpeed > 0 ? std::max(static_cast<float>(row->flySpeed), kSlowestShot) : kUsualShot;
  const float flies = Distance(actor.position, target.position) / speed;
  Tell(seconds, {EventKind::Shot, actor.place, target.place, effect, static_cast<int64_t>(flies * 1000)});
  return flies;
}

void Replay::PlanAttack(const Round& round, Fighter& actor, const Fighter& target) {
  using enum AniType;
  constexpr AniType kClips[] = {DuelAttack1, DuelAttack2, DuelAttack3};
  const auto skills = HeroSkillTemplateVODataCenter::GetTemplateVO(actor.entry.heroId, false);
  const std::array<int32_t, 3> shows =
      skills ? std::array{skills->attackSkillPVP1, skills->attackSkillPVP2, skills->attackSkillPVP3}
             : std::array<int32_t, 3>{};
  float start = 0;
  for (int32_t i = 0; i < std::min(round.attackCount, kMostAttacks); ++i) {
    const int32_t index = actor.attackIndex;
    // The next attack follows on only if it has a show, otherwise the row starts again at 0. With
    // shows for the first two the order is 0, 1, 0, 1. The index is kept in the fighter, so the
    // next round goes on where this one stopped.
    actor.attackIndex = index + 1 < std::ssize(shows) && shows[index + 1] > 0 ? index + 1 : 0;
    const float length = actor.anim.GetAnimTimeLen(kClips[index]);
    Play(start, actor.place, kClips[index]);
    const auto show =
        shows[index] > 0 ? PvpShowTemplateVODataCenter::GetTemplateVO(shows[index], true) : nullptr;
    std::vector<float> keys = show ? StaticDataCenter::GetFrameTime(show->keyFrame) : std::vector<float>();
    // Without key frames the attack still needs a hit, or its share of the damage would never be
    // dealt, so one is put at half of the clip.
    if (keys.empty()) keys = {length / 2};
    const int32_t effect = show ? EffectOfShow(actor, show->showID, show->effectId) : 0;
    ShowEffect(start, actor.place, effect);
    if (show) PlanSmoke(start, actor, *show);
    float end = start + length;
    for (const float key : keys) {
      // A key beyond the end of the clip is pulled back to its end.
      const float at = start + std::min(key, length);
      if (skills) Tell(at, {EventKind::Sound, {}, {}, skills->gongji});
      const float lands = at + PlanShot(at, actor, target, effect);
      PlanHit(lands, actor, target, effect);
      // A slow shot may land after the clip is over. The next attack waits for it and for
      // kAfterHit more: a clip of 1 second whose shot lands at 1.5 ends at 1.7.
      end = std::max(end, lands + kAfterHit);
    }
    start = end;
  }
  Last(start);
}

void Replay::PlanSkill(const Round& round, Fighter& actor, const Fighter& target,
                       const SkillTemplateVO& skill) {
  const bool fails = round.Is(IS_SKILL_FAIL), is_flashy = skill.isShowIcon != 1;
  const AniType clip = ClipOfSkill(skill.actType);
  const float length = actor.anim.GetAnimTimeLen(clip);
  Play(0, actor.place, clip);
  if (skill.helpPosition == kNoHelperSkill) {
    // Skill types above kPassiveSkill show neither of the two effects, though the cast itself is
    // still told.
    if (skill.skillType <= kPassiveSkill)
      ShowEffect(0, actor.place, skill.skillType == kActiveSkill ? kActiveEffect : kPassiveEffect);
    Tell(0, {EventKind::SkillCast, actor.place, {}, skill.skillId, fails, !is_flashy});
  }
  const auto show = PvpShowTemplateVODataCenter::GetTemplateVO(skill.skillId, false);
  int32_t effect = 0;
  if (show) effect = EffectOfShow(actor, skill.skillId, show->effectId);
  if (fails) effect = StaticDataCenter::GetConstVO()->suppressionSkillsEffect;
  float release = show ? StaticDataCenter::GetFrameTime(show->zhuangbilityFrame) : 0;
  const float dark = show ? StaticDataCenter::GetFrameTime(show->blackFrame) : 0;
  if (show) Tell(0, {EventKind::Sound, {}, {}, show->soundID});
  const auto row = effect > 0 ? EffectTemplateVODataCenter::GetTemplateVO(effect, true) : nullptr;
  if (fails) {
    if (row) Tell(dark, EffectOn(target.place, effect, EffectPlayType::PLACEMENT));
    // A failed skill plans no hit, so nothing is shared out and Settle alone brings in the stated
    // values.
    return Last(dark + kAfterHit);
  }
  if (show) PlanSmoke(0, actor, *show);
  // The statue's screen time moves `release` itself, so the effect, the darkening, the shot and
  // the hits below all wait for it.
  if (row) release += PlanStatue(release, actor, skill.skillId, row->screenType);
  if (row) ShowEffect(release, actor.place, effect);
  if (row && is_flashy) ShowEffect(release, actor.place, kFlashEffect);
  Add(release, CueKind::Darken, {});
  Add(release + dark, CueKind::Lighten, {});
  const float flies = PlanShot(release + dark, actor, target, effect);
  std::vector<float> keys = show ? StaticDataCenter::GetFrameTime(show->keyFrame) : std::vector<float>();
  // With a show but no keys, 0 makes the hit land as soon as the shot arrives; without a show it
  // falls at half of the clip.
  if (keys.empty()) keys = {show ? 0 : length / 2};
  float end = length;
  for (const float key : keys) {
    // No hit lands before the darkness has lifted and the shot has arrived. With release 0.5, dark
    // 1 and a flight of 0.5, a key at 1.2 moves to 2, while one at 2.5 stays.
    const float at = std::max(key, release + dark + flies);
    if (show) Tell(at, {EventKind::Sound, {}, {}, show->hitSoundID});
    PlanHit(at, actor, target, effect);
    // After the short one of the hit itself, which it takes the place of.
    if (show && show->shockType > 0) Tell(at, {EventKind::CameraShake, {}, {}, skill.skillId});
    end = std::max(end, at + kAfterHit);
  }
  Last(end);
}

// A statue's skill first shows on the whole screen. Returns for how long.
float Replay::PlanStatue(float seconds, const Fighter& actor, int32_t skill, int32_t screenType) {
  constexpr int32_t kOpening = 1, kRelease = 2;
  const auto row = screenType == kOpening || screenType == kRelease
                       ? statueConsTemplateVODataCenter::GetTemplateVO(1, true)
                       : nullptr;
  if (!row) return 0;
  // The chosen column serves twice, as a value of the event and as the source of the returned
  // time, so the delay matches what is shown.
  const int32_t shown = screenType == kOpening ? row->openingDisplayEffects : row->autoDisplayEffects;
  Tell(seconds, {EventKind::StatueSkill, actor.place, {}, skill, screenType, shown});
  return StaticDataCenter::GetTime(shown);
}

void Replay::PlanSmoke(float start, const Fighter& actor, const PvpShowTemplateVO& show) {
  const auto smoke = [&](int32_t frame, int32_t effect) {
    if (frame > 0) ShowEffect(start + StaticDataCenter::GetFrameTime(frame), actor.place, effect);
  };
  smoke(show.smokeFrame1, show.smokeEffectId1);
  smoke(show.smokeFrame2, show.smokeEffectId2);
}

// The duellist, or the hero who steps in for him.
Fighter& Replay::ActorOf(const Round& round) {
  // A round may name the duellist himself as the helper, in which case nobody steps in.
  if (!round.helper || *round.helper == CurrentDuel().heroes[round.acting]) return DuellistOf(round.acting);
  Fighter& hero = Hero({round.acting, *round.helper});
  // The helper is already out from an earlier round; going on would overwrite helper_stance_ with
  // Helping and lose the stance to return to.
  if (helper_) return hero;
  helper_ = hero.place;
  helper_stance_ = std::exchange(hero.stance, Fighter::Stance::Helping);
  const auto skill = SkillTemplateVODataCenter::GetTemplateVO(round.skillId, false);
  const int32_t from = skill ? skill->helpPosition : 0;
  if (from == kHelpsFromPost) return hero;
  // The hiding effect is sent before the move and the appearing one after it, so each belongs to
  // the right spot.
  Emit(EffectOn(hero.place, kHideEffect));
  hero.position = MarkAt(OnSide(round.acting, from == kHelpsFromAfar ? kLongRangeMark : kShortRangeMark));
  Emit(EffectOn(hero.place, kAppearEffect));
  return hero;
}

void Replay::SendHelperBack() {
  if (!helper_) return;
  // helper_ is emptied before anything else, so a second call does nothing.
  Fighter& hero = Hero(*std::exchange(helper_, std::nullopt));
  hero.stance = helper_stance_;
  // A helper who acted from his post never moved, so he needs neither the idle clip nor the
  // effect.
  if (hero.position == hero.home) return;
  hero.position = hero.home;
  hero.anim.PlayAni(AniType::BattleIdle);
  if (hero.IsShown()) Emit(EffectOn(hero.place, kAppearEffect));
}

// `hit` is of the target, by the actor. What it does to their sides falls on the duellists.
void Replay::Land(const Event& hit) {
  const Round& round = *RoundAt(round_);
  const Side acting = round.acting;
  TakeShare(hit, Other(acting));
  TakeShare(hit, acting);
  // The count goes down only after both sides have taken their shares, so that both divide by the
  // same number and never by 0. What follows is shown once, with the last hit, and not in buff
  // rounds.
  if (--hits_left_ > 0 || round.Is(IS_BUFF)) return;
  const constantTemplateVO& constants = *StaticDataCenter::GetConstVO();
  const auto show = [&](AttackType bit, Place who, int32_t effect) {
    if (round.Is(bit) && effect > 0) Emit(EffectOn(who, effect));
  };
  show(IS_MITAMABUFF, hit.other, constants.releaseAgainBuffEffect);
  show(IS_RESEANGERY, hit.other, constants.restoredEnergyEffect);
  show(IS_REFECTDAMAGE, DuellistOf(Other(acting)).place, constants.strikeBackEffect);
}

// Each hit brings an equal part of what the round does to a side. This takes one side's part and shows it.
void Replay::TakeShare(const Event& hit, Side side) {
  const Round& round = *RoundAt(round_);
  const bool is_struck = side != round.acting && !round.Is(IS_BUFF), is_last = hits_left_ == 1;
  const Outcome part = TakePart(rest_[side], hits_left_);
  Fighter& hero = DuellistOf(side);
  Place dealer = hit.other;
  // What the acting side suffers comes from the opposing duellist, and in a buff round each hero
  // counts as his own dealer.
  if (side == round.acting) dealer = DuellistOf(Other(side)).place;
  if (round.Is(IS_BUFF)) dealer = hero.place;
  const Fighter::Loss loss = hero.Take(part.damage, part.cure, part.shieldDamage);
  if (is_struck && round.Is(IS_DODGE)) {
    Emit({EventKind::Dodge, hero.place, dealer});
    if (record_.isAirfight) Emit(EffectOn(hero.place, kDodgeInAirfight));
  }
  if (loss.hp != 0 || loss.shield != 0) {
    // Marks such as a critical hit belong to the struck side; the acting side keeps no more than
    // the buff bit.
    const int32_t marks = is_struck ? round.attackType : round.attackType & IS_BUFF;
    Emit({EventKind::Damage, hero.place, dealer, marks, -loss.hp, -loss.shield});
    if (is_struck && hit.id > 0) Emit(EffectOn(hero.place, hit.id, EffectPlayType::HITDAMAGE));
    // Losses are summed as negative numbers, the same sign the Damage event carries.
    if (is_struck) skill_total_ -= loss.hp + loss.shield;
    // The camera shakes for a skill hit that was neither critical nor blocked.
    if ((marks & (IS_SKILL | IS_CRIT | IS_BLOCK)) == IS_SKILL) Emit({EventKind::CameraShake});
    // A hero whom the round leaves without hit points does not flinch at the last hit, though he
    // does at those before it.
    if (is_struck && !hero.isFallen && (stated_[side].hp > 0 || !is_last)) {
      hero.anim.PlayAni(AniType::Hurt);
      Emit(EffectOn(hero.place, kHurtEffect));
    }
  }
  if (part.cure == 0) return;
  Emit({EventKind::Cure, hero.place, dealer, 0, part.cure});
  if (hit.id > 0) Emit(EffectOn(hero.place, hit.id, EffectPlayType::HITCURE));
}

void Replay::Settle() {
  const Round& round = *RoundAt(round_);
  for (const Side side : kBothSides) {
    Fighter& hero = DuellistOf(side);
    // The shares may have left other numbers than the record states, so both values are
    // overwritten before the buffs end.
    hero.hp = stated_[side].hp;
    hero.shield = stated_[side].shield;
  }
  EndBuffs(round);
  const auto next = RoundAt(round_ + 1);
  // Of several casts in a row, the last one shows the total of all.
  if (next && next->acting == round.acting && next->Is(IS_SKILL)) return;
  const int64_t total = std::exchange(skill_total_, 0);
  if (round.Is(IS_SKILL) && total != 0) {
    // A helper is sent back only when the next round is planned, so helper_ still names the one
    // who cast.
    Emit({EventKind::SkillTotal, helper_.value_or(DuellistOf(round.acting).place), {}, round.skillId, total});
  }
}

}  // namespace game::replay
